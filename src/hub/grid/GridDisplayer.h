#pragma once
#include "engine/base/TextMap.h"
#include "engine/content/Content.h"
#include "engine/drawing/Picture.h"

// A grid of puzzle thumbnails: first the categories, then six puzzles to a page, each opened by the one before it
namespace Veltrix::Duvorov::Core {
enum class LevelState { Open, Close, Done, Locked };
struct PuzzleProgressionLevel { TextMap<LevelState> m_LLevelState; };
// Lasts as long as the game runs
struct PuzzleProgression {
    TextMap<PuzzleProgressionLevel> m_Level;
    void Unlock(std::string s);
};

class GridDisplayer : public Component {
    DESCRIBED(GridDisplayer)
public:
    std::shared_ptr<Template> m_BTPrefab;
    int m_Grid = 0, ScreenNumber = 0;                      // 0 puzzles, 1 categories; the page
    bool m_ComboState[3][2] = {};                          // column, row: whether it is done
    static inline PuzzleProgression m_Progression;
    static inline std::string JustUnlock;
    void Created() override { Refresh(); }
    void Refresh();
    void ShowGrid();
    void ShowList();
    void CheckCombo();
    void CheckColumn();
    void CheckRow();
private:
    SceneObject* Button(Vector3 at);
};
class ThumbnailScript : public Component {
    DESCRIBED(ThumbnailScript)
public:
    bool m_Locked = false;
    void SetPicture(const std::shared_ptr<Picture>& t2d, bool locked);
};
namespace BT {
// Opens the puzzles of its category
class BT_ShowLevel : public Component {
    DESCRIBED(BT_ShowLevel)
public:
    std::string m_Category;
    static inline std::string SelectedCategory;
    void PointerDown() override;
};
// Turns the grid's pages
class BT_MenuArrow : public Component {
    DESCRIBED(BT_MenuArrow)
public:
    int MoveValue = 1;
    void PointerDown() override;
};
}
using BT::BT_ShowLevel, BT::BT_MenuArrow;
}
