/*
 * Lays out the lines that a view shows for a scroll state. Run places one anchor line, adds lines
 * above and below until the text area is filled, pulls the document's ends back into place and
 * drops what lies outside. The steps share one list of lines in text order, with tops measured
 * from the top of the area. CoercedScrollState reads that list, so it belongs after Run and before
 * Publish, which gives the list away to the manager.
 */
#include "veltramond/editor/view/lines/layout_pass.h"

#include "veltramond/base/invariant.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/lines/text_layout.h"
#include "veltramond/editor/view/text_view.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

LayoutPass::LayoutPass(TextViewLineManager& manager, const TextViewScrollState& scrollState)
    : manager(manager),
      view(manager.view),
      scrollState(scrollState),
      padding(view.TextAreaPadding()),
      area(view.TextAreaSize()) {}

void LayoutPass::Run() {
    PlaceAnchor();
    FillAbove();
    CoerceFirstLine();
    FillBelow();
    // Moving the last line down can open a gap at the top. In a document shorter than the area,
    // the first line then lands too low and goes back up, so the start of the text wins.
    if (CoerceLastLine()) {
        FillAbove();
        CoerceFirstLine();
    }
    RemoveOutOfView();
    for (const auto& line : lines) line->layout->ApplyStyles();
}

// Where to begin

void LayoutPass::PlaceAnchor() {
    const text::TextPosition& position = scrollState.verticalAnchorTextPosition;
    auto anchor = manager.GetOrCreateViewLine(view.PositionToOffset(position), position.hasFarAffinity);
    double y = StartOf(*anchor);
    if (IsFar(y)) {
        PlaceFarFrom(*anchor, y);
    } else {
        anchor->SetY(y);
        lines.push_back(std::move(anchor));
    }
}

double LayoutPass::StartOf(const TextViewLine& line) const {
    using enum TextViewVerticalAnchorPlacement;
    Rect bounds = line.Bounds();
    double gapAbove = line.TextBounds().y - bounds.y;
    double textHeight = line.TextBounds().height;
    double offset = scrollState.verticalAmountOffset;
    switch (scrollState.verticalAnchorPlacement) {
        case Top:
            return padding.top - offset;
        case TextTop:
            return padding.top - offset - gapAbove;
        case Center:
            return area.height / 2 - offset - bounds.height / 2;
        case TextCenter:
            return area.height / 2 - offset - gapAbove - textHeight / 2;
        case Bottom:
            return area.height - padding.bottom - offset - bounds.height;
        case TextBottom:
            return area.height - padding.bottom - offset - gapAbove - textHeight;
    }
    return -offset;
}

// For an area 600 high, this is more than 1800 up or down.
bool LayoutPass::IsFar(double y) const {
    constexpr double FarPages = 2;
    return std::abs(y) > FarPages * std::max(area.height, view.DefaultLineHeight()) + area.height;
}

void LayoutPass::PlaceFarFrom(const TextViewLine& anchor, double y) {
    const auto& snapshot = manager.currentSnapshot;
    auto documentLines = snapshot->Lines();
    int32_t anchorLine = documentLines.IndexOf(anchor.StartOffset());
    // Of a line that fills many pages, the anchor may be any row.
    auto partBefore = [&](int32_t line, int32_t offset) {
        text::TextRange range = documentLines.GetLineTextRange(line);
        // One more than the length, so that an empty line does not divide by zero.
        return static_cast<double>(offset - range.startOffset) / (range.Length() + 1);
    };
    const LineSizes& sizes = manager.sizes;
    double anchorHeight = sizes.HeightBefore(anchorLine + 1) - sizes.HeightBefore(anchorLine);
    double target = sizes.HeightBefore(anchorLine) + partBefore(anchorLine, anchor.StartOffset()) * anchorHeight - y;

    // A target behind the end gives the last line with a distance beyond its height;
    // CoerceLastLine then brings it back into the area.
    LineSizes::Place place = sizes.Find(std::max(0.0, target));
    text::TextRange range = documentLines.GetLineTextRange(place.line);
    // In a line higher than the area, the row is chosen by its share of the height: 1500 into 6000
    // leads to a quarter of the characters. That row starts at 0.
    bool fillsPages = place.lineHeight > area.height;
    double part = fillsPages ? std::clamp(place.distance / place.lineHeight, 0.0, 1.0) : 0;
    int32_t offset = range.startOffset + static_cast<int32_t>(part * range.Length());
    auto line = manager.GetOrCreateViewLine(offset, true);
    line->SetY(fillsPages ? 0 : -place.distance);
    lines.push_back(std::move(line));
}

// What else is in view

void LayoutPass::FillAbove() {
    Lines above;
    Ref<TextViewLine> first = lines.front();
    while (first->Bounds().Top() > 0 && !first->IsFirstLine()) {
        // The offset just before a line's start lies in the line above. Lines are gathered from
        // bottom to top, hence the reversed insert.
        auto line = manager.GetOrCreateViewLine(first->StartOffset() - 1, true);
        line->SetY(first->Bounds().Top() - line->Bounds().height);
        above.push_back(line);
        first = std::move(line);
    }
    lines.insert(lines.begin(), above.rbegin(), above.rend());
}

void LayoutPass::FillBelow() {
    while (lines.back()->Bounds().Bottom() < area.height && !lines.back()->IsLastLine()) {
        auto line = manager.GetOrCreateViewLine(lines.back()->EndOffsetIncludingLineTerminator(), true);
        line->SetY(lines.back()->Bounds().Bottom());
        lines.push_back(std::move(line));
    }
}

void LayoutPass::CoerceFirstLine() {
    double tooLow = lines.front()->Bounds().Top() - padding.top;
    if (lines.front()->IsFirstLine() && tooLow > 0) MoveAll(-tooLow);
}

bool LayoutPass::CoerceLastLine() {
    const TextViewLine& last = *lines.back();
    if (!last.IsLastLine()) return false;
    // Unless scrolling past the end is allowed, the last line's bottom must reach the area's: at
    // 450 of 600, all move down by 150. Its top may not stay above 0 in either case.
    double distance = scrollState.canScrollPastDocumentEnd ? 0 : area.height - last.Bounds().Bottom();
    distance = std::max({0.0, distance, -last.Bounds().Top()});
    if (distance > 0) MoveAll(distance);
    return distance > 0;
}

void LayoutPass::MoveAll(double distance) {
    for (const auto& line : lines) line->SetY(line->Bounds().Top() + distance);
}

void LayoutPass::RemoveOutOfView() {
    bool arePartsAllowed = view.ArePartiallyVisibleViewLinesAllowed();
    auto isOutOfView = [&](const Ref<TextViewLine>& line) {
        Rect bounds = line->Bounds();
        bool isCut = !arePartsAllowed && line != lines.front() && bounds.Bottom() > area.height;
        return bounds.Bottom() <= 0 || bounds.Top() > area.height || isCut;
    };
    Lines inView;
    // The test looks at lines.front(), so the list must stay whole while it is filtered; removing
    // in place could change the front.
    std::ranges::remove_copy_if(lines, std::back_inserter(inView), isOutOfView);
    lines = std::move(inView);
}

// What comes of it

/// Each line begins where the one above it ends, in the text and on the screen.
static void CheckLines(const std::vector<Ref<TextViewLine>>& lines) {
    constexpr double Rounding = 0.01;
    for (size_t i = 1; i < lines.size(); ++i) {
        INVARIANT(lines[i - 1]->EndOffsetIncludingLineTerminator() == lines[i]->StartOffset());
        INVARIANT(std::abs(lines[i - 1]->Bounds().Bottom() - lines[i]->Bounds().Top()) < Rounding);
    }
}

TextViewScrollState LayoutPass::CoercedScrollState() const {
    TextViewScrollState state = scrollState;
    if (!lines.empty()) {
        auto isWhole = [](const Ref<TextViewLine>& line) { return line->Bounds().Top() >= 0; };
        auto whole = std::ranges::find_if(lines, isWhole);
        const TextViewLine& anchor = whole == lines.end() ? *lines.front() : **whole;
        state.verticalAnchorTextPosition = anchor.StartPosition();
        state.verticalAnchorPlacement = TextViewVerticalAnchorPlacement::Top;
        // The reverse of StartOf for Top: with a padding of 4 and the line at 12, the offset is
        // -8, and 4 + 8 gives 12 again.
        state.verticalAmountOffset = padding.top - anchor.Bounds().Top();
    }
    if (lines.empty() || view.WordWrapMode() != WordWrapMode::None) {
        state.horizontalAmount = 0;
    } else if (manager.shouldCoerceHorizontalScrollAmount) {
        double widest = 0;
        for (const auto& line : lines) widest = std::max(widest, line->Bounds().width);
        double most = widest - std::trunc(area.width * EditorViewScroller::HorizontalScrollDisplayPercentage);
        // With most at 400, an amount of 700 becomes 400 and one of 100 stays. The amount must not
        // be negative, as clamp needs ordered bounds.
        state.horizontalAmount = std::clamp(most, 0.0, state.horizontalAmount);
    }
    return state;
}

void LayoutPass::Publish() {
    if constexpr (base::ChecksInvariants) CheckLines(lines);
    // Old lines go first: one that stays in view is in both lists and must not end up hidden.
    for (const auto& line : manager.visibleViewLines) line->visibility = TextViewLineVisibility::Hidden;
    for (const auto& line : lines) {
        Rect bounds = line->Bounds();
        bool isCut = bounds.Top() < 0 || bounds.Bottom() > area.height;
        line->visibility = isCut ? TextViewLineVisibility::PartiallyVisible : TextViewLineVisibility::FullyVisible;
    }
    manager.visibleViewLines = TextViewLineCollection(std::move(lines), area, view.DefaultLineHeight());
}

}  // namespace veltramond::editor
