#pragma once
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Intro {
// The title: its round button begins the game, the back key leaves the app
class MenuMarketMgr : public Component {
    DESCRIBED(MenuMarketMgr)
public:
    Ref<Touchable> playButton;
    std::string m_SceneToLaunch = "BlockWorld";
    void OnPlay();
    void Created() override;
    void Frame() override;
};
// A title stands upright, sings, counts as a page in reports, and shows all its flags on a narrow screen too
class InitPanel : public Component {
    DESCRIBED(InitPanel)
public:
    void Created() override;
    void Frame() override;
private:
    static constexpr float height = 14.222f, width = 10.667f;          // what is seen at least
};
}
