/*
 * Gives the default context menus of a dock site: each method ignores its arguments and returns a
 * new flyout to which nothing has been added, so that callers do not share one.
 */
#include "docking/dock_site.h"
#include "platform/controls/menu_flyout.h"

namespace veltramond::docking {

Ref<platform::MenuFlyout> DockSite::CreateToolWindowContainerContextMenu(const Ref<ToolWindowContainer>&) {
    return Make<platform::MenuFlyout>();
}

Ref<platform::MenuFlyout> DockSite::CreateToolWindowContextMenu(const Ref<ToolWindow>&) {
    return Make<platform::MenuFlyout>();
}

Ref<platform::MenuFlyout> DockSite::CreateTabbedMdiWindowContextMenu(const Ref<DockingWindow>&) {
    return Make<platform::MenuFlyout>();
}

Ref<platform::MenuFlyout> DockSite::CreateAutoHideContextMenu(const Ref<docking::DockHost>&, Side) {
    return Make<platform::MenuFlyout>();
}

}  // namespace veltramond::docking
