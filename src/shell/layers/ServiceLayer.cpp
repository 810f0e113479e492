/*
 * Keeps the table of binding functions, one for each service layer, and runs the chosen one on a
 * container.
 */
#include "shell/layers/ServiceLayer.h"
#include "engine/Engine.h"

namespace Veltrix::Duvorov {
RESETS(AppContextLayerHelper::implementation)

std::map<ServiceLayer, ServiceLayers::Binder>& ServiceLayers::Binders()
{
    // Built at first use, so static entries elsewhere can register in whatever order they are
    // initialised.
    static std::map<ServiceLayer, Binder> all;
    return all;
}
void ServiceLayers::Bind(ServiceLayer layer, Container& container)
{
    auto bind = Binders().find(layer);
    if (bind == Binders().end()) throw std::out_of_range("there is no service layer " + std::to_string(int(layer)));
    bind->second(container);
}
}
