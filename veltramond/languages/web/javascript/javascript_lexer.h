#pragma once

#include "veltramond/text/lexing/lexers/mergable_lexer.h"

namespace veltramond::languages::javascript {

/// Where a lexer may be: in code, in a template, in its code, in braces there.
class JavaScriptLexicalStateId final : public text::LexicalStateIdProviderBase {
    CLASS(JavaScriptLexicalStateId, text::LexicalStateIdProviderBase)
public:
    enum Id : int32_t { Default = 13000, Template, TemplateCode, BracesInTemplate };

    std::u16string_view GetDescription(int32_t id) const override { return GetKey(id); }
    std::u16string_view GetKey(int32_t id) const override;
    int32_t MinId() const override { return Default; }
    int32_t MaxId() const override { return BracesInTemplate; }
};

/// Reads JavaScript for colours, brackets and typing, from any line on. The code in a template is code, however deep it is
/// nested. What a slash or a word means is seen from the text around it; the parser, which reads everything, knows better in
/// the rare case where that does not tell.
class JavaScriptLexer final : public text::MergableLexerBase {
    CLASS(JavaScriptLexer, text::MergableLexerBase)
public:
    JavaScriptLexer();

    text::MergableLexerResult GetNextToken(text::ITextBufferReader& reader, const text::LexicalState& state) const override;
};

}  // namespace veltramond::languages::javascript
