#include "veltramond/docking/layout/standard_mdi_host.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/frame_automation_peers.h"
#include "veltramond/docking/frames/standard_mdi_window_control.h"
#include "veltramond/docking/layout/window_list.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <limits>

namespace veltramond::docking {

using platform::Affects;

DEFINE_PROPERTY(StandardMdiHost, AreWindowsMaximized, false, Affects::Nothing,
                &StandardMdiHost::AreWindowsMaximizedHasChanged)
DEFINE_PROPERTY(StandardMdiHost, AreMaximizedWindowFramesVisible, true, Affects::Nothing,
                &StandardMdiHost::UpdateIsExternalMaximizedUIRequired)
DEFINE_PROPERTY(StandardMdiHost, CanWindowsMaximize, true, Affects::Nothing, &StandardMdiHost::OnPermissionChanged)
DEFINE_PROPERTY(StandardMdiHost, CanWindowsMinimize, true, Affects::Nothing, &StandardMdiHost::OnPermissionChanged)
DEFINE_PROPERTY(StandardMdiHost, IsAutoCascadeEnabled, true)
DEFINE_PROPERTY(StandardMdiHost, IsScrollingEnabled, false, Affects::Nothing,
                [](StandardMdiHost& host) { host.UpdateVisualState(true); })
DEFINE_READ_ONLY_PROPERTY(StandardMdiHost, IsExternalMaximizedUIRequired, false)

/// Those that the hosts of floating windows take over from the first one.
static const std::vector<const platform::DependencyProperty*>& SharedSettings() {
    using Host = StandardMdiHost;
    static const std::vector<const platform::DependencyProperty*> settings{
        &Host::AreMaximizedWindowFramesVisibleProperty(),
        &Host::CanWindowsMaximizeProperty(),
        &Host::CanWindowsMinimizeProperty(),
        &Host::IsAutoCascadeEnabledProperty(),
        &Host::IsScrollingEnabledProperty(),
    };
    return settings;
}

StandardMdiHost::StandardMdiHost()
    : windows(Make<WindowList>(
          [this](const auto& window) { static_cast<const WindowList&>(*windows).Admit(window, GetDockSite()); },
          [this](const auto&) { OnWindowsChanged(); })) {}

StandardMdiHost::~StandardMdiHost() {
    static_cast<WindowList&>(*windows).Leave();
}

void StandardMdiHost::OnConstructed() {
    MdiHostBase::OnConstructed();
    auto command = [&](void (StandardMdiHost::*execute)()) {
        return Make<ui::DelegateCommand>(
            RefTo(this), [this, execute](auto&) { (this->*execute)(); },
            [this](auto&) { return PrimaryWindow() != nullptr; });
    };
    closePrimaryWindowCommand = command(&StandardMdiHost::ClosePrimaryWindow);
    maximizePrimaryWindowCommand = command(&StandardMdiHost::MaximizePrimaryWindow);
    minimizePrimaryWindowCommand = command(&StandardMdiHost::MinimizePrimaryWindow);
    restorePrimaryWindowCommand = command(&StandardMdiHost::RestorePrimaryWindow);
    loaded = Loaded().Subscribe([this](auto&, auto) { OnLoaded(); });
}

void StandardMdiHost::OnApplyTemplate() {
    MdiHostBase::OnApplyTemplate();
    itemsControl = GetTemplateChild<StandardMdiItemsControl>(u"PART_ItemsControl");
    canvasSizeChanged.End();
    if (itemsControl) {
        canvasSizeChanged = itemsControl->SizeChanged().Subscribe([this](auto&, auto&) { OnSizeChanged(); });
        itemsControl->SetItemsSource(windows);
    }
    UpdateVisualState(false);
}

Ref<platform::AutomationPeer> StandardMdiHost::OnCreateAutomationPeer() {
    return Make<StandardMdiHostAutomationPeer>(*this);
}

Ref<IMdiHost> StandardMdiHost::CloneForFloatingDockHost() const {
    auto clone = Make<StandardMdiHost>();
    auto self = RefTo(const_cast<StandardMdiHost*>(this));
    for (const auto* setting : SharedSettings()) {
        ui::FrameworkElementExtensions::BindToProperty(*clone, *setting, self, *setting);
    }
    return clone;
}

void StandardMdiHost::DetachFromPrimaryDockHost() {
    for (const auto* setting : SharedSettings()) ClearValue(*setting);
}

void StandardMdiHost::OnPermissionChanged() {
    if (auto* site = GetDockSite()) site->NotifyDockingWindowsOfPrimaryMdiHostChanged();
}

void StandardMdiHost::UpdateVisualState(bool useTransitions) {
    platform::VisualStateManager::GoToState(*this, IsScrollingEnabled() ? u"ScrollingEnabled" : u"ScrollingDisabled",
                                            useTransitions);
}

// --- Documents

void StandardMdiHost::OnWindowsChanged() {
    auto former = std::exchange(knownWindows, GetWindows());
    for (const auto& window : former) {
        if (windows->Contains(window)) continue;
        roughlyPlaced.erase(window);
        window->SetParentActiveContainer(nullptr);
        window->ChangeValue(DockingWindow::IsSelectedProperty(), false);
    }
    for (const auto& window : GetWindows()) {
        if (std::ranges::find(former, window) == former.end()) OnWindowAdded(window);
    }
    if (isLoaded && PrimaryWindow() && windows->Contains(PrimaryWindow())) return;
    SetPrimaryWindow(windows->Count() > 0 ? (*windows)[windows->Count() - 1] : nullptr);
}

void StandardMdiHost::OnWindowAdded(const Ref<DockingWindow>& window) {
    if (IsAutoCascadeEnabled() || window->StandardMdiBounds().IsEmpty()) {
        window->ChangeValue(DockingWindow::StandardMdiBoundsProperty(), NextCascadeBounds(*window, true));
        if (!isLoaded) roughlyPlaced[window] = window->StandardMdiBounds();
    }
    window->SetParentActiveContainer(RefTo(this));
    window->SetStateWithoutLayoutUpdate(DockingWindowState::Document);
    window->ChangeValue(DockingWindow::IsSelectedProperty(), false);
}

/// The first one ends last, where the tabs of a tabbed host would begin.
void StandardMdiHost::AddRange(const std::vector<Ref<DockingWindow>>& added) {
    for (const auto& window : added) {
        if (!windows->Contains(window)) windows->Insert(0, window);
    }
}

bool StandardMdiHost::RestoreToDefaultLocation(const Ref<DockingWindow>& window) {
    if (windows->Contains(window)) return false;
    windows->Add(window);
    return true;
}

void StandardMdiHost::Remove(const Ref<DockingWindow>& window, bool) {
    windows->Remove(window);
}

bool StandardMdiHost::RemoveWindow(const DockingWindow& window) {
    int index = GetIndexInContainer(window);
    if (index >= 0) windows->RemoveAt(index);
    return index >= 0;
}

int StandardMdiHost::GetIndexInContainer(const DockingWindow& window) const {
    return windows->IndexOf(window.UniqueId());
}

Ref<IDockTarget> StandardMdiHost::GetDefaultDockTarget() {
    return RefTo(this);
}

std::vector<Ref<IHierarchyNode>> StandardMdiHost::ChildNodes() const {
    return {windows->begin(), windows->end()};
}

// --- The one in front

void StandardMdiHost::SelectWindow(const Ref<DockingWindow>& window) {
    if (window && window != PrimaryWindow() && windows->Contains(window)) BringToFront(window);
}

bool StandardMdiHost::BringToFront(const Ref<DockingWindow>& window) {
    if (AreWindowsMaximized()) window->ChangeValue(DockingWindow::StandardMdiWindowStateProperty(), WindowState::Maximized);
    auto frame = FrameOf(*window);
    int zIndex = GetNextZIndex(window.get());
    bool isChanged = frame && platform::Canvas::GetZIndex(*frame) != zIndex;
    if (isChanged) platform::Canvas::SetZIndex(*frame, zIndex);
    if (windows->Contains(window)) SetPrimaryWindow(window);
    return isChanged;
}

int StandardMdiHost::GetNextZIndex(const DockingWindow* dockingWindowToIgnore) const {
    constexpr int limit = 1'000'000'000;
    int next = 0;
    for (const auto& frame : GetMdiWindows()) {
        if (frame->GetDockingWindow().get() == dockingWindowToIgnore) continue;
        next = std::max(next, std::min(limit - 1, platform::Canvas::GetZIndex(*frame)) + 1);
    }
    return next;
}

void StandardMdiHost::OnPrimaryWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) {
    if (oldValue) oldValue->ChangeValue(DockingWindow::IsSelectedProperty(), false);
    if (newValue) {
        newValue->ChangeValue(DockingWindow::IsSelectedProperty(), true);
        BringToFront(newValue);
    }
    for (const auto& command : {closePrimaryWindowCommand, maximizePrimaryWindowCommand, minimizePrimaryWindowCommand,
                                restorePrimaryWindowCommand}) {
        command->RaiseCanExecuteChanged();
    }
    UpdateIsExternalMaximizedUIRequired();
}

void StandardMdiHost::ClosePrimaryWindow() {
    if (auto window = PrimaryWindow()) window->Close();
}

void StandardMdiHost::MaximizePrimaryWindow() {
    auto window = PrimaryWindow();
    if (!window) return;
    window->Activate();
    window->ChangeValue(DockingWindow::StandardMdiWindowStateProperty(), WindowState::Maximized);
}

void StandardMdiHost::MinimizePrimaryWindow() {
    if (auto window = PrimaryWindow())
        window->ChangeValue(DockingWindow::StandardMdiWindowStateProperty(), WindowState::Minimized);
}

void StandardMdiHost::RestorePrimaryWindow() {
    auto window = PrimaryWindow();
    if (!window) return;
    window->Activate();
    window->ChangeValue(DockingWindow::StandardMdiWindowStateProperty(), WindowState::Normal);
}

void StandardMdiHost::FocusTopMostWindow() {
    auto candidates = GetWindows();
    std::erase_if(candidates, [](const auto& window) { return window->StandardMdiWindowState() == WindowState::Minimized; });
    auto latest = std::ranges::max_element(candidates, {}, [](const auto& window) { return window->LastActiveDateTime(); });
    if (latest != candidates.end()) {
        (*latest)->Activate();
    } else if (GetDockHost()) {
        GetDockHost()->Focus(platform::FocusState::Programmatic);
    }
}

// --- Frames

std::vector<Ref<StandardMdiWindowControl>> StandardMdiHost::GetMdiWindows() const {
    std::vector<Ref<StandardMdiWindowControl>> frames;
    for (const auto& window : *windows) {
        if (auto frame = FrameOf(*window)) frames.push_back(frame);
    }
    return frames;
}

Ref<StandardMdiWindowControl> StandardMdiHost::FrameOf(const DockingWindow& window) const {
    auto frame = base::As<StandardMdiWindowControl>(window.ParentActiveContainer());
    return frame && frame->GetMdiHost() == this ? frame : nullptr;
}

std::vector<Ref<DockingWindow>> StandardMdiHost::WindowsIn(WindowState state) const {
    auto found = GetWindows();
    std::erase_if(found, [&](const auto& window) { return window->StandardMdiWindowState() != state; });
    return found;
}

Size StandardMdiHost::GetCanvasSize() const {
    if (!itemsControl) return {300, 200};
    auto border = itemsControl->BorderThickness();
    return {std::max(0.0, itemsControl->ActualWidth() - border.left - border.right),
            std::max(0.0, itemsControl->ActualHeight() - border.top - border.bottom)};
}

void StandardMdiHost::NotifyWindowStateChanged(const Ref<DockingWindow>& window, bool isFrameNew) {
    auto frame = FrameOf(*window);
    if (!frame) return;
    // What was asked for may be over by now.
    switch (frame->WindowState()) {
        case WindowState::Normal:
            ChangeValue(AreWindowsMaximizedProperty(), false);
            if (window->StandardMdiBounds().IsEmpty())
                window->ChangeValue(DockingWindow::StandardMdiBoundsProperty(), NextCascadeBounds(*window, true));
            frame->SetBounds(window->StandardMdiBounds());
            break;
        case WindowState::Minimized:
            if (!isFrameNew) ChangeValue(AreWindowsMaximizedProperty(), false);
            frame->SetWidth(200);
            frame->ClearValue(HeightProperty());
            frame->UpdateLayout();
            frame->SetBounds(GetMinimizedBounds(*window, *frame));
            frame->SetMinimizedOffset(GetCanvasSize().height - frame->Top());
            if (window == PrimaryWindow()) FocusTopMostWindow();
            break;
        case WindowState::Maximized:
            ChangeValue(AreWindowsMaximizedProperty(), true);
            frame->SetBounds(Rect({}, GetCanvasSize()));
            break;
    }
}

void StandardMdiHost::AreWindowsMaximizedHasChanged() {
    if (AreWindowsMaximized()) {
        if (auto window = PrimaryWindow())
            window->ChangeValue(DockingWindow::StandardMdiWindowStateProperty(), WindowState::Maximized);
    } else {
        for (const auto& window : WindowsIn(WindowState::Maximized))
            window->ChangeValue(DockingWindow::StandardMdiWindowStateProperty(), WindowState::Normal);
    }
    UpdateVisualState(true);
    UpdateIsExternalMaximizedUIRequired();
}

void StandardMdiHost::UpdateIsExternalMaximizedUIRequired() {
    SetValue(IsExternalMaximizedUIRequiredProperty(),
             PrimaryWindow() && AreWindowsMaximized() && !AreMaximizedWindowFramesVisible());
}

void StandardMdiHost::OnLoaded() {
    UpdateIsEmpty();
    if (std::exchange(isLoaded, true)) return;
    if (windows->Count() >= 2 && PrimaryWindow() && !PrimaryWindow()->IsActive()) {
        SetPrimaryWindow((*windows)[windows->Count() - 1]);
    }
    UpdateLayout();
    PlaceMinimizedWindows();
    // In their own order, which is that above each other. Somebody may have said meanwhile where a window stands.
    auto cascaded = GetWindows();
    std::erase_if(cascaded, [this](const auto& window) {
        auto rough = roughlyPlaced.find(window);
        if (rough == roughlyPlaced.end()) return true;
        const Rect& former = rough->second;
        auto bounds = window->StandardMdiBounds();
        bool isPlace = !bounds.IsEmpty() && bounds.Size() != Size();
        bool isFormer =
            bounds.Position() == former.Position() && (std::isnan(former.width) || bounds.Size() == former.Size());
        return !IsAutoCascadeEnabled() && isPlace && !isFormer;
    });
    roughlyPlaced.clear();
    Cascade(std::move(cascaded), true);
}

void StandardMdiHost::OnSizeChanged() {
    auto canvas = GetCanvasSize();
    for (const auto& window : GetWindows()) {
        auto frame = FrameOf(*window);
        if (!frame) continue;
        if (window->StandardMdiWindowState() == WindowState::Minimized) {
            // The frame takes its new place for a new distance.
            double offset = frame->MinimizedOffset();
            frame->SetTop(canvas.height - offset);
            frame->SetMinimizedOffset(offset);
        } else if (AreWindowsMaximized() && window->StandardMdiWindowState() == WindowState::Maximized) {
            frame->SetBounds(Rect({}, canvas));
        }
    }
}

// --- Cascading

Rect StandardMdiHost::NextCascadeBounds(const DockingWindow& window, bool canSizeToContent) {
    constexpr int levels = 8;
    constexpr double offset = 38;
    constexpr double padding = 2;
    double distance = cascadeInsertionIndex * offset;
    cascadeInsertionIndex = (cascadeInsertionIndex + 1) % levels;
    auto border = BorderThickness();
    Point place(distance + padding - border.left, distance + padding - border.top);
    if (canSizeToContent && Has(window.SizeToContentModes(), SizeToContentModes::StandardMdi)) {
        constexpr double automatic = std::numeric_limits<double>::quiet_NaN();
        return {place, Size(automatic, automatic)};
    }
    auto canvas = GetCanvasSize();
    constexpr double room = (levels - 1) * offset;
    return {place, Size(std::max(160.0, std::max(300.0, canvas.width) - room),
                        std::max(60.0, std::max(300.0, canvas.height) - room))};
}

void StandardMdiHost::Cascade() {
    UpdateLayout();
    ChangeValue(AreWindowsMaximizedProperty(), false);
    PlaceMinimizedWindows();
    Cascade(WindowsIn(WindowState::Normal), false);
}

/// The one that was active last comes to the front.
void StandardMdiHost::Cascade(std::vector<Ref<DockingWindow>> cascaded, bool canSizeToContent) {
    std::ranges::stable_sort(cascaded, {}, [](const auto& window) { return window->LastActiveDateTime(); });
    cascadeInsertionIndex = 0;
    for (const auto& window : cascaded)
        window->ChangeValue(DockingWindow::StandardMdiBoundsProperty(), NextCascadeBounds(*window, canSizeToContent));
}

// --- Tiling

/// In bands, which are rows for a vertical order and columns for a horizontal one. The first bands may hold one window less.
void StandardMdiHost::Tile(platform::Orientation orientation) {
    ChangeValue(AreWindowsMaximizedProperty(), false);
    double free = PlaceMinimizedWindows();
    auto normal = WindowsIn(WindowState::Normal);
    int count = static_cast<int>(normal.size());
    int bands = std::max(1, static_cast<int>(std::sqrt(count)));
    int perBand = (count + bands - 1) / bands;
    int shortBands = perBand * bands - count;
    bool isHorizontal = orientation == platform::Orientation::Horizontal;
    Size area(GetCanvasSize().width, itemsControl ? std::max(0.0, free) : GetCanvasSize().height);
    double across = isHorizontal ? area.width : area.height;
    double along = isHorizontal ? area.height : area.width;

    // The last one takes what is left over.
    auto slot = [](double room, int parts, int index) {
        double length = std::floor(room / parts);
        return std::pair(index * length, index == parts - 1 ? std::trunc(room - index * length) : length);
    };
    auto window = normal.begin();
    for (int band = 0; band < bands; ++band) {
        int inBand = band < shortBands ? perBand - 1 : perBand;
        auto [bandStart, bandLength] = slot(across, bands, band);
        for (int i = 0; i < inBand; ++i) {
            auto [start, length] = slot(along, inBand, i);
            Size size = isHorizontal ? Size(bandLength, length) : Size(length, bandLength);
            Point place = isHorizontal ? Point(bandStart, start) : Point(start, bandStart);
            (*window++)->ChangeValue(DockingWindow::StandardMdiBoundsProperty(),
                                     Rect(place, Size(std::max(123.0, size.width), std::max(30.0, size.height))));
        }
    }
}

// --- Minimized windows stand in rows along the lower edge

void StandardMdiHost::ArrangeMinimizedWindows() {
    PlaceMinimizedWindows();
}

double StandardMdiHost::PlaceMinimizedWindows() {
    if (!itemsControl) return 0;
    auto canvas = GetCanvasSize();
    double x = 0;
    double bottom = canvas.height;
    double rowHeight = 0;
    for (const auto& window : WindowsIn(WindowState::Minimized)) {
        auto frame = FrameOf(*window);
        if (!frame) continue;
        if (x > 0 && x + frame->ActualWidth() > canvas.width) {
            x = 0;
            bottom -= std::exchange(rowHeight, 0);
        }
        frame->SetLeft(x);
        frame->SetTop(bottom - frame->ActualHeight());
        frame->SetMinimizedOffset(canvas.height - frame->Top());
        x += frame->ActualWidth();
        rowHeight = std::max(rowHeight, frame->ActualHeight());
    }
    return bottom - rowHeight;
}

/// The first free place.
Rect StandardMdiHost::GetMinimizedBounds(const DockingWindow& window, const StandardMdiWindowControl& frame) const {
    auto size = frame.Bounds().Size();
    auto canvas = GetCanvasSize();
    Point place(0, canvas.height - size.height);
    auto others = WindowsIn(WindowState::Minimized);
    std::erase_if(others, [&](const auto& other) { return other.get() == &window || !FrameOf(*other); });
    auto isTaken = [&] {
        return std::ranges::any_of(others, [&](const auto& other) {
            auto taken = FrameOf(*other);
            return taken->Left() == place.x && taken->Top() == place.y;
        });
    };
    // Each of the others takes one place at most, also while nobody knows yet how large they are.
    for (size_t step = 0; step < others.size() && isTaken(); ++step) {
        place.x += size.width;
        if (place.x < canvas.width) continue;
        place = {0, place.y - size.height};
    }
    return {place, size};
}

}  // namespace veltramond::docking
