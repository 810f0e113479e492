/*
 * Turns the words of a sentence into a list of recorded pieces to be played one after another. A
 * word with a clip of its own stays whole; a number without one is split by the rules of its
 * language, and pieces without a clip are dropped. InitializeLanguage must finish first, since the
 * splitting depends on the language code and the lookup on the provider's lists. A piece's Option
 * tells whether it leads on to the next or how it ends.
 */
#include "speech/Decomposer.h"
#include "engine/base/Format.h"
#include "engine/base/Unicode.h"

namespace Nimbal::DorazoZentenceToSpeech {
using Words = std::vector<NumberInfo>;

const SupportedLanguage& DorazoZentenceDecomposer::SelectConfigForLanguage(const std::string& code)
{
    twoLetterISOLanguageName = code;
    for (auto& l : config->supportedLanguages) if (l.languageCode == code) return l;
    throw LanguageSupportException("no support for language:" + code + ". Check DorazoZentenceToSpeechConfig for supported languages");
}
struct Turn {                                              // of a language that loads: the one chosen last is the one that stays
    explicit Turn(bool& taken) : taken(taken) { taken = true; }
    ~Turn() { taken = false; }
    Turn(const Turn&) = delete;
    bool& taken;
};
Task<std::string> DorazoZentenceDecomposer::InitializeLanguage(Culture culture)
{
    while (isLoading) co_await NextFrame();
    // Nothing suspends between the loop's last test and this line, so of several calls waiting on
    // one thread a single one goes on.
    Turn turn(isLoading);
    currentLanguageConfig = SelectConfigForLanguage(culture.Language());
    initializationStatus = InitializationStatus::InitializationInProgress;
    bool inEnglish = false;
    try { co_await audioClipProvider->InitializeLanguage(culture); }
    catch (const InitializeLanguageException& e) { Log::Write(LogType::Exception, e.what()); inEnglish = true; }
    // The provider has turned to English by the time it throws, so config and code must follow, or
    // numbers would be split by another language's rules. The returned code is then "en".
    if (inEnglish) currentLanguageConfig = SelectConfigForLanguage("en");
    initializationStatus = InitializationStatus::Initialized;
    co_return twoLetterISOLanguageName;
}

std::vector<Words> DorazoZentenceDecomposer::DecomposeByWord(const std::vector<std::string>& sentence, Option ending)
{
    if (sentence.empty() && ending != Option::TIME) throw std::invalid_argument("a sentence without words");
    // One list per word, in order; a word that can't be spoken leaves an empty list, so positions
    // still match. For 3, +, 4 with the ending WIN the options are LIAISON, LIAISON, WIN; with
    // TIME every word gets TIME.
    std::vector<Words> all;
    for (size_t i = 0; i < sentence.size(); ++i)
        all.push_back(DecomposeWord({sentence[i], ending == Option::TIME || i + 1 == sentence.size() ? ending : Option::LIAISON}));
    return all;
}
Words DorazoZentenceDecomposer::DecomposeSentenceIntoNumberInfos(const std::vector<std::string>& sentence, Option ending)
{
    Words all;
    for (auto& word : DecomposeByWord(sentence, ending)) all.insert(all.end(), word.begin(), word.end());
    return all;
}
// Left out where there is no clip for it. A small number that leads on has quiet after it, which would part "12" from "thousand":
// inside a number it is the plain recording.
bool DorazoZentenceDecomposer::Piece(Words& to, const std::string& name, Option option, Option recorded, const std::string& form)
{
    // The clip is looked for under name plus form and the recorded option, but the piece keeps the
    // plain name and the option asked for. PlainInside for 1000 looks for "1000 MILLIER" and adds
    // it as "1000", BASE.
    NumberInfo w(name + form, recorded);
    if (!audioClipProvider->HasAudioClipForNumber(w, currentLanguageConfig)) return false;
    w.Name = name;
    w.Option = option;
    to.push_back(w);
    return true;
}
// "Mil duzentos", "cem mil": where leading on would say "mil e", "cento e", there is a plain recording without quiet after it, too
bool DorazoZentenceDecomposer::PlainInside(Words& to, int n) { return Piece(to, std::to_string(n), Option::BASE, Option::LIAISON, " MILLIER"); }
Words DorazoZentenceDecomposer::DecomposeWord(NumberInfo w)
{
    if (w.Option == Option::TIME) w.Name = ToUpperWithoutDiacritics(w.Name);
    int n = 0;
    bool isNumber = ReadNumber(w.Name, n);
    // Hundreds and thousands that lead on belong inside a number: "ciento", "cento e", and no quiet after them. Before another
    // word it is "cien", "cem", and a pause, or "200, 1200" would be heard as 200 200.
    NumberInfo whole = w;
    if (w.Option == Option::LIAISON && n >= 100) whole.Option = Option::BASE;
    if (audioClipProvider->HasAudioClipForNumber(whole, currentLanguageConfig)) {
        w.Path = whole.Path;
        return {w};
    }
    if (isNumber) {
        if (std::abs(long(n)) < 1000000) {
            if (twoLetterISOLanguageName == "zh") return DecomposeWord_zhcn(n, w.Option);
            return twoLetterISOLanguageName == "ja" ? DecomposeWord_ja(n, w.Option) : Thousands(n, w.Option);
        }
        Log::Error("no voice says " + w.Name + ": it is too large");       // a part of it would be a wrong number
    } else Log::Write(LogType::Exception, "Unknown sound (" + w.Name + ") in current language (" + twoLetterISOLanguageName + ")");
    return {};
}
Words DorazoZentenceDecomposer::DecomposeLocally(const NumberInfo& w)
{
    // A number from 101 up could otherwise get a web path as a whole. With the source switched for
    // this call, 250 can come out as "200", "50".
    auto language = std::exchange(currentLanguageConfig.assetsSource, LanguageAssetsSource::Resources);
    auto words = DecomposeWord({w.Name, w.Option});
    currentLanguageConfig.assetsSource = language;
    return words;
}
static std::string Text(int n) { return std::to_string(n); }
// LIAISON where more follows
static Option Leads(bool more) { return more ? Option::LIAISON : Option::BASE; }

// The count of thousands has a form of its own where one says "veintiún mil", "hunderteintausend"
void DorazoZentenceDecomposer::Count(Words& to, int count, Option option)
{
    // The fallback asks for the BASE recording even if the piece is LIAISON, as the word for
    // thousand follows at once.
    if (!Piece(to, Text(count) + " MILLIER", option)) Piece(to, Text(count), option, Option::BASE);
}
// "2 tysiące", but "5 tysięcy" and "12 tysięcy"
static bool TakesFew(const std::string& language, int count) { return language == "pl" && count % 10 >= 2 && count % 10 <= 4 && count / 10 % 10 != 1; }

Words DorazoZentenceDecomposer::Thousands(int n, Option ending)
{
    // In French, 345678 gives 300, 45, "1000 MILLIER", 600, 78. Parts that are zero are passed
    // over.
    Words all;
    auto& language = twoLetterISOLanguageName;
    bool portuguese = language == "pt", scandinavian = language == "nb" || language == "nn" || language == "da";
    int hundreds = n / 100 % 10 * 100, rest = n % 100, thousands = n / 1000 % 10;
    bool whole = n % 1000 == 0;
    if (n >= 10000) {
        int count = n / 1000 % 100, hundredThousands = n / 100000 % 10;
        // A round 100000 tries the plain "100 MILLIER" first, as the thousand follows directly;
        // 125000 leads on to 25 with the LIAISON recording of 100.
        if (hundredThousands && (count || !PlainInside(all, hundredThousands * 100))) Piece(all, Text(hundredThousands * 100), Leads(count != 0), Option::LIAISON);
        if (hundredThousands && count && scandinavian) Piece(all, "AND", Option::MATH);
        if (count) Count(all, count, Leads(!whole));
        // In Polish 22000 takes "2000 MILLIER", while 12000 and 25000 take "1000 MILLIER".
        Piece(all, TakesFew(language, count) ? "2000 MILLIER" : "1000 MILLIER", Leads(!whole));
        // Portuguese has "AND" here if just hundreds or just a rest follow: 12500 and 12045 get
        // it, 12345 doesn't.
        if (portuguese && !whole && (hundreds == 0 || rest == 0)) Piece(all, "AND", Option::MATH);
    } else if (thousands) {
        bool leads = !whole && (!portuguese || hundreds == 0 || rest == 0);
        // PlainInside has already added the piece when it returns true. Portuguese 1250 goes that
        // way, while 1200 takes the LIAISON recording of 1000.
        if (whole || leads || !PlainInside(all, thousands * 1000)) Piece(all, Text(thousands * 1000), Leads(leads));
    }
    // Swedish 150 starts with "100 CENTAINE", but 1150 has the ordinary "100".
    if (hundreds) Piece(all, language == "sv" && n <= 199 && hundreds == 100 ? "100 CENTAINE" : Text(hundreds), Leads(rest != 0));
    if (rest && n > 100 && scandinavian) Piece(all, "AND", Option::MATH);
    // The ending falls on this piece alone: 2500 closes with a BASE 500, whatever ending was asked
    // for.
    if (rest) Piece(all, Text(rest), ending);
    return all;
}
// Japanese counts in ten-thousands
Words DorazoZentenceDecomposer::DecomposeWord_ja(int n, Option ending)
{
    Words all;
    if (n >= 10000) {
        Piece(all, Text(n / 10000), Option::LIAISON, Option::BASE);
        Piece(all, "10000 MILLIER", Leads(n % 10000 != 0));
    }
    // Each turn cuts out one digit with its place value, and a zero digit adds nothing: 123456
    // gives 12, "10000 MILLIER", 3000, 400, 56.
    for (int place : {1000, 100}) if (int part = n % (place * 10) / place * place) Piece(all, Text(part), Leads(n % place != 0));
    if (n % 100) Piece(all, Text(n % 100), ending);
    return all;
}
Words DorazoZentenceDecomposer::DecomposeWord_zhcn(int n, Option ending)
{
    Words all;
    int hundreds = n / 100 % 10 * 100, thousands = n / 1000 % 10 * 1000, tenThousands = n / 10000 % 10 * 10000, more = n / 100000 % 10, rest = n % 100;
    if (n >= 10000) {
        if (more) {
            // With six digits the ten-thousands are counted: 120345 gives 12, "10000 MILLIER", 0,
            // 300, 45. With five there is one clip for them, such as "20000".
            Piece(all, Text((more * 100000 + tenThousands) / 10000), Option::LIAISON, Option::BASE);
            Piece(all, "10000 MILLIER", Leads(n % 10000 != 0));
        } else Piece(all, Text(tenThousands), Leads(n % 10000 != 0));
    }
    if (thousands) Piece(all, Text(thousands), Leads(n % 1000 != 0));
    else if (n >= 10000 && n % 1000 != 0) Piece(all, "0", Option::LIAISON, Option::BASE);
    // A gap is spoken as one "0": 1005 gives 1000, 0, 5. The test of thousands below keeps 10005
    // from getting a second zero after the one added above.
    if (hundreds) Piece(all, Text(hundreds), Leads(rest != 0));
    else if (n >= 1000 && thousands && rest != 0) Piece(all, "0", Option::LIAISON, Option::BASE);
    if (hundreds && rest > 0 && rest < 10) Piece(all, "0", Option::LIAISON, Option::BASE);         // 101: else it is heard as 110
    if (n > 100 && rest >= 10 && rest < 20) Piece(all, "1", Option::LIAISON, Option::BASE);        // alone it is "ten", here "one ten"
    if (rest) Piece(all, Text(rest), ending);
    return all;
}
std::string DorazoZentenceDecomposer::ToUpperWithoutDiacritics(const std::string& text)
{
    std::string plain;
    // FormD splits "é" into "e" and a mark of category Mn, which is dropped; punctuation of
    // category Po becomes an underscore. So "été" gives "ETE" and "o'clock" gives "O_CLOCK", while
    // "ø" doesn't decompose and ends as "Ø".
    for (char32_t c : Unicode::Characters(Unicode::FormD(text))) {
        auto category = Unicode::Category(c);
        if (category != "Mn") plain += category == "Po" ? "_" : Unicode::From(c);
    }
    return Unicode::FormC(Unicode::Upper(plain));
}

static std::string OptionName(Option o) { return EnumName(KindOf<Option>(), int(o)); }
template<class L, class F> static std::string Joined(const L& list, const char* between, F f)
{
    std::string s;
    for (auto& w : list) s += (s.empty() ? "" : between) + f(w);
    return s;
}
std::string DorazoZentenceDecomposer::DumpOperation(const std::vector<std::string>& words) { return "{" + Joined(words, ",", [](auto& w) { return "\"" + w + "\""; }) + "}"; }
std::string DorazoZentenceDecomposer::DumpNumberInfoListAsPaths(const Words& words) { return "{" + Joined(words, ",", [](auto& w) { return "\"" + w.Path + "\""; }) + "}"; }
std::string DorazoZentenceDecomposer::DumpNumberInfoListAsNameAndOption(const Words& words) { return Joined(words, "", [](auto& w) { return w.Name + "(" + OptionName(w.Option) + ") | "; }); }
std::string DorazoZentenceDecomposer::DumpNumberInfoListAsCode(const Words& words)
{
    // The result is C# source for the same list; paths and pause lengths are not in it.
    return "new List<NumberInfo>(){" + Joined(words, ",", [](auto& w) { return "\nnew NumberInfo(\"" + w.Name + "\", NbrSoundMgr.Option." + OptionName(w.Option) + ")"; }) + "}";
}
}
