/*
 * Names the fields of a profile that are stored and read back, and builds the text of a refusal
 * about one.
 */
#include "cloud/profiles/Profile.h"
#include "engine/base/Format.h"
#include "engine/content/Types.h"

namespace Tamboro::Profiles {
ProfileException::ProfileException(const IProfile& profile, std::string_view format) : runtime_error(Format(format, profile.ToString())) {}
DESCRIBE(IProfileMetadata, Record) {}
DESCRIBE(Profile)
{
    FIELDS(id, nickname)
    MARKED(MixedClasses, data)
    AFTER_READING(OnAfterDeserialize)
}
}
