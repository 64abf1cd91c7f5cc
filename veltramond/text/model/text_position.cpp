/*
 * Writes positions and ranges as text, with lines and characters counted from 0, and joins ranges.
 */
#include "veltramond/text/model/text_position.h"

#include "veltramond/base/number_text.h"

namespace veltramond::text {

std::u16string TextPosition::ToString() const {
    return u"{Line=" + base::ToText(line) + u",Character=" + base::ToText(character) + u"}";
}

std::u16string TextPositionRange::ToString() const {
    return u"{StartPosition=" + startPosition.ToString() + u",EndPosition=" + endPosition.ToString() + u"}";
}

TextPositionRange TextPositionRange::Union(const TextPositionRange& a, const TextPositionRange& b) {
    return {a.FirstPosition() <= b.FirstPosition() ? a.FirstPosition() : b.FirstPosition(),
            a.LastPosition() >= b.LastPosition() ? a.LastPosition() : b.LastPosition()};
}

}  // namespace veltramond::text
