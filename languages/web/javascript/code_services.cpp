/*
 * Registers the editor services that JavaScript shares with JSON: token tagging, error marks,
 * outlining, quick info, bracket matching and highlighting, and the completion of delimiters. The
 * key of the language decides the one difference between the two, the completion of single quotes.
 * The delimiter completer looks at the tokens around the typed character, not just at the
 * character. The indent settings are handed out separately, for indent providers to pass to their
 * base class.
 */
#include "languages/web/javascript/code_services.h"

#include "editor/editing/delimiter_auto_completer.h"
#include "editor/marks/delimiter_highlight_tagger.h"
#include "editor/marks/parse_error_tagger.h"
#include "editor/popups/tag_quick_info_providers.h"
#include "languages/web/javascript/token_ids.h"
#include "languages/web/javascript/token_tagger.h"
#include "languages/web/syntax_tree_outliner.h"
#include "text/lexing/structure/structure_matcher.h"
#include "text/lexing/tagging/tagger_provider.h"
#include "text/model/syntax_language.h"
#include "text/model/text_snapshot_reader.h"

namespace veltramond::languages::javascript {
namespace {

using base::Make;
using TokenId = JavaScriptTokenId;

// Pairs are told by token id, not by character. The start and end of code in a template have ids
// of their own and are not among these pairs.
base::Ref<text::StructureMatcher> MakeBracketMatcher() {
    auto matcher = Make<text::StructureMatcher>();
    matcher->curlyBraces = {.openTokenId = TokenId::OpenCurlyBrace, .closeTokenId = TokenId::CloseCurlyBrace};
    matcher->squareBraces = {.openTokenId = TokenId::OpenSquareBrace, .closeTokenId = TokenId::CloseSquareBrace};
    matcher->parentheses = {.openTokenId = TokenId::OpenParenthesis, .closeTokenId = TokenId::CloseParenthesis};
    return matcher;
}

/// A quote opens a text also where the lexer takes what follows for a part of it, and "${" opens code in a template.
class ScriptDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(ScriptDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    explicit ScriptDelimiterAutoCompleter(bool completesSingleQuotes)
        : DelimiterAutoCompleter({.canCompleteSingleQuotes = completesSingleQuotes,
                                  .openCurlyBraceTokenId = TokenId::OpenCurlyBrace,
                                  .openParenthesisTokenId = TokenId::OpenParenthesis,
                                  .openSquareBraceTokenId = TokenId::OpenSquareBrace}) {}

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const override {
        auto last = reader.PeekTokenReverse();
        bool beginsTemplateCode = startDelimiter == u'{' && last && last->Id() == TokenId::TemplateCodeStart;
        // The brace is the last character of this token, so the token has to end exactly where the
        // reader stands, behind what was typed.
        if (beginsTemplateCode) return last->EndOffset() == reader.Offset();
        if (startDelimiter != u'"' && startDelimiter != u'\'')
            return DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
        // Steps from behind the quote onto it, so that Token gives the token that holds the quote.
        reader.SetOffset(reader.Offset() - 1);
        auto token = reader.Token();
        // An opening quote is the first character of its token: typed at offset 7, it needs a
        // token that starts at 7. A closing quote belongs to a token that starts earlier. Inside
        // the text of a template a quote is plain text, even where a token happens to start with
        // it.
        return token && token->StartOffset() == reader.Offset() && token->Id() != TokenId::LiteralTemplateText;
    }
};

}  // namespace

void RegisterCodeServices(text::SyntaxLanguage& language) {
    using Tagger = JavaScriptTokenTagger;
    // The classification types are made once and captured, so the taggers of all documents get the
    // same set.
    auto makeTagger = [types = JavaScriptClassificationTypes()](const auto& document) {
        return Make<Tagger>(document, types);
    };
    language.RegisterService(&base::TypeOf<Tagger>(), Make<text::TokenTaggerProvider<Tagger>>(makeTagger));
    // The same type is the key of the service and the argument of its provider.
    const base::Type* errors = &base::TypeOf<editor::ParseErrorTagger>();
    language.RegisterService(errors, Make<text::CodeDocumentTaggerProvider<editor::ParseErrorTagger>>(errors));
    language.RegisterService<editor::SquiggleTagQuickInfoProvider>(Make<editor::SquiggleTagQuickInfoProvider>());
    // Registered under the interface, so that callers can ask for an outliner without knowing
    // which kind the language has.
    language.RegisterService<editor::IOutliner>(Make<SyntaxTreeOutliner>());
    language.RegisterService<editor::CollapsedRegionQuickInfoProvider>(Make<editor::CollapsedRegionQuickInfoProvider>());

    language.RegisterService<text::IStructureMatcher>(MakeBracketMatcher());
    language.RegisterService(&base::TypeOf<editor::DelimiterHighlightTagger>(),
                             base::As<base::Object>(editor::DelimiterHighlightTagger::CreateProvider()));
    // JSON has no strings in single quotes, so it is the one key that turns their completion off.
    language.RegisterService<editor::DelimiterAutoCompleter>(Make<ScriptDelimiterAutoCompleter>(language.Key() != u"JSON"));
}

// Unlike the completer, indenting needs the closing ids as well. The JavaScript indent provider
// passes these settings to its base class but calculates amounts with its own table of bracket
// kinds.
editor::DelimiterIndentProvider::Settings GetIndentSettings() {
    return {.canAutoIndentCurlyBraces = true,
            .canAutoIndentSquareBraces = true,
            .canAutoIndentParentheses = true,
            .openCurlyBraceTokenId = TokenId::OpenCurlyBrace,
            .closeCurlyBraceTokenId = TokenId::CloseCurlyBrace,
            .openSquareBraceTokenId = TokenId::OpenSquareBrace,
            .closeSquareBraceTokenId = TokenId::CloseSquareBrace,
            .openParenthesisTokenId = TokenId::OpenParenthesis,
            .closeParenthesisTokenId = TokenId::CloseParenthesis};
}

}  // namespace veltramond::languages::javascript
