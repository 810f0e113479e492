#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// JSON without a class: bodies and replies. Members keep their order.
class JsonTree {
public:
    enum class Sort { None, Bool, Int, Float, Text, List, Object };
    JsonTree() = default;
    JsonTree(std::nullptr_t) {}
    JsonTree(bool v) : sort(Sort::Bool), whole(v) {}
    JsonTree(int v) : sort(Sort::Int), whole(v) {}
    JsonTree(int64_t v) : sort(Sort::Int), whole(v) {}
    JsonTree(float v);                                     // in the shortest form that reads back to the same float
    JsonTree(double v) : sort(Sort::Float), number(v) {}
    JsonTree(std::string v) : sort(Sort::Text), text(std::move(v)) {}
    JsonTree(std::string_view v) : JsonTree(std::string(v)) {}
    JsonTree(const char* v) : JsonTree(std::string(v)) {}
    static JsonTree List(std::vector<JsonTree> elements = {});
    static JsonTree Object(std::vector<std::pair<std::string, JsonTree>> members = {});
    static JsonTree Parse(const std::string& text);        // throws JsonError; empty text reads as none

    std::string Write(bool indent = false, bool leaveOutNone = false) const;

    Sort Is() const { return sort; }
    bool IsNone() const { return sort == Sort::None; }
    // The value, or what the caller prefers where it is of another kind
    bool Bool(bool other = false) const;
    int64_t Int(int64_t other = 0) const;
    double Number(double other = 0) const;
    std::string Text(std::string other = "") const;
    std::string AsText() const;                            // of any kind: texts as they are, "True", "False", "" for none

    const JsonTree& operator[](std::string_view member) const { return Get(member); }   // none for an absent one
    const JsonTree& Get(std::string_view member, bool anyCase = false) const;           // first match wins
    bool Has(std::string_view member) const;
    JsonTree& Set(std::string_view member, JsonTree value);                              // makes an object of none
    JsonTree& Add(JsonTree element);                                                     // makes a list of none
    size_t Size() const { return sort == Sort::Object ? members.size() : elements.size(); }
    const JsonTree& At(size_t i) const;
    const std::vector<JsonTree>& Elements() const { return elements; }
    const std::vector<std::pair<std::string, JsonTree>>& Members() const { return members; }
private:
    Sort sort = Sort::None;
    int64_t whole = 0;
    double number = 0;
    std::string text;
    std::vector<JsonTree> elements;
    std::vector<std::pair<std::string, JsonTree>> members;
};
