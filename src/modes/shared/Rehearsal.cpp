/*
 * Switches the cast on and, after three calls of Frame, off again; another Begin restarts the
 * count.
 */
#include "modes/shared/Rehearsal.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(Rehearsal::Instance)

void Rehearsal::Begin()
{
    if (m_Cast) m_Cast->SetActive(true);
    frames = 3;
}
void Rehearsal::Frame() { if (frames > 0 && --frames == 0 && m_Cast) m_Cast->SetActive(false); }
DESCRIBE(Rehearsal, Component) { FIELDS(m_Cast) }
}
