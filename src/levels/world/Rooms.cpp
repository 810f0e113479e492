/*
 * Makes up the rooms of the journey and fits them to how far the child has come. OrderMap lays out
 * planets, rows and rooms, InitiateGeneratedLevels sorts the forms by difficulty, and both must
 * have run before GenerateLevel picks a form for the present place. Lvl_CategoryReceptorHeight
 * then draws the numbers, asks for them by receptors or by a wave, and gives creatures to make
 * them from. What is given is worked out from what is asked, so the numbers come first; the
 * remaining functions find places for it in the camera's view.
 */
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "levels/LevelGenerator.h"
#include "levels/world/waves/ZombieWave.h"
#include "sandbox/receptors/ReceptorBase.h"
#include "sandbox/toolbox/ToolBox.h"
#include "shell/EachChildAnew.h"

// The rooms between the two ends of a row: each asks for numbers, and gives what the child needs to make them
namespace Veltrix::Duvorov::Core::GameDesign {
RESETS(LevelGenerator::CurrentMapX)
RESETS(LevelGenerator::CurrentMapY)
RESETS(LevelGenerator::CurrentMapZ)
static const EachChildAnew journey([] { LevelGenerator::CurrentMapX = LevelGenerator::CurrentMapY = LevelGenerator::CurrentMapZ = 0; });
static const LevelGenerator::Entry challenge("GenerateLevel", [](LevelGenerator& levels, float x) { levels.GenerateLevel(x); });

// Three planets of five rows, with five rooms in a row, read as m_LevelMap[Z][Y][X]. MapLoader
// takes the lengths from here when it steps on, so a longer row needs no change there.
void LevelGenerator::OrderMap()
{
    std::vector<LvlFunc> row{LvlFunc("Lvl_GoHubBack"), LvlFunc("GenerateLevel"), LvlFunc("GenerateLevel"), LvlFunc("GenerateLevel"), LvlFunc("Lvl_GoHub")};
    m_LevelMap.assign(3, {5, row});
}
// How a form gives the numbers: exactly, two as one sum, more than is asked so that it must be cut, or less beside an open pipe
enum class Gives { Exact, Paired, Oversized, Partial };
// Indexed by formBaseId % 5, so formBases must keep its rows in groups of five: form 12 is of kind
// 2 and gives as entry 2, Oversized.
constexpr Gives Giving[5] = {Gives::Exact, Gives::Paired, Gives::Oversized, Gives::Oversized, Gives::Partial};         // of each kind's five forms

// The product of the four factors is the key, and forms with the same product share one list:
// difficulty 1 with five numbers and 1.25 with four both come to 5 at equal speed and size.
void LevelGenerator::InitiateGeneratedLevels()
{
    formBases = {{0, 1}, {0, 1.25f}, {0, 2}, {0, 2.5f}, {0, 1.25f},
                 {1, 1.25f}, {1, 4}, {1, 4.25f}, {1, 4.5f}, {1, 3},
                 {2, 1.5f}, {2, 5}, {2, 6}, {2, 7}, {2, 4}};
    for (int form = 0; form < int(formBases.size()); ++form) {
        auto& base = formBases[size_t(form)];
        // Kind 1 keeps its rows in formBases but gets no place among the choices, so GenerateLevel
        // never draws it.
        if (base.kind == 1) continue;
        for (int count = 1; count <= 5; ++count) for (int speed = 0; speed < 4; ++speed) for (int huge = 0; huge < 2; ++huge)
            formByDifficulty[base.difficulty * float(count) * speedDifficulty[size_t(speed)] * hugeDifficulty[size_t(huge)]].push_back({form, count, speed, huge});
    }
}
// The place handed in is not used: the room is built at 0.
void LevelGenerator::GenerateLevel(float)
{
    auto log = [](const char* what, auto value) { Log::Info(Format("{0}{1}", what, value)); };
    log("Lvl name:", Format("{0}-{1}", CurrentMapZ, CurrentMapY));
    // Rows are counted from 1 across the planets: the first row of the second planet is 5 + 1 = 6
    // of 15.
    int current = CurrentMapY + 1, total = 0;
    for (size_t planet = 0; planet < m_LevelMap.size(); ++planet) {
        if (int(planet) < CurrentMapZ) current += int(m_LevelMap[planet].size());
        total += int(m_LevelMap[planet].size());
    }
    log("LvlCountCurrent:", current);
    log("LvlCountmax:", total);
    log("Room:", CurrentMapX);
    // Difficulty rises with the rows and again within a row. In row 6 of 15, room 1 asks for 0.4 *
    // (1/6 + 0.5), about 0.27 of the hardest; room 3 of the last row asks for all of it. The table
    // must not be empty, or rbegin has nothing to read.
    float hardest = formByDifficulty.rbegin()->first, required = hardest * (float(current) / float(total)) * (float(CurrentMapX) / 6 + 0.5f);
    log("Difficulty Max: ", hardest);
    log("Difficulty Required: ", required);
    // upper_bound finds the first entry harder than required, so one step back gives the hardest
    // that is not too hard. If even the easiest is too hard, there is no step back and the easiest
    // is taken.
    auto chosen = formByDifficulty.upper_bound(required);
    if (chosen != formByDifficulty.begin()) --chosen;
    auto& [difficulty, forms] = *chosen;
    auto& f = forms[size_t(Random::Shared().Int(0, int(forms.size())))];
    log("searchedDifficulty: ", difficulty);
    log("formBaseId: ", f.formBaseId);
    log("seq: ", f.sequenceMaxCriteria);
    log("speed: ", f.speedSeq);
    log("huge: ", f.hugeSeq);
    Log::Info(Format("{0} * {1} * {2} * {3}", formBases[size_t(f.formBaseId)].difficulty, f.sequenceMaxCriteria, speedDifficulty[size_t(f.speedSeq)], hugeDifficulty[size_t(f.hugeSeq)]));
    Lvl_CategoryReceptorHeight(0, f);
}

// ---- one room ------------------------------------------------------------------------------------------------------------
struct Offer { int first = 0, second = 0; };               // the creatures for one number; 0: none
// The result has one entry for each value, in the same order, and an entry may stay empty. The
// second creature is set only beside a first one, and Columns relies on that.
static std::vector<Offer> Offers(Gives how, const std::vector<int>& values)
{
    auto& random = Random::Shared();
    std::vector<Offer> all(values.size());
    int carry = 0;
    for (size_t i = 0; i < values.size(); ++i) {
        int value = values[i], sum = carry + value;
        auto& offer = all[i];
        switch (how) {
        case Gives::Exact: offer.first = value; break;
        case Gives::Paired:
            // The first of two values is carried over and its own offer stays empty: 4 and 5 give
            // nothing, then 9. A sum above 10 is split, so 7 and 8 give 10 and 5. A last value
            // without a partner is given alone.
            carry = 0;
            if (sum >= 11) offer = {10, sum - 10};
            else if (i % 2 || i + 1 == values.size()) offer.first = sum;
            else carry = sum;
            break;
        case Gives::Oversized:
            // Int stops below its second number. For 5 the first may be 3 and the second then 3 or
            // 4: neither is the number asked for, and together they exceed it. Nothing smaller
            // than 1 could be cut off a 1, so there both are simply 2 to 10.
            offer.first = value == 1 ? random.Int(2, 11) : random.Int(2, value);
            offer.second = value == 1 ? random.Int(2, 11) : random.Int(value - offer.first + 1, value);
            break;
        // A 7 gets 4 to 6, always short of what is asked. Below 4 nothing is given, and the whole
        // number has to come from the pipe.
        case Gives::Partial: if (value >= 4) offer.first = random.Int(value - 3, value); break;
        }
    }
    return all;
}
static void OpenPipes(bool balls)
{
    using enum ToolBox::ToolBoxType;
    auto* box = ToolBoxMgr::GetToolBox("ToolBoxLeft");
    if (!box) return;
    box->SetBouchonState(false, true, true, true);
    box->InitTools({Block, Ball});
    if (balls) box->AddTools({Write});
    box->SetCurrentTool(balls ? Ball : Block);
}
// The second one comes down on the first, or beside it where the pile would leave the view
constexpr float View = 11, Apart = 2.6f, Beside = 1.3f;
// 3 and 4 make one pile of 7; 10 and 5 would be 15 high and need two columns.
static int Columns(Offer offer) { return offer.first == 0 ? 0 : float(offer.first + offer.second) <= View ? 1 : 2; }
// The height handed on is that of the middle: a 4 goes to 2 + 2 = 4, and a 3 on top of it to 2 + 4
// + 0.5 + 1.5 = 8, half a unit clear of the one below.
static void GivePile(LevelGenerator& levels, Offer pile, float x)
{
    constexpr float FallsFrom = 2;
    float first = float(pile.first), second = float(pile.second);
    if (pile.first) levels.CreateNum(NumType::BLOC, {x, FallsFrom + first / 2, 0}, pile.first, false);
    if (pile.second) levels.CreateNum(NumType::BLOC, {x, FallsFrom + first + 0.5f + second / 2, 0}, pile.second, false);
}
// With the camera at 0 and a view 20 wide, x = -1 has 9 to the edge and 8.4 after the margin. The
// result is negative where x lies past the margin.
static float RoomToTheLeft(float x)
{
    auto* camera = Camera::Main();
    return x - (camera->object().Position().x - camera->Width() / 2) - 0.6f;
}
// From x to the left. The arrow at the edge would hide the head of a tall one: the shortest stand below it.
// Where the screen is too narrow for that, all stand close, in two groups: between them a finger finds room to cut
static void GiveAllRods(LevelGenerator& levels, float x, const std::vector<Offer>& offers)
{
    constexpr float Close = 1.05f, Gap = 0.85f, Arrow = 1.75f;
    constexpr int Tall = 9;
    std::vector<Offer> piles;
    std::vector<float> places;
    auto add = [&](Offer pile, float place) { piles.push_back(pile); places.push_back(place); };
    // Places run from right to left, so the last one is nearest the edge. An empty offer leaves
    // its gap of 2.6 open.
    for (size_t i = 0; i < offers.size(); ++i) {
        float place = x - Apart * float(i);
        if (Columns(offers[i]) == 1) add(offers[i], place);
        if (Columns(offers[i]) == 2) add({offers[i].first, 0}, place), add({offers[i].second, 0}, place - Beside);
    }
    if (piles.empty()) return;
    auto height = [](Offer pile) { return pile.first + pile.second; };
    // Only the piles are sorted, not the places: the tallest moves to the far right and the
    // shortest to the edge.
    if (RoomToTheLeft(places.back()) < Arrow) std::ranges::stable_sort(piles, std::greater{}, height);
    bool isNarrow = RoomToTheLeft(places.back()) < 0;
    // Sorting may not be enough: with many tall piles one of 9 or more can still stand under the
    // arrow.
    for (size_t i = 0; i < piles.size(); ++i) isNarrow |= RoomToTheLeft(places[i]) < Arrow && height(piles[i]) >= Tall;
    // Five piles stand at 0, 1.05 and 2.1 to the left of x, then after the gap at 4 and 5.05.
    for (size_t i = 0; i < piles.size(); ++i) GivePile(levels, piles[i], isNarrow ? x - Close * float(i) - (i >= (piles.size() + 1) / 2 ? Gap : 0) : places[i]);
}
// Balls nearer than 2 push each other about: two columns beside the baskets, as high as the arrow lets them, the rest above those
static void GiveCrowdedBalls(LevelGenerator& levels, float x, const std::vector<Offer>& offers)
{
    // Ten places, since GenerateLevel asks for at most five numbers and an offer holds up to two
    // balls. The loop does not check the end, so more numbers or balls need more places here.
    constexpr Vector2 places[] = {{0, 2.4f}, {0, 4.5f}, {0, 6.6f}, {0, 8.7f}, {0, View}, {-2.1f, 2.4f}, {-2.1f, 4.5f}, {-2.1f, 6.6f}, {2.1f, View + 0.4f}, {4.2f, View + 0.4f}};
    auto* place = places;
    for (auto& offer : offers) for (int value : {offer.first, offer.second}) if (value) levels.CreateNum(NumType::BALL, WithZ(*place++ + Vector2{x, 0}, 0), value, false);
}
// None lies behind the arrow at the edge, none below a basket, where it would hang in the way
static void GiveAllBalls(LevelGenerator& levels, float x, const std::vector<Offer>& offers)
{
    float taken = float(offers.size() - 1), room = RoomToTheLeft(x);
    // Five offers have four gaps: at 2.6 they take 10.4. With room for 8.4 the step falls to 1.3;
    // with room for 3 it would be 0.75, which is too close and goes to the crowded layout. The max
    // keeps a single offer from dividing by 0.
    float step = Apart * taken <= room ? Apart : std::min(Beside, room / std::max(taken, 1.0f));
    if (step < 1) return GiveCrowdedBalls(levels, x, offers);
    bool twoRows = step < Apart || Apart * taken > room - 1;
    for (size_t i = 0; i < offers.size(); ++i, x -= step) {
        // Counted from the left end, so the ball nearest the edge lies high however many there
        // are.
        float y = twoRows && (offers.size() - i) % 2 == 1 ? 6.5f : 4;
        if (offers[i].first) levels.CreateNum(NumType::BALL, {x, y, 0}, offers[i].first, false);
        if (offers[i].second) levels.CreateNum(NumType::BALL, {x, std::min(float(offers[i].first) + y, View), 0}, offers[i].second, false);
    }
}
// Each wants its number; slow ones wait in a row
void LevelGenerator::SendWave(const std::vector<int>& values, bool balls, int speedSeq) const
{
    // Speeds 0 and 2 are equally fast; they differ in that 0 goes forward and stops. The manager
    // must exist and have a current wave; the caller looks only for the manager.
    float speed = std::array{speedMiddle, speedSlow, speedMiddle, speedFast}[size_t(speedSeq)];
    auto& wave = *ZombieWaveManager::Instance->m_Current;
    for (size_t i = 0; i < values.size(); ++i) {
        float height = rY + (balls ? float(Random::Shared().Int(2, 8)) : 0);
        // The first figure grows by 3 / speed: 0, 6, 12 at speed 0.5, but 0, 2, 4 at 1.5.
        wave.m_LElement.emplace_back(float(i) / speed * 3, balls ? WaveType::Ball : WaveType::Block, values[i], Vector3{8, height, 0}, speed,
            speedSeq == 0 ? AntiMozzleBehaviour::GoForwardAndStop : AntiMozzleBehaviour::GoForward);
    }
    wave.Launch();
}
void LevelGenerator::Lvl_CategoryReceptorHeight(float x, const Form& f)
{
    auto& random = Random::Shared();
    std::vector<int> values;
    for (int i = 0; i < f.sequenceMaxCriteria; ++i) values.push_back(random.Int(1, f.hugeSeq ? 11 : 6));
    auto how = Giving[f.formBaseId % 5];
    int kind = formBases[size_t(f.formBaseId)].kind;
    bool balls = kind == 2;
    auto offers = Offers(how, values);
    if (how == Gives::Partial) OpenPipes(balls);

    float givenFrom = x - 1;
    bool toss = kind != 1 && random.Int(0, 2) == 1;
    // A wave takes the place of the receptors. Forms with a speed get one, those without on half
    // of the tosses, and kind 1 never. With no manager in the scene receptors stand there instead,
    // whatever the speed.
    if (ZombieWaveManager::Instance && (toss || (kind != 1 && f.speedSeq != 0))) SendWave(values, balls, f.speedSeq);
    else for (size_t i = 0; i < values.size(); ++i) {
        float place = float(i);
        if (balls) {
            CreateReceptor({x + 7 - 2.2f * place, rY + float(random.Int(2, 6)), 0}, values[i], 0, {{"RType", ReceptorBase::ReceptorType::BALL}});
            // Baskets reach further left than rods: the fourth stands at x + 0.4 and the fifth at
            // x - 1.8, so the balls begin at x - 1.6 or x - 3.8 instead of x - 1.
            givenFrom = std::min(givenFrom, x + 7 - 2.2f * place - 2);
        }
        else CreateReceptor({x + 7 - 1.5f * place, rY, 0}, values[i], 0, {{"ShowShadow", kind == 0}, {"ShowHead", kind == 1}});
    }
    if (balls) GiveAllBalls(*this, givenFrom, offers); else GiveAllRods(*this, givenFrom, offers);
}
}
