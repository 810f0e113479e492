/*
 * Tests drawing by reading pixels back. The first fixture sets up a camera that shows ten units on
 * 100 x 100 pixels, and At() steps the engine, draws and reads one world position. Other tests
 * measure texts and line breaks without looking at pixels. The second fixture draws to a screen of
 * 300 x 300 with a cache folder of its own, and counts the files in it to learn when a vector
 * drawing was made anew. The last test follows the picture's size through changes of window and
 * room.
 */
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/content/Content.h"
#include "engine/drawing/KeptDrawings.h"
#include "engine/drawing/PictureCare.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Screen.h"
#include "engine/objects/SceneObject.h"
#include "engine/drawing/Text.h"
#include "engine/drawing/TextLayout.h"
#include "engine/device/WindowCare.h"
#include "support/EngineTest.h"

static std::string Text(Pixel p)
{
    char s[40];
    std::snprintf(s, sizeof s, "%d %d %d %d", p.r, p.g, p.b, p.a);
    return s;
}
// The differences of all four channels are added up, so one may be off by 6 or three by 2 each,
// which allows for rounding.
static bool Near(Pixel a, Pixel b) { return std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) + std::abs(a.a - b.a) <= 6; }
// Both arguments are copied once, since At() steps and draws each time it is evaluated. A Pixel
// written with braces needs parentheses around it, or its commas would split the macro's
// arguments.
#define EXPECT_PIXEL(seen, wanted) { Pixel s_ = seen, w_ = wanted; EXPECT_TRUE(Near(s_, w_)) << Text(s_) << ", not " << Text(w_); }

// Ten units high and wide, drawn at 100 x 100 pixels; nothing behind
class DrawingTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        camera = (new SceneObject("Camera"))->Add<Camera>();
        camera->size = 5;
    }
    // The size is in world units and the place is the middle of the sheet. Each sheet gets a
    // picture of its own.
    SpriteRenderer* Sheet(Pixel colour, Vector3 at = {}, float size = 2)
    {
        auto* o = new SceneObject("Sheet");
        o->SetPosition(at);
        auto* s = o->Add<SpriteRenderer>();
        s->picture = Picture::Make(4, 4, colour);
        s->size = {size, size};
        return s;
    }
    // Ten pixels make a unit and the origin is in the middle, so At(1.5f, 0) reads pixel (65, 50).
    // Positions have to lie from -5 to just below 5 to be on the picture.
    Pixel At(float x, float y)                             // in world units
    {
        Engine::Step();
        return camera->DrawNow(100, 100)->Get(int(50 + x * 10), int(50 + y * 10));
    }
    Ref<Camera> camera;
};

TEST_F(DrawingTest, DashedLinesComeOutTheSameWhateverLayInMemory)
{
    // The circle is about 188.5 long and dash and gap together 15.1, so the pattern ends
    // unfinished in its thirteenth round.
    const std::string sun = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 90 90"><circle cx="45" cy="45" r="30" fill="none" stroke="#fff" stroke-width="2" stroke-dasharray="9 6.1"/></svg>)";
    std::vector<Pixel> first;
    for (int round = 0; round < 40; ++round) {
        std::vector<std::vector<float>> litter;            // is given back before the drawing
        // Leaves other numbers behind in freed memory each round, from -60 in the first to 213 in
        // the last, in blocks of 8 to 3992 floats. Drawing code that read memory before writing it
        // would give other pixels.
        for (size_t size = 8; size < 4000; size += 24) litter.emplace_back(size, float(round * 7 - 60));
        litter.clear();
        auto now = PictureCare::FromSvg(sun)->Pixels();
        if (round == 0) first = now;
        ASSERT_TRUE(now == first) << "round " << round;
    }
}
TEST_F(DrawingTest, LevelPicturesAreReadExactly)
{
    auto p = Picture::Make(3, 2);
    const Pixel all[] = {{1, 2, 3, 0}, {250, 0, 128, 1}, {9, 8, 7, 255}, {255, 255, 255, 0}, {0, 0, 0, 0}, {77, 99, 3, 128}};
    p->Set(0, 0, 3, 2, all);                               // bottom row first; colours stay where nothing is seen
    auto read = Picture::FromPng(p->ToPng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Pixels(), std::vector(std::begin(all), std::end(all)));
    // Rows are three wide, so (2, 1) is entry 1 * 3 + 2 = 5, the last one.
    EXPECT_EQ(read->Get(2, 1), (Pixel{77, 99, 3, 128}));
    EXPECT_FALSE(Picture::FromPng({1, 2, 3}));
}
TEST_F(DrawingTest, OpaquePicturesSideBySideLeaveNoGap)
{
    const Pixel two[] = {{200, 0, 0, 255}, {0, 200, 0, 255}};
    for (bool plain : {true, false}) {
        for (int i = 0; i < 6; ++i) {
            // A tile is 10.4 pixels wide, so most borders fall inside a pixel, where two half
            // covered edges could let the background through.
            auto* tile = Sheet({200, 0, 0, 255}, {float(i) * 1.04f - 3, 0, 0}, 1.04f);
            if (!plain) (tile->picture = Picture::Make(2, 1))->Set(0, 0, 2, 1, two);
        }
        Engine::Step();
        auto seen = camera->DrawNow(100, 100);
        // The row of tiles reaches from pixel 14.8 to 77.2, so these columns lie well inside it.
        for (int x = 16; x < 76; ++x) EXPECT_EQ(seen->Get(x, 50).a, 255) << "column " << x << (plain ? ", plain" : "");
        // Both rounds use the same scene, and tiles left from the first would hide gaps in the
        // second.
        for (auto* tile : FindAll<SpriteRenderer>()) DestroyNow(&tile->object());
    }
}
TEST_F(DrawingTest, NearerAndLaterIsInFront)
{
    // The sheets reach 1, 3 and 2 units from the middle, so each position below uncovers the next
    // one. Blue and green share a depth, and blue wins where they overlap because it came later.
    Sheet({255, 0, 0, 255}, {0, 0, -1}, 2);
    Sheet({0, 255, 0, 255}, {0, 0, 3}, 6);
    Sheet({0, 0, 255, 255}, {0, 0, 3}, 4);
    EXPECT_PIXEL(At(0, 0), (Pixel{255, 0, 0, 255}));
    EXPECT_PIXEL(At(1.5f, 0), (Pixel{0, 0, 255, 255}));
    EXPECT_PIXEL(At(2.5f, 0), (Pixel{0, 255, 0, 255}));
    EXPECT_PIXEL(At(4, 0), (Pixel{0, 0, 0, 0}));
}
TEST_F(DrawingTest, Shadings)
{
    // Colours are multiplied, and a tint counts twice: 0.5 changes nothing, while 128 * 2 * 0.6
    // gives 154 and 128 * 2 * 1 stops at 255. Half alpha turns 255 into 128 and leaves red, green
    // and blue as they were.
    struct { const char* name; Pixel picture; Colour point; Shading shading; Colour colour, tint; Pixel seen; } cases[] = {
        {"plain", {200, 100, 50, 255}, {}, Shading::sprite, {}, {}, {200, 100, 50, 255}},
        {"times colours", {200, 100, 50, 255}, {0.5f, 1, 1, 1}, Shading::sprite, {1, 0.5f, 1, 1}, {}, {100, 50, 50, 255}},
        {"half clear keeps its colour", {200, 100, 50, 255}, {1, 1, 1, 0.5f}, Shading::sprite, {}, {}, {200, 100, 50, 128}},
        {"alpha stays within bounds", {200, 100, 50, 255}, {1, 1, 1, 7}, Shading::sprite, {}, {}, {200, 100, 50, 255}},
        {"neutral tint", {200, 100, 50, 255}, {}, Shading::tinted, {}, {0.5f, 0.5f, 0.5f, 0.5f}, {200, 100, 50, 255}},
        {"a tint doubles", {128, 128, 128, 255}, {}, Shading::tinted, {}, {1, 0.6f, 0, 0.5f}, {255, 154, 0, 255}}};
    auto* s = Sheet({});
    for (auto& c : cases) {
        s->picture = Picture::Make(4, 4, c.picture);
        s->colour = c.point;
        // The sheet is reused, so shading, colour and tint are all set for each case and nothing
        // stays from the one before.
        auto& m = s->OwnMaterial();
        m.shading = c.shading;
        m.colour = c.colour;
        m.tint = c.tint;
        SCOPED_TRACE(c.name);
        EXPECT_PIXEL(At(0, 0), c.seen);
    }
}
TEST_F(DrawingTest, AMaterialIsSharedUntilItIsWritten)
{
    auto shared = std::make_shared<Material>();
    auto *a = Sheet({}), *b = Sheet({});
    a->material = b->material = shared;
    // The first write gives a its own material; b keeps the shared one, whose tint is still the
    // default.
    a->OwnMaterial().tint = {1, 0, 0, 1};
    EXPECT_EQ(b->material, shared);
    EXPECT_EQ(shared->tint, (Colour{0.5f, 0.5f, 0.5f, 0.5f}));
    auto* copy = Copy(&a->object())->Get<SpriteRenderer>();
    // Written after the copy was made, so the copy must still show the red of that moment.
    a->OwnMaterial().tint = {0, 1, 0, 1};
    EXPECT_EQ(copy->material->tint, (Colour{1, 0, 0, 1}));
    // Asking again gives the same material. A new one for each call would leave earlier references
    // pointing at a material no longer in use.
    auto* own = &a->OwnMaterial();
    EXPECT_EQ(&a->OwnMaterial(), own);
}
TEST_F(DrawingTest, APictureRunsAlongASheet)
{
    auto* o = new SceneObject("Ribbon");
    o->SetLocalScale({8, 2, 1});
    auto* m = o->Add<MeshRenderer>();
    m->mesh = Mesh::Square();
    auto& material = m->OwnMaterial();
    material.picture = Picture::Make(8, 8, {255, 0, 0, 255});
    // i % 4 and i / 4 fill columns 0 to 3 of all eight rows, the left half.
    for (int i = 0; i < 32; ++i) material.picture->Set(i % 4, i / 4, {0, 0, 255, 255});     // blue, then red
    // The sheet runs from -4 to 4 and the picture now fits twice, so blue and red change every two
    // units: blue from -4, red from -2, blue from 0, red from 2. An offset of half a picture swaps
    // them.
    material.pictureScale = {2, 1};
    const Pixel blue{0, 0, 255, 255}, red{255, 0, 0, 255};
    EXPECT_PIXEL(At(-3, 0), blue);
    EXPECT_PIXEL(At(-1, 0), red);
    EXPECT_PIXEL(At(1, 0), blue);
    EXPECT_PIXEL(At(3, 0), red);
    material.pictureOffset = {0.5f, 0};
    EXPECT_PIXEL(At(-3, 0), red);
    EXPECT_PIXEL(At(3, 0), blue);
}
TEST_F(DrawingTest, TurnedPicturesStayWhereTheyAre)
{
    auto* s = Sheet({255, 0, 0, 255}, {0, 0, 0}, 4);
    // Puts the lower left corner on the object's origin, so the sheet covers 0 to 4 in its own
    // space; 3.6 is just inside and 4.4 just outside.
    s->pivot = Vector2{0, 0};
    // A side of -1 mirrors the sheet. Both points stay less than 4.5 units from the middle and so
    // within the picture at every angle.
    for (float angle : {0.f, 0.5f, 30.f, 90.f, 200.f, 315.f}) for (float side : {1.f, -1.f}) {
        s->object().SetAngle(angle);
        s->object().SetLocalScale({side, 1, 1});
        Vector3 inside = s->object().ToWorld({3.6f, 0.4f, 0}), outside = s->object().ToWorld({4.4f, 0.4f, 0});
        SCOPED_TRACE(angle * side);
        EXPECT_EQ(At(inside.x, inside.y).a, 255);
        EXPECT_EQ(At(outside.x, outside.y).a, 0);
    }
}
TEST_F(DrawingTest, TextsHaveBoundsAndBreakAtBothLineEnds)
{
    auto* t = (new SceneObject("Label"))->Add<TextLabel>();
    // Both helpers leave their text on the label, so the bounds checked at the end are those of
    // the last text measured.
    auto height = [&](const char* text) { t->text = text; return t->WorldBounds().Size().y; };
    auto width = [&](const char* text) { t->text = text; return t->WorldBounds().Size().x; };
    t->fontSize = 20;
    t->characterSize = 0.5f;
    EXPECT_NEAR(height("a\nb"), 2 * height("a"), 1e-3);
    EXPECT_NEAR(height("a\r\nb"), 2 * height("a"), 1e-3);
    EXPECT_NEAR(width("<color=#ff0000>ab</color>"), width("ab"), 1e-3);
    // The label's font size is 20, so a tag of 40 doubles the width.
    EXPECT_NEAR(width("<size=40>ab</size>"), 2 * width("ab"), 1e-2);
    EXPECT_GT(width("a <size> b"), width("a  b"));         // what is no tag is text
    EXPECT_NEAR(width("数字"), 2, 0.1);                    // a sign of its own font is as wide as high
    t->anchor = Anchor::LowerRight;
    // The label stands at the origin, and with this anchor its text extends left and up from
    // there.
    EXPECT_NEAR(t->WorldBounds().max.x, 0, 1e-3);
    EXPECT_NEAR(t->WorldBounds().min.y, 0, 1e-3);
}
TEST_F(DrawingTest, LettersThatJoinAreDrawnJoined)
{
    auto width = [](const char* text) { return Fonts::Width(nullptr, false, text); };
    // A joined form must be clearly narrower than its parts laid side by side, here by more than
    // 0.2.
    EXPECT_LT(width("لا"), width("ل") + width("ا") - 0.2f);
    EXPECT_LT(width("क्ष"), width("क") + width("्") + width("ष") - 0.2f);
    EXPECT_LT(width("ক্ষ"), width("ক") + width("্") + width("ষ") - 0.2f);
    // Marks above a letter, and what is joined to an emoji, add no width of their own.
    EXPECT_NEAR(width("க்"), width("க"), 0.01f);
    EXPECT_NEAR(width("ที่"), width("ท"), 0.01f);
    EXPECT_NEAR(width("👩‍🚀"), width("👩"), 0.01f);
    EXPECT_NE(width("של"), width("שש"));                   // boxes are all alike
}
// Of two words the first is the lighter one. On which side does the other stand?
TEST_F(DrawingTest, NamesRunAsTheirLettersDo)
{
    auto* label = (new SceneObject("Label"))->Add<TextLabel>();
    // The first letter decides, not a digit before it: "1 שששש" runs from the right, "ii שששש"
    // from the left although its heavier word is Hebrew.
    for (auto& [name, isRightToLeft] : std::map<std::string, bool>{{"ii MMMM", false}, {"יי שששש", true}, {"יי-שששש", true}, {"اا سسسس", true}, {"ررر‌ضضض", true}, {"1 שששש", true}, {"ii שששש", false}, {"יי MMMM", true}})
        for (float wrap : {0.f, 50.f}) {
            label->text = name;
            label->wrap = wrap;
            Engine::Step();
            auto picture = camera->DrawNow(100, 100);
            // Adds up the alpha of both halves, with column x against 99 - x. Read from the right,
            // the light first word stands on the right and the left half is the heavier one.
            long left = 0, right = 0;
            for (int y = 0; y < 100; ++y) for (int x = 0; x < 50; ++x) { left += picture->Get(x, y).a; right += picture->Get(99 - x, y).a; }
            EXPECT_EQ(left > right, isRightToLeft) << name << ", wrapped at " << wrap << ": " << left << " " << right;
        }
}
TEST_F(DrawingTest, LinesBreakWhereAsianTextsMay)
{
    for (std::string text : {"あいうっと。", "かたち（かく）", "กินที่นี่", "ไปเที่ยวเล่น"}) for (float wrap : {0.5f, 2.5f, 3.5f, 4.5f}) {
        auto layout = TextLayout::Of(text, nullptr, false, 1, 1, wrap);
        std::string all;
        for (auto& line : layout.lines) {
            ASSERT_EQ(line.pieces.size(), 1u) << text << wrap;
            auto& piece = line.pieces[0].text;
            // The pieces put together must give the text again, so a break neither drops nor adds
            // anything.
            all += piece;
            // Closing signs, small kana and Thai marks belong to what precedes them and can't
            // begin a line; the opening signs in the next loop belong to what follows and can't
            // end one.
            for (auto closing : {"。", "っ", "）", "ิ", "ี", "่"}) EXPECT_FALSE(piece.starts_with(closing)) << wrap << piece;
            for (auto opening : {"（", "เ", "ไ"}) EXPECT_FALSE(piece.ends_with(opening)) << wrap << piece;
        }
        EXPECT_EQ(all, text);
    }
}
// The path reaches beyond the view on all sides, so every pixel is fully covered up to the border.
// That holds for sides below 999.
static std::shared_ptr<Picture> Area(const char* colour, int width = 100, int height = 100)
{
    auto size = std::to_string(width) + " " + std::to_string(height);
    return PictureCare::FromSvg("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 " + size + "\" fill=\"" + colour + "\"><path d=\"M-9 -9H999V999H-9Z\"/></svg>");
}
TEST_F(DrawingTest, ADrawingFillsItsPixels)                // or tiles show hairlines
{
    const struct { int width, height; float across, up; } cases[] = {{100, 100, 2, 2}, {100, 70, 3.33f, 1.17f}, {30, 100, 0.77f, 7.7f}, {100, 100, 9, 1.5f}};
    for (auto& c : cases) {
        auto* s = Sheet({});
        s->picture = Area("#00f", c.width, c.height);
        s->size = {c.across, c.up};
        // Looks 0.1 units, one pixel, inside each corner and compares exactly, since a border
        // pixel that is slightly clear would pass a comparison with tolerance.
        for (float x : {-1, 1}) for (float y : {-1, 1}) EXPECT_EQ(At(x * (c.across / 2 - 0.1f), y * (c.up / 2 - 0.1f)), (Pixel{0, 0, 255, 255})) << c.across;
        DestroyNow(&s->object());
    }
}
struct KeptDrawingsTest : DrawingTest {
    void SetUp() override
    {
        DrawingTest::SetUp();
        // The camera still shows ten units, so one unit is now 30 pixels.
        Screen::Resize(300, 300);
        Files::SetCacheFolder(data / "cache");
    }
    std::vector<std::filesystem::path> Kept()              // one for each drawing made
    {
        // Comes before the listing so that drawings still on their way to a file are counted. The
        // folder may not exist as long as nothing was kept, which counts as none.
        KeptDrawings::Finish();
        auto folder = data / "cache/Drawings 2";
        return Files::FolderExists(folder) ? Files::List(folder) : std::vector<std::filesystem::path>();
    }
    Pixel Middle()
    {
        auto shot = Drawing::Shot();
        return shot->Get(shot->Width() / 2, shot->Height() / 2);
    }
};
TEST_F(KeptDrawingsTest, ADrawingIsReadInsteadOfMadeAnew)
{
    auto* s = Sheet({}, {}, 5);
    s->picture = Area("#00f");
    EXPECT_EQ(Middle(), (Pixel{0, 0, 255, 255}));
    ASSERT_EQ(Kept().size(), 1u);
    auto blue = Kept()[0];
    s->picture = Area("#f00");
    EXPECT_EQ(Middle(), (Pixel{255, 0, 0, 255}));
    ASSERT_EQ(Kept().size(), 2u);
    // The comparison serves as an index: if blue is listed first it is 1, else 0, so either way
    // the other file is overwritten.
    Files::Copy(blue, Kept()[Kept()[0] == blue]);          // who reads the red one gets the blue one now
    // Without its textures the renderer has to go back to the files, which shows which of them it
    // reads.
    PictureCare::DropTextures();
    EXPECT_EQ(Middle(), (Pixel{0, 0, 255, 255}));
    // A file that can't be read must lead to a new drawing, so the sheet is red again.
    for (auto& file : Kept()) Files::WriteText(file, "damaged");
    PictureCare::DropTextures();
    EXPECT_EQ(Middle(), (Pixel{255, 0, 0, 255}));
}
TEST_F(KeptDrawingsTest, WhatGrowsForAMomentIsNotDrawnAnew)
{
    auto* s = Sheet({}, {}, 5);
    s->picture = Area("#00f");
    // Sets the scale, draws that many pictures and gives the number of drawings made so far, so
    // the counts below add up over the calls.
    auto after = [&](float scale, int pictures) {
        s->object().SetLocalScale({scale, scale, 1});
        for (int i = 0; i < pictures; ++i) Middle();
        return Kept().size();
    };
    EXPECT_EQ(after(1, 1), 1u);
    // Ten pictures at 1.12 are too few for a new drawing, and returning to 1 starts the wait
    // afresh. Thirty in a row are enough, while a scale of 1.5 gets its drawing at once.
    for (int hop = 0; hop < 2; ++hop) { EXPECT_EQ(after(1.12f, 10), 1u); EXPECT_EQ(after(1, 5), 1u); }
    EXPECT_EQ(after(1.12f, 30), 2u);                       // it stays so large
    EXPECT_EQ(after(1.5f, 1), 3u);
}
static std::shared_ptr<Picture> Disc() { return PictureCare::FromSvg("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 100 100\"><circle cx=\"50\" cy=\"50\" r=\"40\"/></svg>"); }
TEST_F(KeptDrawingsTest, WhatIsNotSeenYetIsMadeReadyButForSkiesManyScreensWide)
{
    auto* s = Sheet({}, {}, 5);
    // Fully clear but still in the scene, so any drawing found later was made ahead of need.
    s->colour.a = 0;
    auto after = [&](float size) {
        // A new picture for each size, so nothing made for an earlier one can serve.
        s->picture = Disc();
        s->size = {size, size};
        for (int i = 0; i < 4; ++i) { Engine::Step(); Middle(); }
        PictureCare::DropTextures();                       // waits for what is being drawn
        return Kept().size();
    };
    EXPECT_EQ(after(900), 0u);
    EXPECT_EQ(after(5), 1u);
}
TEST_F(KeptDrawingsTest, ASkyOfManyScreensTakesMemoryForFive)
{
    auto* s = Sheet({}, {}, 5);
    s->picture = Disc();
    s->size = {900, 900};
    Middle();
    int pixels = 0, width = 0, height = 0;
    // Reads width and height from the end of the file's name, as in "-240x240", starting at the
    // last dash. Names of another form are left out of the sum.
    for (auto& strip : Kept()) if (auto name = strip.string(); std::sscanf(name.c_str() + name.rfind('-'), "-%dx%d", &width, &height) == 2) pixels += width * height;
    // At 30 pixels a unit the whole sky would be 27000 pixels wide and high; the strips together
    // may hold about 450000, five screens of 300 x 300.
    EXPECT_NEAR(pixels, 5 * 300 * 300, 2000);
}
TEST_F(KeptDrawingsTest, AStretchedAreaIsDrawnNoLargerThanItsDetail)
{
    auto* s = Sheet({}, {}, 5);
    s->picture = Area("#00f");
    // Covers 270 x 120 pixels on the screen, yet the file is square like the drawing's own view.
    s->size = {9, 4};
    Middle();
    ASSERT_EQ(Kept().size(), 1u);
    EXPECT_TRUE(Kept()[0].string().ends_with("-240x240")) << Kept()[0];
}
TEST_F(KeptDrawingsTest, WhatLooksAlikeAllOverNeedsFewPixels)
{
    // Twice as wide as what the camera shows, so the one colour fills the whole screen.
    auto* s = Sheet({}, {}, 20);
    s->picture = Area("#00f");
    EXPECT_EQ(Middle(), (Pixel{0, 0, 255, 255}));
    EXPECT_EQ(Kept().size(), 0u);                          // not worth a file
}
TEST_F(DrawingTest, APictureThatCantBeReadCantBeMissed)
{
    // Loading gives a picture even when the file can't be read: a magenta one, along with a single
    // error that names the file.
    auto p = Content::Load<Picture>("Test/Broken");
    ASSERT_TRUE(p);
    EXPECT_EQ(p->Get(8, 0), (Pixel{255, 0, 255, 255}));
    auto told = Take(LogType::Error);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_NE(told[0].find("Test/Broken.png"), std::string::npos);
}
TEST_F(DrawingTest, ThePictureSuitsTheWindowAndTheRoom)
{
    using enum Orientation;
    const std::vector upright{Portrait, PortraitUpsideDown}, lying{LandscapeRight, LandscapeLeft};
    // Each row starts from the window the last one left; an empty size changes only the room. A
    // window of 768 x 1024 turns with the room, one pulled wide stays as it is. In the lying room
    // 683 x 740 is cut to 546 high, four fifths of the width, and the upright room gets all 740
    // back, so the pulled size must outlast the room.
    struct { const char* what; std::vector<Orientation> room; Vector2 pulled, picture; } steps[] = {
        {"maximized", upright, {1366, 749}, {1366, 749}},
        {"the next room", lying, {}, {1366, 749}},
        {"no longer maximized", lying, {768, 1024}, {1024, 768}},
        {"the window turns with the room", upright, {}, {768, 1024}},
        {"pulled wide", upright, {1300, 300}, {1300, 300}},
        {"no strip in the next room", upright, {}, {1300, 300}},
        {"half the screen", lying, {683, 740}, {683, 546}},
        {"the other way round", upright, {}, {683, 740}}};
    for (auto& s : steps) {
        Screen::Allow(s.room);
        if (s.pulled.x > 0) WindowCare::Resized(int(s.pulled.x), int(s.pulled.y));
        EXPECT_EQ((Vector2{float(Screen::Width()), float(Screen::Height())}), s.picture) << s.what;
    }
}
