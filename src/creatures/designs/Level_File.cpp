/*
 * Saves the scene as a list of records and rebuilds it from them. Keepers registered by place do
 * both halves: GetWorld empties the current level and lets each keeper append what it finds, while
 * SetWorld offers the elements to each keeper, which has to pass over types that aren't its own.
 * Sauvegarder writes the level as it stands and Charger replaces it, so GetWorld goes before the
 * one and SetWorld after the other.
 */
#include "creatures/designs/Level_File.h"
#include "creatures/NumFactory.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"

namespace Veltrix::Duvorov {
using namespace Core::Menus::Teacher;
RESETS(Level_File::m_Level)

Nimbal::Persistence::DataPersistence& DataPersistenceExtension::Store()
{
    static std::shared_ptr<Nimbal::Persistence::DataPersistence> store;
    // When the reset runs the store is dropped, and the next call makes a new one.
    static const StaticReset forget([]() -> std::function<void()> { return [] { store = nullptr; }; });
    if (!store) store = std::make_shared<Nimbal::Persistence::DataPersistence>("Nimbal_DATA/");
    return *store;
}
std::map<int, Level_File::Keeper>& Level_File::Keepers() { static std::map<int, Keeper> all; return all; }
void Level_File::GetWorld()
{
    m_Level->m_LElement.clear();
    for (auto& [place, keeper] : Keepers()) keeper.get(*m_Level);
}
// Keepers form the outer loop, so what a lower place knows is made first. The scene isn't emptied
// here: a second call puts a second copy of each rod.
void Level_File::SetWorld() { for (auto& [place, keeper] : Keepers()) for (auto& element : m_Level->m_LElement) if (element) keeper.set(*element); }
std::string Level_File::Serialize(const File_Level& level) { return ToJson(level, JsonForm::Typed); }
std::shared_ptr<File_Level> Level_File::Deserialize(const std::string& text)
{
    auto level = std::make_shared<File_Level>();
    FillFromJson(*level, text, JsonForm::Typed);
    return level;
}
void Level_File::Sauvegarder(const std::string& name) { DataPersistenceExtension::SaveData(name + ".xml", Serialize(*m_Level)); }
std::shared_ptr<File_Level> Level_File::Charger(const std::string& name) { return m_Level = Deserialize(DataPersistenceExtension::LoadData(name + ".xml")); }

// Its joints are forgotten: a stack comes back as rods that stand on each other. Who leaves in the middle of a merge finds the sum.
static const Level_File::Entry rods(1, {
    [](File_Level& level) {
        for (auto* rod : FindAll<BT_TetriBlock_Item>()) {
            // A taken rod with nothing to come is left out; one that still expects cells is
            // written with them already added.
            if (rod->m_IsTaken && rod->m_CellsToCome == 0) continue;
            auto foot = rod->object().Position() - Vector3{0, float(rod->m_Value) * 0.5f, 0};
            // A rod of 7 with 6 to come is written as 10 and 3: with its foot at height 0, their
            // centres lie at 5 and 11.5.
            for (int cells = rod->m_Value + rod->m_CellsToCome; cells > 0; cells -= 10) {
                auto element = std::make_shared<Data_Tetriblock>();
                element->m_Type = "Tetriblock";
                element->m_TenPow = rod->m_TenPow;
                element->m_Value = std::min(cells, 10);
                element->m_Position = foot + Vector3{0, float(element->m_Value) * 0.5f, 0};
                foot.y += float(element->m_Value);
                level.m_LElement.push_back(element);
            }
        }
    },
    [](const Data_Element& element) {
        auto* rod = dynamic_cast<const Data_Tetriblock*>(&element);
        auto prefab = rod ? Content::Load<Template>(Format("Prefab/Block/{0}/Block{1}", PowerOfTen(rod->m_TenPow), rod->m_Value)) : nullptr;
        // The record holds the centre: a rod of 4 at height 2 is placed at 0.5, the middle of its
        // lowest cell.
        if (prefab) Copy(prefab, rod->m_Position - Vector3{0, float(rod->m_Value - 1) * 0.5f, 0});         // the template's origin is its lowest cell
        else if (rod) Log::Error(Format("there is no rod of {0}", rod->m_Value));
    }});
}
namespace Veltrix::Duvorov::Core::Menus::Teacher {
DESCRIBE(Data_Element, Record) { FIELDS(m_Type) }
DESCRIBE(Data_Position, Data_Element) { FIELDS(m_Position) }
DESCRIBE(Data_Tetriblock, Data_Position) { FIELDS(m_Value, m_TenPow) }
DESCRIBE(Data_Accessoire, Data_Position) { FIELDS(m_PrefabName) }
DESCRIBE(Data_Item, Data_Position) { FIELDS(m_PrefabName, m_Scale) }
DESCRIBE(Data_Receptor, Data_Position) { FIELDS(m_Value, m_TenPow, showShadow, showNumber, showHead, showSpeaker) }
DESCRIBE(File_Level, Record) { FIELDS(CameraSize, m_LElement) }
}
