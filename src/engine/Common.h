#pragma once
// What nearly every file includes; compiled once
#include "engine/objects/Component.h"
#include "engine/base/Container.h"
#include "engine/base/Events.h"
#include "engine/base/Numbers.h"
#include "engine/objects/SceneObject.h"
#include "engine/base/Tasks.h"
#include "engine/content/Types.h"
#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>
