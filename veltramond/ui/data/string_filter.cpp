/*
 * Decides whether a text passes a filter, and finds the parts of it to highlight. Both
 * FilterByString and GetCaptures search through Find, except that captures of a regular expression
 * come from its groups. Negation stays out of the search: the operation is reduced to its positive
 * form, and the result is turned round at the end. The last expression is kept between calls,
 * because the same pattern is asked for again with each item.
 */
#include "veltramond/ui/data/string_filter.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

namespace veltramond::ui {

using base::RegularExpression;
using base::TextMatch;
using enum StringFilterOperation;

// --- StringFilterCapture

const Type& StringFilterCapture::StaticType() {
    static const Type type(u"StringFilterCapture");
    return type;
}

DEFINE_ATTACHED_PROPERTY(StringFilterCapture, Captures, {}, platform::Affects::Descendants)

std::u16string StringFilterCapture::ToString() const {
    return base::FormatComposite(u"{{Index={0},Length={1}}}", {index, length}, base::Culture::Invariant());
}

// --- StringFilterBase

DEFINE_PROPERTY(StringFilterBase, Operation, Contains)
DEFINE_PROPERTY(StringFilterBase, RegexOptions, base::RegexOptions::None)
DEFINE_PROPERTY(StringFilterBase, StringComparison, base::StringComparison::CurrentCultureIgnoreCase)
DEFINE_PROPERTY(StringFilterBase, Value, std::nullopt)

static bool IsNegated(StringFilterOperation operation) {
    return static_cast<int>(operation) % 2 == 1;
}

// Clears the lowest bit, which is the one that negates: NotEndsWith is 5 and becomes 4, EndsWith.
// The numbers of the enumeration must keep these pairs of even and odd.
static StringFilterOperation WithoutNot(StringFilterOperation operation) {
    return static_cast<StringFilterOperation>(static_cast<int>(operation) & ~1);
}

bool StringFilterBase::FilterByString(Text source, Text test) const {
    auto operation = WithoutNot(Operation());
    bool passes;
    if (source && test) {
        passes = Find(operation, *source, *test).has_value();
    } else if (operation == Equals) {
        passes = !source && !test;
    } else {
        // Reached when one or both are missing. A text without a test passes, except for an
        // expression; without a text nothing does.
        passes = source && operation != RegexMatch;
    }
    // The negation covers the missing and the broken cases too: a missing text fails Contains and
    // so passes NotContains, and a halfway typed expression lets every text pass NotRegexMatch.
    return passes != IsNegated(Operation());
}

std::optional<TextMatch> StringFilterBase::Find(StringFilterOperation operation, std::u16string_view source,
                                                std::u16string_view test) const {
    switch (operation) {
        case Contains:
            return base::FindText(source, test, StringComparison());
        case StartsWith:
            return base::FindPrefix(source, test, StringComparison());
        case EndsWith:
            return base::FindSuffix(source, test, StringComparison());
        case Equals:
            if (!base::EqualsText(source, test, StringComparison())) return std::nullopt;
            return TextMatch{0, static_cast<int>(source.size())};
        default: {
            const auto* pattern = Expression(test);
            // The empty match says only that there is one. GetCaptures asks the expression itself
            // for positions and does not come here for RegexMatch.
            return pattern && pattern->IsMatch(source) ? std::optional(TextMatch()) : std::nullopt;
        }
    }
}

const RegularExpression* StringFilterBase::Expression(std::u16string_view pattern) const {
    auto options = RegexOptions();
    bool ignoresCase = StringComparison() == base::StringComparison::CurrentCultureIgnoreCase ||
                       StringComparison() == base::StringComparison::OrdinalIgnoreCase;
    if (ignoresCase) options = options | base::RegexOptions::IgnoreCase;
    // Pattern and options are stored before the attempt, so that a broken pattern is remembered as
    // well and not compiled again for each item. The pointer returned holds until a call with
    // another pattern or other options.
    if (expressionPattern != pattern || expressionOptions != options) {
        expressionPattern = pattern;
        expressionOptions = options;
        try {
            expression.emplace(pattern, options);
        } catch (const base::ArgumentException&) {
            expression.reset();  // somebody is still typing it
        }
    }
    return expression ? &*expression : nullptr;
}

std::vector<StringFilterCapture> StringFilterBase::GetCaptures(Text source, Text test) const {
    // A negated operation passes where nothing was found, so it has no part to show.
    if (!source || source->empty() || !test || test->empty() || IsNegated(Operation())) return {};
    if (Operation() != RegexMatch) {
        auto match = Find(Operation(), *source, *test);
        if (!match) return {};
        return {{match->index, match->length}};
    }
    const auto* pattern = Expression(*test);
    auto groups = pattern ? pattern->Match(*source) : std::nullopt;
    std::vector<StringFilterCapture> captures;
    if (!groups) return captures;
    for (const auto& group : *groups) {
        // A group that took no part still gets an entry, 0 and 0, so that positions in the list
        // stay the numbers of the groups. For "(a)|(b)" in "b" the list is the whole match, an
        // empty entry and then the "b".
        captures.push_back(group ? StringFilterCapture{group->index, group->length} : StringFilterCapture());
    }
    return captures;
}

}  // namespace veltramond::ui
