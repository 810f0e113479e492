/*
 * Keeps objects, texts and input fields fitted to the camera, the screen and their content. The
 * camera parts remember a scale or size at the start and derive the present one from it in each
 * frame, so that changes do not pile up. The text parts work only when their label's text has
 * changed. The field parts clean typed text and keep the caret in place, and TweakableValue steps
 * through a list by an index that may lie outside it.
 */
#include "foundation/widgets/Layout.h"
#include "engine/base/Format.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/Screen.h"
#include "engine/base/Unicode.h"
#include "foundation/scene/SceneObjectExtension.h"
#include <algorithm>

namespace Veltrix::Duvorov {
void GUIAnchor::Frame()
{
    // Looked up by name until it is found, then kept.
    if (!camera) if (auto* o = Find(m_CamName)) camera = o->Get<Camera>();
    RefreshPos();
}
void GUIAnchor::RefreshPos()
{
    if (!camera) return;
    auto& p = m_ViewportPosition;
    if (useSafeArea) {
        auto safe = Screen::SafeArea();
        float w = float(Screen::Width()), h = float(Screen::Height());
        // The safe area is in pixels and the anchor in fractions of the screen. A safe area from
        // 100 to 2300 on a width of 2400 keeps x between about 0.042 and 0.958.
        p.x = std::clamp(p.x, safe.x / w, (safe.x + safe.width) / w);
        p.y = std::clamp(p.y, safe.y / h, (safe.y + safe.height) / h);
    }
    m_TmpVal = camera->ViewToWorld(p);
    if (!(m_TmpVal == object().Position())) object().SetPosition(m_TmpVal);
}
static float ReferenceSize(float forced)
{
    auto* main = Camera::Main();
    // A forced size above zero wins, then the main camera's; 1 keeps the later division valid when
    // there is no camera.
    return forced > 0 ? forced : main ? main->size : 1;
}
void CamOrthoSync::Start()
{
    if (!m_GOTOBounds) m_GOTOBounds = &object();
    // A forced scale of all zeros counts as not set.
    m_ScaleOri = m_ForceScaleOri == Vector3{} ? object().LocalScale() : m_ForceScaleOri;
    m_OrthoSizeOri = ReferenceSize(m_ForcedOri);
}
void CamOrthoSync::UpdateScale()
{
    auto* main = Camera::Main();
    if (!main) return;
    // A camera that grew from 5 to 10 gives 2, so the object doubles and looks as large as before.
    // An axis that is switched off keeps its original scale.
    float by = main->size / m_OrthoSizeOri;
    Vector3 wanted{m_ScaleOri.x * (m_X ? by : 1), m_ScaleOri.y * (m_Y ? by : 1), m_ScaleOri.z * (m_Z ? by : 1)};
    if (!(object().LocalScale() == wanted)) object().SetLocalScale(wanted);
}
void CamOrthoSync::AdaptToScreen()
{
    auto* main = Camera::Main();
    if (!main || !m_GOTOBounds) return;
    auto measure = m_Colliderbounds ? SceneObjectExtension::BoundsCollider : SceneObjectExtension::BoundsRender;
    float fits = 1;
    // Changes the remembered scale, not the present one. UpdateScale applies it in the next frame,
    // and only if m_Scale is on.
    if (!BoundsExtension::BoundsContainsBounds(CameraExtensions::OrthographicBounds(*main), measure(*m_GOTOBounds, m_RecursBounds), fits, m_X, m_Y, m_Z)) m_ScaleOri = m_ScaleOri * fits;
}
void CamOrthoSync::Frame()
{
    if (m_Scale) UpdateScale();
    if (m_AdapToScreen) AdaptToScreen();
}
void CamOrthoSyncParticle::Start()
{
    if (auto* effect = object().Get<Particles>()) m_Size1Ori = effect->startSize;
    m_OrthoSizeOri = ReferenceSize(m_ForcedOri);
    // Run at once, so that the size is right before the first regular frame.
    Frame();
}
void CamOrthoSyncParticle::Frame()
{
    auto *effect = object().Get<Particles>();
    if (auto* main = Camera::Main(); main && effect) effect->startSize = m_Size1Ori * main->size / m_OrthoSizeOri;
}
void AutoOnTextSide::Frame()
{
    auto at = object().Position();
    // Follows the text's right edge with a gap of Ecart; only x changes.
    if (m_TextOnSide) object().SetPosition({m_TextOnSide->WorldBounds().max.x + Ecart, at.y, at.z});
}

// ---- texts --------------------------------------------------------------------------------------------
static int LongestLine(const std::string& text)
{
    size_t longest = 0;
    for (auto& line : SplitLines(text)) longest = std::max(longest, Unicode::Length(line));
    return int(longest);
}
void AdaptFontSize::Frame()
{
    auto* label = object().Get<TextLabel>();
    // Changes to the other fields take effect only when the text changes too.
    if (!label || label->text == last) return;
    last = label->text;
    // Longer lines get smaller letters. With size 5, factor 1, base 20 and limits 2 and 7, a line
    // of 30 gives 5 - 10 / 5 = 3, and one of 5 gives 8, cut to 7.
    label->characterSize = std::clamp(m_SizeOri + m_Coef * float(m_NbrBase - LongestLine(last)) / (m_Max - m_Min), m_Min, m_Max);
}
void AdaptFontSize2::ComputeSizeOri(const TextLabel* tm) { if (tm) m_NbrBase = LongestLine(tm->text); }
void AdaptFontSize2::Start() { if (auto* label = object().Get<TextLabel>()) m_SizeOri = label->characterSize; }
void AdaptFontSize2::Frame()
{
    auto* label = object().Get<TextLabel>();
    if (!label || label->text == last) return;
    last = label->text;
    int n = LongestLine(last);
    // With a base of 10, a line of 12 gets 0.83 of the original size, one of 20 stops at 0.7, and
    // one of 5 stays at the original. An empty text keeps the size it had, which also avoids
    // dividing by zero.
    if (n > 0) label->characterSize = std::clamp(m_SizeOri * float(m_NbrBase) / float(n), 0.7f * m_SizeOri, m_SizeOri);
}

// ---- fields -----------------------------------------------------------------------------------------------
void FixInputFieldCaret::LateFrame()
{
    auto* field = object().Get<TextField>();
    auto* caret = field && field->HasFocus() ? object().Child(object().Name() + " Input Caret") : nullptr;
    if (caret && field->label) caret->SetLocalPosition(field->label->object().LocalPosition() + Vector3{0, m_YPos, 0});
}
void InputFieldASCIIFilter::Start() { if (auto* field = object().Get<TextField>()) field->Changed.Add(this, [this](const std::string&) { getCleanedString(); }); }
void InputFieldASCIIFilter::getCleanedString()
{
    auto* field = object().Get<TextField>();
    if (!field) return;
    std::string clean;
    // The cast matters: a negative char passed to these functions is undefined behaviour.
    for (char c : field->Text()) if (std::isalnum(uint8_t(c)) || std::isspace(uint8_t(c))) clean += c;
    field->SetText(clean);
}
void UITextSlider::Refresh() { if (m_Slider && m_Text) m_Text->text = ToText(m_Slider->Value()) + m_Sufix; }
void TweakableValue::SetValue(float v)
{
    auto f = std::ranges::find(m_ValueList, v);
    // The match is exact, and a value that is not in the list gives -1.
    currentindex = f == m_ValueList.end() ? -1 : int(f - m_ValueList.begin());
}
float TweakableValue::GetValue()
{
    int count = int(m_ValueList.size());
    if (count == 0) return 0;
    // Wraps the index and stores it. With four values, -1 becomes 3, the last one, and 4 becomes
    // 0, so callers may step past either end by one.
    currentindex = (currentindex + count) % count;
    return m_ValueList[size_t(currentindex)];
}
void TweakableValue::Frame()
{
    auto* value = object().Child("Value");
    auto* label = value ? value->Get<TextLabel>() : nullptr;
    // An index outside the list leaves the label as it was until GetValue has wrapped it.
    if (label && currentindex >= 0 && currentindex < int(m_ValueList.size())) label->text = ToText(m_ValueList[size_t(currentindex)]);
}
DESCRIBE(GUIAnchor, Component) { FIELDS(m_ViewportPosition, m_CamName, useSafeArea, camera) }
DESCRIBE(CamOrthoSync, Component) { FIELDS(m_ForcedOri, m_ForceScaleOri, m_Scale, m_X, m_Y, m_Z, m_AdapToScreen, m_RecursBounds, m_Colliderbounds, m_GOTOBounds) }
DESCRIBE(CamOrthoSyncParticle, Component) { FIELDS(m_ForcedOri) }
DESCRIBE(AutoOnTextSide, Component) { FIELDS(m_TextOnSide, Ecart) }
DESCRIBE(AdaptFontSize, Component) { FIELDS(m_Min, m_Max, m_SizeOri, m_NbrBase, m_Coef) }
DESCRIBE(AdaptFontSize2, Component) { FIELDS(m_NbrBase) }
DESCRIBE(FixInputFieldCaret, Component) { FIELDS(m_YPos) }
DESCRIBE(InputFieldASCIIFilter, Component) {}
DESCRIBE(UITextSlider, Component) { FIELDS(m_Slider, m_Text, m_Sufix) METHOD(Refresh) }
DESCRIBE(TweakableValue, Component) { FIELDS(m_ValueList, currentindex) }
}
