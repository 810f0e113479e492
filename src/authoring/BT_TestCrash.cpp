#include "engine/objects/Component.h"
#include <stdexcept>

namespace Veltrix::Duvorov::Core {
// Shows what becomes of an error that nothing catches
class BT_TestCrash : public Component {
    DESCRIBED(BT_TestCrash)
public:
    void PointerDown() override { throw std::runtime_error("Test crash"); }
};
DESCRIBE(BT_TestCrash, Component) {}
}
