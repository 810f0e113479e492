/*
 * Keeps whether teacher mode is on and which code of the row counts at present. Initialize loads
 * both from the storage; whoever asks GetState earlier gets a default state. SetActive and
 * SetCurrentCode change the state, save it and only then raise their event, and only for a real
 * change, so listeners already find the new value.
 */
#include "account/teacher/TeacherMode.h"
#include "framework/persistence/RecoveryReads.h"

namespace Veltrix::AccountServices::TeacherAccess {
void TeacherMode::Initialize()
{
    state = Utilities::DataStorageRecoveryExtensions::GetOrCreateSafe<State>(*dataStorage, storageKey, [this](auto& key, auto& repaired) { dataStorage->Set(key, repaired); });
    if (state->currentCodeIndex < 0 || state->currentCodeIndex >= int(Codes().size())) state->currentCodeIndex = 0;    // an update may bring fewer
}
const std::shared_ptr<TeacherMode::State>& TeacherMode::GetState()
{
    if (!state) state = std::make_shared<State>();
    return state;
}
void TeacherMode::SetState(const State& to)
{
    int index = to.currentCodeIndex;
    SetActive(to.active);
    GetState()->currentCodeIndex = index;
}
void TeacherMode::SetActive(bool active)
{
    bool changes = std::exchange(GetState()->active, active) != active;
    Save();
    if (changes) onTeacherModeChanged(active);
}
void TeacherMode::SetCurrentCode(int index)
{
    bool changes = std::exchange(GetState()->currentCodeIndex, index) != index;
    Save();
    if (changes) onTeacherCodeChanged();
}
// With codes {11, 22, 33, 44} and index 1, 22 is accepted as it is, 33 moves the index to 2, 44
// puts it back to 0, and 11 is refused.
bool TeacherMode::CheckCode(int code)
{
    auto& codes = Codes();
    // CodeReset below takes the last element, which an empty list doesn't have.
    if (codes.empty()) return false;
    size_t current = GetState()->currentCodeIndex;
    if (code == codes[current]) return true;
    if (code == CodeReset()) {
        SetCurrentCode(0);
        return true;
    }
    for (size_t i = current + 1; i < codes.size(); ++i) if (code == codes[i]) {
        SetCurrentCode(int(i));
        return true;
    }
    return false;
}
bool TeacherMode::TryToActivate(int code)
{
    // A wrong code changes nothing, so the answer is still true if the mode was on before.
    if (CheckCode(code)) SetActive(true);
    return Active();
}
std::string TeacherMode::GetHumanizedCodeIndex()
{
    int index = GetState()->currentCodeIndex;
    return index ? ": " + std::to_string(index + 1) : "";
}
DESCRIBE(TeacherMode::Settings) { FIELDS(codes, shipped) }
DESCRIBE(TeacherMode::State, Record) { FIELDS(active, currentCodeIndex) }
}
