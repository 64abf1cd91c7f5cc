#pragma once

#include <string_view>

namespace veltramond::platform {

// Where a caret can stand in a text. A character is what a reader takes for one: letters with their accents, both halves of
// a surrogate pair, a whole emoji.

int NextCharacter(std::u16string_view text, int place);
int PreviousCharacter(std::u16string_view text, int place);
/// The nearest place at or before this one that does not split a character.
int CharacterStart(std::u16string_view text, int place);

/// Behind the word at the place and the blanks that follow it. Names in code count as words, with their digits and
/// underscores.
int NextWord(std::u16string_view text, int place);
int PreviousWord(std::u16string_view text, int place);

struct TextSpan {
    int start;
    int end;
};
/// What a double click selects: a word, a run of blanks or of other signs.
TextSpan WordAt(std::u16string_view text, int place);

/// Whether a paragraph with this text runs from the right.
bool BeginsRightToLeft(std::u16string_view text);

}  // namespace veltramond::platform
