// How the suggestions of an auto-complete box are gone through, chosen and submitted.

#include "veltramond/editboxes/auto_complete/auto_complete_box.h"
#include "veltramond/editboxes/auto_complete/embedded_list_box.h"
#include "veltramond/platform/automation/selection_announcement.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::VirtualKey;
using Reason = AutoCompleteBoxChangeReason;

void AutoCompleteBox::ProcessKeyDown(platform::KeyRoutedEventArgs& arguments) {
    if (arguments.Handled()) return;
    auto key = arguments.Key();
    // When the popup cannot open, Alt+Down falls through to the branches below and may still move
    // the selection in a list shown without a popup.
    bool isOpening = ui::Keyboard::IsAltWith(VirtualKey::Down, arguments) && CanOpenPopup();
    // Escape counts only while the popup is open; otherwise it stays unhandled, free for whatever
    // encloses the box.
    bool isClosing = ui::Keyboard::IsAltWith(VirtualKey::Up, arguments) || (key == VirtualKey::Escape && IsPopupOpen());
    // Escape also gives up a popup that is waiting for items.
    if (key == VirtualKey::Escape) isEmptyPopupHidden = false;
    bool isForward = key == VirtualKey::Down || key == VirtualKey::PageDown;
    bool isByPage = key == VirtualKey::PageUp || key == VirtualKey::PageDown;
    if (isOpening || isClosing) {
        FocusCore();
        // Opening and closing share this line: isOpening is false whenever the key closes.
        ChangeValue(IsPopupOpenProperty(), isOpening);
    } else if (key == VirtualKey::Enter) {
        auto former = Text();
        bool isChosen = IsSuggestionListActive() && ChooseSuggestion();
        // A null item tells the handlers that the text itself was submitted, not a suggestion.
        Submit(Reason::UserInput, isChosen ? selector->SelectedItem() : Value(), former);
    } else if ((isForward || isByPage || key == VirtualKey::Up) && IsSuggestionListActive()) {
        SelectNextSuggestion(isForward, isByPage);
        FocusCore();
    } else {
        return;
    }
    arguments.SetHandled(true);
}

/// A template may show the list without a popup; the keys then always act on it.
bool AutoCompleteBox::IsSuggestionListActive() const {
    if (!selector) return false;
    bool isInPopup = popup && ui::VisualTreeHelperExtended::GetAncestorPopup(*selector) == popup.get();
    return !isInPopup || IsPopupOpen();
}

void AutoCompleteBox::SelectNextSuggestion(bool isForward, bool isByPage) {
    int count = selector->Items().Count();
    if (count == 0) return;
    int current = selector->SelectedIndex();
    int step = isForward ? 1 : -1;
    int target = current + step;
    if (isByPage) {
        auto page = selector->VisiblePage();
        if (isForward) {
            // With rows 0 to 9 in view, a page of 10 and 50 items, Page Down goes from 4 to 9,
            // then to 9 - 1 + 10 = 18, so one row stays in view. Page Up mirrors this.
            target = current < page.last ? page.last : std::min(current - 1 + page.size, count - 1);
        } else {
            target = current > page.first ? page.first : std::max(0, current + 1 - page.size);
        }
    }
    // To the end first, then from the other end to where it began
    for (; target >= 0 && target < count; target += step) {
        if (TrySelect(target)) return;
    }
    // Of 5 items with 2 selected, Down tries 3 and 4, then 0 and 1. With nothing selected the
    // index is -1, and Down starts at 0 while Up starts at 4.
    int start = std::max(0, current);
    for (target = isForward ? 0 : count - 1; isForward ? target < start : target > start; target += step) {
        if (TrySelect(target)) return;
    }
}

/// Not an item that is disabled.
bool AutoCompleteBox::TrySelect(int index) {
    selector->ScrollIntoView(index);
    // A row out of view may have no container yet; scrolling and the layout pass make one, which
    // the test for a disabled item needs.
    selector->UpdateLayout();
    auto container = std::dynamic_pointer_cast<platform::Control>(selector->ContainerFromIndex(index));
    if (!container || !container->IsEnabled()) return false;
    selector->SetSelectedIndex(index);
    platform::AnnounceSelectedItem(*selector);
    return true;
}

bool AutoCompleteBox::ChooseSuggestion() {
    Value item = selector->SelectedItem();
    if (item.IsNull()) return false;
    ChangeValue(IsPopupOpenProperty(), false);
    AutoCompleteBoxEventArgs arguments{Reason::SuggestionChosen, item, Text(), ConvertToString(item)};
    OnSuggestionChosen(arguments);
    suggestionChosen.Raise(*this, arguments);
    // A handler that empties the text refuses the suggestion, and Enter then submits the text
    // without an item.
    if (!arguments.text) return false;
    // Called directly, because setting Text would report a programmatic change instead of a chosen
    // suggestion.
    UpdateText(*arguments.text, Reason::SuggestionChosen, TextOptions::All);
    return true;
}

void AutoCompleteBox::Submit(Reason reason, const Value& item, const std::u16string& originalText) {
    // Must follow the choice, whose text update switches the filter on; a combo box then offers
    // its whole list again.
    SetFilterEnabled(false);
    isEmptyPopupHidden = false;  // nobody waits for suggestions any more
    if (InputMode() == AutoCompleteBoxInputMode::ComboBox && !item.IsNull()) ChangeValue(SelectedItemProperty(), item);
    // Text is read after the choice, so handlers can compare it with the original.
    AutoCompleteBoxEventArgs arguments{reason, item, originalText, Text()};
    OnSubmitted(arguments);
    submitted.Raise(*this, arguments);
    if (arguments.canRetainFocus) FocusCore();
}

}  // namespace veltramond::editboxes
