#include "veltramond/base/regular_expression.h"

#include "veltramond/base/errors.h"

#include <unicode/uregex.h>

namespace veltramond::base {
namespace {

// In steps of ICU's engine, some milliseconds each: a pattern that runs longer than half a second is a mistake.
constexpr int32_t TimeLimit = 200;

uint32_t FlagsOf(RegexOptions options) {
    uint32_t flags = 0;
    if (Has(options, RegexOptions::IgnoreCase)) flags |= UREGEX_CASE_INSENSITIVE;
    if (Has(options, RegexOptions::Multiline)) flags |= UREGEX_MULTILINE;
    if (Has(options, RegexOptions::Singleline)) flags |= UREGEX_DOTALL;
    if (Has(options, RegexOptions::IgnorePatternWhitespace)) flags |= UREGEX_COMMENTS;
    return flags;
}

}  // namespace

RegularExpression::RegularExpression(std::u16string_view pattern, RegexOptions options) {
    // ICU takes no empty pattern.
    if (pattern.empty()) pattern = u"(?:)";
    UErrorCode status = U_ZERO_ERROR;
    expression.reset(uregex_open(pattern.data(), int32_t(pattern.size()), FlagsOf(options), nullptr, &status));
    if (U_FAILURE(status)) throw ArgumentException(u"pattern", u"The regular expression is not valid.");
    uregex_setTimeLimit(expression.get(), TimeLimit, &status);
}

RegularExpression::~RegularExpression() = default;
RegularExpression::RegularExpression(RegularExpression&&) noexcept = default;
RegularExpression& RegularExpression::operator=(RegularExpression&&) noexcept = default;

void RegularExpression::Close::operator()(URegularExpression* expression) const {
    uregex_close(expression);
}

bool RegularExpression::Find(std::u16string_view text) const {
    UErrorCode status = U_ZERO_ERROR;
    // An empty view may point nowhere.
    uregex_setText(expression.get(), text.empty() ? u"" : text.data(), int32_t(text.size()), &status);
    return uregex_find(expression.get(), 0, &status) && U_SUCCESS(status);
}

bool RegularExpression::IsMatch(std::u16string_view text) const {
    return Find(text);
}

std::optional<std::vector<std::optional<TextMatch>>> RegularExpression::Match(std::u16string_view text) const {
    if (!Find(text)) return std::nullopt;
    UErrorCode status = U_ZERO_ERROR;
    std::vector<std::optional<TextMatch>> groups;
    for (int32_t group = 0; group <= uregex_groupCount(expression.get(), &status); ++group) {
        int start = uregex_start(expression.get(), group, &status);
        int end = uregex_end(expression.get(), group, &status);
        groups.push_back(start < 0 ? std::nullopt : std::optional(TextMatch{start, end - start}));
    }
    return groups;
}

}  // namespace veltramond::base
