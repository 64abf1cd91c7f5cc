/*
 * Turns VB token and lexical state ids into words for a reader, and neutral names of modifiers
 * into VB keywords. Directives and some lexical states have fixed texts, while other descriptions
 * come from the key of the id. It also tells which keywords name built-in types.
 */
#include "languages/dotnet/vb/token_ids.h"

#include <algorithm>

namespace veltramond::languages::vb {

std::u16string_view VBTokenId::GetDescription(int32_t id) const {
    // Indexed by the distance from PreprocessorDirectiveKeywordConst, so the order must match that
    // of the ids, and an id that counts as a preprocessor keyword needs an entry here.
    static constexpr std::u16string_view Directives[] = {
        u"#Const",  u"#Disable Warning", u"#Enable Warning",     u"#If",     u"#ElseIf",     u"#Else",
        u"#End If", u"#ExternalSource",  u"#End ExternalSource", u"#Region", u"#End Region", u"#ExternalChecksum",
    };
    constexpr std::u16string_view Prefix = u"Keyword";
    std::u16string_view key = GetKey(id);
    if (IsPreprocessorKeywordClassificationType(id)) return Directives[id - PreprocessorDirectiveKeywordConst];
    // A key KeywordBoolean gives Boolean; keys of tokens that are no keywords stay whole.
    return IsKeywordClassificationType(id) ? key.substr(key.find(Prefix) + Prefix.size()) : key;
}

bool VBTokenId::IsNativeType(int32_t id) {
    switch (id) {
        case KeywordBoolean:
        case KeywordByte:
        case KeywordChar:
        case KeywordDate:
        case KeywordDecimal:
        case KeywordDouble:
        case KeywordInteger:
        case KeywordLong:
        case KeywordObject:
        case KeywordSByte:
        case KeywordShort:
        case KeywordSingle:
        case KeywordString:
        case KeywordUInteger:
        case KeywordULong:
        case KeywordUShort:
            return true;
        default:
            return false;
    }
}

std::u16string_view VBTokenId::GetKeywordForModifier(std::u16string_view modifierName, bool isType) {
    struct Word {
        std::u16string_view modifierName, forMember, forType;
    };
    // Abstract and Final are the two that depend on the target: Abstract is MustInherit on a type
    // and MustOverride on a member.
    static constexpr Word Words[] = {
        {u"Abstract", u"MustOverride", u"MustInherit"},
        {u"Assembly", u"Friend", u"Friend"},
        {u"Family", u"Protected", u"Protected"},
        {u"Final", u"NotOverridable", u"NotInheritable"},
        {u"New", u"Shadows", u"Shadows"},
        {u"Override", u"Overrides", u"Overrides"},
        {u"Static", u"Shared", u"Shared"},
        {u"Virtual", u"Overridable", u"Overridable"},
    };
    const auto* word = std::ranges::find(Words, modifierName, &Word::modifierName);
    // A name without an entry comes back as the caller's own view, so the result must not outlive
    // that text.
    if (word == std::end(Words)) return modifierName;
    return isType ? word->forType : word->forMember;
}

std::u16string_view VBLexicalStateId::GetDescription(int32_t id) const {
    switch (id) {
        case ImportsStatement:
            return u"Imports Statement";
        case XmlNamespaceImportsClause:
            return u"XML Namespace Imports Clause";
        case DocumentationComment:
            return u"Documentation Comment";
        case PreprocessorDirective:
            return u"Preprocessor Directive";
        default:
            return GetKey(id);
    }
}

}  // namespace veltramond::languages::vb
