#pragma once
#include "foundation/touch/Touchable.h"

// Ways between home, the map of the planets and their rooms
namespace Veltrix::Duvorov::Core::Menus::Interface {
// A tap leads on. Portals stand in the world, where swipes begin, too.
class Portal : public Touchable {
public:
    void OnTouchDown() override;
    void OnTouchUp() override;
protected:
    virtual void Leave() = 0;
private:
    Vector3 pressedAt;
};
class BT_Portal : public Portal {                          // home, or to the room that comes next
    DESCRIBED(BT_Portal)
public:
    bool isHome = false;
    void Start() override;                                 // its cloth shows the planet
protected:
    void Leave() override;
};
class BT_Hub : public Portal {                             // to the map of the planets
    DESCRIBED(BT_Hub)
public:
    bool LevelFinished = true;                             // at the end of a row: the next one begins
protected:
    void Leave() override;
};
class BT_ReturnToPreviousScene : public Touchable {        // one room back
    DESCRIBED(BT_ReturnToPreviousScene)
public:
    void OnTouchDown() override;
    void Frame() override;                                 // the back key, too
};
}
