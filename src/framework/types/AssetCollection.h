/*
 * Offers an asset that holds a list of shared assets, and a reference that stores only a path. Add
 * refuses an item already in the list, and Contains and Remove find items by pointer, so two
 * assets with equal content count as different. The reference keeps nothing loaded itself and asks
 * the content system on each call.
 */
#pragma once
#include "engine/content/Content.h"
#include "engine/base/Log.h"
#include <algorithm>

namespace Nimbal::Core {
// An asset that lists others of one class T. `isReadOnly` is only told, never enforced.
template<class T> class AssetCollection : public ::Settings {
public:
    using Item = std::shared_ptr<T>;
    // Open to direct changes, which pass by the duplicate check in Add.
    std::vector<Item> items;
    bool isReadOnly = false;
    virtual int Count() const { return int(items.size()); }
    virtual bool IsReadOnly() const { return isReadOnly; }
    virtual void Add(Item item)
    {
        // Null is an item like any other: the first one is accepted, the second is refused with an
        // empty name in the message.
        if (Contains(item)) throw Failure("Item " + (item ? item->name : "") + " is already contained by asset collection " + name);
        items.push_back(std::move(item));
    }
    virtual void Clear() { items.clear(); }
    virtual bool Contains(const Item& item) const { return std::find(items.begin(), items.end(), item) != items.end(); }
    virtual void CopyTo(std::vector<Item>& array, size_t arrayIndex) const
    {
        // The array is not grown: three items at index 2 need a size of at least 5. The check
        // comes first, so a failed call leaves the array untouched.
        if (arrayIndex + items.size() > array.size()) throw Failure("the array is too short");
        std::copy(items.begin(), items.end(), array.begin() + long(arrayIndex));
    }
    virtual bool Remove(const Item& item)
    {
        auto f = std::find(items.begin(), items.end(), item);
        if (f == items.end()) return false;
        // Takes out the first match only and keeps the order of the rest.
        items.erase(f);
        return true;
    }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
};
}
namespace Nimbal {
// Names an asset that is loaded when it is asked for, each time anew
template<class T> struct WeakObjectReference {
    std::string resourcePath;
    std::shared_ptr<T> Resource() const { return Content::Load<T>(resourcePath); }
};
}
