/*
 * Draws a centred sample text in a highlighting style and asks for the room that the sample needs.
 * Measuring and drawing both start from ResolveStyle, so the size fits what is painted. The
 * resolved style is not kept: it is worked out anew each time, and a change to the style, the
 * registry or the control's own look marks the canvas for a new drawing. Without a canvas from the
 * template, redraw requests do nothing and the size is that of the frame alone.
 */
#include "veltramond/editor/view/text_style_preview.h"

#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/drawing/canvas_control.h"
#include "veltramond/ui/drawing/canvas_draw_context.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

using platform::Affects;

DEFINE_PROPERTY(TextStylePreview, HighlightingStyle, nullptr, Affects::Nothing,
                &TextStylePreview::OnHighlightingStyleChanged)
DEFINE_PROPERTY(TextStylePreview, HighlightingStyleRegistry, nullptr, Affects::Nothing,
                &TextStylePreview::OnHighlightingStyleRegistryChanged)
DEFINE_PROPERTY(TextStylePreview, Text, u"AaBbCcXxYyZz", Affects::Measure, &TextStylePreview::Redraw)

void TextStylePreview::OnApplyTemplate() {
    Control::OnApplyTemplate();
    canvas = GetTemplateChild<ui::CanvasControl>(u"PART_Canvas");
    if (canvas) draw = canvas->Draw().Subscribe([this](auto&, ui::CanvasDrawContext& context) { Draw(context); });
}

void TextStylePreview::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Nothing but this control draws them.
    if (change.property == PaddingProperty()) InvalidateMeasure();
    if (change.property == PaddingProperty() || change.property == BorderBrushProperty() ||
        change.property == BorderThicknessProperty() || change.property == BackgroundProperty() ||
        change.property == ForegroundProperty())
        Redraw();
}

void TextStylePreview::OnHighlightingStyleChanged() {
    auto style = HighlightingStyle();
    // Assigning replaces the subscription to the former style, and a null style leaves an empty
    // one. Without it, edits inside the same style object would go unseen, since the property
    // itself does not change then.
    styleChanged = style ? style->PropertyChanged().Subscribe([this](auto&, auto&) { Redraw(); }) : Subscription();
    Redraw();
}

void TextStylePreview::OnHighlightingStyleRegistryChanged() {
    auto registry = HighlightingStyleRegistry();
    registryChanged = registry ? registry->Changed().Subscribe([this](auto&, auto&) { Redraw(); }) : Subscription();
    Redraw();
}

void TextStylePreview::Redraw() {
    if (canvas) canvas->InvalidateRender();
}

// The style

Ref<editor::HighlightingStyle> TextStylePreview::ResolveStyle() const {
    auto given = HighlightingStyle();
    auto registry = HighlightingStyleRegistry() ? HighlightingStyleRegistry() : AmbientHighlightingStyleRegistry::Instance();
    auto plain = registry->GetHighlightingStyle(*DisplayItemClassificationTypes::PlainText());
    editor::HighlightingStyle nothing;
    const editor::HighlightingStyle& first = given ? *given : nothing;
    const editor::HighlightingStyle& second = plain ? *plain : nothing;
    // What counts is whether a value is there, not what it is: a given style with Bold set to
    // false stays normal even if plain text is bold.
    auto either = [](const auto& preferred, const auto& other) { return preferred ? preferred : other; };

    // Underline, and further down strikethrough and border, come from the given style alone; plain
    // text does not lend its own.
    auto resolved = Make<editor::HighlightingStyle>(
        either(first.Foreground(), second.Foreground()), either(first.Background(), second.Background()),
        either(first.Bold(), second.Bold()), either(first.Italic(), second.Italic()), first.UnderlineKind());
    // DrawText dereferences the foreground, so it has to be set here. A control brush without a
    // single colour ends in black.
    if (!resolved->Foreground()) {
        resolved->SetForeground(TextView::GetColor(Foreground()).value_or(platform::Colors::Black));
    }
    resolved->SetStrikethroughKind(first.StrikethroughKind());
    resolved->SetBorderColor(first.BorderColor());
    resolved->SetBorderKind(first.BorderKind());
    resolved->SetBorderCornerKind(first.BorderCornerKind());

    // An empty name counts as none, and so does a size of 0 or less further down. With a given
    // size of 0 and a plain text size of 12, the sample gets 12; if both are 0, it gets the
    // control's own.
    auto hasName = [](const std::optional<std::u16string>& name) { return name && !name->empty(); };
    auto family = hasName(first.FontFamilyName()) ? first.FontFamilyName() : second.FontFamilyName();
    resolved->SetFontFamilyName(hasName(family) ? family : FontFamily().source);
    double size = first.FontSize() > 0 ? first.FontSize() : second.FontSize();
    resolved->SetFontSize(size > 0 ? size : FontSize());
    return resolved;
}

static platform::Font FontOf(const HighlightingStyle& style) {
    return {.family = {*style.FontFamilyName()},
            .size = style.FontSize(),
            .weight = style.Bold().value_or(false) ? platform::FontWeight::Bold : platform::FontWeight::Normal,
            .style = style.Italic().value_or(false) ? platform::FontStyle::Italic : platform::FontStyle::Normal};
}

// The sample

Size TextStylePreview::MeasureOverride(Size available) {
    constexpr double TextMargin = 1;
    Control::MeasureOverride(available);
    platform::Thickness border = BorderThickness();
    platform::Thickness padding = Padding();
    // If border and padding take 2 and 4 units across, the frame is 2 + 4 + 2 = 8 wide before any
    // text. The extra margin counts for the width only.
    Size frame(border.Horizontal() + padding.Horizontal() + 2 * TextMargin, border.Vertical() + padding.Vertical());
    if (canvas && !Text().empty()) {
        // The colour has no bearing on the size. Only the first line is measured, as DrawText
        // paints only that one.
        auto layout = canvas->CreateTextLayout(Text(), 0, FontOf(*ResolveStyle()), platform::Colors::Black);
        const ui::TextLayoutLine& line = layout->Lines().front();
        frame = {frame.width + std::ceil(line.Width()), frame.height + line.Height()};
    }
    return {std::min(frame.width, available.width), std::min(frame.height, available.height)};
}

void TextStylePreview::Draw(ui::CanvasDrawContext& context) const {
    // Painted from back to front: the control's background, the style's, the text, and the frame
    // last so that nothing covers it.
    context.FillRectangle(context.Bounds(), Background());
    auto style = ResolveStyle();
    if (auto background = style->Background()) context.FillRectangle(context.Bounds(), *background);
    if (!Text().empty()) DrawText(context, *style);
    double frameThickness = BorderThickness().left;
    if (auto frame = TextView::GetColor(BorderBrush()); frame && frameThickness > 0) {
        context.DrawRectangle(context.Bounds(), *frame, ui::LineKind::Solid, frameThickness);
    }
}

void TextStylePreview::DrawText(ui::CanvasDrawContext& context, const editor::HighlightingStyle& style) const {
    constexpr double CornerRadius = 1.75;
    auto length = static_cast<int>(Text().size());
    // The canvas needs no check here, as drawing starts only from its own Draw event.
    auto layout = canvas->CreateTextLayout(Text(), 0, FontOf(style), *style.Foreground());
    if (style.HasUnderline()) layout->SetUnderline(0, length, true);
    if (style.HasStrikethrough()) layout->SetStrikethrough(0, length, true);

    const ui::TextLayoutLine& line = layout->Lines().front();
    const Rect& bounds = context.Bounds();
    // Truncating puts the text on whole units: 71 wide in 100 gives 14.5, so it starts at 14. In
    // 60 it gives -5.5, and the text starts at -5, with both ends beyond the bounds.
    Rect place(std::trunc((bounds.width - line.Width()) / 2), std::trunc((bounds.height - line.Height()) / 2), line.Width(),
               line.Height());
    if (style.HasBorder()) {
        Color color = style.BorderColor().value_or(*style.Foreground());
        bool isRounded = style.BorderCornerKind() == editor::HighlightingStyle::CornerKind::Rounded;
        isRounded ? context.DrawRoundedRectangle(place, CornerRadius, color, style.BorderKind(), 1)
                  : context.DrawRectangle(place, color, style.BorderKind(), 1);
    }
    context.DrawText(line, place.Position());
}

}  // namespace veltramond::editor
