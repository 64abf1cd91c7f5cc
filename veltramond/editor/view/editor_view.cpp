/*
 * Assembles a view from hosts, margins, taggers and adornments, routes keys, focus and edit
 * actions through it, and decides how much to lay out or draw again after a change. Changes arrive
 * as invalidation kinds, with a text range when only some text is concerned; they mark cached
 * lines as stale and end in a layout request. Settings such as word wrap are read from the control
 * on each call, so the view holds no copy that could go stale. Close takes the parts down in a
 * fixed order and undoes the bindings made during construction.
 */
#include "veltramond/editor/view/editor_view.h"

#include "veltramond/base/log.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/editor/editing/macro_recording.h"
#include "veltramond/editor/marks/mark_adornment_managers.h"
#include "veltramond/editor/outlining/collapsed_region_adornment.h"
#include "veltramond/editor/popups/element_transparency_manager.h"
#include "veltramond/editor/popups/overlay_pane_collection.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/search/search_result_highlight_tagger.h"
#include "veltramond/editor/view/adornments/caret_adornment_manager.h"
#include "veltramond/editor/view/adornments/current_line_highlight_manager.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/adornments/text_composition_adornment.h"
#include "veltramond/editor/view/automation/editor_automation_peers.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/editor_view_content_hosts.h"
#include "veltramond/editor/view/editor_view_manager.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_pointer_input.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"
#include "veltramond/editor/view/selection/editor_view_text_input.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editor {

using Kinds = EditorViewInvalidationKinds;

DEFINE_PROPERTY(EditorView, IsActive, false)
DEFINE_PROPERTY(EditorView, CanSplitHorizontally, false, platform::Affects::Nothing,
                &EditorView::OnCanSplitHorizontallyChanged)

// Its parts

EditorView::EditorView(editor::Corvanta& corvanta, EditorViewPlacement placement)
    : TextView(corvanta, corvanta.Document()->CurrentSnapshot()), placement(placement) {}

EditorView::~EditorView() = default;

void EditorView::OnConstructed() {
    // The view asks itself for its tags as soon as it looks for any.
    searchResultHighlightTagger = Make<SearchResultHighlightTagger>(*this);
    // Both taggers must exist before the base is constructed, because GetTagger hands them out.
    compositionTagger = Make<TextCompositionTagger>(*this);
    TextView::OnConstructed();
    selection = Make<EditorViewSelection>(*this);
    scroller = std::make_unique<EditorViewScroller>(*this);
    positionFinder = std::make_unique<TextPositionFinder>(*this);
    textChangeActions = std::make_unique<EditorViewTextChangeActions>(*this);
    searcher = std::make_unique<EditorViewSearcher>(*this);
    overlayPanes = Make<OverlayPaneCollection>(*this);
    InitializeBorders();
    InitializeContent();
    InitializeMargins();

    // Kept in a member as well as in the list, because focus changes and caret invalidations call
    // it directly.
    caretAdornmentManager = Make<CaretAdornmentManager>(*this);
    AddAdornmentManager(caretAdornmentManager);
    AddAdornmentManager(Make<CollapsedRegionAdornmentManager>(*this));
    AddAdornmentManager(Make<CurrentLineHighlightManager>(*this));
    AddAdornmentManager(Make<DelimiterHighlightAdornmentManager>(*this));
    AddAdornmentManager(Make<IndentationGuideAdornmentManager>(*this));
    AddAdornmentManager(Make<SquiggleAdornmentManager>(*this));
    AddAdornmentManager(Make<TextCompositionAdornmentManager>(*this));

    // Spacers and folding change the size or place of lines, so the affected range is laid out
    // again while other cached lines stay.
    auto layOut = [this](auto&, const text::TextSnapshotRangeEventArgs& arguments) {
        InvalidateLineLayout(Kinds::KeepCachedViewLines, arguments.snapshotRange);
    };
    // Classification only touches styles, so the line manager gets the narrower request.
    tagEvents.push_back(ClassificationTags()->TagsChanged().Subscribe([this](auto&, const auto& arguments) {
        ViewLineManager().InvalidateStyles(arguments.snapshotRange);
        RequestLayout();
    }));
    tagEvents.push_back(IntraTextSpacerTags()->TagsChanged().Subscribe(layOut));
    tagEvents.push_back(IntraLineSpacerTags()->TagsChanged().Subscribe(layOut));
    tagEvents.push_back(CollapsedRegionManager()->RegionsChanged().Subscribe([this, layOut](auto& sender, auto& arguments) {
        // The lines are marked stale first, then the selection hears of the regions.
        layOut(sender, arguments);
        selection->NotifyCollapsedRegionsChanged();
    }));

    // SetHasFocus uses both input objects without a null check, so the view must not get focus
    // before they are made.
    textInput = std::make_unique<EditorViewTextInput>(*this);
    pointerInput = std::make_unique<EditorViewPointerInput>(*this);
}

static void BindToControl(EditorView& view, const platform::DependencyProperty& property,
                          const platform::DependencyProperty& ofControl) {
    // The value then follows the control until ClearValue in Close removes the binding.
    view.SetBinding(property, Make<platform::Binding>(platform::Binding::Settings{
                                  .path = ofControl, .source = view.Corvanta().shared_from_this()}));
}

void EditorView::InitializeBorders() {
    BindToControl(*this, BorderBrushProperty(), BorderBrushProperty());
    BindToControl(*this, BorderThicknessProperty(), BorderThicknessProperty());
}

void EditorView::InitializeContent() {
    using Definitions = AdornmentLayerDefinitions;
    TextArea()->GetOrCreateLayer(Definitions::TextBackground().Key(), [] { return Make<TextAreaBackgroundLayer>(); });
    TextArea()->GetOrCreateLayer(Definitions::Selection().Key(), [] { return Make<TextAreaSelectionLayer>(); });
    TextArea()->GetOrCreateLayer(Definitions::TextForeground().Key(), [] { return Make<TextAreaForegroundLayer>(); });
    // Until this runs both hosts are null, which is why the geometry getters below return empty
    // values in that case.
    scrollableContentHost = Make<EditorViewScrollableContentHost>(*this);
    fixedContentHost = Make<EditorViewFixedContentHost>(*this);
    SetContent(fixedContentHost);
    BindToControl(*this, ZoomLevelProperty(), Corvanta::ZoomLevelAnimatedProperty());
}

// Can be called again to rebuild the margins, since it first destroys those that are there. On the
// first run the list is empty and no event is raised.
void EditorView::InitializeMargins() {
    DestroyMargins();
    for (const auto& factory : Corvanta().ViewMarginFactories()) {
        for (auto& margin : factory->CreateMargins(*this)) margins.push_back(std::move(margin));
    }
    margins = text::OrderableHelper::Sort(margins);
    // Moves margins with an even placement number to the front. The partition is stable, so the
    // sorted order survives within both groups: placements 0, 1, 2, 3 become 0, 2, 1, 3.
    std::ranges::stable_partition(margins,
                                  [](const auto& margin) { return static_cast<int>(margin->Placement()) % 2 == 0; });
    fixedContentHost->InitializeMargins();
    scrollableContentHost->RefreshChildren();
}

void EditorView::DestroyMargins() {
    // Raised while the margins still exist and are still in their host, so that listeners can let
    // go of them.
    if (!margins.empty()) MarginsDestroyed().RaiseToAll(*this, {});
    fixedContentHost->RemoveMargins();
    margins.clear();
    scrollableContentHost->RefreshChildren();
}

// Drops the tag subscriptions first, since their handlers capture this view and would ask it for
// layout while it is being closed.
void EditorView::LeaveControl() {
    tagEvents.clear();
    textInput->Detach();
    pointerInput->Detach();
    TextView::Close();
}

// Things that depend on the view go first: popup sessions, panes and a running search. Then come
// the margins, the content, the input, and last the bindings to the control.
void EditorView::Close() {
    Corvanta().Vessimar().CloseSessions(*this);
    overlayPanes->Clear();
    searcher->Cancel();
    // Whoever hears of the end may run turns, which paint what is still there.
    DestroyMargins();
    // Must follow DestroyMargins, which still works through the hosts.
    SetContent({});
    LeaveControl();
    ClearValue(BorderBrushProperty());
    ClearValue(BorderThicknessProperty());
    ClearValue(ZoomLevelProperty());
}

// Passes the property on to the host, which shows the splitter.
void EditorView::OnCanSplitHorizontallyChanged() {
    fixedContentHost->SetIsHorizontalSplitterVisible(CanSplitHorizontally());
}

// What it reads from the control

Ref<editor::HighlightingStyleRegistry> EditorView::HighlightingStyleRegistry() const {
    return Corvanta().HighlightingStyleRegistryResolved();
}

editor::WordWrapMode EditorView::WordWrapMode() const {
    return Corvanta().WordWrapMode();
}

bool EditorView::IsWhitespaceVisible() const {
    return Corvanta().IsWhitespaceVisible();
}

// A control with a single line measures its lines even when the setting is off.
bool EditorView::IsViewLineMeasureEnabledResolved() const {
    return Corvanta().IsViewLineMeasureEnabled() || !Corvanta().IsMultiLine();
}

// Where things are

Size EditorView::TextAreaSize() const {
    return scrollableContentHost ? scrollableContentHost->TextAreaSize() : Size();
}

// Shifts the viewport from the scrollable host's coordinates to the view's. With a border of 1 on
// the left and top, the host at (40, 0) and the viewport at (0, 0) in it, the result starts at
// (41, 1).
Rect EditorView::TextAreaViewportBounds() const {
    if (!fixedContentHost) return {};
    Point border(BorderThickness().left, BorderThickness().top);
    return scrollableContentHost->TextAreaViewportBounds().Offset(ScrollableContentHostBounds().Position() + border);
}

Rect EditorView::ScrollableContentHostBounds() const {
    return fixedContentHost ? fixedContentHost->ScrollableContentHostBounds() : Rect();
}

// Only single-line controls pad the text area itself. Top and bottom share the vertical padding
// evenly, rounded up to a whole number: a total of 5 gives 3 for both.
platform::Thickness EditorView::TextAreaPadding() const {
    if (Corvanta().IsMultiLine()) return {};
    platform::Thickness padding = Corvanta().Padding();
    double mean = std::ceil(padding.Vertical() / 2);
    return {padding.left, mean, padding.right, mean};
}

// Searching

void EditorView::SetHighlightedResultSearchOptions(Ref<EditorSearchOptions> value) {
    highlightedResultSearchOptions = std::move(value);
    // The tagger is refreshed after the options are stored, so that it works with the new ones.
    // Null is passed on like any other value.
    searchResultHighlightTagger->Refresh();
}

std::vector<const Type*> EditorView::TagTypes() const {
    return {&base::TypeOf<text::IClassificationTag>(), &base::TypeOf<IIntraTextSpacerTag>()};
}

// The composition tagger serves the spacers; any other type gets the search highlights. A type
// added to TagTypes therefore needs a branch here too.
Ref<text::Tagger> EditorView::GetTagger(const Type& tagType, TextView&) const {
    if (&tagType == &base::TypeOf<IIntraTextSpacerTag>()) return compositionTagger;
    return searchResultHighlightTagger;
}

// Actions and keys

bool EditorView::ExecuteEditAction(EditActionBase& action) {
    // A listener or the action itself may close the view, so this reference keeps it alive until
    // the method returns.
    auto self = RefTo(this);
    EditActionEventArgs arguments{{}, *this, action};
    Corvanta().OnViewActionExecuting(arguments);
    if (arguments.cancel || IsClosed()) return false;
    // Must come before the flag is set, or the action would suppress its own recording. It is
    // noted even if it then turns out that it cannot execute.
    RecordInMacro(action);
    // While a recordable action runs, actions that it starts are not recorded again, or playback
    // would do their work twice. An outer action that cannot be recorded leaves the flag alone, so
    // its inner ones are still noted.
    base::Temporarily recorded(isInRecordedAction, isInRecordedAction || action.CanRecordInMacro());
    try {
        if (!action.CanExecute(*this)) return false;
        action.Execute(*this);
        return true;
    } catch (...) {
        base::Log(u"Edit action " + action.Key(), std::current_exception());
        return false;
    }
}

void EditorView::RecordInMacro(EditActionBase& action) {
    if (!isInRecordedAction) Corvanta().MacroRecording().NotifyEditAction(action);
}

// Offers a key to the incremental search, then to the services, then to the Escape handling, until
// one marks it as handled. The base gets it in any case and can see that mark.
void EditorView::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    // Told before the handled check, so it also learns of keys that others have consumed.
    Corvanta().ElementTransparencyManager().NotifyKeyEvent(arguments.Key());
    if (!arguments.Handled()) arguments.SetHandled(Corvanta().IncrementalSearch().ProcessKey(*this, arguments.Key()));
    for (const auto& sink : Corvanta().ServiceManager().GetServices<IEditorViewKeyInputEventSink>(this)) {
        if (arguments.Handled()) break;
        sink->NotifyKeyDown(*this, arguments);
    }
    if (!arguments.Handled() && arguments.Key() == platform::VirtualKey::Escape) {
        // The pane that was opened last goes first.
        bool hasPane = overlayPanes->Count() > 0;
        // One press removes one pane; a search is cancelled only when no pane is open. If there
        // was neither, the key stays unhandled and goes on to the base.
        if (hasPane) overlayPanes->RemoveAt(overlayPanes->Count() - 1);
        arguments.SetHandled(hasPane || searcher->Cancel());
    }
    TextView::OnKeyDown(arguments);
}

// Same route as for a key press, but without the incremental search and Escape.
void EditorView::OnKeyUp(platform::KeyRoutedEventArgs& arguments) {
    Corvanta().ElementTransparencyManager().NotifyKeyEvent(arguments.Key());
    for (const auto& sink : Corvanta().ServiceManager().GetServices<IEditorViewKeyInputEventSink>(this)) {
        if (arguments.Handled()) break;
        sink->NotifyKeyUp(*this, arguments);
    }
    TextView::OnKeyUp(arguments);
}

Ref<platform::AutomationPeer> EditorView::OnCreateAutomationPeer() {
    return Make<EditorViewAutomationPeer>(*this);
}

// Focus

void EditorView::Activate() {
    if (IsActive()) return;
    if (ui::VisualTreeHelperExtended::IsFocusWithin(Corvanta())) {
        Focus(platform::FocusState::Programmatic);
    } else {
        Corvanta().ViewManager().ActivateView(*this, false);
    }
}

void EditorView::EnsureFocusByPointer() {
    if (!HasFocus()) Focus(platform::FocusState::Pointer);
}

void EditorView::OnGotFocus(platform::RoutedEventArgs& arguments) {
    TextView::OnGotFocus(arguments);
    // The event also arrives when a child gets focus. Only when the view itself is the source does
    // it take over text input and the caret.
    arguments.OriginalSource().get() == this ? SetHasFocus(true) : UpdateContainsFocus();
}

void EditorView::OnLostFocus(platform::RoutedEventArgs& arguments) {
    TextView::OnLostFocus(arguments);
    // The flag still holds the state before the event, so it tells whether the view itself or
    // something inside it lost focus.
    hasFocus ? SetHasFocus(false) : UpdateContainsFocus();
}

// Switches text input, the active view and the carets together with focus. The flag is stored
// first because UpdateContainsFocus reads it, and listeners are told once the rest is in place.
void EditorView::SetHasFocus(bool value) {
    hasFocus = value;
    UpdateContainsFocus();
    auto& caretManager = Corvanta().CaretManager();
    if (hasFocus) {
        textInput->Attach();
        Corvanta().ViewManager().ActivateView(*this, true);
        caretManager.SetIsVisible(true);
        caretManager.RestartTimer();
    } else {
        textInput->Detach();
        SetAreSelectionGrippersActive(false);
        // An action begun with the pointer, such as a drag, must not go on without focus.
        pointerInput->StopPointerAction();
        caretManager.StopAtNextTick();
        caretManager.SetIsVisible(false);
    }
    // The control's carets may have been visible before, in another view.
    caretAdornmentManager->UpdateCaretVisibility();
    hasFocusChanged.Raise(*this, {});
    Corvanta().UpdateVisualState();
}

// Counts focus on the view or on something inside it, and draws again only if the answer changed.
void EditorView::UpdateContainsFocus() {
    bool isWithin = hasFocus || ui::VisualTreeHelperExtended::IsFocusWithin(*this);
    // The selection has another colour without it.
    if (std::exchange(containsFocus, isWithin) != isWithin) InvalidateRender();
}

// What has to be laid out or drawn anew

void EditorView::InvalidateLineLayout(Kinds kinds, const text::TextSnapshotRange& snapshotRange) {
    // These shortcuts compare the whole value, so they apply only to a kind given alone. Render
    // together with KeepCachedViewLines, which is 5, takes the full path below.
    if (kinds == Kinds::Render) return InvalidateRender();
    if (kinds == Kinds::CaretVisibility) return caretAdornmentManager->UpdateCaretVisibility();
    if (kinds == Kinds::CaretLocations) return caretAdornmentManager->UpdateCaretLocations();

    if (Has(kinds, Kinds::CaretProperties)) caretAdornmentManager->UpdateCaretBrush();
    // Default is 0 and so lacks this flag, which is how it discards everything. Any other
    // combination without the flag does the same: CaretProperties alone, which is 8, also drops
    // the cached lines.
    if (!Has(kinds, Kinds::KeepCachedViewLines)) {
        InvalidateDefaultFontProperties();
        ViewLineManager().InvalidateAll();
    } else if (snapshotRange.IsDeleted()) {
        ViewLineManager().InvalidateLayout();
    } else {
        ViewLineManager().InvalidateTextRange(snapshotRange);
    }

    bool isSettingChanged = snapshotRange.IsDeleted();
    if (isSettingChanged) {
        for (const auto& margin : margins) {
            if (Has(kinds, Kinds::MarginVisibility)) margin->UpdateVisibility();
            margin->InvalidateMeasure();
        }
        fixedContentHost->UpdateScrollBarVisibility();
        InvalidateRender();
    }
    RequestLayout();
}

// The common end of layout changes. The selection is checked for null because a request may come
// before OnConstructed has made it.
void EditorView::RequestLayout() {
    // The rows where a block begins and ends may be out of view, and say how wide it is in those that are not.
    if (selection && selection->Ranges().IsBlock()) InvalidateRender();
    // Measures once more after measuring was switched off, so that the text area does not keep the
    // size taken from its lines.
    bool wasMeasuring = std::exchange(isMeasuringViewLines, IsViewLineMeasureEnabledResolved());
    if (isMeasuringViewLines || wasMeasuring) TextArea()->InvalidateMeasure();
    scrollableContentHost->InvalidateTextAreaArrange();
}

// Draws the visible rows between two positions again, given in either order. Lines out of view are
// not considered, and if none is hit nothing is drawn.
void EditorView::InvalidateRows(const text::TextPosition& position, const text::TextPosition& otherPosition) {
    auto [first, last] = std::minmax(position, otherPosition);
    Rect rows = Rect::Empty;
    for (const auto& line : VisibleViewLines()) {
        if (line->StartPosition() <= last && line->MaxPosition() >= first) rows = rows.Union(line->Bounds());
    }
    if (!rows.IsEmpty()) InvalidateRender(rows.Top(), rows.Bottom());
}

// Draws as little as possible after a selection change. Several ranges or a block, before or
// after, cause a full redraw; the check for exactly one range also makes the index 0 below valid.
void EditorView::InvalidateSelection(const text::ITextPositionRangeCollection& formerRanges) {
    const auto& ranges = selection->Ranges();
    bool areSimple = formerRanges.Count() == 1 && ranges.Count() == 1 && !formerRanges.IsBlock() && !ranges.IsBlock();
    if (!areSimple) return InvalidateRender();

    const text::TextPositionRange& former = formerRanges[0];
    const text::TextPositionRange& current = ranges[0];
    // When both are empty only the caret moved, and no selected background has to change.
    if (!former.IsZeroLength() || !current.IsZeroLength()) {
        if (former.FirstPosition() != current.FirstPosition())
            InvalidateRows(former.FirstPosition(), current.FirstPosition());
        if (former.LastPosition() != current.LastPosition()) InvalidateRows(former.LastPosition(), current.LastPosition());
    }
    // The highlight follows the end position, where the caret is, so the row it leaves and the row
    // it enters both need drawing, even for a bare caret move.
    if (Corvanta().IsCurrentLineHighlightingEnabled()) {
        InvalidateRows(former.endPosition, former.endPosition);
        InvalidateRows(current.endPosition, current.endPosition);
    }
}

void EditorView::OnScrollStateChanged(const TextViewScrollState&) {
    InvalidateRender();
    scrollableContentHost->InvalidateTextAreaArrange();
}

// Zoom scales the finished content by the same factor both ways. With word wrap another amount of
// text fits in a row, so lines are built anew; without it the cached ones can stay.
void EditorView::OnZoomLevelChanged(double, double newValue) {
    auto scale = Make<platform::ScaleTransform>();
    scale->SetScaleX(newValue);
    scale->SetScaleY(newValue);
    scrollableContentHost->SetRenderTransform(scale);
    scrollableContentHost->InvalidateMeasure();
    InvalidateLineLayout(Corvanta().IsWordWrapEnabled() ? Kinds::Default : Kinds::KeepCachedViewLines);
}

void EditorView::OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments) {
    TextView::OnTextAreaLayout(arguments);
    // The rows where a block begins and ends say how wide it is in all others.
    if (selection->Ranges().IsBlock() && !arguments.addedOrUpdatedViewLines.empty()) InvalidateRender();
}

// The lines move to the new snapshot before the selection does, since the selection may ask for
// lines while it adapts.
void EditorView::NotifyDocumentTextChanged(const EditorSnapshotChangedEventArgs& arguments) {
    ViewLineManager().UpdateCurrentSnapshot();
    scrollableContentHost->InvalidateTextAreaArrange();
    // The batch lasts until the method returns, so it spans the whole update of the selection.
    auto batch = selection->CreateBatch();
    selection->NotifyDocumentTextChanged(arguments);
    if (IsViewLineMeasureEnabledResolved()) TextArea()->InvalidateMeasure();
}

}  // namespace veltramond::editor
