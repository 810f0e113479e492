#include "family/hub/TamboroFamilyProfileMenuController.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/login/LoginService.h"

namespace Tamboro::Family {
void TamboroFamilyProfileMenuController::Start()
{
    manager = TamboroFamilyManager::Instance;
    if (!manager) return;
    manager->Analytics->LogEvent("Reach In-game Parent Gate Screen");
    Ref<TamboroFamilyProfileMenuController> me = this;
    manager->GoTroughParentGate([me] { if (me) me->AfterParentGate(); }, [me] { if (me) me->Play(); }, true);
}
void TamboroFamilyProfileMenuController::AfterParentGate()
{
    Log::Info("AfterParentGate");
    page->SetVisible(true);
    ShowChildren();
    if (IsFamily()) Detach(RefreshChildren());
}
// Nobody is sent back here: without a chosen child "auto" plays
void TamboroFamilyProfileMenuController::Play() { if (manager && !std::exchange(leaves, true)) Detach(manager->GoToGame(true)); }
bool TamboroFamilyProfileMenuController::IsFamily() const { return manager->LoginAccessController->LoggedIn() && !manager->Session->Data->IsStubUser(); }

// ---- children ---------------------------------------------------------------------------------------------------
// In rows of five, as large as fits. The one who plays is the largest.
void TamboroFamilyProfileMenuController::ShowChildren()
{
    constexpr int perRow = 5;
    constexpr float width = 580, largest = 190;
    for (auto& s : std::exchange(shown, {})) Destroy(s.get());
    auto profiles = manager->ProfileManager->Profiles();
    auto current = manager->ProfileManager->Current();
    float place = std::min(largest, width / float(std::clamp(int(profiles.size()), 1, perRow)));
    for (int i = 0; i < int(profiles.size()); ++i) {
        auto* made = Copy(child, &children->object());
        int inRow = std::min(perRow, int(profiles.size()) - i / perRow * perRow);
        bool isChosen = profiles[size_t(i)] == current;
        auto* rect = made->Get<WidgetRect>();
        rect->SetSize(Vector2(1, 1) * place * (isChosen ? 0.98f : 0.78f));
        rect->SetPlace({(float(i % perRow) - float(inRow - 1) / 2) * place, -place * (0.5f + float(i / perRow))});
        made->Get<ImageWidget>()->picture = pictures->GetAvatarAt(i % int(pictures->Avatars().size()));
        made->Get<Button>()->Clicked += [this, profile = profiles[size_t(i)]] {
            if (leaves) return;
            manager->ProfileManager->SetCurrent(profile);
            Play();
        };
        shown.push_back(made);
    }
    loginButton->object().SetActive(!IsFamily());
    addButton->object().SetActive(IsFamily() && manager->ProfileManager->Count() < manager->ProfileManager->Capacity());
    playButton->object().SetActive(current || profiles.empty());
}
// Those of other tablets come, and who was deleted there goes
Task<> TamboroFamilyProfileMenuController::RefreshChildren()
{
    Profiles::Synchronization::ISyncProfileManager::Tolerates any = [](auto&, auto&) { return true; };
    try { co_await manager->ProfileManager->Synchronize(Token(), any); }
    catch (...) { Log::Info("The children can't be refreshed now: " + ClassOf(std::current_exception())); }
    if (!Token().IsCancelled()) ShowChildren();
}
void TamboroFamilyProfileMenuController::AddChild() { if (!leaves && !std::exchange(adds, true)) Detach(AddNextChild()); }
Task<> TamboroFamilyProfileMenuController::AddNextChild()
{
    auto* spinner = manager->Spinner();
    spinner->SetVisible(true, this);
    std::exception_ptr failure;
    try { co_await manager->ProfileManager->SynchronizedCreate(std::to_string(manager->ProfileManager->Count() + 1)); } catch (...) { failure = std::current_exception(); }
    spinner->SetVisible(false, this);
    adds = false;
    if (!Token().IsCancelled()) ShowChildren();
    if (!failure) co_return;
    Log::Warning("The child was not added: " + ClassOf(failure));
    auto title = manager->LocalizeText("generic_error_unexpected_title"), message = manager->LocalizeText("generic_error_unexpected_message"), ok = manager->LocalizeText("ok");
    co_await Quietly(UserDialogSystem::UserChoiceDialogExtension::RequestAlert(manager->UserDialogManager(), title, message, ok, Token()));
}

// ---- login ------------------------------------------------------------------------------------------------------
// This scene goes meanwhile. A parent comes back to it, and who wants no account plays.
void TamboroFamilyProfileMenuController::LogIn()
{
    if (std::exchange(leaves, true)) return;
    auto back = [family = manager] { Detach(family->GoToProfileMenu()); };
    auto play = [family = manager] { Detach(family->GoToGame()); };
    Detach(manager->GoToTamboroFamilyLoginMenu(true, false, false, back, play));
}
DESCRIBE(TamboroFamilyProfileMenuController, Component) { FIELDS(page, playButton, loginButton, addButton, children, child, pictures) METHOD(Play) METHOD(LogIn) METHOD(AddChild) }
}
