/*
 * Finds the key of a token id in a table made from the token list, offset by the smallest id;
 * others get an empty view.
 */
#include "languages/web/xml/token_ids.h"

namespace veltramond::languages::xml {

std::u16string_view XmlTokenId::GetKey(int32_t id) const {
#define XML_TOKEN_KEY(name) u"" #name,
    static constexpr std::u16string_view Keys[] = {XML_TOKENS(XML_TOKEN_KEY)};
#undef XML_TOKEN_KEY
    return id >= MinId() && id <= MaxId() ? Keys[id - MinId()] : std::u16string_view();
}

}  // namespace veltramond::languages::xml
