/*
 * Turns the items of two lists, one for tools and one for documents, into docking windows. A new
 * source rebuilds the windows of its kind, while a list that reports its changes has them applied
 * step by step in OnItemsChanged. Generated(kind).windows has to keep the order of the items,
 * because both are matched by index. For a window that changes its dock site there is a way back:
 * its item is taken out of one list and added to another, and pendingAddContainer hands the window
 * to the change handler, so that no second one is made.
 */
#include "veltramond/base/temporarily.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/serialization/layout_nodes.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/owned_collection.h"

#include <algorithm>

namespace veltramond::docking {

using platform::Affects;
using ItemKind = DockingWindowItemKind;

// Both sources share one handler, which finds out the kind from the property that changed.
// Templates and styles are applied while a window is being made, so a change to one of them calls
// for a rebuild.
DEFINE_PROPERTY(DockSite, ToolItemsSource, nullptr, Affects::Nothing, &DockSite::OnItemsSourceChanged)
DEFINE_PROPERTY(DockSite, ToolItemTemplate, nullptr, Affects::Nothing, &DockSite::RebuildToolContainers)
DEFINE_PROPERTY(DockSite, ToolItemTemplateSelector, nullptr, Affects::Nothing, &DockSite::RebuildToolContainers)
DEFINE_PROPERTY(DockSite, ToolItemContainerStyle, nullptr, Affects::Nothing, &DockSite::RebuildToolContainers)
DEFINE_PROPERTY(DockSite, ToolItemContainerStyleSelector, nullptr, Affects::Nothing, &DockSite::RebuildToolContainers)
DEFINE_PROPERTY(DockSite, DocumentItemsSource, nullptr, Affects::Nothing, &DockSite::OnItemsSourceChanged)
DEFINE_PROPERTY(DockSite, DocumentItemTemplate, nullptr, Affects::Nothing, &DockSite::RebuildDocumentContainers)
DEFINE_PROPERTY(DockSite, DocumentItemTemplateSelector, nullptr, Affects::Nothing, &DockSite::RebuildDocumentContainers)
DEFINE_PROPERTY(DockSite, DocumentItemContainerStyle, nullptr, Affects::Nothing, &DockSite::RebuildDocumentContainers)
DEFINE_PROPERTY(DockSite, DocumentItemContainerStyleSelector, nullptr, Affects::Nothing,
                &DockSite::RebuildDocumentContainers)
DEFINE_PROPERTY(DockSite, CanUpdateItemsSourceOnUnregister, true)

Value DockSite::ItemsSource(ItemKind kind) const {
    return kind == ItemKind::Tool ? ToolItemsSource() : DocumentItemsSource();
}

void DockSite::OnItemsSourceChanged(const platform::PropertyChange& change) {
    // Whatever is not the tool source counts as documents, so no third property can share this
    // handler as it stands.
    auto kind = &change.property == &ToolItemsSourceProperty() ? ItemKind::Tool : ItemKind::Document;
    auto& generated = Generated(kind);
    // Ended first, or changes in the former list would go on altering the windows of the new one.
    generated.source.End();
    // A source that does not report changes is read once by the rebuild below, and what happens to
    // it later goes unnoticed.
    if (auto* source = dynamic_cast<base::INotifyCollectionChanged*>(change.newValue.Object().get())) {
        generated.source = source->CollectionChanged().Follow(
            [this, kind](const base::CollectionChangedEventArgs& items) { OnItemsChanged(kind, items); });
    }
    RebuildContainers(kind);
    if (kind == ItemKind::Tool) {
        // Called after the rebuild, when the windows for the new source are already there.
        OnToolItemsSourceChanged(change.oldValue, change.newValue);
    } else {
        OnDocumentItemsSourceChanged(change.oldValue, change.newValue);
    }
}

// --- From items to windows

/// A window that stands in the list itself was given no data for it: what it inherits is no item.
static Value ItemOf(const Ref<DockingWindow>& container) {
    const auto& data = platform::FrameworkElement::DataContextProperty();
    bool hasData = container->ReadLocalValue(data) != platform::DependencyProperty::UnsetValue();
    return hasData ? container->DataContext() : Value(container);
}

void DockSite::RebuildContainers(ItemKind kind) {
    // Copied out before anything is destroyed, since code that runs while windows go may change
    // the list.
    std::vector<Value> items;
    // A source that is no IReadOnlyList yields no items, so the former windows go and no new ones
    // come.
    if (auto* list = dynamic_cast<const base::IReadOnlyList*>(ItemsSource(kind).Object().get())) {
        for (int i = 0; i < list->Count(); ++i) items.push_back(list->ItemAt(i));
    }
    // Compared again at the end, so the rebuild reports a change of primary document once, and not
    // at all if the same one is still primary.
    auto formerDocument = PrimaryDocument();
    Ref<DockingWindow> toActivate;
    {
        base::Temporarily rebuilding(isRebuildingContainers, true);
        // The record is emptied before the first window is destroyed, so code reached from there
        // does not find windows that are about to go.
        for (const auto& container : std::exchange(Generated(kind).windows, {})) {
            DestroyContainer(container, ItemOf(container), kind);
        }
        for (const auto& item : items) {
            auto container = MakeContainer(item, kind, nullptr);
            Generated(kind).windows.push_back(container);
            container->SetDockSite(RefTo(this));
            // Activation waits until the windows are complete. If several of them claim to be
            // active, the last one in the list wins.
            if (container->IsActive() && container != ActiveWindow()) toActivate = container;
        }
    }
    if (PrimaryDocument() != formerDocument) PrimaryDocumentHasChanged();
    if (toActivate) toActivate->Activate();
}

void DockSite::OnItemsChanged(ItemKind kind, const base::CollectionChangedEventArgs& change) {
    using enum base::CollectionChange;
    auto& windows = Generated(kind).windows;
    auto has = [&](int index) { return index >= 0 && index < static_cast<int>(windows.size()); };
    switch (change.action) {
        case Add:
            // A window goes to the reported index, or to the end if none stands there: with 3
            // windows, index 3 appends. It is recorded before SetDockSite, so code reached from
            // that call finds it in its place.
            for (int index = change.newStartingIndex; const auto& item : change.newItems) {
                // While TryAddItemToItemsSource runs, this is the window that brought the item
                // along, and it is used again; otherwise it is null and a window is made.
                auto container = MakeContainer(item, kind, pendingAddContainer);
                windows.insert(has(index) ? windows.begin() + index : windows.end(), container);
                container->SetDockSite(RefTo(this));
                ++index;
            }
            break;
        case Remove:
            for (const auto& item : change.oldItems) {
                // The index stays the same for each item, because the rest move up: in A, B, C, D,
                // removing two from index 1 takes B and then C.
                if (!has(change.oldStartingIndex)) break;
                auto container = windows[change.oldStartingIndex];
                windows.erase(windows.begin() + change.oldStartingIndex);
                DestroyContainer(container, item, kind);
            }
            break;
        case Replace:
            for (size_t i = 0; i < std::min(change.oldItems.size(), change.newItems.size()); ++i) {
                int index = change.newStartingIndex + static_cast<int>(i);
                if (!has(index)) break;
                auto container = MakeContainer(change.newItems[i], kind, nullptr);
                // The new window takes the slot in the same step that gives up the old one, so the
                // other indices do not shift.
                DestroyContainer(std::exchange(windows[index], container), change.oldItems[i], kind);
                container->SetDockSite(RefTo(this));
            }
            break;
        case Move:
            if (change.newItems.size() > 1) throw base::NotSupportedException(u"Items move one by one.");
            if (!has(change.oldStartingIndex) || !has(change.newStartingIndex)) break;
            {
                // Only the record is reordered; the window stays where it is docked. The new index
                // counts after the removal: moving 0 to 2 in A, B, C leaves B, C and then gives B,
                // C, A.
                auto container = windows[change.oldStartingIndex];
                windows.erase(windows.begin() + change.oldStartingIndex);
                windows.insert(windows.begin() + change.newStartingIndex, container);
            }
            break;
        case Reset:
            // A reset does not say what has changed, so the whole list is read again.
            RebuildContainers(kind);
            break;
    }
}

// An item that is itself a window of the right kind is used directly, even if a container was
// passed in. A window of the other kind is treated like plain data and gets a window around it.
Ref<DockingWindow> DockSite::MakeContainer(const Value& item, ItemKind kind, Ref<DockingWindow> container) {
    auto own = base::As<DockingWindow>(item.Object());
    if (own && IsItemItsOwnContainerOverride(item, kind)) {
        own->SetIsContainerForItem(true);
        container = own;
    } else {
        if (!container) container = GetContainerForItemOverride(kind);
        container->SetDataContext(item);
    }
    PrepareContainerForItemOverride(*container, item, kind);
    return container;
}

void DockSite::DestroyContainer(const Ref<DockingWindow>& container, const Value& item, ItemKind kind) {
    // It may have gone to another dock site meanwhile.
    if (container->GetDockSite() == this) container->Destroy();
    // Runs even if the window now belongs elsewhere, because the style and templates it was given
    // as a container have to come off in that case too.
    ClearContainerForItemOverride(*container, item, kind);
}

/// Only what wants to be seen: the others wait for somebody to open them.
void DockSite::OpenContainerIfWanted(const Ref<DockingWindow>& window) {
    if (!window->IsContainerForItem() || window->IsCurrentlyOpen() || window->GetDockSite() != this) return;
    // A stored layout overrides the window's own open state, so it has to be applied before the
    // test below. An active window is opened all the same.
    if (auto data = GetLazyLayoutData(*window)) window->SetIsOpenWithoutLayoutUpdate(data->isOpen);
    if (window->IsOpen() || window->IsActive()) window->Open();
}

// --- How a window is made

bool DockSite::IsItemItsOwnContainerOverride(const Value& item, ItemKind kind) const {
    if (kind == ItemKind::Tool) return base::As<ToolWindow>(item.Object()) != nullptr;
    return base::As<DocumentWindow>(item.Object()) != nullptr;
}

Ref<DockingWindow> DockSite::GetContainerForItemOverride(ItemKind kind) {
    if (kind == ItemKind::Tool) return Make<ToolWindow>(true);
    return Make<DocumentWindow>(true);
}

void DockSite::PrepareContainerForItemOverride(DockingWindow& container, const Value& item, ItemKind kind) {
    bool isTool = kind == ItemKind::Tool;
    auto selector = isTool ? ToolItemTemplateSelector() : DocumentItemTemplateSelector();
    // For templates the selector is asked first, and the fixed template steps in if it chooses
    // none. For styles, ApplyContainerStyle does it the other way round.
    auto chosen = selector ? selector->SelectTemplate(item, container) : nullptr;
    if (!chosen) chosen = isTool ? ToolItemTemplate() : DocumentItemTemplate();
    // Done before the return below, so that windows which are their own items get the container
    // style as well.
    ApplyContainerStyle(item, container, isTool ? ToolItemContainerStyleSelector() : DocumentItemContainerStyleSelector(),
                        isTool ? ToolItemContainerStyle() : DocumentItemContainerStyle());
    // A window that is the item itself brings its own content.
    if (item.Object().get() == &container) return;
    container.SetContentTemplate(chosen);
    container.SetContent(item);
}

void DockSite::ApplyContainerStyle(const Value& item, DockingWindow& container, const Ref<platform::StyleSelector>& selector,
                                   Ref<const platform::Style> style) {
    if (!style && selector) style = selector->SelectStyle(item, container);
    // A local style that was not set as a container style belongs to the window and is kept.
    // IsContainerStyleSet marks the other sort, which may be replaced, or cleared if no style is
    // found now.
    bool isStyled = container.ReadLocalValue(StyleProperty()) != platform::DependencyProperty::UnsetValue();
    if (isStyled && !container.IsContainerStyleSet()) return;
    container.SetIsContainerStyleSet(style != nullptr);
    if (style) {
        container.SetStyle(style);
    } else {
        container.ClearValue(StyleProperty());
    }
}

void DockSite::ClearContainerForItemOverride(DockingWindow& container, const Value& item, ItemKind) {
    // Only a container style is taken back; one that the window brought itself stays.
    if (container.IsContainerStyleSet()) container.ClearValue(StyleProperty());
    container.SetIsContainerStyleSet(false);
    if (item.Object().get() == &container) return;
    container.SetContentTemplateSelector(nullptr);
    container.SetContentTemplate(nullptr);
    container.SetContent(item);
}

// --- From windows to items: a window takes its item along to another dock site

static std::optional<ItemKind> KindOf(const DockingWindow& window) {
    if (dynamic_cast<const ToolWindow*>(&window)) return ItemKind::Tool;
    if (dynamic_cast<const DocumentWindow*>(&window)) return ItemKind::Document;
    // With neither kind there is no list to look in, and both methods below return false.
    return std::nullopt;
}

bool DockSite::TryRemoveItemFromItemsSource(const Ref<DockingWindow>& container) {
    auto kind = KindOf(*container);
    auto list = kind ? base::As<base::IList>(ItemsSource(*kind).Object()) : nullptr;
    if (!list) return false;
    // They stand in the order of their items. One that is not among them any more has lost its item already.
    auto& windows = Generated(*kind).windows;
    // A window that is not found gets the size of the record as its index, so the comparison below
    // catches it together with a list shorter than the record. The item at that index must also be
    // the window's own, or a list that has drifted apart would lose the wrong one.
    int index = static_cast<int>(std::ranges::find(windows, container) - windows.begin());
    if (index >= std::min(static_cast<int>(windows.size()), list->Count()) || list->ItemAt(index) != ItemOf(container))
        return false;
    // If the list reports this, OnItemsChanged drops the window and DestroyContainer destroys it,
    // unless it already belongs to another dock site.
    list->RemoveAt(index);
    // Some lists tell nobody.
    std::erase(windows, container);
    return true;
}

bool DockSite::TryAddItemToItemsSource(const Ref<DockingWindow>& container) {
    auto kind = KindOf(*container);
    auto source = kind ? ItemsSource(*kind).Object() : nullptr;
    // Has to be in place before the item is added, because a list that reports at once reaches
    // OnItemsChanged during the call. The former value comes back on every way out, an exception
    // included.
    base::Temporarily pending(pendingAddContainer, container);
    if (auto* items = dynamic_cast<platform::IItemCollection*>(source.get())) {
        items->AddItem(ItemOf(container));
        return true;
    }
    auto* list = dynamic_cast<base::IList*>(source.get());
    if (!list) return false;
    try {
        list->InsertValue(list->Count(), ItemOf(container));
        return true;
    } catch (const base::InvalidCastException&) {
        return false;  // it holds other things
    }
}

// --- From items to their windows

template <class Window, class Windows>
static Ref<Window> FindContainer(const Windows& windows, const Value& item) {
    if (item.IsNull()) return nullptr;
    // A window of the wanted type counts as its own container and is returned without a search,
    // whether or not it is in the given windows.
    if (auto own = base::As<Window>(item.Object())) return own;
    // Windows that do not stand for an item are passed over, as their data may equal the item by
    // chance.
    auto isOf = [&](const auto& window) { return window->IsContainerForItem() && ItemOf(window) == item; };
    auto found = std::ranges::find_if(windows, isOf);
    return found == windows.end() ? nullptr : *found;
}

Ref<ToolWindow> DockSite::ContainerFromToolItem(const Value& item) const {
    return FindContainer<ToolWindow>(toolWindows, item);
}

Ref<DocumentWindow> DockSite::ContainerFromDocumentItem(const Value& item) const {
    return FindContainer<DocumentWindow>(documentWindows, item);
}

Ref<DockingWindow> DockSite::ContainerFromItem(const Value& item) const {
    // Documents are asked first, so an item that is in both lists leads to its document window.
    if (auto document = ContainerFromDocumentItem(item)) return document;
    return ContainerFromToolItem(item);
}

}  // namespace veltramond::docking
