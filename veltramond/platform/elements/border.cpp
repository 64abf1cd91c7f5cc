/*
 * Lays out at most one child within the sum of border thickness and padding, and paints the frame
 * and the ground. Measuring takes that sum from the room on offer and adds it to what the child
 * wants; arranging insets by the same sum, so the two passes agree.
 */
#include "veltramond/platform/elements/border.h"

#include "veltramond/platform/drawing/drawing_session.h"

namespace veltramond::platform {

DEFINE_PROPERTY(Border, Background, nullptr, Affects::Render)
DEFINE_PROPERTY(Border, BorderBrush, nullptr, Affects::Render)
DEFINE_PROPERTY(Border, BorderThickness, {}, Affects::Measure | Affects::Render)
DEFINE_PROPERTY(Border, CornerRadius, {}, Affects::Render)
DEFINE_PROPERTY(Border, Padding, {}, Affects::Measure)

Ref<UIElement> Border::Child() const {
    return VisualChildren().empty() ? nullptr : VisualChildren().front();
}

void Border::SetChild(Ref<UIElement> child) {
    // Setting the present child again must not take it out of the tree and put it back.
    if (child == Child()) return;
    if (Child()) RemoveVisualChild(0);
    if (child) InsertVisualChild(0, std::move(child));
}

Size Border::MeasureOverride(Size available) {
    Thickness frame = BorderThickness() + Padding();
    auto child = Child();
    if (!child) return frame.Around({});
    child->Measure(frame.Inside(available));
    return frame.Around(child->DesiredSize());
}

Size Border::ArrangeOverride(Size finalSize) {
    Thickness frame = BorderThickness() + Padding();
    if (auto child = Child()) child->Arrange(Rect({frame.left, frame.top}, frame.Inside(finalSize)));
    return finalSize;
}

void Border::OnRender(DrawingSession& session) {
    session.DrawBorder(Rect({}, RenderSize()), BorderThickness(), CornerRadius(), BorderBrush(), Background());
}

// Without a background only the frame is hit, not the padding: at thickness 2 and width 100, x = 1
// and x = 98 hit, while x = 50 at mid-height does not.
bool Border::HitsOwnContent(Point point) const {
    if (Background()) return true;
    if (!BorderBrush()) return false;
    Thickness frame = BorderThickness();
    return point.x < frame.left || point.y < frame.top || point.x >= RenderSize().width - frame.right ||
           point.y >= RenderSize().height - frame.bottom;
}

}  // namespace veltramond::platform
