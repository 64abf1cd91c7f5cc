/*
 * Makes C++ documents for tests. Each call builds its own language, lexer and tagger provider, so
 * documents made here share none of them.
 */
#pragma once

#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/tests/cpp_lexer.h"

namespace veltramond::text {

/// A language with the C++ lexer and its token tagger.
inline base::Ref<SyntaxLanguage> MakeCppLanguage() {
    auto language = base::Make<SyntaxLanguage>(u"C++");
    language->RegisterService<IMergableLexer>(base::Make<CppLexer>());
    language->RegisterService<ICodeDocumentTaggerProvider>(base::Make<TokenTaggerProvider<>>());
    return language;
}

inline base::Ref<CodeDocument> MakeCppDocument(std::u16string_view text) {
    auto document = base::Make<CodeDocument>();
    // Set before the text, so that the text arrives in a document that already has its lexer.
    document->SetLanguage(MakeCppLanguage());
    document->SetText(text);
    return document;
}

}  // namespace veltramond::text
