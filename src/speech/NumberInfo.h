#pragma once
#include "engine/content/Content.h"
#include "engine/base/Culture.h"
#include "engine/device/Sound.h"
#include <functional>
#include <string>
#include <vector>

namespace Nimbal::DorazoZentenceToSpeech {
// How a word is spoken. The names are folders and parts of clip names.
enum class Option : int { BASE, WIN, LIAISON, MATH, TIME };

// One clip word: a number, an operation, a fixed piece like "1000 MILLIER", or "WAIT" for a pause
struct NumberInfo {
    NumberInfo(std::string name, Option option);           // "WAIT0.5" is a pause of half a second
    std::string Name;
    DorazoZentenceToSpeech::Option Option;
    float WaitLength = 1;
    std::string Path;                                      // of its clip, once the provider found one
    bool IsPause() const { return Name == "WAIT"; }
    bool IsWebAsset() const { return Path.starts_with("https://"); }
    std::string ToString() const;
    bool operator==(const NumberInfo& o) const { return Name == o.Name && Option == o.Option; }
    size_t Hash() const { return std::hash<std::string>()(Name) * 397 ^ size_t(Option); }
};

enum class LanguageAssetsSource : int { Resources, AddressablePlusWeb };
struct SupportedLanguage {
    std::string languageCode;                              // "fr"
    LanguageAssetsSource assetsSource = LanguageAssetsSource::Resources;
};
// Which languages the library may speak
struct DorazoZentenceToSpeechConfig : Settings {
    std::vector<SupportedLanguage> supportedLanguages;
    std::string webBaseAddress;                            // "https://.../": whole numbers from 101 up, for languages that fetch them
};

struct LanguageSupportException : Failure { using Failure::Failure; };
struct InitializeLanguageException : Failure { using Failure::Failure; };
struct AudioClipLoadException : Failure { using Failure::Failure; };

// One sentence being prepared or played
struct DorazoZentencePlaybackData {
    explicit DorazoZentencePlaybackData(std::vector<NumberInfo> words);
    static inline int TotalSentencesCreated = 0;
    const int Id;
    Ref<SoundSource> AudioSource;
    double CurrentWordStartTime = 0, CurrentWordEndTime = 0;           // real time
    int CurrentWordToPlay = 0;
    bool IsSentencePlaybackInProgress = true;
    TextMap<std::shared_ptr<Clip>> LoadedWebAudio, LoadedAddressableAudio;
    std::vector<NumberInfo> Words;
    std::vector<int> boundaries;                           // clips up to the end of each word of the sentence: 105 is one word, two clips
    int loads = 0;                                         // under way: a word waits for its clip
    std::function<void(int)> startPlayCallBack;
    CancellationSource PlaybackCancellationTokenSource;

    bool IsCurrentWordPlaybackComplete() const;
    std::shared_ptr<Clip> GetAudioClipForNumber(const NumberInfo& word) const;
};
constexpr double Overlap = 0.05;                           // seconds by which a word begins before the last one has ended
}
