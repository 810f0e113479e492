#pragma once
#include "creatures/items/BT_Generic_Item.h"

namespace Veltrix::Duvorov {
// A rod: a column of 1 to 10 cells. Its object is stretched to its value; its centre is the rod's.
class BT_TetriBlock_Item : public BT_Generic_Item {
    DESCRIBED(BT_TetriBlock_Item)
public:
    Ref<BoxCollider> m_ColliderTouch;                      // larger than the rod: small fingers miss
    bool m_AllowOnlyMove = false;                          // never cut, never eats
    Ref<SceneObject> m_CenterPicto;
    float m_LastOffset = -1;
    float TargetRotationOld = 0, TargetRotation = 0, RotStartTime = -1, RotDuration = 1;

    BT_TetriBlock_Item* GetRoot() const;                   // the top rod of its stack
    void InitRules();
    void CompleteRules();                                  // it may be dragged and eats, also if a lesson had forbidden it
    void Slice(int firstpart);                             // cells kept in the lower piece
    Vector3 ComputeCenterPosition() const;                 // of the whole stack
    void InitRotInterpol(float angle, bool immediate);
    Vector3 UprightPosition() const;                       // where it would be with its stack turned upright
    void RotateAllBlock(Vector3 centre, float angle);
    void RefreshCollider(int more, bool force);
    void DeclareKnowledgeSubstraction(int a, int b);
    void ShowParticulesSlice(Vector3 point);

    void OnDoubleTouchDown() override;                     // a ten becomes one of the next power, where that is wanted
    void ManualStart() override;
    void CustomUpdate() override;
    void DestroyAllChain() override;
    bool IsHoldRecurs() const override;
    BT_Generic_Item* GetGenericRoot() override { return GetRoot(); }
    int GetFullValue() override;
    int GetHeight() const override;
    int GetHeightDown() const;                             // from this rod to the bottom of its stack
    void PhysicsStep() override {}
protected:
    Vector3 ShadowPoint() override { return ComputeCenterPosition(); }
private:
    void AddFlame();
    void AddingFloorPatch();
    bool RemoveIfFallen();
    void Turn();
    float marginX = 0, marginY = 0;                        // of the touch box, in world units
    bool wasJoined = false;
};
}
