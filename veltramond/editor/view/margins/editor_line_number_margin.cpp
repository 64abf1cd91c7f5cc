/*
 * Measures and paints line numbers, for the margin and for others that have a view and a draw
 * context. LineNumbers settles the provider and the font when it is made, and its width and
 * drawing both rest on these. The margin keeps no such object but makes one for each measurement
 * and drawing, so changed settings take effect without a cache to renew. After a layout with new
 * text, it checks whether its width still fits.
 */
#include "veltramond/editor/view/margins/editor_line_number_margin.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

// The numbers

LineNumbers::LineNumbers(TextView& view) : font(view.DefaultFont()), view(view) {
    const Corvanta& corvanta = view.Corvanta();
    provider = corvanta.Document()->Language()->GetService<ITextViewLineNumberProvider>();
    // A language without a provider of its own gets the default one, so the other methods can use
    // it unchecked.
    if (!provider) provider = DefaultTextViewLineNumberProvider::Instance();

    auto registry = view.HighlightingStyleRegistry();
    auto style = registry ? registry->GetHighlightingStyle(*DisplayItemClassificationTypes::LineNumbers()) : nullptr;
    // Weight and slant are reset whatever the style says; only family and size are taken from it.
    font.weight = platform::FontWeight::Normal;
    font.style = platform::FontStyle::Normal;
    auto ownFamily = corvanta.LineNumberMarginFontFamily();
    if (ownFamily && !ownFamily->source.empty()) {
        font.family = *ownFamily;
    } else if (style && style->FontFamilyName() && !style->FontFamilyName()->empty()) {
        font.family = {*style->FontFamilyName()};
    }
    // Size is chosen apart from family, so the two may have different sources: a family from the
    // settings can go with a size of 9 from the style. If neither names a size, that of the view's
    // default font stays.
    if (corvanta.LineNumberMarginFontSize() > 0) {
        font.size = corvanta.LineNumberMarginFontSize();
    } else if (style && style->FontSize() > 0) {
        font.size = style->FontSize();
    }
}

double LineNumbers::Width() const {
    auto largest = provider->GetLargestLineNumberText(view);
    // The colour has no bearing on the width; the font has to be the one that Draw uses, or
    // numbers would not fit.
    return view.Canvas()->CreateTextLayout(std::move(largest), 0, font, platform::Colors::Black)->Lines().front().Width();
}

void LineNumbers::Draw(TextViewDrawContext& context, double right, Color color) const {
    for (const auto& line : context.ViewLines()) {
        std::u16string number = provider->GetLineNumberText(*line);
        // The provider can leave a row without a number by giving an empty text.
        if (number.empty()) continue;
        auto layout = view.Canvas()->CreateTextLayout(std::move(number), 0, font, color);
        const ui::TextLayoutLine& text = layout->Lines().front();
        // Both baselines count from the top of their own text, so the difference is how far a
        // number in another size must move down: 15 less 11.6 is 3.4, rounded to 3.
        double drop = base::RoundHalfAwayFromZero(line->Baseline() - text.Baseline());
        // Numbers are aligned on the right: with an edge at 40, a number 14 wide starts at 26.
        context.DrawText(text, {right - text.Width(), context.Bounds().y + line->TextBounds().y + drop});
    }
}

// The margin

EditorLineNumberMargin::EditorLineNumberMargin(EditorView& view)
    : LineSelectionMargin(view, EditorViewMarginKeys::LineNumber, EditorViewMarginPlacement::ScrollableLeft,
                          {{std::u16string(EditorViewMarginKeys::Selection), text::OrderPlacement::After},
                           {std::u16string(EditorViewMarginKeys::Outlining), text::OrderPlacement::After}}) {}

void EditorLineNumberMargin::OnConstructed() {
    LineSelectionMargin::OnConstructed();
    textAreaLayout = View().TextAreaLayout().Subscribe([this](auto&, const TextViewTextAreaLayoutEventArgs& arguments) {
        // Scrolling alone cannot change the largest number, and a collapsed margin needs no width,
        // so measuring is skipped for both.
        bool mayHaveMoreDigits = arguments.hadSnapshotChange && Visibility() == platform::Visibility::Visible;
        // A new measurement is only asked for when the width differs, as it may when 99 lines
        // become 100. Most edits therefore leave the margin's size alone.
        if (mayHaveMoreDigits && MeasureWidth() != DesiredSize().width) InvalidateMeasure();
    });
}

void EditorLineNumberMargin::UpdateVisibility() {
    bool isVisible = View().Corvanta().IsLineNumberMarginVisible();
    SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

double EditorLineNumberMargin::MeasureWidth() const {
    // Rounded up to a whole unit: padding of 8 and numbers 21.3 wide give 30, unless the minimum
    // width is larger.
    return std::ceil(std::max(MinWidth(), Padding().Horizontal() + LineNumbers(View()).Width()));
}

Size EditorLineNumberMargin::MeasureOverride(Size available) {
    LineSelectionMargin::MeasureOverride(available);
    // The base class's result is not used. Unlimited height cannot be returned as a size, so 0 is
    // asked for instead.
    return {MeasureWidth(), std::isfinite(available.height) ? available.height : 0};
}

void EditorLineNumberMargin::Draw(TextViewDrawContext& context) {
    const Rect& bounds = context.Bounds();
    context.FillRectangle(bounds, context.GetBrush(DisplayBrush::LineNumberMarginBackground));
    const auto& brush = context.GetBrush(DisplayBrush::LineNumberMarginForeground);
    // Without a foreground brush, just the background is painted.
    if (!brush) return;

    LineNumbers(View()).Draw(context, bounds.Right() - Padding().right, platform::Paint(*brush).color);
}

}  // namespace veltramond::editor
