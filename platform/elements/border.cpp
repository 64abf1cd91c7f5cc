/*
 * Puts a frame, a background and padding around at most one child, which is kept as the only
 * visual child. Measuring adds frame and padding to the child's size, arranging takes them off
 * again, and both must count the same edges for the child to get the room it asked for.
 */
#include "platform/elements/border.h"

#include "platform/drawing/drawing_session.h"

namespace veltramond::platform {

// Padding moves the child but OnRender does not use it, so it affects measuring alone; the
// thickness counts in both.
DEFINE_PROPERTY(Border, Background, nullptr, Affects::Render)
DEFINE_PROPERTY(Border, BorderBrush, nullptr, Affects::Render)
DEFINE_PROPERTY(Border, BorderThickness, {}, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Border, CornerRadius, {}, Affects::Render)
DEFINE_PROPERTY(Border, Padding, {}, Affects::Measure)

Ref<UIElement> Border::Child() const {
    return VisualChildren().empty() ? nullptr : VisualChildren().front();
}

void Border::SetChild(Ref<UIElement> child) {
    if (child == Child()) return;
    // The old child leaves first, so there are never two; null just empties the border.
    if (Child()) RemoveVisualChild(0);
    if (child) InsertVisualChild(0, std::move(child));
}

Size Border::MeasureOverride(Size available) {
    Thickness frame = BorderThickness();
    Thickness padding = Padding();
    double width = frame.Horizontal() + padding.Horizontal();
    double height = frame.Vertical() + padding.Vertical();
    Size content;
    if (auto child = Child()) {
        // Room never goes below zero: 10 available with 14 of frame and padding offers the child
        // 0, yet the border still asks for 14 or more.
        child->Measure({std::max(0.0, available.width - width), std::max(0.0, available.height - height)});
        content = child->DesiredSize();
    }
    return {std::max(0.0, content.width + width), std::max(0.0, content.height + height)};
}

Size Border::ArrangeOverride(Size finalSize) {
    if (auto child = Child()) {
        Thickness frame = BorderThickness();
        Thickness padding = Padding();
        child->Arrange({frame.left + padding.left, frame.top + padding.top,
                        std::max(0.0, finalSize.width - frame.Horizontal() - padding.Horizontal()),
                        std::max(0.0, finalSize.height - frame.Vertical() - padding.Vertical())});
    }
    return finalSize;
}

void Border::OnRender(DrawingSession& session) {
    session.DrawBorder(Rect({}, RenderSize()), BorderThickness(), CornerRadius(), BorderBrush(), Background());
}

bool Border::HitsOwnContent(Point point) const {
    // Any background brush counts, whatever its colour. Without one only the frame is hit: at a
    // width of 100 and a right edge of 2, that starts at x = 98.
    if (Background()) return true;
    if (!BorderBrush()) return false;
    Thickness frame = BorderThickness();
    return point.x < frame.left || point.y < frame.top || point.x >= RenderSize().width - frame.right ||
           point.y >= RenderSize().height - frame.bottom;
}

}  // namespace veltramond::platform
