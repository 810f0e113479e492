/*
 * Turns elapsed time into an eased value. The curves are free functions with one signature, so a
 * tween can swap one for another. A tween keeps only an Equations value and hands it to Interpol
 * on each update, which picks the curve by it. ActionInterpolate passes 0 as the start and adds
 * its own start value to the result.
 */
#pragma once

namespace Veltrix::Duvorov {
// The easing curves of every tween. Each takes the elapsed time, the start value, the change and the duration.
namespace InterpolateFct {
    // The order fixes the numbers: Linear is 0, then each family takes four in the order out, in,
    // in-out, out-in, so QuadEaseOut is 1, ExpoEaseOut 5 and BackEaseOutIn 40. An entry put in the
    // middle would shift those after it and change the meaning of numbers already stored, so new
    // ones belong at the end. Being scoped, the entries can share their names with the functions
    // below without a clash.
    enum class Equations : int {                           // stored by number
        Linear,
        QuadEaseOut, QuadEaseIn, QuadEaseInOut, QuadEaseOutIn,
        ExpoEaseOut, ExpoEaseIn, ExpoEaseInOut, ExpoEaseOutIn,
        CubicEaseOut, CubicEaseIn, CubicEaseInOut, CubicEaseOutIn,
        QuartEaseOut, QuartEaseIn, QuartEaseInOut, QuartEaseOutIn,
        QuintEaseOut, QuintEaseIn, QuintEaseInOut, QuintEaseOutIn,
        CircEaseOut, CircEaseIn, CircEaseInOut, CircEaseOutIn,
        SineEaseOut, SineEaseIn, SineEaseInOut, SineEaseOutIn,
        ElasticEaseOut, ElasticEaseIn, ElasticEaseInOut, ElasticEaseOutIn,
        BounceEaseOut, BounceEaseIn, BounceEaseInOut, BounceEaseOutIn,
        BackEaseOut, BackEaseIn, BackEaseInOut, BackEaseOutIn,
    };
    // A tween that gets this 0 stays at its start value until its time is up, then jumps to the
    // end value.
    float Interpol(Equations eq, float t, float b, float c, float d);      // 0 for an unknown equation

    // The third argument is a change, not an end value: from 10 to 30 it is 20.
    float Linear(float t, float b, float c, float d);
    float QuadEaseOut(float t, float b, float c, float d);
    float QuadEaseIn(float t, float b, float c, float d);
    float QuadEaseInOut(float t, float b, float c, float d);
    float QuadEaseOutIn(float t, float b, float c, float d);
    float ExpoEaseOut(float t, float b, float c, float d);
    float ExpoEaseIn(float t, float b, float c, float d);
    float ExpoEaseInOut(float t, float b, float c, float d);
    float ExpoEaseOutIn(float t, float b, float c, float d);
    float CubicEaseOut(float t, float b, float c, float d);
    float CubicEaseIn(float t, float b, float c, float d);
    float CubicEaseInOut(float t, float b, float c, float d);
    float CubicEaseOutIn(float t, float b, float c, float d);
    float QuartEaseOut(float t, float b, float c, float d);
    float QuartEaseIn(float t, float b, float c, float d);
    float QuartEaseInOut(float t, float b, float c, float d);
    float QuartEaseOutIn(float t, float b, float c, float d);
    float QuintEaseOut(float t, float b, float c, float d);
    float QuintEaseIn(float t, float b, float c, float d);
    float QuintEaseInOut(float t, float b, float c, float d);
    float QuintEaseOutIn(float t, float b, float c, float d);
    float CircEaseOut(float t, float b, float c, float d);
    float CircEaseIn(float t, float b, float c, float d);
    float CircEaseInOut(float t, float b, float c, float d);
    float CircEaseOutIn(float t, float b, float c, float d);
    float SineEaseOut(float t, float b, float c, float d);
    float SineEaseIn(float t, float b, float c, float d);
    float SineEaseInOut(float t, float b, float c, float d);
    float SineEaseOutIn(float t, float b, float c, float d);
    float ElasticEaseOut(float t, float b, float c, float d);
    float ElasticEaseIn(float t, float b, float c, float d);
    float ElasticEaseInOut(float t, float b, float c, float d);
    float ElasticEaseOutIn(float t, float b, float c, float d);
    float BounceEaseOut(float t, float b, float c, float d);
    float BounceEaseIn(float t, float b, float c, float d);
    float BounceEaseInOut(float t, float b, float c, float d);
    float BounceEaseOutIn(float t, float b, float c, float d);
    float BackEaseOut(float t, float b, float c, float d);
    float BackEaseIn(float t, float b, float c, float d);
    float BackEaseInOut(float t, float b, float c, float d);
    float BackEaseOutIn(float t, float b, float c, float d);
}
}
