/*
 * Answers assistive programs about an editor and tells them when something changes. The control's
 * peer reports its one or two views, a view's peer gives and edits text by document offsets, and
 * the margin's peer hands out a button for each visible line where regions start. The first two
 * subscribe to editor events once constructed and pass them on as automation events. A view's peer
 * can be asked after its view has closed: requests that go through View() then throw, while event
 * handlers look at Owner() first and return quietly. Text changes are told before the caret moves
 * that come with them.
 */
#include "veltramond/editor/view/automation/editor_automation_peers.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/automation/text_range_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_manager.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/margins/editor_outlining_margin.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/automation/automation_properties.h"

#include <algorithm>
#include <cmath>
#include <utility>

VALUE_TYPE(std::vector<int>, u"Integers")

namespace veltramond::editor {

using platform::AutomationControlType;
using platform::AutomationProperty;
using platform::ITextRangeProvider;
using platform::ScrollAmount;

// The control

static int GetViewId(const Ref<EditorView>& view) {
    // No view counts as 0, so a change of the active view can be told even when its old or new
    // view is null.
    return view ? static_cast<int>(view->Placement()) : 0;
}

static constexpr int LowerId = static_cast<int>(EditorViewPlacement::Lower);
static constexpr int UpperId = static_cast<int>(EditorViewPlacement::Upper);

CorvantaAutomationPeer::CorvantaAutomationPeer(Corvanta& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Edit) {}

void CorvantaAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    const base::Value one{std::vector<int>{LowerId}};
    const base::Value two{std::vector<int>{LowerId, UpperId}};
    auto editor = Editor();
    // The two lists are captured by copy, as the handlers run long after this function has ended.
    // A split goes from one view to two, and its removal the other way round.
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
    return Editor()->HasHorizontalSplit() ? std::vector{LowerId, UpperId} : std::vector{LowerId};
}

std::u16string CorvantaAutomationPeer::GetViewName(int viewId) const {
    if (!Editor()->HasHorizontalSplit()) return u"Default";
    return viewId == UpperId ? u"Upper" : u"Lower";
}

void CorvantaAutomationPeer::SetCurrentView(int viewId) {
    // Refuses just the numbers that neither placement has. UpperId is accepted without a split,
    // too; if no view has that placement, the loop activates nothing.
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
    // Has to be known before the subscriptions below, because the first event reports this value
    // as the former one.
    wasReadOnly = IsReadOnly();
    auto& editor = View()->Corvanta();
    events.push_back(editor.DocumentChanged().Subscribe([this](auto&, auto&) { TellIsReadOnly(); }));
    events.push_back(editor.DocumentIsReadOnlyChanged().Subscribe([this](auto&, auto&) { TellIsReadOnly(); }));
    // TellOfSelection compares with this snapshot. Without a first value, caret moves would go
    // untold until the text changed once.
    toldSnapshot = View()->CurrentSnapshot();
    events.push_back(
        editor.DocumentTextChanged().Subscribe([this](auto&, const auto& arguments) { TellOfText(arguments); }));
    events.push_back(View()->SelectionChanged().Subscribe([this](auto&, auto&) { TellOfSelection(); }));
}

// The way in for requests from outside, which fail once the view is closed. Code that must not
// throw, such as event handlers, casts Owner() itself and checks IsClosed().
Ref<EditorView> EditorViewAutomationPeer::View() const {
    auto view = std::static_pointer_cast<EditorView>(Owner());
    if (view->IsClosed()) throw base::InvalidOperationException(u"The view is closed.");
    return view;
}

void EditorViewAutomationPeer::TellIsReadOnly() {
    if (std::static_pointer_cast<EditorView>(Owner())->IsClosed()) return;
    // IsReadOnly() is evaluated first, then stored while the old value comes back, so the event
    // carries both and the field is ready for the next one.
    bool former = std::exchange(wasReadOnly, IsReadOnly());
    RaisePropertyChangedEvent(AutomationProperty::ValueIsReadOnly, base::Value(former), base::Value(wasReadOnly));
}

std::u16string EditorViewAutomationPeer::GetNameCore() const {
    auto name = PartAutomationPeer::GetNameCore();
    auto view = std::static_pointer_cast<EditorView>(Owner());
    if (!name.empty() || view->IsClosed()) return name;
    name = platform::AutomationProperties::GetName(view->Corvanta());
    if (!name.empty()) return name;
    auto fileName = view->Corvanta().Document()->FileName().value_or(u"");
    // Keeps what follows the last slash: "src/main.cpp" gives "main.cpp". Without a slash rfind
    // returns npos, which wraps to 0 when 1 is added, so the whole name stays.
    return fileName.substr(fileName.rfind(u'/') + 1);
}

std::u16string EditorViewAutomationPeer::GetAutomationIdCore() const {
    auto placement = static_cast<int64_t>(std::static_pointer_cast<EditorView>(Owner())->Placement());
    // The placement is part of the id so that the two views of a split control can be told apart.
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
    // Asks the document alone and not IsReadOnly(), which is also true when just the soft keyboard
    // is off. In that case the value can still be set.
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
    return {Make<TextRangeProvider>(*view, text::TextRange(view->Selection().CaretOffset())), view->HasFocus()};
}

// The text by its offsets

static platform::TextSpan ToSpan(const text::TextRange& range) {
    return {range.FirstOffset(), range.LastOffset()};
}

int EditorViewAutomationPeer::TextLength() const {
    return View()->CurrentSnapshot()->Length();
}

std::u16string EditorViewAutomationPeer::TextIn(platform::TextSpan span) const {
    return View()->CurrentSnapshot()->GetSubstring({span.start, span.end}, text::LineTerminator::Newline);
}

bool EditorViewAutomationPeer::IsMultiLine() const {
    return View()->Corvanta().IsMultiLine();
}

const ITextViewLine* EditorViewAutomationPeer::FindLine(int32_t offset) const {
    auto view = View();
    const ITextViewLine* found = nullptr;
    for (const auto& line : view->VisibleViewLines()) {
        // The lines run from top to bottom, so the search ends at the first one that starts after
        // the offset.
        if (line->IsVirtualLine() || line->StartOffset() > offset) break;
        // The line terminator belongs to its line: with a line from 10 to 20 and its terminator up
        // to 21, offset 20 is found here and 21 in the next line. The last line also takes the
        // offset at the end of the text, which no line would hold otherwise.
        if (offset < line->EndOffsetIncludingLineTerminator() || line->IsLastLine()) found = line.get();
    }
    return found;
}

// Gives the unfolded piece of a view line around the offset. A line from 10 to 30 with 15 to 22
// folded has the pieces 10 to 15 and 22 to 30, and the latter grows to 31 to take in a terminator
// of one character. Offset 12 gives the first piece; 17 is in neither and falls back to its
// paragraph.
platform::TextSpan EditorViewAutomationPeer::LineAt(int offset) const {
    if (const auto* line = FindLine(offset)) {
        for (const auto& shown : line->VisibleSnapshotRanges()) {
            auto range = shown.TextRange();
            if (range.endOffset == line->EndOffset()) range.endOffset = line->EndOffsetIncludingLineTerminator();
            // A range does not contain its own end, so the offset at the end of the last line
            // needs this extra case.
            bool isEnd = offset == range.endOffset && line->IsLastLine();
            if (range.startOffset <= offset && (offset < range.endOffset || isEnd)) return ToSpan(range);
        }
    }
    return ParagraphAt(offset);
}

// Works on the lines of the snapshot and not on those in view, so LineAt can fall back to it for
// offsets that are folded or scrolled away.
platform::TextSpan EditorViewAutomationPeer::ParagraphAt(int offset) const {
    auto lines = View()->CurrentSnapshot()->Lines();
    return ToSpan(lines[lines.IndexOf(offset)].TextRangeIncludingLineTerminator());
}

int EditorViewAutomationPeer::CaretOffset() const {
    return View()->Selection().CaretOffset();
}

std::vector<platform::TextSpan> EditorViewAutomationPeer::SelectedSpans() const {
    auto view = View();
    auto& selection = view->Selection();
    std::vector<platform::TextSpan> spans;
    for (const auto& range : selection.GetTextRanges()) {
        // Bare carets are left out, so without selected text the list is empty.
        if (range.AbsoluteLength() > 0) spans.push_back(ToSpan(range));
    }
    auto atCaret = std::ranges::find(spans, selection.FirstOffset(), &platform::TextSpan::start);
    // Moves the span found to the front and keeps the order of the others: A, B, C with C found
    // becomes C, A, B.
    if (atCaret != spans.end()) std::rotate(spans.begin(), atCaret, atCaret + 1);
    return spans;
}

void EditorViewAutomationPeer::SelectSpan(platform::TextSpan span) {
    View()->Selection().SelectRange(text::TextRange(span.start, span.end), SelectionModes::ContinuousStream);
}

Rect EditorViewAutomationPeer::CharacterArea(int offset) const {
    auto view = View();
    auto hidden = view->CollapsedRegionManager()->GetCollapsedRange(offset);
    // The range that comes back may be deleted or lie elsewhere, so it is checked against the
    // offset. The character right behind a fold counts as visible.
    bool isHidden = !hidden.IsDeleted() && hidden.startOffset <= offset && offset < hidden.endOffset;
    // The view must stand in a visual tree before its lines are asked for, since the area is given
    // relative to the window. Folded characters have no area.
    const auto* line = view->platform::UIElement::View() && !isHidden ? FindLine(offset) : nullptr;
    auto bounds = line ? line->GetCharacterBounds(offset) : TextBounds();
    if (bounds.IsEmpty() || !bounds.IsYValid()) return Rect::Empty;
    // Clips to the visible part of the text area first, so a character that is scrolled out yields
    // an empty rectangle, which is returned untransformed.
    Rect area = view->TransformFromTextArea(bounds.rect).Intersect(view->TextAreaViewportBounds());
    return area.IsEmpty() ? area : view->TransformToVisual(nullptr).TransformBounds(area);
}

int EditorViewAutomationPeer::OffsetAt(Point windowPosition) const {
    auto view = View();
    if (!view->platform::UIElement::View()) return -1;
    // The window position of the view's own corner. With the view at (100, 50), the point (130,
    // 70) becomes (30, 20) in the view. The result is -1 for a point outside the text viewport or
    // one without a position.
    Point origin = view->TransformToVisual(nullptr).Transform({});
    Point place(windowPosition.x - origin.x, windowPosition.y - origin.y);
    if (!view->TextAreaViewportBounds().Contains(place)) return -1;
    auto position = view->LocationToPosition(view->TransformToTextArea(place), LocationToPositionAlgorithm::Absolute);
    return position.IsEmpty() ? -1 : view->PositionToOffset(position);
}

void EditorViewAutomationPeer::ShowSpan(platform::TextSpan span) {
    auto view = View();
    // The end comes first so that the start has the last word: if the span is taller than the
    // view, its beginning is what stays visible.
    view->Scroller().EnsureVisible(view->OffsetToPosition(span.end));
    view->Scroller().EnsureVisible(view->OffsetToPosition(span.start));
}

void EditorViewAutomationPeer::ReplaceSpan(platform::TextSpan span, const std::u16string& replacement) {
    auto document = View()->Corvanta().Document();
    // Does nothing quietly where SetValue would throw, and also when the peer is disabled.
    if (document->IsReadOnly() || !IsEnabled()) return;
    auto change = document->CreateTextChange(text::TextChangeTypes::TextReplacement, {.checkReadOnly = true});
    change->ReplaceText(text::TextRange(span.start, span.end), replacement);
    change->Apply();
}

void EditorViewAutomationPeer::TellOfSelection() {
    auto view = std::static_pointer_cast<EditorView>(Owner());
    // Runs on each selection change, so it leaves early when nobody listens. The null passed to
    // Raise stands for a change without replaced text.
    if (!ContentChanged().HasHandlers() || view->IsClosed()) return;
    // A caret that has moved with the text is told of after that.
    if (toldSnapshot.lock() == view->CurrentSnapshot()) ContentChanged().Raise(*this, nullptr);
}

void EditorViewAutomationPeer::TellOfText(const EditorSnapshotChangedEventArgs& arguments) {
    auto view = std::static_pointer_cast<EditorView>(Owner());
    if (view->IsClosed()) return;
    // Noted even when nobody listens. Otherwise a handler added later would miss caret moves, as
    // TellOfSelection would still compare with an old snapshot.
    toldSnapshot = view->CurrentSnapshot();
    if (!ContentChanged().HasHandlers() || !arguments.textChange) return;

    // Raises one replacement, with the removed and the inserted text each cut to MaximumLength.
    // Handlers get a pointer to a local, which is valid only during the call.
    auto tell = [this](int32_t start, const text::StringTree& removed, const text::StringTree& inserted) {
        auto beginningOf = [](const text::StringTree& whole) {
            return whole.ToString(0, std::min<int32_t>(whole.Length(), platform::TextReplacement::MaximumLength));
        };
        platform::TextReplacement replacement{start, beginningOf(removed), beginningOf(inserted)};
        if (!replacement.IsEmpty()) ContentChanged().Raise(*this, &replacement);
    };
    const auto& operations = arguments.textChange->Operations();
    // Up to 20 operations are told one by one in their order. A larger change, such as replacing a
    // word throughout a document, would flood the listeners and is told as a single replacement.
    if (operations.size() <= 20) {
        for (const auto& operation : operations) {
            tell(operation.StartOffset(), operation.DeletedTextData(), operation.InsertedTextData());
        }
    } else if (auto changed = arguments.ChangedSnapshotRange(); !changed.IsDeleted()) {
        // Everything from the first to the last one counts as one.
        const auto& before = arguments.oldSnapshot->TextData();
        const auto& after = arguments.newSnapshot->TextData();
        // Finds where the changed range ended in the old text by taking off the growth. If the
        // text grew from 100 to 130 and the range is now 10 to 60, it was 10 to 30 before.
        int32_t formerEnd = changed.EndOffset() - (after.Length() - before.Length());
        tell(changed.StartOffset(), before.Substring(changed.StartOffset(), formerEnd),
             after.Substring(changed.StartOffset(), changed.EndOffset()));
    }
    // Makes up for the caret moves that TellOfSelection held back while toldSnapshot was still the
    // old one. It comes last so that listeners already know the new text.
    ContentChanged().Raise(*this, nullptr);
}

// Scrolling

static TextViewLineCollection GetLines(EditorView& view) {
    auto lines = view.VisibleViewLines();
    // Both callers index the first line, which an empty collection does not have.
    if (lines.IsEmpty()) throw base::InvalidOperationException(u"No line is in view.");
    return lines;
}

static double PercentOf(const EditorView& view, int32_t length) {
    // At least 1, so that an empty document gives 0 and not a division by zero. A top line that
    // starts at offset 50 of 200 gives 25 percent.
    return 100.0 * length / std::max(1, view.CurrentSnapshot()->Length());
}

double EditorViewAutomationPeer::VerticalScrollPercent() const {
    auto view = View();
    return PercentOf(*view, GetLines(*view)[0]->StartOffset());
}

double EditorViewAutomationPeer::VerticalViewSize() const {
    auto view = View();
    const auto& lines = GetLines(*view);
    // Counts the characters from the start of the first visible line to the end of the last one:
    // 50 to 150 of 200 gives 50 percent. Folded text in between counts, too.
    return PercentOf(*view, lines[lines.Count() - 1]->EndOffsetIncludingLineTerminator() - lines[0]->StartOffset());
}

void EditorViewAutomationPeer::Scroll(ScrollAmount horizontal, ScrollAmount vertical) {
    auto view = View();
    // Picks one of four commands by the amount and runs it; NoAmount leaves that direction alone.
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
    // Sideways there is no larger step, so large and small amounts run the same command.
    run(horizontal, Commands::ScrollLeft(), Commands::ScrollLeft(), Commands::ScrollRight(), Commands::ScrollRight());
    run(vertical, Commands::ScrollPageUp(), Commands::ScrollUp(), Commands::ScrollPageDown(), Commands::ScrollDown());
}

void EditorViewAutomationPeer::SetScrollPercent(double, double vertical) {
    // NaN has to be caught here: clamp would let it through, and turning it into an integer is
    // undefined.
    if (vertical == NoScroll || std::isnan(vertical)) return;
    auto view = View();
    double part = std::clamp(vertical, 0.0, 100.0) / 100;
    auto state = view->ScrollState();
    // Puts the line with that share of the characters at the top: 50 percent of 200 characters is
    // offset 100. The rest of the copied state, such as the horizontal amount, stays as it was.
    state.verticalAnchorTextPosition =
        view->OffsetToPosition(static_cast<int32_t>(view->CurrentSnapshot()->Length() * part));
    state.verticalAnchorPlacement = TextViewVerticalAnchorPlacement::Top;
    // An offset left over from earlier scrolling would move the line away from the top edge.
    state.verticalAmountOffset = 0;
    view->Scroller().ScrollTo(state);
}

// The outlining margin

using ToggleButton = EditorOutliningMarginToggleButtonAutomationPeer;

static Ref<OutliningManager> GetOutlining(const EditorOutliningMargin& margin) {
    return margin.View().Corvanta().Document()->OutliningManager();
}

EditorOutliningMarginAutomationPeer::EditorOutliningMarginAutomationPeer(EditorOutliningMargin& owner)
    : PartAutomationPeer(owner, AutomationControlType::Pane, u"outlining margin") {}

// Rebuilds the buttons from the lines now in view whenever the children are asked for. A button
// that still fits a line is kept and moved, so a program that holds it goes on talking to the same
// object; the margin lets go of the others.
std::vector<Ref<platform::AutomationPeer>> EditorOutliningMarginAutomationPeer::GetChildrenCore() const {
    auto children = PartAutomationPeer::GetChildrenCore();
    auto margin = std::static_pointer_cast<EditorOutliningMargin>(Owner());
    // One that was replaced stands in no view any more.
    auto outlining = margin->platform::UIElement::View() ? GetOutlining(*margin) : nullptr;
    // Emptied before the check below, so that a margin without outlining or outside any view keeps
    // no old buttons.
    auto former = std::exchange(buttons, {});
    if (!outlining) return children;
    for (const auto& line : margin->View().VisibleViewLines()) {
        auto state = outlining->GetOutliningState(line->SnapshotRange());
        // A line inside a region, or one where a region merely ends, gets no button.
        if (!Has(state, OutliningState::HasCollapsedNode | OutliningState::HasExpandedNodeStart)) continue;
        auto known = std::ranges::find_if(former, [&](const auto& button) { return button->IsOf(*line); });
        if (known != former.end()) (*known)->Follow(*line);
        buttons.push_back(known != former.end() ? *known : Make<ToggleButton>(*margin, *line));
    }
    children.insert(children.end(), buttons.begin(), buttons.end());
    return children;
}

ToggleButton::EditorOutliningMarginToggleButtonAutomationPeer(EditorOutliningMargin& margin, const ITextViewLine& viewLine)
    : margin(std::static_pointer_cast<EditorOutliningMargin>(margin.shared_from_this())),
      viewLineBounds(viewLine.Bounds()),
      viewLineSnapshotRange(viewLine.SnapshotRangeIncludingLineTerminator()) {}

// Moves the remembered range to the line's snapshot and compares the ends. After ten characters
// are typed above, a line from 40 to 60 lies at 50 to 70 and matches the one that ends at 70.
// Offsets of different documents have nothing to do with each other, so that is ruled out first.
bool ToggleButton::IsOf(const ITextViewLine& viewLine) const {
    auto line = viewLine.SnapshotRangeIncludingLineTerminator();
    if (!line.Snapshot()->Version()->IsOfSameDocument(*viewLineSnapshotRange.Snapshot()->Version())) return false;
    return viewLineSnapshotRange.TranslateTo(line.Snapshot(), text::TextRangeTrackingModes::Default).EndOffset() ==
           line.EndOffset();
}

// Takes over the new place and snapshot, so the rectangle is right after scrolling and the next
// IsOf translates from here.
void ToggleButton::Follow(const ITextViewLine& viewLine) {
    viewLineBounds = viewLine.Bounds();
    viewLineSnapshotRange = viewLine.SnapshotRangeIncludingLineTerminator();
}

/// Nothing once the margin has left its view.
static Ref<OutliningManager> GetOutlining(const WeakRef<EditorOutliningMargin>& margin) {
    auto shown = margin.lock();
    return shown && shown->platform::UIElement::View() ? GetOutlining(*shown) : nullptr;
}

platform::ExpandCollapseState ToggleButton::ExpandCollapseState() const {
    auto outlining = GetOutlining(margin);
    // One collapsed region is enough to count as collapsed, even if others that start in the line
    // are open. Without outlining the answer is expanded.
    bool isCollapsed =
        outlining && Has(outlining->GetOutliningState(viewLineSnapshotRange), OutliningState::HasCollapsedNode);
    return isCollapsed ? platform::ExpandCollapseState::Collapsed : platform::ExpandCollapseState::Expanded;
}

void ToggleButton::SetIsCollapsed(bool value) {
    auto outlining = GetOutlining(margin);
    if (!outlining) return;
    // Sets every region that starts in the line and skips those already in the wanted state, so a
    // mixed line ends up uniform.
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
        // An open node has no end yet, so nothing follows its dash: a finished region and an open
        // one can read "3,1-9,2;3,5-".
        if (!node.IsOpen()) status += describe(range.EndPosition());
    }
    return status;
}

Rect ToggleButton::GetBoundingRectangleCore() const {
    auto shown = margin.lock();
    if (!shown || !shown->platform::UIElement::View()) return Rect::Empty;
    // As wide as the margin and as high as the line, in the margin's coordinates, before it is
    // moved to those of the window.
    Rect beside(0, viewLineBounds.y, shown->ActualWidth(), viewLineBounds.height);
    return shown->TransformToVisual(nullptr).TransformBounds(beside);
}

}  // namespace veltramond::editor
