/*
 * Gives a new level configuration its defaults, with both tool boxes anchored 0.14 apart in x, and
 * lists its fields for the engine.
 */
#include "hub/ScPuzzleConfig.h"

namespace Veltrix::Duvorov::Core::Menus {
ScPuzzleConfig::ScPuzzleConfig()
{
    PrefabName = RootObject = "";
    Tlbx.GUIAnchor = {0.92f, 1, 10};
    Tlbx2.GUIAnchor = {0.78f, 1, 10};
}
DESCRIBE(ScPuzzleConfig, IConfig)
{
    FIELDS(PrefabName, RootObject, Position, Tlbx, Tlbx2, CamSize, CamPos, PuzzleName, PuzzlePos)
    FIELDS(WrittenNmbr, ColoredNmbr, PtNmbr, PtFace, FaceNmbr, FishNmbr, Area, MaxSize, CamFit, m_Speed)
}
}
