/*
 * Stores texts in the preferences below a prefix, with one more entry that lists the keys, joined
 * by '+'. A shared store reads that list again before it changes or returns it, as another store
 * with the same prefix may have written it.
 */
#include "framework/persistence/DataPersistence.h"
#include "engine/base/Preferences.h"
#include <algorithm>

namespace Nimbal::Persistence {
DataPersistence::DataPersistence(std::string prefix) : m_Prefix(std::move(prefix)), isShared(true) { LoadKeys(); }
void DataPersistence::LoadKeys()
{
    if (!HasKey(m_KeyPrefixRepo)) return;
    m_LKeys.clear();
    auto text = GetString(m_KeyPrefixRepo);
    // For "a+b" the first round takes "a" and goes on at 2; there no '+' is left, so the end is
    // the size, 3, and "b" is the last key.
    for (size_t from = 0; from < text.size();) {
        auto end = std::min(text.find('+', from), text.size());
        m_LKeys.push_back(text.substr(from, end - from));
        from = end + 1;
    }
}
void DataPersistence::SaveKeys()
{
    std::string text;
    for (auto& key : m_LKeys) text += (text.empty() ? "" : "+") + key;
    Preferences::Set(Prefix(m_KeyPrefixRepo), text);
}
void DataPersistence::SetString(std::string_view key, std::string value)
{
    Preferences::Set(Prefix(key), std::move(value));
    ReadAgain();
    // A key already listed changes only its value, so the list isn't written again.
    if (std::ranges::find(m_LKeys, key) != m_LKeys.end()) return;
    m_LKeys.emplace_back(key);
    SaveKeys();
}
std::string DataPersistence::GetString(std::string_view key, std::string other) { return Preferences::Get(Prefix(key), std::move(other)); }
bool DataPersistence::HasKey(std::string_view key) { return Preferences::Has(Prefix(key)); }
void DataPersistence::DeleteKey(std::string_view key)
{
    if (!HasKey(key)) return;
    Preferences::Delete(Prefix(key));
    ReadAgain();
    std::erase(m_LKeys, key);
    SaveKeys();
}
void DataPersistence::DeleteAll()
{
    for (auto& key : GetAllKeys()) Preferences::Delete(Prefix(key));
    m_LKeys.clear();
    SaveKeys();
}
std::vector<std::string> DataPersistence::GetAllKeys()
{
    ReadAgain();
    return m_LKeys;
}
}
