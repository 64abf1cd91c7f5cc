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

namespace veltramond::docking {
namespace {

constexpr std::u16string_view Library = u"docking";

/// A list of a node of the layout, as markup fills it.
template <class Collection>
class MarkupList : public Object, public platform::IItemCollection {
    CLASS(MarkupList, Object)
public:
    explicit MarkupList(Collection& list) : list(list) {}

    int Count() const override { return list.Count(); }
    Value ItemAt(int index) const override { return list.ItemAt(index); }
    void AddItem(const Value& item) override { list.Add(item.As<std::remove_cvref_t<decltype(list[0])>>()); }

private:
    Collection& list;
};

/// What stands between the tags of a class goes into this list.
template <class Class, class Collection>
void DescribeContentList(std::u16string_view name, Collection& (Class::*list)()) {
    auto get = [list](const Object& object) {
        return Value(Make<MarkupList<Collection>>((const_cast<Class&>(dynamic_cast<const Class&>(object)).*list)()));
    };
    base::RegisterProperty(Class::StaticType(), {std::u16string(name), &MarkupList<Collection>::StaticType(), get, nullptr});
    platform::Markup::SetContentProperty<Class>(name);
}

void RegisterLayout() {
    base::DescribeAll<DockingWindowContainerBase, MdiHostBase, SplitContainer, TabbedMdiContainer, TabbedMdiHost, Workspace>(
        Library);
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
    platform::Markup::SetContentProperty<TabbedMdiHost>(u"Child");
    DescribeContentList(u"Children", &SplitContainer::Children);
    DescribeContentList(u"Windows", static_cast<DockingWindowCollection& (DockingWindowContainerBase::*)()>(
                                        &DockingWindowContainerBase::Windows));
    DescribeContentList(u"Windows", static_cast<DockingWindowCollection& (StandardMdiHost::*)()>(&StandardMdiHost::Windows));
}

void RegisterWindows() {
    base::DescribeAll<DockSite, DockHost, DockingWindow, ToolWindow, DocumentWindow>(Library);
    base::Describe<DockingWindowBreadcrumb>{Library};
    platform::Markup::SetContentProperty<DockSite>(u"Child");
}

void RegisterPresentation() {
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
    base::Describe<NonUIElementTemplateSelector>(Library).Maker().Property(
        u"Template", &NonUIElementTemplateSelector::Template, &NonUIElementTemplateSelector::SetTemplate);
    base::Describe<TitleConverter>(Library)
        .Maker()
        .Property(u"Patch", &TitleConverter::Patch, &TitleConverter::SetPatch)
        .Property(u"Prefix", &TitleConverter::Prefix, &TitleConverter::SetPrefix)
        .Property(u"Suffix", &TitleConverter::Suffix, &TitleConverter::SetSuffix);
}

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
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::docking
