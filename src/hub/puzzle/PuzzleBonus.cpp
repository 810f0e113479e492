/*
 * Turns a filled bonus piece into a burst of stars that fill other pieces. PuzzleBonus marks its
 * piece until Frame sees it filled, then Apply creates the stars, gives each a free piece from the
 * manager and queues the show. A BonusStar builds its own two actions: it appears on a ring, then
 * flies off and fills its piece on arrival. When the stars are done, the bonus leaves the manager
 * and destroys itself.
 */
#include "hub/puzzle/PuzzleBonus.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov::Core::PreSchool {
using enum InterpolateFct::Equations;

// ---- a star -----------------------------------------------------------------------------------------------------
void BonusStar::Frame()
{
    m_ActMgr.Update();
    object().SetLocalRotation({0, 0, Now() * 100});
}
void BonusStar::SetAlpha(float alpha) { if (m_Render) m_Render->OwnMaterial().colour.a = alpha; }
void BonusStar::CreateParticle() { if (m_ParticlePrefab) Copy(m_ParticlePrefab, object().Position()); }
Action BonusStar::ComputeActAppears(Vector2 position, float scale)
{
    // The tweens hold the star by Ref, as it may be destroyed while they are queued.
    Ref<BonusStar> self(this);
    return Together({
        Then([] { SoundMgr::PlaySoundOnCam("Sound/INGAME_bonus_star_02", 0.5f); }),
        Tween(QuadEaseIn, object().LocalPosition().XY(), position, 0.25f, [self](Vector2 at) { if (self) self->object().SetLocalPosition(WithZ(at, 0)); }),
        Tween(QuadEaseIn, 0.0f, scale, 0.15f, [self](float size) { if (self) self->SetSize(size); })});
}
Action BonusStar::ComputeActGo()
{
    Ref<BonusStar> self(this);
    // Both places are read when the action is built, so it should be built just before the flight.
    // A star without a piece stays where it is and fades.
    auto from = object().Position().XY(), to = m_PzlePiece ? m_PzlePiece->object().Position().XY() : from;
    return InOrder({
        Then([self] {
            // Leaves the ring first, so that the spinning root no longer carries it along during
            // the flight.
            if (self) self->object().SetParent(nullptr);
            SoundMgr::PlaySoundOnCam("Sound/StarsEffect", 0.5f);
        }),
        Together({
            Tween(CubicEaseOut, from, to, 0.15f, [self](Vector2 at) { if (self) self->object().SetPosition(WithZ(at, 0)); }),
            Tween(QuadEaseIn, m_RootRender ? m_RootRender->LocalScale().x : 1.0f, 3.0f, 0.15f, [self](float size) { if (self) self->SetSize(size); }),
            Tween(QuadEaseIn, 0.5f, 0.0f, 0.15f, [self](float alpha) { if (self) self->SetAlpha(alpha); })}),
        Then([self] {
            if (!self) return;
            if (self->m_PzlePiece) self->m_PzlePiece->Filled(false, false);
            self->CreateParticle();
        })});
}

// ---- a bonus ------------------------------------------------------------------------------------------------------
bool PuzzleBonus::MarksLength() const
{
    auto type = m_PzlPce ? m_PzlPce->GetDisplayType() : PuzzlePiece::DisplayType::None;
    // Without a piece the type is None, which counts as length.
    return type == PuzzlePiece::DisplayType::PtValue || type == PuzzlePiece::DisplayType::None;
}
void PuzzleBonus::Start()
{
    m_ActMgr.Start();
    if (auto& marker = MarksLength() ? m_DisplayerPrefabRod : m_DisplayerPrefabFish) {
        m_Displayer = Copy(marker, &object());
        m_Displayer->SetLocalPosition({});
    }
    // Comes after the marker is made, because Fit stretches it.
    Fit();
}
void PuzzleBonus::Fit()
{
    if (!m_PzlPce) return;
    object().SetPosition(WithZ(m_PzlPce->object().Position().XY(), 3));
    if (!MarksLength()) return;
    // The rod marker is as long as the piece's number: 4 gives a height of 4. The other marker is
    // neither stretched nor turned.
    if (m_Displayer) m_Displayer->SetLocalScale({1, float(m_PzlPce->Value()), 1});
    auto turned = object().Rotation();
    object().SetRotation({turned.x, turned.y, m_PzlPce->GetRotation()});
}
void PuzzleBonus::Frame()
{
    m_ActMgr.Update();
    if (m_RootStar) m_RootStar->SetAngle(Now() * 100);
    // The exchange is reached only once the piece is filled, and then lets Apply run a single
    // time.
    if (m_PzlPce && m_PzlPce->IsFilled() && !std::exchange(m_Applied, true)) Apply();
}
void PuzzleBonus::Apply()
{
    SoundMgr::PlaySoundOnCam("Sound/INGAME_Bonus_Stars_appear", 1);
    if (m_Displayer) m_Displayer->SetActive(false);
    int drawn = Random::Shared().Int(2, m_Pzl ? int(m_Pzl->LPieces().size()) / 6 : 2);
    // There are never more stars than free pieces: 3 wanted with 2 free gives 2. An m_NbrSubBonus
    // below 1 means a drawn number, and without a manager there are no stars; the bonus then just
    // removes itself.
    int count = m_BonuMgr ? std::min(m_BonuMgr->CountFreePiece(0, true), m_NbrSubBonus < 1 ? drawn : m_NbrSubBonus) : 0;
    auto burst = std::make_shared<ActionSerie>();
    if (count > 0) {
        CreateStars(count);
        auto ring = GetBonusStartStartPos(count);
        for (size_t i = 0; i < m_LStrBonus.size(); ++i) {
            auto& star = *m_LStrBonus[i];
            // Reads the star's scale as its final size, so it must come before the line that
            // shrinks the star to nothing.
            burst->AddAction(star.ComputeActAppears(ring[i], star.m_RootRender ? star.m_RootRender->LocalScale().x : 1));
            if (star.m_RootRender) star.m_RootRender->SetLocalScale({});
            star.m_PzlePiece = m_BonuMgr->GetFreePieces(0, true);
            // Noted at once, before the next star asks the manager for its piece.
            m_BonuMgr->AddOccupied(star.m_PzlePiece.get());
        }
        burst->AddAction(Wait(0.6f));
        // Later builds the flight only when its turn comes, so it starts from where the turning
        // ring has carried the star by then.
        for (auto& star : m_LStrBonus) burst->AddAction(Later([star]() -> Action { return star ? star->ComputeActGo() : Then([] {}); }));
    }
    burst->AddAction(Then([this] {
        // The manager has to let go of the bonus before the object is destroyed, so this stays the
        // last step.
        if (m_BonuMgr) m_BonuMgr->RemoveBonus(this);
        Destroy(&object());
    }));
    m_ActMgr.Add(burst);
}
// Stars that have left for their piece are no longer children of the bonus and would outlive it.
void PuzzleBonus::Destroyed() { for (auto& star : m_LStrBonus) if (star) Destroy(&star->object()); }
void PuzzleBonus::CreateStars(int count)
{
    m_RootStar = new SceneObject("RootStar", &object());
    for (int i = 0; i < count; ++i) {
        auto* star = Copy(m_BonusStarPrefab, m_RootStar.get());
        star->SetLocalPosition({});
        star->SetLocalScale({1, 1, 1});
        m_LStrBonus.emplace_back(star->Get<BonusStar>());
    }
}
std::vector<Vector2> PuzzleBonus::GetBonusStartStartPos(int count) const
{
    auto* camera = Camera::Main();
    // One star gets radius 0 and sits in the centre; 4 at camera size 7 stand 0.75 out, a quarter
    // turn apart. The count must not be 0, which Apply ensures.
    float radius = float(count - 1) / float(count) * (camera ? camera->size : 7) / 7;
    std::vector<Vector2> ring;
    for (int i = 0; i < count; ++i) {
        float angle = 2 * Pi * float(i) / float(count);
        ring.push_back(Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
    return ring;
}
void PuzzleBonus::PlayRandomSound()
{
    static const char* const words[] = {"Sweet", "Tasty", "Delicious", "Divine"};
    SoundMgr::PlaySoundOnCam(std::string("Sound/") + words[Random::Shared().Int(0, 4)], 1);
}
DESCRIBE(BonusStar, Component) { FIELDS(m_Render, m_RootRender, m_ParticlePrefab) }
DESCRIBE(PuzzleBonus, Component) { FIELDS(m_NbrSubBonus, m_DisplayerPrefabRod, m_DisplayerPrefabFish, m_BonusStarPrefab, m_StarsMat) }
}
