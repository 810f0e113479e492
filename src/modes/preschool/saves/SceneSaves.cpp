/*
 * Writes the scene's configurable components into the storage of the chosen game, and builds them
 * again from there. AutoSaveScene puts them into one text under the slot's folder, by the clock,
 * when the scene is left, or on pause, loss of focus and quitting; AutoLoadScene reads such texts
 * back when it is created. Both copy the slot from ScMenuSave::m_CurrentSaveTarget once, when
 * created, so it must be chosen before the scene begins; -1 turns saving and loading off.
 */
#include "modes/preschool/saves/SceneSaves.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Clock.h"
#include "engine/base/DateTime.h"
#include "engine/base/Log.h"
#include "engine/content/JsonTree.h"
#include "engine/objects/ObjectCare.h"
#include "framework/diagnostics/ApplicationLogger.h"
#include "foundation/scene/SceneObjectExtension.h"
#include "modes/preschool/saves/ScMenuSave.h"
#include "shell/ProfileContextManager.h"
#include <algorithm>

namespace Veltrix::Duvorov::Core::PreSchool {
using Menus::Save::ScMenuSave;

static Instantiator ServicesOf(const Component& c) { return {&c.Services(), [](auto*) {}}; }           // the scene outlives its makers
static auto SlotStorage() { return ProfileContextManager::Instance ? ProfileContextManager::Instance->AppStorage : nullptr; }

// ---- saving ------------------------------------------------------------------------------------------------------------
void AutoSaveScene::Created()
{
    ScLoading::onLevelExit += [self = Ref(this)] {
        if (!self) return;
        self->SaveScene();
        self->m_CurrentSlot = -1;                          // once: the screen may turn now, and its edges push together what lies there
    };
    m_SlotStorage = SlotStorage();
    instantiator = ServicesOf(*this);
    m_ConfigSerializor = std::make_shared<ConfigSerializor>(std::make_shared<FactoryRPS>(instantiator));
    m_CurrentSlot = ScMenuSave::m_CurrentSaveTarget;
    m_TimeStart = Now();
}
void AutoSaveScene::UpdateAutoSave()
{
    // 0 or less turns the clock off. With 30, a save comes in the first frame after more than 30
    // seconds; saves made for other reasons don't restart the count.
    if (m_IntervalSaveTime <= 0 || Now() - m_TimeStart <= m_IntervalSaveTime) return;
    SaveScene();
    m_TimeStart = Now();
}
void AutoSaveScene::SaveScene()
{
    if (m_CurrentSlot == -1 || !m_SlotStorage) return;
    auto all = GetSceneConfigurable(m_LOnlySerielize, m_LDoNotSerielize);
    m_SlotStorage->SetString(ScMenuSave::FolderOf(m_CurrentSlot) + m_FileName, m_ConfigSerializor->Serialize(all));
    Nimbal::SimpleLog::NimbalDebug::LogInfo("Save scene on the slot : " + std::to_string(m_CurrentSlot));
}
Routine AutoSaveScene::KeepAll()
{
    co_yield Pause::Frame();                               // until what has just been made stands there
    SaveScene();
    if (auto& context = ProfileContextManager::Instance) context->dataStorageManager->PersistChanges();
}
Configurables AutoSaveScene::GetSceneConfigurable(const std::vector<std::string>& only, const std::vector<std::string>& doNot)
{
    Configurables all;
    for (auto* c : ComponentsThatAre<IConfigurable>()) {
        if (!ObjectCare::WasCreated(*c)) continue;
        auto name = FullNameOf(*c);
        // An empty list in only lets every class through, and doNot wins when a name stands in
        // both.
        if ((only.empty() || std::ranges::count(only, name)) && !std::ranges::count(doNot, name)) all.push_back(dynamic_cast<IConfigurable*>(c));
    }
    return all;
}
DESCRIBE(AutoSaveScene, Component) { FIELDS(m_FileName, m_IntervalSaveTime, m_LDoNotSerielize, m_LOnlySerielize) }

// ---- loading -----------------------------------------------------------------------------------------------------------
void AutoLoadScene::Created()
{
    storage = SlotStorage();
    instantiator = ServicesOf(*this);
    m_CurrentSlot = ScMenuSave::m_CurrentSaveTarget;
    m_ConfigSerializor = std::make_shared<ConfigSerializor>(std::make_shared<FactoryRPS>(instantiator));
    if (m_AutoLoad && m_CurrentSlot != -1) LoadData();
}
std::string AutoLoadScene::ComputePath(const std::string& file) const { return ScMenuSave::FolderOf(m_CurrentSlot) + file; }
bool AutoLoadScene::AllFilesArePresent() const { return std::ranges::all_of(m_FilesName, [&](auto& file) { return storage && storage->HasKey(ComputePath(file)); }); }
void AutoLoadScene::CleanScene() { for (auto& o : m_LGoToClean) if (o) SceneObjectExtension::ClearAllChild(*o); }
// A text that can't be read is kept beside: the next save would take its place
void AutoLoadScene::SetAsideIfDamaged(const std::string& file)
{
    auto key = ComputePath(file);
    if (!storage || !storage->HasKey(key)) return;
    auto text = storage->GetString(key);
    // Readable JSON isn't enough: the text must be a list, since LoadData goes through its
    // elements one by one.
    try { if (JsonTree::Parse(text).Is() == JsonTree::Sort::List) return; } catch (const JsonError&) {}
    // The new key still begins with the slot's folder, so deleting the game removes this text as
    // well.
    auto beside = key + ".damaged-" + std::to_string(DateTime::Now().UnixMilliseconds());
    // Copied first and deleted after, so that the text stands under at least one key throughout.
    storage->SetString(beside, text);
    storage->DeleteKey(key);
    Log::Error(key + " is damaged; it now stands beside as " + beside);
}
void AutoLoadScene::LoadData()
{
    // Damaged files go first: their keys are then missing, AllFilesArePresent says no, and the
    // scene keeps what it was built with instead of being emptied for a game that can't come back
    // whole.
    for (auto& file : m_FilesName) SetAsideIfDamaged(file);
    if (m_CleanScene && AllFilesArePresent()) CleanScene();
    for (auto& file : m_FilesName) LoadData(file);
}
void AutoLoadScene::LoadData(const std::string& file)
{
    if (m_CurrentSlot == -1 || !storage || !storage->HasKey(ComputePath(file))) return;
    // Parse stands outside the try, so its error would reach the caller; LoadData() has set
    // unreadable texts aside before it comes here.
    auto records = JsonTree::Parse(storage->GetString(ComputePath(file)));
    for (auto& record : records.Elements()) {              // one by one: what can't be built any more must not take the rest with it
        // Populate is given a list, so each record is wrapped in brackets as a list of one.
        try { m_ConfigSerializor->Populate("[" + record.Write() + "]"); }
        catch (...) { Log::Failure(std::current_exception(), this); }
    }
    Nimbal::SimpleLog::NimbalDebug::LogInfo("Load file " + file + ", with slot : " + std::to_string(m_CurrentSlot));
}
DESCRIBE(AutoLoadScene, Component) { FIELDS(m_FilesName, m_LGoToClean, m_AutoLoad, m_CleanScene) }
}
