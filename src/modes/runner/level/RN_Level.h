#pragma once
#include "creatures/displays/RodSprite.h"
#include "engine/drawing/Picture.h"
#include <span>

// A runner level is a small picture, a pixel for each cell: these records say what stands in it
namespace Veltrix::Duvorov::Core::Runner {
// What lies in a cell to be caught or read. Its thing stands one unit higher.
struct RN_ItmConfig : IConfig {
    float m_PosX = 0, m_PosY = 0;
    bool m_ShowHeight = false;                             // wears a label with its height
};
struct RN_StarsConfig : RN_ItmConfig { RN_StarsConfig() { PrefabName = "RN_Bonus"; RootObject = ""; } };
struct RN_CoinConfig : RN_ItmConfig { RN_CoinConfig() { PrefabName = "RN_Coin"; RootObject = ""; } };
struct RN_HeightConfig : RN_ItmConfig { RN_HeightConfig() { PrefabName = "RN_Height"; RootObject = ""; } };
struct RN_BreakableConfig : RN_ItmConfig { RN_BreakableConfig() { PrefabName = "RN_Breakable"; RootObject = ""; } };
struct RN_TutoConfig : RN_ItmConfig { RN_TutoConfig() { PrefabName = "RN_Tuto"; RootObject = ""; } };
struct RN_Tuto2Config : RN_ItmConfig { RN_Tuto2Config() { PrefabName = "RN_TutoRunnerPlatform"; RootObject = ""; } };
struct RN_WallConfig : IConfig {
    RN_WallConfig() { PrefabName = "RN_Wall"; RootObject = ""; }
    float m_PosX = 0, m_PosY = 0, m_Height = 0;
};
enum class WindowsType { STONE, GLASS, CHRYSTAL, FIREWORK };
struct RN_WindowsConfig : IConfig {
    RN_WindowsConfig() { PrefabName = "RN_Windows"; RootObject = ""; }
    float m_PosX = 0, m_PosY = 0, m_Height = 0;
    WindowsType m_Type = WindowsType::STONE;
};
struct RN_PlatformConfig : IConfig {
    RN_PlatformConfig() { PrefabName = "RN_Platform"; RootObject = ""; }
    float m_PosX = 0, m_PosY = 0, m_Lenght = 2;
};

class RN_Level {
public:
    template<class T> using List = std::vector<std::shared_ptr<T>>;
    List<RN_WallConfig> m_LWallConf;
    List<RN_WindowsConfig> m_LWindConf;                    // these two and the rods: from texts only
    List<RN_PlatformConfig> m_LPlatformConf;
    List<RN_ItmConfig> m_LBonusConf;                       // all that lies in a cell
    List<RodConfig> m_LNumsConf;
    List<IConfig> m_LConf;                                 // everything, column after column
    std::shared_ptr<Picture> m_TexLevel;                   // its name is the level's
    Colour m_ColorBlock{1, 0, 0}, m_ColorFlag{0, 1, 0}, m_ColorHeight{0.5f, 0.5f, 0.5f}, m_ColorBonus{0, 1, 1}, m_ColorBonusHeight{0, 0, 1}, m_ColorCoin{1, 0.5f, 0},
        m_ColorCoinHeight{1, 1, 0}, m_ColorBreakable{0, 0, 0}, m_ColorTuto{1, 0, 1}, m_ColorTuto2{1, 0.25f, 1};
    Vector2 m_PosFlag;                                     // 0 0: it has none
    int m_LevelBottom = 0, m_MaxBonus = 0;
    float lookforward = 10, lookbackward = 1;

    void LoadData_LL(std::span<const Colour> pixels, int width, int height, int bottom);       // bottom row first
    int GetHeight(int column) const;                       // top and floor of what lies around a column
    int GetFloor(int column) const;
    float GetTop(int column) const;                        // of the view: all that flies there passes below counter and buttons                        // where no wall is: that of the nearest one before
    int GetMaxBonus() const { return m_MaxBonus; }
    bool IsSameColor(const Colour& a, const Colour& b) const;

    void DeclareAWall(float x, float y, float height);
    void DeclareABonus(int x, int y, bool showHeight);
    void DeclareACoin(int x, int y, bool showHeight);
    void DeclareAHeight(int x, int y);
    void DeclareAFlag(int x, int y) { m_PosFlag = {float(x), float(y)}; }
    void DeclareABreakable(int x, int y);
    void DeclareATuto(int x, int y);
    void DeclareATuto2(int x, int y);

    // Lines of "x,kind,y,...", with platforms, windows and rods
    void LoadDataFromLocalFile(const std::string& file);
    void LoadData_LL(const std::string& text);
private:
    struct Cells;
    using TestBlock = bool (RN_Level::*)(const Cells&, int x, int y) const;
    bool IsAWallBlock(const Cells& cells, int x, int y) const;
    bool IsAWallHole(const Cells& cells, int x, int y) const;          // the joint where four blocks meet
    int ComputeOneWall(const Cells& cells, int x, int y, TestBlock test, float offset);
    void ComputeBonus(const Cells& cells, int x);
    void Clear();
    template<class T> void Lay(int x, int y, bool showHeight = false);
    void DeclareLine(const std::vector<std::string>& fields);
};
}
