#pragma once
#include "cloud/profiles/SyncProfileManager.h"
#include "framework/localization/Locales.h"

namespace Veltrix::AccountServices::Localization {
// Keeps the language of the screens and that of the current profile in step: a child finds its own at every login, and a
// language that is chosen while it plays goes to the cloud. Bind it behind what restores the profiles.
class ProfileLocaleManager : public Shared, public Nimbal::Glocalization::ILocaleHandler, public IInitializable, public IDisposable {
public:
    // The languages ask for all their handlers when they are made, so for this one too: it asks back only later
    using Locales = std::function<std::shared_ptr<Nimbal::Glocalization::LocaleManager>()>;
    ProfileLocaleManager(std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager, Locales localeManager)
        : profileManager(std::move(profileManager)), localeManager(std::move(localeManager)) {}
    void Initialize() override;
    void Dispose() override { events.End(); }
    void OnLocaleSet(Nimbal::Glocalization::GlocaleHold locale, Nimbal::Glocalization::GlocaleHold localeUI) override;
    void SpeakToTeacher(const std::string& cultureName);   // until it is called with none: then to the child again
private:
    void Refresh(const Tamboro::Profiles::AnyProfile& profile);
    std::shared_ptr<Tamboro::Profiles::Synchronization::ISyncProfileManager> profileManager;
    Locales localeManager;
    bool isTeachersTurn = false;
    Subscriptions events;
};
// Who comes next is spoken to in the device's language, not in that of the child who left
void ForgetChildsLocale(const Tamboro::Profiles::IProfileManager& profileManager, Nimbal::Glocalization::LocaleManager& localeManager);
}
