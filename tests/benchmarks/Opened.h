#pragma once
#include "engine/base/Files.h"
#include "engine/Engine.h"
#include "support/SourceFolder.h"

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
