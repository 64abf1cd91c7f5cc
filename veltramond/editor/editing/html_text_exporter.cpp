/*
 * Writes highlighted text as HTML, either as a whole page, as a bare fragment or in the form that
 * clipboards expect. The base class splits the text into runs of one style; each run goes to an
 * `HtmlBody`, which opens and closes spans as the style changes and escapes the text. With
 * classes, the body also gathers a style sheet along the way, so the page around it can only be
 * made after the last run. The clipboard header comes last of all, because it counts the bytes of
 * the finished text.
 */
#include "veltramond/editor/editing/html_text_exporter.h"

#include "veltramond/base/number_text.h"
#include "veltramond/platform/native/data_package.h"

#include <algorithm>
#include <cstdio>
#include <vector>

namespace veltramond::editor {
namespace {

/// Everything that a browser might take for something else, as a reference.
void AppendEscaped(std::u16string& target, std::u16string_view text) {
    for (size_t i = 0; i < text.size(); ++i) {
        char16_t unit = text[i];
        if (unit == u'&') {
            target += u"&amp;";
        } else if (unit == u'<') {
            target += u"&lt;";
        } else if (unit == u'>') {
            target += u"&gt;";
        } else if (unit == u'"') {
            target += u"&quot;";
        } else if (unit == u'\n') {
            // Together with dropping `\r` below, this gives one `\r\n` for a `\n` as well as for a
            // `\r\n`.
            target += u"\r\n";
        } else if (unit >= 160) {
            // A surrogate pair becomes one reference and takes two units: U+1F600 gives
            // `&#128512;`. An unpaired surrogate is written with its own number.
            bool isPair = base::IsHighSurrogate(unit) && i + 1 < text.size() && base::IsLowSurrogate(text[i + 1]);
            char32_t codePoint = isPair ? base::CodePointOf(unit, text[++i]) : unit;
            target += u"&#" + base::ToText(codePoint) + u";";
        } else if (unit != u'\r') {
            target += unit;
        }
    }
}

std::u16string Hexadecimal(const char* format, unsigned number) {
    char digits[16];
    std::snprintf(digits, sizeof digits, format, number);
    return base::FromUtf8(digits);
}

std::u16string CssOf(const HighlightingStyle& style) {
    std::u16string css;
    auto addColor = [&](std::u16string_view property, const HighlightingStyle::OptionalColor& color) {
        // A fully transparent colour counts as none. Otherwise the mask drops the alpha:
        // 0xFF0000FF becomes `#0000FF`.
        if (!color || color->a == 0) return;
        css.append(property) += u": #" + Hexadecimal("%06X", color->ToArgb() & 0xFFFFFF) + u"; ";
    };
    addColor(u"background-color", style.Background());
    addColor(u"color", style.Foreground());
    if (style.Bold().value_or(false)) css += u"font-weight: bold; ";
    if (style.Italic().value_or(false)) css += u"font-style: italic; ";
    // CSS would let a second `text-decoration` replace the first, so only one is written, and
    // underline goes first.
    if (style.HasUnderline()) {
        css += u"text-decoration: underline; ";
    } else if (style.HasStrikethrough()) {
        css += u"text-decoration: line-through; ";
    }
    return css;
}

/// The coloured text, and the style sheet if it uses one.
class HtmlBody {
public:
    explicit HtmlBody(bool usesClasses) : usesClasses(usesClasses) {}

    const std::u16string& Text() const { return text; }
    const std::u16string& StyleSheet() const { return styleSheet; }

    void SwitchTo(const Ref<HighlightingStyle>& style, const text::IClassificationType* type) {
        if (style == openStyle) return;
        if (openStyle && !openStyle->HasDefaultFormatting()) text += u"</span>";
        // Without a key there is nothing to name a class after, so such text stays plain. With
        // classes, a style must come with its type.
        openStyle = style && usesClasses && type->Key().empty() ? nullptr : style;
        if (!openStyle || openStyle->HasDefaultFormatting()) return;
        text += usesClasses ? u"<span class=\"" + ClassOf(openStyle, type->Key()) + u"\">"
                            : u"<span style=\"" + CssOf(*openStyle) + u"\">";
    }

    void Append(std::u16string_view addedText) { AppendEscaped(text, addedText); }

private:
    struct Class {
        Ref<HighlightingStyle> style;
        std::u16string name;
    };

    std::u16string ClassOf(const Ref<HighlightingStyle>& style, std::u16string_view key) {
        // The first key seen with a style names its class; later types that share the style reuse
        // it.
        auto known = std::ranges::find(classes, style, &Class::style);
        if (known != classes.end()) return known->name;
        std::u16string selector, name;
        for (char16_t unit : key) {
            bool isPlain = (unit < 0x80 && base::IsLetterOrDigit(unit)) || unit == u'-';
            // CSS and HTML escape differently but must mean the same name: `A.B` gives the
            // selector `A\00002eB` and the attribute `A&#x002e;B`. Six digits end a CSS escape, so
            // the `B` is not read as another digit.
            selector += isPlain ? std::u16string(1, unit) : u"\\" + Hexadecimal("%06x", unit);
            name += isPlain ? std::u16string(1, unit) : u"&#x" + Hexadecimal("%04x", unit) + u";";
        }
        styleSheet += u"\t\t." + selector + u" { " + CssOf(*style) + u"}\r\n";
        classes.push_back({style, name});
        return name;
    }

    bool usesClasses;
    std::u16string text;
    std::u16string styleSheet;
    std::vector<Class> classes;
    Ref<HighlightingStyle> openStyle;
};

/// Clipboards carry HTML behind a header that counts bytes, so that readers find the fragment.
std::u16string WrapForClipboard(const std::u16string& body) {
    constexpr char Header[] =
        "Version:1.0\r\nStartHTML:%08zu\r\nEndHTML:%08zu\r\nStartFragment:%08zu\r\nEndFragment:%08zu\r\n"
        "StartSelection:%08zu\r\nEndSelection:%08zu\r\n";
    constexpr std::string_view Before =
        "<!DOCTYPE HTML PUBLIC \"-//W3C//DTD HTML 4.0 Transitional//EN\">\r\n"
        "<HTML><HEAD><TITLE>Corvanta Code Snippet</TITLE></HEAD><BODY><!--StartFragment-->";
    constexpr std::string_view After = "<!--EndFragment--></BODY></HTML>";

    std::string fragment = "<pre>" + base::ToUtf8(body) + "</pre>";
    char header[sizeof Header + 64];
    auto write = [&](size_t html, size_t htmlEnd, size_t start, size_t end) {
        return static_cast<size_t>(std::snprintf(header, sizeof header, Header, html, htmlEnd, start, end, start, start));
    };
    // A first pass with zeros only measures the header. Eight digits per number keep its length
    // the same in the second pass, as long as offsets stay below 100,000,000. For the body `x`,
    // the header takes 145 bytes, the fragment runs from 290 to 302, and the HTML ends at 334.
    size_t html = write(0, 0, 0, 0);
    size_t start = html + Before.size();
    size_t end = start + fragment.size();
    write(html, end + After.size(), start, end);
    std::string wrapped = header;
    for (std::string_view part : {Before, std::string_view(fragment), After}) wrapped += part;
    return base::FromUtf8(wrapped);
}

}  // namespace

std::u16string HtmlTextExporter::DataFormat() const {
    return kind == Kind::Clipboard ? std::u16string(platform::StandardDataFormats::Html) : u"HTML";
}

std::u16string HtmlTextExporter::Export(const Ref<text::TextSnapshot>& snapshot,
                                        std::span<const text::TextRange> textRanges) {
    HtmlBody body(kind == Kind::ClassBasedPage);
    ForEachRun(snapshot, textRanges, [&](const Run& run) {
        body.SwitchTo(run.style, run.classificationType.get());
        body.Append(run.text);
    });
    // Closes the last span, which must happen before the text is read.
    body.SwitchTo(nullptr, nullptr);

    bool isPage = kind == Kind::ClassBasedPage || kind == Kind::InlinePage;
    std::u16string text = WithLineTerminator(isPage ? MakePage(body.Text(), body.StyleSheet()) : body.Text());
    return kind == Kind::Clipboard ? WrapForClipboard(text) : text;
}

std::u16string HtmlTextExporter::MakePage(const std::u16string& body, const std::u16string& styleSheet) const {
    std::u16string page = u"<html>\r\n<head>\r\n";
    if (!title.empty()) {
        page += u"<title>";
        AppendEscaped(page, title);
        page += u"</title>\r\n";
    }
    if (kind == Kind::ClassBasedPage) page += u"<style>\r\n" + styleSheet + u"</style>\r\n";
    // The note is an HTML comment, line breaks included, so the code starts at the top of the
    // page.
    page +=
        u"</head>\r\n<body>\r\n<pre><!--\r\n\r\nCode highlighting produced by Tovrane Corvanta\r\n"
        u"http://veltramond.example/\r\n\r\n-->";
    return page + body + u"</pre></body>\r\n</html>\r\n";
}

}  // namespace veltramond::editor
