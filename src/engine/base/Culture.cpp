/*
 * Names languages and regions with the help of ICU's locale data. The set of known names is built
 * once from ICU's list, and Named and OfDevice check against it; Parent does not. The device's
 * culture comes from the name set by SetLanguageOfDevice or else from the environment, and
 * LanguageOfDevice maps it to the enum.
 */
#include "engine/base/Culture.h"
#include "engine/content/Types.h"
#include <algorithm>
#include <cstdlib>
#include <memory>
#include <set>
#include <stdexcept>
#include <unicode/coll.h>
#include <unicode/locid.h>
#include <unicode/unistr.h>

static std::string device;

static std::string NameOf(const icu::Locale& l)
{
    std::string name = l.getLanguage();
    if (*l.getScript()) name += std::string("-") + l.getScript();
    if (*l.getCountry()) name += std::string("-") + l.getCountry();
    return name;
}
static const std::set<std::string>& Known()
{
    static const auto known = [] {
        std::set<std::string> all;
        int32_t count = 0;
        auto* locales = icu::Locale::getAvailableLocales(count);
        for (int i = 0; i < count; ++i) {
            all.insert(NameOf(locales[i]));
            // Written without the script where that goes without saying: "zh-CN"
            if (*locales[i].getScript() && *locales[i].getCountry()) all.insert(std::string(locales[i].getLanguage()) + "-" + locales[i].getCountry());
        }
        return all;
    }();
    return known;
}
// The spelling must match exactly: "fr-BE" is found, "fr_BE" or "fr-be" is not.
bool Culture::Exists(std::string_view name) { return Known().contains(std::string(name)); }
Culture Culture::Named(std::string_view name)
{
    if (!Exists(name)) throw std::invalid_argument("there is no culture \"" + std::string(name) + "\"");
    Culture c;
    c.name = name;
    return c;
}
std::vector<std::string> Culture::All() { return {Known().begin(), Known().end()}; }
Culture Culture::OfDevice()
{
    std::string name = device;
    // The first variable that is set and not empty wins.
    if (name.empty()) for (auto* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) if (auto* v = std::getenv(variable); v && *v) { name = v; break; }
    // "fr_BE.UTF-8" becomes "fr_BE" here and "fr-BE" on the next line. If that is unknown, "fr" is
    // tried. "C" matches nothing and ends as "en-US", which ICU's list must hold, or Named throws.
    name = name.substr(0, name.find_first_of(".@"));
    std::replace(name.begin(), name.end(), '_', '-');
    if (!Exists(name)) name = name.substr(0, name.find('-'));
    return Named(Exists(name) ? name : "en-US");
}
std::string Culture::Language() const { return name.substr(0, name.find('-')); }
std::string Culture::Region() const { return icu::Locale(name.c_str()).getCountry(); }
static std::string Text(const icu::UnicodeString& u) { std::string s; return u.toUTF8String(s); }
static std::string Shown(const std::string& name, const icu::Locale& in)
{
    icu::UnicodeString u;
    return Text(icu::Locale::createCanonical(name.c_str()).getDisplayName(in, u));
}
std::string Culture::RegionName() const
{
    icu::UnicodeString u;
    // The culture's own language is used for the text too, so "fr-BE" gives "Belgique" and not
    // "Belgium".
    auto own = icu::Locale::createCanonical(name.c_str());
    return Text(own.getDisplayCountry(own, u));
}
std::string Culture::EnglishName() const { return Shown(name, icu::Locale::getEnglish()); }
Culture Culture::Parent() const
{
    Culture c;
    // Takes off one part at a time: "zh-Hans-CN", "zh-Hans", "zh", then the empty culture.
    if (auto dash = name.rfind('-'); dash != name.npos) c.name = name.substr(0, dash);
    return c;
}
void Culture::Sort(std::vector<std::string>& names) const
{
    UErrorCode e = U_ZERO_ERROR;
    std::unique_ptr<icu::Collator> order(icu::Collator::createInstance(icu::Locale::createCanonical(name.c_str()), e));
    std::stable_sort(names.begin(), names.end(), [&](auto& a, auto& b) { UErrorCode e = U_ZERO_ERROR; return order->compareUTF8(a, b, e) == UCOL_LESS; });
}

void SetLanguageOfDevice(std::string_view name) { device = name; }
DeviceLanguage LanguageOfDevice()
{
    using L = DeviceLanguage;
    auto c = Culture::OfDevice();
    auto code = c.Language();
    // Bare "zh" leaves the script open. Otherwise the script Hant or the region TW or HK means
    // traditional, and the rest, such as "zh-CN", simplified.
    if (code == "zh") return c.Name() == "zh" ? L::Chinese : c.Name().find("Hant") != std::string::npos || c.Region() == "TW" || c.Region() == "HK" ? L::ChineseTraditional : L::ChineseSimplified;
    // ICU's English names for these two are longer than "Norwegian", so the lookup by name below
    // would miss them.
    if (code == "nb" || code == "nn") return L::Norwegian;
    icu::UnicodeString u;
    // The English name is looked up among the enum's names: "fr" gives "French". A language
    // without an entry becomes Unknown.
    return L(EnumValue(KindOf<L>(), Text(icu::Locale(code.c_str()).getDisplayLanguage(icu::Locale::getEnglish(), u))).value_or(int(L::Unknown)));
}
