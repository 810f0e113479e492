/*
 * Runs a small dialog whose buttons become events for a controller to act on. The message is built
 * from a translation key and the profile's name, and is built again whenever the profile or the
 * language changes. Yes and maybe leave the dialog open; no, close, the overlay and Escape hide
 * it.
 */
#include "account/statusmenu/LoginAccessSimpleDialogView.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "engine/content/Types.h"
#include "engine/device/Input.h"
#include "engine/objects/SceneObject.h"

namespace Veltrix::AccountServices::StatusMenu::Views {
using Localization::LegacyLocalizationManager;
using nimbal::ViewSystem::View;

void LoginAccessSimpleDialogView::Start()
{
    View::Start();
    // Gives the message a text before any profile is set; the name in it is then empty until
    // SetProfile translates again.
    Translate();
    auto when = [this](const Ref<Button>& button, auto act) { if (button) button->Clicked.Add(this, act); };
    when(closeButton, [this] { Close(); });
    when(overlayButton, [this] { Close(); });
    when(yesButton, [this] { OnValidate(); });
    // A no hides the dialog by itself and raises OnCancel, without the OnClose that the other ways
    // of closing raise.
    when(noButton, [this] { SetVisible(false); OnCancel(); });
    when(maybeButton, [this] { OnHesitate(); });
    localeManager = Services().TryGet<Nimbal::Glocalization::LocaleManager>();
    if (localeManager) localeManager->RegisterLocaleHandler(*this);
}
// Undoes the registration made in Start, which handed out a reference to this view.
void LoginAccessSimpleDialogView::Destroyed() { if (localeManager) localeManager->UnregisterLocaleHandler(*this); }
void LoginAccessSimpleDialogView::SetProfile(Profiles::Views::ProfileViewData to)
{
    profile = std::move(to);
    Translate();
}
void LoginAccessSimpleDialogView::Translate() { if (dialogMessage) dialogMessage->text = LegacyLocalizationManager::Get(dialogMessageTranslationKey, {profile.name}); }
void LoginAccessSimpleDialogView::SetState(ViewState to)
{
    viewState = to;
    bool waits = to == ViewState::Waiting;
    if (spinner) spinner->SetVisible(waits);
    // Waiting shows the spinner and takes these three buttons away; going back to Interactive
    // reverses both.
    for (auto& button : {closeButton, noButton, yesButton}) if (button) button->object().SetActive(!waits);
}
void LoginAccessSimpleDialogView::Close()
{
    SetVisible(false);
    OnClose();
}
// As the parents' gate: after all others have asked for the key in this frame
void LoginAccessSimpleDialogView::LateFrame() { if (IsOpen() && Input::KeyWentDown(Key::Escape)) Close(); }
DESCRIBE(LoginAccessSimpleDialogView, View) { FIELDS(dialogMessage, dialogMessageTranslationKey, closeButton, overlayButton, yesButton, noButton, maybeButton, spinner) }
}
