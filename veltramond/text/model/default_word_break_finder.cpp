/*
 * Finds word boundaries near an offset by walking through a snapshot until the kind of character
 * changes. Scanner gives the four searches one whole character at a time, its kind taken from
 * Unicode and, for single units, from the finder's two character classes as well. The searches for
 * the current word treat a run of blanks as a unit of its own, while the other two pass over
 * blanks to reach a neighbouring word. A line feed stops a search, except that the latter two step
 * over one right at their starting point.
 */
#include "veltramond/text/model/default_word_break_finder.h"

#include "veltramond/base/character_boundaries.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/model/text_snapshot.h"

namespace veltramond::text {

namespace {

/// What a character means for words. Accents and the like don't count: they belong to their letter.
struct Character {
    bool isLineFeed = false;
    bool isWhitespace = false;
    bool isWord = false;
    bool isStandalone = false;
};

/// Reads a snapshot one whole character at a time.
class Scanner {
public:
    Scanner(const TextSnapshotOffset& start, const DefaultWordBreakFinder& finder)
        : snapshot(*start.Snapshot()), reader(snapshot.GetBufferReader(start.Offset())), finder(finder) {}

    int32_t Offset() const { return reader.Offset(); }
    bool IsAtStart() const { return reader.IsAtStart(); }
    bool IsAtEnd() const { return reader.IsAtEnd(); }

    Character Read() {
        Character character = PeekCharacter();
        reader.Read();
        // The reader may now stand inside a character, such as between a letter and its combining
        // accent. Going on from there would classify the accent as if it stood alone.
        if (base::MayContinueCharacter(reader.Peek()))
            reader.SetOffset(snapshot.GetCharacterTextRange(reader.Offset()).endOffset);
        return character;
    }
    Character ReadReverse() {
        if (base::MayContinueCharacter(reader.ReadReverse()))
            reader.SetOffset(snapshot.GetCharacterTextRange(reader.Offset()).startOffset);
        // The reader stands at the character's first unit by now, so the letter decides and not
        // its accent.
        return PeekCharacter();
    }

private:
    Character PeekCharacter() const {
        char16_t unit = reader.Peek();
        // A surrogate without its partner is classified as a single unit.
        bool isPair = base::IsHighSurrogate(unit) && base::IsLowSurrogate(reader.Peek(2));
        return isPair ? ClassifyPair(unit, reader.Peek(2)) : Classify(unit);
    }
    Character Classify(char16_t unit) const {
        return {.isLineFeed = unit == u'\n',
                .isWhitespace = base::IsWhiteSpace(unit),
                .isWord = base::IsLetterOrDigit(unit) || finder.WordContainsAdditionalCharacters().Contains(unit),
                .isStandalone = base::IsSymbol(unit) || finder.WordStandaloneCharacters().Contains(unit)};
    }
    static Character ClassifyPair(char16_t high, char16_t low) {
        using base::UnicodeCategory;
        auto category = base::CategoryOfCodePoint(base::CodePointOf(high, low));
        // Relies on the order of the categories: the letters come first and end with OtherLetter,
        // and the symbols lie next to each other. The finder's own character classes aren't asked
        // about pairs. An emoji such as U+1F600 is an OtherSymbol and so stands alone.
        bool isLetter = category <= UnicodeCategory::OtherLetter;
        bool isSymbol = category >= UnicodeCategory::MathSymbol && category <= UnicodeCategory::OtherSymbol;
        return {.isWord = isLetter || category == UnicodeCategory::DecimalDigitNumber, .isStandalone = isSymbol};
    }

    const TextSnapshot& snapshot;
    StringTreeWalker reader;
    const DefaultWordBreakFinder& finder;
};

}  // namespace

CharClass DefaultWordBreakFinder::DefaultWordContainsAdditionalCharacters() {
    return CharClass(u'_');
}

CharClass DefaultWordBreakFinder::DefaultWordStandaloneCharacters() {
    return CharClass(u".,()<>[]{}?!\\/:;'\"");
}

int32_t DefaultWordBreakFinder::FindCurrentWordStart(const TextSnapshotOffset& snapshotOffset) const {
    Scanner scanner(snapshotOffset, *this);
    bool hasWord = false, hasText = false, hasWhitespace = false;
    while (!scanner.IsAtStart()) {
        int32_t start = scanner.Offset();
        auto character = scanner.ReadReverse();
        if (character.isWhitespace) {
            // From 7 in "foo bar" the blank is met after text, and the answer is 4. Right after a
            // line feed the answer is the starting offset itself.
            if (character.isLineFeed || hasText) return start;
            hasWhitespace = true;
            continue;
        }
        // Blanks end where text begins: from 6 in "foo   bar" the answer is 3.
        if (hasWhitespace || (hasWord && !character.isWord)) return start;
        // From 2 in "f(x" the bracket is read first and is the whole word, so the answer is 1.
        // From 3 the letter comes first, and the line above has answered 2.
        if (character.isStandalone) return scanner.Offset();
        hasWord |= character.isWord;
        hasText = true;
    }
    return 0;
}

int32_t DefaultWordBreakFinder::FindCurrentWordEnd(const TextSnapshotOffset& snapshotOffset) const {
    Scanner scanner(snapshotOffset, *this);
    bool hasWord = false, hasText = false, hasWhitespace = false;
    while (!scanner.IsAtEnd()) {
        int32_t end = scanner.Offset();
        auto character = scanner.Read();
        if (character.isWhitespace) {
            if (character.isLineFeed || hasText) return end;
            hasWhitespace = true;
            continue;
        }
        // From 3 in "foo bar" the blank is a unit of its own and ends at 4; from 4 the word ends
        // at 7.
        if (hasWhitespace || (hasWord && !character.isWord)) return end;
        if (character.isStandalone) return scanner.Offset();
        hasWord |= character.isWord;
        hasText = true;
    }
    return scanner.Offset();
}

int32_t DefaultWordBreakFinder::FindNextWordStart(const TextSnapshotOffset& snapshotOffset) const {
    Scanner scanner(snapshotOffset, *this);
    bool hasWord = false, hasEnded = false;
    while (!scanner.IsAtEnd()) {
        int32_t start = scanner.Offset();
        auto character = scanner.Read();
        // From 0 in "foo\nbar" the answer is 3, the end of the line. From 3 the line feed counts
        // as a blank and the answer is 4, so repeated calls don't get stuck.
        if (character.isLineFeed && start != snapshotOffset.Offset()) return start;
        if (character.isWhitespace) {
            hasEnded = true;
            continue;
        }
        if (hasEnded || (hasWord && !character.isWord)) return start;
        hasWord |= character.isWord;
        // A plain assignment will do, since a hasEnded that was set has already led to a return
        // above.
        hasEnded = character.isStandalone;
    }
    return scanner.Offset();
}

int32_t DefaultWordBreakFinder::FindPreviousWordStart(const TextSnapshotOffset& snapshotOffset) const {
    Scanner scanner(snapshotOffset, *this);
    bool hasWord = false, hasText = false;
    while (!scanner.IsAtStart()) {
        int32_t start = scanner.Offset();
        auto character = scanner.ReadReverse();
        // An empty line is a stop of its own: from 3 in "a\n\nb" the first line feed is passed and
        // the second gives 2.
        if (character.isLineFeed && start != snapshotOffset.Offset()) return start;
        if (character.isWhitespace) {
            if (hasText) return start;
            continue;
        }
        if (hasWord && !character.isWord) return start;
        if (character.isStandalone) return scanner.Offset();
        hasWord |= character.isWord;
        hasText = true;
    }
    return 0;
}

}  // namespace veltramond::text
