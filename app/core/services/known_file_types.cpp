/*
 * Turns a fixed table of text formats into one FileType object per row and finds the right one by
 * name, by file name or by enabled state. The constructor sorts the objects by name and picks out
 * the one called "Text", which is the answer whenever a lookup finds nothing. Lookups walk this
 * sorted list from the front, so the earlier name wins when two types match alike. The list keeps
 * its members after construction; what changes is the state inside the types. A change of
 * IsEnabled in one of them is passed on as a change of "Enabled" here.
 */
#include "app/core/services/known_file_types.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::app {
namespace {

using Comparison = base::StringComparison;
using Lines = FileType::LineKind;

// The name in the first column is also a key: NamesByColor, the search for "Text" and the stored
// settings refer to it, so a renamed row loses these links. Extensions stand here in lower case
// and with their dot, because they are compared letter by letter with what ExtensionOf returns.
const FileType::Row Rows[] = {
    {u"ASP", u"ASP", 960, 0xFFE74521, false, "asp", {u".asp", u".asa"}},
    {u"ASP.NET", u"ASPX", 910, 0xFFE43A14, false, "asp_net", {u".aspx", u".asax", u".ascx", u".asmx", u".master", u".skin"}},
    {u"C", u"C", 101, 0xFF338A4E, true, "c", {u".c", u".h"}},
    {u"C++", u"C++", 100, 0xFF338A45, true, "cpp", {u".cpp", u".cc", u".cxx", u".c++", u".hpp", u".hh", u".hxx", u".h++"}},
    {u"C#", u"C#", 45, 0xFF378A33, true, "csharp", {u".cs"}},
    {u"CSS", u"CSS", 20, 0xFF3880B3, true, "css", {u".css"}},
    {u"HTML", u"HTML", 15, 0xFFE74B28, true, "html", {u".html", u".htm", u".shtml", u".xhtml", u".hta"}},
    {u"INI", u"INI", 905, 0xFF404060, true, "ini", {u".ini", u".ass", u".ssa"}},
    {u"Java", u"Java", 105, 0xFF618528, true, "java", {u".java"}},
    {u"JavaScript", u"JS", 10, 0xFF617A39, true, "javascript", {u".js", u".mjs", u".cjs"}},
    {u"JSON", u"JSON", 220, 0xFF6D7A39, true, "json", {u".json"}},
    {u"Lua", u"Lua", 400, 0xFF2A2A7B, true, "lua", {u".lua"}},
    {u"Markdown", u"Md", 230, 0xFF37376E, true, "markdown", {u".mdown", u".markdown", u".md"}, Lines::Prose},
    {u"Perl", u"Perl", 900, 0xFF2A347B, true, "perl", {u".pl", u".pm"}},
    {u"PHP", u"PHP", 200, 0xFF898933, true, "php", {u".php"}},
    {u"PowerShell", u"PShl", 150, 0xFF1F3E7D, true, "powershell", {u".ps1"}},
    {u"Python", u"PY", 850, 0xFF338A66, true, "python", {u".py"}, Lines::CodeWithBlanks},
    {u"Rich-text", u"RTF", 920, 0xFF47475B, true, "rtf", {u".rtf"}, Lines::Prose},
    {u"Ruby", u"RB", 300, 0xFFE72828, true, "ruby", {u".rb"}},
    {u"SQL", u"SQL", 100, 0xFFCFB022, true, "sql", {u".sql"}},
    {u"Text", u"Text", 1, 0xFF4C4C4C, true, "", {u".txt", u".log", u".cfg", u".srt", u".properties"}, Lines::Prose},
    {u"Visual Basic", u"VB", 50, 0xFF00539C, true, "vb", {u".vb", u".bas"}},
    {u"VBScript", u"VBS", 250, 0xFF006E9C, true, "vbscript", {u".vbs"}},
    {u"XAML", u"XAML", 40, 0xFFE79428, true, "xaml", {u".xaml"}},
    {u"XML",
     u"XML",
     5,
     0xFFE76B28,
     true,
     "xml",
     {u".xml", u".xsd", u".xslt", u".xsl", u".svg", u".atom", u".rss", u".csproj", u".vbproj"}},
};

// Each name must match a row of the table. A misspelt one would not fail but put "Text" into
// AllByColor a second time, and a new row appears there only once it is named here as well.
constexpr std::u16string_view NamesByColor[] = {
    u"Text", u"Rich-text", u"INI", u"Markdown", u"Lua", u"Perl",    u"PowerShell", u"Visual Basic", u"VBScript",
    u"CSS",  u"Python",    u"C",   u"C++",      u"C#",  u"Java",    u"JavaScript", u"JSON",         u"PHP",
    u"SQL",  u"XAML",      u"XML", u"HTML",     u"ASP", u"ASP.NET", u"Ruby"};

/// In lower case, with its dot; empty when there is none.
std::u16string ExtensionOf(std::u16string_view fileName) {
    // Searching for dot and slash together finds whichever comes last, so a dot in a folder's name
    // does not count: "conf.d/readme" stops at the slash and has no extension. "Notes.TXT" gives
    // ".txt", "notes." gives nothing, and ".json" on its own counts as an extension.
    size_t dot = fileName.find_last_of(u"./");
    bool hasExtension = dot != fileName.npos && fileName[dot] == u'.' && dot + 1 < fileName.size();
    return hasExtension ? base::ToLower(fileName.substr(dot)) : u"";
}

}  // namespace

KnownFileTypeService::KnownFileTypeService() {
    for (const auto& row : Rows) all.push_back(base::Make<FileType>(row));
    std::ranges::stable_sort(all, [](const auto& left, const auto& right) {
        return base::CompareText(left->Name(), right->Name(), Comparison::CurrentCulture) < 0;
    });
    // Dereferenced without a check, so the table must keep a row with exactly this name.
    text = *std::ranges::find_if(all, [](const auto& type) { return type->Name() == u"Text"; });
    for (const auto& type : all) {
        // Enabled() is worked out anew on each call, so there is no list to update here; listeners
        // are merely told to ask again.
        subscriptions.push_back(type->PropertyChanged().Subscribe([this](auto&, const auto& change) {
            if (change.propertyName == u"IsEnabled") OnPropertyChanged(u"Enabled");
        }));
    }
}

KnownFileTypeService::FileTypes KnownFileTypeService::Enabled() const {
    FileTypes enabled;
    std::ranges::copy_if(all, std::back_inserter(enabled), [](const auto& type) { return type->IsEnabled(); });
    // "Text" stands in even when it is disabled itself, so callers may rely on a first element.
    if (enabled.empty()) enabled.push_back(text);
    return enabled;
}

KnownFileTypeService::FileTypes KnownFileTypeService::AllByColor() const {
    FileTypes sorted;
    for (std::u16string_view name : NamesByColor) sorted.push_back(GetFileTypeByName(name));
    return sorted;
}

// An unknown name gives "Text", so a caller cannot tell a miss from a real hit on it. The
// reference points into this service and must not outlive it.
const base::Ref<FileType>& KnownFileTypeService::GetFileTypeByName(std::u16string_view name) const {
    for (const auto& type : all) {
        if (base::EqualsText(type->Name(), name, Comparison::OrdinalIgnoreCase)) return type;
    }
    return text;
}

const base::Ref<FileType>& KnownFileTypeService::GetFileTypeFromExtension(std::u16string_view fileName) const {
    std::u16string extension = ExtensionOf(fileName);
    if (extension.empty()) return text;
    // Two passes, since an extension that the user added has to beat a built-in one of any type.
    // If ".h" was added to C++, this loop finds C++ there, while a single pass over both lists
    // could stop at C, whose row has ".h".
    for (const auto& type : all) {
        if (std::ranges::count(*type->CustomFileExtensions(), extension)) return type;
    }
    for (const auto& type : all) {
        if (std::ranges::count(type->FileExtensions(), extension)) return type;
    }
    return text;
}

// The set drops extensions that several types share. Unlike Enabled(), this has no fallback: with
// all types disabled and ofEnabledTypesOnly set, the result is empty.
std::set<std::u16string> KnownFileTypeService::GetExtensions(bool ofEnabledTypesOnly) const {
    std::set<std::u16string> extensions;
    for (const auto& type : all) {
        if (ofEnabledTypesOnly && !type->IsEnabled()) continue;
        for (auto& extension : type->AllFileExtensions()) extensions.insert(std::move(extension));
    }
    return extensions;
}

std::u16string KnownFileTypeService::GetNextUnusedExtension() const {
    // Disabled types count as well, so the proposal does not clash with one that is enabled later.
    // If ".ext1" is taken, the answer is ".ext2".
    auto used = GetExtensions(false);
    for (int number = 1;; ++number) {
        std::u16string extension = u".ext" + base::FromUtf8(std::to_string(number));
        if (!used.contains(extension)) return extension;
    }
}

// Capitals are refused because ExtensionOf returns lower case and would never match them. A second
// dot is refused too, as only the part from the last dot on is looked up. ".ext1" and ".my_type"
// pass; ".", "txt" and ".tar.gz" do not. The semicolon, which separates extensions in the
// settings, is excluded as well.
bool KnownFileTypeService::IsValidExtension(std::u16string_view extension) {
    auto isAllowed = [](char16_t letter) {
        return (letter >= u'a' && letter <= u'z') || (letter >= u'0' && letter <= u'9') || letter == u'_';
    };
    return extension.size() > 1 && extension[0] == u'.' && std::ranges::all_of(extension.substr(1), isAllowed);
}

// Usage counts and the date of last use stay as they are.
void KnownFileTypeService::Reset() {
    for (const auto& type : all) {
        type->CustomFileExtensions()->Clear();
        type->SetIsEnabled(true);
    }
}

}  // namespace veltramond::app
