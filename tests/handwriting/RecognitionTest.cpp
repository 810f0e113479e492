/*
 * Feeds drawn strokes to KoRecognition and checks which letter it names, then tests the pieces
 * around it: relations between lines, the cutting of strokes into lines, curves and loops, saved
 * drawings and glyph splines. Found is the way in for the reading tests: it analyses the strokes,
 * keeps the longest time in slowest and returns the letter's name, whose first character is the
 * digit. ExpectBelow belongs at the end of a test, as it judges the calls before it.
 * SetDistEquality is static, so the geometry tests set it themselves before they measure.
 */
#include "Drawn.h"
#include "engine/content/Content.h"
#include "engine/base/Files.h"
#include "handwriting/recogniser/KoRecognition.h"
#include "support/EngineTest.h"

using namespace Veltrix::Duvorov;
using Drawn::Points;

class RecognitionTest : public EngineTest {
protected:
    KoRecognition reco;
    double slowest = 0;                                    // milliseconds of work
    std::string Name() const { return reco.m_NumLetterFound < 0 ? "none" : reco.m_LetterBk->m_LLetter[size_t(reco.m_NumLetterFound)]->m_Name; }
    std::string Found(const std::vector<Points>& strokes)
    {
        auto work = [&] {
            auto begin = std::clock();
            reco.AnalyseLLPnt(strokes, 0, 1, 3);
            return double(std::clock() - begin) * 1000 / CLOCKS_PER_SEC;
        };
        slowest = std::max(slowest, std::min(work(), work()));         // a busy machine hardly stumbles twice at the same place
        return Name();
    }
    // Does nothing under the address sanitizer, which slows the work down; the cast there only
    // keeps the unused parameter quiet.
    void ExpectBelow(double milliseconds) const
    {
#ifndef __SANITIZE_ADDRESS__
        EXPECT_LT(slowest, milliseconds);
#else
        (void)milliseconds;
#endif
    }
};

TEST_F(RecognitionTest, ReadsWhatChildrenWrite)
{
    Random random(7);
    int right = 0, all = 0;
    for (std::string glyph : {"0", "1", "1bis", "2quad", "3", "4bis", "4ter", "5", "6", "7", "7bis", "8", "9", "9bis"}) {
        std::map<std::string, int> letters;                // shown, so that a change for the worse is seen
        int here = 0, tries = 40;
        for (int i = 0; i < tries; ++i) {
            auto name = Found(Drawn::Written(glyph, random.Float(0.9f, 2.7f), random));
            ++letters[name];
            // Another form of the same digit will do, so 42 counts for 4bis; "none" begins with an
            // n and counts as wrong.
            here += name[0] == glyph[0];
        }
        std::printf("%6s: %d of %d right", glyph.c_str(), here, tries);
        for (auto& [name, times] : letters) std::printf("   %s x%d", name.c_str(), times);
        std::puts("");
        // At least 32 of 40 for each glyph, but 532 of the 560 in all, so only a few forms may be
        // that weak.
        EXPECT_GE(here * 10, tries * 8) << glyph;
        right += here;
        all += tries;
    }
    EXPECT_GE(right * 20, all * 19);
    ExpectBelow(5);
}

// Scribbles of all sorts: wild walks, zigzags, stars and bundles of loops
static Points Scribble(int sort, size_t count, Random& random)
{
    Points p{{0, 0}};
    float angle = random.Float(0, 6), turn = 0, size = random.Float(1, 4);
    for (int i = 0; p.size() < count; ++i) {
        if (sort == 0) {
            turn = turn * 0.9f + random.Float(-0.3f, 0.3f);
            angle += turn;
            // The pull back by 3 percent balances the step of 0.15 at a distance of 5, so the walk
            // never gets further than that from its start.
            p.push_back(p.back() + Vector2{std::cos(angle), std::sin(angle)} * 0.15f - p.back() * 0.03f);
        } else if (sort == 1) p.push_back({PingPong(float(i) * 0.19f, size) + random.Float(-0.05f, 0.05f), float(i) * 0.01f + float(i % 9) * 0.02f});
        else if (sort == 2) {
            // Each tip lies 2.5 radians on from the last, which makes the star. The way there goes
            // in steps of 0.19 and ends within 0.2 of the tip, so it cannot overshoot; it also
            // breaks off once count is reached.
            Vector2 from = p.back(), to = Vector2{std::cos(float(i) * 2.5f), std::sin(float(i) * 2.5f)} * size * random.Float(0.6f, 1.f);
            while (p.size() < count && Distance(p.back(), to) > 0.2f) p.push_back(p.back() + (to - from).Normalized() * 0.19f);
        } else p.push_back({std::cos(float(i) * 0.2f) * size + float(i) * 0.01f, std::sin(float(i) * 0.23f) * size});
    }
    return p;
}
TEST_F(RecognitionTest, RefusesScribbles)
{
    Random random(3);
    int refused = 0, all = 0;
    for (size_t count : {100, 200, 500}) for (int sort = 0; sort < 4; ++sort) for (int i = 0; i < 12; ++i, ++all) refused += Found({Scribble(sort, count, random)}) == "none";
    std::printf("%d of %d scribbles refused, the slowest took %.1f ms\n", refused, all, slowest);
    EXPECT_GE(refused * 10, all * 9);
    ExpectBelow(50);
}

TEST_F(RecognitionTest, OneLetterCanBeAskedFor)
{
    Points stick{{0, 0}, {0, 0.3f}, {0, 0.6f}, {0, 0.9f}, {0, 1.2f}, {0, 1.5f}};
    // The second argument picks the letter: 3 gives "12" and 2 gives "1", even where the drawing
    // does not fit, and then the percentage is -1. Found passes 0 and leaves the choice to the
    // strokes.
    reco.AnalyseLLPnt({stick}, 3, 1, 3);
    EXPECT_EQ(Name(), "12");
    EXPECT_EQ(reco.m_PercentLetterFound, 1);
    reco.AnalyseLLPnt({stick}, 2, 1, 3);                   // its flag is missing
    EXPECT_EQ(Name(), "1");
    EXPECT_EQ(reco.m_PercentLetterFound, -1);

    EXPECT_EQ(Found({stick}), "12");
    EXPECT_EQ(Found({}), "none");
    EXPECT_EQ(reco.m_ScaleLetterFound, -1);
    EXPECT_EQ(reco.SaveResult_LL("3", 1).m_NameLetterFound, "null");
    EXPECT_EQ(reco.SaveResult_LL("3", 1).m_ScaleLetterFound, 1);
}

// The relations that tell a closed 4 from an open one
TEST_F(RecognitionTest, LettersKnowHowTheirLinesMeet)
{
    using Pos = KoRecoRelation::PntPos;
    struct { const char* letter; int line1, line2; Pos on1, on2; } cases[] = {
        {"4", 0, 1, Pos::AtEnd, Pos::AtEnd}, {"4", 1, 2, Pos::Inside, Pos::Inside}, {"42", 0, 1, Pos::OutSide, Pos::OutSide}, {"43", 1, 2, Pos::Inside, Pos::AtEnd},
        {"44", 1, 2, Pos::AtEnd, Pos::AtEnd}, {"45", 1, 2, Pos::OutSide, Pos::OutSide}, {"5", 1, 2, Pos::AtEnd, Pos::AtEnd}, {"72", 1, 2, Pos::OutSide, Pos::OutSide}, {"2", 0, 1, Pos::OutSide, Pos::OutSide}};
    EXPECT_EQ(reco.m_LetterBk->m_LLetter.size(), 24u);
    for (auto& c : cases) for (auto& l : reco.m_LetterBk->m_LLetter) if (l->m_Name == c.letter) {
        auto& link = l->m_LLStrokeLink[size_t(c.line1)][size_t(c.line2)];
        EXPECT_TRUE(link.m_PPos1 == c.on1 && link.m_PPos2 == c.on2) << c.letter << " " << c.line1 << c.line2;
    }
    KoRecoRelationFunc::SetDistEquality(0.2f);
    struct { float y; Pos expected; } places[] = {{0.3f, Pos::InsideNearEnd}, {-0.3f, Pos::OutSideNearEnd}, {0.5f, Pos::Inside}, {1.5f, Pos::OutSide}, {0.1f, Pos::AtEnd}};
    // With 0.2 as the reach of an end, on a line from 0 to 1: 0.1 still is the end, 0.3 is inside
    // but near it, and 0.5 is plainly inside.
    for (auto& p : places) EXPECT_EQ(int(KoRecoRelationFunc::WhereIsPntInLine({0, p.y}, {0, 0}, {0, 1})), int(p.expected)) << p.y;
    KoRecoRelation atEnds(Pos::AtEnd, Pos::AtEnd, 0, 1);
    EXPECT_FLOAT_EQ(atEnds.CompareRelation({Pos::InsideNearEnd, Pos::OutSideNearEnd, 0, 1}), 0.81f);
    EXPECT_EQ(atEnds.CompareRelation({Pos::Inside, Pos::AtEnd, 0, 1}), 0);
}

TEST_F(RecognitionTest, StrokesAreCutIntoLinesCurvesAndLoops)
{
    KoRecoRelationFunc::SetDistEquality(0.2f);
    Points straight;
    for (int i = 0; i < 10; ++i) straight.push_back({0, float(i) * 2 / 9});
    auto lines = KoStrokeLine::FindLines(straight, 0.5f);
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0].ID2, 9);
    EXPECT_TRUE(KoStrokeCurve::FindCurves(straight).empty());

    EXPECT_TRUE(KoStrokeCurve::FindCurves({{0, 0}, {1, 0}, {1, 1}, {2, 1}}).empty());       // left, then right
    auto curves = KoStrokeCurve::FindCurves({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
    ASSERT_EQ(curves.size(), 1u);
    EXPECT_EQ(curves[0].ID2, 3);
    KoStrokeCurve openBelow(0, 0, 150, 270), drawn({});
    // From 180 to 270 degrees, the latter written as -Pi / 2, which lies within the model's 150 to
    // 270; the second try, 0 to 90, lies outside.
    drawn.m_AlphaMin = Pi;
    drawn.m_AlphaMax = -Pi / 2;
    EXPECT_EQ(drawn.IsValidForModel(openBelow), 1);
    drawn.m_AlphaMin = 0;
    drawn.m_AlphaMax = Pi / 2;
    EXPECT_EQ(drawn.IsValidForModel(openBelow), 0);

    // A small loop within a large one goes first; one narrower than what counts as near is none
    Points knot{{0, 0}, {4, 0}, {4, 2}, {3, 2}, {3, 1}, {5, 1}, {5, 4}, {1, 4}, {1, -1}};
    // The knot crosses itself at (4, 1), which closes a square of side 1, and at (1, 0), which
    // closes the large loop.
    auto loops = KoStrokeLoop::FindAllLoop(knot);
    ASSERT_EQ(loops.size(), 2u);
    EXPECT_LT(loops[0].GetLength(), loops[1].GetLength());
    EXPECT_TRUE(KoStrokeLoop::FindAllLoop({{0, 0}, {4, 0}, {4, 0.3f}, {2, 0.3f}, {2, -1}}).empty());
}

TEST_F(RecognitionTest, DrawingsAreKeptAsText)
{
    KoFile::Info drawing;
    drawing.m_LLPnt = {{{1.25f, -0.5f}, {0, 2}}};
    drawing.m_NameLetterFound = "42";
    drawing.m_NameLetterTarget = "../4";
    drawing.m_ReadabilityTarget = 2;
    drawing.m_TimeOfWriting = DateTime::Of(2026, 12, 18, 1, 51, 0);
    EXPECT_EQ(drawing.ToString(), "V1\r\n1\r\n2\r\n(1.2500,-.5000);(.0000,2.0000)\r\nFalse\r\n42\r\n0\r\n12/18/2026 01:51:00\r\n../4\r\n2\r\n");

    // Two in the same second are two files, whatever the target is called
    Files::SetFolders(data, data / "app", data);
    Files::MakeFolder(data / "app");
    Files::MakeFolder(data / "Data/RawData");
    KoFile files;
    for (int i = 0; i < 2; ++i) files.SaveInfo("RawData", drawing);
    files.StartFiles("RawData");
    EXPECT_EQ(files.m_LFiles.size(), 2u);

    KoFile::Info read;
    read.Parse(drawing.ToString());
    // Points do not come back as written: (1.25, -0.5) is read as (-1.375, 8.75), so reading and
    // writing are not each other's reverse.
    EXPECT_EQ(read.m_LLPnt[0][0], (Vector2{-2 + 0.625f, 10 - 1.25f}));
    EXPECT_EQ(read.m_TimeOfWriting, drawing.m_TimeOfWriting);
    EXPECT_EQ(read.m_ReadabilityTarget, 2);
    read = {};
    read.Parse("1\n1\n(1,1)\ntrue\n7\n1.5\n12/18/2026 01:51:00\n");              // an older one
    EXPECT_TRUE(read.m_LetterFound);
    EXPECT_EQ(read.m_NameLetterTarget, "-1");
    // Nothing at all, a bare header, fewer points than announced, a wrong separator and a word
    // that is no truth value: each has to throw.
    for (auto* broken : {"", "V1", "V1\n1\n2\n(1,1)\n", "V1\n1\n1\n(1;1)\n", "V1\n0\nperhaps\n"}) EXPECT_ANY_THROW(read.Parse(broken)) << broken;
}

TEST_F(RecognitionTest, GlyphsBendSmoothlyBetweenCorners)
{
    KoLetterDraw seven;
    seven.m_Name = "7bis";
    seven.LoadLPnt();
    Colour colour;
    Vector2 corner = seven.GetStroke(0).m_LPntFrame[2];
    float nearest = 100;
    for (int i = 1; i < seven.GetNbSplinePnt(); ++i) {
        Vector2 p = seven.GetSplinePnt(i, colour);
        EXPECT_LE(Distance(p, seven.GetSplinePnt(i - 1, colour)), 11);
        nearest = std::min(nearest, Distance(p, corner));
        EXPECT_LE(p.x, corner.x + 0.1f);                   // it does not swing out
    }
    EXPECT_EQ(nearest, 0);
    EXPECT_EQ(seven.GetStrokeNum(seven.GetNbSplinePnt()), -1);
    Files::SetFolders(data, data, data);
    seven.SaveLPnt();
    EXPECT_EQ(Files::ReadText(data / "RecoNumber/Lines/7bis.txt"), Content::Load<TextAsset>("RecoNumber/Lines/7bis")->text);
    // Starts as a copy of the 7, so LoadLPnt has to replace the strokes; if it added to them, the
    // count after Concat would be above 2.
    KoLetterDraw zero = seven;
    zero.m_Name = "0";
    zero.LoadLPnt();
    EXPECT_EQ(zero.GetStrokeColor(0), (Colour{0, 0, 0, 1}));
    seven.Concat(zero, -100, 0);
    EXPECT_EQ(seven.GetNbStroke(), 2);
    EXPECT_EQ(seven.GetStrokeColor(0), zero.GetStrokeColor(0));
    // Concat puts the strokes of zero in front, moved 100 to the left, and they keep their colour.
    EXPECT_EQ(seven.GetFirstSplinePnt(colour), zero.GetFirstSplinePnt(colour) - Vector2(100, 0));
}
