#pragma once

#include <string_view>

namespace veltramond::text {

/// Reads the characters of a pattern one by one and resolves backslash escapes.
class PatternReader {
public:
    enum class Spelling {
        Plain,
        /// Behind a backslash, where it may mean something of its own.
        Escaped,
        /// Given by its code: always the character itself.
        Code,
    };
    struct Character {
        char16_t unit;
        Spelling spelling;

        bool IsPlain(char16_t other) const { return spelling == Spelling::Plain && unit == other; }
    };

    explicit PatternReader(std::u16string_view pattern) : pattern(pattern) {}

    bool IsAtEnd() const { return position >= pattern.size(); }
    /// The next character as it is written, or U+0000 at the end.
    char16_t Peek() const { return IsAtEnd() ? u'\0' : pattern[position]; }
    char16_t Pop() { return pattern[position++]; }
    /// Reads the next character if it is this one.
    bool Accept(char16_t unit);
    /// Reads a character, with its escape if it has one.
    Character Read();

private:
    char16_t ReadHexadecimal(size_t digits);
    bool IsOctalCode() const;

    std::u16string_view pattern;
    size_t position = 0;
};

}  // namespace veltramond::text
