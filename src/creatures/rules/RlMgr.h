#pragma once
#include "creatures/items/BT_Generic_Item.h"

namespace Veltrix::Duvorov {
// One thing that a held creature may do
class RlBase {
public:
    virtual ~RlBase() = default;
    bool m_IsTouchInited = false;                          // in the present hold
    Ref<SceneObject> m_Transform;                          // of the creature

    virtual void Init() {}
    virtual void InitTouch() {}
    virtual void ManualStart() {}                          // it takes charge
    virtual void ManualUpdate() {}
    virtual void ManualEnd() {}                            // another rule takes over
    virtual void TouchUp() {}
    virtual bool WantToBeCurrent() { return false; }       // asked in every frame of the hold, in charge or not
    virtual void PlaySound() {}
};

// Decides what a creature does while a finger holds it: the first rule of the list that asks for it is in charge
class RlMgr : public Component {
    DESCRIBED(RlMgr)
public:
    std::vector<std::shared_ptr<RlBase>> m_LRlBase;
    std::shared_ptr<RlBase> m_Current;                     // kept after the touch
    bool isHold = false;
    std::vector<std::string> m_LRuleStack;                 // the rules in charge at each release
    static inline std::vector<Ref<BT_Generic_Item>> m_WorldContent;    // all creatures, gathered once a frame
    static inline float m_LastTime_WorldContent = -1;

    void Add(std::shared_ptr<RlBase> rule, int index);     // below 0: at the end
    template<class T> T* GetRule() const { for (auto& r : m_LRlBase) if (r && typeid(*r) == typeid(T)) return static_cast<T*>(r.get()); return nullptr; }
    template<class T> void RemoveRule()                    // derived ones too
    {
        std::erase_if(m_LRlBase, [](auto& r) { return dynamic_cast<T*>(r.get()) != nullptr; });
        if (dynamic_cast<T*>(m_Current.get())) m_Current = nullptr;
    }
    void TouchDown();
    void LetGo();                                          // whoever opened a mouth for it shuts it
    void ManualUpdate();
    void TouchUp();
};
}
