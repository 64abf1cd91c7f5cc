#pragma once

#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/editboxes/values/guid_helper.h"

namespace veltramond::editboxes {

/// An edit box for ids. Arrows, a button, and Space where there is nothing to type, put a new random one in.
class GuidEditBox : public PartEditBox<std::optional<base::Guid>> {
    CLASS(GuidEditBox, PartEditBoxBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(std::optional<base::Guid>, Value)
    /// N: digits only; D: with hyphens; B: in braces; P: in parentheses. A small letter for small digits.
    PROPERTY(std::u16string, Format)
    READ_ONLY_PROPERTY(std::u16string, ResolvedFormat)
    PROPERTY(base::Value, NewGuidButtonToolTip)
    Ref<platform::ICommand> NewGuidCommand() const;

    const platform::DependencyProperty& ValueKey() const override { return ValueProperty(); }

protected:
    void OnConstructed() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

    std::u16string ConvertToString(const std::optional<base::Guid>& value) const override;
    std::optional<std::optional<base::Guid>> TryConvertFromString(std::u16string_view text, bool canCoerce) const override;
    bool IsValidValue(const std::optional<base::Guid>& value) const override { return value || IsNullAllowed(); }
    std::optional<IncrementalChangeRequest<std::optional<base::Guid>>> CreateIncrementalChangeRequest(
        IncrementalChangeRequestKind kind) override;
    PartList GenerateParts() const override { return GuidHelper::GenerateParts(ResolvedFormat()); }
    void ResetValue() override;

private:
    void OnFormatChanged();

    Ref<platform::ICommand> newGuidCommand;
};

}  // namespace veltramond::editboxes
