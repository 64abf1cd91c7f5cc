#pragma once

#include "veltramond/platform/controls/selector.h"
#include "veltramond/platform/input/virtual_key.h"

namespace veltramond::platform {

class ListBox;

enum class SelectionMode { Single = 0, Multiple = 1, Extended = 2 };

/// What is selected, as a list that can be changed.
class SelectedItemCollection : public Object, public IItemCollection {
    CLASS(SelectedItemCollection, Object)
public:
    explicit SelectedItemCollection(ListBox& owner) : owner(owner) {}

    int Count() const override;
    Value ItemAt(int index) const override;
    bool Contains(const Value& item) const;
    void Add(const Value& item) { AddItem(item); }
    void AddItem(const Value& item) override;
    void Remove(const Value& item);
    void Clear();

private:
    ListBox& owner;
};

/// The container of an item in a list box.
class ListBoxItem : public SelectorItem {
    CLASS(ListBoxItem, SelectorItem)
protected:
    void OnPointerPressed(PointerRoutedEventArgs& arguments) override;
};

/// A list to select from. Single: one item. Multiple: each press adds or takes one. Extended: like Single, but Control adds
/// one and Shift a whole range.
class ListBox : public Selector {
    CLASS(ListBox, Selector)
public:
    PROPERTY(platform::SelectionMode, SelectionMode)
    bool IsSingleSelection() const override { return SelectionMode() == SelectionMode::Single; }
    SelectedItemCollection& SelectedItems() { return selectedItems; }
    void SelectAll();

protected:
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<UIElement> GetContainerForItemOverride() const override { return Make<ListBoxItem>(); }
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;
    void OnItemsMoved(const ItemsChange& change) override;

private:
    friend class ListBoxItem;
    friend class SelectedItemCollection;

    /// The user has gone to an item with the pointer or the keys.
    void Choose(int index, VirtualKeyModifiers modifiers);
    void SelectRange(int index);
    bool MoveFocus(int index, VirtualKeyModifiers modifiers);
    int RowsPerPage() const;

    SelectedItemCollection selectedItems{*this};
    int anchor = 0;  // where a range begins
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::SelectionMode, u"SelectionMode", {u"Single", 0}, {u"Multiple", 1}, {u"Extended", 2})
