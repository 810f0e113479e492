/*
 * Holds the longer bodies of the vector, rounding, blending and angle helpers, none of which keeps
 * any state. The blends limit t through Clamp01, PingPong builds on Repeat, and LerpAngle on
 * DeltaAngle, which in turn uses Angle360. Angles are in degrees.
 */
#include "engine/base/Numbers.h"
#include <algorithm>

Vector2 Vector2::Normalized() const { float l = Length(); return l > 1e-5f ? *this / l : Vector2{}; }
Vector3 Vector3::Normalized() const { float l = Length(); return l > 1e-5f ? *this / l : Vector3{}; }
Vector3 Cross(Vector3 a, Vector3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

void Bounds::Include(Vector3 p)
{
    min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
}

int Round(float v) { return int(std::nearbyint(v)); }      // in the default rounding mode: halves to the even neighbour
int Truncate(float v) { return int(v); }
int Floor(float v) { return int(std::floor(v)); }
int Ceil(float v) { return int(std::ceil(v)); }
float Clamp01(float v) { return std::clamp(v, 0.f, 1.f); }

float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }
Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }
Colour Lerp(Colour a, Colour b, float t) { return a + (b - a) * Clamp01(t); }

// Rounding down makes negative values wrap upwards: -1 with length 3 gives 2. The clamp catches
// rounding errors, and length must be above 0.
float Repeat(float v, float length) { return std::clamp(v - std::floor(v / length) * length, 0.f, length); }
// With length 5, 7 runs past the end and comes back to 3.
float PingPong(float v, float length) { return length - std::fabs(Repeat(v, length * 2) - length); }
float Angle360(float degrees)
{
    float a = std::fmod(degrees, 360.f);
    if (a < 0) a += 360;
    // A tiny negative angle plus 360 can round to exactly 360, which must read as 0.
    return a >= 360 ? 0 : a;
}
float DeltaAngle(float from, float to)
{
    // From 350 to 10 the difference wraps to 20; from 10 to 350 it is 340, so -20. Half a turn
    // gives 180.
    float d = Angle360(to - from);
    return d > 180 ? d - 360 : d;
}
float LerpAngle(float a, float b, float t) { return a + DeltaAngle(a, b) * Clamp01(t); }
float MoveTowards(float from, float to, float step) { return std::fabs(to - from) <= step ? to : from + std::copysign(step, to - from); }

uint32_t Hash32(std::string_view text)
{
    uint32_t hash = 2166136261u;
    // FNV-1a: the xor comes before the multiplication, which wraps at 32 bits. Reading unsigned
    // bytes keeps the result equal where char is signed.
    for (unsigned char c : text) hash = (hash ^ c) * 16777619u;
    return hash;
}
