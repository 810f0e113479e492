#pragma once
#include "engine/objects/SceneObject.h"

namespace Veltrix::Duvorov {
// The creatures live below the object "World"
namespace WorldContent {
    inline SceneObject* Root() { return Find("World"); }
    template<class T> std::vector<T*> All()                            // active ones, oldest first
    {
        auto* world = Root();
        std::vector<T*> all;
        if (world) for (auto* c : ComponentsThatAre<T>()) if (c->object().IsActiveInTree() && c->object().IsBelow(*world)) all.push_back(static_cast<T*>(c));
        return all;
    }
}
}
