/*
 * Translates a help page from HTML into platform markup and builds elements from it. The
 * translator walks through the reader once, writing markup as it goes and noting each heading with
 * its row in the page panel. The table of contents is written from those headings, so Translate
 * has to run before TranslateContents. After the build, the constructor uses the rows to tie each
 * heading to its element.
 */
#include "app/ui/pages/help_document.h"

#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_reader.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::app {
namespace {

using Piece = base::XmlReader::Piece;

/// Writes each element of the page as one of ours.
class Translator {
public:
    explicit Translator(base::XmlReader& reader) : reader(reader) {}

    std::u16string title;
    std::vector<HelpDocument::Heading> headings;
    std::vector<int> headingRows;  // which child of the panel each heading is

    std::string Translate() {
        Add("<StackPanel xmlns=\"platform\" xmlns:x=\"markup\" Style=\"{StaticResource HelpPageStyle}\">");
        reader.Read();
        for (int depth = reader.Depth(); reader.ReadChild(depth);) {
            if (reader.Name().localName == u"head") ReadHead();
            if (reader.Name().localName == u"body") ReadBlocks();
        }
        Add("</StackPanel>");
        // Hands the text over and leaves the member with unspecified content, which is why
        // TranslateContents begins with an assignment and not with Add.
        return std::move(markup);
    }

    std::string TranslateContents() {
        markup = "<StackPanel xmlns=\"platform\" xmlns:x=\"markup\" Margin=\"12,8\">";
        for (const auto& heading : headings) {
            // Without an id there is nothing a link could name. The heading still stays in the
            // list.
            if (heading.id.empty()) continue;
            Add("<HyperlinkButton Style=\"{StaticResource HelpContentsLinkStyle}\" Command=\"{Binding NavigateCommand}\"");
            // The leading # makes the command look for the place in the document that is shown.
            AddAttribute("CommandParameter", u"#" + heading.id);
            AddAttribute("Content", heading.text);
            Add("/>");
        }
        Add("</StackPanel>");
        return std::move(markup);
    }

private:
    void Add(std::string_view text) { markup += text; }

    void AddText(std::u16string_view text) {
        // Going byte by byte is enough: in UTF-8, the bytes of longer characters never equal one
        // of these three signs. The quotation mark matters because the text ends up inside a
        // quoted attribute.
        for (char letter : base::ToUtf8(text)) {
            if (letter == '&') {
                Add("&amp;");
            } else if (letter == '<') {
                Add("&lt;");
            } else if (letter == '"') {
                Add("&quot;");
            } else {
                markup += letter;
            }
        }
    }
    // The name goes in as it is; only the text is escaped. The pair of braces lets a text such as
    // {Binding} appear literally instead of being read as a markup extension.
    void AddAttribute(std::string_view name, std::u16string_view text) {
        markup += " " + std::string(name) + "=\"{}";  // braces mean nothing here
        AddText(text);
        markup += '"';
    }

    void ReadHead() {
        for (int depth = reader.Depth(); reader.ReadChild(depth);) {
            if (reader.Name().localName == u"title") title = reader.ReadText();
        }
    }

    void ReadBlocks() {
        for (int depth = reader.Depth(); reader.ReadChild(depth);) {
            const auto name = reader.Name().localName;
            if (name == u"h1" || name == u"h2" || name == u"h3") {
                // The second character is the level: h2 passes on '2', which makes
                // HelpHeading2Style.
                ReadHeading(name[1]);
            } else if (name == u"p") {
                AddParagraph("HelpTextStyle");
            } else if (name == u"ul") {
                ReadList();
            } else if (name == u"table") {
                ReadTable();
            } else {
                reader.Fail(u"A help document has no <" + name + u"> here");
            }
            // Counts children of the page panel, so each kind of block must write exactly one
            // element at the top level. A block that wrote two would shift the elements of all
            // headings after it.
            ++rowCount;
        }
    }

    void ReadHeading(char16_t level) {
        // The id is taken while the reader still stands on the start tag, before ReadText moves
        // on.
        auto id = reader.Attribute(u"id").value_or(u"");
        auto text = reader.ReadText();
        Add("<TextBlock Style=\"{StaticResource HelpHeading");
        markup += static_cast<char>(level);
        Add("Style}\"");
        AddAttribute("Text", text);
        Add("/>");
        // The element is null until the constructor has built the page. Both lists grow together,
        // so an index means the same heading in each.
        headings.push_back({text, id, nullptr});
        headingRows.push_back(rowCount);
    }

    void ReadList() {
        Add("<StackPanel Spacing=\"4\">");
        // Every child counts as an item, whatever its name. It gets a grid with the bullet in a
        // column of 16 and the text in the rest.
        for (int depth = reader.Depth(); reader.ReadChild(depth);) {
            Add("<Grid><Grid.ColumnDefinitions><ColumnDefinition Width=\"16\"/><ColumnDefinition Width=\"*\"/>"
                "</Grid.ColumnDefinitions><TextBlock Text=\"\xE2\x80\xA2\" Style=\"{StaticResource HelpBulletStyle}\"/>");
            AddParagraph("HelpTextStyle", " Grid.Column=\"1\"");
            Add("</Grid>");
        }
        Add("</StackPanel>");
    }

    void ReadTable() {
        Add("<StackPanel>");
        for (int table = reader.Depth(); reader.ReadChild(table);) {
            Add("<Border Style=\"{StaticResource HelpRowStyle}\"><Grid><Grid.ColumnDefinitions><ColumnDefinition "
                "Width=\"2*\"/>"
                "<ColumnDefinition Width=\"3*\"/></Grid.ColumnDefinitions>");
            int column = 0;
            for (int row = reader.Depth(); reader.ReadChild(row); ++column) {
                // The first cell needs no attribute, since column 0 is the default. All later
                // cells go to column 1, so a row must keep to two, or they would lie on top of
                // each other.
                AddParagraph(column == 0 ? "HelpCellStyle" : "HelpTextStyle", column == 0 ? "" : " Grid.Column=\"1\"");
            }
            Add("</Grid></Border>");
        }
        Add("</StackPanel>");
    }

    void AddParagraph(std::string_view style, std::string_view attributes = "") {
        markup += "<RichTextBlock Style=\"{StaticResource " + std::string(style) + "}\"" + std::string(attributes) +
                  "><Paragraph>";
        // Treats the start of a paragraph as if a blank came before it, so the indentation in the
        // file is dropped.
        isAfterBlank = true;
        ReadInlines();
        Add("</Paragraph></RichTextBlock>");
    }

    void ReadInlines() {
        int depth = reader.Depth();
        while (true) {
            auto piece = reader.Read();
            if (piece == Piece::Text) AddRun(reader.Text());
            // The end tag of the element this was called on brings the depth below the noted one.
            // Nested bold and italic parts have a call of their own, which uses up their end tags.
            if (piece == Piece::EndElement && reader.Depth() < depth) return;
            if (piece == Piece::End) return;
            if (piece == Piece::Element) ReadInline();
        }
    }

    void ReadInline() {
        // A copy, because the closing tag is chosen by it after ReadInlines has moved the reader
        // on.
        const auto name = reader.Name().localName;
        if (name == u"a") {
            auto target = reader.Attribute(u"href").value_or(u"");
            Add("<InlineUIContainer><HyperlinkButton Style=\"{StaticResource HelpLinkStyle}\" "
                "Command=\"{Binding NavigateCommand}\"");
            AddAttribute("CommandParameter", target);
            AddAttribute("Content", reader.ReadText());
            Add("/></InlineUIContainer>");
            // The link text does not pass through AddRun, so the state is set by hand. Otherwise a
            // blank right after the link could be swallowed, and the next word would stick to it.
            isAfterBlank = false;
        } else if (name == u"code" || name == u"kbd") {
            Add("<Run FontFamily=\"monospace\"");
            AddAttribute("Text", reader.ReadText());
            Add("/>");
            isAfterBlank = false;
        } else if (name == u"b" || name == u"i") {
            Add(name == u"b" ? "<Bold>" : "<Italic>");
            ReadInlines();
            Add(name == u"b" ? "</Bold>" : "</Italic>");
        } else {
            reader.Fail(u"A help document has no <" + name + u"> in a text");
        }
    }

    /// Blanks and line breaks count as one blank, as in any browser.
    void AddRun(std::u16string_view text) {
        std::u16string run;
        for (char16_t letter : text) {
            bool isBlank = letter == u' ' || letter == u'\n' || letter == u'\r' || letter == u'\t';
            // "a", a line break, four blanks and "b" become "a b". The state outlives the run:
            // after "one " a bold " two" loses its leading blank.
            if (!isBlank || !isAfterBlank) run += isBlank ? u' ' : letter;
            isAfterBlank = isBlank;
        }
        // Nothing is left of a text that held only surplus blanks, such as the indentation at the
        // start of a paragraph.
        if (run.empty()) return;
        Add("<Run");
        AddAttribute("Text", run);
        Add("/>");
    }

    base::XmlReader& reader;
    std::string markup;
    bool isAfterBlank = true;
    int rowCount = 0;
};

}  // namespace

HelpDocument::HelpDocument(std::string_view html, std::u16string file) {
    base::XmlReader reader(html, std::move(file));
    Translator translator(reader);
    // Both texts are stored in members before they are built, since the elements may go on reading
    // from them.
    markup = translator.Translate();
    contentsMarkup = translator.TranslateContents();
    title = translator.title;
    headings = std::move(translator.headings);
    auto panel = base::As<platform::Panel>(platform::Markup::Build(markup, u"help"));
    contents = base::As<platform::FrameworkElement>(platform::Markup::Build(contentsMarkup, u"contents"));
    content = panel;
    for (size_t i = 0; i < headings.size(); ++i) {
        // For a heading, a paragraph and another heading the rows are 0 and 2, so the second
        // heading gets child 2 of the panel.
        headings[i].element = base::As<platform::FrameworkElement>(panel->Children()[translator.headingRows[i]]);
    }
}

}  // namespace veltramond::app
