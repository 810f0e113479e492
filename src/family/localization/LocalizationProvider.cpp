/*
 * Loads the provider's table ahead of the first text by looking up a key and dropping the result.
 */
#include "family/localization/LocalizationProvider.h"

namespace Tamboro::Family::Localization {
Task<> LocalizationProvider::Initialize()
{
    StringTables::Find(tableReference, "");
    co_return;
}
}
