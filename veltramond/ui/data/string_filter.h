#pragma once

#include "veltramond/base/regular_expression.h"
#include "veltramond/ui/data/data_filter.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::ui {

/// A part of a text that a filter found. Controls attach those of an item to its element, which highlights them.
struct StringFilterCapture {
    int index = 0;
    int length = 0;

    std::u16string ToString() const;
    bool operator==(const StringFilterCapture&) const = default;

    static const Type& StaticType();
    ATTACHED_PROPERTY(std::vector<StringFilterCapture>, Captures)
};

/// Each second one negates the one before.
enum class StringFilterOperation {
    Contains = 0,
    NotContains = 1,
    StartsWith = 2,
    NotStartsWith = 3,
    EndsWith = 4,
    NotEndsWith = 5,
    Equals = 6,
    NotEquals = 7,
    RegexMatch = 8,
    NotRegexMatch = 9,
};

/// For filters that look at a text of their items. They test it with Value, or with what somebody types.
class StringFilterBase : public DataFilterBase {
    CLASS(StringFilterBase, DataFilterBase)
public:
    using Text = std::optional<std::u16string_view>;

    PROPERTY(StringFilterOperation, Operation)
    PROPERTY(base::RegexOptions, RegexOptions)
    PROPERTY(base::StringComparison, StringComparison)
    PROPERTY(std::optional<std::u16string>, Value)
    using DependencyObject::SetValue;

    /// Where the filter found the test in a text; for a regular expression the whole match and then its groups. Nothing
    /// where it looked for something that is not there, and nothing while an expression is typed halfway.
    virtual std::vector<StringFilterCapture> GetCaptures(Text source, Text test) const;

protected:
    /// Everything contains a missing test, a missing text contains nothing. A broken expression matches nothing.
    virtual bool FilterByString(Text source, Text test) const;

private:
    std::optional<base::TextMatch> Find(StringFilterOperation operation, std::u16string_view source,
                                        std::u16string_view test) const;
    /// Null for a pattern that is none.
    const base::RegularExpression* Expression(std::u16string_view pattern) const;

    // The last one, since lists ask about all their items with the same.
    mutable std::optional<base::RegularExpression> expression;
    mutable std::optional<std::u16string> expressionPattern;
    mutable base::RegexOptions expressionOptions{};
};

}  // namespace veltramond::ui

VALUE_TYPE(std::vector<veltramond::ui::StringFilterCapture>, u"StringFilterCaptures")
ENUMERATION(veltramond::ui::StringFilterOperation, u"StringFilterOperation", {u"Contains", 0}, {u"NotContains", 1},
            {u"StartsWith", 2}, {u"NotStartsWith", 3}, {u"EndsWith", 4}, {u"NotEndsWith", 5}, {u"Equals", 6},
            {u"NotEquals", 7}, {u"RegexMatch", 8}, {u"NotRegexMatch", 9})
