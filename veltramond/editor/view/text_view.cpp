/*
 * Keeps what one view of a document shows: its scroll state, its laid-out lines, its layers and
 * the look of plain text. Much of the work waits until someone asks. A new scroll state only
 * invalidates the layout, and the next request for a line brings it up to date first. In the same
 * way, the plain text look is worked out once from the control's own settings, the registered
 * style and the defaults, and is kept until InvalidateDefaultFontProperties drops it.
 * OnConstructed has to run before that look is asked for, because measuring needs the canvas.
 */
#include "veltramond/editor/view/text_view.h"

#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/display_item_defaults.h"
#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/adornments/adornment_manager.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/lines/line_shapes.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/editor/view/lines/virtual_text_view_line.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/ui/drawing/text_layout.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editor {

DEFINE_READ_ONLY_PROPERTY(TextView, ZoomLevel, 1.0, platform::Affects::Nothing, &TextView::OnZoomLevelChanged)

TextView::TextView(editor::Corvanta& corvanta, Ref<text::TextSnapshot> initialSnapshot)
    : corvanta(corvanta), viewLineManager(std::make_unique<TextViewLineManager>(*this, std::move(initialSnapshot))) {}

// Defined here because the header only declares the classes behind its unique pointers, and
// deleting them needs the full types.
TextView::~TextView() = default;

void TextView::OnConstructed() {
    ContentControl::OnConstructed();
    textArea = Make<TextAreaLayerStack>(*this);
    canvas = Make<TextViewCanvasControl>(*this);
    // CreateTagAggregator calls the virtual FollowsDocument; from the constructor, that call would
    // not reach a derived class's override.
    classificationTags = CreateTagAggregator<text::IClassificationTag>();
    intraTextSpacerTags = CreateTagAggregator<IIntraTextSpacerTag>();
    intraLineSpacerTags = CreateTagAggregator<IIntraLineSpacerTag>();
    collapsedRegionManager = std::make_unique<editor::CollapsedRegionManager>(*this);
}

// The collapsed regions are closed while the tag sources are still held. Handlers of Closed
// already find IsClosed true, since it tests classificationTags, which is null by then.
void TextView::Close() {
    collapsedRegionManager->Close();
    classificationTags.reset();
    intraTextSpacerTags.reset();
    intraLineSpacerTags.reset();
    closed.Raise(*this, {});
}

void TextView::OnViewChanged() {
    ContentControl::OnViewChanged();
    // A view that nobody sees needs no lines.
    if (!View()) viewLineManager->Clear();
}

// Text and lines

const Ref<text::TextSnapshot>& TextView::CurrentSnapshot() const {
    return viewLineManager->CurrentSnapshot();
}

text::TextPosition TextView::OffsetToPosition(int32_t offset) const {
    return CurrentSnapshot()->OffsetToPosition(std::clamp(offset, 0, CurrentSnapshot()->Length()));
}

int32_t TextView::PositionToOffset(const text::TextPosition& position) const {
    bool isBelowText = position.line >= CurrentSnapshot()->Lines().Count();
    return isBelowText ? CurrentSnapshot()->Length() : CurrentSnapshot()->PositionToOffset(position);
}

TextViewLineCollection TextView::VisibleViewLines() {
    // Changes leave the layout stale until someone asks, so without this call the lines of a
    // former state could come back.
    viewLineManager->PerformLayout();
    return viewLineManager->VisibleViewLines();
}

Ref<ITextViewLine> TextView::GetViewLine(int32_t offset, bool hasFarAffinity) {
    viewLineManager->PerformLayout();
    return viewLineManager->GetViewLine(offset, hasFarAffinity);
}

Ref<ITextViewLine> TextView::GetViewLine(const text::TextPosition& position) {
    if (position.line >= CurrentSnapshot()->Lines().Count()) return std::make_shared<VirtualTextViewLine>(*this, position);
    return GetViewLine(PositionToOffset(position), position.hasFarAffinity);
}

Ref<ITextViewLine> TextView::GetViewLine(const ITextViewLine& line, int lineDelta, bool forceVirtualSpace) {
    int lastLine = CurrentSnapshot()->Lines().Count() - 1;
    if (line.IsVirtualLine()) {
        int target = line.StartPosition().line + lineDelta;
        if (target > lastLine) return std::make_shared<VirtualTextViewLine>(*this, text::TextPosition{target, 0});
        auto last = GetViewLine(CurrentSnapshot()->Length());
        return target == lastLine ? last : GetViewLine(*last, target - lastLine);
    }

    // Going up and down works on what is kept of the lines, and lays out no more than it passes.
    auto found = GetViewLine(line.StartOffset(), true);
    // The offset before a line's start belongs to the line above, and the one after its terminator
    // to the line below. Each step brings lineDelta closer to 0, so what is left after the loops
    // is how far the request went past an end of the document.
    for (; lineDelta < 0 && !found->IsFirstLine(); ++lineDelta) found = GetViewLine(found->StartOffset() - 1, true);
    for (; lineDelta > 0 && !found->IsLastLine(); --lineDelta) {
        found = GetViewLine(found->EndOffsetIncludingLineTerminator(), true);
    }
    bool hasVirtualLines = forceVirtualSpace || corvanta.IsVirtualSpaceAtDocumentEndEnabled();
    if (lineDelta <= 0 || !hasVirtualLines) return found;
    return std::make_shared<VirtualTextViewLine>(*this, text::TextPosition{lastLine + lineDelta, 0});
}

void TextView::OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments) {
    scrollBarUpdateRequested.Raise(*this, {});
    textAreaLayout.Raise(*this, arguments);
}

void TextView::SetScrollState(const TextViewScrollState& value) {
    if (value == scrollState) return;
    // The new state is in place before the hook runs, so an override reads it from ScrollState and
    // gets the old one as its argument. Setting an equal state has already returned, without a new
    // layout.
    TextViewScrollState former = std::exchange(scrollState, value);
    viewLineManager->InvalidateLayout();
    OnScrollStateChanged(former);
}

// What plain text looks like

std::optional<Color> TextView::GetColor(const Ref<platform::Brush>& brush) {
    auto solid = base::As<platform::SolidColorBrush>(brush);
    return solid ? std::optional(solid->Color()) : std::nullopt;
}

Value TextView::GetOwnSetting(const platform::DependencyProperty& property) const {
    if (!UseCorvantaDisplayItemProperties()) return {};
    bool isSet = corvanta.ReadLocalValue(property) != platform::DependencyProperty::UnsetValue();
    return isSet ? corvanta.GetValue(property) : Value();
}

/// A setting of the control itself comes first, then the style of plain text, then what the control has from elsewhere.
template <class T>
static T Resolve(const TextView& view, const platform::DependencyProperty& property, const std::optional<T>& styled,
                 const T& fallback) {
    if (Value own = view.GetOwnSetting(property); !own.IsNull()) return own.As<T>();
    if (styled) return *styled;
    return view.UseCorvantaDisplayItemProperties() ? view.Corvanta().Get<T>(property) : fallback;
}

static Color ResolveColor(const TextView& view, const platform::DependencyProperty& property,
                          const std::optional<Color>& styled, Color fallback) {
    auto colorOf = [](const Value& brush) { return TextView::GetColor(brush.As<Ref<platform::Brush>>()); };
    // A brush without a single colour does not count as a setting here, so the style comes next,
    // whereas Resolve would stop at the brush.
    if (auto own = colorOf(view.GetOwnSetting(property))) return *own;
    if (styled) return *styled;
    return view.UseCorvantaDisplayItemProperties() ? colorOf(view.Corvanta().GetValue(property)).value_or(fallback)
                                                   : fallback;
}

const TextView::PlainText& TextView::GetPlainText() {
    // The reference points into the cache and is good until InvalidateDefaultFontProperties resets
    // it.
    if (plainText) return *plainText;
    using platform::Control;
    auto registry = HighlightingStyleRegistry();
    auto registered = registry ? registry->GetHighlightingStyle(*DisplayItemClassificationTypes::PlainText()) : nullptr;
    HighlightingStyle unstyled;
    const HighlightingStyle& style = registered ? *registered : unstyled;

    PlainText plain;
    plain.foreground = ResolveColor(*this, Control::ForegroundProperty(), style.Foreground(),
                                    DisplayItemDefaults::PlainTextForegroundColor);
    plain.background = ResolveColor(*this, Control::BackgroundProperty(), style.Background(),
                                    DisplayItemDefaults::PlainTextBackgroundColor);
    plain.font = ResolveFont(style);

    auto layout = canvas->CreateTextLayout(u"a", 1, plain.font, plain.foreground);
    plain.lineHeight = layout->Lines().front().Height();
    plain.characterWidth = layout->Lines().front().Width();
    plain.spaceWidth = layout->SpaceWidth();
    return plainText.emplace(std::move(plain));
}

platform::Font TextView::ResolveFont(const HighlightingStyle& style) const {
    using platform::Control;
    using platform::FontFamily;
    using platform::FontStyle;
    using platform::FontWeight;
    const FontFamily codeFamily{std::u16string(DisplayItemDefaults::FontFamilyName)};
    platform::Font font;

    bool hasFamily = style.FontFamilyName() && !style.FontFamilyName()->empty();
    auto styledFamily = hasFamily ? std::optional(FontFamily{*style.FontFamilyName()}) : std::nullopt;
    font.family = Resolve(*this, Control::FontFamilyProperty(), styledFamily, codeFamily);
    // Nobody chose the font of buttons and menus for code.
    if (font.family == FontFamily::Interface && GetOwnSetting(Control::FontFamilyProperty()).IsNull())
        font.family = codeFamily;

    font.size = ResolveFontSize(style);

    std::optional<FontWeight> styledWeight;
    // There are three states: with Bold unset, the weight is left to what comes after the style,
    // while Bold set to false makes it normal even if the control inherits a bold one.
    if (style.Bold()) styledWeight = *style.Bold() ? FontWeight::Bold : FontWeight::Normal;
    font.weight = Resolve(*this, Control::FontWeightProperty(), styledWeight, FontWeight::Normal);
    std::optional<FontStyle> styledSlant;
    if (style.Italic()) styledSlant = *style.Italic() ? FontStyle::Italic : FontStyle::Normal;
    font.style = Resolve(*this, Control::FontStyleProperty(), styledSlant, FontStyle::Normal);
    return font;
}

double TextView::ResolveFontSize(const HighlightingStyle& style) const {
    // The control has one size for its text alone, and one for everything.
    const platform::DependencyProperty* const sizes[] = {&Corvanta::TextAreaFontSizeProperty(),
                                                         &platform::Control::FontSizeProperty()};
    // Both own sizes come before the style, and the style before what the control has from
    // elsewhere. With only FontSize set on the control, to 14, and a styled size of 10, the text
    // gets 14; with neither set, it gets 10. A size of 0 or less counts as not set.
    for (const auto* size : sizes) {
        Value own = GetOwnSetting(*size);
        if (!own.IsNull() && own.As<double>() > 0) return own.As<double>();
    }
    if (style.FontSize() > 0) return style.FontSize();
    for (const auto* size : sizes) {
        double inForce = UseCorvantaDisplayItemProperties() ? corvanta.Get<double>(*size) : 0;
        if (inForce > 0) return inForce;
    }
    return DisplayItemDefaults::FontSize;
}

bool TextView::IsDefaultBackgroundColorLight() {
    constexpr int LeastLightBrightness = 178;
    Color color = DefaultBackgroundColor();
    // The weights add up to 1000, so the result runs from 0 to 255. Pure green gives 587 * 255 /
    // 1000 = 149 and is dark, yellow gives 225 and is light. Exactly 178 still counts as dark.
    return (299 * color.r + 587 * color.g + 114 * color.b) / 1000 > LeastLightBrightness;
}

/// Languages bring colours for light paper, which are hard to read on a dark one. A theme that says what plain text looks
/// like has colours of its own for all the rest.
bool TextView::NeedsLighterColors() {
    if (IsDefaultBackgroundColorLight()) return false;
    auto plain = HighlightingStyleRegistry()->GetHighlightingStyle(*DisplayItemClassificationTypes::PlainText());
    // A registered style without a foreground says nothing about the theme's colours, so it counts
    // like none.
    return !plain || !plain->Foreground();
}

Color TextView::ReadableForeground(Color foreground) {
    return NeedsLighterColors() ? ui::UIColor::FromMix(foreground, DefaultForegroundColor(), 0.5).ToColor() : foreground;
}

Ref<HighlightingStyleRegistry> TextView::ReadableStyles() {
    if (!NeedsLighterColors()) return HighlightingStyleRegistry();
    if (lighterStyles) return lighterStyles;
    // A separate registry, so that the view's own styles stay as they are. It is kept until
    // InvalidateDefaultFontProperties, because the mix depends on the plain text colours.
    lighterStyles = Make<editor::HighlightingStyleRegistry>();
    lighterStyles->Register(DisplayItemClassificationTypes::PlainText(), Make<HighlightingStyle>(DefaultForegroundColor()));
    for (const auto& [type, style] : HighlightingStyleRegistry()->Entries()) {
        auto foreground = style->Foreground();
        if (foreground) foreground = ReadableForeground(*foreground);
        lighterStyles->Register(type, Make<HighlightingStyle>(foreground, style->Background(), style->Bold(),
                                                              style->Italic(), style->UnderlineKind()));
    }
    return lighterStyles;
}

void TextView::InvalidateDefaultFontProperties() {
    // All three depend on the plain text look and have to go together; one left behind would mix
    // old measurements or colours with new ones. Nothing is laid out or painted from here.
    plainText.reset();
    lighterStyles.reset();
    lineShapes.reset();
}

LineShapes& TextView::LineShapes() {
    if (!lineShapes) lineShapes = std::make_unique<editor::LineShapes>(*this);
    return *lineShapes;
}

// Drawing and adornments

void TextView::InvalidateRender() {
    canvas->InvalidateRender();
}

void TextView::InvalidateRender(double top, double bottom) {
    // Margins beside the text show its lines, too. The canvas lies within the view's border.
    double origin = TextAreaViewportBounds().y - BorderThickness().top;
    // What lies behind the text is rounded to whole units, and reaches beyond a line that stands between them.
    Rect rows(0, top, canvas->ActualWidth(), std::max(0.0, bottom - top));
    if (top != std::round(top) || bottom != std::round(bottom)) rows = rows.Inflate(0, 1);
    canvas->InvalidateRender({0, origin + rows.y * ZoomLevel(), rows.width, rows.height * ZoomLevel()});
}

Ref<AdornmentLayer> TextView::GetAdornmentLayer(const AdornmentLayerDefinition& definition) {
    auto layer = textArea->GetOrCreateLayer(
        definition.Key(), [&]() -> Ref<ITextAreaLayer> { return Make<AdornmentLayer>(*this, definition); });
    return base::As<AdornmentLayer>(layer);
}

void TextView::AddAdornmentManager(Ref<AdornmentManagerBase> manager) {
    // A null manager, or one that is already listed, is ignored. The list's reference keeps a
    // manager alive.
    if (!manager || std::ranges::find(adornmentManagers, manager) != adornmentManagers.end()) return;
    adornmentManagers.push_back(std::move(manager));
}

void TextView::RemoveAdornmentManager(const AdornmentManagerBase& manager) {
    // The list may hold the last reference, so the manager can be gone after this; a caller that
    // still needs it keeps its own reference.
    std::erase_if(adornmentManagers, [&](const auto& each) { return each.get() == &manager; });
}

}  // namespace veltramond::editor
