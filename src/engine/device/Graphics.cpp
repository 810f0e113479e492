/*
 * Gathers what GL and SDL tell of the graphics chip as pairs of field name and text.
 */
#include "engine/device/Graphics.h"
#include "engine/device/Device.h"
#include <SDL.h>

namespace Device {
static std::string Told(unsigned what)
{
    using GetString = const unsigned char* (*)(unsigned);
    // glGetString answers only with a current context. No context, no function or a null answer
    // all end as an empty text.
    auto get = SDL_GL_GetCurrentContext() ? reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString")) : nullptr;
    auto* text = get ? get(what) : nullptr;
    return text ? reinterpret_cast<const char*>(text) : "";
}
std::vector<std::pair<std::string, std::string>> GraphicsFacts()
{
    constexpr unsigned vendor = 0x1F00, renderer = 0x1F01, version = 0x1F02;      // GL's numbers; it has none for the memory
    return {{"graphicsMemorySize", "0"}, {"graphicsDeviceName", Told(renderer)}, {"graphicsDeviceVendor", Told(vendor)}, {"graphicsDeviceVersion", Told(version)}, {"graphicsDeviceType", Graphics()}};
}
}
