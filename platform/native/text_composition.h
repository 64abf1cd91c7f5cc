#pragma once

#include "platform/drawing/rect.h"

#include <string>

namespace veltramond::platform {

class DrawingSession;

/// Shows the text that an input method has not committed yet, in a small box at the caret.
class TextComposition {
public:
    /// The caret's area counts until the text is empty again.
    void SetText(std::u16string value, const Rect& caretArea);

    /// What the box covers in a window of this size.
    Rect Bounds(Size windowSize) const;
    void Draw(DrawingSession& session, Size windowSize) const;

private:
    std::u16string text;
    Rect caretArea;
};

}  // namespace veltramond::platform
