/*
 * Keeps game, physics and real time for a loop of fixed frames. ClockCare::Tick adds a sixtieth of
 * a second to real time and the same, scaled, to game time; PhysicsDue then lets physics catch up
 * in steps of 0.02. During such a step Now returns the physics time.
 */
#include "engine/base/Clock.h"
#include "engine/base/ClockCare.h"
#include <algorithm>
#include <ctime>
#include <utility>

constexpr double Tick = 1 / 60.0, Step = 0.02;

static struct {
    double game = 0, physics = 0, real = 0, start = 0;
    float now = 0, scale = 1;                              // game time is rounded once a frame, so that equal times compare equal
    long frames = 0;
    bool inPhysics = false, systemTime = false;
} clock_;

static double Read(clockid_t which)
{
    timespec t{};
    clock_gettime(which, &t);
    return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
}
#ifdef CLOCK_BOOTTIME
static double SystemTime() { return Read(CLOCK_BOOTTIME); }            // goes on while the device sleeps, the other one stops
#else
static double SystemTime() { return Read(CLOCK_MONOTONIC); }
#endif

float Now() { return clock_.inPhysics ? float(clock_.physics) : clock_.now; }
float FrameDuration() { return float(Tick) * clock_.scale; }
float PhysicsNow() { return float(clock_.physics); }
double RealNow() { return clock_.systemTime ? SystemTime() - clock_.start : clock_.real; }
long FrameCount() { return clock_.frames; }
float TimeScale() { return clock_.scale; }
void SetTimeScale(float scale) { clock_.scale = std::max(0.f, scale); }

namespace ClockCare {
void Tick()
{
    ++clock_.frames;
    // ::Tick is the constant, which the function of the same name hides here.
    clock_.game += ::Tick * double(clock_.scale);
    clock_.now = float(clock_.game);
    clock_.real += ::Tick;
}
bool PhysicsDue()
{
    // To be called until it returns false: at scale 1, 6 frames reach 0.1 and yield 5 steps. The
    // 1e-6 keeps rounding from delaying the fifth.
    clock_.inPhysics = clock_.physics + Step <= clock_.game + 1e-6;
    if (clock_.inPhysics) clock_.physics += Step;
    return clock_.inPhysics;
}
void EndPhysics() { clock_.inPhysics = false; }
void PassRealTime(double seconds)
{
    clock_.real += seconds;
    // Moving the start back advances RealNow in system mode as well.
    clock_.start -= seconds;
}
double Slept()
{
    // Where CLOCK_BOOTTIME exists, the two clocks drift apart by the time slept. The first call
    // only sets the mark and gives about 0.
    static double before = SystemTime() - Read(CLOCK_MONOTONIC);
    double now = SystemTime() - Read(CLOCK_MONOTONIC);
    return now - std::exchange(before, now);
}
void UseSystemTime(bool use) { clock_.systemTime = use; clock_.start = SystemTime(); }
void Reset() { bool system = clock_.systemTime; clock_ = {}; UseSystemTime(system); }
}

void Stopwatch::Start() { if (!running) { running = true; since = RealNow(); } }
void Stopwatch::Stop() { if (running) { sum += RealNow() - since; running = false; } }
void Stopwatch::Reset() { sum = 0; running = false; }
void Stopwatch::Restart() { Reset(); Start(); }
// Built on RealNow, so the time scale does not touch it.
double Stopwatch::Elapsed() const { return sum + (running ? RealNow() - since : 0); }
