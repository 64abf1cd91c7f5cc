/*
 * Places and draws the box for text that is still being composed, measuring the text anew on each
 * call; empty text has empty bounds and draws nothing.
 */
#include "platform/native/text_composition.h"

#include "platform/drawing/canvas_text_layout.h"
#include "platform/drawing/drawing_session.h"

#include <algorithm>

namespace veltramond::platform {

static constexpr double Padding = 4;

static CanvasTextLayout Lay(const std::u16string& text) {
    CanvasTextLayout layout(text, {.font = {.family = FontFamily::Interface, .size = 14}}, 0);
    layout.SetUnderline(0, static_cast<int>(text.size()), true);
    return layout;
}

void TextComposition::SetText(std::u16string value, const Rect& area) {
    // The area is taken only while the old text is empty, so the box stays where the composition
    // began.
    if (text.empty()) caretArea = area;
    text = std::move(value);
}

Rect TextComposition::Bounds(Size windowSize) const {
    if (text.empty()) return Rect::Empty;
    Rect textBounds = Lay(text).LayoutBoundsIncludingTrailingWhitespace();
    Size size(textBounds.width + 2 * Padding, textBounds.height + 2 * Padding);
    // The inner max keeps the upper limit from falling below 0, which std::clamp requires. A box
    // 80 wide at caret 250 in a window of 300 moves to 220.
    double x = std::clamp(caretArea.x, 0.0, std::max(0.0, windowSize.width - size.width));
    bool fitsBelow = caretArea.Bottom() + size.height <= windowSize.height;
    // With a window of 200, a caret from 174 to 190 and a box 24 high, 190 + 24 is too low, so the
    // box goes above, to 150.
    double y = fitsBelow ? caretArea.Bottom() : std::max(0.0, caretArea.y - size.height);
    return {{x, y}, size};
}

void TextComposition::Draw(DrawingSession& session, Size windowSize) const {
    if (text.empty()) return;
    Rect bounds = Bounds(windowSize);
    // Bounds are in window coordinates, so a transform left from earlier drawing has to go first.
    session.SetTransform({});
    session.DrawBorder(bounds, Thickness(1), CornerRadius(), Colors::Gray, Colors::White);
    session.DrawTextLayout(Lay(text), {bounds.x + Padding, bounds.y + Padding}, Colors::Black);
}

}  // namespace veltramond::platform
