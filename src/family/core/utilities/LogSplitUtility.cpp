/*
 * Hands a long text to the log function piece by piece, in order: 2,500 characters make pieces of
 * 1,000, 1,000 and 500.
 */
#include "family/core/utilities/LogSplitUtility.h"
#include "engine/base/Unicode.h"

namespace Tamboro::Family::Service {
void LogSplitUtility::Log(const std::string& text, const std::function<void(std::string)>& log)
{
    constexpr size_t piece = 1000;
    size_t length = Unicode::Length(text);
    // An empty text also leaves here, in one call; the loop below would not log it at all.
    if (length <= piece) return log(text);
    for (size_t at = 0; at < length; at += piece) log(Unicode::Cut(text, at, piece));
}
}
