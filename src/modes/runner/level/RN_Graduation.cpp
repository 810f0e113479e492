/*
 * Builds an upright scale of 201 marks and keeps it 7 units ahead of the runner. The marks are
 * children of the scale, so moving it moves them all. Each mark prints its own height, but while
 * NewPerso reports that same height it shows the runner's text instead, red and enlarged.
 */
#include "modes/runner/level/RN_Graduation.h"
#include "engine/drawing/Camera.h"
#include "modes/runner/character/NewPerso.h"

namespace Veltrix::Duvorov::Core::Runner {
void RN_Graduation::Created()
{
    for (int i = -100; i <= 100; ++i) {
        CopyPlace place;
        place.parent = &object();
        place.prepare = [i](SceneObject& mark) { mark.Get<RN_GraduationPart>()->m_Height = i; };
        // Tens are tested first because they are multiples of five too: -20 takes the 10 prefab,
        // -15 the 5 prefab, -14 the 1 prefab.
        auto* mark = Copy(i % 10 == 0 ? m_GraduationPrefab10 : i % 5 == 0 ? m_GraduationPrefab5 : m_GraduationPrefab1, place);
        mark->SetLocalPosition({0, float(i), 0});
        m_LGraduation.push_back(mark);
    }
}
void RN_Graduation::Frame()
{
    auto at = object().Position();
    auto* perso = m_Perso ? m_Perso->Get<NewPerso>() : nullptr;
    if (perso) object().SetPosition({perso->SeenX() + 7, at.y, at.z});
}

void RN_GraduationPart::Start()
{
    for (auto* label : object().AllBelow<TextLabel>()) m_TxtMesh.push_back(label);
    m_TextMesh = m_TxtMesh.empty() ? nullptr : m_TxtMesh.front();
    if (!m_TextMesh) return;
    m_TextMesh->text = (m_Height >= 1 ? "+" : "") + std::to_string(m_Height);
    // SetScale acts only on a change, so it must start from the scale the label really has.
    m_TextScale = m_TextMesh->object().LocalScale().x;
    for (auto& label : m_TxtMesh) label->colour = black;
}
void RN_GraduationPart::Frame()
{
    auto* perso = NewPerso::Instance.get();
    if (!perso || !m_TextMesh) return;
    if (perso->PrintGraduation_GetHeight() == m_Height) {
        m_TextMesh->text = perso->PrintGraduation_GetText();
        // The root makes the mark grow more slowly than the view: size 5 gives 1.5, size 20 gives
        // 3.
        SetScale(1.5f * std::sqrt(Camera::Main()->size / 5), true);
        m_WasShowingPerso = true;
        return;
    }
    // The exchange clears the flag, so the text is put back once, on the first frame after the
    // runner has left this height.
    if (std::exchange(m_WasShowingPerso, false)) m_TextMesh->text = std::to_string(m_Height);
    SetScale(1, false);
}
void RN_GraduationPart::SetScale(float f, bool IsRed)
{
    if (f != m_TextScale) for (auto& label : m_TxtMesh) label->object().SetLocalScale({f, f, f});
    if (IsRed != m_TextIsRed) for (auto& label : m_TxtMesh) label->colour = IsRed ? red : black;
    m_TextScale = f;
    m_TextIsRed = IsRed;
}
DESCRIBE(RN_Graduation, Component) { FIELDS(m_GraduationPrefab10, m_GraduationPrefab5, m_GraduationPrefab1, m_Perso) }
DESCRIBE(RN_GraduationPart, Component) { FIELDS(m_Height) }
}
