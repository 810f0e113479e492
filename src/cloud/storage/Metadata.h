#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/TextMap.h"

namespace Tamboro::CloudStorage {
// What stands beside the bytes of a stored resource
struct IMetadataHolder {
    virtual ~IMetadataHolder() = default;
    virtual const TextMap<std::string>& Metadata() const = 0;
};
namespace MetadataHolderExtensions {
    DateTime GetLastModifiedDateTime(const IMetadataHolder& holder);   // fails without one
}
}
