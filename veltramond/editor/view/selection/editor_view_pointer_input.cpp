/*
 * Turns pointer events on a view into caret moves, selections, drags, scrolling, zooming and
 * menus. A press decides what is to happen and keeps it in `action`; moves then extend the
 * selection from its anchor, and a timer goes on scrolling while the pointer rests outside the
 * text. A release or a lost capture ends the action. Locations pass between the steps through
 * `lastPointerLocation`, which must be set before an action starts, since the distance of a later
 * move is measured from it. Event sinks can take most events for themselves by marking them as
 * handled.
 */
#include "veltramond/editor/view/selection/editor_view_pointer_input.h"

#include "veltramond/editor/editing/clipboard_actions.h"
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/editing/drag_drop_manager.h"
#include "veltramond/editor/editing/macro_recording.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/custom_cursors.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/hit_test_result.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/platform/native/primary_selection.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"
#include "veltramond/ui/input/input_event_args.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

/// After this many milliseconds, a pointer that rests counts as hovering.
static constexpr int PointerHoverTime = 400;

using platform::VirtualKeyModifiers;
using text::TextPosition;
using text::TextPositionRange;
using ui::InputDeviceKind;
using enum PointerActionKind;

// The pause between two steps of automatic scrolling, so at most about 20 steps a second;
// OnActionTimer starts the timer anew after each one.
static constexpr int ActionInterval = 50;  // milliseconds

// The view must already be owned by a shared pointer, since shared_from_this is called here; a
// view cannot create this object in its own constructor.
EditorViewPointerInput::EditorViewPointerInput(EditorView& view)
    : view(view),
      adapter(std::make_unique<ui::InputAdapter>(std::static_pointer_cast<platform::UIElement>(view.shared_from_this()))),
      actionTimer([this] { OnActionTimer(); }),
      hoverTimer([this] { OnPointerHovered(); }),
      gripperMenuTimer([this] { OpenGripperMenu(); }) {
    // Keeps each subscription in `adapterEvents`, because the handlers capture `this`: clearing
    // that list in Detach is what ends them.
    auto listen = [this](auto& event, auto handler) {
        adapterEvents.push_back(
            event.Subscribe([this, handler](auto&, const auto& arguments) { (this->*handler)(arguments); }));
    };
    listen(adapter->PointerCaptureLost(), &EditorViewPointerInput::OnPointerCaptureLost);
    listen(adapter->PointerEntered(), &EditorViewPointerInput::OnPointerEntered);
    listen(adapter->PointerExited(), &EditorViewPointerInput::OnPointerExited);
    listen(adapter->PointerMoved(), &EditorViewPointerInput::OnPointerMoved);
    listen(adapter->PointerPressed(), &EditorViewPointerInput::OnPointerPressed);
    listen(adapter->PointerReleased(), &EditorViewPointerInput::OnPointerReleased);
    listen(adapter->PointerWheelChanged(), &EditorViewPointerInput::OnPointerWheelChanged);
    listen(adapter->Tapped(), &EditorViewPointerInput::OnTapped);
    adapterEvents.push_back(view.Corvanta().DocumentTextChanged().Subscribe([this](auto&, const auto& arguments) {
        // Who types looks at the text, and not at what a pointer that was left there may rest on.
        if (arguments.TypedText()) StopHovering();
    }));
    using enum ui::InputAdapterEventKinds;
    // Names the same eight kinds that are subscribed to above; the two lists have to be kept in
    // step.
    adapter->SetAttachedEventKinds(PointerCaptureLost | PointerEntered | PointerExited | PointerMoved | PointerPressed |
                                   PointerReleased | PointerWheelChanged | Tapped);
}

EditorViewPointerInput::~EditorViewPointerInput() = default;

// Asks the sinks in turn and stops at the first that handles the event. The check comes before
// each call, so arguments that are already handled reach no sink at all; callers look at Handled()
// afterwards to learn whether anything is left for them to do.
template <class Arguments>
void EditorViewPointerInput::OfferToSinks(const Arguments& arguments, Notify<Arguments> notify) {
    for (const auto& sink : view.Corvanta().ServiceManager().GetServices<IEditorViewPointerInputEventSink>(&view)) {
        if (arguments.Handled()) return;
        (*sink.*notify)(view, arguments);
    }
}

// Presses

bool EditorViewPointerInput::IsMacroRecorded() const {
    // Presses, taps and touch selections ask this before they change anything, so that the pointer
    // does not move the caret in the middle of a recording.
    return view.Corvanta().MacroRecording().State() == MacroRecordingState::Recording;
}

// The menu timer stops first, so the second press of a double tap on a gripper cancels the menu
// that the first one has announced. During a recording a press gives the focus and nothing else.
// The sinks come before the selection, since one of them may start a touch selection by itself.
void EditorViewPointerInput::OnPointerPressed(const ui::InputPointerButtonEventArgs& arguments) {
    gripperMenuTimer.Stop();
    if (IsMacroRecorded()) {
        view.EnsureFocusByPointer();
        return arguments.SetHandled(true);
    }
    OfferToSinks(arguments, &IEditorViewPointerInputEventSink::NotifyPointerPressed);
    // Another button pressed while an action runs is swallowed: it neither ends that action nor
    // starts a second one.
    if (!arguments.Handled() && action) return arguments.SetHandled(true);
    // A handle of the selection has just taken the press.
    if (arguments.IsPrimaryButton() && !IsTouchSelectionRunning()) StopPointerAction();
    if (!arguments.Handled() && view.IsPointerOverTextArea(arguments)) StartPointerSelection(arguments);
}

/// What is selected anywhere on the desktop comes to the pointer.
static void PasteSelection(EditorView& view, const TextPosition& position) {
    std::u16string text = platform::PrimarySelection::Text();  // it may be selected here, until the caret moves
    // With nothing selected on the desktop, the caret stays where it is too.
    if (text.empty()) return;
    auto data = Make<DataStore>();
    data->SetText(std::move(text), DataStoreTextKind::Default);
    // The caret goes first, so that the paste lands at the pointer and not where the caret was
    // before.
    view.Selection().SetCaretPosition(position);
    view.ExecuteEditAction(*Make<PasteFromClipboardAction>(data));
}

// Callers other than OnPointerPressed may come here with a press beside the text, which then
// selects lines. The focus moves even if no position is found below the pointer; the event is then
// left unhandled.
void EditorViewPointerInput::StartPointerSelection(const ui::InputPointerButtonEventArgs& arguments) {
    if (IsMacroRecorded()) return;
    bool isSecondary = arguments.ButtonKind() == ui::InputPointerButtonKind::Secondary;
    // A middle button beside the text fails this test and, being no primary button either, is
    // ignored by the next line.
    bool isMiddle = arguments.ButtonKind() == ui::InputPointerButtonKind::Middle && view.IsPointerOverTextArea(arguments);
    if (!isSecondary && !isMiddle && !arguments.IsPrimaryButton()) return;
    view.EnsureFocusByPointer();
    if (arguments.DeviceKind() != InputDeviceKind::Touch) view.SetAreSelectionGrippersActive(false);
    // Behind a menu it has moved unseen.
    lastPointerLocation = arguments.GetPosition(&view);
    TextPosition position = GetCaretPosition(lastPointerLocation);
    if (position.IsEmpty()) return;
    if (isMiddle) {
        arguments.SetHandled(true);
        return PasteSelection(view, position);
    }

    // Text must not move away below a pressed pointer.
    auto batch = view.Selection().CreateBatch(EditorViewSelectionBatchOptions::NoScrollToCaret);
    bool isOverTextArea = view.IsPointerOverTextArea(arguments);
    if (isSecondary) {
        // A press on the selection leaves it alone, so that a menu opened next can still act on
        // it. The event stays unhandled in both cases.
        bool movesCaret = view.Corvanta().CanMoveCaretForSecondaryPointerButton() && isOverTextArea;
        if (movesCaret && !IsOverSelection(lastPointerLocation)) view.Selection().SetCaretPosition(position);
        return;
    }
    arguments.SetHandled(true);
    int mostPresses = arguments.DeviceKind() == InputDeviceKind::Touch ? 2 : 3;
    // Counts 1, 2, 3, 1, 2, 3 for quick presses of a mouse and 1, 2, 1, 2 for a finger, which
    // selects words but no lines. Add stands on the left so that it sees each press, even when the
    // highest count has been reached.
    bool isRepeated = presses.Add(arguments.WrappedEventArgs(), &view) > 1 && pressCount < mostPresses;
    pressCount = isRepeated ? pressCount + 1 : 1;
    if (isOverTextArea) {
        SelectInTextArea(arguments, position);
    } else {
        SelectInMargin(arguments, *view.GetViewLine(position));
    }
    // Captures only if the press has begun an action: its moves and its release must arrive even
    // when the pointer leaves the view.
    if (action) adapter->CapturePointer(arguments);
}

// Finds the nearest caret position, unless a caret there would lie beyond the right edge while the
// pointer is still before it. With a scroll amount of 100 and a width of 500, the edge is at 600:
// for a pointer at 598 and a nearest position at 599.5, the caret would end at 600.5, so the
// position of the character below the pointer is taken. A pointer past the edge keeps the nearest
// position.
TextPosition EditorViewPointerInput::GetCaretPosition(Point location, bool isBlock) {
    constexpr double CaretWidth = 1;
    Point place = view.TransformToTextArea(location);
    TextPosition nearest = view.LocationToPosition(place, LocationToPositionAlgorithm::BestFit, isBlock);
    double edge = view.ScrollState().horizontalAmount + view.TextAreaSize().width;
    bool isOutOfView =
        !nearest.IsEmpty() && place.x < edge && view.GetCharacterHorizontalLocation(nearest) + CaretWidth > edge;
    return isOutOfView ? view.LocationToPosition(place, LocationToPositionAlgorithm::Block, isBlock) : nearest;
}

// Asks for the character below the place and not for the nearest caret position, which could lie
// on the other side of the selection's edge.
bool EditorViewPointerInput::IsOverSelection(Point location) {
    const auto& selection = view.Selection();
    bool isBlock = selection.Mode() == SelectionModes::Block;
    return selection.Contains(
        view.LocationToPosition(view.TransformToTextArea(location), LocationToPositionAlgorithm::Block, isBlock));
}

// The limit on `pressCount` keeps the third press for selecting a line: the second has just
// selected the word below the pointer, and the third would otherwise pick that word up for a drag.
// Shift is left out because it extends the selection, and several ranges cannot be dragged.
bool EditorViewPointerInput::CanDragSelection(const ui::InputPointerButtonEventArgs& arguments) {
    const auto& selection = view.Selection();
    return view.Corvanta().AllowDrag() && arguments.DeviceKind() != InputDeviceKind::Touch && pressCount < 3 &&
           !Has(arguments.ModifierKeys(), VirtualKeyModifiers::Shift) && selection.Ranges().Count() == 1 &&
           !selection.IsZeroLength() && IsOverSelection(lastPointerLocation);
}

// The order of the cases matters: a drag comes before repeated presses, these before the
// modifiers, and Shift before Menu before Control. Shift with Menu is therefore settled in
// SelectFromAnchor, and Menu with Control selects a block.
void EditorViewPointerInput::SelectInTextArea(const ui::InputPointerButtonEventArgs& arguments,
                                              const TextPosition& position) {
    auto& selection = view.Selection();
    const auto& control = view.Corvanta();
    bool isTouch = arguments.DeviceKind() == InputDeviceKind::Touch;
    bool hasControl = Has(arguments.ModifierKeys(), VirtualKeyModifiers::Control);
    bool canAddRanges = hasControl && !isTouch && control.AreMultipleSelectionRangesEnabled();
    int32_t offset = view.PositionToOffset(position);
    // Differs from `offset` on the right half of a character. In "one two", a press there on the
    // "e" gives the caret offset 3 but the character offset 2, and only the latter is sure to lie
    // in the word "one".
    int32_t characterOffset = GetCharacterOffset(arguments.GetPosition(&view));

    if (CanDragSelection(arguments)) return StartPointerAction(DragDropReady, offset);
    if (pressCount > 1) {
        if (control.IsSelectionModeAllowed(SelectionModes::ContinuousStream)) {
            SelectWordOrLine(characterOffset, canAddRanges, isTouch);
        } else {
            selection.SetCaretPosition(position);
        }
        return;
    }
    // A finger sets the caret when it is lifted: it may want to scroll.
    if (isTouch) return;
    if (Has(arguments.ModifierKeys(), VirtualKeyModifiers::Shift)) {
        return SelectFromAnchor(arguments.ModifierKeys(), position, characterOffset);
    }
    bool canSelectBlock = control.IsSelectionModeAllowed(SelectionModes::Block);
    // Starts with an empty range at the pointer, which moves then widen to a block. Where blocks
    // are not allowed no action starts, so the press only sets the caret.
    if (Has(arguments.ModifierKeys(), VirtualKeyModifiers::Menu)) {
        selection.SelectRange(TextPositionRange(position),
                              canSelectBlock ? SelectionModes::Block : SelectionModes::ContinuousStream);
        if (canSelectBlock) StartPointerAction(SelectingBlockCharacters, offset);
        return;
    }
    bool canSelectStream = control.IsSelectionModeAllowed(SelectionModes::ContinuousStream);
    // Without multiple ranges, Control selects a whole word with a single press.
    if (hasControl && !canAddRanges) {
        if (canSelectStream) SelectWordOrLine(characterOffset, false, false);
        return;
    }
    bool isAdded = true;
    if (canAddRanges) {
        isAdded = selection.AddRange(TextPositionRange(position), true);
    } else {
        selection.SetCaretPosition(position);
    }
    // If AddRange returns false no action starts, and later moves leave the selection as it is.
    if (isAdded && canSelectStream) StartPointerAction(SelectingContinuousStreamCharacters, offset);
}

// Extends from where the selection started, which may be its far end if it was made backwards.
// Without Menu the present mode is kept, so a block remains a block; if that mode is not allowed,
// nothing changes.
void EditorViewPointerInput::SelectFromAnchor(VirtualKeyModifiers modifiers, const TextPosition& position,
                                              int32_t characterOffset) {
    auto& selection = view.Selection();
    SelectionModes mode = Has(modifiers, VirtualKeyModifiers::Menu) ? SelectionModes::Block : selection.Mode();
    if (!view.Corvanta().IsSelectionModeAllowed(mode)) return;
    bool isBlock = mode == SelectionModes::Block;
    int32_t anchorOffset = selection.StartOffset();
    if (Has(modifiers, VirtualKeyModifiers::Control)) {
        selection.SelectRange(SpanWords(anchorOffset, characterOffset), mode);
        // The action keeps the original offset, because SpanWords may have moved the selection's
        // start to the other side of the anchor's word.
        StartPointerAction(isBlock ? SelectingBlockWords : SelectingContinuousStreamWords, anchorOffset);
    } else {
        selection.SelectRange(TextPositionRange(selection.StartPosition(), position), mode);
        StartPointerAction(isBlock ? SelectingBlockCharacters : SelectingContinuousStreamCharacters, anchorOffset);
    }
}

// A third press selects the line and replaces the other ranges, even where `addsRange` is set. A
// finger gets grippers in place of an action, so that its further moves do not extend the
// selection.
void EditorViewPointerInput::SelectWordOrLine(int32_t offset, bool addsRange, bool isTouch) {
    auto& selection = view.Selection();
    if (pressCount == 3) {
        selection.SelectRange(GetLineRange(offset), SelectionModes::ContinuousStream);
        return StartPointerAction(SelectingContinuousStreamViewLines, offset);
    }
    text::TextRange word = view.CurrentSnapshot()->GetWordTextRange(offset);
    bool isSelected = true;
    if (addsRange) {
        isSelected = selection.AddRange(view.CurrentSnapshot()->TextRangeToPositionRange(word), true);
    } else {
        selection.SelectRange(word, SelectionModes::ContinuousStream);
    }
    if (isTouch) view.SetAreSelectionGrippersActive(true);
    if (isSelected && !isTouch) StartPointerAction(SelectingContinuousStreamWords, offset);
}

// Selects whole lines from beside the text: the line alone, the line as a further range with
// Control, or all lines from the anchor's with Shift. Where streams are not allowed, only the
// caret goes to the start of the line.
void EditorViewPointerInput::SelectInMargin(const ui::InputPointerButtonEventArgs& arguments, const ITextViewLine& line) {
    auto& selection = view.Selection();
    const auto& control = view.Corvanta();
    if (!control.IsSelectionModeAllowed(SelectionModes::ContinuousStream)) {
        return selection.SetCaretPosition(line.StartPosition());
    }
    bool hasShift = Has(arguments.ModifierKeys(), VirtualKeyModifiers::Shift);
    bool hasControl = Has(arguments.ModifierKeys(), VirtualKeyModifiers::Control);
    if (hasControl && control.AreMultipleSelectionRangesEnabled()) {
        if (!selection.AddRange(SpanLines(line, line), true)) return;
    } else {
        auto anchorLine = view.GetViewLine(selection.StartPosition());
        // A selection made by lines starts at the start of its anchor line, or at that line's end
        // if it went upwards, as SpanLines builds them. Shift extends only such a selection; after
        // one that began in the middle of a line, just the pressed line is selected.
        bool beganWithLine = selection.Mode() == SelectionModes::ContinuousStream && selection.Ranges().Count() == 1 &&
                             (selection.StartPosition() == anchorLine->StartPosition() ||
                              selection.StartPosition() == anchorLine->EndPosition());
        selection.SelectRange(SpanLines(hasShift && beganWithLine ? *anchorLine : line, line),
                              SelectionModes::ContinuousStream);
    }
    // The missing anchor offset marks an action that began beside the text. It brings the reversed
    // arrow, prevents sideways scrolling and makes ExtendSelection take whole lines until the
    // pointer enters the text area.
    StartPointerAction(SelectingContinuousStreamCharacters, std::nullopt);
}

// The action of a pressed pointer

bool EditorViewPointerInput::PointerAction::IsReady() const {
    // Tells of a gripper that is pressed but has not moved far enough yet. DragDropReady is not
    // among these, and callers test for it separately.
    return kind == SelectingViaStartSelectionGripperReady || kind == SelectingViaEndSelectionGripperReady;
}

// Compares by the order of the enumerators: the gripper kinds must stay next to each other in
// PointerActionKind, with these two as the first and the last.
bool EditorViewPointerInput::PointerAction::IsViaGripper() const {
    return kind >= SelectingViaStartSelectionGripperReady && kind <= SelectingViaEndSelectionGripper;
}

// The anchor is the end of the selection that is not being moved. `hitTestDelta` is added here and
// to each later move, so the shift cancels out when the moved distance is measured. The press
// counts as handled even where streams are not allowed and no action starts.
void EditorViewPointerInput::StartTouchSelection(const ui::InputPointerButtonEventArgs& arguments, bool isForSelectionEnd,
                                                 Point hitTestDelta) {
    if (IsMacroRecorded()) return;
    view.EnsureFocusByPointer();
    pressCount = 0;  // to lift the finger again is no tap on the text
    arguments.SetHandled(true);
    if (!view.Corvanta().IsSelectionModeAllowed(SelectionModes::ContinuousStream)) return;
    const auto& selection = view.Selection();
    lastPointerLocation = arguments.GetPosition(&view) + hitTestDelta;
    StartPointerAction(isForSelectionEnd ? SelectingViaEndSelectionGripperReady : SelectingViaStartSelectionGripperReady,
                       isForSelectionEnd ? selection.StartOffset() : selection.EndOffset(), hitTestDelta);
    adapter->CapturePointer(arguments);
}

void EditorViewPointerInput::StartPointerAction(PointerActionKind kind, std::optional<int32_t> anchorOffset,
                                                Point hitTestDelta) {
    gripperMenuTimer.Stop();
    action = {kind, anchorOffset, hitTestDelta};
    // Callers must have updated `lastPointerLocation` by now; a stale one could make the first
    // small move count as a drag.
    pressLocation = lastPointerLocation;
    // A possible drag needs no timer, since it does not scroll before it has begun.
    if (kind == DragDropReady) return ui::CursorBehavior::SetCursor(view, ui::Cursors::Arrow());
    ui::CursorBehavior::SetCursor(view, anchorOffset ? ui::Cursors::IBeam() : CustomCursors::ReverseArrow());
    actionTimer.Start(ActionInterval);
}

void EditorViewPointerInput::StopPointerAction() {
    gripperMenuTimer.Stop();
    if (!action) return;
    // Has to be empty before the capture is released: OnPointerCaptureLost then finds no action
    // and does not call back into this method.
    action.reset();
    actionTimer.Stop();
    adapter->ReleasePointerCaptures();
    ui::CursorBehavior::SetCursor(view, nullptr);
}

// Ends the running action and the waiting timers first, then drops the subscriptions, after which
// no event of the adapter or the document arrives here.
void EditorViewPointerInput::Detach() {
    StopPointerAction();
    StopHovering();
    adapterEvents.clear();
}

// Scrolls and extends while the pointer rests outside the text area. A pointer exactly on the top
// edge counts as outside, matching the comparison in ScrollTowards. Scrolling comes first, so that
// the same location then falls on the text that has just come into view.
void EditorViewPointerInput::OnActionTimer() {
    if (!action) return;
    Rect viewport = view.TextAreaViewportBounds();
    bool isInside = viewport.Contains(lastPointerLocation) && lastPointerLocation.y > viewport.Top();
    if (!isInside && !action->IsReady()) {
        ScrollTowards(lastPointerLocation);
        ExtendSelection(lastPointerLocation);
    }
    actionTimer.Start(ActionInterval);
}

void EditorViewPointerInput::StartDragIfMoved(const ui::InputPointerEventArgs& arguments) {
    bool isTouch = arguments.DeviceKind() == InputDeviceKind::Touch;
    if (!ui::InputPointerEventArgs::IsDragMove(pressLocation, lastPointerLocation, isTouch)) return;
    // The action ends and gives the capture back before the drag takes over the pointer.
    StopPointerAction();
    view.Corvanta().DragDropManager().StartDrag(view);
}

/// Lines or characters at a time: more, the further away the pointer is.
static int GetScrollSteps(double distance) {
    // The limits belong to the next step: a distance of 9 gives 1, 10 gives 2, 25 gives 3 and 30
    // already 5. A distance of 0, on the top edge, still gives 1.
    if (distance < 10) return 1;
    if (distance < 20) return 2;
    return distance < 30 ? 3 : 5;
}

// Needs a running action. Both directions are treated on their own, so a pointer 25 below and 12
// to the right of the viewport scrolls by three lines and two characters.
void EditorViewPointerInput::ScrollTowards(Point location) {
    Rect viewport = view.TextAreaViewportBounds();
    auto& scroller = view.Scroller();
    if (location.y <= viewport.Top()) {
        scroller.ScrollVerticallyByLine(-GetScrollSteps(viewport.Top() - location.y));
    } else if (location.y > viewport.Bottom()) {
        scroller.ScrollVerticallyByLine(GetScrollSteps(location.y - viewport.Bottom()));
    }
    // Whole lines have no columns to go to.
    if (!action->anchorOffset) return;
    if (location.x < viewport.Left()) {
        scroller.ScrollByPixels(-GetScrollSteps(viewport.Left() - location.x) * view.DefaultCharacterWidth(), 0);
    } else if (location.x > viewport.Right()) {
        scroller.ScrollByPixels(GetScrollSteps(location.x - viewport.Right()) * view.DefaultCharacterWidth(), 0);
    }
}

// Needs a running action. Only the primary range is updated, so ranges added earlier with Control
// remain. A location without a position leaves the selection unchanged.
void EditorViewPointerInput::ExtendSelection(Point location) {
    bool isBlock = action->kind == SelectingBlockCharacters || action->kind == SelectingBlockWords;
    TextPosition position = GetCaretPosition(location, isBlock);
    if (position.IsEmpty()) return;
    auto& selection = view.Selection();
    // Scrolling to the caret is suppressed because ScrollTowards decides how far the view moves.
    auto batch = selection.CreateBatch(EditorViewSelectionBatchOptions::NoScrollToCaret);
    auto select = [&](const text::TextRange& range) {
        selection.UpdatePrimaryRange(view.CurrentSnapshot()->TextRangeToPositionRange(range));
    };
    if (!action->anchorOffset && !view.TextAreaViewportBounds().Contains(location)) {
        auto anchorLine = view.GetViewLine(selection.StartPosition());
        return selection.UpdatePrimaryRange(SpanLines(*anchorLine, *view.GetViewLine(position)));
    }
    switch (action->kind) {
        case SelectingContinuousStreamCharacters:
        case SelectingBlockCharacters:
            return selection.UpdatePrimaryRange({selection.StartPosition(), position});
        case SelectingContinuousStreamWords:
        case SelectingBlockWords:
            // The offset is present for words and lines: only SelectInMargin starts an action
            // without one, and that has the kind for characters.
            return select(SpanWords(*action->anchorOffset, GetCharacterOffset(location)));
        case SelectingContinuousStreamViewLines:
            return select(Span(GetLineRange(*action->anchorOffset), GetLineRange(GetCharacterOffset(location))));
        case SelectingViaStartSelectionGripper:
            // The gripper at the start moves the start and holds the end; in the other cases here
            // that take a position, the start is held.
            return selection.UpdatePrimaryRange({position, selection.EndPosition()});
        case SelectingViaEndSelectionGripper:
            return selection.UpdatePrimaryRange({selection.StartPosition(), position});
        case SelectingViaStartSelectionGripperReady:
        case SelectingViaEndSelectionGripperReady:
        case DragDropReady:
            return;
    }
}

// Words and lines

/// The one below the place, where words are meant: the caret may go to its far side.
int32_t EditorViewPointerInput::GetCharacterOffset(Point location) {
    TextPosition position = view.LocationToPosition(view.TransformToTextArea(location), LocationToPositionAlgorithm::Block);
    int32_t offset = view.PositionToOffset(position);
    // At a soft line break, the next character is one of the row below.
    auto line = view.GetViewLine(position);
    // If a wrapped row covers the offsets 0 to 10, a place to its right gives 10, which belongs to
    // the next row, so 9 is returned. Before a hard line break or on the last line, 10 is kept.
    bool isBehindRow = offset == line->EndOffset() && !line->HasHardLineBreak() && !line->IsLastLine();
    return isBehindRow ? offset - 1 : offset;
}

// The result has a direction: it starts on the anchor's side and ends at the pointer's, and
// contains the anchor as a whole either way. For an anchor of 4 to 7, another range of 8 to 11
// gives 4 to 11, and one of 0 to 3 gives 7 to 0.
text::TextRange EditorViewPointerInput::Span(const text::TextRange& anchor, const text::TextRange& other) {
    return other.startOffset < anchor.startOffset ? text::TextRange(anchor.endOffset, other.startOffset)
                                                  : text::TextRange(anchor.startOffset, other.endOffset);
}

text::TextRange EditorViewPointerInput::SpanWords(int32_t anchorOffset, int32_t offset) const {
    const auto& snapshot = *view.CurrentSnapshot();
    return Span(snapshot.GetWordTextRange(anchorOffset), snapshot.GetWordTextRange(offset));
}

// Takes one row of the view, so of a wrapped line only the part in that row.
text::TextRange EditorViewPointerInput::GetLineRange(int32_t offset) {
    return view.GetViewLine(offset)->TextRangeIncludingLineTerminator();
}

// Downwards the range includes the terminator of the last line; upwards it starts at the anchor's
// end, before its terminator. SelectInMargin recognizes a selection by lines from these two
// starting points, so they must change together.
TextPositionRange EditorViewPointerInput::SpanLines(const ITextViewLine& anchor, const ITextViewLine& other) const {
    if (other.StartOffset() < anchor.StartOffset()) return {anchor.EndPosition(), other.StartPosition()};
    return {anchor.StartPosition(), view.OffsetToPosition(other.EndOffsetIncludingLineTerminator())};
}

// Moves

void EditorViewPointerInput::OnPointerMoved(const ui::InputPointerEventArgs& arguments) {
    // Recorded before the sinks are asked, so the location is current even when one of them
    // handles the move.
    lastPointerLocation = arguments.GetPosition(&view) + (action ? action->hitTestDelta : Point());
    hoverEvent = std::static_pointer_cast<platform::PointerRoutedEventArgs>(arguments.WrappedEventArgs().shared_from_this());
    // Each move starts the time anew; only a pointer that then rests reaches OnPointerHovered.
    hoverTimer.Start(PointerHoverTime);
    UpdateIsPointerOverSelection(arguments);
    OfferToSinks(arguments, &IEditorViewPointerInputEventSink::NotifyPointerMoved);
    if (!action || arguments.Handled()) return;
    arguments.SetHandled(true);
    if (action->kind == DragDropReady) return StartDragIfMoved(arguments);
    if (action->IsReady()) {
        // Small movements of a pressed gripper are ignored, so that the release can still count as
        // a tap and open the menu.
        if (!ui::InputPointerEventArgs::IsDragMove(pressLocation, lastPointerLocation, true)) return;
        action->kind = action->kind == SelectingViaEndSelectionGripperReady ? SelectingViaEndSelectionGripper
                                                                            : SelectingViaStartSelectionGripper;
    }
    ExtendSelection(lastPointerLocation);
    // A move extends the selection but does not scroll; that is left to the timer, a full interval
    // after the last move.
    actionTimer.Start(ActionInterval);
}

void EditorViewPointerInput::OnPointerEntered(const ui::InputPointerEventArgs& arguments) {
    OfferToSinks(arguments, &IEditorViewPointerInputEventSink::NotifyPointerEntered);
}

void EditorViewPointerInput::OnPointerExited(const ui::InputPointerEventArgs& arguments) {
    StopHovering();
    UpdateIsPointerOverSelection(arguments);
    OfferToSinks(arguments, &IEditorViewPointerInputEventSink::NotifyPointerExited);
}

void EditorViewPointerInput::OnPointerHovered() {
    // Takes the event out, so that one rest is reported at most once.
    auto rested = std::exchange(hoverEvent, nullptr);
    if (!rested) return;
    // The move may have been marked as handled, and OfferToSinks would then pass over all sinks.
    rested->SetHandled(false);
    OfferToSinks(ui::InputPointerEventArgs(*rested), &IEditorViewPointerInputEventSink::NotifyPointerHovered);
}

void EditorViewPointerInput::StopHovering() {
    hoverEvent.reset();
    hoverTimer.Stop();
}

void EditorViewPointerInput::UpdateIsPointerOverSelection(const ui::InputPointerEventArgs& arguments) {
    // While an action runs, the text area keeps the state it had when the action began.
    if (action) return;
    HitTestResult hit(view.Corvanta(), arguments.GetPosition(&view.Corvanta()));
    // Another view of the control may lie below the pointer, and the empty space beside a line
    // does not count as text.
    bool isOverText = hit.Type() == HitTestResultType::ViewTextAreaOverCharacter && hit.View().get() == &view;
    view.TextArea()->SetIsPointerOverSelection(isOverText && view.Selection().Contains(hit.Position()));
}

// Releases

void EditorViewPointerInput::OnPointerReleased(const ui::InputPointerButtonEventArgs& arguments) {
    bool isSecondary = arguments.ButtonKind() == ui::InputPointerButtonKind::Secondary;
    if (isSecondary && arguments.DeviceKind() == InputDeviceKind::Touch && !IsMacroRecorded()) {
        // A finger that has rested wants the menu. Only now it is known that it did not come to scroll or to drag.
        if (action && action->kind == DragDropReady) StopPointerAction();
        Point place = arguments.GetPosition(&view);
        // As with a secondary press, a place on the selection leaves it alone, so that the menu
        // can act on it.
        bool movesCaret = !action && view.Corvanta().CanMoveCaretForSecondaryPointerButton() && !IsOverSelection(place);
        if (movesCaret) MoveCaretTo(place);
    }
    if (action) {
        // Both answers have to be read before StopPointerAction, which clears the action.
        bool wasNoDrag = action->kind == DragDropReady && arguments.IsPrimaryButton();
        bool wasGripperTap = action->IsReady() && arguments.IsPrimaryButton();
        StopPointerAction();
        arguments.SetHandled(true);
        // The press has left the selection alone because it could have become a drag; the caret is
        // only now set there.
        if (wasNoDrag && !IsMacroRecorded()) MoveCaretTo(arguments.GetPosition(&view));
        if (wasGripperTap) {
            lastPointerLocation = arguments.GetPosition(&view);
            // Waits for the time of a double tap, since a second press still cancels the menu. The
            // start must follow StopPointerAction, which stops this timer.
            gripperMenuTimer.Start(platform::TapCounter::DoubleTapTime);
        }
    } else if (IsMacroRecorded()) {
        return arguments.SetHandled(true);
    } else if (!arguments.Handled() && isSecondary) {
        auto& control = view.Corvanta();
        HitTestResult hit(control, arguments.GetPosition(&control));
        // If no menu comes of the request, the event stays unhandled and the sinks are still
        // offered it.
        arguments.SetHandled(RequestMenu(control, &hit));
    }
    OfferToSinks(arguments, &IEditorViewPointerInputEventSink::NotifyPointerReleased);
}

void EditorViewPointerInput::OnPointerCaptureLost(const ui::InputPointerEventArgs&) {
    // One that has just ended gives the pointer back itself.
    if (action) StopPointerAction();
    StopHovering();
}

void EditorViewPointerInput::OpenGripperMenu() {
    auto& control = view.Corvanta();
    // The location is in the coordinates of the view, while the hit test works in those of the
    // control.
    HitTestResult hit(control, view.TransformToVisual(&control).Transform(lastPointerLocation));
    RequestMenu(control, &hit, CorvantaMenuKind::SelectionGripperMenu);
}

// Sets the caret for a finger, which SelectInTextArea leaves undone at the press. A touch on a
// gripper has set `pressCount` to 0 and therefore does not come through here.
void EditorViewPointerInput::OnTapped(const ui::InputTappedEventArgs& arguments) {
    Point place = arguments.WrappedEventArgs().GetPosition(&view);
    // Two presses in a row have selected a word.
    bool isSingleTouch = arguments.DeviceKind() == InputDeviceKind::Touch && pressCount == 1;
    if (!isSingleTouch || IsMacroRecorded()) return;
    MoveCaretTo(place);
    view.SetAreSelectionGrippersActive(true);
}

// Leaves the caret where it is for a place outside the text area or on collapsed text.
void EditorViewPointerInput::MoveCaretTo(Point location) {
    if (!view.TextAreaViewportBounds().Contains(location)) return;
    if (!view.CollapsedRegionManager()->GetCollapsedRange(GetCharacterOffset(location)).IsDeleted()) return;
    TextPosition position =
        view.LocationToPosition(view.TransformToTextArea(location), LocationToPositionAlgorithm::BestFit);
    if (!position.IsEmpty()) view.Selection().SetCaretPosition(position);
}

// The wheel

/// Whole steps of the wheel, and at least one for each turn, however small.
static int GetWheelSteps(int delta, int stepDelta) {
    // With a stepDelta of 40, a delta of 10 gives 1, 100 gives 2 and -10 gives -1. Callers must
    // rule out a delta of 0, which would give -1.
    return delta > 0 ? std::max(stepDelta, delta) / stepDelta : std::min(-stepDelta, delta) / stepDelta;
}

void EditorViewPointerInput::OnPointerWheelChanged(const ui::InputPointerWheelEventArgs& arguments) {
    using Wheel = ui::InputPointerWheelEventArgs;
    OfferToSinks(arguments, &IEditorViewPointerInputEventSink::NotifyPointerWheel);
    int delta = arguments.Delta();
    if (arguments.Handled() || delta == 0) return;
    bool isZooming = !arguments.IsHorizontal() && Has(arguments.ModifierKeys(), VirtualKeyModifiers::Control) &&
                     Has(view.Corvanta().ZoomModesAllowed(), ZoomModes::Mouse);
    if (isZooming) {
        arguments.SetHandled(true);
        return view.Corvanta().IncrementZoomLevel(GetWheelSteps(delta, Wheel::SingleUnitDelta));
    }
    // Where all is in view, the wheel is for what the control stands in.
    auto& scroller = view.Scroller();
    bool isSideways = arguments.IsHorizontal() || Has(arguments.ModifierKeys(), VirtualKeyModifiers::Shift);
    // Returns without marking the event as handled, so that a surrounding scroller can take it.
    if (!scroller.HasMore(isSideways ? platform::Orientation::Horizontal : platform::Orientation::Vertical)) return;
    arguments.SetHandled(true);
    if (isSideways) {
        double characters = view.DefaultCharacterWidth() * Wheel::ScrollCharacters * delta / Wheel::SingleUnitDelta;
        // A vertical wheel turned with Shift has the opposite sign: a positive delta goes left,
        // just as it goes up without Shift.
        scroller.ScrollByPixels(arguments.IsHorizontal() ? characters : -characters, 0);
    } else {
        // Splits one unit of the wheel into its lines: if a unit were 120 and ScrollLines 3, a
        // delta of 120 would scroll three lines and one of 10 still a whole line.
        int lines = GetWheelSteps(delta, Wheel::SingleUnitDelta / Wheel::ScrollLines);
        scroller.ScrollByPixels(0, -lines * std::max(1.0, view.DefaultLineHeight()));
    }
}

}  // namespace veltramond::editor
