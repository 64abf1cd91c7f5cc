#pragma once

#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/controls/text_boundaries.h"
#include "veltramond/platform/controls/text_history.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/input/input_pane.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/platform/input/text_composition.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <chrono>
#include <functional>
#include <string>

namespace veltramond::platform {

class TextBoxView;

/// One line of text that somebody edits. Template part: "View". Visual states, beside the common ones: "Empty", "Filled".
///
/// Positions count UTF-16 units, and never stand inside a character. When the text changes, text and selection both hold
/// their new values; then TextChanging runs, and may change either again. When the outermost change is complete,
/// SelectionChanged and TextChanged follow, in this order.
class TextBox : public Interactive<Control> {
    CLASS(TextBox, Control)
public:
    TextBox();
    ~TextBox() override;

    READ_ONLY_PROPERTY(std::u16string, Text)
    /// Keeps the caret, as far as the new text reaches.
    void SetText(std::u16string value);

    PROPERTY(bool, IsReadOnly)
    PROPERTY(std::u16string, PlaceholderText)
    PROPERTY(platform::TextAlignment, TextAlignment)
    PROPERTY(InputScopeNameValue, InputScope)

    int SelectionStart() const { return selection.Start(); }
    void SetSelectionStart(int value) { Select(value, SelectionLength()); }
    int SelectionLength() const { return selection.Length(); }
    void SetSelectionLength(int value) { Select(SelectionStart(), value); }
    /// What lies outside the text is cut off. The caret stands at the end.
    void Select(int start, int length);
    void SelectAll();
    std::u16string SelectedText() const;
    /// Replaces the selection, with the caret behind it.
    void SetSelectedText(std::u16string value);

    Event<TextBox&, std::nullptr_t>& TextChanging() { return textChanging; }
    Event<TextBox&, std::nullptr_t>& SelectionChanged() { return selectionChanged; }
    Event<TextBox&, std::nullptr_t>& TextChanged() { return textChanged; }

    void CopySelectionToClipboard() const;
    void CutSelectionToClipboard();
    void PasteFromClipboard();
    void Undo();
    void Redo();

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void UpdateStates(bool useTransitions) override;
    bool WritesBackLater(const DependencyProperty& property) const override;

    void OnGotFocus(RoutedEventArgs& arguments) override;
    void OnLostFocus(RoutedEventArgs& arguments) override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;
    void OnPointerEntered(PointerRoutedEventArgs& arguments) override;
    void OnPointerExited(PointerRoutedEventArgs& arguments) override;
    void OnPointerPressed(PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(PointerRoutedEventArgs& arguments) override;

private:
    // Changes
    void MakeChange(const std::function<void()>& change);
    void TellOfChanges();
    void OnTextPropertyChanged();
    void SetSelection(TextSelection value);
    /// By the user, who sees the caret at its new place.
    void MoveSelection(TextSelection value);
    /// The user's own changes: all but those by programs.
    void Edit(TextSpan range, std::u16string_view replacement, TextHistory::Edit kind);
    void Enter(const std::optional<TextHistory::State>& state);

    /// Text is taken while the box has the focus, and is not for reading only.
    void UpdateListening();

    // Keys: answer whether the key is used.
    bool ProcessKey(VirtualKey key, VirtualKeyModifiers modifiers);
    bool ProcessShortcut(VirtualKey key, bool isShift);
    bool ProcessDeletion(bool isForward, bool isByWord);
    void MoveCaret(int place, bool isExtending) { MoveSelection({isExtending ? selection.anchor : place, place}); }
    void MoveSideways(bool isLeft, bool isByWord, bool isExtending);
    void OnCharacter(CharacterReceivedEventArgs& arguments);

    // Pointer
    void BeginClick(const PointerRoutedEventArgs& press, int place);
    void SelectTo(int place);

    // Looks
    void UpdateView();
    void ShowCaret(bool isShown);

    TextSelection selection;
    TextHistory history;
    int changeDepth = 0;
    bool isEditing = false;
    bool hasSelectionChanged = false;
    bool hasTextChanged = false;

    Ref<TextBoxView> view;
    DispatcherTimer blinking{std::chrono::milliseconds(500)};
    bool isCaretVisible = false;
    Subscription blink;
    Subscription characterReceived;
    Subscription compositionChanged;
    std::shared_ptr<const void> expectedText;
    TextComposition composition;

    /// Several presses at one place in a short time select a word, then everything.
    struct Click {
        TapCounter presses;
        int count = 0;
        bool isHeld = false;
        TextSpan origin{0, 0};  // what the press selected
    };
    Click click;

    Event<TextBox&, std::nullptr_t> textChanging;
    Event<TextBox&, std::nullptr_t> selectionChanged;
    Event<TextBox&, std::nullptr_t> textChanged;
};

}  // namespace veltramond::platform
