/*
 * Runs a text box whose suggestions are filtered into a list, usually shown in a popup. Typed
 * text, the Text property and the text of a selected item all pass through UpdateText, which
 * aligns property and text box, raises the event and then decides about the popup. Changes of
 * text, filter or items request a filter pass, which is put off and merged where a view can run
 * it. ApplyFilter refills the list and then closes, reopens or places the popup. Two flags are
 * shared along this path: isSettingText blocks re-entry, and isEmptyPopupHidden marks a popup that
 * waits for items.
 */
#include "veltramond/editboxes/auto_complete/auto_complete_box.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/auto_complete/embedded_list_box.h"
#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"
#include "veltramond/editboxes/boxes/popup_placement.h"
#include "veltramond/editboxes/values/binding_helper.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/weak_reference.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"

namespace veltramond::editboxes {

using platform::Affects;
using platform::Visibility;
using Reason = AutoCompleteBoxChangeReason;

// The callback also runs when UpdateText itself writes the property; isSettingText then ends the
// inner call at once.
DEFINE_PROPERTY(AutoCompleteBox, Text, {}, Affects::Nothing, &AutoCompleteBox::TextHasChanged)
DEFINE_PROPERTY(AutoCompleteBox, InputMode, AutoCompleteBoxInputMode::Search)
DEFINE_PROPERTY(AutoCompleteBox, IsReadOnly, false, Affects::Nothing, &AutoCompleteBox::UpdateButtons)
DEFINE_PROPERTY(AutoCompleteBox, CanSelectAllOnUpdate, true)
DEFINE_PROPERTY(AutoCompleteBox, ItemsSource, nullptr, Affects::Nothing, &AutoCompleteBox::OnItemsSourceChanged)
DEFINE_PROPERTY(AutoCompleteBox, DataFilter, nullptr, Affects::Nothing, &AutoCompleteBox::OnDataFilterChanged)
DEFINE_PROPERTY(AutoCompleteBox, SelectedItem, nullptr, Affects::Nothing, &AutoCompleteBox::SelectedItemHasChanged)
DEFINE_PROPERTY(AutoCompleteBox, TextMemberPath, {})
DEFINE_READ_ONLY_PROPERTY(AutoCompleteBox, HasItems, false)
DEFINE_PROPERTY(AutoCompleteBox, IsPopupOpen, false, Affects::Nothing, &AutoCompleteBox::OnIsPopupOpenChanged)
DEFINE_PROPERTY(AutoCompleteBox, IsPopupOpenedOnFocus, false)
DEFINE_PROPERTY(AutoCompleteBox, MinCharacterCountToOpenPopup, 1)
DEFINE_READ_ONLY_PROPERTY(AutoCompleteBox, IsKeyboardFocusWithin, false, Affects::Nothing,
                          &AutoCompleteBox::OnIsKeyboardFocusWithinChanged)
DEFINE_PROPERTY(AutoCompleteBox, Header, nullptr, Affects::Nothing, &AutoCompleteBox::UpdateHeader)
DEFINE_PROPERTY(AutoCompleteBox, HeaderTemplate, nullptr, Affects::Nothing, &AutoCompleteBox::UpdateHeader)
DEFINE_PROPERTY(AutoCompleteBox, DisplayMemberPath, {})
DEFINE_PROPERTY(AutoCompleteBox, HasClearButton, true, Affects::Nothing, &AutoCompleteBox::UpdateButtons)
DEFINE_PROPERTY(AutoCompleteBox, HasPopupButton, true, Affects::Nothing, &AutoCompleteBox::UpdateButtons)
DEFINE_READ_ONLY_PROPERTY(AutoCompleteBox, IsClearButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(AutoCompleteBox, IsPopupButtonVisible, false)
DEFINE_PROPERTY(AutoCompleteBox, ItemContainerStyle, nullptr)
DEFINE_PROPERTY(AutoCompleteBox, ItemContainerStyleSelector, nullptr)
DEFINE_PROPERTY(AutoCompleteBox, ItemTemplate, nullptr)
DEFINE_PROPERTY(AutoCompleteBox, ItemTemplateSelector, nullptr)
DEFINE_PROPERTY(AutoCompleteBox, MaxPopupHeight, 500.0)
DEFINE_PROPERTY(AutoCompleteBox, NoItemsContent, nullptr)
DEFINE_PROPERTY(AutoCompleteBox, NoItemsContentTemplate, nullptr)
DEFINE_PROPERTY(AutoCompleteBox, PlaceholderText, {})
DEFINE_PROPERTY(AutoCompleteBox, TextAlignment, platform::TextAlignment::Left)

void AutoCompleteBox::OnConstructed() {
    Interactive::OnConstructed();
    // Clearing goes through the property and so counts as a programmatic change, which by itself
    // does not open the popup.
    clearCommand =
        Make<ui::DelegateCommand>(RefTo(this), [this](const Value&) { ChangeValue(TextProperty(), std::u16string()); });
    // In ComboBox mode the selected item decides the text once the box is loaded, whatever Text
    // held before. The filter goes off first, so that this text does not narrow the list.
    loaded = Loaded().Subscribe([this](auto&, auto) {
        if (InputMode() == AutoCompleteBoxInputMode::ComboBox) {
            SetFilterEnabled(false);
            UpdateTextFromSelectedItem(false);
        }
    });
}

Ref<platform::ICommand> AutoCompleteBox::ClearCommand() const {
    return clearCommand;
}

Ref<platform::AutomationPeer> AutoCompleteBox::OnCreateAutomationPeer() {
    return Make<AutoCompleteBoxAutomationPeer>(*this);
}

// --- Template

void AutoCompleteBox::OnApplyTemplate() {
    // A template can be applied more than once, so the subscriptions to the former parts go before
    // the new parts are looked up.
    partEvents.clear();
    headerPresenter = GetTemplateChild<platform::ContentPresenter>(u"PART_HeaderContentPresenter");
    popup = GetTemplateChild<platform::Popup>(u"PART_Popup");
    selector = GetTemplateChild<EmbeddedListBox>(u"PART_Selector");
    textBox = GetTemplateChild<ui::EmbeddedTextBox>(u"PART_TextBox");
    auto onKey = [this](auto&, auto& key) { ProcessKeyDown(key); };
    if (popup) partEvents.push_back(popup->Opened().Subscribe([this](auto&, auto) { PlacePopup(); }));
    if (selector) {
        // The box holds the selector strongly; a strong reference back would keep both alive for
        // good.
        selector->SetTag(Make<platform::WeakReference>(RefTo(this)));
        partEvents.push_back(selector->PreviewKeyDown().Subscribe(onKey));
        partEvents.push_back(selector->SelectedItemTapped().Subscribe([this](auto&, auto) {
            // Read before the choice, which replaces the text; Submit reports this as the
            // original.
            auto former = Text();
            ChooseSuggestion();
            Submit(Reason::SuggestionChosen, selector->SelectedItem(), former);
        }));
    }
    if (textBox) {
        // Filled before TextChanging is subscribed to, so that the initial text is not taken for
        // user input. The caret goes to the end.
        textBox->SetText(Text());
        textBox->Select(static_cast<int>(Text().size()), 0);
        partEvents.push_back(textBox->PreviewKeyDown().Subscribe(onKey));
        // AdjustSelection is left out here, since moving the caret would disturb the typing.
        partEvents.push_back(textBox->TextChanging().Subscribe(
            [this](auto& box, auto) { UpdateText(box.Text(), Reason::UserInput, TextOptions::EnableFilter); }));
    }
    UpdateHeader();
    Interactive::OnApplyTemplate();
    // Comes after the lookup of the parts, because the popup button shows only when there is a
    // popup.
    UpdateButtons();
}

void AutoCompleteBox::UpdateHeader() {
    if (!headerPresenter) return;
    Value header = Header();
    const auto* text = header.TryGet<std::u16string>();
    // A template is enough to show the header, even with a null value. Without one, null and the
    // empty string hide it, while a value of another type shows.
    bool isVisible = HeaderTemplate() || (!header.IsNull() && !(text && text->empty()));
    headerPresenter->SetVisibility(isVisible ? Visibility::Visible : Visibility::Collapsed);
}

void AutoCompleteBox::UpdateButtons() {
    // In Search mode the clear button shows whenever there is text to clear; in ComboBox mode the
    // focus must be inside as well.
    bool isWanted = InputMode() == AutoCompleteBoxInputMode::Search || IsKeyboardFocusWithin();
    SetValue(IsClearButtonVisibleProperty(), HasClearButton() && !IsReadOnly() && !Text().empty() && isWanted);
    SetValue(IsPopupButtonVisibleProperty(), HasPopupButton() && popup && !IsReadOnly());
}

std::u16string AutoCompleteBox::CommonState() const {
    return IsEnabled() && IsKeyboardFocusWithin() ? u"Focused" : Interactive::CommonState();
}

// --- Text

std::u16string AutoCompleteBox::ConvertToString(const Value& item) const {
    // Filter, captures and text box all use this text, so an item is matched by the same words
    // that it puts into the box.
    return BindingHelper::TextOf(platform::PropertyPath(TextMemberPath()).Read(item));
}

void AutoCompleteBox::TextHasChanged() {
    UpdateText(Text(), Reason::ProgrammaticChange, TextOptions::All);
    UpdateButtons();
}

void AutoCompleteBox::UpdateText(const std::u16string& text, Reason reason, TextOptions options) {
    // Writing the property or the text box below raises their change events, which lead back here.
    // The flag ends those inner calls.
    if (isSettingText) return;
    AutoCompleteBoxEventArgs arguments{.reason = reason, .originalText = Text(), .text = text, .isPopupAllowed = true};
    {
        // The flag also covers the handlers: a handler that sets Text changes only the property
        // for now, and the comparison after this block picks that up.
        base::Temporarily setting(isSettingText, true);
        if (Text() != text) ChangeValue(TextProperty(), text);
        if (textBox) {
            if (textBox->Text() != text) textBox->SetText(text);
            int end = static_cast<int>(text.size());
            if (Has(options, TextOptions::AdjustSelection)) {
                CanSelectAllOnUpdate() ? textBox->SelectAll() : textBox->Select(end, 0);
            }
        }
        // Done before the handlers run and before the filter pass is requested, so that the pass
        // already sees the filter switched on.
        if (Has(options, TextOptions::EnableFilter)) SetFilterEnabled(true);
        OnTextChanged(arguments);
        textChanged.Raise(*this, arguments);
    }
    // A handler can replace the text through the arguments or by setting Text. An empty optional
    // counts as no replacement.
    auto result = arguments.text && *arguments.text != text ? *arguments.text : Text();
    // If "ab" is typed and a handler asks for "abc", the text box still holds "ab". Setting it
    // raises TextChanging, now outside the flag, and this method runs again for "abc". If the text
    // box already holds the result, no such event would come, hence the direct call.
    if (result != text && textBox) {
        // As if the user had typed what the handler wants
        if (textBox->Text() == result) return UpdateText(result, Reason::UserInput, TextOptions::EnableFilter);
        textBox->SetText(result);
        return textBox->Select(static_cast<int>(result.size()), 0);
    }
    if (DataFilter()) RequestFilter();
    // Only typing that is allowed to show the list keeps a popup waiting for items.
    if (!arguments.isPopupAllowed || reason != Reason::UserInput) isEmptyPopupHidden = false;
    if (!arguments.isPopupAllowed) return ChangeValue(IsPopupOpenProperty(), false);
    bool isLongEnough = static_cast<int>(text.size()) >= MinCharacterCountToOpenPopup();
    // With the default minimum of 1, typing "a" may open the list, but deleting the last character
    // does not. A popup that is already open is not closed for short text here.
    if (IsPopupOpen() || reason != Reason::UserInput || !isLongEnough) return;
    // This looks at the rows of the previous pass when the filter pass was put off. ApplyFilter
    // corrects the outcome later, closing an empty popup or opening a waiting one.
    if (CanOpenPopup()) {
        ChangeValue(IsPopupOpenProperty(), true);
    } else {
        isEmptyPopupHidden = true;  // until this text has found something
    }
}

void AutoCompleteBox::UpdateTextFromSelectedItem(bool isValidating) {
    auto filter = DataFilter();
    // On leaving the box, the typed text must still match the selected item. With a filter for
    // contained text, "App" keeps the item "Apple" and the text becomes "Apple" again, while "xyz"
    // or an empty text drops the selection.
    if (isValidating && !SelectedItem().IsNull() && filter) {
        auto filterText = FilterText();
        bool isExcluded = filterText.empty() ||
                          filter->Filter(ConvertToString(SelectedItem()), filterText) == ui::DataFilterResult::Excluded;
        if (isExcluded) ChangeValue(SelectedItemProperty(), nullptr);
    }
    // EnableFilter is left out: this text comes from the item and must not narrow the list.
    UpdateText(ConvertToString(SelectedItem()), Reason::ProgrammaticChange, TextOptions::AdjustSelection);
}

void AutoCompleteBox::SelectedItemHasChanged() {
    // With the focus inside, somebody may be typing, so the text is left alone and catches up when
    // the focus leaves.
    if (InputMode() == AutoCompleteBoxInputMode::ComboBox && !IsKeyboardFocusWithin()) {
        SetFilterEnabled(false);
        UpdateTextFromSelectedItem(false);
    }
    AutoCompleteBoxEventArgs arguments{Reason::ProgrammaticChange, SelectedItem(), Text()};
    selectedItemChanged.Raise(*this, arguments);
}

// --- Filter

/// Only where the text shows the selected item.
void AutoCompleteBox::SetFilterEnabled(bool value) {
    auto filter = DataFilter();
    if (filter && InputMode() == AutoCompleteBoxInputMode::ComboBox) filter->SetIsEnabled(value);
}

void AutoCompleteBox::OnDataFilterChanged() {
    // Ends the subscription to the former filter, which may live on elsewhere and would still
    // trigger passes here.
    filterChanged = {};
    if (auto filter = DataFilter()) {
        filterChanged = filter->FilterChanged().Subscribe([this](auto&, auto) { RequestFilter(); });
    }
    RequestFilter();
}

void AutoCompleteBox::OnItemsSourceChanged() {
    itemsChanged = {};
    // A source that does not announce its changes is read again only when something else requests
    // a pass.
    if (auto source = base::As<base::INotifyCollectionChanged>(ItemsSource().Object())) {
        itemsChanged = source->CollectionChanged().Subscribe([this](auto&, auto&) { RequestFilter(); });
    }
    RequestFilter();
}

void AutoCompleteBox::RequestFilter() {
    if (isFilterRequested) return;
    // With neither a view nor a current context, the pass is not put off but runs at once.
    if (!View() && !platform::ViewContext::Current()) return ApplyFilter();
    isFilterRequested = true;
    RunLater([this] {
        // Reset before the pass, so that a request made during it gets a pass of its own.
        isFilterRequested = false;
        ApplyFilter();
    });
}

void AutoCompleteBox::ApplyFilter() {
    auto filterText = FilterText();
    // What was chosen for another text says nothing about this one.
    if (selector && filterText != appliedFilterText) selector->SetSelectedIndex(-1);
    // Kept for GetCapturesForItem: until the next pass the rows belong to this text, even if Text
    // has moved on.
    appliedFilterText = filterText;
    // The first row that is made gets selected: from the middle of a longer list that would be the last one.
    if (selector && selector->SelectedIndex() < 0 && SelectedItem().IsNull()) selector->ScrollIntoView(0);
    {
        // Clearing and refilling form one batch, which ends with this block, before the popup is
        // opened, closed or placed.
        ui::UpdateBatch batch(*filteredItems);
        filteredItems->Clear();
        // A null source, or one that is no such list, leaves the result empty.
        auto source = base::As<base::IReadOnlyList>(ItemsSource().Object());
        auto filter = DataFilter();
        // A filter that is switched off lets every item through, which is how a combo box offers
        // its whole list before anybody types.
        bool isFiltering = filter && filter->IsEnabled();
        Value context(filterText);
        for (int i = 0; source && i < source->Count(); ++i) {
            Value item = source->ItemAt(i);
            auto result = isFiltering ? filter->Filter(ConvertToString(item), context) : ui::DataFilterResult::Included;
            using enum ui::DataFilterResult;
            if (result == Included || result == IncludedWithDescendants) filteredItems->Add(std::move(item));
        }
    }
    bool isEmpty = filteredItems->Count() == 0;
    SetValue(HasItemsProperty(), !isEmpty);
    if (!popup) return;
    // With content for the empty case the popup has something to show, so it stays open, and a
    // waiting one opens even without items.
    if (isEmpty && NoItemsContent().IsNull() && !NoItemsContentTemplate()) {
        if (IsPopupOpen()) {
            isEmptyPopupHidden = true;
            ChangeValue(IsPopupOpenProperty(), false);
        }
    } else if (isEmptyPopupHidden && !IsPopupOpen()) {
        isEmptyPopupHidden = false;
        ChangeValue(IsPopupOpenProperty(), true);
    } else {
        // The number of rows may have changed the height, so the place is worked out again.
        PlacePopup();
    }
}

std::vector<ui::StringFilterCapture> AutoCompleteBox::GetCapturesForItem(const Value& item) const {
    auto filter = base::As<ui::StringFilterBase>(DataFilter());
    if (!filter || item.IsNull()) return {};
    // Uses the text of the last pass rather than the current one, so that the captures fit the
    // rows on show.
    return filter->GetCaptures(ConvertToString(item), appliedFilterText);
}

ui::DataFilterResult AutoCompleteBoxStringFilter::Filter(const base::Value& item, const base::Value& context) const {
    auto textOf = [](const base::Value& value) {
        // A value that is not a string is treated as empty text.
        const auto* text = value.TryGet<std::u16string>();
        return text ? std::u16string_view(*text) : std::u16string_view();
    };
    return ResultFor(FilterByString(textOf(item), textOf(context)));
}

// --- Popup and focus

bool AutoCompleteBox::CanOpenPopup() const {
    return popup && selector && selector->Items().Count() > 0 && !IsReadOnly();
}

void AutoCompleteBox::OnIsPopupOpenChanged() {
    if (IsPopupOpen()) {
        PlacePopup();
        // The box may move while the list is open, and the popup has to go along; closing ends
        // this.
        boxMoved = FollowPlace(*this, [this] { PlacePopup(); });
        FocusCore();
    } else {
        boxMoved = {};
    }
    UpdateStates(true);
}

void AutoCompleteBox::PlacePopup() {
    if (popup) PlaceEditBoxPopup(*popup, *this, 0, true);
}

void AutoCompleteBox::FocusCore() {
    platform::Control& target = textBox ? static_cast<platform::Control&>(*textBox) : *this;
    if (target.FocusState() == platform::FocusState::Unfocused) ui::FrameworkElementExtensions::Focus(target);
}

void AutoCompleteBox::OnGotFocus(platform::RoutedEventArgs& arguments) {
    SetValue(IsKeyboardFocusWithinProperty(), true);
    UpdateButtons();
    Interactive::OnGotFocus(arguments);
}

void AutoCompleteBox::OnLostFocus(platform::RoutedEventArgs& arguments) {
    // This also runs when the focus moves from one inner part to another, so the property is
    // cleared only once nothing inside has the focus.
    if (!ui::VisualTreeHelperExtended::IsFocusWithin(*this)) SetValue(IsKeyboardFocusWithinProperty(), false);
    UpdateButtons();
    Interactive::OnLostFocus(arguments);
}

void AutoCompleteBox::OnIsKeyboardFocusWithinChanged() {
    if (IsKeyboardFocusWithin()) {
        if (!IsPopupOpen() && CanOpenPopup() && IsPopupOpenedOnFocus()) ChangeValue(IsPopupOpenProperty(), true);
    } else {
        isEmptyPopupHidden = false;
        auto child = popup ? popup->Child() : nullptr;
        // The content of a popup is checked separately from the box, so that moving the focus into
        // the list does not close it.
        if (!child || !ui::VisualTreeHelperExtended::IsFocusWithin(*child)) ChangeValue(IsPopupOpenProperty(), false);
        if (InputMode() == AutoCompleteBoxInputMode::ComboBox) {
            // The check compares the selected item with the typed text, so it must run before that
            // text is replaced, which the same call does at its end.
            UpdateTextFromSelectedItem(true);
            SetFilterEnabled(false);
        }
    }
    UpdateStates(true);
}

}  // namespace veltramond::editboxes
