/*
 * Puts a keypad between children and what is meant for teachers. RequestAccess shows the view,
 * waits until the code is right or the view is gone, and ends normally only when access is
 * granted. Being granted access doesn't switch teacher mode on: TeacherModeToggle does that itself
 * afterwards, while TeacherModeSceneLoader just opens its scene. Both get a refusal through
 * Quietly as a result instead of an exception. The installer at the end binds the mode and the
 * controller, whose view is made at the first request that needs it.
 */
#include "account/teacher/TeacherModeViewController.h"
#include "account/localization/LegacyLocalizationManager.h"
#include "creatures/services/ScLoading.h"
#include "engine/content/Types.h"
#include "engine/objects/Scenes.h"
#include "framework/analytics/Analytics.h"
#include <sstream>

namespace Veltrix::AccountServices::TeacherAccess {
using Views::TeacherCodeView;

// Where nobody brought codes, grown-ups read the one that ships in words: children can't. A school's own stay secret
static std::string Explain(const TeacherMode& mode)
{
    using Localization::LegacyLocalizationManager;
    // Past this line the list of codes isn't empty, which CodeReset below relies on.
    if (!mode.IsAsShipped()) return LegacyLocalizationManager::Get("Veltrix.TeacherAccess.Code");
    // The text must hold ten words parted by white space, from zero to nine, since a word's place
    // is the digit it stands for.
    std::istringstream words(LegacyLocalizationManager::Get("Veltrix.TeacherAccess.Digits"));
    std::string digits[10], code;
    for (auto& digit : digits) words >> digit;
    // 407 becomes the words at 4, 0 and 7, joined by commas.
    for (char c : std::to_string(mode.CodeReset())) code += (code.empty() ? "" : ", ") + digits[c - '0'];
    return code;
}
Task<> TeacherModeViewController::RequestAccess(CancellationToken cancellationToken)
{
    if (teacherMode->Active()) co_return;
    // Ends the wait of an earlier request, so that two don't read the same keypad. The new source
    // is linked to the caller's token, so either side can cancel.
    cancellationTokenSource.Cancel();
    cancellationTokenSource = CancellationSource::Linked({cancellationToken});
    auto token = cancellationTokenSource.Token();
    int request = ++requests;
    if (!teacherCodeView) teacherCodeView = makeView();
    auto view = teacherCodeView;
    view->SetExplanation(Explain(*teacherMode));
    view->Clear();
    view->SetVisible(true);

    bool granted = false;
    // Asked again and again while the view is open. A hidden or vanished view counts as an answer
    // too, but leaves `granted` false. CheckCode may move the mode on to another code, so it isn't
    // asked again once it has agreed.
    auto answered = [this, view, &granted] { return !view || !view->Visible() || (granted = teacherMode->CheckCode(view->Code())); };
    std::exception_ptr failure;
    // The failure is kept for later because the view has to be closed first, and C++ allows no
    // co_await inside a catch block.
    try { co_await Until(answered, token); } catch (...) { failure = std::current_exception(); }
    if (view && request == requests) {                     // a later request has it open again
        view->EndRoutines();
        auto closing = view->Begin(view->SetVisibleAsync(false));
        auto closed = [&closing] { return !closing.IsRunning(); };
        // Only a granted request waits until the keypad has gone, so that what follows doesn't
        // begin behind it. A refusal is reported at once.
        if (granted) co_await Until(closed);
    }
    if (failure) std::rethrow_exception(failure);
    if (!granted) throw Cancelled();
}
void TeacherModeViewController::StartContext(TeacherAccessContext& to) { context = &to; }
// When scenes change, the next context may start before the last one is destroyed. Comparing keeps
// the old one from clearing its successor.
void TeacherModeViewController::StopContext(TeacherAccessContext& which) { if (context.Target() == &which) context = nullptr; }
TeacherAccessContext* TeacherModeViewController::Context() const { return context.get(); }

void TeacherAccessContext::Start()
{
    // A scene may hold a context without the controller being bound; the pointer then stays empty,
    // and Destroyed checks for that.
    teacherAccess = Services().TryGet<TeacherModeViewController>();
    if (teacherAccess) teacherAccess->StartContext(*this);
}

// ---- buttons -----------------------------------------------------------------------------------------
void TeacherModeToggle::Start()
{
    teacherAccess = Services().Get<TeacherModeViewController>();
    teacherMode = Services().Get<TeacherMode>();
    Show();
    if (!toggle) toggle = object().Get<Button>();
    if (toggle) toggle->Clicked.Add(this, [this] { if (teacherMode->Active()) Switch(false); else Detach(SwitchOn()); });
}
void TeacherModeToggle::Show() { if (image) image->picture = teacherMode->Active() ? activeSprite : inactiveSprite; }
void TeacherModeToggle::Switch(bool on)
{
    Analytics::Properties properties;
    properties["enable"] = on;
    if (auto analytics = Services().TryGet<Analytics::IAnalytics>()) analytics->LogEvent("Toggle Teacher Mode", properties);
    teacherMode->SetActive(on);
    // Has to follow SetActive, since Show reads the picture's choice from the mode.
    Show();
}
Task<> TeacherModeToggle::SwitchOn()
{
    auto access = co_await Quietly(teacherAccess->RequestAccess(Token()));
    // Our own token is looked at as well, since it may have been cancelled while the keypad was
    // open.
    if (!access.cancelled && !Token().IsCancelled()) Switch(true);
}
static Task<> Open(std::string scene)
{
    auto load = LoadScene(std::move(scene));
    co_await load->Wait();
}
Task<> ChangeScene(std::shared_ptr<Transitions::ITransitioner> transitioner, std::string scene)
{
    // The scene's name is copied into the function, which may run after ChangeScene has returned.
    // Open takes it by value as well, so its coroutine keeps a copy of its own and doesn't depend
    // on this lambda.
    std::function<Task<>(CancellationToken)> load = [scene](CancellationToken) { return Open(scene); };
    return Transitions::TransitionerExtensions::Transition(std::move(transitioner), load);
}
void TeacherModeSceneLoader::Start()
{
    if (!Scenes::Exists(sceneToLoad.sceneName)) return object().SetActive(false);
    if (!button) button = object().Get<Button>();
    if (button) button->Clicked.Add(this, [this] { if (!isRequestAccessInProgress) Detach(Load()); });
}
Task<> TeacherModeSceneLoader::Load()
{
    // Set before the first wait, so that a second click can't start another request and thereby
    // cancel this one.
    isRequestAccessInProgress = true;
    auto access = co_await Quietly(Services().Get<TeacherModeViewController>()->RequestAccess(Token()));
    if (access.cancelled || Token().IsCancelled()) {
        isRequestAccessInProgress = false;
        co_return;
    }
    if (isOfGame) {
        isRequestAccessInProgress = false;
        Duvorov::ScLoading::LoadScene(sceneToLoad.sceneName);
        co_return;
    }
    // The flag stays set on this path, so further clicks do nothing while the scene changes.
    co_await ChangeScene(Services().Get<Transitions::ITransitioner>(), sceneToLoad.sceneName);
}

// ---- what the app binds --------------------------------------------------------------------------------
static TeacherCodeView* MakeView(std::shared_ptr<TeacherMode> teacherMode, std::shared_ptr<Container> services)
{
    CopyPlace place;
    place.services = services;
    place.prepare = [&](SceneObject& o) { o.Below<TeacherCodeView>(true)->teacherMode = teacherMode; };
    auto* made = Copy(Content::Load<Template>("Prefab/Account/Keypad"), place);
    KeepAcrossScenes(*made);
    return made->Below<TeacherCodeView>(true);
}
void TeacherAccessInstaller::InstallBindings(Container& container)
{
    // The settings are copied into the lambda because the installer may be a temporary, as in
    // TeacherAccessScriptableInstaller, and gone by the time the mode is made.
    container.Make<TeacherMode>([settings = settings](Container& c) { return std::make_shared<TeacherMode>(c.Get<Nimbal::Persistence::FileBaseDataStorage>(), settings); }, Made::AtOnce);
    container.Make<TeacherModeViewController>([](Container& c) {
        auto mode = c.Get<TeacherMode>();
        // Held weakly: the controller keeps this maker, and a strong pointer could make container
        // and controller keep each other alive.
        std::weak_ptr<Container> own = std::static_pointer_cast<Container>(c.shared_from_this());
        return std::make_shared<TeacherModeViewController>(mode, [mode, own] { return MakeView(mode, own.lock()); });
    });
}
DESCRIBE(TeacherAccessContext, Component) {}
DESCRIBE(TeacherModeToggle, Component) { FIELDS(toggle, image, activeSprite, inactiveSprite) }
DESCRIBE(TeacherModeSceneLoader, Component) { FIELDS(sceneToLoad, isOfGame, button) }
DESCRIBE(TeacherAccessScriptableInstaller, ::Settings) { FIELDS(settings) }
}
