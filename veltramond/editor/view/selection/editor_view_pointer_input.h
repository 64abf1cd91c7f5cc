#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/editor/view/timer.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_range.h"
#include "veltramond/ui/input/input_adapter.h"

#include <memory>
#include <optional>
#include <vector>

namespace veltramond::editor {

class EditorView;
class IEditorViewPointerInputEventSink;
class ITextViewLine;

/// What a pressed pointer does until it is released.
enum class PointerActionKind {
    SelectingContinuousStreamCharacters = 0,
    SelectingContinuousStreamWords = 1,
    SelectingContinuousStreamViewLines = 2,
    SelectingBlockCharacters = 3,
    SelectingBlockWords = 4,
    /// A finger is on a handle of the selection, and has not moved yet.
    SelectingViaStartSelectionGripperReady = 5,
    SelectingViaStartSelectionGripper = 6,
    SelectingViaEndSelectionGripperReady = 7,
    SelectingViaEndSelectionGripper = 8,
    /// Pressed on selected text: as soon as the pointer moves, it takes the text along.
    DragDropReady = 9,
};

/// Turns presses, moves and the wheel into selections, scrolling, zooming and menus. Services of the language are asked
/// first. Part of its view.
class EditorViewPointerInput {
public:
    explicit EditorViewPointerInput(EditorView& view);
    ~EditorViewPointerInput();
    EditorViewPointerInput(const EditorViewPointerInput&) = delete;

    /// A press in the text area, or in a margin where lines are selected.
    void StartPointerSelection(const ui::InputPointerButtonEventArgs& arguments);
    /// A finger has pressed a handle of the selection. The delta leads from the finger to the text that is meant.
    void StartTouchSelection(const ui::InputPointerButtonEventArgs& arguments, bool isForSelectionEnd, Point hitTestDelta);
    void StopPointerAction();
    /// The view closes: nothing more comes from here.
    void Detach();
    bool IsPointerActionRunning() const { return action.has_value(); }
    /// A finger moves an end of the selection, and not the text.
    bool IsTouchSelectionRunning() const { return action && action->IsViaGripper(); }

private:
    struct PointerAction {
        PointerActionKind kind;
        /// None for an action that began in a margin: beside the text it selects whole lines.
        std::optional<int32_t> anchorOffset;
        Point hitTestDelta = {};
        bool IsViaGripper() const;
        /// On a handle, and not moved yet.
        bool IsReady() const;
    };

    // Events of the view
    void OnPointerPressed(const ui::InputPointerButtonEventArgs& arguments);
    void OnPointerReleased(const ui::InputPointerButtonEventArgs& arguments);
    void OnPointerMoved(const ui::InputPointerEventArgs& arguments);
    void OnPointerEntered(const ui::InputPointerEventArgs& arguments);
    void OnPointerExited(const ui::InputPointerEventArgs& arguments);
    void OnPointerCaptureLost(const ui::InputPointerEventArgs& arguments);
    void OnPointerWheelChanged(const ui::InputPointerWheelEventArgs& arguments);
    void OnPointerHovered();
    void StopHovering();
    void OnTapped(const ui::InputTappedEventArgs& arguments);
    void OpenGripperMenu();
    template <class Arguments>
    using Notify = void (IEditorViewPointerInputEventSink::*)(EditorView&, const Arguments&);
    template <class Arguments>
    void OfferToSinks(const Arguments& arguments, Notify<Arguments> notify);

    // Presses
    /// A macro cannot say where somebody has clicked, so the selection stays as it is.
    bool IsMacroRecorded() const;
    /// The one nearest to a place in the view's coordinates. The caret does not go behind the edge of the view as long as
    /// the pointer is before it.
    text::TextPosition GetCaretPosition(Point location, bool isBlock = false);
    /// Whether the character there is selected, on whichever side of it the caret would go.
    bool IsOverSelection(Point location);
    void SelectInTextArea(const ui::InputPointerButtonEventArgs& arguments, const text::TextPosition& position);
    /// Whether the press may be the beginning of a drag of what is selected.
    bool CanDragSelection(const ui::InputPointerButtonEventArgs& arguments);
    /// From where the selection began: by words with Control, as a block with Menu.
    void SelectFromAnchor(platform::VirtualKeyModifiers modifiers, const text::TextPosition& position,
                          int32_t characterOffset);
    void SelectWordOrLine(int32_t offset, bool addsRange, bool isTouch);
    void SelectInMargin(const ui::InputPointerButtonEventArgs& arguments, const ITextViewLine& line);
    void StartPointerAction(PointerActionKind kind, std::optional<int32_t> anchorOffset, Point hitTestDelta = {});

    // While pressed. Locations are in the view's coordinates.
    void ExtendSelection(Point location);
    void ScrollTowards(Point location);
    void OnActionTimer();
    void StartDragIfMoved(const ui::InputPointerEventArgs& arguments);
    /// To a place that is no hidden text, which does with a press what it likes.
    void MoveCaretTo(Point location);

    int32_t GetCharacterOffset(Point location);
    /// From the far end of what holds the anchor to the far end of what holds the other place.
    static text::TextRange Span(const text::TextRange& anchor, const text::TextRange& other);
    text::TextRange GetLineRange(int32_t offset);
    text::TextRange SpanWords(int32_t anchorOffset, int32_t offset) const;
    /// Whole rows. The anchor stays on its own, where the next move or click finds it.
    text::TextPositionRange SpanLines(const ITextViewLine& anchor, const ITextViewLine& other) const;

    void UpdateIsPointerOverSelection(const ui::InputPointerEventArgs& arguments);

    EditorView& view;
    std::unique_ptr<ui::InputAdapter> adapter;
    std::vector<Subscription> adapterEvents;
    platform::TapCounter presses;
    int pressCount = 0;
    std::optional<PointerAction> action;
    Point pressLocation;
    Point lastPointerLocation;
    Timer actionTimer;
    Timer hoverTimer;
    /// A tap on a handle of the selection opens a menu, unless another tap follows.
    Timer gripperMenuTimer;
    Ref<platform::PointerRoutedEventArgs> hoverEvent;
};

}  // namespace veltramond::editor
