#include "foundation/records/NumConfig.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(NumConfig::m_AllowMoveOnly)
namespace Utils::Save {
DESCRIBE(IConfig, Record) {}                             // each record lists its members in its own order
DESCRIBE(IConfigurable) {}
DESCRIBE(NumConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, NumT, Value, TenPower, Fold, SubValue, FullValue) }
}
}
