#pragma once
#include <string>
#include <vector>

namespace Veltrix::Duvorov {
// Reports states that should not be, each once in a run
struct BugFix {
    static void ReportOnce(const std::string& id, const std::string& message);
    static void FailIf(bool condition, const std::string& message);
    template<class P> static void FailIfNull(const P& object, const std::string& message) { FailIf(!object, message); }
    static inline std::vector<std::string> m_ReportedIDs;
};
}
