/*
 * Draws repeatable numbers from one 64-bit state, which each draw advances and then mixes into 32
 * bits.
 */
#include "engine/base/Random.h"

Random::Random(uint64_t seed) { Seed(seed); }
void Random::Seed(uint64_t seed)
{
    state = seed + 0x9e3779b97f4a7c15u;
    Next();
}
uint32_t Random::Next()                                    // SplitMix64, upper half
{
    uint64_t z = state += 0x9e3779b97f4a7c15u;
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
    z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
    return uint32_t((z ^ (z >> 31)) >> 32);
}
int Random::Int(int from, int below)
{
    if (below <= from) return from;
    uint64_t range = uint64_t(int64_t(below) - from);
    // Scales 32 bits to the range without a division: for 10 to 20, a draw of 0x80000000 gives 10
    // + 5 = 15.
    return int(from + int64_t(uint64_t(Next()) * range >> 32));
}
float Random::Float(float from, float to) { return from + (to - from) * (float(Next() >> 8) / float(0xffffff)); }

Random& Random::Shared()
{
    static Random shared(1);
    return shared;
}
