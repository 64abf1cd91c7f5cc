/*
 * Presents the editor, its views and its outlining margin to automation clients such as screen
 * readers. The editor's peer names the views of a split and switches between them, a view's peer
 * offers text, ranges, caret and scrolling, and the margin's peer makes a button for each visible
 * line where an outlining node is collapsed or starts expanded. Peers of the editor and its views
 * subscribe in OnConstructed and turn editor events into property changes. Clients can outlive
 * what they look at: a closed view answers most calls with an exception, a margin without a view
 * with defaults.
 */
#include "editor/view/automation/editor_automation_peers.h"

#include "base/errors.h"
#include "base/number_text.h"
#include "editor/editing/editor_commands.h"
#include "editor/outlining/outlining_manager.h"
#include "editor/view/automation/text_range_provider.h"
#include "editor/view/corvanta.h"
#include "editor/view/editor_view_manager.h"
#include "editor/view/editor_view_scroller.h"
#include "editor/view/margins/editor_outlining_margin.h"
#include "editor/view/selection/editor_view_selection.h"

#include <algorithm>
#include <cmath>
#include <utility>

// Lets a list of view ids travel in a base::Value, as the SupportedViews events need.
VALUE_TYPE(std::vector<int>, u"Integers")

namespace veltramond::editor {

using platform::AutomationControlType;
using platform::AutomationProperty;
using platform::ITextRangeProvider;
using platform::ScrollAmount;

// The control

static int GetViewId(const Ref<EditorView>& view) {
    // The id is the placement's own number, so the lists, the current view and SetCurrentView
    // agree without a table.
    return view ? static_cast<int>(view->Placement()) : 0;
}

static constexpr int LowerId = static_cast<int>(EditorViewPlacement::Lower);
static constexpr int UpperId = static_cast<int>(EditorViewPlacement::Upper);

CorvantaAutomationPeer::CorvantaAutomationPeer(Corvanta& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Edit) {}

void CorvantaAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    // The lists of ids without and with a split. Adding a split reports a change from one to two,
    // removing it from two to one. The handlers capture copies, because they outlive this method.
    const base::Value one{std::vector<int>{LowerId}};
    const base::Value two{std::vector<int>{LowerId, UpperId}};
    auto editor = Editor();
    events.push_back(editor->ViewSplitAdded().Subscribe(
        [=, this](auto&, auto&) { RaisePropertyChangedEvent(AutomationProperty::SupportedViews, one, two); }));
    events.push_back(editor->ViewSplitRemoved().Subscribe(
        [=, this](auto&, auto&) { RaisePropertyChangedEvent(AutomationProperty::SupportedViews, two, one); }));
    events.push_back(editor->ActiveViewChanged().Subscribe([this](auto&, const EditorViewChangedEventArgs& arguments) {
        RaisePropertyChangedEvent(AutomationProperty::CurrentView, base::Value(GetViewId(arguments.oldValue)),
                                  base::Value(GetViewId(arguments.newValue)));
    }));
}

Ref<Corvanta> CorvantaAutomationPeer::Editor() const {
    return std::static_pointer_cast<Corvanta>(Owner());
}

int CorvantaAutomationPeer::CurrentView() const {
    return GetViewId(Editor()->ActiveView());
}

std::vector<int> CorvantaAutomationPeer::GetSupportedViews() const {
    // The lower view is there with or without a split, so its id stays valid when the split goes.
    return Editor()->HasHorizontalSplit() ? std::vector{LowerId, UpperId} : std::vector{LowerId};
}

std::u16string CorvantaAutomationPeer::GetViewName(int viewId) const {
    if (!Editor()->HasHorizontalSplit()) return u"Default";
    return viewId == UpperId ? u"Upper" : u"Lower";
}

void CorvantaAutomationPeer::SetCurrentView(int viewId) {
    // Tests against both placements, whether the editor is split or not. An id that none of the
    // present views has gets past this and activates nothing.
    if (viewId != LowerId && viewId != UpperId) {
        throw base::ArgumentException(u"viewId", u"ViewId is not a member of the supported views collection");
    }
    for (const auto& view : Editor()->Views()) {
        if (GetViewId(view) == viewId) view->Activate();
    }
}

// A view

EditorViewAutomationPeer::EditorViewAutomationPeer(EditorView& owner)
    : PartAutomationPeer(owner, AutomationControlType::Pane, u"editor view") {}

void EditorViewAutomationPeer::OnConstructed() {
    PartAutomationPeer::OnConstructed();
    // Taken before any event arrives, so that the first change can report a correct former value.
    wasReadOnly = IsReadOnly();
    auto& editor = View()->Corvanta();
    // Another document can differ in being read-only without any change of the flag itself, so
    // both events are needed.
    events.push_back(editor.DocumentChanged().Subscribe([this](auto&, auto&) { TellIsReadOnly(); }));
    events.push_back(editor.DocumentIsReadOnlyChanged().Subscribe([this](auto&, auto&) { TellIsReadOnly(); }));
}

// The value, range and scroll methods reach the view through here, so a client that kept the peer
// of a closed view gets an exception. Code that must not throw for a closed view takes Owner
// directly.
Ref<EditorView> EditorViewAutomationPeer::View() const {
    auto view = std::static_pointer_cast<EditorView>(Owner());
    if (view->IsClosed()) throw base::InvalidOperationException(u"The view is closed.");
    return view;
}

void EditorViewAutomationPeer::TellIsReadOnly() {
    // Editor events can still arrive after the view has closed, and IsReadOnly would then throw
    // inside the event.
    if (std::static_pointer_cast<EditorView>(Owner())->IsClosed()) return;
    // Stores the present value and takes out the one last reported. The event is raised even if
    // they are equal, as after a change from one editable document to another.
    bool former = std::exchange(wasReadOnly, IsReadOnly());
    RaisePropertyChangedEvent(AutomationProperty::ValueIsReadOnly, base::Value(former), base::Value(wasReadOnly));
}

std::u16string EditorViewAutomationPeer::GetAutomationIdCore() const {
    auto placement = static_cast<int64_t>(std::static_pointer_cast<EditorView>(Owner())->Placement());
    // The name of the placement is appended so that the two views of a split editor get different
    // ids.
    return PartAutomationPeer::GetAutomationIdCore() + base::TypeOf<EditorViewPlacement>().FormatMember(placement);
}

std::u16string EditorViewAutomationPeer::Value() const {
    return View()->Corvanta().Document()->Text();
}

bool EditorViewAutomationPeer::IsReadOnly() const {
    const auto& editor = View()->Corvanta();
    return editor.Document()->IsReadOnly() || !editor.IsSoftKeyboardEnabled();
}

void EditorViewAutomationPeer::SetValue(std::u16string value) {
    auto document = View()->Corvanta().Document();
    if (document->IsReadOnly()) throw base::InvalidOperationException(u"The document cannot be edited.");
    document->SetText(std::move(value));
}

std::vector<Ref<ITextRangeProvider>> EditorViewAutomationPeer::GetVisibleRanges() const {
    auto view = View();
    std::vector<Ref<ITextRangeProvider>> ranges;
    for (const auto& line : view->VisibleViewLines()) {
        if (!line->IsVirtualLine()) ranges.push_back(Make<TextRangeProvider>(*view, line->TextRange()));
    }
    return ranges;
}

EditorViewAutomationPeer::Caret EditorViewAutomationPeer::GetCaretRange() const {
    auto view = View();
    // The range is made from the caret's offset alone; the focus of the view goes with it as the
    // second part of the answer.
    return {Make<TextRangeProvider>(*view, text::TextRange(view->Selection().CaretOffset())), view->HasFocus()};
}

// Scrolling

static const TextViewLineCollection& GetLines(EditorView& view) {
    const auto& lines = view.VisibleViewLines();
    // Callers read the first and the last line by index, which an empty collection does not have.
    if (lines.IsEmpty()) throw base::InvalidOperationException(u"No line is in view.");
    return lines;
}

static double PercentOf(const EditorView& view, int32_t length) {
    // Positions are measured in characters: 300 of 1200 give 25. The lower limit of 1 keeps an
    // empty document from dividing by zero, and 100.0 makes the whole calculation one in double.
    return 100.0 * length / std::max(1, view.CurrentSnapshot()->Length());
}

double EditorViewAutomationPeer::VerticalScrollPercent() const {
    auto view = View();
    // Goes by the start of the first visible line, so scrolling within a tall wrapped document
    // line may move the percentage by a view line at a time.
    return PercentOf(*view, GetLines(*view)[0]->StartOffset());
}

double EditorViewAutomationPeer::VerticalViewSize() const {
    auto view = View();
    const auto& lines = GetLines(*view);
    // With lines from offset 300 up to 900 of 1200 in view, this gives 50. The terminator of the
    // last line counts as visible.
    return PercentOf(*view, lines[lines.Count() - 1]->EndOffsetIncludingLineTerminator() - lines[0]->StartOffset());
}

void EditorViewAutomationPeer::Scroll(ScrollAmount horizontal, ScrollAmount vertical) {
    auto view = View();
    // Maps one amount to at most one edit action. The casts drop the result of ExecuteEditAction,
    // since all returns of a lambda must have the same type, here void.
    auto run = [&](ScrollAmount amount, const Ref<EditActionBase>& largeDecrement, const Ref<EditActionBase>& decrement,
                   const Ref<EditActionBase>& largeIncrement, const Ref<EditActionBase>& increment) {
        switch (amount) {
            case ScrollAmount::LargeDecrement:
                return static_cast<void>(view->ExecuteEditAction(*largeDecrement));
            case ScrollAmount::SmallDecrement:
                return static_cast<void>(view->ExecuteEditAction(*decrement));
            case ScrollAmount::LargeIncrement:
                return static_cast<void>(view->ExecuteEditAction(*largeIncrement));
            case ScrollAmount::SmallIncrement:
                return static_cast<void>(view->ExecuteEditAction(*increment));
            case ScrollAmount::NoAmount:
                return;
        }
    };
    using Commands = EditorCommands;
    // Sideways, large and small amounts are given the same actions and so move equally far; only
    // the vertical direction has separate page actions.
    run(horizontal, Commands::ScrollLeft(), Commands::ScrollLeft(), Commands::ScrollRight(), Commands::ScrollRight());
    run(vertical, Commands::ScrollPageUp(), Commands::ScrollUp(), Commands::ScrollPageDown(), Commands::ScrollDown());
}

void EditorViewAutomationPeer::SetScrollPercent(double, double vertical) {
    // The horizontal value is ignored. NaN has to be caught here, as clamp would let it through
    // and its conversion to an integer offset is undefined.
    if (vertical == NoScroll || std::isnan(vertical)) return;
    auto view = View();
    double part = std::clamp(vertical, 0.0, 100.0) / 100;
    auto state = view->ScrollState();
    // The reverse of VerticalScrollPercent: 75 percent of 1000 characters lead to offset 750,
    // whose position becomes the anchor.
    state.verticalAnchorTextPosition =
        view->OffsetToPosition(static_cast<int32_t>(view->CurrentSnapshot()->Length() * part));
    // Puts the anchor at the top edge without a further offset, because VerticalScrollPercent also
    // measures from the first visible line.
    state.verticalAnchorPlacement = TextViewVerticalAnchorPlacement::Top;
    state.verticalAmountOffset = 0;
    view->Scroller().ScrollTo(state);
}

// The outlining margin

static Ref<OutliningManager> GetOutlining(const EditorOutliningMargin& margin) {
    return margin.View().Corvanta().Document()->OutliningManager();
}

EditorOutliningMarginAutomationPeer::EditorOutliningMarginAutomationPeer(EditorOutliningMargin& owner)
    : PartAutomationPeer(owner, AutomationControlType::Pane, u"outlining margin") {}

std::vector<Ref<platform::AutomationPeer>> EditorOutliningMarginAutomationPeer::GetChildrenCore() const {
    auto children = PartAutomationPeer::GetChildrenCore();
    auto margin = std::static_pointer_cast<EditorOutliningMargin>(Owner());
    // One that was replaced stands in no view any more.
    auto outlining = margin->platform::UIElement::View() ? GetOutlining(*margin) : nullptr;
    if (!outlining) return children;
    for (const auto& line : margin->View().VisibleViewLines()) {
        auto state = outlining->GetOutliningState(line->SnapshotRange());
        // A line gets a single button, however many nodes start in it. Lines without a collapsed
        // node or the start of an expanded one get none.
        if (!Has(state, OutliningState::HasCollapsedNode | OutliningState::HasExpandedNodeStart)) continue;
        children.push_back(Make<EditorOutliningMarginToggleButtonAutomationPeer>(*margin, *line));
    }
    return children;
}

using ToggleButton = EditorOutliningMarginToggleButtonAutomationPeer;

// Copies bounds and range instead of keeping the line, so the peer goes on describing the line as
// it was laid out when the peer was made.
ToggleButton::EditorOutliningMarginToggleButtonAutomationPeer(EditorOutliningMargin& margin, const ITextViewLine& viewLine)
    : margin(std::static_pointer_cast<EditorOutliningMargin>(margin.shared_from_this())),
      viewLineBounds(viewLine.Bounds()),
      viewLineSnapshotRange(viewLine.SnapshotRangeIncludingLineTerminator()) {}

/// Nothing once the margin has left its view.
static Ref<OutliningManager> GetOutlining(const WeakRef<EditorOutliningMargin>& margin) {
    auto shown = margin.lock();
    return shown && shown->platform::UIElement::View() ? GetOutlining(*shown) : nullptr;
}

platform::ExpandCollapseState ToggleButton::ExpandCollapseState() const {
    auto outlining = GetOutlining(margin);
    // One collapsed node is enough for the whole line to count as collapsed. Without outlining it
    // counts as expanded.
    bool isCollapsed =
        outlining && Has(outlining->GetOutliningState(viewLineSnapshotRange), OutliningState::HasCollapsedNode);
    return isCollapsed ? platform::ExpandCollapseState::Collapsed : platform::ExpandCollapseState::Expanded;
}

void ToggleButton::SetIsCollapsed(bool value) {
    auto outlining = GetOutlining(margin);
    if (!outlining) return;
    // Acts on all nodes that start in the line, but leaves alone those already in the wanted
    // state.
    for (const auto& node : outlining->GetStartingNodes(viewLineSnapshotRange)) {
        if (node.IsCollapsed() != value) node.SetIsCollapsed(value);
    }
    InvalidatePeer();
}

std::u16string ToggleButton::GetAutomationIdCore() const {
    return u"ToggleButton-L" + base::ToText(viewLineSnapshotRange.StartPosition().line + 1);
}

std::u16string ToggleButton::GetItemStatusCore() const {
    auto outlining = GetOutlining(margin);
    if (!outlining) return {};
    auto describe = [](const text::TextPosition& position) {
        return base::ToText(position.line + 1) + u"," + base::ToText(position.character + 1);
    };
    std::u16string status;
    for (const auto& node : outlining->GetStartingNodes(viewLineSnapshotRange)) {
        auto range = node.SnapshotRange();
        if (!status.empty()) status += u";";
        status += describe(range.StartPosition()) + u"-";
        if (!node.IsOpen()) status += describe(range.EndPosition());
    }
    return status;
}

Rect ToggleButton::GetBoundingRectangleCore() const {
    auto shown = margin.lock();
    if (!shown || !shown->platform::UIElement::View()) return Rect::Empty;
    // Takes the height from the text line and the width from the margin, in the margin's own
    // coordinates, which the next step transforms.
    Rect beside(0, viewLineBounds.y, shown->ActualWidth(), viewLineBounds.height);
    return shown->TransformToVisual(nullptr).TransformBounds(beside);
}

}  // namespace veltramond::editor
