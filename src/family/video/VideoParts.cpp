/*
 * Small parts around a video player: a canvas that shows it, a fade at its start, and two ways to
 * skip it. They work through the player's events or by looking at it each frame, and do not call
 * one another.
 */
#include "family/video/VideoParts.h"
#include "engine/base/Routine.h"
#include "engine/device/Input.h"

namespace Tamboro::Family::Video {
Vector2 CanvasVideoPlayer::Size() const
{
    auto& picture = videoPlayer->target;
    return picture ? Vector2(float(picture->Width()), float(picture->Height())) : Vector2();
}
void CanvasVideoPlayer::SetSize(int width, int height)
{
    // Player and renderer must share one picture, as the first draws what the second shows. Sizes
    // below 1 become 1.
    videoPlayer->target = videoRenderer->picture = Picture::Make(std::max(1, width), std::max(1, height), {0, 0, 0, 255});
}
void CanvasVideoPlayer::SetClip(std::shared_ptr<VideoClip> clip)
{
    // The size is read first, because the move below leaves clip empty. The clip must not be null.
    SetSize(clip->width, clip->height);
    videoPlayer->clip = std::move(clip);
}
DESCRIBE(CanvasVideoPlayer, Component) { FIELDS(videoPlayer, videoRenderer) }

void CanvasVideoFader::Start()
{
    renderTexture->colour.a = 0;
    videoPlayer->Started.Add(this, [this] {
        CallAll(onFadeInStart, this);
        Begin(FadeIn());
    });
}
Routine CanvasVideoFader::FadeIn()
{
    // With a duration of 1 and frames of 0.4 seconds the steps are 0, 0.4, 0.8 and 1. The clamp
    // makes the last one exactly 1, which ends the loop.
    for (float elapsed = 0, progress = 0; progress < 1; elapsed += FrameDuration()) {
        progress = duration > 0 ? Clamp01(elapsed / duration) : 1;
        renderTexture->colour.a = progress;
        co_yield Pause::Frame();
    }
}
DESCRIBE(CanvasVideoFader, Component) { FIELDS(onFadeInStart, videoPlayer, renderTexture, duration) }

// The player is checked at the click, so it may be set after the button is enabled.
void VideoSkipButton::Enabled() { clicks = skipButton->Clicked.Add(this, [this] { if (videoPlayer) OnSkipped(*videoPlayer); }); }
DESCRIBE(VideoSkipButton, Component) { FIELDS(videoPlayer, skipButton) }

void VideoSkipCheatDetector::Frame()
{
    if (!videoPlayer || !videoPlayer->IsPlaying()) return;
    auto began = std::ranges::count(Input::Touches(), TouchPhase::Began, &Touch::phase);
    // Only frames with enough new touches raise the count, because the first test shields the
    // second.
    if (began < simultaneousTouches || ++repetitions != eventThreshold) return;
    SetOn(false);
    OnVideoSkipCheatTriggered(*videoPlayer);
}
DESCRIBE(VideoSkipCheatDetector, Component) { FIELDS(videoPlayer, simultaneousTouches, eventThreshold) }
}
