/*
 * Keeps the properties of a docking window and its place in the layout in step. Setting IsOpen,
 * IsFloating, IsActive or IsSelected starts the matching operation, mostly through a
 * LayoutChangeProcessor made for that one call. Where a property only has to follow the layout, it
 * is set while a flag is up, so that the change does not start the operation again. Joining or
 * leaving a dock site works out the resolved properties anew. Without a site, Activate, Open and
 * the moves by index or to the MDI throw, while Close and Destroy do nothing.
 */
#include "docking/windows/docking_window.h"

#include "base/string_table.h"
#include "docking/dock_site.h"
#include "docking/docking_strings.h"
#include "docking/layout/split_container.h"
#include "docking/layout/tabbed_mdi_container.h"
#include "docking/layout/tool_window_container.h"
#include "docking/logic/layout_change_processor.h"
#include "platform/markup/data_template.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace veltramond::docking {

using platform::Affects;

// Title and TabText share a callback, since a change of either can alter TabTextResolved.
DEFINE_PROPERTY(DockingWindow, Title, std::nullopt, Affects::Nothing, &DockingWindow::UpdateTabTextResolved)
DEFINE_PROPERTY(DockingWindow, Description, std::nullopt)
DEFINE_PROPERTY(DockingWindow, ImageSource, nullptr)
DEFINE_PROPERTY(DockingWindow, TabText, std::nullopt, Affects::Nothing, &DockingWindow::UpdateTabTextResolved)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, TabTextResolved, std::nullopt)
DEFINE_PROPERTY(DockingWindow, TabToolTip, nullptr)
DEFINE_PROPERTY(DockingWindow, TabTintColor, platform::Color(0, 255, 255, 255))
DEFINE_PROPERTY(DockingWindow, TabFlashColor, platform::Color(128, 255, 160, 0))
DEFINE_PROPERTY(DockingWindow, TabFlashMode, docking::TabFlashMode::None)
DEFINE_PROPERTY(DockingWindow, TabbedMdiLayoutKind, TabLayoutKind::Normal)
DEFINE_PROPERTY(DockingWindow, TabbedMdiTabContextContentTemplate, EmptyTemplate())
DEFINE_PROPERTY(DockingWindow, StandardMdiTitleBarContextContentTemplate, EmptyTemplate())

DEFINE_PROPERTY(DockingWindow, UniqueId, base::Guid())
DEFINE_PROPERTY(DockingWindow, SerializationId, std::nullopt)
DEFINE_PROPERTY(DockingWindow, CanSerialize, true)
DEFINE_PROPERTY(DockingWindow, WindowGroupName, std::nullopt)

DEFINE_PROPERTY(DockingWindow, CanAttach, std::nullopt, Affects::Nothing, &DockingWindow::UpdateCanAttachResolved)
DEFINE_PROPERTY(DockingWindow, CanClose, std::nullopt, Affects::Nothing, &DockingWindow::UpdateCanCloseResolved)
DEFINE_PROPERTY(DockingWindow, CanDock, std::nullopt, Affects::Nothing, &DockingWindow::UpdateCanDockResolved)
DEFINE_PROPERTY(DockingWindow, CanDragTab, std::nullopt, Affects::Nothing, &DockingWindow::UpdateCanDragTabResolved)
DEFINE_PROPERTY(DockingWindow, CanDragToLinkedDockSites, std::nullopt, Affects::Nothing,
                &DockingWindow::UpdateCanDragToLinkedDockSitesResolved)
DEFINE_PROPERTY(DockingWindow, CanFloat, std::nullopt, Affects::Nothing, &DockingWindow::UpdateCanFloatResolved)
DEFINE_PROPERTY(DockingWindow, CanStandardMdiMaximize, std::nullopt, Affects::Nothing,
                &DockingWindow::NotifyPrimaryMdiHostChanged)
DEFINE_PROPERTY(DockingWindow, CanStandardMdiMinimize, std::nullopt, Affects::Nothing,
                &DockingWindow::NotifyPrimaryMdiHostChanged)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanAttachResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanBecomeDocumentResolved, true, Affects::Nothing, &DockingWindow::UpdateCommands)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanCloseResolved, true, Affects::Nothing, &DockingWindow::OnCanCloseResolvedChanged)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanDockResolved, true, Affects::Nothing, &DockingWindow::UpdateCommands)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanDragTabResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanDragToLinkedDockSitesResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanFloatResolved, true, Affects::Nothing, &DockingWindow::UpdateCommands)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanStandardMdiMaximizeResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanStandardMdiMinimizeResolved, true)

DEFINE_PROPERTY(DockingWindow, ContainerDockedSize, Size(200, 200))
DEFINE_PROPERTY(DockingWindow, ContainerMinSize, Size(30, 30))
DEFINE_PROPERTY(DockingWindow, ContainerMaxSize, Size(platform::Infinity, platform::Infinity))
DEFINE_PROPERTY(DockingWindow, SizeToContentModes, docking::SizeToContentModes::None)
DEFINE_PROPERTY(DockingWindow, StandardMdiBounds, Rect::Empty)
DEFINE_PROPERTY(DockingWindow, StandardMdiWindowState, WindowState::Normal)

DEFINE_PROPERTY(DockingWindow, State, DockingWindowState::Docked, Affects::Nothing, &DockingWindow::StateHasChanged)
DEFINE_PROPERTY(DockingWindow, IsOpen, false, Affects::Nothing, &DockingWindow::OnIsOpenChanged)
DEFINE_PROPERTY(DockingWindow, IsActive, false, Affects::Nothing, &DockingWindow::OnIsActiveChanged)
DEFINE_PROPERTY(DockingWindow, IsFloating, false, Affects::Nothing, &DockingWindow::OnIsFloatingChanged)
DEFINE_PROPERTY(DockingWindow, IsSelected, false, Affects::Nothing, &DockingWindow::IsSelectedHasChanged)
DEFINE_PROPERTY(DockingWindow, IsCurrentlyOpen, false, Affects::Nothing, &DockingWindow::OnIsCurrentlyOpenChanged)
DEFINE_PROPERTY(DockingWindow, LastActiveDateTime, base::DateTime())
DEFINE_PROPERTY(DockingWindow, LastCloseReason, DockingWindowCloseReason::Other)

namespace {

/// Sets a flag as long as it lives.
class Flag {
public:
    // Remembers the former value instead of assuming false. When two are nested on one flag, the
    // inner one finds true and puts true back, so the flag stays up until the outer one ends.
    explicit Flag(bool& flag) : flag(flag), former(std::exchange(flag, true)) {}
    // Runs during an exception too, so a setter that throws does not leave the flag up.
    ~Flag() { flag = former; }

private:
    bool& flag;
    bool former;
};

}  // namespace

DockingWindow::DockingWindow(bool isContainerForItem) : isContainerForItem(isContainerForItem) {}

DockingWindow::~DockingWindow() = default;

void DockingWindow::OnConstructed() {
    ContentControl::OnConstructed();
    // The default id is the same for all windows, and containers look up windows by id, so each
    // one needs its own from the start.
    SetUniqueId(base::Guid::NewGuid());
}

const Ref<platform::DataTemplate>& DockingWindow::EmptyTemplate() {
    // Made on the first call and then shared, so it is there for the property defaults whatever
    // the order in which they are set up. It builds nothing, which spares users of the property a
    // null template.
    static const auto empty = Make<platform::DataTemplate>([] { return nullptr; });
    return empty;
}

std::u16string DockingWindow::ToString() const {
    // A window of type T titled Output gives "T[Title=Output]"; without a title nothing follows
    // the equals sign.
    return base::FormatText(u"{0}[Title={1}]", {GetType().Name(), Title().value_or(u"")});
}

docking::DockSite& DockingWindow::RequiredDockSite() const {
    // For operations that make no sense without a site. Those that may quietly do nothing ask
    // GetDockSite themselves.
    if (auto* site = GetDockSite()) return *site;
    throw base::InvalidOperationException(SR::GetString(SRName::ExDockingWindowNoDockSiteRegistered));
}

// --- Where it stands

Ref<DockingWindowContainerBase> DockingWindow::ParentContainer() const {
    // Null as well when the active container is of another kind.
    return base::As<DockingWindowContainerBase>(ParentActiveContainer());
}

Ref<TabbedMdiHost> DockingWindow::ParentTabbedMdiHost() const {
    auto container = base::As<TabbedMdiContainer>(ParentActiveContainer());
    return container ? container->MdiHost() : nullptr;
}

docking::DockHost* DockingWindow::GetDockHost() const {
    // The host is not stored but asked of the container, so the answer follows the window when it
    // moves. A window without a container has no host.
    auto container = ParentContainer();
    return container ? container->GetDockHost() : nullptr;
}

void DockingWindow::SetParentActiveContainer(const Ref<IActiveContainer>& value) {
    parentActiveContainer = value;
}

void DockingWindow::SetDockSite(const Ref<docking::DockSite>& value) {
    auto former = dockSite.lock();
    // Setting the same site again must neither register the window twice nor raise the event.
    if (value == former) return;
    // Keeps the window alive through the change, even if the former site held the last reference.
    auto self = RefOf(this);
    // A dock site that refuses the window says so before anything has changed.
    if (value) value->CheckCanRegister(*this);
    // The former site tells whether the window was made for an item, and the new one is told in
    // turn. Without a former site this is false.
    bool wasContainerForItem = former && former->EnsureDockingWindowUnregistered(self);
    dockSite = value;
    if (value) value->EnsureDockingWindowRegistered(self, wasContainerForItem);
    // Comes after dockSite is set, because the updates in it ask GetDockSite and must find the new
    // site.
    OnDockSiteChanged(former.get(), value.get());
    // The site is not among the properties defined above, so its change has to be announced by
    // hand.
    propertyChanged.Raise(*this, {u"DockSite"});
}

void DockingWindow::OnDockSiteChanged(docking::DockSite*, docking::DockSite*) {
    // Runs with the new site in place, or with none when the window has just left one.
    UpdateResolvedProperties();
    UpdateCommands();
}

int DockingWindow::GetIndexInContainer() const {
    auto container = ParentActiveContainer();
    if (auto* mdiContainer = dynamic_cast<const IMdiContainer*>(container.get())) {
        // The order of MDI windows is known to their host, so the container passes the question
        // on. Without a host the answer is -1.
        return mdiContainer->GetMdiHost() ? mdiContainer->GetMdiHost()->GetIndexInContainer(*this) : -1;
    }
    auto tools = base::As<ToolWindowContainer>(container);
    // Tools are found by UniqueId, not by address. A window in no container, or in one of another
    // kind, gives -1.
    return tools ? tools->Windows().IndexOf(UniqueId()) : -1;
}

void DockingWindow::BringToFront() {
    // Without a container there is nothing to be in front of, and the call has no effect.
    if (auto container = ParentActiveContainer()) container->SelectWindow(RefOf(this));
}

// --- Size

Size DockingWindow::ContainerDockedSizeResolved() const {
    auto size = ContainerDockedSize();
    // Infinity and the largest double both stand for no size. Width and height fall back on their
    // own: an infinite width with a height of 350 becomes 200 by 350.
    auto isNone = [](double length) { return std::isinf(length) || length == std::numeric_limits<double>::max(); };
    return {isNone(size.width) ? 200 : size.width, isNone(size.height) ? 200 : size.height};
}

Size DockingWindow::ContainerMinSizeResolved() const {
    return ContainerMinSize();
}

Size DockingWindow::ContainerMaxSizeResolved() const {
    auto min = ContainerMinSizeResolved();
    auto max = ContainerMaxSize();
    // The minimum wins where the two contradict each other: a minimum of 30 and a maximum of 20
    // give 30, so the range is not turned around.
    return {std::max(min.width, max.width), std::max(min.height, max.height)};
}

// --- Properties that move the window, or follow it

void DockingWindow::StateHasChanged(DockingWindowState oldValue, DockingWindowState newValue) {
    // The property already has its new value here. If OnStateChanged throws, the old one is put
    // back and the exception goes on to whoever set the state. currentState is set only after
    // success and so names the last state that took effect.
    try {
        OnStateChanged(oldValue, newValue);
    } catch (...) {
        // Comes through StateHasChanged once more, with the values swapped and the flag up, which
        // leaves currentState at the old value.
        SetStateWithoutLayoutUpdate(oldValue);
        throw;
    }
    currentState = newValue;
    UpdateCommands();
}

void DockingWindow::SetStateWithoutLayoutUpdate(DockingWindowState value) {
    // StateHasChanged still runs under the flag, so currentState and the commands follow this way
    // of setting the state too.
    Flag ignoring(ignoresStateChanges);
    SetState(value);
}

void DockingWindow::OnIsOpenChanged() {
    // Without a site the value is merely kept, as there is no layout to open the window in. The
    // flag marks changes that only report what the layout has done.
    if (ignoresIsOpenChanges || !GetDockSite()) return;
    if (IsOpen()) {
        Open();
    } else {
        Close();
    }
}

void DockingWindow::SetIsOpenWithoutLayoutUpdate(bool value) {
    // Opens or closes nothing: OnIsOpenChanged sees the flag and returns.
    Flag ignoring(ignoresIsOpenChanges);
    SetIsOpen(value);
}

void DockingWindow::OnIsCurrentlyOpenChanged() {
    // With no site to carry out an operation, IsOpen simply follows.
    if (!GetDockSite()) UpdateIsOpenFromIsCurrentlyOpen();
    UpdateCommands();
}

void DockingWindow::OnIsActiveChanged() {
    // Losing activity asks for nothing here; the moment of last activity stays as it was.
    if (!IsActive()) return;
    SetLastActiveDateTime(NextMoment());
    auto* site = GetDockSite();
    // If the site already counts this window as the active one, the property only follows.
    // Activating again would go round in a circle.
    if (site && site->ActiveWindow().get() != this) Activate();
}

void DockingWindow::IsSelectedHasChanged() {
    // Done before OnIsSelectedChanged, so that the container has been asked to select the window
    // by then. Clearing the property selects no other window in its place.
    if (IsSelected()) BringToFront();
    OnIsSelectedChanged();
}

void DockingWindow::UpdateIsFloating() {
    auto* site = GetDockSite();
    auto* host = GetDockHost();
    // While a window changes sites, its host may still belong to another one. The property then
    // keeps its value.
    if (!site || !host || host->GetDockSite() != site) return;
    // This states where the window already is. Without the flag, OnIsFloatingChanged would take it
    // for a wish and move the window.
    Flag ignoring(ignoresIsFloatingChanges);
    SetIsFloating(host->IsFloatingDockHost());
}

void DockingWindow::OnIsFloatingChanged() {
    auto* site = GetDockSite();
    // A closed window has no place to move from, so the value is only kept.
    if (ignoresIsFloatingChanges || !site || !IsCurrentlyOpen()) return;
    // Floating has one way, coming back has two. A tool whose last state was Docked returns to the
    // primary dock host. Documents, and tools in another state, go among the documents, provided
    // there is a primary MDI host; otherwise nothing moves.
    if (IsFloating()) {
        Float();
    } else if (base::As<ToolWindow>(this) && currentState == DockingWindowState::Docked) {
        LayoutChangeProcessor::Windows self{RefOf(this)};
        LayoutChangeProcessor(*site).Dock(self, DockingWindowState::Docked, site->PrimaryDockHost());
    } else if (site->PrimaryMdiHost()) {
        LayoutChangeProcessor(*site).MoveToMdi(RefOf(this), site->PrimaryDockHost());
    }
}

void DockingWindow::OnGotFocus(platform::RoutedEventArgs& arguments) {
    // The original source is where the event began, which can be an element deep inside the
    // content and not this window.
    lastFocusedElement = arguments.OriginalSource();
    ContentControl::OnGotFocus(arguments);
}

// --- What follows from other settings

void DockingWindow::UpdateTabTextResolved() {
    // Only a TabText that is not set gives way to the title. With the title Output, no TabText
    // shows Output, but an empty TabText shows an empty tab.
    SetValue(TabTextResolvedProperty(), TabText() ? TabText() : Title());
}

void DockingWindow::OnCanCloseResolvedChanged() {
    // The host and the container show close buttons of their own and have to ask again. A closed
    // window may have neither.
    if (auto* host = GetDockHost()) host->CanCloseRequeryRequested().Raise(*host, nullptr);
    if (auto container = ParentContainer()) container->UpdateCommandsAndTitleBarButtonVisibility();
    UpdateCommands();
}

void DockingWindow::UpdateCanBecomeDocumentResolved() {
    // At this level nothing speaks against it, whatever the site.
    SetValue(CanBecomeDocumentResolvedProperty(), true);
}

void DockingWindow::NotifyPrimaryMdiHostChanged() {
    // Not set counts as allowed; only an explicit false forbids. Besides its use in
    // UpdateResolvedProperties, this is the callback of both settings, so a change of one writes
    // both results.
    SetValue(CanStandardMdiMaximizeResolvedProperty(), CanStandardMdiMaximize().value_or(true));
    SetValue(CanStandardMdiMinimizeResolvedProperty(), CanStandardMdiMinimize().value_or(true));
}

void DockingWindow::UpdateResolvedProperties() {
    // A new site can change what is allowed, so all of these are worked out again, and last of all
    // whether the window floats.
    UpdateCanAttachResolved();
    UpdateCanBecomeDocumentResolved();
    UpdateCanCloseResolved();
    UpdateCanDockResolved();
    UpdateCanDragTabResolved();
    UpdateCanDragToLinkedDockSitesResolved();
    UpdateCanFloatResolved();
    NotifyPrimaryMdiHostChanged();
    UpdateIsFloating();
}

void DockingWindow::UpdateCommands() {}

void DockingWindow::RaiseDefaultLocationRequestedEvent(DockingWindowDefaultLocationEventArgs& arguments) {
    // The window's own handler goes first, so subscribers see what it has filled in and can still
    // change it: both get the same arguments.
    OnDefaultLocationRequested(arguments);
    defaultLocationRequested.Raise(*this, arguments);
}

// --- Operations

void DockingWindow::Activate(bool focus) {
    // Throws without a dock site, before anything has changed.
    LayoutChangeProcessor(RequiredDockSite()).Activate(RefOf(this), focus);
}

void DockingWindow::Open() {
    LayoutChangeProcessor(RequiredDockSite()).Open(RefOf(this));
}

bool DockingWindow::Close() {
    auto* site = GetDockSite();
    // Without a site the answer is false and not an exception, so OnIsOpenChanged and others can
    // call this freely.
    return site && LayoutChangeProcessor(*site).Close(RefOf(this), DockingWindowCloseReason::Close, false, true);
}

void DockingWindow::Destroy() {
    // Without a site there is no layout to take the window out of.
    if (auto* site = GetDockSite()) LayoutChangeProcessor(*site).Destroy(RefOf(this));
}

void DockingWindow::MoveToMdi(docking::DockHost* dockHost) {
    LayoutChangeProcessor(RequiredDockSite()).MoveToMdi(RefOf(this), RefOf(dockHost));
}

void DockingWindow::MoveToIndex(int index) {
    LayoutChangeProcessor(RequiredDockSite()).MoveToIndexInContainer(RefOf(this), index);
}

void DockingWindow::MoveToLast() {
    // Leaves it to the processor to bring the index into range, so the number of windows need not
    // be known here.
    MoveToIndex(std::numeric_limits<int>::max());
}

static Ref<TabbedMdiContainer> NextContainer(const DockingWindow& window, bool forward) {
    // Null for a window that is not in a tabbed MDI container, and when the search finds no other
    // container in that direction.
    auto container = base::As<TabbedMdiContainer>(window.ParentContainer());
    return container ? SplitContainer::FindNextContainer<TabbedMdiContainer>(*container, forward) : nullptr;
}

static bool MoveTo(const Ref<DockingWindow>& window, const Ref<TabbedMdiContainer>& container) {
    // No neighbour is an ordinary case: the answer is false and the layout stays as it is.
    if (!container) return false;
    LayoutChangeProcessor::Windows windows{window};
    // The window takes on the state of the container that it joins.
    LayoutChangeProcessor(*window->GetDockSite()).Dock(windows, container->State(), container);
    return true;
}

bool DockingWindow::CanMoveToNextContainer() const {
    // Makes the same search as MoveToNextContainer, so the two agree as long as the layout does
    // not change in between.
    return NextContainer(*this, true) != nullptr;
}

bool DockingWindow::CanMoveToPreviousContainer() const {
    return NextContainer(*this, false) != nullptr;
}

bool DockingWindow::MoveToNextContainer() {
    return MoveTo(RefOf(this), NextContainer(*this, true));
}

bool DockingWindow::MoveToPreviousContainer() {
    return MoveTo(RefOf(this), NextContainer(*this, false));
}

}  // namespace veltramond::docking
