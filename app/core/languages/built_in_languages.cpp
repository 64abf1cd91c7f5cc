#include "app/core/languages/built_in_languages.h"

#include "app/core/languages/built_in_delimiters.h"
#include "app/core/languages/built_in_folding.h"
#include "base/resource.h"
#include "base/unicode.h"
#include "editor/highlighting/syntax_language_definition_serializer.h"
#include "languages/web/json/json_language.h"
#include "languages/web/xml/xml_language.h"
#include "text/model/line_commenter.h"
#include "text/model/syntax_language.h"

namespace veltramond::app {
namespace {

template <class Language>
base::Ref<text::SyntaxLanguage> MakeOf() {
    return base::Make<Language>();
}

constexpr BuiltInLanguage Languages[] = {
    {u"ASP", "asp"},
    {u"ASP.NET", "asp_net"},
    {u"C", "c", u"//"},
    {u"C++", "cpp", u"//"},
    {u"C#", "csharp", u"//"},
    {u"CSS", "css", u"/*", u"*/"},
    {u"HTML", "html", u"<!--", u"-->"},
    {u"Ini", "ini", u";"},
    {u"Java", "java", u"//"},
    {u"JavaScript", "javascript", u"//"},
    {u"JSON", "json", {}, {}, MakeOf<languages::json::JsonSyntaxLanguage>},
    {u"Lua", "lua", u"--"},
    {u"Markdown", "markdown"},
    {u"Perl", "perl", u"#"},
    {u"PHP", "php", u"//"},
    {u"PowerShell", "powershell", u"#"},
    {u"Python", "python", u"#"},
    {u"RTF", "rtf"},
    {u"Ruby", "ruby", u"#"},
    {u"SQL", "sql", u"--"},
    {u"VB", "vb", u"'"},
    {u"VBScript", "vbscript", u"'"},
    {u"XML", "xml", {}, {}, MakeOf<languages::xml::XmlSyntaxLanguage>},
};

}  // namespace

std::span<const BuiltInLanguage> BuiltInLanguage::All() {
    return Languages;
}

base::Ref<text::SyntaxLanguage> BuiltInLanguage::Load() const {
    if (make) return make();
    auto language = base::Make<text::SyntaxLanguage>(std::u16string(key));
    std::string resource = "core/languages/" + std::string(definition) + ".langdef";
    if (auto content = base::Resource("app", resource))
        editor::SyntaxLanguageDefinitionSerializer().InitializeFromStream(language, *content, base::FromUtf8(resource));
    if (!commentEnd.empty()) {
        language->RegisterService<text::ILineCommenter>(
            base::Make<text::RangeLineCommenter>(std::u16string(commentStart), std::u16string(commentEnd)));
    } else if (!commentStart.empty()) {
        language->RegisterService<text::ILineCommenter>(
            base::Make<text::LineBasedLineCommenter>(std::u16string(commentStart)));
    }
    RegisterBracketServices(*language);
    RegisterDelimiterServices(*language);
    return language;
}

}  // namespace veltramond::app
