#pragma once
#include "Log.h"
#include <functional>
#include <memory>
#include <vector>

struct CancellationState;

// Asked by long tasks whether someone still wants their result. One made by itself is never cancelled.
class CancellationToken {
public:
    CancellationToken() = default;
    explicit CancellationToken(std::shared_ptr<CancellationState> s) : state(std::move(s)) {}
    bool IsCancelled() const;
    bool WakesUp(long step) const;                         // cancelled before this step of tasks
    void ThrowIfCancelled() const { if (IsCancelled()) throw Cancelled(); }
    void OnCancel(std::function<void()> f) const;          // at once if it is cancelled already
    int Number() const;                                    // for log lines
private:
    friend class CancellationSource;
    std::shared_ptr<CancellationState> state;
};

// Cancels what was begun with its tokens. Dropping it does not: an owner that goes away cancels first.
class CancellationSource {
public:
    CancellationSource();
    static CancellationSource Linked(std::vector<CancellationToken> to);     // cancelled as soon as one of them is
    CancellationToken Token() const { return CancellationToken(state); }
    bool IsCancelled() const;
    void Cancel();                                         // runs its callbacks inside the call; waiting tasks end in the next step
    void CancelAfter(float gameSeconds);
private:
    std::shared_ptr<CancellationState> state;
};
