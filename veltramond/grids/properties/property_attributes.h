#pragma once

#include "veltramond/base/type.h"

#include <string>

namespace veltramond::grids {

// What a class says about its properties for those who edit them:
//
//     Describe<Options>(u"app").Property(u"TabSize", …).Attribute(DisplayAttribute{.name = u"Tab size"});

/// How a property is shown. What is empty follows from the property itself.
struct DisplayAttribute {
    std::u16string name = {};
    std::u16string shortName = {};
    std::u16string description = {};
    /// The category.
    std::u16string groupName = {};
    int order = 0;
    bool operator==(const DisplayAttribute&) const = default;
};

/// For grids that show only what was made for people: PropertyGrid::SetBrowsableAttributes.
struct EditorBrowsableAttribute {
    bool isBrowsable = true;
    bool operator==(const EditorBrowsableAttribute&) const = default;
};

struct EditableAttribute {
    bool allowEdit = true;
    bool operator==(const EditableAttribute&) const = default;
};

/// The property may be null, too. Optional values say so themselves.
struct NullableAttribute {
    bool operator==(const NullableAttribute&) const = default;
};

/// Whether several objects can be edited as one.
struct MergablePropertyAttribute {
    bool allowMerge = true;
    bool operator==(const MergablePropertyAttribute&) const = default;
};

/// The object that holds this one shows another value when this property changes.
struct NotifyParentPropertyAttribute {
    bool notifyParent = true;
    bool operator==(const NotifyParentPropertyAttribute&) const = default;
};

}  // namespace veltramond::grids

VALUE_TYPE(veltramond::grids::DisplayAttribute, u"DisplayAttribute")
VALUE_TYPE(veltramond::grids::EditorBrowsableAttribute, u"EditorBrowsableAttribute")
VALUE_TYPE(veltramond::grids::EditableAttribute, u"EditableAttribute")
VALUE_TYPE(veltramond::grids::NullableAttribute, u"NullableAttribute")
VALUE_TYPE(veltramond::grids::MergablePropertyAttribute, u"MergablePropertyAttribute")
VALUE_TYPE(veltramond::grids::NotifyParentPropertyAttribute, u"NotifyParentPropertyAttribute")
