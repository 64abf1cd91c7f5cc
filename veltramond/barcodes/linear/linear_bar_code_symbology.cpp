/*
 * Turns the letters that a subclass writes for a value into measured and drawn bars with text
 * below. A new value goes through Encode, and its letters are checked and kept in barData, which
 * measuring and drawing both read. Rendering gives each letter a place and a width, then finds the
 * stretches that text takes, because bars above text are shorter, and at last draws bars, markers
 * and text. Lengths are worked out for zoom 1; the zoom comes in for device pixels, text blocks
 * and the outer size.
 */
#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"

#include "veltramond/barcodes/drawing_context.h"
#include "veltramond/base/string_table.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/text_block.h"

#include <algorithm>
#include <cmath>

namespace veltramond::barcodes {

using enum LinearBarCodeSymbologyInstruction;
using DisplayStyle = LinearBarCodeValueDisplayStyle;

// BarWidthRatio needs a new measure but no new encoding: the bar data says only wide or narrow,
// and GetInstructionBarWidth applies the ratio when the elements are laid out.
DEFINE_PROPERTY(LinearBarCodeSymbology, BarHeight, 35.0, Affects::Measure)
DEFINE_PROPERTY(LinearBarCodeSymbology, BarWidthRatio, 2.0, Affects::Measure)
DEFINE_READ_ONLY_PROPERTY(LinearBarCodeSymbology, DisplayValue, std::nullopt)
DEFINE_PROPERTY(LinearBarCodeSymbology, MinBarHeightWidthRatio, 0.15, Affects::Measure)
DEFINE_PROPERTY(LinearBarCodeSymbology, QuietZoneThickness, platform::Thickness(10, 0, 10, 0), Affects::Measure)
DEFINE_PROPERTY(LinearBarCodeSymbology, ValueDisplayStyle, DisplayStyle::Centered, Affects::Measure)
DEFINE_PROPERTY(LinearBarCodeSymbology, ValueIntrusionOffset, 0.0, Affects::Measure)

namespace {

/// The letter of each instruction.
constexpr std::u16string_view Letters = u"NAWDSRrtnawd!?.";
constexpr double MarkerHeight = 3;

// Both tests rest on the order of the enumeration: bars, then spaces, then the marks of
// characters. A new instruction has to go into its own block, and its letter to the same place in
// Letters.
bool IsBar(LinearBarCodeSymbologyInstruction instruction) {
    return instruction <= BlackHalfTracker2;
}
bool IsElement(LinearBarCodeSymbologyInstruction instruction) {
    return instruction <= White4;
}

/// Which part of the height a bar takes.
struct Extent {
    double top;
    double height;
};
// Shares of the full height, counted from the top. With bars 36 high, a descender begins 12 down
// and is 24 high; a half descender begins 24 down and is 12 high.
Extent ExtentOf(LinearBarCodeSymbologyInstruction instruction) {
    switch (instruction) {
        case BlackAscender2:
            return {0, 2.0 / 3};
        case BlackDescender2:
            return {1.0 / 3, 2.0 / 3};
        case BlackHalfDescender2:
            return {2.0 / 3, 1.0 / 3};
        case BlackHalfTracker2:
            return {1.0 / 3, 1.0 / 3};
        default:
            return {0, 1};
    }
}

}  // namespace

// --- Bar data

char16_t LinearBarCodeSymbology::GetInstructionChar(Instruction instruction) {
    auto index = static_cast<size_t>(instruction);
    if (index >= Letters.size()) throw base::ArgumentException(u"instruction", u"Invalid instruction for this symbology.");
    return Letters[index];
}

// A ratio of 2 makes the formulas give 1, 2, 3 and 4 modules, so both kinds of symbols share them.
// At 2.5 a wide element is 2.5, and Black3 and Black4 are 4 and 5.5. The marks around characters
// get 0: they have a place but take no room.
double LinearBarCodeSymbology::GetInstructionBarWidth(Instruction instruction) const {
    double ratio = HasWideBars() ? std::clamp(BarWidthRatio(), 2.0, 10.0) : 2;
    switch (instruction) {
        case Black1:
        case White1:
            return 1;
        case Black3:
        case White3:
            return 2 * ratio - 1;
        case Black4:
        case White4:
            return 3 * ratio - 2;
        default:
            return IsElement(instruction) ? ratio : 0;
    }
}

void LinearBarCodeSymbology::OnValueChanged(const std::optional<std::u16string>&,
                                            const std::optional<std::u16string>& newValue) {
    if (!newValue) {
        barData.reset();
        return SetValue(DisplayValueProperty(), nullptr);
    }
    Symbol symbol = Encode(*newValue);
    // The letters are checked before anything is stored, so an exception leaves the old text and
    // bar data together. LayElements depends on this, as it turns each letter's place in Letters
    // into an instruction without looking again.
    for (char16_t letter : symbol.barData) {
        if (Letters.find(letter) != Letters.npos) continue;
        throw base::ArgumentException(u"barData",
                                      base::FormatText(u"The bar data character '{0}' does not represent any instructions.",
                                                       {std::u16string_view(&letter, 1)}));
    }
    SetValue(DisplayValueProperty(), std::move(symbol.displayValue));
    barData = std::move(symbol.barData);
}

void LinearBarCodeSymbology::UpdateBarData() {
    // The value stays the same and only its encoding is new. Without a value this clears the bar
    // data again, which does no harm.
    OnValueChanged(Value(), Value());
    InvalidateSymbol();
}

void LinearBarCodeSymbology::SetAreCharacterMarkersVisible(bool value) {
    areCharacterMarkersVisible = value;
    InvalidateSymbol();
}

std::u16string LinearBarCodeSymbology::Elements(std::string_view widths, bool beginsWithSpace) {
    std::u16string elements;
    bool isSpace = beginsWithSpace;
    for (char width : widths) {
        // Counts on the four widths lying side by side from Black1 and from White1, and on digits
        // from 1 to 4. "211" gives "AnN": Black2, White1, Black1.
        auto first = static_cast<size_t>(isSpace ? White1 : Black1);
        elements += Letters[first + static_cast<size_t>(width - '1')];
        isSpace = !isSpace;
    }
    return elements;
}

// Each start needs its end, since CharacterEnd closes the text ranges and the markers. The
// elements may be empty: an encoded character then has no width but still stands for one of the
// text.
void LinearBarCodeSymbology::AppendCharacter(std::u16string& barData, Character kind, std::u16string_view elements) {
    barData += GetInstructionChar(kind == Character::Encoded ? EncodedCharacterStart : ControlCharacterStart);
    barData += elements;
    barData += GetInstructionChar(CharacterEnd);
}

char16_t LinearBarCodeSymbology::CheckDigitOf(std::u16string_view digits) {
    int sum = 0;
    int weight = 3;
    // The weight goes 3, 1, 3 and so on. For "1234567" the sum is 21 + 6 + 15 + 4 + 9 + 2 + 3 =
    // 60, which gives 0. The characters must already be digits.
    for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, weight = 4 - weight) sum += (*digit - u'0') * weight;
    // The second remainder turns 10 into 0 when the sum already ends in 0.
    return static_cast<char16_t>(u'0' + (10 - sum % 10) % 10);
}

// --- Refusing values

std::u16string LinearBarCodeSymbology::Refuse(std::u16string_view value, std::u16string_view reason) const {
    return base::FormatText(u"The value '{0}' cannot be used with {1} because {2}.", {value, DisplayName(), reason});
}

std::u16string LinearBarCodeSymbology::RefuseCharacter(std::u16string_view value, size_t index,
                                                       std::u16string_view place) const {
    // A surrogate pair is taken whole, as half of one is no character to show in a message. The
    // index must lie inside the value.
    auto character = value.substr(index, base::IsHighSurrogate(value[index]) ? 2 : 1);
    return Refuse(
        value, base::FormatText(u"the character '{0}'{1} is not able to be encoded by this symbology", {character, place}));
}

std::optional<std::u16string> LinearBarCodeSymbology::RefuseOthers(std::u16string_view value,
                                                                   std::u16string_view characters) const {
    size_t other = value.find_first_not_of(characters);
    return other == value.npos ? std::nullopt : std::optional(RefuseCharacter(value, other));
}

// Compares UTF-16 units, so with a last of 0x7F everything outside ASCII is refused, surrogates
// included.
std::optional<std::u16string> LinearBarCodeSymbology::RefuseBeyond(std::u16string_view value, char16_t last) const {
    auto other = std::ranges::find_if(value, [last](char16_t character) { return character > last; });
    if (other == value.end()) return std::nullopt;
    return RefuseCharacter(value, static_cast<size_t>(other - value.begin()));
}

// --- Layout

std::vector<LinearBarCodeSymbology::Element> LinearBarCodeSymbology::LayElements(double start) const {
    // Wide elements are rounded up to whole device pixels, so that equal ones stay equal.
    double pixels = DrawnZoom(1) * DeviceScale();
    // Keeps a product such as 3.0000000001 from being rounded up to 4 pixels.
    constexpr double RoundingError = 1e-6;
    std::vector<Element> elements;
    // The bar data must be there: both callers return first when it is not.
    elements.reserve(barData->size());
    for (char16_t letter : *barData) {
        auto instruction = static_cast<Instruction>(Letters.find(letter));
        // At 1.5 pixels to the unit, a narrow bar takes 2 pixels instead of 1.5 and a wide one of
        // 2.5 takes 4 instead of 3.75. A width of 0 stays 0.
        double width = std::ceil(GetInstructionBarWidth(instruction) * pixels - RoundingError) / pixels;
        elements.push_back({instruction, start, width});
        start += width;
    }
    return elements;
}

double LinearBarCodeSymbology::WidthOf(const std::u16string& text) const {
    return MeasureText(*CreateTextBlock(text, 0, 1)).width;
}

double LinearBarCodeSymbology::TextHeight() const {
    // One sample for all values, with a part that rises and one that hangs down, so that the bars
    // do not change height with the text.
    return MeasureText(*CreateTextBlock(u"Gg", 0, 1)).height;
}

Size LinearBarCodeSymbology::MeasureDesiredSize(Size available) const {
    if (!barData || barData->empty()) return {};
    double zoom = DrawnZoom(1);
    auto quietZone = QuietZoneThickness();
    auto elements = LayElements(0);
    double barsWidth = elements.empty() ? 0 : elements.back().x + elements.back().width;
    // A finite height is taken whole; BarHeight counts only where the height is unlimited.
    double height = available.height / zoom;
    if (!std::isfinite(height)) {
        // Bars 300 wide with a ratio of 0.15 get a height of 45, even if BarHeight is 35.
        height = std::max(BarHeight(), barsWidth * std::clamp(MinBarHeightWidthRatio(), 0.0, 1.0)) + quietZone.Vertical();
        if (ValueDisplayStyle() != DisplayStyle::None) {
            // Only the part of the text that the bars do not reach into adds height. Bars of 35, a
            // text of 15 and an intrusion of 5 make 45 without a quiet zone, from which Render
            // gets back 35 for free bars and 30 for those above text.
            height += std::max(0.0, TextHeight() - std::max(0.0, ValueIntrusionOffset()));
        }
    }
    return {std::max(0.0, barsWidth + quietZone.Horizontal()) * zoom, std::max(0.0, height) * zoom};
}

// The ranges serve twice: DrawBars shortens the bars inside them, and DrawTexts places the text in
// them. They share the coordinates of the elements.
std::vector<LinearBarCodeSymbology::TextRange> LinearBarCodeSymbology::GetTextRanges(const std::vector<Element>& elements,
                                                                                     double x, double width) const {
    constexpr double Margin = 3;
    auto text = DisplayValue().value_or(std::u16string());
    if (text.empty()) return {};
    // A line break would put the rest over the bars.
    std::ranges::replace_if(text, base::IsControl, u' ');
    auto quietZone = QuietZoneThickness();
    switch (ValueDisplayStyle()) {
        case DisplayStyle::Centered: {
            // The margin keeps long bars off the text. With x at 0, a text of 40 in a width of 100
            // gets a span of 46 that starts at 27.
            double span = WidthOf(text) + 2 * Margin;
            double start = x + (width - span) / 2;
            return {{start, start + span, text}};
        }
        case DisplayStyle::LeftAligned: {
            double start = x + quietZone.left;
            return {{start, start + WidthOf(text) + Margin, text}};
        }
        case DisplayStyle::RightAligned: {
            double end = x + width - quietZone.right;
            return {{end - WidthOf(text) - Margin, end, text}};
        }
        case DisplayStyle::CharactersAlignedWithBars: {
            std::vector<TextRange> ranges;
            size_t next = 0;
            bool isOpen = false;
            for (const auto& element : elements) {
                // Each encoded character takes the next UTF-16 unit. Once the text is used up, the
                // others get no range, such as the check digit of Interleaved 2 of 5.
                if (element.instruction == EncodedCharacterStart && next < text.size()) {
                    ranges.push_back({element.x, element.x, text.substr(next++, 1)});
                    // Keeps the end of a control character, or of one past the text, from moving
                    // the end of the last range.
                    isOpen = true;
                } else if (element.instruction == CharacterEnd && std::exchange(isOpen, false)) {
                    ranges.back().x2 = element.x;
                }
            }
            return ranges;
        }
        case DisplayStyle::QuietZoneExtension:
        case DisplayStyle::QuietZoneExtensionLeft:
            return GetQuietZoneRanges(elements, std::move(text), x, width);
        default:
            return {};
    }
}

std::vector<LinearBarCodeSymbology::TextRange> LinearBarCodeSymbology::GetQuietZoneRanges(
    const std::vector<Element>& elements, std::u16string text, double x, double width) const {
    // With both end characters taken off, four leave one for each of two groups.
    constexpr size_t ShortestText = 4;
    if (text.size() < ShortestText) return {};

    // Each run of encoded characters between control characters has a part of the text below. One without any width stands
    // for what is shown beside the bars.
    std::vector<TextRange> groups;
    std::optional<double> start;
    bool isGrowing = false;
    for (const auto& element : elements) {
        // A control character ends the run, so a guard in the middle splits the digits into two
        // groups.
        if (element.instruction == ControlCharacterStart) {
            start.reset();
            isGrowing = false;
        } else if (element.instruction == EncodedCharacterStart && !start) {
            start = element.x;
        } else if (element.instruction == CharacterEnd && start && *start != element.x) {
            // The first end with some width adds a group, and later ends of the same run stretch
            // it.
            if (!std::exchange(isGrowing, true)) groups.push_back({*start, 0, {}});
            groups.back().x2 = element.x;
        }
    }
    if (groups.empty() || groups.size() > 2) return {};

    constexpr double Gap = 1;
    constexpr double SizeAdjust = -2;
    auto quietZone = QuietZoneThickness();
    std::u16string first = text.substr(0, 1);
    text.erase(0, 1);
    std::optional<TextRange> right;
    if (ValueDisplayStyle() == DisplayStyle::QuietZoneExtension) {
        std::u16string last = text.substr(text.size() - 1);
        text.pop_back();
        double begin = x + width - quietZone.right + Gap;
        right = {begin, begin + WidthOf(last), last, SizeAdjust};
    }
    // The twelve digits of UPC-A put one on each side and five below each half. EAN-13 keeps its
    // last digit below, so twelve are split into six and six.
    size_t inFirst = groups.size() == 2 ? text.size() / 2 : text.size();
    groups.front().text = text.substr(0, inFirst);
    if (groups.size() == 2) groups.back().text = text.substr(inFirst);
    double end = x + quietZone.left - Gap;
    // The side ranges are added last, since front() and back() above have to mean the groups below
    // the bars.
    groups.insert(groups.begin(), {end - WidthOf(first), end, first, SizeAdjust});
    if (right) groups.push_back(*std::move(right));
    return groups;
}

// --- Drawing

void LinearBarCodeSymbology::Render(platform::Canvas& canvas, const Rect& bounds) const {
    double zoom = DrawnZoom(1);
    Size size(bounds.width / zoom, bounds.height / zoom);
    DrawingContext context(canvas, bounds.Size(), zoom, 1, DeviceScale());
    // The background is filled even when there is no bar data.
    if (auto background = Background()) context.FillRectangle(background, Rect(bounds.Position(), size));
    if (!barData) return;

    auto quietZone = QuietZoneThickness();
    double top = bounds.y + quietZone.top;
    double room = size.height - quietZone.Vertical() - (areCharacterMarkersVisible ? MarkerHeight : 0);
    double textHeight = ValueDisplayStyle() == DisplayStyle::None ? 0 : TextHeight();
    double intrusion = std::clamp(ValueIntrusionOffset(), 0.0, textHeight);
    auto elements = LayElements(bounds.x + quietZone.left);
    auto ranges = GetTextRanges(elements, bounds.x, size.width);
    // Bars without text below reach into the text line by the intrusion, the others stop at its
    // upper edge. With the style None both heights are equal, as textHeight and with it the
    // intrusion are 0.
    DrawBars(context, elements, ranges, top, {room - textHeight + intrusion, room - textHeight});
    if (areCharacterMarkersVisible) DrawMarkers(context, elements, top + room);
    DrawTexts(context, ranges, bounds.y + size.height);
}

void LinearBarCodeSymbology::DrawBars(DrawingContext& context, const std::vector<Element>& elements,
                                      const std::vector<TextRange>& ranges, double top, BarHeights heights) const {
    Ref<platform::Brush> brush = Foreground();
    if (!brush) brush = Make<platform::SolidColorBrush>(platform::Colors::Black);
    std::optional<Rect> bar;  // grows until a space follows
    auto finishBar = [&] {
        if (bar) context.FillRectangle(brush, *bar);
        bar.reset();
    };
    for (const auto& [instruction, x, width] : elements) {
        // The marks of characters do not close the bar, so it can go on from one character into
        // the next.
        if (!IsElement(instruction)) continue;
        if (!IsBar(instruction)) {
            finishBar();
            continue;
        }
        // A bar counts as above the text only if its whole width lies inside one range.
        auto standsAbove = [x = x, end = x + width](const TextRange& range) { return range.x1 <= x && end <= range.x2; };
        auto [start, share] = ExtentOf(instruction);
        // The less high kinds take their share of the full height and are not shortened for text.
        double height = share < 1                                  ? heights.full * share
                        : std::ranges::any_of(ranges, standsAbove) ? heights.aboveText
                                                                   : heights.full;
        Rect next(x, top + heights.full * start, width, std::max(1.0, height));
        // A change of top or height ends the rectangle even without a space between, as one
        // rectangle cannot hold both shapes.
        if (bar && (bar->y != next.y || bar->height != next.height)) finishBar();
        if (bar) {
            bar->width += width;
        } else {
            bar = next;
        }
    }
    finishBar();
}

// Draws a bracket below each character. One from 10 to 17 gets a tick at 10, a line from 11 to 16
// and a tick at 16; one without width gets only the first tick.
void LinearBarCodeSymbology::DrawMarkers(DrawingContext& context, const std::vector<Element>& elements, double top) {
    const Ref<platform::Brush> red = Make<platform::SolidColorBrush>(platform::Color::FromRgb(0xFF0000));
    const Ref<platform::Brush> blue = Make<platform::SolidColorBrush>(platform::Color::FromRgb(0x0000FF));
    auto brush = red;
    double start = 0;
    for (const auto& [instruction, x, width] : elements) {
        if (instruction == ControlCharacterStart || instruction == EncodedCharacterStart) {
            brush = instruction == EncodedCharacterStart ? blue : red;
            start = x;
            context.FillRectangle(brush, {x, top, 1, MarkerHeight});
        } else if (instruction == CharacterEnd && x > start) {
            context.FillRectangle(brush, {start + 1, top + MarkerHeight - 1, std::max(0.0, x - start - 2), 1});
            context.FillRectangle(brush, {x - 1, top, 1, MarkerHeight});
        }
    }
}

void LinearBarCodeSymbology::DrawTexts(DrawingContext& context, const std::vector<TextRange>& ranges, double bottom) const {
    double zoom = DrawnZoom(1);
    auto style = ValueDisplayStyle();
    // LeftAligned leaves its margin on the right and RightAligned on the left; the other styles
    // split the spare width.
    double share = style == DisplayStyle::LeftAligned ? 0 : style == DisplayStyle::RightAligned ? 1 : 0.5;
    for (const auto& range : ranges) {
        auto textBlock = CreateTextBlock(range.text, range.sizeAdjust, zoom);
        Size size = MeasureText(*textBlock);
        // This is negative when the text is wider than its range; centered text then stands out
        // equally on both sides.
        double spare = range.x2 - range.x1 - size.width / zoom;
        context.DrawText(textBlock, {range.x1 + spare * share, bottom - size.height / zoom});
    }
}

}  // namespace veltramond::barcodes
