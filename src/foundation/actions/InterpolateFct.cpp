/*
 * Computes eased values between a start and an end. In each curve t is the time passed, b the
 * start value, c the change and d the duration, so the value goes from about b at t = 0 to b + c
 * at t = d. Nothing limits t, and d must not be 0 because the curves divide by it. "In" curves
 * begin slowly, "Out" curves are their mirror, and the combined ones join two halves at b + c / 2.
 * Interpol() picks a curve by its number.
 */
#include "foundation/actions/InterpolateFct.h"
#include "engine/base/Numbers.h"

namespace Veltrix::Duvorov::InterpolateFct {
static float Pow2(float e) { return float(std::pow(2.0, double(e))); }
static float Sin(float v) { return float(std::sin(double(v))); }
static float Cos(float v) { return float(std::cos(double(v))); }
static float Sqrt(float v) { return float(std::sqrt(double(v))); }
// Multiplies n times; a power of 0 gives 1.
static float Power(float v, int n) { float p = 1; for (; n > 0; --n) p *= v; return p; }

float Linear(float t, float b, float c, float d) { return c * t / d + b; }

// Quadratic, cubic, quartic and quintic: the same curve to another power
static float PowerOut(int n, float t, float b, float c, float d) { float u = 1 - t / d; return c * (1 - Power(u, n)) + b; }
// Halfway through with b 0 and c 100, the square gives 25 and the cube 12.5, while PowerOut gives
// 75 and 87.5.
static float PowerIn(int n, float t, float b, float c, float d) { return c * Power(t / d, n) + b; }
static float PowerInOut(int n, float t, float b, float c, float d)
{
    // u runs from 0 to 2 and the halves meet at 1, where both give c / 2 + b. For the square with
    // c 100, three quarters of the time makes u 1.5 and the value 50 * (2 - 0.25) = 87.5.
    float u = t / (d / 2);
    return u < 1 ? c / 2 * Power(u, n) + b : c / 2 * (2 - Power(2 - u, n)) + b;
}
float QuadEaseOut(float t, float b, float c, float d) { return PowerOut(2, t, b, c, d); }
float QuadEaseIn(float t, float b, float c, float d) { return PowerIn(2, t, b, c, d); }
float QuadEaseInOut(float t, float b, float c, float d) { return PowerInOut(2, t, b, c, d); }
float CubicEaseOut(float t, float b, float c, float d) { return PowerOut(3, t, b, c, d); }
float CubicEaseIn(float t, float b, float c, float d) { return PowerIn(3, t, b, c, d); }
float CubicEaseInOut(float t, float b, float c, float d) { return PowerInOut(3, t, b, c, d); }
float QuartEaseOut(float t, float b, float c, float d) { return PowerOut(4, t, b, c, d); }
float QuartEaseIn(float t, float b, float c, float d) { return PowerIn(4, t, b, c, d); }
float QuartEaseInOut(float t, float b, float c, float d) { return PowerInOut(4, t, b, c, d); }
float QuintEaseOut(float t, float b, float c, float d) { return PowerOut(5, t, b, c, d); }
float QuintEaseIn(float t, float b, float c, float d) { return PowerIn(5, t, b, c, d); }
float QuintEaseInOut(float t, float b, float c, float d) { return PowerInOut(5, t, b, c, d); }

// The power never reaches 0: at the end 2^-10 would remain and a change of 100 would stop at about
// 99.9. Hence the exact answer for t == d, and for t == 0 in the In curve.
float ExpoEaseOut(float t, float b, float c, float d) { return t == d ? b + c : c * (1 - Pow2(-10 * t / d)) + b; }
float ExpoEaseIn(float t, float b, float c, float d) { return t == 0 ? b : c * Pow2(10 * (t / d - 1)) + b; }
float ExpoEaseInOut(float t, float b, float c, float d)
{
    // Both ends need the exact answer here, since each half would miss its end by c / 2048.
    if (t == 0) return b;
    if (t == d) return b + c;
    float u = t / (d / 2);
    return u < 1 ? c / 2 * Pow2(10 * (u - 1)) + b : c / 2 * (2 - Pow2(-10 * (u - 1))) + b;
}

float CircEaseOut(float t, float b, float c, float d) { float u = t / d - 1; return c * Sqrt(1 - u * u) + b; }
// A quarter circle: halfway gives 0.134 of the change, against 0.866 in the Out curve. Past t = d
// the root gets a negative number and the result is NaN.
float CircEaseIn(float t, float b, float c, float d) { float u = t / d; return -c * (Sqrt(1 - u * u) - 1) + b; }
float CircEaseInOut(float t, float b, float c, float d)
{
    float u = t / (d / 2);
    if (u < 1) return -c / 2 * (Sqrt(1 - u * u) - 1) + b;
    // Moves the second half to -1 to 0, where the root grows from 0 to 1 and carries on from c /
    // 2.
    u -= 2;
    return c / 2 * (Sqrt(1 - u * u) + 1) + b;
}

float SineEaseOut(float t, float b, float c, float d) { return c * Sin(t / d * (Pi / 2)) + b; }
float SineEaseIn(float t, float b, float c, float d) { return c - c * Cos(t / d * (Pi / 2)) + b; }
float SineEaseInOut(float t, float b, float c, float d)    // slow in the middle, not at the ends
{
    // At a quarter of the time u is 0.5 and the value has already covered 0.35 of the change,
    // where a straight line has 0.25.
    float u = t / (d / 2);
    return u < 1 ? c / 2 * Sin(u * (Pi / 2)) + b : -c / 2 * (Cos((u - 1) * (Pi / 2)) - 2) + b;
}

float ElasticEaseOut(float t, float b, float c, float d)
{
    if (t / d == 1) return b + c;
    // One swing lasts 0.3 of the duration. The shift by a quarter swing makes the sine -1 at t =
    // 0, which cancels c and lets the curve begin exactly at b.
    float p = d * 0.3f, s = p / 4;
    return c * Pow2(-10 * t / d) * Sin((t - s) * (2 * Pi) / p) + c + b;
}
float ElasticEaseIn(float t, float b, float c, float d)
{
    if (t / d == 1) return b + c;
    // v runs from -1 to 0, so the swings grow towards the end instead of dying away.
    float p = d * 0.3f, s = p / 4, v = t / d - 1;
    return -(c * Pow2(10 * v) * Sin((v * d - s) * (2 * Pi) / p)) + b;
}
float ElasticEaseInOut(float t, float b, float c, float d)
{
    float u = t / (d / 2);
    if (u == 2) return b + c;
    // The swing is longer here, 0.45 of the duration. In the middle a is 0 and the wave -1, so
    // both formulas give b + c / 2 and the halves join.
    float p = d * (0.3f * 1.5f), s = p / 4, a = u - 1;
    float wave = Sin((a * d - s) * (2 * Pi) / p);
    return u < 1 ? -0.5f * (c * Pow2(10 * a) * wave) + b : c * Pow2(-10 * a) * wave * 0.5f + c + b;
}

float BounceEaseOut(float t, float b, float c, float d)
{
    // Four parabolas, and 7.5625 is 2.75 squared, so the first reaches the full change at u = 1 /
    // 2.75. The later ones start and end at the full change and dip to 0.75, 0.9375 and 0.984375
    // of it in their middle, which the subtracted offset puts at u = 0.
    float u = t / d;
    if (u < 1 / 2.75f) return c * (7.5625f * u * u) + b;
    if (u < 2 / 2.75f) { u -= 1.5f / 2.75f; return c * (7.5625f * u * u + 0.75f) + b; }
    if (u < 2.5f / 2.75f) { u -= 2.25f / 2.75f; return c * (7.5625f * u * u + 0.9375f) + b; }
    u -= 2.625f / 2.75f;
    return c * (7.5625f * u * u + 0.984375f) + b;
}
// The Out curve run backwards in both time and value.
float BounceEaseIn(float t, float b, float c, float d) { return c - BounceEaseOut(d - t, 0, c, d) + b; }
float BounceEaseInOut(float t, float b, float c, float d)
{
    // Both halves are computed from 0 at full size and then halved; b is added only afterwards, so
    // it is not scaled.
    return t < d / 2 ? BounceEaseIn(t * 2, 0, c, d) * 0.5f + b : BounceEaseOut(t * 2 - d, 0, c, d) * 0.5f + c * 0.5f + b;
}

// Makes the curve pass its goal by 10 percent: with b 0 and c 100, BackEaseOut peaks near 110 at
// about 0.58 of the duration, and BackEaseIn first dips to about -10.
constexpr float Overshoot = 1.70158f;
float BackEaseOut(float t, float b, float c, float d) { float u = t / d - 1; return c * (u * u * ((Overshoot + 1) * u + Overshoot) + 1) + b; }
float BackEaseIn(float t, float b, float c, float d) { float u = t / d; return c * u * u * ((Overshoot + 1) * u - Overshoot) + b; }
float BackEaseInOut(float t, float b, float c, float d)
{
    // Each half covers only half of the change, so the factor is raised to keep the overshoot at
    // about 10 percent of the whole.
    constexpr float s = Overshoot * 1.525f;
    float u = t / (d / 2);
    if (u < 1) return c / 2 * (u * u * ((s + 1) * u - s)) + b;
    u -= 2;
    return c / 2 * (u * u * ((s + 1) * u + s) + 2) + b;
}

// Out over the first half, in over the second, each with half the change
template<class O, class I> static float OutIn(O out, I in, float t, float b, float c, float d)
{
    // Each half runs through its curve at double speed with c / 2. For the quadratic pair, a
    // quarter of the time gives 0.75 * c / 2, and the motion is slowest in the middle.
    return t < d / 2 ? out(t * 2, b, c / 2, d) : in(t * 2 - d, b + c / 2, c / 2, d);
}
float QuadEaseOutIn(float t, float b, float c, float d) { return OutIn(QuadEaseOut, QuadEaseIn, t, b, c, d); }
float ExpoEaseOutIn(float t, float b, float c, float d) { return OutIn(ExpoEaseOut, ExpoEaseIn, t, b, c, d); }
float CubicEaseOutIn(float t, float b, float c, float d) { return OutIn(CubicEaseOut, CubicEaseIn, t, b, c, d); }
float QuartEaseOutIn(float t, float b, float c, float d) { return OutIn(QuartEaseOut, QuartEaseIn, t, b, c, d); }
float QuintEaseOutIn(float t, float b, float c, float d) { return OutIn(QuintEaseOut, QuintEaseIn, t, b, c, d); }
float CircEaseOutIn(float t, float b, float c, float d) { return OutIn(CircEaseOut, CircEaseIn, t, b, c, d); }
float SineEaseOutIn(float t, float b, float c, float d) { return OutIn(SineEaseOut, SineEaseIn, t, b, c, d); }
float ElasticEaseOutIn(float t, float b, float c, float d) { return OutIn(ElasticEaseOut, ElasticEaseIn, t, b, c, d); }
float BounceEaseOutIn(float t, float b, float c, float d) { return OutIn(BounceEaseOut, BounceEaseIn, t, b, c, d); }
float BackEaseOutIn(float t, float b, float c, float d) { return OutIn(BackEaseOut, BackEaseIn, t, b, c, d); }

float Interpol(Equations eq, float t, float b, float c, float d)
{
    using Curve = float (*)(float, float, float, float);
// The order inside the macro is part of the numbering: Linear is 0, Quad takes 1 to 4, Expo 5 to
// 8, so 10 is CubicEaseIn. A new curve has to keep table and Equations in step.
#define ALL_WAYS(curve) curve##EaseOut, curve##EaseIn, curve##EaseInOut, curve##EaseOutIn
    static const Curve all[] = {Linear, ALL_WAYS(Quad), ALL_WAYS(Expo), ALL_WAYS(Cubic), ALL_WAYS(Quart), ALL_WAYS(Quint),
        ALL_WAYS(Circ), ALL_WAYS(Sine), ALL_WAYS(Elastic), ALL_WAYS(Bounce), ALL_WAYS(Back)};       // as numbered in Equations
#undef ALL_WAYS
    // A number outside the table yields 0, not b; a negative one becomes huge in the cast and
    // fails the same test.
    auto i = size_t(eq);
    return i < std::size(all) ? all[i](t, b, c, d) : 0;
}
}
