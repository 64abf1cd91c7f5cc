/*
 * Joins paragraphs into one text and hosts the elements embedded in it as visual children.
 * Measuring adopts and measures these before the text is laid out, because the text layout needs
 * their sizes; arranging then reads their places back from that layout. Taps take the opposite
 * way, from a point to a character to its link.
 */
#include "veltramond/platform/elements/rich_text_block.h"

#include "veltramond/platform/drawing/canvas_text_layout.h"

#include <algorithm>

namespace veltramond::platform {

// Built anew on each call. The break between two paragraphs counts as a character, so indices run
// on through the whole text.
InlineText RichTextBlock::Content() const {
    InlineText content;
    for (const auto& paragraph : blocks) {
        if (paragraph != *blocks.begin()) content.AddLineBreak();
        content.Add(paragraph->Inlines());
    }
    return content;
}

void RichTextBlock::ShowElements(const std::vector<InlineText::Element>& elements) {
    auto isShown = [&](const Ref<UIElement>& child) {
        return std::ranges::find(elements, child, &InlineText::Element::element) != elements.end();
    };
    // Backwards, so that a removal does not shift the children still to be checked.
    for (int i = static_cast<int>(VisualChildren().size()) - 1; i >= 0; --i) {
        if (!isShown(VisualChildren()[static_cast<size_t>(i)])) RemoveVisualChild(i);
    }
    for (const auto& [index, element] : elements) {
        // Elements already shown stay in place instead of leaving the tree and coming back.
        if (element->VisualParent() != this) InsertVisualChild(static_cast<int>(VisualChildren().size()), element);
    }
}

Size RichTextBlock::MeasureOverride(Size available) {
    ShowElements(Content().Elements());
    for (const auto& child : VisualChildren()) child->Measure({Infinity, Infinity});
    // They may want other sizes now.
    if (!VisualChildren().empty()) ForgetLayout();
    return TextBlock::MeasureOverride(available);
}

Size RichTextBlock::ArrangeOverride(Size finalSize) {
    TextBlock::ArrangeOverride(finalSize);
    InlineText content = Content();
    for (const auto& [index, element] : content.Elements()) {
        Rect place = Layout()->GetCharacterRegions(index, 1).front().bounds;
        const auto& line = Layout()->LineMetrics()[static_cast<size_t>(Layout()->LineOf(index))];
        Size size = element->DesiredSize();
        // Sets the bottom edge on the baseline: with a line top of 40, a baseline of 16 and a
        // height of 12, the element starts at 44 below the padding.
        element->Arrange(
            {Padding().left + place.x, Padding().top + line.top + line.baseline - size.height, size.width, size.height});
    }
    return finalSize;
}

void RichTextBlock::OnTapped(TappedRoutedEventArgs& arguments) {
    if (!Layout()) return;
    // The layout knows nothing of the padding, so it is taken off before the hit test.
    Point place = arguments.GetPosition(this) - Point{Padding().left, Padding().top};
    auto hit = Layout()->HitTest(place);
    auto link = hit.isInside ? Content().LinkAt(hit.region.characterIndex) : nullptr;
    if (!link) return;
    arguments.SetHandled(true);
    link->Click().Raise(*link, nullptr);
}

}  // namespace veltramond::platform
