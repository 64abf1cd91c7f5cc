#pragma once

#include "veltramond/text/lexing/regex/char_filter.h"
#include "veltramond/text/lexing/regex/literal_scanner.h"

#include <cstdint>
#include <string>
#include <vector>

namespace veltramond::text {

class RegexNode;

/// The instructions of the matching machine. Each one says what its operands a to d are. Instructions that read text go on
/// with the next one when they succeed; when they fail, the machine goes back to the latest choice.
enum class RegexOp : uint8_t {
    /// Reads the character a.
    Char,
    /// Reads a character of class a.
    Class,
    /// Reads text a.
    Text,
    /// Reads from b to c characters of class a, as many as it can. It gives them back one by one where the rest of the
    /// pattern may want them: d is the expectation of the rest, or GivesNothingBack. Each has a number, e.
    Repeat,
    /// The same for a look-behind, which reads from right to left.
    ClassBackward,
    TextBackward,

    DocumentStart,
    DocumentEnd,
    LineStart,
    LineEnd,
    WordBoundary,
    NonWordBoundary,
    /// Holds when the next character is of class a (b is 1), or when it is not or is missing (b is 0).
    NextIsOf,
    PreviousIsOf,

    /// Goes on at a.
    Jump,
    /// Goes on at a; on failure at b. c and d are the expectations of the two ways.
    Branch,
    /// Keeps the position in register a.
    Store,
    /// Leaves a loop for b when the pass that began at register a has read nothing.
    ExitIfEmpty,
    /// Begins look-around b, which keeps its state in the registers from a on.
    EnterLook,
    /// Ends one that was to match: goes back to where it began and forgets its choices.
    LeaveLook,
    /// Ends one that was not to match: fails, also passing over the choice that was made before it began.
    FailLook,
    Match,
};

struct RegexInstruction {
    RegexOp op;
    /// The registers of the loops around it whose passes may be empty.
    int32_t firstLoop = 0;
    int32_t loopCount = 0;
    int32_t a = 0;
    int32_t b = 0;
    int32_t c = 0;
    int32_t d = 0;
    int32_t e = 0;
};

/// What must come next in the text for the rest of a pattern to match.
struct RegexExpectation {
    CharFilter characters;
    bool mayBeEnd = false;

    static RegexExpectation Anything() { return {CharFilter::All(), true}; }
    RegexExpectation& operator|=(const RegexExpectation& other) {
        characters |= other.characters;
        mayBeEnd |= other.mayBeEnd;
        return *this;
    }
    RegexExpectation& operator&=(const RegexExpectation& other) {
        characters &= other.characters;
        mayBeEnd &= other.mayBeEnd;
        return *this;
    }
    friend bool operator==(const RegexExpectation&, const RegexExpectation&) = default;
};

/// A character class as the machine asks it: nearly always the filter alone decides.
class RegexCharTest {
public:
    explicit RegexCharTest(CharClass characters)
        : filter(characters),
          isFilterExact(characters.Intervals().empty() || characters.Intervals().back().end < 0x80),
          characters(std::move(characters)) {}

    bool Accepts(char16_t unit) const {
        return filter.Contains(unit) && (unit < 0x80 || isFilterExact || characters.Contains(unit));
    }
    bool AcceptsPair(char32_t codePoint) const { return characters.ContainsPair(codePoint); }
    const CharClass& Characters() const { return characters; }

private:
    CharFilter filter;
    bool isFilterExact;
    CharClass characters;
};

/// A compiled pattern: instructions and the tables that they refer to. It begins at instruction 0.
struct RegexProgram {
    static constexpr int32_t Nothing = -1;
    static constexpr int32_t GivesNothingBack = -2;

    std::vector<RegexInstruction> instructions;
    std::vector<RegexCharTest> classes;
    std::vector<RegexText> texts;
    std::vector<RegexExpectation> expectations;

    /// Register 0 tells look-arounds apart. Two for each capturing group follow, then those of loops and look-arounds.
    int32_t registerCount = 1;
    int32_t captureCount = 0;
    int32_t lookCount = 0;
    int32_t repeatCount = 0;

    bool canMatchEmpty = false;
    CharFilter firstCharacters;
    /// Looks for the text that every match begins with, if there is such a text.
    LiteralScanner prefix;
    /// The Repeat without limit that the pattern begins with, or Nothing. Where the pattern fails, it fails anywhere in the
    /// same run of such characters.
    int32_t leadingRepeat = Nothing;
};

/// A pattern that would grow too large is an InvalidRegexPatternException.
RegexProgram CompileRegex(const RegexNode& pattern);

}  // namespace veltramond::text
