#pragma once
// What nearly every file includes; compiled once
#include "Component.h"
#include "Container.h"
#include "Events.h"
#include "Numbers.h"
#include "SceneObject.h"
#include "Tasks.h"
#include "Types.h"
#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>
