/*
 * Switches objects on or off once at Start, by the service layer's answer or the build's product
 * id.
 */
#include "shell/layers/LayerComponents.h"
#include "engine/base/Log.h"
#include "engine/objects/SceneObject.h"
#include "framework/app/BuildEnv.h"
#include "shell/layers/ServiceLayer.h"

namespace Veltrix::Duvorov {
// Active when both sides agree: no menu and m_WithMenu false also show the object.
void ProfileSessionMenuVisibilityComponent::Start() { object().SetActive(Services().Get<IAppContextServiceLayer>()->CanShowProfileSessionMenu() == m_WithMenu); }
void DisableInProComponent::Start() { if (IsPro()) object().SetActive(false); }
bool DisableInProComponent::IsPro()
{
    // Only the beginning of the id counts, and its case matters. A build environment that throws
    // is logged and taken as not professional.
    try { return Nimbal::Build::BuildEnv::Instance().GetBuildProductId().starts_with("Quorbit"); }
    catch (const std::exception&) { Log::Info("PrefMgr : BuildEnv not declared"); }
    return false;
}
DESCRIBE(ProfileSessionMenuVisibilityComponent, Component) { FIELDS(m_WithMenu) }
DESCRIBE(DisableInProComponent, Component) {}
}
