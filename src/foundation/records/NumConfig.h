#pragma once
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov {
// The kinds of number creature; the factory of the same name makes them
enum class NumType : int { BLOC, BALL, BLOB };

namespace Utils::Save {
// One number creature: a rod stack or a ball chain
struct NumConfig : IConfig {
    NumType NumT = NumType::BLOC;
    int Value = 0;                                         // rods: of the top one; balls: the whole number
    int TenPower = 0;
    bool Fold = false;                                     // balls: folded into flame balls
    std::vector<int> SubValue;                             // rods: those below the top one, downward
    int FullValue = 0;                                     // the whole worth, for matching

    static inline bool m_AllowMoveOnly = false;            // every rod made from now on may only be moved
};
}
using Utils::Save::NumConfig;
}
