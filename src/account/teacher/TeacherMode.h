#pragma once
#include "engine/base/Container.h"
#include "engine/base/Events.h"
#include "engine/content/Content.h"
#include "framework/persistence/DataStorage.h"

// What only teachers may open. A code keeps children out; nothing of an account hangs on it.
namespace Veltrix::AccountServices::TeacherAccess {
// Whether this tablet is in a teacher's hands. A teacher's login switches it on; a pupil's, and every log-out, off.
// Codes form a row: a later one retires those before it, the last one begins anew with the first.
class TeacherMode : public Shared, public IInitializable {
public:
    struct Settings { std::vector<int> codes, shipped; };  // shipped: those that came with the game
    struct State : Record {                                // as stored
        bool active = false;
        int currentCodeIndex = 0;
        bool operator==(const State& o) const { return active == o.active && currentCodeIndex == o.currentCodeIndex; }
    };
    static constexpr const char *storageKey = "TeacherMode", *languageKey = "TeacherLanguage";
    Event<bool> onTeacherModeChanged;
    Event<> onTeacherCodeChanged;

    explicit TeacherMode(std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage, Settings settings = {}) : dataStorage(std::move(dataStorage)), settings(std::move(settings)) {}
    void Initialize() override;
    const std::shared_ptr<State>& GetState();
    void SetState(const State& to);

    bool Active() { return GetState()->active; }
    void SetActive(bool active);
    void Quit() { SetActive(false); }
    void ForceActivation() { SetActive(true); }
    bool CheckCode(int code);                              // may move on to another code of the row
    bool TryToActivate(int code);                          // answers whether it is active now
    void SetCurrentCode(int index);
    const std::vector<int>& Codes() const { return settings.codes; }
    int CodeReset() const { return settings.codes.back(); }
    bool IsAsShipped() const { return !settings.codes.empty() && settings.codes == settings.shipped; }
    std::string GetHumanizedCodeIndex();                   // ": 2" for the second one
    // What this tablet's teacher spoke at the login, whichever child has been chosen since; or none
    std::string Language() const { return dataStorage->GetString(languageKey); }
    void SetLanguage(const std::string& cultureName) { dataStorage->SetString(languageKey, cultureName); }
private:
    void Save() { dataStorage->Set(storageKey, GetState()); }
    std::shared_ptr<Nimbal::Persistence::IFullDataStorage> dataStorage;
    Settings settings;
    std::shared_ptr<State> state;
};
}
