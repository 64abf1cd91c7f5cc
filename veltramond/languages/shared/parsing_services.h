#pragma once

#include "veltramond/editor/editing/delimiter_auto_completer.h"
#include "veltramond/editor/editing/delimiter_indent_provider.h"

#include <cstdint>

namespace veltramond::text {
class StructureMatcher;
class SyntaxLanguage;
}  // namespace veltramond::text

namespace veltramond::languages {

/// The tokens of a language's brackets, for all services that know them.
struct BracketIds {
    int32_t openCurlyBrace, closeCurlyBrace;
    int32_t openSquareBrace, closeSquareBrace;
    int32_t openParenthesis, closeParenthesis;

    editor::DelimiterAutoCompleter::Settings AutoCompleterSettings() const;
    editor::DelimiterIndentProvider::Settings IndentSettings() const;
    base::Ref<text::StructureMatcher> MakeStructureMatcher() const;
};

/// What every language with a parser has: marks under mistakes with their tips, and folding. Its parse data are
/// OutlinedParseData.
void RegisterParsingServices(text::SyntaxLanguage& language);

/// Finds the partner of a bracket, and marks both beside the caret.
void RegisterBracketMatching(text::SyntaxLanguage& language, const BracketIds& ids);

}  // namespace veltramond::languages
