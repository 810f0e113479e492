#pragma once
#include "Renderer.h"

// A creature's body: drawn parts with key frames. Frame numbers are the contract between code and artwork.
struct MovieData;                                          // an asset

class Movie : public Renderer {
    DESCRIBED(Movie)
public:
    std::string path;                                      // of the movie file, loaded when created or by Load
    float width = 0;                                       // in world units; 0: as drawn. The origin is its upper left
    Colour tint;
    bool runsByItself = false;
    float framesPerSecond = 30;

    bool Load(std::string_view path);                      // false if there is none
    bool IsLoaded() const { return data != nullptr; }
    void FitWidth(float worldUnits);
    float Height() const;                                  // in world units
    void SetTurn(float degrees);                           // around the middle
    int CurrentFrame() const { return frame; }
    int FrameCount() const;
    void GoTo(int frame);                                  // kept within the movie
    void Play() { plays = true; }
    void Stop() { plays = false; }
    bool IsPlaying() const { return plays; }
    void Advance();                                        // by one frame, if it plays
    void Exchange(std::string_view part, std::string_view picturePath, std::string_view otherPart = "");   // "" puts the own one back
    std::vector<std::string> Parts() const;

    void Created() override;
    Bounds WorldBounds() const override;
    void Draw(Canvas& canvas) override;
private:
    std::shared_ptr<MovieData> data;
    TextMap<std::string> exchanged;
    int frame = 0;
    float turn = 0, owed = 0;
    bool plays = true;
    friend struct MovieCare;
};
