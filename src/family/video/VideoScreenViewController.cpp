/*
 * Picks the film whose shape is nearest the screen's, plays it, and treats its end and a skip
 * alike as completion. LaunchScreen() sets size and handlers before any playback: with a network
 * it goes through LoadSubtitles(), which then calls Play(); without one an embedded film plays at
 * once, and any other waits behind a popup. The view turns the player's events into its own
 * OnVideoComplete and OnVideoError, which the controller and the analytics handler listen to.
 * Complete() destroys the player, so whatever needs the player's data must read it earlier.
 * ShowFilm() awaits the whole screen and then moves on to the profile menu.
 */
#include "family/video/VideoScreenViewController.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/drawing/Screen.h"
#include "family/core/TamboroFamilyManager.h"
#include "family/localization/TamboroFamilySystemLocaleSelector.h"

namespace Tamboro::Family::Video {
// ---- which film -------------------------------------------------------------------------------------------
const std::string& VideoSetting::GetURLForLanguageCode(const std::string& code) const
{
    // The code must match exactly, so "en-GB" does not find "en" and falls back to
    // externalVideoUrl. An entry with an empty url is returned as it is, and Play() then completes
    // without a film.
    auto found = std::ranges::find(localizations, code, &VideoLocalization::languageCode);
    return found == localizations.end() ? externalVideoUrl : found->url;
}
const VideoSetting& VideoSettings::GetClosestVideoSettingToRatio(float ratio) const
{
    // min_element would return end() for an empty list, which must not be dereferenced.
    if (settings.empty()) throw Failure("the film's screen has no film");
    // The smallest distance wins, and the earlier film wins a tie. For a screen of 1.33, films of
    // 1.78 and 1.5 lie 0.45 and 0.17 away, so the second is taken.
    return *std::ranges::min_element(settings, {}, [ratio](auto& s) { return std::fabs(ratio - s.Ratio()); });
}
DESCRIBE(VideoLocalization) { FIELDS(languageCode, url) }
DESCRIBE(VideoSetting) { FIELDS(name, externalVideoUrl, embeddedVideoPath, width, height, localizations) }
DESCRIBE(VideoSettings) { FIELDS(useEmbeddedVideo, settings, httpLiveStreamingLink) }

// ---- the view ---------------------------------------------------------------------------------------------
void VideoScreenView::Enabled()
{
    View::Enabled();
    skips = skipButton->OnSkipped.Add(this, [this](::VideoPlayer& player) { Skip(player); });
    cheats = skipCheatDetector->OnVideoSkipCheatTriggered.Add(this, [this](::VideoPlayer&) {
        // One trigger is enough: the slot ends itself and the button stays to be pressed. The next
        // Enabled() listens anew.
        cheats.End();
        skipButton->SetVisible(true);
    });
    if (!videoPlayer) return;
    // The player's own events do not carry the player, so it is added here for the view's
    // listeners.
    ends = videoPlayer->EndReached.Add(this, [this] { OnVideoComplete(*videoPlayer); });
    failures = videoPlayer->Failed.Add(this, [this](const std::string& message) { OnVideoError(*videoPlayer, message); });
}
void VideoScreenView::Disabled()
{
    for (auto* slot : {&ends, &failures, &skips, &cheats}) slot->End();
    View::Disabled();
}
void VideoScreenView::Start()
{
    View::Start();
    if (auto* manager = TamboroFamilyManager::Instance.get()) Analytics = manager->Analytics;
    // Outside the editor the button stays hidden until the cheat detector fires.
    skipButton->SetVisible(Device::IsEditor());
    // Only a view with both the flag and a clip begins by itself; otherwise playback waits for a
    // caller such as the controller's Play().
    if (!playOnStart || !videoClip) return;
    canvasVideoPlayer->SetClip(videoClip);
    videoPlayer->Play();
}
void VideoScreenView::Frame() { if (videoPlayer && videoPlayer->IsPlaying()) subtitleDisplayer->UpdateForTime(videoPlayer->Time()); }
void VideoScreenView::Skip(::VideoPlayer& player)
{
    player.StepForward();
    if (Analytics) {
        Veltrix::Analytics::Properties properties;
        properties["video_duration"] = Format("{0:0.00}", player.Length());
        properties["video_skipped_at_time"] = Format("{0:0.00}", player.Time());
        Analytics->LogEvent("Video Skipped", properties);
    }
    // Has to come last: the controller's handler stops and destroys the player, whose length and
    // time are read above.
    OnVideoComplete(player);
}
void VideoScreenView::DestroyVideoPlayer()
{
    // The slots end first, so that taking the player down cannot be reported as an end or a
    // failure.
    ends.End();
    failures.End();
    if (videoPlayer) Destroy(videoPlayer.get());
}
DESCRIBE(VideoScreenView, nimbal::ViewSystem::View) { FIELDS(videoPlayer, canvasVideoPlayer, skipButton, skipCheatDetector, subtitleDisplayer, playOnStart, videoClip) }

// ---- its controller ---------------------------------------------------------------------------------------
void VideoScreenViewController::LaunchScreen(const AnyData&)
{
    // The casts keep the fraction: 1920 by 1080 gives 1.78, where whole numbers would give 1. The
    // pointer leads into productVideoSettings, whose list must not change while the screen uses
    // it.
    settingForCurrentScreen = &productVideoSettings.GetClosestVideoSettingToRatio(float(::Screen::Width()) / float(::Screen::Height()));
    auto& view = *Screen();
    view.canvasVideoPlayer->SetSize(settingForCurrentScreen->width, settingForCurrentScreen->height);
    view.OnVideoComplete.Add(this, [this](::VideoPlayer& player) {
        player.Stop();
        Complete();
    });
    view.OnVideoError.Add(this, [this](::VideoPlayer&, const std::string& message) { OnVideoError(message); });
    // The app's own film needs no network, only its subtitles do
    if (Manager->IsInternetReachable()) Detach(LoadSubtitles());
    else if (productVideoSettings.useEmbeddedVideo) Play();
    else popup = Manager->InternetGate->ShowNoConnectionPopup([this] { Detach(LoadSubtitles()); }, true, [this] { Complete(); });
}
Task<> VideoScreenViewController::LoadSubtitles()
{
    auto language = LocalizationUtility::GetApplicationLanguageCode();
    auto& link = productVideoSettings.httpLiveStreamingLink;
    // English, or a missing link, goes straight to the film. A failed load is only logged and the
    // film runs without subtitles, while a cancelled one leaves without playing.
    if (language != "en" && !link.empty()) {
        try {
            auto text = co_await Manager->Service->LoadSubtitles(link, language, Token());
            Screen()->subtitleDisplayer->LoadFromString(text);
        } catch (const Cancelled&) { co_return; }
        catch (...) { Log::Failure(std::current_exception()); }
    }
    // Asked again because the ways that load nothing, or fail otherwise, never pass the Cancelled
    // handler.
    if (!Token().IsCancelled()) Play();
}
void VideoScreenViewController::Play()
{
    auto& film = *settingForCurrentScreen;
    auto& player = *Screen()->videoPlayer;
    player.url = productVideoSettings.useEmbeddedVideo ? film.embeddedVideoPath : film.GetURLForLanguageCode(LocalizationUtility::GetApplicationLanguageCode());
    // Complete() destroys the player, so Play() must not go on to use it.
    if (player.url.empty()) return Complete();
    player.Play();                                         // which also keeps the screen awake
}
void VideoScreenViewController::OnVideoError(const std::string& message)
{
    // Messages with this beginning are ignored and the film carries on; the others reach Error()
    // as a Failure.
    if (!message.starts_with("Player having difficulty streaming video")) Error(std::make_exception_ptr(Failure("video player error:" + message)));
}
void VideoScreenViewController::Complete(AnyCompletion result)
{
    // Film end, skip, empty url and a declined popup all come through here. The base class takes
    // the result before the player goes.
    ScreenController::Complete(std::move(result));
    Screen()->DestroyVideoPlayer();
}
void VideoScreenViewController::Destroyed()
{
    if (popup) popup->Dispose();
    ScreenController::Destroyed();
}
DESCRIBE(VideoScreenViewController, ScreenController) { FIELDS(productVideoSettings) }
}

namespace Tamboro::Family::Analytics {
void VideoAnalyticsHandler::Start()
{
    auto* manager = TamboroFamilyManager::Instance.get();
    if (!manager || !manager->Analytics) return;
    // The handler holds its own copy of the analytics pointer and does not go back to the manager.
    // A skipped film is logged here too, besides "Video Skipped".
    VideoScreenView->OnVideoComplete.Add(this, [analytics = manager->Analytics](::VideoPlayer& player) {
        Veltrix::Analytics::Properties properties;
        properties["video_url"] = player.url;
        analytics->LogEvent("View Video", properties);
    });
}
DESCRIBE(VideoAnalyticsHandler, Component) { FIELDS(VideoScreenView) }
}

namespace Tamboro::Family {
void TamboroFamilyVideoController::Start() { if (TamboroFamilyManager::Instance) Detach(ShowFilm()); }
Task<> TamboroFamilyVideoController::ShowFilm()
{
    auto manager = TamboroFamilyManager::Instance;
    try { co_await videoScreen->Launch(manager); }
    catch (const Cancelled&) { co_return; }
    catch (...) {}                                         // the screen has told the log
    // Reached after a normal end and after a failure, but not after a cancellation. It stands
    // behind the handlers because co_await is not allowed inside a catch block.
    co_await manager->GoToProfileMenu();
}
DESCRIBE(TamboroFamilyVideoController, Component) { FIELDS(videoScreen) }
}
