#pragma once
#include "family/screens/ScreenController.h"
#include "family/video/Subtitles.h"
#include "family/video/VideoParts.h"
#include "family/video/VideoSettings.h"

namespace Tamboro::Family::Video {
using VideoPlayerErrorEventHandler = Event<::VideoPlayer&, const std::string&>;
class VideoScreenView : public nimbal::ViewSystem::View {
    DESCRIBED(VideoScreenView)
public:
    VideoPlayerEventHandler OnVideoComplete;               // also when it was skipped
    VideoPlayerErrorEventHandler OnVideoError;
    Ref<::VideoPlayer> videoPlayer;
    Ref<CanvasVideoPlayer> canvasVideoPlayer;
    Ref<VideoSkipButton> skipButton;
    Ref<VideoSkipCheatDetector> skipCheatDetector;
    Ref<SubtitleDisplayer> subtitleDisplayer;
    std::shared_ptr<Veltrix::Analytics::IAnalytics> Analytics;
    void Enabled() override;
    void Disabled() override;
    void Start() override;
    void Frame() override;
    void DestroyVideoPlayer();
private:
    void Skip(::VideoPlayer& player);
    bool playOnStart = false;
    std::shared_ptr<VideoClip> videoClip;
    Slot ends, failures, skips, cheats;
};
// Shows a film in the shape that fits the screen best. The answer comes when it is over.
class VideoScreenViewController : public ScreenControllerOf<VideoScreenView> {
    DESCRIBED(VideoScreenViewController)
public:
    const VideoSetting* settingForCurrentScreen = nullptr;
    VideoSettings productVideoSettings;
    void Complete(AnyCompletion result = nullptr) override;
    void Destroyed() override;
protected:
    void LaunchScreen(const AnyData& data) override;
private:
    Task<> LoadSubtitles();
    void Play();
    void OnVideoError(const std::string& message);
    std::shared_ptr<IDisposable> popup;                    // asks for a network that a film needs
};
}
namespace Tamboro::Family::Analytics {
class VideoAnalyticsHandler : public Component {
    DESCRIBED(VideoAnalyticsHandler)
public:
    Ref<Video::VideoScreenView> VideoScreenView;
    void Start() override;
};
}
namespace Tamboro::Family {
// The scene of the film. However it ends, the way leads back to the profile menu.
class TamboroFamilyVideoController : public Component {
    DESCRIBED(TamboroFamilyVideoController)
public:
    void Start() override;
private:
    Task<> ShowFilm();
    Ref<Video::VideoScreenViewController> videoScreen;
};
}
