/*
 * Makes the docking classes known by name to the type descriptions, the markup and the theme.
 * RegisterTypes, handed to the platform by a static object at the end, runs RegisterAll once,
 * which registers the ui library first, then the docking classes group by group, then strings and
 * theme. Collections are not exposed directly but through two adapters: MarkupList passes
 * additions on to a list of the layout, while WindowList is a read-only, observable view of a dock
 * site's windows that holds neither weakly referenced site nor windows alive.
 */
#include "veltramond/docking/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/frames/rounded_panel.h"
#include "veltramond/docking/frames/standard_mdi_window_control.h"
#include "veltramond/docking/frames/title_bar_panel.h"
#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/layout/mdi_host.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/auto_hide_tab_strip.h"
#include "veltramond/docking/panels/split_container_panel.h"
#include "veltramond/docking/panels/splitters.h"
#include "veltramond/docking/string_resources.h"
#include "veltramond/docking/switcher/standard_switcher.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tabs/advanced_tab_panel.h"
#include "veltramond/docking/tabs/container_tab_controls.h"
#include "veltramond/docking/tabs/tab_item_border.h"
#include "veltramond/docking/tabs/tab_item_panel.h"
#include "veltramond/docking/tabs/value_converters.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/ui/register_types.h"

#include <map>

namespace veltramond::docking {
namespace {

// RegisterAll gives the theme this name again as a narrow literal, so the two must be changed
// together.
constexpr std::u16string_view Library = u"docking";

/// A list of a node of the layout, as markup fills it.
template <class Collection>
class MarkupList : public Object, public platform::IItemCollection {
    CLASS(MarkupList, Object)
public:
    // Keeps a bare reference, so the adapter must not be used after the object that owns the list
    // is gone.
    explicit MarkupList(Collection& list) : list(list) {}

    int Count() const override { return list.Count(); }
    Value ItemAt(int index) const override { return list.ItemAt(index); }
    // The element type is read off list[0] without its reference and const, so one template fits
    // collections of different elements. Where list[0] is a const Ref<ToolWindow>&, the item is
    // taken as a Ref<ToolWindow>.
    void AddItem(const Value& item) override { list.Add(item.As<std::remove_cvref_t<decltype(list[0])>>()); }

private:
    Collection& list;
};

/// The function answers the list of an object of the class.
template <class Class, class Collection>
void DescribeList(std::u16string_view name, Collection& (*list)(Class&)) {
    // Getters receive a const object, but markup has to add to the list, hence the const_cast. An
    // object of another class makes the dynamic_cast throw std::bad_cast. Each read makes a new
    // adapter; they differ as objects but write to the same collection.
    auto get = [list](const Object& object) {
        return Value(Make<MarkupList<Collection>>(list(const_cast<Class&>(dynamic_cast<const Class&>(object)))));
    };
    // The null stands where a setter would: the list can be filled, but not exchanged for another.
    base::RegisterProperty(Class::StaticType(), {std::u16string(name), &MarkupList<Collection>::StaticType(), get, nullptr});
}

/// What stands between the tags of a class goes into this list.
template <class Class, class Collection>
void DescribeContentList(std::u16string_view name, Collection& (*list)(Class&)) {
    DescribeList(name, list);
    platform::Markup::SetContentProperty<Class>(name);
}

/// For DockSite and DockHost.
template <class Class>
void DescribeAutoHideContainers() {
    using Containers = ToolWindowContainerCollection;
    // Both template arguments are spelled out, because a lambda converts to the function pointer
    // only when Collection is already known. The conversion also forbids captures, so the side is
    // a constant in each of the four lambdas instead of the variable of a loop.
    DescribeList<Class, Containers>(u"AutoHideLeftContainers",
                                    [](Class& holder) -> Containers& { return holder.AutoHideContainers(Side::Left); });
    DescribeList<Class, Containers>(u"AutoHideTopContainers",
                                    [](Class& holder) -> Containers& { return holder.AutoHideContainers(Side::Top); });
    DescribeList<Class, Containers>(u"AutoHideRightContainers",
                                    [](Class& holder) -> Containers& { return holder.AutoHideContainers(Side::Right); });
    DescribeList<Class, Containers>(u"AutoHideBottomContainers",
                                    [](Class& holder) -> Containers& { return holder.AutoHideContainers(Side::Bottom); });
}

/// Windows of a dock site, for lists that show and follow them. Such a list may stand in one of these windows: this keeps
/// none of them alive, nor the dock site.
class WindowList : public base::ObservableObject, public base::INotifyCollectionChanged, public base::IReadOnlyList {
    CLASS(WindowList, base::ObservableObject)
public:
    using INotifyCollectionChanged::Event;
    // The same collection is kept twice, once for reading and once for its change event, so
    // Collection must offer both interfaces.
    template <class Collection>
    WindowList(const Ref<DockSite>& site, Collection& windows) : site(site), windows(windows), source(windows) {}
    // Goes by expiry and not by key: when a newer list has taken over the same address, its entry
    // is still alive and must stay.
    ~WindowList() override {
        std::erase_if(Known(), [](const auto& known) { return known.second.expired(); });
    }

    /// Bindings that read it again find the same one.
    template <class Collection>
    static Ref<WindowList> Of(const Ref<DockSite>& site, Collection& windows) {
        // Indexing adds an empty entry for an unknown collection, whose lock gives null. The site
        // is compared as well, because a new dock site may have its collection at an address that
        // a former one used; the old list must not be handed out for it.
        auto known = Known()[&windows].lock();
        if (known && known->site.lock() == site) return known;
        auto made = Make<WindowList>(site, windows);
        Known()[&windows] = made;
        return made;
    }

    // The collection belongs to the site, so the reference may only be followed while the site
    // lives. Afterwards the list counts as empty, and ItemAt gives an empty value.
    int Count() const override { return site.expired() ? 0 : windows.Count(); }
    Value ItemAt(int index) const override { return site.expired() ? Value() : windows.ItemAt(index); }
    Event& CollectionChanged() override { return collectionChanged; }

protected:
    // Needs a living site, as the lock below is not checked; Of guarantees it by holding a Ref
    // while it makes the list. Changes are relayed with this list as the sender, and Count is
    // announced before the change itself. When the site ends, a change with default arguments is
    // raised.
    void OnConstructed() override {
        following = source.CollectionChanged().Follow([this](const base::CollectionChangedEventArgs& change) {
            OnPropertyChanged(u"Count");
            collectionChanged.Raise(*this, change);
        });
        // A list box lets go of the windows then, of its own as well.
        ended = site.lock()->Ending().Subscribe([this](auto&, auto) { collectionChanged.Raise(*this, {}); });
    }

private:
    // Created at first use, so it does not depend on the order in which static objects are
    // initialised. The weak values let a list die when its last user lets go.
    static std::map<const base::IReadOnlyList*, WeakRef<WindowList>>& Known() {
        static std::map<const base::IReadOnlyList*, WeakRef<WindowList>> known;
        return known;
    }

    WeakRef<DockSite> site;
    // This and the next are plain references into the dock site, valid no longer than the site is.
    const base::IReadOnlyList& windows;
    base::INotifyCollectionChanged& source;
    Event collectionChanged;
    // Declared last and so destroyed first, ahead of the event that their handlers raise.
    Subscription following, ended;
};

// The dock site gives its collections out as const, while WindowList needs them mutable to
// subscribe to their changes, hence the const_cast. Unlike DescribeList, reading the property
// twice gives the same object while the first is still in use.
template <class Collection>
void DescribeWindows(std::u16string_view name, const Collection& (*windows)(DockSite& site)) {
    auto get = [windows](const Object& object) {
        auto& site = const_cast<DockSite&>(dynamic_cast<const DockSite&>(object));
        return Value(WindowList::Of(RefOf(&site), const_cast<Collection&>(windows(site))));
    };
    base::RegisterProperty(DockSite::StaticType(), {std::u16string(name), &WindowList::StaticType(), get, nullptr});
}

void RegisterLayout() {
    base::DescribeAll<DockingWindowContainerBase, MdiHostBase, SplitContainer, TabbedMdiContainer, TabbedMdiHost, Workspace>(
        Library);
    // A command is an ordinary getter, so it has to be listed here for markup to find it by name.
    // Passing no setter leaves it read-only.
    base::Describe<ToolWindowContainer>(Library)
        .Maker()
        .Property(u"AutoHideCommand", &ToolWindowContainer::AutoHideCommand)
        .Property(u"CloseCommand", &ToolWindowContainer::CloseCommand)
        .Property(u"DockCommand", &ToolWindowContainer::DockCommand)
        .Property(u"MaximizeCommand", &ToolWindowContainer::MaximizeCommand)
        .Property(u"MinimizeCommand", &ToolWindowContainer::MinimizeCommand)
        .Property(u"OpenOptionsMenuCommand", &ToolWindowContainer::OpenOptionsMenuCommand)
        .Property(u"RestoreCommand", &ToolWindowContainer::RestoreCommand)
        .Property(u"ToggleAutoHideCommand", &ToolWindowContainer::ToggleAutoHideCommand);
    base::Describe<StandardMdiHost>(Library)
        .Maker()
        .Property(u"ClosePrimaryWindowCommand", &StandardMdiHost::ClosePrimaryWindowCommand)
        .Property(u"MaximizePrimaryWindowCommand", &StandardMdiHost::MaximizePrimaryWindowCommand)
        .Property(u"MinimizePrimaryWindowCommand", &StandardMdiHost::MinimizePrimaryWindowCommand)
        .Property(u"RestorePrimaryWindowCommand", &StandardMdiHost::RestorePrimaryWindowCommand);
    // A single child and not a list, so no MarkupList is needed.
    platform::Markup::SetContentProperty<TabbedMdiHost>(u"Child");
    using Windows = DockingWindowCollection;
    // The collection type is taken from what Children() returns; decltype does not evaluate it, so
    // no container is made. The reference is stripped because DescribeList adds its own.
    DescribeContentList<SplitContainer, std::remove_reference_t<decltype(std::declval<SplitContainer&>().Children())>>(
        u"Children", [](SplitContainer & split) -> auto& { return split.Children(); });
    // Described on the base class; the cast in DescribeList accepts containers derived from it
    // too.
    DescribeContentList<DockingWindowContainerBase, Windows>(
        u"Windows", [](DockingWindowContainerBase& container) -> Windows& { return container.Windows(); });
    DescribeContentList<StandardMdiHost, Windows>(u"Windows",
                                                  [](StandardMdiHost& mdiHost) -> Windows& { return mdiHost.Windows(); });
}

void RegisterWindows() {
    base::DescribeAll<DockHost, DocumentWindow>(Library);
    base::Describe<DockSite>(Library)
        .Maker()
        .Property(u"ActivateNextDocumentCommand", &DockSite::ActivateNextDocumentCommand)
        .Property(u"ActivatePreviousDocumentCommand", &DockSite::ActivatePreviousDocumentCommand)
        .Property(u"ActivatePrimaryDocumentCommand", &DockSite::ActivatePrimaryDocumentCommand)
        .Property(u"CascadeDocumentsCommand", &DockSite::CascadeDocumentsCommand)
        .Property(u"CloseAllDocumentsCommand", &DockSite::CloseAllDocumentsCommand)
        .Property(u"ClosePrimaryDocumentCommand", &DockSite::ClosePrimaryDocumentCommand)
        .Property(u"SetMdiKindCommand", &DockSite::SetMdiKindCommand)
        .Property(u"TileDocumentsHorizontallyCommand", &DockSite::TileDocumentsHorizontallyCommand)
        .Property(u"TileDocumentsVerticallyCommand", &DockSite::TileDocumentsVerticallyCommand);
    base::Describe<DockingWindow>(Library)
        .Property(u"ActivateCommand", &DockingWindow::ActivateCommand)
        .Property(u"CloseAllInContainerCommand", &DockingWindow::CloseAllInContainerCommand)
        .Property(u"CloseCommand", &DockingWindow::CloseCommand)
        .Property(u"CloseOthersCommand", &DockingWindow::CloseOthersCommand)
        .Property(u"DestroyCommand", &DockingWindow::DestroyCommand)
        .Property(u"FloatCommand", &DockingWindow::FloatCommand)
        .Property(u"MoveToMdiCommand", &DockingWindow::MoveToMdiCommand)
        .Property(u"MoveToNewHorizontalContainerCommand", &DockingWindow::MoveToNewHorizontalContainerCommand)
        .Property(u"MoveToNewVerticalContainerCommand", &DockingWindow::MoveToNewVerticalContainerCommand)
        .Property(u"MoveToNextContainerCommand", &DockingWindow::MoveToNextContainerCommand)
        .Property(u"MoveToPreviousContainerCommand", &DockingWindow::MoveToPreviousContainerCommand)
        .Property(u"MoveToPrimaryMdiHostCommand", &DockingWindow::MoveToPrimaryMdiHostCommand)
        .Property(u"OpenCommand", &DockingWindow::OpenCommand)
        .Property(u"SetTabbedMdiLayoutKindCommand", &DockingWindow::SetTabbedMdiLayoutKindCommand);
    base::Describe<ToolWindow>(Library)
        .Maker()
        .Property(u"AutoHideCommand", &ToolWindow::AutoHideCommand)
        .Property(u"DockCommand", &ToolWindow::DockCommand);
    using Documents = DockingWindowCollection;
    using DocumentWindows = DocumentWindowCollection;
    using ToolWindows = ToolWindowCollection;
    // These three can be shown and followed but not filled from markup. The auto-hide lists below
    // are the opposite: markup adds to them, but they send no changes.
    DescribeWindows<Documents>(u"Documents", [](DockSite& site) -> const Documents& { return site.Documents(); });
    DescribeWindows<DocumentWindows>(u"DocumentWindows",
                                     [](DockSite& site) -> const DocumentWindows& { return site.DocumentWindows(); });
    DescribeWindows<ToolWindows>(u"ToolWindows", [](DockSite& site) -> const ToolWindows& { return site.ToolWindows(); });
    // The template asks of a class only that it has AutoHideContainers(Side), so it serves both
    // the site and the host.
    DescribeAutoHideContainers<DockSite>();
    DescribeAutoHideContainers<DockHost>();
    // The braces matter: with round ones and nothing chained after them, C++ would read the
    // statement as declaring a local variable called Library. The same goes for the two in
    // RegisterPresentation.
    base::Describe<DockingWindowBreadcrumb>{Library};
    platform::Markup::SetContentProperty<DockSite>(u"Child");
}

void RegisterPresentation() {
    // The splitters list no properties here, as IsHighlighted and Orientation are dependency
    // properties, defined next to their code.
    base::DescribeAll<AutoHideContainerSplitter, AutoHidePopupPanel, AutoHideTabGroup, AutoHideTabItem, AutoHideTabStrip,
                      SplitContainerPanel, SplitContainerSplitter, SplitterBase>(Library);
    base::DescribeAll<DockGuideBase, DockGuideCenter, DockGuideCross, DockGuideInnerBottom, DockGuideInnerLeft,
                      DockGuideInnerRight, DockGuideInnerTop, DockGuideOuterBottom, DockGuideOuterLeft, DockGuideOuterRight,
                      DockGuideOuterTop, DockPreview, FloatPreview>(Library);
    base::DescribeAll<RoundedPanel, StandardMdiItemsControl, StandardMdiPanel, StandardMdiWindowControl, TitleBarPanel>(
        Library);
    base::DescribeAll<SimpleSwitcher, StandardSwitcher, StandardSwitcherItem, SwitcherBase>(Library);
    base::Describe<DockGuidePanel>{Library};
    base::Describe<FloatingWindowControl>{Library};
    base::Describe<WindowControl>(Library)
        .Maker()
        .Property(u"CloseCommand", &WindowControl::CloseCommand)
        .Property(u"MaximizeCommand", &WindowControl::MaximizeCommand)
        .Property(u"MinimizeCommand", &WindowControl::MinimizeCommand)
        .Property(u"RestoreCommand", &WindowControl::RestoreCommand);
}

void RegisterTabs() {
    base::DescribeAll<AdvancedTabPanel, DockingWindowContainerTabItem, DockingWindowTabControl, NewTabButton,
                      NonUIElementConverter, TabbedMdiContainerTabControl, TabItemBorder, TabItemPanel,
                      ToolWindowContainerTabControl>(Library);
    base::Describe<AdvancedTabControl>(Library)
        .Maker()
        .Property(u"OpenMenuCommand", &AdvancedTabControl::OpenMenuCommand)
        .Property(u"RequestNewTabCommand", &AdvancedTabControl::RequestNewTabCommand)
        .Property(u"ScrollBackwardCommand", &AdvancedTabControl::ScrollBackwardCommand)
        .Property(u"ScrollForwardCommand", &AdvancedTabControl::ScrollForwardCommand)
        .Property(u"SelectItemCommand", &AdvancedTabControl::SelectItemCommand);
    base::Describe<AdvancedTabItem>(Library)
        .Maker()
        .Property(u"CloseCommand", &AdvancedTabItem::CloseCommand)
        .Property(u"ToggleLayoutKindCommand", &AdvancedTabItem::ToggleLayoutKindCommand);
    // Unlike the commands, this property and those of TitleConverter pass a setter as well, so
    // that markup can give them values.
    base::Describe<NonUIElementTemplateSelector>(Library).Maker().Property(
        u"Template", &NonUIElementTemplateSelector::Template, &NonUIElementTemplateSelector::SetTemplate);
    base::Describe<TitleConverter>(Library)
        .Maker()
        .Property(u"Patch", &TitleConverter::Patch, &TitleConverter::SetPatch)
        .Property(u"Prefix", &TitleConverter::Prefix, &TitleConverter::SetPrefix)
        .Property(u"Suffix", &TitleConverter::Suffix, &TitleConverter::SetSuffix);
}

// The ui library goes first, because the docking classes build on it. The theme is added last,
// when the classes and strings that its markup may name are registered. The result only serves to
// initialise the static in RegisterTypes.
bool RegisterAll() {
    ui::RegisterTypes();
    RegisterWindows();
    RegisterLayout();
    RegisterPresentation();
    RegisterTabs();
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("docking");
    return true;
}

}  // namespace

void RegisterTypes() {
    // A static local is initialised once, even with several threads, so further calls do nothing.
    // RegisterAll must not lead back here while it runs: entering the initialisation again is
    // undefined behaviour.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Constructed during static initialisation, so a program that links the library need not call
// RegisterTypes by name. A direct call as well does no harm, thanks to the static above.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::docking
