/*
 * Helps lexers that read letter by letter: two functions consume a character only if it matches,
 * and a table finds the token id of a keyword. The table is filled once from the id provider and
 * then only read.
 */
#include "veltramond/languages/shared/scanning.h"

#include "veltramond/text/lexing/lexers/id_provider.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>

namespace veltramond::languages {

bool ReadIf(text::ITextBufferReader& reader, char16_t character) {
    if (reader.Peek() != character) return false;
    reader.Read();
    return true;
}

// Setting bit 0x20 makes 'K' (0x4B) into 'k' (0x6B). Only a small letter may be passed, since
// other signs fall together too: '[' becomes '{'.
bool ReadIfLetter(text::ITextBufferReader& reader, char16_t lowerCaseLetter) {
    if ((reader.Peek() | 0x20) != lowerCaseLetter) return false;
    reader.Read();
    return true;
}

KeywordTable::KeywordTable(const text::ITokenIdProvider& ids, bool (*isKeyword)(int32_t id), Spelling spelling)
    : spelling(spelling) {
    for (int32_t id = ids.MinId(); id <= ids.MaxId(); ++id) {
        if (!isKeyword(id)) continue;
        std::u16string word(ids.GetDescription(id));
        if (spelling != Spelling::AsDescribed)
            for (char16_t& letter : word) letter |= 0x20;
        // A keyword needs at least two characters, because PlaceOf reads the second.
        keywords[PlaceOf(word)].push_back({word, id});
    }
}

/// Three letters and the length tell nearly all words apart from keywords.
size_t KeywordTable::PlaceOf(std::u16string_view word) {
    // Both "if" and "IF" give 735 + 306 + 1734 + 2 = 2777, and so place 217. Words that share a
    // place are told apart in Find.
    return ((word[0] | 0x20u) * 7u + (word[1] | 0x20u) * 3u + (word.back() | 0x20u) * 17u + word.size()) % 512;
}

int32_t KeywordTable::Find(std::u16string_view word, int32_t otherwise) const {
    if (word.size() < 2) return otherwise;
    auto isSame = [](char16_t left, char16_t right) { return left == char16_t(right | 0x20); };
    for (const Keyword& keyword : keywords[PlaceOf(word)])
        if (spelling == Spelling::AnyCase ? std::ranges::equal(keyword.word, word, isSame) : keyword.word == word)
            return keyword.id;
    return otherwise;
}

}  // namespace veltramond::languages
