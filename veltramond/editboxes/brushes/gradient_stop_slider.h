#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/editboxes/values/color_helper.h"
#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/properties/command.h"

#include <optional>
#include <vector>

namespace veltramond::ui {
class DelegateCommand;
}

namespace veltramond::editboxes {

class GradientStopSlider;

/// Stands for one stop of a gradient. Dragged sideways or moved by arrow keys it moves the stop, up to the next one; dragged
/// far away, or by Delete, it removes it. Visual states: "Unselected", "Selected", "Removing".
class GradientStopThumb : public platform::Interactive<platform::Control> {
    CLASS(GradientStopThumb, platform::Control)
public:
    PROPERTY(double, Offset)
    PROPERTY(bool, IsSelected)
    READ_ONLY_PROPERTY(bool, IsDragging)
    READ_ONLY_PROPERTY(bool, IsDraggingToRemove)

protected:
    void UpdateStates(bool useTransitions) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    void FollowStates() { UpdateStates(true); }
    /// Null outside of one.
    GradientStopSlider* Slider() const;
    void EndDrag();

    /// Between the pointer and the middle of the thumb.
    double grip = 0;
};

/// Puts the middle of each thumb where its stop is.
class GradientStopSliderPanel : public platform::Panel {
    CLASS(GradientStopSliderPanel, platform::Panel)
protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
};

/// Edits the stops of a gradient. Template part: "PART_Panel".
class GradientStopSlider : public platform::Control {
    CLASS(GradientStopSlider, platform::Control)
public:
    PROPERTY(Ref<platform::Brush>, ActiveBrush)
    /// Whether it edits the very brush that it was given, with which others may paint, too. Otherwise each change makes a
    /// new linear gradient, and gradients of other kinds stay as they are.
    PROPERTY(bool, CanReuseBrush)
    /// The brush is the same, but has other stops.
    Event<GradientStopSlider&, std::nullptr_t>& BrushEdited() { return brushEdited; }
    PROPERTY(bool, CanAddStops)
    PROPERTY(bool, CanRemoveStops)
    /// That of the selected stop; a new one takes it over.
    PROPERTY(Color, SelectedColor)
    /// -1 only when there are no stops.
    PROPERTY(int, SelectedStopIndex)
    /// The gradient from left to right, whatever its own direction.
    READ_ONLY_PROPERTY(Ref<platform::Brush>, TrackGradientBrush)
    PROPERTY(double, TrackHeight)
    Ref<platform::ICommand> AddStopCommand() const;
    Ref<platform::ICommand> RemoveSelectedStopCommand() const;
    Ref<platform::ICommand> ReverseStopsCommand() const;

    // For the thumbs
    void SelectStop(const GradientStopThumb& thumb);
    void MoveStop(const GradientStopThumb& thumb, double offset);
    bool CanRemoveStop() const { return CanRemoveStops() && Stops().size() > 1; }
    /// One always stays.
    void RemoveSelectedStop();

protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnDoubleTapped(platform::TappedRoutedEventArgs& arguments) override;

private:
    struct Stop {
        double offset;
        Color color;
    };
    std::vector<Stop> Stops() const;
    void SetStops(const std::vector<Stop>& stops);
    /// Between the selected stop and the next one, unless it has a place.
    void AddStop(std::optional<double> offset);
    void ReverseStops();

    void UpdateThumbs();
    void OnSelectedColorChanged();
    void UpdateCommands();

    Ref<GradientStopSliderPanel> panel;
    Ref<ui::DelegateCommand> addStopCommand;
    Ref<ui::DelegateCommand> removeSelectedStopCommand;
    Ref<ui::DelegateCommand> reverseStopsCommand;
    bool isUpdating = false;
    Event<GradientStopSlider&, std::nullptr_t> brushEdited;
};

}  // namespace veltramond::editboxes
