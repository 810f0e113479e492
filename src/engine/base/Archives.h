#pragma once
#include "Files.h"

namespace Archives {
    Bytes Gzip(std::string_view text);
    std::string FromGzip(const Bytes& bytes);              // throws FileError
    struct Entry { Files::Path file; std::string name; };  // name: its relative path in the archive
    void Zip(const std::vector<Entry>& entries, const Files::Path& archive);
}
