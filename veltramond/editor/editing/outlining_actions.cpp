/*
 * Carries out the folding commands through the outlining manager of the view's document. What can
 * run depends on the manager's active mode, on the mode set on the document and on whether its
 * language offers an outliner. Commands that switch modes or add nodes check this again in
 * Execute, while the others go straight to the manager. Those that can fold or unfold text around
 * the caret mostly end by scrolling to it.
 */
#include "veltramond/editor/editing/outlining_actions.h"

#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

namespace veltramond::editor {

// The manager is dereferenced at once, so the view's document must have one.
static OutliningManager& OutliningOf(EditorView& view) {
    return *view.Corvanta().Document()->OutliningManager();
}

static bool IsOutlined(EditorView& view) {
    // Manual mode counts as outlined too, so the user's own nodes can be expanded and toggled
    // without an outliner.
    return OutliningOf(view).ActiveMode() != OutliningMode::None;
}

static bool HasOutliner(EditorView& view) {
    return view.Corvanta().Document()->Language()->GetService<IOutliner>() != nullptr;
}

// What the language knows

bool ApplyDefaultOutliningExpansionAction::CanExecute(EditorView& view) const {
    return IsOutlined(view) && HasOutliner(view);
}

void ApplyDefaultOutliningExpansionAction::Execute(EditorView& view) {
    if (!CanExecute(view)) return;
    // A document in Manual mode with an outliner passes the check as well, so the mode is switched
    // before the expansion is applied.
    OutliningOf(view).SetActiveMode(OutliningMode::Automatic);
    OutliningOf(view).ApplyDefaultOutliningExpansion();
}

bool CollapseToDefinitionsAction::CanExecute(EditorView& view) const {
    return IsOutlined(view) && HasOutliner(view);
}

void CollapseToDefinitionsAction::Execute(EditorView& view) {
    if (!CanExecute(view)) return;
    OutliningOf(view).SetActiveMode(OutliningMode::Automatic);
    OutliningOf(view).CollapseToDefinitions();
}

// Folding

bool ExpandAllOutliningAction::CanExecute(EditorView& view) const {
    return IsOutlined(view);
}

void ExpandAllOutliningAction::Execute(EditorView& view) {
    OutliningOf(view).ExpandAllOutlining();
    view.Scroller().ScrollToCaret();
}

bool ToggleAllOutliningExpansionAction::CanExecute(EditorView& view) const {
    return IsOutlined(view);
}

void ToggleAllOutliningExpansionAction::Execute(EditorView& view) {
    OutliningOf(view).ToggleAllOutliningExpansion();
    view.Scroller().ScrollToCaret();
}

bool ToggleOutliningExpansionAction::CanExecute(EditorView& view) const {
    return IsOutlined(view);
}

void ToggleOutliningExpansionAction::Execute(EditorView& view) {
    // Works from the view line that holds the caret, not from the selected range.
    OutliningOf(view).ToggleOutliningExpansion(*view.CurrentViewLine());
    view.Scroller().ScrollToCaret();
}

// Modes

bool StartAutomaticOutliningAction::CanExecute(EditorView& view) const {
    OutliningMode ofDocument = view.Corvanta().Document()->OutliningMode();
    // The document's setting limits the switch: with Default, an active Manual mode and an
    // outliner this can run, but with the document set to Manual it cannot.
    bool isAllowed = ofDocument == OutliningMode::Automatic || ofDocument == OutliningMode::Default;
    return OutliningOf(view).ActiveMode() != OutliningMode::Automatic && isAllowed && HasOutliner(view);
}

void StartAutomaticOutliningAction::Execute(EditorView& view) {
    if (CanExecute(view)) OutliningOf(view).SetActiveMode(OutliningMode::Automatic);
}

bool StopOutliningAction::CanExecute(EditorView& view) const {
    OutliningMode ofDocument = view.Corvanta().Document()->OutliningMode();
    bool isAllowed = ofDocument == OutliningMode::Manual || ofDocument == OutliningMode::Default;
    auto& outlining = OutliningOf(view);
    // In Manual mode there must be a node left to remove: Manual with 0 nodes gives false, Manual
    // with 2 gives true, and another active mode gives true even without nodes.
    return isAllowed && (outlining.ActiveMode() != OutliningMode::Manual || outlining.RootNode().Count() > 0);
}

void StopOutliningAction::Execute(EditorView& view) {
    if (!CanExecute(view)) return;
    auto& outlining = OutliningOf(view);
    // One run does one of the two steps. From Automatic, the first run only switches to Manual,
    // and a later run removes the manual nodes.
    bool isManual = outlining.ActiveMode() == OutliningMode::Manual;
    isManual ? outlining.RemoveAllManualNodes() : outlining.SetActiveMode(OutliningMode::Manual);
    view.Scroller().ScrollToCaret();
}

// What the user hides

bool HideSelectionAction::CanExecute(EditorView& view) const {
    return OutliningOf(view).ActiveMode() == OutliningMode::Manual && !view.Selection().IsZeroLength();
}

void HideSelectionAction::Execute(EditorView& view) {
    // The range is paired with the snapshot it was taken from, since offsets mean something only
    // for one state of the text.
    if (CanExecute(view)) OutliningOf(view).AddManualNode({view.CurrentSnapshot(), view.Selection().TextRange()});
}

bool StopHidingCurrentAction::CanExecute(EditorView& view) const {
    return OutliningOf(view).ActiveMode() == OutliningMode::Manual;
}

void StopHidingCurrentAction::Execute(EditorView& view) {
    OutliningOf(view).RemoveManualNode({view.CurrentSnapshot(), view.Selection().EndOffset()});
    view.Scroller().ScrollToCaret();
}

}  // namespace veltramond::editor
