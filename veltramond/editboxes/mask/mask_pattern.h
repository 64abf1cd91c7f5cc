#pragma once

#include "veltramond/text/lexing/regex/char_class.h"

#include <limits>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editboxes {

/// What a mask makes of letters in the other case.
enum class CaseSensitivity {
    Sensitive = 0,
    Insensitive = 1,
    /// Takes them, and writes them as the mask has them.
    AutoCorrect = 2,
};

/// A part of a mask, with the parts inside it.
struct MaskNode {
    enum class Kind { Literal, Class, Sequence, Alternation, Quantifier };
    static constexpr int Unbounded = std::numeric_limits<int>::max();

    Kind kind;
    char16_t literal = 0;
    /// What a class takes in any case, and what as it is written.
    text::CharClass accepted = {};
    text::CharClass written = {};
    // Of a quantifier
    int minimum = 1;
    int maximum = 1;
    std::vector<MaskNode> children = {};
};

/// Reads masks. Their language is a small one:
///
///     text "text"       itself               .           anything but the end of a line
///     [a-z] [^0-9]      one of a set         \d \w \s    a digit, a letter or digit, white space; capitals: anything else
///     \p{Lu} \P{L}      a category           ( | )       one of several
///     * + ? {2} {2,} {2,4}                   how often
///
/// There are no anchors and no references; whatever has no meaning stands for itself.
class MaskRegexParser {
public:
    /// A text that is no mask is a text::InvalidRegexPatternException.
    static MaskNode ParsePattern(std::u16string_view pattern, CaseSensitivity caseSensitivity);
};

/// The simpler masks: "#" a digit, "?" anything, "*" any number of it, [abc] and [!abc] sets. Answers the same as a pattern.
std::u16string WildcardToRegexPattern(std::u16string_view wildcard);

}  // namespace veltramond::editboxes
