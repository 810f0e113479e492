#pragma once
#include <functional>

namespace Veltrix::Duvorov {
// What the rooms remember of a child's play while the app runs begins anew with the next one:
// static const EachChildAnew places([] { MapLoader::m_Dico.clear(); });
struct EachChildAnew {
    explicit EachChildAnew(std::function<void()> forget);
    static void Begin();                                   // another child plays
};
}
