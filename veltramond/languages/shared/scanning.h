#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace veltramond::text {
class ITextBufferReader;
class ITokenIdProvider;
}  // namespace veltramond::text

/// What lexers that read their texts letter by letter have in common.
namespace veltramond::languages {

/// Reads on when that character comes next.
bool ReadIf(text::ITextBufferReader& reader, char16_t character);
/// The same for a letter in either case.
bool ReadIfLetter(text::ITextBufferReader& reader, char16_t lowerCaseLetter);

/// Reads the second character of a longer sign. Answers the token of that sign, or the other one.
inline int32_t ReadLongerSign(text::ITextBufferReader& reader, std::initializer_list<std::pair<char16_t, int32_t>> longer,
                              int32_t otherwise) {
    for (auto [second, id] : longer)
        if (ReadIf(reader, second)) return id;
    return otherwise;
}

/// The keywords of a language and their tokens.
class KeywordTable {
public:
    /// How a word is written. The provider describes keywords with capital letters, such as "TypeOf".
    enum class Spelling { SmallLetters, AsDescribed, AnyCase };

    KeywordTable(const text::ITokenIdProvider& ids, bool (*isKeyword)(int32_t id), Spelling spelling);

    /// The id of the word, or the other one.
    int32_t Find(std::u16string_view word, int32_t otherwise) const;

private:
    struct Keyword {
        std::u16string word;
        int32_t id;
    };
    static size_t PlaceOf(std::u16string_view word);

    Spelling spelling;
    std::array<std::vector<Keyword>, 512> keywords;
};

}  // namespace veltramond::languages
