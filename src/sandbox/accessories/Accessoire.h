#pragma once
#include "creatures/Voice.h"
#include "creatures/items/BT_TetriBlock_Item.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
struct AccessoireConfig : IConfig {};

// A thing that ties itself to the first rod it bumps into: it is worn by it, or carries it
class Accessoire : public Touchable, public IConfigurable {
    DESCRIBED(Accessoire)
public:
    enum class enumStickPoint : int { HEAD, CENTER, FOOT };            // of the rod's stack, where it sits

    Ref<BT_TetriBlock_Item> m_numb;
    Ref<Collider> colliderPhysix;
    bool _isHold = false;
    Vector3 _holdOffset;
    enumStickPoint m_StickPoint = enumStickPoint::HEAD;
    bool canChangeOrientation = false, isVehicule = false;
    InertiaCalculator m_InertiaCalculator;
    float lastX = 0;

    void OnTouchDown() override;
    void OnTouchUp() override;
    void ManualUpdate() override;
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const AccessoireConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void StickNumb();                                      // the rod comes to it
    void StickToNumb();                                    // it goes to the rod
    bool IsTied() const { return bool(m_numb); }
    void ActivatePhysics();
    void DeactivatePhysics();

    void Start() override;
    void HitBegan(const Contact& c) override;
    void HitLasts(const Contact& c) override;
private:
    float RodAbove() const;                                // its centre over this thing's place
    bool carried = false;                                  // nobody has taken the rod off this vehicle
    int hand = -1;                                         // the finger that it follows
    void Follow();
    void Turn();
    void FollowFinger();
};

// Says who comes near, or is let go before it
class Megaphone : public Touchable {
    DESCRIBED(Megaphone)
public:
    float lastEntry = -1;
    Ref<BT_Generic_Item> lastItem;
    float timeBeforeSound = 0.2f;
    Ref<SceneObject> m_Waves;                              // shown while it speaks
    void TriggerBegan(const Contact& c) override { TriggerLasts(c); }
    void TriggerLasts(const Contact& c) override;
    void PhysicsStep() override;
    void Frame() override;
private:
    std::vector<std::pair<Ref<BT_Generic_Item>, float>> around;            // and when each was seen last: who stays doesn't come anew
    float saidAt = -10;
    Silence silence;
};
}
