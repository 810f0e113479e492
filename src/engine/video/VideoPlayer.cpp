/*
 * Decodes films with FFmpeg on a thread of their own and shows their pictures in step with their
 * sound. FilmReader takes the container apart and decodes one stream of it; Film runs it twice,
 * first for the whole sound and then for the pictures, which go through a short queue.
 * VideoPlayer::Play finds the film and opens it, Frame takes the due picture from the queue and
 * keeps the time, and Stop ends the thread. A shipped clip is opened with the same reader, but
 * just to learn its size.
 */
#include "engine/video/VideoPlayer.h"
#include "engine/Engine.h"
#include "engine/base/Clock.h"
#include "engine/content/Content.h"
#include "engine/device/MadeClip.h"
#include "engine/drawing/Screen.h"
#include "engine/web/Web.h"
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}
#include <condition_variable>
#include <cstring>
#include <deque>
#include <mutex>
#include <thread>

struct FilmError : Failure { using Failure::Failure; };
// FFmpeg's free functions want the address of a pointer and set it to null. Here that is the
// deleter's own copy, so the unique_ptr is not disturbed.
template<auto Free> struct FreesPointer { template<class T> void operator()(T* p) const { Free(&p); } };
template<class T, auto Free> using Held = std::unique_ptr<T, FreesPointer<Free>>;

// ---- reading ----------------------------------------------------------------------------------------------
// A film lies whole in memory: nothing that stands in it can open files or addresses
class FilmReader {
public:
    // The bytes are held by reference and must outlive the reader. On a failed open FFmpeg frees
    // the context itself, which is why `format` takes it over only afterwards.
    explicit FilmReader(const Bytes& bytes) : film(bytes)
    {
        constexpr int size = 1 << 16;
        io.reset(avio_alloc_context(static_cast<uint8_t*>(av_malloc(size)), size, 0, this, Read, nullptr, Seek));
        auto* c = avformat_alloc_context();
        c->pb = io.get();
        // Both lists are copied with av_strdup because the context frees them with FFmpeg's own
        // allocator.
        c->format_whitelist = av_strdup("mov,mp4,m4a,3gp,3g2,mj2,matroska,webm");
        c->protocol_whitelist = av_strdup("none");
        if (avformat_open_input(&c, nullptr, nullptr, nullptr) < 0) throw FilmError("this is no film");
        format.reset(c);
        if (avformat_find_stream_info(c, nullptr) < 0) throw FilmError("the film says nothing about itself");
    }
    // The duration is counted in millionths of a second: 2500000 gives 2.5. An unknown one is
    // negative and gives 0.
    double Length() const { return format->duration > 0 ? double(format->duration) / AV_TIME_BASE : 0; }
    const AVStream* Open(AVMediaType kind)                 // null if it has none that can be read
    {
        const AVCodec* codec = nullptr;
        int index = av_find_best_stream(format.get(), kind, -1, -1, &codec, 0);
        if (index < 0 || !codec) return nullptr;
        // The demuxer is told to drop all other streams, so one reader serves one kind; sound and
        // pictures need a reader each.
        for (unsigned i = 0; i < format->nb_streams; ++i) if (int(i) != index) format->streams[i]->discard = AVDISCARD_ALL;
        stream = format->streams[index];
        decoder.reset(avcodec_alloc_context3(codec));
        // The limit is on the product, 16777216 pixels, not on each side: 8192 by 2048 still
        // passes. It has to be set before the decoder is opened.
        decoder->max_pixels = 4096 * 4096;
        if (avcodec_parameters_to_context(decoder.get(), stream->codecpar) < 0 || avcodec_open2(decoder.get(), codec, nullptr) < 0) return nullptr;
        return stream;
    }
    // Until `take` has had enough. What is damaged within is left out.
    template<class F> void Each(F take)
    {
        // Needs an Open that returned a stream. A failed send is ignored, so a damaged packet
        // costs its own pictures or sound and reading goes on.
        Held<AVPacket, av_packet_free> packet(av_packet_alloc());
        Held<AVFrame, av_frame_free> frame(av_frame_alloc());
        for (int read = 0; read >= 0;) {
            read = av_read_frame(format.get(), packet.get());
            if (read >= 0 && packet->stream_index != stream->index) { av_packet_unref(packet.get()); continue; }
            // When reading ends, a null packet tells the decoder to give out the frames it still
            // holds back; after them the loop stops.
            avcodec_send_packet(decoder.get(), read >= 0 ? packet.get() : nullptr);
            av_packet_unref(packet.get());
            while (avcodec_receive_frame(decoder.get(), frame.get()) >= 0) if (!take(*frame)) return;
        }
    }
private:
    // FFmpeg calls this to fill its buffer. With a film of 100000 bytes, reads of 65536 give
    // 65536, then 34464, then the end, which must be reported as AVERROR_EOF and not as 0.
    static int Read(void* me, uint8_t* to, int size)
    {
        auto& r = *static_cast<FilmReader*>(me);
        auto count = std::min(int64_t(size), int64_t(r.film.size()) - r.at);
        if (count <= 0) return AVERROR_EOF;
        std::memcpy(to, r.film.data() + r.at, size_t(count));
        r.at += count;
        return int(count);
    }
    // AVSEEK_SIZE asks for the size and moves nothing. A target outside the film gives -1 and
    // leaves `at` alone; the very end is allowed, and the next Read reports it.
    static int64_t Seek(void* me, int64_t offset, int from)
    {
        auto& r = *static_cast<FilmReader*>(me);
        auto size = int64_t(r.film.size());
        if (from == AVSEEK_SIZE) return size;
        from &= ~AVSEEK_FORCE;
        int64_t to = offset + (from == SEEK_CUR ? r.at : from == SEEK_END ? size : 0);
        return to < 0 || to > size ? -1 : r.at = to;
    }
    // FFmpeg may have replaced the buffer it was given, so the one now in the context is freed,
    // and before the context.
    static void FreeIo(AVIOContext** c) { av_freep(&(*c)->buffer); avio_context_free(c); }
    // The members below are destroyed from last to first: the format must close before the io it
    // reads through.
    const Bytes& film;
    int64_t at = 0;
    Held<AVIOContext, FreeIo> io;
    Held<AVFormatContext, avformat_close_input> format;
    Held<AVCodecContext, avcodec_free_context> decoder;
    AVStream* stream = nullptr;
};

// ---- decoding ---------------------------------------------------------------------------------------------
// Pictures are decoded a little ahead; the sound, which is small, at once
struct VideoPlayer::Film {
    struct Image { double time; std::vector<Pixel> pixels; };              // bottom row first
    Film(Bytes bytes, std::filesystem::path file, int width, int height) : bytes(std::move(bytes)), file(std::move(file)), width(width), height(height), thread([this] { Decode(); }) {}
    // `stops` is set under the lock so that a decoder just about to wait for room can't miss the
    // wake-up. The join takes until the frame in hand is done.
    ~Film()
    {
        { std::lock_guard guard(lock); stops = true; }
        changed.notify_all();
        thread.join();
    }
    // The newest picture that is due. Without a window time runs ahead of the decoder, and waits for it.
    std::optional<Image> Take(double time)
    {
        std::unique_lock guard(lock);
        std::optional<Image> due;
        while (true) {
            // Pictures that are overdue are skipped: at time 0.10, with 0.04, 0.08 and 0.12
            // queued, 0.08 is returned and 0.12 stays.
            for (; !images.empty() && images.front().time <= time; images.pop_front()) due = std::move(images.front());
            changed.notify_all();
            // With a window the answer comes at once, even if it is none. Without one, a picture
            // left in the queue shows that no earlier one is still to come, as they arrive in
            // order of time.
            if (Engine::HasWindow() || !images.empty() || ended) return due;
            changed.wait(guard, [this] { return !images.empty() || ended; });
        }
    }
    // Looks without taking. None means that the film is over or that the decoder had nothing ready
    // within a tenth of a second.
    std::optional<double> NextTime()
    {
        std::unique_lock guard(lock);
        changed.wait_for(guard, std::chrono::milliseconds(100), [this] { return !images.empty() || ended; });
        if (images.empty()) return {};
        return images.front().time;
    }
    bool IsOver() { std::lock_guard guard(lock); return ended && images.empty(); }

    Bytes bytes;
    // Read without the lock: the thread writes it before it queues the first picture, and Show
    // reads it after taking one.
    std::vector<int16_t> samples;                          // the sound: whole when the first picture comes
    std::filesystem::path file;
    int width, height;
    std::atomic<double> length = 0;
    // Written before `ended` is set, so read it only once IsOver has said yes.
    std::string failure;
private:
    // Bounds the memory: at 640 by 480 a picture takes 1228800 bytes, so four take about 5 MB. The
    // decoder waits when the queue is full.
    static constexpr size_t ahead = 4;
    // An exception must not leave the thread, so its text is kept for Frame to report. `ended` is
    // set in either case, or those who wait would not wake.
    void Decode()
    {
        try {
            if (!file.empty()) bytes = Files::Read(file);
            DecodeSound();
            DecodePictures();
        } catch (const std::exception& e) { failure = e.what(); }
        { std::lock_guard guard(lock); ended = true; }
        changed.notify_all();
    }
    // A film without sound is no failure: `samples` just stays empty. What comes out is mono, 16
    // bits, at ClipRate.
    void DecodeSound()
    {
        FilmReader reader(bytes);
        if (!reader.Open(AVMEDIA_TYPE_AUDIO)) return;
        std::vector<int16_t> all;
        Held<SwrContext, swr_free> converter;
        int format = -1, channels = 0;
        AVChannelLayout one = AV_CHANNEL_LAYOUT_MONO;
        reader.Each([&](AVFrame& f) {
            SwrContext* made = nullptr;
            // Made at the first frame, which is when the real format is known. If that fails,
            // returning false gives up the sound but not the film.
            if (!converter) {
                if (swr_alloc_set_opts2(&made, &one, AV_SAMPLE_FMT_S16, ClipRate, &f.ch_layout, AVSampleFormat(f.format), f.sample_rate, 0, nullptr) < 0) return false;
                converter.reset(made);
                if (swr_init(made) < 0) return false;
                format = f.format;
                channels = f.ch_layout.nb_channels;
            }
            if (f.format != format || f.ch_layout.nb_channels != channels) return !stops;      // it would be read as what it isn't
            // An upper bound, since the number after resampling isn't known beforehand. With room
            // for 1050 and 1024 written, the second resize takes the spare 26 away again.
            int room = swr_get_out_samples(converter.get(), f.nb_samples);
            auto before = all.size();
            all.resize(before + size_t(std::max(0, room)));
            auto* to = reinterpret_cast<uint8_t*>(all.data() + before);
            int count = swr_convert(converter.get(), &to, room, const_cast<const uint8_t**>(f.extended_data), f.nb_samples);
            all.resize(before + size_t(std::max(0, count)));
            // Checked after each frame, so the memory passes the limit by one frame at most.
            // Throwing here fails the whole film.
            if (all.size() > size_t(ClipRate) * 30 * 60) throw FilmError("its sound is longer than half an hour");     // silence packs small and unpacks large
            return !stops;
        });
        samples = std::move(all);
    }
    void DecodePictures()
    {
        FilmReader reader(bytes);
        auto* stream = reader.Open(AVMEDIA_TYPE_VIDEO);
        if (!stream) throw FilmError("there are no pictures in it");
        length = reader.Length();
        // One tick of the stream in seconds: at 1/90000, a timestamp of 180000 is 2.0. Times count
        // from the first picture, so a film whose stamps begin later still starts at 0; -1 means
        // no picture yet.
        double unit = av_q2d(stream->time_base), first = -1, last = 0;
        SwsContext* scaler = nullptr;
        // Rounds up to a multiple of 64 and adds 64 more: a width of 640 has rows of 2560 bytes
        // and gets 2624.
        int stride = (width * 4 + 127) / 64 * 64;          // it writes a little beyond each row
        std::vector<uint8_t> scaled(size_t(stride) * size_t(height) + 64);
        reader.Each([&](AVFrame& f) {
            double now = double(f.best_effort_timestamp) * unit;
            if (first < 0) first = now;
            last = now - first;
            // Gives the same scaler back while size and format stay as they are, and replaces it
            // when they change in mid-film.
            scaler = sws_getCachedContext(scaler, f.width, f.height, AVPixelFormat(f.format), width, height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
            if (!scaler) return false;
            uint8_t* to[] = {scaled.data(), nullptr, nullptr, nullptr};
            int strides[] = {stride, 0, 0, 0};
            sws_scale(scaler, f.data, f.linesize, 0, f.height, to, strides);
            Image image{last, std::vector<Pixel>(size_t(width) * size_t(height))};
            // Turns the picture upside down and drops the spare bytes of each row: with a height
            // of 480, row 0 lands in row 479.
            for (int y = 0; y < height; ++y) std::memcpy(&image.pixels[size_t((height - 1 - y) * width)], &scaled[size_t(y * stride)], size_t(width) * 4);
            std::unique_lock guard(lock);
            // The lock is taken only now, so Take isn't held up while a picture is being scaled.
            changed.wait(guard, [this] { return images.size() < ahead || stops; });
            images.push_back(std::move(image));
            changed.notify_all();
            return !stops;
        });
        // A plain pointer, so it must be freed before the throws below.
        sws_freeContext(scaler);
        // Reading stops the same way at an error as at the end, so the last picture is compared
        // with the stated length, with a second to spare: of 60 seconds, a last picture at 57
        // means a broken film, one at 59.5 does not.
        if (first < 0) throw FilmError("its pictures can't be read");
        // The sound may be longer
        if (last < (stream->duration > 0 ? double(stream->duration) * unit : length.load()) - 1) throw FilmError("it breaks off");
        length = std::max(length.load(), last);
    }
    // Guards `images` and `ended`. `changed` tells of new pictures, of new room and of the end, so
    // both sides wait on it.
    std::mutex lock;
    std::condition_variable changed;
    std::deque<Image> images;
    bool ended = false;
    std::atomic<bool> stops = false;
    std::thread thread;                                    // last: it begins when all else is there
};

// ---- playing ----------------------------------------------------------------------------------------------
VideoPlayer::VideoPlayer() = default;
// Defined here because the unique_ptr can destroy a Film only where the type is complete.
VideoPlayer::~VideoPlayer() = default;
double VideoPlayer::Length() const { return film ? film->length.load() : 0; }
// Starts from the beginning, whatever was playing. The clip goes before the url; a url is tried as
// a shipped file, then as a path if it has no "://", and is fetched only after that.
void VideoPlayer::Play()
{
    Stop();
    if (!IsActive()) return;
    plays = true;
    Screen::KeepAwake(true);
    if (clip) return Open({}, clip->file);
    if (auto shipped = Content::FileOf(url); !shipped.empty()) return Open({}, shipped);
    if (url.find("://") == url.npos) return Open({}, url);
    fetching = std::make_unique<CancellationSource>();
    Detach(Fetch(fetching->Token()));
}
// Through the game's own client, which checks who answers
Task<> VideoPlayer::Fetch(CancellationToken token)
{
    // The token is asked again after the wait: once Stop has cancelled it, a late reply must
    // neither open a film nor report a failure.
    auto request = WebRequest::Get(url);
    request.timeout = 60;
    std::string why;
    try {
        auto reply = co_await Web::Send(request, token);
        if (!token.IsCancelled()) Open(std::move(reply.body), {});
    } catch (const WebError& e) { why = e.what(); }
    if (!why.empty() && !token.IsCancelled()) End(why);
}
void VideoPlayer::Open(Bytes bytes, std::filesystem::path file)
{
    // Pictures are scaled to the target, not the target to the film. One made here stays for later
    // films too, so its size comes from the first.
    if (!target) target = clip ? Picture::Make(clip->width, clip->height) : Picture::Make(640, 480);
    film = std::make_unique<Film>(std::move(bytes), std::move(file), target->Width(), target->Height());
}
// Dropping the film joins its thread. `begun` goes back to false so that the next film's first
// picture starts its sound, and the exchange lets the screen sleep only if this player still kept
// it awake.
void VideoPlayer::Stop()
{
    if (fetching) std::exchange(fetching, nullptr)->Cancel();
    if (sound) sound->Stop();
    if (std::exchange(plays, false)) Screen::KeepAwake(false);
    film = nullptr;
    begun = false;
    time = 0;
}
void VideoPlayer::Frame()
{
    if (!plays || !film) return;
    // The ear notices a gap, the eye hardly a picture less: pictures follow the sound
    if (begun) time = sound && sound->IsPlaying() ? std::max(time, double(sound->Position())) : time + FrameDuration();
    if (auto image = film->Take(time)) Show(image->pixels);
    // `film` is tested again because a listener to Started may have called Stop. A failure ends
    // the film when its queue is empty; otherwise time must also reach the length, so a longer
    // sound can play out.
    if (film && film->IsOver() && (!film->failure.empty() || time >= film->length)) End(film->failure);
}
void VideoPlayer::Show(const std::vector<Pixel>& picture)
{
    target->Set(0, 0, target->Width(), target->Height(), picture);
    target->Apply();
    // What follows happens once for each film, at its first picture: the samples are moved into
    // the clip, and sound and picture begin together.
    if (std::exchange(begun, true)) return;
    if (!film->samples.empty()) {
        if (!sound) sound = object().Add<SoundSource>();
        sound->clip = MakeClip(std::move(film->samples), clip ? clip->name : "film");
        sound->Play();
    }
    Started.FireSafely();
}
void VideoPlayer::StepForward()
{
    // Time is set to exactly the next picture's, so Take returns that one and no later one. If
    // none is ready, nothing changes.
    auto next = film ? film->NextTime() : std::nullopt;
    if (!next) return;
    time = *next;
    if (sound) sound->SetPosition(float(time));
    if (auto image = film->Take(time)) Show(image->pixels);
}
// Time and length can still be asked
void VideoPlayer::End(std::string failure)
{
    // All is put in order before the events fire and nothing follows them, so a listener may call
    // Play at once. The text came by value and outlives the film.
    plays = false;
    Screen::KeepAwake(false);
    if (sound) sound->Stop();
    if (failure.empty()) EndReached.FireSafely(); else Failed.FireSafely(failure);
}
DESCRIBE(VideoClip, Asset) { FIELDS(width, height) }
DESCRIBE(VideoPlayer, Component) { FIELDS(clip, url) }

// ---- films that ship --------------------------------------------------------------------------------------
static std::shared_ptr<Asset> ReadClip(const std::filesystem::path& file)
{
    // Keeps just the path and the size; Film reads the file again when it is played.
    auto clip = std::make_shared<VideoClip>();
    clip->file = file;
    try {
        // Must be declared before the reader, which refers to it until it is destroyed.
        auto bytes = Files::Read(file);
        FilmReader reader(bytes);
        auto* stream = reader.Open(AVMEDIA_TYPE_VIDEO);
        if (!stream) throw FilmError("there are no pictures in it");
        clip->width = stream->codecpar->width;
        clip->height = stream->codecpar->height;
    } catch (const std::exception& e) {
        Log::Error("the film " + file.string() + " can't be read: " + e.what());
        return nullptr;
    }
    return clip;
}
void Video::Open()
{
    av_log_set_level(AV_LOG_QUIET);                        // what is wrong with a film, its player tells
    // Only these two endings become clips; the reader also takes other kinds, such as mov, when a
    // url names them.
    Content::AddReader(typeid(VideoClip), {".mp4", ".webm"}, ReadClip);
}
