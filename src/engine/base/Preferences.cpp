/*
 * Keeps text values by key in a map in memory and mirrors that map to one JSON file. Reads and
 * changes touch only the map; a change raises a flag, and Flush writes the whole map if the flag
 * is up. Reload replaces the map with the file's content, so changes that were not flushed before
 * it are lost.
 */
#include "engine/base/Preferences.h"
#include "engine/base/Files.h"
#include "engine/content/Json.h"
#include "engine/content/JsonTree.h"
#include "engine/base/Log.h"
#include <charconv>
#include <map>

namespace Preferences {
// The transparent comparison lets lookups take a string_view without building a string.
static std::map<std::string, std::string, std::less<>> all;
static bool changed = false;
static Files::Path File() { return Files::DataFolder() / "preferences.json"; }

bool Has(std::string_view key) { return all.contains(key); }
std::string Get(std::string_view key, std::string other) { auto f = all.find(key); return f == all.end() ? other : f->second; }
float GetFloat(std::string_view key, float other)
{
    auto f = all.find(key);
    float v = 0;
    // Only the start has to be a number: "1.5x" gives 1.5, while "x" or a number too large for a
    // float gives `other`.
    return f != all.end() && std::from_chars(f->second.data(), f->second.data() + f->second.size(), v).ec == std::errc() ? v : other;
}
void Set(std::string_view key, std::string value) { all.insert_or_assign(std::string(key), std::move(value)); changed = true; }
void SetFloat(std::string_view key, float value)
{
    char text[32];
    Set(key, std::string(text, std::to_chars(text, text + sizeof text, value).ptr));
}
void Delete(std::string_view key) { if (auto f = all.find(key); f != all.end()) { all.erase(f); changed = true; } }

void Flush()
{
    if (!changed) return;
    auto tree = JsonTree::Object();
    for (auto& [key, value] : all) tree.Set(key, value);
    // The flag falls only after the write has succeeded, so after a FileError the next Flush tries
    // again.
    try { Files::WriteText(File(), tree.Write(true)); changed = false; }
    catch (const FileError& e) { Log::Error(std::string("the preferences are not saved: ") + e.what()); }
}
static std::string Aside() { return File().string() + ".broken-"; }
void DeleteSetAside()
{
    try { for (auto& file : Files::List(Files::DataFolder())) if (file.string().starts_with(Aside())) Files::Delete(file); }
    catch (const FileError& e) { Log::Error(e.what()); }
}
void Reload()
{
    all.clear();
    changed = false;
    if (!Files::Exists(File())) return;
    try {
        auto tree = JsonTree::Parse(Files::ReadText(File()));
        if (tree.Is() != JsonTree::Sort::Object) throw JsonError("an object was expected");
        for (auto& [key, value] : tree.Members()) all[key] = value.Text();
    } catch (const std::runtime_error& e) {
        Files::Path aside;
        // The empty path forces a first round; if ".broken-1" exists, ".broken-2" is tried, and so
        // on.
        for (int i = 1; aside.empty() || Files::Exists(aside); ++i) aside = Aside() + std::to_string(i);
        Log::Error("the preferences can't be read and are set aside as " + aside.filename().string() + ": " + e.what());
        try { Files::Move(File(), aside); } catch (const FileError& e) { Log::Error(e.what()); }   // then nothing can be written there either
    }
}
}
