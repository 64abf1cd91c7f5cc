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

#include <algorithm>
#include <map>

namespace veltramond::app {
namespace {

template <class Language>
base::Ref<text::SyntaxLanguage> MakeOf() {
    return base::Make<Language>();
}

constexpr BuiltInLanguage Languages[] = {
    {u"ASP", "asp", u".asp .asa"},
    {u"ASP.NET", "asp_net", u".aspx .asax .ascx .asmx .master .skin"},
    {u"C", "c", u".c .h", u"//"},
    {u"C++", "cpp", u".cpp .cc .cxx .c++ .hpp .hh .hxx .h++", u"//"},
    {u"C#", "csharp", u".cs", u"//"},
    {u"CSS", "css", u".css", u"/*", u"*/"},
    {u"HTML", "html", u".html .htm .shtml .xhtml .hta", u"<!--", u"-->"},
    {u"Ini", "ini", u".ini .ass .ssa", u";"},
    {u"Java", "java", u".java", u"//"},
    {u"JavaScript", "javascript", u".js", u"//"},
    {u"JSON", "json", u".json", {}, {}, MakeOf<languages::json::JsonSyntaxLanguage>},
    {u"Lua", "lua", u".lua", u"--"},
    {u"Markdown", "markdown", u".mdown .markdown .md"},
    {u"Perl", "perl", u".pl .pm", u"#"},
    {u"PHP", "php", u".php", u"//"},
    {u"PowerShell", "powershell", u".ps1", u"#"},
    {u"Python", "python", u".py", u"#"},
    {u"RTF", "rtf", u".rtf"},
    {u"Ruby", "ruby", u".rb", u"#"},
    {u"SQL", "sql", u".sql", u"--"},
    {u"VB", "vb", u".vb .bas", u"'"},
    {u"VBScript", "vbscript", u".vbs", u"'"},
    {u"XML",
     "xml",
     u".xml .xsd .xslt .xsl .svg .atom .rss .csproj .vbproj .xaml",
     {},
     {},
     MakeOf<languages::xml::XmlSyntaxLanguage>},
};

bool HasExtension(const BuiltInLanguage& language, std::u16string_view extension) {
    for (std::u16string_view rest = language.extensions; !rest.empty();) {
        std::u16string_view next = rest.substr(0, rest.find(u' '));
        if (next == extension) return true;
        rest.remove_prefix(std::min(rest.size(), next.size() + 1));
    }
    return false;
}

}  // namespace

std::span<const BuiltInLanguage> BuiltInLanguage::All() {
    return Languages;
}

const BuiltInLanguage* BuiltInLanguage::Find(std::u16string_view fileName) {
    size_t dot = fileName.find_last_of(u"./");
    if (dot == fileName.npos || fileName[dot] == u'/') return nullptr;
    std::u16string extension = base::ToLower(fileName.substr(dot));
    auto place = std::ranges::find_if(Languages, [&](const auto& each) { return HasExtension(each, extension); });
    return place == std::end(Languages) ? nullptr : place;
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

base::Ref<text::SyntaxLanguage> LanguageOfFile(std::u16string_view fileName) {
    static std::map<const BuiltInLanguage*, base::Ref<text::SyntaxLanguage>> languages;
    const BuiltInLanguage* known = BuiltInLanguage::Find(fileName);
    auto [place, isNew] = languages.try_emplace(known);
    if (isNew) place->second = known ? known->Load() : text::SyntaxLanguage::PlainText();
    return place->second;
}

}  // namespace veltramond::app
