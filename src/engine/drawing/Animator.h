#pragma once
#include "engine/objects/Component.h"
#include "Picture.h"
#include "engine/content/Record.h"
#include "engine/base/TextMap.h"
#include <optional>

// Changes over time, and methods called on the way
struct Timeline {
    struct Track {
        std::string object;                                // path below the player's object, "" for itself
        std::string of;                                    // x, y, z, angle, scaleX, scaleY, scale, alpha, active, or "Class.member" of a number
        std::vector<Vector2> keys;                         // seconds, value; softly in between
        bool even = false;                                 // evenly in between
    };
    struct Call { float at = 0; std::string object, method; std::optional<int> value; };
    float length = 0;                                      // else that of the last key
    bool loops = false;
    std::vector<Track> tracks;
    std::vector<Call> calls;
    float Length() const;
};
struct AnimationClip : Asset, Timeline {};

struct AnimatorData : Asset {
    struct Condition { std::string parameter; int equals = 1; bool differs = false; };
    struct Transition { std::string to; std::vector<Condition> when; bool atEnd = false; };
    struct State { std::string name; Timeline clip; std::vector<Transition> next; };
    std::vector<std::string> triggers;                     // parameters that fall back once a transition took them
    std::vector<State> states;                             // it begins in the first
};

// Plays clips by states and transitions. Every state entered is current for at least one whole frame.
class Animator : public Component {
    DESCRIBED(Animator)
public:
    std::shared_ptr<AnimatorData> states;
    float speed = 1;

    void SetBool(std::string_view parameter, bool v);
    void SetInt(std::string_view parameter, int v);
    bool GetBool(std::string_view parameter) const;
    int GetInt(std::string_view parameter) const;
    void Trigger(std::string_view parameter);              // stays raised until a transition takes it
    const std::string& Current() const;                    // name of the first layer's state
    bool IsIn(std::string_view state) const { return Current() == state; }
    float CurrentLength() const;                           // of its clip, in seconds
    float CurrentTime() const;                             // since it was entered
    void Play(std::string_view state);                     // from its start
    void Stop();

    void Created() override;
    void Enabled() override;                               // begins in the first state, keeps its parameters
    void Advance(float seconds);                           // called by the frame
private:
    const AnimatorData::State* State() const;
    void Enter(int state);
    TextMap<int> parameters;
    int current = -1;
    float time = 0;
    bool justEntered = false, stopped = false;
};

// Plays a single clip
class ClipPlayer : public Component {
    DESCRIBED(ClipPlayer)
public:
    std::shared_ptr<AnimationClip> clip;
    bool loops = false, playsWhenActive = false;
    void Play();
    void Stop();
    bool IsPlaying() const { return playing; }
    void Enabled() override;
    void Advance(float seconds);
private:
    float time = 0;
    bool playing = false;
};

// Shows pictures one after another on the object's renderer
class PictureSequence : public Component {
    DESCRIBED(PictureSequence)
public:
    std::vector<std::shared_ptr<Picture>> pictures;
    float picturesPerSecond = 12;
    bool loops = true, playsWhenActive = true;
    void Play();
    void Stop();
    void Restart();
    bool IsPlaying() const { return playing; }
    int Shown() const { return shown; }
    void Enabled() override;
    void Advance(float seconds);
private:
    void Show(int i);
    float time = 0;
    int shown = 0;
    bool playing = false;
};

// An easing curve as data over 0 to 1
struct Curve : Asset {
    struct Key { float at = 0, value = 0, in = 0, out = 0; };       // slopes before and after
    std::vector<Key> keys;
    float At(float t) const;
};
