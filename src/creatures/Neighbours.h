#pragma once
#include "engine/objects/SceneObject.h"
#include <functional>

// What the creatures ask of boards, tutorials and tools that a scene may have. Whoever is one derives from it and
// puts itself into `Instance`; in scenes without it that is null.
namespace Veltrix::Duvorov {
class BT_Generic_Item;
class BT_TetriBlock_Item;

template<class T> struct Neighbour {
    virtual ~Neighbour() = default;
    static inline Ref<T> Instance;
};

struct IGooseBoard : Neighbour<IGooseBoard> {              // the ladder board
    virtual BT_TetriBlock_Item* GetSpotLighted() = 0;
};
struct IGoosePlateform : Neighbour<IGoosePlateform> {
    virtual bool ContainOneItem(const std::vector<BT_Generic_Item*>& items) = 0;
};
struct IScBiggerZone : Neighbour<IScBiggerZone> {
    virtual BT_TetriBlock_Item* getBiggerMozzle() = 0;     // the tallest rod, or null
    Vector3 m_TargetCamPos;
    float LastEatTime = 0;                                 // that concerns the tallest rod
};
struct IBT_Tirette : Neighbour<IBT_Tirette> {              // the level list that is pulled down over a game
    enum class State { Down, GoingUp, Up, GoingDown, Coin };
    State m_State = State::Down;
};
struct ITutoIntro : Neighbour<ITutoIntro> { virtual void ClearText() = 0; };
struct ITutoOneEatOne : Neighbour<ITutoOneEatOne> { Ref<BT_TetriBlock_Item> m_BloclOne; };
struct ITutoSlice : Neighbour<ITutoSlice> { virtual void Restore() = 0; };
struct IRocketScript { virtual ~IRocketScript() = default; virtual void OnUserPay(SceneObject& item) = 0; static inline Ref<IRocketScript> CurrentSelected; };
struct IToolBox_Destructor : Neighbour<IToolBox_Destructor> { virtual void RemoveValue(int value) = 0; };
struct IScTetriBlock { virtual ~IScTetriBlock() = default; };          // marks the controllers of block worlds

// Set by the rooms that know the answer
namespace Neighbours {
    inline std::function<bool()> CameraSequencePlays;                  // of the ladder board
    inline std::function<void(Vector3)> MoveBasket;                    // with all that lies in it
    inline std::function<void(bool)> PiecesInputResponsive;            // whether the picture puzzle's pieces answer fingers
    inline std::function<bool(int)> PowerIsWanted;                     // whether a receptor waits for rods of that power of ten
    inline std::function<int()> AddedOnBoard;                          // by the squares of the ladder board
    inline std::function<void()> LeaveMapRoom;                         // past its end, to the next one
}
}
