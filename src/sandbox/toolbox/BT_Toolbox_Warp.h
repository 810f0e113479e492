#pragma once
#include "creatures/items/BT_Generic_Item.h"

namespace Veltrix::Duvorov::Core::Menus::Interface::Toolbox {
class ToolBoxBlocInfo;

// A pipe: taps make creatures fall out of it
class BT_Toolbox_Warp : public Touchable {
    DESCRIBED(BT_Toolbox_Warp)
public:
    enum class CreateMode : int { UNIT, MULTI, SPECIALUNIT, BRICKMULTI };          // one for a tap, as many as taps, always the same, a beam as long as taps
    enum class WarpType : int { Block, Ball };

    float m_LastClickTime = 0;                             // 0: no count is running
    int m_CurrentCounter = 0;
    Ref<BT_Generic_Item> m_NumCreated;
    int m_MaxTotalValue = 40;                              // in a scene that holds more it gives nothing
    int m_ForcedValue = -1;
    bool m_Compressed = false;                             // balls come as flame balls
    WarpType m_Type = WarpType::Block;
    CreateMode m_Mode = CreateMode::UNIT;
    int m_TenPow = 0;
    Ref<SceneObject> m_Bouchon, m_SpawnPos;                // while the cap is shown, the pipe is closed
    bool m_PlaySoundValue = false;
    float LastClickTime = 0;                               // when it last made something
    int m_SoundID = -1, TotalValue = 0;

    void OnTouchDown() override;
    void ManualUpdate() override;
    BT_Generic_Item* Create(int value);                    // null outside 1 to 10
    virtual void CreateBrick(int value);
    std::vector<BT_Generic_Item*> UpdateCounter();
    int GetCurrentValue() const { return m_CurrentCounter; }
    int GetFullValue() const;
    BT_Generic_Item* GetNumCreated() const { return m_NumCreated.get(); }
    void PlayBouchonSound();
    void PlayTocSound();
    void PlayVoidPipeSound();
    void PlayFinalSound();
protected:
    virtual std::string BrickKey() const { return "Wood"; }
private:
    Vector3 SpawnPoint() const;
    float SidewaysPush(const BT_Generic_Item& made) const;
    bool HasRoom() const;
    void SpeakCount();
    void SpeakReaction();
    void ShowOverheating();
    void Squeeze();
    float squeezedAt = -1, swellsAt = -1;
};
// With the cloth of its power of ten
class BT_Toolbox_Bloc : public BT_Toolbox_Warp {
    DESCRIBED(BT_Toolbox_Bloc)
public:
    std::vector<Ref<SceneObject>> m_GOTenPow;
    void Refresh(int value);                               // it always gives this one
    void Start() override;
};
// Always gives the same number
class BT_ToolBox_Specific : public BT_Toolbox_Bloc {
    DESCRIBED(BT_ToolBox_Specific)
public:
    Ref<ToolBoxBlocInfo> m_TlbInfo;
    void Start() override { Refresh(m_ForcedValue); }
};
// Gives beams to build with
class BT_ToolBox_Brick : public BT_Toolbox_Bloc {
    DESCRIBED(BT_ToolBox_Brick)
public:
    std::string m_BrickKey = "Wood";
    void Start() override { Refresh(m_ForcedValue); }
protected:
    std::string BrickKey() const override { return m_BrickKey; }
};
}
namespace Veltrix::Duvorov { using namespace Core::Menus::Interface::Toolbox; }
