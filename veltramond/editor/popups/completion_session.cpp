#include "veltramond/editor/popups/completion_session.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/editor/popups/completion_list.h"
#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/popups/session_popup.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <map>
#include <utility>

namespace veltramond::editor {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;
using State = CompletionSelectionState;
constexpr auto ExpandBothEdges = text::TextRangeTrackingModes::ExpandBothEdges;

/// The tip beside the list. The Escape key is for the list.
class CompletionDescriptionTip final : public QuickInfoSession {
    CLASS(CompletionDescriptionTip, QuickInfoSession)
public:
    const VessimarSessionType& SessionType() const override { return VessimarSessionTypes::CompletionDescriptionTip; }
    void NotifyKeyDown(EditorView&, platform::KeyRoutedEventArgs&) override {}
};

CompletionSession::CompletionSession() = default;
CompletionSession::~CompletionSession() = default;

void CompletionSession::OnConstructed() {
    VessimarSessionBase::OnConstructed();
    filteredItems = Make<CompletionItemCollectionView>(items, [this](const auto& item) { return PassesFilters(item); });
    itemsChanged = items->CollectionChanged().Subscribe([this](auto&, auto&) { OnItemsChanged(); });
    itemMatchers.Add(Make<StartsWithCompletionItemMatcher>());
    itemMatchers.Add(Make<AcronymCompletionItemMatcher>());
    itemMatchers.Add(Make<ShorthandCompletionItemMatcher>());
    itemMatchers.Add(Make<StartsWithFragmentCompletionItemMatcher>());
    descriptionTip = Make<CompletionDescriptionTip>();

    auto self = RefTo(this);
    RegisterService<IEditorDocumentTextChangeEventSink>(self);
    RegisterService<IEditorViewKeyInputEventSink>(self);
    RegisterService<IEditorViewSelectionChangeEventSink>(self);
    RegisterService<IEditorViewTextInputEventSink>(self);
}

// Settings

void CompletionSession::SetCanFilterUnmatchedItems(bool value) {
    if (std::exchange(canFilterUnmatchedItems, value) != value) ApplyFilters();
}

void CompletionSession::SetControlKeyDownOpacity(double value) {
    controlKeyDownOpacity = std::clamp(value, 0.0, 1.0);
    descriptionTip->SetControlKeyDownOpacity(value);
}

void CompletionSession::SetDescriptionTipShowDelay(std::chrono::milliseconds value) {
    descriptionTipShowDelay = std::max(value, std::chrono::milliseconds(1));
}

// Opening

void CompletionSession::Open(EditorView& newView) {
    const auto& snapshot = newView.CurrentSnapshot();
    int32_t caret = newView.Selection().EndOffset();
    auto isInWord = [this](char16_t unit) { return base::IsLetterOrDigit(unit) || allowedCharacters.Contains(unit); };
    int32_t start = caret;
    for (auto reader = snapshot->GetBufferReader(caret); !reader.IsAtStart() && isInWord(reader.ReadReverse());) --start;
    int32_t end = caret;
    // In front of a word, the item goes before it.
    if (start < caret) {
        for (auto reader = snapshot->GetBufferReader(caret); !reader.IsAtEnd() && isInWord(reader.Read());) ++end;
    }
    Open(newView, text::TextRange(start, end));
}

void CompletionSession::OnOpened() {
    if (items->Count() == 0) return Cancel();
    auto view = View();
    validSnapshotRange = SnapshotRange();
    filteredText.clear();
    filteredItems->Refresh();
    auto onlyMatch = canCommitWithoutPopup ? FindMatch(TypedText(), true) : std::nullopt;
    if (onlyMatch) {
        SetSelection(onlyMatch, true);
        if (!IsOpen()) return;
        VessimarSessionBase::OnOpened();
        FocusView();
        return Commit();
    }

    view->Corvanta().Vessimar().CloseSessions(VessimarSessionTypes::QuickInfo);
    if (!IsOpen()) return;
    completionList = Make<VessimarCompletionList>(RefTo(this));
    auto opening = std::make_shared<SessionPopup>(*this, *view, completionList);
    popup = opening;
    Reposition();
    if (!popup) return;  // the word is out of view
    UpdateSelectionForTypedText(true);
    if (!popup) return;
    opening->Open(controlKeyDownOpacity);
    ShowSelection(true);
    Reposition();
    if (!IsOpen()) return;
    RestartDescriptionTipTimer();
    VessimarSessionBase::OnOpened();
    FocusView();
}

void CompletionSession::OnClosed(const ui::CancelableEventArgs& arguments) {
    descriptionTipTimer.Stop();
    descriptionTip->Close(true);
    popup.reset();
    completionList.reset();
    validSnapshotRange = {};
    isChosen = false;
    if (std::exchange(selection, std::nullopt)) OnSelectionChanged();
    VessimarSessionBase::OnClosed(arguments);
}

void CompletionSession::Cancel() {
    if (!isCommitting) Close(true);
}

void CompletionSession::FocusView() {
    auto view = View();
    if (view && !ui::VisualTreeHelperExtended::IsFocusWithin(*view)) view->Focus(platform::FocusState::Programmatic);
}

// Its place

std::optional<Rect> CompletionSession::Bounds() const {
    return popup ? popup->Bounds() : std::nullopt;
}

void CompletionSession::Reposition() {
    auto view = View();
    auto shown = popup;
    auto list = completionList;
    if (!shown || !view) return;
    // To find its place may lay out the view, and whoever hears of that may close the session.
    Rect place = PlacementRectangle().value_or(GetTextRangeBasedPlacementRectangle(false));
    if (place.IsEmpty()) return Cancel();
    // The tip on the parameters of a call stays in view.
    auto parameterInfo = view->Corvanta().Vessimar().Sessions().Find(VessimarSessionTypes::ParameterInfo);
    if (auto other = parameterInfo ? parameterInfo->Bounds() : std::nullopt; other && other->height > 0) {
        double top = std::min(place.Top(), other->Top());
        double bottom = std::max(place.Bottom(), other->Bottom()) + 2;
        place = {place.x, top, place.width, bottom - top};
    }
    place.x += list->HorizontalOffset();
    if (popup == shown) shown->MoveTo(place);
}

// Items

void CompletionSession::OnItemsChanged() {
    if (!completionList) return;
    bool staysChosen = isChosen && selection && filteredItems->Contains(selection->item);
    staysChosen ? ShowSelection(false) : UpdateSelectionForTypedText(false);
}

void CompletionSession::ApplyFilters() {
    filteredText = TypedText();
    filteredItems->Refresh();
    // What is no longer to be seen must not be taken, and what is there now may fit better than a suggestion.
    bool isMeant = selection && selection->state == State::Full && filteredItems->Contains(selection->item);
    if (completionList && !isMeant) return UpdateSelectionForTypedText(false);
    ShowSelection(false);
}

bool CompletionSession::PassesFilters(const Ref<CompletionItem>& item) {
    if (canFilterUnmatchedItems && !MatchesTypedText(item)) return false;
    if (filters.Count() == 0) return true;
    std::map<std::u16string_view, bool> groups;
    for (const auto& filter : filters) {
        if (!filter->IsActive()) continue;
        bool isIncluded = filter->Filter(*this, *item) == CompletionFilterResult::Included;
        if (!filter->GroupName().empty()) {
            groups[filter->GroupName()] |= isIncluded;
        } else if (!isIncluded) {
            return false;
        }
    }
    return std::ranges::all_of(groups, [](const auto& group) { return group.second; });
}

bool CompletionSession::MatchesTypedText(const Ref<CompletionItem>& item) {
    if (filteredText.empty() || itemMatchers.Count() == 0) return true;
    return std::ranges::any_of(itemMatchers, [&](const auto& matcher) {
        return matcher->Match(*this, {&item, 1}, filteredText, true).has_value();
    });
}

bool CompletionSession::HasSomethingToOffer() {
    if (!filteredItems->IsEmpty()) return true;
    return filters.Count() > 0 && std::ranges::any_of(*items, [this](const auto& item) { return MatchesTypedText(item); });
}

std::optional<CompletionSelection> CompletionSession::FindMatch(std::u16string_view text, bool uniqueFullMatchOnly) {
    std::optional<CompletionSelection> found;
    if (text.empty()) return found;
    for (const auto& matcher : itemMatchers) {
        auto match = matcher->Match(*this, filteredItems->Items(), text, uniqueFullMatchOnly);
        if (!match) continue;
        if (!uniqueFullMatchOnly) return match;
        // All must agree that it can be nothing else.
        if (match->state != State::Full || (found && found != match)) return std::nullopt;
        found = match;
    }
    return found;
}

std::u16string CompletionSession::TypedText() const {
    if (validSnapshotRange.IsDeleted()) return {};
    std::u16string text = validSnapshotRange.GetText(text::LineTerminator::Newline);
    if (allowedCharacters.Contains(u' ')) return text;
    auto start = std::ranges::find_if_not(text, base::IsWhiteSpace);
    return {start, text.end()};
}

// Selection

void CompletionSession::UpdateSelectionForTypedText(bool canApplyFilters) {
    if (isCommitting) return;
    isChosen = false;
    if (canApplyFilters && (requiresFilterOnTextChange || canFilterUnmatchedItems)) {
        filteredText = TypedText();
        filteredItems->Refresh();
    }
    if (completionList) completionList->UpdateHighlights();
    RestartDescriptionTipTimer();
    if (auto match = FindMatch(TypedText(), false)) return SetSelection(match, true);
    if (selection && filteredItems->Contains(selection->item)) {
        return SetSelection(CompletionSelection{selection->item, State::Partial}, false);
    }
    if (filteredItems->IsEmpty()) return SetSelection(std::nullopt, false);
    SetSelection(CompletionSelection{(*filteredItems)[0], State::Partial}, false);
}

void CompletionSession::SetSelection(std::optional<CompletionSelection> value, bool scrollToMiddle) {
    if (selection == value) return ShowSelection(scrollToMiddle);
    bool isSameItem = selection && value && selection->item == value->item;
    selection = std::move(value);
    ShowSelection(scrollToMiddle && !isSameItem);
    RestartDescriptionTipTimer();
    OnSelectionChanged();
}

void CompletionSession::ShowSelection(bool scrollToMiddle) {
    if (completionList) completionList->SelectItem(selection, scrollToMiddle);
}

void CompletionSession::SelectFully(const Ref<CompletionItem>& item) {
    isChosen = true;
    SetSelection(CompletionSelection{item, State::Full}, false);
}

void CompletionSession::SelectNeighbour(int distance) {
    int index = selection ? filteredItems->IndexOf(selection->item) : -1;
    if (selection && selection->state == State::Partial && index >= 0) return SelectFully(selection->item);
    int next = index + distance;
    if (next >= 0 && next < filteredItems->Count()) SelectFully((*filteredItems)[next]);
}

bool CompletionSession::SelectPage(bool down) {
    auto item = completionList ? completionList->GetSelectionPageUpDownItem(down) : nullptr;
    if (item) SelectFully(item);
    return item != nullptr;
}

// Input

void CompletionSession::NotifyKeyDown(EditorView& view, platform::KeyRoutedEventArgs& arguments) {
    auto self = RefTo(this);
    if (IsOpen()) OnViewKeyDown(view, arguments);
}

void CompletionSession::NotifySelectionChanged(EditorView& view, const EditorViewSelectionEventArgs&) {
    auto self = RefTo(this);
    if (IsOpen() && View().get() == &view) OnViewSelectionChanged(view);
}

void CompletionSession::NotifyTextInput(EditorView& view, TextCompositionEventArgs& arguments) {
    auto self = RefTo(this);
    if (IsOpen()) OnViewTextInput(view, arguments);
}

void CompletionSession::OnViewKeyDown(EditorView&, platform::KeyRoutedEventArgs& arguments) {
    auto modifiers = ui::Keyboard::ModifierKeys();
    VirtualKey key = arguments.Key();
    if (key == VirtualKey::Enter && (modifiers == VirtualKeyModifiers::None || modifiers == VirtualKeyModifiers::Control)) {
        if (!selection || selection->state != State::Full) return Cancel();
        bool isHandled = isEnterKeyHandledOnCommit;
        Commit();
        return arguments.SetHandled(isHandled);
    }
    if (modifiers != VirtualKeyModifiers::None) return;
    switch (key) {
        case VirtualKey::Tab:
            if (!selection) return Cancel();
            Commit();
            return arguments.SetHandled(true);
        case VirtualKey::Escape: {
            bool isSeen = HasSomethingToOffer();
            Cancel();
            return arguments.SetHandled(isSeen);
        }
        case VirtualKey::PageUp:
        case VirtualKey::PageDown:
            if (SelectPage(key == VirtualKey::PageDown)) arguments.SetHandled(true);
            return;
        case VirtualKey::Up:
        case VirtualKey::Down:
            if (filteredItems->IsEmpty()) return Cancel();
            SelectNeighbour(key == VirtualKey::Down ? 1 : -1);
            return arguments.SetHandled(true);
        default:
            return;
    }
}

void CompletionSession::OnViewTextInput(EditorView&, TextCompositionEventArgs& arguments) {
    auto isInWord = [this](char16_t unit) { return base::IsLetterOrDigit(unit) || allowedCharacters.Contains(unit); };
    auto other = std::ranges::find_if_not(arguments.text, isInWord);
    if (other == arguments.text.end()) return;
    bool isTaken = selection && selection->state == State::Full && commitCharacters.Contains(*other);
    isTaken ? Commit() : Cancel();
}

void CompletionSession::OnViewSelectionChanged(EditorView& view) {
    // An edit reaches the selection before this session.
    auto word = validSnapshotRange.TranslateTo(view.CurrentSnapshot(), ExpandBothEdges);
    if (!word.TextRange().IntersectsWith(view.Selection().EndOffset())) Cancel();
}

void CompletionSession::NotifyDocumentTextChanged(Corvanta&, EditorSnapshotChangedEventArgs& arguments) {
    if (!IsOpen()) return;
    auto self = RefTo(this);
    auto word = validSnapshotRange.TranslateTo(arguments.newSnapshot, ExpandBothEdges);
    if (word.IsDeleted() || word.StartOffset() < validSnapshotRange.StartOffset()) return Cancel();
    std::u16string formerText = TypedText();
    validSnapshotRange = word;
    // Others may write elsewhere.
    if (TypedText() == formerText) return;
    UpdateSelectionForTypedText(true);
    // Nothing is left to offer when the only item stands there already.
    if (isCommitting || filteredItems->Count() != 1) return;
    const CompletionItem& item = *(*filteredItems)[0];
    bool isTyped = item.MatchText(CompletionMatchOptions::None) == TypedText() && !item.AutoCompletePostText();
    if (isTyped) Cancel();
}

// Taking an item

void CompletionSession::Commit() {
    if (!IsOpen() || !selection) return;
    auto self = RefTo(this);
    ui::CancelableEventArgs arguments;
    OnCommitting(arguments);
    if (arguments.cancel || !IsOpen() || !selection) return;
    base::Temporarily inserting(isCommitting, true);
    bool isInserted = InsertItem(*selection->item);
    if (isInserted) OnCommitted();
    Close(!isInserted);
}

namespace {

/// Puts an item in place of the word at the caret. A macro that plays it later finds the typed word there again.
class InsertCompletionItemAction final : public EditActionBase {
    CLASS(InsertCompletionItemAction, EditActionBase)
public:
    InsertCompletionItemAction(std::u16string word, int32_t caretIndex, std::u16string before, std::u16string after)
        : word(std::move(word)), caretIndex(caretIndex), before(std::move(before)), after(std::move(after)) {}

    bool IsInserted() const { return isInserted; }

    using EditActionBase::Execute;
    void Execute(EditorView& view) override {
        auto& selection = view.Selection();
        const int32_t caret = selection.EndOffset();
        auto edit = CreateEdit(view, text::TextChangeTypes::AutoComplete);
        const std::u16string text = before + after;
        // Each caret that stands in the same word gets the item, and all others stay.
        std::vector<text::TextRange> ranges = selection.GetTextRanges(), newRanges;
        size_t primaryIndex = 0;
        int32_t shift = 0, replacedUpTo = 0;
        for (const text::TextRange& range : ranges) {
            bool isPrimary = range.endOffset == caret;
            if (isPrimary) primaryIndex = newRanges.size();
            auto place = isPrimary || range.IsZeroLength() ? FindWord(view, range.endOffset) : std::nullopt;
            if (!place && isPrimary) place = text::TextRange(caret);
            if (!place || place->startOffset < replacedUpTo) {
                newRanges.emplace_back(range.startOffset + shift, range.endOffset + shift);
                continue;
            }
            edit->ReplaceText(*place, text);
            newRanges.emplace_back(place->startOffset + shift + static_cast<int32_t>(before.size()));
            shift += static_cast<int32_t>(text.size()) - place->Length();
            replacedUpTo = place->endOffset;
        }
        auto index = static_cast<int32_t>(primaryIndex);
        if (text != word) {
            isInserted = edit->Apply(newRanges, index, std::nullopt);
            return;
        }
        // It is there already.
        std::vector<text::TextPositionRange> carets;
        for (const auto& range : newRanges)
            carets.emplace_back(view.OffsetToPosition(range.startOffset), view.OffsetToPosition(range.endOffset));
        selection.SelectRanges(std::move(carets), index);
        isInserted = true;
    }

private:
    /// The word around a caret, if it is the one that was typed.
    std::optional<text::TextRange> FindWord(EditorView& view, int32_t caret) const {
        const auto& snapshot = *view.CurrentSnapshot();
        text::TextRange place(caret - caretIndex, caret - caretIndex + static_cast<int32_t>(word.size()));
        bool isThere = place.startOffset >= 0 && place.endOffset <= snapshot.Length() &&
                       snapshot.GetSubstring(place, text::LineTerminator::Newline) == word;
        return isThere ? std::optional(place) : std::nullopt;
    }

    std::u16string word;
    int32_t caretIndex;
    std::u16string before;
    std::u16string after;
    bool isInserted = false;
};

}  // namespace

bool CompletionSession::InsertItem(const CompletionItem& item) {
    auto view = View();
    const auto& preText = item.AutoCompletePreText();
    const auto& postText = item.AutoCompletePostText();
    std::u16string before = preText ? *preText : postText ? std::u16string() : item.Text();
    auto word = validSnapshotRange.TranslateTo(view->CurrentSnapshot(), text::TextRangeTrackingModes::Default);
    auto action =
        Make<InsertCompletionItemAction>(word.GetText(text::LineTerminator::Newline),
                                         view->Selection().EndOffset() - word.StartOffset(), before, postText.value_or(u""));
    return view->ExecuteEditAction(*action) && action->IsInserted();
}

std::vector<ui::StringFilterCapture> CompletionSession::GetHighlightedCapturesForItem(const CompletionItem& item) const {
    std::u16string text = TypedText();
    if (!canHighlightMatchedText || text.empty() || item.MatchText(matchOptions) != item.Text()) return {};
    for (const auto& matcher : itemMatchers) {
        auto ranges = matcher->GetHighlightedTextRanges(*this, item, text);
        if (!ranges) continue;
        std::vector<ui::StringFilterCapture> captures;
        for (const auto& range : *ranges) captures.push_back({range.startOffset, range.Length()});
        return captures;
    }
    return {};
}

// The tip beside the list

void CompletionSession::RestartDescriptionTipTimer() {
    if (!completionList) return;
    descriptionTip->Close(true);
    descriptionTipTimer.Start(static_cast<int>(descriptionTipShowDelay.count()));
}

double CompletionSession::FindDescriptionTipWidth() const {
    constexpr double Gap = 3;
    constexpr double Least = 100;
    Rect list = ui::VisualTreeHelperExtended::PlaceInWindow(*completionList);
    Rect window = completionList->View()->Window().Bounds();
    double room = std::max(list.Left() - window.Left(), window.Right() - list.Right()) - Gap;
    return std::max(Least, std::min(room, descriptionTipMaxWidth));
}

void CompletionSession::UpdateDescriptionTip() {
    descriptionTip->Close(true);
    if (!IsOpen() || !completionList || !completionList->View() || !selection) return;
    auto provider = selection->item->DescriptionProvider();
    auto place = completionList->FindDescriptionTipPlacement();
    auto content = provider && place ? provider->GetContent() : nullptr;
    // Whoever wrote the description may have closed the list.
    if (!content || !IsOpen() || !completionList) return;
    descriptionTip->SetMaxWidth(FindDescriptionTipWidth());
    descriptionTip->SetContent(Value(content));
    descriptionTip->Open(*View(), platform::PlacementMode::Right, completionList, *place);
}

}  // namespace veltramond::editor
