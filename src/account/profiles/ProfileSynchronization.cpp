/*
 * Makes the synchronizers of profiles and carries out their exchange. The manager takes one from
 * the factory or the stub, keeps it and starts it; the composite builds its children from a list
 * of factories. The account server's synchronizer listens to its profile, sends the nickname first
 * if it differs from the last known one, then reads nickname and classes back, and turns backend
 * and JSON failures into a synchronization exception that carries the state to return to.
 */
#include "account/profiles/ProfileSynchronization.h"
#include "account/profiles/ProfileExtensions.h"
#include "engine/content/Json.h"

namespace Veltrix::AccountServices::Profiles::Synchronization {
using namespace Tamboro::Synchronization;
using Nimbal::Backend::BackendException;
using Nimbal::Backend::BackendExceptionBase;
using Nimbal::Backend::UserBackend::UserStudentInfo;
using enum SynchronizationState;

AnyProfileSynchronizer ProfileSynchronizerManager::Create(AnyProfile profile)
{
    // One synchronizer for each profile: a second Create throws before a factory is asked.
    if (TryGet(profile)) throw Tamboro::Profiles::ProfileException(*profile, "{0} synchronizer already created");
    auto made = (ProfileExtensions::IsOnline(*profile) ? factory : factoryStub)->Create(profile);
    map.emplace_back(profile, made);
    if (auto starts = std::dynamic_pointer_cast<Tamboro::Synchronization::IInitializable>(made)) starts->Initialize();
    return made;
}
static ProfileSynchronizer::Children MakeAll(const AnyProfile& profile, const std::vector<std::shared_ptr<IProfileSynchronizerFactory>>& factories)
{
    ProfileSynchronizer::Children all;
    for (auto& f : factories) all.push_back(f->Create(profile));
    return all;
}
ProfileSynchronizer::ProfileSynchronizer(AnyProfile profile, const std::vector<std::shared_ptr<IProfileSynchronizerFactory>>& factories, TriggerList triggers)
    : CompositeSynchronizer(profile, MakeAll(profile, factories), std::move(triggers)) {}

// ---- settings that came from another tablet: views and the device's list follow ------------------------------------
Task<> ProfileMetadataCloudSynchronizer::SetLocal(AnyCommit commit, CancellationToken token)
{
    co_await Tamboro::Profiles::Synchronization::Metadata::ProfileMetadataCloudSynchronizer::SetLocal(commit, token);
    Detach(Announce());
}
Task<> ProfileMetadataCloudSynchronizer::Announce()
{
    co_await NextFrame();
    // A frame has passed, and the profile may have left the manager by now.
    if (profileManager->Contains(Entity())) profileManager->Update(Entity());
}

// ---- name and classes -----------------------------------------------------------------------------------------------
ProfileUserBackendSynchronizer::ProfileUserBackendSynchronizer(AnyProfile profile, Services s, TriggerList triggers)
    : SynchronizerBase(profile, std::move(triggers), {}), services(std::move(s)), knownNickname(profile->Nickname())
{
    // Any internal update raises the flag, not only a new name; SynchronizeState compares the
    // names before it sends.
    listening = profile->onInternalUpdate += [this](const AnyProfile&) { needsPush = true; };
}
void ProfileUserBackendSynchronizer::Release()
{
    listening.End();
    SynchronizerBase<>::Release();
}
Task<SynchronizationState> ProfileUserBackendSynchronizer::SynchronizeState(SynchronizationState from, int, CancellationToken token)
{
    // Faulted is no state to return to: a retry takes the one kept in the fault, or None without a
    // fault, so that a second failure reports this and not Faulted.
    if (from == Faulted) from = fault ? fault->State : None;
    std::exception_ptr failure;
    try {
        // The flag is taken down before the names are compared, so an update that left the name as
        // it was costs no request and is not looked at again.
        if (std::exchange(needsPush, false) && Entity()->Nickname() != knownNickname) co_await Push(token);
        co_await Pull(token);
    } catch (const BackendExceptionBase&) { failure = std::current_exception(); }
    catch (const JsonError&) { failure = std::current_exception(); }       // a Wi-Fi's login page answers
    if (failure) throw Tamboro::Profiles::Synchronization::ProfileSynchronizationException(Entity(), SynchronizationException(from, failure));
    co_return Synchronized;
}
// A name that nobody received is sent again; one that was refused is not
Task<> ProfileUserBackendSynchronizer::Push(CancellationToken token)
{
    auto student = std::make_shared<UserStudentInfo>(Entity()->Id(), Entity()->Nickname());
    // Set before the request, so a failure that is no BackendException leaves the name to be sent
    // again. A status below 500 clears it: 404 counts as refused, 503 does not.
    needsPush = true;
    try { co_await services.studentService->UpdateStudent(student, token); }
    catch (const BackendException& e) {
        if (e.StatusCode < 500) needsPush = false;
        throw;
    }
    // Stays set if the nickname changed while the request was under way.
    needsPush = Entity()->Nickname() != student->identifier;
    knownNickname = student->identifier;
}
Task<> ProfileUserBackendSynchronizer::Pull(CancellationToken token)
{
    auto& profile = *Entity();
    std::string shown = profile.Nickname();
    auto groupsAsked = services.groupService->GetGroupsInfo(token);
    // If GetStudent throws, nobody awaits this task any more; it is marked beforehand for that
    // case.
    groupsAsked.state->watched = true;
    Student student;
    bool isPupil = services.userTypeManager->UserType() == Login::Controllers::UserType::Student;
    if (isPupil) student = std::dynamic_pointer_cast<UserStudentInfo>(services.login()->CurrentUser());
    else student = co_await services.studentService->GetStudent(profile.Id(), token);
    auto groups = co_await groupsAsked;
    // Unless a pupil is logged in, only groups that list this profile's id are kept.
    if (!isPupil) std::erase_if(groups, [&](auto& g) { return std::ranges::none_of(g->profiles, [&](auto& p) { return p->id == profile.Id(); }); });
    token.ThrowIfCancelled();
    ProfileExtensions::SetGroups(profile, groups);
    if (!student || profile.Nickname() != shown) co_return;            // changed meanwhile: that goes out next
    // The known name changes first, so an update raised by SetNickname finds both equal and sends
    // nothing.
    profile.SetNickname(knownNickname = student->UserName());
    if (knownNickname == shown) co_return;
    if (services.profileManager->Contains(Entity())) services.profileManager->Update(Entity());
    else Log::Error("BugFix: synchronizing not contained " + profile.ToString());
}

// ---- the list -------------------------------------------------------------------------------------------------------------
Task<AnyProfile> ProfileUserService::Update(AnyProfile profile, CancellationToken token)
{
    auto student = std::make_shared<UserStudentInfo>(profile->Id(), profile->Nickname());
    co_await studentService->UpdateStudent(student, token);
    co_return profile;
}
[[noreturn]] static void NotHere() { throw Failure("the account server's profiles are made and deleted on its web site"); }
// None of these four is a coroutine, so the failure is thrown at the call itself and not when the
// task is awaited.
Task<AnyProfile> ProfileUserService::Create(std::string, CancellationToken) { NotHere(); }
Task<AnyProfile> ProfileUserService::Delete(AnyProfile, CancellationToken) { NotHere(); }
Task<AnyProfile> ProfileUserService::Get(std::string, CancellationToken) { NotHere(); }
Task<std::vector<AnyProfile>> ProfileUserService::GetProfiles(CancellationToken) { NotHere(); }
}
