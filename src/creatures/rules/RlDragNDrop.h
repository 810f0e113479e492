#pragma once
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/rules/RlMgr.h"
#include "engine/device/Sound.h"

namespace Veltrix::Duvorov {
// The creature follows the finger, is thrown when it is let go, and has its say when it is picked up
class RlDragNDrop : public RlBase {
public:
    Vector3 FingerDownPosition, FingerOverPosition, DownPosition, OverPosition, offset;
    Ref<BT_Generic_Item> itm;
    static constexpr int ANumberReac[11] = {0, 9, 4, 4, 5, 3, 5, 6, 4, 8, 6};      // reactions of each creature
    static inline Ref<BT_Ball_Item> currentclosest;

    void Init() override;
    void InitTouch() override;
    void ManualStart() override;
    void ManualUpdate() override;
    void ManualEnd() override;
    void TouchUp() override;
    bool WantToBeCurrent() override { return true; }
    void PlaySound() override;

    int ManageJoint(bool on);                              // physics of the whole chain
    static std::string GetReacFileName(int value, int reaction);
    static std::string RandomFileName(int value, bool includeVoices);              // "" when there is nothing to say
    static std::string RandomFileNameVoice(int value);
    static Task<> PlayMozzleVoice(std::string path);
    static Vector3 GetAveragePos(const std::vector<Vector3>& points);
protected:
    Vector3 FingerPoint() const;                           // in the world
private:
    int finger = -1;                                       // that it follows
    void GoOnWithOtherFinger();
    void PanAtTheEdge();
    void LetGoOfPulledRod();
    void LiftOutOfTheGround();
};
}
