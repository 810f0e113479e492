/*
 * Runs the card table as a small state machine: show the level icons, wait for a choice, set up
 * the level, play it until StepUpdate returns true, then go back to the icons. The choice travels
 * through m_currentLevel, which a touched icon sets and the hub state watches. Practice also holds
 * the areas of the table, which PracticeAddition has it clear and redraw for each sum, and it
 * passes each answer on through NextStep.
 */
#include "modes/practice/Practice.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Renderer.h"

namespace Veltrix::Duvorov {
RESETS(Practice::Instance)

static void Clear(SceneObject* area) { if (area) for (auto children = area->Children(); auto* c : children) DestroyNow(c); }
static void Show(const char* name, bool on) { if (auto* o = Find(name)) if (auto* r = o->Get<Renderer>()) r->SetOn(on); }

void Practice::Start()
{
    Instance = this;
    // Its constructor copies the references to deck, table and the rest, so they must be set by
    // now.
    practiceAddition = std::make_unique<PracticeAddition>(*this);
}
void Practice::Frame()
{
    switch (state) {
    case stateEnum::initHub: ShowHub(); state = stateEnum::hub; break;
    case stateEnum::hub: if (practiceAddition->m_currentLevel != -1) state = stateEnum::initLevel; break;
    case stateEnum::initLevel: practiceAddition->InitLevel(); state = stateEnum::level; break;
    case stateEnum::level: if (practiceAddition->StepUpdate()) state = stateEnum::initHub; break;
    }
}
void Practice::ShowHub()
{
    // Back to no choice first, or the hub state would start the old level again at once.
    practiceAddition->m_currentLevel = -1;
    Show("/Map/BG2", true);
    auto* icons = Copy(Content::Load<Template>("Practice/LevelIcons/LevelIcons"), Vector3(), Vector3(), Find("/World"));
    for (auto* icon : icons->Children()) {
        auto* level = icon->Get<LaunchLevel>();
        level->practice = this;
        if (level->levelId > maxReachedLevel) icon->SetActive(false);
    }
}
void LaunchLevel::OnTouchUp()
{
    Touchable::OnTouchUp();
    if (practice) practice->practiceAddition->m_currentLevel = levelId;
}

void Practice::NextStep(bool victory)
{
    auto& slots = ReceptorCardScript::m_LReceptor;
    // With no slot left the call is dropped, so one sum takes one answer.
    if (slots.empty()) return;
    Destroy(slots.front());                                // no longer a place for cards; the right one still finds its way there
    slots.clear();
    practiceAddition->result = victory ? PracticeAddition::resultEnum::success : PracticeAddition::resultEnum::fail;
    // StepUpdate reads the result, so it must be set before this call.
    practiceAddition->StepUpdate();
}

// ---- what lies on the table -------------------------------------------------------------------------
void Practice::CleanDeck(int exceptValue)
{
    for (auto children = m_deck->Children(); auto* card : children)
        if (auto* c = card->Below<PracticeCard>(true); c && c->value != exceptValue) DestroyNow(card);
}
void Practice::ResetWorld()
{
    for (auto children = Find("World")->Children(); auto* c : children) if (c != m_deck && c != m_table && c != m_levelPath && c != m_lifes) DestroyNow(c);
    // Sums start at 2, so no card has the value 0 and the whole deck goes.
    CleanDeck(0);
    for (auto area : {m_table, m_lifes, m_levelPath}) Clear(area.get());
}
void Practice::DrawLevelPath(int nbStep, int maxNbStep)
{
    auto icon = Content::Load<Template>("Practice/StepLevelIcon");
    for (int i = 0; i < maxNbStep; ++i) {
        // At step 3 beads 0 to 2 keep full size, 3 does too but stands 0.5 to the left, and 4
        // onwards are halved.
        auto* bead = Copy(icon, m_levelPath->Position() + Vector3{i == nbStep ? -0.5f : 0, 0.5f * float(i), 7}, Vector3(), m_levelPath.get());
        if (i > nbStep) bead->SetLocalScale(bead->LocalScale() * 0.5f);
    }
}
void Practice::DrawLifes(int nbLife, int)
{
    auto icon = Content::Load<Template>("Practice/LifeIcon/LifeIcon");
    for (int i = 0; i < nbLife; ++i) Copy(icon, m_lifes->Position() + Vector3{-0.5f * float(i), 0, 7}, Vector3(), m_lifes.get());
}
DESCRIBE(Practice, Component) { FIELDS(m_deck, m_table, m_levelPath, m_lifes, m_transition, m_font, m_fontMat) METHOD(NextStep) }
DESCRIBE(LaunchLevel, Touchable) { FIELDS(levelId) }
}
