/*
 * Ties the properties of a docking window to the place it has in the layout, in both directions.
 * Setting State, IsOpen, IsActive, IsFloating or IsSelected leads to a move, usually carried out
 * by a LayoutChangeProcessor made for the dock site. Flags such as ignoresStateChanges let the
 * layout write its own outcome back into those properties without starting another move.
 * Permissions such as CanClose are optional and are resolved into read-only values by asking the
 * window first and then wider holders. The window holds its dock site weakly, and SetDockSite
 * governs the order in which it leaves one site and registers with another.
 */
#include "veltramond/docking/windows/docking_window.h"

#include "veltramond/base/string_table.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/panels/auto_hide_tab_strip.h"
#include "veltramond/docking/string_resources.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/platform/markup/data_template.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace veltramond::docking {

using platform::Affects;

// The method given last to a definition runs when that property changes, which is how a plain
// setter can move the window or refresh its commands. Settings that default to std::nullopt are
// undecided rather than false, and Resolve looks further for them; their Resolved partners start
// as true.
DEFINE_PROPERTY(DockingWindow, Title, std::nullopt, Affects::Nothing, &DockingWindow::UpdateTabTextResolved)
DEFINE_PROPERTY(DockingWindow, Description, std::nullopt)
DEFINE_PROPERTY(DockingWindow, ImageSource, nullptr, Affects::Nothing, &DockingWindow::OnImageSourceChanged)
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

DEFINE_PROPERTY(DockingWindow, CanAttach, std::nullopt, Affects::Nothing, &DockingWindow::OnSettingChanged)
DEFINE_PROPERTY(DockingWindow, CanClose, std::nullopt, Affects::Nothing, &DockingWindow::OnCanCloseChanged)
DEFINE_PROPERTY(DockingWindow, CanDock, std::nullopt, Affects::Nothing, &DockingWindow::OnSettingChanged)
DEFINE_PROPERTY(DockingWindow, CanDragTab, std::nullopt, Affects::Nothing, &DockingWindow::OnSettingChanged)
DEFINE_PROPERTY(DockingWindow, CanDragToLinkedDockSites, std::nullopt, Affects::Nothing, &DockingWindow::OnSettingChanged)
DEFINE_PROPERTY(DockingWindow, CanFloat, std::nullopt, Affects::Nothing, &DockingWindow::OnSettingChanged)
DEFINE_PROPERTY(DockingWindow, CanStandardMdiMaximize, std::nullopt, Affects::Nothing, &DockingWindow::OnSettingChanged)
DEFINE_PROPERTY(DockingWindow, CanStandardMdiMinimize, std::nullopt, Affects::Nothing, &DockingWindow::OnSettingChanged)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanAttachResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanBecomeDocumentResolved, true, Affects::Nothing, &DockingWindow::RefreshCommands)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanCloseResolved, true, Affects::Nothing, &DockingWindow::OnCanCloseResolvedChanged)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanDockResolved, true, Affects::Nothing, &DockingWindow::RefreshCommands)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanDragTabResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanDragToLinkedDockSitesResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanFloatResolved, true, Affects::Nothing, &DockingWindow::RefreshCommands)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanStandardMdiMaximizeResolved, true)
DEFINE_READ_ONLY_PROPERTY(DockingWindow, CanStandardMdiMinimizeResolved, true)

DEFINE_PROPERTY(DockingWindow, ContainerDockedSize, DefaultDockedSize)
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
DEFINE_PROPERTY(DockingWindow, LastActiveDateTime, base::DateTime())
DEFINE_PROPERTY(DockingWindow, LastCloseReason, DockingWindowCloseReason::Other)

DockingWindow::DockingWindow(bool isContainerForItem) : isContainerForItem(isContainerForItem) {}

DockingWindow::~DockingWindow() = default;

// The default of UniqueId is one value shared by all instances, so each window draws its own here.
// GetIndexInContainer finds tool windows by that id, so it has to be distinct within a container.
void DockingWindow::OnConstructed() {
    ContentControl::OnConstructed();
    SetUniqueId(base::Guid::NewGuid());
    adapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    adapter->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed);
    pointerPressed =
        adapter->PointerPressed().Subscribe([this](auto&, auto& arguments) { OnPointerPressedOver(arguments); });
    CreateCommands();
}

// The template is a local static, made at the first call, because property definitions above ask
// for it during static initialization. Both template properties share the one instance.
const Ref<platform::DataTemplate>& DockingWindow::EmptyTemplate() {
    static const auto empty = Make<platform::DataTemplate>([] { return nullptr; });
    return empty;
}

std::u16string DockingWindow::ToString() const {
    return base::FormatText(u"{0}[Title={1}]", {GetType().Name(), Title().value_or(u"")});
}

// For operations that make no sense without a dock site, such as Open and Activate: they throw.
// Close and Destroy test GetDockSite themselves and do nothing without one.
docking::DockSite& DockingWindow::RequiredDockSite() const {
    if (auto* site = GetDockSite()) return *site;
    throw base::InvalidOperationException(SR::GetString(SRName::ExDockingWindowNoDockSiteRegistered));
}

// --- Where it stands

Ref<DockingWindowContainerBase> DockingWindow::ParentContainer() const {
    // Null both when the window is in no container and when its container is of another kind, so
    // callers test the result.
    return base::As<DockingWindowContainerBase>(ParentActiveContainer());
}

docking::DockHost* DockingWindow::GetDockHost() const {
    auto container = ParentActiveContainer();
    return container ? container->GetDockHost() : nullptr;
}

// Answers from the layout, not from the IsOpen property, which may be ahead of the layout or
// behind it during a change. A host that belongs to another dock site does not count as open.
bool DockingWindow::IsCurrentlyOpen() const {
    auto* site = GetDockSite();
    auto* host = GetDockHost();
    return site && host && host->GetDockSite() == site;
}

void DockingWindow::SetParentActiveContainer(const Ref<IActiveContainer>& value) {
    // Stored before anything else, since the commands updated below depend on where the window now
    // stands.
    parentActiveContainer = value;
    // The frame of a document stands in the place of its host.
    auto holder = std::dynamic_pointer_cast<LayoutPart>(value);
    if (holder || !value) StandIn(holder);
    UpdateCommands();
    // With a dock site, IsOpen is not touched here; the rest is only for windows in a layout of
    // their own.
    if (GetDockSite()) return;
    // In a layout without a dock site it is to be open at the start, unless somebody has said otherwise.
    base::Temporarily ignoring(ignoresIsOpenChanges, true);
    if (value && !Own(IsOpenProperty())) ChangeValue(IsOpenProperty(), true);
    // Leaving the container takes back the value given above, so IsOpen falls to its default,
    // false. A bound property is left alone, because clearing it would remove the binding.
    if (!value && IsOpen() && !GetBindingExpression(IsOpenProperty())) ClearValue(IsOpenProperty());
}

void DockingWindow::Introduce(const Ref<docking::DockSite>& dockSite, std::optional<std::u16string> serializationId,
                              std::optional<std::u16string> title, Ref<platform::ImageSource> imageSource,
                              const Value& content) {
    SetSerializationId(std::move(serializationId));
    SetTitle(std::move(title));
    SetImageSource(std::move(imageSource));
    SetContent(content);
    // Comes last, so that the dock site finds the id, title, image and content already in place
    // when it registers the window.
    SetDockSite(dockSite);
}

// Does nothing if the window is already there. A move from site A to site B takes two passes: the
// first hands the window to Destroy on A with B as the target and returns; the second arrives
// while A is unregistering it and does the work below.
void DockingWindow::SetDockSite(const Ref<docking::DockSite>& value) {
    auto former = dockSite.lock();
    if (value == former) return;
    // Keeps the window alive to the end of the method, even if the former dock site held the last
    // reference to it.
    auto self = RefOf(this);
    // A dock site that refuses the window says so before anything has changed.
    if (value) value->CheckCanRegister(*this);
    // It leaves the layout there first, and comes here again.
    if (former && !former->IsUnregistering(*this)) return LayoutChangeProcessor(*former).Destroy(self, value);
    // Cleared before the former site unregisters the window. If the pointer is set again
    // afterwards, a handler must have done it, and that is what isElsewhere detects.
    dockSite.reset();
    bool wasContainerForItem = former && former->EnsureDockingWindowUnregistered(self);
    // A handler may have sent it to another dock site.
    bool isElsewhere = !dockSite.expired();
    if (!isElsewhere) dockSite = value;
    // The nested call has already registered the window and reported the change, so going on would
    // register it twice.
    if (isElsewhere) return;
    if (!ParentActiveContainer()) StandIn(nullptr);
    // The window already points at the new site while it is being registered. Whether it was made
    // for an item at the former site is passed along, and is false if there was no former site.
    if (value) value->EnsureDockingWindowRegistered(self, wasContainerForItem);
    OnDockSiteChanged(former.get(), value.get());
    propertyChanged.Raise(*this, {u"DockSite"});
}

// Null when there is no dock site or it no longer exists, since the window does not keep it alive.
Ref<LayoutPart> DockingWindow::Home() const {
    return dockSite.lock();
}

/// Without data, or with a mistake in the path, a binding says nothing about where the window is to stand: the layout stays.
bool DockingWindow::KeepsUnreadValue(const platform::DependencyProperty& property) const {
    static const std::array kept{&StateProperty(), &IsOpenProperty(), &IsActiveProperty(), &IsFloatingProperty(),
                                 &IsSelectedProperty()};
    // Compares addresses: each property is a single object, so identity is enough.
    return std::ranges::find(kept, &property) != kept.end();
}

void DockingWindow::OnDockSiteChanged(docking::DockSite*, docking::DockSite*) {
    UpdateResolvedProperties();
    UpdateCommands();
}

// A document is counted by its MDI host, a tool window by its container. The result is -1 when
// there is no container, when it is of neither kind, or when an MDI container has no host yet.
int DockingWindow::GetIndexInContainer() const {
    auto container = ParentActiveContainer();
    if (auto* mdiContainer = dynamic_cast<const IMdiContainer*>(container.get())) {
        return mdiContainer->GetMdiHost() ? mdiContainer->GetMdiHost()->GetIndexInContainer(*this) : -1;
    }
    auto tools = base::As<ToolWindowContainer>(container);
    return tools ? tools->Windows().IndexOf(UniqueId()) : -1;
}

void DockingWindow::BringToFront() {
    if (auto container = ParentActiveContainer()) container->SelectWindow(RefOf(this));
}

// --- Size

Size DockingWindow::ContainerDockedSizeResolved() const {
    auto size = ContainerDockedSize();
    // Infinity and the largest double both mean that no size was given. Each side is judged alone:
    // an infinite width with a height of 150 gives 200 by 150.
    auto isNone = [](double length) { return std::isinf(length) || length == std::numeric_limits<double>::max(); };
    return {isNone(size.width) ? 200 : size.width, isNone(size.height) ? 200 : size.height};
}

Size DockingWindow::ContainerMinSizeResolved() const {
    return ContainerMinSize();
}

// The minimum wins over a smaller maximum, so the range is never inverted: a minimum width of 300
// with a maximum of 200 gives 300.
Size DockingWindow::ContainerMaxSizeResolved() const {
    auto min = ContainerMinSizeResolved();
    auto max = ContainerMaxSize();
    return {std::max(min.width, max.width), std::max(min.height, max.height)};
}

// --- Properties that move the window, or follow it

void DockingWindow::StateHasChanged(DockingWindowState oldValue, DockingWindowState newValue) {
    // currentState holds the last state that was settled, while the property already has the
    // requested one. If the move throws, the property goes back to currentState before the
    // exception travels on.
    try {
        OnStateChanged(oldValue, newValue);
    } catch (...) {
        SetStateWithoutLayoutUpdate(currentState);
        throw;
    }
    // Somebody may have prevented the move.
    if (!ignoresStateChanges) SetStateWithoutLayoutUpdate(IsCurrentlyOpen() ? currentState : newValue);
}

void DockingWindow::SetStateWithoutLayoutUpdate(DockingWindowState value) {
    base::Temporarily ignoring(ignoresStateChanges, true);
    ChangeValue(StateProperty(), value);
    // Follows the property change, so callbacks of that change still see the former currentState.
    // Commands are updated only if the settled state differs.
    if (std::exchange(currentState, value) != value) UpdateCommands();
}

void DockingWindow::OnIsOpenChanged() {
    // Without a dock site there is nothing to open the window in, so the value is merely stored;
    // SetParentActiveContainer looks after that case.
    if (ignoresIsOpenChanges || !GetDockSite()) return;
    try {
        // The cast drops the result of Close, so that both branches have the type void.
        IsOpen() ? Open() : void(Close());
    } catch (...) {
        UpdateIsOpenFromIsCurrentlyOpen();
        throw;
    }
}

// For bringing the property in line with a layout that has already changed: the flag makes
// OnIsOpenChanged return before it opens or closes anything.
void DockingWindow::SetIsOpenWithoutLayoutUpdate(bool value) {
    base::Temporarily ignoring(ignoresIsOpenChanges, true);
    ChangeValue(IsOpenProperty(), value);
}

void DockingWindow::OnIsActiveChanged() {
    if (!IsActive()) return;
    ChangeValue(LastActiveDateTimeProperty(), NextMoment());
    auto* site = GetDockSite();
    // The dock site may itself have set IsActive while activating this window. Asking for its
    // active window first avoids activating it a second time.
    if (site && site->ActiveWindow().get() != this) Activate();
}

// Only selecting moves anything. A deselected window stays where it is until another is brought to
// the front, but OnIsSelectedChanged hears of both.
void DockingWindow::IsSelectedHasChanged() {
    if (IsSelected()) BringToFront();
    OnIsSelectedChanged();
}

void DockingWindow::UpdateIsFloating() {
    auto* site = GetDockSite();
    auto* host = GetDockHost();
    // A closed window keeps its last value, as no host can say whether it floats.
    if (!site || !host || host->GetDockSite() != site) return;
    base::Temporarily ignoring(ignoresIsFloatingChanges, true);
    ChangeValue(IsFloatingProperty(), host->IsFloatingDockHost());
}

// Setting false brings a floating window back to the primary dock host. A tool window whose
// settled state is Docked is docked there; others go to the MDI area, if there is one. A closed
// window is not moved.
void DockingWindow::OnIsFloatingChanged() {
    auto* site = GetDockSite();
    if (ignoresIsFloatingChanges || !site || !IsCurrentlyOpen()) return;
    if (IsFloating()) {
        Float();
    } else if (base::As<ToolWindow>(this) && currentState == DockingWindowState::Docked) {
        LayoutChangeProcessor::Windows self{RefOf(this)};
        LayoutChangeProcessor(*site).Dock(self, DockingWindowState::Docked, site->PrimaryDockHost());
    } else if (site->PrimaryMdiHost()) {
        LayoutChangeProcessor(*site).MoveToMdi(RefOf(this), site->PrimaryDockHost());
    }
    // Some cannot go there.
    UpdateIsFloating();
}

void DockingWindow::OnPointerPressedOver(const ui::InputPointerButtonEventArgs& arguments) {
    // A press that a child has handled does not activate the window, nor does one while focus is
    // already inside, where activating again could take focus from the element that has it.
    if (!arguments.Handled() && GetDockSite() && !FocusHelper::IsFocusWithin(*this)) Activate();
}

void DockingWindow::OnGotFocus(platform::RoutedEventArgs& arguments) {
    lastFocusedElement = arguments.OriginalSource();
    ContentControl::OnGotFocus(arguments);
}

// --- What follows from other settings

void DockingWindow::UpdateTabTextResolved() {
    // The tab text wins if it is set, otherwise the title is used: a title of "Output" with no tab
    // text shows "Output". Both properties call this method, so the order in which they are set
    // does not matter.
    SetValue(TabTextResolvedProperty(), TabText() ? TabText() : Title());
}

/// Those that every window has.
const std::vector<DockingWindow::ResolvedSetting>& DockingWindow::SharedResolvedSettings() {
    using Host = StandardMdiHost;
    // The sources stand in order of precedence: the window's own setting, then that of the
    // standard MDI host. Resolve stops at the first that has a value.
    static const std::vector<ResolvedSetting> settings{
        {CanStandardMdiMaximizeResolvedProperty(), {&CanStandardMdiMaximizeProperty(), &Host::CanWindowsMaximizeProperty()}},
        {CanStandardMdiMinimizeResolvedProperty(), {&CanStandardMdiMinimizeProperty(), &Host::CanWindowsMinimizeProperty()}},
    };
    return settings;
}

// Finds the object on which a source setting is to be read, judged by the type that owns the
// property. Null means that there is no such holder now, for instance when the primary MDI host is
// a tabbed one and the setting belongs to the standard one.
Ref<platform::DependencyObject> DockingWindow::HolderOf(const platform::DependencyProperty& setting) const {
    auto site = dockSite.lock();
    const auto& owner = setting.OwnerType();
    if (owner == docking::DockSite::StaticType()) return site;
    if (owner == StandardMdiHost::StaticType()) return site ? base::As<StandardMdiHost>(site->PrimaryMdiHost()) : nullptr;
    if (owner == TabbedMdiHost::StaticType()) {
        auto container = base::As<TabbedMdiContainer>(ParentActiveContainer());
        return container ? container->MdiHost() : nullptr;
    }
    return RefOf(const_cast<DockingWindow*>(this));
}

// The first source with a value decides, and with none the answer is true. If the window leaves
// CanStandardMdiMaximize unset and the host says false, the result is false; if the window says
// true, the host is not asked.
void DockingWindow::Resolve(const ResolvedSetting& setting) {
    bool isAllowed = true;
    for (const auto* source : setting.sources) {
        auto holder = HolderOf(*source);
        auto value = holder ? holder->GetValue(*source) : Value();
        if (value.IsNull()) continue;
        isAllowed = value.As<bool>();
        break;
    }
    SetValue(setting.resolved, isAllowed);
}

// Resolves only the settings that list the changed property among their sources, whether it
// changed on the window or on one of the wider holders.
void DockingWindow::UpdateWhatFollowsFrom(const platform::DependencyProperty& source) {
    for (const auto* settings : {&ResolvedSettings(), &SharedResolvedSettings()}) {
        for (const auto& setting : *settings) {
            if (std::ranges::find(setting.sources, &source) != setting.sources.end()) Resolve(setting);
        }
    }
}

// Needed when the dock site changes, because the wider holders change with it and any resolved
// value may be out of date.
void DockingWindow::UpdateResolvedProperties() {
    for (const auto* settings : {&ResolvedSettings(), &SharedResolvedSettings()}) {
        for (const auto& setting : *settings) Resolve(setting);
    }
    UpdateIsFloating();
}

void DockingWindow::OnCanCloseChanged(const platform::PropertyChange& change) {
    OnSettingChanged(change);
    bool isOpenDocument = IsCurrentlyOpen() && currentState == DockingWindowState::Document;
    // Closing documents is also a matter for commands of the dock site, which have to be asked
    // again when an open document changes its setting.
    if (GetDockSite() && isOpenDocument) GetDockSite()->UpdateDocumentCommands();
}

void DockingWindow::OnCanCloseResolvedChanged() {
    if (auto* host = GetDockHost()) host->CanCloseRequeryRequested().Raise(*host, nullptr);
    RefreshCommands();
}

void DockingWindow::RefreshCommands() {
    UpdateCommands();
    // The container shows commands and title bar buttons of its own, so refreshing those of the
    // window alone would leave them stale.
    if (auto container = ParentContainer()) container->UpdateCommandsAndTitleBarButtonVisibility();
}

/// Tabs of hidden windows have more room with an image than without.
void DockingWindow::OnImageSourceChanged(const Ref<platform::ImageSource>& oldValue,
                                         const Ref<platform::ImageSource>& newValue) {
    auto* host = GetDockHost();
    // The negations compare only whether there is an image. Replacing one image with another
    // leaves the room as it is; going from none to one, or back, does not.
    if (!host || State() != DockingWindowState::AutoHide || !oldValue == !newValue) return;
    for (const auto& strip : host->AllAutoHideTabStrips()) strip->UpdateIsImageVisibleRecursive();
}

void DockingWindow::RaiseDefaultLocationRequestedEvent(DockingWindowDefaultLocationEventArgs& arguments) {
    // The override runs before the subscribers and shares the arguments with them, so a handler
    // sees what it has set and has the last word.
    OnDefaultLocationRequested(arguments);
    defaultLocationRequested.Raise(*this, arguments);
}

// --- Operations

void DockingWindow::Activate(bool focus) {
    LayoutChangeProcessor(RequiredDockSite()).Activate(RefOf(this), focus);
}

void DockingWindow::Open() {
    LayoutChangeProcessor(RequiredDockSite()).Open(RefOf(this));
}

// False without a dock site; otherwise the answer comes from the layout change.
bool DockingWindow::Close() {
    auto* site = GetDockSite();
    return site && LayoutChangeProcessor(*site).Close(RefOf(this), DockingWindowCloseReason::Close, false, true);
}

void DockingWindow::Destroy() {
    if (auto* site = GetDockSite()) LayoutChangeProcessor(*site).Destroy(RefOf(this));
}

void DockingWindow::MoveToMdi(docking::DockHost* dockHost) {
    LayoutChangeProcessor(RequiredDockSite()).MoveToMdi(RefOf(this), RefOf(dockHost));
}

void DockingWindow::MoveToIndex(int index) {
    LayoutChangeProcessor(RequiredDockSite()).MoveToIndexInContainer(RefOf(this), index);
}

void DockingWindow::MoveToLast() {
    // The largest int stands for the end, so the number of windows need not be known here;
    // MoveToIndexInContainer has to accept an index beyond the last.
    MoveToIndex(std::numeric_limits<int>::max());
}

bool DockingWindow::CloseContainerWindows(bool onlyCloseable, const DockingWindow* exception) {
    auto* site = GetDockSite();
    if (!site || !ParentActiveContainer()) return false;
    auto windows = ContainerWindows();
    // Works on a copy of the list, so the container is not touched until Close. In a group of four
    // with one that cannot be closed, CloseOthers(true) on a closeable window leaves two to close.
    // A null exception spares no window.
    std::erase_if(windows, [&](const auto& window) {
        return window.get() == exception || (onlyCloseable && !window->CanCloseResolved());
    });
    return LayoutChangeProcessor(*site).Close(windows, DockingWindowCloseReason::CloseOthers, false, true);
}

bool DockingWindow::CloseOthers(bool onlyCloseable) {
    return CloseContainerWindows(onlyCloseable, this);
}

bool DockingWindow::CloseAllInContainer(bool onlyCloseable) {
    return CloseContainerWindows(onlyCloseable, nullptr);
}

/// Those that the user sees as one group.
std::vector<Ref<DockingWindow>> DockingWindow::ContainerWindows() const {
    auto container = ParentActiveContainer();
    if (!container) return {};
    auto* frame = dynamic_cast<const IMdiContainer*>(container.get());
    // A wrapper frame holds a document on behalf of its MDI host, so its own list is not the whole
    // group. The documents of the host are taken instead.
    bool isFrame = frame && frame->IsWrapper() && frame->GetMdiHost();
    return isFrame ? frame->GetMdiHost()->GetDocuments() : container->GetWindows();
}

// Null when the window is not in a tabbed MDI container or has no neighbour in that direction. The
// CanMoveTo and MoveTo methods share this search, so they agree on the target.
static Ref<TabbedMdiContainer> NextContainer(const DockingWindow& window, bool forward) {
    auto container = base::As<TabbedMdiContainer>(window.ParentContainer());
    return container ? SplitContainer::FindNextContainer<TabbedMdiContainer>(*container, forward) : nullptr;
}

static bool MoveTo(const Ref<DockingWindow>& window, const Ref<TabbedMdiContainer>& container) {
    if (!container) return false;
    LayoutChangeProcessor::Windows windows{window};
    // The window takes the state of the container it joins. The result true means that there was a
    // target and the move was requested.
    LayoutChangeProcessor(*window->GetDockSite()).Dock(windows, container->State(), container);
    return true;
}

bool DockingWindow::CanMoveToNextContainer() const {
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

bool DockingWindow::CanMoveToNewHorizontalContainer() const {
    auto container = base::As<TabbedMdiContainer>(ParentContainer());
    // Needs at least two windows: moving the only one out would leave nothing behind to split
    // from.
    return CanDockResolved() && container && container->Windows().Count() > 1;
}

bool DockingWindow::MoveToNewHorizontalContainer() {
    // The test comes first because MoveToNewContainer relies on there being a container. The new
    // one is placed below, as horizontal refers to the way the containers lie.
    return CanMoveToNewHorizontalContainer() && MoveToNewContainer(Side::Bottom);
}

bool DockingWindow::MoveToNewVerticalContainer() {
    return CanMoveToNewVerticalContainer() && MoveToNewContainer(Side::Right);
}

/// With half of the room.
bool DockingWindow::MoveToNewContainer(Side side) {
    auto container = ParentContainer();
    auto* site = GetDockSite();
    if (!site) return false;
    auto size = ContainerDockedSize();
    // Only the side along the split is halved: a container 800 wide gives the new one 400, and the
    // height stays as set. A length of 0 means that it has not been laid out, so the stored size
    // is kept.
    if (side == Side::Right && container->ActualWidth() > 0) size.width = container->ActualWidth() / 2;
    if (side == Side::Bottom && container->ActualHeight() > 0) size.height = container->ActualHeight() / 2;
    // Stored before docking, so that the layout change finds the new size.
    ChangeValue(ContainerDockedSizeProperty(), size);
    return LayoutChangeProcessor(*site).Dock(RefOf(this), container, side);
}

bool DockingWindow::CanMoveToPrimaryMdiHost() const {
    auto* site = GetDockSite();
    // Only an open document in the primary dock host is already there. One in a floating host, or
    // a tool window docked beside the MDI area, can still be moved.
    bool isThere = IsCurrentlyOpen() && currentState == DockingWindowState::Document && GetDockHost() &&
                   GetDockHost()->IsPrimaryDockHost();
    return CanBecomeDocumentResolved() && site && site->PrimaryMdiHost() && !isThere;
}

// A window without a dock site may go to any target; one that has a site may only go to a linked
// one. The check comes before SetDockSite, so a refused move changes nothing.
void DockingWindow::MoveToLinkedDockSite(docking::DockSite& targetDockSite) {
    auto* site = GetDockSite();
    if (site == &targetDockSite) return;
    if (site && !site->IsLinkedDockSite(targetDockSite)) {
        throw base::InvalidOperationException(SR::GetString(SRName::ExDockingWindowTargetNotLinked));
    }
    SetDockSite(RefOf(&targetDockSite));
}

// An open window is dragged by the selected tab of its container, and without such a tab nothing
// happens. A closed one has no tab to drag, so it is made to float first and follows the pointer
// from there.
void DockingWindow::DragMove(const ui::InputPointerButtonEventArgs& sourceEventArgs) {
    if (IsCurrentlyOpen()) {
        auto container = ParentContainer();
        auto tab = container && container->TabControl() ? container->TabControl()->SelectedTabItem() : nullptr;
        if (tab) tab->DragMove(sourceEventArgs);
    } else if (auto* site = GetDockSite()) {
        LayoutChangeProcessor(*site).FloatAndDrag(RefOf(this), {}, sourceEventArgs);
    }
}

}  // namespace veltramond::docking
