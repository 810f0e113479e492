#pragma once
#include "account/profiles/ProfileViewData.h"
#include "framework/localization/Locales.h"
#include "menus/gate/AgeGatePopUp.h"

namespace Veltrix::AccountServices::StatusMenu::Views {
// A small question to the player, by name: may be answered with yes, no or maybe
class LoginAccessSimpleDialogView : public nimbal::ViewSystem::View, public Nimbal::Glocalization::ILocaleHandler, public Duvorov::IHasBackKey {
    DESCRIBED(LoginAccessSimpleDialogView)
public:
    enum class ViewState { Interactive, Waiting };
    Ref<TextWidget> dialogMessage;
    std::string dialogMessageTranslationKey = "Veltrix.StatusMenu.ChangeClassDialogMessage";       // {0} is the name
    Ref<Button> closeButton, overlayButton, yesButton, noButton, maybeButton;
    Ref<nimbal::ViewSystem::View> spinner;                 // while the answer is being carried out
    Event<> OnValidate, OnClose, OnCancel, OnHesitate;     // yes leaves the dialog open

    const Profiles::Views::ProfileViewData& Profile() const { return profile; }
    virtual void SetProfile(Profiles::Views::ProfileViewData to);
    ViewState State() const { return viewState; }
    void SetState(ViewState to);
    bool IsOpen() const override { return Visible(); }
    void OnLocaleSet(Nimbal::Glocalization::GlocaleHold, Nimbal::Glocalization::GlocaleHold) override { Translate(); }
    void Start() override;
    void LateFrame() override;
    void Destroyed() override;
private:
    void Translate();
    void Close();
    std::shared_ptr<Nimbal::Glocalization::LocaleManager> localeManager;
    Profiles::Views::ProfileViewData profile;
    ViewState viewState = ViewState::Interactive;
};
}
