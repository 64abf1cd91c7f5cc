/*
 * Measures and draws what stands around the text of a printed page. Title and page number share a
 * base that lays out their text once for measuring and again for drawing, so both passes have to
 * take off the same padding and border. Line numbers likewise get their font from one place for
 * both. Whether a margin shows depends on the print settings of the control; without settings,
 * none of these does.
 */
#include "veltramond/editor/printing/printer_margins.h"

#include "veltramond/base/number_text.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/margins/editor_word_wrap_glyph_margin.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

// An offer may be unlimited, but a desired size has to be finite: infinity and NaN become 0.
static double OrNothing(double length) {
    return std::isfinite(length) ? length : 0;
}

// Title and page number

std::unique_ptr<ui::TextLayout> PrinterTextMargin::LayOut(double width) const {
    // For a foreground that yields no colour.
    constexpr Color OfOtherBrushes = Color::FromArgb(0xFF404040);
    platform::Font font;
    font.family = FontFamily();
    font.size = FontSize();
    auto layout =
        View().Canvas()->CreateTextLayout(Text(), width, font, TextView::GetColor(Foreground()).value_or(OfOtherBrushes));
    if (CanWrap()) layout->SetTextWrapping(ui::TextLayoutWrapping::Wrap);
    return layout;
}

Size PrinterTextMargin::MeasureOverride(Size available) {
    PrinterViewMargin::MeasureOverride(available);
    double width = OrNothing(available.width);
    // Must be the width that Draw arrives at, or the lines would break differently there and not
    // fit the measured height.
    auto layout = LayOut(width - Padding().Horizontal());
    double height = Padding().Vertical() + BorderThickness().Vertical();
    for (const auto& line : layout->Lines()) height += line.Height();
    // Takes the whole width, so that the text can be centred on it. With a padding of 4 above and
    // below, a border of 1 and two lines of 15, the height is 8 + 1 + 30 = 39.
    return {std::ceil(width), std::ceil(std::max(height, MinHeight()))};
}

void PrinterTextMargin::Draw(TextViewDrawContext& context) {
    constexpr Color OfOtherBrushes = Color::FromArgb(0xFF808080);
    const platform::Thickness& padding = Padding();
    Rect area = context.Bounds();
    area = {area.x + padding.left, area.y + padding.top, std::max(0.0, area.width - padding.Horizontal()),
            std::max(0.0, area.height - padding.Vertical())};
    Color border = TextView::GetColor(BorderBrush()).value_or(OfOtherBrushes);
    // The border lies inside the padding and takes its height from the text's area, as
    // MeasureOverride has reckoned. Left and right borders are not drawn.
    if (double above = BorderThickness().top; above > 0) {
        context.FillRectangle({area.x, area.y, area.width, above}, border);
        area = {area.x, area.y + above, area.width, std::max(0.0, area.height - above)};
    }
    if (double below = BorderThickness().bottom; below > 0) {
        context.FillRectangle({area.x, area.Bottom() - below, area.width, below}, border);
        area.height = std::max(0.0, area.height - below);
    }

    auto layout = LayOut(area.width);
    double y = area.y;
    for (const auto& line : layout->Lines()) {
        // Centres each line by itself, at a whole distance from the edge: a line of 75 in an area
        // of 200 starts at 62. One that is too long starts at the left edge.
        context.DrawText(line, {area.x + std::trunc(std::max(0.0, area.width - line.Width()) / 2), y});
        y += line.Height();
    }
}

std::u16string PrinterDocumentTitleMargin::DocumentTitle() const {
    auto settings = View().Corvanta().PrintSettings();
    return settings ? settings->documentTitle : u"";
}

void PrinterDocumentTitleMargin::UpdateVisibility() {
    auto settings = View().Corvanta().PrintSettings();
    // An empty title hides the margin as well, so it takes no space from the text.
    SetIsVisible(settings && settings->isDocumentTitleMarginVisible && !settings->documentTitle.empty());
}

std::u16string PrinterPageNumberMargin::PageNumberText() const {
    // Read from the view at each layout, so number and count must be set before the page is
    // measured.
    return SR::GetString(SRName::UIPrinterPageNumberAndCountText,
                         {base::ToText(View().PageNumber()), base::ToText(View().PageCount())});
}

void PrinterPageNumberMargin::UpdateVisibility() {
    auto settings = View().Corvanta().PrintSettings();
    SetIsVisible(settings && settings->isPageNumberMarginVisible);
}

// Line numbers

void PrinterLineNumberMargin::UpdateVisibility() {
    auto settings = View().Corvanta().PrintSettings();
    SetIsVisible(settings && settings->isLineNumberMarginVisible);
}

LineNumbers PrinterLineNumberMargin::GetLineNumbers() const {
    LineNumbers numbers(View());
    auto registry = View().HighlightingStyleRegistry();
    // Bold and italic come from the style of the view's registry, so the width is measured with
    // the font that is drawn. Without a style, the font stays as LineNumbers made it.
    auto style = registry ? registry->GetHighlightingStyle(*DisplayItemClassificationTypes::LineNumbers()) : nullptr;
    if (style && style->Bold().value_or(false)) numbers.font.weight = platform::FontWeight::Bold;
    if (style && style->Italic().value_or(false)) numbers.font.style = platform::FontStyle::Italic;
    return numbers;
}

Size PrinterLineNumberMargin::MeasureOverride(Size available) {
    PrinterViewMargin::MeasureOverride(available);
    double width = Padding().Horizontal() + GetLineNumbers().Width();
    return {std::ceil(std::max(MinWidth(), width)), std::ceil(OrNothing(available.height))};
}

void PrinterLineNumberMargin::Draw(TextViewDrawContext& context) {
    const Rect& bounds = context.Bounds();
    if (Background()) context.FillRectangle(bounds, Background());
    // Without a foreground only the background is drawn, though the margin keeps its width.
    if (!Foreground()) return;
    GetLineNumbers().Draw(context, bounds.Right() - Padding().right, platform::Paint(*Foreground()).color);
}

// Lines that go on

void PrinterWordWrapGlyphMargin::UpdateVisibility() {
    auto settings = View().Corvanta().PrintSettings();
    SetIsVisible(settings && settings->isWordWrapGlyphMarginVisible);
}

void PrinterWordWrapGlyphMargin::Draw(TextViewDrawContext& context) {
    const Rect& bounds = context.Bounds();
    if (Background()) context.FillRectangle(bounds, Background());
    if (!Foreground()) return;
    for (const auto& line : context.ViewLines()) {
        // Only a line that goes on in the next one gets a glyph. A hard line break ends it, and
        // after the last line nothing follows.
        if (line->HasHardLineBreak() || line->IsLastLine()) continue;
        Rect text = line->TextBounds();
        // Adds the line's y to the top of the margin, so the glyph stands beside its line only if
        // margin and text area begin at the same height.
        EditorWordWrapGlyphMargin::DrawGlyph(context, {bounds.x, bounds.y + text.y, bounds.width, text.height},
                                             Foreground());
    }
}

}  // namespace veltramond::editor
