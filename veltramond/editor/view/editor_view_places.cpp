/*
 * Links the ways in which a view names a place, as text positions, laid out lines and points, and
 * brings the view up to date after its selection changed. From text to places the way leads
 * through the line of a position, from places to text through the visible lines and, beyond them,
 * a walk from the nearest one. Points are either in the view's own coordinates or in the unzoomed,
 * scrolled ones of the text area, with transforms both ways. OnSelectionChanged keeps an order:
 * listeners, then expanding, carets, grippers and scrolling, then sinks and the control, and at
 * last the repainting of the text.
 */
#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/typed_signs.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/adornments/caret_adornment_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/editor_view_content_hosts.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/lines/virtual_text_view_line.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_selection_gripper.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/native/primary_selection.h"
#include "veltramond/text/lexing/structure/text_exporter.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_statistics.h"
#include "veltramond/ui/input/input_event_args.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace veltramond::editor {

// The caret and what is around it

Ref<ITextViewLine> EditorView::CurrentViewLine() {
    return GetViewLine(selection->CaretPosition());
}

text::TextSnapshotLine EditorView::CurrentSnapshotLine() {
    // Looked up by offset and not by the caret's line number, which may lie past the last line of
    // the snapshot.
    auto lines = CurrentSnapshot()->Lines();
    return lines[lines.IndexOf(selection->CaretOffset())];
}

// Prefers the word at the caret, and falls back to one that ends right there. With the caret at 3
// in "foo = 1", a range found at 3 that holds only the blank has no letter or digit, so the range
// from 0 to 3 is taken. If neither is a word, the range at the caret is returned as it is.
text::TextRange EditorView::GetCurrentWordTextRange() {
    const text::TextSnapshot& snapshot = *CurrentSnapshot();
    auto isWord = [&](const text::TextRange& range) {
        return std::ranges::any_of(snapshot.GetSubstring(range), base::IsLetterOrDigit);
    };
    int32_t caret = selection->CaretOffset();
    text::TextRange behind = snapshot.GetWordTextRange(caret);
    if (caret == 0 || isWord(behind)) return behind;
    text::TextRange before = snapshot.GetWordTextRange(caret - 1);
    return before.endOffset == caret && isWord(before) ? before : behind;
}

std::u16string EditorView::GetCurrentWordText() {
    return CurrentSnapshot()->GetSubstring(GetCurrentWordTextRange());
}

std::u16string EditorView::SelectedText() {
    if (selection->Mode() != SelectionModes::Block) return selection->SnapshotRange().Text();
    // A block covers a range in each of its rows, and the text between those ranges is not part of
    // it. The rows are therefore joined with line ends of their own.
    std::vector<std::u16string> rows;
    for (const text::TextRange& range : selection->GetTextRanges()) rows.push_back(CurrentSnapshot()->GetSubstring(range));
    return text::StringHelper::ConvertLinesToText(rows, text::LineTerminator::CarriageReturnNewline);
}

bool EditorView::SetSelectedText(std::u16string_view value) {
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    return textChangeActions->ReplaceSelectedText(text::TextChangeTypes::TextReplacement, value, options);
}

std::u16string EditorView::ExportSelectedText(text::ITextExporter& exporter) {
    return exporter.Export(CurrentSnapshot(), selection->GetTextRanges());
}

text::TextStatistics EditorView::GetTextStatisticsForSelectedText() {
    std::u16string text = SelectedText();
    // The language may have no such service, or the service may decline by returning nothing. Both
    // cases end in the general statistics.
    auto factory = Corvanta().Document()->Language()->GetService<text::ITextStatisticsFactory>();
    auto ofLanguage = factory ? factory->CreateTextStatistics(text) : std::nullopt;
    return ofLanguage ? *ofLanguage : text::TextStatistics(text);
}

// From text to places

editor::TextBounds EditorView::GetCharacterBounds(const text::TextPosition& position) {
    return GetViewLine(position)->GetCharacterBounds(position);
}

int EditorView::GetCharacterColumn(const text::TextPosition& position) {
    return GetViewLine(position)->GetCharacterColumn(position);
}

double EditorView::GetCharacterHorizontalLocation(const text::TextPosition& position) {
    return GetCharacterBounds(position).LeadingEdge();
}

bool EditorView::IsVirtualLine(const text::TextPosition& position) const {
    return position.line >= CurrentSnapshot()->Lines().Count();
}

bool EditorView::IsVirtualCharacter(const text::TextPosition& position, bool isLineTerminatorVirtual) {
    auto line = GetViewLine(position);
    return line->IsVirtualCharacter(line->PositionToCharacterIndex(position), isLineTerminatorVirtual);
}

// From places to text

/// Goes up from a line until a distance is used up, or the document begins.
static Ref<ITextViewLine> FindLineAbove(Ref<ITextViewLine> line, double distance) {
    for (; distance > 0 && !line->IsFirstLine(); distance -= line->Bounds().height) line = line->PreviousLine();
    return line;
}

/// Goes down from a line until a distance is used up, or the document ends.
static Ref<ITextViewLine> FindLineBelow(Ref<ITextViewLine> line, double distance) {
    while (distance >= 0) {
        auto next = line->NextLine();
        // The end shows as a virtual line or as a line that starts where this one does. Without
        // this check the walk could go on without getting anywhere.
        if (next->IsVirtualLine() || next->StartOffset() == line->StartOffset()) return next;
        line = std::move(next);
        distance -= line->Bounds().height;
    }
    return line;
}

Ref<ITextViewLine> EditorView::GetViewLine(double y, LocationToPositionAlgorithm algorithm) {
    const auto& lines = VisibleViewLines();
    // The lines run from top to bottom, so a binary search finds the first one that ends below y.
    // A line from 20 to 40 takes y from 20 up to, but not including, 40.
    auto below = std::ranges::partition_point(lines, [y](const auto& line) { return line->Bounds().Bottom() <= y; });
    if (below != lines.end() && (*below)->Bounds().Top() <= y) return *below;
    // No visible line is at this height. The absolute algorithm takes that as the answer, while
    // others go on beyond the visible lines if there are some to start from.
    if (algorithm == LocationToPositionAlgorithm::Absolute || lines.IsEmpty()) return nullptr;

    const auto& first = lines[0];
    const auto& last = lines[lines.Count() - 1];
    if (below == lines.begin()) return FindLineAbove(first, first->Bounds().Top() - y);
    return FindLineBelow(last, y - last->Bounds().Bottom());
}

text::TextPosition EditorView::LocationToPosition(Point location, LocationToPositionAlgorithm algorithm,
                                                  bool forceVirtualSpace) {
    // In the text area's coordinates, the visible part begins at the scrolled amount sideways but
    // at 0 downwards, because the tops of the lines already follow the vertical scrolling.
    bool isInView = Rect({ScrollState().horizontalAmount, 0}, TextAreaSize()).Contains(location);
    if (algorithm == LocationToPositionAlgorithm::Absolute && !isInView) return text::TextPosition::Empty;
    auto line = GetViewLine(location.y, algorithm);
    return line ? line->LocationToPosition(location.x, algorithm, forceVirtualSpace) : text::TextPosition::Empty;
}

// Between the view's coordinates and the text area's

Point EditorView::TransformToTextArea(Point point) const {
    Rect viewport = TextAreaViewportBounds();
    // With a viewport at x 40, a zoom level of 2 and 100 scrolled away, x 240 becomes 200 / 2 +
    // 100 = 200. TransformFromTextArea does the same backwards: (200 - 100) * 2 + 40 = 240.
    // Downwards no scroll amount is added.
    return {(point.x - viewport.x) / ZoomLevel() + ScrollState().horizontalAmount, (point.y - viewport.y) / ZoomLevel()};
}

Rect EditorView::TransformToTextArea(const Rect& rect) const {
    // Only the corner is shifted by viewport and scrolling. The size is merely scaled.
    return {TransformToTextArea(rect.Position()), Size(rect.width / ZoomLevel(), rect.height / ZoomLevel())};
}

Point EditorView::TransformFromTextArea(Point point) const {
    Rect viewport = TextAreaViewportBounds();
    return {(point.x - ScrollState().horizontalAmount) * ZoomLevel() + viewport.x, point.y * ZoomLevel() + viewport.y};
}

Rect EditorView::TransformFromTextArea(const Rect& rect) const {
    return {TransformFromTextArea(rect.Position()), Size(rect.width * ZoomLevel(), rect.height * ZoomLevel())};
}

bool EditorView::IsPointerOverTextArea(const ui::InputPointerEventArgs& arguments) const {
    // Both sides are zoomed and in the view's coordinates, so no transform is needed.
    return TextAreaViewportBounds().Contains(arguments.GetPosition(this));
}

// After a change of the selection

static bool HasSelectedText(const text::ITextPositionRangeCollection& ranges) {
    for (int32_t i = 0; i < ranges.Count(); ++i) {
        if (!ranges[i].IsZeroLength()) return true;
    }
    return false;
}

/// Wherever the user is taken, such as to a line or by an undo, there is something to be seen.
void EditorView::EnsureSelectionExpanded() {
    auto expand = [&](const text::TextPosition& position) {
        int32_t offset = PositionToOffset(position);
        auto hidden = CollapsedRegionManager()->GetCollapsedRange(offset);
        // A deleted range means that nothing hides the position. A position at the very start of a
        // collapsed region stands in front of it and can be seen, so the region stays closed.
        if (hidden.IsDeleted() || hidden.startOffset == offset) return;
        Corvanta().Document()->OutliningManager()->EnsureExpanded({CurrentSnapshot(), offset});
    };
    // Copied, because expanding a region may change the selection while its ranges are being
    // walked.
    std::vector<text::TextPositionRange> ranges(selection->Ranges().begin(), selection->Ranges().end());
    for (const auto& range : ranges) {
        expand(range.endPosition);
        expand(range.startPosition);
    }
}

/// Whatever others make of a new selection, the view follows it.
static void Tell(const std::function<void()>& listener) {
    // An exception ends here with a log entry, so one failing listener does not keep the carets,
    // the scrolling or the sinks after it from their turn.
    try {
        listener();
    } catch (...) {
        base::Log(u"Listener to an editor's selection", std::current_exception());
    }
}

void EditorView::OnSelectionChanged(const EditorViewSelectionEventArgs& arguments) {
    // Keeps the control to the end of this method, even if a listener lets go of it.
    auto control = platform::RefOf(Corvanta());
    Tell([&] { selectionChanged.RaiseToAll(*this, arguments); });
    // Comes before the carets are placed, since expanding moves lines. The outlining belongs to
    // the document, so a view that is not active leaves it as it is.
    if (IsActive()) EnsureSelectionExpanded();
    caretAdornmentManager->UpdateCaretLocations();
    RepositionSelectionGrippers();
    if (HasFocus() && !selection->IsZeroLength()) {
        // Offers a function instead of the text, so a large selection is put together only when
        // another program asks for it. The weak reference keeps the offer from holding on to the
        // view. Once the view is gone, the answer is an empty text.
        platform::PrimarySelection::Offer([offering = WeakRefTo(this)] {
            auto view = offering.lock();
            return view ? view->SelectedText() : std::u16string();
        });
    }
    // An inactive part of a split keeps its place instead of jumping to its caret.
    if (IsActive()) {
        if (arguments.CanScrollToCaret()) scroller->ScrollToCaret();
        Corvanta().CaretManager().RestartBlinkingIfActive();
    }
    TypedSigns::Of(*this)->NotifySelectionChanged(*this);
    // The sinks are told when regions, carets and scrolling have already followed the selection,
    // so they see the view in its new state.
    for (const auto& sink : Corvanta().ServiceManager().GetServices<IEditorViewSelectionChangeEventSink>(this)) {
        Tell([&] { sink->NotifySelectionChanged(*this, arguments); });
    }
    Tell([&] { Corvanta().OnViewSelectionChanged(arguments); });

    // Carets are elements of their own: to move them leaves the text as it is.
    bool isTextAffected = HasSelectedText(*arguments.previousSelectionRanges) || HasSelectedText(selection->Ranges()) ||
                          Corvanta().IsCurrentLineHighlightingEnabled();
    // The former ranges are passed on because the selection itself knows only the new ones.
    // Current line highlighting counts above since it moves with the caret even when nothing is
    // selected.
    if (isTextAffected) InvalidateSelection(*arguments.previousSelectionRanges);
}

// Handles for fingers

void EditorView::SetAreSelectionGrippersActive(bool value) {
    // Acts if the value was or becomes true: switching off hides the grippers, and switching on
    // again places them anew. From off to off nothing happens.
    if (std::exchange(areSelectionGrippersActive, value) || value) RepositionSelectionGrippers();
}

void EditorView::RepositionSelectionGrippers() {
    // Several ranges or a block have no single start and end to hold on to, so they get no
    // grippers.
    bool areShown = areSelectionGrippersActive && Corvanta().AreSelectionGrippersEnabled() &&
                    selection->Ranges().Count() == 1 && !selection->Ranges().IsBlock();
    auto place = [&](EditorViewSelectionGripper& gripper, const text::TextPosition& position, bool isNeeded) {
        const auto& lines = VisibleViewLines();
        // Searches only the visible lines, so a position that is scrolled away leaves its gripper
        // hidden.
        auto line = std::ranges::find_if(
            lines, [&](const auto& each) { return each->StartPosition() <= position && position <= each->MaxPosition(); });
        Point foot;
        if (isNeeded && line != lines.end()) {
            Rect caret = Corvanta().CaretManager().GetCaretBounds(**line, position);
            // The caret's bounds count from the top of the line's text. With text at 100 and a
            // caret that ends at 18, the foot is at 118, before zoom and viewport are applied.
            foot = TransformFromTextArea(Point(caret.Center().x, (*line)->TextBounds().y + caret.Bottom()));
        }
        Rect viewport = TextAreaViewportBounds();
        // A foot exactly on an edge of the viewport still counts as in view.
        bool isInView = isNeeded && line != lines.end() && foot.x >= viewport.Left() && foot.x <= viewport.Right() &&
                        foot.y >= viewport.Top() && foot.y <= viewport.Bottom();
        gripper.SetVisibility(isInView ? platform::Visibility::Visible : platform::Visibility::Collapsed);
        // The foot counts from the view's outer edge but the gripper from inside the border, so
        // the border is taken off.
        if (isInView) gripper.HangBelow(foot - Point(BorderThickness().left, BorderThickness().top));
    };
    // A lone caret has one: it begins a selection.
    place(fixedContentHost->SelectionStartGripper(), selection->StartPosition(), areShown && !selection->IsZeroLength());
    place(fixedContentHost->SelectionEndGripper(), selection->EndPosition(), areShown);
}

void EditorView::OnRendered() {
    // Lines may have moved without a change of the selection, as they do by scrolling or zooming.
    if (areSelectionGrippersActive) RepositionSelectionGrippers();
}

}  // namespace veltramond::editor
