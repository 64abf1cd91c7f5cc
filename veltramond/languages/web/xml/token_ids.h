/*
 * Numbers the tokens and the lexer states of XML. XML_TOKENS is the one list of token names, and
 * ID_TABLE turns it into ids that follow its order. IsContent and the assertion below depend on
 * that order, so a name can't simply be put in anywhere.
 */
#pragma once

#include "veltramond/text/lexing/lexers/id_provider.h"

// clang-format off
#define XML_TOKENS(ID) \
    ID(Default) ID(Entity) ID(Identifier) ID(Whitespace) ID(InvalidEndTagStartDelimiter) ID(InvalidStartTagStartDelimiter) \
    ID(StartTagText) ID(StartTagStartDelimiter) ID(StartTagEndDelimiter) ID(StartTagName) ID(StartTagAttributeName) \
    ID(StartTagNextTagStartDelimiter) ID(StartTagAttributeValueText) ID(StartTagAttributeValueStartDelimiter) \
    ID(StartTagAttributeValueEndDelimiter) ID(EndTagText) ID(EndTagStartDelimiter) ID(EndTagEndDelimiter) \
    ID(CommentText) ID(CommentStartDelimiter) ID(CommentEndDelimiter) ID(ProcessingInstructionText) \
    ID(ProcessingInstructionStartDelimiter) ID(ProcessingInstructionEndDelimiter) ID(DeclarationText) \
    ID(DeclarationStartDelimiter) ID(DeclarationEndDelimiter) ID(CDataSectionText) ID(CDataSectionStartDelimiter) \
    ID(CDataSectionEndDelimiter) ID(DocTypeDeclarationStartDelimiter) ID(DocTypeDeclarationEndDelimiter) \
    ID(DocTypeDeclarationInternalSubsetText) ID(DocTypeDeclarationInternalSubsetStartDelimiter) \
    ID(DocTypeDeclarationInternalSubsetEndDelimiter)
// clang-format on

namespace veltramond::languages::xml {

/// The tokens of xml.langdef.
class XmlTokenId final : public text::TokenIdProviderBase {
    CLASS(XmlTokenId, text::TokenIdProviderBase)
public:
    // Default gets 12000 and each name after it the next number, so EndTagText, the sixteenth, is
    // 12015. The first four names have to stay together in front, because IsContent tests for a
    // range.
    ID_TABLE(12000, XML_TOKENS)
    std::u16string_view GetDescription(int32_t id) const override { return GetKey(id); }

    /// Text, entities and white space between tags.
    static bool IsContent(int32_t id) { return id >= Default && id <= Whitespace; }
};
// A single name added or dropped stops the build here. The order of the other names is not
// checked.
static_assert(XmlTokenId::EndTagText == 12015 && XmlTokenId::AfterLast == 12035);

/// The states of its lexer.
namespace XmlLexicalStateId {
// A plain enum in a namespace keeps the names qualified and still converts to int32_t without a
// cast. Counting starts at 1, so 0 is none of these states.
enum : int32_t {
    Default = 1,
    StartTag,
    StartTagAttributeDoubleQuoteValue,
    StartTagAttributeSingleQuoteValue,
    EndTag,
    Comment,
    ProcessingInstruction,
    DocTypeDeclaration,
    DocTypeDeclarationInternalSubset,
    Declaration,
    CDataSection,
};
}

}  // namespace veltramond::languages::xml
