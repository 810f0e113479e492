#pragma once
#include "engine/content/Content.h"
#include "foundation/records/FactoryRegistry.h"
#include <map>

namespace Veltrix::Duvorov {
using Instantiator = std::shared_ptr<Container>;           // whose services new things get; none: plainly made

// Things from a template, configured by their record. Names are looked up among the shipped keys only.
class FactoryPrefabGo : public IFactory<SceneObject> {
public:
    explicit FactoryPrefabGo(Instantiator instantiator = nullptr, std::string name = "") : instantiator(std::move(instantiator)), name(std::move(name)) {}
    SceneObject* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override;
private:
    Instantiator instantiator;
    std::string name;                                      // else the record's
};
class FactoryPrefab : public IFactory<IConfigurable> {
public:
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override;
};
class FactoryAccessories : public IFactory<IConfigurable> {
public:
    explicit FactoryAccessories(Instantiator instantiator, std::string folder = "AccessoiresMozzles") : instantiator(std::move(instantiator)), folder(std::move(folder)) {}
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override;
private:
    Instantiator instantiator;
    std::string folder;
};
// The one that the scene holds
template<class T> class FactoryFindAndConfigure : public IFactory<IConfigurable> {
public:
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        auto* found = dynamic_cast<IConfigurable*>(FindFirst<T>());
        if (found) found->Configure(config);
        return found;
    }
};
SceneObject* Instantiate(const std::string& path, const Instantiator& instantiator);       // fails for an unknown path

// Builds every kind of thing that a designed scene has. Rooms add theirs at its place: among base classes the first wins.
class FactoryRDesign : public FactoryRegistry<IConfigurable> {
public:
    using Maker = std::function<void(FactoryRDesign&, const Instantiator&)>;
    using Makers = std::map<int, Maker>;
    explicit FactoryRDesign(Instantiator instantiator, const Makers& instead = {});        // of those at the same places; none: nothing
    struct Entry { Entry(int place, Maker maker) { All()[place] = std::move(maker); } };
private:
    static Makers& All();
};
}
