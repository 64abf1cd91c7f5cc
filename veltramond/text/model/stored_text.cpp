/*
 * Turns each carriage return, alone or with its line feed, into one line feed and counts both
 * kinds on the way. A carriage return at the end of a piece is held back until the next piece, or
 * Build, shows whether a line feed follows.
 */
#include "veltramond/text/model/stored_text.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/model/string_helper.h"

#include <utility>

namespace veltramond::text {

void StoredTextBuilder::Append(std::u16string_view text) {
    if (text.empty()) return;
    if (std::exchange(holdsCarriageReturn, false)) {
        // After "a\r", the piece "\nb" completes one pair: the result is "a\nb" with pairCount 1,
        // not two line ends.
        bool isPair = text.starts_with(u'\n');
        AppendWholeLineEnds(isPair ? u"\r\n" : u"\r");
        if (isPair) text.remove_prefix(1);
    }
    if (text.ends_with(u'\r')) {
        holdsCarriageReturn = true;
        text.remove_suffix(1);
    }
    AppendWholeLineEnds(text);
}

void StoredTextBuilder::AppendWholeLineEnds(std::u16string_view text) {
    // The search comes first because GetLineTerminator also names a kind for text without a line
    // end.
    if (!firstLineTerminator && text.find_first_of(u"\r\n") != std::u16string_view::npos) {
        firstLineTerminator = StringHelper::GetLineTerminator(text);
    }
    for (size_t found; (found = text.find(u'\r')) != std::u16string_view::npos;) {
        builder.Append(text.substr(0, found));
        builder.Append(u"\n");
        text.remove_prefix(found + 1);
        bool isPair = text.starts_with(u'\n');
        if (isPair) text.remove_prefix(1);
        ++(isPair ? pairCount : carriageReturnCount);
    }
    builder.Append(text);
}

StringTree StoredTextBuilder::Build() {
    if (std::exchange(holdsCarriageReturn, false)) AppendWholeLineEnds(u"\r");
    StringTree text = builder.Build();
    // The tree also counts the line feeds written for the other two kinds. "a\r\nb\nc" has 2, less
    // 1 pair leaves 1 of its own, so two kinds are present and the text is mixed.
    int32_t lineFeedCount = text.LineFeedCount() - pairCount - carriageReturnCount;
    hasMixedLineTerminators = (lineFeedCount > 0) + (pairCount > 0) + (carriageReturnCount > 0) > 1;
    return text;
}

StringTree ToStoredText(std::u16string_view text, CharacterCasing characterCasing) {
    if (characterCasing == CharacterCasing::Upper) return ToStoredText(base::ToUpper(text));
    if (characterCasing == CharacterCasing::Lower) return ToStoredText(base::ToLower(text));
    if (text.find(u'\r') == std::u16string_view::npos) return StringTree(text);
    StoredTextBuilder builder;
    builder.Append(text);
    return builder.Build();
}

}  // namespace veltramond::text
