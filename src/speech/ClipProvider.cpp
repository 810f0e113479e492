/*
 * Finds and loads the sound clips of spoken words, for one language at a time. InitializeLanguage
 * reads the folder indexes into name lists and must have finished before a word is looked up. A
 * lookup compares names with those lists and writes the clip's path into the word.
 * LoadAudioClipsForSentence then loads each distinct path and keeps the clips in the sentence,
 * until UnloadSentenceAudioClips drops them. A local clip that can't be loaded throws, while a
 * failed web clip is stored as null.
 */
#include "speech/ClipProvider.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/web/Web.h"
#include <algorithm>

namespace Nimbal::DorazoZentenceToSpeech {
using Names = std::vector<std::string>;
static const char* const Shared_ = "Sound/Duvorov/int";

// ---- what a language has ---------------------------------------------------------------------------
std::string DorazoZentenceAudioClipProvider::GetLanguageAlternative1(const Culture& c, bool isRiksmal)
{
    // These tags are parts of clip names and are tried before the plain name. Swiss French has
    // two, so 70 is looked for as "70 S", then "70 B", then "70".
    if (c.Name() == "fr-BE") return "B";
    if (c.Name() == "fr-CH") return "S";
    return (c.Name() == "nb-NO" && !isRiksmal) || c.Name() == "nn-NO" ? "ALT" : "";
}
std::string DorazoZentenceAudioClipProvider::GetLanguageAlternative2(const Culture& c) { return c.Name() == "fr-CH" ? "B" : ""; }

// Gives the first path known for the key, or an empty string, which callers must test for before
// loading.
static std::string Located(const std::string& key, const std::string& asked)
{
    auto all = Content::PathsOf(key);
    if (all.size() > 1) Log::Info("Warning: more than 1 resource with path:" + asked + ". Using the first one of the list");
    return all.empty() ? "" : all.front();
}
Task<Names> DorazoZentenceAudioClipProvider::LoadFolderIndex(std::string folder)
{
    auto path = Located(folder + "/List", folder);
    Names names;
    if (path.empty()) co_return names;                     // a missing index is an empty folder
    auto text = co_await Content::LoadLater<TextAsset>(path);
    if (text) for (auto& line : SplitLines(text->text)) if (!line.empty()) names.push_back(line);
    co_return names;
}
Task<std::string> DorazoZentenceAudioClipProvider::LoadFileLists(Culture culture)
{
    auto code = culture.Language(), folder = "Sound/Duvorov/" + code;
    Names base = co_await LoadFolderIndex(folder + "/BASE"), win = co_await LoadFolderIndex(folder + "/WIN"), liaison = co_await LoadFolderIndex(folder + "/LIAISON");
    Names math = co_await LoadFolderIndex(folder + "/MATH"), mozzles = co_await LoadFolderIndex(folder + "/MOZZLES"), time = co_await LoadFolderIndex(folder + "/TIME");
    Names shared = co_await LoadFolderIndex(Shared_);
    twoLetterISOLanguageName = code;                       // together: no sentence meets half a language
    resourcesDir = folder;
    languageRegion1 = GetLanguageAlternative1(culture, false);
    languageRegion2 = GetLanguageAlternative2(culture);
    baseFiles = base; winFiles = win; liaisonFiles = liaison; mathOperationFiles = math; mozzlesVoiceFiles = mozzles; timeOfDayFiles = time; sharedSfxFiles = shared;
    // Reads mozzlesVoiceFiles and resourcesDir, so it must follow their assignment.
    FillMozzleVoicesPerNumber();
    co_return code;
}
void DorazoZentenceAudioClipProvider::FillMozzleVoicesPerNumber()
{
    // Without this a second language would add its voices to those of the first.
    for (auto& list : mozzleVoicesPerNumber) list.clear();
    for (auto& name : mozzlesVoiceFiles) {                 // "MOZZLE 07 ..."
        int n = -1;
        // The length is tested first because substr throws when its start lies past the end. In
        // "MOZZLE 07 ..." the two characters from index 7 are "07", so the name goes to list 7.
        if (name.size() < 9 || !ReadNumber(std::string_view(name).substr(7, 2), n) || n < 0 || n > 10) { Log::Error("a creature's voice has no number from 0 to 10: " + name); continue; }
        mozzleVoicesPerNumber[size_t(n)].push_back(resourcesDir + "/MOZZLES/" + name);
    }
}
Task<std::string> DorazoZentenceAudioClipProvider::InitializeLanguage(Culture culture)
{
    co_await LoadFileLists(culture);
    // An empty BASE list means the language has no recordings. English is loaded before the throw,
    // so whoever catches the exception finds the provider already switched to English.
    if (!baseFiles.empty()) co_return twoLetterISOLanguageName;
    auto english = Culture::Named("en");
    co_await LoadFileLists(english);
    throw InitializeLanguageException("no language resources found for language with culture:" + culture.Name() + ". Defaulting to english");
}

// ---- where a word's clip lies ----------------------------------------------------------------------------
bool DorazoZentenceAudioClipProvider::HasAudioClipForNumber(NumberInfo& w, const SupportedLanguage& language)
{
    int n = 0;
    if (language.assetsSource == LanguageAssetsSource::AddressablePlusWeb && webBaseAddress.starts_with("https://") && ReadNumber(w.Name, n) && n >= 101) {
        w.Path = webBaseAddress + twoLetterISOLanguageName + "/" + w.Name;
        return true;
    }
    return HasResourceOrAddressableForNumber(w);
}
bool DorazoZentenceAudioClipProvider::HasResourceOrAddressableForNumber(NumberInfo& w) const
{
    auto has = [](const Names& list, const std::string& name) { return std::ranges::find(list, name) != list.end(); };
    auto found = [&](const std::string& folder, const std::string& name) { w.Path = folder + "/" + name; return true; };
    // A pause needs no clip, so it passes with its path untouched, even before a language is
    // loaded.
    if (w.IsPause()) return true;
    if (resourcesDir.empty()) {
        Log::Error("language not initialized or StartLanguage() called without await so the initialization is still in progress");
        throw std::invalid_argument("no language");
    }
    if (has(mathOperationFiles, w.Name)) return found(resourcesDir + "/MATH", w.Name);
    if (has(sharedSfxFiles, w.Name)) return found(Shared_, w.Name);
    // If the style has no recording, the search falls through to BASE: a missing WIN or LIAISON
    // clip costs the intonation, not the word. The plain name comes last, after both regions.
    if (w.Option == Option::WIN || w.Option == Option::LIAISON) {
        std::string style = w.Option == Option::WIN ? "WIN" : "LIAISON";
        auto& list = w.Option == Option::WIN ? winFiles : liaisonFiles;
        for (auto& name : {w.Name + " " + languageRegion1 + " " + style, w.Name + " " + languageRegion2 + " " + style, w.Name + " " + style})
            if (has(list, name)) return found(resourcesDir + "/" + style, name);
    }
    for (auto& name : {w.Name + " " + languageRegion1, w.Name + " " + languageRegion2, w.Name}) if (has(baseFiles, name)) return found(resourcesDir + "/BASE", name);
    return false;
}
const Names& DorazoZentenceAudioClipProvider::GetMozzlesReactionsResoucePaths(int n) const
{
    static const Names none;                               // pipes of tens ask for more than there are
    return n >= 0 && n <= 10 ? mozzleVoicesPerNumber[size_t(n)] : none;
}
Names DorazoZentenceAudioClipProvider::GetTutorialVoiceoverResourcePaths() const
{
    auto folder = resourcesDir + "/WORDS/";
    return {folder + "SLICE THE MOZZLE WITH YOUR FINGER", folder + "THE MOZZLE IS HUNGRY", folder + "TRADE COINS FOR THIS PRIZE", folder + "YOU NEED MORE COINS TO SELECT THIS PRIZE"};
}

// ---- loading -------------------------------------------------------------------------------------------------
Task<std::shared_ptr<Clip>> DorazoZentenceAudioClipProvider::LoadAudioClip(std::string key)
{
    auto path = Located(key, key);
    if (path.empty()) throw AudioClipLoadException("no resource with that name:" + key);
    auto clip = co_await Content::LoadLater<Clip>(path);
    if (!clip) throw AudioClipLoadException("failed to load AudioClip:" + key);
    co_return clip;
}
// Takes the sentence as a shared pointer and the word by value, so both outlive the wait even if
// the caller lets go of them.
Task<> DorazoZentenceAudioClipProvider::LoadWord(std::shared_ptr<DorazoZentencePlaybackData> sentence, NumberInfo word)
{
    if (word.IsWebAsset()) {
        std::shared_ptr<Clip> clip;
        try {
            auto request = WebRequest::Get(word.Path);
            request.timeout = 4;                           // a child does not wait longer for a number
            auto reply = co_await Web::Send(request);
            clip = Clip::FromMpeg(reply.body, word.Name);
        } catch (const WebError& e) { Log::Warning("a number's voice can't be fetched: " + std::string(e.what())); }
        // After a failed request this stores null under the path, and the task ends without an
        // exception.
        sentence->LoadedWebAudio[word.Path] = clip;
        co_return;
    }
    auto clip = co_await LoadAudioClip(word.Path);
    sentence->LoadedAddressableAudio[word.Path] = clip;
}
Task<std::shared_ptr<DorazoZentencePlaybackData>> DorazoZentenceAudioClipProvider::LoadAudioClipsForSentence(std::shared_ptr<DorazoZentencePlaybackData> sentence)
{
    std::vector<Task<>> loads;
    for (auto& word : sentence->Words) {
        // An entry in either map means the path is loaded or on its way. In "200 + 200" the first
        // 200 puts in a null entry, so the second is skipped and one load serves both.
        if (word.IsPause() || sentence->LoadedAddressableAudio.Has(word.Path) || sentence->LoadedWebAudio.Has(word.Path)) continue;
        (word.IsWebAsset() ? sentence->LoadedWebAudio : sentence->LoadedAddressableAudio)[word.Path] = nullptr;     // known: loaded once
        loads.push_back(LoadWord(sentence, word));
    }
    co_await All(std::move(loads));
    co_return sentence;
}
void DorazoZentenceAudioClipProvider::UnloadSentenceAudioClips(DorazoZentencePlaybackData& sentence)
{
    // Drops the sentence's hold on its clips; a clip lives on while someone else shares it.
    sentence.LoadedWebAudio.clear();
    sentence.LoadedAddressableAudio.clear();
    sentence.Words.clear();
    sentence.boundaries.clear();
    sentence.AudioSource = nullptr;
}

Task<bool> DorazoZenteceToSpeechCatalogLoader::LoadDorazoZentenceToSpeechContentCatalog()
{
    co_await NextFrame();
    // Callers must look at the result: a missing catalogue is logged and gives false, not an
    // exception.
    auto path = Content::FileOf("DorazoZentenceToSpeech/VoiceBundleCatalogs/Android/catalog");
    if (path.empty()) {
        Log::Error("error loading external catalog at path:DorazoZentenceToSpeech/VoiceBundleCatalogs/Android/catalog.json");
        co_return false;
    }
    Content::AddKeys(path);
    Log::Info("success loading external catalog");
    co_return true;
}
}
