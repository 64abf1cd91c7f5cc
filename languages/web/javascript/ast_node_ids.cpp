/*
 * Gives each JavaScript node id its key, spelled as in the list macro, and a readable description
 * made from that key.
 */
#include "languages/web/javascript/ast_node_ids.h"

#include <iterator>
#include <string>
#include <vector>

namespace veltramond::languages::javascript {

std::u16string_view JavaScriptAstNodeId::GetKey(int32_t id) const {
#define JAVASCRIPT_AST_NODE_KEY(name) u"" #name,
    // Found by the distance from MinId, so the list must follow the ids in order, without gaps.
    static constexpr std::u16string_view Keys[] = {JAVASCRIPT_AST_NODES(JAVASCRIPT_AST_NODE_KEY)};
#undef JAVASCRIPT_AST_NODE_KEY
    return ContainsId(id) ? Keys[id - MinId()] : std::u16string_view();
}

std::u16string_view JavaScriptAstNodeId::GetDescription(int32_t id) const {
    // Built on the first call and kept, so the returned views stay valid.
    static const auto descriptions = [this] {
        std::vector<std::u16string> result;
        for (int32_t each = MinId(); each <= MaxId(); ++each) {
            std::u16string& text = result.emplace_back();
            for (char16_t letter : GetKey(each)) {
                // A capital or a digit begins a word: BinaryExpression becomes "Binary
                // expression". Setting the bit 0x20 leaves digits as they are.
                bool beginsWord = !text.empty() && letter < u'a';
                if (beginsWord) text += u' ';
                text += beginsWord ? char16_t(letter | 0x20) : letter;
            }
        }
        return result;
    }();
    return ContainsId(id) ? std::u16string_view(descriptions[size_t(id - MinId())]) : std::u16string_view();
}

}  // namespace veltramond::languages::javascript
