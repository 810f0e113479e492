#pragma once
// The frame's side of the clock
namespace ClockCare {
    void Tick();                                           // the next frame begins
    bool PhysicsDue();                                     // is there a physics step left in this frame? Then its time has come
    void EndPhysics();                                     // from here on Now() is the frame's time again
    void PassRealTime(double seconds);                     // or back; without a window real time is a number
    double Slept();                                        // seconds that the device has slept since the last call
    void UseSystemTime(bool use);
    void Reset();
}
