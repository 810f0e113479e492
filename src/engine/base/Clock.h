#pragma once

// Game time: one value for a whole frame, the physics clock inside physics steps and contact hooks. Never 0 in a hook.
float Now();
float FrameDuration();                                     // 1/60 x time scale: 0 while the game stands still
float PhysicsNow();                                        // stands still between physics steps
constexpr float PhysicsDuration() { return 0.02f; }
double RealNow();                                          // since the start, unscaled; goes on while the device sleeps
long FrameCount();
float TimeScale();
void SetTimeScale(float scale);

// Real time that adds up
class Stopwatch {
public:
    void Start();
    void Stop();
    void Restart();
    void Reset();
    bool IsRunning() const { return running; }
    double Elapsed() const;                                // seconds
private:
    double sum = 0, since = 0;
    bool running = false;
};
