/*
 * Collects forget functions and runs them in the order of their registration when Begin is called.
 */
#include "shell/EachChildAnew.h"
#include <vector>

namespace Veltrix::Duvorov {
// Being local to the function, the list exists before the first static registrar uses it,
// whichever source file that is in.
static std::vector<std::function<void()>>& All() { static std::vector<std::function<void()>> all; return all; }
EachChildAnew::EachChildAnew(std::function<void()> forget) { All().push_back(std::move(forget)); }
void EachChildAnew::Begin() { for (auto& forget : All()) forget(); }
}
