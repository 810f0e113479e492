/*
 * Copies the account server's settings so that changing the copy leaves the source alone.
 */
#include "account/backend/BackendSettings.h"
#include "engine/content/Types.h"

namespace Veltrix::AccountServices::Backend {
std::shared_ptr<BackendSettings> BackendSettings::Clone() const
{
    auto copy = std::make_shared<BackendSettings>(*this);
    // The copy above still shares this pointer, so what it points to is cloned too; null stays
    // null.
    if (oauthSettings) copy->oauthSettings = oauthSettings->Clone();
    return copy;
}
DESCRIBE(BackendSettings) { FIELDS(host, oauthSettings) }
}
