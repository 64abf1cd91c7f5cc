#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/controls/list_box.h"

namespace veltramond::editboxes {

class AutoCompleteBox;

class EmbeddedListBoxItem : public platform::ListBoxItem {
    CLASS(EmbeddedListBoxItem, platform::ListBoxItem)
protected:
    void OnTapped(platform::TappedRoutedEventArgs& arguments) override;
};

/// The list inside a larger control. With an auto-complete box as its Tag, directly or through a weak reference, it marks
/// what was found in each item and selects the first one by itself.
class EmbeddedListBox : public platform::ListBox {
    CLASS(EmbeddedListBox, platform::ListBox)
public:
    Event<EmbeddedListBox&, std::nullptr_t>& SelectedItemTapped() { return selectedItemTapped; }

    /// What can be seen of the list, in items.
    struct Page {
        int size = 1;
        int first = 0;
        int last = 0;
    };
    Page VisiblePage() const;

protected:
    void OnConstructed() override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override { return Make<EmbeddedListBoxItem>(); }
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;

private:
    friend class EmbeddedListBoxItem;

    Ref<AutoCompleteBox> Box() const;

    Event<EmbeddedListBox&, std::nullptr_t> selectedItemTapped;
    Subscription loaded;
};

}  // namespace veltramond::editboxes
