#pragma once
#include "engine/base/Culture.h"
#include <algorithm>

namespace Veltrix::AccountServices {
// By a text of each, as readers expect a list of names; equal ones keep their order
template<class T, class F> std::vector<T> SortedBy(std::vector<T> all, F text)
{
    std::vector<std::string> texts;
    for (auto& each : all) texts.push_back(text(each));
    Culture::OfDevice().Sort(texts);
    std::vector<T> sorted;
    for (auto& next : texts) {
        auto found = std::ranges::find_if(all, [&](auto& each) { return text(each) == next; });
        sorted.push_back(*found);
        all.erase(found);
    }
    return sorted;
}
}
