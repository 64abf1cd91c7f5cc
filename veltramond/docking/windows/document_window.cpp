/*
 * Gives documents what sets them apart from other docking windows: one fixed state, a check on the
 * targets they accept, and the settings that decide what they may do. Dock, Attach and Float hand
 * the change to a LayoutChangeProcessor of the dock site, so the window must belong to one before
 * they are called. Dock turns into Attach where the target has no sides.
 */
#include "veltramond/docking/windows/document_window.h"

#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

namespace veltramond::docking {

DEFINE_PROPERTY(DocumentWindow, FileName, std::nullopt)
DEFINE_PROPERTY(DocumentWindow, IsReadOnly, false)

DocumentWindow::DocumentWindow(bool isContainerForItem) : DockingWindow(isContainerForItem) {}

void DocumentWindow::OnConstructed() {
    DockingWindow::OnConstructed();
    // The base class starts with Docked, which OnStateChanged refuses for a document. No layout
    // update, as the new window has no place yet.
    SetStateWithoutLayoutUpdate(DockingWindowState::Document);
    ui::FrameworkElementExtensions::BindToProperty(*this, TabToolTipProperty(), RefTo(this), FileNameProperty());
}

Ref<DocumentWindow> DocumentWindow::Create(const Ref<docking::DockSite>& dockSite,
                                           std::optional<std::u16string> serializationId,
                                           std::optional<std::u16string> title, Ref<platform::ImageSource> imageSource,
                                           const Value& content) {
    auto window = Make<DocumentWindow>();
    // Introduce hands over the dock site last, so the window has its title and content by the time
    // it is registered.
    window->Introduce(dockSite, std::move(serializationId), std::move(title), std::move(imageSource), content);
    return window;
}

Ref<platform::AutomationPeer> DocumentWindow::OnCreateAutomationPeer() {
    return Make<DockingWindowAutomationPeer>(*this, u"document window");
}

// --- Operations

static void CheckTarget(const Ref<IDockTarget>& target) {
    if (!target) throw base::ArgumentNullException(u"target");
    // Any other kind of target is refused here, before the layout is touched.
    if (!base::As<DocumentWindow>(target) && !base::As<TabbedMdiContainer>(target)) {
        throw base::ArgumentOutOfRangeException(u"target");
    }
}

void DocumentWindow::Dock(const Ref<IDockTarget>& target, Side side) {
    CheckTarget(target);
    // Only tabs have sides to dock to.
    auto document = base::As<DocumentWindow>(target);
    // An active container without a tab container means that the target has a window of its own
    // among the documents. The side is dropped then.
    if (document && document->ParentActiveContainer() && !document->ParentContainer()) return Attach(target);
    LayoutChangeProcessor(RequiredDockSite()).Dock(RefOf<DockingWindow>(this), target, side);
}

void DocumentWindow::Attach(const Ref<IDockTarget>& target) {
    CheckTarget(target);
    LayoutChangeProcessor(RequiredDockSite()).MoveToMdi(RefTo(this), target);
}

void DocumentWindow::Float(std::optional<Point> location, std::optional<Size> size) {
    LayoutChangeProcessor(RequiredDockSite()).Float(RefTo(this), location, size);
}

void DocumentWindow::OnStateChanged(DockingWindowState, DockingWindowState newValue) {
    // Applies even when IgnoresStateChanges() is true: no other state is valid for a document,
    // whoever writes it.
    if (newValue != DockingWindowState::Document) throw base::ArgumentOutOfRangeException(u"newValue");
}

const std::vector<DockingWindow::ResolvedSetting>& DocumentWindow::ResolvedSettings() const {
    using Site = docking::DockSite;
    using Host = TabbedMdiHost;
    // The window's own value comes first. With CanFloat unset and the dock site saying false,
    // CanFloatResolved is false; with CanFloat set to true, the dock site is not asked.
    static const std::vector<ResolvedSetting> settings{
        {CanAttachResolvedProperty(), {&CanAttachProperty(), &Host::CanDocumentsAttachProperty()}},
        {CanCloseResolvedProperty(), {&CanCloseProperty(), &Site::CanDocumentWindowsCloseProperty()}},
        {CanDockResolvedProperty(), {&CanDockProperty(), &Host::CanDocumentsDockProperty()}},
        {CanDragTabResolvedProperty(), {&CanDragTabProperty(), &Host::CanDocumentTabsDragProperty()}},
        {CanDragToLinkedDockSitesResolvedProperty(),
         {&CanDragToLinkedDockSitesProperty(), &Site::CanDocumentWindowsDragToLinkedDockSitesProperty()}},
        {CanFloatResolvedProperty(), {&CanFloatProperty(), &Site::CanDocumentWindowsFloatProperty()}},
    };
    return settings;
}

}  // namespace veltramond::docking
