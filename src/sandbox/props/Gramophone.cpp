/*
 * Plays a looping sound as soon as the object starts, lets a tap stop or restart it, and holds the
 * body still while a finger is on it. The record supplies the sound's name, which is read once in
 * Start, so a later change of name does not touch the loop already playing. A second, separate
 * component keeps its object at height zero.
 */
#include "sandbox/props/Gramophone.h"
#include "engine/bodies/Physics.h"
#include "foundation/records/IConfigExtensions.h"
#include "foundation/scene/SceneObjectExtension.h"

namespace Veltrix::Duvorov::Core::Furniture {
void Gramophone::Start()
{
    Props::Start();
    m_DgbItm->m_ClickedUp += [this] { PlaySound(!m_IsPlaying); };
    // The speed is cleared on release as well as on touch, so the object drops from rest and is
    // not thrown.
    auto setFree = [this](bool isFree) {
        if (auto* body = object().Get<Body>()) {
            body->kinematic = !isFree;
            body->velocity = {};
        }
    };
    m_DgbItm->m_TouchDown += [=] { setFree(false); };
    m_DgbItm->m_TouchUp += [=] { setFree(true); };
    m_Sound = ComponentExtension::PlaySound(*this, m_MusiqueName, 0.5f, true);
    m_IsPlaying = true;
}
void Gramophone::Destroyed() { if (m_Sound) Destroy(&m_Sound->object()); }
void Gramophone::PlaySound(bool on)
{
    // With no sound the flag stays as it was too.
    if (!m_Sound) return;
    if (on) m_Sound->Play(); else m_Sound->Stop();
    if (m_Particles) { if (on) m_Particles->Play(); else m_Particles->Stop(); }
    m_IsPlaying = on;
}
void Gramophone::Config_LL(const std::shared_ptr<IConfig>& config)
{
    Props::Config_LL(config);
    // A record without a sound clears the name that was set before.
    if (auto record = std::dynamic_pointer_cast<GramonPhoneConfig>(config)) m_MusiqueName = record->Sound.value_or("");
}
std::shared_ptr<IConfig> Gramophone::GetConfig_LL() const
{
    auto record = std::make_shared<GramonPhoneConfig>();
    // The base's fields come first, then the one that only this record has.
    IConfigExtensions::Merge(record, *Props::GetConfig_LL());
    record->Sound = m_MusiqueName;
    return record;
}
void MenhirScript::Frame()
{
    auto at = object().Position();
    if (at.y != 0) object().SetPosition({at.x, 0, at.z});
}
DESCRIBE(GramonPhoneConfig, PropsConfig) { FIELDS(Sound) }
DESCRIBE(Gramophone, Props) { FIELDS(m_MusiqueName, m_DgbItm, m_Particles) }
DESCRIBE(MenhirScript, Component) {}
}
