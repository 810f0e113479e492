#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/ActionBase.h"
#include "foundation/touch/Touchable.h"

// A room to try the toolkit in (./run TestRoom): what answers a finger, a hand that shows how, things that fade and bounce
namespace Veltrix::Duvorov {
// Sinks under its finger, may be carried about, springs back when let go and may then call a method of another object's component
class SpringButton : public Touchable {
    DESCRIBED(SpringButton)
public:
    std::string m_Sound;
    Ref<Component> m_Target;
    std::string m_Method;
    bool m_Follows = false;                                // its finger
    void Created() override { m_Size = object().LocalScale(); m_Home = object().Position(); }
    void Frame() override;
    void OnTouchDown() override;
    void OnTouchUp() override;
    void OnDrag() override;
private:
    void ScaleTo(float size, float seconds, bool springs);
    Vector3 m_Size, m_Home;
    float m_Now = 1;
    ActionMgr m_ActMgr;
};

class TestRoom : public Component {
    DESCRIBED(TestRoom)
public:
    Ref<SceneObject> m_Hand;
    std::vector<Ref<SceneObject>> m_Places;                // the hand goes from one to the next
    Ref<SpriteRenderer> m_Star;
    Ref<TextLabel> m_Title;
    void ShowHand();                                       // it glides to each place and taps there; the place answers
    void DropStar();                                       // falls, bounces, fades and is there again
    void SwitchMusic();
    void Frame() override { m_ActMgr.Update(); m_Tour.Update(); }
private:
    bool m_MusicPlays = false;
    ActionMgr m_ActMgr, m_Tour;
};
}
