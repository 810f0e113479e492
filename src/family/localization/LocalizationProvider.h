#pragma once
#include "family/localization/StringTables.h"

namespace Tamboro::Family::Localization {
struct ILocalizationProvider {
    virtual ~ILocalizationProvider() = default;
    virtual std::string LocalizeText(std::string key, Arguments arguments = {}) const = 0;     // empty for a key that the table lacks
    virtual Task<> Initialize() = 0;
};
// Texts of one string table
class LocalizationProvider : public Shared, public ILocalizationProvider {
public:
    explicit LocalizationProvider(std::string tableReference) : tableReference(std::move(tableReference)) {}
    std::string LocalizeText(std::string key, Arguments arguments = {}) const override { return StringTables::Find(tableReference, key, arguments).value_or(""); }
    Task<> Initialize() override;                          // reads the table, and fails without one
private:
    std::string tableReference;
};
}
