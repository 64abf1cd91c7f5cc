/*
 * Turns the keys of node ids into readable descriptions, built together on the first request for a
 * valid id; other ids get an empty view.
 */
#include "veltramond/text/parsing/ast_node_id_provider.h"

namespace veltramond::text::parsing {

// Each capital A to Z after the first character starts a lower-case word: "IfStatement" gives "If
// statement", but "ABTest" gives "A b test".
static std::u16string ToWords(std::u16string_view key) {
    std::u16string text;
    for (char16_t letter : key) {
        bool beginsWord = !text.empty() && letter >= u'A' && letter <= u'Z';
        if (beginsWord) text += u' ';
        text += beginsWord ? char16_t(letter | 0x20) : letter;
    }
    return text;
}

std::u16string_view AstNodeIdProviderBase::GetDescription(int32_t id) const {
    if (!ContainsId(id)) return {};
    // Runs once however many threads ask. The list never changes afterwards, so views into it stay
    // valid.
    std::call_once(hasDescriptions, [this] {
        for (int32_t each = MinId(); each <= MaxId(); ++each) descriptions.push_back(ToWords(GetKey(each)));
    });
    return descriptions[size_t(id - MinId())];
}

}  // namespace veltramond::text::parsing
