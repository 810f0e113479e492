/*
 * Walks, filters and copies folder trees, finds the data folder and packs text with gzip. GetFiles
 * walks with a queue, copyDirectory by calling itself. The functions share no state.
 */
#include "foundation/files/FileSystemUtil.h"
#include "engine/base/Archives.h"
#include <algorithm>
#include <deque>

namespace Veltrix::Duvorov {
std::vector<Files::Path> FileSystemUtil::GetFiles(const Files::Path& folder)
{
    std::vector<Files::Path> all;
    // The loop step pops the front folder, so continue drops a missing one too. Files come level
    // by level, a folder's own before those below it.
    for (std::deque<Files::Path> folders{folder}; !folders.empty(); folders.pop_front()) {
        if (!Files::FolderExists(folders.front())) continue;
        for (auto& below : Files::Folders(folders.front())) folders.push_back(below);
        for (auto& file : Files::List(folders.front())) all.push_back(file);
    }
    return all;
}
bool FileSystemUtil::ContainsAny(std::string_view text, const std::vector<std::string>& patterns)
{
    return std::ranges::any_of(patterns, [&](auto& p) { return text.find(p) != text.npos; });
}
void FileSystemUtil::copyDirectory(const Files::Path& source, const Files::Path& target, const std::vector<std::string>& ignore)
{
    auto folders = Files::Folders(source);                 // before the target is there: it may lie inside
    Files::MakeFolder(target);
    // The whole path is searched for plain substrings, not just the name, so a pattern found in
    // the source's own path leaves everything out.
    for (auto& file : Files::List(source)) if (!ContainsAny(file.string(), ignore)) Files::Copy(file, target / file.filename());
    for (auto& folder : folders) if (!ContainsAny(folder.string(), ignore)) copyDirectory(folder, target / folder.filename(), ignore);
}
Files::Path FileSystemUtil::GetExternDataPath()
{
    auto app = Files::ShippedFolder().string();
    // For example, /Games/X.app/Contents gives /Games/X.app/Contents/../../Data, which is
    // /Games/Data, beside the bundle.
    return app + (app.find(".app") != app.npos ? "/../../Data" : "/../Data");
}
Bytes GZipEncoder::Encode(std::string_view text) { return Archives::Gzip(text); }
}
