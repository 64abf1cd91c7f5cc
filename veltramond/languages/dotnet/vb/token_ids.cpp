/*
 * Answers yes-or-no questions about VB token ids and gives ids and modifiers the spelling a reader
 * of VB expects. The predicates are stateless switches over fixed sets, so one id may belong to
 * several sets, and an id outside a set gives false. The descriptions start from the key of an id
 * and replace or shorten it where it differs from the written form. A new keyword must be added by
 * hand to each set it belongs to: a forgotten one still compiles and answers false.
 */
#include "veltramond/languages/dotnet/vb/token_ids.h"

#include <algorithm>

namespace veltramond::languages::vb {

std::u16string_view VBTokenId::GetDescription(int32_t id) const {
    // Indexed by distance from PreprocessorDirectiveKeywordConst, so the order must stay that of
    // VB_DIRECTIVES in the header. PreprocessorDirectiveKeywordEndIf is six ids further on and
    // gives entry 6, "#End If".
    static constexpr std::u16string_view Directives[] = {
        u"#Const",  u"#Disable Warning", u"#Enable Warning",     u"#If",     u"#ElseIf",     u"#Else",
        u"#End If", u"#ExternalSource",  u"#End ExternalSource", u"#Region", u"#End Region", u"#ExternalChecksum",
    };
    constexpr std::u16string_view Prefix = u"Keyword";
    std::u16string_view key = GetKey(id);
    if (IsPreprocessorKeywordClassificationType(id)) return Directives[id - PreprocessorDirectiveKeywordConst];
    // Searches for the prefix instead of cutting a fixed length, because contextual keywords have
    // a word before it: in "ContextualKeywordAsync" it is found at 10, and the text from 17 on is
    // "Async". Each key in the keyword range contains the prefix, so the search succeeds there.
    // Other tokens keep their whole key.
    return IsKeywordClassificationType(id) ? key.substr(key.find(Prefix) + Prefix.size()) : key;
}

// Covers only types that have a keyword of their own. A name such as Int32 has none, so it arrives
// as an Identifier and gives false.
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

// Static, Const and Dim are not in the set, though they too can open a declaration.
bool VBTokenId::IsModifier(int32_t id) {
    switch (id) {
        case KeywordPublic:
        case KeywordPrivate:
        case KeywordProtected:
        case KeywordFriend:
        case KeywordShared:
        case KeywordOverrides:
        case KeywordOverridable:
        case KeywordOverloads:
        case KeywordMustOverride:
        case KeywordNotOverridable:
        case KeywordMustInherit:
        case KeywordNotInheritable:
        case KeywordPartial:
        case KeywordReadOnly:
        case KeywordWriteOnly:
        case KeywordDefault:
        case KeywordShadows:
        case KeywordWithEvents:
        case KeywordNarrowing:
        case KeywordWidening:
        // The only contextual keywords here. They count as modifiers just where the lexer gives
        // them these ids; elsewhere the same words are Identifiers and give false.
        case ContextualKeywordAsync:
        case ContextualKeywordIterator:
            return true;
        default:
            return false;
    }
}

// Holds each modifier of IsModifier except Async and Iterator, and each word of EndsBlock, so an
// addition to either set usually belongs here too. Words such as Me and MyBase are absent because
// a value can begin with them.
bool VBTokenId::BeginsLine(int32_t id) {
    switch (id) {
        case KeywordAddHandler:
        case KeywordCall:
        case KeywordCase:
        case KeywordCatch:
        case KeywordClass:
        case KeywordConst:
        case KeywordContinue:
        case KeywordDeclare:
        case KeywordDefault:
        case KeywordDelegate:
        case KeywordDim:
        case KeywordDo:
        case KeywordElse:
        case KeywordElseIf:
        case KeywordEnd:
        case KeywordEndIf:
        case KeywordEnum:
        case KeywordErase:
        case KeywordError:
        case KeywordEvent:
        case KeywordExit:
        case KeywordFinally:
        case KeywordFor:
        case KeywordFriend:
        case KeywordFunction:
        case KeywordGet:
        case KeywordGoTo:
        case KeywordIf:
        case KeywordImplements:
        case KeywordImports:
        case KeywordInherits:
        case KeywordInterface:
        case KeywordLoop:
        case KeywordModule:
        case KeywordMustInherit:
        case KeywordMustOverride:
        case KeywordNamespace:
        case KeywordNarrowing:
        case KeywordNext:
        case KeywordNotInheritable:
        case KeywordNotOverridable:
        case KeywordOn:
        case KeywordOperator:
        case KeywordOption:
        case KeywordOverloads:
        case KeywordOverridable:
        case KeywordOverrides:
        case KeywordPartial:
        case KeywordPrivate:
        case KeywordProperty:
        case KeywordProtected:
        case KeywordPublic:
        case KeywordRaiseEvent:
        case KeywordReadOnly:
        case KeywordReDim:
        case KeywordRemoveHandler:
        case KeywordResume:
        case KeywordReturn:
        case KeywordSelect:
        case KeywordSet:
        case KeywordShadows:
        case KeywordShared:
        case KeywordStatic:
        case KeywordStop:
        case KeywordStructure:
        case KeywordSub:
        case KeywordSyncLock:
        case KeywordThrow:
        case KeywordTry:
        case KeywordUsing:
        case KeywordWend:
        case KeywordWhile:
        case KeywordWidening:
        case KeywordWith:
        case KeywordWithEvents:
        case KeywordWriteOnly:
            return true;
        default:
            return false;
    }
}

// For and Do are missing because Next and Loop close their blocks, not End. AddHandler,
// RemoveHandler and RaiseEvent are statements elsewhere, but inside a custom event they are
// accessors with an End of their own.
bool VBTokenId::EndsBlock(int32_t id) {
    switch (id) {
        case KeywordAddHandler:
        case KeywordClass:
        case KeywordEnum:
        case KeywordEvent:
        case KeywordFunction:
        case KeywordGet:
        case KeywordIf:
        case KeywordInterface:
        case KeywordModule:
        case KeywordNamespace:
        case KeywordOperator:
        case KeywordProperty:
        case KeywordRaiseEvent:
        case KeywordRemoveHandler:
        case KeywordSelect:
        case KeywordSet:
        case KeywordStructure:
        case KeywordSub:
        case KeywordSyncLock:
        case KeywordTry:
        case KeywordUsing:
        case KeywordWhile:
        case KeywordWith:
            return true;
        default:
            return false;
    }
}

// Besides the binary operators this takes in the words that separate the clauses of queries and
// statements. Not is absent, as it stands before a single value. Else, On and Select are also in
// BeginsLine, so for these three the id alone does not tell which role the word has.
bool VBTokenId::IsBetweenValues(int32_t id) {
    switch (id) {
        case KeywordAnd:
        case KeywordAndAlso:
        case KeywordAs:
        case KeywordElse:
        case KeywordIn:
        case KeywordIs:
        case KeywordIsNot:
        case KeywordLet:
        case KeywordLike:
        case KeywordMod:
        case KeywordOn:
        case KeywordOr:
        case KeywordOrElse:
        case KeywordSelect:
        case KeywordStep:
        case KeywordThen:
        case KeywordTo:
        case KeywordWhen:
        case KeywordXor:
        case ContextualKeywordBy:
        case ContextualKeywordEquals:
        case ContextualKeywordGroup:
        case ContextualKeywordInto:
        case ContextualKeywordJoin:
        case ContextualKeywordOrder:
        case ContextualKeywordSkip:
        case ContextualKeywordTake:
        case ContextualKeywordWhere:
            return true;
        default:
            return false;
    }
}

std::u16string_view VBTokenId::GetKeywordForModifier(std::u16string_view modifierName, bool isType) {
    struct Word {
        std::u16string_view modifierName, forMember, forType;
    };
    // Only Abstract and Final have different words for types and members; the other rows repeat
    // one word, so that the lookup needs no special case.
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
    // Names that are missing from the table, such as "Public", come back unchanged. That result
    // views the caller's own text and lives no longer than it, while a word from the table stays
    // valid for the whole run. The match is exact, case included.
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
        // Default lands here too, since its key is one word and reads well as it is.
        default:
            return GetKey(id);
    }
}

}  // namespace veltramond::languages::vb
