/*
 * Keeps a brush, its kind, its colour and the selector of kinds in step with one another. A change
 * of Value runs UpdateKind, which passes the brush to the slider and the other properties, and
 * then raises the event. Choices in the selector go the other way, through ChangeKind, and end in
 * a new brush or in the same one turned to another direction. While UpdateKind runs, isUpdating
 * keeps the changes it makes itself from being taken for choices of the user.
 */
#include "veltramond/editboxes/brushes/brush_picker.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/brushes/gradient_stop_slider.h"
#include "veltramond/editboxes/string_resources.h"
#include "veltramond/platform/controls/selector.h"

namespace veltramond::editboxes {

using platform::Affects;

DEFINE_PROPERTY(BrushPicker, Value, nullptr, Affects::Nothing, &BrushPicker::ValueHasChanged)
DEFINE_READ_ONLY_PROPERTY(BrushPicker, BrushKind, BrushKind::None)
DEFINE_READ_ONLY_PROPERTY(BrushPicker, IsNull, true)
DEFINE_READ_ONLY_PROPERTY(BrushPicker, IsGradient, false)
DEFINE_PROPERTY(BrushPicker, CanReuseBrush, true)
DEFINE_PROPERTY(BrushPicker, IsNullAllowed, true, Affects::Nothing, &BrushPicker::OnAllowanceChanged)
DEFINE_PROPERTY(BrushPicker, IsGradientAllowed, true, Affects::Nothing, &BrushPicker::OnAllowanceChanged)
DEFINE_PROPERTY(BrushPicker, IsAlphaEnabled, true)
DEFINE_PROPERTY(BrushPicker, IsMixed, false, Affects::Nothing, &BrushPicker::UpdateKind)
DEFINE_PROPERTY(BrushPicker, SelectedColor, ColorHelper::DefaultColor, Affects::Nothing,
                &BrushPicker::OnSelectedColorChanged)

#define DEFINE_TOOL_TIP(Name) DEFINE_PROPERTY(BrushPicker, Name, SR::GetString(SRName::UIBrushPicker##Name))
DEFINE_TOOL_TIP(AddGradientStopButtonToolTip)
DEFINE_TOOL_TIP(RemoveGradientStopButtonToolTip)
DEFINE_TOOL_TIP(ReverseGradientStopsButtonToolTip)

static BrushKind KindOf(const Ref<platform::Brush>& brush) {
    using enum BrushKind;
    if (std::dynamic_pointer_cast<platform::SolidColorBrush>(brush)) return SolidColor;
    // Neither solid nor a linear gradient, null included, gives None.
    auto gradient = std::dynamic_pointer_cast<platform::LinearGradientBrush>(brush);
    if (!gradient) return None;
    double width = gradient->EndPoint().x - gradient->StartPoint().x;
    double height = gradient->EndPoint().y - gradient->StartPoint().y;
    // Tested first, so start and end at the same point count as vertical. From (0, 1) to (1, 0)
    // the width is 1 and the height -1: the signs differ, so it is upward, and it stays so with
    // the ends swapped.
    if (width == 0) return VerticalLinearGradient;
    if (height == 0) return HorizontalLinearGradient;
    return (width > 0) == (height > 0) ? DiagonalDownwardLinearGradient : DiagonalUpwardLinearGradient;
}

void BrushPicker::OnApplyTemplate() {
    PickerBase::OnApplyTemplate();
    // What was heard from the parts of a former template is let go before the new parts are looked
    // up.
    kindSelected = {};
    stopsEdited = {};
    slider = GetTemplateChild<GradientStopSlider>(u"PART_GradientStopSlider");
    if (slider) {
        // An edit in place leaves Value the same reference, so ValueHasChanged does not run and
        // the event is raised here.
        stopsEdited = slider->BrushEdited().Subscribe([this](auto&, auto) { RaiseValueChangedEvent(); });
    }
    kindSelector = GetTemplateChild<platform::Selector>(u"PART_BrushKindSelector");
    UpdateKind();
    if (!kindSelector) return;
    kindSelected = kindSelector->SelectionChanged().Subscribe([this](auto&, auto&) {
        auto kind = static_cast<editboxes::BrushKind>(kindSelector->SelectedIndex());
        // None counts even when the kind is None already: with mixed values nothing is selected
        // although Value is null, and choosing None must still be heard.
        bool isOther = kind != BrushKind() || kind == BrushKind::None;
        // An index of -1, for no selection, is below None and is ignored.
        if (!isUpdating && kind >= BrushKind::None && isOther) ChangeKind(kind);
    });
}

bool BrushPicker::IsAllowed(editboxes::BrushKind kind) const {
    if (kind == BrushKind::None) return IsNullAllowed();
    return kind == BrushKind::SolidColor || IsGradientAllowed();
}

void BrushPicker::UpdateKind() {
    // Setting SelectedColor or the selected index below calls back into this class; without the
    // flag that would make another brush.
    base::Temporarily updating(isUpdating, true);
    auto kind = KindOf(Value());
    SetValue(BrushKindProperty(), kind);
    SetValue(IsNullProperty(), kind == BrushKind::None);
    // Relies on the gradients coming after SolidColor in the enumeration.
    SetValue(IsGradientProperty(), kind > BrushKind::SolidColor);
    // The colour is not meant for the stops of the former brush.
    if (slider) slider->SetActiveBrush(Value());
    // For a gradient or no brush, SelectedColor is not set here.
    if (auto solid = std::dynamic_pointer_cast<platform::SolidColorBrush>(Value()))
        ChangeValue(SelectedColorProperty(), solid->Color());
    if (!kindSelector) return;
    for (int i = 0; i < kindSelector->Items().Count(); ++i) {
        auto item = kindSelector->Items().ItemAt(i).As<Ref<platform::UIElement>>();
        // The index of an item is taken as its kind, so the items must be in the order of
        // BrushKind.
        bool isVisible = IsAllowed(static_cast<editboxes::BrushKind>(i));
        item->SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    }
    // A null Value selects item 0, None, but -1 when it is null because several differ.
    kindSelector->SetSelectedIndex(IsMixed() && !Value() ? -1 : static_cast<int>(kind));
}

void BrushPicker::ValueHasChanged() {
    UpdateKind();
    RaiseValueChangedEvent();
}

void BrushPicker::OnSelectedColorChanged() {
    // The stops of a gradient change by themselves.
    if (!isUpdating && BrushKind() == BrushKind::SolidColor) ChangeValue(ValueProperty(), MakeBrush(BrushKind::SolidColor));
}

void BrushPicker::OnAllowanceChanged() {
    if (IsAllowed(KindOf(Value()))) {
        UpdateKind();
    } else {
        // The kind in use is no longer allowed, so a solid brush of SelectedColor takes its place;
        // solid is allowed whatever the settings.
        ChangeValue(ValueProperty(), MakeBrush(BrushKind::SolidColor));
    }
}

static void SetDirection(platform::LinearGradientBrush& brush, BrushKind kind) {
    using enum BrushKind;
    // The inverse of KindOf: horizontal runs from (0, 0) to (1, 0), vertical to (0, 1), downward
    // to (1, 1), and upward from (0, 1) to (1, 0).
    brush.SetStartPoint({0, kind == DiagonalUpwardLinearGradient ? 1.0 : 0.0});
    brush.SetEndPoint({kind == VerticalLinearGradient ? 0.0 : 1.0,
                       kind == VerticalLinearGradient || kind == DiagonalDownwardLinearGradient ? 1.0 : 0.0});
}

void BrushPicker::ChangeKind(editboxes::BrushKind kind) {
    auto own = std::dynamic_pointer_cast<platform::LinearGradientBrush>(Value());
    // Only a linear gradient that stays a gradient can be turned in place; otherwise Value gets
    // another brush.
    if (!own || !CanReuseBrush() || kind <= BrushKind::SolidColor) {
        ChangeValue(ValueProperty(), MakeBrush(kind));
        // Raised after Value is null, and also when it was null before and ChangeValue had nothing
        // to tell.
        if (kind == BrushKind::None) noneChosen.Raise(*this, nullptr);
        return;
    }
    SetDirection(*own, kind);
    // The reference is the same as before, so the property reports nothing and its handler is
    // called directly.
    ValueHasChanged();
}

Ref<platform::Brush> BrushPicker::MakeBrush(editboxes::BrushKind kind) const {
    using enum editboxes::BrushKind;
    if (kind == None) return nullptr;
    if (kind == SolidColor) return Make<platform::SolidColorBrush>(SelectedColor());
    auto brush = Make<platform::LinearGradientBrush>();
    SetDirection(*brush, kind);
    auto former = std::dynamic_pointer_cast<platform::GradientBrush>(Value());
    // The stops are made anew from colour and offset, so editing them later leaves the former
    // brush as it was.
    if (former && former->GradientStops().Count() > 0) {
        for (const auto& stop : former->GradientStops()) {
            brush->GradientStops().Add(Make<platform::GradientStop>(stop->Color(), stop->Offset()));
        }
    } else {
        // Two stops of one colour look like the solid brush until one of them is changed.
        brush->GradientStops().Add(Make<platform::GradientStop>(SelectedColor(), 0));
        brush->GradientStops().Add(Make<platform::GradientStop>(SelectedColor(), 1));
    }
    return brush;
}

}  // namespace veltramond::editboxes
