/*
 * Sets up the XML language: first its definition, then the services for parsing, navigation,
 * editing and completion, each registered under the type by which it is looked up. All documents
 * share the language object and thus these services, so any state that a service keeps is shared
 * too. The order matters where a step uses what an earlier one has set up.
 */
#include "veltramond/languages/web/xml/xml_language.h"

#include "veltramond/base/resource.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/languages/shared/parsing_services.h"
#include "veltramond/languages/web/xml/classification_types.h"
#include "veltramond/languages/web/xml/xml_code_block_finder.h"
#include "veltramond/languages/web/xml/xml_completion_provider.h"
#include "veltramond/languages/web/xml/xml_end_tag_auto_completer.h"
#include "veltramond/languages/web/xml/xml_indent_provider.h"
#include "veltramond/languages/web/xml/xml_line_commenter.h"
#include "veltramond/languages/web/xml/xml_navigable_symbol_provider.h"
#include "veltramond/languages/web/xml/xml_parser.h"
#include "veltramond/languages/web/xml/xml_quick_info_provider.h"
#include "veltramond/languages/web/xml/xml_quotes.h"
#include "veltramond/languages/web/xml/xml_text_formatter.h"
#include "veltramond/languages/web/xml/xml_validator.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/model/example_text_provider.h"

namespace veltramond::languages::xml {
namespace {

// Shows a declaration, a comment, character data, entities, an empty element and values in both
// kinds of quotes, so each of these can be seen in an example.
constexpr std::u16string_view ExampleText =
    u"<?xml version=\"1.0\" encoding=\"utf-8\" ?>\r\n"
    u"<!-- This is a comment -->\r\n"
    u"<parser version=\"1.0\">\r\n"
    u"\t<somevalue>\r\n"
    u"\t\t<![CDATA[Character data]]>\r\n"
    u"\t</somevalue>\r\n"
    u"\tEntities: &amp; &gt;\r\n"
    u"\t<singlevals>\r\n"
    u"\t\t<singleval value=\"true\" anothervalue=\"2\" />\r\n"
    u"\t\t<singleval value='false' anothervalue='3' />\r\n"
    u"\t</singlevals>\r\n"
    u"</parser>\r\n";

}  // namespace

void XmlSyntaxLanguage::OnConstructed() {
    SyntaxLanguage::OnConstructed();
    // The definition names them.
    XmlClassificationTypes types;
    // A shared pointer to the object exists only after its constructor has ended, which is why
    // this work is done here and not there.
    auto self = base::As<text::SyntaxLanguage>(shared_from_this());
    editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(
        self, *base::Resource("languages/web", "xml/xml.langdef"), u"xml.langdef");
    // The parser takes its lexer from the services, so one must be registered before this line.
    RegisterService<text::parsing::IParser>(base::Make<XmlParser>(GetService<text::IMergableLexer>()));
    RegisterService<XmlValidator>(base::Make<XmlValidator>());
    RegisterParsingServices(*this);
    RegisterService<text::ICodeBlockFinder>(base::Make<XmlCodeBlockFinder>());
    RegisterService<editor::INavigableSymbolProvider>(base::Make<XmlNavigableSymbolProvider>());

    RegisterService<text::ILineCommenter>(base::Make<XmlLineCommenter>());
    RegisterService<text::IExampleTextProvider>(base::Make<text::ExampleTextProvider>(std::u16string(ExampleText)));
    RegisterService<text::ITextFormatter>(base::Make<XmlTextFormatter>());
    // The same object also listens to text changes, to open a line after Enter.
    RegisterService<editor::IIndentProvider>(base::Make<XmlIndentProvider>());
    RegisterService<XmlQuotes>(base::Make<XmlQuotes>());
    // The completer keeps the places it knows in a field, so they are held together for all
    // documents and not for each one.
    RegisterService<XmlEndTagAutoCompleter>(base::Make<XmlEndTagAutoCompleter>());
    RegisterService<editor::ICompletionProvider>(base::Make<XmlCompletionProvider>());
    RegisterService<editor::IQuickInfoProvider>(base::Make<XmlQuickInfoProvider>());
}

}  // namespace veltramond::languages::xml
