/*
 * Holds the one or two views of a control and keeps them in step with its split settings. The
 * control's percentage property drives the split: a value other than 0 makes the upper view or
 * reports a move, and 0 removes it. The first view takes the lower place, and it is the upper
 * place that comes and goes. When a view is made or removed, the host gets the new set of children
 * and the lower view's leave to split is worked out again.
 */
#include "veltramond/editor/view/editor_view_manager.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/editor_view_host.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

EditorViewManager::~EditorViewManager() = default;

// A new list with references of its own, so a loop over it stays valid if something it calls
// removes a view.
std::vector<Ref<EditorView>> EditorViewManager::Views() const {
    std::vector<Ref<EditorView>> views;
    if (upperView) views.push_back(upperView);
    if (lowerView) views.push_back(lowerView);
    return views;
}

void EditorViewManager::ResetViews() {
    if (Views().empty()) {
        CreateView(EditorViewPlacement::Lower);
    } else if (upperView) {
        RemoveUpperView();
    }
}

// The first view becomes active at once, without the change event that ActivateView raises. The
// control hears of the opened view last, when the host and the split flags already take it into
// account.
Ref<EditorView> EditorViewManager::CreateView(EditorViewPlacement placement) {
    bool isFirst = Views().empty();
    auto view = Make<EditorView>(corvanta, placement);
    (placement == EditorViewPlacement::Upper ? upperView : lowerView) = view;
    if (isFirst) {
        corvanta.SetValue(Corvanta::ActiveViewProperty(), view);
        view->SetIsActive(true);
    }
    UpdateHost();
    UpdateViewCanSplitProperties();
    corvanta.OnViewOpened(*view);
    return view;
}

void EditorViewManager::RemoveUpperView() {
    // Whoever hears of it may split the control again. The focus may still be inside; the host takes it away together with
    // the view.
    Ref<EditorView> removed = std::exchange(upperView, nullptr);
    removed->SetIsActive(false);
    // Does nothing if the lower view is active already. Otherwise it can still find the focus in
    // the removed view, which the host has not let go of yet.
    ActivateView(*lowerView, true);
    corvanta.OnViewClosed(*removed);
    removed->Close();
    UpdateHost();
    UpdateViewCanSplitProperties();
}

void EditorViewManager::UpdateHost() {
    if (const auto& host = corvanta.ViewHost()) host->UpdateViewVisualChildren(this);
}

// The active view

void EditorViewManager::ActivateView(EditorView& view, bool movesFocus) {
    Ref<EditorView> former = corvanta.ActiveView();
    if (former.get() == &view) return;
    // Both views are held by references of their own here, so neither goes away while listeners
    // run.
    auto activated = std::static_pointer_cast<EditorView>(view.shared_from_this());
    if (former) former->SetIsActive(false);
    // The property changes before the view is told, so whatever SetIsActive sets off finds the new
    // active view.
    corvanta.SetValue(Corvanta::ActiveViewProperty(), activated);
    view.SetIsActive(true);
    // The focus moves only if the former view had it. A control that the user is not working in
    // does not pull it away from elsewhere.
    if (movesFocus && former && ui::VisualTreeHelperExtended::IsFocusWithin(*former)) {
        view.Focus(platform::FocusState::Programmatic);
    }
    corvanta.OnActiveViewChanged({former, activated});
}

// The split

void EditorViewManager::ProcessHorizontalSplitPercentageChange() {
    horizontalSplitPercentage = std::clamp(corvanta.HorizontalSplitPercentage(), 0.0, 1.0);
    if (!lowerView) return;
    if (horizontalSplitPercentage == 0) {
        if (!upperView) return;
        RemoveUpperView();
        corvanta.OnViewSplitChanged(corvanta.ViewSplitRemoved());
    } else if (!corvanta.CanSplitHorizontally()) {
        // Writing 0 is a change of its own, and with it the branch above removes an upper view.
        // Nothing is left to do for the refused value.
        corvanta.ChangeValue(Corvanta::HorizontalSplitPercentageProperty(), 0.0);
        return;
    } else if (upperView) {
        corvanta.OnViewSplitChanged(corvanta.ViewSplitMoved());
    } else {
        // The new view starts at the same place in the text as the one below it.
        CreateView(EditorViewPlacement::Upper)->SetScrollState(lowerView->ScrollState());
        corvanta.OnViewSplitChanged(corvanta.ViewSplitAdded());
    }
    if (const auto& host = corvanta.ViewHost()) host->InvalidateMeasure();
}

void EditorViewManager::UpdateViewCanSplitProperties() {
    bool isSplit = corvanta.HorizontalSplitPercentage() != 0;
    if (lowerView) {
        // A split can be started from the lower view only while there is none, and not in a
        // control with a single line.
        lowerView->SetCanSplitHorizontally(corvanta.CanSplitHorizontally() && !isSplit && corvanta.IsMultiLine());
    }
    // If the leave to split is withdrawn while split, the way out is the property as well.
    // RemoveUpperView clears upperView before it calls this method, so the two do not go round in
    // circles.
    if (!corvanta.CanSplitHorizontally() && upperView)
        corvanta.ChangeValue(Corvanta::HorizontalSplitPercentageProperty(), 0.0);
}

void EditorViewManager::RemoveHorizontalSplit(bool keepsLowerView) {
    // RemoveUpperView drops whatever is in the upper place. To keep the upper view, the two trade
    // places before the property changes.
    if (!keepsLowerView && upperView) {
        std::swap(upperView, lowerView);
        upperView->SetPlacement(EditorViewPlacement::Upper);
        lowerView->SetPlacement(EditorViewPlacement::Lower);
    }
    corvanta.ChangeValue(Corvanta::HasHorizontalSplitProperty(), false);
}

void EditorViewManager::NotifyDocumentTextChanged(const EditorSnapshotChangedEventArgs& arguments) {
    for (const auto& view : Views()) view->NotifyDocumentTextChanged(arguments);
}

}  // namespace veltramond::editor
