/*
 * Keeps the containers in step with the item list and with the children of the panel. A change of
 * the list arrives in OnCollectionChanged, which first lets subclasses correct their own indexes,
 * then updates the containers and last tells the listeners. Without a panel there are no
 * containers; ShowPanelIn builds the panel and has it filled. An ordinary panel gets a container
 * for every item, while a virtualizing one is only told that the items have changed. Children and
 * entries are added and removed together, so both stand in the order of the items.
 */
#include "platform/controls/items_control.h"

#include "platform/controls/items_presenter.h"
#include "platform/controls/virtualizing_panel.h"
#include "platform/elements/content_control.h"
#include "platform/elements/content_presenter.h"
#include "platform/elements/text_block.h"
#include "platform/markup/data_template.h"
#include "platform/markup/style.h"
#include "platform/properties/binding.h"

namespace veltramond::platform {

DEFINE_PROPERTY(ItemsControl, ItemsSource, nullptr, Affects::Nothing, &ItemsControl::OnItemsSourceChanged)
DEFINE_PROPERTY(ItemsControl, ItemTemplate, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, ItemTemplateSelector, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, DisplayMemberPath, {}, Affects::Nothing, &ItemsControl::OnDisplayMemberPathChanged)
DEFINE_PROPERTY(ItemsControl, ItemContainerStyle, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, ItemContainerStyleSelector, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, ItemsPanel, nullptr, Affects::Nothing, &ItemsControl::OnItemsPanelChanged)

ItemsControl::ItemsControl() = default;

ItemsControl::~ItemsControl() {
    // The panel may be held elsewhere too and would go on pointing to this control.
    LeavePanel();
}

// --- Items

void ItemsControl::OnCollectionChanged(CollectionChange kind, int index) {
    // Before the containers, because preparing one may ask for these indexes, as Selector does
    // with IsSelected.
    OnItemsMoved(kind, index);
    if (panel) UpdateContainers(kind, index);
    VectorChangedEventArgs arguments{kind, static_cast<uint32_t>(index)};
    OnItemsChanged(arguments);
    itemsChanged.Raise(*this, arguments);
}

Value ItemsControl::ItemFromContainer(const UIElement& container) const {
    int index = containers.IndexOf(container);
    return index < 0 ? Value() : items[index];
}

ItemsControl* ItemsControl::FindAround(const UIElement& element) {
    // Also out of a popup, where lists that drop down have their items.
    const auto* place = dynamic_cast<const FrameworkElement*>(&element);
    while (place) {
        // The search starts above the element, so an ItemsControl that is itself an item finds the
        // outer one.
        auto* above = place->VisualParent() ? As<FrameworkElement>(place->VisualParent()) : place->Parent();
        if (auto* owner = As<ItemsControl>(above)) return owner;
        place = above;
    }
    return nullptr;
}

ItemsControl* ItemsControl::ItemsControlFromItemContainer(const UIElement& container) {
    auto* owner = FindAround(container);
    // Only the nearest control is asked. An element deeper inside a container has no index there
    // and gives null.
    return owner && owner->IndexFromContainer(container) >= 0 ? owner : nullptr;
}

// --- Panel

void ItemsControl::ShowPanelIn(ItemsPresenter& newPresenter) {
    auto plan = ItemsPanel();
    if (!plan) return;
    // Must come while panel is still the former one, since the containers are its children. On the
    // first call there are none, so the null panel is not touched.
    RemoveContainers();
    LeavePanel();
    presenter = RefTo(&newPresenter);
    panel = plan->Build();
    auto* virtualizing = As<VirtualizingPanel>(panel.get());
    isVirtualizing = virtualizing != nullptr;
    if (virtualizing) virtualizing->owner = this;
    newPresenter.Show(panel);
    MakeContainers();
}

void ItemsControl::LeavePanel() {
    // The flag is set only together with a panel that is a VirtualizingPanel, so the static cast
    // holds and panel is not null.
    if (isVirtualizing) static_cast<VirtualizingPanel&>(*panel).owner = nullptr;
}

void ItemsControl::OnItemsPanelChanged() {
    if (auto shownIn = presenter.lock()) ShowPanelIn(*shownIn);
}

// --- Containers

void ItemsControl::UpdateContainers(CollectionChange kind, int index) {
    // Looked up by the old numbers, before OnInserted or OnRemoved shifts them.
    auto existing = containers.Find(index);
    switch (kind) {
        case CollectionChange::Reset:
            return MakeContainersAgain();
        case CollectionChange::ItemInserted:
            // Frees the number: with containers 0, 1, 2 and an insertion at 1 they become 0, 2, 3.
            // Otherwise MakeContainer would find the old 1 and return it.
            containers.OnInserted(index);
            break;
        case CollectionChange::ItemRemoved:
            // Taken out first, or the shift would give it the number of the item before it.
            if (existing) RemoveContainer(index);
            containers.OnRemoved(index);
            break;
        case CollectionChange::ItemChanged:
            if (existing) PrepareAgain(index);
            return;
    }
    if (isVirtualizing) {
        static_cast<VirtualizingPanel&>(*panel).OnItemsChanged();
    } else if (kind != CollectionChange::ItemRemoved) {
        MakeContainer(index);
    }
}

void ItemsControl::MakeContainersAgain() {
    if (!panel) return;
    RemoveContainers();
    MakeContainers();
}

void ItemsControl::MakeContainers() {
    if (isVirtualizing) return static_cast<VirtualizingPanel&>(*panel).OnItemsChanged();
    for (int i = 0; i < items.Count(); ++i) MakeContainer(i);
}

Ref<UIElement> ItemsControl::MakeContainer(int index) {
    // At most one container per item: asking again gives the one that is there, without preparing
    // it anew.
    if (auto existing = containers.Find(index)) return existing;
    Value item = items[index];
    auto container = IsItemItsOwnContainerOverride(item) ? item.As<Ref<UIElement>>() : GetContainerForItemOverride();
    // PlaceFor counts containers, not items: with containers for 5 and 7, the one for 6 becomes
    // child 1.
    panel->Children().Insert(containers.PlaceFor(index), container);
    // Recorded before it is prepared, since an override such as Selector's asks for the index of
    // the container.
    containers.Add({index, item, container});
    PrepareContainerForItemOverride(*container, item);
    return container;
}

void ItemsControl::RemoveContainer(int index) {
    // Out of the entries before it is cleared, so that a change made by clearing can't be traced
    // to an item: Selector::OnContainerChanged gets -1 and leaves the selection alone.
    auto entry = containers.Take(index);
    ClearContainerForItemOverride(*entry.container, entry.item);
    panel->Children().Remove(*entry.container);
}

void ItemsControl::RemoveContainers() {
    // TakeAll empties the entries at once, for the same reason as in RemoveContainer, and the loop
    // runs over a list of its own.
    for (const auto& entry : containers.TakeAll()) {
        ClearContainerForItemOverride(*entry.container, entry.item);
        panel->Children().Remove(*entry.container);
    }
}

void ItemsControl::PrepareAgain(int index) {
    auto container = containers.Find(index);
    // A copy, since SetItem overwrites the entry. PlaceFor names the right one because
    // UpdateContainers comes here only when the item has a container.
    Value former = containers.Entries()[containers.PlaceFor(index)].item;
    // An element that is its own container can't take another item, and a new item of that kind
    // brings its own. In both cases the container is exchanged; otherwise it is kept and filled
    // anew.
    if (former.Object() == container || IsItemItsOwnContainerOverride(items[index])) {
        RemoveContainer(index);
        MakeContainer(index);
        return;
    }
    ClearContainerForItemOverride(*container, former);
    containers.SetItem(index, items[index]);
    PrepareContainerForItemOverride(*container, items[index]);
}

bool ItemsControl::IsItemItsOwnContainerOverride(const Value& item) const {
    return As<UIElement>(item.Object()) != nullptr;
}

Ref<UIElement> ItemsControl::GetContainerForItemOverride() const {
    return Make<ContentPresenter>();
}

// --- What a container shows

namespace {

/// The properties of those that show content, whichever class they are of.
struct ContentProperties {
    const DependencyProperty& content;
    const DependencyProperty& contentTemplate;
    const DependencyProperty& selector;

    // A container of another kind yields nothing: it is given no item and no template, only the
    // style.
    static std::optional<ContentProperties> Of(const UIElement& container) {
        if (dynamic_cast<const ContentControl*>(&container)) {
            return ContentProperties{ContentControl::ContentProperty(), ContentControl::ContentTemplateProperty(),
                                     ContentControl::ContentTemplateSelectorProperty()};
        }
        if (dynamic_cast<const ContentPresenter*>(&container)) {
            return ContentProperties{ContentPresenter::ContentProperty(), ContentPresenter::ContentTemplateProperty(),
                                     ContentPresenter::ContentTemplateSelectorProperty()};
        }
        return std::nullopt;
    }
};

bool IsSame(const UIElement& container, const Value& item) {
    return item.Object().get() == &container;
}

}  // namespace

void ItemsControl::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    auto properties = ContentProperties::Of(container);
    if (properties && !IsSame(container, item)) {
        // An item that is an element becomes the content but not the data context.
        if (!As<UIElement>(item.Object())) container.SetValue(DataContextProperty(), item);
        // Set only where there is one, so a template that the container has already is not
        // overwritten with null.
        if (auto chosen = TemplateInForce()) container.SetValue(properties->contentTemplate, chosen);
        if (auto selector = ItemTemplateSelector()) container.SetValue(properties->selector, selector);
        // Comes last, so that the content meets its template and selector.
        container.SetValue(properties->content, item);
    }
    auto containerStyle = ItemContainerStyle();
    // A selector decides alone: if it gives null, ItemContainerStyle is not used in its place.
    if (auto selector = ItemContainerStyleSelector()) containerStyle = selector->SelectStyle(item, container);
    // What somebody has styled already keeps its looks.
    bool isStyled = container.ReadLocalValue(StyleProperty()) != DependencyProperty::UnsetValue();
    if (containerStyle && !isStyled) container.SetValue(StyleProperty(), containerStyle);
}

void ItemsControl::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    auto properties = ContentProperties::Of(container);
    // A container that is the item itself was given no content here, so there is none to take
    // back. For the others, the template and the style stay.
    if (!properties || IsSame(container, item)) return;
    container.ClearValue(properties->content);
    container.ClearValue(DataContextProperty());
}

Ref<DataTemplate> ItemsControl::TemplateInForce() const {
    auto given = ItemTemplate();
    return given ? given : textTemplate;
}

void ItemsControl::OnDisplayMemberPathChanged() {
    auto path = DisplayMemberPath();
    textTemplate = nullptr;
    if (!path.empty()) {
        // The binding is made once, with the template, and shared by all text blocks that the
        // template builds.
        textTemplate = Make<DataTemplate>([binding = Make<Binding>(Binding::Settings{.path = PropertyPath(path)})] {
            auto text = Make<TextBlock>();
            text->SetBinding(TextBlock::TextProperty(), binding);
            return text;
        });
    }
    MakeContainersAgain();
}

}  // namespace veltramond::platform
