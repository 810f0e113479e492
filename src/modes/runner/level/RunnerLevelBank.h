#pragma once
#include "engine/base/Container.h"
#include "engine/content/Content.h"
#include "modes/runner/level/RN_Level.h"

namespace Veltrix::Duvorov::Core::Runner {
// Level pictures by name: those that ship in "RunnerLevels/", and what developers add. The levels that children choose are
// loaded by their path instead.
class RunnerLevelBank : public Shared, public IInitializable {
public:
    static constexpr const char *resourceFolder = "RunnerLevels/", *ftpFolder = "web/Runner/";
    void Initialize() override { Load(); }
    void Load();
    void AddLevel(const std::string& name, std::shared_ptr<Picture> image);        // a taken name gets "(1)", "(2)" ...
    int GetNbrLevel() const { return int(levelMap.size()); }
    std::string GetName(int index) const;                  // "" beyond the last
    std::shared_ptr<RN_Level> GetLevel(const std::string& name) const;             // built anew; null for an unknown name
    std::string ToString() const;
    static std::shared_ptr<RN_Level> CreateLevelFromTexture(const std::shared_ptr<Picture>& image);
private:
    std::vector<std::pair<std::string, std::shared_ptr<Picture>>> levelMap;        // in the order in which they came
    bool Has(const std::string& name) const;
};
struct RunnerInstaller : ::Settings, IInstaller { void InstallBindings(Container& container) override; };
}
