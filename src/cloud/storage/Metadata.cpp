/*
 * Reads typed values out of a resource's metadata and separates the keys that a store manages from
 * those that callers may send. The date and number readers go through Get, so a missing key raises
 * out_of_range and an unreadable value invalid_argument, whereas ToldMD5 answers with an empty
 * text.
 */
#include "cloud/storage/Metadata.h"
#include "engine/base/Format.h"
#include <algorithm>
#include <stdexcept>

namespace Tamboro::CloudStorage {
// With a string_view on one side this compares characters, not pointers. Case counts: "ETag" isn't
// found, "etag" is.
bool Constants::MetadataField::IsManaged(std::string_view key) { return std::ranges::count(Managed, key) > 0; }
namespace MetadataHolderExtensions {
const std::string& Get(const IMetadataHolder& holder, const char* key)
{
    auto* text = holder.Metadata().Find(key);
    if (!text) throw std::out_of_range(std::string("there is no metadata \"") + key + "\"");
    return *text;
}
std::string ToldMD5(const IMetadataHolder& holder)
{
    // "content-md5" is asked first; if it is empty, "md5hash" may still answer.
    for (auto* key : {Constants::MetadataField::ContentMD5, Constants::MetadataField::Md5Hash})
        if (auto* told = holder.Metadata().Find(key); told && !told->empty()) return *told;
    return "";
}
static DateTime Date(const IMetadataHolder& holder, const char* key)
{
    auto time = DateTime::Parse(Get(holder, key));
    if (!time) throw std::invalid_argument(std::string("\"") + key + "\" is no date");
    return *time;
}
static int Number(const IMetadataHolder& holder, const char* key)
{
    int value;
    if (!ReadNumber(Get(holder, key), value)) throw std::invalid_argument(std::string("\"") + key + "\" is no number");
    return value;
}
DateTime GetCreatedOnDateTime(const IMetadataHolder& holder) { return Date(holder, Constants::MetadataField::CreatedOn); }
DateTime GetLastModifiedDateTime(const IMetadataHolder& holder) { return Date(holder, Constants::MetadataField::LastModified); }
int GetDataFormatInt(const IMetadataHolder& holder) { return Number(holder, Constants::MetadataField::DataFormatInt); }
int DataGeneration(const IMetadataHolder& holder) { return Number(holder, Constants::MetadataField::DataGeneration); }
MetadataMap GetUnmanagedMetadata(const IMetadataHolder& holder)
{
    // A copy is filtered, so the holder keeps its managed fields.
    auto map = holder.Metadata();
    std::erase_if(map.items, [](auto& entry) { return Constants::MetadataField::IsManaged(entry.first); });
    return map;
}
}
}
