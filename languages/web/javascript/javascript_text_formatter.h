#pragma once

#include "text/model/text_formatter.h"

namespace veltramond::languages::javascript {

/// Puts statements in braces on lines of their own, indents them, and sets blanks between words and signs. It changes white
/// space only, and none that decides what the program does.
class JavaScriptTextFormatter final : public base::Object, public text::ITextFormatter {
    CLASS(JavaScriptTextFormatter, base::Object)
public:
    /// Whether the braces of functions, classes and statements have a line of their own.
    bool IsOpeningBraceOnNewLine() const { return isOpeningBraceOnNewLine; }
    void SetIsOpeningBraceOnNewLine(bool value) { isOpeningBraceOnNewLine = value; }

    void Format(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                text::TextFormatMode mode) const override;

private:
    bool isOpeningBraceOnNewLine = false;
};

}  // namespace veltramond::languages::javascript
