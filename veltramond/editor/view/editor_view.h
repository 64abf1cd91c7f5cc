#pragma once

#include "veltramond/editor/view/editor_event_args.h"
#include "veltramond/editor/view/margins/editor_view_margin.h"
#include "veltramond/editor/view/text_view.h"

#include <memory>
#include <string>
#include <vector>

namespace veltramond::text {
class ITextExporter;
struct TextStatistics;
}  // namespace veltramond::text
namespace veltramond::ui {
class InputPointerEventArgs;
}

namespace veltramond::editor {

class CaretAdornmentManager;
class EditActionBase;
class EditorSearchOptions;
class EditorViewFixedContentHost;
class EditorViewPointerInput;
class EditorViewScrollableContentHost;
class EditorViewScroller;
class EditorViewSearcher;
class EditorViewSelection;
class EditorViewTextChangeActions;
class EditorViewTextInput;
class OverlayPaneCollection;
class SearchResultHighlightTagger;
class TextCompositionTagger;
class TextPositionFinder;
struct EditorViewSelectionEventArgs;

/// Where a view stands in its control. One without a split has the lower view only.
enum class EditorViewPlacement { Default = 1, Lower = 1, Upper = 2 };

/// One of a control's views of its document, in which the user reads and writes. Edit actions work on it.
///
/// The control's view manager makes, activates and closes it. It owns its parts, and they refer back to it plainly: its
/// selection, scroller, margins and panels, and the objects that take its input.
class EditorView final : public TextView, public ITextViewTaggerProvider {
    CLASS(EditorView, TextView)
public:
    using SelectionChangedEvent = Event<EditorView&, const EditorViewSelectionEventArgs&>;

    EditorView(editor::Corvanta& corvanta, EditorViewPlacement placement);
    ~EditorView() override;

    EditorViewPlacement Placement() const { return placement; }
    void SetPlacement(EditorViewPlacement value) { placement = value; }
    /// Whether commands go here. True for one view of each control.
    PROPERTY(bool, IsActive)
    /// Whether the view shows the grip that opens a split.
    PROPERTY(bool, CanSplitHorizontally)
    void Activate();

    // Its parts
    EditorViewSelection& Selection() { return *selection; }
    EditorViewScroller& Scroller() { return *scroller; }
    /// Finds where carets go.
    TextPositionFinder& PositionFinder() { return *positionFinder; }
    /// Changes the selected text.
    EditorViewTextChangeActions& TextChangeActions() { return *textChangeActions; }
    EditorViewPointerInput& PointerInput() { return *pointerInput; }
    /// Shows what an input method composes.
    TextCompositionTagger& CompositionTagger() { return *compositionTagger; }
    /// Finds and replaces.
    EditorViewSearcher& Searcher() { return *searcher; }
    /// What floats over the text, such as the search box.
    OverlayPaneCollection& OverlayPanes() { return *overlayPanes; }
    /// Those at the sides stand before those above and below. On each side, the first is the nearest to the text.
    const std::vector<Ref<EditorViewMargin>>& Margins() const { return margins; }
    EditorViewFixedContentHost& FixedContentHost() { return *fixedContentHost; }
    EditorViewScrollableContentHost& ScrollableContentHost() { return *scrollableContentHost; }

    // Actions
    /// Runs an action, unless a listener of the control prevents it or it cannot run now. Answers whether it ran.
    bool ExecuteEditAction(EditActionBase& action);
    /// Adds it to the macro that is being recorded, unless it is a part of an action that is in there.
    void RecordInMacro(EditActionBase& action);

    // The caret and what is around it
    Ref<ITextViewLine> CurrentViewLine();
    text::TextSnapshotLine CurrentSnapshotLine();
    /// The word that begins or goes on at the caret, or else ends there.
    text::TextRange GetCurrentWordTextRange();
    std::u16string GetCurrentWordText();
    std::u16string SelectedText();
    /// Answers false when the document refuses the text.
    bool SetSelectedText(std::u16string_view value);
    std::u16string ExportSelectedText(text::ITextExporter& exporter);
    /// Counted as the document's language does it.
    text::TextStatistics GetTextStatisticsForSelectedText();
    SelectionChangedEvent& SelectionChanged() { return selectionChanged; }

    /// The options whose matches the view marks, or null.
    const Ref<EditorSearchOptions>& HighlightedResultSearchOptions() const { return highlightedResultSearchOptions; }
    /// To set the same ones again marks them anew.
    void SetHighlightedResultSearchOptions(Ref<EditorSearchOptions> value);

    // From text to places
    editor::TextBounds GetCharacterBounds(const text::TextPosition& position);
    int GetCharacterColumn(const text::TextPosition& position);
    /// Where a caret at the position stands from left to right.
    double GetCharacterHorizontalLocation(const text::TextPosition& position);
    bool IsVirtualCharacter(const text::TextPosition& position, bool isLineTerminatorVirtual);
    bool IsVirtualLine(const text::TextPosition& position) const;

    // From places to text. Places are in text-area coordinates.
    /// The line at a height. Unless Absolute, lines above and below what is in view count.
    Ref<ITextViewLine> GetViewLine(double y, LocationToPositionAlgorithm algorithm);
    using TextView::GetViewLine;
    /// Empty for none.
    text::TextPosition LocationToPosition(Point location, LocationToPositionAlgorithm algorithm,
                                          bool forceVirtualSpace = false);

    // Between the view's coordinates and the text area's
    Point TransformToTextArea(Point point) const;
    Rect TransformToTextArea(const Rect& rect) const;
    Point TransformFromTextArea(Point point) const;
    Rect TransformFromTextArea(const Rect& rect) const;
    bool IsPointerOverTextArea(const ui::InputPointerEventArgs& arguments) const;

    // Focus
    /// Whether the focus is on the view itself: keys and text come here.
    bool HasFocus() const { return hasFocus; }
    /// Whether it is on the view or inside it.
    bool ContainsFocus() const { return containsFocus; }
    PlainEvent& HasFocusChanged() { return hasFocusChanged; }

    // The handles that a finger drags, at both ends of the selection. They come with a touch, and go with a mouse or a key.
    bool AreSelectionGrippersActive() const { return areSelectionGrippersActive; }
    void SetAreSelectionGrippersActive(bool value);
    /// The selection or its place has changed.
    void RepositionSelectionGrippers();
    void EnsureFocusByPointer();

    // What the control tells its views
    /// The range limits which cached lines are laid out anew.
    void InvalidateLineLayout(EditorViewInvalidationKinds kinds, const text::TextSnapshotRange& snapshotRange = {});
    void NotifyDocumentTextChanged(const EditorSnapshotChangedEventArgs& arguments);
    /// Makes the margins anew.
    void InitializeMargins();

    /// Called by the selection, once for each batch of changes.
    void OnSelectionChanged(const EditorViewSelectionEventArgs& arguments);

    /// Whether the view asks for the room that its whole text needs.
    bool IsViewLineMeasureEnabledResolved() const;

    Size TextAreaSize() const override;
    Rect TextAreaViewportBounds() const override;
    Rect ScrollableContentHostBounds() const override;
    platform::Thickness TextAreaPadding() const override;
    Ref<editor::HighlightingStyleRegistry> HighlightingStyleRegistry() const override;
    editor::WordWrapMode WordWrapMode() const override;
    bool IsWhitespaceVisible() const override;
    bool UseCorvantaDisplayItemProperties() const override { return true; }
    std::vector<const Type*> TagTypes() const override;
    Ref<text::Tagger> GetTagger(const Type& tagType, TextView& view) const override;
    void Close() override;
    /// The part of closing that is left when the control itself ends: the view listens to nothing any more.
    void LeaveControl();

protected:
    void OnConstructed() override;
    void OnScrollStateChanged(const TextViewScrollState& oldState) override;
    void OnZoomLevelChanged(double oldValue, double newValue) override;
    void OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments) override;
    void OnRendered() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnKeyUp(platform::KeyRoutedEventArgs& arguments) override;

private:
    void InitializeBorders();
    void InitializeContent();
    void DestroyMargins();
    void OnCanSplitHorizontallyChanged();
    void SetHasFocus(bool value);
    void EnsureSelectionExpanded();
    /// Paints anew what differs from a former selection.
    void InvalidateSelection(const text::ITextPositionRangeCollection& formerRanges);
    void InvalidateRows(const text::TextPosition& position, const text::TextPosition& otherPosition);
    void UpdateContainsFocus();
    /// Some lines are no longer right.
    void RequestLayout();

    EditorViewPlacement placement;
    Ref<EditorViewSelection> selection;
    std::unique_ptr<EditorViewScroller> scroller;
    std::unique_ptr<TextPositionFinder> positionFinder;
    std::unique_ptr<EditorViewTextChangeActions> textChangeActions;
    std::unique_ptr<EditorViewPointerInput> pointerInput;
    std::unique_ptr<EditorViewTextInput> textInput;
    std::unique_ptr<EditorViewSearcher> searcher;
    Ref<OverlayPaneCollection> overlayPanes;
    Ref<SearchResultHighlightTagger> searchResultHighlightTagger;
    Ref<EditorSearchOptions> highlightedResultSearchOptions;
    Ref<TextCompositionTagger> compositionTagger;
    Ref<CaretAdornmentManager> caretAdornmentManager;

    Ref<EditorViewFixedContentHost> fixedContentHost;
    Ref<EditorViewScrollableContentHost> scrollableContentHost;
    std::vector<Ref<EditorViewMargin>> margins;

    bool hasFocus = false;
    bool containsFocus = false;
    bool areSelectionGrippersActive = false;
    bool isInRecordedAction = false;
    bool isMeasuringViewLines = false;
    std::vector<Subscription> tagEvents;

    SelectionChangedEvent selectionChanged;
    PlainEvent hasFocusChanged;
};

}  // namespace veltramond::editor

ENUMERATION(veltramond::editor::EditorViewPlacement, u"EditorViewPlacement", {u"Lower", 1}, {u"Upper", 2})
