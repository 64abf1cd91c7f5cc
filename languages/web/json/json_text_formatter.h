#pragma once

#include "text/model/text_formatter.h"

namespace veltramond::languages::json {

/// Puts each member and each item on a line of its own, indented by how deep it is nested. It changes white space only, and
/// none that keeps two things apart: what a text means, or what is wrong with it, stays the same.
class JsonTextFormatter final : public base::Object, public text::ITextFormatter {
    CLASS(JsonTextFormatter, base::Object)
public:
    /// Whether opening braces begin a line, too.
    bool IsOpeningBraceOnNewLine() const { return isOpeningBraceOnNewLine; }
    void SetIsOpeningBraceOnNewLine(bool value) { isOpeningBraceOnNewLine = value; }

    void Format(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                text::TextFormatMode mode) const override;

private:
    bool isOpeningBraceOnNewLine = false;
};

}  // namespace veltramond::languages::json
