#include "app/core/languages/built_in_delimiters.h"

#include "editor/editing/delimiter_auto_completer.h"
#include "editor/editing/delimiter_indent_provider.h"
#include "text/model/syntax_language.h"

#include <algorithm>
#include <string_view>

namespace veltramond::app {
namespace {

/// What the definitions call a delimiter that stands in code, and not in a text or a comment.
struct DelimiterToken {
    char16_t delimiter;
    std::u16string_view key;
};
constexpr DelimiterToken Tokens[] = {
    {u'\'', u"CharacterStartDelimiter"},
    {u'\'', u"StringStartDelimiter"},
    {u'\'', u"AlternateStringStartDelimiter"},
    {u'\'', u"SingleQuoteStringStartDelimiter"},
    {u'"', u"StringStartDelimiter"},
    {u'"', u"PrimaryStringStartDelimiter"},
    {u'"', u"DoubleQuoteStringStartDelimiter"},
    {u'(', u"OpenParenthesis"},
    {u'[', u"OpenSquareBrace"},
    {u'[', u"SectionStartDelimiter"},
    {u'{', u"OpenCurlyBrace"},
    {u'{', u"PropertyStart"},
    {u'{', u"BeginGroupToken"},
    {u'}', u"CloseCurlyBrace"},
    {u'}', u"PropertyEnd"},
};

bool IsDelimiter(const text::Token& token, char16_t delimiter) {
    return std::ranges::any_of(Tokens,
                               [&](const auto& each) { return each.delimiter == delimiter && each.key == token.Key(); });
}

class BuiltInDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(BuiltInDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    using DelimiterAutoCompleter::DelimiterAutoCompleter;

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    bool IsValidStartDelimiter(const text::Token& token, char16_t startDelimiter) const override {
        return IsDelimiter(token, startDelimiter);
    }
};

class BuiltInIndentProvider final : public editor::DelimiterIndentProvider {
    CLASS(BuiltInIndentProvider, editor::DelimiterIndentProvider)
public:
    BuiltInIndentProvider() : DelimiterIndentProvider({.canAutoIndentCurlyBraces = true}) {}

protected:
    bool IsValidStartDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override {
        return token && IsDelimiter(*token, delimiter);
    }
    bool IsValidEndDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const override {
        return token && IsDelimiter(*token, delimiter);
    }
};

}  // namespace

void RegisterDelimiterServices(text::SyntaxLanguage& language) {
    // The words of a page are full of quotes.
    bool isPage = language.Key() == u"HTML";
    language.RegisterService<editor::DelimiterAutoCompleter>(base::Make<BuiltInDelimiterAutoCompleter>(
        editor::DelimiterAutoCompleter::Settings{.canCompleteDoubleQuotes = !isPage, .canCompleteSingleQuotes = !isPage}));
    language.RegisterService<editor::IIndentProvider>(base::Make<BuiltInIndentProvider>());
}

}  // namespace veltramond::app
