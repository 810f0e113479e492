#pragma once
#include "engine/base/Tasks.h"
#include "speech/SpeechPlayer.h"

namespace Veltrix::Duvorov {
// The game speaks with one voice: two numbers at once can't be understood
class Voice {
public:
    using Option = Nimbal::DorazoZentenceToSpeech::Option;

    // A number or a sum that a finger asks for: it ends what is being said. An addition to before + added goes on from it.
    // What is taken away counts as added below 0: only the ladder goes on from there.
    static void Say(const std::vector<std::string>& words, Option ending, int before = -1, int added = 0);
    // What no finger asks for: the sum that is being said goes on if it ends with `before`; another one is heard to its end first.
    // One that has long to go is ended.
    static void SayNext(const std::vector<std::string>& words, Option ending, int before, int added);
    // A recorded sentence, or the number that a creature calls, unless a sum has begun by the time it is loaded
    static Task<> SayHint(std::string path, float volume = 1);
    static bool IsSaying();                                // a number or a sum
    static bool IsSaying(int total);                       // one that ends with it
    static std::string Hint();                             // the path of the recorded one that is heard

    static inline int m_LastSoundSequenceID = -1, m_LastV1 = 0, m_LastV2 = 0;      // of what was said last: V1 was added to V2
private:
    static void Hush(Nimbal::DorazoZentenceToSpeech::IDorazoZentenceToSpeechPlayer& speech);
};

// Whoever speaks by itself waits for a breath without a word: "10, 4" at one go is 14 in Chinese
class Silence {
public:
    explicit Silence(float first = Breath, int own = -1);  // how long it takes if nobody speaks; a sentence that may be cut
    bool IsThere();                                        // asked in each frame
    bool CameAfter(int total) const { return lastTotal == total; }
private:
    static constexpr float Breath = 0.4f;
    int own, lastTotal = -1;                               // of what was said meanwhile
    float since;
};
}
