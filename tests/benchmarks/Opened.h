#pragma once
#include "engine/Engine.h"
#include "engine/drawing/Canvas.h"
#include "support/SourceFolder.h"
#include <benchmark/benchmark.h>
#include <time.h>
#include <algorithm>

// The engine opens once in a run of the program; each benchmark begins with everything as new
inline void OpenAnew()
{
    static bool open = false;
    if (std::exchange(open, true)) return Engine::Reset();
    EngineOptions o;
    o.window = false;
    o.data = std::filesystem::temp_directory_path() / "mozzles-benchmark";
    o.cache = o.data / "cache";
    o.shipped = SourceFolder() / "assets";
    Engine::Open(o);
}
inline double Busy()                                       // of this thread alone, in milliseconds
{
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return double(t.tv_sec) * 1000 + double(t.tv_nsec) / 1e6;
}
inline double DrawnFrame()                                 // how long it took
{
    auto from = Busy();
    Engine::Step();
    Drawing::Draw();
    return Busy() - from;
}
inline void Report(benchmark::State& s, std::vector<double> times)
{
    std::ranges::sort(times);
    s.counters["usual"] = times[times.size() / 2];
    s.counters["slowest"] = times.back();
    s.counters["above_16"] = double(std::ranges::count_if(times, [](double t) { return t > 16; }));
}
