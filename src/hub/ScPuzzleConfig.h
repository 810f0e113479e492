#pragma once
#include "sandbox/toolbox/ToolBox.h"

namespace Veltrix::Duvorov::Core::Menus {
// How one level is set up: a picture's view, pipes, place and labels, or a runner level's speed
struct ScPuzzleConfig : IConfig {
    ScPuzzleConfig();
    ToolBoxConfig Tlbx, Tlbx2;
    float CamSize = 10;                                    // half the height of the view
    Vector3 CamPos{0, 10, -10};
    std::string PuzzleName;                                // of its template below "PuzzlePrefab/"
    Vector3 PuzzlePos{-8, 3, 0};
    float WrittenNmbr = 0, ColoredNmbr = 0, PtNmbr = 0, PtFace = 0, FaceNmbr = 0, FishNmbr = 0;     // shares of the pieces that show their number so
    bool Area = false;                                     // cut into patches
    float MaxSize = 19;                                    // the largest rod that a piece may want
    bool CamFit = false;                                   // the view may grow up to 50, else up to 8.5
    float m_Speed = 0;                                     // of a runner level
};
}
