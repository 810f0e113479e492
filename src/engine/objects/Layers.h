#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

// Layers group objects for cameras and rays: "Default", "Ignore Raycast", "Ground", "Puzzle", "Load" ...
int LayerNamed(std::string_view name);                     // a new name takes the next free number, 32 in all
uint32_t LayerMask(std::initializer_list<std::string_view> names);
constexpr uint32_t AllLayers = ~0u;
