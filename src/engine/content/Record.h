#pragma once
#include <string>

// What stands in lists of mixed classes
struct Record { virtual ~Record() = default; };
// A saved record of a class that only another build knows: its JSON, written back as it was read
struct UnknownRecord : Record { std::string text; };

// Everything made from a file and shared: pictures, clips, templates, settings
struct Asset {
    std::string path, name;                                // name: of the file, without folder and ending; it keys saved data
    virtual ~Asset() = default;
};
