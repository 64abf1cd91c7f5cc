/*
 * Connects a language with the editor services that rest on its parser and its brackets. One set
 * of bracket token ids is turned into the settings for completing and indenting and into a
 * structure matcher, so all of them agree on what a bracket is. The two register functions put
 * their services into the language they are given and do not depend on each other. The settings
 * are only returned, so the caller has to pass them on.
 */
#include "veltramond/languages/shared/parsing_services.h"

#include "veltramond/editor/marks/delimiter_highlight_tagger.h"
#include "veltramond/editor/marks/parse_error_tagger.h"
#include "veltramond/editor/popups/tag_quick_info_providers.h"
#include "veltramond/languages/shared/syntax_tree_outliner.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages {

using base::Make;

editor::DelimiterAutoCompleter::Settings BracketIds::AutoCompleterSettings() const {
    return {.openCurlyBraceTokenId = openCurlyBrace,
            .openParenthesisTokenId = openParenthesis,
            .openSquareBraceTokenId = openSquareBrace};
}

editor::DelimiterIndentProvider::Settings BracketIds::IndentSettings() const {
    return {.canAutoIndentCurlyBraces = true,
            .canAutoIndentSquareBraces = true,
            .canAutoIndentParentheses = true,
            .openCurlyBraceTokenId = openCurlyBrace,
            .closeCurlyBraceTokenId = closeCurlyBrace,
            .openSquareBraceTokenId = openSquareBrace,
            .closeSquareBraceTokenId = closeSquareBrace,
            .openParenthesisTokenId = openParenthesis,
            .closeParenthesisTokenId = closeParenthesis};
}

// Each call makes a new matcher, which the caller shares in owning. The three pairs stay apart, so
// each kind of bracket has its own opening and closing token.
base::Ref<text::StructureMatcher> BracketIds::MakeStructureMatcher() const {
    auto matcher = Make<text::StructureMatcher>();
    matcher->curlyBraces = {.openTokenId = openCurlyBrace, .closeTokenId = closeCurlyBrace};
    matcher->squareBraces = {.openTokenId = openSquareBrace, .closeTokenId = closeSquareBrace};
    matcher->parentheses = {.openTokenId = openParenthesis, .closeTokenId = closeParenthesis};
    return matcher;
}

void RegisterParsingServices(text::SyntaxLanguage& language) {
    // The tagger's type is the key of the service, although the object registered under it is a
    // provider. That is why the type is passed explicitly here, and not as a template argument as
    // below.
    const base::Type* errors = &base::TypeOf<editor::ParseErrorTagger>();
    language.RegisterService(errors, Make<text::CodeDocumentTaggerProvider<editor::ParseErrorTagger>>(errors));
    language.RegisterService<editor::SquiggleTagQuickInfoProvider>(Make<editor::SquiggleTagQuickInfoProvider>());
    // This outliner gets its regions from OutlinedParseData. For parse data of another type it
    // answers null.
    language.RegisterService<editor::IOutliner>(Make<SyntaxTreeOutliner>());
    language.RegisterService<editor::CollapsedRegionQuickInfoProvider>(Make<editor::CollapsedRegionQuickInfoProvider>());
}

void RegisterBracketMatching(text::SyntaxLanguage& language, const BracketIds& ids) {
    language.RegisterService<text::IStructureMatcher>(ids.MakeStructureMatcher());
    language.RegisterService(&base::TypeOf<editor::DelimiterHighlightTagger>(),
                             base::As<base::Object>(editor::DelimiterHighlightTagger::CreateProvider()));
}

}  // namespace veltramond::languages
