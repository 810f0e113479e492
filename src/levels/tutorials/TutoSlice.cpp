#include "levels/tutorials/TutoSlice.h"
#include "creatures/designs/DesignFactories.h"
#include "creatures/rules/RlEat.h"
#include "creatures/rules/RlMgr.h"
#include "creatures/world/SliceManager.h"
#include "engine/base/Format.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Scenes.h"
#include "engine/base/Random.h"
#include "foundation/actions/Sequences.h"
#include "foundation/sound/SoundMgr.h"
#include "foundation/touch/TouchManager.h"
#include "sandbox/devices/HandOver.h"
#include "sandbox/props/Props.h"

namespace Veltrix::Duvorov {
static const FactoryRDesign::Entry markers(11, [](FactoryRDesign& registry, const Instantiator&) {
    registry.RegisterFactory<TutoSliceConfig>(std::make_shared<FactoryPrefab>());
});

namespace Core::Tuto {
void TutoSlice::Configure(const std::shared_ptr<IConfig>& config)
{
    if (!CanConfig(config.get())) return;
    auto& c = static_cast<const TutoSliceConfig&>(*config);
    SliceHeight = c.SliceHeight.value_or("");
    RequestedNum = c.RequestedNum.value_or("");
}
std::shared_ptr<IConfig> TutoSlice::GetConfig() const
{
    auto config = std::make_shared<TutoSliceConfig>();
    config->SliceHeight = SliceHeight;
    config->RequestedNum = RequestedNum;
    return config;
}
void TutoSlice::SetNum(BT_TetriBlock_Item* rod, int val)
{
    m_BloclOne = rod;
    if (auto* prop = object().Get<Props>()) prop->m_RootObjName.clear();           // else it would go there in its own Start
    object().SetParent(&rod->object(), SceneObject::Keep::Local);
    object().SetLocalPosition({0, float(val) / float(rod->m_Value) - 0.5f, 0});
    object().SetLocalScale({});
    if (rod->m_RlMgr) rod->m_RlMgr->RemoveRule<RlDragNDrop>();         // eating is a kind of it
}
void TutoSlice::FindRod()
{
    int number = 0, height = 1;
    bool anyone = forceAnyone || RequestedNum.empty();
    if (!anyone && (!ReadNumber(RequestedNum, number) || !ReadNumber(SliceHeight, height))) return;
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) {
        int worth = rod->GetFullValue();
        if (rod->m_IsTaken || !(anyone ? worth > 1 : worth == number)) continue;
        return SetNum(rod, height);
    }
}
void TutoSlice::Start()
{
    m_ActMgr.Start();
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) HandOver::Drop(*rod);          // without its rules nothing would put it down
    if (!m_BloclOne) FindRod();
    if (!m_BloclOne) return Destroy(&object());            // nothing to show
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) if (rod->m_RlMgr) rod->m_RlMgr->RemoveRule<RlEat>();
    m_ActMgr.Add(Tween(InterpolateFct::Equations::ElasticEaseInOut, 0, 1, 0.5f, [this](float v) { Grow(v); }));
    if (m_Scissors) m_ActMgr.Add(RunAlongTheLine());
}
void TutoSlice::Frame()
{
    auto& curtain = IBT_Tirette::Instance;                 // it hangs behind the scissors
    bool isSeen = !curtain || curtain->m_State == IBT_Tirette::State::Up;
    for (auto* drawn : object().AllBelow<Renderer>()) drawn->SetOn(isSeen);
    if (isSeen) m_ActMgr.Update();
}
Action TutoSlice::RunAlongTheLine()
{
    using enum InterpolateFct::Equations;
    return InOrder({
        Wait(0.8f),
        Then([] { SoundMgr::PlaySoundOnCam("Sound/Gameplay/INTNUM_Cut_" + std::to_string(Random::Shared().Int(1, 4)), 0.3f); }),
        Tween(SineEaseInOut, 0.0f, 1.5f, 0.9f, [this](float way) { MoveScissors(way); }),
        Wait(0.5f),
        Then([this] {
            if (!m_Scissors) return;
            Grow(1);                                       // its rod may have slid to the edge meanwhile
            m_ActMgr.Add(RunAlongTheLine());               // a series that has run is empty: it can't loop
        })});
}
// Of a finger that begins on that side: nothing, another number or the dragon, or the screen's edge
static int Hindrance(Vector3 at)
{
    auto* camera = Camera::Main();
    if (!camera) return 0;
    if (std::abs(at.x - camera->object().Position().x) > camera->Width() / 2) return 2;
    auto* there = TouchManager::GetTouchableAtPosition(camera->WorldToScreen(at).XY());
    return there && !dynamic_cast<SliceManager*>(there);
}
void TutoSlice::Grow(float v)                              // the rod is stretched, its marker is not
{
    constexpr Vector3 room{1.3f, 0, 0};                    // that a finger needs beside the rod, from its middle
    if (!m_BloclOne) return;
    isFromTheRight = Hindrance(object().Position() + room) < Hindrance(object().Position() - room);
    object().SetLocalScale({isFromTheRight ? -v : v, v / float(m_BloclOne->m_Value), 1});
    MoveScissors(0);
}
void TutoSlice::MoveScissors(float way)                    // from beside the rod's touch area: who begins on that presses the rod
{
    constexpr float fingertip = 0.4f;                      // half of one: nobody begins precisely where they do
    auto* touch = m_BloclOne ? m_BloclOne->m_ColliderTouch.get() : nullptr;
    if (!m_Scissors || !touch) return;
    float reach = touch->size.x / 2 + (isFromTheRight ? touch->centre.x : -touch->centre.x);
    auto at = m_Scissors->LocalPosition();
    m_Scissors->SetLocalPosition({way - reach - fingertip, at.y, at.z});
}
void TutoSlice::Restore()
{
    SoundMgr::PlaySoundOnCam("Sound/bzoing2", 0.4f);
    DestroyNow(&object());
}
void TutoSlice::Destroyed()
{
    auto* scene = object().InScene();
    if (!scene || scene->goes) return;
    if (Neighbours::PiecesInputResponsive) Neighbours::PiecesInputResponsive(true);
    for (auto* rod : FindAll<BT_TetriBlock_Item>()) if (!rod->m_IsTaken) rod->CompleteRules();
}
DESCRIBE(TutoSliceConfig, IConfig) { FIELDS(PrefabName, RootObject, Position, SliceHeight, RequestedNum) }
DESCRIBE(TutoSlice, Component, IConfigurable)
{
    FIELDS(SliceHeight, RequestedNum, m_BloclOne, m_Scissors, forceAnyone)
    START_ORDER(1)                                         // after the rods, which get their rules in their start
}
}
}
