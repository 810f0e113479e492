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
// The game's name
class TitleLetters : public Component {
    DESCRIBED(TitleLetters)
public:
    Ref<Movie> m_Name;                                     // its letters drop in, then one of them goes on blinking
    int m_NameRests = 0;                                   // from this frame on
    void Frame() override;
};
// A title stands upright, sings and counts as a page in reports
class InitPanel : public TitleLetters {
    DESCRIBED(InitPanel)
public:
    void Created() override;
};
}
