/*
 * Sets up JSON as a language of the editor by registering its services in one constructor. Lexer
 * and parser come first, as the parser works on the same lexer; taggers, outlining, indenting,
 * formatting and bracket handling follow. Token ids and classification types are those of
 * JavaScript, so the services can share its tagger. The only behaviour defined here is when a
 * typed quote may be completed to a pair.
 */
#include "languages/web/json/json_language.h"

#include "editor/editing/delimiter_auto_completer.h"
#include "editor/marks/delimiter_highlight_tagger.h"
#include "editor/marks/parse_error_tagger.h"
#include "editor/popups/tag_quick_info_providers.h"
#include "languages/web/javascript/token_ids.h"
#include "languages/web/javascript/token_tagger.h"
#include "languages/web/json/json_indent_provider.h"
#include "languages/web/json/json_lexer.h"
#include "languages/web/json/json_outliner.h"
#include "languages/web/json/json_parser.h"
#include "languages/web/json/json_text_formatter.h"
#include "text/lexing/structure/code_block_finder.h"
#include "text/lexing/structure/structure_matcher.h"
#include "text/lexing/tagging/tagger_provider.h"
#include "text/model/example_text_provider.h"
#include "text/model/text_snapshot_reader.h"

namespace veltramond::languages::json {
namespace {

using base::Make;
using TokenId = javascript::JavaScriptTokenId;

// Lines are broken with CR LF and indented with tabs, and the last one has no break behind it.
constexpr std::u16string_view ExampleText =
    u"{\r\n"
    u"\t\"id\": 100,\r\n"
    u"\t\"message\": \"Sales target reached.\",\r\n"
    u"\t\"recipients\": [\r\n"
    u"\t\t{\r\n\t\t\t\"name\": \"Ada Berg\",\r\n\t\t\t\"email\": \"ada@example.com\",\r\n\t\t\t\"title\": "
    u"\"Sales\"\r\n\t\t},\r\n"
    u"\t\t{\r\n\t\t\t\"name\": \"Tom Hill\",\r\n\t\t\t\"email\": \"tom@example.com\",\r\n\t\t\t\"title\": "
    u"\"Support\"\r\n\t\t},\r\n"
    u"\t\t{\r\n\t\t\t\"name\": \"Eva Lund\",\r\n\t\t\t\"email\": \"eva@example.com\",\r\n\t\t\t\"title\": null\r\n\t\t}\r\n"
    u"\t]\r\n"
    u"}";

// The ids pair each opening token with its closing one. Parentheses are among them although JSON
// gives them no meaning, so they are matched wherever the lexer yields these tokens.
base::Ref<text::StructureMatcher> MakeBracketMatcher() {
    auto matcher = Make<text::StructureMatcher>();
    matcher->curlyBraces = {.openTokenId = TokenId::OpenCurlyBrace, .closeTokenId = TokenId::CloseCurlyBrace};
    matcher->squareBraces = {.openTokenId = TokenId::OpenSquareBrace, .closeTokenId = TokenId::CloseSquareBrace};
    matcher->parentheses = {.openTokenId = TokenId::OpenParenthesis, .closeTokenId = TokenId::CloseParenthesis};
    return matcher;
}

/// A quote opens a text also where the lexer takes what follows for a part of it.
class JsonDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(JsonDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    // Names the opening tokens for the base class. Quotes have none here, as their check is the
    // override below.
    JsonDelimiterAutoCompleter()
        : DelimiterAutoCompleter({.openCurlyBraceTokenId = TokenId::OpenCurlyBrace,
                                  .openParenthesisTokenId = TokenId::OpenParenthesis,
                                  .openSquareBraceTokenId = TokenId::OpenSquareBrace}) {}

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const override {
        // Brackets and all other delimiters keep the rule of the base class.
        if (startDelimiter != u'"') return DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
        // Steps back over one character and asks that a token begin exactly there. A quote at 12
        // passes when its token starts at 12, even if that token runs on over the text behind it;
        // it fails when it lies in a text that began at 5, since there it closes or is content.
        reader.SetOffset(reader.Offset() - 1);
        auto token = reader.Token();
        return token && token->StartOffset() == reader.Offset();
    }
};

}  // namespace

JsonSyntaxLanguage::JsonSyntaxLanguage() : SyntaxLanguage(u"JSON") {
    // This one lexer is both registered as a service and handed to the parser, so that
    // highlighting and parsing see the same tokens.
    auto lexer = Make<JsonLexer>();
    RegisterService<text::IMergableLexer>(lexer);
    using Tagger = javascript::JavaScriptTokenTagger;
    // The classification types are fetched once, when the lambda is made, and every tagger it
    // creates gets the same ones.
    auto makeTagger = [types = javascript::JavaScriptClassificationTypes()](const auto& document) {
        return Make<Tagger>(document, types);
    };
    // The key is the type of the tagger, not that of the provider that is stored under it.
    RegisterService(&base::TypeOf<Tagger>(), Make<text::TokenTaggerProvider<Tagger>>(makeTagger));
    RegisterService<text::IExampleTextProvider>(Make<text::ExampleTextProvider>(std::u16string(ExampleText)));

    RegisterService<text::parsing::IParser>(Make<JsonParser>(lexer));
    const base::Type* errors = &base::TypeOf<editor::ParseErrorTagger>();
    // The same type serves as the key of the service and as the argument that tells the provider
    // which tagger it stands for.
    RegisterService(errors, Make<text::CodeDocumentTaggerProvider<editor::ParseErrorTagger>>(errors));
    RegisterService<editor::SquiggleTagQuickInfoProvider>(Make<editor::SquiggleTagQuickInfoProvider>());
    RegisterService<editor::IOutliner>(Make<JsonOutliner>());
    RegisterService<editor::CollapsedRegionQuickInfoProvider>(Make<editor::CollapsedRegionQuickInfoProvider>());
    RegisterService<text::ICodeBlockFinder>(Make<text::LLParseDataCodeBlockFinder>());

    RegisterService<editor::IIndentProvider>(Make<JsonIndentProvider>());
    RegisterService<text::ITextFormatter>(Make<JsonTextFormatter>());
    RegisterService<text::IStructureMatcher>(MakeBracketMatcher());
    // The provider is created by the tagger's own class and has to be cast to an object to be
    // registered under a type known only as a value.
    RegisterService(&base::TypeOf<editor::DelimiterHighlightTagger>(),
                    base::As<base::Object>(editor::DelimiterHighlightTagger::CreateProvider()));
    RegisterService<editor::DelimiterAutoCompleter>(Make<JsonDelimiterAutoCompleter>());
}

}  // namespace veltramond::languages::json
