/*
 * Keeps the table of built-in languages and turns an entry into a working language. An entry with
 * a function of its own is made by that function alone. The others start as a bare language, read
 * their definition from a resource and then get services for comments, brackets and delimiters.
 * The entry's key decides whether end tags and colour bars come on top, so the table and the
 * checks in Load must agree.
 */
#include "app/core/languages/built_in_languages.h"

#include "app/core/languages/asp_language.h"
#include "app/core/languages/built_in_delimiters.h"
#include "app/core/languages/built_in_folding.h"
#include "app/core/languages/color_preview.h"
#include "app/core/languages/html_end_tag_auto_completer.h"
#include "app/core/languages/page_commenter.h"
#include "app/core/languages/xaml_language.h"
#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/languages/web/javascript/javascript_language.h"
#include "veltramond/languages/web/json/json_language.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/model/syntax_language.h"

#include <algorithm>

namespace veltramond::app {
namespace {

/// A new document of these is empty.
template <class Language>
base::Ref<text::SyntaxLanguage> MakeOf() {
    auto language = base::Make<Language>();
    language->template UnregisterService<text::IExampleTextProvider>();
    return language;
}

base::Ref<text::SyntaxLanguage> MakeXml() {
    auto language = base::Make<languages::xml::XmlSyntaxLanguage>();
    std::u16string declaration = u"<?xml version=\"1.0\" encoding=\"utf-8\" ?>\n\n";
    language->RegisterService<text::IExampleTextProvider>(base::Make<text::ExampleTextProvider>(declaration));
    return language;
}

base::Ref<text::SyntaxLanguage> MakeXaml() {
    return base::Make<XamlSyntaxLanguage>();
}

// The comment marks count only for entries without a function, and pages do not use them either.
// Markdown and RTF have none and get no line commenter.
constexpr BuiltInLanguage Languages[] = {
    {u"ASP", "asp"},
    {u"ASP.NET", "asp_net"},
    {u"C", "c", u"//"},
    {u"C++", "cpp", u"//"},
    {u"C#", "csharp", u"//"},
    {u"CSS", "css", u"/*", u"*/"},
    {u"HTML", "html"},
    {u"Ini", "ini", u";"},
    {u"Java", "java", u"//"},
    {u"JavaScript", "javascript", {}, {}, MakeOf<languages::javascript::JavaScriptSyntaxLanguage>},
    {u"JSON", "json", {}, {}, MakeOf<languages::json::JsonSyntaxLanguage>},
    {u"Lua", "lua", u"--"},
    {u"Markdown", "markdown"},
    {u"Perl", "perl", u"#"},
    {u"PHP", "php"},
    {u"PowerShell", "powershell", u"#"},
    {u"Python", "python", u"#"},
    {u"RTF", "rtf"},
    {u"Ruby", "ruby", u"#"},
    {u"SQL", "sql", u"--"},
    {u"VB", "vb", u"'"},
    {u"VBScript", "vbscript", u"'"},
    {u"XAML", "xaml", {}, {}, MakeXaml},
    {u"XML", "xml", {}, {}, MakeXml},
};

/// Languages that are mostly tags.
constexpr std::u16string_view Pages[] = {u"ASP", u"ASP.NET", u"HTML", u"PHP"};

}  // namespace

std::span<const BuiltInLanguage> BuiltInLanguage::All() {
    // The array lives as long as the program, so the span stays valid.
    return Languages;
}

base::Ref<text::SyntaxLanguage> BuiltInLanguage::Load() const {
    // Nothing below reaches these languages: a service they need must come from their function or
    // their class.
    if (make) return make();
    auto language = base::Make<text::SyntaxLanguage>(std::u16string(key));
    std::string resource = "core/languages/" + std::string(definition) + ".langdef";
    // For C# this is "core/languages/csharp.langdef". If the resource is not found, the language
    // stays without a definition but still gets the services below.
    if (auto content = base::Resource("app", resource))
        editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, *content, base::FromUtf8(resource));
    // The comparison is exact, letter case included: a page renamed in the table must be renamed
    // in Pages, too.
    bool isPage = std::ranges::find(Pages, key) != std::end(Pages);
    if (isPage) {
        language->RegisterService<text::ILineCommenter>(base::Make<PageCommenter>(*language));
    } else if (!commentEnd.empty()) {
        // Both marks are there, so a range is enclosed. In the table, only CSS comes here.
        language->RegisterService<text::ILineCommenter>(
            base::Make<text::RangeLineCommenter>(std::u16string(commentStart), std::u16string(commentEnd)));
    } else if (!commentStart.empty()) {
        language->RegisterService<text::ILineCommenter>(
            base::Make<text::LineBasedLineCommenter>(std::u16string(commentStart)));
    }
    RegisterBracketServices(*language);
    RegisterDelimiterServices(*language);
    if (isPage) language->RegisterService<HtmlEndTagAutoCompleter>(base::Make<HtmlEndTagAutoCompleter>());
    // Style sheets are no pages but name colours as well. The default tagger is taken, which also
    // finds "rgb(…)".
    if (isPage || key == u"CSS") RegisterColorPreview(*language);
    RegisterServerLanguageServices(*language);
    return language;
}

}  // namespace veltramond::app
