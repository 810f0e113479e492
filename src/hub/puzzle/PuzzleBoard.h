#pragma once
#include "engine/drawing/Renderer.h"

namespace Veltrix::Duvorov::Core::PreSchool {
// The canvas that hangs behind a puzzle's pieces, with the shape of the wanted picture on it
class PuzzleBoard : public Component {
    DESCRIBED(PuzzleBoard)
public:
    Ref<MeshRenderer> m_Canvas, m_Rims, m_Places;          // each draws one picture many times
    float m_Edge = 0.7f;                                   // of the canvas's picture, around its repeated middle
    Ref<SceneObject> m_PegLeft, m_PegRight;                // hold it to its cords
    void Lay(const Picture& pattern, Vector2 corner);      // that of the lowest left cell, in the puzzle's own space
};
}
