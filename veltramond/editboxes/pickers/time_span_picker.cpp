/*
 * Edits a time span through a part selector and one whole-number picker. The selected part decides
 * which field the number picker shows, with its bounds and step. A picked number is set into the
 * fields of the current value, which are then joined to a new span. Changes of the value refresh
 * the read-only parts and the number picker before the event is raised. The isUpdating flag
 * separates numbers written by this code from those the user picks.
 */
#include "veltramond/editboxes/pickers/time_span_picker.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/pickers/number_picker.h"
#include "veltramond/platform/controls/selector.h"

#include <algorithm>

namespace veltramond::editboxes {

using base::TimeSpan;
using platform::Affects;

DEFINE_PROPERTY(TimeSpanPicker, Value, TimeSpan(0), Affects::Nothing, &TimeSpanPicker::ValueHasChanged)
DEFINE_PROPERTY(TimeSpanPicker, Minimum, TimeSpan(0), Affects::Nothing, &TimeSpanPicker::UpdateValuePicker)
DEFINE_PROPERTY(TimeSpanPicker, Maximum, TimeSpan::max(), Affects::Nothing, &TimeSpanPicker::UpdateValuePicker)
DEFINE_PROPERTY(TimeSpanPicker, SmallChange, TimeSpanHelper::DefaultSmallChange, Affects::Nothing,
                &TimeSpanPicker::UpdateValuePicker)
DEFINE_PROPERTY(TimeSpanPicker, EditableParts, TimeSpanEditableParts::All, Affects::Nothing, &TimeSpanPicker::UpdateParts)
DEFINE_READ_ONLY_PROPERTY(TimeSpanPicker, Days, 0)
DEFINE_READ_ONLY_PROPERTY(TimeSpanPicker, Hours, 0)
DEFINE_READ_ONLY_PROPERTY(TimeSpanPicker, Minutes, 0)
DEFINE_READ_ONLY_PROPERTY(TimeSpanPicker, Seconds, 0)
DEFINE_READ_ONLY_PROPERTY(TimeSpanPicker, Milliseconds, 0)

static constexpr int FieldCount = 5;

void TimeSpanPicker::OnApplyTemplate() {
    PickerBase::OnApplyTemplate();
    // Subscriptions to the former template's parts go first, so that the list holds only those of
    // the current ones.
    partEvents.clear();
    partSelector = GetTemplateChild<platform::Selector>(u"PART_PartSelector");
    valuePicker = GetTemplateChild<Int32Picker>(u"PART_ValuePicker");
    if (partSelector) {
        partEvents.push_back(partSelector->SelectionChanged().Subscribe([this](auto&, auto&) { UpdateValuePicker(); }));
    }
    if (valuePicker) {
        partEvents.push_back(valuePicker->ValueChanged().Subscribe([this](auto&, auto) { OnNumberPicked(); }));
    }
    UpdateParts();
    // Needed even after UpdateParts, which may leave the selection alone and so cause no selection
    // event.
    UpdateValuePicker();
}

// The selector's index is used directly as the field, so its items must stand in the enum's order.
// No selection, or an index past the five parts, means hours.
TimeSpanField TimeSpanPicker::SelectedField() const {
    int index = partSelector ? partSelector->SelectedIndex() : -1;
    return index < 0 || index >= FieldCount ? TimeSpanField::Hours : static_cast<TimeSpanField>(index);
}

void TimeSpanPicker::UpdateParts() {
    if (!partSelector || partSelector->Items().Count() < FieldCount) return;
    for (int i = 0; i < FieldCount; ++i) {
        auto item = partSelector->Items().ItemAt(i).As<Ref<platform::UIElement>>();
        item->SetVisibility(CanEdit(i) ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    }
    int selected = partSelector->SelectedIndex();
    // A selection that can still be edited is kept. If only hours and minutes are allowed and days
    // were selected, the loop below moves to minutes; if nothing is allowed, the selection stays.
    if (selected >= FieldCount || (selected >= 0 && CanEdit(selected))) return;
    // What people change most often comes first.
    for (auto field : {TimeSpanField::Seconds, TimeSpanField::Minutes, TimeSpanField::Hours, TimeSpanField::Days,
                       TimeSpanField::Milliseconds}) {
        if (CanEdit(static_cast<int>(field))) return partSelector->SetSelectedIndex(static_cast<int>(field));
    }
}

void TimeSpanPicker::UpdateValuePicker() {
    if (isUpdating || !valuePicker) return;
    base::Temporarily updating(isUpdating, true);
    auto field = SelectedField();
    auto of = [field](TimeSpan value) { return static_cast<int>(TimeSpanFields(value).Get(field)); };
    bool isDays = field == TimeSpanField::Days;
    // Only days take their limits from Minimum and Maximum, and never go below 0. The other fields
    // offer their full range, because whether an hour fits depends on the remaining parts;
    // OnNumberPicked checks the whole span instead.
    valuePicker->SetMinimum(isDays ? of(std::max(Minimum(), TimeSpan(0))) : 0);
    valuePicker->SetMaximum(isDays ? of(Maximum()) : static_cast<int>(TimeSpanFields::HighestOf(field)));
    valuePicker->SetSmallChange(of(SmallChange()));
    valuePicker->SetValue(of(Value().value_or(TimeSpan(0))));
}

// With the flag set, the change of Value below doesn't write back into the number picker. Setting
// the minutes of 1:20:30 to 45 gives 1:45:30.
void TimeSpanPicker::OnNumberPicked() {
    if (isUpdating) return;
    base::Temporarily updating(isUpdating, true);
    TimeSpan former = Value().value_or(TimeSpan(0));
    TimeSpanFields fields(former);
    fields.Set(SelectedField(), valuePicker->Value());
    // Fields that no longer fit into a time span end at its extreme on the side of their sign.
    auto value = fields.ToTimeSpan().value_or(fields.isNegative ? TimeSpan::min() : TimeSpan::max());
    // The bounds hold back only what was between them.
    bool isWithin = Minimum() <= former && former <= Maximum();
    ChangeValue(ValueProperty(), isWithin ? TimeSpanHelper::Range(value, Minimum(), Maximum()) : value);
}

void TimeSpanPicker::ValueHasChanged() {
    TimeSpanFields fields(Value().value_or(TimeSpan(0)));
    // The order has to match TimeSpanField, as the loop casts the index to a field.
    const platform::DependencyProperty* parts[] = {&DaysProperty(), &HoursProperty(), &MinutesProperty(), &SecondsProperty(),
                                                   &MillisecondsProperty()};
    for (int i = 0; i < FieldCount; ++i) SetValue(*parts[i], static_cast<int>(fields.Get(static_cast<TimeSpanField>(i))));
    UpdateValuePicker();
    RaiseValueChangedEvent();
}

}  // namespace veltramond::editboxes
