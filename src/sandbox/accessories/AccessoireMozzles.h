#pragma once
#include "creatures/items/BT_Generic_Item.h"
#include "sandbox/accessories/AccessoireBase.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
struct AccessoireMozzlesConfig : AccessoireBaseConfig { bool Sticked = true; };        // falls and sticks to whom it meets first

// What a creature wears or holds: it sits on the unit over which it was dropped, and falls when its wearer is gone
class AccessoireMozzles : public AccessoireBase {
    DESCRIBED(AccessoireMozzles)
public:
    int m_MinSize = -1, m_MaxSize = -1;                    // of rods it fits; below 1: any
    std::vector<NumType> m_LTypeCompatibilites;            // none: all kinds
    Ref<BT_Generic_Item> m_Num;                            // its wearer, or who is below it while it is dragged
    bool m_EnableStick = false;
    Vector3 m_StickPosition, m_OffsetStick;
    bool m_Sticked = false, m_IsSticking = false;          // worn; falling in search of a wearer
    std::vector<Ref<Collider>> m_LGroundCollider;          // on which it lies

    void Init() override;
    bool CanConfig_LL(const IConfig* config) const override;
    void Configure_LL(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig_LL() const override;
    virtual void Drop();
    virtual Vector3 ComputeOffset(const BT_Generic_Item& item, Vector3 position) const;
    virtual void StickToNums(BT_Generic_Item& item);
    virtual bool NumIsValid(const BT_Generic_Item& item) const;
    void StartDrag();
    void Stick();
    void SetStiking();

    void Created() override;
    void LateFrame() override;
    void TriggerLasts(const Contact& c) override;
    void TriggerEnded(const Contact& c) override;
    void HitBegan(const Contact& c) override { HitLasts(c); }
    void HitLasts(const Contact& c) override;
private:
    void SetGround(bool on);
};
}
