/*
 * Moves an item to its place, either at once or by animating four numbers. The place where it
 * belongs is stored at once, while the numbers may still be on their way. When one of them
 * changes, the callback arranges the element anew where all four say, except while they are being
 * set together.
 */
#include "veltramond/taskboard/task_board_item.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::taskboard {

static std::array<double, 4> NumbersOf(const Rect& rect) {
    return {rect.x, rect.y, rect.width, rect.height};
}

Rect TaskBoardItem::GetArrangeRectAnimated() {
    const auto& element = Element();
    const auto& properties = AnimatedProperties();
    return {element.Get<double>(*properties[0]), element.Get<double>(*properties[1]), element.Get<double>(*properties[2]),
            element.Get<double>(*properties[3])};
}

void TaskBoardItem::SetArrangeRect(const Rect& value, bool glides) {
    auto former = NumbersOf(std::exchange(arrangeRect, value));
    auto next = NumbersOf(value);
    auto& element = Element();
    const auto& properties = AnimatedProperties();
    auto animate = [&](size_t i, double duration) {
        auto reference = std::static_pointer_cast<platform::FrameworkElement>(platform::RefOf(element));
        ui::FrameworkElementExtensions::AnimateDoubleProperty(reference, properties[i]->Name(), next[i],
                                                              {.duration = duration});
    };

    if (glides) {
        // Compared with the former goal, not with where the item is now: a number already on its
        // way to the same goal is left to finish.
        for (size_t i = 0; i < next.size(); ++i) {
            if (former[i] != next[i]) animate(i, 0.2);
        }
        // This pass still arranges the item, at its last place; the changing numbers carry it on
        // from there.
        ArrangeAt(lastPlace);
        return;
    }
    {
        // Keeps the callback quiet, or each of the four writes would arrange the item at a mix of
        // old and new numbers.
        base::Temporarily placing(isPlacing, true);
        for (size_t i = 0; i < next.size(); ++i) {
            if (element.Get<double>(*properties[i]) == next[i]) continue;
            element.SetValue(*properties[i], next[i]);
            // A running animation still hides the value just set. One without duration takes its
            // place and ends at the goal.
            if (element.Get<double>(*properties[i]) != next[i]) animate(i, 0);  // it was gliding
        }
    }
    ArrangeAt(value);
}

void TaskBoardItem::OnArrangeAnimatedChanged() {
    if (isPlacing) return;
    Rect place = GetArrangeRectAnimated();
    // A single number that is not a number leaves the item where it is.
    if (!std::ranges::any_of(NumbersOf(place), [](double number) { return std::isnan(number); })) ArrangeAt(place);
}

void TaskBoardItem::ArrangeAt(const Rect& place) {
    lastPlace = place;
    Element().Arrange(place);
}

}  // namespace veltramond::taskboard
