/*
 * Finds or makes an object for a record, places it, and describes it as a record again. The
 * factory calls Configure, which passes to the virtual Config_LL, so a derived prop can add its
 * own fields to the shared ones. The parent's name is kept in m_RootObjName, which records fill,
 * GoBelowItsRoot reads and GetConfig_LL refreshes.
 */
#include "sandbox/props/Props.h"
#include "creatures/designs/DesignFactories.h"

namespace Veltrix::Duvorov::Core::Furniture {
void Props::GoBelowItsRoot() { if (auto* root = m_RootObjName.empty() ? nullptr : Find(m_RootObjName)) object().SetParent(root); }
// A second try, for a root that could not be found yet when the record was applied.
void Props::Start() { GoBelowItsRoot(); }
bool Props::CanConfig_LL(const IConfig* config) const { return dynamic_cast<const PropsConfig*>(config); }
void Props::Config_LL(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<PropsConfig>(config);
    if (!record) return;
    // A record without a root keeps the name that was set before.
    if (!record->RootObject.value_or("").empty()) {
        m_RootObjName = *record->RootObject;
        GoBelowItsRoot();
    }
    object().SetName(record->PrefabName.value_or(""));
    object().SetPosition(record->Position);
    m_UniqueInstance = record->UniqueInstance;
}
std::shared_ptr<IConfig> Props::GetConfig_LL() const
{
    auto record = std::make_shared<PropsConfig>();
    record->PrefabName = WithoutClone(object().Name());
    record->Position = object().Position();
    // Without a parent the record keeps its empty root and the stored name stays as it is.
    if (auto* parent = object().Parent()) record->RootObject = m_RootObjName = parent->Name();
    record->UniqueInstance = m_UniqueInstance;
    return record;
}

class FactoryProps : public IFactory<IConfigurable> {
public:
    explicit FactoryProps(Instantiator instantiator) : instantiator(std::move(instantiator)) {}
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        auto record = std::dynamic_pointer_cast<PropsConfig>(config);
        auto name = record->PrefabName.value_or("");
        // With UniqueInstance set, a second record named "Gramophone" moves the first object and
        // makes no other. An object of that name without Props is not reused.
        auto* there = record->UniqueInstance ? Find(name) : nullptr;
        auto* props = there ? there->Get<Props>() : nullptr;
        if (!props) {
            auto* made = Instantiate("Prefab/" + name, instantiator);
            // Exactly the record's name, since that is what the search above looks for next time.
            made->SetName(name);
            props = made->Get<Props>();
        }
        if (props) props->Configure(config);
        return props;
    }
private:
    Instantiator instantiator;
};
static const FactoryRDesign::Entry props(5, [](FactoryRDesign& registry, const Instantiator& services) {
    registry.RegisterFactory<PropsConfig>(std::make_shared<FactoryProps>(services));
});
DESCRIBE(PropsConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, UniqueInstance) }
DESCRIBE(Props, Component, IConfigurable) { FIELDS(m_Render, m_UniqueInstance, m_RootObjName) }
}
