/*
 * Turns the items of a dock site into windows and keeps both in step through two-way bindings. The
 * site makes a window for an item, binds the shared settings, gives side bars their least and
 * present width, and clears the settings when the item goes. One width serves all side bars: the
 * selected window reports its new size, the site rounds it and passes it to every tool window, and
 * isResizing keeps those writes from being reported again. The rest arranges the tabs and chooses
 * views, tool tips and the menu of a document.
 */
#include "app/ui/side_bars/side_bar_windows.h"

#include "app/ui/flyouts/document_menu.h"
#include "app/ui/side_bars/side_bar_view_models.h"
#include "veltramond/base/description.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/docking/windows/document_window.h"
#include "veltramond/platform/elements/inlines.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/properties/binding.h"

#include <algorithm>
#include <cmath>

namespace veltramond::app {

using base::Make;
using base::Ref;
using docking::DockingWindow;
using platform::Size;
using platform::UIElement;
using ItemKind = docking::DockingWindowItemKind;

// --- Windows

DEFINE_PROPERTY(SideBarToolWindow, TabHeaderTemplate, Make<platform::DataTemplate>())

/// As wide as the names of the settings' panes. Only where it is docked, the tabs are a part of it.
static void LimitWidth(docking::ToolWindow& window) {
    constexpr double LeastWidth = 248;  // the search says "No results" between its buttons
    bool hasTabs = window.State() == docking::DockingWindowState::Docked;
    // Docked, the least width is 248 plus the strip of tabs; in other states it is 248. The height
    // stays as it was.
    window.SetContainerMinSize({LeastWidth + (hasTabs ? MvvmDockSite::TabStripWidth : 0), window.ContainerMinSize().height});
}

void SideBarToolWindow::OnPropertyChanged(const platform::PropertyChange& change) {
    ToolWindow::OnPropertyChanged(change);
    // Stands before the return below, because the limit also holds for windows that are not
    // selected or have no site yet.
    if (change.property == StateProperty()) LimitWidth(*this);
    auto* site = dynamic_cast<MvvmDockSite*>(GetDockSite());
    // Only the selected window may set the width that all of them share.
    if (!site || !IsSelected()) return;
    if (change.property == ContainerDockedSizeProperty()) {
        // The docked size includes the strip of tabs and the auto-hide size does not. Taking the
        // strip off gives the site the same measure in both cases, and ResizeSideBar adds it
        // again.
        site->OnSideBarResized(ContainerDockedSize().width - MvvmDockSite::TabStripWidth);
    } else if (change.property == ContainerAutoHideSizeProperty()) {
        site->OnSideBarResized(ContainerAutoHideSize().width);
    }
}

// --- Tabs

DEFINE_ATTACHED_PROPERTY(SideBarToolWindowTabPanel, IsSecondary, false)

static bool IsSecondaryTab(const UIElement& tab) {
    // The mark is set on the window, which is the content of its tab. A child that is no content
    // control, or whose content is no element, counts as not secondary.
    auto* holder = dynamic_cast<const platform::ContentControl*>(&tab);
    auto window = holder ? base::As<UIElement>(holder->Content().Object()) : nullptr;
    return window && SideBarToolWindowTabPanel::GetIsSecondary(*window);
}

// As wide as the widest tab and as high as all of them together: tabs of 40 by 48 and 50 by 48
// want 50 by 96.
Size SideBarToolWindowTabPanel::MeasureOverride(Size available) {
    Size wanted;
    for (const auto& tab : Children()) {
        tab->Measure(available);
        wanted.width = std::max(wanted.width, tab->DesiredSize().width);
        wanted.height += tab->DesiredSize().height;
    }
    return wanted;
}

Size SideBarToolWindowTabPanel::ArrangeOverride(Size finalSize) {
    double bottom = finalSize.height;
    const auto& tabs = std::as_const(*this).Children();
    // Goes backwards because it stacks upwards, which keeps the secondary tabs in their order.
    // With a height of 400 and two such tabs of 48, the last one starts at 352 and the one before
    // it at 304.
    for (auto tab = tabs.rbegin(); tab != tabs.rend(); ++tab) {
        if (!IsSecondaryTab(**tab)) continue;
        double height = (*tab)->DesiredSize().height;
        bottom -= height;
        (*tab)->Arrange({0, bottom, finalSize.width, height});
    }
    // The other tabs go downwards from the top in their order, and spare height is left between
    // the two groups.
    double top = 0;
    for (const auto& tab : tabs) {
        if (IsSecondaryTab(*tab)) continue;
        double height = tab->DesiredSize().height;
        tab->Arrange({0, top, finalSize.width, height});
        top += height;
    }
    return finalSize;
}

// --- Views

SideBarToolItemTemplateSelector::Template SideBarToolItemTemplateSelector::SelectTemplate(const base::Value& item,
                                                                                          platform::DependencyObject&) {
    auto* sideBar = dynamic_cast<SideBarViewModelBase*>(item.Object().get());
    // Items that are no side bar get no template from here.
    if (!sideBar) return nullptr;
    switch (sideBar->Kind()) {
        case SideBarKind::Explorer:
            return explorerTemplate;
        case SideBarKind::Search:
            return searchTemplate;
        case SideBarKind::Settings:
            return settingsTemplate;
        case SideBarKind::Help:
            return helpTemplate;
        case SideBarKind::None:
            // Ends with null as well, like a kind that is not listed.
            break;
    }
    return nullptr;
}

// --- Dock site

DEFINE_PROPERTY(MvvmDockSite, SideBarWidth, 260.0, platform::Affects::Nothing, &MvvmDockSite::OnSideBarWidthChanged)

void MvvmDockSite::OnConstructed() {
    DockSite::OnConstructed();
    SetSwitcher(nullptr);  // the page has its own use for the keys
}

void MvvmDockSite::OnSideBarWidthChanged() {
    // Windows that are not selected get the width too, so that it stays the same when another side
    // bar is chosen. Subscribers hear of it only when all windows have their sizes.
    for (const auto& window : ToolWindows()) ResizeSideBar(*window);
    sideBarWidthChanged.Raise(*this, nullptr);
}

void MvvmDockSite::ResizeSideBar(docking::ToolWindow& window) {
    // Setting a size makes a selected window report it through OnSideBarResized. The flag has that
    // report ignored while this runs, so the width does not change in the middle of being handed
    // out.
    base::Temporarily resizing(isResizing, true);
    // At a width of 260, the docked size is 260 plus the strip, and the auto-hide size is 260.
    window.SetContainerDockedSize({SideBarWidth() + TabStripWidth, window.ContainerDockedSize().height});
    window.SetContainerAutoHideSize({SideBarWidth(), window.ContainerAutoHideSize().height});
}

void MvvmDockSite::OnSideBarResized(double width) {
    // A docked size smaller than the strip gives a width below zero, which is no width to share.
    // Rounding keeps it in whole units: 260.4 becomes 260.
    if (!isResizing && width > 0) ChangeValue(SideBarWidthProperty(), std::round(width));
}

Ref<docking::ToolWindowContainer> MvvmDockSite::CreateToolWindowContainer(docking::DockHost& dockHost) {
    auto container = Make<SideBarContainer>();
    // A container made here has to be told its host, since it is created without one.
    container->SetDockHost(&dockHost);
    return container;
}

Ref<DockingWindow> MvvmDockSite::GetContainerForItemOverride(ItemKind kind) {
    if (kind == ItemKind::Tool) return Make<SideBarToolWindow>(true);
    return Make<docking::DocumentWindow>(true);
}

namespace {

// Pairs a property of the window with the name of the item's property. It holds only a reference
// and a view, so what they refer to has to live longer; the names used below are literals, which
// do.
struct SharedSetting {
    const platform::DependencyProperty& ofWindow;
    std::u16string_view ofItem;
};

/// The state comes first: an open window goes where it belongs at once.
std::vector<SharedSetting> SharedSettings(ItemKind kind) {
    std::vector<SharedSetting> settings;
    // Documents leave this out, so the state of their windows is not bound.
    if (kind == ItemKind::Tool) settings.push_back({DockingWindow::StateProperty(), u"State"});
    for (const SharedSetting& setting : std::initializer_list<SharedSetting>{
             {DockingWindow::TitleProperty(), u"Title"},
             {SideBarToolWindowTabPanel::IsSecondaryProperty(), u"IsSecondary"},
             {DockingWindow::IsOpenProperty(), u"IsOpen"},
             {DockingWindow::IsSelectedProperty(), u"IsSelected"},
             {DockingWindow::IsActiveProperty(), u"IsActive"},
         })
        settings.push_back(setting);
    // Preparing and clearing a window both go through this list, so a setting added here is bound
    // and undone alike.
    return settings;
}

Ref<platform::TextBlock> MakeToolTip(const SideBarViewModelBase& sideBar, const MvvmDockSite& site) {
    auto text = Make<platform::TextBlock>();
    auto name = Make<platform::Run>();
    name->SetText(sideBar.ToolTipText());
    text->Inlines().Add(name);
    // Without a shortcut the tip is just the name; with one it reads like "Explorer
    // (Ctrl+Shift+E)".
    if (sideBar.KeyboardShortcut().empty()) return text;
    auto keys = Make<platform::Run>();
    keys->SetText(u" (" + sideBar.KeyboardShortcut() + u")");
    auto span = Make<platform::Span>();
    // The brush is looked up once, when the tip is made, and does not follow the theme by itself.
    // If there is none, the keys keep the colour of the rest.
    if (auto brush = platform::ResourceDictionary::FindFor(site, u"ToolTipForegroundHotkeyBrush")) {
        span->SetForeground(brush->As<Ref<platform::Brush>>());
    }
    span->Inlines().Add(keys);
    text->Inlines().Add(span);
    return text;
}

}  // namespace

void MvvmDockSite::PrepareContainerForItemOverride(DockingWindow& container, const base::Value& item, ItemKind kind) {
    DockSite::PrepareContainerForItemOverride(container, item, kind);
    for (const auto& setting : SharedSettings(kind)) {
        // Works in both directions: what code sets on the item reaches the window, and what the
        // user does to the window reaches the item.
        container.SetBinding(setting.ofWindow, Make<platform::Binding>(platform::Binding::Settings{
                                                   .path = platform::PropertyPath(setting.ofItem),
                                                   .source = item.Object(),
                                                   .mode = platform::BindingMode::TwoWay}));
    }
    if (auto* toolWindow = dynamic_cast<docking::ToolWindow*>(&container)) {
        // The sizes are not bound, so a new window has to get them here and not wait until the
        // width changes next.
        LimitWidth(*toolWindow);
        ResizeSideBar(*toolWindow);
    }
    UpdateToolTip(container);
}

void MvvmDockSite::UpdateToolTip(DockingWindow& window) const {
    // The side bar is found through the data context, so windows that show something else, such as
    // documents, keep the tip they have.
    auto* sideBar = dynamic_cast<SideBarViewModelBase*>(window.DataContext().Object().get());
    if (sideBar) window.SetTabToolTip(MakeToolTip(*sideBar, *this));
}

void MvvmDockSite::OnPropertyChanged(const platform::PropertyChange& change) {
    DockSite::OnPropertyChanged(change);
    if (change.property != ActualThemeProperty()) return;
    // The tips hold the brush of the theme under which they were made, so all of them are made
    // anew.
    for (const auto& window : ToolWindows()) UpdateToolTip(*window);
}

void MvvmDockSite::ClearContainerForItemOverride(DockingWindow& container, const base::Value& item, ItemKind kind) {
    DockSite::ClearContainerForItemOverride(container, item, kind);
    // Takes back what PrepareContainerForItemOverride has set for this kind, so that the window
    // does not stay tied to its former item.
    for (const auto& setting : SharedSettings(kind)) container.ClearValue(setting.ofWindow);
}

void MvvmDockSite::OnMenuOpening(docking::DockingMenuEventArgs& arguments) {
    DockSite::OnMenuOpening(arguments);
    // Other menus, and all of them as long as there are no commands, stay as the base class has
    // left them.
    if (arguments.kind != docking::DockingMenuKind::StandardMdiWindowControlContextMenu || !commands) return;
    // Null when there is no window or it shows something other than a document; the menu is made
    // even so.
    auto document = arguments.window ? base::As<Document>(arguments.window->DataContext().Object()) : nullptr;
    arguments.menu = MakeDocumentMenu(*commands, document);
}

void DescribeDockSite(std::u16string_view library) {
    // A type that markup is to name has to be in this list.
    base::DescribeAll<DocumentFrame, DocumentFrames, DocumentHost, MvvmDockSite, SideBarContainer, SideBarDockHost,
                      SideBarTab, SideBarTabControl, SideBarToolWindow, SideBarToolWindowTabPanel>(library);
}

}  // namespace veltramond::app
