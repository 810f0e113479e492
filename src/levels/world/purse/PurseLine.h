#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Text.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Purse {
// A star on its way to the purse, the object "CoinCounter"
class AnimPieceScript : public Component {
    DESCRIBED(AnimPieceScript)
public:
    Ref<SceneObject> t;                                    // the purse
    float m_StartTime = -1;
    Vector3 m_StartPos;
    void Created() override;
    void Frame() override;
    void Destroyed() override;                             // it counts, also when the child has left before it arrived
};

// How many of a kind are in stock
class CounterScript : public Component {
    DESCRIBED(CounterScript)
public:
    Ref<TextLabel> m_TextMesh;
    std::string m_Key = "Star";
    Ref<SpriteRenderer> m_Icon;                            // shows that kind
    Ref<SceneObject> m_Shut, m_Open;                       // the purse opens for a star that comes
    void Start() override;
    void Frame() override;
};

// A line of the purse: things are drawn out of it into the scene, and put back
class DragToSpend : public Touchable {
    DESCRIBED(DragToSpend)
public:
    Vector3 v;                                             // where the last one came out
    Ref<SceneObject> g;                                    // that was drawn out last
    Ref<Touchable> dropInto;                               // a thing held over the line
    std::string m_DropIntoCondition = "Star", m_SpendKey = "Star";     // what it takes, and what it hands out; "": it takes all
    bool m_AllowDropOut = true;
    void OnTouchDown() override;
    void Frame() override;
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact&) override { dropInto = nullptr; }
private:
    bool Takes(const std::string& name) const;
};
}
