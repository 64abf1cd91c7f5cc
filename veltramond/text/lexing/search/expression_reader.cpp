/*
 * Checks a search expression from left to right and copies it into the syntax of the engine,
 * adding backslashes where the two differ and throwing on constructs that the engine lacks. Read
 * is the loop: it picks the method for a group, a quantifier or an item, and that method copies
 * what it reads and moves the position on. On the way, followsItem tells whether a quantifier may
 * come next, and openGroups whether the parentheses balance. Replacement text is only checked and
 * comes back unchanged.
 */
#include "veltramond/text/lexing/search/expression_reader.h"

#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>

namespace veltramond::text {
namespace {

constexpr std::u16string_view Quantifiers = u"*+?";

[[noreturn]] void Refuse(std::u16string_view unknown) {
    throw InvalidRegexPatternException(SR::GetString(SRName::ExRegexSearchLacks, {unknown}));
}

bool IsOneOf(std::u16string_view units, char16_t unit) {
    return units.find(unit) != units.npos;
}
bool IsDigit(char16_t unit) {
    return unit >= u'0' && unit <= u'9';
}
bool IsLetterOrDigit(char16_t unit) {
    return IsDigit(unit) || (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z');
}
/// Whether a text begins with the code of a character, as behind a backslash.
bool IsOctalCode(std::u16string_view text) {
    return text.size() >= 3 && text.substr(0, 3).find_first_not_of(u"01234567") == text.npos;
}

}  // namespace

std::u16string ExpressionReader::ToPattern(std::u16string_view expression) {
    return ExpressionReader(expression).Read();
}

std::u16string ExpressionReader::ToReplacementPattern(std::u16string_view replacement) {
    for (size_t index = 0; index + 1 < replacement.size(); ++index) {
        if (replacement[index] != u'\\') continue;
        ++index;
        // References with a backslash are refused: \1 throws, while \101 passes as three octal
        // digits. The index has already moved past the backslash, so in \\1 the second backslash
        // is skipped and the 1 is plain text.
        bool isGroup = IsDigit(replacement[index]) && !IsOctalCode(replacement.substr(index));
        if (isGroup) Refuse(replacement.substr(index - 1, 2));
    }
    return std::u16string(replacement);
}

std::u16string ExpressionReader::Read() {
    while (position < expression.size()) {
        char16_t unit = expression[position];
        // A closing parenthesis that has a partner only lowers the count in the second test and
        // then goes to ReadItem. That makes the group an item, so (a)+ can be repeated.
        if (unit == u'(') {
            ReadGroupStart();
        } else if (unit == u')' && --openGroups < 0) {
            // The engine would take it for the end of the expression.
            Refuse(u")");
        } else if (unit == u'|') {
            Copy(1);
            followsItem = false;
        } else if (followsItem && (IsOneOf(Quantifiers, unit) || unit == u'{')) {
            ReadQuantifier(unit);
        } else {
            ReadItem(unit);
            followsItem = true;
        }
    }
    if (openGroups > 0)
        throw InvalidRegexPatternException(SR::GetString(SRName::ExRegexParserUnexpectedGroupingConstructEnd));
    return std::move(pattern);
}

void ExpressionReader::ReadItem(char16_t unit) {
    switch (unit) {
        case u'\\':
            return ReadEscape(u"AzbBdDwWsSpPaefnrtvxu");
        case u'[':
            return ReadSet();
        case u' ':
        case u'\t':
        case u'\r':
        case u'\n':
        case u'"':
            pattern += u'\\';
            break;
        default:
            break;
    }
    Copy(1);
}

void ExpressionReader::ReadGroupStart() {
    if (IsNext(u"(?#")) {
        CopyThrough(u')');
        followsItem = true;
        return;
    }
    // Apart from comments, only look-arounds may begin with (? here: (?= and (?! have 3
    // characters, (?<= and (?<! have 4, and (?: is refused. A start that the end of the expression
    // cuts short passes, but it leaves a group open, which Read then refuses.
    bool isLookBehind = IsNext(u"(?<");
    size_t length = isLookBehind ? 4 : IsNext(u"(?") ? 3 : 1;
    std::u16string_view start = expression.substr(position, length);
    bool isKnown = length == 1 || start.size() < length || start.back() == u'=' || start.back() == u'!';
    if (!isKnown) Refuse(start);
    Copy(length);
    followsItem = false;
    ++openGroups;
}

void ExpressionReader::ReadQuantifier(char16_t unit) {
    size_t start = position;
    unit == u'{' ? CopyThrough(u'}') : Copy(1);
    std::u16string_view next = expression.substr(position);
    // In a+? the part +? is refused, in a{2}{3} the part {2}{. A brace without a digit behind it
    // gets through, and because followsItem is cleared, Read copies it as a character.
    bool isLazyOrPossessive = !next.empty() && IsOneOf(Quantifiers, next[0]);
    bool isRepeatedAgain = next.size() > 1 && next[0] == u'{' && IsDigit(next[1]);
    if (isLazyOrPossessive || isRepeatedAgain) Refuse(expression.substr(start, position + 1 - start));
    followsItem = false;
}

void ExpressionReader::ReadSet() {
    Copy(IsNext(u"[^") ? 2 : 1);
    // A bracket that comes first is one of the set.
    if (IsNext(u"]")) {
        // []a] becomes [\]a], and the loop below does not stop at this bracket.
        pattern += u'\\';
        Copy(1);
    }
    while (position < expression.size() && !IsNext(u"]")) {
        if (IsNext(u"[:")) Refuse(u"[:");
        if (IsNext(u"\\")) {
            ReadEscape(u"dDwWsSpPaefnrtvxu");
        } else {
            // At the end of a set it stands for itself.
            if (IsNext(u"-]")) pattern += u'\\';
            Copy(1);
        }
    }
    // In a set that is never closed, the position is at the end and this copies nothing.
    Copy(1);
}

void ExpressionReader::ReadEscape(std::u16string_view knownLetters) {
    // In the text that is searched, a line feed alone ends each line. One that may be missing would match everywhere.
    constexpr std::u16string_view LineEnd = u"\\r\\n";
    // substr throws when it starts past the end, hence the limit.
    std::u16string_view behindLineEnd = expression.substr(std::min(position + LineEnd.size(), expression.size()));
    bool mayLackLineFeed = !behindLineEnd.empty() && IsOneOf(u"?*{", behindLineEnd[0]);
    // Stepping over the two characters of \r turns a\r\nb into a\nb, while \r\n? keeps both.
    if (IsNext(LineEnd) && !mayLackLineFeed) position += 2;
    std::u16string_view escaped = expression.substr(position + 1);
    bool isKnown =
        escaped.empty() || !IsLetterOrDigit(escaped[0]) || IsOneOf(knownLetters, escaped[0]) || IsOctalCode(escaped);
    if (!isKnown) Refuse(expression.substr(position, 2));
    // The braces belong to the category. Left to Read, those of \p{Lu}? would count as a
    // quantifier, and the question mark after them would be refused.
    bool isCategory = escaped.starts_with(u"p{") || escaped.starts_with(u"P{");
    isCategory ? CopyThrough(u'}') : Copy(2);
}

void ExpressionReader::Copy(size_t count) {
    // substr cuts the count at the end of the expression, and the position grows by what was
    // really copied. So callers may ask for more than there is.
    std::u16string_view copied = expression.substr(position, count);
    pattern += copied;
    position += copied.size();
}

void ExpressionReader::CopyThrough(char16_t last) {
    // When the character is missing, find gives npos and the whole rest is copied. The expression
    // must not be empty, or size() - 1 would wrap around.
    size_t end = std::min(expression.find(last, position), expression.size() - 1);
    Copy(end + 1 - position);
}

}  // namespace veltramond::text
