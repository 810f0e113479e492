#pragma once
#include <memory>

namespace Nimbal::Persistence {
// Something whose whole state can be read and replaced
template<class T> struct IStateable {
    virtual ~IStateable() = default;
    virtual void SetState(std::shared_ptr<T> state) = 0;
    virtual std::shared_ptr<T> GetState() = 0;
};
}
