/*
 * Wires the dock site's document commands to the methods that carry them out, and answers key
 * presses that reach a dock host. CreateCommands pairs actions with the tests that enable them,
 * and the two update methods make listeners ask those tests again, since a command does not notice
 * by itself that the documents have changed. Keys call the same methods directly, past the
 * commands, so the methods repeat the checks they need and do not rely on a disabled command.
 */
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/mdi_host.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/switcher/switcher.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::docking {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

void DockSite::CreateCommands() {
    // Both functions are moved into the command's own lambdas, so they outlive this call although
    // the helper captures by reference. The command parameter is dropped here, which is why
    // setMdiKindCommand, which needs it, is made without the helper.
    auto command = [&](std::function<void()> execute, std::function<bool()> canExecute) {
        return Make<ui::DelegateCommand>(
            RefTo(this), [execute = std::move(execute)](auto&) { execute(); },
            [canExecute = std::move(canExecute)](auto&) { return canExecute(); });
    };
    auto hasDocuments = [this] { return HasDocuments(); };
    activateNextDocumentCommand = command([this] { ActivateNextDocument(); }, hasDocuments);
    activatePreviousDocumentCommand = command([this] { ActivatePreviousDocument(); }, hasDocuments);
    activatePrimaryDocumentCommand =
        command([this] { ActivatePrimaryDocument(); }, [this] { return PrimaryDocument() != nullptr; });
    closePrimaryDocumentCommand = command([this] { ClosePrimaryDocument(); },
                                          [this] { return PrimaryDocument() && PrimaryDocument()->CanCloseResolved(); });
    closeAllDocumentsCommand = command([this] { CloseAllDocuments(); },
                                       [this] {
                                           return std::ranges::any_of(AllOpenDocuments(), [](const auto& document) {
                                               return document->CanCloseResolved();
                                           });
                                       });

    // These tests look at the primary MDI host only, while the methods behind the commands go
    // through the dock hosts and ask each one again.
    auto canCascade = [this] { return PrimaryMdiHost() && PrimaryMdiHost()->CanCascade(); };
    auto canTile = [this] { return PrimaryMdiHost() && PrimaryMdiHost()->CanTile(); };
    cascadeDocumentsCommand = command([this] { CascadeDocuments(); }, canCascade);
    tileDocumentsHorizontallyCommand = command([this] { TileDocumentsHorizontally(); }, canTile);
    tileDocumentsVerticallyCommand = command([this] { TileDocumentsVertically(); }, canTile);
    // The kind arrives as a number. 1 and 2 are cast to the enumeration; a parameter that is no
    // number counts as 0 and ends as None, and so does a number such as 7.
    setMdiKindCommand = Make<ui::DelegateCommand>(RefTo(this), [this](const Value& parameter) {
        auto kind = parameter.ToInteger().value_or(0);
        ChangeValue(MdiKindProperty(),
                    kind == 1 || kind == 2 ? static_cast<docking::MdiKind>(kind) : docking::MdiKind::None);
    });
}

// CreateCommands must have run before, as the commands are used here without a null check.
void DockSite::UpdateDocumentCommands() {
    for (const auto& command : {activateNextDocumentCommand, activatePreviousDocumentCommand, activatePrimaryDocumentCommand,
                                closeAllDocumentsCommand, closePrimaryDocumentCommand}) {
        command->RaiseCanExecuteChanged();
    }
}

// setMdiKindCommand is left out because it has no test that could change its state.
void DockSite::UpdateMdiCommands() {
    for (const auto& command : {cascadeDocumentsCommand, tileDocumentsHorizontallyCommand, tileDocumentsVerticallyCommand}) {
        command->RaiseCanExecuteChanged();
    }
}

// --- From document to document

void DockSite::ActivateNextDocument() {
    const auto& documents = Documents();
    int count = documents.Count();
    // Wraps round at the end: with 3 documents and the primary one at index 2, (2 + 1) % 3 gives
    // 0. If the primary document is not in the list, its index of -1 leads to the first one.
    if (count > 0) documents[(documents.IndexOf(PrimaryDocument()) + 1) % count]->Activate();
}

void DockSite::ActivatePreviousDocument() {
    const auto& documents = Documents();
    int count = documents.Count();
    // Adding count keeps the sum from going below zero: with 3 documents and index 0, (0 + 3 - 1)
    // % 3 gives 2. A missing primary document is raised to 0 and so leads to the last one.
    if (count > 0) documents[(std::max(0, documents.IndexOf(PrimaryDocument())) + count - 1) % count]->Activate();
}

void DockSite::ActivatePrimaryDocument() {
    if (auto document = PrimaryDocument()) document->Activate();
}

bool DockSite::CloseAllDocuments() {
    auto documents = AllOpenDocuments();
    // Documents that may not close are dropped from this local list, so they stay open while the
    // rest go to the processor in one call.
    std::erase_if(documents, [](const auto& document) { return !document->CanCloseResolved(); });
    return LayoutChangeProcessor(*this).Close(documents, DockingWindowCloseReason::CloseAllDocuments, false, true);
}

bool DockSite::ClosePrimaryDocument() {
    auto document = PrimaryDocument();
    // The key handler comes here without asking the command's test, so a missing document or one
    // that may not close has to end in false here.
    return document && document->CanCloseResolved() && document->Close();
}

// --- All documents at once

void DockSite::CascadeDocuments() {
    for (const auto& dockHost : AllDockHosts()) {
        auto mdiHost = dockHost->MdiHostInternal();
        // A dock host without an MDI host, or with one that cannot cascade, is skipped and does
        // not stop the others.
        if (mdiHost && mdiHost->CanCascade()) mdiHost->Cascade();
    }
}

void DockSite::TileDocumentsHorizontally() {
    for (const auto& dockHost : AllDockHosts()) {
        auto mdiHost = dockHost->MdiHostInternal();
        if (mdiHost && mdiHost->CanTile()) mdiHost->TileHorizontally();
    }
}

void DockSite::TileDocumentsVertically() {
    for (const auto& dockHost : AllDockHosts()) {
        auto mdiHost = dockHost->MdiHostInternal();
        if (mdiHost && mdiHost->CanTile()) mdiHost->TileVertically();
    }
}

// --- Keys

void DockSite::ProcessDockHostKeyDown(docking::DockHost& dockHost, platform::KeyRoutedEventArgs& arguments) {
    // While somebody drags a window, Escape ends the drag.
    if (arguments.Handled() || IsWindowDragging()) return;
    // Compared for equality below, so Ctrl+Alt+F4 is not taken for Ctrl+F4 and goes on to the
    // switcher.
    auto modifiers = ui::Keyboard::ModifierKeys();
    auto shiftControl = VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift;
    std::function<void()> action;
    // An open auto-hide popup comes first, so it takes a second Escape to get back to the primary
    // document. If neither case applies, the key stays unhandled and is not offered to the
    // switcher either.
    if (arguments.Key() == VirtualKey::Escape) {
        if (dockHost.IsAutoHidePopupOpen()) {
            action = [&] { dockHost.CloseAutoHidePopup(false, true); };
        } else if (PrimaryDocument() && PrimaryDocument() != ActiveWindow()) {
            action = [&] { ActivatePrimaryDocument(); };
        }
    } else if (arguments.Key() == VirtualKey::F4 && modifiers == VirtualKeyModifiers::Control) {
        action = [&] { ClosePrimaryDocument(); };
    } else if (arguments.Key() == VirtualKey::F6 && modifiers == VirtualKeyModifiers::Control) {
        action = [&] { ActivateNextDocument(); };
    } else if (arguments.Key() == VirtualKey::F6 && modifiers == shiftControl) {
        action = [&] { ActivatePreviousDocument(); };
    } else if (auto switcher = Switcher()) {
        // No action is set on this path, so it is not this method that marks the key as handled.
        switcher->ProcessKeyDown(*this, arguments);
    }
    if (!action) return;
    // Set before the action runs, so code that the action reaches already sees the key as taken.
    arguments.SetHandled(true);
    action();
}

}  // namespace veltramond::docking
