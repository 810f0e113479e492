/*
 * Draws a place of the puzzle, tests what lies over it and turns it into its result once it is
 * filled. Start calls Init, which draws the frame and number and sizes the collider; SetValue
 * repeats those two steps, so the display type has to be set before it. Filled_LL then hides the
 * frame and number and shows the result display. Link and UnLink animate the sizes that Start has
 * recorded. Runs and patches add their own part through Init, and patches also replace the
 * collider and the outline.
 */
#include "hub/puzzle/PuzzlePiece.h"
#include "creatures/animation/DigitColours.h"
#include "creatures/displays/RodSprite.h"
#include "creatures/items/BT_TetriBlock_Item.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "foundation/actions/Sequences.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::Duvorov::Core::PreSchool {
using enum InterpolateFct::Equations;
using enum PuzzlePiece::DisplayType;

// ---- life -------------------------------------------------------------------------------------------------
void PuzzlePiece::Start()
{
    m_ActMgr.Start();
    Init();
    // Comes after Init, which would show the frame again. No events are sent, since this restores
    // a state and is not a new success.
    if (m_IsFilled) Filled_LL(false, false);
    // Sizes are recorded after Init because ShowNumber sets the label's scale. They are the base
    // that SwellTo multiplies.
    if (m_TextValue) m_TxtStartScl = m_TextValue->object().LocalScale();
    if (m_RodSprt) m_RodStartScl = m_RodSprt->object().LocalScale();
    if (m_Circle) m_CircleStartScl = m_Circle->object().LocalScale();
}
void PuzzlePiece::Init()
{
    for (auto* side : {m_Mid1.get(), m_Mid2.get()}) {
        if (!side) continue;
        // Each side gets its own copy before ComputeRender stretches the stitches to this piece's
        // length; a shared material would carry that to other pieces.
        if (m_MidMat) side->material = m_MidMat->CopyOf();
        side->SetOn(true);
    }
    ComputeRender(m_Value);
    ComputeCollider(m_Value);
}
void PuzzlePiece::SetValue(int value)
{
    m_Value = value;
    ComputeRender(value);
    ComputeCollider(value);
}
// The state and the collider change before the events go out, so listeners already see a filled
// piece. The two flags choose the events separately, and a call sends them even if the piece was
// filled before.
void PuzzlePiece::Filled_LL(bool filledEvent, bool filledEventType)
{
    ShowBase(false);
    if (m_TextValue) m_TextValue->SetOn(false);
    ShowRod(false);
    if (m_ResultDisplay) {
        m_ResultDisplay->object().SetActive(true);
        m_ResultDisplay->SetValue(m_Value);
    }
    m_IsFilled = true;
    if (m_Collider) m_Collider->SetOn(false);
    if (filledEvent) m_FilledEvent();
    if (filledEventType) m_FilledEventTyped(this);
    if (m_Particle) {
        m_Particle->Stop(true);
        Destroy(&m_Particle->object());
        // Cleared so that PlayParticle and ParticleStop do nothing from now on.
        m_Particle = nullptr;
    }
    ShowCircle(false);
}

// ---- how it looks -------------------------------------------------------------------------------------------
static void Place(const Ref<Renderer>& bar, Vector3 at, Vector3 scale)
{
    if (!bar) return;
    bar->object().SetLocalPosition(at);
    bar->object().SetLocalScale(scale);
}
void PuzzlePiece::ComputeRender(int value)
{
    // Fish is replaced for good: later drawings and queries see Value.
    if (m_DisplayType == Fish) m_DisplayType = DisplayType::Value;
    ShowBase(true);
    auto* camera = Camera::Main();
    float size = camera ? camera->size : 7, length = float(value);
    // The line is a whole number of pixels, at least one, and thinner in a wider view. A screen of
    // 768 by 1024 with camera size 15 gives 3 pixels, and the next line turns them into 30 / 1024
    // * 3, about 0.088 units.
    int pixels = std::max(1, Truncate(float(Screen::Width()) / 768 * 3 / (size / 15)));
    float line = 2 * size / float(Screen::Height()) * float(pixels);
    Place(m_Up, {0, length / 2, 0}, {1, line, 1});
    Place(m_Down, {0, -length / 2, 0}, {1, line, 1});
    Place(m_Mid1, {-0.5f, 0, 0}, {line, length, 1});
    Place(m_Mid2, {0.5f, 0, 0}, {line, length, 1});
    for (auto* side : {m_Mid1.get(), m_Mid2.get()}) if (side) side->OwnMaterial().pictureScale = {1, length};     // a stitch for each unit
    ShowNumber(value);
    RefreshParticle(value);
}
// Hides the label and the rod first, then shows what the display type asks for, so a change of
// type leaves nothing behind. It runs after ComputeRender has shown the frame, which it takes away
// again for types that do not show the length.
void PuzzlePiece::ShowNumber(int value)
{
    if (m_TextValue) m_TextValue->SetOn(false);
    ShowRod(false);
    ShowCircle(m_DisplayType != None);
    if (!ShowsLength()) ShowBase(false);
    bool digits = m_DisplayType == DisplayType::Value || m_DisplayType == ValueColor || m_DisplayType == PtValue;
    if (digits && m_TextValue) {
        auto& label = *m_TextValue;
        label.SetOn(true);
        label.text = m_DisplayType == DisplayType::Value ? std::to_string(value) : CustomizedColorText(value);
        // The colours repeat every ten: 1 takes entry 0, 10 takes entry 9 and 11 takes entry 0
        // again. Without exactly ten colours the number is black.
        label.colour = m_DisplayType == ValueColor && m_NumsColor.size() == 10 ? m_NumsColor[size_t(value + 9) % 10].WithAlpha(1) : Colour{0, 0, 0, 1};
        label.object().SetLocalScale({0.125f, 0.125f, 0.125f});
        label.object().SetRotation({});
        label.characterSize = 1;
        // Measured after scale, rotation and character size are reset, or an earlier shrinking
        // would count twice. In a circle 1 unit wide there is room for 0.78, so a label 1.04 wide
        // gets character size 0.75. Without a circle nothing shrinks.
        float room = m_Circle ? m_Circle->WorldBounds().Size().x * 0.78f : 0, width = label.WorldBounds().Size().x;
        if (room > 0 && width > room) label.characterSize = room / width;              // two digits
    }
    if ((m_DisplayType == Face || m_DisplayType == PtFace) && m_RodSprt) {
        ShowRod(true);
        m_RodSprt->SetValue(value);
        m_RodSprt->SetAlpha(1);
        if (value > 10) m_RodSprt->object().SetLocalPosition({0, 0.5f, m_RodSprt->object().LocalPosition().z});
    }
    if (m_TextValue) m_TextValue->object().SetPosition(m_TextValue->object().Parent()->Position() + m_TextAt);        // upright, whichever way the piece lies
}
void PuzzlePiece::ShowRod(bool shown) { if (m_RodSprt) m_RodSprt->object().SetActive(shown); }
void PuzzlePiece::ShowBase(bool shown) { for (auto* bar : Bars()) if (bar) bar->object().SetActive(shown); }
void PuzzlePiece::StBaseAlpha(float alpha) { for (auto* bar : Bars()) if (bar) bar->OwnMaterial().tint.a = alpha; }

// ---- where it is ----------------------------------------------------------------------------------------------
void PuzzlePiece::ComputeCollider(int value)
{
    if (!m_Collider) return;
    // As long as the number if the type shows the length, otherwise one cell. The depth of 15 lets
    // it be met by things at other depths.
    m_Collider->size = {1, ShowsLength() ? float(value) : 1, 15};
    if (m_DisplayType == Area) m_Collider->SetOn(false);
}
OBB2D PuzzlePiece::GetOBB(float factor) const
{
    Vector3 size = m_Collider ? m_Collider->size : Vector3{1, 1, 1};
    // The factor scales both sides about the middle, so a value below 1 gives a stricter outline.
    // Without a collider the piece counts as one unit square.
    return OBB2D(object().Position().XY(), size.x * factor, size.y * factor, object().Angle() * ToRadians);
}
// Sends a ray from the camera's depth through the item's position, for a rod through its computed
// centre, down to the depth of this piece. The first collider met on the puzzle layer has to be
// this one. The numbers themselves are not compared here.
bool PuzzlePiece::NumFit(BT_Generic_Item* item) const
{
    auto* rod = dynamic_cast<BT_TetriBlock_Item*>(item);
    auto at = rod ? rod->ComputeCenterPosition() : item->object().Position();
    auto* camera = Camera::Main();
    float from = camera ? camera->object().Position().z : -10;
    auto hit = Physics::RayZ({at.x, at.y, from}, object().Position().z - from, LayerMask({"Puzzle"}));
    return hit && hit->collider == m_Collider.get();
}

// ---- when a rod aims at it ----------------------------------------------------------------------------------------
void PuzzlePiece::SwellTo(float from, float to, float seconds)
{
    // Nothing swells when the circle is hidden, as on a filled piece or one of type None.
    if (!m_Circle || !m_Circle->object().IsActiveInTree()) return;
    // Drops a swelling still under way, so that Link and UnLink do not pull at the same sizes
    // together.
    m_ActMgr.Clear();
    std::vector<Action> all;
    std::pair<SceneObject*, Vector3> parts[] = {{&m_Circle->object(), m_CircleStartScl}, {m_TextValue ? &m_TextValue->object() : nullptr, m_TxtStartScl}, {m_RodSprt ? &m_RodSprt->object() : nullptr, m_RodStartScl}};
    // Scales from the recorded size, not the current one, so that repeated aiming does not add up.
    // The reference is tested at each step because the part may be gone by then.
    for (auto& [part, size] : parts)
        if (part) all.push_back(Tween(BounceEaseOut, from, to, seconds, [o = Ref(part), size = size](float v) { if (o) o->SetLocalScale(size * v); }));
    m_ActMgr.Add(Together(all));
}
void PuzzlePiece::Link() { SwellTo(1, 2, 0.25f); }
void PuzzlePiece::UnLink() { SwellTo(2, 1, 0.5f); }
void PuzzlePiece::RefreshParticle(int value)
{
    if (!m_GoParticle) return;
    // The old sparkle goes first, as each drawing adds a new one. The holder is stretched to the
    // number for PtValue and None, and the copy inside keeps scale 1.
    SceneObjectExtension::ClearAllChild(*m_GoParticle);
    bool alongRod = m_DisplayType == PtValue || m_DisplayType == None;
    m_GoParticle->SetLocalScale({1, alongRod ? float(value) : 1, 1});
    auto sparkle = Content::Load<Template>(alongRod ? "Prefab/PuzzlePieceParticleRod" : "Prefab/PuzzlePieceParticleFish");
    if (!sparkle) return;
    auto* o = Copy(sparkle, m_GoParticle.get());
    o->SetLocalPosition({});
    o->SetLocalScale({1, 1, 1});
    m_Particle = o->Below<Particles>(true);
}
void PuzzlePiece::PlayParticle() { if (m_Particle && !m_Particle->IsPlaying()) m_Particle->Play(); }
void PuzzlePiece::ParticleStop() { if (m_Particle) m_Particle->Stop(true); }

// ---- runs of one colour ----------------------------------------------------------------------------------------------
void PuzzlePieceColor::Init()
{
    PuzzlePiece::Init();
    auto* result = dynamic_cast<ValueDisplayerColor*>(m_ResultDisplay.get());
    // An alpha of 0 is the default and means that no colour was given, so the display keeps its
    // own. On a piece that starts filled, this still comes before Filled_LL shows the value.
    if (!result || m_Color.a <= 0) return;
    result->m_ForcedColor = m_Color;
    result->m_UseForcedColor = true;
}

// ---- patches ---------------------------------------------------------------------------------------------------------
void PuzzlePieceArea::Init()
{
    PuzzlePiece::Init();
    // Init may run more than once; the flag keeps the listener from being added again.
    if (!std::exchange(m_Listens, true)) m_FilledEvent += [this] { if (m_ResultDisplay) m_ResultDisplay->SetOn(true); };
}
// Lets the result display build the patch from its cells, then takes the outline from the points
// of that mesh. Without a mesh the outline keeps its former size.
void PuzzlePieceArea::SetListPnt(std::vector<Vector2> cells, Colour colour, Vector2 position, bool upright)
{
    m_LPnt = std::move(cells);
    if (!m_ResultDisplay) return;
    m_ResultDisplay->ComputeLPnt(m_LPnt, colour, position, upright, m_Texture, m_TextureRect);
    auto* shown = dynamic_cast<ValueDisplayerArea*>(m_ResultDisplay.get());
    auto mesh = shown && shown->m_TheMesh ? shown->m_TheMesh->mesh : nullptr;
    if (!mesh || mesh->points.empty()) return;
    // Starts at the first point, because an empty box at the origin would pull the origin into the
    // outline.
    Bounds box{mesh->points[0], mesh->points[0]};
    for (auto& p : mesh->points) box.Include(p);
    m_OBBWidth = box.Size().x;
    m_OBBHeight = box.Size().y;
    m_OBBCenter = WithZ(box.Centre().XY(), 0);
    // Stored once, so the piece must already be turned when the cells are set.
    m_OBBAngle = object().Angle() * ToRadians;
}
// Ignores the number: a patch is touched at its central cell, whatever its shape.
void PuzzlePieceArea::ComputeCollider(int)
{
    if (!m_Collider) return;
    m_Collider->centre = {};
    m_Collider->size = {1, 1, 15};
}
bool PuzzlePieceArea::ContainPoint(Vector3 point) const { return m_Collider && m_Collider->WorldBounds().Contains(point); }
OBB2D PuzzlePieceArea::GetOBB(float factor) const
{
    // The centre is converted on each call and so follows a moving puzzle, while size and angle
    // stay as SetListPnt found them.
    return OBB2D(object().ToWorld(m_OBBCenter).XY(), m_OBBWidth * factor, m_OBBHeight * factor, m_OBBAngle);
}

DESCRIBE(PuzzlePiece, Component)
{
    FIELDS(m_Value, m_DisplayType, m_Up, m_Down, m_Mid1, m_Mid2, m_MidMat, m_Circle, m_Collider, m_TextValue, m_RodSprt, m_NumsColor, m_GoParticle, m_ResultDisplay, m_IsFilled)
}
DESCRIBE(PuzzlePieceColor, PuzzlePiece) { FIELDS(m_Color) }
DESCRIBE(PuzzlePieceArea, PuzzlePiece) {}
}
