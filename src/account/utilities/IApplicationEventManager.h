#pragma once

// When the app falls asleep and wakes up
namespace Veltrix::ApplicationEvents {
struct IApplicationEventHandler { virtual ~IApplicationEventHandler() = default; };
struct IApplicationSleepHandler : virtual IApplicationEventHandler { virtual void OnApplicationSleep() = 0; };
struct IApplicationResumeHandler : virtual IApplicationEventHandler { virtual void OnApplicationResume(double inactivity) = 0; };     // seconds
struct IApplicationEventManager {
    virtual ~IApplicationEventManager() = default;
    virtual void Add(IApplicationEventHandler& handler) = 0;           // until it is removed; it must outlive that
    virtual void Remove(IApplicationEventHandler& handler) = 0;
};
}
