#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
// Shrinks what is laid out for a view 10 units high until it fits into a narrow one
class FitsWidth : public Component {
    DESCRIBED(FitsWidth)
public:
    float m_Width = 6.4f;
    void Created() override { Frame(); }
    void Frame() override;
};
}
