#pragma once

#include "veltramond/editor/view/lines/line_sizes.h"
#include "veltramond/editor/view/lines/text_view_line_cache.h"
#include "veltramond/editor/view/lines/text_view_line_collection.h"
#include "veltramond/editor/view/text_view_scroll_state.h"

#include <functional>
#include <limits>
#include <optional>

namespace veltramond::text {
class TextChange;
}

namespace veltramond::editor {

/// Decides which lines a view shows, and where. From the scroll state it puts one line in its place, fills the text area
/// above and below it, and writes back what came of it. Lines are only laid out when they are needed, and kept for a while.
/// Part of its view.
class TextViewLineManager {
public:
    TextViewLineManager(TextView& view, Ref<text::TextSnapshot> initialSnapshot);
    ~TextViewLineManager();

    const Ref<text::TextSnapshot>& CurrentSnapshot() const { return currentSnapshot; }
    /// As the last layout left them. None where the view has no room: those of before may have left the text.
    TextViewLineCollection VisibleViewLines() const;
    /// Those that listeners have heard of.
    const TextViewLineCollection& ToldViewLines() const { return toldViewLines; }
    /// Whether they are those of the present text, and in their places.
    bool IsSettled() const;

    /// Lays out what is in view, unless that is as it should be.
    void PerformLayout();
    /// The same, and listeners hear what has changed since they were last told. They may edit, select and fold, which nobody
    /// expects who asks for a line in the middle of a command: only the arrangement of the view's elements calls this.
    void PerformLayoutAndTell();
    /// Runs a function at once, or when listeners are told of the present layout: a lexer that is asked for styles may have
    /// news for others, and they may edit the text.
    void RunOutsideLayout(std::function<void()> function);
    /// The line at an offset, in view or not. At a soft line break, far affinity means the lower line.
    Ref<ITextViewLine> GetViewLine(int32_t offset, bool hasFarAffinity);

    // What is no longer right. The next layout mends it.
    /// The places, but no line.
    void InvalidateLayout() { isLayoutValid = false; }
    /// The lines of some text; all lines for a range without text.
    void InvalidateTextRange(const text::TextSnapshotRange& snapshotRange);
    /// The same for lines that have got their styles. All others stand where they did.
    void InvalidateStyles(const text::TextSnapshotRange& snapshotRange);
    /// The text was hidden or shown: other lines are joined now.
    void InvalidateCollapsedText(const text::TextRange& textRange);
    void InvalidateAll();
    void InvalidateForTextAreaSizeChange(Size oldSize, Size newSize);
    /// Takes over the document's text. Lines that were not edited stay.
    void UpdateCurrentSnapshot();
    /// The view has left the screen: nothing is shown.
    void Clear();

    /// Of the widest line that was ever in view.
    double KnownMaxWidth() const { return sizes.MaxWidth(); }
    /// The room that the whole text needs, at most so much. Of a very long text, a part is laid out and the rest estimated.
    Size MeasureAllViewLines(Size available);

private:
    friend class LayoutPass;

    void LayOut();
    TextViewTextAreaLayoutEventArgs FindChanges();
    Ref<TextViewLine> GetOrCreateViewLine(int32_t offset, bool hasFarAffinity);
    Ref<TextViewLine> CreateViewLines(int32_t offset);
    void RequestFrame(const TextViewTextAreaLayoutEventArgs& arguments);
    /// The text that one layout shows: whole document lines, or a part of one that is very long and wraps.
    text::TextRange GetLayoutTextRange(int32_t offset) const;
    void RecordSize(const TextViewLineCache::Lines& rows);
    void Invalidate(const text::TextSnapshotRange& snapshotRange, bool isOfStyles);
    /// Until somebody scrolls or edits, each layout begins at the same place. Otherwise the text would creep away while a
    /// window is resized, as its rows start elsewhere at each width.
    TextViewScrollState StartingScrollState();
    void Settle(const TextViewScrollState& scrollState);
    void SetWrappingWidth(double textAreaWidth);
    /// Lets estimates fit the text, its font and its width.
    void UpdateEstimatedHeight();

    TextView& view;
    Ref<text::TextSnapshot> currentSnapshot;
    TextViewLineCache lines;
    LineSizes sizes;
    /// Whether the view has room for text.
    bool IsShown() const;

    TextViewLineCollection visibleViewLines;
    TextViewLineCollection toldViewLines;  // those that listeners know
    double wrappingWidth = std::numeric_limits<double>::infinity();
    TextViewScrollState settledScrollState;  // of the last layout
    std::optional<TextViewScrollState> chosenPlace;

    bool isLayoutValid = false;
    bool isPerformingLayout = false;
    std::vector<std::function<void()>> waiting;  // for listeners to be told
    bool hadSnapshotChange = false;
    // Whether there has been a layout, and one of another text, since listeners were told.
    bool hasNews = false;
    bool hasNewText = false;
    int32_t drawnLineCount = 0;
    /// The text area has another width: scrolling to the right may lead beyond the text now.
    bool shouldCoerceHorizontalScrollAmount = false;
};

}  // namespace veltramond::editor
