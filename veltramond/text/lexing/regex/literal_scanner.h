#pragma once

#include "veltramond/text/lexing/regex/match_type.h"

#include <array>
#include <cstddef>
#include <string>
#include <string_view>

namespace veltramond::text {

/// Literal text of a pattern. It is in upper case when letter case is simply ignored.
struct RegexText {
    std::u16string characters;
    CaseSensitivity caseSensitivity = CaseSensitivity::Sensitive;

    friend bool operator==(const RegexText&, const RegexText&) = default;
};

/// Runs through a text for places where a given word may begin. It compares only the first and the last character of the
/// word, many places at once.
class LiteralScanner {
public:
    LiteralScanner() = default;
    explicit LiteralScanner(const RegexText& word);

    /// Whether there is a word to look for.
    explicit operator bool() const { return distance != None; }
    /// The first place from an index on, or the size of the text. At the end of the text, where the word would reach over
    /// it, only the first character decides.
    size_t Find(std::u16string_view text, size_t from) const;

private:
    // One spelling of a letter, two, or (rarely) up to four.
    static constexpr size_t MostVariants = 4;
    using Letter = std::array<char16_t, MostVariants>;
    static constexpr size_t None = static_cast<size_t>(-1);

    template <size_t Variants>
    size_t FindWith(std::u16string_view text, size_t from) const;

    Letter first{};
    Letter last{};
    size_t variants = 1;
    /// From the first to the last character.
    size_t distance = None;
};

}  // namespace veltramond::text
