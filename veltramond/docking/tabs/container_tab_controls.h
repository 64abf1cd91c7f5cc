#pragma once

#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::docking {

/// Stands behind the tabs. It has the looks of one.
class NewTabButton : public platform::Button {
    CLASS(NewTabButton, platform::Button)
public:
    PROPERTY(bool, IsContentHorizontal)
    PROPERTY(Side, TabStripPlacement)
};

/// The tab of a window.
class DockingWindowContainerTabItem : public AdvancedTabItem {
    CLASS(DockingWindowContainerTabItem, AdvancedTabItem)
protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
};

/// The tabs of a container of windows. Each one shows what its window says of itself.
class DockingWindowTabControl : public AdvancedTabControl {
    CLASS(DockingWindowTabControl, AdvancedTabControl)
protected:
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;

    struct WindowSetting {
        const platform::DependencyProperty& ofTab;
        const platform::DependencyProperty& ofWindow;
        platform::BindingMode mode = platform::BindingMode::OneWay;
    };
    virtual std::vector<WindowSetting> WindowSettings() const;
};

/// Documents. The line between tabs and content has the colour of the selected tab.
class TabbedMdiContainerTabControl : public DockingWindowTabControl {
    CLASS(TabbedMdiContainerTabControl, DockingWindowTabControl)
public:
    void UpdateHighlightBrushes() override;

protected:
    std::vector<WindowSetting> WindowSettings() const override;
    void OnItemsChanged(const ItemsChange& change) override;
};

class ToolWindowContainerTabControl : public DockingWindowTabControl {
    CLASS(ToolWindowContainerTabControl, DockingWindowTabControl)
protected:
    std::vector<WindowSetting> WindowSettings() const override;
};

}  // namespace veltramond::docking
