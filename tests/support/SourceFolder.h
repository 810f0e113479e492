#pragma once
#include <filesystem>

// The project's folder, in which this program was built. No path is compiled in, so copies of the project share compiled files.
inline std::filesystem::path SourceFolder()
{
    auto at = std::filesystem::read_symlink("/proc/self/exe");
    while (at != at.root_path() && !std::filesystem::exists(at / "tests/assets")) at = at.parent_path();
    return at;
}
