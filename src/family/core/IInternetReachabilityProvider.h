/*
 * Lets code ask through an interface whether the internet can be reached, with the answer supplied
 * by a function given at construction.
 */
#pragma once
#include <functional>

namespace Tamboro::Family::Service {
struct IInternetReachabilityProvider {
    virtual ~IInternetReachabilityProvider() = default;
    virtual bool IsInternetReachable() const = 0;          // asked anew each time
};
class InternetReachabilityProvider : public IInternetReachabilityProvider {
public:
    // The function must not be empty: calling an empty std::function throws.
    explicit InternetReachabilityProvider(std::function<bool()> callback) : callback(std::move(callback)) {}
    bool IsInternetReachable() const override { return callback(); }
private:
    std::function<bool()> callback;
};
}
