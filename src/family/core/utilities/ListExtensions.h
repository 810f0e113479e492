/*
 * Picks a random element or shuffles a list in place, both with the shared random source.
 */
#pragma once
#include "engine/base/Random.h"
#include <utility>
#include <vector>

// Draws from any list
namespace Tamboro::Family::ListExtensions {
// The list must not be empty, as a reference to an element is returned.
template<class T> T& GetRandomElement(std::vector<T>& list) { return list[Random::Shared().Int(0, int(list.size()))]; }
template<class T> void Shuffle(std::vector<T>& list) { for (int n = int(list.size()); n > 1; --n) std::swap(list[Random::Shared().Int(0, n)], list[n - 1]); }
}
