#pragma once

#include "veltramond/editor/popups/completion_filter.h"
#include "veltramond/editor/popups/completion_matchers.h"
#include "veltramond/editor/popups/vessimar_session.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/editor/view/timer.h"
#include "veltramond/text/lexing/regex/char_class.h"
#include "veltramond/ui/data/string_filter.h"

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::editor {

class QuickInfoSession;
class SessionPopup;
class VessimarCompletionList;

/// The list of what the user may be typing. It stands under the word, selects what fits it, and puts the chosen item in its
/// place.
///
///     auto session = Make<CompletionSession>();
///     session->Items().AddRange(items);
///     session->SortItems();
///     session->Open(view);
///
/// Tab takes the selected item, and Enter one that is fully selected: where the typed text is only near to an item, Enter is
/// a new line. A typed character that belongs to no word takes a fully selected item, too, and then follows it.
class CompletionSession : public VessimarSessionBase,
                          public IEditorDocumentTextChangeEventSink,
                          public IEditorViewKeyInputEventSink,
                          public IEditorViewSelectionChangeEventSink,
                          public IEditorViewTextInputEventSink {
    CLASS(CompletionSession, VessimarSessionBase)
public:
    CompletionSession();
    ~CompletionSession() override;

    const VessimarSessionType& SessionType() const override { return VessimarSessionTypes::Completion; }

    using VessimarSessionBase::Open;
    /// Over the word that the caret is in, or that ends there. Without items it closes at once.
    void Open(EditorView& newView);
    /// Puts the selected item in place of the word.
    void Commit();
    void Cancel();

    // What it offers
    CompletionItemCollection& Items() { return *items; }
    const Ref<CompletionItemCollectionView>& FilteredItems() const { return filteredItems; }
    void SortItems() { items->Sort(matchOptions); }
    CompletionFilterCollection& Filters() { return filters; }
    /// Whether something fits the typed text, be it behind a filter. If not, there is no list to be seen until something
    /// does.
    bool HasSomethingToOffer();
    /// After a filter has become active, or no longer is.
    void ApplyFilters();
    /// Whether items disappear that do not match the typed text.
    bool CanFilterUnmatchedItems() const { return canFilterUnmatchedItems; }
    void SetCanFilterUnmatchedItems(bool value);
    /// Whether the filters look at the typed text.
    bool RequiresFilterOnTextChange() const { return requiresFilterOnTextChange; }
    void SetRequiresFilterOnTextChange(bool value) { requiresFilterOnTextChange = value; }

    // How it understands typing
    CompletionMatchOptions MatchOptions() const { return matchOptions; }
    void SetMatchOptions(CompletionMatchOptions value) { matchOptions = value; }
    /// Asked in their order.
    CompletionItemMatcherCollection& ItemMatchers() { return itemMatchers; }
    /// What belongs to a word, beside letters and digits.
    text::CharClass& AllowedCharacters() { return allowedCharacters; }
    /// What takes a fully selected item when it is typed. Whatever else belongs to no word closes the list.
    text::CharClass& CommitCharacters() { return commitCharacters; }
    void SetCommitCharacters(text::CharClass value) { commitCharacters = std::move(value); }
    /// Whether a single item that fits is taken without any list.
    bool CanCommitWithoutPopup() const { return canCommitWithoutPopup; }
    void SetCanCommitWithoutPopup(bool value) { canCommitWithoutPopup = value; }
    /// Otherwise the Enter key also makes a new line.
    bool IsEnterKeyHandledOnCommit() const { return isEnterKeyHandledOnCommit; }
    void SetIsEnterKeyHandledOnCommit(bool value) { isEnterKeyHandledOnCommit = value; }

    // What it shows
    bool CanHighlightMatchedText() const { return canHighlightMatchedText; }
    void SetCanHighlightMatchedText(bool value) { canHighlightMatchedText = value; }
    double ControlKeyDownOpacity() const { return controlKeyDownOpacity; }
    void SetControlKeyDownOpacity(double value);
    double DescriptionTipMaxWidth() const { return descriptionTipMaxWidth; }
    void SetDescriptionTipMaxWidth(double value) { descriptionTipMaxWidth = value; }
    std::chrono::milliseconds DescriptionTipShowDelay() const { return descriptionTipShowDelay; }
    void SetDescriptionTipShowDelay(std::chrono::milliseconds value);
    void RestartDescriptionTipTimer();
    /// The parts of the item's text that the typed text has found.
    std::vector<ui::StringFilterCapture> GetHighlightedCapturesForItem(const CompletionItem& item) const;

    /// What stands in the text where the chosen item will go.
    virtual std::u16string TypedText() const;
    const std::optional<CompletionSelection>& Selection() const { return selection; }
    /// The choice stays until the user types on.
    void SetSelection(std::optional<CompletionSelection> value) {
        isChosen = value.has_value();
        SetSelection(std::move(value), true);
    }
    PlainEvent& SelectionChanged() { return selectionChanged; }
    /// Whoever sets `cancel` keeps the text as it is.
    base::Event<CompletionSession&, ui::CancelableEventArgs&>& Committing() { return committing; }
    PlainEvent& Committed() { return committed; }

    /// For whoever opened the session.
    const Value& Context() const { return context; }
    void SetContext(Value value) { context = std::move(value); }

    bool ClosesOnLostFocus() const override { return true; }
    std::optional<Rect> Bounds() const override;
    void Reposition() override;

    void NotifyDocumentTextChanged(Corvanta& corvanta, EditorSnapshotChangedEventArgs& arguments) override;
    void NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) final;
    void NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs& arguments) final;
    void NotifyTextInput(EditorView& view, TextCompositionEventArgs& arguments) final;

protected:
    void OnConstructed() override;
    bool CanOpenForReadOnlyTextRanges() const override { return false; }
    void OnOpened() override;
    void OnClosed(const ui::CancelableEventArgs& arguments) override;

    // What kinds of lists do their own way. Overrides call these for everything else.
    virtual void OnCommitting(ui::CancelableEventArgs& arguments) { committing.Raise(*this, arguments); }
    virtual void OnCommitted() { committed.Raise(*this, {}); }
    virtual void OnSelectionChanged() { selectionChanged.Raise(*this, {}); }
    virtual void OnViewKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments);
    virtual void OnViewSelectionChanged(EditorView& view);
    virtual void OnViewTextInput(EditorView& view, TextCompositionEventArgs& arguments);
    /// Where the list goes, in the view's coordinates. Without one, it goes to the word.
    virtual std::optional<Rect> PlacementRectangle() const { return std::nullopt; }

    /// Selects what fits the typed text now.
    void UpdateSelectionForTypedText(bool canApplyFilters);

private:
    /// Some of them may come late.
    void OnItemsChanged();
    bool PassesFilters(const Ref<CompletionItem>& item);
    bool MatchesTypedText(const Ref<CompletionItem>& item);
    std::optional<CompletionSelection> FindMatch(std::u16string_view text, bool uniqueFullMatchOnly);
    void SetSelection(std::optional<CompletionSelection> value, bool scrollToMiddle);
    void ShowSelection(bool scrollToMiddle);
    void SelectFully(const Ref<CompletionItem>& item);
    bool SelectPage(bool down);
    void SelectNeighbour(int distance);
    /// Answers false when the text cannot be changed.
    bool InsertItem(const CompletionItem& item);
    void FocusView();
    void UpdateDescriptionTip();
    double FindDescriptionTipWidth() const;

    // What it offers
    Ref<CompletionItemCollection> items = Make<CompletionItemCollection>();
    Ref<CompletionItemCollectionView> filteredItems;
    CompletionFilterCollection filters;
    std::u16string filteredText;  // while the filters run

    CompletionMatchOptions matchOptions = CompletionMatchOptions::None;
    CompletionItemMatcherCollection itemMatchers;
    text::CharClass allowedCharacters{u'_'};
    text::CharClass commitCharacters = text::CharClass::All();
    bool canCommitWithoutPopup = true;
    bool canFilterUnmatchedItems = false;
    bool canHighlightMatchedText = true;
    bool isEnterKeyHandledOnCommit = true;
    bool requiresFilterOnTextChange = false;
    double controlKeyDownOpacity = 0.25;
    double descriptionTipMaxWidth = 800;
    std::chrono::milliseconds descriptionTipShowDelay{400};
    Value context;

    // While it is open
    bool isCommitting = false;
    text::TextSnapshotRange validSnapshotRange;  // the word, as it is now
    std::optional<CompletionSelection> selection;
    bool isChosen = false;  // by the user, and not by the typed text
    Ref<VessimarCompletionList> completionList;
    std::shared_ptr<SessionPopup> popup;
    Ref<QuickInfoSession> descriptionTip;
    Timer descriptionTipTimer{[this] { UpdateDescriptionTip(); }};

    base::Event<CompletionSession&, ui::CancelableEventArgs&> committing;
    PlainEvent committed;
    PlainEvent selectionChanged;
    Subscription itemsChanged;
};

}  // namespace veltramond::editor
