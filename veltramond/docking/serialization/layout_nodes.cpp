/*
 * Copies the settings of one window into its node and back again. Capture calls Serialize, while
 * Restore calls CreateInstance where a window has to be made and Deserialize once the window is
 * registered. The tool and document nodes run the shared part first and then add the one value of
 * their own. Whether the window was open is only recorded here; opening it is left to Restore.
 */
#include "veltramond/docking/serialization/layout_nodes.h"

#include "veltramond/base/description.h"
#include "veltramond/docking/dock_site.h"

namespace veltramond::docking {

void XmlDockingWindow::Serialize(const DockingWindow& window) {
    uniqueId = window.UniqueId();
    serializationId = window.SerializationId().value_or(u"");
    name = window.Name();
    containerDockedSize = window.ContainerDockedSizeResolved();
    isOpen = window.IsCurrentlyOpen();
    lastActiveDateTime = window.LastActiveDateTime();
    standardMdiBounds = window.StandardMdiBounds();
    standardMdiWindowState = window.StandardMdiWindowState();
    tabbedMdiLayoutKind = window.TabbedMdiLayoutKind();
    // The cast relies on both enumerations using the same numbers for docked, document and
    // auto-hide.
    state = static_cast<XmlDockingWindowState>(window.CurrentState());
    // Null stands for the plain class, which CreateInstance turns back into DefaultType.
    type = window.GetType() == DefaultType() ? nullptr : &window.GetType();
}

void XmlDockingWindow::Deserialize(DockingWindow& window) const {
    window.ChangeValue(DockingWindow::ContainerDockedSizeProperty(), containerDockedSize);
    window.ChangeValue(DockingWindow::LastActiveDateTimeProperty(), lastActiveDateTime);
    window.ChangeValue(DockingWindow::StandardMdiBoundsProperty(), standardMdiBounds.value_or(Rect::Empty));
    window.ChangeValue(DockingWindow::StandardMdiWindowStateProperty(), standardMdiWindowState);
    window.ChangeValue(DockingWindow::TabbedMdiLayoutKindProperty(), tabbedMdiLayoutKind);
    auto* site = window.GetDockSite();
    // A window that already has the id counts as taken too and needs no change. If another one has
    // it, this window keeps its own id.
    bool isTaken = site && site->GetDockingWindowByUniqueId(uniqueId);
    if (!uniqueId.IsEmpty() && !isTaken) window.ChangeValue(DockingWindow::UniqueIdProperty(), uniqueId);
    // Docked and Floating both end as Docked, so a tool window with state 3 comes back docked. A
    // document window becomes Document whatever the node says.
    bool isKnown = state == XmlDockingWindowState::Document || state == XmlDockingWindowState::AutoHide;
    auto wanted = isKnown ? static_cast<DockingWindowState>(state) : DockingWindowState::Docked;
    bool isTool = dynamic_cast<const ToolWindow*>(&window);
    window.SetStateWithoutLayoutUpdate(isTool ? wanted : DockingWindowState::Document);
}

/// A file names classes only, which makes it no reason to make objects of any other.
Ref<DockingWindow> XmlDockingWindow::CreateInstance() const {
    const auto& wanted = type ? *type : DefaultType();
    if (!DefaultType().IsAssignableFrom(wanted) || !base::CanMakeObject(wanted)) return nullptr;
    auto window = base::As<DockingWindow>(base::MakeObject(wanted));
    // Only a new window needs these. One found in the dock site was matched by them.
    if (!serializationId.empty()) window->SetSerializationId(serializationId);
    if (!name.empty()) window->SetName(name);
    return window;
}

// --- Tool windows

const Type& XmlToolWindow::DefaultType() const {
    return ToolWindow::StaticType();
}

void XmlToolWindow::Serialize(const DockingWindow& window) {
    XmlDockingWindow::Serialize(window);
    containerAutoHideSize = dynamic_cast<const ToolWindow&>(window).ContainerAutoHideSizeResolved();
}

void XmlToolWindow::Deserialize(DockingWindow& window) const {
    XmlDockingWindow::Deserialize(window);
    // The cast throws for any other kind of window; FindWindows pairs tool nodes with tool windows
    // only.
    dynamic_cast<ToolWindow&>(window).ChangeValue(ToolWindow::ContainerAutoHideSizeProperty(), containerAutoHideSize);
}

// --- Documents

const Type& XmlDocumentWindow::DefaultType() const {
    return DocumentWindow::StaticType();
}

void XmlDocumentWindow::Serialize(const DockingWindow& window) {
    XmlDockingWindow::Serialize(window);
    fileName = dynamic_cast<const DocumentWindow&>(window).FileName().value_or(u"");
}

void XmlDocumentWindow::Deserialize(DockingWindow& window) const {
    XmlDockingWindow::Deserialize(window);
    auto& document = dynamic_cast<DocumentWindow&>(window);
    // An empty name becomes no name, the reverse of what Serialize does.
    document.ChangeValue(DocumentWindow::FileNameProperty(), fileName.empty() ? std::nullopt : std::optional(fileName));
}

}  // namespace veltramond::docking
