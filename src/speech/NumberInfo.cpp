/*
 * Builds the words of a sentence, turning a name with WAIT in it into a pause, and tells for a
 * sentence whether its current word is over and which loaded clip belongs to a word.
 */
#include "speech/NumberInfo.h"
#include "engine/base/Clock.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/base/Unicode.h"

namespace Nimbal::DorazoZentenceToSpeech {
RESETS(DorazoZentencePlaybackData::TotalSentencesCreated)

NumberInfo::NumberInfo(std::string name, DorazoZentenceToSpeech::Option option) : Name(std::move(name)), Option(option)
{
    if (Unicode::Upper(Name).find("WAIT") == std::string::npos) return;
    auto length = Name.substr(std::min<size_t>(4, Name.size()));
    std::erase(length, ',');                               // of thousands
    // "wait1,500" has lost its comma by now and waits 1500 seconds. A length that isn't a finite
    // number leaves WaitLength at 1.
    if (float seconds; ReadNumber(length, seconds) && std::isfinite(seconds)) WaitLength = seconds;
    Name = "WAIT";
}
std::string NumberInfo::ToString() const { return Format("Name: {0}, Option: {1}", Name, EnumName(KindOf<DorazoZentenceToSpeech::Option>(), int(Option))); }

DorazoZentencePlaybackData::DorazoZentencePlaybackData(std::vector<NumberInfo> words) : Id(++TotalSentencesCreated), Words(std::move(words)) {}
// With an end time of 10.0 this is true from 9.95 on.
bool DorazoZentencePlaybackData::IsCurrentWordPlaybackComplete() const { return RealNow() >= CurrentWordEndTime - Overlap; }
std::shared_ptr<Clip> DorazoZentencePlaybackData::GetAudioClipForNumber(const NumberInfo& word) const
{
    // A null clip stored for a failed web request is returned as it is, without the error below.
    if (auto* c = LoadedWebAudio.Find(word.Path)) return *c;
    if (auto* c = LoadedAddressableAudio.Find(word.Path)) return *c;
    Log::Error("not preloaded loaded:" + word.Path);
    return nullptr;
}
DESCRIBE(SupportedLanguage) { FIELDS(languageCode, assetsSource) }
DESCRIBE(DorazoZentenceToSpeechConfig, Settings) { FIELDS(supportedLanguages, webBaseAddress) }
}
