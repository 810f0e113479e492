#pragma once
#include "Renderer.h"

// A creature's body: drawn parts with key frames. Frame numbers are the contract between code and artwork.
// Parts are named groups of one drawing, each with its joint at its own point 0 0.
struct MovieData : Asset {
    struct Part {
        std::string name, group, in;                       // group: in the drawing, else as the name; in: the part it hangs on
        std::string drawing;                               // else the movie's own
        Vector2 at;                                        // of its joint, in drawing units (y downward)
    };
    struct Track {
        std::string part, of;                              // x, y, turn, scaleX, scaleY, scale, alpha, shown
        std::vector<Vector2> keys;                         // frame, value; even in between, "shown" in steps
    };
    std::string drawing;
    Vector2 size{300, 300}, origin{150, 150};              // of the movie in drawing units; where the drawing's point 0 0 lies
    int frames = 1;
    float framesPerSecond = 30;                            // in between, the parts move on softly
    std::vector<Part> parts;                               // in the order in which they are drawn
    std::vector<Track> tracks;
};

class Movie : public Renderer {
    DESCRIBED(Movie)
public:
    std::string path;                                      // of the movie file, loaded when created or by Load
    float width = 0;                                       // in world units; 0: as drawn. The origin is its upper left
    Colour tint;
    bool runsByItself = false;
    float framesPerSecond = 0;                             // 0: the movie's own

    bool Load(std::string_view path);                      // false if there is none
    bool IsLoaded() const { return data != nullptr; }
    void FitWidth(float worldUnits);
    float Height() const;                                  // in world units
    void SetTurn(float degrees);                           // clockwise, around the origin
    int CurrentFrame() const { return frame; }
    int FrameCount() const;
    void GoTo(int frame);                                  // kept within the movie
    void Play() { plays = true; }
    void Stop() { plays = false; }
    bool IsPlaying() const { return plays; }
    void Advance(float ticks = 1);                         // of the game, if it plays

    void Created() override;
    Bounds WorldBounds() const override;
    void Draw(Canvas& canvas) override;
private:
    struct Axes { Vector2 x, y; };                         // of the drawing, in the world
    Axes Drawn() const;
    std::shared_ptr<MovieData> data;
    std::vector<std::shared_ptr<Picture>> pictures;        // of the parts
    int frame = 0;
    float turn = 0, owed = 0;
    bool plays = true;
};
