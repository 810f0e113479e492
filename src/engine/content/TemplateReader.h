/*
 * One reader serves one root object and collects its state as it goes: the place for errors and
 * the references still to be set. Finish has to follow the calls that read, or references stay
 * unset, and what they filled must not move until then.
 */
#pragma once
#include "Content.h"
#include "JsonParse.h"
#include "Sum.h"

// Builds dormant objects from a file's JSON. Every failure names the place.
class TemplateReader {
public:
    // The root and the parameters are held by reference and must outlive the reader.
    TemplateReader(SceneObject& root, const Parameters& parameters, std::string place) : root(root), parameters(parameters), place(std::move(place)) {}
    void Object(SceneObject& o, const ParsedJson& j);
    void Finish();                                         // references, once all objects are there
    void Record(void* record, const Type* type, const ParsedJson& j);
    void Settings(void* settings, const Type* type, const ParsedJson& j);
    const Type* Class(const std::string& name) const;      // null if there is none
private:
    [[noreturn]] void Fail(const std::string& what) const { throw ContentError(place + ": " + what); }
    // Keeps only the old length: "door.position" is cut back to "door" after the step. An
    // exception skips the cut, but Fail has put its message together by then.
    template<class F> void At(const std::string& step, F f) { size_t n = place.size(); place += step; f(); place.resize(n); }
    double Number(const ParsedJson& j) const;
    std::string Text(const ParsedJson& j) const;
    bool Truth(const ParsedJson& j) const;
    Vector3 Three(const ParsedJson& j) const;
    void Child(SceneObject& parent, const ParsedJson& j, std::vector<SceneObject*>& inherited);
    void OneComponent(SceneObject& o, const ParsedJson& j, std::map<const Type*, int>& seen);
    void Members(void* object, const Type* type, const ParsedJson& j, std::initializer_list<std::string_view> known);
    void Value(const Kind& kind, void* p, const ParsedJson& j);
    void SharedRecord(const Kind& kind, void* p, const ParsedJson& j);
    void AssetAt(const Kind& kind, void* p, const std::string& path);
    void Reference(const Kind& kind, void* p, const std::string& text);

    // Paths of references start here, however deep the object that has them.
    SceneObject& root;
    const Parameters& parameters;
    std::string place;
    // Each entry holds the bare address of a reference member.
    std::vector<std::function<void()>> later;
};
