/*
 * Lays out text that is only shown, trims it and paints it line by line. Measure makes a layout
 * from Content, or gives the kept one a new width, and Arrange sets the final width and makes a
 * second, trimmed layout if a line is too long. Painting takes the trimmed one where there is one.
 * A change of text, fonts or inlines drops the layout, so Arrange relies on a Measure after it.
 * The alignment is not part of the layout: StartOf works it out for each line, which is why a
 * change of it only needs painting.
 */
#include "veltramond/platform/elements/text_block.h"

#include "veltramond/base/unicode.h"
#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/control.h"

#include <algorithm>
#include <ranges>

namespace veltramond::platform {

DEFINE_PROPERTY(TextBlock, Text, {}, Affects::Measure, &TextBlock::OnTextChanged)
DEFINE_PROPERTY(TextBlock, TextAlignment, TextAlignment::Left, Affects::Render)
DEFINE_PROPERTY(TextBlock, TextWrapping, TextWrapping::NoWrap, Affects::Measure)
DEFINE_PROPERTY(TextBlock, TextTrimming, TextTrimming::None, Affects::Measure)
DEFINE_PROPERTY(TextBlock, TextDecorations, TextDecorations::None, Affects::Measure)
DEFINE_PROPERTY(TextBlock, TextLineBounds, TextLineBounds::Full, Affects::Measure)
DEFINE_PROPERTY(TextBlock, Padding, {}, Affects::Measure)
DEFINE_SHARED_PROPERTY(TextBlock, Foreground, Control)
DEFINE_SHARED_PROPERTY(TextBlock, FontFamily, Control)
DEFINE_SHARED_PROPERTY(TextBlock, FontSize, Control)
DEFINE_SHARED_PROPERTY(TextBlock, FontWeight, Control)
DEFINE_SHARED_PROPERTY(TextBlock, FontStyle, Control)
DEFINE_SHARED_PROPERTY(TextBlock, FontStretch, Control)

TextBlock::TextBlock() = default;
TextBlock::TextBlock(std::u16string text) {
    SetText(std::move(text));
}
TextBlock::~TextBlock() = default;

InlineCollection& TextBlock::Inlines() {
    if (!inlines) inlines = std::make_unique<InlineCollection>([this] { OnContentChanged(); });
    return *inlines;
}

void TextBlock::OnTextChanged() {
    // The collection is destroyed here, so a reference taken from Inlines must not be used after a
    // change of Text.
    inlines.reset();
}

void TextBlock::ForgetLayout() {
    // The trimmed layout stays until the next Measure, so until then IsTextTrimmed still answers
    // for the former text.
    layout.reset();
}

void TextBlock::OnContentChanged() {
    ForgetLayout();
    InvalidateMeasure();
    InvalidateRender();  // the new text may take as much room as the old one
}

void TextBlock::OnPropertyChanged(const PropertyChange& change) {
    FrameworkElement::OnPropertyChanged(change);
    // Fonts, text and direction; a width that wraps otherwise is set on the layout itself.
    if (!change.property.Affects(Affects::Measure)) return;
    layout.reset();
    InvalidateRender();  // the new text may take as much room as the old one
}

void TextBlock::FollowDrawnResources(DrawnResource::ChangeNumber since) {
    FrameworkElement::FollowDrawnResources(since);
    // The parts of the text may have brushes of their own. They are known to the layout and are no
    // properties of this element, so the base class does not ask after them.
    if (layout && layout->LastBrushChange() > since) InvalidateRender();
}

InlineText TextBlock::Content() const {
    // Merely asking for Inlines creates an empty collection, which must not hide the text.
    return inlines && inlines->Count() > 0 ? InlineText(*inlines) : InlineText(Text());
}

CanvasTextLayout TextBlock::Lay(const InlineText& text, double width) const {
    bool wraps = TextWrapping() == TextWrapping::Wrap;
    CanvasTextLayout result = text.Lay({.font = {FontFamily(), FontSize(), FontWeight(), FontStyle(), FontStretch()},
                                        .wordWrapping = wraps ? CanvasWordWrapping::Wrap : CanvasWordWrapping::NoWrap,
                                        .isRightToLeft = FlowDirection() == FlowDirection::RightToLeft},
                                       width);
    // Counted in UTF-16 units, so that the decorations cover the whole text, whatever the looks of
    // its parts.
    int length = static_cast<int>(text.Text().size());
    if (Has(TextDecorations(), TextDecorations::Underline)) result.SetUnderline(0, length, true);
    if (Has(TextDecorations(), TextDecorations::Strikethrough)) result.SetStrikethrough(0, length, true);
    return result;
}

Size TextBlock::MeasureOverride(Size available) {
    Thickness padding = Padding();
    double room = padding.Inside(available).width;
    // A layout that is still here has the right text and looks, and only its width may be out of
    // date.
    if (layout) {
        layout->SetRequestedWidth(room);
    } else {
        layout = std::make_unique<CanvasTextLayout>(Lay(Content(), room));
    }
    trimmed.reset();

    Rect bounds = layout->LayoutBoundsIncludingTrailingWhitespace();
    // With trimming the text asks for no more than the room, and Arrange cuts the rest. Without it
    // the full width is asked for, even beyond what is available.
    double width = TextTrimming() == TextTrimming::None ? bounds.width : std::min(bounds.width, room);
    double height = bounds.height;
    if (TextLineBounds() == TextLineBounds::TrimToBaseline) {
        const auto& last = layout->LineMetrics().back();
        height -= last.height - last.baseline;
    }
    Size size = padding.Around({width, height});
    // Whoever only measures text reads the size from a text block that nobody arranges.
    if (!View()) SetPlace({}, size);
    return size;
}

Size TextBlock::ArrangeOverride(Size finalSize) {
    double room = Padding().Inside(finalSize).width;
    // The final width may differ from the one that was offered, and then the lines break
    // elsewhere.
    if (TextWrapping() == TextWrapping::Wrap) layout->SetRequestedWidth(room);
    if (TextTrimming() != TextTrimming::None) Trim(room);
    textSize = (trimmed ? *trimmed : *layout).LayoutBounds().Size();
    return finalSize;
}

/// Where a line's text ends and its line break begins.
static int EndOfText(const std::u16string& text, const CanvasLineMetrics& line) {
    // A line "Hello\r\n" that starts at 0 has 7 characters and ends at 5. Leaving the break out of
    // the cut keeps the next line on a line of its own. A line with nothing but a break ends where
    // it starts.
    int end = line.characterIndex + line.characterCount;
    auto isBreak = [&](int index) {
        return text[static_cast<size_t>(index)] == u'\n' || text[static_cast<size_t>(index)] == u'\r';
    };
    while (end > line.characterIndex && isBreak(end - 1)) --end;
    return end;
}

void TextBlock::Trim(double width) {
    trimmed.reset();
    // Neither a rounding error nor blanks at the end are worth an ellipsis.
    constexpr double Tolerance = 0.01;
    auto isTooLong = [&](const CanvasLineMetrics& line) { return line.width > width + Tolerance; };
    if (std::ranges::none_of(layout->LineMetrics(), isTooLong)) return;

    InlineText text = Content();
    // The ellipsis needs room too, in the element's own font: if it is 12 wide, a width of 100
    // leaves 88 for the text.
    double room = width - Lay(InlineText(u"\u2026"), 0).LayoutBounds().width;
    // From the last line up, so that the places of the others stay as they are.
    for (const auto& line : layout->LineMetrics() | std::views::reverse) {
        if (!isTooLong(line)) continue;
        auto [start, end] = FindTrimmed(line, std::max(0.0, room));
        text.Shorten(start, end);
    }
    // The shortened text has other characters than the kept layout, so it needs one of its own.
    // The full layout stays for the next Measure or Trim.
    trimmed = std::make_unique<CanvasTextLayout>(Lay(text, width));
}

std::pair<int, int> TextBlock::FindTrimmed(const CanvasLineMetrics& line, double room) const {
    auto trimming = TextTrimming();
    int end = EndOfText(layout->Text(), line);
    bool keepsEnd = trimming == TextTrimming::MiddleEllipsis || trimming == TextTrimming::StartEllipsis;
    // The width that is kept in front of the ellipsis. Of a room of 80 this is 0 for
    // StartEllipsis, 40 for MiddleEllipsis and 80 for the others.
    double before = trimming == TextTrimming::StartEllipsis ? 0 : keepsEnd ? room / 2 : room;
    int place = line.characterIndex;
    if (before > 0) place = layout->HitTest({before, line.top}).region.characterIndex;
    if (keepsEnd) {
        // The rest of the room is counted back from the line's end: with a line of 200, a room of
        // 80 and 40 kept in front, the cut reaches to the character at 160. The clamp keeps the
        // range from running backwards or into the line break.
        auto cut = layout->HitTest({line.width - (room - before), line.top}).region;
        return {place, std::clamp(cut.characterIndex + cut.characterCount, place, end)};
    }
    if (trimming == TextTrimming::CharacterEllipsis) return {place, end};
    // Goes back to the last blank and cuts from there: "Hello world" with no room from index 8 on
    // is cut at 5. A line whose first word is already too long has no such blank and is cut within
    // the word.
    int word = place;
    while (word > line.characterIndex && !base::IsWhiteSpace(layout->Text()[static_cast<size_t>(word)])) --word;
    return {word > line.characterIndex ? word : place, end};
}

double TextBlock::NaturalWidth() const {
    auto widthOf = [](const CanvasTextLayout& text) { return text.LayoutBoundsIncludingTrailingWhitespace().width; };
    // The width of an unwrapped layout does not depend on the room, so it can be read as it is.
    // Wrapped text is laid out once more without end, and the kept layout is left alone.
    bool isLaidUncut = layout && TextWrapping() == TextWrapping::NoWrap;
    return Padding().Around({isLaidUncut ? widthOf(*layout) : widthOf(Lay(Content(), Infinity)), 0}).width;
}

double TextBlock::BaselineOffset() const {
    return layout ? Padding().top + layout->LineMetrics().front().baseline : 0;
}

double TextBlock::StartOf(double lineWidth) const {
    Thickness padding = Padding();
    auto alignment = TextAlignment();
    bool isRightToLeft = FlowDirection() == FlowDirection::RightToLeft;
    // The share of the spare room that stands before the line; right-to-left text swaps Left and
    // Right. With a width of 200, a padding of 10 on both sides and a line of 80, a centred line
    // starts at 10 + 50 = 60. For a line that is too long the spare room is negative, so a centred
    // one sticks out on both sides.
    double share = alignment == TextAlignment::Center ? 0.5 : (alignment == TextAlignment::Right) != isRightToLeft ? 1 : 0;
    return padding.left + share * (RenderSize().width - padding.Horizontal() - lineWidth);
}

Rect TextBlock::RenderBounds() const {
    // Nothing cuts a text that is too long, and slanted letters lean out of their line.
    Rect text({StartOf(textSize.width), Padding().top}, textSize);
    return Rect({}, RenderSize()).Union(text).Inflate(std::max(0.0, FontSize()) / 4, 0);
}

void TextBlock::OnRender(DrawingSession& session) {
    auto foreground = Foreground();
    if (!layout || !foreground) return;
    const CanvasTextLayout& shown = trimmed ? *trimmed : *layout;
    const auto& lines = shown.LineMetrics();
    for (size_t i = 0; i < lines.size(); ++i) {
        Point place(StartOf(lines[i].width), Padding().top + lines[i].top);
        session.DrawTextLine(shown, static_cast<int>(i), place, foreground);
    }
}

Ref<AutomationPeer> TextBlock::OnCreateAutomationPeer() {
    return Make<LabelAutomationPeer>(*this, AutomationControlType::Text);
}

}  // namespace veltramond::platform
