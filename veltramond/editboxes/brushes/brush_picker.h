#pragma once

#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/editboxes/values/color_helper.h"

#include <optional>

namespace veltramond::platform {
class Selector;
}

namespace veltramond::editboxes {

class GradientStopSlider;

enum class BrushKind {
    None = 0,
    SolidColor = 1,
    HorizontalLinearGradient = 2,
    VerticalLinearGradient = 3,
    DiagonalDownwardLinearGradient = 4,
    DiagonalUpwardLinearGradient = 5,
};

/// A colour or a gradient. Template parts: "PART_BrushKindSelector", with an item for each kind, and
/// "PART_GradientStopSlider".
class BrushPicker : public PickerBase {
    CLASS(BrushPicker, PickerBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(Ref<platform::Brush>, Value)
    READ_ONLY_PROPERTY(editboxes::BrushKind, BrushKind)
    READ_ONLY_PROPERTY(bool, IsNull)
    READ_ONLY_PROPERTY(bool, IsGradient)
    /// Whether a gradient may be edited in place: then its owner hears of it by ValueChanged alone.
    PROPERTY(bool, CanReuseBrush)
    PROPERTY(bool, IsNullAllowed)
    PROPERTY(bool, IsGradientAllowed)
    PROPERTY(bool, IsAlphaEnabled)
    /// Having no value only means that several differ: no kind is selected then.
    PROPERTY(bool, IsMixed)
    /// Of a solid brush, or of the stop that is selected in a gradient.
    PROPERTY(Color, SelectedColor)
    PROPERTY(base::Value, AddGradientStopButtonToolTip)
    PROPERTY(base::Value, RemoveGradientStopButtonToolTip)
    PROPERTY(base::Value, ReverseGradientStopsButtonToolTip)

    /// Somebody wants no brush, perhaps where there was none to be seen.
    Event<BrushPicker&, std::nullptr_t>& NoneChosen() { return noneChosen; }

protected:
    void OnApplyTemplate() override;

private:
    void ValueHasChanged();
    void OnSelectedColorChanged();
    void OnAllowanceChanged();
    bool IsAllowed(editboxes::BrushKind kind) const;
    void ChangeKind(editboxes::BrushKind kind);
    Ref<platform::Brush> MakeBrush(editboxes::BrushKind kind) const;
    void UpdateKind();

    Ref<GradientStopSlider> slider;
    Ref<platform::Selector> kindSelector;
    Subscription kindSelected;
    Subscription stopsEdited;
    Event<BrushPicker&, std::nullptr_t> noneChosen;
    bool isUpdating = false;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::BrushKind, u"BrushKind", {u"None", 0}, {u"SolidColor", 1},
            {u"HorizontalLinearGradient", 2}, {u"VerticalLinearGradient", 3}, {u"DiagonalDownwardLinearGradient", 4},
            {u"DiagonalUpwardLinearGradient", 5})
