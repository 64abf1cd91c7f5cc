#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

#include <functional>
#include <string>
#include <type_traits>
#include <vector>

namespace veltramond::text {

/// An object that others name by a text: in orderings, keyed collections and stored files.
class IKeyedObject {
    INTERFACE(IKeyedObject)
public:
    virtual ~IKeyedObject() = default;
    virtual const std::u16string& Key() const = 0;
};

enum class OrderPlacement { After = 0, Before = 1 };

/// Says that an object comes before or after the one with another key.
class Ordering {
public:
    Ordering(std::u16string key, OrderPlacement placement) : key(std::move(key)), placement(placement) {}

    const std::u16string& Key() const { return key; }
    OrderPlacement Placement() const { return placement; }
    std::u16string ToString() const;

private:
    std::u16string key;
    OrderPlacement placement;
};

/// An object with a place among others of its kind. Whoever implements this is an IKeyedObject too.
class IOrderable {
    INTERFACE(IOrderable)
public:
    virtual ~IOrderable() = default;
    virtual const std::vector<Ordering>& Orderings() const = 0;
};

/// Puts objects in an order that respects what they say of each other. Cycles never fail: they are cut at the object that
/// waits for the fewest others. Keys that nobody has are ignored; of two objects with one key, orderings mean the first.
class OrderableHelper {
public:
    /// Negative when the left item goes first, positive when the right one does.
    template <class T>
    using Comparison = std::function<int(const base::Ref<T>&, const base::Ref<T>&)>;

    /// Items that are free to go next keep the order in which they were given.
    template <class T>
    static std::vector<base::Ref<T>> Sort(const std::vector<base::Ref<T>>& items) {
        return Sort<T>(items, nullptr, nullptr);
    }

    /// Among items that are free to go next, the first comparison decides, then whether an item is orderable at all, then
    /// the fallback. Either may be missing.
    template <class T>
    static std::vector<base::Ref<T>> Sort(const std::vector<base::Ref<T>>& items,
                                          std::type_identity_t<Comparison<T>> preComparison,
                                          std::type_identity_t<Comparison<T>> fallbackComparison) {
        std::vector<Item> descriptions;
        descriptions.reserve(items.size());
        for (const auto& item : items) descriptions.push_back(Describe(item.get()));
        auto byIndex = [&items](const Comparison<T>& comparison) -> IndexComparison {
            if (!comparison) return nullptr;
            return [&items, &comparison](int left, int right) { return comparison(items[left], items[right]); };
        };
        std::vector<base::Ref<T>> sorted;
        sorted.reserve(items.size());
        for (int index : SortIndices(descriptions, byIndex(preComparison), byIndex(fallbackComparison)))
            sorted.push_back(items[index]);
        return sorted;
    }

private:
    using IndexComparison = std::function<int(int, int)>;

    /// What the sort needs to know of an item; both are null for one that is not orderable and has no key.
    struct Item {
        const std::u16string* key = nullptr;
        const std::vector<Ordering>* orderings = nullptr;
    };

    template <class T>
    static Item Describe(T* item) {
        const auto* keyed = dynamic_cast<const IKeyedObject*>(item);
        const auto* orderable = dynamic_cast<const IOrderable*>(item);
        return {keyed ? &keyed->Key() : nullptr, orderable ? &orderable->Orderings() : nullptr};
    }

    static std::vector<int> SortIndices(const std::vector<Item>& items, const IndexComparison& preComparison,
                                        const IndexComparison& fallbackComparison);
};

}  // namespace veltramond::text

ENUMERATION(veltramond::text::OrderPlacement, u"OrderPlacement", {u"After", 0}, {u"Before", 1})
