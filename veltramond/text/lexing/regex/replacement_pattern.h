#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {

/// The text that replaces a match. In it $& or $0 stands for the match, $1 to $9 for what a group matched and $$ for a
/// dollar sign; backslash escapes are those of patterns. Group numbers hold no 0, so $10 is group 1 and a 0.
class ReplacementPattern {
public:
    /// An unknown substitution is an InvalidRegexPatternException.
    explicit ReplacementPattern(std::u16string_view pattern);

    /// Asks for the text of each group that it names; group 0 is the match.
    std::u16string Expand(const std::function<std::u16string(int32_t group)>& textOfGroup) const;

private:
    struct Part {
        std::u16string text;
        /// The group that follows the text, or NoGroup.
        int32_t group;
    };
    static constexpr int32_t NoGroup = -1;

    std::vector<Part> parts;
};

}  // namespace veltramond::text
