/*
 * Runs the menu in which games are listed, leafed through, made, opened and deleted. The list lies
 * in m_Storer under one key, while the games themselves lie in the profile's storage under the
 * folder of their slot, so lost entries can be found again from those keys. The buttons act on
 * m_CurrentSaveShown, which is a place in the list and not a slot. Opening a game hands its slot
 * to the next scene through m_CurrentSaveTarget. m_LSlotImages runs parallel to m_LSaveInfo, so
 * both must change together.
 */
#include "modes/preschool/saves/ScMenuSave.h"
#include "creatures/services/ScLoading.h"
#include "engine/Engine.h"
#include "engine/base/DateTime.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Preferences.h"
#include "engine/base/Random.h"
#include "menus/gate/AgeGatePopUp.h"
#include "menus/shelf/BT_Progression.h"
#include "menus/shelf/ProgressionDisplayer.h"
#include "modes/preschool/map/BT_MapMain.h"
#include "shell/ProfileContextManager.h"
#include <set>

namespace Veltrix::Duvorov::Core::Menus {
namespace Save {
using namespace Nimbal::Persistence;
RESETS(ScMenuSave::Inst)
RESETS(ScMenuSave::m_CurrentSaveTarget)
constexpr int mostGames = 100, pictures = 9;

// Two digits and the closing slash keep the games apart: slot 1 gives SaveSlot_01/, which begins
// no key of slot 10, as a bare SaveSlot_1 would.
std::string ScMenuSave::FolderOf(int slot) { return m_SlotPrefix + ToText(slot, "00") + "/"; }
bool ScMenuSave::MayChange() { return !ScLoading::loader; }

void ScMenuSave::Created()
{
    Interface::Map::BT_MapMain::m_ForceOpenMap = true;
    m_Storer = std::make_shared<DataPersistence>("Nimbal_DATA/");
    m_Serializor = std::make_shared<JsonSerializor>();
    // The order counts: GenerateSlotImages needs the list that LoadData fills, and MoveToTarget at
    // the end needs the pictures as well as the objects found by name.
    LoadData();
    Choose(0);
    m_CurrentSaveShown = 0;
    Inst = this;
    touchManager->ManualStart();
    GenerateSlotImages();
    m_GOSave1 = Find("Save1");
    m_GOSave2 = Find("Save2");
    m_GONewGame = Find("NewGameButton");
    MoveToTarget();
}
void ScMenuSave::Choose(int slot)
{
    m_CurrentSaveTarget = slot;
    ProgressionDisplayer::m_LSlot.clear();                 // else a new game would begin with the last one's shelf
}

// ---- the list ------------------------------------------------------------------------------------------------------
void ScMenuSave::LoadData()
{
    m_LSaveInfo.clear();
    if (m_Storer->HasKey(m_PathSaveInfo)) {
        // If this throws, nothing has been assigned: the list stays empty and FindLostGames fills
        // it from the keys.
        try { m_LSaveInfo = m_Serializor->Deserialize<std::vector<SaveInfo>>(m_Storer->GetString(m_PathSaveInfo)); }
        catch (const JsonError&) {}                        // logged; the games themselves are still there
    }
    std::set<int> known;
    // A slot names a folder, so it may stand in the list only once: of two entries with slot 5 the
    // first stays. The range is tested first, so a bad slot never enters the set.
    std::erase_if(m_LSaveInfo, [&](auto& game) { return game.m_Slot < 0 || game.m_Slot >= mostGames || !known.insert(game.m_Slot).second; });
    FindLostGames();
}
static std::shared_ptr<IFullDataStorage> GameStorage() { return ProfileContextManager::Instance ? ProfileContextManager::Instance->AppStorage : nullptr; }
void ScMenuSave::FindLostGames()
{
    auto storage = GameStorage();
    auto keys = storage ? storage->GetAllKeys() : std::vector<std::string>();
    for (int slot = 0; slot < mostGames; ++slot) {
        bool isThere = std::ranges::any_of(keys, [folder = FolderOf(slot)](auto& key) { return key.starts_with(folder); });
        if (!isThere || GetSaveInfoFromSlot(slot)) continue;
        SaveInfo game;
        game.m_Slot = slot;
        game.m_Name = "Save" + ToText(slot, "00");
        // The remainder keeps the picture within 1 to 9: slot 8 gets 09, slot 9 gets 01 again.
        game.m_Image = "Mozzles/Full/" + ToText(slot % pictures + 1, "00");
        game.m_TimeStamp = "";
        m_LSaveInfo.push_back(game);
    }
}
void ScMenuSave::SaveData()
{
    m_Storer->SetString(m_PathSaveInfo, m_Serializor->Serialize(m_LSaveInfo));
    Preferences::Flush();
}
void ScMenuSave::GenerateSlotImages()
{
    m_LSlotImages.clear();
    for (auto& game : m_LSaveInfo) m_LSlotImages.push_back(Content::Load<Picture>(game.m_Image));
}
const ScMenuSave::SaveInfo* ScMenuSave::GetSaveInfoFromSlot(int slot) const
{
    auto found = std::ranges::find(m_LSaveInfo, slot, &SaveInfo::m_Slot);
    return found == m_LSaveInfo.end() ? nullptr : &*found;
}
// A freed slot is used again: with 0, 1 and 3 taken, 2 comes back.
int ScMenuSave::GetNextSmallestSlot() const
{
    for (int slot = 0; slot < mostGames; ++slot) if (!GetSaveInfoFromSlot(slot)) return slot;
    return -1;
}

// ---- what is seen --------------------------------------------------------------------------------------------------
static void Show(const Ref<SceneObject>& o, bool shown) { if (o) o->SetActive(shown); }
void ScMenuSave::MoveToTarget()
{
    Show(m_GOSave2, false);
    Show(m_GOSave1, ShowsGame());
    Show(m_GONewGame, !ShowsGame());
    if (!ShowsGame()) return;
    if (auto* drawn = m_GOSave1 ? m_GOSave1->Get<SpriteRenderer>() : nullptr) drawn->picture = m_LSlotImages[size_t(m_CurrentSaveShown)];
    auto& game = m_LSaveInfo[size_t(m_CurrentSaveShown)];
    if (m_TextInfo) m_TextInfo->text = game.m_Name + "\n" + game.m_TimeStamp;
}

// ---- making, opening, deleting ---------------------------------------------------------------------------------------
void ScMenuSave::CreateNewSlot()
{
    int slot = GetNextSmallestSlot();
    if (slot < 0 || !MayChange()) return;
    SaveInfo game;
    game.m_Slot = slot;
    game.m_Name = "Save" + ToText(slot, "00");
    game.m_TimeStamp = DateTime::UtcNow().DisplayText();
    game.m_Image = "Mozzles/Full/" + ToText(Random::Shared().Int(1, pictures + 1), "00");
    m_LSaveInfo.push_back(game);
    m_LSlotImages.push_back(Content::Load<Picture>(game.m_Image));
    SaveData();
    m_CurrentSaveShown = int(m_LSaveInfo.size()) - 1;
}
void ScMenuSave::OpenSave()
{
    if (!ShowsGame() || !MayChange()) return;
    auto& game = m_LSaveInfo[size_t(m_CurrentSaveShown)];
    // Chosen before the scene loads, because AutoLoadScene and AutoSaveScene copy
    // m_CurrentSaveTarget once, when they are created.
    Choose(game.m_Slot);
    ScLoading::LoadScene("ScPreSchool_Dragon");
    Log::Info("Open the save : " + game.m_Name);
}
void ScMenuSave::DeleteCurrentSlot() { if (ShowsGame()) DeleteSlot_LL(m_LSaveInfo[size_t(m_CurrentSaveShown)].m_Slot); }
void ScMenuSave::DeleteSlot_LL(int slot)
{
    if (!GetSaveInfoFromSlot(slot)) return;
    // The keys go before the entry leaves the list; any left in the game storage would make
    // FindLostGames bring the game back at the next LoadData. A null storage yields no keys.
    for (IDataStorage* storage : {m_Storer.get(), static_cast<IDataStorage*>(GameStorage().get())}) {
        auto keys = storage ? storage->GetAllKeys() : std::vector<std::string>();
        for (auto& key : keys) if (key.starts_with(FolderOf(slot))) storage->DeleteKey(key);
    }
    std::erase_if(m_LSaveInfo, [&](auto& game) { return game.m_Slot == slot; });
    GenerateSlotImages();
    SaveData();
    // One place back, but not below 0: deleting at place 3 shows place 2, and deleting the only
    // game shows the place for a new one.
    m_CurrentSaveShown = std::max(0, m_CurrentSaveShown - 1);
    MoveToTarget();
}
namespace { using SaveInfo = ScMenuSave::SaveInfo; }
DESCRIBE(SaveInfo, Record) { FIELDS(m_Image, m_Name, m_TimeStamp, m_Slot) }
DESCRIBE(ScMenuSave, Component) { FIELDS(m_TextInfo) }

// ---- buttons -----------------------------------------------------------------------------------------------------------
void BT_SaveNext::Created()
{
    m_SR = object().Get<SpriteRenderer>();
    m_SphC = object().Get<BallCollider>();
}
bool BT_SaveNext::LeadsOn() const
{
    auto* menu = ScMenuSave::Inst.get();
    int next = menu ? menu->m_CurrentSaveShown + m_Direction : -1;
    // One place past the end is allowed, as it stands for a new game: with 3 games the places run
    // from 0 to 3. Without a menu next is -1, and the first test fails before menu is used.
    return next >= 0 && next <= int(menu->m_LSaveInfo.size());
}
void BT_SaveNext::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (!LeadsOn()) return;                                // two fingers in one frame
    ScMenuSave::Inst->m_CurrentSaveShown += m_Direction;
    ScMenuSave::Inst->MoveToTarget();
}
void BT_SaveNext::Frame()
{
    Touchable::Frame();
    bool shown = LeadsOn();
    if (m_SphC) m_SphC->SetOn(shown);
    if (m_SR) m_SR->SetOn(shown);
}
DESCRIBE(BT_SaveNext, Touchable) { FIELDS(m_Direction) }

void BT_TrashSlot::OnTouchDown()
{
    Touchable::OnTouchDown();
    // The game deleted is the one shown when the gate calls back; the menu is looked up again
    // then, as it may be gone.
    if (AgeGatePopUp::Instance) AgeGatePopUp::Instance->Open([] { if (ScMenuSave::Inst) ScMenuSave::Inst->DeleteCurrentSlot(); }, "DeleteGame");
}
void BT_TrashSlot::Frame()
{
    Touchable::Frame();
    ShowOnly(object(), ScMenuSave::Inst && ScMenuSave::Inst->ShowsGame());
}
DESCRIBE(BT_TrashSlot, Touchable) {}

void BT_OpenSlot::OnTouchDown()
{
    Touchable::OnTouchDown();
    if (ScMenuSave::Inst) ScMenuSave::Inst->OpenSave();
}
DESCRIBE(BT_OpenSlot, Touchable) {}
}
namespace Interface {
void BT_NewGame::OnTouchDown()
{
    Touchable::OnTouchDown();
    // Tested here as well as in CreateNewSlot: if that returned without adding a game and moving
    // m_CurrentSaveShown to it, OpenSave would act on whatever place was shown before.
    if (!m_MenuSave || !Save::ScMenuSave::MayChange() || m_MenuSave->GetNextSmallestSlot() < 0) return;
    m_MenuSave->CreateNewSlot();
    m_MenuSave->OpenSave();
    object().SetActive(false);
}
void BT_NewGame::Frame()
{
    Touchable::Frame();
    if (m_Txt && m_MenuSave) m_Txt->text = "Save" + ToText(m_MenuSave->GetNextSmallestSlot(), "00");
}
DESCRIBE(BT_NewGame, Touchable) { FIELDS(m_MenuSave, m_Txt) }
}
}
