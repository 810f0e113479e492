/*
 * Describes a scene field by its single stored member, the scene's name.
 */
#include "framework/scenes/SceneField.h"

namespace Veltrix::SceneFieldUtility {
DESCRIBE(SceneField) { FIELDS(sceneName) }
}
