/*
 * Finds texts by table and key for the one selected locale and reads each table when it is first
 * asked for. The locale is settled at its first use, from the device or else as "en". SelectLocale
 * drops the tables read so far and then tells the followers, who fetch their texts again through
 * Find. A LocalizedString follows by telling its text at once and again at each such change.
 */
#include "family/localization/StringTables.h"
#include "engine/Engine.h"
#include "family/localization/TamboroFamilySystemLocaleSelector.h"
#include "framework/localization/TypeManagers.h"
#include <algorithm>
#include <map>

namespace Tamboro::Family::Localization {
using Nimbal::Glocalization::Plugin::LocalizationTextBundleDotPropertiesParser;
static const std::string folder = "Localization/Tables/";

static std::string selected;
static std::map<std::string, std::map<std::string, std::string>> tables;           // those of the chosen language that somebody asked for

RESETS(selected)
RESETS(tables)

std::vector<std::string> StringTables::AvailableLocales()
{
    std::vector<std::string> all;
    // The names of the TamboroFamily table's files decide which locales exist for all tables: a
    // path ending in "/pt-BR" gives "pt-BR".
    for (auto& path : Content::PathsIn(folder + "TamboroFamily")) all.push_back(path.substr(path.rfind('/') + 1));
    return all;
}
const std::string& StringTables::SelectedLocale()
{
    // Empty means not settled yet.
    if (selected.empty()) selected = TamboroFamilySystemLocaleSelector::GetStartupLocale(AvailableLocales()).value_or("en");
    return selected;
}
void StringTables::SelectLocale(const std::string& code)
{
    if (code == SelectedLocale()) return;
    // Thrown before anything changes, so the former locale and its tables stay in use.
    if (!std::ranges::count(AvailableLocales(), code)) throw std::invalid_argument("there are no texts in " + code);
    selected = code;
    // Must come before the event: followers call Find at once and would get the old language from
    // tables still kept.
    tables.clear();
    LocaleChanged()();
}
Event<>& StringTables::LocaleChanged() { static Event<> event; return event; }

static std::map<std::string, std::string> Read(const std::string& table)
{
    std::map<std::string, std::string> texts;
    auto bundle = LocalizationTextBundleDotPropertiesParser().Parse(folder + table + "/" + StringTables::SelectedLocale());
    // If a key comes twice, the later text wins.
    for (auto& entry : bundle->All()) texts[entry->Key()] = *entry->Object().As<std::string>();
    return texts;
}
std::optional<std::string> StringTables::Find(const std::string& table, const std::string& key, const Arguments& arguments)
{
    // Read runs before the assignment makes the entry, so if it throws, no empty table stays
    // behind and the next call tries again.
    if (!tables.contains(table)) tables[table] = Read(table);
    auto& texts = tables[table];
    auto found = texts.find(key);
    if (found == texts.end()) return std::nullopt;
    return arguments.empty() ? found->second : FormatWith(found->second, arguments);
}
Subscription LocalizedString::Follow(std::function<void(const std::string&)> tell) const
{
    tell(Text());
    // The handler holds a copy of the reference, so the original may go away. Arguments changed on
    // the original later don't reach it; that takes a new Follow.
    return StringTables::LocaleChanged() += [text = *this, tell] { tell(text.Text()); };
}
DESCRIBE(LocalizedString) { FIELDS(table, key) }
}
