#pragma once

#include "veltramond/languages/dotnet/editing/navigable_symbols.h"
#include "veltramond/languages/dotnet/resolution/context_table.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/parsing/parser.h"

#include <span>
#include <string_view>

namespace veltramond::languages::dotnet {

/// Where a word of the language can stand.
enum class KeywordPlace : uint8_t {
    Type = 1,
    Expression = 2,
    ImplicitType = 4,
    Void = 8,
    Case = 16,
    EventSource = 32,
    Elsewhere = 64,
};

struct KeywordGroup {
    KeywordPlace place;
    std::span<const std::u16string_view> words;
};

/// What is written most between the types of a file, between the members of a type, behind their modifiers, before the name
/// of a parameter, at the start of a statement, elsewhere in code, and behind `End`. The most frequent words come first.
struct CommonWords {
    std::span<const std::u16string_view> inFile, inType, behindModifier, ofParameters, ofStatement, inCode, behindEnd;
};

/// What lists, tips and documentation comments know of their language.
struct CompletionTable {
    std::u16string_view languageKey;
    const ContextTable& contexts;
    const SymbolNotation& notation;
    /// Stands behind the names of generic types and methods in lists.
    std::u16string_view genericMark;
    std::span<const KeywordGroup> keywords;
    CommonWords commonWords;
    /// Whether the first letter of a word opens the list behind such a token.
    bool (*isBeforeKnownName)(int32_t tokenId);
    /// Whether the letter may begin a number with the token that it touches: `&H`. Null where numbers begin with digits.
    bool (*beginsNumber)(int32_t tokenId, char16_t letter);
    /// Whether a new name follows such a token, unless it is a word of the language.
    bool (*isBeforeNewName)(int32_t tokenId);
    /// Whether a type is named there that another one is made of. It may still have to be written.
    bool (*isInBaseList)(text::BackwardSteps steps);
    /// Whether a name is also a word of the language, and has to be written in brackets.
    bool (*needsBrackets)(std::u16string_view name);
    /// How the lines of a documentation comment begin.
    std::u16string_view commentDelimiter;
    int32_t commentDelimiterTokenId;
    int32_t commentTagTokenId;
    /// Whether indexes stand in square brackets.
    bool hasSquareIndexes;
    /// The language without its parser, for code that is only looked at.
    base::Ref<text::SyntaxLanguage> (*getLexingLanguage)();
};

template <class TLanguage>
base::Ref<text::SyntaxLanguage> GetLexingLanguage() {
    static const base::Ref<text::SyntaxLanguage> Language = [] {
        auto language = base::Make<TLanguage>();
        language->template UnregisterService<text::parsing::IParser>();
        return language;
    }();
    return Language;
}

extern const CompletionTable CSharpCompletion;
extern const CompletionTable VBCompletion;

}  // namespace veltramond::languages::dotnet
