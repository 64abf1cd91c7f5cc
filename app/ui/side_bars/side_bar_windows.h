#pragma once

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/standard_mdi_window_control.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/tabs/container_tab_controls.h"
#include "veltramond/docking/windows/tool_window.h"
#include "veltramond/platform/markup/data_template.h"

namespace veltramond::app {

class DocumentCommands;
class MvvmDockSite;

/// The window of one side bar.
class SideBarToolWindow : public docking::ToolWindow {
    CLASS(SideBarToolWindow, docking::ToolWindow)
public:
    explicit SideBarToolWindow(bool isContainerForItem = false) : ToolWindow(isContainerForItem) {}

    /// Shows the side bar on its tab.
    PROPERTY(base::Ref<platform::DataTemplate>, TabHeaderTemplate)

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;
};

// The parts of the dock site that look other than usual. Each has a style of its own.

/// The frame around the chosen side bar, with the tabs of all.
class SideBarContainer : public docking::ToolWindowContainer {
    CLASS(SideBarContainer, docking::ToolWindowContainer)
};
class SideBarTab : public docking::DockingWindowContainerTabItem {
    CLASS(SideBarTab, docking::DockingWindowContainerTabItem)
};
class SideBarTabControl : public docking::ToolWindowContainerTabControl {
    CLASS(SideBarTabControl, docking::ToolWindowContainerTabControl)
protected:
    base::Ref<platform::UIElement> GetContainerForItemOverride() const override { return base::Make<SideBarTab>(); }
};
class SideBarDockHost : public docking::DockHost {
    CLASS(SideBarDockHost, docking::DockHost)
};
/// Holds the window of the documents, which fills it.
class DocumentHost : public docking::StandardMdiHost {
    CLASS(DocumentHost, docking::StandardMdiHost)
};
class DocumentFrame : public docking::StandardMdiWindowControl {
    CLASS(DocumentFrame, docking::StandardMdiWindowControl)
};
class DocumentFrames : public docking::StandardMdiItemsControl {
    CLASS(DocumentFrames, docking::StandardMdiItemsControl)
protected:
    base::Ref<platform::UIElement> GetContainerForItemOverride() const override { return base::Make<DocumentFrame>(); }
};

/// Puts the tabs below each other, the secondary ones at the lower end. Its children are the tabs of windows.
class SideBarToolWindowTabPanel final : public platform::Panel {
    CLASS(SideBarToolWindowTabPanel, platform::Panel)
public:
    /// Of a window.
    ATTACHED_PROPERTY(bool, IsSecondary)

protected:
    platform::Size MeasureOverride(platform::Size available) override;
    platform::Size ArrangeOverride(platform::Size finalSize) override;
};

/// Chooses the view of a side bar.
class SideBarToolItemTemplateSelector final : public platform::DataTemplateSelector {
    CLASS(SideBarToolItemTemplateSelector, platform::DataTemplateSelector)
public:
    using Template = base::Ref<platform::DataTemplate>;
    const Template& ExplorerTemplate() const { return explorerTemplate; }
    void SetExplorerTemplate(Template value) { explorerTemplate = std::move(value); }
    const Template& SearchTemplate() const { return searchTemplate; }
    void SetSearchTemplate(Template value) { searchTemplate = std::move(value); }
    const Template& SettingsTemplate() const { return settingsTemplate; }
    void SetSettingsTemplate(Template value) { settingsTemplate = std::move(value); }
    const Template& HelpTemplate() const { return helpTemplate; }
    void SetHelpTemplate(Template value) { helpTemplate = std::move(value); }

    Template SelectTemplate(const base::Value& item, platform::DependencyObject& container) override;

private:
    Template explorerTemplate;
    Template searchTemplate;
    Template settingsTemplate;
    Template helpTemplate;
};

/// So that markup knows them.
void DescribeDockSite(std::u16string_view library);

/// Makes a window for each side bar; the two follow each other. All side bars have the same width, in whichever state.
class MvvmDockSite : public docking::DockSite {
    CLASS(MvvmDockSite, docking::DockSite)
public:
    /// Without the tabs. The user drags it.
    PROPERTY(double, SideBarWidth)
    base::Event<MvvmDockSite&, std::nullptr_t>& SideBarWidthChanged() { return sideBarWidthChanged; }
    /// For the menu of a document's window. They outlive the dock site.
    void SetCommands(const DocumentCommands* value) { commands = value; }

    // For the windows
    static constexpr double TabStripWidth = 40;
    void OnSideBarResized(double width);
    base::Ref<docking::ToolWindowContainer> CreateToolWindowContainer(docking::DockHost& dockHost) override;

protected:
    void OnConstructed() override;
    base::Ref<docking::DockingWindow> GetContainerForItemOverride(docking::DockingWindowItemKind kind) override;
    void PrepareContainerForItemOverride(docking::DockingWindow& container, const base::Value& item,
                                         docking::DockingWindowItemKind kind) override;
    void ClearContainerForItemOverride(docking::DockingWindow& container, const base::Value& item,
                                       docking::DockingWindowItemKind kind) override;
    void OnMenuOpening(docking::DockingMenuEventArgs& arguments) override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    /// Its keys have a colour of their own, which depends on the theme.
    void UpdateToolTip(docking::DockingWindow& window) const;
    void OnSideBarWidthChanged();
    void ResizeSideBar(docking::ToolWindow& window);

    const DocumentCommands* commands = nullptr;
    bool isResizing = false;
    base::Event<MvvmDockSite&, std::nullptr_t> sideBarWidthChanged;
};

}  // namespace veltramond::app
