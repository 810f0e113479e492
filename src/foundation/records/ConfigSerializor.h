/*
 * Declares the way between a scene and its stored form, as an interface and its implementation.
 * Objects are registered first and then dumped in that order, or Serialize and SerializeScene do
 * both in one call. Reading goes through the registry given to the constructor and leaves the
 * registered list alone.
 */
#pragma once
#include "foundation/records/FactoryRegistry.h"
#include "framework/persistence/Serializers.h"

namespace Veltrix::Duvorov {
using Configs = std::vector<std::shared_ptr<IConfig>>;
using Configurables = std::vector<IConfigurable*>;

struct IConfigSerializor {
    virtual ~IConfigSerializor() = default;
    virtual std::string SerializeScene(const std::vector<std::string>& namesToSkip = {}) = 0;
    virtual Configs Dump() = 0;
    virtual Configurables Populate(const Configs& records) = 0;
    virtual std::optional<Configurables> Populate(const std::string& text) = 0;    // none for a stored null
};
// Writes a scene down as records, and builds it again from them
class ConfigSerializor : public IConfigSerializor {
public:
    // Populate uses the registry without a test for null, so it has to be set by then.
    explicit ConfigSerializor(std::shared_ptr<FactoryRegistry<IConfigurable>> registry) : registry(std::move(registry)) {}
    void RegisterConfigurable(const SceneObject& o);       // with all below it that is active
    void RegisterConfigurable(const Configurables& all);
    // Adds to what is registered already; Clear is up to the caller.
    void RegisterAllConfigurable() { RegisterConfigurable(GetSceneConfigurable()); }
    void Clear() { registered.clear(); }
    Configs Dump() override;
    // Drops earlier registrations and leaves the given objects registered afterwards.
    std::string Serialize(const Configurables& all);
    std::string SerializeScene(const std::vector<std::string>& namesToSkip) override;
    Configurables Populate(const Configs& records) override;
    std::optional<Configurables> Populate(const std::string& text) override;
    static Configurables GetSceneConfigurable(const std::vector<std::string>& only = {}, const std::vector<std::string>& skip = {});
private:
    std::string Write();
    std::vector<Ref<IConfigurable>> registered;            // in order, each once
    std::shared_ptr<FactoryRegistry<IConfigurable>> registry;
    Nimbal::Persistence::JsonSerializor serializer;
};
}
