/*
 * Plays whole conversations between the login or log-out code, the dialogs and a finger on the
 * screen, and checks both what is shown and what becomes of the user. A test scripts the school,
 * starts a task, answers the dialog that opens and then looks at the task and at LoggedIn. Cases
 * in a loop share one school, so what a pass leaves behind counts for the next. The last test
 * needs no dialog: it checks which language is chosen for a device.
 */
#include "account/DialogRoom.h"

TEST_F(DialogsTest, AQuestionTakesOneAnswerAndGoes)
{
    enum By { Ok, Cancel, Beside, BackKey, Asker };
    // An empty cancel text makes an alert with one way out, so the back key there counts as yes.
    // With "No" as the cancel text, the back key and a tap beside the dialog both mean false. An
    // empty answer stands for a question that its asker withdrew.
    struct { const char* cancel; By by; std::optional<bool> answer; } cases[] = {
        {"", Ok, true}, {"", BackKey, true}, {"", Asker, {}}, {"No", Ok, true}, {"No", Cancel, false}, {"No", Beside, false}, {"No", BackKey, false}, {"No", Asker, {}}};
    for (auto& c : cases) {
        SCOPED_TRACE(std::string(c.cancel) + " " + std::to_string(c.by));
        CancellationSource source;
        auto answer = Quietly(UserChoiceDialogExtension::RequestChoice(dialogs, {"Title", "Message", "Yes", c.cancel}, source.Token()));
        auto* dialog = Open();
        ASSERT_TRUE(dialog);
        EXPECT_TRUE(AgeGatePopUp::IsAnyOpen());            // home button and title leave the key to it
        EXPECT_EQ(dialogs->RequestCount(), 1);
        if (!*c.cancel) Tap({5, 5});                       // an alert can't be closed from beside
        EXPECT_FALSE(answer.Done());
        switch (c.by) {
            case Ok: Tap(dialog->okButton); break;
            case Cancel: Tap(dialog->cancelButton); break;
            case Beside: Tap({5, 5}); break;
            case BackKey: PressBack(); break;
            // The count must drop within Cancel itself, before any step; the task gets three steps
            // to finish.
            case Asker: source.Cancel(); EXPECT_EQ(dialogs->RequestCount(), 0); Engine::Step(3);
        }
        ASSERT_TRUE(answer.Done());
        EXPECT_EQ(answer.state->value->value, c.answer);
        EXPECT_EQ(dialogs->RequestCount(), 0);
        EXPECT_FALSE(AgeGatePopUp::IsAnyOpen());
        // Closing takes a while, so the dialog object is looked for again after 40 more steps and
        // must be gone by then.
        Engine::Step(40);
        EXPECT_FALSE(FindFirst<Choice::UserChoiceDialog>(true));
    }
}
TEST_F(DialogsTest, AFailedLoginIsExplainedOnceAndTheNextTryWorks)
{
    // Being offline is explained but leaves no exception in the log; a refusal is explained and
    // logged once.
    struct { std::exception_ptr failure; std::string words; size_t logged; } cases[] = {
        {Offline(), "Log in: There is no internet right now.\nPlease try again later.", 0},
        {Failing(LoginAccessException("refused")), "Log in: That didn’t work.\nPlease try again.", 1}};
    for (auto& c : cases) {
        // One entry per pass, used up by that login, so the try after the loop finds an empty list
        // and succeeds.
        school->failures = {c.failure};
        auto login = Quietly(Extensions::LoginWithUserDialog(school, dialogs));
        EXPECT_EQ(Words(), c.words);
        EXPECT_EQ(dialogs->RequestCount(), 1);             // the one that told of the progress has gone
        EXPECT_EQ(Take(LogType::Exception).size(), c.logged);
        // The task stays open as long as the explanation does; closing it with the back key lets
        // the failure through to the caller.
        EXPECT_FALSE(login.Done());
        PressBack();
        login.state->watched = true;
        EXPECT_TRUE(login.Failed());
        EXPECT_THROW(std::rethrow_exception(login.state->failure), LoginAccessException);
        EXPECT_FALSE(school->LoggedIn());
    }
    auto login = Extensions::LoginWithUserDialog(school, dialogs);
    Engine::Step(60);
    ASSERT_TRUE(login.Done());
    EXPECT_EQ(school->user->UserName(), "Ida");
    EXPECT_EQ(Words(), "none");
}
TEST_F(DialogsTest, WhoeverDoesNotWantToWaitStopsTheLogin)
{
    // Holds the login inside the school, so the dialog that asks for patience stays open and can
    // be tapped.
    school->answers = false;
    auto login = Quietly(Extensions::LoginWithUserDialog(school, dialogs));
    EXPECT_EQ(Words(), "Log in: Please log in on the new page.\nThen wait a moment.");
    Tap(Open()->okButton);
    ASSERT_TRUE(login.Done());
    EXPECT_TRUE(login.state->value->cancelled);
    // Answering after the login was stopped shows that it really ended: one still waiting would
    // now set the user during the steps that Words takes.
    school->answers = true;
    EXPECT_EQ(Words(), "none");
    EXPECT_FALSE(school->LoggedIn());
}
TEST_F(DialogsTest, ALogoutThatFailsMayBeTriedAgainAndAtLastBeForced)
{
    const std::string offline = "Log out: There is no internet right now.\nPlease try again later.";
    auto* question = Question();
    Engine::Step(5);
    // The pass without force has to come first. Nothing resets wasForced, so after a forced pass
    // it would still be true and the other check would fail.
    for (bool forces : {false, true}) {
        school->user = Ida();
        // The yes uses up the first failure and "try again" the second, and then the offer to log
        // out anyway appears.
        school->failures = {Offline(), Offline()};
        auto logout = Extensions::LogoutWithUserDialog(school, question, dialogs, 1, true);
        Engine::Step(60);
        EXPECT_TRUE(AgeGatePopUp::IsAnyOpen());
        Tap(question->yesButton);
        EXPECT_EQ(Words(), offline);
        EXPECT_FALSE(question->Visible());
        Tap(Open()->okButton);                             // try again
        EXPECT_TRUE(Words().starts_with("Log out anyway?: We can’t reach your account"));
        // Cancelling here ends the task too, with the user still logged in; ForceLogout succeeds
        // although the server could not be reached.
        Tap(forces ? Open()->okButton : Open()->cancelButton);
        EXPECT_TRUE(logout.Done());
        EXPECT_EQ(school->wasForced, forces);
        EXPECT_EQ(school->LoggedIn(), !forces);
    }
}
TEST_F(DialogsTest, ALogoutAsksFirst)
{
    auto* question = Question();
    question->dialogMessageTranslationKey = "Veltrix.StatusMenu.LogoutDialogMessage";
    Profiles::Views::ProfileViewData ida;
    ida.name = "Ida";
    question->SetProfile(ida);
    Engine::Step(5);
    school->user = Ida();
    // Ways 0 to 2 are the no button, the back key and a tap beside the question, and each leaves
    // Ida logged in. Way 3 confirms, so it must stay last: the user is set once, before the loop.
    for (int way = 0; way < 4; ++way) {
        auto logout = Extensions::LogoutWithUserDialog(school, question, dialogs);
        Engine::Step(60);
        EXPECT_EQ(question->dialogMessage->text, "Log out, Ida?");
        if (way == 0) Tap(question->noButton);
        else if (way == 1) PressBack();
        else if (way == 2) Tap({5, 5});
        else Tap(question->yesButton);
        Engine::Step(60);
        EXPECT_TRUE(logout.Done()) << way;
        EXPECT_FALSE(question->Visible());
        EXPECT_EQ(school->LoggedIn(), way < 3);
    }
    // The question is closed by now, yet its text must follow the new language and keep the name
    // it was given.
    app->Get<LocaleManager>()->SetLocaleUI("fi-FI");
    EXPECT_EQ(question->dialogMessage->text, "Kirjaudutko ulos, Ida?");
}
// A newer game may open meanwhile
TEST_F(DialogsTest, AConfirmedLogoutOutlastsItsScene)
{
    auto* question = Question();
    Engine::Step(5);
    // Both passes use the same question, and the second destroys it, so the order can't be turned
    // round.
    for (bool isClosed : {true, false}) {
        school->user = Ida();
        // Keeps the confirmed log-out waiting, so that the back key or the end of the scene comes
        // while it is under way.
        school->answers = false;
        CancellationSource scene;
        auto logout = Extensions::LogoutWithUserDialog(school, question, dialogs, 1, false, scene.Token());
        Engine::Step(60);
        Tap(question->yesButton);
        if (isClosed) PressBack();
        else {
            scene.Cancel();
            DestroyNow(&question->object());
        }
        school->answers = true;
        Engine::Step(60);
        EXPECT_TRUE(logout.Done());
        // The back key stops the log-out and Ida stays; the end of the scene doesn't, and she is
        // logged out once the school answers.
        EXPECT_EQ(school->LoggedIn(), isClosed);
    }
}
TEST_F(DialogsTest, AConfirmedLogoutThatFailsCanBeTriedAgainInTheNextScene)
{
    enum { Never, BeforeItFails, BeforeTheAnswer };
    for (int out : {Never, BeforeItFails, BeforeTheAnswer}) {          // by another log-out, begun there
        // Made anew in each pass, because each pass destroys its question along with the scene.
        auto* question = Question();
        Engine::Step(5);
        school->user = Ida();
        school->failures = {Offline()};
        CancellationSource scene;
        auto logout = Extensions::LogoutWithUserDialog(school, question, dialogs, 1, false, scene.Token());
        Engine::Step(60);
        Tap(question->yesButton);
        scene.Cancel();
        DestroyNow(&question->object());
        // Does what another log-out would: clears the user and tells the listeners, without
        // touching the queued failure.
        auto leave = [&] { school->OnCurrentUserChanged(school->user = nullptr); };
        if (out == BeforeItFails) leave();
        // Words gives the school time to fail. If the user has left before that, there is nothing
        // to try again and no dialog may open.
        ASSERT_EQ(Words(), out == BeforeItFails ? "none" : "Log out: There is no internet right now.\nPlease try again later.");
        if (out == BeforeTheAnswer) leave();
        // The failure is used up, so this second try succeeds. In the BeforeTheAnswer pass nobody
        // taps, and the dialog has to go by itself.
        if (out == Never) Tap(Open()->okButton);
        Engine::Step(60);
        EXPECT_FALSE(Open());
        EXPECT_TRUE(logout.Done());
        EXPECT_FALSE(school->LoggedIn());
    }
}
TEST_F(DialogsTest, TheScreensBeginInTheDevicesLanguageIfTheyHaveIt)
{
    // Swedish isn't offered and falls back to en-US, while fr-BE gets fr-FR because the language
    // is enough without the region.
    struct { const char *device, *locale; } cases[] = {{"sv-SE", "en-US"}, {"nb-NO", "nb-NO"}, {"fi-FI", "fi-FI"}, {"fr-BE", "fr-FR"}};
    auto shared = Content::Load<LocaleSettings>("Localization/Settings");
    for (auto& c : cases) {
        SetLanguageOfDevice(c.device);
        Container own;
        own.Bind(shared);
        Veltrix::AccountServices::Localization::DefaultLocaleAutoDetectorInstaller().InstallBindings(own);
        EXPECT_EQ(own.Get<LocaleSettings>()->defaultLocaleUI->cultureName, c.locale);
    }
    SetLanguageOfDevice("en-US");
    // The last case chose fr-FR in its own container, yet the loaded settings must still name
    // en-US, or one start would change the default for others.
    EXPECT_EQ(shared->defaultLocaleUI->cultureName, "en-US");
}
