/*
 * These tests run the content store and the scenes on real asset files and on small JSON files
 * written during a test. A path is loaded as a template, picture, material or curve, a template is
 * copied into live objects, and the expectations look at what arrived in the copy. Scene tests
 * call LoadScene and then Engine::Step, since the change takes place in the steps. Hooks append
 * words to the static string told, so one comparison checks a whole order of events. Tests of bad
 * input first write their files under data, then call Content::AddFolder and load.
 */
#include "engine/drawing/Animator.h"
#include "engine/content/Content.h"
#include "engine/drawing/Material.h"
#include "engine/base/Files.h"
#include "engine/drawing/Movie.h"
#include "engine/objects/Layers.h"
#include "engine/base/Routine.h"
#include "engine/objects/Scenes.h"
#include "engine/content/TestRecords.h"
#include "engine/base/Unicode.h"
#include "support/EngineTest.h"
#include "support/SourceFolder.h"
#include <algorithm>
#include <set>

using namespace TestGame;
class ContentTest : public EngineTest {};

TEST_F(ContentTest, OneFileServesAFamily)
{
    EXPECT_EQ(Content::PathsIn("test/10").size(), 10u);
    // One description yields different values by path: here folder 100 and Block3 give the title
    // "3 = rod", a tenth power of 2 and a config value of 3 * 100 = 300. Letter case in a path
    // does not matter, and both spellings give the same template.
    auto t = Content::Load<Template>("Test/100/Block3");
    EXPECT_EQ(Content::Load<Template>("TEST/100/block3"), t);
    // A number outside the family, or a path asked for as the wrong kind, answers null and does
    // not throw.
    EXPECT_EQ(Content::Load<Template>("Test/100/Block11"), nullptr);
    EXPECT_EQ(Content::Load<Picture>("Test/100/Block3"), nullptr);

    auto* o = Copy(t);
    EXPECT_EQ(o->Name(), "Block3(Clone)");
    EXPECT_EQ(WithoutClone(o->Name()), t->name);
    EXPECT_EQ(o->Get<Block>()->m_Title, "3 = rod");
    // References written in the template must point to the objects of this copy, so they are
    // compared with o and its own children.
    EXPECT_EQ(o->Get<Block>()->m_Named["whole"], o);
    EXPECT_EQ(o->Get<Block>()->m_Named["edge"], o->Child("Body/Shadow/Edge"));
    auto* body = o->Child("Body");
    auto* big = body->Get<BigBlock>();
    EXPECT_EQ(big->Value(), 3);
    // Loading fills the value without running the setter that counts its calls. Side effects in
    // that setter therefore cannot be relied on for loaded objects.
    EXPECT_EQ(big->setterCalls, 0);
    EXPECT_EQ(big->m_TenPow, 2);
    EXPECT_EQ(big->m_Picture->name, "rod-3");
    EXPECT_EQ(dynamic_cast<NumberConfig&>(*big->m_Config).Value, 300);
    EXPECT_EQ(body->LocalPosition().y, 1);
    EXPECT_EQ(body->Layer(), LayerNamed("Ground"));
    EXPECT_EQ(big->m_Shadow, o->Child("Body/Shadow"));
    EXPECT_EQ(big->m_Shadow->Get<Block>()->m_Shadow, o->Child("Body/Shadow/Edge"));
    EXPECT_EQ(big->m_Shadow->Get<Block>()->m_Shadow->LocalPosition().x, 1);
}
TEST_F(ContentTest, ALiveObjectIsATemplateToo)
{
    auto* o = Copy(Content::Load<Template>("Test/1/Block3"));
    auto* outside = new SceneObject("Outside");
    auto* top = o->Get<Block>();
    // The list already holds two entries, so outside lands at index 2. Copying must turn entry 0
    // into the copy's own Body but leave entry 2 alone, because outside is not part of the copied
    // tree.
    top->m_All.push_back(outside);
    o->Child("Body")->SetActive(false);
    auto* p = Copy(o);
    auto* copied = p->Get<Block>();
    EXPECT_EQ(copied->m_All[0], p->Child("Body"));
    EXPECT_EQ(copied->m_All[2], outside);
    EXPECT_FALSE(p->Child("Body")->IsActive());
    // A config record belongs to one object and is copied with it, while a picture is an asset
    // that both objects share.
    EXPECT_NE(p->Child("Body")->Get<Block>()->m_Config, o->Child("Body")->Get<Block>()->m_Config);
    EXPECT_EQ(p->Child("Body")->Get<Block>()->m_Picture, o->Child("Body")->Get<Block>()->m_Picture);
    // With the original gone, a reference that still led into it would show here.
    DestroyNow(o);
    EXPECT_EQ(copied->m_All[0], p->Child("Body"));
    // FAIL() leaves the test at once if nothing is thrown. The message must hold the mistyped
    // path, or the fault could not be traced to its name.
    try { Copy(Content::Load<Template>("Test/Typo")); FAIL(); }
    catch (const std::invalid_argument& e) { EXPECT_NE(std::string(e.what()).find("Test/Typo"), std::string::npos) << e.what(); }
}
TEST_F(ContentTest, FaultsNameFileAndPlace)
{
    // The whole message is compared, so a change of wording in the loader has to be repeated here.
    // A load that throws nothing is a failure too, reported with its path.
    auto check = [](const std::string& path, const char* text) {
        try { Content::Load<Template>(path); ADD_FAILURE() << path; }
        catch (const ContentError& e) { EXPECT_STREQ(e.what(), text); }
    };
    check("Test/Common/Wrong", "Test/Common/Wrong.children/A.components Block: Block has no member \"m_Valeu\"");
    check("Test/Common/CircleA", "Test/Common/CircleA: stands on itself in a circle of templates");
    // Each text is only the tail of the message. Case 2 becomes Bad/2.json, and its full message
    // is: Bad/2.components Block.m_TenPow: the sum "1/0" has no value.
    struct { const char* member; const char* text; } cases[] = {
        {R"("m_Title": 5)", ".m_Title: a text was expected"},
        {R"("m_Sort": "Rodd")", ".m_Sort: unknown name \"Rodd\""},
        {R"("m_TenPow": "=1/0")", ".m_TenPow: the sum \"1/0\" has no value"},
        {R"("m_TenPow": 3000000000)", ".m_TenPow: the number is too large"},
        {R"("m_Shadow": "@Nobody")", ".m_Shadow: there is no object @Nobody"},
        {R"("m_Picture": "Nothing")", ".m_Picture: there is no Picture Nothing"},
        {R"("m_Config": { "is": "Block" })", ".m_Config: a record of an unknown class"},
        {R"("m_Config": { "is": "Twin" })", ".m_Config: several classes are called Twin: TestGame.A.Twin, TestGame.B.Twin"}};
    auto folder = data / "more";
    Files::MakeFolder(folder / "Bad");
    // Going through the cases by reference makes &c - cases the index, which names the file here
    // and finds it again in the checks below. A loop over copies would break that sum.
    for (auto& c : cases) Files::WriteText(folder / "Bad" / (std::to_string(&c - cases) + ".json"), R"({ "components": [ { "is": "Block", )" + std::string(c.member) + " } ] }");
    Content::AddFolder(folder);
    for (auto& c : cases) { auto path = "Bad/" + std::to_string(&c - cases); check(path, (path + ".components Block" + c.text).c_str()); }
}
struct NotDescribed { int n = 0; };
// The component is described but the class of its member is not, so the fault appears only when
// the loader reaches such.
struct HasSuch : Component { NotDescribed such; };
DESCRIBE(HasSuch, Component) { FIELDS(such) }
TEST_F(ContentTest, RecordsInFilesAreDescribed)
{
    Files::MakeFolder(data / "more");
    Files::WriteText(data / "more/Half.json", R"({ "components": [ { "is": "SpriteRenderer", "part": { "x": 0.5, "width": 0.25 } } ] })");
    Files::WriteText(data / "more/Such.json", R"({ "components": [ { "is": "HasSuch", "such": { "n": 1 } } ] })");
    Content::AddFolder(data / "more");
    // The file gives only x and width. The members left out keep y = 0 and height = 1, so a part
    // of a picture need not be written in full.
    EXPECT_EQ(Copy(Content::Load<Template>("Half"))->Get<SpriteRenderer>()->part, (Rect{0.5f, 0, 0.25f, 1}));
    try { Content::Load<Template>("Such"); ADD_FAILURE(); }
    catch (const ContentError& e) { EXPECT_STREQ(e.what(), "Such.components HasSuch.such: its class is not described"); }
}

TEST_F(ContentTest, AFileIsOfOneKindAndAKeyMayStandForSeveral)
{
    EXPECT_EQ(Content::Load<Template>("Test/Look/Look7"), nullptr);
    EXPECT_EQ(Content::Load<Curve>("Test/Look/Look7"), nullptr);
    EXPECT_EQ(Content::Load<Material>("Test/1/Block3"), nullptr);
    auto look = Content::Load<Material>("Test/Look/Look7");
    ASSERT_TRUE(look);
    EXPECT_EQ(look, Content::Load<Material>("test/look/LOOK7"));
    EXPECT_EQ(look->pictureScale.x, 7);
    EXPECT_EQ(look->name, "Look7");

    // The key means nothing until the key file is added. Afterwards it stands for two paths in a
    // fixed order, and Load passes over those that are not of the wanted kind: the material is
    // found at the second path, a picture at neither.
    EXPECT_EQ(Content::Load<Material>("any look"), nullptr);
    Content::AddKeys(TestAssets() / "Test/Common/Keys.json");
    EXPECT_EQ(Content::PathsOf("Any Look"), (std::vector<std::string>{"Test/Common/Shadow", "Test/Look/Look7"}));
    EXPECT_EQ(Content::Load<Material>("any look"), look);
    EXPECT_EQ(Content::Load<Picture>("any look"), nullptr);
}
TEST_F(ContentTest, ChildrenOverrideByNameOnceAndTwinsStayApart)
{
    auto* o = Copy(Content::Load<Template>("Test/Common/Twins"));
    ASSERT_EQ(o->Children().size(), 3u);                   // the template's own Edge is overridden, its twins are new
    // The x positions 2, 3 and 4 show that the overriding child and its twins keep the order of
    // the file.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(o->Children()[size_t(i)]->LocalPosition().x, 2 + i);
}
// Left without a DESCRIBE on purpose: copying it has to fail after the copy of its parent has been
// started.
struct Undescribed : Component {};
TEST_F(ContentTest, HalfACopyDoesNotLive)
{
    auto* o = new SceneObject("Mixed");
    (new SceneObject("Part", o))->Add<Undescribed>();
    EXPECT_THROW(Copy(o), ContentError);
    // A frame passes before the search, so the unfinished clone need not vanish within the throw
    // itself.
    Engine::Step();
    EXPECT_EQ(Find("Mixed(Clone)"), nullptr);
}

TEST_F(ContentTest, EveryCreatureHasABodyInEachCloth)
{
    auto* o = new SceneObject("Creature");
    auto& movie = *o->Add<Movie>();
    for (std::string worth : {"1", "10", "100", "1000"})
        for (int n = 0; n <= 10; ++n) for (std::string kind : {"Block", "Ball"}) {
            // Blocks run from 1 to 10 and balls from 0 to 9, so one end of the range is left out
            // for each kind.
            if (n == (kind == "Block" ? 0 : 10)) continue;
            ASSERT_TRUE(movie.Load("NumbGenerator/Output/" + kind + "/" + worth + "/Le" + std::to_string(n)));
            movie.FitWidth(3);
            // At width 3 a block is n + 2 high, so Le3 measures 3 by 5, while a ball stays 3 by 3
            // for any n.
            EXPECT_FLOAT_EQ(movie.Height(), kind == "Block" ? float(n + 2) : 3);
        }
    EXPECT_EQ(Take(LogType::Error), std::vector<std::string>());

    movie.Load("NumbGenerator/Output/Block/1/Le3");
    movie.SetTurn(90);                                     // a lying rod hangs from its upper right corner
    // The 3 by 5 block turned by 90 degrees is 5 wide and 3 high, so it reaches from x = -5 to 0
    // and down to y = -3.
    EXPECT_NEAR(movie.WorldBounds().min.x, -5, 1e-5f);
    EXPECT_NEAR(movie.WorldBounds().min.y, -3, 1e-5f);
    EXPECT_NEAR(movie.WorldBounds().max.x, 0, 1e-5f);
}

// A missing sound or effect is only passed over in the game: a typo would never be noticed
TEST_F(ContentTest, WhatTheCodeNamesIsThere)
{
    // Accepts a text with a plain first part, a slash and a last character that is no separator. A
    // colon passes only before a 0, as in a number format, which keeps out texts such as web
    // addresses.
    static const Pattern named(R"(^\w[\w .-]*/([^\\:]|:0)*[^\\/:]$)");
    static const std::set<std::string> mayBeAbsent{"Nimbal_Store/AndroidStore", "Family/TestSettings", "Account/Trial", "Sound/Duvorov/int"};
    auto isFolder = [](const std::string& name) { return Files::FolderExists(SourceFolder() / "assets" / name) || Files::FolderExists(SourceFolder() / "build/assets" / name); };
    auto isThere = [&](std::string name) {                  // or what begins so: many names go on with a number
        // Placeholders in the folder part are filled with 10, because a folder must be exact to be
        // listed. "A/{0}/Block{1}" becomes "A/10/Block{1}", and the loop ends because the next
        // brace lies behind the last slash. What stands before that brace, "a/10/block" in lower
        // case, is then enough as the beginning of a path.
        for (size_t at; (at = name.find('{')) < name.rfind('/');) name.replace(at, name.find('}', at) + 1 - at, "10");
        if (Content::Exists(name) || isFolder(name)) return true;
        auto begin = Unicode::Lower(name.substr(0, name.find('{')));
        return std::ranges::any_of(Content::PathsIn(name.substr(0, name.rfind('/'))), [&](auto& path) { return Unicode::Lower(path).starts_with(begin); });
    };
    int count = 0;
    for (auto& entry : std::filesystem::recursive_directory_iterator(SourceFolder() / "src")) {
        if (!entry.is_regular_file() || entry.path().string().find("/authoring/") != std::string::npos) continue;
        for (auto& line : SplitLines(Files::ReadText(entry.path()))) {
            if (line.starts_with("#")) continue;
            for (size_t from = line.find('"'), to; from != line.npos && (to = line.find('"', from + 1)) != line.npos; from = line.find('"', to + 1)) {
                auto name = line.substr(from + 1, to - from - 1);
                // Only texts whose first part is a real asset folder count as asset names; other
                // texts with a slash are passed over.
                if (!named.Matches(name) || !isFolder(name.substr(0, name.find('/'))) || mayBeAbsent.contains(name)) continue;
                ++count;
                EXPECT_TRUE(isThere(name)) << name << " in " << entry.path();
            }
        }
    }
    // Without this the test would also pass if the scan or the pattern found nothing at all.
    EXPECT_GT(count, 100);
}
TEST_F(ContentTest, ThePointingHandComesTapsPressesAndGoes)
{
    auto& hand = *Copy(Content::Load<Template>("Prefab/Hand"))->Get<Animator>();
    std::string seen;
    // A state is written down only when it differs from the last one, so the result lists changes
    // and does not depend on how many frames each lasts. The waits must still be long enough:
    // Apparition and ClicRapide have to run out into Up before the next trigger.
    auto watch = [&](int frames) { for (int i = 0; i < frames; ++i) { Engine::Step(); if (!seen.ends_with(hand.Current() + " ")) seen += hand.Current() + " "; } };
    watch(3);
    EXPECT_FALSE(hand.object().Child("Glove")->IsActive());
    hand.Trigger("Apparition");
    watch(30);
    hand.Trigger("ClicRapide");
    watch(40);
    hand.SetBool("Drag", true);
    watch(10);
    hand.SetBool("Drag", false);
    watch(10);
    hand.Trigger("Disparition");
    watch(30);
    EXPECT_EQ(seen, "Invisible Apparition Up ClicRapide Up Down Up Disparition Invisible ");
}

// ---- a room described by files only ----------------------------------------------------------------
static std::string told;
struct TestService : IInitializable, ITickable, IDisposable {
    void Initialize() override { told += "init "; }
    // Only the first tick is told, or the expected text would depend on the number of frames.
    void Tick() override { if (!ticked) told += "tick "; ticked = true; }
    void Dispose() override { told += "dispose "; }
    bool ticked = false;
};
struct TestInstaller : IInstaller {
    // Each call binds a new service, which is why a second load of the room tells init again and
    // starts with ticked false.
    void InstallBindings(Container& c) override { c.Bind(std::make_shared<TestService>()); }
};
DESCRIBE(TestInstaller, IInstaller) {}

// Has tasks and routines that outlive it, and changes the scene in the middle of a hook
struct Busy : Component {
    // Tells "served" only if the service can already be had, so bindings must be made before
    // components are created. The task is detached, so it runs on when this component dies.
    void Created() override { told += Services().TryGet<TestService>() ? "served " : "alone "; Detach(Long()); }
    void Start() override { told += "start "; Begin(Blink()); }
    void Destroyed() override { told += "end "; }
    Task<> Long()
    {
        // The Ref turns false once the component is destroyed. The loop asks it after each frame,
        // and the last line touches only the static string, never a member.
        Ref<Busy> me(this);
        while (me) co_await NextFrame();
        told += "outlived ";
    }
    Routine Blink() { for (;;) { co_yield Pause::Time(0.05f); ++blinks; } }
    void Frame() override
    {
        // The exchange makes each component ask for the scene only once, though Frame comes again
        // while blinks is still 2. LoadScene only asks for the change: "still" proves that the
        // component stays active for the rest of its hook.
        if (blinks == 2 && !std::exchange(left, true)) { LoadScene("FirstRoom"); told += IsActive() ? "still " : "gone "; }
    }
    int blinks = 0;
    bool left = false;
};
DESCRIBE(Busy, Component) {}

TEST_F(ContentTest, AScenesLoadHasAFixedOrder)
{
    told.clear();
    auto loaded = Scenes::Loaded() += [](Scene&) { told += "loaded "; };
    // The unloading of a scene with an empty name is left out, so the text holds named rooms only.
    auto unloaded = Scenes::Unloaded() += [](const std::string& name) { if (!name.empty()) told += "unloaded "; };
    auto load = LoadScene("FirstRoom");
    EXPECT_FALSE(Scenes::IsLoaded("FirstRoom"));
    Engine::Step(11);
    EXPECT_TRUE(load->Done());
    // The first room runs until Busy reloads it. Its end, unload and dispose all come before the
    // second room is served, and the old task notices its loss last. The eleven steps stop before
    // the second Busy has blinked twice, or another reload would follow.
    EXPECT_EQ(told, "served init loaded tick start still end unloaded dispose served init loaded start tick outlived ");
    EXPECT_EQ(Find("Rods")->Children().size(), 3u);
    EXPECT_EQ(Find("Rods")->Children()[0]->Name(), "Block3");
    EXPECT_EQ(Find("Sleeper")->IsActive(), false);
    loaded.End();
    unloaded.End();
    // An unknown name is settled at once: the load is done, one exception is logged and the
    // present room stays.
    EXPECT_TRUE(LoadScene("NoSuchRoom")->Done());
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    Engine::Step();
    EXPECT_TRUE(Scenes::IsLoaded("FirstRoom"));
    auto added = LoadScene("FirstRoom", LoadMode::Added);
    Engine::Step();
    EXPECT_EQ(Scenes::All().size(), 2u);
    // Two rooms now bear the same name, and unloading by name takes away only one of them.
    Detach(Scenes::Unload("FirstRoom"));
    Engine::Step();
    EXPECT_EQ(Scenes::All().size(), 1u);
}

TEST_F(ContentTest, WhatCannotLoadLeavesTheOldScene)
{
    Files::MakeFolder(data / "more/Scenes");
    // One file is sound JSON with an unknown installer, the other breaks off in the middle. Both
    // must fail before the old scene is touched.
    Files::WriteText(data / "more/Scenes/Unserved.json", R"({ "installer": "Nobody", "children": [] })");
    Files::WriteText(data / "more/Scenes/Torn.json", R"({ "children": [ )");
    Content::AddFolder(data / "more");
    LoadScene("Torn");                                     // as the game's first
    Engine::Step();
    EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    LoadScene("FirstRoom");
    Engine::Step();
    for (auto* name : {"Unserved", "Torn"}) {
        LoadScene(name);
        Engine::Step();
        EXPECT_EQ(Scenes::Active()->name, "FirstRoom");
        EXPECT_TRUE(Find("Rods"));
        // Take also empties the log, so each round counts only its own exception.
        EXPECT_EQ(Take(LogType::Exception).size(), 1u);
    }
    Detach(Scenes::Unload("FirstRoom"));
    Engine::Step();
    auto* o = new SceneObject("afterwards");               // there is always a scene to live in
    o->PutFirst();
    ASSERT_TRUE(o->InScene());

    KeepAcrossScenes(*o);
    LoadScene("FirstRoom");
    Engine::Step();
    EXPECT_EQ(Find("afterwards"), o);
    o->SetParent(Find("Rods"));                            // and now it belongs to the scene again
    // Giving the kept object a parent in the scene ends its protection. The Ref can be asked after
    // the next load, when a plain pointer would no longer be valid.
    Ref<SceneObject> kept = o;
    LoadScene("ContextB");
    Engine::Step();
    EXPECT_FALSE(kept);
}
