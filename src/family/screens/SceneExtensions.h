/*
 * Tells the family's own scenes from all others by their exact name, case included: a scene
 * missing from this list counts as not the family's.
 */
#pragma once
#include "engine/objects/Scenes.h"
#include <algorithm>
#include <array>

namespace Tamboro::Family::SceneExtensions {
constexpr std::array<std::string_view, 6> tamboroFamilyScenes{"TamboroFamilyIntro", "TamboroFamilyGameMenu", "TamboroFamilyQuickGameMenu", "TamboroFamilyAppsHub", "TamboroFamilyLoginMenu",
                                                              "TamboroFamilyTestConfiguration"};
inline bool IsTamboroFamilyScene(const Scene& scene) { return std::ranges::count(tamboroFamilyScenes, scene.name) > 0; }
}
