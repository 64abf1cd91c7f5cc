/*
 * Decides whether a bracket or quote that was just typed should get its partner. A brace in the
 * text of a formatted string is judged by counting braces. Other delimiters that the lexer put
 * into such a string are judged by lexing a small copy in which the partner is already there.
 * Elsewhere the base class judges brackets, and the token around a quote tells whether the quote
 * begins a string.
 */
#include "veltramond/languages/python/syntax/python_delimiter_auto_completer.h"

#include "veltramond/languages/python/syntax/bracket_ids.h"
#include "veltramond/languages/python/syntax/python_lexer.h"
#include "veltramond/languages/python/syntax/python_token_reader.h"
#include "veltramond/text/lexing/lexers/lexer_context_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

using Id = PythonTokenId;

editor::DelimiterAutoCompleter::Settings GetSettings() {
    // This is a copy, so turning on single quotes does not change the settings held by Brackets.
    auto settings = Brackets.AutoCompleterSettings();
    settings.canCompleteSingleQuotes = true;
    return settings;
}

/// Whether a token is a text of its own, or begins one.
bool BeginsString(int32_t id) {
    return Id::IsString(id) || id == Id::LiteralBytes || id == Id::FormattedStringStart;
}

/// A bracket or quote without its partner makes the code around it a part of the text. So this asks what it would be if it
/// had one.
bool WouldBeginInCode(text::TextSnapshotReader& reader, int32_t offset, char16_t delimiter) {
    // Bounds the work for one keystroke: the walk back to the start of the formatted string gives
    // up beyond this distance, and the copied code ends at most this far behind the delimiter. The
    // walk moves the reader, so a caller must not count on its offset afterwards.
    constexpr int32_t Farthest = 2000;
    reader.SetOffset(offset);
    reader.GoToCurrentTokenStart();
    while (reader.Token() && reader.Token()->Id() != Id::FormattedStringStart) {
        if (offset - reader.Offset() > Farthest || !reader.GoToPreviousToken()) return false;
    }
    const auto& snapshot = reader.Snapshot();
    int32_t start = reader.Offset();
    auto lines = snapshot->Lines();
    int32_t end = std::min(lines[lines.IndexOf(offset)].EndOffset(), offset + Farthest);
    std::u16string code = snapshot->GetSubstring({start, end}, text::LineTerminator::Newline);
    bool isQuote = delimiter == u'"' || delimiter == u'\'';
    // Offsets in the copy count from the start of the string. If that is 10 and a `[` was typed at
    // 14, the bracket has index 4 and its partner goes in at 5. A `{` never gets here, because
    // IsValidStartDelimiter returns earlier for it.
    code.insert(size_t(offset + 1 - start), 1, isQuote ? delimiter : delimiter == u'(' ? u')' : u']');

    // A document of its own lets the trial text be lexed without touching the one being edited.
    auto document = base::Make<text::CodeDocument>();
    document->SetText(code);
    auto provider = base::Make<text::LexerContextProvider>(document);
    auto whole = document->CurrentSnapshot()->SnapshotRange();
    auto tokens = provider->GetTokens(base::Make<PythonLexer>(PythonVersion::Version3), whole, nullptr, true).tokens;
    return std::ranges::any_of(tokens, [&](const text::Token& token) {
        // The token must start exactly at the delimiter. One that lies inside a longer piece of
        // text has no token starting there and is refused.
        bool isThere = token.StartOffset() == offset - start;
        return isThere && (isQuote ? BeginsString(token.Id()) : PythonTokenKinds().IsOpening(token.Id()));
    });
}

}  // namespace

PythonDelimiterAutoCompleter::PythonDelimiterAutoCompleter() : DelimiterAutoCompleter(GetSettings()) {}

bool PythonDelimiterAutoCompleter::IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const {
    const auto& snapshot = *reader.Snapshot();
    // The reader stands behind the typed character, so the character itself is one back.
    int32_t offset = reader.Offset() - 1;
    if (startDelimiter == u'{') {
        auto last = reader.PeekTokenReverse();
        if (!last || last->Id() != Id::FormattedStringText)
            return DelimiterAutoCompleter::IsValidStartDelimiter(reader, u'{');
        // Two are one character of the text.
        int32_t count = 0;
        while (offset - count >= last->StartOffset() && snapshot[offset - count] == u'{') ++count;
        // An odd count leaves one brace that opens code: `{` gives 1 and is completed, `{{` gives
        // 2 and is not, `{{{` gives 3 and is again. The count stops at the start of the token, so
        // braces before it do not matter.
        return count % 2 == 1;
    }
    reader.SetOffset(offset);
    auto token = reader.Token();
    if (token && (token->Id() == Id::FormattedStringText || token->Id() == Id::FormattedStringEnd))
        return WouldBeginInCode(reader, offset, startDelimiter);
    if (startDelimiter != u'"' && startDelimiter != u'\'') {
        // Puts the reader back behind the delimiter, where the caller had it, before the base
        // class looks.
        reader.SetOffset(offset + 1);
        return DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
    }
    // A quote that begins a string has at most prefix letters before it in its token: in `rb'` the
    // loop passes `r` and `b` and the answer is true. In `"it'` it meets the `"` first and the
    // answer is false, as it is for the second quote of `''`.
    if (!token || !BeginsString(token->Id())) return false;
    // Behind another quote, this one is a character of the text.
    for (int32_t place = token->StartOffset(); place < offset; ++place)
        if (snapshot[place] == u'"' || snapshot[place] == u'\'') return false;
    return true;
}

}  // namespace veltramond::languages::python
