#pragma once

#include "veltramond/text/model/text_formatter.h"

namespace veltramond::languages {

/// What the formatters of languages with braces let one choose.
class BraceTextFormatter : public base::Object, public text::ITextFormatter {
    CLASS(BraceTextFormatter, base::Object)
public:
    /// Whether an opening brace has a line of its own, or at least begins one.
    bool IsOpeningBraceOnNewLine() const { return isOpeningBraceOnNewLine; }
    void SetIsOpeningBraceOnNewLine(bool value) { isOpeningBraceOnNewLine = value; }

private:
    bool isOpeningBraceOnNewLine = false;
};

}  // namespace veltramond::languages
