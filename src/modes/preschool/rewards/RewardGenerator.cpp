/*
 * Builds the rewards that gift boxes carry: those for numbers fed to the vortex and those for the
 * tutor's steps. Small helpers each make one kind of record, and Of wraps a list of them in a
 * Reward without a request. GenerateBk instead registers its rewards in the book under a number,
 * where GetReward finds them. Nothing appears in the scene here; the records become objects when a
 * factory receives them.
 */
#include "modes/preschool/rewards/RewardGenerator.h"
#include "levels/GameDesign.h"
#include "levels/tutorials/TutoSlice.h"
#include "modes/preschool/tutor/ScPreSchool.h"
#include "sandbox/accessories/AccessoireMozzles.h"
#include "sandbox/props/Props.h"
#include "sandbox/toolbox/ToolBox.h"

namespace Veltrix::Duvorov::Core::PreSchool {
using Record = std::shared_ptr<IConfig>;
static Record Rod(int value)
{
    auto record = std::make_shared<NumConfig>();
    record->Value = value;
    return record;
}
// Gives separate records, one for each rod, so that each can get its own position later. Rods(3)
// is three rods of 1, and a count of 0 gives an empty list.
static Reward::Records Rods(int count, int value = 1)
{
    Reward::Records all;
    for (int i = 0; i < count; ++i) all.push_back(Rod(value));
    return all;
}
// Takes the list by value and returns it, so calls can be nested: With(Rods(2), Prop(...)) yields
// two rods followed by the prop.
static Reward::Records With(Reward::Records all, Record one)
{
    all.push_back(std::move(one));
    return all;
}
static Record Prop(const char* name)
{
    auto record = std::make_shared<PropsConfig>();
    record->PrefabName = name;
    // Asks for a unique instance, as the same prop can come with more than one reward.
    record->UniqueInstance = true;
    return record;
}
// Without a caps argument all four states are false; the rewards for fed numbers pass their own,
// with just the first one false.
static Record Tool(const char* toolbox, const char* tool, std::deque<bool> caps = {false, false, false, false})
{
    auto record = std::make_shared<ToolBoxConfig>();
    record->ToolBoxName = toolbox;
    record->LTool = {tool};
    record->LBouchonState = std::move(caps);
    return record;
}
// Height and number are both texts here: the reward with a 9 asks for height "6" and number "9".
static Record CutLine(const char* height, const char* number)
{
    auto record = std::make_shared<TutoSliceConfig>();
    record->SliceHeight = height;
    record->RequestedNum = number;
    return record;
}
static Record FarView()
{
    auto record = std::make_shared<Menus::PreSchoolConfig>();
    record->Zoom = 1;
    return record;
}
static RewardRef Of(Reward::Records records) { return std::make_shared<Reward>(std::move(records)); }

// The request sets FullValue and the kind, whereas Rod sets Value: one describes what is to be
// matched, the other what is to be made.
void RewardGenerator::RegisterReward(int value, NumType kind, const Reward::Records& rewards)
{
    auto number = std::make_shared<NumConfig>();
    number->FullValue = value;
    number->NumT = kind;
    m_RwdBk.RegisterReward({number}, rewards);
}
void RewardGenerator::GenerateBk()
{
    // A swallowed 1 of kind BLOC thus brings a rod of 3 together with the slicing tutorial. The
    // book keeps the first reward for a request, so a second call of GenerateBk adds nothing where
    // these already match.
    RegisterReward(1, NumType::BLOC, {Rod(3), Prop("TutoSlice")});
    RegisterReward(2, NumType::BLOC, {Tool("ToolBoxRight", "PipeRodDestructor", {false, true, true, true})});
    RegisterReward(5, NumType::BLOC, {Tool("ToolBoxRight", "Block", {false, true, true, true})});
}
RewardRef RewardGenerator::RewardTutor_1() { return Of(Rods(1)); }
RewardRef RewardGenerator::RewardTutor_3x1()
{
    auto reward = Of(With(Rods(3), FarView()));
    // The event runs when the box is opened, after its records have been built. It changes a
    // static flag of NumConfig, so the effect is not limited to these three rods.
    reward->m_Event = [] { NumConfig::m_AllowMoveOnly = false; };
    return reward;
}
RewardRef RewardGenerator::RewardTutor_TutoEatingWith2() { return Of(With(Rods(2), Prop("TutoOneEatOne"))); }
RewardRef RewardGenerator::RewardTutor_TutoEatingWith4() { return Of(With(Rods(4), Prop("TutoOneEatOne"))); }
RewardRef RewardGenerator::RewardTutor_7x1() { return Of(Rods(7)); }
RewardRef RewardGenerator::RewardTutor_TutoSliceWith2() { return Of({Rod(2), CutLine("1", "2")}); }
RewardRef RewardGenerator::RewardTutor_8x1() { return Of(Rods(8)); }
RewardRef RewardGenerator::RewardTutor_TutoSliceWith9() { return Of({Rod(9), CutLine("6", "9")}); }
RewardRef RewardGenerator::RewardTutor_Pipe() { return Of({Tool("ToolBoxRight", "PipeRodDestructor")}); }
RewardRef RewardGenerator::RewardTutor_FaceRodPipeU() { return Of({Tool("ToolBoxRight", "RodFaceU")}); }
RewardRef RewardGenerator::RewardTutor_Translator() { return Of({Tool("ToolBox4", "PorteOsmose")}); }
RewardRef RewardGenerator::RewardTutor_FaceRodPipeD() { return Of({Tool("ToolBox2", "RodFaceD")}); }
RewardRef RewardGenerator::RewardTutor_FaceRodPipeC() { return Of({Tool("ToolBox3", "RodFaceC")}); }
RewardRef RewardGenerator::RewardTutor_FinalReward()
{
    // The result is an empty reward and not null, so a box can still be made of it and opened,
    // with nothing inside.
    if (FindFirst<GameDesign::Ventilateur>()) return Of({});           // the last step is repeated for ever: they would fill the world
    auto fan = std::make_shared<Furniture::Accessoire::AccessoireMozzlesConfig>();
    fan->PrefabName = "Ventilateur";
    return Of({fan});
}
}
