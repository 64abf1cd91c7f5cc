/*
 * Shows the carets in view as rectangles on the caret layer, and puts them in place after each
 * layout. UpdateCaretLocations finds the carets row by row, and PlaceCarets matches them by index
 * with `caretAdornments`, making or removing rectangles only when the number changes. Brush and
 * visibility are updated apart from that, without finding the places again. UpdateOpacities joins
 * the two paths, since it needs both `primaryCaretIndex` and `isVisible`.
 */
#include "veltramond/editor/view/adornments/caret_adornment_manager.h"

#include "veltramond/editor/view/adornments/span_geometry.h"
#include "veltramond/editor/view/adornments/text_composition_adornment.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/elements/shapes.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

CaretAdornmentManager::CaretAdornmentManager(EditorView& view)
    : AdornmentManagerBase(view, AdornmentLayerDefinitions::Caret(), false), view(view) {}

void CaretAdornmentManager::OnConstructed() {
    AdornmentManagerBase::OnConstructed();
    layout = view.TextAreaLayout().Subscribe([this](auto&, auto&) { UpdateCaretLocations(); });
}

void CaretAdornmentManager::OnClosed() {
    // Unsubscribing comes first, so that no later layout makes carets again.
    layout = {};
    TrimCaretAdornments(0);
}

// Places

void CaretAdornmentManager::UpdateCaretLocations() {
    const auto& ranges = view.Selection().Ranges();
    // While something is dragged, its drop position is shown instead of the real carets, as a
    // single primary one.
    if (const auto& dropPosition = view.Corvanta().CaretManager().DropCaretPosition()) {
        PlaceCarets(FindCarets(text::TextPositionRangeSnapshot({text::TextPositionRange(*dropPosition)}, 0, false)));
    } else {
        PlaceCarets(ranges.IsBlock() ? FindBlockCarets(ranges) : FindCarets(ranges));
    }
}

/// Whether a caret at the end of a wrapped row stands at the start of the next one instead.
static bool BelongsToNextRow(const ITextViewLine& line, const text::TextPosition& caret) {
    // Say a line wraps at character 80: a caret there belongs to the first row, or with far
    // affinity to the start of the second. After a hard line break there is no such choice.
    return caret.hasFarAffinity && caret == line.MaxPosition() && !line.HasHardLineBreak() && !line.IsLastLine();
}

std::vector<CaretAdornmentManager::Caret> CaretAdornmentManager::FindCarets(
    const text::ITextPositionRangeCollection& ranges) const {
    std::vector<Caret> carets;
    // Rows and ranges are walked together and `index` never goes back, so both have to be in
    // document order.
    const auto& lines = view.VisibleViewLines();
    int32_t index = 0;
    if (!lines.IsEmpty()) {
        text::TextPosition top = lines[0]->StartPosition();
        while (index < ranges.Count() && ranges[index].LastPosition() < top) ++index;
    }
    for (const auto& line : lines) {
        for (; index < ranges.Count(); ++index) {
            bool isReplaced = view.CompositionTagger().Replaces(ranges[index]);
            // The end position is where the caret of a selection stands, which may be its start in
            // the text. For a replaced range it is the last position instead.
            text::TextPosition caret = isReplaced ? ranges[index].LastPosition() : ranges[index].endPosition;
            // The range is kept for the next row. Those below the last row are never reached and
            // get no caret.
            if (caret > line->MaxPosition() || BelongsToNextRow(*line, caret)) break;
            // Above the view, or in text that no row shows.
            if (caret < line->StartPosition()) continue;
            carets.push_back({line, caret, index == ranges.PrimaryIndex()});
        }
    }
    return carets;
}

std::vector<CaretAdornmentManager::Caret> CaretAdornmentManager::FindBlockCarets(
    const text::ITextPositionRangeCollection& ranges) const {
    std::vector<Caret> carets = FindCarets(ranges);
    const text::TextPositionRange& block = ranges.Primary();
    text::Range columns = SpanGeometry::GetXCoordinateRange(view, block);
    // A block with a width keeps just the carets of its ranges.
    if (columns.min != columns.max) return carets;

    // Without a width, what is typed goes into each row.
    for (const auto& line : view.VisibleViewLines()) {
        // Both ends count, so the first and last rows of the block get a caret too.
        bool isInBlock = block.FirstPosition() <= line->MaxPosition() && line->StartPosition() <= block.LastPosition();
        // FindCarets has given this row its caret already. When that one is out of view, `carets`
        // is empty and every row of the block gets a secondary one.
        bool hasPrimaryCaret = !carets.empty() && carets.front().line == line;
        if (!isInBlock || hasPrimaryCaret) continue;
        carets.push_back({line, line->LocationToPosition(columns.min, LocationToPositionAlgorithm::BestFit, true), false});
    }
    return carets;
}

void CaretAdornmentManager::PlaceCarets(const std::vector<Caret>& carets) {
    bool isWrapping = view.Corvanta().IsWordWrapEnabled();
    // Stays at -1 when the primary caret is out of view. Then no index matches it, and all carets
    // shown are dimmed as secondary ones.
    primaryCaretIndex = -1;
    for (size_t i = 0; i < carets.size(); ++i) {
        const auto& [line, position, isPrimary] = carets[i];
        Rect bounds = view.Corvanta().CaretManager().GetCaretBounds(*line, position);
        // Blanks at a soft line break hang over the edge, but not their caret.
        if (isWrapping) bounds.x = std::min(bounds.x, view.TextAreaSize().width - bounds.width);
        bounds.x -= view.CompositionTagger().WidthBehindCaret();
        if (isPrimary) primaryCaretIndex = static_cast<int>(i);
        Adornment& adornment = GetCaretAdornment(i);
        // The caret's bounds count from the top of its row, so the row's own place is added.
        adornment.SetLocation({bounds.x, line->TextBounds().y + bounds.y});
        auto& element = static_cast<platform::FrameworkElement&>(*adornment.VisualElement());
        element.SetWidth(bounds.width);
        element.SetHeight(bounds.height);
        // The text is being arranged, and the caret with it: nobody else measures it before.
        element.Measure(bounds.Size());
    }
    TrimCaretAdornments(carets.size());
    // Comes last, since it needs the final primary index, and new rectangles have no opacity of
    // their own yet.
    UpdateOpacities();
}

Adornment& CaretAdornmentManager::GetCaretAdornment(size_t index) {
    // `index` may be at most one past the end, which holds as PlaceCarets counts up from 0.
    if (index == caretAdornments.size()) {
        auto caret = Make<platform::Rectangle>();
        // Clicks go through to the text below.
        caret->SetIsHitTestVisible(false);
        caret->SetFill(view.Corvanta().CaretManager().CaretBrush());
        // Without an anchor, the layer's UpdateLayout leaves it alone, and it lives until
        // TrimCaretAdornments.
        caretAdornments.push_back(AdornmentLayer()->AddAdornment(AdornmentChangeReason::Other, caret, Point()));
    }
    return *caretAdornments[index];
}

void CaretAdornmentManager::TrimCaretAdornments(size_t count) {
    // Taken from the end, so that the indexes of the others stay right.
    while (caretAdornments.size() > count) {
        AdornmentLayer()->RemoveAdornment(AdornmentChangeReason::Other, caretAdornments.back());
        caretAdornments.pop_back();
    }
}

// Looks

void CaretAdornmentManager::UpdateCaretBrush() {
    // Overwrite mode is read in there, so a change of it shows as well.
    UpdateOpacities();
    for (const auto& adornment : caretAdornments) {
        static_cast<platform::Rectangle&>(*adornment->VisualElement()).SetFill(view.Corvanta().CaretManager().CaretBrush());
    }
}

void CaretAdornmentManager::UpdateCaretVisibility() {
    auto& caretManager = view.Corvanta().CaretManager();
    // A drop caret shows even in a view without the focus.
    bool shouldBeVisible = caretManager.IsVisible() && (view.HasFocus() || caretManager.DropCaretPosition());
    if (std::exchange(isVisible, shouldBeVisible) != shouldBeVisible) UpdateOpacities();
}

void CaretAdornmentManager::UpdateOpacities() {
    constexpr double OverwriteOpacity = 0.3;
    constexpr double SecondaryCaretOpacity = 0.4;
    double primaryOpacity = view.Corvanta().CaretManager().IsOverwriteModeActive() ? OverwriteOpacity : 1;
    if (!isVisible) primaryOpacity = 0;
    for (size_t i = 0; i < caretAdornments.size(); ++i) {
        bool isPrimary = static_cast<int>(i) == primaryCaretIndex;
        // The factors multiply: a secondary caret has 0.4, or 0.3 * 0.4 = 0.12 in overwrite mode,
        // and 0 while hidden.
        caretAdornments[i]->VisualElement()->SetOpacity(primaryOpacity * (isPrimary ? 1 : SecondaryCaretOpacity));
    }
}

}  // namespace veltramond::editor
