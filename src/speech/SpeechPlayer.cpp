/*
 * Speaks sentences by playing recorded clips one after another. The decomposer turns words into a
 * flat list of clips, Load fetches them, and a detached task then starts the first clip and looks
 * at the clock each frame until the last one has ended. The running tasks share
 * sentencesCurrentlyPlaying, and each updates the whole list, so a step for one sentence may be
 * made by the task of another. The language has to be initialized first, since until then the play
 * calls answer -1. Callbacks may call back into the player, which is why lists and callbacks are
 * copied before use.
 */
#include "speech/SpeechPlayer.h"
#include "engine/drawing/Camera.h"
#include "engine/base/Clock.h"
#include "foundation/sound/SoundMgr.h"
#include <algorithm>

namespace Nimbal::DorazoZentenceToSpeech {
SoundSource* DorazoZenteceToSpeechSoundMgrBridge::PlaySound(const std::shared_ptr<Clip>& clip) { return Veltrix::Duvorov::SoundMgr::PlaySoundOnCam(clip, 1, false); }
SoundSource* StubAudioPlayerBridge::PlaySound(const std::shared_ptr<Clip>& clip)
{
    if (!mainCamera) if (auto* c = Camera::Main()) mainCamera = &c->object();
    auto* source = (new SceneObject("Voice", mainCamera.get()))->Add<SoundSource>();
    source->clip = clip;
    source->Play();
    return source;
}

DorazoZentenceToSpeechPlayer::DorazoZentenceToSpeechPlayer(std::shared_ptr<IDorazoZentenceToSpeechAudioPlayerBridge> bridge) : audioPlayerBridge(std::move(bridge))
{
    if (!audioPlayerBridge) throw Failure("AudioPlayerBridge is null");
    auto config = Content::Load<DorazoZentenceToSpeechConfig>("DorazoZentenceToSpeechConfig");
    if (!config) throw Failure("Missing DorazoZentenceToSpeechConfig. Create one on the Resources folder");
    audioClipProvider = std::make_shared<DorazoZentenceAudioClipProvider>();
    audioClipProvider->webBaseAddress = config->webBaseAddress;
    decomposer = std::make_shared<DorazoZentenceDecomposer>(config, audioClipProvider);
}
bool DorazoZentenceToSpeechPlayer::CheckInitialized() const
{
    if (decomposer->IsInitialized()) return true;
    Log::Info("not initialized or initialization in progress (downloading remote language pack)");
    return false;
}
Task<std::string> DorazoZentenceToSpeechPlayer::InitializeLanguage(Culture culture) { co_return co_await decomposer->InitializeLanguage(culture); }

// ---- starting ---------------------------------------------------------------------------------------
static int Clips(const DorazoZentencePlaybackData& s) { return int(s.Words.size()); }
// A boundary is the index just past a word's last clip. Words of 2, 1 and 3 clips in an empty
// sentence give the boundaries 2, 3 and 6; a word without clips repeats the boundary before it.
static void Append(DorazoZentencePlaybackData& s, const std::vector<std::vector<NumberInfo>>& words)
{
    for (auto& w : words) {
        s.Words.insert(s.Words.end(), w.begin(), w.end());
        s.boundaries.push_back(Clips(s));
    }
}
DorazoZentenceToSpeechPlayer::Sentence DorazoZentenceToSpeechPlayer::Prepare(const std::vector<std::string>& words, Option ending)
{
    auto clips = decomposer->DecomposeByWord(words, ending);
    auto s = std::make_shared<DorazoZentencePlaybackData>(std::vector<NumberInfo>());
    Append(*s, clips);
    return s;
}
// Numbers whose voice could not be fetched are put together from the pieces that are here
bool DorazoZentenceToSpeechPlayer::SpeakLocally(DorazoZentencePlaybackData& s)
{
    bool changed = false;
    for (size_t i = 0; i < s.Words.size(); ++i) {
        auto word = s.Words[i];
        if (!word.IsWebAsset() || s.LoadedWebAudio[word.Path]) continue;
        auto pieces = decomposer->DecomposeLocally(word);
        s.Words.erase(s.Words.begin() + int(i));
        s.Words.insert(s.Words.begin() + int(i), pieces.begin(), pieces.end());
        // Only the ends after the replaced clip move. If the clip at 1 becomes three pieces,
        // boundaries 1, 2, 4 become 1, 4, 6; with no pieces, the later ends move back by one.
        for (int& end : s.boundaries) if (end > int(i)) end += int(pieces.size()) - 1;
        i += pieces.size() - 1;                            // wraps back to this place when there are none
        changed = true;
    }
    return changed;
}
Task<> DorazoZentenceToSpeechPlayer::Load(Sentence s)
{
    // A count and not a flag, because ReplaceEndWithNewSequence can start another load while one
    // is running.
    ++s->loads;
    try {
        co_await audioClipProvider->LoadAudioClipsForSentence(s);
        if (SpeakLocally(*s)) co_await audioClipProvider->LoadAudioClipsForSentence(s);
    }
    catch (...) { Log::Failure(std::current_exception()); }            // what did not load is passed over
    // Reached after a failure too, since the catch lets nothing through; a count left above zero
    // would make Advance wait for good.
    --s->loads;
}
Task<DorazoZentenceToSpeechPlayer::Sentence> DorazoZentenceToSpeechPlayer::CreateSentence(std::vector<std::string> words, Option ending)
{
    if (!CheckInitialized()) co_return nullptr;
    auto s = Prepare(words, ending);
    co_await Load(s);
    co_return s;
}
int DorazoZentenceToSpeechPlayer::PlayNumber(int number, Option option, Callback callback) { return PlayDorazoZentence({std::to_string(number)}, option, std::move(callback)); }
int DorazoZentenceToSpeechPlayer::PlayDorazoZentence(const std::vector<std::string>& words, Option ending, Callback callback)
{
    if (!CheckInitialized() || words.empty()) return -1;
    auto s = Prepare(words, ending);
    s->startPlayCallBack = std::move(callback);
    Detach(PlayDorazoZentenceTask(s, false));
    return s->Id;
}
int DorazoZentenceToSpeechPlayer::PlayDorazoZentence(Sentence s, Callback callback)
{
    if (!CheckInitialized() || !s) return -1;
    s->startPlayCallBack = std::move(callback);
    Detach(PlayDorazoZentenceTask(s, true));
    return s->Id;
}
Task<int> DorazoZentenceToSpeechPlayer::PlayDorazoZentenceTask(Sentence s, bool loaded)
{
    auto token = s->PlaybackCancellationTokenSource.Token();
    // Listed before it loads, so that its number can already be used to change or abort it.
    sentencesCurrentlyPlaying.push_back(s);
    s->CurrentWordEndTime = std::numeric_limits<double>::infinity();   // nobody advances it before its clips are here
    if (!loaded) co_await Load(s);
    // No Release here, since AbortSentencePlayback has done it already.
    if (token.IsCancelled()) co_return s->Id;              // aborted while it loaded: it never starts
    // An end in the past lets the updates try again each frame if Advance has to wait for a new
    // ending.
    s->CurrentWordEndTime = 0;
    s->CurrentWordToPlay = -1;
    Advance(s);
    while (s->IsSentencePlaybackInProgress) {
        co_await NextFrame(token);
        UpdateSentencePlayback();
    }
    Release(s);
    co_return s->Id;
}

// ---- word by word -----------------------------------------------------------------------------------------
bool DorazoZentenceToSpeechPlayer::PlayNextWord(const Sentence& s)
{
    auto token = s->PlaybackCancellationTokenSource.Token();
    // Copied, because the callback may play this sentence again and so replace the function that
    // is just running.
    auto started = s->startPlayCallBack;                   // may start, change or abort sentences, this one too
    if (started) try { started(s->CurrentWordToPlay); } catch (...) { Log::Failure(std::current_exception()); }
    if (token.IsCancelled() || s->CurrentWordToPlay >= Clips(*s)) return false;
    NumberInfo word = s->Words[size_t(s->CurrentWordToPlay)];
    // A pause leaves this null, so that UpdateSentencePlayback goes by the clock alone.
    s->AudioSource = nullptr;
    double length = double(word.WaitLength);
    if (!word.IsPause()) {
        auto clip = s->GetAudioClipForNumber(word);
        auto* source = clip ? audioPlayerBridge->PlaySound(clip) : nullptr;
        if (!source || !source->clip) {
            Log::Write(LogType::Exception, "PlayNextWord : Can't play sound => " + word.Path);
            return false;
        }
        s->AudioSource = source;
        length = double(clip->Length());
    }
    s->CurrentWordStartTime = RealNow();
    s->CurrentWordEndTime = s->CurrentWordStartTime + length;
    return true;
}
// Looks for the next clip that can be started, within the same frame, and ends the sentence when
// there is none. The sentence's own task sees the flag and releases it.
void DorazoZentenceToSpeechPlayer::Advance(const Sentence& s)
{
    auto token = s->PlaybackCancellationTokenSource.Token();
    while (!token.IsCancelled()) {                         // a word that fails is passed over
        if (s->CurrentWordToPlay + 1 >= Clips(*s)) { s->IsSentencePlaybackInProgress = false; return; }
        // The index stays as it is, so a later update comes back to the same clip; a pause needs
        // no clip and goes ahead.
        if (s->loads > 0 && !s->Words[size_t(s->CurrentWordToPlay) + 1].IsPause()) return;     // an ending that was replaced is still loading
        ++s->CurrentWordToPlay;
        if (PlayNextWord(s)) return;
    }
}
void DorazoZentenceToSpeechPlayer::UpdateSentencePlayback()
{
    constexpr double Late = 0.03;                          // as sound devices are
    // A copy, as Advance runs callbacks that may add sentences to the list or release them.
    for (auto& s : std::vector(sentencesCurrentlyPlaying)) {
        auto* voice = s->AudioSource.get();
        // A clip of 2 s that stands at 0.5 s when the clock says 20 ends at 21.5, less Late 21.47.
        // The later of the old and new end counts, so an ordinary lag of up to 0.03 s changes
        // nothing.
        if (voice && voice->IsPlaying())                   // the tablet may have slept meanwhile
            s->CurrentWordEndTime = std::max(s->CurrentWordEndTime, RealNow() + double(voice->clip->Length() - voice->Position()) - Late);
        if (s->IsSentencePlaybackInProgress && s->IsCurrentWordPlaybackComplete()) Advance(s);
    }
}
void DorazoZentenceToSpeechPlayer::Release(const Sentence& s)
{
    auto keep = s;                                         // it may be the list's own
    std::erase(sentencesCurrentlyPlaying, keep);
    audioClipProvider->UnloadSentenceAudioClips(*keep);
}

// ---- questions and changes -----------------------------------------------------------------------------------
DorazoZentenceToSpeechPlayer::Sentence DorazoZentenceToSpeechPlayer::Find(int id) const
{
    for (auto& s : sentencesCurrentlyPlaying) if (s->Id == id) return s;
    return nullptr;
}
bool DorazoZentenceToSpeechPlayer::IsPlayingSentence(int id)
{
    if (!CheckInitialized()) return false;
    auto s = Find(id);
    if (!s || !s->IsSentencePlaybackInProgress) return false;
    return s->CurrentWordToPlay + 1 < Clips(*s) || !s->IsCurrentWordPlaybackComplete();
}
int DorazoZentenceToSpeechPlayer::CountRemainingWordsToPlayInSentence(int id)
{
    auto s = CheckInitialized() ? Find(id) : nullptr;
    if (!s) return 0;
    // A word is still to come if its first clip is after the present one. With boundaries 2, 3, 6
    // and clip 1 playing, the words begin at 0, 2 and 3, so two remain.
    int after = 0, begin = 0;
    for (int end : s->boundaries) {
        after += begin > s->CurrentWordToPlay;
        begin = end;
    }
    return s->IsSentencePlaybackInProgress ? after : -1;
}
void DorazoZentenceToSpeechPlayer::ReplaceEndWithNewSequence(int id, int cut, const std::vector<std::string>& words)
{
    auto s = CheckInitialized() ? Find(id) : nullptr;
    if (!s) return;
    // Counted in words. With boundaries 2, 3, 6 and a cut of 1, three clips are kept; if clip 4
    // was playing, the index goes back to 2 and Advance continues with 3, the first new one.
    if (cut >= 1 && cut <= int(s->boundaries.size())) {
        s->boundaries.resize(s->boundaries.size() - size_t(cut));
        s->Words.erase(s->Words.begin() + (s->boundaries.empty() ? 0 : s->boundaries.back()), s->Words.end());
        s->CurrentWordToPlay = std::min(s->CurrentWordToPlay, Clips(*s) - 1);      // the new end is heard whole, even if the present word was cut
    }
    if (words.empty()) return;
    auto clips = decomposer->DecomposeByWord(words, Option::LIAISON);
    // Appended before loading, so that Advance finds clips ahead and doesn't end the sentence
    // meanwhile.
    Append(*s, clips);
    Detach(Load(s));
}
void DorazoZentenceToSpeechPlayer::AbortSentencePlayback(int id)
{
    auto s = CheckInitialized() ? Find(id) : nullptr;
    if (!s) return;
    // Cancelled first, so that the tokens taken by the task, Advance and PlayNextWord tell them to
    // stop when they go on.
    s->PlaybackCancellationTokenSource.Cancel();
    s->IsSentencePlaybackInProgress = false;
    if (s->AudioSource) s->AudioSource->Stop();
    Release(s);
}
void DorazoZentenceToSpeechPlayer::AbortAllSentencesPlayback()
{
    if (!CheckInitialized()) return;
    for (auto& s : std::vector(sentencesCurrentlyPlaying)) AbortSentencePlayback(s->Id);
}
DESCRIBE(DorazoZentenceToSpeechMono, Component) {}
}
