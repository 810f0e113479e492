#include "creatures/services/NumSceneDirectoryServices.h"
#include "creatures/NumFactory.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(NumSceneDirectoryServices::Instance)
RESETS(ScBase::Instance)

void NumSceneDirectoryServices::Created()
{
    Instance = this;
    actionManager.Start();
    designFactory = std::make_shared<FactoryRegistry<IConfigurable>>();
    designFactory->RegisterFactory<NumConfig>(std::shared_ptr<IFactory<IConfigurable>>(&NumFactory::Instance(), [](auto*) {}));
}
void NumSceneDirectoryServices::Frame()
{
    actionManager.Update();
    flashManager.UpdatePriority();
}
DESCRIBE(NumSceneDirectoryServices, Component) {}
}
