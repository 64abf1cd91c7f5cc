/*
 * Keeps a window in the document state for its whole life and routes what the user does with it to
 * the layout code. Docking, attaching and floating each build a LayoutChangeProcessor for the
 * required dock site and hand the window over; docking and attaching check their target first. The
 * UpdateCan...Resolved methods work out what is in force: the window's own optional setting wins,
 * then the MDI host or the dock site decides, and without either the answer is yes.
 */
#include "docking/windows/document_window.h"

#include "docking/dock_site.h"
#include "docking/layout/tabbed_mdi_container.h"
#include "docking/logic/layout_change_processor.h"
#include "platform/automation/framework_element_automation_peer.h"
#include "ui/shared/extensions/framework_element_extensions.h"

namespace veltramond::docking {

// Has no value until somebody sets it; the tooltip of the tab is bound to it.
DEFINE_PROPERTY(DocumentWindow, FileName, std::nullopt)
DEFINE_PROPERTY(DocumentWindow, IsReadOnly, false)

DocumentWindow::DocumentWindow(bool isContainerForItem) : DockingWindow(isContainerForItem) {}

// The window has no dock site yet, as Create sets that later, so the state is set without touching
// a layout.
void DocumentWindow::OnConstructed() {
    DockingWindow::OnConstructed();
    SetStateWithoutLayoutUpdate(DockingWindowState::Document);
    // This is a binding and not a copy, so a file name that is set or changed later reaches the
    // tooltip as well.
    ui::FrameworkElementExtensions::BindToProperty(*this, TabToolTipProperty(), RefTo(this), FileNameProperty());
}

// The dock site comes last, so whatever reacts to it finds the id, title, image and content in
// place.
Ref<DocumentWindow> DocumentWindow::Create(const Ref<docking::DockSite>& dockSite,
                                           std::optional<std::u16string> serializationId,
                                           std::optional<std::u16string> title, Ref<platform::ImageSource> imageSource,
                                           const Value& content) {
    auto window = Make<DocumentWindow>();
    window->SetSerializationId(std::move(serializationId));
    window->SetTitle(std::move(title));
    window->SetImageSource(std::move(imageSource));
    window->SetContent(content);
    window->SetDockSite(dockSite);
    return window;
}

Ref<platform::AutomationPeer> DocumentWindow::OnCreateAutomationPeer() {
    return Make<platform::FrameworkElementAutomationPeer>(*this, platform::AutomationControlType::Pane);
}

// --- Operations

static void CheckTarget(const Ref<IDockTarget>& target) {
    // A missing target and one of the wrong kind fail with different exceptions. Only another
    // document or a tabbed MDI container passes.
    if (!target) throw base::ArgumentNullException(u"target");
    if (!base::As<DocumentWindow>(target) && !base::As<TabbedMdiContainer>(target)) {
        throw base::ArgumentOutOfRangeException(u"target");
    }
}

// The target is checked before the dock site is asked for, so a bad target is what gets reported
// when both are wrong.
void DocumentWindow::Dock(const Ref<IDockTarget>& target, Side side) {
    CheckTarget(target);
    LayoutChangeProcessor(RequiredDockSite()).Dock(RefOf<DockingWindow>(this), target, side);
}

void DocumentWindow::Attach(const Ref<IDockTarget>& target) {
    CheckTarget(target);
    LayoutChangeProcessor(RequiredDockSite()).MoveToMdi(RefTo(this), target);
}

// There is no target to check here. A location or size that is left out goes to the processor as
// it is.
void DocumentWindow::Float(std::optional<Point> location, std::optional<Size> size) {
    LayoutChangeProcessor(RequiredDockSite()).Float(RefTo(this), location, size);
}

// Any state but Document is refused with an exception, so code that moves documents must not try
// to give them the state of a tool window.
void DocumentWindow::OnStateChanged(DockingWindowState, DockingWindowState newValue) {
    if (newValue != DockingWindowState::Document) throw base::ArgumentOutOfRangeException(u"newValue");
}

// --- What the dock site or the MDI host says where the document says nothing

void DocumentWindow::UpdateCanAttachResolved() {
    // The host may be null, and then the answer is yes. For example, an unset CanAttach with a
    // host that forbids it gives false, while a CanAttach of true gives true whatever the host
    // says.
    auto mdiHost = ParentTabbedMdiHost();
    SetValue(CanAttachResolvedProperty(), CanAttach().value_or(!mdiHost || mdiHost->CanDocumentsAttach()));
}

void DocumentWindow::UpdateCanDockResolved() {
    auto mdiHost = ParentTabbedMdiHost();
    SetValue(CanDockResolvedProperty(), CanDock().value_or(!mdiHost || mdiHost->CanDocumentsDock()));
}

void DocumentWindow::UpdateCanDragTabResolved() {
    auto mdiHost = ParentTabbedMdiHost();
    SetValue(CanDragTabResolvedProperty(), CanDragTab().value_or(!mdiHost || mdiHost->CanDocumentTabsDrag()));
}

void DocumentWindow::UpdateCanCloseResolved() {
    // Closing, floating and dragging to linked sites are decided by the dock site and not by the
    // MDI host. The pointer is null as long as the window belongs to no site.
    auto* site = GetDockSite();
    SetValue(CanCloseResolvedProperty(), CanClose().value_or(!site || site->CanDocumentWindowsClose()));
}

void DocumentWindow::UpdateCanDragToLinkedDockSitesResolved() {
    auto* site = GetDockSite();
    SetValue(CanDragToLinkedDockSitesResolvedProperty(),
             CanDragToLinkedDockSites().value_or(!site || site->CanDocumentWindowsDragToLinkedDockSites()));
}

void DocumentWindow::UpdateCanFloatResolved() {
    auto* site = GetDockSite();
    SetValue(CanFloatResolvedProperty(), CanFloat().value_or(!site || site->CanDocumentWindowsFloat()));
}

}  // namespace veltramond::docking
