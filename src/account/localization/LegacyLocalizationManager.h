#pragma once
#include "engine/base/Container.h"
#include "engine/base/Format.h"
#include "framework/localization/LocalizationManager.h"

namespace Veltrix::AccountServices::Localization {
// Texts by key in the language of the screens, for views that no container builds
class LegacyLocalizationManager {
public:
    LegacyLocalizationManager(std::shared_ptr<Nimbal::Glocalization::LocaleManager> locales, std::shared_ptr<Nimbal::Glocalization::LocalizationManager> texts);
    static bool IsReady() { return localeManager && localizationManager; }
    static std::optional<std::string> Find(const std::string& key);
    static std::string Get(const std::string& key, const std::vector<Argument>& arguments = {});      // the key itself if it has no text
    static std::string GetWithFallback(const std::string& key, const std::string& fallback) { return IsReady() ? Find(key).value_or("") : fallback; }

    static inline std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
    static inline std::shared_ptr<Nimbal::Glocalization::LocalizationManager> localizationManager;
};
struct LegacyLocalizationManagerInstaller : IInstaller { void InstallBindings(Container& container) override; };
// For a scene of its own
struct LegacyLocalizationManagerMonoInstaller : Component { void Created() override { LegacyLocalizationManagerInstaller().InstallBindings(Services()); } };
}
