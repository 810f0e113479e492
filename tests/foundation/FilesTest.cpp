/*
 * Builds a small tree in a temporary folder, lists it, copies it into one of its own subfolders,
 * and checks what reading a missing file or listing a missing folder gives.
 */
#include "foundation/files/FileSystemUtil.h"
#include "support/EngineTest.h"
#include <unistd.h>

using namespace Veltrix::Duvorov;

TEST(FilesTest, TreesAreListedLevelByLevelAndCopied)
{
    // The process id keeps two runs at the same time out of each other's folder.
    auto root = std::filesystem::temp_directory_path() / ("mozzles-files-" + std::to_string(getpid()));
    for (auto* file : {"a/f1", "a/b/f2", "a/c/f3", "a/c/f3.meta"}) {
        FileSystemUtil::EnsureParentExists(root / file);
        FileSystemUtil::SaveTxtInFile(file, root / file);
    }
    auto names = [&](const char* folder) {
        std::string all;
        for (auto& file : FileSystemUtil::GetFiles(root / folder)) all += file.lexically_relative(root / folder).string() + " ";
        return all;
    };
    EXPECT_EQ(names("a"), "f1 b/f2 c/f3 c/f3.meta ");
    // An older file already lies where the copy will write, so reading "a/f1" from it proves that
    // the copy overwrites.
    FileSystemUtil::SaveTxtInFile("old", root / "a/b/f1");
    FileSystemUtil::copyDirectory(root / "a", root / "a/b", {".meta"});            // into itself: ends
    EXPECT_EQ(FileSystemUtil::ReadTxtInFile(root / "a/b/f1"), "a/f1");
    EXPECT_EQ(FileSystemUtil::ReadTxtInFile(root / "a/b/c/f3"), "a/c/f3");
    EXPECT_EQ(names("nowhere"), "");
    EXPECT_THROW(FileSystemUtil::ReadTxtInFile(root / "nothing"), FileError);
    std::filesystem::remove_all(root);
}
