#pragma once
#include "engine/drawing/Picture.h"
#include "engine/objects/SceneObject.h"
#include "sandbox/devices/StoneManager.h"

namespace Veltrix::Duvorov::Core {
// A plan on the ground: each coloured pixel is a cell, half a unit wide, that a resting beam has to cover. Covered cells
// light up; with the last one the object "Win" appears.
class ConstructionLoader : public Component {
    DESCRIBED(ConstructionLoader)
public:
    std::shared_ptr<Picture> m_Map;
    Ref<SceneObject> m_Picture;                            // shows the cells
    bool IsConstructionDone();
    bool IsPositionFilledByStone(Vector3 corner) const;    // true while the cell is open
    void Start() override;
    void Frame() override;
private:
    std::vector<Vector3> Resting() const;                  // all that counts, to ask only when something has moved
    std::shared_ptr<StoneManager> stones;
    std::vector<Vector3> asked;
    bool isDone = false, isAsked = false;
};

namespace BT {
// Between building and playing: each has things of its own
class BT_SwitchPlayContruct : public Component {
    DESCRIBED(BT_SwitchPlayContruct)
public:
    static inline Ref<BT_SwitchPlayContruct> Instance;
    bool m_ContructionMode = true;
    std::vector<Ref<SceneObject>> m_LConstruct, m_LPlay;
    std::shared_ptr<Picture> m_Build, m_Visit;             // what a press leads to
    void Action();
    void Start() override;
    void PointerDown() override;
};
// The finished castle's button: it opens the gate
class BT_ConstructionWin : public Component {
    DESCRIBED(BT_ConstructionWin)
public:
    static inline Ref<BT_ConstructionWin> Instance;
    void Start() override { Instance = this; }
    void PointerDown() override;
};
}
}
