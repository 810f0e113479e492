#pragma once
#include "engine/base/Files.h"
#include "engine/content/Json.h"

namespace Nimbal::Persistence {
// Turns records into a stored form and back; a storer is given the one it needs
template<class Form> class ISerializor {
public:
    virtual ~ISerializor() = default;
    virtual Form Write(const Kind& kind, const void* value) = 0;
    virtual void Read(const Kind& kind, void* value, const Form& stored) = 0;
    template<class T> Form Serialize(const T& o) { return Write(KindOf<T>(), &o); }
    template<class T> T Deserialize(const Form& stored) { T o{}; Read(KindOf<T>(), &o, stored); return o; }
};
using ITextSerializor = ISerializor<std::string>;

// For records of mixed classes, private members too
class JsonSerializor : public ITextSerializor {
public:
    bool IndentSerialization = false;
    std::string Write(const Kind& kind, const void* value) override { return WriteJson(kind, value, JsonForm::Typed, IndentSerialization); }
    void Read(const Kind& kind, void* value, const std::string& text) override;    // a failure is logged without the text
};
// The form of all save files
class JsonUtilitySerializor : public ITextSerializor {
public:
    std::string Write(const Kind& kind, const void* value) override { return WriteJson(kind, value, JsonForm::Save); }
    void Read(const Kind& kind, void* value, const std::string& text) override { ReadJson(kind, value, text, JsonForm::Save); }
};
class BsonSerializor : public ISerializor<Bytes> {
public:
    Bytes Write(const Kind& kind, const void* value) override { return WriteBson(kind, value); }
    void Read(const Kind& kind, void* value, const Bytes& bytes) override { ReadBson(kind, value, bytes); }
};
}
