/*
 * Turns text into members of an enumeration and back, and steps from one member to the next, with
 * EnumHelper doing the work that depends on the type. The type is worked out anew by
 * ResolvedEnumType on each call. A change of UseDisplayAttributes writes the text again, because
 * both conversions depend on it.
 */
#include "veltramond/editboxes/enumerations/enum_edit_box.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;

DEFINE_PROPERTY(EnumEditBox, Value, nullptr, Affects::Nothing, &EnumEditBox::OnValuePropertyChanged)
DEFINE_PROPERTY(EnumEditBox, EnumType, std::nullopt, Affects::Nothing,
                &EnumEditBox::EnsureNonNullValueInitializedIfAppropriate)
DEFINE_PROPERTY(EnumEditBox, EnumSortComparer, nullptr)
DEFINE_PROPERTY(EnumEditBox, UseDisplayAttributes, false, Affects::Nothing, &EnumEditBox::ShowAgain)

const Type* EnumEditBox::ResolvedEnumType() const {
    // An EnumType that holds a null pointer still counts as set; the value is then not asked for
    // its type.
    return EnumType() ? *EnumType() : Value().Type();
}

std::u16string EnumEditBox::ConvertToString(const base::Value& value) const {
    return EnumHelper::ConvertToString(value, UseDisplayAttributes());
}

std::optional<base::Value> EnumEditBox::TryConvertFromString(std::u16string_view text, bool) const {
    auto value = EnumHelper::TryConvertFromString(ResolvedEnumType(), text, UseDisplayAttributes());
    // Text that reads as null is refused where null is not allowed.
    return value && value->IsNull() && !IsNullAllowed() ? std::nullopt : value;
}

bool EnumEditBox::IsValidValue(const base::Value& value) const {
    return value.IsNull() ? IsNullAllowed() : EnumHelper::IsValidValue(ResolvedEnumType(), value);
}

void EnumEditBox::ResetValue() {
    UpdateIntermediateValueAndTextFromValue();
    if (IsNullAllowed()) {
        ChangeValue(ValueProperty(), nullptr);
    } else if (const auto* type = ResolvedEnumType()) {
        ChangeValue(ValueProperty(), EnumHelper::GetDefaultValue(type));
    }
}

std::optional<IncrementalChangeRequest<base::Value>> EnumEditBox::CreateIncrementalChangeRequest(
    IncrementalChangeRequestKind kind) {
    IncrementalChangeRequest<base::Value> request{.kind = kind, .value = IntermediateValue()};
    request.spinWrapping = SpinWrapping();
    const auto* type = ResolvedEnumType();
    if (request.value.IsNull()) {
        // Null has no neighbours, so the request starts at the default member instead of stepping.
        request.kind = IncrementalChangeRequestKind::None;
        request.value = EnumHelper::GetDefaultValue(type);
    }
    if (!type || request.value.IsNull()) return request;
    auto values = EnumHelper::GetBrowsableValues(*type);
    if (values.empty()) return request;

    // The neighbour on one side, the end of the list on the other
    auto place = std::ranges::find(values, request.value);
    // A value outside the browsable ones gets -1: up then reaches the first member, down leaves
    // the whole list open.
    int index = place == values.end() ? -1 : static_cast<int>(place - values.begin());
    int last = static_cast<int>(values.size()) - 1;
    bool isUp = IsIncrease(kind);
    // With members A to E and the value C at index 2, up allows A to D and down allows B to E.
    request.minimum = values[isUp ? 0 : std::max(0, index - 1)];
    request.maximum = values[isUp ? std::min(last, index + 1) : last];
    return request;
}

DEFINE_PROPERTY(EnumPicker, Value, nullptr, Affects::Nothing, &EnumPicker::RaiseValueChangedEvent)
DEFINE_PROPERTY(EnumPicker, EnumType, std::nullopt)
DEFINE_PROPERTY(EnumPicker, EnumSortComparer, nullptr)
DEFINE_PROPERTY(EnumPicker, UseDisplayAttributes, false)
DEFINE_PROPERTY(EnumPicker, IsOnPopup, false)

}  // namespace veltramond::editboxes
