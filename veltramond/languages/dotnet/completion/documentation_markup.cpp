/*
 * Turns documentation XML into markup for tips. Transform wraps the text in one root element,
 * gathers plain text and resolved references in a buffer, and writes that buffer as a line when a
 * code block or the end comes. Each line it writes starts with `<br/>`, which Parameter relies on
 * to put a description behind the parameter's name. Summary falls back to the raw content if there
 * is no summary element to transform.
 */
#include "veltramond/languages/dotnet/completion/documentation_markup.h"

#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_check.h"
#include "veltramond/base/xml_reader.h"
#include "veltramond/editor/popups/html_content_provider.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using base::XmlReader;
using editor::HtmlContentProvider;

/// Every gap as one blank.
std::u16string Collapse(std::u16string_view text) {
    std::u16string result;
    // Trimming first means that a blank can never lead the result; a run of white space then adds
    // one blank, as the later ones find it already there.
    for (char16_t unit : base::Trim(text)) {
        if (!base::IsWhiteSpace(unit)) {
            result += unit;
        } else if (!result.ends_with(u' ')) {
            result += u' ';
        }
    }
    return result;
}

bool IsXml(std::u16string_view text) {
    try {
        // The added root allows fragments with several elements or bare text. Reading on to the
        // end matters, because the reader may meet an error late in the text.
        std::string document = base::CheckXml("<doc>" + base::ToUtf8(text) + "</doc>");
        XmlReader reader(document);
        while (reader.Read() != XmlReader::Piece::End) {
        }
        return true;
    } catch (const base::MarkupException&) {
        return false;
    }
}

/// Code as it stands there, without the blank that follows each delimiter, nor empty lines around it.
std::u16string ReadCode(XmlReader& reader) {
    // The depth at the start marks the element: reading stops at the first piece that lies less
    // deep. Text of nested elements is kept, their tags are not.
    int depth = reader.Depth();
    std::u16string code;
    while (reader.Read() != XmlReader::Piece::End && reader.Depth() >= depth)
        if (reader.Current() == XmlReader::Piece::Text) code += reader.Text();
    // Takes one blank per line, so deeper indentation survives: a line that starts with three
    // blanks keeps two. The first line has no line end in front and is left alone.
    for (size_t i = 0; (i = code.find(u"\n ", i)) != code.npos; ++i) code.erase(i + 1, 1);
    size_t start = code.find_first_not_of(u"\r\n");
    size_t end = code.find_last_not_of(u" \t\r\n");
    return start == code.npos || end < start ? std::u16string() : code.substr(start, end + 1 - start);
}

}  // namespace

std::u16string DocumentationMarkup::FormatReference(std::u16string_view reference) const {
    // Cuts the kind in front of the name, such as `T:` or `M:`.
    if (reference.size() > 1 && reference[1] == u':') reference.remove_prefix(2);
    std::u16string text;
    for (size_t i = 0; i < reference.size(); ++i) {
        if (reference[i] == u'{') {
            text += typeArgumentsStart;
        } else if (reference[i] == u'}') {
            text += typeArgumentsEnd;
        } else if (reference[i] != u'`') {
            text += reference[i];
        } else {
            // A second mark stands for the parameters of a method.
            if (i + 1 < reference.size() && reference[i + 1] == u'`') ++i;
            // The number behind the mark is a count of type parameters. Capping it at 100 after
            // each digit keeps the product at 1009 or less, however many digits follow.
            size_t count = 0;
            for (; i + 1 < reference.size() && reference[i + 1] >= u'0' && reference[i + 1] <= u'9'; ++i)
                count = std::min<size_t>(count * 10 + (reference[i + 1] - u'0'), 100);
            if (count == 0) continue;
            constexpr std::u16string_view Names = u"TUVWXYZ";
            text += typeArgumentsStart;
            // Seven names are at hand: a count of 2 gives `T, U`, and a count of 9 gives all seven
            // followed by an ellipsis.
            for (size_t name = 0; name < std::min(count, Names.size()); ++name) {
                if (name > 0) text += u", ";
                text += Names[name];
            }
            if (count > Names.size()) text += u", …";
            text += typeArgumentsEnd;
        }
    }
    return text;
}

std::u16string DocumentationMarkup::Transform(std::u16string_view xml) const {
    // A MarkupException from the check or the reader is not caught here, so it reaches the caller.
    std::string document = base::CheckXml("<doc>" + base::ToUtf8(xml) + "</doc>");
    XmlReader reader(document);
    std::u16string result, text;
    auto addLine = [&](const std::u16string& line) { result += u"<br/>" + line; };
    auto endText = [&] {
        std::u16string line = Collapse(text);
        if (!line.empty()) addLine(markup.Comment(line));
        text.clear();
    };
    while (reader.Read() != XmlReader::Piece::End) {
        if (reader.Current() == XmlReader::Piece::Text) text += reader.Text();
        if (reader.Current() != XmlReader::Piece::Element) continue;
        const std::u16string& name = reader.Name().localName;
        if (name == u"see" || name == u"seealso") {
            if (auto reference = reader.Attribute(u"cref")) {
                text += FormatReference(*reference);
                // Skips the element's content, which would otherwise appear in addition to the
                // reference.
                reader.SkipTo(reader.Depth());
            } else {
                // Content is not skipped here: a `see` with neither attribute adds nothing itself
                // and still shows its inner text.
                text += reader.Attribute(u"langword").value_or(u"");
            }
        } else if (name == u"paramref" || name == u"typeparamref") {
            text += reader.Attribute(u"name").value_or(u"");
        } else if (name == u"code") {
            // Writes the text gathered so far, so that it stands above the code and is not joined
            // with what follows.
            endText();
            std::u16string code = ReadCode(reader);
            if (!code.empty()) addLine(u"<span style=\"font-family: monospace;\">" + markup.Neutral(code) + u"</span>");
        }
    }
    endText();
    return result;
}

std::u16string DocumentationMarkup::Summary(const Documentation& documentation) const {
    std::u16string summary = documentation.Summary();
    if (!summary.empty()) return Transform(summary);
    const std::u16string& content = documentation.Content();
    // Content that is XML but has no summary yields nothing, so raw tags do not end up in the tip.
    // Looking for `<` first spares plain text the parsing.
    bool isPlain = content.find(u'<') == content.npos || !IsXml(content);
    return isPlain ? markup.Documentation(Collapse(HtmlContentProvider::GetPlainText(content))) : std::u16string();
}

std::u16string DocumentationMarkup::Parameter(const Documentation& documentation, std::u16string_view name) const {
    std::u16string text = documentation.Parameter(name);
    std::u16string description = text.empty() ? text : Transform(text);
    constexpr std::u16string_view Break = u"<br/>";
    if (description.empty()) return {};
    // Transform's leading break is cut off and a new one put in front of the name, so name and
    // description share a line. The length must match what addLine writes.
    return u"<br/>" + editor::TipMarkup::Bold(name) + u": " + description.substr(Break.size());
}

}  // namespace veltramond::languages::dotnet
