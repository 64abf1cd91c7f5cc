#pragma once

#include "veltramond/languages/shared/brace_text_formatter.h"

namespace veltramond::languages::json {

/// Puts each member and each item on a line of its own, indented by how deep it is nested. It changes white space only, and
/// none that keeps two things apart: what a text means, or what is wrong with it, stays the same.
class JsonTextFormatter final : public BraceTextFormatter {
    CLASS(JsonTextFormatter, BraceTextFormatter)
public:
    void Format(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                text::TextFormatMode mode) const override;
};

}  // namespace veltramond::languages::json
