/*
 * Reads, writes, lists and removes files, and turns what goes wrong into FileError or one of its
 * kinds for a missing file or folder. Whole-file writes pass through Replace, which fills a
 * neighbour file and renames it over the target, while AppendText writes to the file itself.
 * Failed system calls go to Fail, which reads errno; failed library calls go through Guarded,
 * which first puts the library's code into errno, so both end in the same exceptions. The four
 * base folders are plain static variables without a lock, so set them before other threads ask for
 * them.
 */
#include "engine/base/Files.h"
#include <algorithm>
#include <cerrno>
#include <charconv>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <unistd.h>

namespace fs = std::filesystem;
namespace Files {
static Path data, shipped, tool, cache;
Path DataFolder() { return data; }
Path ShippedFolder() { return shipped; }
Path ToolFolder() { return tool; }
Path CacheFolder() { return cache; }
void SetCacheFolder(Path c) { cache = std::move(c); }
void SetFolders(Path d, Path s, Path t) { data = std::move(d); shipped = std::move(s); tool = std::move(t); }

Path Inside(const Path& root, std::string_view relative)
{
    // Normalising works on the text alone: "a/../b" becomes "b" and stays inside, "a/../../b"
    // becomes "../b" and is refused. The empty test must come before the look at the first part,
    // which an empty path does not have.
    Path inner = Path(relative).lexically_normal();
    if (inner.is_absolute() || inner.empty() || *inner.begin() == "..") throw FileError("a path leaves its folder: " + std::string(relative));
    return root / inner;
}

static std::string What(const char* verb, const Path& p) { return std::string(verb) + " " + p.string() + ": " + std::strerror(errno); }
[[noreturn]] static void Fail(const char* verb, const Path& p)
{
    // The text is made first because FolderExists below may change errno. With "a/b.txt", a
    // missing "a" gives FolderMissing, otherwise a missing file gives FileMissing; a bare "b.txt"
    // has no parent to test.
    auto text = What(verb, p);
    if (errno == ENOENT) {
        if (!p.parent_path().empty() && !FolderExists(p.parent_path())) throw FolderMissing(text);
        throw FileMissing(text);
    }
    throw FileError(text);
}
// The library's own failures, told in our terms
template<class F> static auto Guarded(const char* verb, const Path& p, F f)
{
    // Only filesystem_error is translated; other exceptions pass through as they are. Fail does
    // not return, so the catch needs no value.
    try { return f(); }
    catch (const fs::filesystem_error& e) { errno = e.code().value(); Fail(verb, p); }
}

// With an error code the library does not throw, so a path that cannot be examined counts as not
// there.
bool Exists(const Path& file) { std::error_code e; return fs::is_regular_file(file, e); }
bool FolderExists(const Path& folder) { std::error_code e; return fs::is_directory(folder, e); }
int64_t Size(const Path& file) { return Guarded("measure", file, [&] { return int64_t(fs::file_size(file)); }); }
void MakeFolder(const Path& folder) { Guarded("make", folder, [&] { fs::create_directories(folder); }); }
void KeepToThisUser(const Path& folder) { Guarded("close", folder, [&] { fs::permissions(folder, fs::perms::owner_all); }); }
// Anything that is not a folder counts as a file here, and a link counts as what it points to. The
// library gives entries in no fixed order, hence the sort.
static std::vector<Path> Entries(const Path& folder, bool folders)
{
    std::vector<Path> all;
    if (!FolderExists(folder)) throw FolderMissing("list " + folder.string() + ": there is no such folder");
    Guarded("list", folder, [&] { for (auto& e : fs::directory_iterator(folder)) if (e.is_directory() == folders) all.push_back(e.path()); });
    std::ranges::sort(all);
    return all;
}
std::vector<Path> List(const Path& folder) { return Entries(folder, false); }
std::vector<Path> Folders(const Path& folder) { return Entries(folder, true); }

// Closes the descriptor on every way out of a scope, exceptions included. It may hold -1 after a
// failed open.
struct Handle {
    int file;
    ~Handle() { if (file >= 0) ::close(file); }
};
static std::string ReadAll(const Path& file)
{
    Handle in{::open(file.c_str(), O_RDONLY | O_CLOEXEC)};
    if (in.file < 0) Fail("read", file);
    std::string all;
    char part[65536];
    for (;;) {
        ssize_t n = ::read(in.file, part, sizeof part);
        // EINTR means that a signal came before any byte was read, so the call is simply repeated.
        if (n < 0) { if (errno == EINTR) continue; Fail("read", file); }
        if (n == 0) return all;
        all.append(part, size_t(n));
    }
}
Bytes Read(const Path& file) { auto all = ReadAll(file); return {all.begin(), all.end()}; }
std::string ReadText(const Path& file)
{
    auto all = ReadAll(file);
    if (all.starts_with("\xEF\xBB\xBF")) all.erase(0, 3);
    return all;
}
std::vector<std::string> ReadLines(const Path& file) { return SplitLines(ReadText(file)); }

static void WriteAll(int out, const char* from, size_t size, const Path& file)
{
    // One call may take fewer bytes than offered: if 60 of 100 are taken, the next round offers
    // the remaining 40.
    while (size > 0) {
        ssize_t n = ::write(out, from, size);
        if (n < 0) { if (errno == EINTR) continue; Fail("write", file); }
        from += n;
        size -= size_t(n);
    }
}
// The leading dot makes this and the process number the file's extension: "a.txt.new-41" ends in
// ".new-41", which DropHalfWritten takes apart again.
static const std::string HalfWritten = ".new-";            // then the writer's process
// First beside it, then in its place: whoever is killed meanwhile finds the old file or the new one
static void Replace(const Path& file, const char* from, size_t size, unsigned rights = 0644)
{
    // The neighbour lies in the same folder because a rename cannot cross file systems.
    Path beside = file;
    beside += HalfWritten + std::to_string(::getpid());
    try {
        Handle out{::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, rights)};
        if (out.file < 0) Fail("write", file);
        WriteAll(out.file, from, size, file);
        // The bytes must reach the disk before the rename, or a crash could leave the final name
        // on incomplete content.
        if (::fsync(out.file) != 0) Fail("write", file);
        if (::rename(beside.c_str(), file.c_str()) != 0) Fail("write", file);
    } catch (...) { ::unlink(beside.c_str()); throw; }
}
void DropHalfWritten(const Path& folder)
{
    auto isLeft = [](const Path& file) {
        auto ending = file.extension().string();
        pid_t writer = 0;
        if (!ending.starts_with(HalfWritten)) return false;
        auto read = std::from_chars(ending.data() + HalfWritten.size(), ending.data() + ending.size(), writer);
        // Signal 0 sends nothing and only asks whether the process exists; only ESRCH says that it
        // does not. A running writer, or one we may not signal, keeps its file. Numbers below 1
        // would address process groups, and ".new-41x" is no match because the number must reach
        // the end.
        return read.ec == std::errc() && read.ptr == ending.data() + ending.size() && writer > 0 && ::kill(writer, 0) != 0 && errno == ESRCH;
    };
    for (auto& file : List(folder)) if (isLeft(file)) Delete(file);
    // Links to folders are not followed, so the walk stays inside the tree and cannot run in
    // circles.
    for (auto& inner : Folders(folder)) if (!fs::is_symlink(inner)) DropHalfWritten(inner);
}
void Write(const Path& file, const Bytes& bytes) { Replace(file, reinterpret_cast<const char*>(bytes.data()), bytes.size()); }
void WriteText(const Path& file, std::string_view text) { Replace(file, text.data(), text.size()); }
// The neighbour file is created with these rights and keeps them through the rename.
void WriteSecret(const Path& file, std::string_view text) { Replace(file, text.data(), text.size(), 0600); }
void AppendText(const Path& file, std::string_view text)
{
    Handle out{::open(file.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644)};
    if (out.file < 0) Fail("write", file);
    WriteAll(out.file, text.data(), text.size(), file);
}
// Holds the whole content in memory, and the copy gets the rights of a normal write, not those of
// the source.
void Copy(const Path& from, const Path& to) { Write(to, Read(from)); }
void Move(const Path& from, const Path& to) { Guarded("move", from, [&] { fs::rename(from, to); }); }
// The library's remove would also take an empty folder, so folders are left alone here.
void Delete(const Path& file) { Guarded("delete", file, [&] { if (!FolderExists(file)) fs::remove(file); }); }
void DeleteFolder(const Path& folder) { Guarded("delete", folder, [&] { fs::remove_all(folder); }); }
}

// A line end closes a line and does not open another: "a\r\n\nb\n" gives "a", "" and "b". An empty
// text gives no lines.
std::vector<std::string> SplitLines(std::string_view text)
{
    std::vector<std::string> lines;
    while (!text.empty()) {
        size_t end = text.find_first_of("\r\n");
        lines.emplace_back(text.substr(0, end));
        if (end == text.npos) break;
        text.remove_prefix(end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
    }
    return lines;
}
