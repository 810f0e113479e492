#pragma once
#include "engine/base/Events.h"
#include "engine/base/Format.h"
#include <optional>

// Texts by table and key in the one language that is chosen. A table is a folder of assets/Localization/Tables with a file for each language.
namespace Tamboro::Family::Localization {
using Arguments = std::vector<Argument>;

namespace StringTables {
    std::vector<std::string> AvailableLocales();           // "en", "pt-BR"
    const std::string& SelectedLocale();                   // the device's, until another is chosen
    void SelectLocale(const std::string& code);            // one that is available
    Event<>& LocaleChanged();
    std::optional<std::string> Find(const std::string& table, const std::string& key, const Arguments& arguments = {});
}

// Names a text; fields of components are such references
struct LocalizedString {
    std::string table = "TamboroFamily", key;
    Arguments arguments;                                   // set by code
    std::string Text() const { return StringTables::Find(table, key, arguments).value_or(""); }
    Subscription Follow(std::function<void(const std::string&)> tell) const;       // tells it now, and again in each new language
};
}
