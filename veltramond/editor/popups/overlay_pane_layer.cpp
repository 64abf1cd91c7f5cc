/*
 * Slides and fades elements in and out of the upper right corner, and arranges them there at their
 * desired size. An opened element becomes a child at once. A closed one stays a child, with an
 * entry in closing, until its storyboard completes and Remove takes it out of both. Opening an
 * element that is still on its way out drops that entry first.
 */
#include "veltramond/editor/popups/overlay_pane_layer.h"

#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/transform.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace veltramond::editor {

/// Starts to slide and fade an element in or out.
static Ref<platform::Storyboard> Animate(const Ref<platform::UIElement>& element, bool isOpening) {
    constexpr double Height = 50;
    auto shift = Make<platform::TranslateTransform>();
    element->SetRenderTransform(shift);
    auto storyboard = Make<platform::Storyboard>();
    auto add = [&](const Ref<platform::DependencyObject>& target, const char16_t* property, double hidden, double shown) {
        auto animation = Make<platform::DoubleAnimation>();
        animation->SetFrom(isOpening ? hidden : shown);
        animation->SetTo(isOpening ? shown : hidden);
        animation->SetDuration(std::chrono::milliseconds(100));
        auto easing = Make<platform::QuadraticEase>();
        easing->SetEasingMode(isOpening ? platform::EasingMode::EaseOut : platform::EasingMode::EaseIn);
        animation->SetEasingFunction(easing);
        platform::Storyboard::SetTarget(*animation, target);
        platform::Storyboard::SetTargetProperty(*animation, property);
        storyboard->Children().Add(animation);
    };
    add(shift, u"Y", -Height, 0);
    // The fade out starts from the opacity that the element has now: one at 0.4 goes from 0.4 to
    // 0, without a jump to 1.
    add(element, u"Opacity", 0, isOpening ? 1 : element->Opacity());
    return storyboard;
}

void OverlayPanePanel::Open(const Ref<platform::UIElement>& element) {
    // An element that is still sliding out is still a child, and would be added a second time.
    Remove(*element);
    Children().Add(element);
    element->SetIsHitTestVisible(true);
    Animate(element, true)->Begin();
}

void OverlayPanePanel::Close(const Ref<platform::UIElement>& element) {
    element->SetIsHitTestVisible(false);
    auto storyboard = Animate(element, false);
    // Listed before the storyboard begins, so that Remove finds the entry on completion. The entry
    // keeps the element alive for the handler, which has only a raw pointer.
    closing.push_back(
        {element, storyboard,
         storyboard->Completed().Subscribe([this, element = element.get()](auto&, std::nullptr_t) { Remove(*element); })});
    storyboard->Begin();
}

void OverlayPanePanel::Remove(const platform::UIElement& element) {
    auto place = std::ranges::find_if(closing, [&](const Closing& each) { return each.element.get() == &element; });
    if (place == closing.end()) return;
    // Moved out rather than just erased: the entry may hold the last reference to the element,
    // which is needed below, and the subscription whose handler is running.
    Closing closed = std::move(*place);
    closing.erase(place);
    Children().Remove(element);
}

Size OverlayPanePanel::MeasureOverride(Size available) {
    for (const auto& child : Children()) child->Measure(available);
    // The panel asks for no room of its own. The children are measured for the sake of DesiredSize
    // in ArrangeOverride.
    return {};
}

Size OverlayPanePanel::ArrangeOverride(Size finalSize) {
    // The lines at the top and at the right side lie outside: the view has its own there.
    constexpr double Border = 1;
    for (const auto& child : Children()) {
        Size size = child->DesiredSize();
        // A pane of 300 in a width of 800 stands at x = 501 and y = -1, so its right edge is at
        // 801.
        child->Arrange({finalSize.width - size.width + Border, -Border, size.width, size.height});
    }
    return finalSize;
}

}  // namespace veltramond::editor
