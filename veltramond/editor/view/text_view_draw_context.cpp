/*
 * Finds the brush for each DisplayBrush while a frame is drawn. A table, built once for the whole
 * program, says for each brush which control setting, which display item's style and which default
 * can give its colour. GetBrush looks in the context's own cache first. On a miss, ResolveBrush
 * takes the table entry, ResolveColor tries the sources in order, and the canvas supplies a solid
 * brush. As the cache lives as long as the context, a setting that changes later shows only in the
 * next context.
 */
#include "veltramond/editor/view/text_view_draw_context.h"

#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/display_item_defaults.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/ui/drawing/canvas_control.h"

namespace veltramond::editor {

using platform::DependencyProperty;

namespace {

/// Where the colour of a brush comes from.
struct BrushSource {
    /// The setting of the control, if there is one.
    const DependencyProperty* setting;
    // Key under which the registry looks up the style. ResolveColor dereferences it whenever the
    // view has a registry, so it must not be null.
    Ref<text::IClassificationType> displayItem;
    // The getter that picks one colour of that style, so a single display item can serve a
    // background, a foreground and a border brush.
    std::optional<Color> (HighlightingStyle::*styleColor)() const;
    // Used when no other source gives a colour. If this is empty too, the brush is null and
    // nothing is painted.
    std::optional<Color> defaultColor;
    /// Of colours that are not translucent themselves.
    double opacity = 1;
};

// Every value of DisplayBrush before Count needs an entry here. One left out would keep a null
// display item and a null getter, and ResolveColor would fail on it.
std::vector<BrushSource> DescribeBrushes() {
    using Defaults = DisplayItemDefaults;
    using Items = DisplayItemClassificationTypes;
    // Pointers to the getters, not colours: the table outlives any change of style, so the colour
    // has to be read anew at each resolve.
    constexpr auto Background = &HighlightingStyle::Background;
    constexpr auto Foreground = &HighlightingStyle::Foreground;
    std::vector<BrushSource> sources(static_cast<size_t>(DisplayBrush::Count));
    // Stores by enum value, so the order of the calls below doesn't matter.
    auto describe = [&](DisplayBrush brush, BrushSource source) { sources[static_cast<size_t>(brush)] = std::move(source); };

    describe(DisplayBrush::PlainTextBackground,
             {&platform::Control::BackgroundProperty(), Items::PlainText(), Background, Defaults::PlainTextBackgroundColor});
    // A null setting means that neither the view nor its Corvanta can override the colour: just
    // the style and the default count.
    describe(DisplayBrush::CollapsibleRegionBackground,
             {nullptr, Items::CollapsibleRegion(), Background, Defaults::CollapsibleRegionBackgroundColor});
    describe(DisplayBrush::CollapsibleRegionForeground,
             {nullptr, Items::CollapsibleRegion(), Foreground, Defaults::CollapsibleRegionForegroundColor});
    describe(DisplayBrush::CurrentLineBackground,
             {nullptr, Items::CurrentLine(), Background, Defaults::CurrentLineBackgroundColor});
    describe(DisplayBrush::CurrentLineBorder,
             {nullptr, Items::CurrentLine(), &HighlightingStyle::BorderColor, Defaults::CurrentLineBorderColor});
    describe(DisplayBrush::DelimiterMatchingBackground,
             {nullptr, Items::DelimiterMatching(), Background, Defaults::DelimiterMatchingBackgroundColor});
    describe(DisplayBrush::IndentationGuidesBackground,
             {nullptr, Items::IndentationGuides(), Background, Defaults::IndentationGuidesBackgroundColor});
    describe(DisplayBrush::IndicatorMarginBackground,
             {&Corvanta::IndicatorMarginBackgroundProperty(), Items::IndicatorMargin(), Background,
              Defaults::IndicatorMarginBackgroundColor});
    // Shares its opacity with SelectedTextBackground, so an opaque colour for either lets what
    // lies beneath show through to the same degree.
    describe(DisplayBrush::InactiveSelectedTextBackground,
             {&Corvanta::InactiveSelectedTextBackgroundProperty(), Items::InactiveSelectedText(), Background,
              Defaults::InactiveSelectedTextBackgroundColor, Defaults::SelectedTextBackgroundOpacity});
    describe(DisplayBrush::LineNumberMarginBackground,
             {&Corvanta::LineNumberMarginBackgroundProperty(), Items::LineNumbers(), Background,
              Defaults::LineNumberMarginBackgroundColor});
    describe(DisplayBrush::LineNumberMarginForeground,
             {&Corvanta::LineNumberMarginForegroundProperty(), Items::LineNumbers(), Foreground,
              Defaults::LineNumberMarginForegroundColor});
    // Takes the style of plain text, so a new text background colours this margin too, unless its
    // own setting says otherwise.
    describe(DisplayBrush::OutliningMarginBackground, {&Corvanta::OutliningMarginBackgroundProperty(), Items::PlainText(),
                                                       Background, Defaults::OutliningMarginBackgroundColor});
    describe(DisplayBrush::OutliningMarginSquareBackground,
             {nullptr, Items::OutliningMarginSquare(), Background, Defaults::OutliningMarginSquareBackgroundColor});
    describe(DisplayBrush::OutliningMarginSquareForeground,
             {nullptr, Items::OutliningMarginSquare(), Foreground, Defaults::OutliningMarginSquareForegroundColor});
    describe(DisplayBrush::OutliningMarginVerticalRuleForeground, {nullptr, Items::OutliningMarginVerticalRule(), Foreground,
                                                                   Defaults::OutliningMarginVerticalRuleForegroundColor});
    // Some margins have no display item of their own, and look like their neighbours.
    describe(DisplayBrush::RulerMarginBackground, {&Corvanta::RulerMarginBackgroundProperty(), Items::IndicatorMargin(),
                                                   Background, Defaults::RulerMarginBackgroundColor});
    describe(DisplayBrush::RulerMarginForeground, {&Corvanta::RulerMarginForegroundProperty(), Items::IndicatorMargin(),
                                                   Foreground, Defaults::RulerMarginForegroundColor});
    describe(DisplayBrush::SelectedTextBackground,
             {&Corvanta::SelectedTextBackgroundProperty(), Items::SelectedText(), Background,
              Defaults::SelectedTextBackgroundColor, Defaults::SelectedTextBackgroundOpacity});
    describe(DisplayBrush::SelectionMarginBackground, {&Corvanta::SelectionMarginBackgroundProperty(), Items::PlainText(),
                                                       Background, Defaults::SelectionMarginBackgroundColor});
    describe(DisplayBrush::VisibleWhitespaceForeground,
             {&Corvanta::VisibleWhitespaceForegroundProperty(), Items::VisibleWhitespace(), Foreground,
              Defaults::VisibleWhitespaceForegroundColor});
    describe(DisplayBrush::WordWrapGlyphMarginBackground,
             {&Corvanta::WordWrapGlyphMarginBackgroundProperty(), Items::PlainText(), Background,
              Defaults::WordWrapGlyphMarginBackgroundColor});
    // Its background follows plain text but its glyphs follow visible whitespace, so the two
    // brushes of this margin can change independently.
    describe(DisplayBrush::WordWrapGlyphMarginForeground,
             {&Corvanta::WordWrapGlyphMarginForegroundProperty(), Items::VisibleWhitespace(), Foreground,
              Defaults::WordWrapGlyphMarginForegroundColor});
    return sources;
}

// The table is built at the first call and then shared by all views. Count is no valid argument,
// as it lies one past the end.
const BrushSource& SourceOf(DisplayBrush brush) {
    static const std::vector<BrushSource> sources = DescribeBrushes();
    return sources[static_cast<size_t>(brush)];
}

/// Of a gradient, the first colour: margins and marks are too small for more.
std::optional<Color> ColorOf(const Value& setting) {
    // A setting that holds no brush gives no colour, which lets ResolveColor go on to its next
    // source. A fully transparent brush does give one, and so ends the search.
    auto brush = setting.As<Ref<platform::Brush>>();
    return brush ? std::optional(platform::Paint(*brush).color) : std::nullopt;
}

// The first source with a colour wins: the view's own setting, the style, the Corvanta's setting,
// the default. The style stands between the two settings, so a value set on the Corvanta yields to
// a style, while one set on the view itself overrides it.
std::optional<Color> ResolveColor(const TextView& view, const BrushSource& source) {
    if (source.setting) {
        if (auto own = ColorOf(view.GetOwnSetting(*source.setting))) return own;
    }
    auto registry = view.HighlightingStyleRegistry();
    auto style = registry ? registry->GetHighlightingStyle(*source.displayItem) : nullptr;
    // A style may exist and still leave this colour open; the search then goes on as if there were
    // no style.
    if (auto styled = style ? ((*style).*source.styleColor)() : std::nullopt) return styled;
    // Reached only when the style is silent, and skipped when the view opts out of the Corvanta's
    // properties.
    if (source.setting && view.UseCorvantaDisplayItemProperties()) {
        if (auto inherited = ColorOf(view.Corvanta().GetValue(*source.setting))) return inherited;
    }
    return source.defaultColor;
}

}  // namespace

TextViewDrawContext::TextViewDrawContext(TextView& view, ui::CanvasControl& canvas,
                                         platform::DrawingSession& platformRenderer, const Rect& bounds)
    : CanvasDrawContext(canvas, platformRenderer, bounds), view(view) {}

// The outer optional tells "not asked yet" from "asked, and there is none". A null brush is
// therefore cached as well and not resolved again. The reference stays valid as long as the
// context, since the array never moves its elements.
const Ref<const platform::Brush>& TextViewDrawContext::GetBrush(DisplayBrush brush) {
    auto& known = brushes[static_cast<size_t>(brush)];
    if (!known) known = ResolveBrush(brush);
    return *known;
}

Ref<const platform::Brush> TextViewDrawContext::ResolveBrush(DisplayBrush brush) {
    const BrushSource& source = SourceOf(brush);
    auto color = ResolveColor(view, source);
    if (!color) return nullptr;
    // Opacity applies to fully opaque colours alone, whichever source they came from. With an
    // opacity of 0.4, alpha 255 becomes 102, while a colour that already has alpha 128 keeps it.
    // With the default of 1, alpha stays 255.
    bool isOpaque = color->a == 255;
    return Canvas().GetSolidColorBrush(isOpaque ? color->WithAlpha(static_cast<uint8_t>(255 * source.opacity)) : *color);
}

}  // namespace veltramond::editor
