/*
 * Declares records and components of many shapes for tests: optional, nested and shared fields,
 * maps, an enum with a gap, a template and two types of one name in different namespaces.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/drawing/Picture.h"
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
    // Belongs to the type and not to a record, so the description leaves it out.
    static inline bool Shared_ = false;
};
struct MovableConfig : Config {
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
    // Clearing first keeps a second writing from doubling the lists, and the single loop keeps
    // keys[i] beside values[i].
    void BeforeWriting() { keys.clear(); values.clear(); for (auto& [k, v] : data) { keys.push_back(k); values.push_back(v); } }
    // Stops at the shorter list: three keys with two values give two entries. Of equal keys the
    // last one wins.
    void AfterReading() { data.clear(); for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) data[keys[i]] = values[i]; }
    std::vector<std::string> keys;
    std::vector<std::shared_ptr<Record>> values;
};
// Its hooks are inherited
struct LargeStorage : Storage { int size = 0; };
enum class Small : uint8_t { Few, Many = 60 };
struct Node : Record {
    // Nodes may point at themselves or in a ring, and such a ring keeps itself alive until one
    // link is cut.
    std::shared_ptr<Node> next;
    std::vector<std::shared_ptr<Node>> all;
    Token token;
    uint64_t id = 0;
    Small amount = Small::Few;
    float weight = 0;
};
namespace A { struct Twin : Config {}; }
namespace B { struct Twin : Config {}; }
template<class T> struct Shelf : Record { std::vector<T> items; };
struct TokenShelf : Shelf<Token> {};
class Block : public Component {
    DESCRIBED(Block)
public:
    int Value() const { return m_Value; }
    // Lifts anything below 1 to 1, so -3 becomes 1, and counts the call, which tells the setter
    // from a plain write to the field.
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
    TextMap<Ref<SceneObject>> m_Named;
    std::shared_ptr<Picture> m_Picture;
    std::shared_ptr<Config> m_Config;
private:
    int m_Value = 1;
};
class BigBlock : public Block {};
}
