#pragma once
#include "engine/base/Container.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov {
// Finds the touchable under each new finger (or the mouse) and follows that finger by its id. The app has one dispatcher;
// a scene may build one of its own, which shares registry, state and block flag with it: one press arrives once.
class TouchManager : public Shared, public IInitializable, public ITickable, public IDisposable {
public:
    enum class TouchState { ClickDown, ClickUp, Stationnary, Drag, None };

    ~TouchManager() override;
    void Initialize() override { ManualStart(); }
    void Tick() override { ManualUpdate(); }
    void Dispose() override;
    void ManualStart();
    void ManualUpdate();

    void Register(Touchable& t);
    void UnRegister(Touchable& t);
    static Touchable* GetTouchableAtPosition(Vector2 screenPosition);
    static Touchable* GetTouchableFromTouchID(int id);

    static inline TouchManager* Instance = nullptr;

    static inline bool m_BlockInput = false;               // set while a dialog or tutorial owns the screen
    static inline TouchState CurrentState = TouchState::None;           // what happened in this frame, the last event counts
    static inline bool HasStartDraging = false;
    static inline Ref<Touchable> CurrentTouchable;
    static inline std::vector<Ref<Touchable>> m_LTouchable;
    static inline Ref<Touchable> focused;                  // that a held mouse press belongs to; others may hand it over
    static inline bool hold = false;

    static constexpr float m_MouseScrollThreshold = 2, m_DragTimeTreshold = 0.5f;
private:
    static void ComputeUsingTouch();
    static void ComputeUsingMouse();
    static void NoteLost();
    static void ReleaseLost();
    static void ReleaseHoldersOf(int finger, const Touchable* except = nullptr);
    static inline Vector2 m_MousePosStart, m_MouseLastPos;
    static inline float m_StartDragTime = 0;
};

// Remembers the last touched element for a while after the finger has left it
class TouchableRetention : public Component {
    DESCRIBED(TouchableRetention)
public:
    TouchManager* m_TouchMgr = nullptr;
    Ref<Touchable> m_Touchable;
    float m_StarTime = 0, m_FollowTime = 1;
    bool m_FollowLastTch = false;
    void Start() override;
    void Frame() override { ComputeRetention(); }
    void ComputeRetention();
    Touchable* GetTouchable() const { return m_Touchable.get(); }
    template<class T> T* GetTouchableAs() const { return dynamic_cast<T*>(m_Touchable.get()); }
};
}
