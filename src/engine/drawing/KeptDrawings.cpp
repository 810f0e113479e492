/*
 * Keeps finished drawings as packed pixels in the cache folder, so that they needn't be drawn
 * again. Find looks for one by the drawing's text and size; Keep queues one for a background
 * thread, which writes until the queue is empty and then ends. The lock guards the queue and the
 * sign that a writer is at work. Finish waits for that writer.
 */
#include "engine/drawing/KeptDrawings.h"
#include "engine/base/Files.h"
#include "engine/base/Hashes.h"
#include <SDL.h>
#include <algorithm>
#include <deque>
#include <future>
#include <mutex>
#include <zlib.h>

namespace fs = std::filesystem;

namespace KeptDrawings {
constexpr int64_t Limit = 150'000'000;                     // bytes; all rooms at one size take a third of it
struct Job { fs::path file; std::shared_ptr<SDL_Surface> drawn; };
static std::mutex lock;
static std::deque<Job> jobs;
static bool writes = false;
static std::future<void> writer;                           // ends before what stands above

// The name comes from the text itself, so a changed drawing or another size gets a file of its
// own.
static fs::path FileOf(const std::string& svg, int width, int height)
{
    auto folder = Files::CacheFolder() / "Drawings 2";     // another number when drawings come out differently
    return folder / (Hashes::Hex(Hashes::Md5(svg)) + "-" + std::to_string(width) + "x" + std::to_string(height));
}
// 100 x 100 is just enough.
bool Wanted(int width, int height) { return long(width) * height >= 10'000 && !Files::CacheFolder().empty(); }
std::shared_ptr<SDL_Surface> Find(const std::string& svg, int width, int height)
{
    auto file = FileOf(svg, width, height);
    if (!Files::Exists(file)) return nullptr;
    std::shared_ptr<SDL_Surface> s(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    if (!s) return nullptr;
    try {
        auto packed = Files::Read(file);
        uLongf size = uLongf(s->pitch) * uLongf(s->h), wanted = size;
        // Only a file that unpacks to exactly the surface's size counts, such as 80,000 bytes for
        // 200 x 100; otherwise the caller gets null, as for a missing one.
        if (uncompress(static_cast<Bytef*>(s->pixels), &size, packed.data(), packed.size()) == Z_OK && size == wanted) {
            std::error_code none;
            fs::last_write_time(file, fs::file_time_type::clock::now(), none);     // used: not among the first to go
            return s;
        }
    } catch (const FileError&) {}
    return nullptr;
}

// ---- writing ------------------------------------------------------------------------------------
static void TidyUp(const fs::path& folder)                 // the longest unused go first
{
    Files::DropHalfWritten(folder);
    std::vector<std::pair<fs::file_time_type, fs::path>> files;
    int64_t size = 0;
    for (auto& f : Files::List(folder)) { files.push_back({fs::last_write_time(f), f}); size += Files::Size(f); }
    if (size <= Limit) return;
    std::ranges::sort(files);
    // Goes down to half the limit, so that the next start needn't tidy again at once.
    for (auto& [time, f] : files) if (size > Limit / 2) { size -= Files::Size(f); Files::Delete(f); }
}
static void Write(const Job& job)
{
    static bool tidy = false;
    Files::MakeFolder(job.file.parent_path());
    // Once in each run, before the first drawing is written.
    if (!std::exchange(tidy, true)) TidyUp(job.file.parent_path());
    auto pixels = uLong(job.drawn->pitch) * uLong(job.drawn->h);
    static Bytes packed;                                   // what it has grown to does for the next one
    packed.resize(std::max<size_t>(packed.size(), compressBound(pixels)));
    uLongf size = packed.size();
    if (compress2(packed.data(), &size, static_cast<const Bytef*>(job.drawn->pixels), pixels, 1) != Z_OK) return;
    Files::Write(job.file, Bytes(packed.begin(), packed.begin() + long(size)));
}
static void WriteAll()
{
    for (;;) {
        Job job;
        {
            std::lock_guard own(lock);
            // Decided under the same lock as in Keep, or a job added just now could be left
            // without a writer.
            writes = !jobs.empty();
            if (!writes) return;
            job = std::move(jobs.front());
            jobs.pop_front();
        }
        try { Write(job); } catch (const std::exception&) {}               // a full disk: drawn again next time
    }
}
void Keep(const std::string& svg, std::shared_ptr<SDL_Surface> drawn)
{
    // Braces are worked out from left to right, so the size is read before the surface is moved
    // away.
    Job job{FileOf(svg, drawn->w, drawn->h), std::move(drawn)};
    std::lock_guard own(lock);
    jobs.push_back(std::move(job));
    // Replacing the old future waits for its thread, which no longer needs the lock by then.
    if (!std::exchange(writes, true)) writer = std::async(std::launch::async, WriteAll);
}
void Finish() { if (writer.valid()) writer.wait(); }
}
