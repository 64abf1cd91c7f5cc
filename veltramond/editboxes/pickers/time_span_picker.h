#pragma once

#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/editboxes/values/time_span_helper.h"

#include <vector>

namespace veltramond::platform {
class Selector;
}

namespace veltramond::editboxes {

class Int32Picker;

enum class TimeSpanEditableParts { None = 0, Days = 1, Hours = 2, Minutes = 4, Seconds = 8, Milliseconds = 16, All = 31 };

/// A time span by one of its parts at a time. The others stay as they are, and so does the sign.
///
/// Template parts: "PART_PartSelector", with an item for each part from days to milliseconds, and "PART_ValuePicker".
class TimeSpanPicker : public PickerBase {
    CLASS(TimeSpanPicker, PickerBase)
public:
    using DependencyObject::SetValue;
    /// None counts as zero.
    PROPERTY(std::optional<base::TimeSpan>, Value)
    PROPERTY(base::TimeSpan, Minimum)
    PROPERTY(base::TimeSpan, Maximum)
    PROPERTY(base::TimeSpan, SmallChange)
    PROPERTY(TimeSpanEditableParts, EditableParts)
    // The parts of the value, without its sign
    READ_ONLY_PROPERTY(int, Days)
    READ_ONLY_PROPERTY(int, Hours)
    READ_ONLY_PROPERTY(int, Minutes)
    READ_ONLY_PROPERTY(int, Seconds)
    READ_ONLY_PROPERTY(int, Milliseconds)

protected:
    void OnApplyTemplate() override;

private:
    TimeSpanField SelectedField() const;
    bool CanEdit(int index) const { return (static_cast<int>(EditableParts()) >> index & 1) != 0; }
    void UpdateParts();
    void UpdateValuePicker();
    void OnNumberPicked();
    void ValueHasChanged();

    Ref<platform::Selector> partSelector;
    Ref<Int32Picker> valuePicker;
    std::vector<Subscription> partEvents;
    bool isUpdating = false;
};

}  // namespace veltramond::editboxes

FLAGS(veltramond::editboxes::TimeSpanEditableParts, u"TimeSpanEditableParts", {u"None", 0}, {u"Days", 1}, {u"Hours", 2},
      {u"Minutes", 4}, {u"Seconds", 8}, {u"Milliseconds", 16}, {u"All", 31})
