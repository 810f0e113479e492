#pragma once
#include <string>

// What stands in lists of mixed classes
struct Record { virtual ~Record() = default; };

// Everything made from a file and shared: pictures, clips, templates, settings
struct Asset {
    std::string path, name;                                // name: of the file, without folder and ending; it keys saved data
    virtual ~Asset() = default;
};
