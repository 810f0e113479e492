#pragma once
#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;

struct FileError : std::runtime_error { using runtime_error::runtime_error; };   // any input or output error but these:
struct FolderMissing : FileError { using FileError::FileError; };
struct FileMissing : FileError { using FileError::FileError; };
struct EmptyFile : FileError { using FileError::FileError; };

namespace Files {
    using Path = std::filesystem::path;
    Path DataFolder();                                     // the user's, written
    Path ShippedFolder();                                  // read only; may lie inside a package
    Path ToolFolder();                                     // developer tools only
    Path CacheFolder();                                    // what can be made again at any time; empty: nothing is kept
    void SetFolders(Path data, Path shipped, Path tool);
    void SetCacheFolder(Path cache);
    Path Inside(const Path& root, std::string_view relative);   // throws FileError for a path that would leave its root

    bool Exists(const Path& file);
    bool FolderExists(const Path& folder);
    int64_t Size(const Path& file);
    void MakeFolder(const Path& folder);                   // with its parents
    void KeepToThisUser(const Path& folder);               // no other user of the machine can look into it
    std::vector<Path> List(const Path& folder);            // files, by name
    std::vector<Path> Folders(const Path& folder);

    Bytes Read(const Path& file);
    std::string ReadText(const Path& file);                // UTF-8; a mark at the beginning is skipped
    std::vector<std::string> ReadLines(const Path& file);  // ended by CR LF, LF or CR
    // A write replaces the whole file or leaves the old one. It does not make folders.
    void Write(const Path& file, const Bytes& bytes);
    void WriteText(const Path& file, std::string_view text);
    void DropHalfWritten(const Path& folder);              // what writes left anywhere in it whose process was killed
    void WriteSecret(const Path& file, std::string_view text);         // only this user can read it
    void AppendText(const Path& file, std::string_view text);
    void Copy(const Path& from, const Path& to);
    void Move(const Path& from, const Path& to);
    void Delete(const Path& file);                         // nothing happens if there is none
    void DeleteFolder(const Path& folder);                 // with all that it holds
}
std::vector<std::string> SplitLines(std::string_view text);
