#pragma once
#include "engine/base/DateTime.h"
#include "engine/base/TextMap.h"

namespace Tamboro::CloudStorage {
using MetadataMap = TextMap<std::string>;
namespace Constants::MetadataField {
    constexpr const char *Identifier = "identifier",       // of a stored version: names what a write replaces
        *Md5Hash = "md5hash", *FileName = "filename", *AppVersion = "app_version", *DataFormatInt = "data_format_int", *DataGeneration = "data_generation", *ETag = "etag",
        *CreatedOn = "createdon", *LastModified = "last-modified", *ContentLength = "content-length", *ContentMD5 = "content-md5", *ContentType = "content-type";
    // Those that a store fills in: never sent, and its own win over what callers wrote there
    constexpr const char* Managed[] = {CreatedOn, LastModified, Identifier, Md5Hash, ETag, ContentMD5, ContentLength, FileName, ContentType};
    bool IsManaged(std::string_view key);
}
// What stands beside the bytes of a stored resource
struct IMetadataHolder {
    virtual ~IMetadataHolder() = default;
    virtual const MetadataMap& Metadata() const = 0;
};
// Each fails without its key, or if the value can't be read
namespace MetadataHolderExtensions {
    const std::string& Get(const IMetadataHolder& holder, const char* key);
    inline const std::string& GetIdentifier(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::Identifier); }
    inline const std::string& GetETag(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::ETag); }
    inline const std::string& GetMD5Hash(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::Md5Hash); }
    inline const std::string& GetContentLength(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::ContentLength); }
    inline const std::string& GetContentType(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::ContentType); }
    inline const std::string& GetLastModified(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::LastModified); }
    inline const std::string& GetCreatedOn(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::CreatedOn); }
    inline const std::string& GetFileName(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::FileName); }
    inline const std::string& GetContentMD5(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::ContentMD5); }
    std::string ToldMD5(const IMetadataHolder& holder);    // of the data, as the store tells it; "" where it doesn't
    inline const std::string& GetAppVersion(const IMetadataHolder& h) { return Get(h, Constants::MetadataField::AppVersion); }
    DateTime GetCreatedOnDateTime(const IMetadataHolder& holder);
    DateTime GetLastModifiedDateTime(const IMetadataHolder& holder);
    int GetDataFormatInt(const IMetadataHolder& holder);
    int DataGeneration(const IMetadataHolder& holder);
    MetadataMap GetUnmanagedMetadata(const IMetadataHolder& holder);   // what callers may send
    template<class T> T& CleanManagedMetadataFields(T& holder) { holder.metadata = GetUnmanagedMetadata(holder); return holder; }
}
}
