/*
 * Shows the level catalogue as a column of rows and takes the player to the row that is pressed. A
 * folder button writes its folder into currentFolder and has the list drawn again; a level button
 * puts its catalogue index into LevelGenerator::Index and loads the common level scene, or loads a
 * scene by name. GUILvlName later reads the same Index to show the title. The intro screen fills
 * one such row from the static LastPlayed and LastPlayedIndex, and BT_Scroll shifts the list's
 * object while its button is held.
 */
#include "levels/catalogue/LevelBrowser.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/drawing/Text.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "levels/LevelGenerator.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Core::Menus {
RESETS(ScIntroScript::LastPlayed)
RESETS(ScIntroScript::LastPlayedIndex)

// In the reader's language; the keys are the names' letters and digits
static std::string Translated(const Component& reader, const std::string& name)
{
    std::string key = "Levels.";
    // "Additions Vertically Written" becomes "Levels.AdditionsVerticallyWritten", so two names
    // that differ only in signs or spaces share one text. The unsigned char matters: isalnum is
    // undefined for negative values.
    std::ranges::copy_if(name, std::back_inserter(key), [](unsigned char c) { return std::isalnum(c); });
    auto texts = reader.Services().TryGet<Localization::TextManager>();
    return texts && !name.empty() ? texts->Get(key) : name;
}
// What stands in no folder has a name of its own, what stands in one the folder's and a number
static std::string Title(const Component& reader, int index)
{
    auto& levels = LevelGenerator::Instance();
    auto& folder = levels.items.at(size_t(index)).parentFolder;
    if (folder == Teacher::FileLoader_Chapter::ROOT_FOLDER) return Translated(reader, levels.GetItemName(index));
    // The number is counted from the folder's first item, so it is right only while the items of a
    // folder have consecutive indexes. If the first has index 11, index 13 is shown as number 3.
    return Translated(reader, folder) + " " + std::to_string(index - levels.GetItems(folder).front().index + 1);
}

namespace Teacher {
void FileLoader_Chapter::Created()
{
    // Has to come before DrawMenu, which puts the object back to initPos through ClearMenu.
    initPos = object().Position();
    DrawMenu();
}
void FileLoader_Chapter::ClearMenu()
{
    SceneObjectExtension::ClearAllChild(object());
    // Undoes the scrolling. AddRow measures from the object's present position, so this must
    // happen before new rows are made.
    object().SetPosition(initPos);
}
SceneObject* FileLoader_Chapter::AddRow(const std::shared_ptr<Template>& prefab, int below, const std::string& text)
{
    auto* row = Copy(prefab, object().Position() - Vector3{0, float(below), 0}, {}, &object());
    if (auto* label = row->Below<TextLabel>()) label->text = text;
    return row;
}
void FileLoader_Chapter::AddFolderRow(int below, const std::string& text, const std::string& folder)
{
    auto* button = AddRow(m_Prefab_BTFolder, below, Translated(*this, text))->Get<BT_GoToFolderTetriBlock>();
    button->fc = this;
    button->folder = folder;
}
void FileLoader_Chapter::DrawMenu()
{
    ClearMenu();
    if (currentFolder != ROOT_FOLDER) AddFolderRow(0, std::string("[BACK] ") + ROOT_FOLDER, ROOT_FOLDER);
    int below = 0;
    for (auto& item : LevelGenerator::Instance().GetItems(currentFolder)) {
        auto name = LevelGenerator::Instance().GetItemName(item.index);
        // A folder without items is passed over before below is raised, so it leaves no gap in the
        // list.
        if (item.folderName && LevelGenerator::Instance().GetItems(name).empty()) continue;
        ++below;
        if (item.titleName) AddRow(m_Prefab_BTTitle, below, Translated(*this, name));
        else if (item.folderName) AddFolderRow(below, name, name);
        else {
            auto* button = AddRow(m_Prefab_BTLevel, below, Title(*this, item.index))->Get<BT_GoToTetriBlock>();
            // Just one of the two is filled. PointerDown takes an empty m_LevelId as the sign to
            // load m_SceneName.
            if (item.sceneName) button->m_SceneName = name;
            else button->m_LevelId = std::to_string(item.index);
        }
    }
}
void GUILvlName::Start()
{
    auto& levels = LevelGenerator::Instance();
    if (auto* label = object().Get<TextLabel>(); label && levels.Index >= 0 && levels.Index < levels.GetNbItems()) label->text = Title(*this, levels.Index);
}
DESCRIBE(FileLoader_Chapter, Component) { FIELDS(m_Prefab_BTLevel, m_Prefab_BTFolder, m_Prefab_BTTitle, currentFolder, initPos) METHOD(DrawMenu) METHOD(ClearMenu) }
DESCRIBE(GUILvlName, Component) { START_ORDER(1) }         // after the player, which skips what is no level
}

void BT_GoToFolderTetriBlock::PointerDown()
{
    if (!fc) return;
    fc->currentFolder = folder;
    fc->DrawMenu();
}
void ScIntroScript::Created()
{
    if (!m_LastPlayed) return;
    // Title is asked for only when something was played: LastPlayedIndex starts at -1, for which
    // items.at would throw.
    if (auto* label = m_LastPlayed->Below<TextLabel>(true)) label->text = LastPlayed.empty() ? "" : Services().Get<Localization::TextManager>()->Get("Intro.LastLevel", Title(*this, LastPlayedIndex));
    if (auto* row = m_LastPlayed->Get<BT_GoToTetriBlock>(); row && !LastPlayed.empty()) row->m_LevelId = std::to_string(LastPlayedIndex);
    m_LastPlayed->SetActive(!LastPlayed.empty());
}
void BT_GoToTetriBlock::PointerDown()
{
    if (m_LevelId.empty()) return ScLoading::LoadScene(m_SceneName);
    int index;
    if (ScLoading::loader || !ReadNumber(m_LevelId, index)) return;
    LevelGenerator::Instance().Index = index;
    ScLoading::LoadScene("ScTest_Template");
}
DESCRIBE(BT_GoToFolderTetriBlock, Component) { FIELDS(fc, folder) }
DESCRIBE(ScIntroScript, Component) { FIELDS(m_LastPlayed) }
DESCRIBE(BT_GoToTetriBlock, Component) { FIELDS(m_LevelId, m_SceneName) }

namespace Interface {
void BT_Scroll::Created() { if (m_Menu) initpos = m_Menu->Position(); }
void BT_Scroll::PointerOver()
{
    if (!isHold || !m_Menu) return;
    auto by = m_ScrollSpeed * FrameDuration();
    float last = 0;
    for (auto* row : m_Menu->Children()) last = std::min(last, row->LocalPosition().y);
    float y = m_Menu->Position().y + by.y;
    constexpr float Above = 1.3f;                          // this button the last row comes to rest
    // With the lowest row at -10 and this button at -5, the list may rise to y = 6.3, since 6.3 -
    // 10 = -5 + 1.3. Downwards it stops at its starting height. A step that would pass a limit is
    // dropped whole, not shortened.
    bool allowed = by.y > 0 ? y + last <= object().Position().y + Above : y >= initpos.y;
    if (allowed) m_Menu->Move(by);
}
DESCRIBE(BT_Scroll, Component) { FIELDS(m_Menu, m_ScrollSpeed) }
}
}
