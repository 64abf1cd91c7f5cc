/*
 * Reads the pattern of a mask into a tree of MaskNode, and rewrites simple wildcards as such
 * patterns. PatternParser goes through the text once, from left to right: each item is read, then
 * the quantifier that may follow it, and the result joins the sequence of the innermost open
 * group. A closed group becomes one node in the group around it. Mistakes in the pattern leave as
 * InvalidRegexPatternException through Fail.
 */
#include "veltramond/editboxes/mask/mask_pattern.h"

#include "veltramond/editboxes/string_resources.h"
#include "veltramond/text/lexing/regex/pattern_reader.h"
#include "veltramond/text/lexing/regex/regex_node.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace veltramond::editboxes {

using text::CharClass;
using Character = text::PatternReader::Character;
using Spelling = text::PatternReader::Spelling;

namespace {

[[noreturn]] void Fail(SRName message) {
    throw text::InvalidRegexPatternException(SR::GetString(message));
}
[[noreturn]] void Fail(SRName message, const std::u16string& argument) {
    throw text::InvalidRegexPatternException(SR::GetString(message, {argument}));
}

/// What \d, \w and \s mean, and their capitals.
std::optional<CharClass> ClassOf(char16_t letter) {
    switch (letter) {
        case u'd':
            return CharClass::Digit();
        case u'D':
            return CharClass::NonDigit();
        case u'w':
            return CharClass::Word();
        case u'W':
            return CharClass::NonWord();
        case u's':
            return CharClass::LineTerminatorWhitespace();
        case u'S':
            return CharClass::NonLineTerminatorWhitespace();
        default:
            return std::nullopt;
    }
}

class PatternParser {
public:
    PatternParser(std::u16string_view pattern, bool ignoresCase) : reader(pattern), ignoresCase(ignoresCase) {}

    // Groups are kept on a stack of their own instead of by recursion. The first entry is the
    // pattern itself and is not closed by a parenthesis. Groups still open at the end of the text
    // are closed as if their parentheses were there, so "(ab" reads like "(ab)".
    MaskNode Parse() {
        // What is open, from outside to inside: masks may nest as deep as they like.
        std::vector<Group> groups(1);
        while (!reader.IsAtEnd()) {
            Character next = reader.Read();
            if (next.IsPlain(u'(')) {
                groups.emplace_back();
            } else if (next.IsPlain(u')')) {
                if (groups.size() == 1) break;  // nobody reads on
                CloseGroup(groups);
            } else if (next.IsPlain(u'|')) {
                if (groups.back().sequence.empty()) Fail(SRName::ExRegexParserNoLeftExpressionForBarOperand);
                groups.back().branches.push_back(TakeSequence(groups.back()));
            } else {
                groups.back().sequence.push_back(ReadQuantifier(ReadItem(next)));
            }
        }
        while (groups.size() > 1) CloseGroup(groups);
        return Finish(groups.back());
    }

private:
    struct Group {
        std::vector<MaskNode> branches;
        std::vector<MaskNode> sequence;
    };

    // An empty sequence fails, which rules out an empty pattern, "()" and "a|". The exchange
    // leaves the group with an empty sequence for the next branch.
    static MaskNode TakeSequence(Group& group) {
        if (group.sequence.empty()) Fail(SRName::ExRegexParserNoRegularExpression);
        return {.kind = MaskNode::Kind::Sequence, .children = std::exchange(group.sequence, {})};
    }

    // The text after the last bar is still in the sequence and becomes the last branch. Without a
    // bar the sequence is returned as it is, with no alternation around it.
    static MaskNode Finish(Group& group) {
        MaskNode last = TakeSequence(group);
        if (group.branches.empty()) return last;
        group.branches.push_back(std::move(last));
        return {.kind = MaskNode::Kind::Alternation, .children = std::move(group.branches)};
    }

    void CloseGroup(std::vector<Group>& groups) {
        // The count includes the pattern itself, so 199 groups inside each other pass and 200
        // fail. The innermost group closes first, so the greatest depth is seen before any node is
        // built from it.
        if (groups.size() > DeepestNesting) Fail(SRName::ExRegexTooLarge);
        MaskNode node = Finish(groups.back());
        groups.pop_back();
        // The group must be popped first: a quantifier after the parenthesis applies to the whole
        // group, and the result belongs to the parent.
        groups.back().sequence.push_back(ReadQuantifier(std::move(node)));
    }

    MaskNode ReadItem(Character next) {
        if (next.spelling == Spelling::Escaped) {
            if (auto set = ClassOf(next.unit)) return MakeClass(*set, *set);
            if (next.unit == u'p' || next.unit == u'P') {
                auto set = ReadCategory(next.unit == u'P');
                return MakeClass(set, set);
            }
        } else if (next.IsPlain(u'"')) {
            return ReadQuoted();
        } else if (next.IsPlain(u'[')) {
            return ReadClass();
        } else if (next.IsPlain(u'.')) {
            auto lineEnd = CharClass(u'\n').Complement();
            return MakeClass(lineEnd, lineEnd);
        }
        // Whatever has no meaning of its own ends up as a literal, such as an escaped bracket. So
        // does a quantifier sign with no item before it: the star in "*a" stands for itself.
        return MakeLiteral(next.unit);
    }

    static MaskNode MakeLiteral(char16_t unit) { return {.kind = MaskNode::Kind::Literal, .literal = unit}; }
    static MaskNode MakeClass(CharClass accepted, CharClass written) {
        return {.kind = MaskNode::Kind::Class, .accepted = std::move(accepted), .written = std::move(written)};
    }

    // The quoted text is one node, so a quantifier after it repeats all of it: "ab" in quotes
    // followed by {2} means abab. An escaped quotation mark does not end the text.
    MaskNode ReadQuoted() {
        MaskNode node{.kind = MaskNode::Kind::Sequence};
        while (true) {
            if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedQuotedStringEnd);
            Character next = reader.Read();
            if (next.IsPlain(u'"')) return node;
            node.children.push_back(MakeLiteral(next.unit));
        }
    }

    CharClass ReadCategory(bool isNegated) {
        if (!reader.Accept(u'{')) Fail(SRName::ExRegexParserOpenCurlyBraceExpected);
        std::u16string name;
        while (!reader.IsAtEnd() && !reader.Accept(u'}')) name += reader.Pop();
        CharClass set;
        try {
            set.AddCategory(name, isNegated);
        } catch (const base::ArgumentException&) {
            // An unknown category is a mistake in the pattern, so it is reported in the same way
            // as the others.
            Fail(SRName::ExInvalidUnicodeCategoryName, name);
        }
        return set;
    }

    // Two sets grow side by side: written holds what the pattern says, accepted also the other
    // case of each letter if case is ignored. For [a-c] that is a to c in written, and A to C
    // besides in accepted.
    MaskNode ReadClass() {
        bool isNegated = reader.Accept(u'^');
        CharClass accepted;
        CharClass written;
        auto add = [&](const CharClass& set) {
            accepted.AddRange(set);
            written.AddRange(set);
        };
        while (true) {
            Character next = ReadInClass();
            if (next.IsPlain(u']')) break;
            auto set = next.spelling == Spelling::Escaped ? ClassOf(next.unit) : std::nullopt;
            if (set) {
                add(*set);
            } else if (next.spelling == Spelling::Escaped && (next.unit == u'p' || next.unit == u'P')) {
                add(ReadCategory(next.unit == u'P'));
            } else {
                // A dash after a character makes a range, and the next character is its end. A
                // dash in first place, as in [-a], stands for itself.
                char16_t end = reader.Accept(u'-') ? ReadInClass().unit : next.unit;
                if (end < next.unit) continue;  // such a range holds nothing
                add(CharClass(next.unit, end));
                // The counter is an int because a char16_t could never get past an end of 0xFFFF,
                // and the loop would not stop.
                for (int unit = next.unit; ignoresCase && unit <= end; ++unit) {
                    accepted.Add(base::ToUpper(static_cast<char16_t>(unit)));
                    accepted.Add(base::ToLower(static_cast<char16_t>(unit)));
                }
            }
        }
        // A set of one character is simply that literal. If case is ignored, [5] gets here but [a]
        // does not, since it accepts A too.
        if (!isNegated && accepted.IsSingleCharacter()) return MakeLiteral(written.Intervals()[0].start);
        // The set is negated after both cases were added, so [^a] turns away A as well if case is
        // ignored.
        accepted.SetIsNegated(isNegated);
        // A letter that the set leaves out has no other case to go to.
        written.SetIsNegated(isNegated);
        return MakeClass(accepted, isNegated ? accepted : written);
    }

    Character ReadInClass() {
        if (reader.IsAtEnd()) Fail(SRName::ExRegexParserUnexpectedCharClassEnd);
        return reader.Read();
    }

    // One quantifier at most is taken for an item. {2} means exactly 2, {2,} at least 2 and {2,5}
    // from 2 to 5; {,5} fails, as the minimum is required. Without a quantifier the item comes
    // back unchanged.
    MaskNode ReadQuantifier(MaskNode item) {
        if (reader.Accept(u'*')) return Quantify(std::move(item), 0, MaskNode::Unbounded);
        if (reader.Accept(u'+')) return Quantify(std::move(item), 1, MaskNode::Unbounded);
        if (reader.Accept(u'?')) return Quantify(std::move(item), 0, 1);
        if (!reader.Accept(u'{')) return item;
        auto minimum = ReadNumber();
        if (!minimum) Fail(SRName::ExRegexParserNoRangeMinimum);
        auto maximum = minimum;
        if (reader.Accept(u',')) maximum = ReadNumber().value_or(MaskNode::Unbounded);
        if (!reader.Accept(u'}')) Fail(SRName::ExRegexParserInvalidRangeCharacter, std::u16string(1, reader.Peek()));
        return Quantify(std::move(item), *minimum, *maximum);
    }

    std::optional<int> ReadNumber() {
        std::optional<int> number;
        while (reader.Peek() >= u'0' && reader.Peek() <= u'9') {
            int digit = reader.Pop() - u'0';
            // The check comes before the next digit is added, which keeps the multiplication far
            // inside the range of an int.
            if (number.value_or(0) > HighestCount) Fail(SRName::ExRegexTooLarge);
            number = number.value_or(0) * 10 + digit;
        }
        return number;
    }

    static MaskNode Quantify(MaskNode item, int minimum, int maximum) {
        // Exactly once is the item itself, so {1} adds no node.
        if (minimum == 1 && maximum == 1) return item;
        // A maximum below the minimum is raised to it: {5,2} means exactly 5.
        MaskNode node{.kind = MaskNode::Kind::Quantifier, .minimum = minimum, .maximum = std::max(minimum, maximum)};
        node.children.push_back(std::move(item));
        return node;
    }

    static constexpr size_t DeepestNesting = 200;
    static constexpr int HighestCount = 100'000;

    text::PatternReader reader;
    bool ignoresCase;
};

}  // namespace

MaskNode MaskRegexParser::ParsePattern(std::u16string_view pattern, CaseSensitivity caseSensitivity) {
    // Any setting other than Sensitive makes the parser ignore case.
    return PatternParser(pattern, caseSensitivity != CaseSensitivity::Sensitive).Parse();
}

// Translates into the syntax that PatternParser reads: "A*#" becomes "A.*\d". A tab or a line feed
// becomes a space.
std::u16string WildcardToRegexPattern(std::u16string_view wildcard) {
    std::u16string pattern;
    for (size_t i = 0; i < wildcard.size(); ++i) {
        char16_t unit = wildcard[i];
        if (unit == u'\t' || unit == u'\n') {
            pattern += u' ';
        } else if (unit == u'*') {
            pattern += u".*";
        } else if (unit == u'#') {
            pattern += u"\\d";
        } else if (unit == u'?') {
            pattern += u'.';
        } else if (unit == u'[') {
            bool isNegated = wildcard.substr(i + 1).starts_with(u'!');
            size_t start = i + (isNegated ? 2 : 1);
            // Without a closing bracket the set takes the rest of the wildcard. The position then
            // moves to the bracket or the end, and the loop steps past it.
            size_t end = std::min(wildcard.find(u']', start), wildcard.size());
            CharClass set(wildcard.substr(start, end - start));
            set.SetIsNegated(isNegated);
            pattern += set.ToString();
            i = end;
        } else {
            // Characters with a meaning in patterns are escaped, among them the quotation mark,
            // which would start quoted text: "a.b" becomes "a\.b".
            if (std::u16string_view(u"\"$()*+.?[\\]^{|").find(unit) != std::u16string_view::npos) pattern += u'\\';
            pattern += unit;
        }
    }
    return pattern;
}

}  // namespace veltramond::editboxes
