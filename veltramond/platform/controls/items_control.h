#pragma once

#include "veltramond/platform/controls/item_collection.h"
#include "veltramond/platform/controls/item_containers.h"
#include "veltramond/platform/elements/control.h"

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
    int IndexFromContainer(const UIElement& container) const;
    Value ItemFromContainer(const UIElement& container) const;
    /// The control whose item the element shows, or null.
    static ItemsControl* ItemsControlFromItemContainer(const UIElement& container);

    /// After OnItemsChanged; and a reset when a panel or another template has brought all containers at once.
    using ItemsChange = base::CollectionChangedEventArgs;
    Event<ItemsControl&, const ItemsChange&>& ItemsChanged() { return itemsChanged; }

protected:
    void OnPropertyChanged(const PropertyChange& change) override;
    const ItemContainers& Containers() const { return containers; }
    /// ItemTemplate, or what DisplayMemberPath stands for; null for neither.
    Ref<DataTemplate> TemplateInForce() const;
    virtual bool IsItemItsOwnContainerOverride(const Value& item) const;
    virtual Ref<UIElement> GetContainerForItemOverride() const;
    /// The container stands in the panel already. Gives it the item, the template and the style.
    virtual void PrepareContainerForItemOverride(UIElement& container, const Value& item);
    virtual void ClearContainerForItemOverride(UIElement& container, const Value& item);
    /// The containers fit the items again.
    virtual void OnItemsChanged(const ItemsChange&) {}
    /// For subclasses that keep places of items: the items have changed, and the containers will next.
    virtual void OnItemsMoved(const ItemsChange&) {}

private:
    friend class ItemsPresenter;
    friend class VirtualizingPanel;

    void OnItemsSourceChanged() { items.Follow(ItemsSource()); }
    void OnCollectionChanged(const ItemsChange& change);
    void UpdateTextTemplate();
    void OnItemsPanelChanged();

    static ItemsControl* FindAround(const UIElement& element);
    void ShowPanelIn(ItemsPresenter& newPresenter);
    void LeavePanel();

    // Whoever prepares or clears a container may change the items meanwhile.
    void UpdateContainers(const ItemsChange& change);
    void BringContainers();
    void MakeContainersAgain();
    void MakeContainers(int first, int count);
    Ref<UIElement> MakeContainer(int index);
    void Prepare(const Ref<UIElement>& container);
    /// Gives the container of a replaced item the new one.
    void PrepareAgain(int index);
    void RemoveContainer(const UIElement& container);
    void RemoveContainers(const std::vector<ItemContainers::Entry>& entries);
    void OrderPanel();

    ItemCollection items{[this](const ItemsChange& change) { OnCollectionChanged(change); }};
    ItemContainers containers;
    const UIElement* preparing = nullptr;
    Ref<DataTemplate> textTemplate;  // for DisplayMemberPath
    WeakRef<ItemsPresenter> presenter;
    Ref<Panel> panel;
    bool isVirtualizing = false;
    Event<ItemsControl&, const ItemsChange&> itemsChanged;
};

}  // namespace veltramond::platform
