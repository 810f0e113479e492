/*
 * Keeps receptors in named groups and tells whether one group, or all of them, is solved. Groups
 * stay in the order in which they were created, and a receptor may stand in more than one. An
 * entry whose reference is null keeps its group unsolved until RemoveNullReference takes it out.
 * The factory at the end makes receptors from records and enters them in the container that the
 * scene's services share.
 */
#include "sandbox/receptors/ReceptorContainers.h"
#include "creatures/designs/DesignFactories.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
// The pointer leads into the store itself, so do not keep it while groups are added or removed.
ReceptorContainers::List* ReceptorContainers::Find(const std::string& group)
{
    for (auto& [name, list] : m_DReceptors) if (name == group) return &list;
    return nullptr;
}
// A group that exists already keeps its receptors.
void ReceptorContainers::CreateGroup(const std::string& group) { if (!Find(group)) m_DReceptors.emplace_back(group, List()); }
void ReceptorContainers::RegisterReceptor(const std::string& group, ReceptorBase* receptor)
{
    CreateGroup(group);
    // Cannot be null, as the line before has made the group if it was absent.
    auto& list = *Find(group);
    // Compared by pointer, so registering the same receptor twice in a group adds it once.
    if (std::ranges::find(list, receptor, &Ref<ReceptorBase>::get) == list.end()) list.emplace_back(receptor);
}
void ReceptorContainers::Initialize() { RegisterReceptor(FindAll<ReceptorBase>()); }

// ---- asked ------------------------------------------------------------------------------------------------
ReceptorContainers::Receptors ReceptorContainers::GetReceptors(const std::string& group) const
{
    Receptors all;
    // An unknown group gives an empty list; null entries are passed on as null.
    if (auto* list = Find(group)) for (auto& r : *list) all.push_back(r.get());
    return all;
}
std::vector<std::string> ReceptorContainers::ReceptorIsInGroups(const ReceptorBase* receptor) const
{
    std::vector<std::string> names;
    for (auto& [name, list] : m_DReceptors) if (std::ranges::find(list, receptor, &Ref<ReceptorBase>::get) != list.end()) names.push_back(name);
    return names;
}
std::vector<std::string> ReceptorContainers::GetLGroups() const
{
    std::vector<std::string> names;
    for (auto& [name, list] : m_DReceptors) names.push_back(name);
    return names;
}
bool ReceptorContainers::GroupIsValid(const std::string& group) const
{
    auto* list = Find(group);
    // The test for emptiness is needed because all_of is true for an empty list: a group without
    // receptors is not solved.
    return list && !list->empty() && std::ranges::all_of(*list, [](auto& r) { return r && r->IsValide(); });
}
// A group that was emptied but not removed counts too: with "Main" solved and a second group
// empty, the answer is false.
bool ReceptorContainers::AllIsValid() const { return !IsEmpty() && std::ranges::all_of(m_DReceptors, [&](auto& g) { return GroupIsValid(g.first); }); }
int ReceptorContainers::CountReceptors() const
{
    size_t count = 0;
    // Counts entries, so a receptor in two groups counts twice, and null ones are included.
    for (auto& [name, list] : m_DReceptors) count += list.size();
    return int(count);
}

// ---- taken out --------------------------------------------------------------------------------------------
void ReceptorContainers::RemoveReceptor(const std::string& group, const ReceptorBase* receptor)
{
    // The group stays, even when its last receptor goes.
    if (auto* list = Find(group)) std::erase_if(*list, [&](auto& r) { return r.get() == receptor; });
}
void ReceptorContainers::RemoveReceptor(const ReceptorBase* receptor) { for (auto& name : GetLGroups()) RemoveReceptor(name, receptor); }
// Keeps the name with an empty list, unlike RemoveGroup, which drops both.
void ReceptorContainers::CleanGroup(const std::string& group) { if (auto* list = Find(group)) list->clear(); }
void ReceptorContainers::RemoveGroup(const std::string& group) { std::erase_if(m_DReceptors, [&](auto& g) { return g.first == group; }); }
// Null is matched like any other pointer, so the ordinary removal does the work.
void ReceptorContainers::RemoveNullReference(const std::string& group) { RemoveReceptor(group, nullptr); }
void ReceptorContainers::RemoveNullReference() { RemoveReceptor(nullptr); }

// ---- made from records --------------------------------------------------------------------------------------
class FactoryReceptors : public IFactory<IConfigurable> {
public:
    FactoryReceptors(std::shared_ptr<ReceptorContainers> containers, Instantiator instantiator)
        : containers(std::move(containers)), instantiator(std::move(instantiator)) {}
    IConfigurable* FindOrInstantiate(const std::shared_ptr<IConfig>& config) override
    {
        auto record = std::dynamic_pointer_cast<ReceptorConfig>(config);
        bool isRod = record->RType == ReceptorBase::ReceptorType::ROD;
        // The kind is read from a record and may hold another number; it is refused before
        // anything is made.
        if (!isRod && record->RType != ReceptorBase::ReceptorType::BALL) {
            Log::Error("there is no receptor of kind " + std::to_string(int(record->RType)));
            return nullptr;
        }
        auto* made = Instantiate(isRod ? "Receptor/ReceptorRod" : "Receptor/ReceptorBall", instantiator);
        auto* receptor = made->Get<ReceptorBase>();
        receptor->Configure(config);
        // Comes after Configure, which fills m_Group from the record; no group name is passed
        // here.
        containers->RegisterReceptor({receptor});
        return receptor;
    }
private:
    std::shared_ptr<ReceptorContainers> containers;
    Instantiator instantiator;
};
// The scene's services get the containers together with the makers of its things
static const FactoryRDesign::Entry receptors(6, [](FactoryRDesign& registry, const Instantiator& services) {
    // Binding first ensures that Get below finds a container, and one bound earlier is kept with
    // its groups.
    services->BindIfNone(std::make_shared<ReceptorContainers>());
    registry.RegisterFactory<ReceptorConfig>(std::make_shared<FactoryReceptors>(services->Get<ReceptorContainers>(), services));
});
}
