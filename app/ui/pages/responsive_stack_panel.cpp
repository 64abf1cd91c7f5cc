/*
 * Lays out the visible children in a row of equal slots or, up to the threshold width, in a stack.
 * Measure and arrange each collect the visible children and choose the direction anew from the
 * width they are given, and both take the slot width from SlotWidth. Collapsed children get
 * neither a slot nor a spacer.
 */
#include "app/ui/pages/responsive_stack_panel.h"

#include "veltramond/base/rounding.h"

#include <algorithm>
#include <iterator>

namespace veltramond::app {

DEFINE_PROPERTY(ResponsiveStackPanel, ThresholdWidth, 100.0, platform::Affects::Measure)
DEFINE_PROPERTY(ResponsiveStackPanel, SpacerLength, 0.0, platform::Affects::Measure)

std::vector<base::Ref<platform::UIElement>> ResponsiveStackPanel::VisibleChildren() const {
    std::vector<base::Ref<platform::UIElement>> visible;
    std::ranges::copy_if(Children(), std::back_inserter(visible),
                         [](const auto& child) { return child->Visibility() == platform::Visibility::Visible; });
    return visible;
}

double ResponsiveStackPanel::SlotWidth(double width, size_t count) const {
    // Avoids a division by zero, and count - 1 would wrap around.
    if (count == 0) return width;
    return base::RoundHalfToEven(width - SpacerLength() * static_cast<double>(count - 1)) / static_cast<double>(count);
}

platform::Size ResponsiveStackPanel::MeasureOverride(platform::Size available) {
    auto visible = VisibleChildren();
    bool isHorizontal = available.width > ThresholdWidth();
    // Converted before subtracting, so that no children give -1, and then 0, instead of a huge
    // unsigned number.
    double spacers = SpacerLength() * std::max(0.0, static_cast<double>(visible.size()) - 1);
    double width = isHorizontal ? SlotWidth(available.width, visible.size()) : available.width;
    double length = spacers;
    double largestHeight = 0;
    for (const auto& child : visible) {
        child->Measure({width, available.height});
        auto size = child->DesiredSize();
        length += isHorizontal ? size.width : size.height;
        largestHeight = std::max(largestHeight, size.height);
    }
    return isHorizontal ? platform::Size(length, largestHeight) : platform::Size(available.width, length);
}

platform::Size ResponsiveStackPanel::ArrangeOverride(platform::Size finalSize) {
    auto visible = VisibleChildren();
    if (visible.empty()) return finalSize;
    // The counterpart of the test in MeasureOverride: a width of exactly the threshold is stacked
    // in both.
    if (finalSize.width <= ThresholdWidth()) {
        double top = 0;
        for (const auto& child : visible) {
            child->Arrange({0, top, finalSize.width, child->DesiredSize().height});
            top += child->DesiredSize().height + SpacerLength();
        }
        return finalSize;
    }
    // From the right, so that the first one takes what is left over by rounding.
    double width = SlotWidth(finalSize.width, visible.size());
    // In a width of 300.4 with two children and a spacer of 10, a slot is 145. The second child
    // starts at 155.4 and the first gets 145.4.
    double right = finalSize.width;
    for (size_t i = visible.size() - 1; i > 0; --i) {
        visible[i]->Arrange({right - width, 0, width, finalSize.height});
        right -= width + SpacerLength();
    }
    visible[0]->Arrange({0, 0, std::max(0.0, right), finalSize.height});
    return finalSize;
}

}  // namespace veltramond::app
