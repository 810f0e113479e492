#include "cloud/storage/Metadata.h"
#include <stdexcept>

namespace Tamboro::CloudStorage {
DateTime MetadataHolderExtensions::GetLastModifiedDateTime(const IMetadataHolder& holder)
{
    auto* text = holder.Metadata().Find("last-modified");
    if (!text) throw std::out_of_range("there is no metadata \"last-modified\"");
    auto time = DateTime::Parse(*text);
    if (!time) throw std::invalid_argument("\"last-modified\" is no date");
    return *time;
}
}
