/*
 * Keeps one sentence or recording audible at a time. Say cuts off what is heard and starts anew,
 * SayNext prolongs the running sentence or falls back on Say, and SayHint plays a loaded clip.
 * They share the sequence id, the last two addends and the hint source, which Silence polls to
 * find a quiet moment.
 */
#include "creatures/Voice.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "foundation/sound/SoundMgr.h"
#include "shell/ProfileContextManager.h"

namespace Veltrix::Duvorov {
RESETS(Voice::m_LastSoundSequenceID)
RESETS(Voice::m_LastV1)
RESETS(Voice::m_LastV2)
static bool lastWasSum = false;                            // or a task, "9 plus 5"; one number that goes on has an addend
static float brokenOff = -1;                               // when a sum was, or any number by a creature's
static Ref<SoundSource> hint;
RESETS(lastWasSum)
RESETS(brokenOff)
RESETS(hint)

void Voice::Hush(Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer& speech)
{
    if (hint) Destroy(&hint->object());
    speech.AbortSentencePlayback(m_LastSoundSequenceID);
}
void Voice::Say(const std::vector<std::string>& words, Option ending, int before, int added)
{
    auto* speech = ProfileContextManager::Speech();
    if (!speech) return;
    auto all = words;
    bool isCreature = before >= 0 && ending == Option::WIN;            // "10" and its "3" at one go are 13 in Chinese. Who counts goes on: "1, 2, 3"
    // Asked before Hush, which ends the sentence in question. A sum cut off now gives a pause of
    // 0.3 seconds, one cut off 0.1 seconds ago the 0.2 that are left.
    if (IsSaying() && (isCreature || m_LastV1 != 0 || lastWasSum)) brokenOff = Now();
    float breath = brokenOff + 0.3f - Now();               // "5 plus" and "3 plus 1, 4" at one go would be false
    if (breath > 0.05f) all.insert(all.begin(), "WAIT" + ToText(breath));
    Hush(*speech);
    m_LastSoundSequenceID = speech->PlayDorazoZentence(all, ending);
    // Counts the caller's words, since the pause put in front would make a single number look like
    // a sum.
    lastWasSum = words.size() > 1;
    m_LastV1 = added;
    m_LastV2 = before;
}
void Voice::SayNext(const std::vector<std::string>& words, Option ending, int before, int added)
{
    auto* speech = ProfileContextManager::Speech();
    int left = IsSaying() ? speech->CountRemainingWordsToPlayInSentence(m_LastSoundSequenceID) : 0;
    constexpr int enough = 3;                              // or a ladder that goes round would be seconds ahead of its sums
    if (!IsSaying() || left > enough) return Say(words, ending, before, added);
    bool goesOn = IsSaying(before), isAdding = goesOn && m_LastV1 > 0 && added > 0;
    auto next = words;
    // After 5 plus 3, a call with before 8 goes on: the 8 is already in the sentence, so the first
    // word is dropped, and words must not be empty.
    if (goesOn) next.erase(next.begin()); else next.insert(next.begin(), "WAIT0.4");
    speech->ReplaceEndWithNewSequence(m_LastSoundSequenceID, isAdding && left > 0 ? 1 : 0, next);
    m_LastV1 = added;
    m_LastV2 = before;
}
Task<> Voice::SayHint(std::string path, float volume)
{
    auto speech = ProfileContextManager::Instance ? ProfileContextManager::Instance->dorazoZentenceToSpeechPlayer : nullptr;
    if (!speech) co_return;
    int before = m_LastSoundSequenceID;
    auto clip = co_await speech->ClipProvider().LoadAudioClip(path);
    // A changed id means that Say ran while the clip was loading, and the newer sentence wins.
    if (m_LastSoundSequenceID != before) co_return;
    Hush(*speech);
    auto* source = SoundMgr::PlaySoundOnCam(clip, volume);
    hint = source;
    if (auto* end = source ? source->object().Get<TimedAutodestroy>() : nullptr) end->audioClipToUnload = clip;
}
bool Voice::IsSaying()
{
    auto* speech = ProfileContextManager::Speech();
    return speech && speech->IsPlayingSentence(m_LastSoundSequenceID);
}
// Say without before and added leaves -1 and 0, so the total is -1 and no number from 0 up
// matches.
bool Voice::IsSaying(int total) { return m_LastV1 + m_LastV2 == total && IsSaying(); }
std::string Voice::Hint() { return hint && hint->IsPlaying() ? hint->clip->path : ""; }

// With first at 1, since lies 0.6 ahead, and IsThere can turn true 1 second from now.
Silence::Silence(float first, int own) : own(own), since(Now() + first - Breath) {}
bool Silence::IsThere()
{
    bool isSaying = Voice::IsSaying() && Voice::m_LastSoundSequenceID != own;
    if (isSaying) lastTotal = Voice::m_LastV1 + Voice::m_LastV2;
    if (isSaying || !Voice::Hint().empty()) since = Now();             // creatures call their numbers, too
    return Now() >= since + Breath;
}
}
