/*
 * Gives filled pieces and numbers their looks: a felt strip as long as its value, a patch cut from
 * the real picture as a mesh, and a number that is spoken while it is animated. SetValue clamps
 * the value and calls ComputeValue, which the strip overrides; the patch gets its cells through
 * ComputeLPnt and builds its mesh there. The strip reads its forced colour only in ComputeValue,
 * so that colour must be in place before SetValue.
 */
#include "hub/puzzle/ValueDisplayer.h"
#include "creatures/animation/SWF_Animation.h"
#include "creatures/Voice.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/drawing/Animator.h"

namespace Veltrix::Duvorov::Core::PreSchool {
void ValueDisplayer::SetValue(int value)
{
    // The lower bound matters: ComputeValue takes 1 off the value to get an index, which 0 would
    // push out of range.
    m_Value = std::clamp(value, 1, 19);
    ComputeValue();
}
void ValueDisplayerColor::ComputeValue()
{
    if (!m_SpriteRd) return;
    m_SpriteRd->object().SetLocalScale({1, float(m_Value), 1});
    // Values beyond the list use its longest felt: with 10 pictures, 14 takes the one at index 9.
    if (!m_LFelt.empty()) m_SpriteRd->picture = m_LFelt[std::min(size_t(m_Value), m_LFelt.size()) - 1];
    // The colours start over after 10: 13 uses index 2, like 3, while 10 keeps index 9.
    size_t own = size_t(m_Value <= 10 ? m_Value : m_Value - 10) - 1;
    if (m_UseForcedColor || own < m_LColor.size()) m_SpriteRd->colour = (m_UseForcedColor ? m_ForcedColor : m_LColor[own]).WithAlpha(1);
}

void ValueDisplayerArea::ComputeLPnt(const Cells& cells, const std::vector<Colour>& colours, Vector2 position, bool upright, std::shared_ptr<Picture> picture, Rect rect)
{
    m_LPnt = cells;
    m_LColor = colours;
    m_Texture = picture;
    m_TextureRect = rect;
    // An existing material is copied before its picture is changed, so others that use the same
    // one keep theirs.
    m_Material = m_Material ? m_Material->CopyOf() : std::make_shared<Material>();
    m_Material->picture = std::move(picture);
    if (!m_TheMesh) return;
    m_TheMesh->material = m_Material;
    ComputeVB(position, upright);
}
void ValueDisplayerArea::ComputeLPnt(const Cells& cells, Colour colour, Vector2 position, bool upright, std::shared_ptr<Picture> picture, Rect rect)
{
    ComputeLPnt(cells, std::vector{colour}, position, upright, std::move(picture), rect);
}
void ValueDisplayerArea::ComputeVB(Vector2 position, bool upright)
{
    auto mesh = std::make_shared<Mesh>();
    for (auto cell : m_LPnt) {
        int first = int(mesh->points.size());
        // Each cell is a unit square around its own centre, measured from the piece: a cell at x 3
        // with the piece at x 1 spans 1.5 to 2.5.
        float g = cell.x - position.x - 0.5f, h = g + 1, e = cell.y - position.y;
        if (upright) for (Vector2 p : {Vector2{g, e - 0.5f}, {g, e + 0.5f}, {h, e - 0.5f}, {h, e + 0.5f}}) mesh->points.push_back(WithZ(p, 20));
        else for (Vector2 p : {Vector2{0.5f - e, g}, {-0.5f - e, g}, {0.5f - e, h}, {-0.5f - e, h}}) mesh->points.push_back(WithZ(p, 20));    // its object lies on its side
        float u = (cell.x - m_TextureRect.x) / m_TextureRect.width, v = (cell.y - m_TextureRect.y) / m_TextureRect.height;
        // Slightly less than a full cell, so the edge doesn't pick up the neighbouring cell. In a
        // picture 20 cells wide, cell 5 runs from 0.25 to 0.2995.
        float right = u + 0.99f / m_TextureRect.width, top = v + 0.99f / m_TextureRect.height;
        for (Vector2 p : {Vector2{u, v}, {u, top}, {right, v}, {right, top}}) mesh->pictureAt.push_back(p);
        mesh->colours.insert(mesh->colours.end(), 4, {0.5f, 0.5f, 0.5f, 1});
        for (int corner : {0, 1, 2, 2, 1, 3}) mesh->triangles.push_back(first + corner);
    }
    m_TheMesh->mesh = mesh;
}

void AnimDisplayValue::Start()
{
    m_DisplayAnimDone = false;
    Voice::Say({std::to_string(m_Value)}, Voice::Option::WIN);
}
void AnimDisplayValue::SetValue(int value)
{
    m_Value = value;
    if (m_Text) m_Text->text = std::to_string(value);
}
void AnimDisplayValue::Frame()
{
    auto* clip = object().Get<ClipPlayer>();
    if (clip && clip->IsPlaying()) return;
    // The display time counts from the first frame in which no clip plays, which is the very first
    // one if there is no clip.
    if (!std::exchange(m_DisplayAnimDone, true)) m_StartTime = Now();
    if (Now() - m_StartTime > m_DisplayTime) m_AnimFinished = true;
}
void FontNbrColorSetter::Start()
{
    auto* label = object().Get<TextLabel>();
    int number = 0;
    // Numbers above 10 and text that is no number keep the label's own colour.
    if (label && ReadNumber(label->text, number) && number <= 10) label->colour = SWF_Ball::getColor(number).WithAlpha(1);
}
DESCRIBE(ValueDisplayer, Component) { FIELDS(m_SpriteRd) }
DESCRIBE(ValueDisplayerColor, ValueDisplayer) { FIELDS(m_LColor, m_LFelt) }
DESCRIBE(ValueDisplayerArea, ValueDisplayer) { FIELDS(m_TheMesh, m_Material) }
DESCRIBE(AnimDisplayValue, Component) { FIELDS(m_Text, m_Value, m_DisplayTime) }
DESCRIBE(FontNbrColorSetter, Component) {}
}
