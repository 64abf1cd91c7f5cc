/*
 * Turns clicks on the template's buttons and drags of its thumb into a new value. User input goes
 * through MoveTo, which sets Value and then raises Scroll, while Limit runs on a change of the
 * value or a limit and raises ValueChanged. So ValueChanged comes before Scroll, and also for
 * values set by code.
 */
#include "veltramond/platform/controls/scroll_bar.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/controls/thumb.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

DEFINE_PROPERTY(ScrollBar, Orientation, Orientation::Vertical, Affects::Nothing, &ScrollBar::OnOrientationChanged)
DEFINE_PROPERTY(ScrollBar, Minimum, 0.0, Affects::Nothing, &ScrollBar::Limit)
DEFINE_PROPERTY(ScrollBar, Maximum, 1.0, Affects::Nothing, &ScrollBar::Limit)
DEFINE_PROPERTY(ScrollBar, SmallChange, 0.1)
DEFINE_PROPERTY(ScrollBar, LargeChange, 1.0)
DEFINE_PROPERTY(ScrollBar, Value, 0.0, Affects::Nothing, &ScrollBar::Limit)
DEFINE_PROPERTY(ScrollBar, ViewportSize, 0.0)

void ScrollBar::Limit() {
    // The minimum wins if the maximum lies below it.
    double limited = std::max(Minimum(), std::min(Value(), Maximum()));
    // When Maximum drops to 40 while Value is 60, this sets 40, and the nested call raises the
    // event once.
    if (limited != Value()) return ChangeValue(ValueProperty(), limited);  // comes here again
    if (std::exchange(lastValue, limited) != limited) valueChanged.Raise(*this, limited);
}

void ScrollBar::OnApplyTemplate() {
    // Drops the subscriptions to the previous template's parts, or they would go on moving the
    // value.
    parts.clear();
    auto onClick = [this](std::u16string_view name, auto action) {
        if (auto button = GetTemplateChild<ButtonBase>(name)) {
            parts.push_back(button->Click().Subscribe([action](auto&, auto) { action(); }));
        }
    };
    onClick(u"SmallDecrease", [this] { Step(-SmallChange(), ScrollEventType::SmallDecrement); });
    onClick(u"SmallIncrease", [this] { Step(SmallChange(), ScrollEventType::SmallIncrement); });
    onClick(u"LargeDecrease", [this] { Step(-LargeChange(), ScrollEventType::LargeDecrement); });
    onClick(u"LargeIncrease", [this] { Step(LargeChange(), ScrollEventType::LargeIncrement); });

    track = GetTemplateChild<ScrollTrack>(u"Track");
    if (auto thumb = GetTemplateChild<Thumb>(u"Thumb"); thumb && track) {
        parts.push_back(thumb->DragStarted().Subscribe([this](auto&, auto) { valueBeforeDrag = Value(); }));
        parts.push_back(thumb->DragDelta().Subscribe([this](auto&, Point distance) {
            // Counts from the value at the start of the drag, so limiting and rounding on the way
            // do not add up.
            MoveTo(valueBeforeDrag + track->ValueFromDistance(distance), ScrollEventType::ThumbTrack);
        }));
        // Leaves the value as it is and only reports the end.
        parts.push_back(
            thumb->DragCompleted().Subscribe([this](auto&, auto) { MoveTo(Value(), ScrollEventType::EndScroll); }));
    }
    Interactive::OnApplyTemplate();
}

void ScrollBar::UpdateStates(bool useTransitions) {
    Interactive::UpdateStates(useTransitions);
    bool isVertical = Orientation() == Orientation::Vertical;
    VisualStateManager::GoToState(*this, isVertical ? u"Vertical" : u"Horizontal", useTransitions);
}

void ScrollBar::Step(double distance, ScrollEventType type) {
    MoveTo(Value() + distance, type);
}

void ScrollBar::MoveTo(double value, ScrollEventType type) {
    ChangeValue(ValueProperty(), value);
    // Value is read again because Limit may have changed it: a step of 0.1 from 0.95 reports 1
    // when that is the maximum. Scroll is raised even if nothing moved.
    scroll.Raise(*this, {type, Value()});
}

Ref<AutomationPeer> ScrollBar::OnCreateAutomationPeer() {
    return Make<ScrollBarAutomationPeer>(*this);
}

}  // namespace veltramond::platform
