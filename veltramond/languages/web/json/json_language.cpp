/*
 * Puts the JSON language together by registering its services in the constructor: lexer, parser,
 * the code services shared with JavaScript, and the finder, example, indent provider and formatter
 * for JSON. Nothing else happens here; the work is done by the registered objects.
 */
#include "veltramond/languages/web/json/json_language.h"

#include "veltramond/languages/web/javascript/code_services.h"
#include "veltramond/languages/web/json/json_indent_provider.h"
#include "veltramond/languages/web/json/json_lexer.h"
#include "veltramond/languages/web/json/json_parser.h"
#include "veltramond/languages/web/json/json_text_formatter.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/parsing/code_block_finder.h"

namespace veltramond::languages::json {
namespace {

using base::Make;

// Shows nested objects, an array, a number and a null. Its tabs and line ends are part of the
// text, and the last brace has no line end behind it.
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

}  // namespace

JsonSyntaxLanguage::JsonSyntaxLanguage() : SyntaxLanguage(u"JSON") {
    // Made before the parser, which takes it: the registered lexer and the parser's are one
    // object.
    auto lexer = Make<JsonLexer>();
    RegisterService<text::IMergableLexer>(lexer);
    RegisterService<text::parsing::IParser>(Make<JsonParser>(lexer));
    javascript::RegisterCodeServices(*this);
    RegisterService<text::ICodeBlockFinder>(Make<text::LLParseDataCodeBlockFinder>());
    // The provider gets a string of its own, built from the view of the constant.
    RegisterService<text::IExampleTextProvider>(Make<text::ExampleTextProvider>(std::u16string(ExampleText)));
    RegisterService<editor::IIndentProvider>(Make<JsonIndentProvider>());
    RegisterService<text::ITextFormatter>(Make<JsonTextFormatter>());
}

}  // namespace veltramond::languages::json
