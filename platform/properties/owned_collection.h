#pragma once

#include "base/description.h"
#include "base/observable_collection.h"
#include "platform/properties/property_metadata.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace veltramond::platform {

/// A collection seen without the type of its items: how markup fills it, and paths reach into it.
class IItemCollection : public base::IReadOnlyList {
public:
    /// An item of another type is an InvalidCastException.
    virtual void AddItem(const Value& item) = 0;
};

/// The ordered parts of one object, which hears of every change: the children of a transform group, the rows of a grid.
template <class T>
class OwnedCollection : public Object, public IItemCollection {
    CLASS(OwnedCollection, Object)
public:
    explicit OwnedCollection(std::function<void()> changed) : changed(std::move(changed)) {}

    int Count() const override { return static_cast<int>(items.size()); }
    const Ref<T>& operator[](int index) const { return items[Checked(index, Count() - 1)]; }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    int IndexOf(const T& item) const {
        auto place = std::find_if(items.begin(), items.end(), [&](const Ref<T>& other) { return other.get() == &item; });
        return place == items.end() ? -1 : static_cast<int>(place - items.begin());
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    void Add(Ref<T> item) { Insert(Count(), std::move(item)); }
    void Insert(int index, Ref<T> item) {
        if (!item) throw base::ArgumentNullException(u"item");
        items.insert(items.begin() + Checked(index, Count()), std::move(item));
        changed();
    }
    void RemoveAt(int index) {
        items.erase(items.begin() + Checked(index, Count() - 1));
        changed();
    }
    bool Remove(const T& item) {
        int index = IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void Clear() {
        items.clear();
        changed();
    }

    Value ItemAt(int index) const override { return Value((*this)[index]); }
    void AddItem(const Value& item) override { Add(item.As<Ref<T>>()); }

private:
    static int Checked(int index, int last) {
        if (index < 0 || index > last) throw base::ArgumentOutOfRangeException(u"index");
        return index;
    }

    std::vector<Ref<T>> items;
    std::function<void()> changed;
};

/// Lets markup and paths find a collection under its name: DescribeCollection(u"Children", &TransformGroup::Children).
template <class Owner, class Collection>
void DescribeCollection(std::u16string_view name, Collection& (Owner::*getter)()) {
    base::RegisterProperty(Owner::StaticType(), {std::u16string(name), &base::TypeOf<Collection>(),
                                                 [getter](const Object& object) {
                                                     // It belongs to its owner, and keeps it alive as long as somebody holds
                                                     // the collection.
                                                     auto& owner = const_cast<Owner&>(dynamic_cast<const Owner&>(object));
                                                     return Value(Ref<Object>(owner.shared_from_this(), &(owner.*getter)()));
                                                 },
                                                 nullptr});
}

}  // namespace veltramond::platform
