/*
 * Drives the authoring scenes through their buttons and the mouse, then checks labels, counters
 * and the files left on disk. The base fixture points the app at a data folder of its own, creates
 * the folders between which recordings move, and reaches widgets by object name. The corpus tests
 * first write made-up strokes as recordings and then open the scene, which has to find them there.
 * The last test draws a path in the other scene, saves it and plays it back.
 */
#include "authoring/CorpusTool.h"
#include "authoring/ScDrawNumber.h"
#include "engine/content/Content.h"
#include "engine/device/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/drawing/Text.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"

using namespace Veltrix::Duvorov;

class AuthoringTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Content::AddFolder(SourceFolder() / "tools/assets");
        Files::MakeFolder(data / "app");
        Files::SetFolders(data, data / "app", data);
        for (auto* folder : {"RawData", "RawDataTmp", "AnnotedData", "Error1", "Error2", "Result"}) Files::MakeFolder(KoFile::GetDir() / folder);
    }
    static void Open(const char* scene)
    {
        LoadScene(scene);
        Engine::Step(3);
    }
    // The press goes to each component of the object, so a test need not know which of them
    // answers.
    static void Press(const char* name) { for (auto* c : Find(name)->Components()) c->PointerDown(); }
    static std::string Text(const char* name) { return Find(name)->Get<TextLabel>()->text; }
    static size_t Count(const char* folder) { return Files::List(KoFile::GetDir() / folder).size(); }
};

class CorpusToolTest : public AuthoringTest {
protected:
    static void Add(const char* folder, const std::vector<std::vector<Vector2>>& strokes, const char* target = "-1", int readability = 0)
    {
        KoFile::Info record;
        for (auto& corners : strokes) {                    // a point every 0.1 units, as a finger leaves them
            auto& stroke = record.m_LLPnt.emplace_back();
            for (size_t i = 1; i < corners.size(); ++i) for (float t = 0; t < 1; t += 0.1f / Distance(corners[i - 1], corners[i])) stroke.push_back(Lerp(corners[i - 1], corners[i], t));
        }
        record.m_NameLetterTarget = target;
        record.m_ReadabilityTarget = readability;
        KoFile().SaveInfo(folder, record);
    }
    inline static const std::vector<std::vector<Vector2>> One{{{0, 1.5f}, {0, 0}}}, Seven{{{-0.3f, 1.5f}, {0.3f, 1.5f}, {-0.3f, 0}}},
        Scribble{{{0, 0}, {2, 0.3f}, {0, 0.6f}, {2, 0.9f}, {0, 1.2f}, {2, 1.5f}}};
};
TEST_F(CorpusToolTest, DrawingsAreNamedOneAfterTheOther)
{
    Add("RawData", One);
    Add("RawData", Seven);
    Open("Corpus");
    std::string seen;
    // With two drawings Previous takes back the last Next, and BT_Options leaves the shown one in
    // place.
    for (auto* button : {"BT_Next", "BT_Next", "BT_Previous", "BT_Options"}) { Press(button); seen += Text("BT_NameFound2") + " "; }
    EXPECT_EQ(seen, "Found= 7 Found= 12 Found= 7 Found= 7 ");
    Press("BT_Target7");
    Press("BT_Readability");
    Press("BT_SaveInfo");                                  // and on to the next one
    EXPECT_EQ(Text("BT_NameFound2"), "Found= 12");
    // Saving takes the recording out of RawData, keeps one in RawDataTmp and writes the annotated
    // one, whose file name starts with target and readability.
    EXPECT_EQ(Count("RawData"), 1u);
    EXPECT_EQ(Count("RawDataTmp"), 1u);
    auto kept = Files::List(KoFile::GetDir() / "AnnotedData");
    ASSERT_EQ(kept.size(), 1u);
    EXPECT_TRUE(kept[0].filename().string().starts_with("7_2.0_"));
    KoFile::Info record;
    record.Parse(Files::ReadText(kept[0]));
    EXPECT_EQ(record.m_NameLetterFound + record.m_NameLetterTarget, "77");
    Press("BT_SaveCancel");
    Press("BT_SaveCancel");
    EXPECT_EQ(Count("AnnotedData"), 0u);
    EXPECT_EQ(Count("RawDataTmp"), 1u);
}
TEST_F(CorpusToolTest, TheWholeCorpusIsCounted)
{
    // Five recordings split into 2 recognised, 1 for Error1 and 2 for Error2; the 0.4 in the
    // report is 2 / 5. In the matrix the row is the target, the column what was found, and 10
    // stands for no digit: the Seven marked 4 lands in [4][7]. Of the two scribbles marked 7, one
    // is counted in [7][10].
    Add("AnnotedData", One, "1", 1);
    Add("AnnotedData", Seven, "4", 1);                     // wrong
    Add("AnnotedData", Scribble, "-1", 1);                 // no digit, and none found
    Add("AnnotedData", Scribble, "7", 1);                  // readable, they say
    Add("AnnotedData", Scribble, "7", 2);
    // Left over as if from an earlier run: it has to go when the analysis starts, while the text
    // file beside it stays.
    Add("Error1", One, "1", 1);
    Files::WriteText(KoFile::GetDir() / "Error1/notes.txt", "mine");
    Open("Corpus");
    Press("BT_Menu");
    Press("BT_Stats");
    Engine::Step(10);
    auto& stats = *Find("BT_Stats")->Get<BT_Stats>();
    EXPECT_FALSE(stats.m_DoAnalysis);
    EXPECT_EQ((std::vector{stats.m_GlobalNum, stats.m_GlobalNumReco, stats.m_GlobalNumGiveError1, stats.m_GlobalNumGiveError2}), (std::vector{5, 2, 1, 2}));
    EXPECT_EQ((std::vector{stats.m_MatrixRes[1][1], stats.m_MatrixRes[4][7], stats.m_MatrixRes[10][10], stats.m_MatrixRes[7][10]}), (std::vector{1, 1, 1, 1}));
    EXPECT_EQ(Count("Error1"), 2u);                        // the failure of this run, and what is not the tool's
    EXPECT_EQ(Count("Error2"), 2u);
    auto report = Files::ReadText(Files::List(KoFile::GetDir() / "Result").at(0));
    EXPECT_TRUE(report.starts_with("NbNum = 5\r\nNbNumReco = 2   % = 0.4\r\n")) << report;

    Press("BT_Menu");                                      // the failures, one letter of the bank tried on each
    Engine::Step();
    // 25 letters share a width of 768, so each is 30.72 wide and x = 599 is the middle of number
    // 19, counted from 0. The mouse counts y upwards, which puts 1010 just below the top edge of
    // 1024.
    Input::MoveMouse({768 / 25.f * 19.5f, 1010});
    Input::PressMouse();
    Engine::Step();
    EXPECT_EQ(BT_KoAnalyse::m_WhichLetter, 19);
    Press("BT_Next");
    EXPECT_EQ(Text("BT_NameFound2"), "Found= 7");
    // Discarding a failure removes it from Error2 and its recording from AnnotedData, which goes
    // from 5 to 4.
    Press("BT_SaveCancel");
    EXPECT_EQ(Count("Error2"), 1u);
    EXPECT_EQ(Count("AnnotedData"), 4u);
}

TEST_F(AuthoringTest, APathIsDrawnSavedAndTriedOut)
{
    Open("Glyphs");
    auto& editor = *Find("Editor")->Get<ScDrawNumber>();
    // Takes y from the top and turns it over for the mouse. Press and lift get a frame each, so
    // the scene sees both.
    auto click = [](float x, float y) {
        Input::MoveMouse({x, 1024 - y});
        Input::PressMouse();
        Engine::Step();
        Input::LiftMouse();
        Engine::Step();
    };
    // Thumbnails are 32 by 39 and end at x = 128, where the drawing area begins. A click at x =
    // 228 is therefore saved as x = 100.
    click(3 * 32 + 5, 3 * 39 + 5);                         // behind the last thumbnail
    EXPECT_EQ(editor.CurrentDrawing, -1);
    click(32 + 5, 5);
    EXPECT_EQ(Text("DrawingName"), "1");
    Press("ClearLines");
    click(128 + 100, 60);
    click(128 + 100, 260);
    Press("NextLine");
    click(128 + 60, 260);
    click(128 + 140, 260);
    Press("SaveLines");
    EXPECT_EQ(Files::ReadText(data / "app/RecoNumber/Lines/1.txt"), R"([[{"x":100,"y":60},{"x":100,"y":260}],[{"x":60,"y":260},{"x":140,"y":260}]])");
    Press("Play");
    Engine::Step(10);
    click(5, 5);                                           // not before the demonstration has ended
    EXPECT_EQ(editor.m_State, ScDrawNumber::State::PlayStart);
    // Once the demonstration is over, one click both returns to editing and picks the thumbnail
    // under it.
    Engine::Step(120);
    EXPECT_EQ(editor.m_State, ScDrawNumber::State::Play);
    click(5, 5);
    EXPECT_EQ(editor.m_State, ScDrawNumber::State::Edit);
    EXPECT_EQ(Text("DrawingName"), "0");
}
