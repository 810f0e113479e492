#pragma once
#include "creatures/Neighbours.h"

namespace Veltrix::Duvorov {
// The goal of the tower game, as far as the first lesson uses it: it brings the pipe in and takes it away
struct IGoalBiggerZone : Neighbour<IGoalBiggerZone> {
    bool autorepop = true;                                 // the pipe comes back by itself
    int m_CurrentStep = 1;
    virtual void LaunchAnimationGoIn() = 0;
    virtual void LaunchAnimationGoOut() = 0;
};
}
