/*
 * Finds colours in text and draws a bar in each colour under its name. The tagger scans the ranges
 * it is asked for, measures what could be a colour and leaves the final decision to the parser of
 * web colours. The adornment manager keeps one adornment for the whole view; whenever that is
 * drawn, it asks the tag aggregator for the colours in the visible rows and paints their bars.
 * RegisterColorPreview gives a language both halves, and without the tagger the manager would have
 * nothing to draw.
 */
#include "app/core/languages/color_preview.h"

#include "veltramond/base/rounding.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view_draw_context.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"
#include "veltramond/text/model/syntax_language.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <cstdlib>

namespace veltramond::app {
namespace {

/// With some blanks in it.
constexpr size_t LongestFunction = 100;
constexpr double BarHeight = 2;
constexpr platform::Color EdgeColor{255, 128, 128, 128};

bool IsHexadecimal(char16_t character) {
    // Setting this bit turns "A" to "F" into "a" to "f". Digits are tested on the character as it
    // was, because the bit would also turn some control characters into digits.
    char16_t lower = character | 0x20;
    return (character >= u'0' && character <= u'9') || (lower >= u'a' && lower <= u'f');
}

/// The length of a colour that begins with "#", or 0. The number of a character, such as "&#160;", is none.
size_t MeasureNumber(std::u16string_view text, size_t start) {
    if (start > 0 && text[start - 1] == u'&') return 0;
    size_t end = start + 1;
    while (end < text.size() && IsHexadecimal(text[end])) ++end;
    size_t digits = end - start - 1;
    // The digits must not run on into a word: "#abcxyz" has three of them, but the "x" behind them
    // rules it out. "#fff;" gives 4, the "#" included, and "#1234" gives 0 for its number of
    // digits.
    bool isWhole = end == text.size() || !(base::IsLetterOrDigit(text[end]) || text[end] == u'_');
    return isWhole && (digits == 3 || digits == 6 || digits == 8) ? end - start : 0;
}

/// The length of what may be "rgb(…)" or "rgba(…)", or 0.
size_t MeasureFunction(std::u16string_view text, size_t start) {
    // From here on places count from the start of the name, and a closing parenthesis farther away
    // than the limit is not found.
    text = text.substr(start, LongestFunction);
    auto isAt = [&](size_t place, char16_t lower) { return place < text.size() && (text[place] | 0x20) == lower; };
    if (!isAt(0, u'r') || !isAt(1, u'g') || !isAt(2, u'b')) return 0;
    size_t open = isAt(3, u'a') ? 4 : 3;
    // The parenthesis must follow the name at once; a blank between them gives 0.
    if (open >= text.size() || text[open] != u'(') return 0;
    // What stands between the parentheses is not checked here. "rgb(1,2,3)" has its closing one at
    // 9, which makes a length of 10.
    size_t close = text.find(u')', open);
    return close == text.npos ? 0 : close + 1;
}

}  // namespace

// Finding

ColorPreviewTagger::ColorPreviewTagger(const base::Ref<text::CodeDocument>& document, bool canFindFunctions)
    : TaggerBase(u"ColorPreview", {}, document), canFindFunctions(canFindFunctions) {}

// Gives false as soon as the sink wants no more, and true when all ranges have been searched.
bool ColorPreviewTagger::GetTags(const text::TagRequest& request, const text::TagSink<ColorPreviewTag>& sink) {
    std::u16string_view starts = canFindFunctions ? u"#rR" : u"#";
    for (const auto& range : request.snapshotRanges) {
        if (range.IsDeleted()) continue;
        // Line ends come as one character each, since a place in this text is added to the range's
        // start to get an offset in the snapshot.
        std::u16string text = range.Snapshot()->GetSubstring(range.TextRange(), text::LineTerminator::Newline);
        // The search goes on one character after a miss and behind the whole name after a hit, so
        // the tags of a range do not overlap.
        for (size_t place = text.find_first_of(starts); place != text.npos; place = text.find_first_of(starts, place)) {
            size_t length = text[place] == u'#' ? MeasureNumber(text, place) : MeasureFunction(text, place);
            auto color = length > 0 ? ui::UIColor::TryFromWebColor(base::ToLower(text.substr(place, length))) : std::nullopt;
            if (!color) {
                ++place;
                continue;
            }
            // What shines through would be the text's background.
            platform::Color opaque{255, color->R(), color->G(), color->B()};
            // This has to be worked out before the place moves on behind the name.
            int32_t start = range.StartOffset() + static_cast<int32_t>(place);
            place += length;
            text::TextSnapshotRange found(range.Snapshot(), start, start + static_cast<int32_t>(length));
            if (!sink({found, base::Make<ColorPreviewTag>(opaque)})) return false;
        }
    }
    return true;
}

// Showing

DEFINE_ATTACHED_PROPERTY(ColorPreviewAdornmentManager, IsColorPreviewEnabled, true)

static const editor::AdornmentLayerDefinition& Layer() {
    using editor::AdornmentLayerDefinitions;
    static const editor::AdornmentLayerDefinition layer(
        u"ColorPreview", {{AdornmentLayerDefinitions::TextForeground().Key(), text::OrderPlacement::Before}});
    return layer;
}

/// Such as black on a dark page. These get an edge.
static bool IsHardToSeeOn(platform::Color background, platform::Color color) {
    constexpr int SmallestDifference = 32;
    // The greatest difference of the three channels counts. On black, 31, 31, 31 is hard to see,
    // while 32, 0, 0 is not.
    return std::max({std::abs(background.r - color.r), std::abs(background.g - color.g), std::abs(background.b - color.b)}) <
           SmallestDifference;
}

/// The part of a row that lies between two places, and a little more of its line: a name may begin or end in another row.
/// Only of a long row it is not all.
static text::TextSnapshotRange GetVisibleRange(const editor::TextViewLine& row, double left, double right) {
    constexpr int32_t LongRow = 1000;
    text::TextRange range = row.TextRange();
    if (range.Length() >= LongRow) {
        auto offsetOf = [&](double x) {
            int index = row.LocationToCharacterIndex(x, editor::LocationToPositionAlgorithm::BestFit);
            return row.CharacterIndexToOffset(index);
        };
        // In text that runs from right to left, the left edge can have the greater offset, so the
        // two are put in order.
        auto [first, last] = std::minmax({offsetOf(left), offsetOf(right)});
        range = {first, last};
    }
    const auto& snapshot = row.Snapshot();
    auto lines = snapshot->Lines();
    constexpr auto More = static_cast<int32_t>(LongestFunction);
    // The range grows by the longest function on both sides but stays within the lines it begins
    // and ends in. From 5000, in a line that starts at 4000, it goes back to 4900; if the line
    // starts at 4950, only to there.
    return {snapshot, std::max(lines[lines.IndexOf(range.startOffset)].StartOffset(), range.startOffset - More),
            std::min(lines[lines.IndexOf(range.endOffset)].EndOffset(), range.endOffset + More)};
}

ColorPreviewAdornmentManager::ColorPreviewAdornmentManager(editor::TextView& view)
    : DecorationAdornmentManager(view, Layer()) {}

void ColorPreviewAdornmentManager::OnConstructed() {
    DecorationAdornmentManager::OnConstructed();
    tags = View().CreateTagAggregator<ColorPreviewTag>();
    // The adornment has an empty rectangle because Draw works out all places itself. Its callback
    // holds a plain pointer to this manager, so OnClosed must remove it.
    bars = AdornmentLayer()->AddAdornment(
        editor::AdornmentChangeReason::Other, [this](auto& context, auto&) { Draw(context); }, platform::Rect());
    // Draw reads the option each time, so a change needs no more than a new frame.
    optionChanged = View().Corvanta().RegisterPropertyChangedCallback(IsColorPreviewEnabledProperty(),
                                                                      [this](auto&, auto&) { View().InvalidateRender(); });
}

void ColorPreviewAdornmentManager::OnClosed() {
    DecorationAdornmentManager::OnClosed();
    optionChanged = {};
    // The bars go before the aggregator does, because Draw uses it without a check.
    AdornmentLayer()->RemoveAdornment(editor::AdornmentChangeReason::ManagerClosed, bars);
    tags.reset();
}

void ColorPreviewAdornmentManager::Draw(editor::TextViewDrawContext& context) const {
    if (!GetIsColorPreviewEnabled(View().Corvanta())) return;
    // Null when the background is not a solid colour; then no bar gets an edge.
    auto page = base::As<const platform::SolidColorBrush>(context.GetBrush(editor::DisplayBrush::PlainTextBackground));
    const platform::Rect& area = context.TextAreaBounds();
    // Where the rows begin on the screen, scrolled-out part included. With the area at 50 and 200
    // scrolled away this is -150, and the visible part of a row begins at 50 + 150 = 200.
    double start = area.x - View().ScrollState().horizontalAmount;
    for (const auto& line : context.ViewLines()) {
        text::TextSnapshotRange visible = GetVisibleRange(*line, area.x - start, area.Right() - start);
        if (visible.IsZeroLength()) continue;
        for (const auto& tag : tags->GetTags(visible)) {
            platform::Color color = tag.tag->Color();
            for (const auto& [box, isRightToLeft] : GetDecorationBounds(*line, tag.snapshotRange)) {
                // The bar takes the lowest two units of the box: with the area at 10 and the box
                // ending at 40, it reaches from 48 to 50.
                platform::Rect bar(base::RoundHalfAwayFromZero(start + box.x), area.y + box.Bottom() - BarHeight, box.width,
                                   BarHeight);
                if (page && IsHardToSeeOn(page->Color(), color)) {
                    // Right above it are the letters.
                    context.FillRectangle(bar, EdgeColor);
                    // The colour now covers only the lower half, and the upper half stays grey as
                    // the edge.
                    bar.y += BarHeight / 2;
                    bar.height = BarHeight / 2;
                }
                context.FillRectangle(bar, color);
            }
        }
    }
}

template <class TaggerClass>
void RegisterColorPreview(text::SyntaxLanguage& language) {
    // The key is the base tagger's type for either class, so a language's colour tagger is found
    // in the same place whichever it is.
    const base::Type* key = &base::TypeOf<ColorPreviewTagger>();
    language.RegisterService(key, base::Make<text::CodeDocumentTaggerProvider<TaggerClass>>(key));
    using Provider = editor::AdornmentManagerProvider<ColorPreviewAdornmentManager>;
    language.RegisterService<Provider>(base::Make<Provider>(&base::TypeOf<ColorPreviewAdornmentManager>()));
}
// The template's body is in this file only. Another tagger class needs a line here and one in the
// header, or its users will not link.
template void RegisterColorPreview<ColorPreviewTagger>(text::SyntaxLanguage&);
template void RegisterColorPreview<HexOnlyColorPreviewTagger>(text::SyntaxLanguage&);

}  // namespace veltramond::app
