/*
 * Holds records with the awkward cases in them: an optional text, a null pointer, enums, nested
 * lists and a static member, together with components that note how they were used. Config is the
 * base through which the two kinds of records are stored mixed.
 */
#pragma once
#include "engine/Content.h"
#include "engine/Picture.h"
#include <deque>

// Small stand-ins for what the game saves and builds from files
namespace TestGame {
enum class Sort { Rod, Ball, Blob };
struct Config : Record {
    std::optional<std::string> PrefabName;
    Vector3 Position;
};
struct NumberConfig : Config {
    Sort Kind_ = Sort::Rod;
    int Value = 0;
    bool Fold = false;
    std::vector<int> SubValue;
    static inline bool Shared_ = false;
};
struct MovableConfig : Config {
    // Changes an inherited default, so a fresh one is written with y = 5.
    MovableConfig() { Position = {0, 5, 0}; }
    Vector3 MovPosition;
};
struct Token { std::string access; int expires = 0; };
struct Session {
    std::string user;
    std::shared_ptr<Token> token;
    std::deque<bool> seen{false, true};
    TextMap<int> counts;
};
class Storage : public Record {
    DESCRIBED(Storage)
public:
    TextMap<std::shared_ptr<Record>> data;
private:
    // Copies the map into two lists side by side, which are what gets written; they are rebuilt
    // each time, so old entries do not linger.
    void BeforeWriting() { keys.clear(); values.clear(); for (auto& [k, v] : data) { keys.push_back(k); values.push_back(v); } }
    // Stops at the shorter list, so uneven ones cannot be overrun; if a key appears twice, the
    // later value stays.
    void AfterReading() { data.clear(); for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) data[keys[i]] = values[i]; }
    std::vector<std::string> keys;
    std::vector<std::shared_ptr<Record>> values;
};
class Block : public Component {
    DESCRIBED(Block)
public:
    int Value() const { return m_Value; }
    // Values below 1 are raised to 1, so 0 is stored as 1. The count tells a call of the setter
    // from a direct write to the member.
    void SetValue(int v) { m_Value = std::max(1, v); ++setterCalls; }
    void Play() { ++played; }
    void Jump(float height) { jumped = height; }
    int setterCalls = 0, played = 0;
    float jumped = 0;
    Sort m_Sort = Sort::Ball;
    int m_TenPow = 0;
    std::string m_Title;
    Ref<SceneObject> m_Shadow;
    std::vector<Ref<SceneObject>> m_All;
    std::shared_ptr<Picture> m_Picture;
    std::shared_ptr<Config> m_Config;
private:
    int m_Value = 1;
};
class BigBlock : public Block {};
}
