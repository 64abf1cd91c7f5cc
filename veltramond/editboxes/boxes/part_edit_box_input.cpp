// What keys, wheel and presses do to an edit box.

#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/input/keyboard.h"

#include <cstdlib>
#include <optional>
#include <utility>

namespace veltramond::editboxes {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

namespace {

/// With Shift, every step is a large one.
std::optional<IncrementalChangeRequestKind> StepFor(VirtualKey key) {
    using enum IncrementalChangeRequestKind;
    bool isLarge = platform::Has(ui::Keyboard::ModifierKeys(), VirtualKeyModifiers::Shift);
    switch (key) {
        case VirtualKey::Up:
            return isLarge ? MultipleIncrease : Increase;
        case VirtualKey::PageUp:
            return MultipleIncrease;
        case VirtualKey::Down:
            return isLarge ? MultipleDecrease : Decrease;
        case VirtualKey::PageDown:
            return MultipleDecrease;
        default:
            return std::nullopt;
    }
}

}  // namespace

// --- Keys in the text, before the text box has them

void PartEditBoxBase::ProcessTextKey(platform::KeyRoutedEventArgs& arguments) {
    if (arguments.Handled()) return;
    // Has to come before the switch, where Down would be taken for a step and change the value
    // instead of opening the popup.
    if (IsPopupButtonVisible() && ui::Keyboard::IsAltWith(VirtualKey::Down, arguments)) {
        ChangeValue(IsPopupOpenProperty(), true);
        return arguments.SetHandled(true);
    }
    switch (arguments.Key()) {
        case VirtualKey::Enter:
            // Handled only if the commit has led to another value. Otherwise Enter stays free for
            // whoever listens further up, and OnKeyDown can still close the popup with it.
            if (!IsReadOnly()) arguments.SetHandled(CommitFor(PartEditBoxCommitTriggers::EnterKeyDown));
            break;
        case VirtualKey::Escape:
            // The result tells whether the text had to change, so Escape is used up only when
            // there was an edit to take back.
            if (!IsReadOnly()) arguments.SetHandled(UpdateIntermediateValueAndTextFromValue());
            break;
        case VirtualKey::Left:
        case VirtualKey::Right:
            arguments.SetHandled(ProcessPartNavigation(arguments.Key() == VirtualKey::Right));
            break;
        default:
            auto step = StepFor(arguments.Key());
            if (!step || IsReadOnly()) break;
            // Handled even if the step then yields nothing, so that the text box does not move its
            // caret with the same key.
            arguments.SetHandled(true);
            ProcessIncrementalChange(*step);
    }
    ProcessLetter(arguments);
}

void PartEditBoxBase::ProcessLetter(platform::KeyRoutedEventArgs& arguments) {
    auto modifiers = ui::Keyboard::ModifierKeys();
    bool isLetter = arguments.Key() >= VirtualKey::A && arguments.Key() <= VirtualKey::Z;
    bool isPlain = modifiers == VirtualKeyModifiers::None || modifiers == VirtualKeyModifiers::Shift;
    if (arguments.Handled() || IsReadOnly() || !isLetter || !isPlain) return;
    // The number of the key itself serves as the character, so the letter is the same with and
    // without Shift.
    arguments.SetHandled(ProcessTextInput(static_cast<char16_t>(arguments.Key())));
}

// Takes an arrow key only where the caret would leave a part. In "12:34", with "12" selected,
// Right goes on to "34", provided that the colon is not editable. With the caret between 1 and 2
// none of the three cases holds, and the false result leaves the key to the text box, which moves
// its caret as usual.
bool PartEditBoxBase::ProcessPartNavigation(bool isForward) {
    auto* part = ActivePart();
    bool isPlain = ui::Keyboard::ModifierKeys() == VirtualKeyModifiers::None;
    if (!IsArrowKeyPartNavigationEnabled() || !isPlain || !part || !textBox) return false;
    int start = CurrentSelectionStartOffset();
    int length = CurrentSelectionLength();
    // From the very end of the text the first step goes to the part that is there.
    int end = isForward ? 0 : static_cast<int>(CurrentText().size());
    bool isAtEnd = length == 0 && start == end;
    bool isAtEdge = length == 0 && start == (isForward ? part->EndOffset() : part->startOffset);
    bool isPartSelected = length == part->length && start == part->startOffset;
    if (!isAtEnd && !isAtEdge && !isPartSelected) return false;
    // At the outer end of the text the search begins with the active part itself, hence 0. In the
    // other cases that part is already done with, and the search begins with its neighbour.
    return SelectEditablePart(ActivePartIndex() + (isAtEnd ? 0 : isForward ? 1 : -1), isForward);
}

bool PartEditBoxBase::SelectEditablePart(int index, bool isForward) {
    if (!textBox) return false;
    const auto& list = Parts();
    int count = static_cast<int>(list.size());
    // Walks on in the same direction over parts that cannot be edited or have no characters now.
    // An index outside the list ends the loop at once, so stepping past the first or last part
    // gives false and selects nothing.
    for (int i = index; isForward ? i < count : i >= 0; i += isForward ? 1 : -1) {
        auto* part = PartHelper::GetPart(list, i);
        if (!part || !part->IsEditable() || part->length == 0) continue;
        textBox->Select(part->startOffset, part->length);
        return true;
    }
    return false;
}

// --- Keys of the box itself

void PartEditBoxBase::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    auto key = arguments.Key();
    bool closes =
        key == VirtualKey::Enter || key == VirtualKey::Escape || ui::Keyboard::IsAltWith(VirtualKey::Up, arguments);
    bool opens = IsPopupButtonVisible() && ui::Keyboard::IsAltWith(VirtualKey::Down, arguments);
    if ((IsPopupOpen() && closes) || opens) {
        // One call serves both ways: `opens` is true for Alt with Down, and false when an open
        // popup is to be closed.
        ChangeValue(IsPopupOpenProperty(), opens);
        arguments.SetHandled(true);
    } else if (!IsEditable()) {
        ProcessOwnKey(arguments);
        ProcessLetter(arguments);
    }
}

void PartEditBoxBase::ProcessOwnKey(platform::KeyRoutedEventArgs& arguments) {
    auto key = arguments.Key();
    if (auto step = StepFor(key)) {
        // Steps need a part to work on. With several parts the key stays unhandled here, as it
        // does in a box that is read-only.
        if (IsReadOnly() || !HasOnlyOneEditablePart()) return;
        arguments.SetHandled(true);
        return ProcessIncrementalChange(*step);
    }
    if (ui::Keyboard::ModifierKeys() != VirtualKeyModifiers::Control) return;
    if (key == VirtualKey::C || key == VirtualKey::X) {
        platform::Clipboard::SetText(CurrentText());
        // Cutting from a read-only box still copies, but leaves the value alone.
        if (key == VirtualKey::X && !IsReadOnly()) ResetValue();
        arguments.SetHandled(true);
    } else if (key == VirtualKey::V && !IsReadOnly()) {
        Paste(RefTo(this));
        arguments.SetHandled(true);
    }
}

// The clipboard answers later, so the box is handed over as a strong reference that keeps it alive
// until then. It is a parameter of the coroutine and not a capture, because the lambda is gone
// when the coroutine resumes. Whether the box is read-only is asked again in SetValueText, as that
// may have changed meanwhile.
void PartEditBoxBase::Paste(Ref<PartEditBoxBase> box) {
    auto read = [](Ref<PartEditBoxBase> target) -> base::Task<void> {
        auto text = co_await platform::Clipboard::GetTextAsync();
        if (text && !text->empty()) target->SetValueText(*text);
    };
    read(std::move(box)).Forget();
}

bool PartEditBoxBase::HasOnlyOneEditablePart() {
    auto* part = ActivePart();
    return Parts().size() == 1 && part && part->IsEditable();
}

// --- Steps

void PartEditBoxBase::ProcessIncrementalChange(IncrementalChangeRequestKind kind) {
    auto* part = ActivePart();
    if (!part || !IsSpinnable(*part)) return;
    // The step has to start from what has been typed, even if that is not committed yet. With None
    // as the reason, reading the text does not commit it.
    UpdateIntermediateValueFromText(PartEditBoxCommitTriggers::None);
    auto value = Step(*part, kind);
    if (!value || !textBox) return;
    // The other parts may have been typed.
    value = Coerced(*value);

    // Kept from before the text is written, as writing it can make another part the active one.
    int index = ActivePartIndex();
    if (IsEditable()) {
        // Here the step changes the intermediate value and the text first. It becomes the value
        // only if the box commits on SpinnerChange, and otherwise waits for a later commit.
        // ShowValue must come before CommitFor, which reads the value back from what was shown
        // last.
        SetValue(IntermediateValueProperty(), *value);
        ShowValue(*value);
        CommitFor(PartEditBoxCommitTriggers::SpinnerChange);
    } else {
        ChangeValue(ValueKey(), *value);
    }
    // The new text can shift the parts: from "9:30" to "10:30" the first grows from one character
    // to two. Their offsets must be brought up to date before the same part is selected again.
    UpdateParts();
    if (auto* stepped = PartHelper::GetPart(Parts(), index)) textBox->Select(stepped->startOffset, stepped->length);
}

// Goes through StepFor like the keys do, so a command given with Shift held takes a large step,
// too. Both keys used here always have a step, which is why the result needs no check. While the
// popup is open, the focus stays where it is.
void PartEditBoxBase::SpinByCommand(bool isIncrease) {
    if (!(popup && IsPopupOpen())) FocusTextBoxOrSelf();
    ProcessIncrementalChange(*StepFor(isIncrease ? VirtualKey::Up : VirtualKey::Down));
}

void PartEditBoxBase::FocusTextBoxOrSelf() {
    bool hasText = IsEditable() && textBox && textBox->Visibility() == platform::Visibility::Visible;
    ui::FrameworkElementExtensions::Focus(hasText ? static_cast<platform::Control&>(*textBox) : *this);
}

// --- Pointer

void PartEditBoxBase::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    if (arguments.Handled() || IsEditable()) return;
    FocusTextBoxOrSelf();
    arguments.SetHandled(true);
    if (IsPopupButtonVisible()) ChangeValue(IsPopupOpenProperty(), !IsPopupOpen());
}

void PartEditBoxBase::OnPointerWheelChanged(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerWheelChanged(arguments);
    const auto turn = arguments.GetCurrentPoint(nullptr).properties;
    if (arguments.Handled() || turn.isHorizontalMouseWheel) return;
    // With the popup open the wheel is used up even if the value does not change, so that nothing
    // behind the popup scrolls.
    arguments.SetHandled(IsPopupOpen());
    bool isTextFocused = IsEditable() && textBox && textBox->FocusState() != platform::FocusState::Unfocused;
    bool isBoxFocused = !IsEditable() && isFocused && HasOnlyOneEditablePart();
    if (IsReadOnly() || (!isTextFocused && !isBoxFocused)) return;
    arguments.SetHandled(true);
    // One event can bring several notches or none at all. Each is a step of its own, so -3 means
    // three times Down, and each step starts from the result of the one before.
    int notches = wheel.Add(turn.mouseWheelDelta);
    for (int i = 0; i < std::abs(notches); ++i) {
        ProcessIncrementalChange(*StepFor(notches > 0 ? VirtualKey::Up : VirtualKey::Down));
    }
}

}  // namespace veltramond::editboxes
