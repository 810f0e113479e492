/*
 * Small value types for points, colours, rectangles and blocks, with the arithmetic on them and on
 * plain numbers. The operators build new values, apart from the assigning ones, which change the
 * left side. Vectors compare with a tolerance, Colour and Rect exactly. Nothing here checks its
 * input for range, so limits such as those of a colour channel are up to the caller.
 */
#pragma once
#include <cmath>
#include <cstdint>
#include <string_view>

constexpr float Pi = 3.14159265358979f;
// Factors to multiply by: 180 * ToRadians is Pi, and Pi * ToDegrees is 180.
constexpr float ToRadians = Pi / 180, ToDegrees = 180 / Pi;

// Vectors that lie closer together than 0.00001 count as equal
struct Vector2 {
    float x = 0, y = 0;
    // Enough for comparing lengths, and it spares the square root.
    float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    Vector2 Normalized() const;                            // of length 1; none for one that is almost 0
    Vector2& operator+=(Vector2 o) { x += o.x; y += o.y; return *this; }
    Vector2& operator-=(Vector2 o) { x -= o.x; y -= o.y; return *this; }
    Vector2& operator*=(float s) { x *= s; y *= s; return *this; }
    friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
    friend Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
    friend Vector2 operator*(float s, Vector2 a) { return a * s; }
    // A divisor of 0 is not caught and gives infinities or NaN; Normalized tests the length before
    // it divides.
    friend Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }
    // 1e-10 is the square of 0.00001, so no root is needed. Such equality does not carry on: 0
    // equals 0.000008 and that equals 0.000016, yet 0 does not equal 0.000016. Do not build hash
    // keys or sorted sets on it.
    friend bool operator==(Vector2 a, Vector2 b) { return (a - b).SquaredLength() < 1e-10f; }
};
struct Vector3 {
    float x = 0, y = 0, z = 0;
    // Drops z; WithZ is the way back.
    Vector2 XY() const { return {x, y}; }
    float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    Vector3 Normalized() const;
    Vector3& operator+=(Vector3 o) { x += o.x; y += o.y; z += o.z; return *this; }
    Vector3& operator-=(Vector3 o) { x -= o.x; y -= o.y; z -= o.z; return *this; }
    Vector3& operator*=(float s) { x *= s; y *= s; z *= s; return *this; }
    friend Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
    friend Vector3 operator*(Vector3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    friend Vector3 operator*(float s, Vector3 a) { return a * s; }
    friend Vector3 operator/(Vector3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
    // The same tolerance as for Vector2, measured over all three axes together.
    friend bool operator==(Vector3 a, Vector3 b) { return (a - b).SquaredLength() < 1e-10f; }
};
inline Vector3 WithZ(Vector2 v, float z) { return {v.x, v.y, z}; }
// 0 for vectors at a right angle, negative when they point apart by more than that. For vectors of
// length 1 it is the cosine of the angle between them.
inline float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
inline float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The z that the product of three dimensions would have for flat vectors. Its sign tells the side:
// (1, 0) with (0, 1) gives 1, swapped it gives -1.
inline float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
// At right angles to both; swapping the two turns the result round. The x axis with the y axis
// gives the z axis.
Vector3 Cross(Vector3 a, Vector3 b);
inline float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }

// Channels from 0 to 1; compared exactly
struct Colour {
    // The default is opaque white, which changes nothing when another colour is multiplied by it.
    float r = 1, g = 1, b = 1, a = 1;
    Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    bool operator==(const Colour&) const = default;
    // Alpha is scaled along with the other channels; use WithAlpha to set it alone.
    friend Colour operator*(Colour c, float s) { return {c.r * s, c.g * s, c.b * s, c.a * s}; }
    friend Colour operator*(Colour a, Colour b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
    friend Colour operator+(Colour a, Colour b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
    // Channels may become negative here and must not be clamped: Lerp adds a scaled difference to
    // its first colour, and fading from 1 to 0 needs -1.
    friend Colour operator-(Colour a, Colour b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
};

// The position is the corner with the smallest x and y, and the size is expected not to be
// negative.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    // The edges at x and y belong to it, the opposite ones do not, so a point on the border
    // between two neighbours lies in just one. With x 0 and width 10, 0 is inside and 10 is not.
    bool Contains(Vector2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    bool operator==(const Rect&) const = default;
};

// An upright block in the world
struct Bounds {
    // Both corners start at the origin, so a fresh block already contains it. Set both to the
    // first point before including others, or the block will reach to the origin.
    Vector3 min, max;
    Vector3 Centre() const { return (min + max) * 0.5f; }
    Vector3 Size() const { return max - min; }
    // Unlike in Rect, all sides belong to the block.
    bool Contains(Vector3 p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z; }
    // Blocks meet when their ranges overlap on all three axes. Touching is enough: 0 to 1 meets 1
    // to 2.
    bool Meets(const Bounds& o) const { return min.x <= o.max.x && max.x >= o.min.x && min.y <= o.max.y && max.y >= o.min.y && min.z <= o.max.z && max.z >= o.min.z; }
    void Include(Vector3 p);
    // Two opposite corners are enough, because the sides run along the axes.
    void Include(const Bounds& o) { Include(o.min); Include(o.max); }
};

// 2.5 gives 2 and 3.5 gives 4.
int Round(float v);                                        // halves go to the even neighbour
int Truncate(float v);                                     // cuts toward 0
// Differs from Truncate below 0: -1.7 gives -2 here and -1 there.
int Floor(float v);
int Ceil(float v);
float Clamp01(float v);
// From 2 to 10, a t of 0.25 gives 4, and a t of 3 stops at 10.
float Lerp(float a, float b, float t);                     // t is kept within 0 and 1
Vector2 Lerp(Vector2 a, Vector2 b, float t);
Vector3 Lerp(Vector3 a, Vector3 b, float t);
Colour Lerp(Colour a, Colour b, float t);
// The result is not wrapped: halfway from 350 to 10 is 360. Pass it through Angle360 where 0 is
// wanted.
float LerpAngle(float a, float b, float t);                // the shorter way round
float DeltaAngle(float from, float to);                    // -180 to 180
float Angle360(float degrees);                             // as angles read back: 0 to below 360
float Repeat(float v, float length);
float PingPong(float v, float length);
// Lands exactly on the target once the rest is no longer than a step: with step 3 towards 10, 2
// becomes 5 and 8 becomes 10.
float MoveTowards(float from, float to, float step);
uint32_t Hash32(std::string_view text);                    // the same on every run and platform
