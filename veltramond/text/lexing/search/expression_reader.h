#pragma once

#include <string>
#include <string_view>

namespace veltramond::text {

/// Turns a regular expression as people know it into a pattern of the engine, for which blanks mean nothing and quotes
/// enclose text. What the engine lacks, it would take for something else: that is an InvalidRegexPatternException which
/// names it.
class ExpressionReader {
public:
    static std::u16string ToPattern(std::u16string_view expression);
    /// The same for what is to replace a match.
    static std::u16string ToReplacementPattern(std::u16string_view replacement);

private:
    explicit ExpressionReader(std::u16string_view expression) : expression(expression) {}

    std::u16string Read();
    void ReadItem(char16_t unit);
    void ReadGroupStart();
    void ReadQuantifier(char16_t unit);
    void ReadSet();
    void ReadEscape(std::u16string_view knownLetters);

    bool IsNext(std::u16string_view text) const { return expression.substr(position).starts_with(text); }
    void Copy(size_t count);
    /// Everything up to a character, and that as well.
    void CopyThrough(char16_t last);

    std::u16string_view expression;
    size_t position = 0;
    std::u16string pattern;
    /// Whether there is something that can be repeated.
    bool followsItem = false;
    int openGroups = 0;
};

}  // namespace veltramond::text
