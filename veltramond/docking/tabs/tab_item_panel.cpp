/*
 * Lays out two children, text and buttons, so that a tab is as long with its buttons hidden as
 * with them shown. Measuring and arranging both take the room for the buttons from ReservedSize,
 * which needs the buttons measured first.
 */
#include "veltramond/docking/tabs/tab_item_panel.h"

#include <algorithm>

namespace veltramond::docking {

using ui::Size;

DEFINE_PROPERTY(TabItemPanel, AreButtonsVisible, true, platform::Affects::Measure, &TabItemPanel::OnAreButtonsVisibleChanged)

void TabItemPanel::OnAreButtonsVisibleChanged() {
    if (Children().Count() < 2) return;
    auto& buttons = *Children()[1];
    // Faded rather than collapsed: the buttons keep their desired size, which ReservedSize reads.
    buttons.SetOpacity(AreButtonsVisible() ? 1 : 0);
    buttons.SetIsHitTestVisible(AreButtonsVisible());
}

/// Without buttons a tab ends as far behind its text as it begins before it.
Size TabItemPanel::ReservedSize() const {
    static constexpr double space = 8;
    Size size = Children()[1]->DesiredSize();
    return {std::max(space, size.width), size.height};
}

Size TabItemPanel::MeasureOverride(Size available) {
    if (Children().Count() < 2) return {};
    // The children may have come after the property was set.
    OnAreButtonsVisibleChanged();
    auto& text = *Children()[0];
    auto& buttons = *Children()[1];
    buttons.Measure(available);
    Size reserved = ReservedSize();
    text.Measure({std::max(0.0, available.width - (AreButtonsVisible() ? reserved.width : 0)), available.height});
    Size wanted = text.DesiredSize();
    // Text of 50 and buttons of 20 want 70, seen or not.
    return {std::min(available.width, wanted.width + reserved.width), std::max(wanted.height, reserved.height)};
}

Size TabItemPanel::ArrangeOverride(Size finalSize) {
    if (Children().Count() < 2) return finalSize;
    auto& text = *Children()[0];
    auto& buttons = *Children()[1];
    // In a tab of 15, visible buttons of 20 get 15 and the text 0.
    double reserved = std::min(finalSize.width, ReservedSize().width);
    double room = finalSize.width - (AreButtonsVisible() ? reserved : 0);
    text.Arrange({0, 0, room, finalSize.height});
    buttons.Arrange({finalSize.width - reserved, 0, reserved, finalSize.height});
    return finalSize;
}

}  // namespace veltramond::docking
