/*
 * Connects tabs to the windows they stand for. When a tab is prepared for an item, the list from
 * WindowSettings is walked and each tab property is bound to one of the window; when the tab is
 * cleared, the list says which values to remove. Derived controls extend the list by overriding
 * WindowSettings, so both steps pick up their additions. The control for documents also derives
 * its highlight brushes from the selected tab.
 */
#include "veltramond/docking/tabs/container_tab_controls.h"

#include "veltramond/docking/tabs/brush_helper.h"
#include "veltramond/docking/tabs/tab_automation_peers.h"
#include "veltramond/docking/windows/document_window.h"
#include "veltramond/docking/windows/tool_window.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

namespace veltramond::docking {

using platform::UIElement;

DEFINE_PROPERTY(NewTabButton, IsContentHorizontal, true)
DEFINE_PROPERTY(NewTabButton, TabStripPlacement, Side::Top)

Ref<platform::AutomationPeer> DockingWindowContainerTabItem::OnCreateAutomationPeer() {
    return Make<DockingWindowContainerTabItemAutomationPeer>(*this);
}

// --- What a tab shows of its window

Ref<UIElement> DockingWindowTabControl::GetContainerForItemOverride() const {
    return Make<DockingWindowContainerTabItem>();
}

// Read anew for preparing and for clearing, so it must name the same tab properties each time; one
// that is missing when the tab is cleared would stay behind on it.
std::vector<DockingWindowTabControl::WindowSetting> DockingWindowTabControl::WindowSettings() const {
    return {{AdvancedTabItem::CanCloseProperty(), DockingWindow::CanCloseResolvedProperty()},
            {AdvancedTabItem::FlashColorProperty(), DockingWindow::TabFlashColorProperty()},
            {AdvancedTabItem::FlashModeProperty(), DockingWindow::TabFlashModeProperty()},
            {AdvancedTabItem::HeaderProperty(), DockingWindow::TabTextResolvedProperty()},
            {AdvancedTabItem::ImageSourceProperty(), DockingWindow::ImageSourceProperty()},
            {AdvancedTabItem::TintColorProperty(), DockingWindow::TabTintColorProperty()},
            {platform::ToolTipService::ToolTipProperty(), DockingWindow::TabToolTipProperty()}};
}

void DockingWindowTabControl::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    AdvancedTabControl::PrepareContainerForItemOverride(container, item);
    auto* tab = dynamic_cast<AdvancedTabItem*>(&container);
    auto window = base::As<DockingWindow>(item.Object());
    if (!tab || !window) return;
    for (const auto& setting : WindowSettings()) {
        ui::FrameworkElementExtensions::BindToProperty(*tab, setting.ofTab, window, setting.ofWindow, setting.mode);
    }
    // Bound apart from the list, because the property belongs to DocumentWindow and WindowSettings
    // isn't told which window it is for.
    if (base::As<DocumentWindow>(window)) {
        ui::FrameworkElementExtensions::BindToProperty(*tab, AdvancedTabItem::IsReadOnlyProperty(), window,
                                                       DocumentWindow::IsReadOnlyProperty());
    }
}

void DockingWindowTabControl::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    AdvancedTabControl::ClearContainerForItemOverride(container, item);
    if (!dynamic_cast<AdvancedTabItem*>(&container)) return;
    for (const auto& setting : WindowSettings()) container.ClearValue(setting.ofTab);
    // Goes without a check of the item's type: the tab may have been bound to a document.
    container.ClearValue(AdvancedTabItem::IsReadOnlyProperty());
}

// --- Documents

std::vector<DockingWindowTabControl::WindowSetting> TabbedMdiContainerTabControl::WindowSettings() const {
    auto settings = DockingWindowTabControl::WindowSettings();
    settings.push_back(
        {AdvancedTabItem::ContextContentTemplateProperty(), DockingWindow::TabbedMdiTabContextContentTemplateProperty()});
    // Two-way, unlike the other settings: a layout kind that is set on the tab is written back to
    // the window.
    settings.push_back({AdvancedTabItem::LayoutKindProperty(), DockingWindow::TabbedMdiLayoutKindProperty(),
                        platform::BindingMode::TwoWay});
    return settings;
}

void TabbedMdiContainerTabControl::OnItemsChanged(const ItemsChange& change) {
    // The base goes first, so that the brushes are taken from the tab that is selected after the
    // change.
    DockingWindowTabControl::OnItemsChanged(change);
    UpdateHighlightBrushes();
}

void TabbedMdiContainerTabControl::UpdateHighlightBrushes() {
    auto tab = SelectedTabItem();
    // With no selected tab, the brushes from last time stay.
    if (!tab) return;
    // Null for a tab that isn't a preview and for a preview without such a brush; both then use
    // BorderBrushActiveSelected.
    auto preview = tab->LayoutKind() == TabLayoutKind::Preview ? tab->BorderBrushPreviewActiveSelected() : nullptr;
    auto solid = [&tab](const Ref<platform::Brush>& brush) {
        // Flattens before tinting, because Tint returns a gradient as it is.
        return BrushHelper::Tint(BrushHelper::ConvertGradientBrushToSolidBrush(brush), tab->TintColor(), false);
    };
    SetHighlightBrushActive(solid(preview ? preview : tab->BorderBrushActiveSelected()));
    SetHighlightBrushInactive(solid(tab->BorderBrushInactiveSelected()));
}

// --- Tool windows

std::vector<DockingWindowTabControl::WindowSetting> ToolWindowContainerTabControl::WindowSettings() const {
    auto settings = DockingWindowTabControl::WindowSettings();
    settings.push_back({AdvancedTabItem::ContextContentTemplateProperty(),
                        ToolWindow::ToolWindowContainerTabContextContentTemplateProperty()});
    return settings;
}

}  // namespace veltramond::docking
