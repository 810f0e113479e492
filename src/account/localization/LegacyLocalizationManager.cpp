/*
 * Looks up texts by key through two static managers. Building one LegacyLocalizationManager fills
 * them, and from then on the static functions serve callers that hold no container. Before that,
 * Find answers nothing and Get returns the key.
 */
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/content/Types.h"
#include "engine/Engine.h"

namespace Veltrix::AccountServices::Localization {
using namespace Nimbal::Glocalization;
RESETS(LegacyLocalizationManager::localeManager)
RESETS(LegacyLocalizationManager::localizationManager)

LegacyLocalizationManager::LegacyLocalizationManager(std::shared_ptr<LocaleManager> locales, std::shared_ptr<LocalizationManager> texts)
{
    localeManager = std::move(locales);
    localizationManager = std::move(texts);
}
std::optional<std::string> LegacyLocalizationManager::Find(const std::string& key)
{
    if (!IsReady()) return std::nullopt;
    auto found = localizationManager->GetObject(key, localeManager->CurrentLocaleUI());
    auto* text = found.As<std::string>();
    return text ? std::optional(*text) : std::nullopt;
}
std::string LegacyLocalizationManager::Get(const std::string& key, const std::vector<Argument>& arguments)
{
    auto text = Find(key).value_or("");
    // An empty text counts as missing too, so the screen shows the key and not a blank.
    return text.empty() ? key : FormatWith(text, arguments);
}
void LegacyLocalizationManagerInstaller::InstallBindings(Container& container)
{
    // Made at once, since callers use the statics without asking the container for this object:
    // made on demand, it might not fill them in time.
    container.Make([](Container& c) { return std::make_shared<LegacyLocalizationManager>(c.Get<LocaleManager>(), c.Get<LocalizationManager>()); }, Made::AtOnce);
}
DESCRIBE(LegacyLocalizationManagerMonoInstaller, Component) {}
}
