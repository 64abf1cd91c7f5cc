/*
 * Registers the editor services that need only tokens and a parser: the tagger, the parsing
 * services, bracket matching and the completer for delimiters. One table of bracket ids feeds the
 * matching, the completion and the indenting, so that they agree on what a pair is. The completer
 * refines the shared one for quotes and for code in templates, and the language's key decides
 * about single quotes.
 */
#include "veltramond/languages/web/javascript/code_services.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/parsing_services.h"
#include "veltramond/languages/web/javascript/token_ids.h"
#include "veltramond/languages/web/javascript/token_tagger.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/text/model/text_snapshot_reader.h"

namespace veltramond::languages::javascript {
namespace {

using base::Make;
using TokenId = JavaScriptTokenId;

constexpr BracketIds Brackets = {TokenId::OpenCurlyBrace,   TokenId::CloseCurlyBrace, TokenId::OpenSquareBrace,
                                 TokenId::CloseSquareBrace, TokenId::OpenParenthesis, TokenId::CloseParenthesis};

/// A quote opens a text also where the lexer takes what follows for a part of it, but none behind a letter, as in "don't"
/// between tags. "${" opens code in a template.
class ScriptDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(ScriptDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    explicit ScriptDelimiterAutoCompleter(bool completesSingleQuotes)
        : DelimiterAutoCompleter(SettingsWith(completesSingleQuotes)) {}

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    // Expects the reader right behind the typed character. Three cases: a brace that ends `${` is
    // accepted at once, other brackets go to the base class, and quotes are judged here by the
    // character before them and by their token.
    bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const override {
        auto last = reader.PeekTokenReverse();
        bool beginsTemplateCode = startDelimiter == u'{' && last && last->Id() == TokenId::TemplateCodeStart;
        // The token must end at the caret. Otherwise an earlier `${` with other characters behind
        // it would count for this brace.
        if (beginsTemplateCode) return last->EndOffset() == reader.Offset();
        if (startDelimiter != u'"' && startDelimiter != u'\'')
            return DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
        // Steps back over the quote, so that the reader looks at what stands before it and then at
        // the token that begins with it.
        reader.SetOffset(reader.Offset() - 1);
        if (base::IsLetter(reader.PeekCharacterReverse())) return false;
        auto token = reader.Token();
        // A quote that closes a string is inside a token that began earlier, so the start offsets
        // differ and nothing is added. Inside the text of a template a quote is plain text.
        return token && token->StartOffset() == reader.Offset() && token->Id() != TokenId::LiteralTemplateText;
    }

private:
    static Settings SettingsWith(bool completesSingleQuotes) {
        auto settings = Brackets.AutoCompleterSettings();
        settings.canCompleteSingleQuotes = completesSingleQuotes;
        return settings;
    }
};

}  // namespace

void RegisterCodeServices(text::SyntaxLanguage& language) {
    using Tagger = JavaScriptTokenTagger;
    // The classification types are made once and captured, so that the taggers of all documents
    // share them.
    auto makeTagger = [types = JavaScriptClassificationTypes()](const auto& document) {
        return Make<Tagger>(document, types);
    };
    language.RegisterService(&base::TypeOf<Tagger>(), Make<text::TokenTaggerProvider<Tagger>>(makeTagger));
    RegisterParsingServices(language);
    RegisterBracketMatching(language, Brackets);
    // JSON knows no strings in single quotes, so they complete themselves only in the other
    // languages.
    language.RegisterService<editor::DelimiterAutoCompleter>(Make<ScriptDelimiterAutoCompleter>(language.Key() != u"JSON"));
}

editor::DelimiterIndentProvider::Settings GetIndentSettings() {
    return Brackets.IndentSettings();
}

}  // namespace veltramond::languages::javascript
