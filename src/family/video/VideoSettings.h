#pragma once
#include <string>
#include <vector>

namespace Tamboro::Family::Video {
struct VideoLocalization { std::string languageCode, url; };
// One film in one shape
struct VideoSetting {
    std::string name, externalVideoUrl;
    std::string embeddedVideoPath;                         // a path of content
    int width = 0, height = 0;
    std::vector<VideoLocalization> localizations;
    float Ratio() const { return height ? float(width) / float(height) : 0; }
    const std::string& GetURLForLanguageCode(const std::string& code) const;
};
struct VideoSettings {
    bool useEmbeddedVideo = false;
    std::vector<VideoSetting> settings;                    // at least one
    std::string httpLiveStreamingLink;                     // of the playlist that names the subtitles
    const VideoSetting& GetClosestVideoSettingToRatio(float ratio) const;
};
}
