#pragma once
#include "engine/device/Sound.h"

// A clip of samples that another room of the engine has decoded
constexpr int ClipRate = 44100;                            // samples a second, one channel: nothing in the game has a side
std::shared_ptr<Clip> MakeClip(std::vector<int16_t> samples, std::string name);
