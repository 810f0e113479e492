/*
 * Plays one level of fifteen sums as nested stages: step picks the sum, substep the stage within
 * it, animState the stage within a correction or the end screen. A call to StepUpdate does one
 * frame's work and returns; waits are read from named timers. PlayForms lays the cards out and
 * notes the form, the answer arrives in result from Practice::NextStep, and after a wrong one the
 * form chooses which correction moves the cards. animState is shared, so whoever uses it must
 * leave it at 0.
 */
#include "modes/practice/Practice.h"
#include "creatures/items/BT_Ball_Item.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "foundation/sound/SoundMgr.h"

namespace Veltrix::Duvorov {
using enum PracticeAddition::substepEnum;
static void Show(const char* name, bool on) { if (auto* o = Find(name)) if (auto* r = o->Get<Renderer>()) r->SetOn(on); }

// The player is kept by reference and must outlive this object; it does, since Practice owns this
// one.
PracticeAddition::PracticeAddition(Practice& p) : practicePlayer(p), m_deck(p.m_deck), m_table(p.m_table), m_transition(p.m_transition), m_font(p.m_font), m_fontMat(p.m_fontMat) {}

// ---- a level ------------------------------------------------------------------------------------------
void PracticeAddition::InitLevel()
{
    SoundMgr::PlaySoundOnCam("Sound/Samba7", SoundMgr::Allowed(0.4f));
    Show("/Map/BG1", true);
    Show("/Map/BG2", false);
    practicePlayer.ResetWorld();
    step = nbCorrectAnswer = nbWrongAnswer = 0;
    // The two forms of a pair are mirror images. They share a correction because Slot() and
    // Waypoint() read the side from the table.
    correctionByForm = {{Form::AdditionForm1, &PracticeAddition::CorrectionAdditionForm1and2}, {Form::AdditionForm2, &PracticeAddition::CorrectionAdditionForm1and2},
                        {Form::AdditionForm3, &PracticeAddition::CorrectionAdditionForm3and4}, {Form::AdditionForm4, &PracticeAddition::CorrectionAdditionForm3and4},
                        {Form::AdditionForm5, &PracticeAddition::CorrectionAdditionForm5and6}, {Form::AdditionForm6, &PracticeAddition::CorrectionAdditionForm5and6}};
    // substep and animState are not set here: PlayEndStep has left them at initStep and 0 for the
    // next level.
    initialPosTransition = m_transition->Position();
}
bool PracticeAddition::StepUpdate()
{
    static constexpr Relation A0{1, 1, 2}, A1{2, 1, 3}, A2{3, 1, 4}, A3{4, 1, 5}, A4{5, 1, 6};
    static constexpr Form stacked = Form::AdditionForm1, inARow = Form::AdditionForm3, balls = Form::AdditionForm5;
    // Five sums in three layouts each. Every sum comes stacked first, later in a row, last as
    // balls.
    static constexpr std::pair<Relation, Form> steps[] = {{A0, stacked}, {A1, stacked}, {A0, inARow}, {A2, stacked}, {A1, inARow}, {A3, stacked}, {A0, balls}, {A2, inARow},
        {A3, inARow}, {A4, stacked}, {A1, balls}, {A2, balls}, {A4, inARow}, {A3, balls}, {A4, balls}};
    if (step >= 0 && step < int(std::size(steps))) return PlayStep(steps[step].first, steps[step].second);
    // Step 15 shows the end screen and then moves on to 16, where the next call reports the level
    // over.
    if (step == 15) PlayEndStep();
    else if (step == 16) { nbWrongAnswer = 0; return true; }
    return false;
}
bool PracticeAddition::PlayStep(Relation relation, Form first)
{
    switch (substep) {
    case initStep:
        practicePlayer.ResetWorld();
        practicePlayer.DrawLifes(MAX_WRONG_ANSWER - nbWrongAnswer, MAX_WRONG_ANSWER);
        practicePlayer.DrawLevelPath(step, 15);
        // Without this the last answer would count for the new sum as well.
        result = resultEnum::none;
        PlayForms(relation, Form(int(first) + Random::Shared().Int(0, 2)));
        substep = substepEnum::step;
        break;
    // Waits here until NextStep sets result. The enum's name is written out because step alone is
    // the counter.
    case substepEnum::step:
        if (result == resultEnum::fail) { ++nbWrongAnswer; substep = initFail; }
        if (result == resultEnum::success) { ++nbCorrectAnswer; substep = initSuccess; }
        break;
    case initSuccess:
        AnimSuccessScreen();
        CreateStartingTime("success");
        substep = success;
        break;
    case success: if (GetElapsedTimeSince("success") > 1.2f) substep = endSuccess; break;
    case initFail:
        CreateStartingTime("fail");
        AnimFailScreen();
        substep = fail;
        break;
    case fail: {
        auto correction = correctionByForm.find(currentForm);
        if (correction == correctionByForm.end() || (this->*correction->second)(relation)) substep = endFail;
        break;
    }
    case endSuccess: case endFail: substep = final; break;
    case final:
        HideEndScreen();
        practicePlayer.ResetWorld();
        if (!AnimTransitionScreen()) break;
        // The second wrong answer skips the sums that are left and goes to the end screen.
        step = nbWrongAnswer < MAX_WRONG_ANSWER ? step + 1 : 15;
        substep = initStep;
        break;
    }
    return false;
}
void PracticeAddition::PlayEndStep()
{
    switch (animState) {
    case 0:
        practicePlayer.ResetWorld();
        CreateStartingTime("endSteps");
        break;
    case 1:
        // One mistake still passes. Only the highest open level opens the next: with 1 reached,
        // finishing 1 makes it 2.
        if (nbWrongAnswer > 1) {
            AnimFailScreen();
            SoundMgr::PlaySoundOnCam("Sound/cryingMan", 0.4f);
        } else {
            if (m_currentLevel == practicePlayer.maxReachedLevel) ++practicePlayer.maxReachedLevel;
            AnimSuccessScreen();
            SoundMgr::PlaySoundOnCam("Sound/samba7", SoundMgr::Allowed(0.4f));
        }
        break;
    // Returning here skips the ++animState below, so the stage holds until 3 seconds after stage
    // 0.
    case 2: if (GetElapsedTimeSince("endSteps") <= 3) return; break;
    default:
        HideEndScreen();
        animState = 0;
        substep = initStep;
        ++step;
        return;
    }
    ++animState;
}
bool PracticeAddition::AnimTransitionScreen()
{
    // Half a unit per call: from a height of 10 it takes 40 calls to reach -10, then it jumps back
    // up for the next time.
    if (m_transition->Position().y > -10) { m_transition->Move({0, -0.5f, 0}); return false; }
    m_transition->SetPosition(initialPosTransition);
    return true;
}
void PracticeAddition::AnimSuccessScreen() const { Show("Good", true); }
void PracticeAddition::AnimFailScreen() const { Show("Bad", true); }
void PracticeAddition::HideEndScreen() const { Show("Good", false); Show("Bad", false); }
void PracticeAddition::CreateStartingTime(const std::string& name) { timers[name] = Now(); }
// at() throws if no timer of that name was started, so CreateStartingTime must come first.
float PracticeAddition::GetElapsedTimeSince(const std::string& name) const { return Now() - timers.at(name); }

// ---- cards and signs ---------------------------------------------------------------------------------------
// A creature without its rules: they go before they have begun
template<class Item> static SceneObject* CreateCard(const std::string& path, int n, Vector3 pos, const std::string& name, SceneObject* parent)
{
    auto* card = Copy(Content::Load<Template>(path), pos, Vector3(), parent ? parent : Find("World"));
    card->SetName(name);
    // The first child carries the body and the item. PracticeCard joins it there and moves the
    // parent, which is what gets placed and named.
    auto* body = card->Children().front();
    if (auto* b = body->Get<Body>()) b->kinematic = true;
    DestroyNow(body->Get<Item>());
    if (auto* shadow = body->Child("Shadow")) DestroyNow(shadow);
    auto* c = body->Add<PracticeCard>();
    c->value = n;
    return card;
}
SceneObject* PracticeAddition::CreateCardRod(int n, Vector3 pos, const std::string& name, SceneObject* parent) const
{
    return CreateCard<BT_TetriBlock_Item>("Prefab/Block/1/Block" + std::to_string(n), n, pos, name.empty() ? "Rod" + std::to_string(n) : name, parent);
}
SceneObject* PracticeAddition::CreateCardBall(int n, Vector3 pos, const std::string& name, SceneObject* parent) const
{
    return CreateCard<BT_Ball_Item>("Prefab/Ball/1/Ball_" + std::to_string(n), n, pos, name.empty() ? "Ball" + std::to_string(n) : name, parent);
}
SceneObject* PracticeAddition::CreateReceptorCard(int requiredVal, Vector3 pos, const std::string& name, SceneObject* parent) const
{
    auto* slot = Copy(Content::Load<Template>("ReceptorCard/ReceptorCard"), pos, Vector3(), parent ? parent : Find("World"));
    slot->SetName(name.empty() ? "receptor" : name);
    slot->Get<ReceptorCardScript>()->m_NeededNumb = requiredVal;
    return slot;
}
void PracticeAddition::CreateSign(const char* name, const char* text, Vector3 pos) const
{
    // Signs hang under the world and not under the table; ResetWorld removes them from there.
    auto* sign = new SceneObject(name, Find("World"));
    sign->SetPosition(pos + Vector3{0, -0.3f, 0});
    auto* label = sign->Add<TextLabel>();
    label->text = text;
    label->font = m_font;
    label->colour = {0, 0, 0, 1};
    label->anchor = Anchor::MiddleCentre;
    label->characterSize = 0.2f;
    label->fontSize = 100;
    if (m_fontMat) label->material = m_fontMat;
}
void PracticeAddition::CreateEqualSign(Vector3 pos) const { CreateSign("EqualSign", "=", pos); }
void PracticeAddition::CreatePlusSign(Vector3 pos) const { CreateSign("PlusSign", "+", pos); }

// ---- the layouts ---------------------------------------------------------------------------------------------
void PracticeAddition::DealDeck(int sum, bool balls) const
{
    // One right value and three that are too large: sum 3 gives 3, 4, 5, 6.
    std::vector<int> values{sum, sum + 1, sum + 2, sum + 3};
    // Shuffles from the end: each place swaps with one at or before it. Int leaves out its upper
    // bound, hence the + 1.
    for (size_t i = values.size() - 1; i > 0; --i) std::swap(values[i], values[size_t(Random::Shared().Int(0, int(i) + 1))]);
    for (int i = 0; i < 4; ++i) {
        int v = values[size_t(i)];
        // A rod reaches up from its position by its value, so 1 - v brings all tops to the same
        // height: rod 4 stands at -3, rod 2 at -1.
        auto at = m_deck->Position() + Vector3{2.0f * float(i), balls ? 0 : float(1 - v), 0};
        auto* card = balls ? CreateCardBall(v, at, "card" + std::to_string(v), m_deck.get()) : CreateCardRod(v, at, "Card" + std::to_string(v), m_deck.get());
        card->Below<PracticeCard>()->isInDeck = true;
    }
}
void PracticeAddition::PlayForms(Relation r, Form f)
{
    currentForm = f;
    bool balls = f >= Form::AdditionForm5, stacked = f <= Form::AdditionForm2;
    // Odd forms have the slot on the right, even ones on the left; at() turns the x of everything
    // else to match.
    float side = int(f) % 2 ? 1.0f : -1.0f;                // the slot's
    auto at = [&](float x, float y = 0) { return m_table->Position() + Vector3{side * x, y, 0}; };
    auto lay = [&](int n, Vector3 pos, const char* name) { return balls ? CreateCardBall(n, pos, name, m_table.get()) : CreateCardRod(n, pos, name, m_table.get()); };
    DealDeck(r.sum, balls);
    if (stacked) {
        lay(r.first, at(-3), "firstN");
        // For 2 + 1 the second rod stands 2 above the foot of the first, right on its top.
        lay(r.second, at(-3, float(r.first)), "secondN");
    } else {
        lay(r.first, at(-7), "cardAbove");
        CreatePlusSign(at(-5));
        lay(r.second, at(-3), "cardBelow");
    }
    CreateEqualSign(at(0));
    CreateReceptorCard(r.sum, at(3) + Vector3{0, 0, 0.9f}, "receptor", m_table.get());         // behind the card that is held over it
}

// ---- the right card shows the way --------------------------------------------------------------------------------
SceneObject* PracticeAddition::OnTable(const char* name) const { return m_table->Child(name); }
// Gives the right card only after CleanDeck has taken the wrong ones away, as each correction does
// first.
SceneObject* PracticeAddition::Solution() const { return m_deck->Children().empty() ? nullptr : m_deck->Children().front(); }
Vector3 PracticeAddition::Slot() const { return OnTable("receptor")->Position(); }
Vector3 PracticeAddition::Waypoint() const { return m_table->Position() + Vector3{Slot().x > 0 ? -2.0f : 2.0f, 0, 0}; }
bool PracticeAddition::Moved(SceneObject* card, Vector3 to, float near) const
{
    // A missing card counts as arrived, so the stages do not wait for it for ever.
    if (!card) return true;
    // The gap shrinks to 0.95 of itself per call and never quite closes, hence near: from 5 to
    // under 0.1 takes 77 calls.
    card->Move((to - card->Position()) * (1 / 20.0f));
    return (to - card->Position()).Length() < near;
}
static int ValueOf(SceneObject* card) { return card->Below<PracticeCard>(true)->value; }
static Vector3 OnTopOf(SceneObject* card) { return card->Position() + Vector3{0, float(ValueOf(card)), 0}; }
void PracticeAddition::ReplaceByRod(SceneObject* card, const std::string& name) const
{
    // Value and place are read from the old card, so it goes last. The new one hangs on the table,
    // out of reach of Solution() and CleanDeck.
    CreateCardRod(ValueOf(card), card->Position(), name, m_table.get());
    DestroyNow(card);
}
bool PracticeAddition::CorrectionAdditionForm1and2(Relation r)
{
    practicePlayer.CleanDeck(r.sum);
    bool done = false;
    switch (animState) {
    case 0: done = Waited(1); break;
    case 1: done = Moved(Solution(), Waypoint(), 0.5f); break;
    case 2: done = Moved(Solution(), Slot(), 0.1f); break;
    default: animState = 0; return true;
    }
    animState += done;
    return false;
}
bool PracticeAddition::CorrectionAdditionForm3and4(Relation r)
{
    practicePlayer.CleanDeck(r.sum);
    bool done = false;
    switch (animState) {
    case 0: done = Waited(1); break;
    case 1: done = Moved(OnTable("cardAbove"), OnTopOf(OnTable("cardBelow")), 0.03f); break;
    // Counted from the failure, like Waited(1), not from the end of the move; a move that ends
    // later than that leaves no pause.
    case 2: done = Waited(3); break;
    case 3: done = Moved(Solution(), Waypoint(), 0.1f); break;
    default:
        if (!Moved(Solution(), Slot(), 0.1f)) return false;
        animState = 0;
        return true;
    }
    animState += done;
    return false;
}
bool PracticeAddition::CorrectionAdditionForm5and6(Relation r)
{
    practicePlayer.CleanDeck(r.sum);
    // True from the start, so each replacing stage runs once. Run twice, it would look for a card
    // that is gone.
    bool done = true;
    switch (animState) {
    case 0: done = Waited(1); break;
    case 1: ReplaceByRod(OnTable("cardBelow"), "cardBelowNew"); break;
    // All waits share one start: the rods come at about 1, 1.5 and 2 seconds, and the stacking
    // begins at 3.
    case 2: done = Waited(1.5f); break;
    case 3: ReplaceByRod(OnTable("cardAbove"), "cardAboveNew"); break;
    case 4: done = Waited(2); break;
    case 5: ReplaceByRod(Solution(), "cardSolutionNew"); break;
    case 6: done = Waited(3); break;
    case 7: done = Moved(OnTable("cardAboveNew"), OnTopOf(OnTable("cardBelowNew")), 0.05f); break;
    case 8: done = Moved(OnTable("cardSolutionNew"), Waypoint(), 0.05f); break;
    case 9: done = Moved(OnTable("cardSolutionNew"), Slot(), 0.1f); break;
    case 10: animState = 0; return true;
    default: return false;
    }
    animState += done;
    return false;
}
}
