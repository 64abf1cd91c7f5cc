#pragma once

#include "veltramond/editboxes/pickers/number_picker.h"

#include <vector>

namespace veltramond::platform {
class Selector;
}

namespace veltramond::editboxes {

/// A picker for a value of several numbers: a selector chooses one of them, and a number picker shows it.
///
/// Template parts: "PART_PartSelector", with an item for each number in the order in which people write them, and
/// "PART_ValuePicker". Each picker has the properties that COMPONENT_PICKER declares.
template <class Picker, class T>
class ComponentPickerOf : public PickerBase {
protected:
    void OnApplyTemplate() override;

    void OnLimitChanged() { UpdateValuePicker(); }
    void OnValueHasChanged() {
        UpdateValuePicker();
        this->RaiseValueChangedEvent();
    }

private:
    Picker& Self() { return static_cast<Picker&>(*this); }
    int SelectedComponent() const;
    void UpdateValuePicker();
    void OnNumberPicked();

    Ref<platform::Selector> partSelector;
    Ref<DoublePicker> valuePicker;
    std::vector<Subscription> partEvents;
    bool isUpdating = false;
};

#define COMPONENT_PICKER(T)                            \
public:                                                \
    using DependencyObject::SetValue;                  \
    PROPERTY(T, Minimum)                               \
    PROPERTY(T, Maximum)                               \
    PROPERTY(T, SmallChange)                           \
    PROPERTY(std::optional<int>, RoundingDecimalPlace) \
    PROPERTY(T, Value)                                 \
                                                       \
private:                                               \
    template <class Picker, class Type>                \
    friend class ComponentPickerOf;

class PointPicker : public ComponentPickerOf<PointPicker, Point> {
    CLASS(PointPicker, PickerBase)
    COMPONENT_PICKER(Point)
};

class SizePicker : public ComponentPickerOf<SizePicker, Size> {
    CLASS(SizePicker, PickerBase)
    COMPONENT_PICKER(Size)
};

class RectPicker : public ComponentPickerOf<RectPicker, Rect> {
    CLASS(RectPicker, PickerBase)
    COMPONENT_PICKER(Rect)
};

class ThicknessPicker : public ComponentPickerOf<ThicknessPicker, platform::Thickness> {
    CLASS(ThicknessPicker, PickerBase)
    COMPONENT_PICKER(platform::Thickness)
};

class CornerRadiusPicker : public ComponentPickerOf<CornerRadiusPicker, platform::CornerRadius> {
    CLASS(CornerRadiusPicker, PickerBase)
    COMPONENT_PICKER(platform::CornerRadius)
};

}  // namespace veltramond::editboxes
