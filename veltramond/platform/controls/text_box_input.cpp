/*
 * Turns focus, keys, typed characters and pointer presses into edits and moves of the selection.
 * UpdateListening subscribes to the window's characters and compositions while the box may take
 * text; keys arrive separately through OnKeyDown, so a read-only box can still be navigated and
 * copied from. A press records in click what it selected, and SelectTo stretches the selection
 * from there until the release.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/text_box_view.h"
#include "veltramond/platform/native/primary_selection.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace veltramond::platform {

// --- Focus

bool TextBox::WritesBackLater(const DependencyProperty& property) const {
    return property == TextProperty() || Interactive::WritesBackLater(property);
}

/// In each window the box whose keys went to nobody, as they do while another window is active: it goes on where it was.
static std::vector<WeakRef<TextBox>>& PausedBoxes() {
    static std::vector<WeakRef<TextBox>> boxes;
    return boxes;
}

void TextBox::OnGotFocus(RoutedEventArgs& arguments) {
    Interactive::OnGotFocus(arguments);
    bool goesOn = false;
    // Takes out boxes that are gone and those of this window, whichever box gets the focus now;
    // entries of other windows stay. Only a box that finds itself among them goes on.
    std::erase_if(PausedBoxes(), [&](const WeakRef<TextBox>& paused) {
        auto box = paused.lock();
        goesOn |= box.get() == this;
        return !box || box->View() == View();
    });
    if (!View()) return;
    UpdateListening();
    if (view) view->SetActive(true);
    ShowCaret(true);
    // Reaching the box by keyboard selects everything, but coming back to the window must not: the
    // next key would replace the text.
    if (FocusState() == FocusState::Keyboard && !goesOn) SelectAll();
}

void TextBox::OnLostFocus(RoutedEventArgs& arguments) {
    Interactive::OnLostFocus(arguments);
    // No focused element means that the focus has left the window's elements, not moved to another
    // one. The list holds the box weakly.
    if (View() && !View()->Focus().FocusedElement()) PausedBoxes().push_back(RefTo(this));
    UpdateListening();
    if (view) view->SetActive(false);
    ShowCaret(false);
    history.EndStep();
}

// --- Keys

void TextBox::UpdateListening() {
    // Ends everything first and then starts anew if the conditions hold, so it can be called after
    // any change of focus, IsReadOnly or InputScope without subscribing twice.
    characterReceived.End();
    compositionChanged.End();
    expectedText.reset();
    // Compares the dropped composition with the empty one now in its place: the view needs an
    // update only if something was shown.
    if (std::exchange(composition, {}) != composition) UpdateView();
    if (!View() || FocusState() == FocusState::Unfocused || IsReadOnly()) return;
    auto& window = View()->CoreWindow();
    expectedText = window.Expect(InputScope());
    characterReceived = window.CharacterReceived().Subscribe([this](auto&, auto& typed) { OnCharacter(typed); });
    compositionChanged = window.CompositionChanged().Subscribe([this](auto&, const TextComposition& value) {
        composition = value;
        UpdateView();
        ShowCaret(true);
    });
}

// Needs no test for IsReadOnly, since a read-only box is not subscribed.
void TextBox::OnCharacter(CharacterReceivedEventArgs& arguments) {
    char32_t character = arguments.KeyCode();
    // Backspace (0x08) and Enter (0x0D) can arrive as characters too and must not get into the
    // text. 0xA0, the no-break space, is let through.
    bool isControl = character < 0x20 || (character >= 0x7F && character < 0xA0);
    if (arguments.Handled() || isControl || !IsEnabled()) return;
    arguments.SetHandled(true);
    std::u16string typed;
    // A code point above 0xFFFF becomes two units.
    base::AppendCodePoint(typed, character);
    Edit({selection.Start(), selection.End()}, typed, TextHistory::Edit::Type);
}

void TextBox::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyDown(arguments);
    if (arguments.Handled() || !View()) return;
    // A key that is not used stays unhandled, for the elements around the box.
    arguments.SetHandled(ProcessKey(arguments.Key(), View()->CoreWindow().KeyModifiers()));
}

bool TextBox::ProcessKey(VirtualKey key, VirtualKeyModifiers modifiers) {
    // Where AltGr is reported as Control with Menu, this also keeps a typed character from acting
    // as a shortcut.
    if (Has(modifiers, VirtualKeyModifiers::Menu)) return false;
    bool isControl = Has(modifiers, VirtualKeyModifiers::Control);
    bool isShift = Has(modifiers, VirtualKeyModifiers::Shift);
    switch (key) {
        case VirtualKey::Left:
        case VirtualKey::Right:
            MoveSideways(key == VirtualKey::Left, isControl, isShift);
            return true;
        case VirtualKey::Home:
            MoveCaret(0, isShift);
            return true;
        case VirtualKey::End:
            MoveCaret(static_cast<int>(Text().size()), isShift);
            return true;
        case VirtualKey::Up:
        case VirtualKey::Down:
            return true;  // what lies around must not move while somebody edits here
        case VirtualKey::Back:
            return ProcessDeletion(false, isControl);
        case VirtualKey::Delete:
            if (!isShift) return ProcessDeletion(true, isControl);
            CutSelectionToClipboard();
            return true;
        case VirtualKey::Insert:
            // With both modifiers held, both happen; Insert alone is not used.
            if (isControl) CopySelectionToClipboard();
            if (isShift) PasteFromClipboard();
            return isControl || isShift;
        default:
            return isControl && ProcessShortcut(key, isShift);
    }
}

bool TextBox::ProcessShortcut(VirtualKey key, bool isShift) {
    switch (key) {
        case VirtualKey::A:
            SelectAll();
            return true;
        case VirtualKey::C:
            CopySelectionToClipboard();
            return true;
        case VirtualKey::X:
            CutSelectionToClipboard();
            return true;
        case VirtualKey::V:
            PasteFromClipboard();
            return true;
        case VirtualKey::Y:
            Redo();
            return true;
        case VirtualKey::Z:
            if (isShift) {
                Redo();
            } else {
                Undo();
            }
            return true;
        default:
            return false;
    }
}

// A selection is deleted as it is, whatever the key. Otherwise the range grows from the caret: in
// "ab cd" with the caret at 3, Control+Back removes 0 to 3 and leaves "cd".
bool TextBox::ProcessDeletion(bool isForward, bool isByWord) {
    // The key still counts as used, as it does at the ends of the text, where the range is empty.
    if (IsReadOnly()) return true;
    auto text = Text();
    int caret = selection.caret;
    TextSpan range{selection.Start(), selection.End()};
    if (selection.Length() == 0 && isForward) range.end = isByWord ? NextWord(text, caret) : NextCharacter(text, caret);
    if (selection.Length() == 0 && !isForward)
        range.start = isByWord ? PreviousWord(text, caret) : PreviousCharacter(text, caret);
    if (range.start < range.end) Edit(range, {}, TextHistory::Edit::Delete);
    return true;
}

void TextBox::MoveSideways(bool isLeft, bool isByWord, bool isExtending) {
    // Left goes back in left-to-right text and forward in right-to-left text; Right does the
    // opposite. Without a view the text counts as left-to-right.
    bool isForward = isLeft == (view && view->IsRightToLeftAt(selection.caret));
    // Drops the selection at the edge the key points to, without a further step: with 2 to 5
    // selected, moving forward ends at 5, not 6.
    if (selection.Length() > 0 && !isExtending && !isByWord) {
        return MoveCaret(isForward ? selection.End() : selection.Start(), false);
    }
    auto text = Text();
    if (isForward) {
        MoveCaret(isByWord ? NextWord(text, selection.caret) : NextCharacter(text, selection.caret), isExtending);
    } else {
        MoveCaret(isByWord ? PreviousWord(text, selection.caret) : PreviousCharacter(text, selection.caret), isExtending);
    }
}

// --- Pointer

static const Ref<const CoreCursor>& TextCursor() {
    // One object serves all boxes, so that OnPointerExited can recognize it.
    static const auto cursor = std::make_shared<const CoreCursor>(CoreCursorType::IBeam);
    return cursor;
}

void TextBox::OnPointerEntered(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerEntered(arguments);
    if (View()) View()->CoreWindow().SetPointerCursor(TextCursor());
}

void TextBox::OnPointerExited(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerExited(arguments);
    // If the window shows another cursor by now, somebody else has set it, and it stays.
    if (!View() || View()->CoreWindow().PointerCursor() != TextCursor()) return;
    View()->CoreWindow().SetPointerCursor(Make<CoreCursor>(CoreCursorType::Arrow));
}

void TextBox::BeginClick(const PointerRoutedEventArgs& press, int place) {
    // Presses 1, 2, 3, 4 give 1, 2, 3, 1: a fourth starts again with a plain caret.
    click.count = (click.presses.Add(press, nullptr) - 1) % 3 + 1;
    click.isHeld = true;
    click.origin = {place, place};
    if (click.count == 2) click.origin = WordAt(Text(), place);
    if (click.count == 3) click.origin = {0, static_cast<int>(Text().size())};
}

void TextBox::OnPointerPressed(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    auto pressed = arguments.GetCurrentPoint(this).properties;
    bool isMiddle = pressed.pointerUpdateKind == PointerUpdateKind::MiddleButtonPressed;
    if (arguments.Handled() || !(pressed.isLeftButtonPressed || isMiddle) || !view) return;
    arguments.SetHandled(true);
    if (IsTabStop()) Focus(FocusState::Pointer);

    Point position = arguments.GetPosition(view.get());
    if (isMiddle) {
        auto text = JoinLines(PrimarySelection::Text());  // it may be selected here, until the caret moves
        int place = view->PlaceAt(position);
        // Puts the caret under the pointer first, so that the text goes in there and replaces
        // nothing.
        MoveSelection({place, place});
        if (!IsReadOnly() && !text.empty()) SetSelectedText(std::move(text));
        return;
    }
    // Keeps the moves coming while a drag is outside the box; OnPointerReleased gives the pointer
    // back.
    CapturePointer(arguments.Pointer());
    if (Has(arguments.KeyModifiers(), VirtualKeyModifiers::Shift)) {
        // Stretches the selection from its present anchor. Clearing the presses keeps this one
        // from counting towards a double click, and a count of 1 makes SelectTo go by places, not
        // words.
        click.origin = {selection.anchor, selection.anchor};
        click.presses.Clear();
        click.count = 1;
        click.isHeld = true;
        SelectTo(view->PlaceAt(position));
        return;
    }
    BeginClick(arguments, view->PlaceAt(position));
    // PlaceAt rounds to the nearer edge: on the right half of "b" in "ab cd" it gives 2, which is
    // the blank. CharacterAt gives 1, and so the word "ab".
    if (click.count == 2) click.origin = WordAt(Text(), view->CharacterAt(position));
    MoveSelection({click.origin.start, click.origin.end});
}

// What the press selected stays selected, and the anchor is its far side. After a double click on
// "cd" in "ab cd ef", dragging to 7 selects from 3 to 8, and dragging back to 1 puts the anchor at
// 5 and the caret at 0.
void TextBox::SelectTo(int place) {
    auto text = Text();
    TextSpan reached{place, place};
    if (click.count == 2) reached = WordAt(text, place);
    bool isBackwards = place < click.origin.start;
    MoveSelection(isBackwards ? TextSelection{click.origin.end, reached.start}
                              : TextSelection{click.origin.start, std::max(click.origin.end, reached.end)});
}

void TextBox::OnPointerMoved(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerMoved(arguments);
    if (click.isHeld && view) SelectTo(view->PlaceAt(arguments.GetPosition(view.get())));
}

void TextBox::OnPointerReleased(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerReleased(arguments);
    // Without a held press the release is not this box's affair and stays unhandled.
    if (!std::exchange(click.isHeld, false)) return;
    arguments.SetHandled(true);
    ReleasePointerCaptures();
}

}  // namespace veltramond::platform
