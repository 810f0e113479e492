/*
 * Declares the provider that tells which words can be spoken in the current language and supplies
 * their clips. A caller first awaits InitializeLanguage, then lets HasAudioClipForNumber fill in
 * each word's path, then loads the whole sentence and at the end unloads it. The name lists and
 * region tags are replaced together at each change of language, and the lookups read them.
 */
#pragma once
#include "speech/NumberInfo.h"
#include <array>

namespace Nimbal::DorazoZentenceToSpeech {
// Knows which word clips there are in the current language, where each lies, and loads them
struct IDorazoZentenceAudioClipProvider {
    virtual ~IDorazoZentenceAudioClipProvider() = default;
    // Throws InitializeLanguageException if the language has no recordings; the provider has then
    // turned to English.
    virtual Task<std::string> InitializeLanguage(Culture culture) = 0;
    virtual bool HasAudioClipForNumber(NumberInfo& word, const SupportedLanguage& language) = 0;   // then its path is set
    virtual const std::vector<std::string>& GetMozzlesReactionsResoucePaths(int number) const = 0;
    virtual std::vector<std::string> GetTutorialVoiceoverResourcePaths() const = 0;
    // Words must have their paths by now. The clips land in the sentence's own maps, and the same
    // sentence is returned.
    virtual Task<std::shared_ptr<DorazoZentencePlaybackData>> LoadAudioClipsForSentence(std::shared_ptr<DorazoZentencePlaybackData> sentence) = 0;
    virtual void UnloadSentenceAudioClips(DorazoZentencePlaybackData& sentence) = 0;
    virtual Task<std::shared_ptr<Clip>> LoadAudioClip(std::string key) = 0;
    virtual void UnloadAudioClip(std::shared_ptr<Clip>& clip) = 0;
};

class DorazoZentenceAudioClipProvider : public Shared, public IDorazoZentenceAudioClipProvider {
public:
    Task<std::string> InitializeLanguage(Culture culture) override;
    bool HasAudioClipForNumber(NumberInfo& word, const SupportedLanguage& language) override;
    const std::vector<std::string>& GetMozzlesReactionsResoucePaths(int number) const override;
    std::vector<std::string> GetTutorialVoiceoverResourcePaths() const override;
    Task<std::shared_ptr<DorazoZentencePlaybackData>> LoadAudioClipsForSentence(std::shared_ptr<DorazoZentencePlaybackData> sentence) override;
    void UnloadSentenceAudioClips(DorazoZentencePlaybackData& sentence) override;
    Task<std::shared_ptr<Clip>> LoadAudioClip(std::string key) override;
    void UnloadAudioClip(std::shared_ptr<Clip>& clip) override { clip = nullptr; }

    Task<std::string> LoadFileLists(Culture culture);
    // isRiksmal drops the "ALT" tag for nb-NO, but not for nn-NO.
    static std::string GetLanguageAlternative1(const Culture& culture, bool isRiksmal);
    static std::string GetLanguageAlternative2(const Culture& culture);
    // Looks in the local lists alone; true means the path is set, except for a pause, which has
    // none.
    bool HasResourceOrAddressableForNumber(NumberInfo& word) const;
    void FillMozzleVoicesPerNumber();

    std::vector<std::string> baseFiles, winFiles, liaisonFiles, mathOperationFiles, mozzlesVoiceFiles, timeOfDayFiles, sharedSfxFiles;
    std::string resourcesDir, twoLetterISOLanguageName, languageRegion1, languageRegion2;
    std::string webBaseAddress;                            // of whole numbers spoken by the web's voices
    // The index is the creature's number, 0 to 10.
    std::array<std::vector<std::string>, 11> mozzleVoicesPerNumber;
private:
    Task<std::vector<std::string>> LoadFolderIndex(std::string folder);
    Task<> LoadWord(std::shared_ptr<DorazoZentencePlaybackData> sentence, NumberInfo word);
};

// Makes the voices' catalogue known to the content
struct DorazoZenteceToSpeechCatalogLoader { static Task<bool> LoadDorazoZentenceToSpeechContentCatalog(); };
}
