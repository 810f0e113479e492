/*
 * Finds level scripts by name and gives them what they share: numbers, receptors, buildings, the
 * mole's gestures, view bounds, backgrounds and hints. A script receives the one generator and
 * builds its level through these helpers. Numbers and receptors are described in a config and
 * handed to the factory of m_NSDS, which must therefore be set before a script runs. Scene parts
 * are looked up by name, and bounds, tool boxes, backgrounds and the hint label are passed over
 * where the scene lacks them.
 */
#include "levels/LevelGenerator.h"
#include "engine/Engine.h"
#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Text.h"
#include "levels/tutorials/TutoSelection.h"
#include "sandbox/buildings/BuildingMan.h"
#include "sandbox/receptors/ReceptorContainers.h"
#include "sandbox/toolbox/ToolBox.h"
#include "shell/texts/TextManager.h"

namespace Veltrix::Duvorov::Core::GameDesign {
RESETS(LevelGenerator::Instance().Index)

LevelGenerator& LevelGenerator::Instance() { static LevelGenerator one; return one; }
LevelGenerator::LevelGenerator()
{
    Order();
    OrderMap();
    InitiateGeneratedLevels();
}
// The map is made at its first use, because static Entry objects in other source files may
// register before the statics of this one are ready.
std::map<std::string, LevelGenerator::Script>& LevelGenerator::Scripts() { static std::map<std::string, Script> all; return all; }
LevelGenerator::LvlFunc::operator bool() const { return Scripts().contains(name); }
// at() throws for a name without a script, so callers test the LvlFunc as a bool first.
void LevelGenerator::LvlFunc::operator()(float x) const { Scripts().at(name)(Instance(), x); }

// ---- things ------------------------------------------------------------------------------------------------
void LevelGenerator::CreateNum(NumType _type, Vector3 _pos, int _value, bool _TenPow)
{
    auto config = std::make_shared<NumConfig>();
    config->NumT = _type;
    config->Value = _value;
    config->Fold = _TenPow;
    // The power is the number of digits less one: 300 has three digits and gives 2. A minus sign
    // would count as a digit, so the value must not be negative.
    if (_TenPow) config->TenPower = int(std::to_string(_value).size()) - 1;
    config->Position = _pos;
    config->RootObject = "World";
    m_NSDS->designFactory->FindOrInstantiate(config);
}
void LevelGenerator::CreateReceptor(Vector3 position, int needed, int tenPow, const IConfigExtensions::Attributes& more)
{
    auto config = std::make_shared<ReceptorConfig>();
    config->Position = position;
    config->NeededNumb = needed;
    config->TenPow = tenPow;
    m_NSDS->designFactory->FindOrInstantiate(IConfigExtensions::SetAttributes(config, more));
}
Building::BuildingMan* LevelGenerator::CreateBuilding(const std::string& _Name, Vector3 _Pos)
{
    auto* building = Copy(Content::Load<Template>("Prefab/Building/Buildman"), _Pos)->Get<Building::BuildingMan>();
    building->m_BuildingPrefab = Content::Load<Template>(_Name);
    building->Init();
    return building;
}
void LevelGenerator::ShowGesture(const std::string& name)
{
    auto* mole = Copy(Content::Load<Template>("Prefab/TrouTaupe"), {-7.5f, 0.5f, 0}, {}, Find("/World"));
    mole->SetLocalScale({1, 1, 1});
    mole->Get<TutoSelection>()->Select(name);
}
// Gives a level a trivial goal: a receptor that waits for 1 and a loose block of 1 to put in it.
// Other receptors in the level still have to be satisfied too.
void LevelGenerator::SetNextButton()
{
    CreateReceptor({7, rY, 0}, 1, 0);
    CreateNum(NumType::BLOC, 1, {5.5f, 2.4f, 0});
}

// ---- the scene ------------------------------------------------------------------------------------------------
void LevelGenerator::SetBounds(Vector3 min, Vector3 max)
{
    if (auto* o = Find("Min")) o->SetPosition(min);
    if (auto* o = Find("Max")) o->SetPosition(max);
}
void LevelGenerator::SetDefaultSandBoxConfig()
{
    using enum ToolBox::ToolBoxType;
    if (auto* box = ToolBoxMgr::GetToolBox("ToolBoxLeft")) box->InitTools({PipeRod, Block, Ball, Write});
    if (auto* box = ToolBoxMgr::GetToolBox("ToolBoxRight")) box->InitTools({PorteOsmose, Trash});
    SetDefaultTemplateLargeConfig();
}
void LevelGenerator::SetDefaultTemplateMediumConfig()
{
    SetBounds({}, {0, 30, 0});                             // one screen
    auto* camera = Camera::Main();
    if (auto* zoom = camera ? camera->object().Child("Zoom") : nullptr) zoom->SetActive(false);
}
// Leaves the Zoom child alone, so it does not undo the medium setup within the same scene.
void LevelGenerator::SetDefaultTemplateLargeConfig() { SetBounds({-10, 0, 0}, {10, 30, 0}); }
void LevelGenerator::SelectBkg(const std::string& bkgName)
{
    auto show = [](std::string_view name, bool on) {       // a background may consist of several pictures
        if (auto* o = Find(name)) for (auto* picture : o->AllBelow<Renderer>(true)) picture->SetOn(on);
    };
    // Switched off first, so that a level which asks for BG1 itself still ends up with it shown.
    show("BG1", false);
    show(bkgName, true);
}
// Levels say their hints in English; the player reads them in his language
static std::string Translated(const std::string& hint, Localization::TextManager& texts)
{
    // Cuts out the text between one leading tag and the next one: in "<b>Push</b>" begin is 3 and
    // end is 7, which leaves "Push". Without a second tag the text runs to the end. The tags are
    // put back around the translation.
    size_t begin = hint.starts_with('<') ? hint.find('>') + 1 : 0, end = std::min(hint.find('<', begin), hint.size());
    for (auto& [key, english] : texts.GetDictionary(Localization::TextManager::Language::English))
        if (key.starts_with("Hint.") && hint.substr(begin, end - begin) == english) return hint.substr(0, begin) + texts.Get(key) + hint.substr(end);
    // The English text itself is the search key, so a hint that differs from its dictionary entry
    // by one letter stays in English.
    return hint;
}
void LevelGenerator::DisplayTuto(const std::string& txt)
{
    auto* o = Find("GUI_Text");
    auto* label = o ? o->Get<TextLabel>() : nullptr;
    if (!label) return;
    auto texts = label->Services().TryGet<Localization::TextManager>();
    label->text = texts ? Translated(txt, *texts) : txt;
}
Vector3 LevelGenerator::GetRandomPosForBall()
{
    float x = Random::Shared().Float(-5, 8);
    // Even the lowest height, 5, is above the receptor row at its default rY of 1.9.
    return {x, Random::Shared().Float(5, 12), 0};
}
}
