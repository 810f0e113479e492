#pragma once
#include "engine/drawing/Movie.h"
#include "foundation/touch/Touchable.h"

namespace Veltrix::Duvorov::Core::Menus::Intro {
// The title: its round button begins the game, the back key leaves the app
class MenuMarketMgr : public Component {
    DESCRIBED(MenuMarketMgr)
public:
    Ref<Touchable> playButton;
    void OnPlay();
    void Created() override;
    void Frame() override;
};
// A title stands upright, sings and counts as a page in reports
class InitPanel : public Component {
    DESCRIBED(InitPanel)
public:
    Ref<Movie> m_Name;                                     // its letters drop in with the tune, then one of them goes on blinking
    int m_NameRests = 0;                                   // from this frame on
    void Created() override;
    void Frame() override;
};
}
