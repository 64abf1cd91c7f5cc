#pragma once

#include "veltramond/base/text_comparison.h"

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

struct URegularExpression;

namespace veltramond::base {

enum class RegexOptions {
    None = 0,
    IgnoreCase = 1,
    Multiline = 2,    // "^" and "$" match at each line
    Singleline = 16,  // "." matches line breaks too
    IgnorePatternWhitespace = 32,
};
constexpr RegexOptions operator|(RegexOptions left, RegexOptions right) {
    return static_cast<RegexOptions>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr bool Has(RegexOptions set, RegexOptions any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

/// A pattern that somebody typed or a program wrote, for short texts. (The lexers and the search in documents have an engine
/// of their own.) Not for two threads at once.
class RegularExpression {
public:
    /// A bad pattern is an ArgumentException.
    explicit RegularExpression(std::u16string_view pattern, RegexOptions options = RegexOptions::None);
    ~RegularExpression();
    RegularExpression(RegularExpression&&) noexcept;
    RegularExpression& operator=(RegularExpression&&) noexcept;

    /// The first match: the whole, then each group; a group that took no part is absent. None without a match, and when the
    /// pattern takes far too long.
    std::optional<std::vector<std::optional<TextMatch>>> Match(std::u16string_view text) const;
    bool IsMatch(std::u16string_view text) const;

private:
    bool Find(std::u16string_view text) const;

    struct Close {
        void operator()(URegularExpression* expression) const;
    };
    std::unique_ptr<URegularExpression, Close> expression;
};

}  // namespace veltramond::base

FLAGS(veltramond::base::RegexOptions, u"RegexOptions", {u"None", 0}, {u"IgnoreCase", 1}, {u"Multiline", 2},
      {u"Singleline", 16}, {u"IgnorePatternWhitespace", 32})
