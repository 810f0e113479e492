#pragma once
#include "Numbers.h"

// Equal seeds give equal sequences on every platform. Whoever needs a repeatable sequence makes one of its own.
class Random {
public:
    explicit Random(uint64_t seed);
    int Int(int from, int below);                          // from <= n < below; an empty range answers `from`
    float Float(float from, float to);
    float Float() { return Float(0, 1); }
    void Seed(uint64_t seed);

    static Random& Shared();                               // the game's own, different in every run unless seeded
private:
    uint32_t Next();
    uint64_t state = 0;
};
