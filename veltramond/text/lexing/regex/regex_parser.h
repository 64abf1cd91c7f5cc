#pragma once

#include "veltramond/text/lexing/regex/regex_node.h"

#include <string>
#include <string_view>

namespace veltramond::text {

/// Reads patterns. White space between items means nothing, "text" in double quotes is literal, quantifiers are greedy.
/// A pattern that cannot be read is an InvalidRegexPatternException.
class RegexParser {
public:
    /// A pattern of a language definition: {Name} is a macro, groups do not capture.
    static RegexNode ParseDefinition(std::u16string_view pattern, CaseSensitivity caseSensitivity,
                                     const IRegexMacroMap* macros = nullptr);
    /// A pattern that somebody searches for: groups capture, an opening brace is a character.
    static RegexNode ParseSearch(std::u16string_view pattern, CaseSensitivity caseSensitivity);
};

class RegexHelper {
public:
    /// Whether a character means something in a pattern.
    static bool IsPatternSpecialChar(char16_t unit);
    /// The text with a backslash before every special character.
    static std::u16string Escape(std::u16string_view text);
    /// The text as a replacement that inserts it unchanged.
    static std::u16string EscapeReplacement(std::u16string_view text);
};

}  // namespace veltramond::text
