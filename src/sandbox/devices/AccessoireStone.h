#pragma once
#include "creatures/items/BT_TetriBlock_Item.h"
#include "sandbox/accessories/AccessoireBase.h"
#include "sandbox/devices/StoneManager.h"

namespace Veltrix::Duvorov::Core::Furniture::Accessoire {
struct AccessoireStoneConfig : AccessoireBaseConfig {
    bool IsVertical = true;
    int StoneSize = 0;                                     // 0: as its template says
};

// A beam to build with: it goes from place to place on a grid, falls straight down and then stands firm.
// It stands at depth 5; creatures stand on a plank that it carries before itself.
class AccessoireStone : public AccessoireBase {
    DESCRIBED(AccessoireStone)
public:
    int m_StoneSize = 1;
    bool m_IsVertical = true;
    Vector3 m_LastPos;                                     // where it fitted last

    void Init() override;
    Vector3 AdaptPositionToMouse(Vector3 position) override;
    bool CanConfig_LL(const IConfig* config) const override;
    void Configure_LL(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig_LL() const override;
    void CreatePlanchette(bool vertical);
    static std::vector<Vector3> GetAllPositions(int n, bool vertical);

    void Start() override;
    void Frame() override;
    void Destroyed() override;
    void HitBegan(const Contact& c) override;
private:
    std::shared_ptr<StoneManager> stones;
    Ref<BoxCollider> plank;
};

// The thin foot with which a rod stands on planks. Rods get it in worlds that have beams.
class RodFoot : public Component {
    DESCRIBED(RodFoot)
public:
    static void GiveToAll();
    void Frame() override;
private:
    Ref<BoxCollider> foot;
};
}
namespace Veltrix::Duvorov { using namespace Core::Furniture::Accessoire; }
