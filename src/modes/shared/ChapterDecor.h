#pragma once
#include "engine/drawing/Animator.h"
#include "engine/drawing/Renderer.h"

// Each chapter of a game has a backdrop of its own, and pieces in it that stir now and then
namespace Veltrix::Duvorov::Core {
class DecorsSheet : public Component { DESCRIBED(DecorsSheet) public: std::shared_ptr<Picture> m_TextureLevel; };          // the cloth of the walls before it

class ChapterAssetSettings : public Component { DESCRIBED(ChapterAssetSettings) public: Colour m_BGColor; };
class ChapterAssetSelecter : public Component {
    DESCRIBED(ChapterAssetSelecter)
public:
    static inline Ref<ChapterAssetSelecter> Instance;
    std::vector<Ref<SceneObject>> m_LChapter;              // in the order of the chapters
    Ref<SpriteRenderer> m_BackGround;
    void RefreshAsset(int chapter);
    void Created() override { Instance = this; }
};

// Marks a piece that has an animator: it rests in "Stay", and "triggerActivated" stirs it
class DecorsMoveScript : public Component { DESCRIBED(DecorsMoveScript) };
class RootDecorsMgr : public Component {
    DESCRIBED(RootDecorsMgr)
public:
    static inline Ref<RootDecorsMgr> Instance;
    int m_PlopedCoinCount = 0, m_MaxPlopedCoinCount = 5;   // out of pieces that the child touched
    std::vector<Ref<DecorsMoveScript>> m_LMove;
    float LastTick = 0, SpaceBetweenTick = 2;
    int m_MaxMovingObjectCount = 2;
    bool CanPlopCoin() const { return m_PlopedCoinCount < m_MaxPlopedCoinCount; }
    void Created() override;
    void Frame() override;
};
}
namespace Veltrix::Duvorov { using Core::DecorsSheet, Core::ChapterAssetSelecter, Core::ChapterAssetSettings, Core::DecorsMoveScript, Core::RootDecorsMgr; }
