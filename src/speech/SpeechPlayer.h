/*
 * Has sentences of numbers and words spoken while the caller goes on. A play call answers at once
 * with a number, and the other calls use it to ask about, change or abort that sentence. The
 * player hands each clip to a bridge, which decides where it is heard and gives back the source
 * whose position the player follows. Sentences are held by shared pointers, as the caller, the
 * list and a waiting task may each need one longer than the others.
 */
#pragma once
#include "speech/Decomposer.h"

namespace Nimbal::DorazoZentenceToSpeech {
// Where the clips are heard
struct IDorazoZentenceToSpeechAudioPlayerBridge {
    virtual ~IDorazoZentenceToSpeechAudioPlayerBridge() = default;
    // The source has to carry its clip: the player takes one without it for a failure, and reads
    // length and position through it later.
    virtual SoundSource* PlaySound(const std::shared_ptr<Clip>& clip) = 0;         // null when it can't
};
struct DorazoZenteceToSpeechSoundMgrBridge : IDorazoZentenceToSpeechAudioPlayerBridge { SoundSource* PlaySound(const std::shared_ptr<Clip>& clip) override; };
// For scenes without the game's sound manager
struct StubAudioPlayerBridge : IDorazoZentenceToSpeechAudioPlayerBridge {
    Ref<SceneObject> mainCamera;
    SoundSource* PlaySound(const std::shared_ptr<Clip>& clip) override;
};

// Speaks numbers and sentences like 3, "PLUS", 4, 7 from recorded words. Each sentence has a number; -1 means that none was started.
struct IDorazoZentenceToSpeechPlayer {
    using Callback = std::function<void(int)>;             // told the index of each word as it starts
    virtual ~IDorazoZentenceToSpeechPlayer() = default;
    virtual int PlayNumber(int numberToPlay, Option option, Callback startPlayCallback = nullptr) = 0;
    virtual int PlayDorazoZentence(const std::vector<std::string>& dorazoZentence, Option endingStyle, Callback startPlayCallback = nullptr) = 0;
    virtual int PlayDorazoZentence(std::shared_ptr<DorazoZentencePlaybackData> sentence, Callback startPlayCallback = nullptr) = 0;
    // Loads the clips without playing them, for the overload above; null if no language is ready.
    virtual Task<std::shared_ptr<DorazoZentencePlaybackData>> CreateSentence(std::vector<std::string> dorazoZentence, Option endingStyle) = 0;
    virtual Task<std::string> InitializeLanguage(Culture culture) = 0;
    virtual bool IsPlayingSentence(int sentenceID) = 0;
    // 0 for a number that isn't listed, -1 for a listed sentence that has ended.
    virtual int CountRemainingWordsToPlayInSentence(int sentenceID) = 0;           // after the present one
    // The cut counts words as they were given, not clips. A cut below 1 or above the number of
    // words removes nothing, but the new words are still added.
    virtual void ReplaceEndWithNewSequence(int sentenceID, int howManyWordsToCut, const std::vector<std::string>& newSequence) = 0;
    virtual void AbortSentencePlayback(int sentenceID) = 0;
    virtual void AbortAllSentencesPlayback() = 0;
    virtual IDorazoZentenceAudioClipProvider& ClipProvider() = 0;
};

class DorazoZentenceToSpeechPlayer : public Shared, public IDorazoZentenceToSpeechPlayer {
public:
    explicit DorazoZentenceToSpeechPlayer(std::shared_ptr<IDorazoZentenceToSpeechAudioPlayerBridge> bridge);
    int PlayNumber(int numberToPlay, Option option, Callback startPlayCallback = nullptr) override;
    int PlayDorazoZentence(const std::vector<std::string>& dorazoZentence, Option endingStyle, Callback startPlayCallback = nullptr) override;
    int PlayDorazoZentence(std::shared_ptr<DorazoZentencePlaybackData> sentence, Callback startPlayCallback = nullptr) override;
    Task<std::shared_ptr<DorazoZentencePlaybackData>> CreateSentence(std::vector<std::string> dorazoZentence, Option endingStyle) override;
    Task<std::string> InitializeLanguage(Culture culture) override;
    bool IsPlayingSentence(int sentenceID) override;
    int CountRemainingWordsToPlayInSentence(int sentenceID) override;
    void ReplaceEndWithNewSequence(int sentenceID, int howManyWordsToCut, const std::vector<std::string>& newSequence) override;
    void AbortSentencePlayback(int sentenceID) override;
    void AbortAllSentencesPlayback() override;
    IDorazoZentenceAudioClipProvider& ClipProvider() override { return *audioClipProvider; }

    bool CheckInitialized() const;
    bool PlayNextWord(const std::shared_ptr<DorazoZentencePlaybackData>& sentence);
    void UpdateSentencePlayback();
    // A sentence is here from the start of its task, loading included, until Release.
    std::vector<std::shared_ptr<DorazoZentencePlaybackData>> sentencesCurrentlyPlaying;        // prepared ones included
    std::shared_ptr<DorazoZentenceAudioClipProvider> audioClipProvider;
    std::shared_ptr<DorazoZentenceDecomposer> decomposer;
private:
    using Sentence = std::shared_ptr<DorazoZentencePlaybackData>;
    Sentence Prepare(const std::vector<std::string>& words, Option ending);
    Sentence Find(int id) const;
    void Advance(const Sentence& s);
    void Release(const Sentence& s);
    bool SpeakLocally(DorazoZentencePlaybackData& s);
    // By value, so that the sentence lives on while this waits, even if it is released meanwhile.
    Task<> Load(Sentence s);
    Task<int> PlayDorazoZentenceTask(Sentence s, bool loaded);         // until it has ended; answers its number
    // Not null, since the constructor throws otherwise.
    std::shared_ptr<IDorazoZentenceToSpeechAudioPlayerBridge> audioPlayerBridge;
};

// A scene component that holds a player
class DorazoZentenceToSpeechMono : public Component {
    DESCRIBED(DorazoZentenceToSpeechMono)
public:
    std::shared_ptr<DorazoZentenceToSpeechPlayer> player;
    // A second call replaces the player; if the constructor throws, the old one stays.
    void Initialize(std::shared_ptr<IDorazoZentenceToSpeechAudioPlayerBridge> bridge) { player = std::make_shared<DorazoZentenceToSpeechPlayer>(std::move(bridge)); }
};
}
