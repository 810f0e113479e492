#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Renderer.h"
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov::Core {
namespace BT { class BT_Inventory_Item; }

// One place on the shelf
struct ProgressionSlot : Record {
    std::string m_Item;                                    // path of its template
    bool m_IsLocked = true;
    int m_Index = -1;
};
struct ProgressionDisplayerConfig : IConfig { std::vector<std::shared_ptr<ProgressionSlot>> LState; };

// The shelf of rewards: forty things to wear and to furnish with. What is still to come stands there as a dark shape.
class ProgressionDisplayer : public Component, public IConfigurable {
    DESCRIBED(ProgressionDisplayer)
public:
    static inline Ref<ProgressionDisplayer> Instance;
    static inline std::vector<std::shared_ptr<ProgressionSlot>> m_LSlot;           // the same for all shelves of a run
    std::shared_ptr<Template> m_ButtonPrefab;
    std::vector<Ref<BT::BT_Inventory_Item>> m_LBTProgression;          // in the order of the places

    bool Unlock(int i);                                    // false if nothing changed
    void UnlockWork();                                     // lets the newest thing grow into its place
    void SetSlot();
    bool CanConfig(const IConfig* config) const override { return dynamic_cast<const ProgressionDisplayerConfig*>(config); }
    void Configure(const std::shared_ptr<IConfig>& config) override;
    std::shared_ptr<IConfig> GetConfig() const override;
    void Created() override;
    void Frame() override;
private:
    void RemoveButtons();
};

// The picture of something new, which flies to the shelf's button and opens the shelf
class AnimUnlock : public Component {
    DESCRIBED(AnimUnlock)
public:
    static inline std::vector<std::string> m_LToShow;      // names of pictures that wait for their place to be shown
    void Start() override;
    void Frame() override;
private:
    Ref<SceneObject> t;                                    // the button
    float m_StartTime = -1;
    Vector3 m_StartPos;
    std::shared_ptr<Picture> picture;
};

namespace BT {
// One thing on the shelf
class BT_Inventory_Item : public Component {
    DESCRIBED(BT_Inventory_Item)
public:
    static inline std::vector<std::shared_ptr<Picture>> LTexture;      // of what was unlocked and not yet shown
    using Giver = std::function<void(std::shared_ptr<IConfig> thing, Vector2 from)>;
    static inline Giver m_GiveOut;                         // set by those who make gift boxes
    Ref<SceneObject> m_ItemRender;
    std::shared_ptr<Template> m_ToPop;
    bool IsLocked = true;

    std::shared_ptr<Picture> GetTexture(const ProgressionSlot& slot);
    void SetCurrentItem(const ProgressionSlot& slot);
    std::shared_ptr<Picture> Shown() const;
    void Pop();                                            // takes it out
    void LaunchUnlockAnim();
    static Vector3 GetScale(const Picture& texture);       // fits it into a square that lies in x and z
    void PointerDown() override { if (!IsLocked) Pop(); }
    void Frame() override;
private:
    void SetSize(float size) const;
    float TimeStart = 0;                                   // 0: it stands still
    static constexpr float TimeDuration = 1;               // seconds
};
// Unlocks the next thing: for trying the shelf out
class BT_UnlockNext : public Component {
    DESCRIBED(BT_UnlockNext)
public:
    std::shared_ptr<Template> m_AnimUnlock;
    void PointerDown() override;
};
}
}
