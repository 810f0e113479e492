#pragma once
#include "creatures/Neighbours.h"
#include "engine/bodies/Physics.h"
#include "engine/device/Sound.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
class BT_Toolbox_Warp;

// Sucks in a rod that is held under its pipe, and swallows it when it is let go
class BT_ToolBox_Destructor : public Component, public IToolBox_Destructor {
    DESCRIBED(BT_ToolBox_Destructor)
public:
    Ref<SoundSource> m_SwallowSnd;
    Ref<SceneObject> m_ParticleAspirationStrong;
    Ref<Touchable> Tch;                                    // that it looks at

    void RemoveValue(int value) override;                  // from what its pipe has given, on the ladder board only
    void Start() override;
    void Frame() override;
    void Disabled() override { EndFx(); }
private:
    BT_Toolbox_Warp* Pipe() const;
    bool IsOver(const Touchable& held) const;
    void StartFx();
    void EndFx();
    void Swallow(BT_TetriBlock_Item& rod);
    std::vector<Ref<Touchable>> m_Over;                    // held over it in the last frame
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Toolbox; }
