/*
 * Puts the testers' choices back to their defaults and describes the fields of these settings.
 */
#include "family/core/TestSettings.h"

namespace Tamboro::Family::Testing {
void TestSettings::Reset()
{
    // Whatever isn't carried over here falls back to its default, and so will a new field.
    TestSettings fresh;
    fresh.path = path;
    fresh.name = name;
    fresh.amplitudeTestAPIKey = amplitudeTestAPIKey;
    fresh.sharedLoginJsonUsersList = sharedLoginJsonUsersList;
    fresh.tools = tools;
    *this = fresh;
}
DESCRIBE(TestSettings, ::Settings)
{
    FIELDS(TestEnvironment, freshStart, useTestAnalytics, amplitudeTestAPIKey, backendEnvironment, profileSystemInstallationSyncMode, sharedLoginJsonUsersList, tools, iosBrowserSettings, androidBrowserSettings)
}
}
