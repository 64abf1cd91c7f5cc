/*
 * Shows one number of a composite value in a number picker and writes the edited number back. A
 * new selection, limit or value runs UpdateValuePicker, while a picked number runs OnNumberPicked.
 * Both set isUpdating, so that neither direction sets off the other.
 */
#include "veltramond/editboxes/pickers/component_picker.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/controls/selector.h"

namespace veltramond::editboxes {

using platform::Affects;

template <class Picker, class T>
void ComponentPickerOf<Picker, T>::OnApplyTemplate() {
    PickerBase::OnApplyTemplate();
    partEvents.clear();
    partSelector = GetTemplateChild<platform::Selector>(u"PART_PartSelector");
    valuePicker = GetTemplateChild<DoublePicker>(u"PART_ValuePicker");
    if (partSelector) {
        // Comes before the subscription, so the number picker is filled once, by the call at the
        // end.
        if (partSelector->SelectedIndex() < 0) partSelector->SetSelectedIndex(0);
        partEvents.push_back(partSelector->SelectionChanged().Subscribe([this](auto&, auto&) { UpdateValuePicker(); }));
    }
    if (valuePicker) {
        partEvents.push_back(valuePicker->ValueChanged().Subscribe([this](auto&, auto) { OnNumberPicked(); }));
    }
    UpdateValuePicker();
}

template <class Picker, class T>
int ComponentPickerOf<Picker, T>::SelectedComponent() const {
    int index = partSelector ? partSelector->SelectedIndex() : 0;
    // Without a selector or a valid selection the first number counts, which keeps the index
    // inside the array.
    return index >= 0 && index < Components<T>::Count ? index : 0;
}

template <class Picker, class T>
void ComponentPickerOf<Picker, T>::UpdateValuePicker() {
    if (isUpdating || !valuePicker) return;
    base::Temporarily updating(isUpdating, true);
    int component = SelectedComponent();
    auto of = [component](const T& value) { return Components<T>::Of(value)[component]; };
    // The limits go in before the value, so that it meets the range of its own component and not
    // that of the one shown before.
    valuePicker->SetMinimum(of(Self().Minimum()));
    valuePicker->SetMaximum(of(Self().Maximum()));
    valuePicker->SetSmallChange(of(Self().SmallChange()));
    valuePicker->SetValue(of(Self().Value()));
}

template <class Picker, class T>
void ComponentPickerOf<Picker, T>::OnNumberPicked() {
    if (isUpdating) return;
    base::Temporarily updating(isUpdating, true);
    auto numbers = Components<T>::Of(Self().Value());
    // Only the selected number is replaced: from 3 and 5, with component 1 selected, picking 8
    // makes 3 and 8.
    numbers[SelectedComponent()] = valuePicker->Value();
    Self().ChangeValue(Picker::ValueProperty(), Components<T>::Make(numbers));
}

// The member templates are defined in this source file, so the explicit instantiation at the end
// is what lets other files link to them. A further picker type needs its own DEFINE_PICKER line.
#define DEFINE_PICKER(Picker, T)                                                                        \
    DEFINE_PROPERTY(Picker, Minimum, Components<T>::Minimum, Affects::Nothing, &Picker::OnLimitChanged) \
    DEFINE_PROPERTY(Picker, Maximum, Components<T>::Maximum, Affects::Nothing, &Picker::OnLimitChanged) \
    DEFINE_PROPERTY(Picker, SmallChange, Uniform<T>(1), Affects::Nothing, &Picker::OnLimitChanged)      \
    DEFINE_PROPERTY(Picker, RoundingDecimalPlace, 8)                                                    \
    DEFINE_PROPERTY(Picker, Value, Uniform<T>(0), Affects::Nothing, &Picker::OnValueHasChanged)         \
    template class ComponentPickerOf<Picker, T>;

DEFINE_PICKER(PointPicker, Point)
DEFINE_PICKER(SizePicker, Size)
DEFINE_PICKER(RectPicker, Rect)
DEFINE_PICKER(ThicknessPicker, platform::Thickness)
DEFINE_PICKER(CornerRadiusPicker, platform::CornerRadius)

}  // namespace veltramond::editboxes
