/*
 * Stacks a control's views one above the other with a bar between them, and turns drags of that
 * bar into a split percentage on the control. The panel keeps no split of its own: it looks for
 * the control among its ancestors and asks the control's view manager for views and percentage at
 * each layout. A drag writes the percentage property, and the next layout puts the bar where the
 * manager's percentage says. Letting go close to an edge ends the split.
 */
#include "veltramond/editor/view/editor_view_host.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_manager.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

EditorViewHost::EditorViewHost() = default;

void EditorViewHost::OnConstructed() {
    Panel::OnConstructed();
    horizontalSplitter = Make<EditorViewSplitter>();
    horizontalSplitter->SetVisibility(platform::Visibility::Collapsed);
    Children().Add(horizontalSplitter);
    // The handlers capture this, so their subscriptions are held in a member of the same host. The
    // sender is dropped, as it is the same bar each time.
    auto subscribe = [this](auto& event, auto function) {
        splitterEvents.push_back(event.Subscribe([function](auto&, auto& arguments) { function(arguments); }));
    };
    subscribe(horizontalSplitter->DragDelta(), [this](const auto& arguments) { OnDragDelta(arguments); });
    subscribe(horizontalSplitter->DragCompleted(), [this](const auto& arguments) { OnDragCompleted(arguments); });
    subscribe(horizontalSplitter->Toggled(), [this](const auto&) {
        if (auto* corvanta = FindControl())
            corvanta->ChangeValue(Corvanta::HasHorizontalSplitProperty(), !corvanta->HasHorizontalSplit());
    });
}

Corvanta* EditorViewHost::FindControl() const {
    // Null while the host does not stand in a control, which is why callers check for it.
    return ui::VisualTreeHelperExtended::GetAncestor<Corvanta>(*this);
}

void EditorViewHost::UpdateViewVisualChildren(const EditorViewManager* manager) {
    auto views = manager ? manager->Views() : std::vector<Ref<EditorView>>();
    bool hasSplit = manager && manager->HasHorizontalSplit();
    horizontalSplitter->SetVisibility(hasSplit ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    // Backwards, because RemoveAt moves the later children down by one.
    for (int i = Children().Count() - 1; i >= 0; --i) {
        // The bar is a child too. It is no view, so the cast gives null and the bar stays.
        auto view = base::As<EditorView>(Children()[i]);
        if (view && std::ranges::find(views, view) == views.end()) Children().RemoveAt(i);
    }
    for (const auto& view : views) {
        if (!Children().Contains(*view)) Children().Add(view);
    }
}

// Layout

/// What the upper of two views gets of the height that they share.
static double GetUpperHeight(const EditorViewManager& manager, double sharedHeight) {
    // Without a split the upper part is 0 and the lower view gets everything. With no limit on the
    // height there is nothing to share, so the unlimited height is passed on.
    if (!manager.HasHorizontalSplit() || !std::isfinite(sharedHeight))
        return manager.HasHorizontalSplit() ? sharedHeight : 0;
    // Rounded so that the border between the views falls on a whole unit: 0.25 of 590 is 147.5 and
    // becomes 148, and the lower view gets the remaining 442.
    return base::RoundHalfAwayFromZero(manager.HorizontalSplitPercentage() * sharedHeight);
}

Size EditorViewHost::MeasureOverride(Size available) {
    auto* corvanta = FindControl();
    if (!corvanta) return {};
    auto& manager = corvanta->ViewManager();
    // The bar is measured first, as the views share only what its height leaves over.
    horizontalSplitter->Measure(available);

    Size desired(0, horizontalSplitter->DesiredSize().height);
    double sharedHeight = std::max(0.0, available.height - desired.height);
    double upperHeight = GetUpperHeight(manager, sharedHeight);
    for (const auto& view : manager.Views()) {
        bool isUpper = view == manager.UpperView();
        // Infinity minus infinity would not be a number, so an unlimited height goes to the lower
        // view as it is.
        double lowerHeight = std::isfinite(sharedHeight) ? sharedHeight - upperHeight : sharedHeight;
        view->Measure({available.width, isUpper ? upperHeight : lowerHeight});
        desired = {std::max(desired.width, view->DesiredSize().width), desired.height + view->DesiredSize().height};
    }
    return desired;
}

Size EditorViewHost::ArrangeOverride(Size finalSize) {
    auto* corvanta = FindControl();
    if (!corvanta) return finalSize;
    auto& manager = corvanta->ViewManager();
    double splitterHeight = horizontalSplitter->DesiredSize().height;
    double sharedHeight = std::max(0.0, finalSize.height - splitterHeight);
    double upperHeight = GetUpperHeight(manager, sharedHeight);
    double lowerHeight = sharedHeight - upperHeight;

    if (manager.UpperView()) manager.UpperView()->Arrange({0, 0, finalSize.width, upperHeight});
    horizontalSplitter->Arrange({0, upperHeight, finalSize.width, splitterHeight});
    if (manager.LowerView()) {
        // Placed from the bottom edge upwards. In a height of 600 with a bar of 10 and a split of
        // 0.25, the upper view takes 0 to 148, the bar 148 to 158 and this view the 442 below.
        manager.LowerView()->Arrange({0, finalSize.height - lowerHeight, finalSize.width, lowerHeight});
    }
    return finalSize;
}

// Dragging the bar

double EditorViewHost::SplitPositionOf(const ui::InputPointerEventArgs& arguments) const {
    constexpr double DistanceFromEdges = 5;
    double y = std::min(arguments.GetPosition(this).y, ActualHeight() - DistanceFromEdges);
    // The distance from the top is applied last and wins in a very low host: at a height of 8 the
    // line above gives at most 3, and the result is 5.
    return std::max(DistanceFromEdges, y);
}

void EditorViewHost::StartHorizontalSplitterDrag(const ui::InputPointerEventArgs& arguments) {
    // Setting the percentage first brings the upper view and the bar into being, so that the bar
    // is there to take over the pointer.
    OnDragDelta(arguments);
    horizontalSplitter->StartDrag(arguments);
}

void EditorViewHost::OnDragDelta(const ui::InputPointerEventArgs& arguments) {
    constexpr double LeastPercentage = 0.0001;  // 0 would end the split, and the drag with it
    auto* corvanta = FindControl();
    if (!corvanta || ActualHeight() == 0) return;
    // A pointer at 150 in a height of 600 gives 0.25. The upper limit matters in a host less than
    // 5 high, where the least position of 5 would give more than 1.
    corvanta->ChangeValue(Corvanta::HorizontalSplitPercentageProperty(),
                          std::clamp(SplitPositionOf(arguments) / ActualHeight(), LeastPercentage, 1.0));
    InvalidateArrange();
}

void EditorViewHost::OnDragCompleted(const ui::InputPointerEventArgs& arguments) {
    constexpr double RemovalDistance = 16;
    auto* corvanta = FindControl();
    if (!corvanta) return;
    double y = SplitPositionOf(arguments);
    // Positions stay 5 away from the edges, well inside these 16, so both edges can be reached.
    // Where the two zones overlap in a low host, the upper one wins and the lower view stays.
    if (y <= RemovalDistance) {
        corvanta->ViewManager().RemoveHorizontalSplit(true);
    } else if (y >= ActualHeight() - RemovalDistance) {
        corvanta->ViewManager().RemoveHorizontalSplit(false);
    }
}

}  // namespace veltramond::editor
