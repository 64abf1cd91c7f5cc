/*
 * Decides when a bracket or quote typed in Python gets its closing partner. Settings come from the
 * shared bracket ids, with single quotes added. The override judges braces in formatted strings
 * and quotes itself and leaves the rest to the base class.
 */
#include "languages/python/syntax/python_delimiter_auto_completer.h"

#include "languages/python/syntax/bracket_ids.h"
#include "text/model/text_snapshot_reader.h"

namespace veltramond::languages::python {
namespace {

using Id = PythonTokenId;

editor::DelimiterAutoCompleter::Settings GetSettings() {
    auto settings = Brackets.AutoCompleterSettings();
    settings.canCompleteSingleQuotes = true;
    return settings;
}

}  // namespace

PythonDelimiterAutoCompleter::PythonDelimiterAutoCompleter() : DelimiterAutoCompleter(GetSettings()) {}

bool PythonDelimiterAutoCompleter::IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const {
    const auto& snapshot = *reader.Snapshot();
    // The reader stands behind the typed character; this is the character's own offset.
    int32_t offset = reader.Offset() - 1;
    if (startDelimiter == u'{') {
        auto last = reader.PeekTokenReverse();
        if (!last || last->Id() != Id::FormattedStringText)
            return DelimiterAutoCompleter::IsValidStartDelimiter(reader, u'{');
        // Two are one character of the text.
        int32_t count = 0;
        while (offset - count >= last->StartOffset() && snapshot[offset - count] == u'{') ++count;
        // An odd run opens code: one brace completes, while a second makes the count 2 and does
        // not.
        return count % 2 == 1;
    }
    if (startDelimiter != u'"' && startDelimiter != u'\'')
        return DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
    reader.SetOffset(offset);
    auto token = reader.Token();
    bool isString =
        token && (Id::IsString(token->Id()) || token->Id() == Id::LiteralBytes || token->Id() == Id::FormattedStringStart);
    if (!isString) return false;
    // A prefix such as rb may precede the quote, but an earlier quote of the same kind means that
    // this one does not open the string.
    for (int32_t place = token->StartOffset(); place < offset; ++place)
        if (snapshot[place] == startDelimiter) return false;
    return true;
}

}  // namespace veltramond::languages::python
