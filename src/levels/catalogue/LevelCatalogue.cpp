/*
 * Holds the catalogue of levels and fills it. Whatever is added goes through AddItem, which
 * numbers it and stores it twice: in items by number and in itemsByFolder for listing one folder.
 * Order writes the catalogue by a fixed sequence of calls, and this sequence decides both the
 * order of the rows and the index under which a level is started. The getters only read what was
 * stored.
 */
#include "levels/LevelGenerator.h"
#include "engine/base/Format.h"

namespace Veltrix::Duvorov::Core::GameDesign {
void LevelGenerator::AddItem(Item it, const std::string& parentFolder)
{
    // Readers use this number as the place in items, so items may only grow at the end, one for
    // each number given out.
    it.index = idx++;
    it.parentFolder = parentFolder;
    // The folder's copy is made first, because the next line moves the item away. The two copies
    // are independent: a later change to one does not show in the other.
    itemsByFolder[parentFolder].push_back(it);
    items.push_back(std::move(it));
}
// What an item is follows from which of its fields is filled: title, folder, level or scene.
void LevelGenerator::AddTitle(std::string name) { Item it; it.titleName = std::move(name); AddItem(std::move(it)); }
void LevelGenerator::AddFolder(std::string name, const std::string& parentFolder) { Item it; it.folderName = std::move(name); AddItem(std::move(it), parentFolder); }
void LevelGenerator::AddLevel(LvlFunc lvl, const std::string& parentFolder) { Item it; it.level = std::move(lvl); AddItem(std::move(it), parentFolder); }
void LevelGenerator::AddScene(std::string name, const std::string& parentFolder) { Item it; it.sceneName = std::move(name); AddItem(std::move(it), parentFolder); }

const std::vector<LevelGenerator::Item>& LevelGenerator::GetItems(const std::string& parentFolder) const
{
    // The result is a reference, so the empty list must outlive the call. An unknown folder thus
    // looks the same as an empty one.
    static const std::vector<Item> none;
    auto found = itemsByFolder.find(parentFolder);
    return found == itemsByFolder.end() ? none : found->second;
}
std::string LevelGenerator::GetItemName(int i) const
{
    auto& it = items.at(size_t(i));
    // Tests whether the name is set, not whether it has letters: a title of "" counts and is
    // returned as an empty name. Only an item with none of the three is asked for its level.
    for (auto* name : {&it.titleName, &it.folderName, &it.sceneName}) if (*name) return **name;
    return GetItemLevel(i).Name();
}
int LevelGenerator::IndexOf(const std::string& level) const
{
    // Searches from the end, so of a level that is listed several times the last place is
    // returned. TutoMoving, for one, stands under the tutorials and again in a progression folder.
    for (int i = GetNbItems(); i-- > 0;) if (IsItemALevel(i) && GetItemName(i) == level) return i;
    return -1;
}

// Only appends, so a second call would list everything twice. A row put in the middle shifts the
// index of all that follow.
void LevelGenerator::Order()
{
    using Names = std::initializer_list<const char*>;
    // The names here lack the prefix: "Sandbox" is looked for as "Lvl_Sandbox", which must be the
    // name its entry was registered under. The default folder is the same text as the browser's
    // ROOT_FOLDER and has to stay so.
    auto levels = [this](Names names, const std::string& folder = "ALL") { for (auto* name : names) AddLevel(LvlFunc(std::string("Lvl_") + name), folder); };
    // Adds the folder's own row and its levels straight after it. This keeps their indexes
    // consecutive, which the numbering in the browser's titles needs.
    auto folder = [&](const char* name, Names names = {}) { AddFolder(name); levels(names, name); };

    AddTitle("SANDBOXES");
    levels({"Sandbox", "Sandbox_CardinalityRods", "Sandbox_CardinalityBalls", "Sandbox_NamingTool", "Sandbox_PositionTool", "Sandbox_MultiplicationTool", "CookieIsland"});
    AddScene("ScZoom");
    levels({"Sandbox_Props"});
    folder("Additions Vertically Written", {
        "AdditionVerticallyWritten_1Simple", "AdditionVerticallyWritten_2Simple", "AdditionVerticallyWritten_3Simple",
        "AdditionVerticallyWritten_1Complex", "AdditionVerticallyWritten_2Complex", "AdditionVerticallyWritten_3Complex"});
    // An empty title makes a row without text, a gap between two sections.
    AddTitle("");
    AddTitle("TUTOS");
    levels({"TutoMoving", "TeacherTuto_Eating", "TeacherTuto_Slicing", "TeacherTuto_Scrolling", "TutoTenReductionBasic",
        "TeacherTuto_BallsEating", "TeacherTuto_BallsVomiting", "TeacherTuto_BallsSticking", "TeacherTuto_BallsSlicing"});
    AddTitle("");
    AddTitle("PROGRESSION");
    folder("Number Sense <= 10 (Handling Rods)", {
        "TutoMoving", "TutoMoving02", "TutoEating", "TutoEating02", "TutoEating03",
        "TutoSlicing", "TutoSlice02", "TutoSlice03", "TutoSlice04", "TutoSlice05", "TutoSlice06", "TutoTipHead", "TutoSlice07",
        "SliceAndGroup", "SliceAndGroup02", "TutoPipe",
        "AssociateColorToSize_TutoBox", "AssociateColorToSize_BoxDynamite", "AssociateColorToSize_TutoIronBox", "AssociateColorToSize_IronBoxDynamite"});
    folder("Number Sense <= 10 (Ordering Rods)", {"Ordering01", "Ordering02"});
    // Without levels the folder is in the catalogue, but the browser shows no row for it until
    // something is added to it.
    folder("Number Sense <= 10 (Addition Rods)");
    folder("Number Sense <= 10 (Cardinality Rods)", {"Cardinality01", "Cardinality02", "CardinalityWithoutCountingTool"});
    folder("Different Representations < 10 (Handling Balls)", {"TutoBall", "AdditionBall02", "AdditionBall04", "AdditionBall10", "AdditionBall11", "AdditionBall17"});
    // A level named again gets an index and a numbered row of its own each time, here 1 to 3 for
    // the first and 4 to 5 for the second.
    folder("Different Representations < 10 (Handling Writing)", {"TutoWritingRandom", "TutoWritingRandom", "TutoWritingRandom", "WritingRandomToRods", "WritingRandomToRods"});
    folder("Different Representations < 10 (Handling Audio)", {"TutoMegaphone", "TutoMegaphone02"});
    folder("Different Representations < 10 (Order All Representations)", {"OrderingInf10AllRep01", "OrderingInf10AllRep02"});
    folder("Different Representations < 10 (Addition All Representations)");
    folder("Different Representations < 10 (Cardinality All Representations)");
    folder("Up to 20 (Handling Rods, Balls-Flame, Balls-Linked)", {
        "TutoTenAppearing", "TutoTenReduction", "TutoTenReduction02", "TutoTenReduction03", "TutoTenApprearing02",
        "CombiTenAppearingAndRedux", "Tens", "CombiTenAppearingAndRedux02", "CombiTenAppearingAndRedux03"});
    folder("Up to 20 (Handling Writing)", {
        "TutoWritingRandomWithPaths_UpTo20", "TutoWritingRandomWithPaths_UpTo20", "TutoWritingRandomWithPaths_UpTo20",
        "TutoWritingRandomWithoutPaths_UpTo20", "TutoWritingRandomWithoutPaths_UpTo20", "TutoWritingRandomWithoutPaths_UpTo20"});
    folder("Up to 20 (Handling Audio)");
    folder("Up to 20 (Handling Order)", {"Ordering01_UpTo20", "Ordering01_UpTo20", "Ordering01_UpTo20"});
    folder("Up to 20 (Handling Addition)");
    folder("Up to 20 (Handling Cardinality)");
    folder("Progression With Balls", {"AdditionBall03", "AdditionBall05", "AdditionBall06", "AdditionBall07", "AdditionBall08", "AdditionBall09",
        "AdditionBall12", "AdditionBall13", "AdditionBall14", "AdditionBall15", "AdditionBall16", "AdditionBall18"});
    folder("Vertically Written Additions");
    // The first of each kind has no number: Lvl_VerticallyWrittenAdditionRods, then ...Rods02 up
    // to ...Rods12. The balls follow as rows 13 to 24. The folder's name must be spelt as in the
    // line above, or the levels would stand in a folder that has no row.
    for (auto* kind : {"Rods", "Balls"}) for (int i = 1; i <= 12; ++i)
        AddLevel(LvlFunc(Format(i == 1 ? "Lvl_VerticallyWrittenAddition{0}" : "Lvl_VerticallyWrittenAddition{0}{1:00}", kind, i)), "Vertically Written Additions");
}
}
