#pragma once

#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/controls/selector_item.h"

#include <functional>
#include <string>
#include <vector>

namespace veltramond::platform {

class ScrollViewer;

struct SelectionChangedEventArgs {
    std::vector<Value> addedItems;
    std::vector<Value> removedItems;
};

/// An items control of which some items can be selected. The event comes inside the call that changes the selection, when
/// all properties tell of it.
class Selector : public ItemsControl {
    CLASS(Selector, ItemsControl)
public:
    // The first selected item, in three ways. What is set here and is not among the items, or not yet, stays until it is or
    // somebody selects something else. In markup, a bound ItemsSource stands before them: else the choice is lost with the
    // next record.
    /// -1 for none.
    PROPERTY(int, SelectedIndex)
    PROPERTY(Value, SelectedItem)
    /// What SelectedValuePath finds in the selected item: the item itself when it is empty.
    PROPERTY(Value, SelectedValue)
    PROPERTY(std::u16string, SelectedValuePath)

    bool IsSelected(int index) const;
    /// In the order of the items.
    std::vector<int> SelectedIndexes() const;
    /// Whether selecting an item ends the selection of the others.
    virtual bool IsSingleSelection() const { return true; }

    /// Scrolls as little as possible.
    void ScrollIntoView(const Value& item) { ScrollIntoView(Items().IndexOf(item)); }
    void ScrollIntoView(int index);

    Event<Selector&, const SelectionChangedEventArgs&>& SelectionChanged() { return selectionChanged; }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    virtual void OnSelectionChanged(const SelectionChangedEventArgs&) {}

    /// Replaces the whole selection: every change comes through here.
    void Select(std::vector<int> indexes);
    void SetSelected(int index, bool isSelected);
    int SelectedCount() const { return static_cast<int>(selected.size()); }
    /// The items that are selected, by their place among these.
    const Value& SelectedAt(int place) const { return selected[place].item; }
    /// From one item to another, or to the nearest that can be chosen: further on, or else on the way there. Answers whether
    /// any could.
    bool GoTowards(int from, int target, const std::function<bool(int)>& choose) const;
    /// The item that has the focus, or else the selected one.
    int FocusedIndex() const;
    /// The scroll viewer around the items, or null.
    ScrollViewer* Viewer() const;
    /// Whether it counts rows and not pixels.
    bool ScrollsByRow() const;

    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    void PrepareContainerForItemOverride(UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(UIElement& container, const Value& item) override;
    void OnItemsMoved(const ItemsChange& change) override;
    void OnItemsChanged(const ItemsChange& change) override;

private:
    friend class SelectorItem;

    struct Selected {
        int index;
        Value item;
    };

    void OnSelectedIndexChanged();
    void OnSelectedItemChanged();
    void OnSelectedValueChanged();
    void OnContainerChanged(const SelectorItem& container);

    /// What the three properties tell.
    struct Choice {
        int index = -1;
        Value item;
        Value value;
    };

    /// The first selected item, or none.
    Choice ChoiceMade() const;
    Choice ChoiceOfItem(const Value& item) const;
    Choice ChoiceOfValue(const Value& value) const;
    /// What was asked for may not be among the items, or not yet: then nothing is selected, and the properties keep it.
    void SelectOnly(const Choice& asked);
    void Replace(std::vector<Selected> next, const Choice& asked);
    void Tell(const SelectionChangedEventArgs& change, const Choice& shown);
    /// When the row with the focus is gone, the one in its place gets it: keys go on from there.
    void KeepFocus();
    /// In a list that has told of a reset.
    void FindSelectedAgain();

    void UpdateProperties(const Choice& shown);
    void OnSelectedValuePathChanged();
    void UpdateContainers();
    void SelectWhatWaits();
    Value ValueOf(const Value& item) const;
    int FindValue(const Value& value) const;

    std::vector<Selected> selected;  // in the order of the items
    const UIElement* clearing = nullptr;
    int focusedPlace = -1;  // while the items change
    platform::FocusState formerFocus = platform::FocusState::Unfocused;
    Choice choice;
    // By a change of the items, until the event tells.
    SelectionChangedEventArgs untold;
    Event<Selector&, const SelectionChangedEventArgs&> selectionChanged;
};

}  // namespace veltramond::platform
