/*
 * Builds column additions, either with rods standing on two bars or with balls in the air, and
 * registers the levels that use them. EachDigit takes the addends and the sum apart and hands each
 * digit its column, so both kinds share one layout. The numbers come from the fixed table Sums or
 * are drawn by DrawSum when a level begins. The caller supplies the result, which isn't worked out
 * or checked here.
 */
#include "creatures/NumFactory.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "foundation/geometry/MathUtil.h"
#include "levels/LevelGenerator.h"
#include "levels/SceneZoom.h"
#include "sandbox/receptors/ReceptorContainers.h"

// Additions as children write them on paper: a column for each place, the digits of the sum wait below
namespace Veltrix::Duvorov::Core::GameDesign {
struct Column { float rodReceptor, rod, ballReceptor, ball; };
// The index is the power of ten: ones at the right in row 0, thousands at the left in row 3.
constexpr Column Columns[] = {{7.3f, 7.5f, 6, 6}, {2.3f, 3, 2, 3}, {-3.7f, -3, -2, 0}, {-8.7f, -7.5f, -6, -3}};        // from the ones on
constexpr float Bars[] = {12.25f, 22.25f};                 // their upper edges: the addends stand on them

// The digits above zero that have a column, from the ones on
template<class F> static void EachDigit(int number, F f)
{
    auto digits = MathUtil::GetArrayFromNumber(number);
    // Zeros are passed over but still count as a place: 1000 gives one call, with digit 1, k 3 and
    // the last column. Digits beyond the fourth are dropped, because Columns ends there.
    for (int k = 0; k < std::min(int(digits.size()), 4); ++k) if (digits[size_t(k)] != 0) f(digits[size_t(k)], k, Columns[k]);
}

void LevelGenerator::CreateLvlStructuredAddition(int i, int j, int result, bool help)
{
    if (SceneZoom::Instance) {
        SceneZoom::Instance->MaxSize = 16.5f;
        SceneZoom::Instance->m_askSwitch = true;
    }
    SetBounds({-10, 0, 0}, {10, 40, 0});
    SelectBkg("BG6");
    // The stands ask for bare digits, whatever their column: 37 makes a 7 and a 3, not a 30. The
    // column alone carries the place.
    EachDigit(result, [&](int digit, int, const Column& at) { CreateReceptor({at.rodReceptor, rY, 0}, digit, 0, {{"ShowShadow", help}}); });
    Copy(Content::Load<Template>("Prefab/Levels/WrittenSum"), Vector3{}, {}, Find("/World"));
    auto addend = [&](int number, float bar) {
        // Half the digit is added because a rod is placed by its middle: a 4 on the lower bar goes
        // to 14.25 and its foot rests at 12.25. Rods beyond the ones column come folded.
        EachDigit(number, [&](int digit, int k, const Column& at) { CreateNum(NumType::BLOC, digit, {at.rod, bar + float(digit) / 2, 0}, k > 0); });
    };
    addend(i, Bars[0]);
    addend(j, Bars[1]);
}
void LevelGenerator::CreateLvlStructuredAdditionWithFlameBalls(int i, int j, int result)
{
    SelectBkg("BG5");
    // Here the full value counts, unlike with rods: 37 makes receptors for 7 and 30, and the balls
    // are sized the same way.
    EachDigit(result, [&](int digit, int k, const Column& at) { CreateReceptor({at.ballReceptor, rY, 0}, digit * PowerOfTen(k), k, {{"RType", ReceptorBase::ReceptorType::BALL}}); });
    auto addend = [&](int number, float y) {
        EachDigit(number, [&](int digit, int k, const Column& at) { CreateNum(NumType::BALL, digit * PowerOfTen(k), {at.ball, y, 0}, true); });
    };
    addend(i, 6);
    addend(j, 10);
}

// ---- levels -------------------------------------------------------------------------------------------------
struct Sum { int i, j, result; bool help = false; };
// The results are written out by hand, so i + j has to be kept equal to result, and within four
// digits.
constexpr Sum Sums[] = {
    {3, 4, 7, true}, {15, 22, 37, true}, {6, 6, 12, true}, {9, 4, 13, true}, {275, 414, 689}, {18, 24, 42},
    {27, 55, 82}, {5613, 2281, 7894}, {2222, 6666, 8888}, {88, 2, 90}, {999, 1, 1000}, {4538, 2595, 7133}};

// Each column's sum stays below ten, or carries into the next
static Sum DrawSum(int columns, bool carries)
{
    Sum s{0, 0, 0};
    for (int k = 0; k < columns; ++k) {
        // Int leaves out its upper bound: with a carry a column adds up to 10 to 18, without one
        // to 2 to 8.
        int sum = carries ? Random::Shared().Int(10, 19) : Random::Shared().Int(2, 9);
        // Both parts stay digits from 1 to 9. A carrying 15 is split with a from 7 to 9, which
        // leaves 8 to 6; starting at half the sum keeps the rest from reaching ten.
        int a = carries ? Random::Shared().Int(sum / 2, 10) : Random::Shared().Int(1, sum);
        s.i += a * PowerOfTen(k);
        s.j += (sum - a) * PowerOfTen(k);
        // The whole column sum is added at its place, so carries work themselves out: 12 in the
        // ones and 15 in the tens make 162. Three carrying columns reach 1998 at most, which still
        // fits the four columns.
        s.result += sum * PowerOfTen(k);
    }
    return s;
}
static const auto written = [] {
    for (int n = 1; auto& sum : Sums) {
        // The first sum has no number in its name, the next ones go on with 02, 03 and so on.
        auto number = n == 1 ? "" : ToText(n, "00");
        ++n;
        LevelGenerator::Entry("Lvl_VerticallyWrittenAdditionRods" + number, [sum](LevelGenerator& levels, float) { levels.CreateLvlStructuredAddition(sum.i, sum.j, sum.result, sum.help); });
        LevelGenerator::Entry("Lvl_VerticallyWrittenAdditionBalls" + number, [sum](LevelGenerator& levels, float) { levels.CreateLvlStructuredAdditionWithFlameBalls(sum.i, sum.j, sum.result); });
    }
    for (int columns : {1, 2, 3}) for (bool carries : {false, true})
        LevelGenerator::Entry(Format("Lvl_AdditionVerticallyWritten_{0}{1}", columns, carries ? "Complex" : "Simple"), [=](LevelGenerator& levels, float) {
            // Drawn inside the script, so the level has a new sum whenever it begins.
            auto sum = DrawSum(columns, carries);
            levels.CreateLvlStructuredAddition(sum.i, sum.j, sum.result, false);
        });
    return true;
}();
static const LevelGenerator::Entry structured("Lvl_StructuredAdditionFlameBalls", [](LevelGenerator& levels, float) { levels.CreateLvlStructuredAdditionWithFlameBalls(1234, 4921, 6155); });
}
