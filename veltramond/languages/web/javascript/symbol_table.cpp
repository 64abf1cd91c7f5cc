/*
 * Goes through the tokens once and turns the names among them into a list of symbols with usage
 * counts. A map from each name to its index in the list finds repeated names, while the list keeps
 * the order of first use.
 */
#include "veltramond/languages/web/javascript/symbol_table.h"

#include "veltramond/text/model/text_buffer_reader.h"

#include <string_view>
#include <unordered_map>

namespace veltramond::languages::javascript {

std::vector<JavaScriptSymbol> CountSymbols(text::ITextBufferReader& reader, const ScriptTokenList& tokens) {
    std::vector<JavaScriptSymbol> symbols;
    std::unordered_map<std::u16string, size_t> indices;
    std::u16string name;
    for (size_t i = 0; i < tokens.size(); ++i) {
        const auto& token = tokens[i];
        // The role decides and not the id, so a keyword that serves as a name here is counted too.
        bool isName = token.role == JavaScriptTokenId::Identifier || token.role == JavaScriptTokenId::PrivateName ||
                      token.role == ScriptRole::Label || token.role == ScriptRole::ArrowParameter;
        if (!isName) continue;
        reader.SetOffset(token.startOffset);
        auto run = reader.PeekRun();
        if (run.size() >= size_t(token.length)) {
            name.assign(run.substr(0, size_t(token.length)));
        } else {
            name = reader.GetSubstring(token.startOffset, token.length);
        }
        // The size before the push is the index that a new name will get. For `a`, `b`, `a` the
        // indices are 0 and 1, and the third token raises the count at 0 to 2.
        auto [place, isNew] = indices.try_emplace(name, symbols.size());
        if (isNew) {
            symbols.push_back({name});
        } else {
            ++symbols[place->second].usageCount;
        }
    }
    return symbols;
}

}  // namespace veltramond::languages::javascript
