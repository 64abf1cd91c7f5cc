#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"
#include "veltramond/ui/data/string_filter.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::ui {
class EmbeddedTextBox;
}

namespace veltramond::editboxes {

class EmbeddedListBox;

enum class AutoCompleteBoxChangeReason { UserInput = 0, ProgrammaticChange = 1, SuggestionChosen = 2 };

enum class AutoCompleteBoxInputMode {
    /// The list holds what was found for the text.
    Search = 0,
    /// The text is that of the selected item, and the list is filtered while somebody types.
    ComboBox = 1,
};

struct AutoCompleteBoxEventArgs {
    AutoCompleteBoxChangeReason reason;
    Value item;
    /// Before the change.
    std::u16string originalText;
    /// A handler may put another text in its place. None gives up the choice of a suggestion.
    std::optional<std::u16string> text = {};
    /// A handler of a changed text may forbid the list.
    bool isPopupAllowed = false;
    /// A handler of a submitted text may send the focus elsewhere.
    bool canRetainFocus = true;
};

/// A text box with a list of suggestions, which a filter narrows while somebody types. Enter submits a suggestion, or text
/// that is in no list. The focus never leaves the text.
///
/// Template parts, all of them optional: "PART_HeaderContentPresenter", "PART_Popup", "PART_Selector", "PART_TextBox".
/// Visual states: "Disabled", "Focused", "PointerOver", "Normal".
class AutoCompleteBox : public platform::Interactive<platform::Control> {
    CLASS(AutoCompleteBox, platform::Control)
public:
    // Text
    PROPERTY(std::u16string, Text)
    PROPERTY(AutoCompleteBoxInputMode, InputMode)
    PROPERTY(bool, IsReadOnly)
    PROPERTY(bool, CanSelectAllOnUpdate)
    Ref<platform::ICommand> ClearCommand() const;

    // Suggestions
    PROPERTY(Value, ItemsSource)
    PROPERTY(Ref<ui::IDataFilter>, DataFilter)
    PROPERTY(Value, SelectedItem)
    /// The text of an item for the filter and for the text box; empty for the item itself.
    PROPERTY(std::u16string, TextMemberPath)
    READ_ONLY_PROPERTY(bool, HasItems)
    /// What the list shows.
    const Ref<ui::DeferrableObservableCollection<Value>>& FilteredItemsSource() const { return filteredItems; }
    /// What the filter found in an item's text.
    std::vector<ui::StringFilterCapture> GetCapturesForItem(const Value& item) const;
    /// What is filtered by: a subclass may take only a part of the text.
    virtual std::u16string FilterText() const { return Text(); }

    // Popup
    PROPERTY(bool, IsPopupOpen)
    PROPERTY(bool, IsPopupOpenedOnFocus)
    PROPERTY(int, MinCharacterCountToOpenPopup)
    READ_ONLY_PROPERTY(bool, IsKeyboardFocusWithin)

    // Looks
    PROPERTY(Value, Header)
    PROPERTY(Ref<platform::DataTemplate>, HeaderTemplate)
    PROPERTY(std::u16string, DisplayMemberPath)
    PROPERTY(bool, HasClearButton)
    PROPERTY(bool, HasPopupButton)
    READ_ONLY_PROPERTY(bool, IsClearButtonVisible)
    READ_ONLY_PROPERTY(bool, IsPopupButtonVisible)
    PROPERTY(Ref<const platform::Style>, ItemContainerStyle)
    PROPERTY(Ref<platform::StyleSelector>, ItemContainerStyleSelector)
    PROPERTY(Ref<platform::DataTemplate>, ItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ItemTemplateSelector)
    PROPERTY(double, MaxPopupHeight)
    PROPERTY(Value, NoItemsContent)
    PROPERTY(Ref<platform::DataTemplate>, NoItemsContentTemplate)
    PROPERTY(std::u16string, PlaceholderText)
    PROPERTY(platform::TextAlignment, TextAlignment)

    using ArgumentsEvent = Event<AutoCompleteBox&, AutoCompleteBoxEventArgs&>;
    ArgumentsEvent& TextChanged() { return textChanged; }
    ArgumentsEvent& SelectedItemChanged() { return selectedItemChanged; }
    /// Before the item's text is taken over.
    ArgumentsEvent& SuggestionChosen() { return suggestionChosen; }
    ArgumentsEvent& Submitted() { return submitted; }

protected:
    // Each runs before the event's handlers.
    virtual void OnTextChanged(AutoCompleteBoxEventArgs&) {}
    virtual void OnSuggestionChosen(AutoCompleteBoxEventArgs&) {}
    virtual void OnSubmitted(AutoCompleteBoxEventArgs&) {}

    std::u16string ConvertToString(const Value& item) const;

    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    std::u16string CommonState() const override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;

private:
    // Template
    void UpdateButtons();
    void UpdateHeader();

    // Text
    enum class TextOptions { None = 0, AdjustSelection = 1, EnableFilter = 2, All = 3 };
    friend constexpr bool Has(TextOptions set, TextOptions any) {
        return (static_cast<int>(set) & static_cast<int>(any)) != 0;
    }
    /// Every change of the text comes through here.
    void UpdateText(const std::u16string& text, AutoCompleteBoxChangeReason reason, TextOptions options);
    void UpdateTextFromSelectedItem(bool isValidating);
    void TextHasChanged();
    void SelectedItemHasChanged();

    // Filter
    void SetFilterEnabled(bool value);
    void RequestFilter();
    void ApplyFilter();
    void OnDataFilterChanged();
    void OnItemsSourceChanged();

    // Popup and focus
    bool CanOpenPopup() const;
    void OnIsPopupOpenChanged();
    void PlacePopup();
    void OnIsKeyboardFocusWithinChanged();
    void FocusCore();

    // Keys
    void ProcessKeyDown(platform::KeyRoutedEventArgs& arguments);
    bool IsSuggestionListActive() const;
    void SelectNextSuggestion(bool isForward, bool isByPage);
    bool TrySelect(int index);
    bool ChooseSuggestion();
    void Submit(AutoCompleteBoxChangeReason reason, const Value& item, const std::u16string& originalText);

    Ref<platform::FrameworkElement> headerPresenter;
    Ref<platform::Popup> popup;
    Ref<EmbeddedListBox> selector;
    Ref<ui::EmbeddedTextBox> textBox;
    std::vector<Subscription> partEvents;
    Subscription loaded;
    Subscription boxMoved;  // while the popup is open
    Subscription filterChanged;
    Subscription itemsChanged;

    Ref<ui::DeferrableObservableCollection<Value>> filteredItems = Make<ui::DeferrableObservableCollection<Value>>();
    std::u16string appliedFilterText;
    bool isFilterRequested = false;
    bool isSettingText = false;
    bool isEmptyPopupHidden = false;  // and comes back with the items
    Ref<platform::ICommand> clearCommand;

    ArgumentsEvent textChanged;
    ArgumentsEvent selectedItemChanged;
    ArgumentsEvent suggestionChosen;
    ArgumentsEvent submitted;
};

/// Shows the items whose text contains what was typed.
class AutoCompleteBoxStringFilter : public ui::StringFilterBase {
    CLASS(AutoCompleteBoxStringFilter, ui::StringFilterBase)
public:
    ui::DataFilterResult Filter(const base::Value& item, const base::Value& context) const override;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::AutoCompleteBoxInputMode, u"AutoCompleteBoxInputMode", {u"Search", 0}, {u"ComboBox", 1})
