#pragma once
#include "cloud/storage/Metadata.h"
#include "engine/base/Files.h"
#include <memory>

namespace Tamboro::Synchronization {
// One version of something that is kept in the cloud
struct ICommit : CloudStorage::IMetadataHolder {
    virtual const Bytes& Data() const = 0;
    virtual int CompareTo(const ICommit& other) const = 0; // 1: the other is newer; -1: this one is
    virtual bool Equals(const ICommit& other) const { return this == &other || (Data() == other.Data() && Metadata() == other.Metadata()); }
};
using AnyCommit = std::shared_ptr<ICommit>;

// The one last modified is the newer one
class Commit : public ICommit {
public:
    explicit Commit(TextMap<std::string> metadata) : metadata(std::move(metadata)) {}
    Commit(Bytes data, TextMap<std::string> metadata) : data(std::move(data)), metadata(std::move(metadata)) {}
    const Bytes& Data() const override { return data; }
    const TextMap<std::string>& Metadata() const override { return metadata; }
    int CompareTo(const ICommit& other) const override;
private:
    Bytes data;
    TextMap<std::string> metadata;
};
}
