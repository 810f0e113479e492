#pragma once
#include "creatures/services/NumSceneDirectoryServices.h"
#include "foundation/records/IConfigExtensions.h"
#include "foundation/records/NumConfig.h"
#include <array>
#include <functional>
#include <map>

namespace Veltrix::Duvorov {
namespace Core::Building { class BuildingMan; }
namespace Core::GameDesign {
// Builds the scripted levels into the scene that has just loaded, and keeps the catalogue from which a teacher picks one.
// One for the whole run of the app.
class LevelGenerator {
public:
    using Script = std::function<void(LevelGenerator&, float x)>;      // x: where the level begins
    // A level script by its name, which is its label too. Some stand in the catalogue before they are written.
    class LvlFunc {
    public:
        LvlFunc() = default;
        explicit LvlFunc(std::string name) : name(std::move(name)) {}
        const std::string& Name() const { return name; }
        explicit operator bool() const;
        void operator()(float x = 0) const;
    private:
        std::string name;
    };
    struct Item {
        int index = 0;                                     // in the whole catalogue
        std::optional<std::string> titleName, folderName, sceneName;
        std::optional<LvlFunc> level;                      // exactly one of these four is set
        std::string parentFolder;
    };
    // How a room asks: its form, how many numbers (1 to 5), how fast they come (0 to 3), and whether they go up to 10 or 5
    struct Form { int formBaseId = 0, sequenceMaxCriteria = 1, speedSeq = 0, hugeSeq = 0; };
    // Level scripts make themselves known: static const LevelGenerator::Entry moving("Lvl_TutoMoving", ...)
    struct Entry { Entry(std::string name, Script script) { Scripts()[std::move(name)] = std::move(script); } };

    static LevelGenerator& Instance();
    int Index = 0;                                         // of the present item
    float rY = 1.9f;                                       // height of the row of receptors
    Ref<NumSceneDirectoryServices> m_NSDS;                 // of the loaded scene; whoever runs a script sets it first
    std::vector<Item> items;
    std::map<std::string, std::vector<Item>> itemsByFolder;
    int idx = 0;

    // The rooms of the world map: planets, their rows, five rooms in each
    std::vector<std::vector<std::vector<LvlFunc>>> m_LevelMap;
    static inline int CurrentMapX = 0, CurrentMapY = 0, CurrentMapZ = 0;           // room, row and planet where the child is
    struct FormBase { int kind; float difficulty; };       // 0: rods, 1: rods by the face they shall have, 2: balls
    std::vector<FormBase> formBases;
    std::map<float, std::vector<Form>> formByDifficulty;
    std::array<float, 4> speedDifficulty{1, 3, 7, 10};
    std::array<float, 2> hugeDifficulty{1, 1.5f};
    float speedSlow = 0.2f, speedMiddle = 0.4f, speedFast = 0.6f;      // of a wave
    void OrderMap();
    void InitiateGeneratedLevels();
    void GenerateLevel(float x = 0);                       // harder with the planet, the row and the room
    void Lvl_CategoryReceptorHeight(float x, const Form& f);

    // The catalogue
    void AddTitle(std::string name);
    void AddFolder(std::string name, const std::string& parentFolder = "ALL");
    void AddLevel(LvlFunc lvl, const std::string& parentFolder = "ALL");
    void AddScene(std::string name, const std::string& parentFolder = "ALL");
    void AddItem(Item it, const std::string& parentFolder = "ALL");
    const std::vector<Item>& GetItems(const std::string& parentFolder) const;
    std::string GetItemName(int i) const;
    int IndexOf(const std::string& level) const;           // its last place in the catalogue; -1: there is none of this name
    LvlFunc GetItemLevel(int i) const { return items.at(size_t(i)).level.value_or(LvlFunc()); }
    Item GetCurrentItem() const { return items.at(size_t(Index)); }
    std::string GetCurrentItemName() const { return GetItemName(Index); }
    LvlFunc GetCurrentLevel() const { return GetItemLevel(Index); }
    int GetNbItems() const { return int(items.size()); }
    bool IsItemAFolder(int index) const { return items.at(size_t(index)).folderName.has_value(); }
    bool IsItemALevel(int index) const { return items.at(size_t(index)).level.has_value(); }

    // What the scripts share
    void CreateNum(NumType _type, int _value, Vector3 _pos, bool _TenPow = false) { CreateNum(_type, _pos, _value, _TenPow); }
    void CreateNum(NumType _type, Vector3 _pos, int _value, bool _TenPow);         // _TenPow: folded; rods then count tens, hundreds ...
    void CreateReceptor(Vector3 position, int needed, int tenPow, const IConfigExtensions::Attributes& more = {});
    Building::BuildingMan* CreateBuilding(const std::string& _Name, Vector3 _Pos);
    void ShowGesture(const std::string& name);             // by the mole
    void CreateLvlStructuredAddition(int i, int j, int result, bool help);         // written in columns, of rods; help: bells show the sum
    void CreateLvlStructuredAdditionWithFlameBalls(int i, int j, int result);
    void SetDefaultSandBoxConfig();
    void SetDefaultTemplateMediumConfig();
    void SetDefaultTemplateLargeConfig();
    void SelectBkg(const std::string& bkgName);
    void SetNextButton();
    void DisplayTuto(const std::string& txt);
    Vector3 GetRandomPosForBall();
    static void SetBounds(Vector3 min, Vector3 max);       // how far the view scrolls
private:
    void SendWave(const std::vector<int>& values, bool balls, int speedSeq) const;
    LevelGenerator();
    void Order();
    static std::map<std::string, Script>& Scripts();
};
}
using Core::GameDesign::LevelGenerator;
}
