#pragma once
#include "engine/content/Content.h"
#include "foundation/records/FactoryRegistry.h"
#include "foundation/touch/Touchable.h"
#include "modes/preschool/rewards/Reward.h"

class Body;
namespace Veltrix::Duvorov::Core::PreSchool {
// A gift that floats down. Touched, it bursts, and what was in it stands there.
class BoxCadeau : public Touchable {
    DESCRIBED(BoxCadeau)
public:
    using Factory = std::shared_ptr<FactoryRegistry<IConfigurable>>;
    std::shared_ptr<Template> m_BoxExplosionFxPrefab;
    RewardRef m_Reward;
    Factory m_Factory;
    bool needOneUpdate = true;                             // not in the frame in which it was made

    static BoxCadeau* CreateBox(RewardRef reward, Factory factory);
    void OnTouchDown() override;
    void Frame() override;
    void PhysicsStep() override;
private:
    void SteerClear(Body& body) const;
    bool m_HasFallen = false;
};
}
