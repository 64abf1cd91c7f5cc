/*
 * Turns ranges of a snapshot into an RTF document with colours and font styles. Export feeds each
 * run to an RtfBody, which writes the escaped text and collects the colours it meets. The head
 * with the colour table is put together afterwards, because the table is complete only once the
 * whole body has been written.
 */
#include "veltramond/editor/editing/rtf_text_exporter.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/platform/native/data_package.h"

#include <algorithm>
#include <vector>

namespace veltramond::editor {
namespace {

using base::ToText;

bool IsVisible(const HighlightingStyle::OptionalColor& color) {
    // An unset colour and a fully transparent one are treated alike.
    return color && color->a > 0;
}

/// The text of the document, and the colours that it needs.
class RtfBody {
public:
    const std::u16string& Text() const { return text; }

    std::u16string ColorTable() const {
        // The lone semicolon makes the empty entry 0, so the first collected colour becomes entry
        // 1.
        std::u16string table = u"{\\colortbl;";
        for (Color color : colors)
            table += u"\\red" + ToText(color.r) + u"\\green" + ToText(color.g) + u"\\blue" + ToText(color.b) + u";";
        return table + u"}";
    }

    void SwitchTo(const Ref<HighlightingStyle>& style) {
        // Neighbouring runs of the same style share one set of codes. Otherwise the old style is
        // closed before the new one opens, and null only closes.
        if (style == openStyle) return;
        if (openStyle && !openStyle->HasDefaultFormatting()) Close(*openStyle);
        openStyle = style;
        if (openStyle && !openStyle->HasDefaultFormatting()) Open(*openStyle);
    }

    void Append(std::u16string_view addedText) {
        for (char16_t unit : addedText) {
            if (unit == u'\n') {
                text += u"\\par\r\n";
            } else if (unit == u'\\' || unit == u'{' || unit == u'}') {
                // These three characters are RTF syntax and need a backslash to appear as text.
                text += {u'\\', unit};
            } else if (unit > 0x7F) {
                // RTF takes the number as signed 16 bits: U+20AC gives 8364, while U+FF01 (65281)
                // gives -255. Surrogate pairs go out as two such codes.
                text += u"\\u" + ToText(static_cast<int16_t>(unit)) + u" ";
            } else if (unit != u'\r') {
                text += unit;
            }
        }
    }

private:
    void Open(const HighlightingStyle& style) {
        // Text without a visible foreground is written in black, which is entry 1.
        text += u"\\cf" + IndexOf(IsVisible(style.Foreground()) ? *style.Foreground() : platform::Colors::Black);
        if (IsVisible(style.Background())) {
            std::u16string index = IndexOf(*style.Background());
            text += u"\\chshdng0\\chcbpat" + index + u"\\cb" + index;
        }
        if (style.Bold().value_or(false)) text += u"\\b";
        if (style.Italic().value_or(false)) text += u"\\i";
        if (style.HasUnderline()) text += u"\\ul";
        // The space ends the last control word and is not shown, so text that follows cannot run
        // into it.
        text += u' ';
    }

    void Close(const HighlightingStyle& style) {
        if (IsVisible(style.Background())) text += u"\\chshdng0\\chcbpat0\\cb0";
        if (style.Bold().value_or(false)) text += u"\\b0";
        if (style.Italic().value_or(false)) text += u"\\i0";
        if (style.HasUnderline()) text += u"\\ul0";
        text += u"\\cf1 ";
    }

    /// The first entry of the table, 0, stands for the reader's own colour.
    std::u16string IndexOf(Color color) {
        // The table has no alpha, so colours that differ only in alpha share an entry.
        color = color.WithAlpha(255);
        auto place = std::ranges::find(colors, color);
        // Taken before push_back, which can invalidate the iterator. With one colour stored, a new
        // one gets index 1 and is answered as entry 2.
        auto index = place - colors.begin();
        if (place == colors.end()) colors.push_back(color);
        return ToText(index + 1);
    }

    std::u16string text;
    // Black must stay first, since Close returns to it with a fixed \cf1.
    std::vector<Color> colors{platform::Colors::Black};
    Ref<HighlightingStyle> openStyle;
};

}  // namespace

std::u16string RtfTextExporter::DataFormat() const {
    return std::u16string(platform::StandardDataFormats::Rtf);
}

std::u16string RtfTextExporter::Export(const Ref<text::TextSnapshot>& snapshot,
                                       std::span<const text::TextRange> textRanges) {
    RtfBody body;
    ForEachRun(snapshot, textRanges, [&](const Run& run) {
        body.SwitchTo(run.style);
        body.Append(run.text);
    });
    // Closes the style of the last run, if one is still open.
    body.SwitchTo(nullptr);

    std::u16string head = u"{\\rtf\\ansi";
    if (!fontFamily.empty()) {
        // A separate body is used only for its escaping, so a name with braces or letters beyond
        // ASCII stays valid.
        RtfBody name;
        name.Append(base::Trim(fontFamily));
        head += u"{\\fonttbl{\\f0 " + name.Text() + u";}}";
    }
    head += body.ColorTable() + u"\r\n";
    if (!fontFamily.empty()) head += u"\\f0";
    // In half points
    if (fontSizeInPoints > 0.1) head += u"\\fs" + ToText(static_cast<int64_t>(base::RoundHalfToEven(fontSizeInPoints)) * 2);
    return WithLineTerminator(head + u"\\uc0 " + body.Text() + u"}");
}

}  // namespace veltramond::editor
