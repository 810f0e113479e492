#include "foundation/records/NumConfig.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(NumConfig::m_AllowMoveOnly)
namespace Utils::Save {
DESCRIBE(IConfig, Record) { FIELDS(PrefabName, RootObject, Position) }
DESCRIBE(IConfigurable) {}
DESCRIBE(NumConfig, IConfig) { FIELDS(NumT, Value, TenPower, Fold, SubValue, FullValue) }
}
}
