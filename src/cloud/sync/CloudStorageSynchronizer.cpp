/*
 * Keeps a local commit and a remote resource in step: it peeks at the remote metadata, compares,
 * then creates, pulls or pushes. Synchronize turns away paused runs and answers failures with the
 * state it was given; beneath it, SynchronizeState lets some failures have another try at once
 * through RecoverState. ResolveState starts over when the local commit changed during an exchange.
 * The cached identifier links the steps, as it decides whether Write creates or replaces, and
 * which version. Pause, fault, running write and untaken download outlast a single run.
 */
#include "cloud/sync/CloudStorageSynchronizer.h"
#include "engine/base/Random.h"

namespace Tamboro::Synchronization {
using enum SynchronizationState;
using namespace CloudStorage;
using Cloud = CloudStorageSynchronizer<>;

Colour Cloud::Settings::RandomColour()                     // bright ones, so that each synchronizer is found in the log
{
    float hue = Random::Shared().Float(0, 6);
    // Turns a hue on a wheel of six sectors into one channel between 0.3 and 1. With hue 0,
    // part(5) gives 1 while part(3) and part(1) give 0.3, which is a light red.
    auto part = [&](float n) { float k = std::fmod(n + hue, 6.0f); return 1 - 0.7f * std::clamp(std::min(k, 4 - k), 0.0f, 1.0f); };
    return {part(5), part(3), part(1), 1};
}
Task<> Stubs::CloudStorageServiceStubWithRefresh::RefreshToken(CancellationToken) { AuthToken = first; co_return; }

// ---- pauses -----------------------------------------------------------------------------------------
void Cloud::Pause(double seconds, SynchronizationState from, std::exception_ptr why)
{
    // Set before the throw, so that later runs find it. Pause never returns, and the cases in
    // Judge that end with it rely on that instead of a break.
    pausedUntil = RealNow() + seconds;
    throw SynchronizationException(Recorded(from), std::move(why));
}
Task<SynchronizationState> Cloud::Synchronize(SynchronizationState from, CancellationToken token)
{
    if (IsPaused()) {
        DebugMessage("Synchronize", " is paused until: " + (pausedUntil == UntilRestart ? "the next start" : (DateTime::Now() + TimeSpan::Seconds(pausedUntil - RealNow())).ToText()), ++requestTokenCounter);
        co_return from;
    }
    // Cancellation alone reaches the caller. Other failures are logged, and the caller gets back
    // the state it came with.
    try { co_return co_await SynchronizerBase<>::Synchronize(from, token); }
    catch (const Cancelled&) { throw; }
    catch (...) { Log::Failure(std::current_exception()); }
    co_return from;
}

// ---- what comes of a failure ------------------------------------------------------------------------------
// A fault remembers the state of the one before it: a recovery that fails goes on from there, not from the fault
SynchronizationState Cloud::Recorded(SynchronizationState from) const { return from != Faulted ? from : fault ? fault->State : None; }
// An exception_ptr can be looked into only by rethrowing it. Whatever doesn't derive from
// std::exception gives null, which callers treat as no match.
static const std::exception* As(const std::exception_ptr& failure)
{
    try { std::rethrow_exception(failure); } catch (const std::exception& e) { return &e; } catch (...) { return nullptr; }
}
static bool IsInvalidGrant(std::exception_ptr failure)     // the account server takes this refresh token no more
{
    // The grant error may be wrapped in others, so the whole chain is walked. The text must match
    // in full.
    for (; failure; failure = InnerOf(failure)) if (auto* e = As(failure); e && std::string_view(e->what()) == "Error 400 --> Invalid grant") return true;
    return false;
}
static bool IsUnauthorized(const Fault_& fault)
{
    auto* refused = fault && fault->inner ? FindFailure<CloudStorageBackendException>(fault->inner) : nullptr;
    return refused && refused->StatusCode == 401;
}
// Ends the run, unless it is worth another try at once
void Cloud::Judge(SynchronizationState from, const std::exception_ptr& failure, int id)
{
    // Null when the failure is no answer from the backend. Such failures skip the switch and end
    // the run below without another try.
    auto* refused = dynamic_cast<const CloudStorageBackendException*>(As(failure));
    if (refused) {
        switch (refused->StatusCode) {
        case 404: throw SynchronizationException(Recorded(from), failure);
        case 413: case 414: Pause(UntilRestart, from, failure);
        // The settings are in milliseconds and Pause takes seconds: 30000 becomes 30.0.
        case 429: Pause(settings.tooManyRequestsPauseDuration / 1000.0, from, failure);
        case 500: case 502: case 503: case 504: case 507: Pause(settings.backendIssuePauseDuration / 1000.0, from, failure);
        // A 401 gets its try even during the recovery from a different failure, because only
        // RecoverState refreshes the token. If the fault was a 401 already, the default case
        // decides.
        case 401: if (!IsUnauthorized(fault)) return;      // the first answer after a start without a network
            [[fallthrough]];
        // A 412, for example, returns here the first time and is tried again. The second time
        // RecoverAttempts is 1, so the switch is left and the throw at the end is reached.
        default: if (!fault || fault->RecoverAttempts == 0) return;
        }
    }
    if (IsInvalidGrant(failure)) {
        DebugMessage("SynchronizeState", "Unrecoverable Error 400 --> Invalid grant error. Pausing Synchronizer until game is restarted.", id);
        Pause(UntilRestart, from, failure);
    }
    DebugMessage("ParseCloudStorageException", std::string("Failed synchronization attempt with Exception: ") + TextOf(failure) + ".", id);
    throw SynchronizationException(Recorded(from), failure);
}
Task<SynchronizationState> Cloud::SynchronizeState(SynchronizationState from, int id, CancellationToken token)
{
    std::exception_ptr failure;
    try {
        if (from == Faulted) co_return co_await RecoverState(from, id, token);
        co_return co_await ResolveState(from, id, token);
    } catch (const Cancelled&) { throw; }
    catch (const SynchronizationException&) { throw; }
    catch (...) { failure = std::current_exception(); }
    // Out here because co_await isn't allowed inside a handler. A cancellation that came in
    // meanwhile takes precedence over the failure.
    token.ThrowIfCancelled();
    Judge(from, failure, id);
    DebugMessage("SynchronizationState", "Hot retry before fault", id);
    // Recorded reads the old fault before it is replaced. If that one held None and its recovery
    // fails, the new fault holds None again and not Faulted.
    fault = std::make_shared<SynchronizationException>(Recorded(from), failure);
    fault->RecoverAttempts = 1;
    state = Faulted;
    // This can't go on for ever: with RecoverAttempts at 1, Judge lets through only a 401 that
    // follows a different failure.
    co_return co_await SynchronizeState(Faulted, id, token);
}
Task<SynchronizationState> Cloud::RecoverState(SynchronizationState from, int id, CancellationToken token)
{
    if (from != Faulted) throw std::logic_error("Recover only works for Faulted state");
    auto before = Recorded(from);
    if (IsUnauthorized(fault)) {
        DebugMessage("SynchronizeState", "Trying to resolve Unauthorized", id);
        // Has to come before the comparison, whose first request would otherwise go out with the
        // refused token.
        co_await CloudStorageService->RefreshToken(token);
    } else DebugMessage("SynchronizeState", "Retrying to resolve " + (fault && fault->inner ? TextOf(fault->inner) : "") + ".", id);
    co_return co_await ResolveState(before, id, token);
}

// ---- which is newer -------------------------------------------------------------------------------------------
Task<SynchronizationState> Cloud::ResolveState(SynchronizationState from, int id, CancellationToken token)
{
    DebugMessage("ResolveState", "Comparing with remote...", id);
    isPulling = false;
    // A write goes on even if the run that began it was cancelled. Peeking before it has ended
    // could show the version it is about to replace.
    if (writing && !writing->Done()) co_await Until([this] { return writing->Done(); }, token);
    bool isThere = co_await Peek(id, token), isDone = true;
    auto local = LocalExists() ? GetLocal() : nullptr;
    Commit remote(peeked);
    // 1 means pull and -1 means push; with no local commit it is 1, so an empty device pulls.
    // isThere is asked first because after a 404 peeked still holds what an earlier peek found.
    int order = !isThere ? 0 : local ? Compare(*local, remote) : 1;
    if (!isThere) { if (local) isDone = co_await Create(local, id, token); }
    else if (order == 1) isDone = co_await Pull(local, id, token);
    else if (order == -1) isDone = co_await Push(local, id, token);
    else if (order != 0) throw std::out_of_range("commits compare as " + std::to_string(order));
    else {
        DebugMessage("ResolveState", "Already up to date.", id);
        Exchanged(local, remote);                          // perhaps by a write whose answer got lost
    }
    // The local commit changed while data was travelling, so the comparison no longer holds and a
    // new peek is due.
    if (!isDone) co_return co_await ResolveState(from, id, token);
    co_return Synchronized;
}
Task<bool> Cloud::Peek(int id, CancellationToken token)
{
    DebugMessage("ResolveState", "Peeking...", id);
    // Cleared first, so that it stays empty after a 404. That is a regular answer here, and the
    // empty identifier makes Write create the resource.
    cachedResourceIdentifier = "";
    Progress none;
    try {
        auto found = co_await CloudStorageService->GetMetadata(RemoteResourcePath(), none, token);
        token.ThrowIfCancelled();
        peeked = found.metadata;
        cachedResourceIdentifier = MetadataHolderExtensions::GetIdentifier(found);
    } catch (const CloudStorageBackendException& e) { if (e.StatusCode != 404) throw; co_return false; }
    co_return true;
}
Task<bool> Cloud::Pull(AnyCommit local, int id, CancellationToken token)
{
    DebugMessage("Pull", "Pulling...", id);
    isPulling = true;
    Progress none;
    // A download that couldn't be stored locally last time is used again, provided the peek still
    // shows the same version. This spares a second transfer.
    auto kept = std::exchange(untaken, std::nullopt);
    bool isHere = kept && !cachedResourceIdentifier.empty() && MetadataHolderExtensions::GetIdentifier(*kept) == cachedResourceIdentifier;
    if (!isHere) kept = co_await CloudStorageService->Read(RemoteResourcePath(), none, token);
    auto& read = *kept;
    token.ThrowIfCancelled();
    // The local commit was replaced during the download. Storing what was read would lose it, so
    // ResolveState compares again.
    if (GetLocal() != local) co_return false;
    auto told = MetadataHolderExtensions::ToldMD5(read);
    if (!told.empty() && told != Utilities::MD5Utility::CalculateBase64EncodedMD5(read.File)) throw Failure("what came of " + RemoteResourcePath() + " is not what the store has: its MD5 differs");
    AnyCommit commit = std::make_shared<Commit>(read.File, read.metadata);
    // The remote may have moved on since the peek. A push from here must replace the version just
    // read, not the one peeked at.
    cachedResourceIdentifier = MetadataHolderExtensions::GetIdentifier(read);
    if (local && Compare(*local, *commit) == -1) co_return co_await Push(local, id, token);
    // Held until SetLocal has succeeded: if that throws, the next Pull finds the bytes here.
    untaken = read;
    co_await SetLocal(commit, token);
    untaken.reset();
    Exchanged(commit, read);
    co_return true;
}
Task<bool> Cloud::Create(AnyCommit local, int id, CancellationToken token)
{
    DebugMessage("Create", "Creating...", id);
    return Send(local, id, token);
}
Task<bool> Cloud::Push(AnyCommit local, int id, CancellationToken token)
{
    DebugMessage("Push", "Pushing...", id);
    isPulling = false;                                     // what was read is older
    // Judge treats this 412 like one from the backend, so a first failure leads to another try,
    // whose peek fetches the identifier anew.
    if (cachedResourceIdentifier.find_first_not_of(" \t\r\n") == std::string::npos) throw CloudStorageBackendException(412, "resource identifier can't be null or empty");
    return Send(local, id, token);
}
Task<bool> Cloud::Send(AnyCommit local, int id, CancellationToken token)
{
    token.ThrowIfCancelled();
    // Kept in a member so that the task outlives a cancelled wait; the next ResolveState then
    // waits for it.
    writing = Write(local, id);
    writing->state->watched = true;
    if (!writing->Done()) co_await Until([this] { return writing->Done(); }, token);
    // Already finished by now; awaiting it brings out its failure, if it had one.
    co_await *writing;
    auto now = GetLocal();
    // Data is compared, not the pointer, so a new commit with the same bytes needs no further
    // round.
    co_return !now || now->Data() == local->Data();        // or it was deleted meanwhile
}
// Creates the resource, or replaces the version that was peeked at
Task<> Cloud::Write(AnyCommit local, int id)
{
    Sending(*local, cachedResourceIdentifier);
    Progress none;
    // Nobody cancels this token. A write broken off halfway would leave it open whether the store
    // has the data.
    CancellationToken toTheEnd;
    UpdateResult stored;
    try {
        if (cachedResourceIdentifier.empty()) {
            CreateRequest request;
            request.File = local->Data();
            request.Metadata = MetadataHolderExtensions::GetUnmanagedMetadata(*local);
            stored = co_await CloudStorageService->Create(request, RemoteResourcePath(), none, toTheEnd);
            DebugMessage("Create", "Created resource " + stored.PathToResource + " last modified " + MetadataHolderExtensions::GetLastModified(stored), id);
        } else {
            UpdateRequest request;
            request.File = local->Data();
            request.Metadata = MetadataHolderExtensions::GetUnmanagedMetadata(*local);
            request.Identifier = cachedResourceIdentifier;
            stored = co_await CloudStorageService->Update(request, RemoteResourcePath(), none, toTheEnd);
        }
    } catch (const CloudStorageBackendException& e) {
        // A 4xx is a clear no. After a 5xx or a lost connection the data may have been stored all
        // the same, so Refused isn't called.
        if (e.StatusCode >= 400 && e.StatusCode < 500 && !isDisposed) Refused();
        throw;
    }
    cachedResourceIdentifier = MetadataHolderExtensions::GetIdentifier(stored);
    // The write may end after the synchronizer was disposed of, and its outcome is then not
    // recorded.
    if (!isDisposed) Exchanged(local, stored);
}
}
