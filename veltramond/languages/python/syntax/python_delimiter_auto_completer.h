#pragma once

#include "veltramond/editor/editing/delimiter_auto_completer.h"

namespace veltramond::languages::python {

/// Closes quotes behind a prefix, too, and the braces around code in a text. Of three quotes, nobody knows yet where they
/// end.
class PythonDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(PythonDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    PythonDelimiterAutoCompleter();

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const override;
};

}  // namespace veltramond::languages::python
