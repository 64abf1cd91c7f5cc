#pragma once

#include "veltramond/editor/view/context_menu.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/editor/view/editor_event_args.h"
#include "veltramond/editor/view/editor_settings.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/timer.h"
#include "veltramond/platform/animation/duration.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/ui/input/key_binding.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::platform {
class ControlThread;
class DataTemplate;
}  // namespace veltramond::platform

namespace veltramond::editor {

class CaretManager;
class EditorSearchOptions;
class EditorViewHost;
class EditorViewManager;
class DragDropManager;
class ElementTransparencyManager;
class IEditorViewMarginFactory;
class IncrementalSearch;
class MacroRecording;
class PrintSettings;
class ServiceManager;
class VessimarManager;
struct CutCopyDragEventArgs;
struct EditActionEventArgs;
struct EditorViewSearchEventArgs;
struct EditorViewSelectionEventArgs;
struct OverlayPaneEventArgs;
struct PasteDragDropEventArgs;

/// The code editor: shows a document in one or two views, and holds all their settings. Template part:
/// "PART_EditorViewHost". Visual states: "Normal", "PointerOver", "Focused", "Disabled"; "MultiLine", "SingleLine".
///
///     auto corvanta = Make<Corvanta>();
///     corvanta->SetDocument(document);
///
/// The control owns its views and its document; the document knows nothing of it. Views read the settings here and keep
/// none.
class Corvanta : public platform::Control {
    CLASS(Corvanta, platform::Control)
public:
    template <class Arguments>
    using Event = editor::Event<Corvanta&, Arguments>;
    using PlainEvent = Event<const base::EventArgs&>;

    Corvanta();
    ~Corvanta() override;

    // The document
    static const platform::DependencyProperty& DocumentProperty();
    Ref<EditorDocument> Document() const { return document; }
    /// Null gives the control a new, empty one. So does a binding without a value.
    void SetDocument(Ref<EditorDocument> value);
    Event<const EditorDocumentChangedEventArgs&>& DocumentChanged() { return documentChanged; }
    READ_ONLY_PROPERTY(bool, IsDocumentReadOnly)
    PlainEvent& DocumentIsReadOnlyChanged() { return documentIsReadOnlyChanged; }
    PlainEvent& DocumentIsModifiedChanged() { return documentIsModifiedChanged; }
    Event<const EditorDocumentLanguageChangedEventArgs&>& DocumentLanguageChanged() { return documentLanguageChanged; }
    PlainEvent& DocumentParseDataChanged() { return documentParseDataChanged; }
    Event<EditorSnapshotChangingEventArgs&>& DocumentTextChanging() { return documentTextChanging; }
    Event<EditorSnapshotChangedEventArgs&>& DocumentTextChanged() { return documentTextChanged; }
    /// A while after the last change of text or selection: the time for slow updates around the editor.
    PlainEvent& UserInterfaceUpdate() { return userInterfaceUpdate; }

    /// Follows the document's text, and replaces it when it is set. Bindings need IsTextDataBindingEnabled.
    static const platform::DependencyProperty& TextProperty();
    std::u16string Text() const;
    void SetText(std::u16string value);
    PROPERTY(bool, IsTextDataBindingEnabled)
    /// A single-line control shows a document of one line, and no scroll bars.
    PROPERTY(bool, IsMultiLine)

    // Views
    /// The upper one first.
    std::vector<Ref<EditorView>> Views() const;
    READ_ONLY_PROPERTY(Ref<EditorView>, ActiveView)
    Event<const EditorViewChangedEventArgs&>& ActiveViewChanged() { return activeViewChanged; }
    /// Also each page, as long as it is being printed.
    Event<const TextViewEventArgs&>& ViewOpened() { return viewOpened; }
    Event<const TextViewEventArgs&>& ViewClosed() { return viewClosed; }
    Event<const EditorViewSelectionEventArgs&>& ViewSelectionChanged() { return viewSelectionChanged; }
    Event<EditActionEventArgs&>& ViewActionExecuting() { return viewActionExecuting; }

    PROPERTY(bool, CanSplitHorizontally)
    PROPERTY(bool, HasHorizontalSplit)
    /// The upper view's part of the height; 0 for no split.
    PROPERTY(double, HorizontalSplitPercentage)
    PlainEvent& ViewSplitAdded() { return viewSplitAdded; }
    PlainEvent& ViewSplitMoved() { return viewSplitMoved; }
    PlainEvent& ViewSplitRemoved() { return viewSplitRemoved; }

    // Typing
    PROPERTY(bool, AcceptsTab)
    PROPERTY(bool, CanBackspaceOverSpacesToTabStop)
    PROPERTY(bool, IsAutoCorrectEnabled)
    /// The language may close brackets and quotes while they are typed.
    PROPERTY(bool, IsDelimiterAutoCompleteEnabled)
    PROPERTY(bool, IsOverwriteModeActive)
    PlainEvent& IsOverwriteModeActiveChanged() { return isOverwriteModeActiveChanged; }
    /// Whether a keyboard on the screen may come up for the editor.
    PROPERTY(bool, IsSoftKeyboardEnabled)

    /// Records what runs in the views, to do it again.
    editor::MacroRecording& MacroRecording() { return *macroRecording; }
    PlainEvent& MacroRecordingStateChanged() { return macroRecordingStateChanged; }

    // Dragging text
    PROPERTY(bool, AllowDrag)
    PROPERTY(bool, IsDragDropTextReselectEnabled)
    editor::DragDropManager& DragDropManager() { return *dragDropManager; }

    // Caret and selection
    PROPERTY(int, CaretBlinkInterval)
    PROPERTY(Ref<platform::Brush>, CaretBrush)
    PROPERTY(CaretKind, CaretInsertKind)
    PROPERTY(int, CaretInsertWidth)
    PROPERTY(CaretKind, CaretOverwriteKind)
    PROPERTY(int, CaretOverwriteWidth)
    PROPERTY(bool, AreMultipleSelectionRangesEnabled)
    /// Whether a finger finds handles at the ends of the selection.
    PROPERTY(bool, AreSelectionGrippersEnabled)
    PROPERTY(bool, CanMoveCaretForSecondaryPointerButton)
    PROPERTY(bool, CanMoveCaretToNextLineAtLineEnd)
    PROPERTY(bool, CanMoveCaretToPreviousLineAtLineStart)
    PROPERTY(bool, IsVirtualSpaceAtDocumentEndEnabled)
    PROPERTY(bool, IsVirtualSpaceAtLineEndEnabled)
    PROPERTY(bool, ScrollToCaretOnSelectAll)
    PROPERTY(bool, SelectionCollapsesOnCopy)
    PROPERTY(bool, SelectionCollapsesToAnchor)
    PROPERTY(SelectionModes, SelectionModesAllowed)
    bool IsSelectionModeAllowed(SelectionModes mode) const { return Has(SelectionModesAllowed(), mode); }

    // Clipboard and menu
    PROPERTY(bool, CanCutCopyBlankLineWhenNoSelection)
    PROPERTY(bool, CanCutCopyDragWithHtml)
    PROPERTY(bool, CanCutCopyDragWithRtf)
    /// Text is about to reach the clipboard.
    Event<CutCopyDragEventArgs&>& CutCopyDrag() { return cutCopyDrag; }
    /// Text is about to come in, or has come in.
    Event<PasteDragDropEventArgs&>& PasteDragDrop() { return pasteDragDrop; }
    PROPERTY(bool, IsDefaultContextMenuEnabled)
    Event<CorvantaMenuEventArgs&>& MenuRequested() { return menuRequested; }

    // Searching
    /// What the search boxes of the views edit, and what commands search for.
    PROPERTY(Ref<EditorSearchOptions>, SearchOptions)
    PROPERTY(bool, IsSearchResultHighlightingEnabled)
    /// Whether letters are ignored that an incremental search would not find.
    PROPERTY(bool, CanIncrementalSearchTrimUnmatchedFindText)
    PROPERTY(bool, HasSearchOverlayPaneKeyBindings)
    /// A view has searched, and shows what it has found.
    Event<const EditorViewSearchEventArgs&>& ViewSearch() { return viewSearch; }
    Event<const TextViewEventArgs&>& ViewIsIncrementalSearchActiveChanged() { return viewIsIncrementalSearchActiveChanged; }
    Event<const OverlayPaneEventArgs&>& OverlayPaneOpened() { return overlayPaneOpened; }
    Event<const OverlayPaneEventArgs&>& OverlayPaneClosed() { return overlayPaneClosed; }

    // Scrolling and zooming
    PROPERTY(bool, CanScrollPastDocumentEnd)
    PROPERTY(platform::ScrollBarVisibility, HorizontalScrollBarVisibility)
    PROPERTY(platform::ScrollBarVisibility, VerticalScrollBarVisibility)
    PROPERTY(platform::TimeSpan, ScrollBarAccelerationInterval)
    PROPERTY(int, ScrollBarAccelerationMaximum)
    PROPERTY(Ref<platform::DataTemplate>, ScrollBarTrayBottomTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ScrollBarTrayLeftTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ScrollBarTrayRightTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ScrollBarTrayTopTemplate)
    PROPERTY(double, ZoomLevel)
    /// The level that the views show, on its way to ZoomLevel.
    PROPERTY(double, ZoomLevelAnimated)
    PROPERTY(double, MinZoomLevel)
    PROPERTY(double, MaxZoomLevel)
    PROPERTY(double, ZoomLevelIncrement)
    /// In milliseconds.
    PROPERTY(double, ZoomAnimationDuration)
    PROPERTY(ZoomModes, ZoomModesAllowed)
    /// The nearest level that is allowed, and if asked for one that a whole number of increments leads to.
    double CoerceZoomLevel(double value, bool snapsToIncrement) const;
    /// Zooms in, or out for a negative number.
    void IncrementZoomLevel(double increments);

    // Looks of the text
    PROPERTY(Ref<editor::HighlightingStyleRegistry>, HighlightingStyleRegistry)
    /// The one above, or the one that all editors share.
    Ref<editor::HighlightingStyleRegistry> HighlightingStyleRegistryResolved() const;
    /// 0 for that of the control.
    PROPERTY(double, TextAreaFontSize)
    PROPERTY(bool, AreIndentationGuidesVisible)
    PROPERTY(bool, IsCurrentLineHighlightingEnabled)
    /// Whether the bracket at the caret and its partner are marked.
    PROPERTY(bool, IsDelimiterHighlightingEnabled)
    PROPERTY(bool, IsWhitespaceVisible)
    PROPERTY(bool, IsWordWrapEnabled)
    PROPERTY(editor::WordWrapMode, WordWrapMode)
    /// Whether the views ask for the room that their whole text needs.
    PROPERTY(bool, IsViewLineMeasureEnabled)
    PROPERTY(Ref<platform::Brush>, InactiveSelectedTextBackground)
    PROPERTY(Ref<platform::Brush>, SelectedTextBackground)
    PROPERTY(Ref<platform::Brush>, VisibleWhitespaceForeground)

    // Printing
    /// What the text looks like on paper.
    PROPERTY(Ref<editor::PrintSettings>, PrintSettings)

    // Margins
    PROPERTY(bool, AreLineModificationMarksVisible)
    PROPERTY(bool, AreWordWrapGlyphsVisible)
    /// Whether the outlining margin marks the region under the pointer.
    PROPERTY(bool, IsCollapsibleRegionHighlightingEnabled)
    PROPERTY(bool, IsIndicatorMarginVisible)
    PROPERTY(bool, IsLineNumberMarginVisible)
    PROPERTY(bool, IsOutliningMarginVisible)
    PROPERTY(bool, IsRulerMarginVisible)
    PROPERTY(bool, IsSelectionMarginVisible)
    READ_ONLY_PROPERTY(bool, IsWordWrapGlyphMarginVisible)
    PROPERTY(Ref<platform::Brush>, IndicatorMarginBackground)
    PROPERTY(Ref<platform::Brush>, LineNumberMarginBackground)
    PROPERTY(std::optional<platform::FontFamily>, LineNumberMarginFontFamily)
    PROPERTY(double, LineNumberMarginFontSize)
    PROPERTY(Ref<platform::Brush>, LineNumberMarginForeground)
    PROPERTY(Ref<platform::Brush>, OutliningMarginBackground)
    PROPERTY(Ref<platform::Brush>, RulerMarginBackground)
    PROPERTY(Ref<platform::Brush>, RulerMarginForeground)
    PROPERTY(Ref<platform::Brush>, SelectionMarginBackground)
    PROPERTY(Ref<platform::Brush>, WordWrapGlyphMarginBackground)
    PROPERTY(Ref<platform::Brush>, WordWrapGlyphMarginForeground)
    /// Who makes the margins of each view. The views then make theirs anew.
    const std::vector<Ref<IEditorViewMarginFactory>>& ViewMarginFactories() const { return viewMarginFactories; }
    void SetViewMarginFactories(std::vector<Ref<IEditorViewMarginFactory>> value);

    /// The open popups: lists, tips and templates.
    VessimarManager& Vessimar() { return *vessimar; }

    // Keys
    /// A later one wins over an earlier one with the same keys.
    std::vector<ui::KeyBinding>& InputBindings() { return inputBindings; }
    Ref<platform::ICommand> FindCommandFromKeyBinding(platform::VirtualKeyModifiers modifiers,
                                                      platform::VirtualKey key) const;
    /// Brings back the usual keys. Overrides call their base, then add their own.
    virtual void ResetInputBindings();

    // For the parts of the control, which tell each other what happens through it
    editor::CaretManager& CaretManager() { return *caretManager; }
    editor::ServiceManager& ServiceManager() { return *serviceManager; }
    EditorViewManager& ViewManager() { return *viewManager; }
    editor::IncrementalSearch& IncrementalSearch() { return *incrementalSearch; }
    editor::ElementTransparencyManager& ElementTransparencyManager() { return *elementTransparencyManager; }
    const Ref<EditorViewHost>& ViewHost() const { return viewHost; }
    const Ref<platform::ControlThread>& Thread() const { return thread; }
    void InvalidateLineLayouts(EditorViewInvalidationKinds kinds);
    void UpdateVisualState();
    void OnActiveViewChanged(const EditorViewChangedEventArgs& arguments);
    void OnViewOpened(TextView& view);
    void OnViewClosed(TextView& view);
    void OnViewSelectionChanged(const EditorViewSelectionEventArgs& arguments);
    void OnViewActionExecuting(EditActionEventArgs& arguments);
    void OnViewSearch(const EditorViewSearchEventArgs& arguments) { viewSearch.Raise(*this, arguments); }
    void OnViewIsIncrementalSearchActiveChanged(EditorView& view) {
        viewIsIncrementalSearchActiveChanged.Raise(*this, {view});
    }
    void OnOverlayPaneOpened(const OverlayPaneEventArgs& arguments) { overlayPaneOpened.Raise(*this, arguments); }
    void OnOverlayPaneClosed(const OverlayPaneEventArgs& arguments) { overlayPaneClosed.Raise(*this, arguments); }
    void OnViewSplitChanged(PlainEvent& splitEvent) { splitEvent.Raise(*this, {}); }
    void OnMacroRecordingStateChanged() { macroRecordingStateChanged.Raise(*this, {}); }
    void OnMenuRequested(CorvantaMenuEventArgs& arguments) { menuRequested.Raise(*this, arguments); }
    void OnCutCopyDrag(CutCopyDragEventArgs& arguments) { cutCopyDrag.Raise(*this, arguments); }
    void OnPasteDragDrop(PasteDragDropEventArgs& arguments) { pasteDragDrop.Raise(*this, arguments); }

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnPointerEntered(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerExited(platform::PointerRoutedEventArgs& arguments) override;

private:
    // What runs when settings change
    void OnDocumentChanged();
    void OnTextChanged();
    void OnIsTextDataBindingEnabledChanged();
    void OnIsMultiLineChanged();
    void OnHighlightingStyleRegistryChanged();
    void OnCanSplitHorizontallyChanged();
    void OnHasHorizontalSplitChanged();
    void OnHorizontalSplitPercentageChanged();
    void OnIsOverwriteModeActiveChanged();
    void OnAreSelectionGrippersEnabledChanged();
    void OnCaretSettingChanged();
    void OnVirtualSpaceChanged(bool oldValue, bool newValue);
    void OnIsSearchResultHighlightingEnabledChanged();
    void OnCanScrollPastDocumentEndChanged();
    void OnIsWordWrapEnabledChanged();
    void OnWordWrapModeChanged();
    void OnZoomLevelChanged();
    void UpdateIsWordWrapGlyphMarginVisible();
    void InvalidateAllLines() { InvalidateLineLayouts(EditorViewInvalidationKinds::Default); }
    void InvalidateRenders() { InvalidateLineLayouts(EditorViewInvalidationKinds::Render); }
    void InvalidateMargins() { InvalidateLineLayouts(EditorViewInvalidationKinds::MarginVisibility); }
    void InvalidateScrollBars() { InvalidateLineLayouts(EditorViewInvalidationKinds::KeepCachedViewLines); }

    // The document's events
    void AttachToDocumentEvents();
    void OnDocumentTextChanging(text::TextSnapshotChangingEventArgs& arguments);
    void OnDocumentTextChanged(const text::TextSnapshotChangedEventArgs& arguments);
    void OnDocumentLanguageChanged(const EditorDocumentLanguageChangedEventArgs& arguments);
    void OnDocumentParseDataChanged();
    void UpdateDocumentIsReadOnly();
    /// Notes on the change what was selected before it.
    void RecordSelection(text::TextChange& textChange);
    void TrimDocumentToSingleLine();
    void SyncTextFromDocument();
    /// Gives the document a text that nobody has typed. Whatever it makes of that, the value that the property is bound to
    /// stays until somebody writes.
    void TakeText(const std::function<void()>& setText);
    void CorrectText();

    void AttachToHighlightingStyleRegistry();
    void SetViewHost(Ref<EditorViewHost> value);
    void SetIsPointerOver(bool value);
    /// Outside a window there is nothing around the editor to be updated.
    void RequestUserInterfaceUpdate();
    /// Answers whether the key, with the modifiers that are held, did something.
    bool ExecuteKeyBinding(platform::VirtualKey key);

    const Ref<platform::ControlThread> thread;
    Ref<EditorDocument> document;
    std::unique_ptr<editor::CaretManager> caretManager;
    std::unique_ptr<editor::ServiceManager> serviceManager;
    std::unique_ptr<editor::IncrementalSearch> incrementalSearch;
    std::unique_ptr<editor::ElementTransparencyManager> elementTransparencyManager;
    std::unique_ptr<VessimarManager> vessimar;
    std::unique_ptr<editor::DragDropManager> dragDropManager;
    std::unique_ptr<editor::MacroRecording> macroRecording;
    std::unique_ptr<EditorViewManager> viewManager;
    Ref<EditorViewHost> viewHost;  // part of the template, null before that is applied
    std::vector<Ref<IEditorViewMarginFactory>> viewMarginFactories;
    std::vector<ui::KeyBinding> inputBindings;
    Timer userInterfaceUpdateTimer;
    bool isPointerOver = false;
    bool isTakingText = false;
    bool hasToldOfBinding = false;  // which cannot take what is typed

    std::vector<Subscription> documentEvents;
    Subscription highlightingStyleRegistryChanged;  // while the control stands in a window
    bool isStyleUpdateQueued = false;
    std::vector<Subscription> treeEvents;

    Event<const EditorDocumentChangedEventArgs&> documentChanged;
    PlainEvent documentIsReadOnlyChanged;
    PlainEvent documentIsModifiedChanged;
    Event<const EditorDocumentLanguageChangedEventArgs&> documentLanguageChanged;
    PlainEvent documentParseDataChanged;
    Event<EditorSnapshotChangingEventArgs&> documentTextChanging;
    Event<EditorSnapshotChangedEventArgs&> documentTextChanged;
    PlainEvent userInterfaceUpdate;
    Event<const EditorViewChangedEventArgs&> activeViewChanged;
    Event<const TextViewEventArgs&> viewOpened;
    Event<const TextViewEventArgs&> viewClosed;
    Event<const EditorViewSelectionEventArgs&> viewSelectionChanged;
    Event<EditActionEventArgs&> viewActionExecuting;
    Event<const EditorViewSearchEventArgs&> viewSearch;
    Event<const TextViewEventArgs&> viewIsIncrementalSearchActiveChanged;
    Event<const OverlayPaneEventArgs&> overlayPaneOpened;
    Event<const OverlayPaneEventArgs&> overlayPaneClosed;
    PlainEvent viewSplitAdded;
    PlainEvent viewSplitMoved;
    PlainEvent viewSplitRemoved;
    PlainEvent isOverwriteModeActiveChanged;
    PlainEvent macroRecordingStateChanged;
    Event<CorvantaMenuEventArgs&> menuRequested;
    Event<CutCopyDragEventArgs&> cutCopyDrag;
    Event<PasteDragDropEventArgs&> pasteDragDrop;
};

}  // namespace veltramond::editor
