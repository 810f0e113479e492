/*
 * Builds the rods and balls that show numbers, as copies of templates loaded when the factory is
 * first asked for. A number is taken apart into decimal digits, from the units upwards, and a
 * digit and its power of ten select the template. Balls of one number are linked into a chain,
 * while a rod with others below it is joined to them one by one. Saved records come in through
 * FindOrInstantiate and take the same paths as direct requests.
 */
#include "creatures/NumFactory.h"
#include "creatures/effects/ItemEffects.h"
#include "engine/Engine.h"
#include "engine/base/Format.h"
#include "engine/drawing/Movie.h"

namespace Veltrix::Duvorov {
int PowerOfTen(int power)
{
    // Zero and negative powers give 1. The largest power that fits a 32-bit int is 9.
    int worth = 1;
    while (power-- > 0) worth *= 10;
    return worth;
}
static std::shared_ptr<NumFactory> single;
RESETS(single)

NumFactory& NumFactory::Instance()
{
    if (!single) single.reset(new NumFactory);
    return *single;
}
NumFactory::NumFactory()
{
    // The keys are worths, not powers, hence PowerOfTen at the lookups. There are templates for
    // powers 0 to 3; rods go from 1 to 10, balls from 0 to 9.
    for (int worth : {1, 10, 100, 1000}) {
        for (int value = 1; value <= 10; ++value) m_RodPrefabs[worth][value] = Content::Load<Template>(Format("Prefab/Block/{0}/Block{1}", worth, value));
        for (int digit = 0; digit <= 9; ++digit) m_BallPrefabs[worth][digit] = Content::Load<Template>(Format("Prefab/Ball/{0}/Ball_{1}", worth, digit));
    }
    m_BallLink = Content::Load<Template>("Prefab/Ball/Ball_Link");
    for (int n = 0; n < 10; ++n) {                         // the most frequent ones are cut out of their drawings now, not in play
        Movie().Load(Format("NumbGenerator/Output/Block/1/Le{0}", n + 1));
        Movie().Load(Format("NumbGenerator/Output/Ball/1/Le{0}", n));
    }
}
// For 472 and power 1: 472 / 10 is 47, and 47 % 10 is 7.
static int Digit(int value, int power) { return value / PowerOfTen(power) % 10; }

// ---- rods ------------------------------------------------------------------------------------------------
BT_TetriBlock_Item* NumFactory::Create_Teriblock_LLL(int value, int power, Vector3 position)
{
    auto& prefab = m_RodPrefabs.at(PowerOfTen(power)).at(value);
    auto* rod = Copy(prefab, position + Vector3{0, 0.5f - 0.5f * float(value), 0})->Below<BT_TetriBlock_Item>();
    rod->m_TenPow = power;
    rod->m_AllowOnlyMove = NumConfig::m_AllowMoveOnly;
    return rod;
}
std::vector<BT_TetriBlock_Item*> NumFactory::Create_Teriblock_SubValue(int value, int power, Vector3 position, const std::vector<int>& below)
{
    // `below` is read backwards and the value's own rod comes last: value 5 with {2, 3} makes rods
    // 3, 2, 5. Callers rely on that order when they take the front one.
    std::vector<int> values(below.rbegin(), below.rend());
    values.push_back(value);
    std::vector<BT_TetriBlock_Item*> rods;
    for (int v : values) {
        auto* rod = Create_Teriblock_LLL(v, power, position);
        if (!rods.empty()) {
            // Joins a rod to the one made just before it; the first has none to join.
            rod->CreateJoint(rods.back());
            rod->CreateSnapFX(rods.back());
        }
        rods.push_back(rod);
        position.y += float(v);
    }
    return rods;
}

// ---- balls -------------------------------------------------------------------------------------------------
std::vector<BT_Ball_Item*> NumFactory::CreateBall_LL(int value, bool fold, Vector3 position)
{
    // Leading zeros get no ball but inner ones do: 305 has three places and gives balls 5, 0, 3,
    // at x offsets 2, 1 and 0. Zero itself has no places, so the list stays empty.
    int length = value == 0 ? 0 : int(std::to_string(value).size()), places = 4;
    while (places > 0 && Digit(value, places - 1) == 0) --places;
    std::vector<BT_Ball_Item*> balls;
    for (int i = 0; i < places; ++i) {
        auto& prefab = m_BallPrefabs.at(PowerOfTen(i)).at(Digit(value, i));
        balls.push_back(Copy(prefab, position + Vector3{float(length - 1 - i), 0, 0})->Below<BT_Ball_Item>());
    }
    for (size_t i = 1; i < balls.size(); ++i) LinkBall(balls[i - 1], balls[i]);
    // The last ball is the one of the highest place, since the list starts with the units.
    if (fold && !balls.empty()) balls.back()->Fold();
    return balls;
}
void NumFactory::LinkBall(BT_Ball_Item* lower, BT_Ball_Item* higher)
{
    lower->m_Follow = higher;
    higher->m_FollowedBy = lower;
    auto* link = Copy(Instance().m_BallLink)->Below<Ball_Link_Script>();
    link->m_Ball1 = higher;
    link->m_Ball2 = lower;
    // One link serves both balls, as the next of the higher and the previous of the lower.
    higher->m_Link_Next = lower->m_Link_Previous = link;
    link->Frame();                                         // in its place from the first picture on
}

// ---- any number ------------------------------------------------------------------------------------------------
std::vector<NumFactory::Item*> NumFactory::CreateL(int value, NumType kind, Vector3 position, bool flag)
{
    std::vector<Item*> all;
    // The flag depends on the kind: for balls it folds the chain, for rods it allows those of
    // higher powers.
    if (kind == NumType::BALL) for (auto* ball : CreateBall_LL(value, flag, position)) all.push_back(ball);
    if (kind != NumType::BLOC) return all;
    for (int power = 0; power < 4; ++power) {
        int digit = Digit(value, power);
        // There is no rod template for 0.
        if (digit == 0) continue;
        // Without the flag, higher digits are paid out in unit rods of ten: 230 gives 3 of them
        // for the tens and 10 * 2 = 20 for the hundreds. With it, 230 is one rod of 3 tens and one
        // of 2 hundreds.
        if (flag || power == 0) all.push_back(Create_Teriblock_LLL(digit, power, position));
        else for (int i = 0; i < PowerOfTen(power - 1) * digit; ++i) all.push_back(Create_Teriblock_LLL(10, 0, position));
    }
    return all;
}
NumFactory::Item* NumFactory::Create(int value, NumType kind, Vector3 position, bool flag)
{
    auto all = CreateL(value, kind, position, flag);
    // Returns the item made last, which belongs to the highest digit; the others exist too but are
    // not reported. Null for 0 and for kinds that CreateL does not make.
    return all.empty() ? nullptr : all.back();
}
NumFactory::Item* NumFactory::CreateNum(const NumConfig& record)
{
    // The list holds at least the value's own rod, so it has a front.
    if (record.NumT == NumType::BLOC) return Create_Teriblock_SubValue(record.Value, record.TenPower, record.Position, record.SubValue).front()->GetGenericRoot();
    if (record.NumT != NumType::BALL) return nullptr;
    auto balls = CreateBall_LL(record.Value, record.Fold, record.Position);
    // A record of value 0 makes no balls and gives null.
    return balls.empty() ? nullptr : balls.front()->GetGenericRoot();
}
IConfigurable* NumFactory::FindOrInstantiate(const std::shared_ptr<IConfig>& config)
{
    // The cast also gives null for a null config, so that and records of another type make
    // nothing.
    auto record = std::dynamic_pointer_cast<NumConfig>(config);
    return record ? CreateNum(*record) : nullptr;
}
const std::type_info* NumFactory::NumTypeFromGenType(NumType kind)
{
    // Type descriptions last as long as the program, so the pointer needs no owner.
    switch (kind) {
    case NumType::BLOC: return &typeid(BT_TetriBlock_Item);
    case NumType::BALL: return &typeid(BT_Ball_Item);
    case NumType::BLOB: return &typeid(BT_Blob_Item);
    }
    return nullptr;
}
}
