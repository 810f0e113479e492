#pragma once
#include "creatures/Neighbours.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include <array>

namespace Veltrix::Duvorov {
class GoalBiggerZone;

// The tower game: the view follows the tallest rod upwards, and from 100 on shows all of it
class ScBiggerZone : public Component, public IScBiggerZone {
    DESCRIBED(ScBiggerZone)
public:
    enum class CamState { Down, Up, Manual };              // on the ground, at the top, all of the tower
    enum class CamZoomState { ZoomIn, ZoomOut };
    // The heights of the last seconds: a rod that is merged or falls over for a moment doesn't shake the view
    struct HeightMgr {
        struct HeightData { float m_Height = 0, m_Time = 0; };
        std::array<HeightData, 200> m_H;
        int count = 0;
        void AddValue(float height);
        float GetMaxValue(float delay) const;
    };

    static inline Ref<ScBiggerZone> Instance;
    CamState m_State = CamState::Down;
    CamZoomState m_ZoomState = CamZoomState::ZoomIn;
    Vector3 m_PosCamFloor;                                 // the view from the ground
    bool CanUp = false;                                    // the tallest rod is higher than that view
    float lastMaxPos = 0, lastMaxSize = 1;                 // at the last new record
    float m_TargetCamSize = 8;
    Ref<SceneObject> m_ToolBox, m_SceneMax;
    Ref<GoalBiggerZone> m_GBZ;
    float fv = 0, fvs = 0;                                 // the tallest rod: lately, and in this frame
    HeightMgr m_HeightMgr;

    static const std::vector<Ref<BT_TetriBlock_Item>>& Global_LTetriBlock_Item();
    static BT_TetriBlock_Item* FindBiggestMozzle();
    static float GetBiggestFullValue();
    static float GetHighestHead();
    static BT_TetriBlock_Item* getHigherBloc(bool notHeld);
    static bool OneIsHold();
    BT_TetriBlock_Item* getBiggerMozzle() override;
    std::string GetCurrentChapter();
    void Follow() { LastEatTime = Now(); }                 // the view moves for a second
    bool GroundIsSeen() const;
    void Reset();                                          // as on the ground, for a new stage

    void Created() override;
    void Frame() override;
    void Destroyed() override;
private:
    void Work();
    void ChooseTarget();
    void MoveCamera() const;
    void SetCanUp(bool can);
    GoalBiggerZone* Goal();
};
}
