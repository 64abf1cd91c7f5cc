/*
 * Looks up the name of a token id in a table that must stand in id order from MinId(); ids outside
 * the range give an empty view.
 */
#include "languages/web/javascript/token_ids.h"

namespace veltramond::languages::javascript {

std::u16string_view JavaScriptTokenId::GetKey(int32_t id) const {
#define JAVASCRIPT_TOKEN_KEY(name) u"" #name,
    static constexpr std::u16string_view Keys[] = {JAVASCRIPT_TOKENS(JAVASCRIPT_TOKEN_KEY)};
#undef JAVASCRIPT_TOKEN_KEY
    return id >= MinId() && id <= MaxId() ? Keys[id - MinId()] : std::u16string_view();
}

}  // namespace veltramond::languages::javascript
