#pragma once
// For .cpp files of the engine only: the parser costs seconds to compile
#include <nlohmann/json.hpp>
#include <string>

using ParsedJson = nlohmann::ordered_json;
constexpr int MostJsonDepth = 256;                         // deeper text would overflow the stack of whoever walks it
ParsedJson ParseJson(const std::string& text);             // throws JsonError, which never repeats the text
nlohmann::json ParseCatalogue(const std::string& text);    // sorted: keeping the order of thousands of members takes time by their square
