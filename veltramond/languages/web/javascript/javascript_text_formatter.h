#pragma once

#include "veltramond/languages/shared/brace_text_formatter.h"

namespace veltramond::languages::javascript {

/// Puts statements in braces on lines of their own, indents them, and sets blanks between words and signs. It changes white
/// space only, and none that decides what the program does. A text with tags between the code stays as it is.
class JavaScriptTextFormatter final : public BraceTextFormatter {
    CLASS(JavaScriptTextFormatter, BraceTextFormatter)
public:
    void Format(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                text::TextFormatMode mode) const override;
};

}  // namespace veltramond::languages::javascript
