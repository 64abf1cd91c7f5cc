/*
 * Places children from left to right in their own order, but shares out the width in another one,
 * so that the middle child is served first.
 */
#include "app/ui/controls/title_panel.h"

#include <algorithm>

namespace veltramond::app {

platform::Size TitlePanel::MeasureOverride(platform::Size available) {
    platform::Size size;
    auto measure = [&](int index) {
        if (index >= Children().Count()) return;
        auto& child = *Children()[index];
        child.Measure({std::max(0.0, available.width - size.width), available.height});
        size.width += child.DesiredSize().width;
        size.height = std::max(size.height, child.DesiredSize().height);
    };
    // With a width of 300 and wishes of 100, 150 and 100, the middle child is offered 300, the
    // first 150 and the last 50.
    for (int index : {1, 0, 2}) measure(index);
    return size;
}

platform::Size TitlePanel::ArrangeOverride(platform::Size finalSize) {
    double x = 0;
    for (const auto& child : Children()) {
        child->Arrange({x, 0, child->DesiredSize().width, finalSize.height});
        x += child->DesiredSize().width;
    }
    return finalSize;
}

}  // namespace veltramond::app
