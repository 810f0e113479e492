#pragma once
#include "family/events/AnalyticsIds.h"

namespace Tamboro::Family {
// Small buttons behind the gate: the film, a report of a problem, help. The last two only where an address is set.
class ParentTools : public Component {
    DESCRIBED(ParentTools)
public:
    Ref<Button> film, report;
    Ref<URLButton> help;
    void Start() override;
};
}
