#pragma once
#include "Component.h"
#include "Record.h"
#include "TextMap.h"
#include "Types.h"

struct AnimatorData;                                       // an asset: states, transitions and clips from a file
struct Curve;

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
    void ResetTrigger(std::string_view parameter);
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
    struct Now;
    std::shared_ptr<Now> now;
};

// A single clip: { "length": 0.5, "tracks": [...], "calls": [...] }
struct AnimationClip;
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
    std::vector<std::shared_ptr<class Picture>> pictures;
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
