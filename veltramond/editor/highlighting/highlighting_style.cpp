/*
 * Sums up a style's fields in two ways: whether they depart from plain text at all, and as a short
 * text that shows just the foreground.
 */
#include "veltramond/editor/highlighting/highlighting_style.h"

namespace veltramond::editor {

HighlightingStyle::HighlightingStyle(OptionalColor foreground, OptionalColor background, std::optional<bool> bold,
                                     std::optional<bool> italic, ui::LineKind underlineKind,
                                     bool backgroundSpansVirtualSpace)
    : foreground(foreground),
      background(background),
      backgroundSpansVirtualSpace(backgroundSpansVirtualSpace),
      bold(bold),
      italic(italic),
      underlineKind(underlineKind) {}

// Optionals are tested for presence, not for their value: bold set to false already counts as
// formatting, and so does a border colour without a border.
bool HighlightingStyle::HasDefaultFormatting() const {
    bool hasColors = foreground || background || borderColor || backgroundSpansVirtualSpace;
    bool hasFont = bold || italic || HasFontChange();
    bool hasLines =
        HasUnderline() || HasStrikethrough() || borderKind != ui::LineKind::None || borderCornerKind != CornerKind::Square;
    return !hasColors && !hasFont && !hasLines;
}

std::u16string HighlightingStyle::ToString() const {
    return u"HighlightingStyle[" + (foreground ? foreground->ToString() : u"(inherit foreground)") + u"]";
}

}  // namespace veltramond::editor
