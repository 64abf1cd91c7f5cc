/*
 * Builds the commands through which buttons and menus drive a docking window, and decides when
 * some of them are enabled. CreateCommands pairs actions with checks, and both look at the window
 * when they are called, so a command follows later changes of layout and settings. UpdateCommands
 * tells the listeners to ask those checks again; whatever changes the outcome of a check has to
 * lead there, or buttons keep showing the old answer.
 */
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/window_container_base.h"

#include <algorithm>

namespace veltramond::docking {

void DockingWindow::CreateCommands() {
    auto command = [&](std::function<void()> execute, std::function<bool()> canExecute) {
        return Make<ui::DelegateCommand>(
            RefOf(this), [execute = std::move(execute)](auto&) { execute(); },
            [canExecute = std::move(canExecute)](auto&) { return canExecute(); });
    };
    auto hasDockSite = [this] { return GetDockSite() != nullptr; };
    // With nullptr no window is left out. An empty container gives false, so the command is
    // disabled.
    auto canCloseAnyBut = [this](const DockingWindow* exception) {
        return std::ranges::any_of(
            ContainerWindows(), [&](const auto& window) { return window.get() != exception && window->CanCloseResolved(); });
    };
    // Later, since the menu or the button that has been used takes the focus once more.
    auto activateLater = [this] {
        // The window may have lost its dock site by the time this runs, so what hasDockSite
        // checked is checked again.
        RunLater([this] {
            if (GetDockSite()) Activate();
        });
    };
    activateCommand = command(activateLater, hasDockSite);
    openCommand = command([this] { Open(); }, [this] { return GetDockSite() && !IsCurrentlyOpen(); });
    closeCommand = command([this] { Close(); }, [this] { return GetDockSite() && IsCurrentlyOpen() && CanCloseResolved(); });
    // Passing true spares windows that may not close, in line with the check. The helper is
    // captured by copy, since it is a local that ends with CreateCommands while the command lives
    // on.
    closeOthersCommand = command([this] { CloseOthers(true); }, [=, this] { return canCloseAnyBut(this); });
    closeAllInContainerCommand = command([this] { CloseAllInContainer(true); }, [=] { return canCloseAnyBut(nullptr); });
    destroyCommand = command([this] { Destroy(); }, hasDockSite);
    floatCommand = command([this] { Float(); }, [this] { return CanExecuteFloat(); });
    moveToNewHorizontalContainerCommand =
        command([this] { MoveToNewHorizontalContainer(); }, [this] { return CanMoveToNewHorizontalContainer(); });
    moveToNewVerticalContainerCommand =
        command([this] { MoveToNewVerticalContainer(); }, [this] { return CanMoveToNewVerticalContainer(); });
    moveToNextContainerCommand = command([this] { MoveToNextContainer(); }, [this] { return CanMoveToNextContainer(); });
    moveToPreviousContainerCommand =
        command([this] { MoveToPreviousContainer(); }, [this] { return CanMoveToPreviousContainer(); });
    moveToPrimaryMdiHostCommand =
        command([this] { MoveToMdi(GetDockSite()->PrimaryDockHost().get()); }, [this] { return CanMoveToPrimaryMdiHost(); });

    // These two want something with them.
    moveToMdiCommand = Make<ui::DelegateCommand>(
        RefOf(this), [this](const Value& target) { MoveToMdi(base::As<docking::DockHost>(target.Object()).get()); },
        [this](auto&) { return CanExecuteMoveToMdi(); });
    // A parameter that holds no TabLayoutKind selects Normal.
    setTabbedMdiLayoutKindCommand = Make<ui::DelegateCommand>(RefOf(this), [this](const Value& kind) {
        ChangeValue(TabbedMdiLayoutKindProperty(),
                    kind.Is<TabLayoutKind>() ? kind.As<TabLayoutKind>() : TabLayoutKind::Normal);
    });
}

void DockingWindow::UpdateCommands() {
    // Allows calls before CreateCommands has run, when the loop would dereference null commands.
    if (!activateCommand) return;
    for (const auto& command :
         {activateCommand, closeAllInContainerCommand, closeCommand, closeOthersCommand, destroyCommand, floatCommand,
          moveToMdiCommand, moveToNewHorizontalContainerCommand, moveToNewVerticalContainerCommand,
          moveToNextContainerCommand, moveToPreviousContainerCommand, moveToPrimaryMdiHostCommand, openCommand,
          setTabbedMdiLayoutKindCommand}) {
        command->RaiseCanExecuteChanged();
    }
}

/// Not what floats alone already.
bool DockingWindow::CanExecuteFloat() const {
    auto* host = GetDockHost();
    if (!host || !CanFloatResolved()) return false;
    if (host->IsPrimaryDockHost() || State() == DockingWindowState::AutoHide) return true;
    // A second document must stay behind: the only document of a floating host would just end up
    // alone again. Without an MDI host the answer is no.
    if (State() == DockingWindowState::Document) {
        return host->MdiHostInternal() && host->MdiHostInternal()->GetDocuments().size() > 1;
    }
    auto container = ParentContainer();
    // One container with one window gives false; a second tab in it, or another layout kind, gives
    // true.
    return host->LayoutKind() != DockHostLayoutKind::SingleToolWindowContainer ||
           (container && container->Windows().Count() > 1);
}

bool DockingWindow::CanExecuteMoveToMdi() const {
    auto* site = GetDockSite();
    // The state of a closed window only says how it is to open, so a closed document may still be
    // moved in.
    bool isOpenDocument = IsCurrentlyOpen() && currentState == DockingWindowState::Document;
    return CanBecomeDocumentResolved() && site && site->PrimaryMdiHost() && !isOpenDocument;
}

}  // namespace veltramond::docking
