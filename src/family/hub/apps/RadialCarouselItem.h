#pragma once
#include "family/hub/apps/SnappingCarousel.h"

class SpriteRenderer;
// The hub's planet, which turns below the finger, and its sky. Turning things have their 0 0 in the planet's middle.
namespace Tamboro::Family::Hub {
// An app's island. It follows its entry in the carousel: in the middle its name and its button are as large as drawn.
class RadialCarouselItem : public Component {
    DESCRIBED(RadialCarouselItem)
public:
    Ref<SceneObject> logo, playButton;
    Ref<SceneObject> present, includedText;                // for an app that is not here yet; the second one hangs on the logo
    std::vector<Ref<SceneObject>> islandParts;             // for one that is
    Ref<SceneObject> buttonTarget;                         // gives way to the finger
    Ref<ScreenLayer> canvasScaler;                         // else the one above it
    float logoYMovement = 400, logoScaleOverDistanceRatio = 2, playButtonScaleOverDistanceRatio = 2, itemXPosToAngleRatio = 1.3f;
    void Initialize(Ref<WidgetRect> referenceItem, bool isInstalled);
    SceneObject* ReferenceItem() const { return referenceItem ? &referenceItem->object() : nullptr; }
    void Start() override;
    void LateFrame() override;                             // the carousel has moved
private:
    Ref<WidgetRect> referenceItem;
    float spacing = 0;                                     // degrees for each unit that its entry is away
    Vector3 logoScale, logoPosition, playButtonScale, targetScale;
};
// Drifts over the planet, and with it when that is turned
class RadialCloud : public Component {
    DESCRIBED(RadialCloud)
public:
    Ref<SnappingCarousel> carousel;
    float offscreenAngle = 18, angularSpeed = 1, lerpSpeed = 1, scrollVelocityRatio = 0.02f;
    void Frame() override;
};
// Drifts far behind, in the carousel's units
class LinearCloud : public Component {
    DESCRIBED(LinearCloud)
public:
    Ref<SnappingCarousel> carousel;
    Ref<ScreenLayer> canvasScaler;                         // else the one above it
    float offscreenX = 2048, idleMovementSpeed = 1, scrollVelocityRatio = 0.02f;
    void Start() override;
    void Frame() override;
};
// Each one has its own shape, and twinkles
class SmallStar : public Component {
    DESCRIBED(SmallStar)
public:
    void Start() override;
    void Frame() override;
private:
    void RandomizeTwinkle();
    Ref<SpriteRenderer> image;
    float targetAlpha = 1, incrementSpeed = 0.1f, nextTwinkle = 0;
};
}
