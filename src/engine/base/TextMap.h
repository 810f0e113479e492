/*
 * Stores pairs in a vector and searches it from the front, so a lookup takes longer as the map
 * grows.
 */
#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// A map from text that keeps the order in which keys were added
template<class T> class TextMap {
public:
    std::vector<std::pair<std::string, T>> items;
    T* Find(std::string_view key) { for (auto& i : items) if (i.first == key) return &i.second; return nullptr; }
    const T* Find(std::string_view key) const { return const_cast<TextMap*>(this)->Find(key); }
    bool Has(std::string_view key) const { return Find(key); }
    // A missing key is appended with a value-initialised T. The reference holds only until the
    // vector grows or an item is removed.
    T& operator[](std::string_view key) { if (auto* f = Find(key)) return *f; return items.emplace_back(std::string(key), T{}).second; }
    bool Remove(std::string_view key) { return std::erase_if(items, [&](auto& i) { return i.first == key; }) > 0; }
    void clear() { items.clear(); }
    size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    auto begin() { return items.begin(); }
    auto end() { return items.end(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    // Order counts: the same pairs added in another order compare unequal.
    bool operator==(const TextMap&) const = default;
};
