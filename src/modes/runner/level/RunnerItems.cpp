/*
 * Places, moves and ends the things that a level's records describe. Configure puts a thing where
 * its record says, after checking the record's type. From then on Frame advances the actionManager
 * and the idle motion, so a burst queued by Explose only proceeds while Frame runs, and its last
 * action destroys the object. Stars, coins and height labels extend these steps of RN_Item, while
 * walls and platforms just stretch one part to the recorded size.
 */
#include "modes/runner/level/RunnerItems.h"
#include "creatures/services/ScLoading.h"
#include "engine/base/Clock.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/drawing/Camera.h"
#include "foundation/actions/Sequences.h"
#include "hub/purse/BT_Purse.h"

namespace Veltrix::Duvorov::Core::Runner {
using enum InterpolateFct::Equations;
// A camera size of 5 counts as 1, and so does having no camera.
static float ViewSize() { return Camera::Main() ? Camera::Main()->size / 5 : 1; }
template<class T> static std::shared_ptr<T> Its(const std::shared_ptr<IConfig>& config)
{
    auto record = std::dynamic_pointer_cast<T>(config);
    // A null config ends here too, since the cast then gives null.
    if (!record) throw Failure("a runner's thing was given another one's record");
    return record;
}

// ---- idle ---------------------------------------------------------------------------------------------------
void RN_Item::Created() { actionManager.Start(); m_StartAnimTime = Now(); }
float RN_Item::Swing(float reach) const { return InterpolateFct::Interpol(QuadEaseInOut, PingPong(Now() - m_StartAnimTime, m_AnimDuration), 0, reach, m_AnimDuration); }
void RN_Item::Breath()
{
    float e = Swing(m_MaxDanceScale - 1);
    // What the width gains the height loses. A star with scale 1.9 and reach 0.2 goes from 1.9 by
    // 1.9 to 2.1 by 1.7.
    m_RootB->SetLocalScale({m_GrowScale + e, m_GrowScale - e, 1});
}
void RN_Item::Frame()
{
    actionManager.Update();
    Breath();
}
void RN_Item::KeepLabelSize() const
{
    if (!m_Txt) return;
    m_Txt->characterSize = ViewSize() * 0.18f;
    // The tag grows in step with the view, so it keeps its size on the screen; it starts from the
    // picture's own size each time, so the factor doesn't pile up.
    if (auto* tag = m_Txt->object().Get<SpriteRenderer>(); tag && tag->picture) tag->size = tag->picture->WorldSize() * ViewSize();
}

// ---- placed by its record -------------------------------------------------------------------------------------
void RN_Item::Configure(const std::shared_ptr<IConfig>& config)
{
    // This check carries the static_cast below and those in the subclasses, which must therefore
    // call this method before they touch the record.
    if (!CanConfig(config.get())) throw Failure("a runner's thing was given another one's record");
    auto& record = static_cast<RN_ItmConfig&>(*config);
    object().SetPosition({record.m_PosX, record.m_PosY + 1, 0.1f});
}
void RN_Item::SetLabel(const RN_ItmConfig& record, bool shown) const
{
    if (!m_Txt) return;
    // Shows the y of the record, not the object's, which is one higher.
    m_Txt->text = ToText(record.m_PosY);
    m_Txt->object().SetActive(shown);
}

// ---- burst ------------------------------------------------------------------------------------------------------
void RN_Item::SetPictureAlpha(float alpha) const
{
    if (auto* rod = m_RdSprt->Get<RodSprite>()) rod->SetAlpha(alpha);
    else if (auto* sprite = m_RdSprt->Get<SpriteRenderer>()) sprite->colour.a = Clamp01(alpha);
}
std::shared_ptr<ActionSerie> RN_Item::ComputExplosion()
{
    // Read while the serie is built, because the tween below needs its starting value then.
    float height = m_RdSprt->LocalScale().y;
    auto serie = std::make_shared<ActionSerie>();
    serie->AddAction(ActionDelegate::AtStart([this, height] {
        // The picture must hang on the item itself before m_RootB is switched off, or it would
        // vanish with it if it hung there.
        m_RdSprt->SetParent(&object(), SceneObject::Keep::Local);
        m_RdSprt->SetLocalPosition({});
        m_RdSprt->SetLocalScale({1, height, 1});
        m_RootB->SetActive(false);
        if (m_Particle) Copy(m_Particle, object().Position());
    }));
    // Only y is driven; x is read back at each step and stays as it is.
    auto grow = Tween(BounceEaseOut, height, 1, 0.5f, [this](float y) { m_RdSprt->SetLocalScale({m_RdSprt->LocalScale().x, y, 1}); });
    auto fade = Tween(BackEaseIn, 1, 0, 0.5f, [this](float alpha) { SetPictureAlpha(alpha); });
    // Both tweens last half a second and run side by side; the object goes after them.
    serie->AddAction(Together({grow, fade}));
    serie->AddAction(ActionDelegate::AtStart([this] { Destroy(&object()); }));
    return serie;
}

// ---- stars ------------------------------------------------------------------------------------------------------
// Those of a level sway as a wave
void RN_Stars::Start() { m_StartAnimTime = Now() - object().Position().x / 6; }
void RN_Stars::Configure(const std::shared_ptr<IConfig>& config)
{
    RN_Item::Configure(config);
    auto& record = static_cast<RN_StarsConfig&>(*config);
    // The number on a star is its height: a record at y 7 wears 7.
    m_RdSprt->Get<RodSprite>()->SetValue(Truncate(record.m_PosY));
    SetLabel(record, record.m_ShowHeight);
}
void RN_Stars::Frame()
{
    // Renewed each frame, so the vehicle keeps heading for where the star is now.
    if (m_Arr) m_Arr->m_Target = object().Position();
    RN_Item::Frame();
    KeepLabelSize();
}
// Its creature hops out of the cushion
std::shared_ptr<ActionSerie> RN_Stars::ComputExplosion()
{
    auto serie = std::make_shared<ActionSerie>();
    // Must come before the common burst, so that the head has changed when the picture begins to
    // grow.
    serie->AddAction(ActionDelegate::AtStart([this] { m_RdSprt->Get<RodSprite>()->SetSquareHead(false); }));
    serie->AddAction(RN_Item::ComputExplosion());
    return serie;
}

// ---- coins ------------------------------------------------------------------------------------------------------
void RN_Coin::Created()
{
    RN_Item::Created();
    // Replaces the start time set by RN_Item::Created with a random one, so that coins don't turn
    // in step.
    m_StartAnimTime = Now() + Random::Shared().Float(0, 4);
}
void RN_Coin::Configure(const std::shared_ptr<IConfig>& config)
{
    RN_Item::Configure(config);
    auto& record = static_cast<RN_CoinConfig&>(*config);
    SetLabel(record, record.m_ShowHeight);
}
Action RN_Coin::ComputeCoinAnim()
{
    // Without a purse the target is the coin's own place, so it stays where it is.
    auto from = object().Position(), to = Menus::Puzzle::BT_Purse::Instance ? Menus::Puzzle::BT_Purse::Instance->object().Position() : from;
    return InOrder({Tween(BounceEaseOut, from, to, 2, [this](Vector3 at) { object().SetPosition(at); }), Then([this] { Destroy(&object()); })});
}
void RN_Coin::Explose()
{
    actionManager.Add(ComputeCoinAnim());
    RN_Item::Explose();
}
// The reach is -4.4 - 1.5 = -5.9, so the width runs from 3 through 0 to -2.9. The negative width
// shows the coin mirrored, which looks like a turn.
void RN_Coin::Rotate() { m_RootB->SetLocalScale({m_GrowScale + Swing(m_MaxDanceScale - 1.5f), m_GrowScale, 1}); }
void RN_Coin::Frame()
{
    actionManager.Update();
    float size = 1.25f * std::sqrt(ViewSize()) * (m_RootB->IsActive() ? 1 : m_GrowScale);          // what enlarged it is off while it leaps
    // Comes after actionManager.Update and so overrules any scale a burst has just set. At a view
    // four times as large the size is 2.5, and 7.5 while the coin leaps.
    m_RdSprt->SetLocalScale({size, size, size});
    Rotate();
    KeepLabelSize();
}

// ---- labels -------------------------------------------------------------------------------------------------------
void RN_Height::Configure(const std::shared_ptr<IConfig>& config)
{
    RN_Item::Configure(config);
    // Sets the text only; unlike SetLabel it leaves the label shown or hidden as it was.
    if (m_Txt) m_Txt->text = ToText(static_cast<RN_HeightConfig&>(*config).m_PosY);
}
void RN_Height::Frame()
{
    RN_Item::Frame();
    KeepLabelSize();
}

// ---- walls ----------------------------------------------------------------------------------------------------------
void RN_Wall::ComputeWall()
{
    // The minus turns the column upside down without changing its height.
    m_Wall->SetLocalScale({1, -m_Height, 1});
    // Height 3 puts the centre at 2, so a column one unit tall before scaling covers 0.5 to 3.5
    // above the record's y. Those are the three cells that begin one unit above it.
    m_Wall->SetLocalPosition({0, m_Height * 0.5f + 0.5f, 0});
}
void RN_Wall::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = Its<RN_WallConfig>(config);
    m_Height = record->m_Height;
    object().SetPosition({record->m_PosX, record->m_PosY, 0});
    ComputeWall();
}
void RN_Platform::ComputePlatform()
{
    m_Platform->SetLocalScale({m_Length, 1, 1});
    // Moved by half its length so that the left end stays at the record's x: a plank of 4 has its
    // centre at 2.
    m_Platform->SetLocalPosition({m_Length * 0.5f, 0, 0});
    // The picture's scale follows the length, so the pattern isn't stretched with the plank.
    if (auto* drawn = m_Platform->Get<Renderer>()) drawn->OwnMaterial().pictureScale = {m_Length, 1};
}
void RN_Platform::Configure(const std::shared_ptr<IConfig>& config)
{
    auto record = Its<RN_PlatformConfig>(config);
    object().SetPosition({record->m_PosX, record->m_PosY, 0});
    m_Length = record->m_Lenght;
    ComputePlatform();
}
// The contact isn't looked at: whatever hits this part ends the game.
void WallPart::HitBegan(const Contact&) { LoadScene("ScRunnerGameOver"); }

DESCRIBE(RN_Item, Component, IConfigurable) { FIELDS(m_RootB, m_RdSprt, m_Txt, m_Particle, m_MaxDanceScale, m_GrowScale, m_AnimDuration, m_IsAlive) }
DESCRIBE(RN_Stars, RN_Item) { FIELDS(m_Arr) }
DESCRIBE(RN_Coin, RN_Item) {}
DESCRIBE(RN_Height, RN_Item) {}
DESCRIBE(RN_Breakable, RN_Item) {}
DESCRIBE(RN_Wall, Component, IConfigurable) { FIELDS(m_Wall, m_Height) }
DESCRIBE(RN_Platform, Component, IConfigurable) { FIELDS(m_Platform, m_Length) }
DESCRIBE(RN_Windows, Component, IConfigurable) {}
DESCRIBE(WallPart, Component) {}
}
