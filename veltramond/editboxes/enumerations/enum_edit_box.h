#pragma once

#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/editboxes/values/enum_helper.h"

namespace veltramond::editboxes {

/// An edit box for members of an enumeration: typed by name, stepped through with the arrows, or picked from a list.
class EnumEditBox : public PartEditBox<base::Value> {
    CLASS(EnumEditBox, PartEditBoxBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(base::Value, Value)
    /// Null for that of the value.
    PROPERTY(std::optional<const Type*>, EnumType)
    PROPERTY(Ref<IEnumValueComparer>, EnumSortComparer)
    PROPERTY(bool, UseDisplayAttributes)
    /// The type that counts: the one that was set, else that of the value.
    const Type* ResolvedEnumType() const;

    const platform::DependencyProperty& ValueKey() const override { return ValueProperty(); }

protected:
    std::u16string ConvertToString(const base::Value& value) const override;
    std::optional<base::Value> TryConvertFromString(std::u16string_view text, bool canCoerce) const override;
    bool IsValidValue(const base::Value& value) const override;
    std::optional<IncrementalChangeRequest<base::Value>> CreateIncrementalChangeRequest(
        IncrementalChangeRequestKind kind) override;
    PartList GenerateParts() const override { return EnumHelper::GenerateParts(); }
    bool HasPopupButtonWhenReadOnly() const override { return EnumHelper::IsFlagEnum(ResolvedEnumType()); }
    void ResetValue() override;

private:
    void ShowAgain() { UpdateIntermediateValueAndTextFromValue(); }
};

/// The list of an enumeration as the popup of an edit box.
class EnumPicker : public PickerBase {
    CLASS(EnumPicker, PickerBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(base::Value, Value)
    PROPERTY(std::optional<const Type*>, EnumType)
    PROPERTY(Ref<IEnumValueComparer>, EnumSortComparer)
    PROPERTY(bool, UseDisplayAttributes)
    PROPERTY(bool, IsOnPopup)
};

}  // namespace veltramond::editboxes
