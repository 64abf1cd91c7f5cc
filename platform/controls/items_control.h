#pragma once

#include "platform/controls/item_collection.h"
#include "platform/controls/item_containers.h"
#include "platform/elements/control.h"

#include <string>

namespace veltramond::platform {

class DataTemplate;
class DataTemplateSelector;
class ItemsPanelTemplate;
class ItemsPresenter;
class Panel;
class StyleSelector;

/// Shows any number of items, each in a container of its own. The containers stand in a panel that the template's
/// ItemsPresenter makes; before that there are none.
class ItemsControl : public Control {
    CLASS(ItemsControl, Control)
public:
    ItemsControl();
    ~ItemsControl() override;

    ItemCollection& Items() { return items; }
    const ItemCollection& Items() const { return items; }
    /// A list that is shown in place of Items; changes are followed if it tells of them.
    PROPERTY(Value, ItemsSource)

    PROPERTY(Ref<DataTemplate>, ItemTemplate)
    PROPERTY(Ref<DataTemplateSelector>, ItemTemplateSelector)
    /// Shows a property of each item as text, where there is no template.
    PROPERTY(std::u16string, DisplayMemberPath)
    PROPERTY(Ref<const platform::Style>, ItemContainerStyle)
    PROPERTY(Ref<StyleSelector>, ItemContainerStyleSelector)
    PROPERTY(Ref<ItemsPanelTemplate>, ItemsPanel)
    const Ref<Panel>& ItemsPanelRoot() const { return panel; }

    // Null or -1 for an item that has no container.
    Ref<UIElement> ContainerFromIndex(int index) const { return containers.Find(index); }
    Ref<UIElement> ContainerFromItem(const Value& item) const { return containers.Find(items.IndexOf(item)); }
    int IndexFromContainer(const UIElement& container) const { return containers.IndexOf(container); }
    Value ItemFromContainer(const UIElement& container) const;
    /// The control whose item the element shows, or null.
    static ItemsControl* ItemsControlFromItemContainer(const UIElement& container);

    /// After OnItemsChanged.
    Event<ItemsControl&, const VectorChangedEventArgs&>& ItemsChanged() { return itemsChanged; }

protected:
    const ItemContainers& Containers() const { return containers; }
    /// ItemTemplate, or what DisplayMemberPath stands for; null for neither.
    Ref<DataTemplate> TemplateInForce() const;
    virtual bool IsItemItsOwnContainerOverride(const Value& item) const;
    virtual Ref<UIElement> GetContainerForItemOverride() const;
    /// The container stands in the panel already. Gives it the item, the template and the style.
    virtual void PrepareContainerForItemOverride(UIElement& container, const Value& item);
    virtual void ClearContainerForItemOverride(UIElement& container, const Value& item);
    /// The containers fit the items again.
    virtual void OnItemsChanged(const VectorChangedEventArgs&) {}
    /// For subclasses that keep places of items: the items have changed, and the containers will next.
    virtual void OnItemsMoved(CollectionChange, int /*index*/) {}

private:
    friend class ItemsPresenter;
    friend class VirtualizingPanel;

    void OnItemsSourceChanged() { items.Follow(ItemsSource()); }
    void OnCollectionChanged(CollectionChange kind, int index);
    void OnDisplayMemberPathChanged();
    void OnItemsPanelChanged();

    static ItemsControl* FindAround(const UIElement& element);
    void ShowPanelIn(ItemsPresenter& newPresenter);
    void LeavePanel();
    void UpdateContainers(CollectionChange kind, int index);
    void MakeContainersAgain();
    void MakeContainers();
    Ref<UIElement> MakeContainer(int index);
    void RemoveContainer(int index);
    void RemoveContainers();
    /// Gives the container of a replaced item the new one.
    void PrepareAgain(int index);

    ItemCollection items{[this](CollectionChange kind, int index) { OnCollectionChanged(kind, index); }};
    ItemContainers containers;
    Ref<DataTemplate> textTemplate;  // for DisplayMemberPath
    WeakRef<ItemsPresenter> presenter;
    Ref<Panel> panel;
    bool isVirtualizing = false;
    Event<ItemsControl&, const VectorChangedEventArgs&> itemsChanged;
};

}  // namespace veltramond::platform
