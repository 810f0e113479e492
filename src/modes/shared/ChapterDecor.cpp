/*
 * Shows one chapter's backdrop and stirs its pieces now and then. RefreshAsset switches the
 * chapters' objects on and off; RootDecorsMgr gathers the marked pieces once, when it is created,
 * and at a tick triggers at most one of those active in the tree.
 */
#include "modes/shared/ChapterDecor.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"

namespace Veltrix::Duvorov::Core {
RESETS(ChapterAssetSelecter::Instance)
RESETS(RootDecorsMgr::Instance)

void ChapterAssetSelecter::RefreshAsset(int chapter)
{
    for (auto& o : m_LChapter) o->SetActive(false);
    // An index out of range leaves every chapter hidden and the background's colour as it was.
    if (chapter < 0 || chapter >= int(m_LChapter.size())) return;
    auto& shown = *m_LChapter[size_t(chapter)];
    shown.SetActive(true);
    if (auto* settings = shown.Get<ChapterAssetSettings>(); settings && m_BackGround) m_BackGround->colour = settings->m_BGColor;
}

void RootDecorsMgr::Created()
{
    Instance = this;
    LastTick = Now();
    for (auto* piece : FindAll<DecorsMoveScript>(true)) m_LMove.push_back(piece);
}
void RootDecorsMgr::Frame()
{
    if (Now() - LastTick <= SpaceBetweenTick) return;
    // Set even if no piece is stirred below, so the full wait begins again either way.
    LastTick = Now();
    std::vector<Animator*> idle;
    int moving = 0;
    for (auto& piece : m_LMove) {
        auto* animator = piece && piece->object().IsActiveInTree() ? piece->object().Get<Animator>() : nullptr;        // other chapters' rest
        if (animator && animator->IsIn("Stay")) idle.push_back(animator);
        else if (animator) ++moving;
    }
    // With a limit of 2, one moving piece still lets another start, two don't.
    if (idle.empty() || moving >= m_MaxMovingObjectCount) return;
    idle[size_t(Random::Shared().Int(0, int(idle.size())))]->Trigger("triggerActivated");
}
DESCRIBE(DecorsSheet, Component) { FIELDS(m_TextureLevel) }
DESCRIBE(ChapterAssetSettings, Component) { FIELDS(m_BGColor) }
DESCRIBE(ChapterAssetSelecter, Component) { FIELDS(m_LChapter, m_BackGround) }
DESCRIBE(DecorsMoveScript, Component) {}
DESCRIBE(RootDecorsMgr, Component) { FIELDS(m_PlopedCoinCount, m_MaxPlopedCoinCount, SpaceBetweenTick, m_MaxMovingObjectCount) }
}
