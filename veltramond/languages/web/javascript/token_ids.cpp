/*
 * Cuts a keyword's key behind "Keyword", so ReservedKeywordClass gives "Class" and KeywordBreak
 * gives "Break"; other keys stay whole.
 */
#include "veltramond/languages/web/javascript/token_ids.h"

namespace veltramond::languages::javascript {

std::u16string_view JavaScriptTokenId::GetDescription(int32_t id) const {
    constexpr std::u16string_view Prefix = u"Keyword";
    std::u16string_view key = GetKey(id);
    return IsKeywordClassificationType(id) ? key.substr(key.find(Prefix) + Prefix.size()) : key;
}

}  // namespace veltramond::languages::javascript
