#pragma once
#include "engine/objects/SceneObject.h"
#include "Types.h"
#include <string>
#include <unordered_map>
#include <vector>

const std::string& LastMissed();                           // the path for which Content::Load found nothing last, for messages

// Makes the twin of a tree of objects, without hooks: first the objects, then what their components hold
class Copier {
public:
    SceneObject* Twin(const SceneObject& from, std::string name, SceneObject* parent);
    void Fill(const SceneObject& from, SceneObject& to);
    void Members();
    SceneObject* TwinOf(const SceneObject& from) const;
    void Turn(const Kind& kind, void* member);             // from what the original holds to what its twin shall hold
private:
    void TurnRecord(void* record, const Type* type);
    struct Pair { const Component* from; Component* to; const Type* type; };
    std::vector<Pair> pairs;
    std::unordered_map<const Object*, Object*> twins;
    std::unordered_map<const void*, std::shared_ptr<void>> records;
};
