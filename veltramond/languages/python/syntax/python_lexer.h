#pragma once

#include "veltramond/languages/python/syntax/python_version.h"
#include "veltramond/languages/shared/code_in_text.h"

namespace veltramond::languages::python {

/// Where a lexer may be: in code, or in a text with code in it.
class PythonLexicalStateId final : public text::LexicalStateIdProviderBase {
    CLASS(PythonLexicalStateId, text::LexicalStateIdProviderBase)
public:
    enum Id : int32_t { Default = 14000, FirstFormattedString };

    std::u16string_view GetDescription(int32_t id) const override { return GetKey(id); }
    std::u16string_view GetKey(int32_t id) const override { return id == Default ? u"Default" : std::u16string_view(); }
    int32_t MinId() const override { return Default; }
    int32_t MaxId() const override { return Default; }
};

/// Reads Python for colours, typing and the parser, from any line on. Of the words that mean something in some places only,
/// it knows the places.
class PythonLexer final : public text::MergableLexerBase {
    CLASS(PythonLexer, text::MergableLexerBase)
public:
    explicit PythonLexer(PythonVersion version);

    PythonVersion Version() const { return version; }
    text::MergableLexerResult GetNextToken(text::ITextBufferReader& reader, const text::LexicalState& state) const override;

private:
    bool IsKeywordHere(text::ITextBufferReader& reader, int32_t start, int32_t id) const;

    const PythonVersion version;
    CodeInText formattedStrings;
};

}  // namespace veltramond::languages::python
