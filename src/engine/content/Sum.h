#pragma once
#include <map>
#include <string>

// What "=..." and "{...}" in content files may speak of
using Parameters = std::map<std::string, double>;
double Sum(const std::string& text, const Parameters& parameters);     // "value/2 - 0.5"; throws ContentError
std::string Filled(std::string text, const Parameters& parameters);    // "{value}" in texts and paths
