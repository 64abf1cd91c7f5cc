#pragma once

#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/properties/dependency_object.h"

#include <algorithm>
#include <functional>
#include <type_traits>
#include <vector>

namespace veltramond::platform {

/// A collection seen without the type of its items: how markup fills it, and paths reach into it.
class IItemCollection : public base::IReadOnlyList {
public:
    /// An item of another type is an InvalidCastException.
    virtual void AddItem(const Value& item) = 0;
};

/// A part that tells its owner of changes inside itself, as long as it stands in the owner's collection.
class OwnedPart : public DependencyObject {
    CLASS(OwnedPart, DependencyObject)
protected:
    void OnPropertyChanged(const PropertyChange& change) override {
        DependencyObject::OnPropertyChanged(change);
        TellOwner();
    }
    void TellOwner() const {
        if (ownerChanged) (*ownerChanged)();
    }

private:
    template <class T>
    friend class OwnedCollection;

    const std::function<void()>* ownerChanged = nullptr;  // in the collection, which clears it
};

/// The ordered parts of one object, which hears of every change: the children of a transform group, the rows of a grid.
template <class T>
class OwnedCollection : public Object, public IItemCollection {
    CLASS(OwnedCollection, Object)
public:
    explicit OwnedCollection(std::function<void()> changed) : changed(std::move(changed)) {}
    ~OwnedCollection() override { LetGoOfAll(); }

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
        auto place = items.insert(items.begin() + Checked(index, Count()), std::move(item));
        if constexpr (TellsOwner) (*place)->ownerChanged = &changed;
        changed();
    }
    void RemoveAt(int index) {
        auto place = items.begin() + Checked(index, Count() - 1);
        LetGoOf(**place);
        items.erase(place);
        changed();
    }
    bool Remove(const T& item) {
        int index = IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void Clear() {
        LetGoOfAll();
        items.clear();
        changed();
    }

    Value ItemAt(int index) const override { return Value((*this)[index]); }
    void AddItem(const Value& item) override { Add(item.As<Ref<T>>()); }

private:
    static constexpr bool TellsOwner = std::is_base_of_v<OwnedPart, T>;

    static int Checked(int index, int last) {
        if (index < 0 || index > last) throw base::ArgumentOutOfRangeException(u"index");
        return index;
    }
    void LetGoOf(T& item) {
        if constexpr (TellsOwner) {
            if (item.ownerChanged == &changed) item.ownerChanged = nullptr;  // else it has moved on already
        }
    }
    void LetGoOfAll() {
        for (const auto& item : items) LetGoOf(*item);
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
