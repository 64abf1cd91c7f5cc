/*
 * Shows each item through a container element in a panel. A change of the items first updates the
 * containers, then reaches the subclass hook and the listeners. An ordinary panel gets a container
 * for every item, while a virtualizing one is told of changes and left to bring its own. The
 * entries in containers and the children of the panel stand in the same order, so a place in one
 * is a place in the other. Preparing and clearing a container run guarded, as they can call
 * foreign code.
 */
#include "veltramond/platform/controls/items_control.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/platform/controls/items_presenter.h"
#include "veltramond/platform/controls/virtualizing_panel.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(ItemsControl, ItemsSource, nullptr, Affects::Nothing, &ItemsControl::OnItemsSourceChanged)
DEFINE_PROPERTY(ItemsControl, ItemTemplate, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, ItemTemplateSelector, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, DisplayMemberPath, {}, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, ItemContainerStyle, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, ItemContainerStyleSelector, nullptr, Affects::Nothing, &ItemsControl::MakeContainersAgain)
DEFINE_PROPERTY(ItemsControl, ItemsPanel, nullptr, Affects::Nothing, &ItemsControl::OnItemsPanelChanged)

ItemsControl::ItemsControl() = default;

ItemsControl::~ItemsControl() {
    LeavePanel();
}

// --- Items

void ItemsControl::OnCollectionChanged(const ItemsChange& change) {
    OnItemsMoved(change);
    // Without a panel there is nothing to update: ShowPanelIn makes the containers once there is
    // one.
    if (panel) UpdateContainers(change);
    OnItemsChanged(change);
    itemsChanged.Raise(*this, change);
}

int ItemsControl::IndexFromContainer(const UIElement& container) const {
    const auto* entry = containers.Find(container);
    return entry ? entry->index : -1;
}

Value ItemsControl::ItemFromContainer(const UIElement& container) const {
    // The item that the container was prepared for, which can differ from the one now at that
    // index while a change is under way.
    const auto* entry = containers.Find(container);
    return entry ? entry->item : Value();
}

// The search starts above the element, so an items control passed in here is not its own answer.
ItemsControl* ItemsControl::FindAround(const UIElement& element) {
    // Also out of a popup, where lists that drop down have their items.
    const auto* place = dynamic_cast<const FrameworkElement*>(&element);
    while (place) {
        auto* above = place->VisualParent() ? As<FrameworkElement>(place->VisualParent()) : place->Parent();
        if (auto* owner = As<ItemsControl>(above)) return owner;
        place = above;
    }
    return nullptr;
}

ItemsControl* ItemsControl::ItemsControlFromItemContainer(const UIElement& container) {
    auto* owner = FindAround(container);
    // The nearest items control may merely surround the element. For something deeper inside a
    // container, or in the control's template, the answer is null.
    return owner && owner->IndexFromContainer(container) >= 0 ? owner : nullptr;
}

// --- Panel

void ItemsControl::ShowPanelIn(ItemsPresenter& newPresenter) {
    auto plan = ItemsPanel();
    if (!plan) return;
    // The containers have to leave while panel still means the old one, because RemoveContainers
    // takes them out of its children.
    RemoveContainers(containers.TakeAll());
    LeavePanel();
    presenter = RefTo(&newPresenter);
    panel = plan->Build();
    auto* virtualizing = As<VirtualizingPanel>(panel.get());
    isVirtualizing = virtualizing != nullptr;
    if (virtualizing) virtualizing->owner = this;
    newPresenter.Show(panel);
    BringContainers();
}

void ItemsControl::LeavePanel() {
    // Somebody else may still hold the panel, so it must not go on pointing to a control that has
    // left it or is being destroyed.
    if (isVirtualizing) static_cast<VirtualizingPanel&>(*panel).owner = nullptr;
}

void ItemsControl::OnItemsPanelChanged() {
    if (auto shownIn = presenter.lock()) ShowPanelIn(*shownIn);
}

// --- Containers

void ItemsControl::UpdateContainers(const ItemsChange& change) {
    using Action = base::CollectionChange;
    int added = static_cast<int>(change.newItems.size());
    if (change.action == Action::Reset) {
        RemoveContainers(containers.TakeAll());
        return MakeContainers(0, items.Count());
    }
    // As many new items as old ones keep their containers, which are prepared again one by one. A
    // replacement of unequal size goes on below as a removal and an insertion.
    if (change.action == Action::Replace && change.newItems.size() == change.oldItems.size()) {
        for (int i = 0; i < added; ++i) PrepareAgain(change.newStartingIndex + i);
        return;
    }
    // The remaining containers get their new indices before others are made. Otherwise
    // MakeContainer would find a stale one at the index and make none.
    RemoveContainers(containers.Follow(change));
    if (change.action == Action::Move) OrderPanel();
    // A moved item has kept its container, so none is to be made; the call still tells a
    // virtualizing panel of the change.
    MakeContainers(change.newStartingIndex, change.action == Action::Move ? 0 : added);
}

void ItemsControl::BringContainers() {
    MakeContainers(0, items.Count());
    // The list is the same, but its containers are new ones, and listeners that look at containers
    // learn of it this way.
    if (!isVirtualizing && items.Count() > 0) itemsChanged.Raise(*this, {});
}

// Preparing the old containers again would not be enough: clearing leaves their template and
// selectors set, and a container that has a style keeps it.
void ItemsControl::MakeContainersAgain() {
    if (!panel) return;
    RemoveContainers(containers.TakeAll());
    BringContainers();
}

void ItemsControl::MakeContainers(int first, int count) {
    if (isVirtualizing) return static_cast<VirtualizingPanel&>(*panel).OnItemsChanged();
    // The count is read anew for each item, because preparing one can run code that changes the
    // list.
    for (int i = first; i < std::min(first + count, items.Count()); ++i) MakeContainer(i);
    auto isComplete = [&] { return static_cast<int>(containers.Entries().size()) >= items.Count(); };
    // Fills gaps that are left when the list changed during the first loop. With 5 items and 4
    // containers it starts at 0, passes over those that exist and stops once the fifth is made.
    for (int i = 0; !isComplete() && i < items.Count(); ++i) MakeContainer(i);
}

Ref<UIElement> ItemsControl::MakeContainer(int index) {
    if (auto existing = containers.Find(index)) return existing;
    Value item = items[index];
    auto container = IsItemItsOwnContainerOverride(item) ? item.As<Ref<UIElement>>() : GetContainerForItemOverride();
    // The entry comes first, since its place among the entries is where the container belongs
    // among the children.
    int place = containers.Add({index, item, container});
    try {
        panel->Children().Insert(place, container);
    } catch (...) {
        // Without this the item would count as having a container that the panel does not show.
        containers.Take(*container);  // somebody else holds the element
        throw;
    }
    Prepare(container);
    return container;
}

void ItemsControl::Prepare(const Ref<UIElement>& container) {
    // Repeats until the container has been prepared for the item that its entry names. If the item
    // is replaced during preparation, PrepareAgain merely records the new one, and this loop
    // clears the old item and goes round again. It also ends when the container was removed
    // meanwhile. The entry is looked up afresh after foreign code has run, because the earlier
    // pointer may no longer be valid.
    while (const auto* entry = containers.Find(*container)) {
        Value item = entry->item;
        {
            base::Temporarily preparingThis(preparing, container.get());
            // An item whose template fails is missing, and the others are there.
            Application::Current().Guard(u"An item", [&] { PrepareContainerForItemOverride(*container, item); });
        }
        // A placeholder may have become the real item meanwhile.
        entry = containers.Find(*container);
        if (!entry || entry->item == item) return;
        Application::Current().Guard(u"An item", [&] { ClearContainerForItemOverride(*container, item); });
    }
}

void ItemsControl::PrepareAgain(int index) {
    auto container = containers.Find(index);
    if (!container) return;
    Value former = ItemFromContainer(*container);
    // An element that is its own container cannot show another item, and a new item that is an
    // element brings its own container. In both cases the container itself is exchanged.
    if (former.Object() == container || IsItemItsOwnContainerOverride(items[index])) {
        RemoveContainer(*container);
        MakeContainer(index);
        return;
    }
    // While this container is being prepared, the loop in Prepare does the clearing and preparing
    // after the new item is recorded. Doing it here as well would nest one preparation in another.
    if (preparing != container.get()) {
        Application::Current().Guard(u"An item", [&] { ClearContainerForItemOverride(*container, former); });
    }
    containers.SetItem(*container, items[index]);
    if (preparing != container.get()) Prepare(container);
}

void ItemsControl::RemoveContainer(const UIElement& container) {
    // The copied entry keeps the container alive until it has left the panel.
    if (auto entry = containers.Take(container)) RemoveContainers({*entry});
}

// Expects entries that have been taken out of containers already, so code that runs while they
// leave no longer finds them there.
void ItemsControl::RemoveContainers(const std::vector<ItemContainers::Entry>& entries) {
    for (const auto& entry : entries) {
        // Whoever loses the focus in there may want to store the item's data.
        if (auto* shownIn = entry.container->View()) shownIn->Focus().Leave(*entry.container);
        // It leaves even if its template fails once more, for no item.
        Application::Current().Guard(u"An item", [&] { ClearContainerForItemOverride(*entry.container, entry.item); });
        panel->Children().Remove(*entry.container);
    }
}

void ItemsControl::OrderPanel() {
    auto children = panel->Children();
    for (int place = 0; const auto& entry : containers.Entries()) {
        // The children before this place are right already, so each container comes from further
        // back. For A B C to become B C A, B moves to 0, giving B A C, then C moves to 1, and A is
        // in place.
        if (children[place] != entry.container) children.Move(children.IndexOf(*entry.container), place);
        ++place;
    }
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

    // Both classes have these three properties, but each has its own, so the type of the container
    // decides which ones to set. Another kind of element gets none of them, though it can still
    // get a style.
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
    // An element that is its own container brings its content along; setting the item as content
    // would put it inside itself.
    if (properties && !IsSame(container, item)) {
        container.SetValue(DataContextProperty(), item);
        if (auto chosen = TemplateInForce()) container.SetValue(properties->contentTemplate, chosen);
        if (auto selector = ItemTemplateSelector()) container.SetValue(properties->selector, selector);
        // Set last, so the data context and the template are in place when the content arrives.
        container.SetValue(properties->content, item);
    }
    auto containerStyle = ItemContainerStyle();
    // A selector has the last word: even when it answers null, ItemContainerStyle is not used
    // instead.
    if (auto selector = ItemContainerStyleSelector()) containerStyle = selector->SelectStyle(item, container);
    // What somebody has styled already keeps its looks.
    bool isStyled = container.ReadLocalValue(StyleProperty()) != DependencyProperty::UnsetValue();
    if (containerStyle && !isStyled) container.SetValue(StyleProperty(), containerStyle);
}

void ItemsControl::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    auto properties = ContentProperties::Of(container);
    if (!properties || IsSame(container, item)) return;
    container.ClearValue(properties->content);
    container.ClearValue(DataContextProperty());
}

Ref<DataTemplate> ItemsControl::TemplateInForce() const {
    // A template that was given wins over the one made from DisplayMemberPath.
    auto given = ItemTemplate();
    return given ? given : textTemplate;
}

void ItemsControl::OnPropertyChanged(const PropertyChange& change) {
    Control::OnPropertyChanged(change);
    if (change.property == DisplayMemberPathProperty()) UpdateTextTemplate();
}

void ItemsControl::UpdateTextTemplate() {
    auto path = DisplayMemberPath();
    textTemplate = nullptr;
    if (!path.empty()) {
        // One binding serves the text blocks of all items. It names a path but no source, so each
        // block reads from its data context, which is the item set during preparation.
        textTemplate = Make<DataTemplate>([binding = Make<Binding>(Binding::Settings{.path = PropertyPath(path)})] {
            auto text = Make<TextBlock>();
            text->SetBinding(TextBlock::TextProperty(), binding);
            return text;
        });
    }
}

}  // namespace veltramond::platform
