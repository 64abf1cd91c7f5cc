/*
 * Lets markup read and fill an owner's list through a wrapper: DescribeList registers a getter,
 * and each read through it makes a MarkupList around the list that the owner answers.
 */
#pragma once

#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/ui/names.h"

#include <string>

namespace veltramond::ui {

/// An observable list as markup fills it.
class MarkupList : public Object, public platform::IItemCollection {
    CLASS(MarkupList, Object)
public:
    explicit MarkupList(Ref<base::IList> list) : list(std::move(list)) {}

    int Count() const override { return list->Count(); }
    Value ItemAt(int index) const override { return list->ItemAt(index); }
    void AddItem(const Value& item) override { list->InsertValue(Count(), item); }

private:
    Ref<base::IList> list;
};

/// Lets markup find a list under its name: DescribeList(u"BaseColors", &Palette::BaseColors).
template <class Owner, class List>
void DescribeList(std::u16string_view name, const Ref<List>& (Owner::*getter)() const) {
    // The wrapper is new at each read but shares the list, so what is added lands with the owner.
    // An object that is no Owner makes the cast throw std::bad_cast.
    auto get = [getter](const Object& object) {
        return Value(Make<MarkupList>((dynamic_cast<const Owner&>(object).*getter)()));
    };
    base::RegisterProperty(Owner::StaticType(), {std::u16string(name), &MarkupList::StaticType(), get, nullptr});
}

}  // namespace veltramond::ui
