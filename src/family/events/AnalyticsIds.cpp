/*
 * Keeps the ids in analytics up to date and opens web pages behind the parents' gate. Both setters
 * report the present id when they are built, then follow changes through a subscription until
 * disposed.
 */
#include "family/events/AnalyticsIds.h"
#include "engine/content/Types.h"
#include "engine/device/Device.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/localization/TamboroFamilySystemLocaleSelector.h"

namespace Tamboro::Family::Analytics {
AnalyticsProfileIdSetter::AnalyticsProfileIdSetter(std::shared_ptr<Profiles::IProfileManager> manager, AnyAnalytics to) : profileManager(std::move(manager)), analytics(std::move(to))
{
    auto current = profileManager->Current();
    OnProfileSelected(current ? current->Id() : "not_set");
    // A selection of nobody is ignored, so the last child's id stays set.
    selections = profileManager->onSelected() += [this](const Profiles::AnyProfile& selected) { if (selected) OnProfileSelected(selected->Id()); };
}
AnalyticsUserIdSetter::AnalyticsUserIdSetter(std::shared_ptr<IUserIdProvider> from, AnyAnalytics to) : provider(std::move(from)), analytics(std::move(to))
{
    SetUserId(provider->GetUserId());
    changes = provider->OnUserIdModified += [this](const std::string& id) { SetUserId(id); };
}
// An id such as auto_7 is dropped, and the one set before it remains.
void AnalyticsUserIdSetter::SetUserId(const std::string& id) { if (!id.empty() && !id.starts_with("auto_")) analytics->SetUserID(id); }
}
namespace Tamboro::Family {
void URLButton::Start() { Clicked.Add(this, [this] { TamboroFamilyManager::Instance->GoTroughParentGate([me = Ref(this)] { if (me) me->OnParentGateVerified(); }, [] {}, true); }); }
// With url "page", language "en" and location "&x=1" this opens "page?lang=en&x=1". The url must
// therefore bring no query of its own, and location its own separator.
void URLButton::OnParentGateVerified() { Device::OpenAddress(url + "?lang=" + LocalizationUtility::GetApplicationLanguageCode() + location); }
DESCRIBE(URLButton, Button) { FIELDS(url, location) }
}
