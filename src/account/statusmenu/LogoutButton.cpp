/*
 * Puts the current profile into the dialog before showing it, so that whoever hears it turn
 * visible already finds the child's name; a dialog that is visible already is left as it is.
 */
#include "account/statusmenu/LogoutButton.h"
#include "cloud/profiles/SyncProfileManager.h"
#include "engine/base/Container.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::StatusMenu {
void LogoutButton::OnTouchUp()
{
    SpringButton::OnTouchUp();
    if (!m_Dialog || m_Dialog->Visible()) return;
    auto profiles = Services().TryGet<Tamboro::Profiles::Synchronization::ISyncProfileManager>();
    auto current = profiles ? profiles->Current() : nullptr;
    Profiles::Views::ProfileViewData child;
    // With no current profile the dialog still opens, with a blank record.
    if (current) { child.id = current->Id(); child.name = current->Nickname(); }
    m_Dialog->SetProfile(std::move(child));
    m_Dialog->SetVisible(true);
}
using Duvorov::SpringButton;
DESCRIBE(LogoutButton, SpringButton) { FIELDS(m_Dialog) }
}
