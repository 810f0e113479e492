/*
 * Tells which of two versions is newer by their last modification times: 1 if the other's is
 * later, -1 if this one's is, 0 if equal.
 */
#include "cloud/sync/Commit.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace Tamboro::Synchronization {
int Commit::CompareTo(const ICommit& other) const
{
    using CloudStorage::MetadataHolderExtensions::GetLastModifiedDateTime;
    auto remote = GetLastModifiedDateTime(other), local = GetLastModifiedDateTime(*this);
    Log::Info(Format("Comparing remote {0} and local {1}", remote.ToText(), local.ToText()));
    return local > remote ? -1 : local < remote ? 1 : 0;
}
}
