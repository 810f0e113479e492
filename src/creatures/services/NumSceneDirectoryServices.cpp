/*
 * Sets up what a block world shares and drives it: in a frame the actions advance first, then the
 * drawing priorities follow.
 */
#include "creatures/services/NumSceneDirectoryServices.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(NumSceneDirectoryServices::Instance)
RESETS(ScBase::Instance)

void NumSceneDirectoryServices::Created()
{
    Instance = this;
    actionManager.Start();
    // The empty deleter makes this pointer own nothing.
    instantiator = std::shared_ptr<Container>(&Services(), [](auto*) {});
    designFactory = std::make_shared<FactoryRDesign>(instantiator);
}
void NumSceneDirectoryServices::Frame()
{
    actionManager.Update();
    flashManager.UpdatePriority();
}
DESCRIBE(NumSceneDirectoryServices, Component) {}
}
