#pragma once
#include "Types.h"
#include <stdexcept>

// Malformed text or a value of the wrong kind. Names the place, never the text: it may hold secrets.
struct JsonError : std::runtime_error { using runtime_error::runtime_error; };

// Save: save files and most web replies. Typed: configuration records, sessions, puzzle states.
enum class JsonForm { Save, Typed };

std::string WriteJson(const Kind& kind, const void* value, JsonForm form, bool indent = false);
void ReadJson(const Kind& kind, void* value, const std::string& text, JsonForm form);
template<class T> std::string ToJson(const T& value, JsonForm form, bool indent = false) { return WriteJson(KindOf<T>(), &value, form, indent); }
template<class T> T FromJson(const std::string& text, JsonForm form) { T value{}; ReadJson(KindOf<T>(), &value, text, form); return value; }
// Into a record that exists: members that the text lacks stay
template<class T> void FillFromJson(T& record, const std::string& text, JsonForm form) { ReadJson(KindOf<T>(), &record, text, form); }
// The binary form of a plain record
std::vector<uint8_t> WriteBson(const Kind& kind, const void* value);
void ReadBson(const Kind& kind, void* value, const std::vector<uint8_t>& bytes);
