/*
 * Shows a goal such as "3+h4" in a bubble and speaks it. `Init` first stops the speech and empties
 * the slots of the goal before, then splits the text, fills one slot for each number and starts
 * `SayInTurn`, which repeats the sentence until it has been heard to its end. Apart from that,
 * `Frame` moves the background every few seconds and `Tilt` makes the whole bubble bounce.
 */
#include "hub/BubbleGoalScript.h"
#include "creatures/Neighbours.h"
#include "creatures/Voice.h"
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/drawing/Text.h"
#include "foundation/actions/Sequences.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "foundation/widgets/ScreenEffects.h"

namespace Veltrix::Duvorov::Core {
using enum InterpolateFct::Equations;

void BubbleGoalScript::Created()
{
    Instance = this;
    Init("");
}
static void SetShown(const SceneObject* head, const std::string& part, bool on)
{
    auto* o = head ? head->Child(part) : nullptr;
    // Only the renderer is switched, not the object, so a head placed below a hidden slot can
    // still be seen.
    if (auto* drawn = o ? o->Get<Renderer>() : nullptr) drawn->SetOn(on);
}
void BubbleGoalScript::Reset()
{
    const std::pair<const char*, std::vector<const char*>> heads[] = {{"Head2", {"H1", "H2", "Plus"}}, {"Head3", {"H1", "H2", "H3", "Plus1", "Plus2"}}};
    for (auto& [name, parts] : heads)
        for (std::string part : parts) {
            auto* head = object().Child(name);
            // Only number slots, whose names begin with H, hold copied heads; the plus signs are
            // merely hidden.
            if (auto* slot = head && part[0] == 'H' ? head->Child(part) : nullptr) SceneObjectExtension::ClearAllChild(*slot);
            SetShown(head, part, false);
        }
}
void BubbleGoalScript::Init(const std::string& goal)
{
    m_Goal = goal;
    EndRoutines();
    Reset();
    if (m_BG) m_BG->SetActive(!goal.empty());
    if (goal.empty()) return;

    struct Part { int number = 0; bool isPicture = false; };
    std::vector<Part> parts;
    std::vector<std::string> sentence;
    // "3+h4" gives 3 as digits and 4 as a picture, and the sentence "3", "PLUS", "4". Without a
    // further plus, `end` is the length of the text, and `at` then lies beyond it, which ends the
    // loop.
    for (size_t at = 0; at <= goal.size();) {
        size_t end = std::min(goal.find('+', at), goal.size());
        auto text = goal.substr(at, end - at);
        at = end + 1;
        Part part;
        part.isPicture = std::erase(text, 'h') > 0;
        if (!ReadNumber(text, part.number)) return;        // a level's mistake: the bubble stays empty
        parts.push_back(part);
        if (!sentence.empty()) sentence.emplace_back("PLUS");
        sentence.push_back(text);
    }
    if (parts.size() > 3) return;
    auto* head = object().Child(parts.size() == 2 ? "Head2" : "Head3");
    // A single number takes the middle slot of the three.
    for (size_t i = 0; i < parts.size(); ++i) ShowHead(head, parts[i].number, parts.size() == 1 ? "H2" : Format("H{0}", i + 1), parts[i].isPicture);
    if (parts.size() == 2) SetShown(head, "Plus", true);
    if (parts.size() == 3) for (auto* sign : {"Plus1", "Plus2"}) SetShown(head, sign, true);
    Begin(SayInTurn(sentence));
}
static bool IsChildBusy()
{
    auto& levels = IBT_Tirette::Instance;
    return Voice::IsSaying() || !Voice::Hint().empty() || (levels && levels->m_State == IBT_Tirette::State::Down);
}
// The sentence is taken by value: the routine goes on after `Init` has returned and its own list
// is gone.
Routine BubbleGoalScript::SayInTurn(std::vector<std::string> sentence)
{
    constexpr float rest = 2;                              // no quick child's next sum will end it
    for (;;) {                                             // it is the task: where it is cut short, it comes again
        for (Silence silence; !silence.IsThere();) co_yield Pause::Frame();
        Voice::Say(sentence, Voice::Option::BASE);
        int said = Voice::m_LastSoundSequenceID;
        while (Voice::IsSaying() && Voice::m_LastSoundSequenceID == said) co_yield Pause::Frame();
        // The number is still the same, so no other speech has replaced the sentence and it counts
        // as heard.
        if (Voice::m_LastSoundSequenceID == said) co_return;
        // Each busy frame starts the count again: if the child is last busy at 14.5 s, the
        // sentence waits until 16.5 s.
        for (float quietSince = Now(); Now() < quietSince + rest; co_yield Pause::Frame()) if (IsChildBusy()) quietSince = Now();
    }
}
void BubbleGoalScript::ShowHead(SceneObject* head, int n, const std::string& slot, bool isPicture)
{
    auto* place = head ? head->Child(slot) : nullptr;
    if (!place) return;
    if (auto* label = place->Get<TextLabel>()) label->text = std::to_string(n);
    // The digits give way to the picture, which is put below the same slot and goes with the next
    // `Reset`.
    SetShown(head, slot, !isPicture);
    auto picture = isPicture ? Content::Load<Template>("TeteCarre/" + std::to_string(n)) : nullptr;
    if (picture) Copy(picture, place->Position())->SetParent(place);
}
void BubbleGoalScript::Frame()
{
    if (!(Now() - m_LastTick > 3)) return;
    m_LastTick = Now();
    if (auto* moves = m_BG ? m_BG->Below<AnimationScript>() : nullptr) moves->Play();
}
void BubbleGoalScript::Tilt()
{
    // Five seconds back is more than the 3 that `Frame` waits for, so the background moves in the
    // next frame as well.
    m_LastTick = Now() - 5;
    auto* actions = NumSceneDirectoryServices::Actions();
    if (!actions) return;
    // The action may outlast the bubble, so it tests its `Ref` at each step.
    auto grow = [self = Ref(this)](float size) { if (self) self->object().SetLocalScale({size, size, size}); };
    actions->Add(InOrder({Tween(BounceEaseOut, 1.0f, 1.5f, 1, grow), Tween(QuadEaseOut, 1.5f, 1.0f, 1, grow)}));
}
DESCRIBE(BubbleGoalScript, Component) { FIELDS(m_BG) }
}
