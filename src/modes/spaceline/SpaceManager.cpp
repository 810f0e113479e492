/*
 * Owns the view of the number line: its zoom, its centre and the labels in sight. A frame first
 * makes and removes labels for the camera as the last frame left it, then updates the touches,
 * applies the asked zoom and scroll and moves the camera. Rockets, BT_Zoom and the sky write to
 * the zoom and centre directly, and Scroll brings the centre back within its limits.
 */
#include "modes/spaceline/SpaceManager.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/device/Input.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Text.h"
#include "modes/spaceline/SpaceLabels.h"
#include <algorithm>
#include <limits>

namespace Veltrix::Duvorov {
RESETS(SpaceManager::Instance)

void SpaceManager::Created()
{
    Instance = this;
    m_TouchMgr = std::make_shared<TouchManager>();
}
void SpaceManager::Start()
{
    InitTxt();
    m_TouchMgr->ManualStart();
    MinScale = 6;
    // Taken before MaxScroll becomes a length in the next line, or MinScroll would be subtracted
    // twice.
    MaxScale = (MaxScroll - MinScroll) * 0.5f;
    MaxScroll -= MinScroll;
}
void SpaceManager::Destroyed() { m_TouchMgr->Dispose(); }

// ---- the view ---------------------------------------------------------------------------------------------------
void SpaceManager::Frame()
{
    ActiveGoodPart();
    m_TouchMgr->ManualUpdate();
    Zoom();
    ShowView();
}
void SpaceManager::Zoom()
{
    float a = m_AskedZoomCoeff, toPointer = 0;
    if (a < 0) m_ZoomCoeff = std::max(m_ZoomCoeff + a, MinScale);
    if (a > 0) m_ZoomCoeff = std::min(m_ZoomCoeff + a, MaxScale);
    auto* camera = Camera::Main();
    // At a limit the view zooms no further, so it isn't drawn towards the pointer either.
    if (a != 0 && m_ZoomCoeff != MinScale && m_ZoomCoeff != MaxScale && camera)
        toPointer = -a * (camera->WorldToView(camera->ScreenToWorld(Input::PointerPosition())).y - 0.5f);
    Scroll(toPointer + float(Input::KeyHeld(Key::Up)) - float(Input::KeyHeld(Key::Down)));
}
void SpaceManager::Scroll(float by)
{
    float& c = m_ZoomCenter;
    // The step counts twice, which holds the point beneath the pointer still: with a zoom step of
    // -5 and the pointer at the upper edge, by is 2.5 and the centre rises by 5, just as half the
    // view's height shrinks by 5.
    c = std::min(std::max(c + by, MinScroll) + by, MaxScroll);
    c = std::min(std::max(c, MinScroll + m_ZoomCoeff), MaxScroll - m_ZoomCoeff);
}
void SpaceManager::ShowView() const
{
    auto* camera = Camera::Main();
    if (!camera) return;
    // With the shift below, the view reaches from 2 under m_ZoomCenter - m_ZoomCoeff up to
    // m_ZoomCenter + m_ZoomCoeff.
    camera->size = m_ZoomCoeff + 1;
    camera->object().SetPosition({0, m_ZoomCenter - 1, -100});
    SubTextScript::coeff = (m_ZoomCoeff - 6) / 100;
}

// ---- the numbers ---------------------------------------------------------------------------------------------------
void SpaceManager::InitTxt()
{
    label = Content::Load<Template>("Zoom/Sub_Text");
    labels = object().Child("SpaceText");
    if (!labels) return;
    auto* column = labels->Add<GraduationPositionner>();
    column->m_Cam = Camera::Main();
    column->m_ViewportPosition = {0.38f, 0, 0};
}
static int ToInt(float v)
{
    constexpr int most = std::numeric_limits<int>::max();
    // Converting a float beyond the range of int is undefined, so it is capped first.
    return v >= float(most) ? most : int(v);
}
void SpaceManager::ActiveGoodPart()
{
    auto* camera = Camera::Main();
    if (!camera) return;
    constexpr float margin = 10;
    range = 2 * camera->size / float(spaceUnit);
    min = (camera->object().Position().y - camera->size) / float(spaceUnit);
    max = min + range;
    // Spaces the labels out as the view grows: a zoom of 25 gives steps of 1, 60 gives 10 and 600
    // gives 100.
    int64_t step = 1;
    while (step < 10'000'000'000'000 && m_ZoomCoeff > 5 * float(step) * 10) step *= 10;
    SetPortionState(ToInt(std::max(std::floor(min - margin), MinScroll)), ToInt(std::min(std::ceil(max + margin), MaxScroll)), ToInt(float(step)));
}
void SpaceManager::SetPortionState(int min, int max, int modulo)
{
    del(getNeededToBeRemoved(min, max, modulo));
    add(min, max, modulo);
}
std::vector<int> SpaceManager::getNeededToBeRemoved(int min, int max, int modulo) const
{
    // Keys are gathered first, since erasing from index while walking through it would break the
    // loop.
    std::vector<int> items;
    for (auto& [key, o] : index) if (key < min || key > max || key % modulo != 0) items.push_back(key);
    return items;
}
void SpaceManager::del(const std::vector<int>& items)
{
    for (int key : items) {
        Destroy(index[key]);
        index.erase(key);
    }
}
void SpaceManager::add(int min, int max, int modulo)
{
    // Counts in 64 bits, as the last step may go past the largest int.
    for (int64_t key = int64_t(min / modulo) * modulo; key < max; key += modulo) if (!index.contains(int(key))) CreateTXT(int(key));
}
void SpaceManager::CreateTXT(int i)
{
    if (!label || !labels) return;
    int value = i * nstep;
    auto* made = Copy(label, &*labels);
    made->SetLocalPosition({0, float(i * spaceUnit * nstep), 125});
    // Must come before Init, which reads this text to group and colour it.
    if (auto* text = made->Below<TextLabel>()) text->text = std::to_string(value);
    if (auto* script = made->Get<SubTextScript>()) script->Init(float(value));
    if (index.contains(value)) return Log::Error("Error " + std::to_string(value) + " aldready exist", made);
    index[value] = made;
}
DESCRIBE(SpaceManager, Component) { FIELDS(m_ZoomCoeff, m_ZoomCenter, MaxScroll, MinScroll) }
}
