/*
 * Lays out document lines on demand and keeps the rows in view in step with the text. Invalidation
 * drops rows from the cache and clears isLayoutValid; the next layout takes the newest snapshot,
 * follows its edits and lets a LayoutPass choose the rows to show. Telling listeners is a separate
 * step: hasNews stays set until PerformLayoutAndTell compares the rows with those it last told
 * about. Each layout of a line also records its size, and lines not yet laid out count with an
 * estimated height.
 */
#include "veltramond/editor/view/lines/text_view_line_manager.h"

#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/lines/layout_pass.h"
#include "veltramond/editor/view/lines/text_layout.h"
#include "veltramond/editor/view/lines/virtual_text_view_line.h"
#include "veltramond/editor/view/text_view.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

namespace veltramond::editor {

// The sizes read currentSnapshot, not the moved parameter, so currentSnapshot must be declared
// before them in the class.
TextViewLineManager::TextViewLineManager(TextView& view, Ref<text::TextSnapshot> initialSnapshot)
    : view(view), currentSnapshot(std::move(initialSnapshot)), sizes(currentSnapshot->Lines().Count()) {}

TextViewLineManager::~TextViewLineManager() = default;

// Lines

Ref<ITextViewLine> TextViewLineManager::GetViewLine(int32_t offset, bool hasFarAffinity) {
    try {
        return GetOrCreateViewLine(offset, hasFarAffinity);
    } catch (...) {
        base::Log(u"Layout of a line", std::current_exception());
        return std::make_shared<VirtualTextViewLine>(view, currentSnapshot->OffsetToPosition(offset));
    }
}

Ref<TextViewLine> TextViewLineManager::GetOrCreateViewLine(int32_t offset, bool hasFarAffinity) {
    offset = std::clamp(offset, 0, currentSnapshot->Length());
    // The line that ends at a soft line break is the one that holds the character before it.
    bool meansFormerCharacter = !hasFarAffinity && offset > 0 && (*currentSnapshot)[offset - 1] != u'\n';
    // With rows 0 to 10 and 10 to 20 of one wrapped line, offset 10 means the second row with far
    // affinity and the first without it. Behind a line feed both mean the new line.
    int32_t place = meansFormerCharacter ? offset - 1 : offset;
    auto line = lines.Find(place);
    return line ? line : CreateViewLines(place);
}

// Lays out everything that shares a layout with the offset, caches all its rows and returns the
// one that holds the offset. Callers look into the cache first, or want the size recorded.
Ref<TextViewLine> TextViewLineManager::CreateViewLines(int32_t offset) {
    text::TextSnapshotRange range(currentSnapshot, GetLayoutTextRange(offset));
    // What is in view is about to be drawn.
    auto layout = std::make_shared<TextLayout>(view, range, wrappingWidth, isPerformingLayout);
    platform::Thickness margin(view.TextAreaPadding().left, 0, view.TextAreaPadding().right, 0);
    TextViewLineCache::Lines rows;
    for (int i = 0; i < layout->RowCount(); ++i) rows.push_back(std::make_shared<TextViewLine>(view, layout, i, margin));
    lines.Add(rows);
    RecordSize(rows);

    auto endsBefore = [offset](const Ref<TextViewLine>& row) { return row->EndOffsetIncludingLineTerminator() <= offset; };
    auto row = std::ranges::partition_point(rows, endsBefore);
    // At the very end of the document each row ends at or before the offset, so the last one is
    // taken.
    return row == rows.end() ? rows.back() : *row;
}

/// Where a piece of a very long text begins. The same for all who ask, as long as the text stays.
static int32_t FindCut(const LayoutText& text, int pieceIndex) {
    if (pieceIndex == 0) return text.TextRange().startOffset;
    // In 64 bits the product cannot overflow, and the check below returns before a place beyond
    // the text is narrowed. If pieces were 1000 long and the text 2400, piece 2 would begin at
    // 2000 with too little left, so piece 1 runs from about 1000 to the end.
    int64_t place = static_cast<int64_t>(pieceIndex) * TextLayout::PieceLength;
    // The last piece takes in what would be too little for one of its own.
    if (place + TextLayout::PieceLength / 2 > text.Length()) return text.TextRange().endOffset;
    return text.ToOffset(TextLayout::FindCut(text, static_cast<int>(place)));
}

text::TextRange TextViewLineManager::GetLayoutTextRange(int32_t offset) const {
    auto lineAt = [documentLines = currentSnapshot->Lines()](int32_t place) {
        return documentLines.GetLineTextRange(documentLines.IndexOf(place));
    };
    text::TextRange range = lineAt(offset);
    if (auto* regions = view.CollapsedRegionManager()) {
        text::TextRange hidden;
        // The character before the start is the line break above. When it is hidden, both lines
        // are shown as one, and the line above may be joined to yet another, hence the loop. In
        // "ab\ncd\nef" with offsets 1 to 4 hidden, the line at 3 grows back to 0, and the result
        // is 0 to 6.
        while (!(hidden = regions->GetCollapsedRange(range.startOffset - 1)).IsDeleted()) {
            range.startOffset = lineAt(hidden.startOffset).startOffset;
        }
        while (!(hidden = regions->GetCollapsedRange(range.endOffset)).IsDeleted()) {
            range.endOffset = lineAt(hidden.endOffset).endOffset;
        }
    }
    // The line break belongs to the range; the last line of the document has none.
    if (range.endOffset < currentSnapshot->Length()) ++range.endOffset;

    constexpr int MostCharacters = 2 * TextLayout::PieceLength;
    if (view.WordWrapMode() == WordWrapMode::None || range.Length() <= MostCharacters) return range;
    text::TextSnapshotRange snapshotRange(currentSnapshot, range);
    LayoutText text(snapshotRange, TextLayout::FindHiddenRanges(view, snapshotRange), {});
    // Hidden characters need no layout, so a range that is long just because of them stays whole.
    if (text.Length() <= MostCharacters) return range;
    // The end of the document lies in no piece, so its last character stands for it.
    offset = std::min(offset, range.endOffset - 1);
    // The search begins one piece early because cuts need not lie at exact multiples and the last
    // piece may be longer. In the example of 2400 characters, index 2200 divides to piece 2, which
    // would be empty; beginning at 1 finds the right one.
    int piece = std::max(0, text.ToCharacterIndex(offset) / TextLayout::PieceLength - 1);
    while (FindCut(text, piece + 1) <= offset) ++piece;
    return {FindCut(text, piece), FindCut(text, piece + 1)};
}

void TextViewLineManager::RecordSize(const TextViewLineCache::Lines& rows) {
    Size size;
    for (const auto& row : rows) {
        Rect bounds = row->Bounds();
        size = {std::max(size.width, bounds.width), size.height + bounds.height};
    }
    // One piece tells how high the others are.
    text::TextRange shown(rows.front()->StartOffset(), rows.back()->EndOffsetIncludingLineTerminator());
    auto documentLines = currentSnapshot->Lines();
    int32_t first = documentLines.IndexOf(shown.startOffset);
    // The last character shown is often the line break, and stepping back by one keeps the next
    // line from being counted. An empty range stays at its start.
    int32_t last = documentLines.IndexOf(std::max(shown.startOffset, shown.endOffset - 1));
    if (first == last && shown.Length() > 0) {
        // If 9999 characters of a line of 29999 are shown and take a height of 200, the line is
        // recorded as 600 high. A line that is shown whole keeps its height, as the factor is
        // never below one.
        double wholeLength = documentLines.GetLineTextRange(first).Length() + 1;
        size.height *= std::max(1.0, wholeLength / (shown.Length() + 1));
    }
    sizes.Set(first, 1, size);
    // Lines that were joined to it take no room of their own.
    sizes.Set(first + 1, last - first, {});
}

// Layout

bool TextViewLineManager::IsShown() const {
    Size area = view.TextAreaSize();
    // Pages stand in no window.
    return (view.View() || base::As<PrinterView>(&view)) && area.width > 0 && area.height > 0;
}

TextViewLineCollection TextViewLineManager::VisibleViewLines() const {
    // While a new layout is due, the former lines are still given out. Only a view that has no
    // valid layout and cannot get one now returns none.
    return isLayoutValid || IsShown() ? visibleViewLines : TextViewLineCollection();
}

bool TextViewLineManager::IsSettled() const {
    return isLayoutValid && !hasNews && currentSnapshot == view.Corvanta().Document()->CurrentSnapshot();
}

// Functions that come during a layout wait for PerformLayoutAndTell, which runs them after the
// listeners.
void TextViewLineManager::RunOutsideLayout(std::function<void()> function) {
    isPerformingLayout ? waiting.push_back(std::move(function)) : function();
}

// Listeners hear nothing yet: hasNews stays set, and several such layouts may be told as one.
void TextViewLineManager::PerformLayout() {
    if (isLayoutValid || isPerformingLayout || !IsShown()) return;
    LayOut();
    view.TextArea()->InvalidateArrange();
}

void TextViewLineManager::PerformLayoutAndTell() {
    if (!isLayoutValid && !isPerformingLayout && IsShown()) LayOut();
    // The flag is cleared before anyone is called, so a layout that a listener brings about counts
    // as fresh news, and a listener that throws does not cause the same news again.
    if (std::exchange(hasNews, false)) {
        try {
            TextViewTextAreaLayoutEventArgs arguments = FindChanges();
            view.TextArea()->UpdateAdornmentLayout(currentSnapshot);
            RequestFrame(arguments);
            view.OnTextAreaLayout(arguments);
        } catch (...) {
            base::Log(u"Listener to the layout of an editor's text", std::current_exception());
        }
    }
    // The queue is emptied first, so a function that puts another one into it does not disturb
    // this loop.
    for (const auto& function : std::exchange(waiting, {})) function();
}

void TextViewLineManager::LayOut() {
    // While this is set, a nested request for a layout returns at once.
    base::Temporarily performing(isPerformingLayout, true);
    try {
        // The order matters. The new snapshot and a new wrapping width can both clear
        // isLayoutValid, so it is set after them, and the estimate needs the line count and the
        // width that they leave.
        UpdateCurrentSnapshot();
        SetWrappingWidth(view.TextAreaSize().width);
        UpdateEstimatedHeight();
        // What becomes invalid from here on is for the next layout. One that fails waits for a change as well.
        isLayoutValid = true;

        LayoutPass pass(*this, StartingScrollState());
        pass.Run();
        Settle(pass.CoercedScrollState());
        shouldCoerceHorizontalScrollAmount = false;
        pass.Publish();
        hasNews = true;
        // Gathered over all layouts since listeners were last told. When a layout fails,
        // hadSnapshotChange stays set for the next one.
        hasNewText |= hadSnapshotChange;
        // What was only measured takes little room, and may be asked for again until somebody edits the text.
        lines.Trim(visibleViewLines, !std::exchange(hadSnapshotChange, false));
    } catch (...) {
        // What was shown before stays.
        base::Log(u"Layout of an editor's text", std::current_exception());
    }
}

TextViewTextAreaLayoutEventArgs TextViewLineManager::FindChanges() {
    TextViewTextAreaLayoutEventArgs arguments{.view = view, .hadSnapshotChange = std::exchange(hasNewText, false)};
    // Rows are compared by identity: one that was laid out anew counts as added, even with the
    // same text. What is left in this set after the first loop has gone out of view.
    std::unordered_set<Ref<TextViewLine>> former(toldViewLines.begin(), toldViewLines.end());
    for (const auto& line : visibleViewLines) {
        if (former.erase(line) == 0) {
            line->SetChange(TextViewLineChange::AddedOrUpdated);
            arguments.addedOrUpdatedViewLines.push_back(line);
        } else if (line->y != line->toldY) {
            line->SetChange(TextViewLineChange::Translated);
            arguments.translatedViewLines.push_back(line);
        } else {
            line->SetChange(TextViewLineChange::None);
        }
    }
    // Going through the old list instead of the set reports the removed lines in their order from
    // top to bottom.
    for (const auto& line : toldViewLines) {
        if (!former.contains(line)) continue;
        line->SetChange(TextViewLineChange::Removed);
        arguments.removedViewLines.push_back(line);
    }
    toldViewLines = visibleViewLines;
    return arguments;
}

TextViewScrollState TextViewLineManager::StartingScrollState() {
    TextViewScrollState state = view.ScrollState();
    // As long as the view stands where the last layout left it, each layout starts from the place
    // chosen before any correction. So a view that was pushed by a smaller size can come back when
    // the size grows again. An edit or a scroll makes a new choice.
    if (hadSnapshotChange || state != settledScrollState) chosenPlace.reset();
    if (!chosenPlace) return state;
    TextViewScrollState start = *chosenPlace;
    start.horizontalAmount = state.horizontalAmount;
    return start;
}

void TextViewLineManager::Settle(const TextViewScrollState& scrollState) {
    settledScrollState = scrollState;
    if (!chosenPlace) chosenPlace = scrollState;
    view.CorrectScrollState(scrollState);
}

/// Lines that were edited are drawn anew alone, as long as all others stay in their places and keep their numbers.
void TextViewLineManager::RequestFrame(const TextViewTextAreaLayoutEventArgs& arguments) {
    int32_t lineCount = currentSnapshot->Lines().Count();
    bool areNumbersKept = std::exchange(drawnLineCount, lineCount) == lineCount;
    // A new line break in a text of ten lines makes eleven, so everything is drawn again, even if
    // no visible line has moved.
    if (!arguments.translatedViewLines.empty() || !areNumbersKept) return view.InvalidateRender();
    Rect changed = Rect::Empty;
    for (const auto& line : arguments.addedOrUpdatedViewLines) changed = changed.Union(line->Bounds());
    // The place where a removed line stood must be drawn over as well.
    for (const auto& line : arguments.removedViewLines) changed = changed.Union(line->Bounds());
    if (!changed.IsEmpty()) view.InvalidateRender(changed.Top(), changed.Bottom());
}

// What is no longer right

void TextViewLineManager::Invalidate(const text::TextSnapshotRange& snapshotRange, bool isOfStyles) {
    // A range of another document cannot be translated to this text, so nothing that was laid out
    // is kept.
    if (snapshotRange.IsDeleted() || !snapshotRange.Snapshot()->Version()->IsOfSameDocument(*currentSnapshot->Version())) {
        InvalidateAll();
        return;
    }
    // The caller's range may be of another snapshot, while the cached rows have the offsets of the
    // current one. For a range of 10 to 20, a line that begins at 20 stays when text is meant and
    // is looked at too when styles are.
    auto range = snapshotRange.TranslateTo(currentSnapshot, text::TextRangeTrackingModes::Default);
    // Lexers tell up to where their state is known again: the line that begins there may have had another one.
    int32_t last = isOfStyles ? range.EndOffset() : std::max(range.StartOffset(), range.EndOffset() - 1);
    lines.Remove(range.StartOffset(), last, isOfStyles);
    isLayoutValid = false;
}

void TextViewLineManager::InvalidateTextRange(const text::TextSnapshotRange& snapshotRange) {
    Invalidate(snapshotRange, false);
}

void TextViewLineManager::InvalidateStyles(const text::TextSnapshotRange& snapshotRange) {
    Invalidate(snapshotRange, true);
}

void TextViewLineManager::InvalidateCollapsedText(const text::TextRange& textRange) {
    // Where the hidden text ends, the line belongs to the one above as long as it is hidden.
    lines.Remove(textRange.startOffset, textRange.endOffset);
    // The document has as many lines as before, but hiding or showing text joins or parts them, so
    // their recorded sizes no longer hold.
    int32_t first = currentSnapshot->Lines().IndexOf(textRange.startOffset);
    int32_t count = currentSnapshot->Lines().IndexOf(textRange.endOffset) - first + 1;
    sizes.Replace(first, count, count);
    isLayoutValid = false;
}

void TextViewLineManager::InvalidateAll() {
    lines.Clear();
    sizes.Reset(currentSnapshot->Lines().Count());
    isLayoutValid = false;
}

void TextViewLineManager::InvalidateForTextAreaSizeChange(Size oldSize, Size newSize) {
    if (oldSize == newSize) return;
    // Cached rows are not dropped here. The next layout does that in SetWrappingWidth, and only if
    // lines are wrapped.
    if (oldSize.width != newSize.width) shouldCoerceHorizontalScrollAmount = true;
    isLayoutValid = false;
}

void TextViewLineManager::SetWrappingWidth(double textAreaWidth) {
    // An area 500 wide with a left padding of 10 leaves 489. The lower limit keeps a tiny area
    // from giving zero or less, by which UpdateEstimatedHeight would divide.
    double width = std::max(1.0, textAreaWidth - view.TextAreaPadding().left - 1);
    if (std::exchange(wrappingWidth, width) != width && view.WordWrapMode() != WordWrapMode::None) InvalidateAll();
}

void TextViewLineManager::UpdateEstimatedHeight() {
    double rows = 1;
    if (view.WordWrapMode() != WordWrapMode::None) {
        // With 8000 characters in 100 lines, a character width of 8 and a wrapping width of 400, a
        // line is taken as 2.1 rows high.
        double charactersPerLine = static_cast<double>(currentSnapshot->Length()) / sizes.LineCount();
        rows = std::max(1.0, charactersPerLine * view.DefaultCharacterWidth() / wrappingWidth + 0.5);
    }
    sizes.SetEstimatedHeight(rows * view.DefaultLineHeight());
}

/// Where a position is found after an edit. One at the very start of the edit stays there.
static text::TextPosition Follow(text::TextPosition position, const text::TextChangeRangedOperation& operation) {
    const text::TextPosition& oldEnd = operation.DeletionEndPosition();
    const text::TextPosition& newEnd = operation.InsertionEndPosition();
    if (position <= operation.StartPosition()) return position;
    // A position inside the deleted text keeps its place if the new text reaches that far, and
    // otherwise goes to the end of it.
    if (position < oldEnd) return std::min(position, newEnd);
    // Only text on the line where the deletion ended moves sideways. When (3,4) to (3,6) is
    // replaced by a line break and two characters, (3,10) becomes (4,6).
    if (position.line == oldEnd.line) position.character += newEnd.character - oldEnd.character;
    position.line += operation.LinesDelta();
    return position;
}

void TextViewLineManager::UpdateCurrentSnapshot() {
    auto snapshot = view.Corvanta().Document()->CurrentSnapshot();
    if (snapshot == currentSnapshot) return;
    auto former = std::exchange(currentSnapshot, std::move(snapshot));
    hadSnapshotChange = true;
    isLayoutValid = false;

    constexpr size_t MostOperations = 35;
    std::vector<text::TextChangeRangedOperation> operations;
    const text::TextVersion& newVersion = *currentSnapshot->Version();
    // Edits can only be followed forward within one document. An older snapshot or another
    // document starts afresh, and so does a long run of operations.
    bool isFollowed = former->Version()->IsOfSameDocument(newVersion) && former->Version()->IsBefore(newVersion);
    for (const auto* version = former->Version().get(); isFollowed && version != &newVersion; version = version->Next()) {
        operations.insert(operations.end(), version->Operations().begin(), version->Operations().end());
        isFollowed = operations.size() <= MostOperations;
    }
    if (!isFollowed) {
        InvalidateAll();
        return;
    }
    // Nothing trims the lines that are asked for while there is no layout, and each edit would go through all of them.
    if (!IsShown()) lines.Clear();
    // The text in view stays where it is when somebody edits what lies above it.
    TextViewScrollState scrollState = view.ScrollState();
    // Each operation is given in the text that the one before it left, so the anchor, the rows and
    // the sizes must all take them one by one and in this order.
    for (const auto& operation : operations) {
        scrollState.verticalAnchorTextPosition = Follow(scrollState.verticalAnchorTextPosition, operation);
        lines.Follow(operation);
        // The line where the edit begins is always among those replaced: typing within a line
        // replaces one by one, a new line break replaces one by two.
        sizes.Replace(operation.StartPosition().line, operation.LinesDeleted() + 1, operation.LinesInserted() + 1);
    }
    // Layouts move once, after all operations, when the offsets of the rows fit the new snapshot.
    lines.MoveTo(currentSnapshot);
    view.CorrectScrollState(scrollState);
}

void TextViewLineManager::Clear() {
    InvalidateAll();
    // The lines last told to listeners are kept, so the next comparison can still report these as
    // removed.
    visibleViewLines = {};
}

// The room that all lines need

Size TextViewLineManager::MeasureAllViewLines(Size available) {
    constexpr int MostLinesAtOnce = 1000;
    SetWrappingWidth(available.width);
    UpdateEstimatedHeight();
    // One call lays out a limited number of lines, and the rest count with their estimated height.
    // A later call goes on with those still unknown.
    for (int i = 0; i < MostLinesAtOnce; ++i) {
        auto line = sizes.FindUnknown();
        if (!line) break;
        // This may leave the size of the asked line unknown. Without the entry below, the loop
        // would meet the same line again until its limit.
        CreateViewLines(currentSnapshot->Lines().GetLineTextRange(*line).startOffset);
        // Hidden text has joined it to a long line, of which another piece was laid out.
        if (sizes.FindUnknown() == line) sizes.Set(*line, 1, {});
    }
    // Rows far from the view can go, as their sizes are recorded.
    lines.Trim(visibleViewLines, false);
    // The added one makes up for the one that SetWrappingWidth takes off.
    return {std::min(available.width, sizes.MaxWidth() + 1), std::min(available.height, sizes.TotalHeight())};
}

}  // namespace veltramond::editor
