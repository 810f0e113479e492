/*
 * Asks for a year of birth and answers its request with one of two results. Subscribing connects
 * the buttons and the field. The OK button, the end of editing and Frame all lead to HandleOK,
 * which either answers or empties the field for another try. Close answers without a verified age,
 * and disposing takes the handlers off.
 */
#include "family/dialogs/ParentsGateDialog.h"
#include "engine/base/DateTime.h"
#include "engine/base/Unicode.h"
#include "engine/device/Input.h"
#include "family/core/TamboroFamilyManager.h"

namespace Tamboro::Family {
void ParentsGateDialog::Report(const char* event) const
{
    auto* manager = TamboroFamilyManager::Instance.get();
    if (manager && manager->Analytics) manager->Analytics->LogEvent(event);
}
void ParentsGateDialog::OnRequestSubscribed(const UserDialogSystem::DialogRequest& request)
{
    bool closes = request.closeButton;
    okButton->Clicked.Add(this, [this] { HandleOK(); });
    closeButton->object().SetActive(closes);
    overlayButton->interactable = closes;
    if (closes) closeButton->Clicked.Add(this, [this] { Close(); });
    // A tap beside it closes, too, but not the second one of a hurried parent
    if (closes) overlayButton->Clicked.Add(this, [this, opened = Now()] { if (Now() > opened + 0.6f) Close(); });
    ended = inputField->Ended += [this](const std::string&) { CheckEditStatus(); };
    inputField->Focus();
}
void ParentsGateDialog::OnRequestDisposed()
{
    // Without this, a dialog that serves a second request would run its handlers twice for one
    // click.
    for (auto& button : {okButton, closeButton, overlayButton}) button->Clicked.Clear();
    ended.End();
}
// The tablet's own keyboard has a key to end with
void ParentsGateDialog::CheckEditStatus()
{
    // The state is read once. After Done it is still Done here, so the second test returns and the
    // focus stays as HandleOK left it.
    auto keyboard = inputField->Keyboard();
    if (keyboard == ScreenKeyboard::Done) HandleOK();
    if (keyboard != ScreenKeyboard::None) return;
    Log::Info("null keyboard");
    inputField->Focus();                                   // return and escape take it away
}
void ParentsGateDialog::Frame()
{
    View::Frame();
    if (!IsWaitingForUser()) return;
    auto& year = inputField->Text();
    animator->SetBool("inputFieldFocused", inputField->Keyboard() == ScreenKeyboard::Visible);
    okButton->interactable = !year.empty();
    bool isReturn = Input::KeyWentUp(Key::Return) || Input::KeyWentUp(Key::KeypadEnter);
    // Four characters are judged at once, without OK; fewer need the return key or the button.
    // Characters are counted, not bytes, so four wide digits are enough too.
    if (Unicode::Length(year) == 4 || (isReturn && !year.empty())) HandleOK();
}
// Japanese keyboards write wide ones
static std::string PlainDigits(const std::string& text)
{
    auto all = Unicode::Characters(text);
    // The distance between the two rows of digits is fixed: wide five, U+FF15, less 0xFEE0 gives
    // U+0035, the plain 5.
    for (auto& c : all) if (c >= U'０' && c <= U'９') c -= U'０' - U'0';
    return Unicode::From(all);
}
// 18 to 149 years ago
bool ParentsGateDialog::IsGrownUp(const std::string& text)
{
    int year = 0;
    if (!ReadNumber(PlainDigits(text), year)) return false;
    // Only calendar years count, not the birthday: in 2024, 2006 gives 18 and passes, 1874 gives
    // 150 and fails. The 64 bits keep the subtraction from overflowing when someone types a huge
    // negative number.
    auto age = int64_t(DateTime::Now().Split().year) - year;
    return age >= 18 && age <= 149;
}
void ParentsGateDialog::HandleOK()
{
    bool passes = IsGrownUp(inputField->Text());
    // The text must be judged before this. Left in place, four wrong characters would make Frame
    // call HandleOK again on the next frame.
    inputField->SetText("");
    if (!passes) {
        Report("Parent Gate Failed Age Validation");
        inputField->Focus();                               // and its keyboard comes back
        return animator->Trigger("shakeInputField");
    }
    Report("Parent Gate Passed Age Validation");
    inputField->HideKeyboard();
    Answer(ParentsGateDialogResult::AgeVerified);
}
void ParentsGateDialog::Close()
{
    Report("Parent Gate Closed Without Verifying Age");
    Answer(ParentsGateDialogResult::CloseWithoutVerifyingAge);
}
DESCRIBE(ParentsGateDialog, Veltrix::AccountServices::UserDialog::UserDialog) { FIELDS(okButton, closeButton, overlayButton, animator, inputField) }
DESCRIBE(ParentsGateDialogProvider, Veltrix::AccountServices::UserDialog::UserDialogProvider) {}

namespace ParentsGateDialogProviderExtension {
using Result = ParentsGateDialogResult;
Task<Result> RequestParentsGateDialog(UserDialogSystem::AnyManager manager, CancellationToken token) { return UserDialogSystem::Request<Result>(std::move(manager), {}, std::move(token)); }
Task<Result> RequestCancellableParentsGateDialog(UserDialogSystem::AnyManager manager, CancellationToken token)
{
    UserDialogSystem::DialogRequest request;
    // OnRequestSubscribed reads this flag to show the cross and to let taps on the overlay close
    // the dialog.
    request.closeButton = true;
    return UserDialogSystem::Request<Result>(std::move(manager), request, std::move(token));
}
}
}
