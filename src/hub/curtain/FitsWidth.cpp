/*
 * Scales its object to the view's width over m_Width, at most 1: aspect 0.5 gives 5 / 6.4, about
 * 0.78.
 */
#include "hub/curtain/FitsWidth.h"
#include "engine/drawing/Camera.h"

namespace Veltrix::Duvorov::Core::Menus::Puzzle {
void FitsWidth::Frame()
{
    auto* camera = Camera::Main();
    float size = camera ? std::min(1.0f, 10 * camera->Aspect() / m_Width) : 1;
    if (object().LocalScale().x != size) object().SetLocalScale({size, size, 1});
}
DESCRIBE(FitsWidth, Component) { FIELDS(m_Width) }
}
