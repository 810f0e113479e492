#pragma once
#include "engine/base/Container.h"
#include "sandbox/receptors/ReceptorBase.h"

namespace Veltrix::Duvorov::Core::Furniture::Receptor {
// The receptors of a scene in named groups, and whether its goal is reached. Ask the scene's services for it.
class ReceptorContainers : public Shared, public IInitializable {
public:
    using Receptors = std::vector<ReceptorBase*>;
    void CreateGroup(const std::string& group);
    void RegisterReceptor(const Receptors& receptors) { for (auto* r : receptors) RegisterReceptor_LL(r); }
    void RegisterReceptor_LL(ReceptorBase* receptor) { RegisterReceptor(receptor->Group(), receptor); }
    void RegisterReceptor(const std::string& group, ReceptorBase* receptor);
    Receptors GetReceptors(const std::string& group) const;
    std::vector<std::string> ReceptorIsInGroups(const ReceptorBase* receptor) const;
    std::vector<std::string> GetLGroups() const;
    void RemoveReceptor(const std::string& group, const ReceptorBase* receptor);
    void RemoveReceptor(const ReceptorBase* receptor);
    void CleanGroup(const std::string& group);
    void RemoveGroup(const std::string& group);
    void ClearAll() { m_DReceptors.clear(); }
    bool GroupIsValid(const std::string& group) const;
    bool AllIsValid() const;                               // never for a scene or a group without receptors
    bool IsEmpty() const { return CountReceptors() == 0; }
    int CountReceptors() const;
    void RemoveNullReference(const std::string& group);
    void RemoveNullReference();

    void Initialize() override;                            // takes in those that the scene has from the start
private:
    using List = std::vector<Ref<ReceptorBase>>;
    List* Find(const std::string& group);
    const List* Find(const std::string& group) const { return const_cast<ReceptorContainers*>(this)->Find(group); }
    std::vector<std::pair<std::string, List>> m_DReceptors;        // in the order in which groups were made
};
}
