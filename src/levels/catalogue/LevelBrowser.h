#pragma once
#include "engine/content/Content.h"
#include "engine/objects/SceneObject.h"

// The list in which a teacher finds a level
namespace Veltrix::Duvorov {
namespace Core::Menus::Teacher {
// One folder of the catalogue, a row for each item
class FileLoader_Chapter : public Component {
    DESCRIBED(FileLoader_Chapter)
public:
    static constexpr const char* ROOT_FOLDER = "ALL";
    std::shared_ptr<Template> m_Prefab_BTLevel, m_Prefab_BTFolder, m_Prefab_BTTitle;
    std::string currentFolder = ROOT_FOLDER;
    Vector3 initPos;
    void DrawMenu();
    void ClearMenu();
    void Created() override;
private:
    SceneObject* AddRow(const std::shared_ptr<Template>& prefab, int below, const std::string& text);
    void AddFolderRow(int below, const std::string& text, const std::string& folder);
};
// Shows which level is played
class GUILvlName : public Component { DESCRIBED(GUILvlName) public: void Start() override; };
}
namespace Core::Menus {
class BT_GoToFolderTetriBlock : public Component {
    DESCRIBED(BT_GoToFolderTetriBlock)
public:
    Ref<Teacher::FileLoader_Chapter> fc;
    std::string folder;
    void PointerDown() override;
};
class BT_GoToTetriBlock : public Component {
    DESCRIBED(BT_GoToTetriBlock)
public:
    std::string m_LevelId;                                 // its place in the catalogue; none: a scene of its own
    std::string m_SceneName;
    void PointerDown() override;
};
// Offers the level again that was played last
class ScIntroScript : public Component {
    DESCRIBED(ScIntroScript)
public:
    Ref<SceneObject> m_LastPlayed;                         // a row of the list
    static inline std::string LastPlayed;
    static inline int LastPlayedIndex = -1;
    void Created() override;
};
}
namespace Core::Menus::Interface {
// Moves the list while it is held
class BT_Scroll : public Component {
    DESCRIBED(BT_Scroll)
public:
    Ref<SceneObject> m_Menu;
    Vector3 m_ScrollSpeed;                                 // units a second
    Vector3 initpos;
    bool isHold = false;
    void Created() override;
    void PointerDown() override { isHold = true; }
    void PointerUp() override { isHold = false; }
    void PointerOver() override;
};
}
using Core::Menus::ScIntroScript;
}
