/*
 * Sets up the shared screen reader from the installer's settings as the manager is built, and
 * names those settings in the type descriptions.
 */
#include "account/accessibility/AccessibilityManager.h"
#include "engine/content/Types.h"

namespace Veltrix::Accessibility {
AccessibilityManager::AccessibilityManager(SceneObject* manager, bool useStub, bool isEnabled, bool isReaderEnabled, bool isTouchBlockerEnabled, bool saveEnabledState)
    : manager(manager), useStub(useStub), isTouchBlockerEnabled(isTouchBlockerEnabled)
{
    reader->BeginAnew();
    reader->readsAloud = isReaderEnabled;
    reader->stub = useStub;
    reader->savesEnabled = saveEnabledState;
    // A stub hides its scene object and returns before Enable, so isEnabled has no effect on the
    // reader here.
    if (useStub) {
        if (manager) manager->SetActive(false);
        return;
    }
    reader->blocksTouches = isTouchBlockerEnabled;
    reader->Enable(isEnabled, false);
}
DESCRIBE(AccessibilityInstaller::Settings) { FIELDS(useStub, isEnabled, isReaderEnabled, isTouchBlockerEnabled, saveEnabledState) }
DESCRIBE(AccessibilityInstaller, Component) { FIELDS(settings, manager) }
}
