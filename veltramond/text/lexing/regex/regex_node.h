#pragma once

#include "veltramond/base/errors.h"
#include "veltramond/text/lexing/regex/char_class.h"
#include "veltramond/text/lexing/regex/match_type.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

/// A pattern that cannot be read, is too large, or fits a text in too many ways. The message is for whoever wrote it.
class InvalidRegexPatternException : public base::Exception {
public:
    using Exception::Exception;
};

/// A pattern as a tree. Patterns that belong together are parsed one by one and joined here, never as text: each piece keeps
/// its own alternatives.
///
///     RegexNode::Concatenation({RegexNode::LookBehind(before), pattern, RegexNode::LookAhead(after)})
///
/// Every operation that makes a node refuses a tree that would be too high or too large, so that whoever walks one may
/// recurse.
class RegexNode {
public:
    enum class Kind : uint8_t {
        /// Matches without consuming anything.
        Empty,
        /// One or more characters, compared by the node's case rule.
        Text,
        /// One character of a class.
        CharClass,
        DocumentStart,
        DocumentEnd,
        LineStart,
        LineEnd,
        WordBoundary,
        NonWordBoundary,
        Concatenation,
        Alternation,
        CapturingGroup,
        PositiveLookAhead,
        NegativeLookAhead,
        PositiveLookBehind,
        NegativeLookBehind,
        Quantifier,
        /// Stands for text that is not known yet: see Complete.
        Remembered,
    };
    static constexpr int32_t Unbounded = INT32_MAX;
    /// No way from a node down to a leaf is longer.
    static constexpr int32_t HighestTree = 250;

    /// A node without content: Empty, or one of the tests for a position.
    explicit RegexNode(Kind kind = Kind::Empty) : kind(kind) {}
    /// One character of a class.
    explicit RegexNode(CharClass characters) : kind(Kind::CharClass), characters(std::move(characters)) {}
    /// Literal text.
    static RegexNode Text(std::u16string text, CaseSensitivity caseSensitivity);

    static RegexNode Concatenation(std::vector<RegexNode> items);
    static RegexNode Alternation(std::vector<RegexNode> alternatives);
    /// Records what it matched under a number from 1.
    static RegexNode CapturingGroup(RegexNode content, int32_t number);
    /// Holds where the content matches (or, when negative, does not match) the text behind this place, consuming nothing.
    static RegexNode LookAhead(RegexNode content, bool isNegative = false);
    /// The same for the text that ends at this place.
    static RegexNode LookBehind(RegexNode content, bool isNegative = false);
    /// The pattern repeated as often as it can be, within the counts.
    static RegexNode Quantify(RegexNode content, int32_t minimum, int32_t maximum);

    /// The pattern with a text in the place of each Remembered node.
    RegexNode Complete(const std::u16string& remembered) const;
    bool IsComplete() const;

    Kind GetKind() const { return kind; }
    const std::u16string& GetText() const { return text; }
    CaseSensitivity GetCaseSensitivity() const { return caseSensitivity; }
    const CharClass& Characters() const { return characters; }
    int32_t GroupNumber() const { return minimum; }
    int32_t Minimum() const { return minimum; }
    int32_t Maximum() const { return maximum; }
    const std::vector<RegexNode>& Children() const { return children; }
    const RegexNode& Child() const { return children.front(); }

private:
    static RegexNode Parent(Kind kind, RegexNode child);
    static RegexNode Parent(Kind kind, std::vector<RegexNode> children);
    /// Takes in the text node that follows this one, unless their case rules differ.
    bool AppendText(const RegexNode& next);

    Kind kind;
    CaseSensitivity caseSensitivity = CaseSensitivity::Sensitive;
    std::u16string text;
    CharClass characters;
    int32_t minimum = 0;
    int32_t maximum = 0;
    // The longest way down to a leaf, and the nodes on all ways.
    int32_t height = 1;
    int32_t size = 1;
    std::vector<RegexNode> children;
};

/// The patterns that others name as {Key}. The answer is null when there is none of that name; a macro that is just being
/// read has none yet, so that one which names itself is an error and not an endless loop.
class IRegexMacroMap {
public:
    virtual ~IRegexMacroMap() = default;
    virtual const RegexNode* GetRegexNodeForMacro(std::u16string_view key) const = 0;
};

}  // namespace veltramond::text
