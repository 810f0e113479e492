#pragma once
#include "engine/base/Tasks.h"
#include <string>

namespace Veltrix::AccountServices::Backend {
struct IConnectionChecker {
    virtual ~IConnectionChecker() = default;
    virtual const std::string& Endpoint() const = 0;
    virtual Task<bool> Ping(CancellationToken cancellationToken) = 0;  // whether anybody answers; an error is an answer
};
class ConnectionChecker : public Shared, public IConnectionChecker {
public:
    struct Settings { std::string endpoint; };             // without one nobody is asked, and all is well
    explicit ConnectionChecker(Settings settings) : settings(std::move(settings)) {}
    const std::string& Endpoint() const override { return settings.endpoint; }
    Task<bool> Ping(CancellationToken cancellationToken) override;
private:
    Settings settings;
};
}
