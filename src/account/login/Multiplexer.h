#pragma once
#include <memory>

namespace Veltrix::AccountServices {
// Stands for one of several, chosen anew at every call
template<class T> class Multiplexer {
public:
    virtual ~Multiplexer() = default;
    std::shared_ptr<T> Delegate() const { return Select(); }
protected:
    virtual std::shared_ptr<T> Select() const = 0;
};
}
