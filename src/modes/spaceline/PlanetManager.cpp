/*
 * Puts planets on the line at the height of their number and remembers which were reached. Start
 * makes the first four; a rocket at its top calls JustReach, and one that lands with no planet
 * left unreached asks NewGoal for another. The popup shows the newest number, falls when tapped
 * and is put back by the next Show.
 */
#include "modes/spaceline/PlanetManager.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "modes/spaceline/SpaceLabels.h"
#include "modes/spaceline/SpaceLayers.h"

namespace Veltrix::Duvorov {
RESETS(PlanetManager::Instance)
static std::string Name(int value) { return SubTextScript::Format(std::to_string(value)); }

void PlanetManager::Start()
{
    Instance = this;
    NewGoal(4);
}
void PlanetManager::NewGoal(int nb)
{
    for (int i = 0; i < nb; ++i) {
        // Numbers may repeat; JustReach then marks each planet that has the number.
        int v = Random::Shared().Int(1000, 10000);
        auto* planet = CreatePlanet(float(v));
        if (auto* seen = planet ? planet->object().Get<SpacePointDisplayer>() : nullptr; seen && i % 2 == 0) seen->m_FadeMax = 30000;
        if (m_Popup) m_Popup->Show(v);
    }
}
Planet_Script* PlanetManager::CreatePlanet(float f)
{
    if (!m_PlanetPrefab) return nullptr;
    // Steps from 0 to -7.6 and starts again with the 21st planet.
    float before = -0.4f * float(m_LPlanet.size() % 20);   // the newest can be read where two overlap
    auto* planet = Copy(m_PlanetPrefab, {0, f, before})->Get<Planet_Script>();
    if (!planet) return nullptr;
    planet->m_Value = int(f);
    // Looks take turns by the count before this planet is added: with three looks, the fourth
    // planet shows look 0 again.
    for (size_t look = 0; look < planet->m_LLook.size(); ++look) if (planet->m_LLook[look]) planet->m_LLook[look]->SetActive(m_LPlanet.size() % planet->m_LLook.size() == look);
    if (auto* label = planet->object().Below<TextLabel>()) label->text = Name(planet->m_Value);
    m_LPlanet.emplace_back(planet);
    return planet;
}
void PlanetManager::JustReach(int v)
{
    for (auto& planet : m_LPlanet) {
        if (!planet || planet->m_Value != v) continue;
        planet->m_Reached = true;
        if (auto* label = planet->object().Below<TextLabel>()) label->text = std::string(1, 'X');
        if (auto* shadow = planet->object().Child("Shadow")) shadow->SetActive(false);
    }
}
std::vector<Planet_Script*> PlanetManager::GetUnreachedList() const
{
    std::vector<Planet_Script*> all;
    for (auto& planet : m_LPlanet) if (planet && !planet->m_Reached) all.push_back(planet.get());
    return all;
}

// ---- the notice -------------------------------------------------------------------------------------------------
void Rocket_Popup::Show(int value)
{
    // Before the first tap no place has been stored, so there is nothing to go back to.
    if (fallsSince >= 0) object().SetLocalPosition(place);
    fallsSince = -1;
    if (m_TextMesh) m_TextMesh->text = Name(value);
    object().SetActive(true);
}
void Rocket_Popup::OnTouchDown()
{
    Touchable::OnTouchDown();
    // A second tap would store a place halfway down.
    if (fallsSince >= 0) return;
    place = object().LocalPosition();
    fallsSince = Now();
}
void Rocket_Popup::Frame()
{
    Touchable::Frame();
    if (fallsSince < 0) return;
    constexpr float duration = 0.9f;
    float t = Now() - fallsSince;
    // Measured from the stored place, not from the last frame: after 0.9 seconds it is 16.2 lower.
    object().SetLocalPosition(place - Vector3{0, 20 * t * t, 0});
    // fallsSince stays set, which tells Show to put the notice back.
    if (t > duration) object().SetActive(false);
}
DESCRIBE(Planet_Script, Component) { FIELDS(m_Reached, m_Value, m_LLook) }
DESCRIBE(Rocket_Popup, Touchable) { FIELDS(m_TextMesh) }
DESCRIBE(PlanetManager, Component) { FIELDS(m_PlanetPrefab, m_Popup) }
}
