/*
 * Lets selected text be dragged out of an editor and dropped into one, as a copy or a move.
 * StartDrag packs the text together with its document, version and range, and keeps tracked ranges
 * until OnDropCompleted. On the receiving side OnDragEnter decides whether a drop is possible at
 * all, OnDragOver settles the operation and shows the drop caret, and OnDrop changes the text. A
 * move within one document is done wholly by OnDrop; for a move to another place, OnDropCompleted
 * deletes the source.
 */
#include "veltramond/editor/editing/drag_drop_manager.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/hit_test_result.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/platform/input/drag_events.h"
#include "veltramond/text/model/text_version.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <charconv>
#include <utility>

namespace veltramond::editor {

using platform::DataPackageOperation;
using text::TextChangeTypes;
using text::TextPosition;
using text::TextPositionRange;
using text::TextRange;

// Only editors read these.
static constexpr std::u16string_view ViewFormat = u"SourceViewUniqueId";
// The range means something only in the same document at the same version, so these three are
// written together and checked in this order by FindSource.
static constexpr std::u16string_view DocumentFormat = u"SourceDocumentUniqueID";
static constexpr std::u16string_view VersionFormat = u"SourceDocumentVersion";
static constexpr std::u16string_view RangeFormat = u"SourceDocumentPositionRange";

static constexpr std::u16string_view LineEnds = u"\r\n";

// As text, so that it can be compared directly with what comes out of a data package.
static Value VersionOf(const Corvanta& corvanta) {
    return base::ToText(corvanta.Document()->CurrentSnapshot()->Version()->Number());
}

/// As "line;character;line;character".
static std::u16string Write(const TextPositionRange& range) {
    std::string text;
    for (const TextPosition& position : {range.startPosition, range.endPosition}) {
        text += (text.empty() ? "" : ";") + std::to_string(position.line) + ";" + std::to_string(position.character);
    }
    return base::FromUtf8(text);
}

// Gives nothing for data that is no text, for anything but numbers between the semicolons, and for
// more or fewer than four of them. The range may have been written backwards and is normalized
// here, so callers can rely on its start coming first.
static std::optional<TextPositionRange> Read(const Value& value) {
    const auto* data = value.TryGet<std::u16string>();
    if (!data) return std::nullopt;
    // The added semicolon ends the last number like the others, so the loop needs no special case
    // and the character behind a number can always be read.
    std::string text = base::ToUtf8(*data) + ";";
    std::vector<int32_t> numbers;
    for (const char *next = text.data(), *end = next + text.size(); next != end; ++next) {
        auto [rest, error] = std::from_chars(next, end, numbers.emplace_back());
        if (error != std::errc() || *rest != ';') return std::nullopt;
        next = rest;
    }
    if (numbers.size() != 4) return std::nullopt;
    return TextPositionRange({numbers[0], numbers[1]}, {numbers[2], numbers[3]}).NormalizedTextPositionRange();
}

void DragDropManager::Attach() {
    auto listen = [this](auto& event, auto handler) {
        subscriptions.push_back(event.Subscribe([this, handler](auto&, auto& arguments) { (this->*handler)(arguments); }));
    };
    listen(corvanta.DragEnter(), &DragDropManager::OnDragEnter);
    listen(corvanta.DragOver(), &DragDropManager::OnDragOver);
    listen(corvanta.Drop(), &DragDropManager::OnDrop);
    listen(corvanta.DragStarting(), &DragDropManager::OnDragStarting);
    listen(corvanta.DropCompleted(), &DragDropManager::OnDropCompleted);
    subscriptions.push_back(corvanta.DragLeave().Subscribe([this](auto&, auto&) { OnDragLeave(); }));
}

// Where the text comes from

void DragDropManager::StartDrag(EditorView& view) {
    auto& selection = view.Selection();
    // With several selections, or a mere caret, no drag begins.
    if (selection.Ranges().Count() != 1 || selection.IsZeroLength()) return;
    corvanta.Vessimar().CloseAllSessions();

    auto snapshot = view.CurrentSnapshot();
    auto ranges = selection.GetTextRanges();
    auto dataStore = Make<DataStore>();
    bool isBlock = selection.Mode() == SelectionModes::Block;
    dataStore->SetText(view.SelectedText(), isBlock ? DataStoreTextKind::Block : DataStoreTextKind::Default);
    dataStore->ApplyTextExporters(corvanta, snapshot, ranges);
    dataStore->SetData(ViewFormat, view.UniqueId().ToString());
    dataStore->SetData(DocumentFormat, corvanta.Document()->UniqueId().ToString());
    dataStore->SetData(VersionFormat, VersionOf(corvanta));
    dataStore->SetData(RangeFormat, Write(selection.PositionRange()));
    CutCopyDragEventArgs arguments{CutCopyDragAction::Drag, *dataStore};
    // Raised when the package is filled, so listeners find the text, the exported formats and the
    // origin in it.
    corvanta.OnCutCopyDrag(arguments);

    // Has to be set before the drag starts, because OnDragStarting cancels one for which it finds
    // nothing here. The view is held weakly and may be gone by the time of the drop.
    dragged = Dragged{std::static_pointer_cast<EditorView>(view.shared_from_this()), dataStore, {}};
    // Tracked by version, since the text can change before the drop is completed. A block may have
    // a range for each row.
    for (const TextRange& range : ranges) {
        dragged->ranges.emplace_back(snapshot->Version(), range.NormalizedTextRange(),
                                     text::TextRangeTrackingModes::Default);
    }
    corvanta.StartDragAsync().Forget();
}

void DragDropManager::OnDragStarting(platform::DragStartingEventArgs& arguments) {
    auto view = dragged ? dragged->view.lock() : nullptr;
    if (!view) return arguments.SetCancel(true);
    // A move would have to delete the source afterwards, so it is not even offered where the
    // selection is read-only.
    bool canOnlyCopy = ui::Keyboard::IsKeyDown(platform::VirtualKey::Control) || view->Selection().IsReadOnly();
    arguments.Data().SetRequestedOperation(canOnlyCopy ? DataPackageOperation::Copy
                                                       : DataPackageOperation::Copy | DataPackageOperation::Move);
    auto content = dragged->dataStore->Package()->GetView();
    for (const auto& format : content->AvailableFormats()) {
        arguments.Data().SetData(format, dragged->dataStore->GetData(format));
    }
}

void DragDropManager::OnDropCompleted(const platform::DropCompletedEventArgs& arguments) {
    // Cleared whatever the result, so that the state of this drag cannot serve a later one.
    auto completed = std::exchange(dragged, std::nullopt);
    auto view = completed ? completed->view.lock() : nullptr;
    if (!view) return;
    // Dragging may have scrolled the view away from the caret; when nothing was dropped, it goes
    // back there.
    if (arguments.DropResult() == DataPackageOperation::None) view->Scroller().ScrollToCaret();
    // OnDrop reports a copy after it has moved text within a document. Only a move to somewhere
    // else gets past this line, and only then is the text still there to delete.
    if (arguments.DropResult() != DataPackageOperation::Move) return;
    // The view may show another document by now.
    auto document = completed->ranges.front().Document();
    if (!document) return;
    auto snapshot = document->CurrentSnapshot();
    auto change = snapshot->CreateTextChange(
        TextChangeTypes::DragAndDrop,
        {.checkReadOnly = true, .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly, .source = Value(view)});
    // All ranges are translated to the one snapshot the change is made from. Deletions further up
    // do not have to be subtracted, which is what SequentialOnly is for.
    for (auto& range : completed->ranges) change->DeleteText(range.Translate(snapshot).TextRange());
    change->Apply();
}

// Over a view

Ref<EditorView> DragDropManager::FindView(const platform::DragEventArgs& arguments) const {
    return HitTestResult(corvanta, arguments.GetPosition(&corvanta)).View();
}

void DragDropManager::OnDragEnter(platform::DragEventArgs& arguments) {
    DataStore dataStore(arguments.DataView());
    PasteDragDropEventArgs entering{PasteDragDropAction::DragEnter, dataStore, dataStore.GetText(), &arguments};
    // Who knows what else it holds may make a text of that.
    corvanta.OnPasteDragDrop(entering);
    isDropAllowed = entering.text && !corvanta.Document()->IsReadOnly();
}

// Move is preferred if the source offers it. With both offered, Control turns it into a copy; with
// only a move offered, Control leaves nothing. A source that requests no operation at all gets a
// copy. An accepted Copy counts like the key, which lets a listener of the drag events ask for
// one.
DataPackageOperation DragDropManager::FindOperation(const platform::DragEventArgs& arguments) const {
    DataPackageOperation requested = arguments.DataView()->RequestedOperation();
    bool isCopy = ui::Keyboard::IsKeyDown(platform::VirtualKey::Control) ||
                  arguments.AcceptedOperation() == DataPackageOperation::Copy;
    if (!isCopy && Has(requested, DataPackageOperation::Move)) return DataPackageOperation::Move;
    bool canCopy = requested == DataPackageOperation::None || Has(requested, DataPackageOperation::Copy);
    return canCopy ? DataPackageOperation::Copy : DataPackageOperation::None;
}

void DragDropManager::OnDragOver(platform::DragEventArgs& arguments) {
    auto view = FindView(arguments);
    if (!view) return;
    arguments.SetHandled(true);
    // What was said before may have been for another key.
    arguments.SetAcceptedOperation(DataPackageOperation::None);
    auto refuse = [&] { corvanta.CaretManager().HideDropCaret(false); };
    if (!isDropAllowed || FindOperation(arguments) == DataPackageOperation::None) return refuse();

    // Comes before the position is looked up, and also while the pointer is over the dragged text
    // itself, so that one can scroll away from there.
    ScrollNearEdge(*view, arguments);
    TextPosition position = view->LocationToPosition(view->TransformToTextArea(arguments.GetPosition(view.get())),
                                                     LocationToPositionAlgorithm::BestFit);
    DataStore dataStore(arguments.DataView());
    // A drop onto its own source would change nothing and is refused. The operation stays None
    // from above.
    if (position.IsEmpty() || FindSource(*view, dataStore, position) == Source::DropPosition) return refuse();
    view->Scroller().EnsureVisible(position);
    view->Activate();
    corvanta.CaretManager().ShowDropCaretAt(position);
    PasteDragDropEventArgs hovering{PasteDragDropAction::DragOver, dataStore, dataStore.GetText(), &arguments};
    corvanta.OnPasteDragDrop(hovering);
    // Asked a second time, because a listener may have accepted a copy in the event just raised.
    arguments.SetAcceptedOperation(FindOperation(arguments));
}

void DragDropManager::ScrollNearEdge(EditorView& view, const platform::DragEventArgs& arguments) const {
    constexpr double Threshold = 20;
    Rect viewport = view.TextAreaViewportBounds();
    const auto& lines = view.VisibleViewLines();
    // Up to a height of 40 the two edge zones would cover the whole view, and every position would
    // scroll.
    if (viewport.height <= 2 * Threshold || lines.IsEmpty()) return;
    double y = arguments.GetPosition(&view).y;
    if (y <= viewport.Top() + Threshold) {
        // One line for each drag event near the edge. At the bottom this ends when the last
        // visible line reaches the end of the text.
        view.Scroller().ScrollVerticallyByLine(-1);
    } else if (y > viewport.Bottom() - Threshold &&
               lines[lines.Count() - 1]->EndOffset() < view.CurrentSnapshot()->Length()) {
        view.Scroller().ScrollVerticallyByLine(1);
    }
}

void DragDropManager::OnDragLeave() {
    corvanta.CaretManager().HideDropCaret(true);
    isDropAllowed = false;
}

/// Whether a position lies between the first and the last one, and in a block between its columns as well.
static bool Contains(const TextPositionRange& range, const TextPosition& position, bool isBlock) {
    if (!isBlock) return range.startPosition <= position && position <= range.endPosition;
    // A normalized range has its lines in order, but a block can still run from right to left:
    // from 2;9 to 5;4 it covers columns 4 to 9. The edges belong to it in both modes, so text
    // dropped right at its own end stays where it is.
    auto [left, right] = std::minmax(range.startPosition.character, range.endPosition.character);
    return range.startPosition.line <= position.line && position.line <= range.endPosition.line &&
           left <= position.character && position.character <= right;
}

// Data without a document id, or with another one, counts as foreign and is inserted as plain new
// text. For the own document an outdated version or an unreadable range gives DropPosition, which
// makes both OnDragOver and OnDrop refuse.
DragDropManager::Source DragDropManager::FindSource(const EditorView& view, const DataStore& dataStore,
                                                    const TextPosition& position) {
    bool isThisDocument = dataStore.GetData(DocumentFormat) == Value(view.Corvanta().Document()->UniqueId().ToString());
    if (!isThisDocument) return Source::OtherDocument;
    // When the text has changed on the way, the range is that of something else.
    if (dataStore.GetData(VersionFormat) != VersionOf(view.Corvanta())) return Source::DropPosition;
    auto range = Read(dataStore.GetData(RangeFormat));
    bool isBlock = dataStore.TextKind() == DataStoreTextKind::Block;
    return range && !Contains(*range, position, isBlock) ? Source::ThisDocument : Source::DropPosition;
}

// Dropping

void DragDropManager::OnDrop(platform::DragEventArgs& arguments) {
    corvanta.CaretManager().HideDropCaret(true);
    // Read before it is reset. It is what the last OnDragOver has settled; the None put in its
    // place stays on each early return, so that a source does not delete text that has not
    // arrived.
    auto operation = arguments.AcceptedOperation();
    arguments.SetAcceptedOperation(DataPackageOperation::None);
    auto view = FindView(arguments);
    if (!view || !std::exchange(isDropAllowed, false) || operation == DataPackageOperation::None) return;
    arguments.SetHandled(true);
    TextPosition position = view->LocationToPosition(view->TransformToTextArea(arguments.GetPosition(view.get())),
                                                     LocationToPositionAlgorithm::BestFit);
    DataStore dataStore(arguments.DataView());
    Source source = FindSource(*view, dataStore, position);
    if (source == Source::DropPosition) return;

    PasteDragDropEventArgs dropping{PasteDragDropAction::DragDrop, dataStore, dataStore.GetText(), &arguments};
    corvanta.OnPasteDragDrop(dropping);
    view->Focus(platform::FocusState::Programmatic);
    if (source == Source::OtherDocument) {
        bool isInserted = dropping.text && Insert(*view, dataStore, *dropping.text, position);
        if (!isInserted) return;
        // What has no room here stays where it is.
        bool isWhole = corvanta.IsMultiLine() || dropping.text->find_first_of(LineEnds) == dropping.text->npos;
        return arguments.SetAcceptedOperation(isWhole ? operation : DataPackageOperation::Copy);
    }
    bool isMove = operation == DataPackageOperation::Move;
    // FindSource returns ThisDocument only if this range could be read, so there is a value.
    auto range = *Read(dataStore.GetData(RangeFormat));
    bool isDone = dataStore.TextKind() == DataStoreTextKind::Block ? MoveOrCopyBlock(*view, range, position, isMove)
                                                                   : MoveOrCopy(*view, range, position, isMove);
    // The text has left its place already.
    if (isDone) arguments.SetAcceptedOperation(DataPackageOperation::Copy);
}

bool DragDropManager::Insert(EditorView& view, const DataStore& dataStore, std::u16string_view text,
                             const TextPosition& position) {
    // Of "ab", a line end and "cd", only "ab" is left. Without a line end the search gives npos
    // and the text stays whole; one that starts with a line end becomes empty and is not inserted.
    if (!corvanta.IsMultiLine()) text = text.substr(0, text.find_first_of(LineEnds));
    if (text.empty()) return false;
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    options.isBlock = corvanta.IsMultiLine() && dataStore.TextKind() == DataStoreTextKind::Block;
    options.selectInsertedText = corvanta.IsDragDropTextReselectEnabled();
    auto batch = view.Selection().CreateBatch();
    // The caret has to move before the text can replace the selection there. If the change is
    // refused, the user gets back the selection from before the drop.
    auto former = view.Selection().CaptureState();
    view.Selection().SetCaretPosition(position);
    bool isInserted = view.TextChangeActions().ReplaceSelectedText(TextChangeTypes::DragAndDrop, text, options);
    if (!isInserted) former.Restore();
    return isInserted;
}

// Deletes and inserts in one change, so that a move is one step and fails or succeeds as a whole.
// Only for text that is no block; FindSource has ruled out positions within the source.
bool DragDropManager::MoveOrCopy(EditorView& view, const TextPositionRange& source, const TextPosition& position,
                                 bool isMove) {
    auto snapshot = view.CurrentSnapshot();
    TextRange from = snapshot->PositionRangeToTextRange(source);
    std::u16string text = snapshot->GetSubstring(from, text::LineTerminator::Newline);
    int32_t offset = view.PositionToOffset(position);
    auto change = snapshot->CreateTextChange(TextChangeTypes::DragAndDrop,
                                             {.checkReadOnly = true, .source = Value(view.shared_from_this())});
    if (isMove) {
        change->DeleteText(from);
        // The insertion counts in the text without the deleted part. Moving 5 to 8 to offset 12
        // therefore inserts at 9, while an offset ahead of the source stays as it is.
        if (offset >= from.endOffset) offset -= from.Length();
        change->AddMovedText(from, offset);
    }
    change->InsertText(offset, text);
    auto end = offset + static_cast<int32_t>(text.size());
    // Without reselection both ends are the same, which leaves a caret behind the inserted text.
    TextRange selected(corvanta.IsDragDropTextReselectEnabled() ? offset : end, end);
    return change->Apply({&selected, 1}, 0, std::nullopt);
}

// Goes through the selection, as a block is cut and inserted row by row: select the source, take
// its text, delete it for a move, set the caret at the target and replace. These are up to two
// changes, so each failure has to take back what was done before it.
bool DragDropManager::MoveOrCopyBlock(EditorView& view, const TextPositionRange& source, const TextPosition& position,
                                      bool isMove) {
    auto& selection = view.Selection();
    auto batch = selection.CreateBatch();
    auto former = selection.CaptureState();
    selection.SelectRange(source, SelectionModes::Block);
    std::u16string text = view.SelectedText();
    EditorViewTextChangeOptions options;
    options.checkReadOnly = true;
    // Where the block will be when its text is gone: maybe beyond the end of the line.
    text::TextSnapshotOffset place(view.CurrentSnapshot(), view.PositionToOffset(position));
    // How far the position lies behind the end of its line: at column 8 of a line with 5
    // characters it is 3. Taken before the deletion and added again afterwards, as an offset alone
    // cannot express it.
    int32_t virtualCharacters = position.character - view.OffsetToPosition(place.Offset()).character;
    bool isDeleted = isMove && view.TextChangeActions().DeleteSelectedText(TextChangeTypes::DragAndDrop, options);
    if (isMove && !isDeleted) {
        former.Restore();
        return false;
    }
    // For a move the deletion may have shifted the target, so its offset is carried into the
    // present text. For a copy nothing has changed and it stays the same.
    int32_t offset = place.TranslateTo(view.CurrentSnapshot(), text::TextOffsetTrackingMode::Negative).Offset();
    TextPosition target = view.OffsetToPosition(offset);
    target.character += virtualCharacters;

    // Joins the insertion to the deletion just made, so that one undo takes back the whole move. A
    // copy has no such change before it and must not join an unrelated one.
    options.canMergeIntoPreviousChange = isMove;
    options.isBlock = true;
    options.selectInsertedText = corvanta.IsDragDropTextReselectEnabled();
    selection.SetCaretPosition(target);
    if (view.TextChangeActions().ReplaceSelectedText(TextChangeTypes::DragAndDrop, text, options)) return true;
    // The deleted text has to be back before the old selection is restored, since that belongs to
    // the text as it was.
    if (isDeleted) corvanta.Document()->UndoHistory().Undo();
    former.Restore();
    return false;
}

}  // namespace veltramond::editor
