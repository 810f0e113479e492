#pragma once
#include <string>
#include <utility>
#include <vector>

namespace Device {
    // What reports tell of the graphics chip, by the names of their fields. Who reads them knows the whole form: what the system doesn't tell is empty, or 0.
    std::vector<std::pair<std::string, std::string>> GraphicsFacts();
}
