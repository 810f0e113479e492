#pragma once
#include <string>
#include <utility>
#include <vector>

namespace Device {
    // What reports tell of the graphics chip, by the names of their fields. What the system doesn't know is left out.
    std::vector<std::pair<std::string, std::string>> GraphicsFacts();
}
