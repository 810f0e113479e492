#pragma once
#include <functional>
#include <vector>

namespace Veltrix::Duvorov {
// A list of listeners that its owner may also replace by plain assignment
class Callback {
public:
    Callback& operator=(std::function<void()> f) { all.clear(); if (f) all.push_back(std::move(f)); return *this; }
    Callback& operator=(std::nullptr_t) { all.clear(); return *this; }
    Callback& operator+=(std::function<void()> f) { all.push_back(std::move(f)); return *this; }
    explicit operator bool() const { return !all.empty(); }
    void operator()() const { auto now = all; for (auto& f : now) f(); }
private:
    std::vector<std::function<void()>> all;
};
}
