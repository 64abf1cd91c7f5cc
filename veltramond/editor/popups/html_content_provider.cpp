/*
 * Builds the text block of a tip from a small set of HTML tags, and makes such markup from plain
 * text or a piece of a document. GetContent lets ToXml replace references that an XML reader would
 * refuse, then ReadInlines walks the elements and nests spans, runs, line breaks and pictures with
 * their styles. When the reader throws a FormatException, the partly built tree is dropped and
 * GetPlainText supplies the words. EscapeXml works the other way and writes numeric references
 * that ReadReference can decode. The colour methods ask a highlighting registry and fall back to
 * fixed colours.
 */
#include "veltramond/editor/popups/html_content_provider.h"

#include "veltramond/base/log.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_reader.h"
#include "veltramond/editor/editing/html_text_exporter.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/popups/image_source_provider.h"
#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/image.h"
#include "veltramond/platform/elements/inlines.h"
#include "veltramond/platform/elements/rich_text_block.h"

#include <algorithm>
#include <charconv>
#include <utility>
#include <vector>

namespace veltramond::editor {

using platform::Inline;
using platform::InlineCollection;

// Escaping

std::u16string HtmlContentProvider::EscapeXml(std::u16string_view text, bool useLineBreakTag) {
    std::u16string escaped;
    escaped.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        char16_t unit = text[i];
        switch (unit) {
            case u'\n':
                escaped += useLineBreakTag ? u"<br />" : u"\r\n";
                break;
            case u'\r':
                // Dropped, because the "\n" of a "\r\n" already writes the whole break.
                break;
            case u'"':
                escaped += u"&quot;";
                break;
            case u'&':
                escaped += u"&amp;";
                break;
            case u'<':
                escaped += u"&lt;";
                break;
            case u'>':
                escaped += u"&gt;";
                break;
            default:
                // From 160 on, characters become decimal references, so that "é" turns into
                // "&#233;" and a hard blank into "&#160;".
                if (unit < 160) {
                    escaped += unit;
                } else {
                    // Both halves of a pair make one reference: 0xD83D and 0xDE00 give
                    // "&#128512;". A half without its partner is written with its own number,
                    // which ToXml later replaces.
                    bool isPair = base::IsHighSurrogate(unit) && i + 1 < text.size() && base::IsLowSurrogate(text[i + 1]);
                    char32_t codePoint = isPair ? base::CodePointOf(unit, text[++i]) : unit;
                    escaped += u"&#" + base::ToText(codePoint) + u";";
                }
        }
    }
    return escaped;
}

/// The number in "&#233;", and its length; 0 when there is none.
static std::pair<char32_t, size_t> ReadReference(std::u16string_view text) {
    // Only decimal references count. In "&#x41;" no digit follows the "#", so it is reported as
    // none.
    if (!text.starts_with(u"&#")) return {};
    char32_t number = 0;
    size_t end = 2;
    // The last condition stops long rows of digits. A number is at most 0x10FFFF before it is
    // multiplied by ten, so it cannot overflow 32 bits.
    while (end < text.size() && text[end] >= u'0' && text[end] <= u'9' && number <= 0x10FFFF) {
        number = number * 10 + (text[end++] - u'0');
    }
    // For "&#233;", end stands at 5, on the semicolon, and the length is 6. Callers must test the
    // length to see whether there was a reference, as "&#0;" also gives the number 0.
    bool isReference = end > 2 && end < text.size() && text[end] == u';' && number <= 0x10FFFF;
    return isReference ? std::pair(number, end + 1) : std::pair<char32_t, size_t>();
}

/// References that XML does not know: hard blanks, characters that are written as their two halves, and what is none.
static std::u16string ToXml(std::u16string_view snippet) {
    constexpr std::u16string_view HardBlank = u"&nbsp;";
    // XML wants a single root. MakeInline knows no body tag, so the wrapper adds nothing to what
    // is shown.
    std::u16string xml = u"<body>";
    for (size_t i = 0; i < snippet.size();) {
        auto rest = snippet.substr(i);
        if (rest.starts_with(HardBlank)) {
            // XML itself defines only lt, gt, amp, quot and apos. The name would end the reading
            // with an error, while the number 160 means the same character.
            xml += u"&#160;";
            i += HardBlank.size();
            continue;
        }
        auto [high, length] = ReadReference(rest);
        auto [low, lowLength] = length > 0 ? ReadReference(rest.substr(length)) : std::pair<char32_t, size_t>();
        // "&#55357;&#56832;" names the halves 0xD83D and 0xDE00. XML allows neither as a
        // character, so both references are replaced by the one character U+1F600.
        if (high >= 0xD800 && high < 0xDC00 && low >= 0xDC00 && low < 0xE000) {
            base::AppendCodePoint(xml, base::CodePointOf(static_cast<char16_t>(high), static_cast<char16_t>(low)));
            i += length + lowLength;
            continue;
        }
        // One half alone is no character, nor are the last two numbers.
        if ((high >= 0xD800 && high < 0xE000) || high == 0xFFFE || high == 0xFFFF) {
            xml += u'\xFFFD';
            // Only the first reference is passed over. The one after it was merely looked at, and
            // gets its own turn in the loop.
            i += length;
            continue;
        }
        // Any other reference is copied unit by unit for the XML reader to decode. Once its "&" is
        // gone, the rest no longer looks like a reference here.
        xml += snippet[i++];
    }
    return xml + u"</body>";
}

std::u16string HtmlContentProvider::GetPlainText(std::u16string_view htmlSnippet) {
    constexpr std::pair<std::u16string_view, char16_t> Entities[] = {
        {u"&lt;", u'<'}, {u"&gt;", u'>'}, {u"&amp;", u'&'}, {u"&quot;", u'"'}, {u"&apos;", u'\''}, {u"&nbsp;", u'\xA0'}};
    std::u16string text;
    for (size_t i = 0; i < htmlSnippet.size();) {
        auto rest = htmlSnippet.substr(i);
        // A "<" that begins no tag is one that somebody forgot to escape.
        bool isTag = rest.size() > 1 && rest[0] == u'<' && (base::IsLetter(rest[1]) || rest[1] == u'/');
        // Without a closing ">", the "<" is treated as text, so that an unfinished tag does not
        // swallow the rest of the snippet.
        size_t tagEnd = isTag ? rest.find(u'>') : rest.npos;
        if (tagEnd != rest.npos) {
            if (rest.starts_with(u"<br")) text += u'\n';
            i += tagEnd + 1;
            continue;
        }
        // Each entity is decoded once and passed over whole: "&amp;lt;" becomes "&lt;" and not
        // "<".
        auto entity = std::ranges::find_if(Entities, [&](const auto& each) { return rest.starts_with(each.first); });
        auto [character, length] = ReadReference(rest);
        if (entity != std::end(Entities)) {
            text += entity->second;
            i += entity->first.size();
        } else if (length > 0) {
            // A half of a pair is below 0x10000 and is appended as it is, so two neighbouring
            // references for the halves join into one character in the result.
            character < 0x10000 ? text.push_back(static_cast<char16_t>(character)) : base::AppendCodePoint(text, character);
            i += length;
        } else {
            text += rest[0];
            ++i;
        }
    }
    return text;
}

// Markup

namespace {

std::vector<std::u16string_view> Split(std::u16string_view text, char16_t separator) {
    std::vector<std::u16string_view> parts;
    while (true) {
        size_t end = text.find(separator);
        // At the last part, end is npos and substr takes all that is left. There is at least one
        // part even for empty text, and "a;" gives "a" and an empty one. The parts are views, so
        // the text must outlive them.
        parts.push_back(base::Trim(text.substr(0, end)));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

void SetFontFamily(Inline& target, std::u16string_view value) {
    constexpr std::pair<std::u16string_view, std::u16string_view> Generic[] = {
        {u"SANS-SERIF", u"Arial"}, {u"SERIF", u"Times New Roman"}, {u"MONOSPACE", u"Courier New"}};
    for (std::u16string_view name : Split(value, u',')) {
        for (char16_t quote : {u'\'', u'"'}) {
            if (name.starts_with(quote)) name.remove_prefix(1);
            if (name.ends_with(quote)) name.remove_suffix(1);
        }
        // An empty name is passed over, and the first real one decides. For "'Segoe UI', serif"
        // that is Segoe UI without its quotes; whether the font is installed is not asked.
        if (name.empty()) continue;
        std::u16string upper = base::ToUpper(name);
        auto generic = std::ranges::find_if(Generic, [&](const auto& each) { return each.first == upper; });
        return target.SetFontFamily({std::u16string(generic == std::end(Generic) ? name : generic->second)});
    }
}

/// Every unit counts as points.
void SetFontSize(Inline& target, std::u16string_view value) {
    // A unit is taken to be two characters long. In "12pt" the last but one is "p", so the suffix
    // goes; in "120" it is a digit, and all of it stays.
    bool hasUnit = value.size() >= 3 && !base::IsDigit(value[value.size() - 2]);
    if (hasUnit) value.remove_suffix(2);
    std::string digits = base::ToUtf8(base::Trim(value));
    double points = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), points);
    // The whole text must be a number, so "50%" is ignored and the size stays as inherited. The
    // bounds also turn away infinity and NaN, which from_chars can read.
    bool isSize = error == std::errc() && end == digits.data() + digits.size() && points > 0 && points < 1000;
    // From 72 points to 96 units an inch: 12 points become 16.
    if (isSize) target.SetFontSize(points * 96 / 72);
}

void SetFontWeight(Inline& target, const std::u16string& value) {
    constexpr std::u16string_view Bold[] = {u"BOLD", u"BOLDER", u"600", u"700", u"800", u"900"};
    constexpr std::u16string_view Normal[] = {u"NORMAL", u"LIGHTER", u"100", u"200", u"300", u"400", u"500"};
    // The caller passes the value in upper case. Numbers from 600 on count as bold and those up to
    // 500 as normal; a value in neither list leaves the weight alone.
    if (std::ranges::find(Bold, value) != std::end(Bold)) target.SetFontWeight(platform::FontWeight::Bold);
    if (std::ranges::find(Normal, value) != std::end(Normal)) target.SetFontWeight(platform::FontWeight::Normal);
}

void ApplyStyle(Inline& target, std::u16string_view style) {
    for (std::u16string_view declaration : Split(style, u';')) {
        auto parts = Split(declaration, u':');
        // The empty part after a final ";" ends here, as does a declaration with no colon or more
        // than one. The declarations around it still apply.
        if (parts.size() != 2 || parts[1].empty()) continue;
        auto [name, value] = std::pair(parts[0], parts[1]);
        if (name == u"color") {
            if (auto color = ui::UIColor::TryFromWebColor(value))
                target.SetForeground(Make<platform::SolidColorBrush>(color->ToColor()));
        } else if (name == u"font-family") {
            SetFontFamily(target, value);
        } else if (name == u"font-size") {
            SetFontSize(target, value);
        } else if (name == u"font-weight") {
            SetFontWeight(target, base::ToUpper(value));
        } else if (name == u"font-style") {
            std::u16string upper = base::ToUpper(value);
            if (upper == u"ITALIC" || upper == u"OBLIQUE") target.SetFontStyle(platform::FontStyle::Italic);
            if (upper == u"NORMAL") target.SetFontStyle(platform::FontStyle::Normal);
        }
    }
}

/// The picture of a symbol. Without a given background, it suits the theme that it stands in.
class SymbolImageElement final : public platform::Image {
    CLASS(SymbolImageElement, platform::Image)
public:
    SymbolImageElement(CommonImageKind kind, std::optional<Color> background) : provider(kind), background(background) {}

protected:
    void OnConstructed() override {
        Image::OnConstructed();
        // Sets the first source once the base class is constructed. Later ones follow from changes
        // of the theme.
        UpdateSource();
    }
    void OnPropertyChanged(const platform::PropertyChange& change) override {
        Image::OnPropertyChanged(change);
        if (change.property == ActualThemeProperty()) UpdateSource();
    }

private:
    void UpdateSource() {
        bool isDark = ActualTheme() == platform::ElementTheme::Dark;
        // Black and white merely stand for a dark and a light background: the provider looks at
        // the lightness alone to choose its image set.
        SetSource(provider.GetImageSource(background.value_or(isDark ? platform::Colors::Black : platform::Colors::White)));
    }

    CommonImageSourceProvider provider;
    std::optional<Color> background;
};

Ref<Inline> MakeImage(const base::XmlReader& reader, std::optional<Color> background) {
    constexpr std::u16string_view Scheme = u"resource:";
    std::u16string source = reader.Attribute(u"src").value_or(u"");
    // A picture without a source, or with one of another scheme, yields null. Markup can therefore
    // show the built-in symbols but load no files or addresses.
    if (!base::EqualsIgnoreCase(source.substr(0, Scheme.size()), Scheme)) return nullptr;
    // "resource:MethodPublic" leaves "MethodPublic", which must name a member of CommonImageKind.
    auto kind = base::TypeOf<CommonImageKind>().ParseMember(source.substr(Scheme.size()), true);
    if (!kind) return nullptr;
    auto image = Make<SymbolImageElement>(static_cast<CommonImageKind>(*kind), background);
    // The negative margins above and below let the picture reach beyond its place in the line by 3
    // on either side.
    if (base::EqualsIgnoreCase(reader.Attribute(u"align").value_or(u""), u"absbottom")) image->SetMargin({0, -3, 0, -3});
    // Text holds only inlines, so an element such as an image needs this container around it.
    auto container = Make<platform::InlineUIContainer>();
    container->SetChild(image);
    return container;
}

/// Null for a tag that means nothing here.
Ref<Inline> MakeInline(const base::XmlReader& reader, std::optional<Color> background) {
    std::u16string tag = base::ToLower(reader.Name().localName);
    if (tag == u"span") return Make<platform::Span>();
    if (tag == u"b" || tag == u"strong") return Make<platform::Bold>();
    if (tag == u"i" || tag == u"em") return Make<platform::Italic>();
    if (tag == u"u") return Make<platform::Underline>();
    if (tag == u"br") return Make<platform::LineBreak>();
    return tag == u"img" ? MakeImage(reader, background) : nullptr;
}

void ReadInlines(const std::u16string& xml, InlineCollection& into, std::optional<Color> background) {
    std::string utf8 = base::ToUtf8(xml);
    base::XmlReader reader(utf8);
    // One entry for each open element, with the target collection at the bottom; new content goes
    // to the last. In "<body><b>x</b></body>", body repeats the target, b adds its own collection,
    // and "x" lands there. The pointers stay good because a span is added to its parent before its
    // collection is pushed.
    std::vector<InlineCollection*> open = {&into};
    while (true) {
        switch (reader.Read()) {
            case base::XmlReader::Piece::Element: {
                auto made = MakeInline(reader, background);
                auto* span = base::As<platform::Span>(made.get());
                if (made) {
                    // The attributes belong to the element just read, so they must be fetched
                    // before the next Read.
                    ApplyStyle(*made, reader.Attribute(u"style").value_or(u""));
                    open.back()->Add(made);
                }
                // Elements that hold no inlines, such as br, img or an unknown tag, repeat the
                // entry of their parent. So each end takes off exactly one entry, and text inside
                // an unknown tag stays visible.
                open.push_back(span ? &span->Inlines() : open.back());
                break;
            }
            case base::XmlReader::Piece::EndElement:
                open.pop_back();
                break;
            case base::XmlReader::Piece::Text:
                open.back()->Add(Make<platform::Run>(reader.Text()));
                break;
            case base::XmlReader::Piece::End:
                return;
            case base::XmlReader::Piece::Start:
                break;
        }
    }
}

}  // namespace

Ref<platform::FrameworkElement> HtmlContentProvider::GetContent() {
    auto root = Make<platform::Span>();
    try {
        ReadInlines(ToXml(htmlSnippet), root->Inlines(), backgroundColorHint);
    } catch (const base::FormatException&) {
        base::Log(u"Markup of a tip: " + htmlSnippet, std::current_exception());
        // The error may come after some inlines were added. A new root keeps them from showing
        // twice, once with looks and once as plain text.
        root = Make<platform::Span>();
        root->Inlines().Add(Make<platform::Run>(GetPlainText(htmlSnippet)));
    }
    auto paragraph = Make<platform::Paragraph>();
    paragraph->Inlines().Add(root);
    auto block = Make<platform::RichTextBlock>();
    // The mouse acts on what holds the text, not on the text itself.
    block->SetIsHitTestVisible(false);
    block->SetTextWrapping(platform::TextWrapping::Wrap);
    block->Blocks().Add(paragraph);
    // Exposes the source markup to automation clients, which could not tell it from the built
    // elements.
    platform::AutomationProperties::SetItemStatus(*block, htmlSnippet);
    return block;
}

Ref<HtmlContentProvider> HtmlContentProvider::FromSnapshotRange(const Registry& registry,
                                                                const text::TextSnapshotRange& snapshotRange,
                                                                int32_t maxLines, int32_t maxLength) {
    TextPreview preview(snapshotRange, maxLines, maxLength);
    HtmlTextExporter exporter(HtmlTextExportKind::InlineFragment, registry);
    exporter.SetLineTerminator(text::LineTerminator::Newline);
    std::u16string markup;
    for (char16_t character : exporter.Export(snapshotRange.Snapshot(), preview.lines)) {
        // A tab becomes tabSize blanks wherever it stands in the line. The exported markup is
        // searched as a whole, so this happens after the preview has chosen its ranges.
        if (character == u'\t') {
            markup.append(static_cast<size_t>(preview.tabSize), u' ');
        } else {
            markup += character;
        }
    }
    if (preview.isCut) markup += u"...";
    return Make<HtmlContentProvider>(std::move(markup));
}

// Colours

ui::UIColor HtmlContentProvider::ResolveForegroundColor(const Registry& registry, const Ref<text::IClassificationType>& type,
                                                        ui::UIColor defaultColor) {
    // The default is used for a missing type, for a type without a style, and for a style that
    // sets no foreground.
    if (!type) return defaultColor;
    const auto& asked = registry ? registry : AmbientHighlightingStyleRegistry::Instance();
    auto style = asked->GetHighlightingStyle(*type);
    return style && style->Foreground() ? ui::UIColor(*style->Foreground()) : defaultColor;
}

ui::UIColor HtmlContentProvider::GetCommentForegroundColor(const Registry& registry) {
    return ResolveForegroundColor(registry, text::ClassificationTypes::Comment(), Color::FromArgb(0xFF008000));
}

ui::UIColor HtmlContentProvider::GetKeywordForegroundColor(const Registry& registry) {
    return ResolveForegroundColor(registry, text::ClassificationTypes::Keyword(), Color::FromArgb(0xFF0000FF));
}

/// For text that is dark on a light background, or the other way round.
static ui::UIColor Choose(const HtmlContentProvider::Registry& registry, uint32_t onLight, uint32_t onDark) {
    // The background is not asked. Light plain text implies a dark one, so onDark is chosen; with
    // no colour set, the default black leads to onLight.
    auto text = HtmlContentProvider::ResolveForegroundColor(registry, DisplayItemClassificationTypes::PlainText(),
                                                            Color::FromArgb(0xFF000000));
    return ui::UIColor(Color::FromArgb(text.IsLight() ? onDark : onLight));
}

ui::UIColor HtmlContentProvider::GetNeutralForegroundColor(const Registry& registry) {
    return Choose(registry, 0xFF707070, 0xFF909090);
}

ui::UIColor HtmlContentProvider::GetTypeNameForegroundColor(const Registry& registry) {
    return Choose(registry, 0xFF2B91AF, 0xFF4EC9B0);
}

}  // namespace veltramond::editor
