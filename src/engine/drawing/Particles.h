#pragma once
#include "Renderer.h"

// Throws small pictures about: sparks, smoke, bubbles. Hundreds at once.
class Particles : public Renderer {
    DESCRIBED(Particles)
public:
    std::shared_ptr<Picture> picture;
    float rate = 10;                                       // new ones a second
    bool emits = true;                                     // makes new ones while it plays
    int burst = 0;                                         // at once when it starts
    float duration = 5;                                    // of one run
    bool loops = true, playsWhenCreated = true;
    float life = 1, lifeSpread = 0;                        // seconds of one
    Colour startColour, endColour{1, 1, 1, 0};
    float startSize = 0.3f, sizeSpread = 0, endSize = 1;   // the last is a factor
    float speed = 1, speedSpread = 0;
    float angle = 90, angleSpread = 180;                   // direction, degrees to either side
    float fall = 0;                                        // share of gravity
    float turn = 0, turnSpread = 0;                        // degrees a second
    Vector3 area;                                          // where they begin: a box around the object
    bool moveAlong = false;                                // they move with the object, else they stay in the world

    void Play();
    void Stop(bool clear = false);                         // no new ones; those alive live on unless cleared
    void Clear();
    bool IsPlaying() const { return playing; }             // emits, or some are alive
    int Count() const { return int(all.size()); }
    void Emit(int count);

    void Enabled() override;
    void Disabled() override;
    Bounds WorldBounds() const override;
    void Draw(Canvas& canvas) override;
    void Advance(float seconds);                           // called by the frame
private:
    struct One { Vector3 at; Vector2 velocity; float age, life, size, angle, turn; };
    std::vector<One> all;
    float time = 0, owed = 0;
    bool playing = false, emitting = false;
};
