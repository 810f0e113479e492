#pragma once
#include <string>

namespace Veltrix::Duvorov {
std::string CustomizedColorText(int n);                    // for a label: the last digit in its creature's colour, the others black
}
