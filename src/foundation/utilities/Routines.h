/*
 * Lets a caller start a routine and read a result from it later, and caches a function's result
 * for the length of a frame. A wrapper steps the inner routine, passes its pauses on, and stops at
 * the first one that carries a T. Value and failure land in an object that caller and wrapper
 * share.
 */
#pragma once
#include "engine/base/Clock.h"
#include "engine/objects/Component.h"
#include "engine/base/Routine.h"

namespace Veltrix::Duvorov {
// A routine that ends with a value: the first T it hands out. Its failure waits for whoever reads the value.
template<class T> class ValueRoutine {
public:
    T Value() const
    {
        // Until a T has been handed out, or if the routine ends without one, the result is a
        // default T.
        if (e) std::rethrow_exception(e);
        return returnVal;
    }
    T returnVal{};
    std::exception_ptr e;
    RoutineHandle handle;
};
namespace RoutineExtension {
    template<class T> Routine InternalRoutine(std::shared_ptr<ValueRoutine<T>> result, Routine routine)
    {
        while (true) {
            try { routine.Step(); } catch (...) { result->e = std::current_exception(); co_return; }
            if (routine.Done()) co_return;
            auto pause = routine.Waits();
            // The type must match exactly: an int is not taken for a float.
            if (auto* value = std::any_cast<T>(&pause.value)) {
                result->returnVal = *value;
                co_return;
            }
            co_yield pause;
        }
    }
    template<class T> std::shared_ptr<ValueRoutine<T>> StartValueRoutine(Component& component, Routine routine)
    {
        auto result = std::make_shared<ValueRoutine<T>>();
        result->handle = component.Begin(InternalRoutine<T>(result, std::move(routine)));
        return result;
    }
}
// Computes at most once a frame
template<class T> class PerFrameFuncCache {
public:
    explicit PerFrameFuncCache(std::function<T()> f) : m_Proxied(std::move(f)) {}
    const T& Value()
    {
        // The frame is stored before m_Proxied runs, so a nested read gets the old value instead
        // of recursing.
        if (std::exchange(m_LastFrame, FrameCount()) != FrameCount()) m_Cached = m_Proxied();
        return m_Cached;
    }
private:
    std::function<T()> m_Proxied;
    T m_Cached{};
    long m_LastFrame = -1;
};
}
