#pragma once

#include "veltramond/text/model/text_position.h"

namespace veltramond::editor {

/// Which edge of the anchor's line stands where in the text area. The text variants leave out the gaps around the text.
enum class TextViewVerticalAnchorPlacement { Top = 0, TextTop = 1, Center = 2, TextCenter = 3, Bottom = 4, TextBottom = 5 };

/// What a view shows: one text position that stands at a known height. So nothing needs to know how high the text above is,
/// and edits elsewhere move nothing.
struct TextViewScrollState {
    text::TextPosition verticalAnchorTextPosition;
    TextViewVerticalAnchorPlacement verticalAnchorPlacement = TextViewVerticalAnchorPlacement::Top;
    /// How far the text lies above that place. Each layout turns it into another anchor.
    double verticalAmountOffset = 0;
    /// How far the text lies to the left.
    double horizontalAmount = 0;
    /// Whether the last line may leave the bottom of the text area.
    bool canScrollPastDocumentEnd = false;

    bool operator==(const TextViewScrollState&) const = default;
};

}  // namespace veltramond::editor
