/*
 * Checks whether stones cover a pattern, and switches between building and playing. Start makes a
 * copy of the pattern to paint on; Frame collects the stones at rest and calls IsConstructionDone
 * only when that list has changed, which repaints the cells and tells whether none is open. When
 * it is done, the object "Win" is switched on. A tap on a BT_ConstructionWin removes it and flips
 * the mode of BT_SwitchPlayContruct.
 */
#include "sandbox/construction/ConstructionLoader.h"
#include "engine/Engine.h"
#include "engine/bodies/Physics.h"
#include "engine/drawing/Renderer.h"
#include "sandbox/devices/AccessoireStone.h"

namespace Veltrix::Duvorov::Core {
// Both need an alpha above 0: IsConstructionDone takes cells with alpha 0 as outside the pattern,
// and it reads the cells it has painted again the next time.
static constexpr Pixel Open{255, 255, 255, 26}, Covered{255, 255, 96, 72};

void ConstructionLoader::Start()
{
    stones = Services().TryGet<StoneManager>();
    auto* ground = object().Child("Ground");
    m_Picture = ground ? ground->Child("Picture") : nullptr;
    if (!m_Picture) throw std::logic_error("a construction has no \"Ground/Picture\"");
    auto pattern = m_Map;                                  // stays as it is: the cells are written into a copy
    int w = pattern->Width(), h = pattern->Height();
    m_Map = Picture::Make(w, h);
    m_Map->Set(0, 0, w, h, pattern->Pixels());
    m_Map->Apply();
    auto* sprite = m_Picture->Get<SpriteRenderer>();
    sprite->picture = m_Map;
    sprite->size = {1, 1};
    // A cell is half a unit wide. A map of 8 by 6 becomes 4 by 3, and moving it by 2 and 1.5 puts
    // its corner, not its middle, at the origin of "Ground".
    m_Picture->SetLocalScale({float(w) * 0.5f, float(h) * 0.5f, 1});
    m_Picture->SetLocalPosition({float(w) * 0.25f, float(h) * 0.25f, -11});
}
// True when the place is free, or when there is no StoneManager. The quarter unit leads from the
// cell's corner to its middle.
bool ConstructionLoader::IsPositionFilledByStone(Vector3 corner) const { return !stones || stones->PositionIsFree(corner + Vector3{0.25f, 0.25f, 0}, 1, false, nullptr); }
bool ConstructionLoader::IsConstructionDone()
{
    bool done = true;
    auto at = object().Position();
    for (int i = 0; i < m_Map->Width(); ++i)
        for (int j = 0; j < m_Map->Height(); ++j) {
            if (m_Map->Get(i, j).a == 0) continue;
            bool open = IsPositionFilledByStone(at + Vector3{0.5f * float(i), 0.5f * float(j), 0});
            m_Map->Set(i, j, open ? Open : Covered);
            // The loops go on after an open cell, because the rest of the pattern still needs its
            // colours.
            done = done && !open;
        }
    m_Map->Apply();
    return done;
}
std::vector<Vector3> ConstructionLoader::Resting() const
{
    std::vector<Vector3> all;
    if (stones)
        for (auto& s : stones->m_LStone) {
            auto* body = s ? s->object().Get<Body>() : nullptr;
            if (!body || (s->m_DgbItm && s->m_DgbItm->IsHold()) || body->velocity.Length() >= 0.00001f) continue;
            // The depth carries size and direction, so a turned stone changes the list even in the
            // same place: size 4 gives 4 when vertical and -4 when not.
            all.push_back(WithZ(s->object().Position().XY(), float(s->m_StoneSize) * (s->m_IsVertical ? 1.0f : -1.0f)));
        }
    return all;
}
void ConstructionLoader::Frame()
{
    auto resting = Resting();
    // The exchange makes the first frame ask whatever the list holds, even with no stone at all.
    if (!std::exchange(isAsked, true) || resting != asked) {
        asked = std::move(resting);
        isDone = IsConstructionDone();
    }
    if (!isDone) return;
    auto* win = Find("Win");
    if (!win) return;
    if (auto* r = win->Get<Renderer>()) r->SetOn(true);
    if (auto* c = win->Get<Collider>()) c->SetOn(true);
}
DESCRIBE(ConstructionLoader, Component) { FIELDS(m_Map) }
}

namespace Veltrix::Duvorov::Core::BT {
RESETS(BT_SwitchPlayContruct::Instance)
RESETS(BT_ConstructionWin::Instance)

void BT_SwitchPlayContruct::Start()
{
    Instance = this;
    Action();
}
void BT_SwitchPlayContruct::Action()
{
    for (auto& o : m_LPlay) if (o) o->SetActive(!m_ContructionMode);
    for (auto& o : m_LConstruct) if (o) o->SetActive(m_ContructionMode);
    if (auto* sprite = object().Below<SpriteRenderer>(); sprite && m_Build && m_Visit) sprite->picture = m_ContructionMode ? m_Visit : m_Build;
}
void BT_SwitchPlayContruct::PointerDown()
{
    m_ContructionMode = !m_ContructionMode;
    Action();
}
void BT_ConstructionWin::PointerDown()
{
    Destroy(&object());
    // Does the same as a tap on the switch: it flips the mode, whichever one is on.
    if (BT_SwitchPlayContruct::Instance) BT_SwitchPlayContruct::Instance->PointerDown();
}
DESCRIBE(BT_SwitchPlayContruct, Component) { FIELDS(m_ContructionMode, m_LConstruct, m_LPlay, m_Build, m_Visit) }
DESCRIBE(BT_ConstructionWin, Component) {}
}
