/*
 * Draws a border over its own shadow, and extends the render bounds, but not the hit area, to
 * cover that shadow.
 */
#include "veltramond/platform/controls/popup_frame.h"

#include "veltramond/platform/drawing/drawing_session.h"

namespace veltramond::platform {

static constexpr double BlurRadius = 12;
static constexpr Point Distance{0, 4};
static constexpr Color ShadowColor = Color::FromArgb(0x38000000);

void PopupFrame::OnRender(DrawingSession& session) {
    session.DrawShadow(Rect(Distance, RenderSize()), CornerRadius().topLeft, BlurRadius, ShadowColor);
    Border::OnRender(session);
}

bool PopupFrame::HitsOwnContent(Point point) const {
    return Rect({}, RenderSize()).Contains(point) && Border::HitsOwnContent(point);
}

// A frame of 100 by 50 gives a shadow area from -24, -20 to 124, 78.
Rect PopupFrame::RenderBounds() const {
    return Rect(Distance, RenderSize()).Inflate(2 * BlurRadius, 2 * BlurRadius).Union(Border::RenderBounds());
}

}  // namespace veltramond::platform
