/*
 * Answers questions about a pattern's tree by recursion, before instructions are written for it.
 * ExpectationOf works from the end of the pattern to its start, handing what follows to the node
 * before it. SingleCharacterOf sharpens negative look-aheads there, and CanMatchEmpty lets
 * LeadingTextOf pass over children that read nothing. In doubt the answers say less: an
 * expectation may allow too much, and an uncertain class or text is not given at all.
 */
#include "veltramond/text/lexing/regex/regex_analysis.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/regex/case_variants.h"

#include <algorithm>

namespace veltramond::text {
namespace {

using Kind = RegexNode::Kind;

// The text must not be empty. When case is ignored, the other spellings count too, or a match that
// begins with one of them would be ruled out.
CharClass FirstCharacterOf(const RegexNode& text) {
    char16_t first = text.GetText().front();
    return text.GetCaseSensitivity() == CaseSensitivity::Sensitive ? CharClass(first) : CharClass(CaseVariants(first));
}

RegexExpectation ExpectationOfLoop(const RegexNode& loop, const RegexExpectation& rest) {
    if (loop.Maximum() == 0) return rest;
    RegexExpectation expectation = ExpectationOf(loop.Child(), rest);
    // With no pass required, what follows may come at once: a?b expects a or b.
    if (loop.Minimum() == 0) expectation |= rest;
    return expectation;
}

/// A negative look-ahead says something only when it is about a single character.
RegexExpectation ExpectationOfNegativeLookAhead(const RegexNode& look, const RegexExpectation& rest) {
    RegexExpectation expectation = rest;
    // The look also holds at the end of the text, hence true. (?!a) rules out an a, but (?!ab)
    // does not, as the a may come before something else.
    if (auto character = SingleCharacterOf(look.Child()))
        expectation &= {CharFilter::OfFirstUnits(character->Complement()), true};
    return expectation;
}

RegexExpectation Both(RegexExpectation left, const RegexExpectation& right) {
    return left &= right;
}

}  // namespace

// Whether the node can match without reading anything. Tests of the place and look-arounds count
// as empty although they may fail.
bool CanMatchEmpty(const RegexNode& node) {
    switch (node.GetKind()) {
        case Kind::Text:
        case Kind::CharClass:
            return false;
        case Kind::Concatenation:
            return std::all_of(node.Children().begin(), node.Children().end(), CanMatchEmpty);
        case Kind::Alternation:
            return std::any_of(node.Children().begin(), node.Children().end(), CanMatchEmpty);
        case Kind::CapturingGroup:
            return CanMatchEmpty(node.Child());
        case Kind::Quantifier:
            return node.Minimum() == 0 || CanMatchEmpty(node.Child());
        default:
            return true;
    }
}

RegexExpectation ExpectationOf(const RegexNode& node, const RegexExpectation& rest) {
    switch (node.GetKind()) {
        case Kind::Text:
            return {CharFilter(FirstCharacterOf(node)), false};
        case Kind::CharClass:
            return {CharFilter::OfFirstUnits(node.Characters()), false};
        case Kind::DocumentEnd:
            // No character will do here, just the end of the text, and the rest has to agree with
            // that.
            return Both({CharFilter(), true}, rest);
        case Kind::LineEnd:
            return Both({CharFilter(CharClass::LineTerminator()), true}, rest);
        case Kind::Concatenation: {
            // For a?b, the b first gives {b}, and a? then makes it {a, b}.
            RegexExpectation result = rest;
            for (auto child = node.Children().rbegin(); child != node.Children().rend(); ++child)
                result = ExpectationOf(*child, result);
            return result;
        }
        case Kind::Alternation: {
            RegexExpectation result;
            for (const RegexNode& alternative : node.Children()) result |= ExpectationOf(alternative, rest);
            return result;
        }
        case Kind::CapturingGroup:
            return ExpectationOf(node.Child(), rest);
        case Kind::PositiveLookAhead:
            // The look reads nothing, so its child and the rest are about the same character:
            // (?=\d)[5-9a-f] leaves 5 to 9. Behind the child anything may come.
            return Both(ExpectationOf(node.Child(), RegexExpectation::Anything()), rest);
        case Kind::NegativeLookAhead:
            return ExpectationOfNegativeLookAhead(node, rest);
        case Kind::Quantifier:
            return ExpectationOfLoop(node, rest);
        default:
            // Tests of the start, of word boundaries and of the text behind are taken to say
            // nothing about the next character.
            return rest;
    }
}

std::optional<CharClass> SingleCharacterOf(const RegexNode& node) {
    switch (node.GetKind()) {
        case Kind::CharClass:
            return node.Characters();
        case Kind::Text:
            // Auto-correction must tell whether the case differed, which a class cannot do. A
            // single letter that merely ignores case becomes a class such as [aA].
            if (node.GetText().size() > 1 || node.GetCaseSensitivity() == CaseSensitivity::AutoCorrect) return std::nullopt;
            return FirstCharacterOf(node);
        case Kind::Alternation: {
            CharClass result;
            for (const RegexNode& alternative : node.Children()) {
                auto character = SingleCharacterOf(alternative);
                if (!character) return std::nullopt;
                // What such a class leaves of the characters that take two units can only be written negated.
                bool isExact = !character->HasPairs() && !character->HasCategorySpecification();
                if (character->IsNegated() && !isExact) return std::nullopt;
                result.AddRange(*character);
            }
            return result;
        }
        default:
            // This includes a capturing group around a single character, since a class could not
            // record what the group captured.
            return std::nullopt;
    }
}

// Gives "cat" for \bcat\d and "ab" for (?:ab)+, but nothing for a?cat, which may also begin with
// an a.
RegexText LeadingTextOf(const RegexNode& node) {
    switch (node.GetKind()) {
        case Kind::Text:
            return {node.GetText(), node.GetCaseSensitivity()};
        case Kind::CapturingGroup:
            return LeadingTextOf(node.Child());
        case Kind::Quantifier:
            return node.Minimum() > 0 ? LeadingTextOf(node.Child()) : RegexText();
        case Kind::Concatenation:
            for (const RegexNode& child : node.Children()) {
                if (!CanMatchEmpty(child)) return LeadingTextOf(child);
                // Tests of the place read nothing; anything else that may be empty may also come before the text.
                if (child.GetKind() == Kind::Quantifier || child.GetKind() == Kind::Alternation ||
                    child.GetKind() == Kind::CapturingGroup)
                    return {};
            }
            return {};
        default:
            return {};
    }
}

}  // namespace veltramond::text
