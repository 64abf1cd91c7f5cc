/*
 * Builds the context menus for tool windows, their containers, auto-hidden windows and MDI
 * windows. Each Create method rejects a null argument, feeds a MenuBuilder and returns its flyout.
 * The items carry commands owned by the window, its container or the dock site, so the menus hold
 * no behavior of their own. Which items appear is decided from the state at the time of the call,
 * so a menu kept for later does not follow changes in the layout.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/string_resources.h"
#include "veltramond/platform/controls/menu_flyout.h"

namespace veltramond::docking {

namespace {

/// Programs and styles find the items by these names.
class MenuBuilder {
public:
    void Add(std::u16string_view name, std::u16string text, const Ref<ui::DelegateCommand>& command,
             const Value& parameter = {}, bool isChecked = false) {
        Ref<platform::MenuFlyoutItem> item;
        // Only a checked item becomes a toggle. One passed as unchecked is a plain item.
        if (isChecked) {
            auto toggle = Make<platform::ToggleMenuFlyoutItem>();
            toggle->SetIsChecked(true);
            item = toggle;
        } else {
            item = Make<platform::MenuFlyoutItem>();
        }
        item->SetName(std::u16string(name));
        item->SetText(std::move(text));
        // The parameter goes in first, so it is already in place when the command is attached.
        item->SetCommandParameter(parameter);
        item->SetCommand(command);
        // The line is drawn only when an item follows and the menu already has one. A group that
        // stays empty therefore leaves no line at the end, and two BeginGroup calls in a row give
        // one line.
        if (needsSeparator && menu->Items().Count() > 0) menu->Items().Add(Make<platform::MenuFlyoutSeparator>());
        needsSeparator = false;
        menu->Items().Add(item);
    }
    void Add(std::u16string_view name, SRName text, const Ref<ui::DelegateCommand>& command, const Value& parameter = {},
             bool isChecked = false) {
        Add(name, SR::GetString(text), command, parameter, isChecked);
    }
    /// There is a line before the next item.
    void BeginGroup() { needsSeparator = true; }
    // Callers copy this reference as they return it, so the flyout outlives the builder.
    const Ref<platform::MenuFlyout>& Menu() const { return menu; }

private:
    Ref<platform::MenuFlyout> menu = Make<platform::MenuFlyout>();
    bool needsSeparator = false;
};

/// The same for a tool window and for the container that acts for its tabs.
template <class Owner>
Ref<platform::MenuFlyout> CreateToolMenu(const DockingWindow& window, const Owner& owner) {
    MenuBuilder menu;
    // Floating is asked of the window itself, while docking, auto-hiding and closing go to the
    // owner, which may be the container and not just this one window.
    menu.Add(u"MakeFloatingWindowMenuItem", SRName::UICommandMakeFloatingWindowText, window.FloatCommand());
    menu.Add(u"MakeDockedWindowMenuItem", SRName::UICommandMakeDockedWindowText, owner.DockCommand());
    // Without a dock site, or with MdiKind::None, there is no place for documents and the item is
    // left out.
    if (window.GetDockSite() && window.GetDockSite()->MdiKind() != MdiKind::None) {
        menu.Add(u"MakeDocumentWindowMenuItem", SRName::UICommandMakeDocumentWindowText, window.MoveToMdiCommand());
    }
    menu.Add(u"ToggleWindowAutoHideStateMenuItem", SRName::UICommandToggleWindowAutoHideStateText, owner.AutoHideCommand());
    menu.Add(u"CloseWindowMenuItem", SRName::UICommandCloseWindowText, owner.CloseCommand());
    return menu.Menu();
}

}  // namespace

Ref<platform::MenuFlyout> DockSite::CreateToolWindowContainerContextMenu(const Ref<ToolWindowContainer>& container) {
    if (!container) throw base::ArgumentNullException(u"toolWindowContainer");
    auto selected = container->SelectedWindow();
    // A container without a selected window gives null and not an empty menu, so callers must
    // check the result.
    return selected ? CreateToolMenu(*selected, *container) : nullptr;
}

Ref<platform::MenuFlyout> DockSite::CreateToolWindowContextMenu(const Ref<ToolWindow>& toolWindow) {
    if (!toolWindow) throw base::ArgumentNullException(u"toolWindow");
    // Here the window is its own owner, so all the commands come from it.
    return CreateToolMenu(*toolWindow, *toolWindow);
}

Ref<platform::MenuFlyout> DockSite::CreateAutoHideContextMenu(const Ref<docking::DockHost>& dockHost, Side side) {
    if (!dockHost) throw base::ArgumentNullException(u"dockHost");
    MenuBuilder menu;
    // A side without auto-hidden windows gives an empty menu, not null.
    for (const auto& container : dockHost->AutoHideContainers(side)) {
        for (int number = 1; const auto& window : container->Windows()) {
            auto name = u"Activate" + base::ToText(number++) + u"MenuItem";
            menu.Add(name, window->Title().value_or(u""), window->ActivateCommand());
        }
    }
    return menu.Menu();
}

Ref<platform::MenuFlyout> DockSite::CreateStandardMdiWindowContextMenu(const Ref<DockingWindow>& window) {
    if (!window) throw base::ArgumentNullException(u"dockingWindow");
    MenuBuilder menu;
    menu.Add(u"CloseWindowMenuItem", SRName::UICommandCloseWindowText, window->CloseCommand());
    menu.Add(u"CloseOtherMenuItem", SRName::UICommandCloseOthersText, window->CloseOthersCommand());
    // This command belongs to the dock site; the two before it belong to the window.
    menu.Add(u"CloseAllDocumentsMenuItem", SRName::UICommandCloseAllDocumentsText, closeAllDocumentsCommand);
    // Tool windows can be shown among the documents, and only they get the items that lead back
    // out.
    if (auto toolWindow = base::As<ToolWindow>(window)) {
        menu.BeginGroup();
        menu.Add(u"MakeFloatingWindowMenuItem", SRName::UICommandMakeFloatingWindowText, toolWindow->FloatCommand());
        menu.Add(u"MakeDockedWindowMenuItem", SRName::UICommandMakeDockedWindowText, toolWindow->DockCommand());
    }
    return menu.Menu();
}

Ref<platform::MenuFlyout> DockSite::CreateTabbedMdiWindowContextMenu(const Ref<DockingWindow>& window) {
    if (!window) throw base::ArgumentNullException(u"dockingWindow");
    auto toolWindow = base::As<ToolWindow>(window);
    bool isAway = window->GetDockHost() && window->GetDockHost()->IsFloatingDockHost();

    MenuBuilder menu;
    menu.Add(u"CloseWindowMenuItem", SRName::UICommandCloseWindowText, window->CloseCommand());
    menu.Add(u"CloseOthersMenuItem", SRName::UICommandCloseOthersText, window->CloseOthersCommand());
    menu.Add(u"CloseAllInContainerMenuItem", SRName::UICommandCloseAllInContainerText, window->CloseAllInContainerCommand());
    menu.Add(u"CloseAllDocumentsMenuItem", SRName::UICommandCloseAllDocumentsText, closeAllDocumentsCommand);

    bool mayFloat = toolWindow ? CanToolWindowsFloat() : CanDocumentWindowsFloat();
    // Either the site's setting or the command itself is enough. With CanDocumentWindowsFloat at
    // its default of false, a document gets the item only if its FloatCommand can execute now.
    // Where the setting is true, the item is there even while the command cannot execute.
    bool canFloat = mayFloat || window->FloatCommand()->CanExecute();
    menu.BeginGroup();
    if (canFloat) menu.Add(u"MakeFloatingWindowMenuItem", SRName::UICommandMakeFloatingWindowText, window->FloatCommand());
    if (toolWindow) {
        menu.Add(u"MakeDockedWindowMenuItem", SRName::UICommandMakeDockedWindowText, toolWindow->DockCommand());
        if (!canFloat) menu.BeginGroup();
        // Only a tool window in a floating dock host gets this item, with the primary dock host as
        // the target in the parameter.
        if (isAway) {
            menu.Add(u"MakeDocumentWindowMenuItem", SRName::UICommandMakeDocumentWindowText, window->MoveToMdiCommand(),
                     primaryDockHost);
        }
    }

    menu.BeginGroup();
    bool isPinned = window->TabbedMdiLayoutKind() == TabLayoutKind::Pinned;
    // The parameter is the kind that the click leads to. A pinned tab shows a check and passes
    // Normal; a normal or preview tab shows none and passes Pinned.
    menu.Add(u"PinTabMenuItem", SRName::UICommandPinTabText, window->SetTabbedMdiLayoutKindCommand(),
             isPinned ? TabLayoutKind::Normal : TabLayoutKind::Pinned, isPinned);
    if (window->TabbedMdiLayoutKind() == TabLayoutKind::Preview) {
        menu.Add(u"KeepTabOpenMenuItem", SRName::UICommandKeepTabOpenText, window->SetTabbedMdiLayoutKindCommand(),
                 TabLayoutKind::Normal);
    }

    // All the moves below depend on conditions. If none holds, the pending line is never drawn.
    menu.BeginGroup();
    if (window->CanMoveToNewHorizontalContainer()) {
        menu.Add(u"MoveToNewHorizontalContainerMenuItem", SRName::UICommandMoveToNewHorizontalContainerText,
                 window->MoveToNewHorizontalContainerCommand());
    }
    if (window->CanMoveToNewVerticalContainer()) {
        menu.Add(u"MoveToNewVerticalContainerMenuItem", SRName::UICommandMoveToNewVerticalContainerText,
                 window->MoveToNewVerticalContainerCommand());
    }
    if (window->CanMoveToPreviousContainer()) {
        menu.Add(u"MoveToPreviousContainerMenuItem", SRName::UICommandMoveToPreviousContainerText,
                 window->MoveToPreviousContainerCommand());
    }
    if (window->CanMoveToNextContainer()) {
        menu.Add(u"MoveToNextContainerMenuItem", SRName::UICommandMoveToNextContainerText,
                 window->MoveToNextContainerCommand());
    }
    // Needs both a floating host to leave and a primary one to go to.
    if (isAway && primaryDockHost) {
        menu.Add(u"MoveToPrimaryMdiHostMenuItem", SRName::UICommandMoveToPrimaryMdiHostText,
                 window->MoveToPrimaryMdiHostCommand());
    }
    return menu.Menu();
}

}  // namespace veltramond::docking
