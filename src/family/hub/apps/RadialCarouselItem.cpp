/*
 * Moves the apps' islands and the sky around them by the state of a SnappingCarousel. Initialize
 * ties an island to its carousel entry; from then on LateFrame derives the island's turn, its
 * sizes and the logo's place from where that entry stands on screen. Clouds read the carousel's
 * velocity in Frame instead and add it to their own drift. Stars take nothing from the carousel
 * and run on the clock and on chance.
 */
#include "family/hub/apps/RadialCarouselItem.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/content/Types.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"

namespace Tamboro::Family::Hub {
static void Show(const Ref<SceneObject>& thing, bool isShown) { if (thing) thing->SetActive(isShown); }

// ---- islands ------------------------------------------------------------------------------------------------
void RadialCarouselItem::Start()
{
    if (!canvasScaler) canvasScaler = object().Above<ScreenLayer>();
    // LateFrame starts from these drawn sizes each time; scaling the present size instead would
    // shrink it further with every frame.
    logoScale = logo->LocalScale();
    logoPosition = logo->LocalPosition();
    playButtonScale = playButton->LocalScale();
    if (buttonTarget) targetScale = buttonTarget->LocalScale();
}
void RadialCarouselItem::Initialize(Ref<WidgetRect> reference, bool isInstalled)
{
    referenceItem = std::move(reference);
    Show(present, !isInstalled);
    Show(includedText, !isInstalled);
    // As a child of the logo the text shrinks and moves with it, so LateFrame needs no line for
    // it.
    if (includedText) includedText->SetParent(logo.get());
    for (auto& part : islandParts) Show(part, isInstalled);
}
void RadialCarouselItem::LateFrame()
{
    if (!referenceItem) return;
    float x = Camera::Main()->ScreenToWorld(referenceItem->Pixels().Centre()).x, away = std::abs(x) / logoScaleOverDistanceRatio;
    // With the defaults 1.3 degrees a unit on a canvas of reference width, and more on a wider
    // one: at twice that width 1.3 + 1 - 0.5 = 1.8.
    spacing = itemXPosToAngleRatio + 1 - canvasScaler->referenceWidth / canvasScaler->Size().x;
    object().SetLocalRotation({0, 0, -x * spacing});
    // By default the size falls evenly to nothing at x = 2; beyond that max keeps it from going
    // negative, which would mirror the logo.
    logo->SetLocalScale(logoScale * std::max(0.f, 1 - away));
    logo->SetLocalPosition(logoPosition - Vector3{0, logoYMovement * std::min(logoYMovement, away), 0});
    playButton->SetLocalScale(playButtonScale * std::max(0.f, 1 - std::abs(x) / playButtonScaleOverDistanceRatio));
    if (buttonTarget) buttonTarget->SetLocalScale(targetScale * referenceItem->object().LocalScale().x);
}
DESCRIBE(RadialCarouselItem, Component)
{
    FIELDS(logo, playButton, present, includedText, islandParts, buttonTarget, canvasScaler, logoYMovement, logoScaleOverDistanceRatio, playButtonScaleOverDistanceRatio, itemXPosToAngleRatio)
}

// ---- sky --------------------------------------------------------------------------------------------------------
void RadialCloud::Frame()
{
    float angle = object().LocalRotation().z, time = FrameDuration();
    // A turn of 350 becomes -10, so that the limits below can compare signed angles.
    if (angle > 180) angle -= 360;
    // At a carousel velocity of 100 the defaults give 1 - 100 * 0.02 = -1 degree a second: a push
    // can outrun the drift and turn it round.
    float aim = angle + (angularSpeed - carousel->velocity.x * scrollVelocityRatio) * time;
    angle = Lerp(aim, angle, Clamp01(lerpSpeed * time));
    if (angle > offscreenAngle) angle = -offscreenAngle;
    else if (angle < -offscreenAngle) angle = offscreenAngle;
    object().SetLocalRotation({0, 0, angle});
}
DESCRIBE(RadialCloud, Component) { FIELDS(carousel, offscreenAngle, angularSpeed, lerpSpeed, scrollVelocityRatio) }

void LinearCloud::Start()
{
    if (!canvasScaler) canvasScaler = object().Above<ScreenLayer>();
    // Replaces the described value with the canvas's width, measured once here.
    offscreenX = canvasScaler->Size().x;
}
void LinearCloud::Frame()
{
    auto place = object().LocalPosition();
    place.x += FrameDuration() * (carousel->velocity.x * scrollVelocityRatio - idleMovementSpeed);
    // The left limit leads round to the right one, but the right limit only holds the cloud:
    // pushed that way it waits there until the drift takes it left again.
    if (place.x <= -offscreenX) place.x = offscreenX;
    place.x = std::min(place.x, offscreenX);
    object().SetLocalPosition(place);
}
DESCRIBE(LinearCloud, Component) { FIELDS(carousel, canvasScaler, offscreenX, idleMovementSpeed, scrollVelocityRatio) }

void SmallStar::Start()
{
    image = object().Get<SpriteRenderer>();
    // One side alone is stretched, then both by a common factor: 1.25 and 2 make that side 2.5
    // times as long.
    auto scale = object().LocalScale();
    (Random::Shared().Int(0, 2) ? scale.x : scale.y) = Random::Shared().Float(0.75f, 1.25f);
    object().SetLocalScale(scale * Random::Shared().Float(0.5f, 2));
    object().SetLocalRotation({0, 0, float(Random::Shared().Int(0, 360))});
    image->colour = Colour{1, 1, 1, Random::Shared().Float(0.5f, 0.75f)};
    RandomizeTwinkle();
}
void SmallStar::RandomizeTwinkle()
{
    float chance = Random::Shared().Float(0, 1);
    // About 35 in 100 draws go to full light, as many to darkness, and the rest to something
    // between.
    targetAlpha = chance > 0.65f ? 1 : chance < 0.35f ? 0 : Random::Shared().Float(0.25f, 0.75f);
    incrementSpeed = Random::Shared().Float(0.1f, 0.3f);
    // A new target may come before the old one is reached: at 0.1 a second the way from 0 to 1
    // takes ten seconds, and the next draw comes after five at most.
    nextTwinkle = Now() + float(Random::Shared().Int(1, 5));
}
void SmallStar::Frame()
{
    if (Now() >= nextTwinkle) RandomizeTwinkle();
    image->colour.a = MoveTowards(image->colour.a, targetAlpha, incrementSpeed * FrameDuration());
}
DESCRIBE(SmallStar, Component) {}
}
