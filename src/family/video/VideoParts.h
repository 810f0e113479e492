#pragma once
#include "engine/video/VideoPlayer.h"
#include "engine/widgets/Widget.h"

// What sits on the film's screen around its player
namespace Tamboro::Family::Video {
using VideoPlayerEventHandler = Event<::VideoPlayer&>;
struct IVideoPlayerComponent {
    virtual ~IVideoPlayerComponent() = default;
    virtual ::VideoPlayer* VideoPlayer() const = 0;
};
// A film as part of the screen
class CanvasVideoPlayer : public Component, public IVideoPlayerComponent {
    DESCRIBED(CanvasVideoPlayer)
public:
    ::VideoPlayer* VideoPlayer() const override { return videoPlayer.get(); }
    Vector2 Size() const;                                  // of the film's pictures
    void SetSize(int width, int height);
    const std::shared_ptr<VideoClip>& Clip() const { return videoPlayer->clip; }
    void SetClip(std::shared_ptr<VideoClip> clip);
private:
    Ref<::VideoPlayer> videoPlayer;
    Ref<ImageWidget> videoRenderer;                        // keeps the film's ratio
};
// It fades in when it begins
class CanvasVideoFader : public Component, public IVideoPlayerComponent {
    DESCRIBED(CanvasVideoFader)
public:
    ::VideoPlayer* VideoPlayer() const override { return videoPlayer.get(); }
    void Start() override;
private:
    Routine FadeIn();
    std::vector<SceneCall> onFadeInStart;
    Ref<::VideoPlayer> videoPlayer;
    Ref<ImageWidget> renderTexture;
    float duration = 0.3f;
};
class VideoSkipButton : public Component, public IVideoPlayerComponent {
    DESCRIBED(VideoSkipButton)
public:
    VideoPlayerEventHandler OnSkipped;
    ::VideoPlayer* VideoPlayer() const override { return videoPlayer.get(); }
    void SetVisible(bool visible) { skipButton->object().SetActive(visible); }
    void Enabled() override;
    void Disabled() override { clicks.End(); }
private:
    Ref<::VideoPlayer> videoPlayer;
    Ref<Button> skipButton;
    Slot clicks;
};
// Testers need not watch it each time: several fingers together, and again
class VideoSkipCheatDetector : public Component, public IVideoPlayerComponent {
    DESCRIBED(VideoSkipCheatDetector)
public:
    VideoPlayerEventHandler OnVideoSkipCheatTriggered;
    ::VideoPlayer* VideoPlayer() const override { return videoPlayer.get(); }
    void Frame() override;
private:
    Ref<::VideoPlayer> videoPlayer;
    int simultaneousTouches = 4, eventThreshold = 2, repetitions = 0;
};
}
