#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/popups/overlay_pane_collection.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/search/search_overlay_pane.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_manager.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/markup/data_template.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace veltramond::editor {

using platform::Affects;
using platform::ScrollBarVisibility;

// Each setting: its default, and what runs when it changes. The others are read where they count.

// The document
DESCRIBE_PROPERTY(Ordinary, Corvanta, Document, Corvanta, &Corvanta::Document, nullptr, Affects::Nothing,
                  &Corvanta::OnDocumentChanged)
DEFINE_READ_ONLY_PROPERTY(Corvanta, IsDocumentReadOnly, false)
DESCRIBE_PROPERTY(Ordinary, Corvanta, Text, Corvanta, &Corvanta::Text, {}, Affects::Nothing, &Corvanta::OnTextChanged)
DEFINE_PROPERTY(Corvanta, IsTextDataBindingEnabled, false, Affects::Nothing, &Corvanta::OnIsTextDataBindingEnabledChanged)
DEFINE_PROPERTY(Corvanta, IsMultiLine, true, Affects::Nothing, &Corvanta::OnIsMultiLineChanged)

// Views
DEFINE_READ_ONLY_PROPERTY(Corvanta, ActiveView, nullptr)
DEFINE_PROPERTY(Corvanta, CanSplitHorizontally, true, Affects::Nothing, &Corvanta::OnCanSplitHorizontallyChanged)
DEFINE_PROPERTY(Corvanta, HasHorizontalSplit, false, Affects::Nothing, &Corvanta::OnHasHorizontalSplitChanged)
DEFINE_PROPERTY(Corvanta, HorizontalSplitPercentage, 0.0, Affects::Nothing, &Corvanta::OnHorizontalSplitPercentageChanged)

// Typing
DEFINE_PROPERTY(Corvanta, AcceptsTab, true)
DEFINE_PROPERTY(Corvanta, CanBackspaceOverSpacesToTabStop, true)
DEFINE_PROPERTY(Corvanta, IsAutoCorrectEnabled, true)
DEFINE_PROPERTY(Corvanta, IsDelimiterAutoCompleteEnabled, true)
DEFINE_PROPERTY(Corvanta, AllowDrag, true)
DEFINE_PROPERTY(Corvanta, IsDragDropTextReselectEnabled, true)
DEFINE_PROPERTY(Corvanta, IsSoftKeyboardEnabled, true)
DEFINE_PROPERTY(Corvanta, IsOverwriteModeActive, false, Affects::Nothing, &Corvanta::OnIsOverwriteModeActiveChanged)

// Caret and selection
DEFINE_PROPERTY(Corvanta, CaretBlinkInterval, 500, Affects::Nothing, &Corvanta::OnCaretSettingChanged)
DEFINE_PROPERTY(Corvanta, CaretBrush, nullptr, Affects::Nothing, &Corvanta::OnCaretSettingChanged)
DEFINE_PROPERTY(Corvanta, CaretInsertKind, CaretKind::VerticalLine, Affects::Nothing, &Corvanta::OnCaretSettingChanged)
DEFINE_PROPERTY(Corvanta, CaretInsertWidth, 1, Affects::Nothing, &Corvanta::OnCaretSettingChanged)
DEFINE_PROPERTY(Corvanta, CaretOverwriteKind, CaretKind::Block, Affects::Nothing, &Corvanta::OnCaretSettingChanged)
DEFINE_PROPERTY(Corvanta, CaretOverwriteWidth, 1, Affects::Nothing, &Corvanta::OnCaretSettingChanged)
DEFINE_PROPERTY(Corvanta, AreMultipleSelectionRangesEnabled, true)
DEFINE_PROPERTY(Corvanta, AreSelectionGrippersEnabled, true, Affects::Nothing,
                &Corvanta::OnAreSelectionGrippersEnabledChanged)
DEFINE_PROPERTY(Corvanta, CanMoveCaretForSecondaryPointerButton, true)
DEFINE_PROPERTY(Corvanta, CanMoveCaretToNextLineAtLineEnd, true)
DEFINE_PROPERTY(Corvanta, CanMoveCaretToPreviousLineAtLineStart, true)
DEFINE_PROPERTY(Corvanta, IsVirtualSpaceAtDocumentEndEnabled, false, Affects::Nothing, &Corvanta::OnVirtualSpaceChanged)
DEFINE_PROPERTY(Corvanta, IsVirtualSpaceAtLineEndEnabled, false, Affects::Nothing, &Corvanta::OnVirtualSpaceChanged)
DEFINE_PROPERTY(Corvanta, ScrollToCaretOnSelectAll, true)
DEFINE_PROPERTY(Corvanta, SelectionCollapsesOnCopy, false)
DEFINE_PROPERTY(Corvanta, SelectionCollapsesToAnchor, false)
DEFINE_PROPERTY(Corvanta, SelectionModesAllowed, SelectionModes::All)

// Clipboard and menu
DEFINE_PROPERTY(Corvanta, CanCutCopyBlankLineWhenNoSelection, true)
DEFINE_PROPERTY(Corvanta, CanCutCopyDragWithHtml, false)
DEFINE_PROPERTY(Corvanta, CanCutCopyDragWithRtf, true)
DEFINE_PROPERTY(Corvanta, IsDefaultContextMenuEnabled, true)

// Searching
DEFINE_PROPERTY(Corvanta, SearchOptions, nullptr)
DEFINE_PROPERTY(Corvanta, IsSearchResultHighlightingEnabled, true, Affects::Nothing,
                &Corvanta::OnIsSearchResultHighlightingEnabledChanged)
DEFINE_PROPERTY(Corvanta, CanIncrementalSearchTrimUnmatchedFindText, true)
DEFINE_PROPERTY(Corvanta, HasSearchOverlayPaneKeyBindings, true, Affects::Nothing, &Corvanta::ResetInputBindings)

// Scrolling and zooming
DEFINE_PROPERTY(Corvanta, CanScrollPastDocumentEnd, true, Affects::Nothing, &Corvanta::OnCanScrollPastDocumentEndChanged)
DEFINE_PROPERTY(Corvanta, HorizontalScrollBarVisibility, ScrollBarVisibility::Visible, Affects::Nothing,
                &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, VerticalScrollBarVisibility, ScrollBarVisibility::Visible, Affects::Nothing,
                &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, ScrollBarAccelerationInterval, std::chrono::seconds(3))
DEFINE_PROPERTY(Corvanta, ScrollBarAccelerationMaximum, 4)
DEFINE_PROPERTY(Corvanta, ScrollBarTrayBottomTemplate, nullptr, Affects::Nothing, &Corvanta::InvalidateScrollBars)
DEFINE_PROPERTY(Corvanta, ScrollBarTrayLeftTemplate, nullptr, Affects::Nothing, &Corvanta::InvalidateScrollBars)
DEFINE_PROPERTY(Corvanta, ScrollBarTrayRightTemplate, nullptr, Affects::Nothing, &Corvanta::InvalidateScrollBars)
DEFINE_PROPERTY(Corvanta, ScrollBarTrayTopTemplate, nullptr, Affects::Nothing, &Corvanta::InvalidateScrollBars)
DEFINE_PROPERTY(Corvanta, ZoomLevel, 1.0, Affects::Nothing, &Corvanta::OnZoomLevelChanged)
DEFINE_PROPERTY(Corvanta, ZoomLevelAnimated, 1.0)
DEFINE_PROPERTY(Corvanta, MinZoomLevel, 0.5)
DEFINE_PROPERTY(Corvanta, MaxZoomLevel, 3.0)
DEFINE_PROPERTY(Corvanta, ZoomLevelIncrement, 0.25)
DEFINE_PROPERTY(Corvanta, ZoomAnimationDuration, 200.0)
DEFINE_PROPERTY(Corvanta, ZoomModesAllowed, ZoomModes::All)

// Looks of the text
DEFINE_PROPERTY(Corvanta, HighlightingStyleRegistry, nullptr, Affects::Nothing,
                &Corvanta::OnHighlightingStyleRegistryChanged)
DEFINE_PROPERTY(Corvanta, TextAreaFontSize, 0.0, Affects::Nothing, &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, AreIndentationGuidesVisible, false, Affects::Nothing, &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, IsCurrentLineHighlightingEnabled, false, Affects::Nothing, &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, IsDelimiterHighlightingEnabled, true, Affects::Nothing, &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, IsWhitespaceVisible, false, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, IsWordWrapEnabled, false, Affects::Nothing, &Corvanta::OnIsWordWrapEnabledChanged)
DEFINE_PROPERTY(Corvanta, WordWrapMode, editor::WordWrapMode::None, Affects::Nothing, &Corvanta::OnWordWrapModeChanged)
DEFINE_PROPERTY(Corvanta, IsViewLineMeasureEnabled, false, Affects::Nothing, &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, InactiveSelectedTextBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, SelectedTextBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, VisibleWhitespaceForeground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)

// Printing
DEFINE_PROPERTY(Corvanta, PrintSettings, nullptr)

// Margins
DEFINE_PROPERTY(Corvanta, AreLineModificationMarksVisible, true, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, AreWordWrapGlyphsVisible, false, Affects::Nothing, &Corvanta::UpdateIsWordWrapGlyphMarginVisible)
DEFINE_PROPERTY(Corvanta, IsCollapsibleRegionHighlightingEnabled, true)
DEFINE_PROPERTY(Corvanta, IsIndicatorMarginVisible, false, Affects::Nothing, &Corvanta::InvalidateMargins)
DEFINE_PROPERTY(Corvanta, IsLineNumberMarginVisible, false, Affects::Nothing, &Corvanta::InvalidateMargins)
DEFINE_PROPERTY(Corvanta, IsOutliningMarginVisible, true, Affects::Nothing, &Corvanta::InvalidateMargins)
DEFINE_PROPERTY(Corvanta, IsRulerMarginVisible, false, Affects::Nothing, &Corvanta::InvalidateMargins)
DEFINE_PROPERTY(Corvanta, IsSelectionMarginVisible, true, Affects::Nothing, &Corvanta::InvalidateMargins)
DEFINE_READ_ONLY_PROPERTY(Corvanta, IsWordWrapGlyphMarginVisible, false, Affects::Nothing, &Corvanta::InvalidateMargins)
DEFINE_PROPERTY(Corvanta, IndicatorMarginBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, LineNumberMarginBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, LineNumberMarginFontFamily, {}, Affects::Nothing, &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, LineNumberMarginFontSize, 0.0, Affects::Nothing, &Corvanta::InvalidateAllLines)
DEFINE_PROPERTY(Corvanta, LineNumberMarginForeground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, OutliningMarginBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, RulerMarginBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, RulerMarginForeground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, SelectionMarginBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, WordWrapGlyphMarginBackground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)
DEFINE_PROPERTY(Corvanta, WordWrapGlyphMarginForeground, nullptr, Affects::Nothing, &Corvanta::InvalidateRenders)

// What runs when they change

void Corvanta::OnIsMultiLineChanged() {
    TrimDocumentToSingleLine();
    ChangeValue(AcceptsTabProperty(), IsMultiLine());
    ChangeValue(IsOutliningMarginVisibleProperty(), IsMultiLine());
    ChangeValue(IsSelectionMarginVisibleProperty(), IsMultiLine());
    viewManager->UpdateViewCanSplitProperties();
    OnZoomLevelChanged();
    InvalidateAllLines();
    UpdateVisualState();
}

void Corvanta::OnIsSearchResultHighlightingEnabledChanged() {
    for (const auto& view : Views()) {
        auto pane = base::As<SearchOverlayPane>(view->OverlayPanes().Find(OverlayPaneKeys::Search));
        bool isMarking = IsSearchResultHighlightingEnabled() && pane;
        view->SetHighlightedResultSearchOptions(isMarking ? pane->SearchOptions() : nullptr);
    }
}

void Corvanta::OnCanSplitHorizontallyChanged() {
    viewManager->UpdateViewCanSplitProperties();
}

void Corvanta::OnHasHorizontalSplitChanged() {
    bool isSplit = HorizontalSplitPercentage() != 0;
    if (HasHorizontalSplit() != isSplit) ChangeValue(HorizontalSplitPercentageProperty(), HasHorizontalSplit() ? 0.5 : 0);
}

void Corvanta::OnHorizontalSplitPercentageChanged() {
    viewManager->ProcessHorizontalSplitPercentageChange();
    ChangeValue(HasHorizontalSplitProperty(), viewManager->HorizontalSplitPercentage() > 0);
}

void Corvanta::OnIsOverwriteModeActiveChanged() {
    OnCaretSettingChanged();
    isOverwriteModeActiveChanged.Raise(*this, {});
}

void Corvanta::OnAreSelectionGrippersEnabledChanged() {
    for (const auto& view : Views()) view->RepositionSelectionGrippers();
}

void Corvanta::OnCaretSettingChanged() {
    InvalidateLineLayouts(EditorViewInvalidationKinds::KeepCachedViewLines | EditorViewInvalidationKinds::CaretProperties);
    caretManager->RestartBlinkingIfActive();
    // One that stood still may blink from now on.
    caretManager->RestartTimer();
}

/// Selecting the same ranges again moves them to where they may be now.
static void LeaveVirtualSpace(EditorView& view) {
    const auto& ranges = view.Selection().Ranges();
    if (ranges.Count() == 1) return view.Selection().SelectRange(text::TextPositionRange(ranges.Primary()));
    view.Selection().SelectRanges({ranges.begin(), ranges.end()}, ranges.PrimaryIndex());
}

void Corvanta::OnVirtualSpaceChanged(bool, bool newValue) {
    if (newValue) return ChangeValue(WordWrapModeProperty(), editor::WordWrapMode::None);
    for (const auto& view : Views()) LeaveVirtualSpace(*view);
}

void Corvanta::OnCanScrollPastDocumentEndChanged() {
    for (const auto& view : Views()) {
        TextViewScrollState state = view->ScrollState();
        state.canScrollPastDocumentEnd = CanScrollPastDocumentEnd();
        view->Scroller().ScrollTo(state);
    }
    InvalidateScrollBars();
}

void Corvanta::OnIsWordWrapEnabledChanged() {
    bool isWrapping = WordWrapMode() != editor::WordWrapMode::None;
    if (isWrapping != IsWordWrapEnabled()) {
        ChangeValue(WordWrapModeProperty(), IsWordWrapEnabled() ? editor::WordWrapMode::Word : editor::WordWrapMode::None);
    }
}

void Corvanta::OnWordWrapModeChanged() {
    bool isWrapping = WordWrapMode() != editor::WordWrapMode::None;
    // A line that is wrapped has no space behind its end.
    if (isWrapping) {
        ChangeValue(IsVirtualSpaceAtDocumentEndEnabledProperty(), false);
        ChangeValue(IsVirtualSpaceAtLineEndEnabledProperty(), false);
    }
    ChangeValue(IsWordWrapEnabledProperty(), isWrapping);
    UpdateIsWordWrapGlyphMarginVisible();
    InvalidateAllLines();
}

void Corvanta::UpdateIsWordWrapGlyphMarginVisible() {
    SetValue(IsWordWrapGlyphMarginVisibleProperty(),
             WordWrapMode() != editor::WordWrapMode::None && AreWordWrapGlyphsVisible());
}

// Zooming

double Corvanta::CoerceZoomLevel(double value, bool snapsToIncrement) const {
    constexpr double LeastIncrement = 0.1;
    constexpr double Tolerance = 0.001;
    constexpr double LeastVisible = 0.01;
    double least = IsMultiLine() ? std::max(LeastVisible, MinZoomLevel()) : 1;
    double most = IsMultiLine() ? MaxZoomLevel() : 1;
    if (snapsToIncrement && value > least) {
        double increment = std::max(LeastIncrement, ZoomLevelIncrement());
        double rest = std::fmod(value - least, increment);
        if (rest > Tolerance) value += rest / increment < 0.5 ? -rest : increment - rest;
    }
    return std::max(least, std::min(most, std::round(value * 100) / 100));
}

void Corvanta::IncrementZoomLevel(double increments) {
    double level = ZoomLevel() + std::clamp(ZoomLevelIncrement(), 0.05, 1.0) * increments;
    ChangeValue(ZoomLevelProperty(), CoerceZoomLevel(level, true));
}

void Corvanta::OnZoomLevelChanged() {
    double level = CoerceZoomLevel(ZoomLevel(), false);
    if (!View()) return ChangeValue(ZoomLevelAnimatedProperty(), level);

    auto animation = Make<platform::DoubleAnimation>();
    animation->SetTo(level);
    animation->SetDuration(
        std::chrono::duration_cast<platform::TimeSpan>(std::chrono::duration<double, std::milli>(ZoomAnimationDuration())));
    animation->SetEasingFunction(Make<platform::QuadraticEase>());
    platform::Storyboard::SetTarget(*animation, RefTo(this));
    platform::Storyboard::SetTargetProperty(*animation, u"ZoomLevelAnimated");
    auto storyboard = Make<platform::Storyboard>();
    storyboard->Children().Add(animation);
    storyboard->Begin();
}

}  // namespace veltramond::editor
