/*
 * Turns numeric ids and modifier names into readable words. A description starts from the key of
 * an id, which is cut for keywords and replaced by spaced text for two lexical states. The
 * modifier lookup works on names alone and needs no id.
 */
#include "veltramond/languages/dotnet/csharp/token_ids.h"

#include "veltramond/base/unicode.h"

namespace veltramond::languages::csharp {

std::u16string_view CSharpTokenId::GetDescription(int32_t id) const {
    constexpr std::u16string_view Prefix = u"Keyword";
    std::u16string_view key = GetKey(id);
    // `ContextualKeywordAsync` has the prefix at index 10, so the cut at 10 + 7 leaves "Async".
    // The check comes first because `find` must succeed. `PreprocessorDirectiveKeywordIf` is no
    // keyword by that check and keeps its whole key.
    return IsKeywordClassificationType(id) ? key.substr(key.find(Prefix) + Prefix.size()) : key;
}

bool CSharpTokenId::IsNativeType(int32_t id) {
    switch (id) {
        case KeywordBool:
        case KeywordByte:
        case KeywordChar:
        case KeywordDecimal:
        case KeywordDouble:
        case KeywordDynamic:
        case KeywordFloat:
        case KeywordInt:
        case KeywordLong:
        case KeywordObject:
        case KeywordSByte:
        case KeywordShort:
        case KeywordString:
        case KeywordUInt:
        case KeywordULong:
        case KeywordUShort:
        case KeywordVoid:
        case ContextualKeywordNInt:
        case ContextualKeywordNUInt:
            return true;
        default:
            return false;
    }
}

std::u16string CSharpTokenId::GetKeywordForModifier(std::u16string_view modifierName) {
    if (modifierName == u"Assembly") return u"internal";
    if (modifierName == u"ByRef") return u"ref";
    if (modifierName == u"External") return u"extern";
    if (modifierName == u"Family") return u"protected";
    if (modifierName == u"Final") return u"sealed";
    // Only names that differ from their keyword need a line above: "Static" becomes `static` here.
    return base::ToLower(modifierName);
}

std::u16string_view CSharpLexicalStateId::GetDescription(int32_t id) const {
    switch (id) {
        case DocumentationComment:
            return u"Documentation Comment";
        case PreprocessorDirective:
            return u"Preprocessor Directive";
        default:
            return GetKey(id);
    }
}

}  // namespace veltramond::languages::csharp
