/*
 * Leads the player through a table of steps, each with some wishes for numbers, and decides when a
 * gift is due. GetNextRequest gives the wish at m_Count, AnswerIsComplete counts it as met, and
 * after the last wish the step is passed or repeated, depending on m_CurrentStepIsValid, which a
 * wrong input or a slow answer clears. Once m_RewardTreshold steps are finished, passed or not, a
 * gift is looked for. While it waits the tutor is inactive, and the gift's event sets it going
 * again.
 */
#include "modes/preschool/tutor/DragonTutor.h"
#include "creatures/NumFactory.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "menus/shelf/ProgressionDisplayer.h"
#include "modes/preschool/dragon/Dragon.h"
#include "modes/preschool/map/BT_MapMain.h"
#include "modes/preschool/rewards/RewardGenerator.h"
#include "modes/preschool/tutor/ScPreSchool.h"
#include "sandbox/props/Props.h"

namespace Veltrix::Duvorov::Core::PreSchool {
using Menus::Interface::Map::MapUnlocker;

DragonTutor::DragonTutor(const RewardBk&, Dragon& dragon) : m_Dragon(&dragon) { ConfigureTutor(); }
void DragonTutor::ConfigureTutor()
{
    using enum NumDisplayType;
    using R = RewardGenerator;
    RewardDel own = [this] { return GenerateInitinialConditions(); };
    // The row {FULLROD, 1, 3, 1, 1} is one wish of three numbers, each 1. Where numbers each is
    // -1, nothing is drawn and the fixed wishes are used, so there must be as many of them as the
    // wishes column says; -1 seconds sets no limit.
    m_LStep = std::to_array<Step>({
        // drawn as, wishes, numbers each, from, to, seconds, what lies there, anew when repeated, fixed wishes
        {FULLROD, 1, 1, 1, 1, -1, R::RewardTutor_1, true, {}},
        {FULLROD, 1, 1, 2, 2, -1, own, true, {}},
        {FULLROD, 2, -1, -1, -1, -1, own, true, {{3}, {4}}},
        {FULLROD, 3, -1, -1, -1, -1, own, true, {{1}, {5}, {3}}},
        {FULLROD, 1, 3, 1, 1, -1, R::RewardTutor_3x1, true, {}},
        {FULLROD, 4, -1, -1, -1, 70, own, true, {{5}, {4}, {3}, {2}}},
        {FULLROD, 1, 1, 2, 2, -1, R::RewardTutor_TutoEatingWith2, true, {}},
        {FULLROD, 1, 1, 4, 4, -1, R::RewardTutor_TutoEatingWith4, true, {}},
        {FULLROD, 1, 1, 7, 7, -1, R::RewardTutor_7x1, true, {}},
        {FULLROD, 1, 2, 1, 1, -1, R::RewardTutor_TutoSliceWith2, true, {}},
        {FULLROD, 1, 1, 8, 8, -1, R::RewardTutor_8x1, true, {}},
        {FULLROD, 1, 3, 3, 3, -1, R::RewardTutor_TutoSliceWith9, true, {}},
        {FULLROD, 1, 3, 1, 2, -1, R::RewardTutor_Pipe, false, {}},
        {FULLROD, 1, 1, 3, 4, -1, nullptr, false, {}},
        {FULLROD, 1, 1, 2, 4, -1, nullptr, false, {}},
        {FULLROD, 1, 1, 3, 9, -1, R::RewardTutor_FaceRodPipeU, false, {}},
        {HEAD, 1, 1, 3, 9, 70, nullptr, false, {}},
        {HEAD, 1, 2, 7, 9, -1, nullptr, false, {}},
        {OSMOSE, 2, 1, 1, 3, 80, R::RewardTutor_Translator, false, {}},
        {WRITE, 2, 1, 1, 9, -1, nullptr, false, {}},
        {HEAD, 1, 1, 10, 10, -1, nullptr, false, {}},
        {OSMOSE, 2, 1, 1, 9, -1, nullptr, false, {}},
        {WRITE, 1, 1, 10, 10, -1, nullptr, false, {}},
        {HEAD, 1, 3, 1, 4, -1, nullptr, false, {}},
        {HEAD, 1, 1, 20, 20, -1, nullptr, false, {}},
        {OSMOSE, 2, 1, 20, 20, -1, nullptr, false, {}},
        {HEAD, 2, 3, 1, 9, -1, nullptr, false, {}},
        {HEAD, 1, 1, 30, 30, -1, nullptr, false, {}},
        {OSMOSE, 1, 1, 20, 30, -1, nullptr, false, {}},
        {HEAD, 2, 1, 10, 99, -1, R::RewardTutor_FaceRodPipeD, false, {}},
        {OSMOSE, 2, 1, 11, 99, 100, nullptr, false, {}},
        {HEAD, 2, 1, 100, 100, -1, nullptr, false, {}},
        {OSMOSE, 2, 1, 100, 100, -1, nullptr, false, {}},
        {HEAD, 2, 1, 100, 999, -1, R::RewardTutor_FaceRodPipeC, false, {}},
        {HEAD, 2, 2, 10, 99, -1, nullptr, false, {}},
        {OSMOSE, 2, 1, 100, 999, -1, nullptr, false, {}},
        {WRITE, 2, 1, 100, 999, 150, nullptr, false, {}},
        {OSMOSE, 2, 1, 1000, 1000, -1, nullptr, false, {}},
        {WRITE, 2, 1, 1000, 1000, -1, R::RewardTutor_FinalReward, false, {}}});
    for (auto& step : m_LStep) ComputeNumValues(step);
}
// Replaces the step's wishes with newly drawn ones. Int leaves out its upper bound, hence the + 1:
// from 20 to 20 becomes Int(20, 21) and gives 20.
void DragonTutor::ComputeNumValues(Step& step)
{
    if (step.m_StepNbr == -1) return;
    step.m_StepLValues.assign(size_t(step.m_StepTreshold), {});
    for (auto& wish : step.m_StepLValues)
        for (int i = 0; i < step.m_StepNbr; ++i) wish.push_back(Random::Shared().Int(step.m_StepValueMin, step.m_StepValueMax + 1));
}

// ---- wishes -----------------------------------------------------------------------------------------------------------
std::shared_ptr<IConfig> DragonTutor::GetNumsConfig_LL(int value) const
{
    auto record = std::make_shared<NumConfig>();
    bool byFirstDigit = GetCurrnetDisplyType() == NumDisplayType::HEAD || GetCurrnetDisplyType() == NumDisplayType::FULLROD;
    // The place value of the first digit: for 345 it is 100, so a HEAD or FULLROD wish has Value
    // 3, FullValue 300 and TenPower 2, while the other types keep 345 in both, with the same
    // TenPower.
    int place = PowerOfTen(int(std::to_string(value).size()) - 1);
    record->Value = byFirstDigit ? value / place : value;
    record->FullValue = byFirstDigit ? value / place * place : value;      // of a rod one sees the first digit only
    record->NumT = NumType::BLOC;
    record->TenPower = int(std::to_string(record->FullValue).size()) - 1;
    return record;
}
DragonTutor::Records DragonTutor::GetNextRequest() const
{
    Records records;
    // m_Count must stay below the number of wishes; AnswerIsComplete and the methods that change
    // the step set it back to 0 in time.
    for (int value : Present().m_StepLValues[size_t(m_Count)]) records.push_back(GetNumsConfig_LL(value));
    return records;
}
DragonTutor::Records DragonTutor::GetRandomNumsConfig(int count, int min, int max) const
{
    Records records;
    for (int i = 0; i < count; ++i) records.push_back(GetNumsConfig_LL(Random::Shared().Int(min, max)));
    return records;
}
RewardRef DragonTutor::GenerateInitinialConditions()
{
    // Drawn before the records are read, so that what is laid out is just what the step's wishes
    // will ask for; fixed wishes stay as they are.
    ComputeNumValues(m_LStep[size_t(m_CurrentStep)]);
    Records records;
    for (auto& wish : Present().m_StepLValues) for (int value : wish) records.push_back(GetNumsConfig_LL(value));
    return std::make_shared<Reward>(records);
}
DragonTutor::Records DragonTutor::GetInitialCondition() { return Present().m_StartReward ? Present().m_StartReward()->m_LRewards : Records{}; }
void DragonTutor::PlaceStartReward() { if (Present().m_StartReward) m_Dragon->CreateInitialCondition(GetInitialCondition()); }

// ---- through the steps --------------------------------------------------------------------------------------------------
void DragonTutor::Active(bool on)
{
    m_IsActive = on;
    if (on) m_TimeLastReward = Now();
}
void DragonTutor::SetCurrentStep(int step)
{
    m_Count = m_CountPbSolved = 0;
    m_CurrentStep = std::clamp(step, 0, LastStep);
    m_TimeLastReward = Now();
    m_Dragon->CreateInitialCondition(GetInitialCondition());
}
void DragonTutor::Upgrade()
{
    m_CurrentStepIsValid = true;
    // The last step is never passed by. m_CountPbSolved isn't touched, so finished steps add up to
    // a gift across the table.
    m_CurrentStep = std::min(m_CurrentStep + 1, LastStep);
    m_TimeLastReward = Now();
    m_Count = 0;
}
void DragonTutor::Downgrade()
{
    m_CurrentStep = std::max(m_CurrentStep - 1, 0);
    m_TimeLastReward = Now();
    m_Count = 0;
}
void DragonTutor::ReceiveWrongInput() { if (m_IsActive && Menus::ScPreSchool::m_DebugZoom == 0) m_CurrentStepIsValid = false; }
RewardRef DragonTutor::TakeGift()
{
    auto gift = GetGenericReward();
    // Without a gift nothing is reset, so m_CountPbSolved goes on and the next finished step asks
    // again.
    if (!gift) return nullptr;
    // Added with +=, since an event that the reward already has, such as the unlocking of a shelf
    // thing, must remain. The tutor must still exist when it fires.
    gift->m_Event += [this] {
        Active(true);
        m_Dragon->CreateRequest();
        PlaceStartReward();
    };
    m_CountPbSolved = 0;
    m_IsActive = false;
    return gift;
}
RewardRef DragonTutor::AnswerIsComplete()
{
    RewardRef gift;
    ++m_Count;
    // One slow answer spoils the whole step: with a limit of 70, an answer after 71 seconds clears
    // the flag, and quick ones after it don't mend that.
    if (Present().m_StepTimer > 0) m_CurrentStepIsValid &= Now() - m_TimeLastReward < Present().m_StepTimer;
    if (m_Count >= Present().m_StepTreshold) {
        if (++m_CountPbSolved >= m_RewardTreshold && m_IsActive) gift = TakeGift();     // one at a time
        // Read before Upgrade, which moves Present() to the next step. PlaceStartReward then lays
        // out the step that is current by now; if a gift was taken, m_IsActive is off and the
        // gift's event does this instead.
        bool anew = m_CurrentStepIsValid || Present().m_ResetStart;
        if (m_CurrentStepIsValid) Upgrade();
        m_CurrentStepIsValid = true;
        m_Count = 0;
        if (m_IsActive && anew) PlaceStartReward();
    }
    m_TimeLastReward = Now();
    return gift;
}

// ---- gifts --------------------------------------------------------------------------------------------------------------
void DragonTutor::SetRewardThresholProgression(int index) { if (index == 10) m_RewardTreshold = 3; }
std::string DragonTutor::MaptoUnlock(int index)
{
    switch (index) {
    case 0: return "PS_3";
    case 4: return "chateau";
    case 7: return "PS_1";
    case 10: return "PS_4";
    default: return "";
    }
}
// The name is copied, as the event runs after the caller's string is gone.
static RewardRef UnlockMap(const std::string& place) { return std::make_shared<Reward>([place] { MapUnlocker::UnloclMap(place); }); }
static RewardRef AccessoireRwd(int index)
{
    auto flight = std::make_shared<PropsConfig>();
    flight->PrefabName = "AnimUnlock";
    flight->UniqueInstance = true;
    auto reward = std::make_shared<Reward>(Reward::Records{flight});
    reward->m_Event = [index] { if (ProgressionDisplayer::Instance) ProgressionDisplayer::Instance->Unlock(index); };
    return reward;
}
// First the place on the map, at the next gift the thing for the shelf
RewardRef DragonTutor::GetGenericReward()
{
    auto& slots = ProgressionDisplayer::m_LSlot;
    auto locked = std::ranges::find_if(slots, [](auto& slot) { return slot->m_IsLocked; });
    // With no locked slot, or an empty shelf, index 0 is taken, so PS_3 is still offered while its
    // button is locked; after that no gift is left.
    int index = locked == slots.end() ? 0 : (*locked)->m_Index;
    SetRewardThresholProgression(index);
    auto place = MaptoUnlock(index);
    auto* button = m_Dragon->m_MainMap && !place.empty() ? m_Dragon->m_MainMap->GetBT(place) : nullptr;
    // At index 4 the chateau comes first. Slot 4 is still locked at the next call, but once the
    // button is open AccessoireRwd(4) follows, and its event unlocks the slot.
    if (button && button->IsLocked()) return UnlockMap(place);
    return locked == slots.end() ? nullptr : AccessoireRwd(index);
}
std::string DragonTutor::ToString() const
{
    auto text = Format("Current Step : {0}\nCount : {1}/{2}\n", m_CurrentStep, m_Count, Present().m_StepTreshold);
    if (m_IsActive) text += Format("Current Timer : {0:000}/{1}\n", Now() - m_TimeLastReward, Present().m_StepTimer);
    return text;
}
}
