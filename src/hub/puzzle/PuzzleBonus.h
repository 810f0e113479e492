#pragma once
#include "hub/puzzle/BonusMgr.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// Flies to a piece and fills it
class BonusStar : public Component {
    DESCRIBED(BonusStar)
public:
    Ref<PuzzlePiece> m_PzlePiece;
    Ref<Renderer> m_Render;
    Ref<SceneObject> m_RootRender;                         // sizes it
    std::shared_ptr<Template> m_ParticlePrefab;            // left where it lands
    ActionMgr m_ActMgr;
    Action ComputeActAppears(Vector2 position, float scale);
    Action ComputeActGo();
    void SetAlpha(float alpha);
    void CreateParticle();
    void Start() override { m_ActMgr.Start(); }
    void Frame() override;
private:
    void SetSize(float size) { if (m_RootRender) m_RootRender->SetLocalScale({size, size, size}); }
};

// Marks a piece. Once that is filled, a ring of stars bursts out of it.
class PuzzleBonus : public Component {
    DESCRIBED(PuzzleBonus)
public:
    Ref<BonusMgr> m_BonuMgr;
    Ref<Puzzle> m_Pzl;
    Ref<PuzzlePiece> m_PzlPce;
    bool m_Applied = false;
    int m_NbrSubBonus = -1;                                // stars; below 1: as many as fit the puzzle
    std::shared_ptr<Template> m_DisplayerPrefabRod, m_DisplayerPrefabFish, m_BonusStarPrefab;
    std::shared_ptr<Material> m_StarsMat;
    Ref<SceneObject> m_Displayer, m_RootStar;
    std::vector<Ref<BonusStar>> m_LStrBonus;
    ActionMgr m_ActMgr;

    void Fit();
    virtual void Apply();
    void CreateStars(int count);
    std::vector<Vector2> GetBonusStartStartPos(int count) const;
    void PlayRandomSound();
    void Start() override;
    void Frame() override;
    void Destroyed() override;                             // with its stars, wherever they fly
private:
    bool MarksLength() const;
};
}
