#pragma once
#include <functional>
#include <string>

namespace Tamboro::Family::Service {
// Long texts go to the log in pieces of 1,000 characters
struct LogSplitUtility { static void Log(const std::string& text, const std::function<void(std::string)>& log); };
}
