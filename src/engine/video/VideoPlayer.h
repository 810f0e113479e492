#pragma once
#include "engine/base/Events.h"
#include "engine/device/Sound.h"
#include "engine/drawing/Picture.h"

// A film that ships
struct VideoClip : Asset {
    std::filesystem::path file;
    int width = 0, height = 0;
};

// Plays a film into a picture, at the picture's size, with its sound. While it plays the screen stays awake.
// Destroying or deactivating its object stops it.
class VideoPlayer : public Component {
    DESCRIBED(VideoPlayer)
public:
    std::shared_ptr<VideoClip> clip;                       // or else:
    std::string url;                                       // a path of content, a file, or an address of the web
    std::shared_ptr<Picture> target;
    Event<> Started;                                       // the first picture is there
    Event<> EndReached;
    Event<const std::string&> Failed;                      // can't be fetched or read, or breaks off

    VideoPlayer();
    ~VideoPlayer() override;
    void Play();                                           // from the beginning
    void Stop();
    void StepForward();                                    // one picture on
    bool IsPlaying() const { return plays; }
    double Time() const { return time; }                   // seconds
    double Length() const;                                 // 0 until it is known

    void Frame() override;
    void Disabled() override { Stop(); }
private:
    struct Film;                                           // what is decoded, on a thread of its own
    Task<> Fetch(CancellationToken token);
    void Open(Bytes bytes, std::filesystem::path file);
    void Show(const std::vector<Pixel>& picture);
    void End(std::string failure);
    std::unique_ptr<Film> film;
    std::unique_ptr<CancellationSource> fetching;
    Ref<SoundSource> sound;
    double time = 0;
    bool plays = false, begun = false;
};
namespace Video { void Open(); }
