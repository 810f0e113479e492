/*
 * Counts quick presses on a widget and, when the series is long enough, reports two made-up
 * failures to the log. The controller does the counting and the thrower does the reporting, once
 * at once and once from a routine a frame later, so both ways of failing are tried.
 */
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Routine.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Widget.h"

// Do crash reports arrive? Ten quick taps on a certain spot send two.
namespace Veltrix::AccountServices::Utilities {
class ExceptionThrower : public Component {
    DESCRIBED(ExceptionThrower)
public:
    void ThrowExceptions()
    {
        Throw("Test throw Exception");
        Begin(ThrowLater());
    }
private:
    // The exception is only built and handed to the log. Nothing is thrown, so the caller goes on
    // with its next line.
    static void Throw(const char* message) { Log::Failure(std::make_exception_ptr(Failure(message))); }
    Routine ThrowLater()
    {
        co_yield Pause::Frame();
        Throw("Test throw Coroutine Exception");
        co_yield Pause::Frame();
    }
};
class ExceptionThrowerController : public Widget {
    DESCRIBED(ExceptionThrowerController)
public:
    ExceptionThrowerController() { takesPresses = true; }
    Ref<ExceptionThrower> exceptionThrower;
    float tapTimeThreshold = 0.2f;                         // between two taps of a series
    int tapCountThreshold = 10;
    void PressBegan(Vector2) override
    {
        float now = Now();
        // A tap that comes too late counts as the first of a new series, not as none. With 0.2,
        // taps at 1.0, 1.1 and 1.5 count 1, 2, 1.
        successiveTap = now - timeStamp < tapTimeThreshold ? successiveTap + 1 : 1;
        if (successiveTap >= tapCountThreshold) {
            if (exceptionThrower) exceptionThrower->ThrowExceptions();
            // Starts over, so an eleventh quick tap counts as 1 and doesn't report again.
            successiveTap = 0;
        }
        timeStamp = now;
    }
private:
    int successiveTap = 0;
    float timeStamp = 0;
};
DESCRIBE(ExceptionThrower, Component) {}
DESCRIBE(ExceptionThrowerController, Widget) { FIELDS(exceptionThrower, tapTimeThreshold, tapCountThreshold) }
}
