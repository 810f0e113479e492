#pragma once
#include "foundation/records/IConfig.h"

namespace Veltrix::Duvorov {
// Turns a record into a configured scene object, found or made
template<class T> struct IFactory {
    virtual ~IFactory() = default;
    virtual T* FindOrInstantiate(const std::shared_ptr<IConfig>& config) = 0;      // null when nothing was found or built
};

// Picks the factory by the record's class: the very class first, then the earliest registered base
template<class T> class FactoryRegistry {
public:
    virtual ~FactoryRegistry() = default;
    template<class C> void RegisterFactory(std::shared_ptr<IFactory<T>> factory) { RegisterFactory(*Type::Of(typeid(C)), std::move(factory)); }
    void RegisterFactory(const Type& record, std::shared_ptr<IFactory<T>> factory)
    {
        for (auto& [type, f] : factories) if (type == &record) return;
        factories.emplace_back(&record, std::move(factory));
    }
    IFactory<T>* GetFactory(const Type& record) const
    {
        for (auto& [type, f] : factories) if (type == &record) return f.get();
        for (auto& [type, f] : factories) if (record.Is(*type)) return f.get();
        return nullptr;
    }
    T* FindOrInstantiate(const std::shared_ptr<IConfig>& config)
    {
        auto* type = config ? Type::Of(typeid(*config)) : nullptr;
        auto* factory = type ? GetFactory(*type) : nullptr;
        return factory ? factory->FindOrInstantiate(config) : nullptr;
    }
    template<class U> U* FindOrInstantiate(const std::shared_ptr<IConfig>& config) { return dynamic_cast<U*>(FindOrInstantiate(config)); }
private:
    std::vector<std::pair<const Type*, std::shared_ptr<IFactory<T>>>> factories;
};
}
