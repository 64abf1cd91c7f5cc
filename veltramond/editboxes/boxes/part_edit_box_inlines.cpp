/*
 * Lays its children out in one row, where the first visible embedded text box takes the width that
 * the other children leave. Both layout passes look that text box up anew, so no state is kept
 * between them except the desired sizes that measuring leaves in the children and arranging reads.
 */
#include "veltramond/editboxes/boxes/part_edit_box_inlines.h"

#include "veltramond/ui/controls/embedded_text_box.h"

#include <algorithm>

namespace veltramond::editboxes {

PartEditBoxInlinePanel::PartEditBoxInlinePanel() {
    SetOrientation(platform::Orientation::Horizontal);
}

platform::UIElement* PartEditBoxInlinePanel::FindText() const {
    for (const auto& child : VisualChildren()) {
        bool isVisible = child->Visibility() == platform::Visibility::Visible;
        if (isVisible && dynamic_cast<const ui::EmbeddedTextBox*>(child.get())) return child.get();
    }
    return nullptr;
}

Size PartEditBoxInlinePanel::MeasureOverride(Size available) {
    auto* text = FindText();
    Size result;
    auto add = [&](platform::UIElement& child, double width) {
        child.Measure({std::max(0.0, width), available.height});
        result.width += child.DesiredSize().width;
        result.height = std::max(result.height, child.DesiredSize().height);
    };
    for (const auto& child : VisualChildren()) {
        if (child.get() != text) add(*child, available.width - result.width);
    }
    // Measured last, so that it is offered only what remains: of 200, with a child of 30 and one
    // of 20 beside it, the text gets 150. The children's order on screen is not touched by this.
    if (text) add(*text, available.width - result.width);
    return result;
}

Size PartEditBoxInlinePanel::ArrangeOverride(Size finalSize) {
    auto* text = FindText();
    double rest = finalSize.width;
    for (const auto& child : VisualChildren()) {
        if (child.get() != text) rest -= child->DesiredSize().width;
    }
    double place = 0;
    for (const auto& child : VisualChildren()) {
        // If the others want more than there is, the rest is negative. The text then gets no
        // width, and the others keep theirs and run past the end.
        double width = child.get() == text ? std::max(0.0, rest) : child->DesiredSize().width;
        child->Arrange({place, 0, width, finalSize.height});
        place += width;
    }
    return finalSize;
}

}  // namespace veltramond::editboxes
