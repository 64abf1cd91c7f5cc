/*
 * Draws one line of text with its selection and caret, and translates between points and places in
 * the text. The layout is built when first needed and dropped when text, font or underline change.
 * ArrangeOverride sets textStart, the offset of the text within the view; drawing and hit testing
 * both rely on it, so places are right only after an arrangement.
 */
#include "veltramond/platform/controls/text_box_view.h"

#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/shapes.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

static constexpr double CaretWidth = 1;

DEFINE_PROPERTY(TextBoxView, Text, {}, Affects::Measure, &TextBoxView::OnTextChanged)
DEFINE_PROPERTY(TextBoxView, TextAlignment, TextAlignment::Left, Affects::Arrange | Affects::Render)
DEFINE_PROPERTY(TextBoxView, SelectionBrush, nullptr, Affects::Render)

TextBoxView::TextBoxView() = default;
TextBoxView::~TextBoxView() = default;

void TextBoxView::OnConstructed() {
    FrameworkElement::OnConstructed();
    // The caret is an element of its own: blinking changes its opacity, and the text need not be
    // drawn again.
    caret = Make<Rectangle>();
    caret->SetIsHitTestVisible(false);
    caret->SetOpacity(0);
    InsertVisualChild(0, caret);
}

// --- State

void TextBoxView::OnTextChanged() {
    layout.reset();
    InvalidateRender();  // the new text may take as much room as the old one
}

void TextBoxView::SetSelection(const TextSelection& value) {
    if (std::exchange(selection, value) == value) return;
    // The caret moves with the selection, and a long text may have to scroll after it.
    InvalidateArrange();
    InvalidateRender();
}

void TextBoxView::SetUnderlined(TextSpan value) {
    bool wasUnderlined = underlined.end > underlined.start;
    underlined = value;
    // The underline is part of the layout, which must be rebuilt both to show a new one and to
    // take the old one away.
    if (wasUnderlined || value.end > value.start) OnTextChanged();
}

void TextBoxView::SetActive(bool value) {
    if (std::exchange(isActive, value) == value) return;
    // Whether the box is active decides how a long text is scrolled and whether the selection is
    // drawn.
    InvalidateArrange();
    InvalidateRender();
}

void TextBoxView::SetCaretVisible(bool value) {
    caret->SetOpacity(value ? 1 : 0);
}

// --- Layout

const CanvasTextLayout& TextBoxView::Layout() const {
    if (layout) return *layout;
    // Breaks that a program has put into the text take a blank's place: there is one line.
    auto text = Text();
    // One unit replaces one unit, so places in the layout and in Text stay the same.
    std::ranges::replace_if(
        text, [](char16_t unit) { return unit == u'\n' || unit == u'\r' || unit == u'\u2028' || unit == u'\u2029'; }, u' ');
    CanvasTextFormat format;
    format.font = {Get<FontFamily>(Control::FontFamilyProperty()), Get<double>(Control::FontSizeProperty()),
                   Get<FontWeight>(Control::FontWeightProperty()), Get<FontStyle>(Control::FontStyleProperty()),
                   Get<FontStretch>(Control::FontStretchProperty())};
    format.isRightToLeft = BeginsRightToLeft(text);
    layout = std::make_unique<CanvasTextLayout>(std::move(text), format, 0);
    if (underlined.end > underlined.start) {
        layout->SetUnderline(underlined.start, underlined.end - underlined.start, true);
    }
    return *layout;
}

Size TextBoxView::MeasureOverride(Size available) {
    layout.reset();  // the font may be another one
    InvalidateRender();
    Rect bounds = Layout().LayoutBoundsIncludingTrailingWhitespace();
    // The extra width leaves room for a caret behind the last character.
    return {std::min(bounds.width + CaretWidth, available.width), bounds.height};
}

Size TextBoxView::ArrangeOverride(Size finalSize) {
    double length = Layout().LayoutBoundsIncludingTrailingWhitespace().width + CaretWidth;
    double free = finalSize.width - length;
    if (free >= 0) {
        auto alignment = TextAlignment();
        textStart = alignment == TextAlignment::Right ? free : alignment == TextAlignment::Center ? free / 2 : 0;
    } else if (!isActive) {
        // Nobody types here: people read from the beginning.
        textStart = BeginsRightToLeft(Text()) ? free : 0;
    } else {
        double place = CaretPosition();
        double room = std::max(finalSize.width - CaretWidth, 0.0);
        // Scrolls only as far as the caret needs, starting from the last offset. With a width of
        // 100, a text of 149 and the caret at 120, an offset of 0 becomes -21, which puts the
        // caret at 99. As room is at least 0, the bounds cannot cross.
        textStart = std::clamp(textStart, -place, room - place);
        // Leaves no gap at either end: here free is -50, so the offset stays between -50 and 0.
        textStart = std::clamp(textStart, free, 0.0);
    }
    caret->SetFill(Get<Ref<Brush>>(Control::ForegroundProperty()));
    caret->Measure({CaretWidth, finalSize.height});
    caret->Arrange({std::round(textStart + CaretPosition()), 0, CaretWidth, finalSize.height});
    return finalSize;
}

double TextBoxView::CaretPosition() const {
    int length = static_cast<int>(Text().size());
    if (length == 0) return 0;
    // No character stands at the end, so the far side of the last one is asked for: with 3 units,
    // unit 2 and its trailing edge.
    bool isAtEnd = selection.caret >= length;
    return Layout().GetCaretPosition(isAtEnd ? length - 1 : selection.caret, isAtEnd).x;
}

Rect TextBoxView::CaretArea() const {
    return {textStart + CaretPosition(), 0, CaretWidth, RenderSize().height};
}

Rect TextBoxView::CharacterArea(int place) const {
    int length = static_cast<int>(Text().size());
    // Behind the text there is only the caret, and only if it stands there.
    if (place >= length) return place == selection.caret ? CaretArea() : Rect::Empty;
    Rect area = Rect::Empty;
    for (const auto& region : Layout().GetCharacterRegions(place, 1)) area = region.bounds.Offset({textStart, 0});
    return area.Intersect(Rect({}, RenderSize()));
}

// --- Places

int TextBoxView::PlaceAt(Point point) const {
    if (Text().empty()) return 0;
    // The height of the point is ignored, so a drag above or below the line still finds its place.
    auto hit = Layout().HitTest({point.x - textStart, RenderSize().height / 2});
    // Steps over the whole character: index 4 with 2 units gives 6 on its trailing half.
    return hit.region.characterIndex + (hit.isTrailingHalf ? hit.region.characterCount : 0);
}

int TextBoxView::CharacterAt(Point point) const {
    return Text().empty() ? 0 : Layout().HitTest({point.x - textStart, RenderSize().height / 2}).region.characterIndex;
}

bool TextBoxView::IsRightToLeftAt(int place) const {
    if (Text().empty()) return false;
    // At the end of the text the last character decides.
    auto regions = Layout().GetCharacterRegions(std::min(place, static_cast<int>(Text().size()) - 1), 1);
    return !regions.empty() && regions.front().isRightToLeft;
}

// --- Drawing

void TextBoxView::OnRender(DrawingSession& session) {
    // Cuts off what a scrolled text would draw outside the view.
    auto layer = session.CreateLayer(1, Rect({}, RenderSize()));
    if (isActive && selection.Length() > 0) {
        // Drawn before the text, to lie beneath it. A selection across both writing directions can
        // have several regions.
        for (const auto& region : Layout().GetCharacterRegions(selection.Start(), selection.Length())) {
            session.FillRectangle(region.bounds.Offset({textStart, 0}), SelectionBrush());
        }
    }
    session.DrawTextLayout(Layout(), {textStart, 0}, Get<Ref<Brush>>(Control::ForegroundProperty()));
}

}  // namespace veltramond::platform
