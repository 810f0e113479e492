/*
 * Declares the splitter that turns a sentence's words into pieces for which the clip provider has
 * recordings. Await InitializeLanguage first: it sets the language code, the language's config and
 * the provider's lists, on which the splitting relies. DecomposeByWord keeps a list per word,
 * DecomposeSentenceIntoNumberInfos joins these lists, and both go through DecomposeWord.
 */
#pragma once
#include "speech/ClipProvider.h"

namespace Nimbal::DorazoZentenceToSpeech {
struct IDorazoZentenceDecomposer {
    virtual ~IDorazoZentenceDecomposer() = default;
    virtual Task<std::string> InitializeLanguage(Culture culture) = 0;         // the code of the language actually in use
    virtual std::vector<NumberInfo> DecomposeSentenceIntoNumberInfos(const std::vector<std::string>& dorazoZentence, Option endingStyle) = 0;
};

// Breaks each number of a sentence into the pieces for which there are recordings
class DorazoZentenceDecomposer : public Shared, public IDorazoZentenceDecomposer {
public:
    enum class InitializationStatus { NotInitialized, InitializationInProgress, Initialized };
    DorazoZentenceDecomposer(std::shared_ptr<DorazoZentenceToSpeechConfig> config, std::shared_ptr<IDorazoZentenceAudioClipProvider> provider) : config(std::move(config)), audioClipProvider(std::move(provider)) {}
    Task<std::string> InitializeLanguage(Culture culture) override;
    // Throws std::invalid_argument for an empty sentence, unless the ending is TIME.
    std::vector<NumberInfo> DecomposeSentenceIntoNumberInfos(const std::vector<std::string>& dorazoZentence, Option endingStyle) override;
    // The same, a list for each word
    std::vector<std::vector<NumberInfo>> DecomposeByWord(const std::vector<std::string>& dorazoZentence, Option endingStyle);
    // False again during each later change of language.
    bool IsInitialized() const { return initializationStatus == InitializationStatus::Initialized; }
    const SupportedLanguage& SelectConfigForLanguage(const std::string& code);
    // Gives an empty list if no recording fits. Before a language is loaded the provider throws
    // for anything but a pause.
    std::vector<NumberInfo> DecomposeWord(NumberInfo w);
    std::vector<NumberInfo> DecomposeLocally(const NumberInfo& w);     // without the web's voices
    static std::string ToUpperWithoutDiacritics(const std::string& text);

    static std::string DumpOperation(const std::vector<std::string>& words);
    static std::string DumpNumberInfoListAsPaths(const std::vector<NumberInfo>& words);
    static std::string DumpNumberInfoListAsNameAndOption(const std::vector<NumberInfo>& words);
    static std::string DumpNumberInfoListAsCode(const std::vector<NumberInfo>& words);

    std::string twoLetterISOLanguageName;
    // A copy, so DecomposeLocally can switch its source for one call without touching the shared
    // config.
    SupportedLanguage currentLanguageConfig;
    InitializationStatus initializationStatus = InitializationStatus::NotInitialized;
private:
    // Set while one InitializeLanguage runs; other calls wait for it frame by frame.
    bool isLoading = false;
    std::vector<NumberInfo> DecomposeWord_zhcn(int n, Option ending);
    std::vector<NumberInfo> DecomposeWord_ja(int n, Option ending);
    std::vector<NumberInfo> Thousands(int n, Option ending);
    void Count(std::vector<NumberInfo>& to, int count, Option option);
    bool Piece(std::vector<NumberInfo>& to, const std::string& name, Option option) { return Piece(to, name, option, option); }
    // The piece carries name and option, while recorded and form choose the clip. False means
    // nothing was added.
    bool Piece(std::vector<NumberInfo>& to, const std::string& name, Option option, Option recorded, const std::string& form = "");
    bool PlainInside(std::vector<NumberInfo>& to, int n);
    std::shared_ptr<DorazoZentenceToSpeechConfig> config;
    std::shared_ptr<IDorazoZentenceAudioClipProvider> audioClipProvider;
};
}
