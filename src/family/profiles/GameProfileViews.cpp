/*
 * Lets a family choose a child's profile or add one, and keeps the screen in step with the profile
 * manager. The list view fills and arranges places, the creator view checks a name, and the
 * controller joins both to the manager: it shows who is known, synchronizes behind that, and turns
 * a click into the current profile and a launch. Changes in the manager come back through Follow
 * as new data for the list. The flag chosen is shared by these paths: once set, further clicks and
 * late answers launch nobody and don't bring the list back, until the next Refresh lifts it.
 */
#include "family/profiles/GameProfileViews.h"
#include "cloud/profiles/ProfileSynchronizers.h"
#include "engine/base/Format.h"
#include "engine/base/Unicode.h"
#include "engine/device/Input.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/dialogs/TamboroAccountManagementView.h"
#include "family/login/LoginService.h"

namespace TamboroFamily::Profiles::View {
using Tamboro::Family::TamboroFamilyManager;

// ---- a child ----------------------------------------------------------------------------------------------
void GameProfileButton::SetProfile(ProfileViewData to)
{
    profile = std::move(to);
    if (text) text->text = profile.nickname;
}
// The event hands out a copy, because a handler may give this button another profile while the
// event still runs.
void GameProfileButton::Start() { if (button) button->Clicked.Add(this, [this] { OnClicked(ProfileViewData(profile)); }); }
DESCRIBE(GameProfileButton, Component) { FIELDS(button, text, picture) }

// ---- all of them ------------------------------------------------------------------------------------------
// It goes with the child to every tablet: who can't read yet knows the own bag by it
struct ChildPicture : Tamboro::Profiles::Synchronization::Metadata::IProfileCloudMetadata {
    uint32_t number = 0;
    // Metadata of another type casts to null and so counts as different.
    bool Equals(const Tamboro::Profiles::IProfileMetadata& other) const override { auto* picture = dynamic_cast<const ChildPicture*>(&other); return picture && picture->number == number; }
};
DESCRIBE(ChildPicture, Tamboro::Profiles::Synchronization::Metadata::IProfileCloudMetadata) { FIELDS(number) }
static auto PictureIn(Tamboro::Profiles::IProfile& child) { return Tamboro::Profiles::ProfileExtensions::Get<ChildPicture>(child); }

// Follows from the id; the next free one if a sibling has it
static uint32_t FirstPicture(const std::string& id, const std::vector<AnyProfile>& siblings, uint32_t count)
{
    // This is the 32-bit FNV-1a hash with its usual start and prime. It depends on the bytes of
    // the id alone, so each device begins at the same picture; std::hash would not promise that.
    uint32_t number = 2166136261u;
    // The cast keeps bytes above 127 from being sign-extended where char is signed; the product
    // wraps at 32 bits, as the hash needs. The id "a" gives 3826002220, which with 10 pictures is
    // number 0.
    for (char c : id) number = (number ^ uint8_t(c)) * 16777619u;
    // Captures number by reference, so each test sees the candidate that the loop below has
    // reached.
    auto isTaken = [&](auto& sibling) { auto has = PictureIn(*sibling); return has && has->number == number % count; };
    // With 10 pictures, a start at 4 and siblings that have 4 and 5, this stops at 6. After count
    // tries it gives up, and two children share a picture. The count must not be zero, as it
    // divides.
    for (uint32_t tries = 0; tries < count && std::ranges::any_of(siblings, isTaken); ++tries) ++number;
    return number % count;
}
static uint32_t PictureOf(const std::string& id, uint32_t count)
{
    auto& manager = TamboroFamilyManager::Instance;
    auto child = manager ? manager->ProfileManager->Get(id) : nullptr;
    if (!child) return FirstPicture(id, {}, count);        // testers look at some whom no family has
    // The stored number may be higher than the pictures here allow: 12 with 10 pictures shows
    // number 2.
    if (auto own = PictureIn(*child)) return own->number % count;
    auto first = std::make_shared<ChildPicture>();
    // The child itself may be among the profiles; it doesn't stand in its own way, as it has no
    // picture yet.
    first->number = FirstPicture(id, manager->ProfileManager->Profiles(), count);
    // Later calls find the number here, and siblings who get theirs afterwards see it as taken.
    child->Metadata().push_back(first);
    // Until the cloud was asked, another tablet's choice counts
    auto synchronizer = manager->ProfileSynchronizerManager->TryGet(child);
    if (synchronizer && synchronizer->State() == Tamboro::Synchronization::SynchronizationState::Synchronized) child->InternalUpdate();
    return first->number;
}
void GameProfileListView::Start()
{
    nimbal::ViewSystem::View::Start();
    Refresh();
}
void GameProfileListView::Refresh()
{
    if (!content) return;
    // Places are added but not removed. With 10 places and 12 children there are 12 slots; if only
    // 3 children remain, the 12 stay and Fill empties those that aren't needed.
    for (size_t i = slots.size(); i < std::max(size_t(places), profiles.size()); ++i) {
        slots.emplace_back(new SceneObject("Place " + std::to_string(i + 1), &content->object()));
        slots.back()->Add<WidgetRect>();
    }
    for (size_t i = 0; i < slots.size(); ++i) Fill(i);
    // Clears the remembered size so that Arrange runs even on an unchanged screen, as the number
    // of places may have changed.
    arrangedFor = {};
    Arrange();
}
void GameProfileListView::Fill(size_t place)
{
    auto& slot = *slots[place];
    GameProfileButton* held = nullptr;
    // Loops over a copy, because DestroyNow changes the slot's own list of children.
    for (auto* child : std::vector(slot.Children())) {
        auto* button = child->Get<GameProfileButton>();
        // The first child button is kept if a profile belongs here. Everything else goes, also a
        // create button from the last filling, which would otherwise pile up.
        if (button && place < profiles.size() && !held) held = button; else DestroyNow(child);
    }
    if (place < profiles.size()) {
        if (!held) {
            held = Copy(gameProfileLaunchButtonPrefab, &slot)->Get<GameProfileButton>();
            // Added only to a new button. One that is used again still has its handler, and a
            // second would report each click twice.
            held->OnClicked.Add(this, [this](const ProfileViewData& clicked) { OnGameProfileClicked(clicked); });
        }
        held->SetProfile(profiles[place]);
        if (held->picture && pictures) held->picture->picture = pictures->GetAvatarAt(int(PictureOf(profiles[place].id, uint32_t(pictures->Avatars().size()))));
    } else if (place == profiles.size() && creationEnabled && int(place) < places) {
        // Only the first place after the children gets this button, and only within the regular
        // places: with 10 places, 9 children leave room for it and 10 don't.
        Copy(gameProfileCreateButtonPrefab, &slot)->Get<Button>()->Clicked.Add(this, [this] { OnGameProfileCreationRequest(); });
    }
}
// Upright three lines with 3, 3 and 4 places, across two with 5; more children hang on further ones, and the lines scroll
void GameProfileListView::Arrange()
{
    auto* layer = object().Above<ScreenLayer>();
    auto size = layer ? layer->Size() : Vector2{768, 1024};
    // LateFrame calls this too, so it must return at once unless the size has changed or Refresh
    // has cleared the remembered one.
    if (!content || size == arrangedFor) return;
    arrangedFor = size;
    bool isWide = size.x > size.y;
    float scale = isWide ? 1.04f : 0.88f, first = isWide ? 206 : 184, gap = isWide ? 354 : 264;
    // A layer 1280 high adds 32, so the lines stand 296 apart instead of 264.
    if (!isWide) gap += (size.y - 1024) / 8;               // there is room between them on a tall screen
    // Slots left over from a fuller list ask for no line of their own. Upright, 12 children with
    // 10 places need a fourth line after 3, 3 and 4.
    size_t row = 0, shown = std::min(slots.size(), std::max(size_t(places), profiles.size())), at = 0;
    for (; at < shown; ++row) {
        size_t count = isWide ? 5 : row < 2 ? 3 : 4;
        // Four in a line need the smaller step: their outer middles lie 279 from the centre and
        // their edges about 369, within the 384 of a layer 768 wide. A step of 236 would take the
        // edges to about 444.
        float y = first + gap * float(row), step = !isWide && row >= 2 ? 186 : 236;
        if (row >= lines.size()) {
            lines.emplace_back(Copy(linePrefab, &content->object()));
            lines.back()->PutFirst();
        }
        auto* line = lines[row]->Get<WidgetRect>();
        // Anchored to the top centre, where y counts upwards; depths below the top therefore enter
        // with a minus.
        line->anchorMin = line->anchorMax = {0.5f, 1};
        line->offsetMin = {-610, -y - 20};
        line->offsetMax = {610, -y + 50};
        lines[row]->SetActive(true);
        for (size_t i = 0; i < count && at < slots.size(); ++i, ++at) {
            // The places follow a line that sags in the middle. With five across, x is 0, 236 or
            // 472 to either side, and the outermost hang about 22 higher than the middle one.
            float x = (float(i) - float(count - 1) / 2) * step, peg = y - x * x / 10000;
            auto* place = slots[at]->Get<WidgetRect>();
            place->anchorMin = place->anchorMax = {0.5f, 1};
            place->offsetMin = {x - 102 * scale, -peg - 266 * scale};
            place->offsetMax = {x + 102 * scale, -peg + 32 * scale};
        }
    }
    for (size_t spare = row; spare < lines.size(); ++spare) lines[spare]->SetActive(false);            // upright there are more
    content->anchorMin = {0, 1};
    content->anchorMax = {1, 1};
    content->pivot = {0.5f, 1};
    // By now row is the number of lines in use. Upright at 1024, three lines make 184 + 792 + 40 =
    // 1016 and fit; a fourth makes 1280 and scrolls.
    float height = first + gap * float(row) + 40;
    bool scrolls = height > size.y;                        // else a small finger that slips on its bag means it all the same
    if (auto* view = object().Get<ScrollView>()) view->SetOn(scrolls);
    // Keeps how far the list was scrolled, but not beyond its top; a list that fits goes back to
    // the top. The lower edge is then taken from this value, so it must come second.
    content->offsetMax.y = scrolls ? std::max(0.0f, content->offsetMax.y) : 0;
    content->offsetMin.y = content->offsetMax.y - std::max(size.y, height);
}
void GameProfileListView::LateFrame() { Arrange(); }
using nimbal_View = nimbal::ViewSystem::View;
DESCRIBE(GameProfileListView, nimbal_View) { FIELDS(gameProfileLaunchButtonPrefab, gameProfileCreateButtonPrefab, linePrefab, pictures, content, creationEnabled, places) }

// ---- a new one --------------------------------------------------------------------------------------------
void GameProfileCreatorView::Start()
{
    nimbal::ViewSystem::View::Start();
    if (validate) {
        validate->interactable = false;                    // no name yet
        validate->Clicked.Add(this, [this] { Validate(); });
    }
    if (cancel) cancel->Clicked.Add(this, [this] { OnGameProfileCancelled(); });
}
bool GameProfileCreatorView::IsValidNickName(const std::string& nickname) const
{
    static const Pattern readable("[\\p{L}\\p{Zs}\\p{P}\\p{N}]+");
    // The length counts UTF-16 units, not bytes: "é" as one character is 1, though it has two
    // bytes in UTF-8, and a letter above U+FFFF is 2.
    return !nickname.empty() && int(Unicode::ToUtf16(nickname).size()) <= nicknameMaxLength && readable.IsIn(nickname);
}
void GameProfileCreatorView::Frame()
{
    if (!input || input->Text() == lastInputText) {
        // Enter counts only in a frame without new text, when the button's state already belongs
        // to what is written.
        if (Visible() && validate && validate->interactable && (Input::KeyWentUp(Key::Return) || Input::KeyWentUp(Key::KeypadEnter))) Validate();
        return;
    }
    lastInputText = input->Text();
    if (validate) validate->interactable = IsValidNickName(lastInputText);
}
void GameProfileCreatorView::LateFrame() { if (Visible() && Input::KeyWentDown(Key::Escape)) OnGameProfileCancelled(); }
// Checks the name again, since Enter leads here as well as the button. The id stays empty because
// the child doesn't exist yet; the controller takes only the nickname.
void GameProfileCreatorView::Validate() { if (Visible() && IsValidNickName(input->Text())) OnGameProfileValidated(ProfileViewData{"", input->Text()}); }
Routine GameProfileCreatorView::SetVisibleAnimation(bool visible)
{
    if (visible) {                                         // as it opens: who types at once loses nothing
        ClearInput();
        FocusInput();
    }
    return nimbal::ViewSystem::View::SetVisibleAnimation(visible);
}
DESCRIBE(GameProfileCreatorView, nimbal_View) { FIELDS(input, validate, cancel, nicknameMaxLength) }

// ---- the screen -------------------------------------------------------------------------------------------
void GameProfileManagementViewController::Start() { if (refreshOnStart) Detach(Refresh()); }
std::vector<ProfileViewData> GameProfileManagementViewController::Data() const
{
    std::vector<ProfileViewData> all;
    for (auto& profile : Manager->Profiles()) all.push_back({profile->Id(), profile->Nickname()});
    return all;
}
// Who is here can be chosen at once; the service is asked behind that
Task<> GameProfileManagementViewController::Refresh(CancellationToken cancellationToken)
{
    Log::Info("GameProfileManagementViewController.Refresh");
    chosen = false;
    // Only with nobody to show, and a service to ask, does the screen wait behind a spinner.
    bool waits = Manager->Count() == 0 && !offlineMode;
    if (waits) SetSpinner(true); else Show();
    if (offlineMode) co_return;
    // The caller, the end of this component or Close can each stop the exchange.
    refreshing = CancellationSource::Linked({cancellationToken, Token()});
    auto token = refreshing.Token();
    ISyncProfileManager::Tolerates any = [](auto&, auto&) { return true; };
    try { co_await Manager->Synchronize(token, any); }
    catch (...) {
        // The service may now know a child that is missing here, so CreateProfileAsync looks for
        // it before it makes one.
        isListStale = true;
        Log::Info("The children can't be refreshed now: " + Tamboro::Family::ClassOf(std::current_exception()));
    }
    // After a choice or a cancellation, Show would bring back a list that Close may have hidden.
    if (!token.IsCancelled() && !chosen) Show();
}
void GameProfileManagementViewController::Show()
{
    // Show runs again after each refresh, but the handlers below may be added only once, or each
    // click would count several times. From here on SetSpinner takes the small spinner.
    bool isFirst = !std::exchange(initialized, true);
    SetSpinner(false);
    gameProfileListView->creationEnabled = !offlineMode;
    Log::Info(Format("gameProfileListView.CreationEnabled: {0}", !offlineMode));
    if (isFirst) {
        gameProfileListView->OnGameProfileCreationRequest.Add(this, [this] { if (!chosen) SetProfileCreatorActive(true); });
        gameProfileListView->OnGameProfileClicked.Add(this, [this](const ProfileViewData& clicked) { Choose(clicked); });
        gameProfileCreatorView->OnGameProfileValidated.Add(this, [this](const ProfileViewData& made) { Detach(CreateProfileAsync(made.nickname)); });
        // Without any child there is no list to go back to, so cancelling does nothing then.
        gameProfileCreatorView->OnGameProfileCancelled.Add(this, [this] { if (Manager->Count() > 0) SetProfileCreatorActive(false); });
        for (auto* event : {&Manager->onAdded(), &Manager->onRemoved(), &Manager->onUpdated()}) event->Add(this, [this](const AnyProfile&) { Follow(); });
    }
    Follow();
    // A creator that is already open stays open and the list stays hidden, so a refresh doesn't
    // disturb someone typing a name.
    if (Manager->Count() == 0) SetProfileCreatorActive(true);
    else if (!gameProfileCreatorView->Visible()) gameProfileListView->SetVisible(true);
}
// List, titles and what belongs to the account go with who is here
void GameProfileManagementViewController::Follow()
{
    gameProfileListView->SetProfiles(Data());
    bool isFirst = Manager->Count() == 0;
    gameProfileCreatorView->SetCancellable(!isFirst);
    if (titleFirstUser) titleFirstUser->SetActive(isFirst);
    if (titleReturningUser) titleReturningUser->SetActive(!isFirst && !gameProfileCreatorView->Visible());
    if (accountManagement) accountManagement->Initialize(Manager->Count());
}
void GameProfileManagementViewController::Choose(const ProfileViewData& clicked)
{
    auto profile = Manager->Get(clicked.id);
    // The order matters: an id that has gone since the list was drawn must not set chosen, or
    // nobody could be chosen any more. The exchange returns the old value, which stops a second
    // tap.
    if (!profile || std::exchange(chosen, true)) return;   // one child at a time
    // Set before the event, so that listeners find the child as the current one.
    Manager->SetCurrent(profile);
    OnProfileLaunched(profile);
}
void GameProfileManagementViewController::SetProfileCreatorActive(bool active)
{
    if (gameProfileCreatorView->Visible() == active) return;
    gameProfileCreatorView->SetVisible(active);
    // Once a child is chosen, closing the creator must not bring the list back.
    if (!chosen) gameProfileListView->SetVisible(!active);
    if (titleReturningUser) titleReturningUser->SetActive(!active && Manager->Count() > 0);
}
// When only the answer was lost, the service has the child already
Task<AnyProfile> GameProfileManagementViewController::FindLost(std::string nickname, CancellationToken token)
{
    // Taken before the exchange, so that a new child can be told from an older one with the same
    // nickname. Only a new one is returned; otherwise the caller gets null and creates the child.
    auto known = Manager->Profiles();
    ISyncProfileManager::Tolerates any = [](auto&, auto&) { return true; };
    co_await Manager->Synchronize(token, any);
    for (auto& p : Manager->Profiles()) if (p->Nickname() == nickname && !std::ranges::count(known, p)) co_return p;
    co_return nullptr;
}
Task<> GameProfileManagementViewController::CreateProfileAsync(std::string nickname)
{
    SetProfileCreatorActive(false);
    SetSpinner(true);
    // Taken now, because after the awaits this component may have gone; the token can still be
    // asked before a member is touched.
    auto token = Token();
    std::exception_ptr failure;
    AnyProfile made;
    try {
        // The flag is cleared for this attempt and set again if it fails. If the search itself
        // throws, nothing is created, since the child might then exist twice.
        if (std::exchange(isListStale, false)) made = co_await FindLost(nickname, token);
        if (!made) made = co_await Manager->SynchronizedCreate(nickname, token);
    } catch (...) { failure = std::current_exception(); }
    if (token.IsCancelled()) co_return;
    SetSpinner(false);
    if (!failure) {
        OnProfileCreated();
        bool isOnly = !Manager->Current();
        // With no current child the new one becomes current even without automatic selection. Only
        // automatic selection also launches it, and only if no other was chosen meanwhile.
        if (autoSelectNewlyCreatedProfile || isOnly) Manager->SetCurrent(made);
        if (autoSelectNewlyCreatedProfile && !std::exchange(chosen, true)) OnProfileLaunched(made);
        co_return;
    }
    isListStale = true;
    Log::Warning("The child was not added: " + Tamboro::Family::ClassOf(failure));
    auto& manager = *TamboroFamilyManager::Instance;
    using namespace Tamboro::Family::UserDialogSystem;
    auto title = manager.LocalizeText("generic_error_unexpected_title"), message = manager.LocalizeText("generic_error_unexpected_message"), ok = manager.LocalizeText("ok");
    co_await Quietly(UserChoiceDialogExtension::RequestAlert(manager.UserDialogManager(), title, message, ok, token));
    // The creator was closed at the start; with still no child, the screen would otherwise offer
    // just an empty list.
    if (!token.IsCancelled() && Manager->Count() == 0) SetProfileCreatorActive(true);
}
void GameProfileManagementViewController::SetSpinner(bool visible)
{
    auto& busy = initialized ? spinnerSmall : spinner;
    // Goes over both, so a large spinner begun before the first Show doesn't stay on when the
    // small one takes over.
    for (auto& view : {spinner, spinnerSmall}) if (view) view->SetVisible(visible && view == busy);
}
void GameProfileManagementViewController::Close()
{
    refreshing.Cancel();                                   // its answer would end the chosen child's own exchange
    SetProfileCreatorActive(false);
    // Must follow the line above, which shows the list when it closes the creator and nobody is
    // chosen.
    gameProfileListView->SetVisible(false);
    SetSpinner(false);
}
DESCRIBE(GameProfileManagementViewController, Component)
{
    FIELDS(gameProfileListView, gameProfileCreatorView, titleFirstUser, titleReturningUser, spinner, spinnerSmall, accountManagement, refreshOnStart, offlineMode, autoSelectNewlyCreatedProfile)
}
}
namespace Tamboro::Family::Analytics {
void GameProfileAnalyticsHandler::Start()
{
    auto& manager = TamboroFamilyManager::Instance;
    auto analytics = manager ? manager->Analytics : nullptr;
    // If one of these is missing now, nothing is counted later either, as the handlers are added
    // only here.
    if (!analytics || !gameProfileManagementViewController) return;
    // The handlers hold analytics by copy, because the local variable ends with this method.
    gameProfileManagementViewController->OnProfileCreated.Add(this, [analytics] { analytics->LogEvent("Create Profile"); });
    gameProfileManagementViewController->OnProfileLaunched.Add(this, [analytics](const Profiles::AnyProfile&) { analytics->LogEvent("Choose Profile"); });
}
DESCRIBE(GameProfileAnalyticsHandler, Component) { FIELDS(gameProfileManagementViewController) }
}
