/*
 * Declares the question about the app, what may follow from it and the sender for written
 * feedback. RateAppDialog deals with the user and answers with a RateAppDialogResult, while
 * RateAppManager runs the slower work that the answer sets off. SlackMessageSender is separate
 * from both and posts a list of named texts, with a file if there is one.
 */
#pragma once
#include "family/dialogs/UserChoiceDialogExtension.h"
#include "family/localization/LocalizeText.h"
#include "menus/dialogs/UserDialog.h"

namespace Tamboro::Family {
class TamboroFamilyManager;
// Hands what users write to a relay, which shows it to the developers
class SlackMessageSender : public Shared {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    SlackMessageSender(Ref<TamboroFamilyManager> manager, std::string endpoint) : manager(manager), endpoint(std::move(endpoint)) {}
    bool IsThere() const { return !endpoint.empty(); }     // an address is set
    Task<std::string> SendMessage(Parameters parameters, std::string channel = "", std::string fileName = "", Bytes file = {}, CancellationToken token = {});
private:
    Ref<TamboroFamilyManager> manager;
    std::string endpoint;
};
}
namespace Tamboro::Family::RateApp {
// RateSkipped is for closing the first panel; FeedbackSkipped means the user said no but sent no
// text.
enum class RateAppDialogResult { RatingRequested, RateSkipped, FeedbackSkipped, FeedbackSubmitted };

// The dialog looks this component up with FindFirst. Its two public methods start a task and
// return at once, so the caller learns nothing of how it ends.
class RateAppManager : public Component {
    DESCRIBED(RateAppManager)
public:
    void RequestInAppRateDialog() { Detach(AskStore()); }
    void SendUserFeedbackToSlackChannel(SlackMessageSender::Parameters form) { Detach(Send(std::move(form))); }
private:
    Task<> AskStore();
    Task<> Send(SlackMessageSender::Parameters form);
};
// Do you enjoy it? Who does may tell the store, who doesn't may tell the developers.
class RateAppDialog : public Veltrix::AccountServices::UserDialog::UserDialog {
    DESCRIBED(RateAppDialog)
public:
    // The overlay button may be left unset. OnRequestSubscribed uses the others without a check,
    // so they must be assigned.
    Ref<Button> yesButton, noButton, closeButtonRatePanel, overlayButton, submitButton, closeButtonFeedbackPanel;
    Ref<SceneObject> ratePanel, feedbackPanel;
    Ref<TextField> inputField;
    // May be unset; the question then stays as it is.
    Ref<Localization::LocalizeText> messageLocalizeText;
    const std::type_info& RequestType() const override { return typeid(RateAppDialogResult); }
    void Frame() override;
protected:
    void OnRequestSubscribed(const UserDialogSystem::DialogRequest& request) override;
    void OnRequestDisposed() override;
    // Acting like the no button doesn't always close the dialog: it may lead to the feedback panel
    // first.
    void OnRequestEscaped() override { if (Cancellable()) HandleNo(); else HandleYes(); }
private:
    void HandleYes();
    void HandleNo();
    void HandleCloseRateDialog();
    void HandleCloseFeedbackDialog();
    void HandleSubmitFeedback();
    SlackMessageSender::Parameters Form() const;
};
class RateAppDialogProvider : public Veltrix::AccountServices::UserDialog::UserDialogProvider {
    DESCRIBED(RateAppDialogProvider)
public:
    const std::type_info& RequestType() const override { return typeid(RateAppDialogResult); }
};
namespace RateAppeDialogExtension { Task<RateAppDialogResult> RequestRateApp(UserDialogSystem::AnyManager manager, CancellationToken token = {}); }
}
