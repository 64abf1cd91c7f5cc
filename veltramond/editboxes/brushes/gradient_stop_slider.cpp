/*
 * Shows the stops of a gradient as thumbs on a track and lets them be selected, moved, added,
 * removed and reversed. An edit takes a copy of the stops from Stops, changes it and hands it to
 * SetStops, which writes into the brush or replaces it. Either way UpdateThumbs then brings
 * selection, colour, track and thumbs in line with the brush. Thumbs and stops are matched by
 * index, so the stops have to stay in order of offset. Thumbs change nothing in the brush
 * themselves: they turn pointer and keys into calls to the slider.
 */
#include "veltramond/editboxes/brushes/gradient_stop_slider.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;

// --- One stop

DEFINE_PROPERTY(GradientStopThumb, Offset, 0.0)
DEFINE_PROPERTY(GradientStopThumb, IsSelected, false, Affects::Nothing, &GradientStopThumb::FollowStates)
DEFINE_READ_ONLY_PROPERTY(GradientStopThumb, IsDragging, false)
DEFINE_READ_ONLY_PROPERTY(GradientStopThumb, IsDraggingToRemove, false, Affects::Nothing, &GradientStopThumb::FollowStates)

GradientStopSlider* GradientStopThumb::Slider() const {
    return ui::VisualTreeHelperExtended::GetAncestor<GradientStopSlider>(*this);
}

void GradientStopThumb::UpdateStates(bool useTransitions) {
    Interactive::UpdateStates(useTransitions);
    // Removing comes before the selection, as a dragged stop is normally selected too.
    auto state = IsDraggingToRemove() ? u"Removing" : IsSelected() ? u"Selected" : u"Unselected";
    platform::VisualStateManager::GoToState(*this, state, useTransitions);
}

void GradientStopThumb::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    auto* slider = Slider();
    // The capture is tried last, so it is not taken when the press is already handled or there is
    // no slider.
    if (arguments.Handled() || !slider || !CapturePointer(arguments.Pointer())) return;
    arguments.SetHandled(true);
    // How far from its middle the thumb was gripped, so it does not jump under the pointer. With a
    // width of 10 and a press at 8 this is 3; a pointer at 103 on a panel 200 wide then gives (103
    // - 3) / 200 = 0.5.
    grip = arguments.GetPosition(this).x - RenderSize().width / 2;
    Focus(platform::FocusState::Pointer);
    SetValue(IsDraggingProperty(), true);
    // The later removal acts on the selected stop, so the dragged one has to be it.
    slider->SelectStop(*this);
}

void GradientStopThumb::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerMoved(arguments);
    auto* slider = Slider();
    auto* panel = ui::VisualTreeHelperExtended::GetAncestor<GradientStopSliderPanel>(*this);
    // The pointer also moves over a thumb that is not being dragged.
    if (!IsDragging() || !slider || !panel) return;
    constexpr double Distance = 40;
    Point place = arguments.GetPosition(panel);
    // With a height of 20, the pointer is far above -40 or below 60. Coming back before the
    // release takes the removal back.
    bool isFar = place.y < -Distance || place.y > RenderSize().height + Distance;
    SetValue(IsDraggingToRemoveProperty(), isFar && slider->CanRemoveStop());
    // The stop follows sideways even while it is far; the width of at least 1 prevents a division
    // by zero.
    slider->MoveStop(*this, (place.x - grip) / std::max(1.0, panel->RenderSize().width));
}

void GradientStopThumb::EndDrag() {
    SetValue(IsDraggingProperty(), false);
    SetValue(IsDraggingToRemoveProperty(), false);
}

void GradientStopThumb::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerReleased(arguments);
    // Read before EndDrag clears it.
    bool isRemoved = IsDraggingToRemove();
    EndDrag();
    ReleasePointerCaptures();
    // Comes last because it can take a thumb out of the panel.
    if (auto* slider = Slider(); slider && isRemoved) slider->RemoveSelectedStop();
}

void GradientStopThumb::OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerCaptureLost(arguments);
    // A lost capture ends the drag without removing anything. Running after EndDrag was already
    // called does no harm, as it only sets two flags to false.
    EndDrag();
}

void GradientStopThumb::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    using platform::VirtualKey;
    // A hundredth of the track for each key press; MoveStop keeps the result between the
    // neighbours.
    constexpr double Step = 0.01;
    Interactive::OnKeyDown(arguments);
    auto* slider = Slider();
    if (arguments.Handled() || !slider) return;
    switch (arguments.Key()) {
        case VirtualKey::Space:
            slider->SelectStop(*this);
            break;
        case VirtualKey::Left:
            slider->MoveStop(*this, Offset() - Step);
            break;
        case VirtualKey::Right:
            slider->MoveStop(*this, Offset() + Step);
            break;
        case VirtualKey::Delete:
            // Focus and selection can be on different thumbs, and RemoveSelectedStop knows only
            // the selection.
            slider->SelectStop(*this);
            slider->RemoveSelectedStop();
            break;
        default:
            // Other keys stay unhandled, so the elements around can use them.
            return;
    }
    arguments.SetHandled(true);
}

Size GradientStopSliderPanel::MeasureOverride(Size available) {
    Size result;
    for (const auto& child : VisualChildren()) {
        child->Measure(available);
        // The thumbs lie over one another on one line, so the largest child decides and nothing is
        // added up.
        result.width = std::max(result.width, child->DesiredSize().width);
        result.height = std::max(result.height, child->DesiredSize().height);
    }
    return result;
}

Size GradientStopSliderPanel::ArrangeOverride(Size finalSize) {
    for (const auto& child : VisualChildren()) {
        auto thumb = std::dynamic_pointer_cast<GradientStopThumb>(child);
        double width = child->DesiredSize().width;
        // The offset marks the middle of a thumb: 0.25 on a width of 200 is 50, and a thumb 10
        // wide starts at 45. At either end half of it reaches beyond the panel.
        double middle = thumb ? std::clamp(thumb->Offset(), 0.0, 1.0) * finalSize.width : 0;
        child->Arrange({middle - width / 2, 0, width, finalSize.height});
    }
    return finalSize;
}

// --- All stops

DEFINE_PROPERTY(GradientStopSlider, ActiveBrush, nullptr, Affects::Nothing, &GradientStopSlider::UpdateThumbs)
DEFINE_PROPERTY(GradientStopSlider, CanReuseBrush, true)
DEFINE_PROPERTY(GradientStopSlider, CanAddStops, true, Affects::Nothing, &GradientStopSlider::UpdateCommands)
DEFINE_PROPERTY(GradientStopSlider, CanRemoveStops, true, Affects::Nothing, &GradientStopSlider::UpdateCommands)
DEFINE_PROPERTY(GradientStopSlider, SelectedColor, ColorHelper::DefaultColor, Affects::Nothing,
                &GradientStopSlider::OnSelectedColorChanged)
DEFINE_PROPERTY(GradientStopSlider, SelectedStopIndex, -1, Affects::Nothing, &GradientStopSlider::UpdateThumbs)
DEFINE_READ_ONLY_PROPERTY(GradientStopSlider, TrackGradientBrush, nullptr)
DEFINE_PROPERTY(GradientStopSlider, TrackHeight, 12.0)

Ref<platform::AutomationPeer> GradientStopSlider::OnCreateAutomationPeer() {
    return Make<NamedControlAutomationPeer>(*this, platform::AutomationControlType::Group);
}

void GradientStopSlider::OnConstructed() {
    Control::OnConstructed();
    auto make = [this](ui::DelegateCommand::Action action, ui::DelegateCommand::Predicate canExecute) {
        return Make<ui::DelegateCommand>(RefTo(this), std::move(action), std::move(canExecute));
    };
    // No offset is given, so AddStop finds a place itself.
    addStopCommand = make([this](const Value&) { AddStop(std::nullopt); }, [this](const Value&) { return CanAddStops(); });
    removeSelectedStopCommand =
        make([this](const Value&) { RemoveSelectedStop(); }, [this](const Value&) { return CanRemoveStop(); });
    reverseStopsCommand = make([this](const Value&) { ReverseStops(); }, [this](const Value&) { return !Stops().empty(); });
}

Ref<platform::ICommand> GradientStopSlider::AddStopCommand() const {
    return addStopCommand;
}
Ref<platform::ICommand> GradientStopSlider::RemoveSelectedStopCommand() const {
    return removeSelectedStopCommand;
}
Ref<platform::ICommand> GradientStopSlider::ReverseStopsCommand() const {
    return reverseStopsCommand;
}

void GradientStopSlider::UpdateCommands() {
    for (const auto& command : {addStopCommand, removeSelectedStopCommand, reverseStopsCommand}) {
        command->RaiseCanExecuteChanged();
    }
}

void GradientStopSlider::OnApplyTemplate() {
    Control::OnApplyTemplate();
    panel = GetTemplateChild<GradientStopSliderPanel>(u"PART_Panel");
    // The brush may have been set before there was a panel to fill.
    UpdateThumbs();
}

// Returns copies, so changing them has no effect on the brush before SetStops; without a gradient
// the list is empty.
std::vector<GradientStopSlider::Stop> GradientStopSlider::Stops() const {
    std::vector<Stop> stops;
    auto brush = std::dynamic_pointer_cast<platform::GradientBrush>(ActiveBrush());
    if (!brush) return stops;
    for (const auto& stop : brush->GradientStops()) stops.push_back({stop->Offset(), stop->Color()});
    return stops;
}

void GradientStopSlider::SetStops(const std::vector<Stop>& stops) {
    auto fill = [&](platform::GradientBrush& brush) {
        for (const auto& stop : stops) brush.GradientStops().Add(Make<platform::GradientStop>(stop.color, stop.offset));
    };
    auto own = std::dynamic_pointer_cast<platform::GradientBrush>(ActiveBrush());
    // Here ActiveBrush keeps its reference and reports no change, so the thumbs are updated and
    // listeners told by hand.
    if (own && CanReuseBrush()) {
        own->GradientStops().Clear();
        fill(*own);
        UpdateThumbs();
        return brushEdited.Raise(*this, nullptr);
    }
    auto former = std::dynamic_pointer_cast<platform::LinearGradientBrush>(own);
    if (!former) return;
    auto brush = Make<platform::LinearGradientBrush>();
    brush->SetStartPoint(former->StartPoint());
    brush->SetEndPoint(former->EndPoint());
    brush->SetOpacity(former->Opacity());
    fill(*brush);
    // The new reference is a change of ActiveBrush, which runs UpdateThumbs; brushEdited is for
    // edits in place and is not raised.
    ChangeValue(ActiveBrushProperty(), brush);
}

void GradientStopSlider::UpdateThumbs() {
    // The index set below has this method as its handler, so it would call itself.
    if (isUpdating) return;
    base::Temporarily updating(isUpdating, true);
    auto stops = Stops();
    int count = static_cast<int>(stops.size());
    // Keeps the index within the stops: with 3 of them, 5 becomes 2 and -1 becomes 0; with none it
    // is -1.
    ChangeValue(SelectedStopIndexProperty(), std::min(count - 1, std::max(0, SelectedStopIndex())));
    // Under isUpdating, so OnSelectedColorChanged does not write the colour back into the brush.
    if (count > 0) ChangeValue(SelectedColorProperty(), stops[SelectedStopIndex()].color);
    UpdateCommands();

    auto track = Make<platform::LinearGradientBrush>();
    // The track lies flat, whatever direction the brush itself has.
    track->SetEndPoint({1, 0});
    for (const auto& stop : stops) track->GradientStops().Add(Make<platform::GradientStop>(stop.color, stop.offset));
    SetValue(TrackGradientBrushProperty(), track);

    if (!panel) return;
    auto thumbs = panel->Children();
    // Thumbs are reused and only the surplus at the end goes; a thumb made anew on every move
    // would lose the pointer capture in the middle of a drag.
    while (thumbs.Count() > count) {
        auto last = thumbs[thumbs.Count() - 1];
        // The stop before it takes the focus over, or a popup would hear of no more keys.
        if (count > 0 && last->FocusState() != platform::FocusState::Unfocused) thumbs[count - 1]->Focus(last->FocusState());
        thumbs.RemoveAt(thumbs.Count() - 1);
    }
    while (thumbs.Count() < count) thumbs.Add(Make<GradientStopThumb>());
    for (int i = 0; i < count; ++i) {
        auto thumb = std::static_pointer_cast<GradientStopThumb>(thumbs[i]);
        thumb->SetOffset(stops[i].offset);
        thumb->SetBackground(Make<platform::SolidColorBrush>(stops[i].color));
        thumb->SetIsSelected(i == SelectedStopIndex());
    }
    // Offset is defined without any effect on layout, so the panel has to be told that thumbs
    // moved.
    panel->InvalidateArrange();
}

void GradientStopSlider::OnSelectedColorChanged() {
    auto stops = Stops();
    // Only a colour set from outside is written to the selected stop; with any stops, UpdateThumbs
    // keeps the index valid.
    if (isUpdating || stops.empty()) return;
    stops[SelectedStopIndex()].color = SelectedColor();
    SetStops(stops);
}

void GradientStopSlider::SelectStop(const GradientStopThumb& thumb) {
    // The change of index runs UpdateThumbs, which also takes over the colour of the stop.
    ChangeValue(SelectedStopIndexProperty(), panel->Children().IndexOf(thumb));
}

void GradientStopSlider::MoveStop(const GradientStopThumb& thumb, double offset) {
    auto stops = Stops();
    // Not found is -1, which becomes a huge number as size_t and fails the next check.
    size_t index = panel->Children().IndexOf(thumb);
    if (index >= stops.size()) return;
    // A stop cannot pass its neighbours, so its index goes on belonging to the same thumb. Between
    // 0.2 and 0.6, a wish for 0.7 ends at 0.6.
    double lowest = index > 0 ? stops[index - 1].offset : 0;
    double highest = index + 1 < stops.size() ? stops[index + 1].offset : 1;
    stops[index].offset = std::max(lowest, std::min(highest, offset));
    SetStops(stops);
}

void GradientStopSlider::AddStop(std::optional<double> offset) {
    auto stops = Stops();
    size_t index = 0;
    if (offset) {
        offset = std::clamp(*offset, 0.0, 1.0);
        while (index < stops.size() && stops[index].offset < *offset) ++index;
    } else if (stops.size() < 2) {
        // The first two stops go to the ends: with none the new one is at 0, with one at 0 it is
        // at 1, and with one elsewhere, say 0.4, it is at 0 and comes first.
        bool isAtEnd = !stops.empty() && stops[0].offset == 0;
        index = isAtEnd ? 1 : 0;
        offset = isAtEnd ? 1 : 0;
    } else {
        // Halfway to the next stop, or to the one before when the last is selected. With 0, 0.5
        // and 1, selecting the second or the third gives index 2 and offset 0.75.
        index = std::min<size_t>(SelectedStopIndex() + 1, stops.size() - 1);
        offset = (stops[index - 1].offset + stops[index].offset) / 2;
    }
    stops.insert(stops.begin() + static_cast<ptrdiff_t>(index), Stop{*offset, SelectedColor()});
    SetStops(stops);
    // Only after SetStops, since UpdateThumbs cuts the index down to the stops that exist.
    ChangeValue(SelectedStopIndexProperty(), static_cast<int>(index));
}

void GradientStopSlider::RemoveSelectedStop() {
    // The Delete key gets here without asking the command, so the check is made again.
    if (!CanRemoveStop()) return;
    auto stops = Stops();
    stops.erase(stops.begin() + SelectedStopIndex());
    // The index stays, so the next stop becomes selected, or the one before if the last was
    // removed.
    SetStops(stops);
}

void GradientStopSlider::ReverseStops() {
    auto stops = Stops();
    std::ranges::reverse(stops);
    // Mirroring turns the order round, so the list is reversed as well to keep it rising: 0.2,
    // 0.5, 1 become 0, 0.5, 0.8. The selected index stays and now means another stop.
    for (auto& stop : stops) stop.offset = 1 - stop.offset;
    SetStops(stops);
}

void GradientStopSlider::OnDoubleTapped(platform::TappedRoutedEventArgs& arguments) {
    Control::OnDoubleTapped(arguments);
    if (!panel || !CanAddStops()) return;
    // AddStop limits the offset to 0 to 1, so a tap beside the panel adds a stop at its end.
    AddStop(arguments.GetPosition(panel.get()).x / std::max(1.0, panel->RenderSize().width));
}

}  // namespace veltramond::editboxes
