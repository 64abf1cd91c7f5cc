#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::platform {
class DataTemplate;
class DataTemplateSelector;
class MenuFlyout;
class Panel;
class Style;
class StyleSelector;
}  // namespace veltramond::platform

namespace veltramond::docking {

BARE_NAMES

/// A reference to an object that is at hand; null for null, and for one that is ending.
template <class T>
Ref<T> RefOf(T* object) {
    return object ? std::static_pointer_cast<T>(object->weak_from_this().lock()) : nullptr;
}

// The windows, and what arranges them.
class DockSite;
class DockingWindow;
class ToolWindow;
class DocumentWindow;
class DockingWindowBreadcrumb;
class DockHost;
class SplitContainer;
class DockingWindowContainerBase;
class ToolWindowContainer;
class TabbedMdiContainer;
class Workspace;
class MdiHostBase;
class TabbedMdiHost;
class StandardMdiHost;
class LayoutChangeProcessor;

// What draws them.
class AdvancedTabControl;
class AdvancedTabItem;
class AutoHidePopupPanel;
class AutoHideTabStrip;
class DockGuidePanel;
class FloatingWindowControl;
class SplitContainerPanel;
class StandardMdiItemsControl;
class StandardMdiWindowControl;
class SwitcherBase;
class WindowControl;
class WindowDragProcessor;

}  // namespace veltramond::docking
