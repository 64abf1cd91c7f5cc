/*
 * Sets up the XML language: the base class first, then the lexer and styles from the definition in
 * the resources, then services for comments, end tags and indentation.
 */
#include "languages/web/xml/xml_language.h"

#include "base/resource.h"
#include "editor/highlighting/syntax_language_definition_serializer.h"
#include "languages/web/xml/xml_end_tag_auto_completer.h"
#include "languages/web/xml/xml_indent_provider.h"
#include "text/model/line_commenter.h"

namespace veltramond::languages::xml {

void XmlSyntaxLanguage::OnConstructed() {
    SyntaxLanguage::OnConstructed();
    // Needs a shared pointer that already owns the object, so this cannot happen in the
    // constructor.
    auto self = base::As<text::SyntaxLanguage>(shared_from_this());
    editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(
        self, *base::Resource("languages", "web/xml/xml.langdef"), u"xml.langdef");
    RegisterService<text::ILineCommenter>(base::Make<text::RangeLineCommenter>(u"<!--", u"-->"));
    RegisterService<XmlEndTagAutoCompleter>(base::Make<XmlEndTagAutoCompleter>());
    RegisterService<editor::IIndentProvider>(base::Make<XmlIndentProvider>());
}

}  // namespace veltramond::languages::xml
