/*
 * Keeps level pictures under unique names and builds an RN_Level from one on request. Load fills
 * the map from the resource folder, AddLevel settles clashing names, and GetLevel hands the
 * picture to CreateLevelFromTexture, which reads the level's bottom from the picture's name.
 */
#include "modes/runner/level/RunnerLevelBank.h"
#include "engine/base/Format.h"
#include "engine/content/Content.h"

namespace Veltrix::Duvorov::Core::Runner {
void RunnerLevelBank::Load()
{
    // Loading again would otherwise number every level as a double; levels added by hand are
    // dropped as well.
    levelMap.clear();
    for (auto& image : Content::InFolder<Picture>("RunnerLevels")) AddLevel(image->name, image);
}
bool RunnerLevelBank::Has(const std::string& name) const { return std::ranges::count(levelMap, name, [](auto& l) { return l.first; }) > 0; }
void RunnerLevelBank::AddLevel(const std::string& name, std::shared_ptr<Picture> image)
{
    auto key = name;
    // A second "Cave" becomes "Cave(1)", a third "Cave(2)".
    for (int n = 1; Has(key); ++n) key = name + "(" + std::to_string(n) + ")";
    levelMap.emplace_back(key, std::move(image));
}
std::string RunnerLevelBank::GetName(int index) const { return index >= 0 && index < GetNbrLevel() ? levelMap[size_t(index)].first : ""; }
std::shared_ptr<RN_Level> RunnerLevelBank::GetLevel(const std::string& name) const
{
    for (auto& [key, image] : levelMap) if (key == name) return CreateLevelFromTexture(image);
    return nullptr;
}
std::string RunnerLevelBank::ToString() const
{
    std::string all;
    for (auto& [name, image] : levelMap) all += name + "\n";
    return all;
}

// "Cave_-2" lies two units lower
static int BottomFrom(const std::string& name)
{
    auto at = name.rfind('_');
    if (at == name.npos) return 0;
    auto text = name.substr(at + 1);
    int bottom = 0;
    // The plus sign is taken off before the number is read: "Cave_+3" gives 3. "Cave_Big" throws,
    // while a name without an underscore gives 0.
    if (text.starts_with('+')) text.erase(0, 1);
    if (!ReadNumber(text, bottom)) throw Failure("the runner's level \"" + name + "\" doesn't end with its height");
    return bottom;
}
std::shared_ptr<RN_Level> RunnerLevelBank::CreateLevelFromTexture(const std::shared_ptr<Picture>& image)
{
    std::vector<Colour> cells;
    // Bytes become 0 to 1, the range of RN_Level's reference colours.
    for (auto p : image->Pixels()) cells.push_back(Colour{float(p.r), float(p.g), float(p.b), float(p.a)} * (1 / 255.0f));
    auto level = std::make_shared<RN_Level>();
    // Uses the picture's own name, not its key, so an added "(1)" can't spoil the height at the
    // end.
    level->LoadData_LL(cells, image->Width(), image->Height(), BottomFrom(image->name));
    level->m_TexLevel = image;
    return level;
}

void RunnerInstaller::InstallBindings(Container& container) { container.Bind<RunnerLevelBank, IInitializable>(std::make_shared<RunnerLevelBank>()); }
DESCRIBE(RunnerInstaller, ::Settings, IInstaller) {}
}
