/*
 * Plays the end of a won level: a gauge drops in, the caught stars fall into it one by one, and
 * larger stars grow as the total passes its thresholds. Begin resets everything and starts a
 * pause; after it ComeIn, Anim2 and End follow one another through the shared action queue. End
 * offers a replay or goes on to the menu, depending on the share of stars caught. isPlaying stays
 * true from Begin until Close, and other controls read it to keep out of the way. Close also stops
 * the pause and removes stars still in flight.
 */
#include "modes/runner/RunnerWinAnim.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "foundation/actions/Sequences.h"
#include "foundation/actions/TextAndSound.h"
#include "foundation/touch/TouchManager.h"
#include "hub/curtain/BT_Tirette.h"
#include "modes/runner/level/RunnerLevelGenerator.h"
#include "modes/runner/ScRunner.h"
#include "modes/runner/SelectDifficulty.h"

namespace Veltrix::Duvorov::Core::Runner {
using Menus::Puzzle::BT_Tirette;
using enum InterpolateFct::Equations;
RESETS(RunnerWinAnim::Instance)

static void Give(SceneObject& star, const std::shared_ptr<Material>& material) { if (auto* drawn = star.Below<Renderer>(true)) drawn->material = material; }
static void Queue(Action action) { if (auto* actions = NumSceneDirectoryServices::Actions()) actions->Add(std::move(action)); }

void JaugeScript::Frame()
{
    // One picture for each 5 percent: 37 gives 7.4, so picture 7. 100 gives 20, so a full set has
    // 21 pictures, and a shorter one stops at its last.
    int i = std::clamp(Truncate(m_Percent / 100 * 20), 0, int(m_LSprite.size()) - 1);
    if (m_SpriteR && i >= 0) m_SpriteR->picture = m_LSprite[size_t(i)];
}

// ---- the flask comes ------------------------------------------------------------------------------------------
void RunnerWinAnim::Start() { if (!isPlaying) Show(false); }
void RunnerWinAnim::Show(bool on)
{
    object().SetActive(on);
    m_Jauge->object().SetActive(on);
    m_FondAlpha->SetActive(on);
}
void RunnerWinAnim::Begin(bool)
{
    auto& perso = *NewPerso::Instance;
    auto& levels = *RunnerLevelGenerator::Instance;
    int difficulty = SelectDifficulty::m_DifficultyLevel;
    oldpercent = 0;
    m_BTReplay->SetActive(false);
    // The tip is for difficulties up to 2 and a nearly full score: out of 20 stars, 19 or 20.
    if (m_TxtTip) m_TxtTip->SetActive(difficulty <= 2 && perso.m_Bonus > perso.GetMaxBonus() - 2);
    if (auto* tip = m_TxtTip ? m_TxtTip->Get<SpriteRenderer>() : nullptr; tip && difficulty < int(m_LTip.size())) tip->picture = m_LTip[size_t(difficulty)];
    for (int i = 0; i < int(m_Difficulty.size()); ++i) m_Difficulty[size_t(i)]->SetActive(i == difficulty);
    // MakeStarBounce leaves the stars it grew at three times their size, so each win has to
    // restore scale and material.
    for (auto& star : m_LGO) {
        star->SetLocalScale({0.777574f, 0.777574f, 0.777574f});
        Give(*star, levels.StarMaterial());
    }
    OnPos = {0.5f, 0.5f, 23};
    OffPos = {0.5f, 1.5f, 23};
    // The gauge is put above the view before it is shown; otherwise it would appear where the last
    // win left it.
    m_Jauge->object().Get<GUIAnchor>()->m_ViewportPosition = OffPos;
    // This also turns m_FondAlpha on, so the line that turns it off has to follow. BeginLater
    // turns it on again after 1.2 seconds.
    Show(true);
    m_FondAlpha->SetActive(false);                         // first the fireworks, in full light
    isPlaying = true;
    m_Jauge->m_Percent = 0;
    val = perso.m_Bonus;
    // The handle lets Close stop the pause. The base class has to be named because the Begin of
    // this class hides its own.
    wait = Component::Begin(BeginLater());
}
Routine RunnerWinAnim::BeginLater()
{
    co_yield Pause::Time(1.2f);
    m_FondAlpha->SetActive(true);
    ComeIn();
}
Action RunnerWinAnim::MoveGauge(bool comes, float seconds)
{
    // The queue does not belong to this object, so the gauge may be gone by the time a step runs.
    // That is why it is tested each time.
    auto place = [gauge = m_Jauge](Vector3 at) { if (gauge) gauge->object().Get<GUIAnchor>()->m_ViewportPosition = at; };
    return comes ? Tween(BounceEaseOut, OffPos, OnPos, seconds, place) : Tween(QuadEaseOut, OnPos, OffPos, seconds, place);
}
void RunnerWinAnim::ComeIn() { Queue(InOrder({MoveGauge(true, 1), Then([this] { Anim2(); })})); }
void RunnerWinAnim::ComeOut() { Queue(MoveGauge(false, 0.5f)); }

// ---- the stars fall into it --------------------------------------------------------------------------------------
void RunnerWinAnim::Anim2()
{
    auto& perso = *NewPerso::Instance;
    int caught = perso.m_Bonus;
    val = caught;
    float extra = 0, percent = 0;
    std::vector<Action> stars;
    for (int i = 1; i <= caught; ++i) {
        // The stars set off within one second, plus stardur for each threshold passed before them,
        // which leaves time for the large star. With 20 caught, star 5 starts at 0.25 seconds if
        // none was passed. With none caught the loop does not run, and End follows after the
        // closing wait.
        std::vector<Action> one{Wait(extra + float(i) / float(caught)), Later([this] { return CountOneStar(); })};
        percent += 100.0f / float(perso.GetMaxBonus());
        // Thresholds are worked out here while the queue is built, not as the stars land.
        // oldpercent therefore holds the final share long before End reads it.
        if (int won = getOpenThreshold(percent); won != -1) {
            one.push_back(Later([this, won] { return MakeStarBounce(won); }));
            extra += stardur;
        }
        stars.push_back(InOrder(one));
    }
    Queue(InOrder({Together(stars), Wait(1), Then([this] { End(); })}));
}
Action RunnerWinAnim::CountOneStar()
{
    // val is the number of stars still to fall, and it drops when a star sets off, not when it
    // lands.
    --val;
    CopyPlace place;
    place.parent = m_Star->Parent();
    place.active = true;
    Ref<SceneObject> star = Copy(m_Star, place);
    // Stars that have landed are destroyed and leave empty references, which are cleared out here
    // so that the list does not keep growing.
    std::erase_if(flying, [](auto& f) { return !f; });
    flying.push_back(star);
    // Without its anchor the copy is placed by the tween alone, which works with world positions.
    if (auto* anchor = star->Get<GUIAnchor>()) Destroy(anchor);
    Give(*star, RunnerLevelGenerator::Instance->m_MatYellowStar);
    auto fall = Tween(Linear, m_Star->Position(), m_Spot->Position(), 0.2f, [star](Vector3 at) { if (star) star->SetPosition(at); });
    return InOrder({fall, Then([this, star] {
        Destroy(star);
        m_Jauge->m_Percent += 100.0f / float(NewPerso::Instance->GetMaxBonus());
    })});
}
int RunnerWinAnim::getOpenThreshold(float percent)
{
    // Each call moves oldpercent on, so the next one compares with this value. Begin sets it back
    // to 0.
    float old = std::exchange(oldpercent, percent);
    auto passes = [&](float share) { return old < share * 100 && percent >= share * 100; };
    // Shares such as 100 / 3 may not add up to exactly 100, so the rounded value decides on the
    // last star.
    if (old != 100 && Round(percent) == 100) return 2;
    // The higher threshold is tested first, so a step that passes both reports only star 1.
    return passes(NewPerso::Threshold2) ? 1 : passes(NewPerso::Threshold1) ? 0 : -1;
}
Action RunnerWinAnim::MakeStarBounce(int index)
{
    auto star = m_LGO[size_t(index)];
    // Growth starts from the current scale, so it relies on the reset in Begin: 0.78 becomes 2.33.
    float scale = star->LocalScale().x;
    auto grow = Tween(BounceEaseOut, scale, scale * 3, 0.5f, [star](float s) { if (star) star->SetLocalScale({s, s, s}); });
    return Together({grow, std::make_shared<ActionPlaySound>("Sound/MENU_Add_Star", 1.0f, 0.25f)});
}

// ---- and then -------------------------------------------------------------------------------------------------------
void RunnerWinAnim::End()
{
    // Of 20 stars, 14 make 70 percent and bring up the replay button, while 15 make 75 and open
    // the menu.
    if (oldpercent < 75) m_BTReplay->SetActive(true);
    else ShowMenu();
}
void RunnerWinAnim::ShowMenu()
{
    TouchManager::m_BlockInput = false;
    // Without a curtain there is no menu to come down to, so the next level loads directly.
    if (BT_Tirette::Instance) BT_Tirette::Instance->SetState(BT_Tirette::State::Down);
    else RunnerLevelGenerator::Instance->LoadNext();
}
void RunnerWinAnim::Frame()
{
    auto* perso = NewPerso::Instance.get();
    if (!isPlaying || !perso || !perso->m_Level) return;
    auto of = std::to_string(perso->GetMaxBonus());
    if (auto& scene = ScRunner::Instance; scene && scene->m_Bonus) scene->m_Bonus->text = std::to_string(val) + " / " + of;
    // One text counts down while the other counts up: with 12 caught of 20 and 3 sent off, they
    // read "9 / 20" and "3/20".
    if (m_TXTCounter) m_TXTCounter->text = std::to_string(perso->m_Bonus - val) + "/" + of;
}
void RunnerWinAnim::Close()
{
    // If the pause ran on, it would bring the gauge back in after closing.
    wait.Stop();
    for (auto& star : std::exchange(flying, {})) Destroy(star);
    isPlaying = false;
    Show(false);
    if (auto& curtain = BT_Tirette::Instance; curtain && curtain->m_BottomScreen) curtain->m_BottomScreen->SetActive(true);
}

// ---- buttons ----------------------------------------------------------------------------------------------------------
void BT_ReplayRunner::Created()
{
    // The blinking adds to this size. Adding to the current scale instead would make the button
    // grow on every frame.
    m_initLScaleX = object().LocalScale().x;
    m_initLScaleY = object().LocalScale().y;
}
void BT_ReplayRunner::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (auto& levels = RunnerLevelGenerator::Instance) levels->ReLoad();
}
void BT_ReplayRunner::Frame()
{
    Touchable::Frame();
    if (m_isBlinking) {
        // PingPong runs from 0 to 0.5 and back once a second, so the button grows by up to 0.25.
        float q = 0.5f * PingPong(Now(), 0.5f);
        object().SetLocalScale({m_initLScaleX + q, m_initLScaleY + q, object().LocalScale().z});
    }
    // A button of the win menu does not manage its own visibility here; the others hide during a
    // win and whenever the curtain is not fully up.
    if (MenuWinButton) return;
    bool isWon = RunnerWinAnim::Instance && RunnerWinAnim::Instance->isPlaying;
    bool isSeen = !isWon && (!BT_Tirette::Instance || BT_Tirette::Instance->m_State == BT_Tirette::State::Up);
    for (auto* drawn : object().AllBelow<Renderer>(true)) drawn->SetOn(isSeen);
    for (auto* collider : object().GetAll<Collider>()) collider->SetOn(isSeen);        // it takes no fingers either
}
void BT_Restart::OnTouchDown()
{
    Touchable::OnTouchDown();
    ScLoading::LoadScene("ScRunnerMain");
}
void LoadMenu::OnTouchDown()
{
    Touchable::OnTouchDown();
    ScLoading::LoadScene("ScIntroPuzzle");
}

DESCRIBE(JaugeScript, Component) { FIELDS(m_LSprite, m_SpriteR, m_Percent) }
DESCRIBE(RunnerWinAnim, Component) { FIELDS(isPlaying, m_Jauge, val, m_Star, m_Spot, m_FondAlpha, m_LGO, m_TXTCounter, m_Difficulty, m_BTReplay, m_TxtTip, m_LTip, stardur) }
DESCRIBE(BT_ReplayRunner, Touchable) { FIELDS(m_isBlinking, MenuWinButton) }
DESCRIBE(BT_Restart, Touchable) {}
DESCRIBE(LoadMenu, Touchable) {}
}
