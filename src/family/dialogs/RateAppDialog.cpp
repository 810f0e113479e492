/*
 * Turns the answer to a question about the app into a request for a store review, a feedback
 * message or nothing. Yes goes to RateAppManager, which asks the store; no swaps the question for
 * a text field, provided that feedback has somewhere to go. The manager's tasks run detached, so
 * the dialog answers without waiting for them, and their failures end in the log.
 */
#include "family/dialogs/RateAppDialog.h"
#include "engine/device/Device.h"
#include "engine/device/Graphics.h"
#include "engine/web/Web.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/login/LoginService.h"

namespace Tamboro::Family {
Task<std::string> SlackMessageSender::SendMessage(Parameters parameters, std::string, std::string fileName, Bytes file, CancellationToken token)
{
    auto request = WebRequest::Post(endpoint);
    request.timeout = 10;
    for (auto& [name, value] : parameters) request.parts.push_back({name, value, "", ""});
    // The file goes along only if its name holds more than spaces and it has bytes. Feedback from
    // the dialog passes neither, so its form consists of text parts alone.
    if (fileName.find_first_not_of(' ') != std::string::npos && !file.empty()) request.parts.push_back({"File", {file.begin(), file.end()}, fileName, "application/octet-stream"});
    auto reply = co_await Web::Send(std::move(request), token);
    // Only the length of the reply is logged; the text goes to the caller.
    Log::Info("SlackMessageSender response: " + std::to_string(reply.body.size()) + " bytes");
    co_return reply.Text();
}
}
namespace Tamboro::Family::RateApp {
static void Report(const char* event)
{
    auto& manager = TamboroFamilyManager::Instance;
    if (manager && manager->Analytics) manager->Analytics->LogEvent(event);
}

// ---- what follows from the answer ---------------------------------------------------------------------------
Task<> RateAppManager::AskStore()
{
    // Nobody awaits this task, so a failure is reported here and goes no further. The dialog has
    // its result either way.
    try { co_await TheBridges().review->Ask(); }
    catch (...) {
        Veltrix::Analytics::AnalyticsHelper::LogEvent("Rate Dialog Error Requesting Review");
        Log::Error("RateAppManager.OnShowInAppRateDialogRequestError error:" + ClassOf(std::current_exception()));
    }
}
Task<> RateAppManager::Send(SlackMessageSender::Parameters form)
{
    // This stands outside the try, so the sender must exist. HandleNo checks that before it opens
    // the feedback panel.
    auto& sender = *TamboroFamilyManager::Instance->SlackMessageSender;
    // The token is the manager's own, not the dialog's, because the dialog answers right after
    // starting this.
    try { co_await sender.SendMessage(std::move(form), "", "", Bytes(), Token()); }
    catch (...) { Log::Error("RateAppManager.SendUserFeedbackToSlackChannel exception:" + ClassOf(std::current_exception())); }
}
DESCRIBE(RateAppManager, Component) {}

// ---- the question -------------------------------------------------------------------------------------------
void RateAppDialog::OnRequestSubscribed(const UserDialogSystem::DialogRequest&)
{
    feedbackPanel->SetActive(false);
    if (overlayButton) overlayButton->interactable = true;
    yesButton->Clicked.Add(this, [this] { HandleYes(); });
    noButton->Clicked.Add(this, [this] { HandleNo(); });
    closeButtonRatePanel->Clicked.Add(this, [this] { HandleCloseRateDialog(); });
    closeButtonFeedbackPanel->Clicked.Add(this, [this] { HandleCloseFeedbackDialog(); });
    submitButton->Clicked.Add(this, [this] { HandleSubmitFeedback(); });
    auto app = Device::PackageId();
    if (messageLocalizeText && app.starts_with("com.tamboro")) {
        auto question = messageLocalizeText->StringReference();
        // The question can differ by app: the package com.tamboro.example would look for
        // enjoying_long_question_com.tamboro.example.
        question.key = "enjoying_long_question_" + app;
        if (!question.Text().empty()) messageLocalizeText->SetStringReference(question);       // else the one that stands there will do
    }
    Report("Rate Dialog Question Shown");
}
// The overlay button is not in this list because it gets no handler in OnRequestSubscribed.
void RateAppDialog::OnRequestDisposed() { for (auto& button : {yesButton, noButton, closeButtonRatePanel, closeButtonFeedbackPanel, submitButton}) button->Clicked.Clear(); }
void RateAppDialog::Frame()
{
    View::Frame();
    // An empty message can't be submitted. Spaces count as text.
    if (submitButton && inputField) submitButton->interactable = !inputField->Text().empty();
}
void RateAppDialog::HandleYes()
{
    Report("Rate Dialog Request Review");
    // The answer is the same when no manager is found. RatingRequested therefore means that the
    // user said yes, not that a review was written or even asked for.
    if (auto* manager = FindFirst<RateAppManager>()) manager->RequestInAppRateDialog();
    Answer(RateAppDialogResult::RatingRequested);
}
// Either answers at once or keeps the request open: once the feedback panel is shown, the answer
// comes from its submit or close button.
void RateAppDialog::HandleNo()
{
    auto& sender = TamboroFamilyManager::Instance->SlackMessageSender;
    if (!sender || !sender->IsThere()) return Answer(RateAppDialogResult::FeedbackSkipped);            // nobody would read it
    Report("Rate Dialog Negative Feedback Input Box Shown");
    ratePanel->SetActive(false);
    feedbackPanel->SetActive(true);
    inputField->Focus();
}
void RateAppDialog::HandleCloseRateDialog()
{
    Report("Rate Dialog Closed");
    Answer(RateAppDialogResult::RateSkipped);
}
void RateAppDialog::HandleCloseFeedbackDialog()
{
    Report("Rate Dialog Closed Negative Feedback");
    // HandleNo gives the same result when there is no sender, so only the analytics events tell
    // whether the text field was shown.
    Answer(RateAppDialogResult::FeedbackSkipped);
}
// The device's name is often a child's: it stays here
SlackMessageSender::Parameters RateAppDialog::Form() const
{
    SlackMessageSender::Parameters form{{"review", inputField->Text()}, {"app", Device::PackageId()}, {"appVersion", Device::AppVersion()}, {"os", Device::SystemName()}, {"deviceModel", Device::Model()}, {"deviceName", ""},
        {"processorType", Device::Processor()}, {"systemMemorySize", std::to_string(Device::MemoryInMegabytes())}};
    for (auto& fact : Device::GraphicsFacts()) form.push_back(fact);
    // Without a login the field is left out altogether, rather than sent empty.
    auto& login = TamboroFamilyManager::Instance->LoginAccessController;
    if (login && !login->CurrentUserID().empty()) form.emplace_back("tUserID", login->CurrentUserID());
    return form;
}
void RateAppDialog::HandleSubmitFeedback()
{
    Report("Rate Dialog Submit Negative Feedback");
    // The form reads the input field, so it is built before Answer ends the request.
    if (auto* manager = FindFirst<RateAppManager>()) manager->SendUserFeedbackToSlackChannel(Form());
    Answer(RateAppDialogResult::FeedbackSubmitted);
}
DESCRIBE(RateAppDialog, Veltrix::AccountServices::UserDialog::UserDialog)
{
    FIELDS(yesButton, noButton, closeButtonRatePanel, overlayButton, submitButton, closeButtonFeedbackPanel, ratePanel, feedbackPanel, inputField, messageLocalizeText)
}
DESCRIBE(RateAppDialogProvider, Veltrix::AccountServices::UserDialog::UserDialogProvider) {}
namespace RateAppeDialogExtension {
Task<RateAppDialogResult> RequestRateApp(UserDialogSystem::AnyManager manager, CancellationToken token)
{
    UserDialogSystem::DialogRequest request;
    request.cancel = "X";
    return UserDialogSystem::Request<RateAppDialogResult>(std::move(manager), request, std::move(token));
}
}
}
