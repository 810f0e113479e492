/*
 * Couples the language of the screens with the culture name in the current profile, in both
 * directions. Initialize applies the profile's culture now and at later selections and updates;
 * OnLocaleSet stores a newly set language in the profile and starts its synchronization. While
 * isTeachersTurn is set both directions rest.
 */
#include "account/localization/ProfileLocaleManager.h"
#include "account/profiles/ProfileExtensions.h"

namespace Veltrix::AccountServices::Localization {
using namespace Tamboro::Profiles::Synchronization;
using Nimbal::Glocalization::GlocaleHold;
using Profiles::ProfileExtensions::GetCultureName;
using Profiles::ProfileExtensions::SetCultureName;
using Tamboro::Profiles::AnyProfile;

void ProfileLocaleManager::Initialize()
{
    // Of the child who is chosen, whoever's news it is: the screens speak its language, and what they speak is stored in it
    auto refresh = [this](const AnyProfile&) { if (auto current = profileManager->Current(); current && !isTeachersTurn) Refresh(current); };
    // The events tell of later changes, so a profile that is already selected is handled here. The
    // argument isn't read, hence null.
    refresh(nullptr);
    events += profileManager->onSelected() += refresh;
    events += profileManager->onUpdated() += refresh;
}
void ProfileLocaleManager::Refresh(const AnyProfile& profile)
{
    auto locales = localeManager();
    auto culture = GetCultureName(*profile);
    if (locales->IsAvailable(culture)) locales->SetLocaleUI(culture);
    else if (locales->CurrentLocaleUI()) SetCultureName(*profile, locales->CurrentLocaleUI()->cultureName);
}
void ProfileLocaleManager::OnLocaleSet(GlocaleHold, GlocaleHold localeUI)
{
    auto current = profileManager->Current();
    // The comparison ends the circle: when Refresh sets the profile's own language, the names are
    // equal and nothing is stored or sent.
    if (!current || isTeachersTurn || GetCultureName(*current) == localeUI->cultureName) return;
    SetCultureName(*current, localeUI->cultureName);
    Detach(ISyncProfileManagerExtensions::SynchronizedUpdate(profileManager, current));
}
void ProfileLocaleManager::SpeakToTeacher(const std::string& cultureName)
{
    // Set before the language changes, so that OnLocaleSet doesn't store the teacher's language in
    // the child's profile. A culture that isn't offered clears it.
    isTeachersTurn = localeManager()->IsAvailable(cultureName);
    if (isTeachersTurn) localeManager()->SetLocaleUI(cultureName);
    else if (auto current = profileManager->Current()) Refresh(current);
}
void ForgetChildsLocale(const Tamboro::Profiles::IProfileManager& profiles, Nimbal::Glocalization::LocaleManager& locales)
{
    if (!profiles.Current()) locales.SetLocaleUI(locales.DefaultLocaleUI());
}
}
