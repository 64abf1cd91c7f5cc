/*
 * Turns edits into snapshots, one at a time under a re-entrant lock. The editing methods build a
 * text change on the current snapshot and apply it, which ends in ApplyTextChange. There TryChange
 * works out the new snapshot and asks the handlers of the changing event, and Accept makes it
 * current, records it for undo and tells the listeners. A handler may edit the document at either
 * point, so the current snapshot is compared again after handlers have run. The modified flag
 * follows the save point of the undo history.
 */
#include "veltramond/text/model/text_document.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/text_change_application.h"
#include "veltramond/text/model/text_difference.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {

TextDocument::TextDocument()
    : link(std::make_shared<DocumentLink>()), undoHistory(std::make_unique<text::UndoHistory>(*this)) {}

// Defined here because the header only declares UndoHistory, and a unique_ptr needs the whole type
// to delete it.
TextDocument::~TextDocument() = default;

void TextDocument::OnConstructed() {
    ObservableObject::OnConstructed();
    // The link is filled before the first version is made with it. It holds the document weakly,
    // so an old version does not keep the document alive.
    link->document = WeakRefTo(this);
    currentSnapshot.Store(base::Make<TextSnapshot>(base::Make<TextVersion>(link, 0, 0), StringTree()));
}

base::Ref<TextChange> TextDocument::CreateTextChange(const TextChangeType& type, const TextChangeOptions& options) {
    return CurrentSnapshot()->CreateTextChange(type, options);
}

bool TextDocument::InsertText(const TextChangeType& type, int32_t offset, std::u16string_view text,
                              const TextChangeOptions& options) {
    return ReplaceText(type, offset, 0, text, options);
}

bool TextDocument::DeleteText(const TextChangeType& type, int32_t offset, int32_t length, const TextChangeOptions& options) {
    return ReplaceText(type, offset, length, u"", options);
}

bool TextDocument::DeleteText(const TextChangeType& type, const TextRange& textRange, const TextChangeOptions& options) {
    // A range may run backwards: from 8 to 5 it deletes the 3 characters from 5 on.
    return ReplaceText(type, textRange.FirstOffset(), textRange.AbsoluteLength(), u"", options);
}

bool TextDocument::ReplaceText(const TextChangeType& type, int32_t offset, int32_t length, std::u16string_view text,
                               const TextChangeOptions& options) {
    auto change = CreateTextChange(type, options);
    change->ReplaceText(offset, length, text);
    return change->Apply();
}

bool TextDocument::ReplaceText(const TextChangeType& type, const TextRange& textRange, std::u16string_view text) {
    return ReplaceText(type, textRange.FirstOffset(), textRange.AbsoluteLength(), text);
}

bool TextDocument::SetText(std::u16string_view text) {
    return SetText(ToStoredText(text));
}

bool TextDocument::SetText(StringTree text) {
    auto change = CreateTextChange(TextChangeTypes::TextReplacement);
    change->SetText(std::move(text));
    return change->Apply();
}

bool TextDocument::SetText(const TextChangeType& type, std::u16string_view text) {
    auto change = CreateTextChange(type);
    change->SetText(text, false);
    return change->Apply();
}

bool TextDocument::ReloadText(const StringTree& text) {
    return Reload(text, FindDifferences(CurrentSnapshot()->TextData(), text));
}

// The differences must lead from the current text to the given one, so nothing may edit the
// document between finding them and this call. Without any, no change is made and the present text
// just counts as saved.
bool TextDocument::Reload(const StringTree& text, const std::vector<TextDifference>& differences) {
    if (differences.empty()) {
        SetIsModified(false);
        return true;
    }
    auto change =
        CreateTextChange(TextChangeTypes::ReloadFile, {.canMergeIntoPreviousChange = undoHistory->CanJoinReloading(),
                                                       .offsetDelta = TextChangeOffsetDelta::SequentialOnly,
                                                       .retainSelection = true});
    for (const auto& [oldRange, newRange] : differences) {
        // Offsets are those of the old text, from top to bottom. When the first piece adds 3
        // characters, the second is still queued at its old place; the offsetDelta option leaves
        // the shift to the change.
        change->Queue(oldRange.startOffset, oldRange.Length(), text.Substring(newRange.startOffset, newRange.endOffset), {});
    }
    return change->Apply();
}

base::Subscription TextDocument::AddTextChangedEventHandler(ChangedEvent::Function handler, EventHandlerPriority priority) {
    // Here a high priority becomes a low order: Immediate is -2, Medium 0 and Low 1. The changing
    // event below takes the priority as it is, which turns the order round.
    return textChanged.Subscribe(OrderOf(priority), std::move(handler));
}

base::Subscription TextDocument::AddTextChangingEventHandler(ChangingEvent::Function handler,
                                                             EventHandlerPriority priority) {
    return textChanging.Subscribe(static_cast<int>(priority), std::move(handler));
}

namespace {

/// Runs steps that must all be done, whatever one of them throws, and throws the first error on at the end.
class Steps {
public:
    template <class Step>
    void Run(const Step& step) {
        try {
            step();
        } catch (...) {
            // Only the first error is kept; later ones are dropped. It reaches the caller through
            // Finish, so leaving that call out would lose it.
            if (!failure) failure = std::current_exception();
        }
    }
    void Finish() const {
        if (failure) std::rethrow_exception(failure);
    }

private:
    std::exception_ptr failure;
};

}  // namespace

bool TextDocument::ApplyTextChange(const base::Ref<TextChange>& textChange, const SnapshotCallback& callback) {
    std::lock_guard guard(syncRoot);
    if (textChange->operations.empty()) return false;
    // A notice is only set while Accept tells the listeners, and the lock keeps other threads out,
    // so this is an edit by a handler. Those who have not heard of the present change hear of it
    // first, or they would get the two in the wrong order.
    if (notice) notice->TellOthers();
    std::vector<TextChangeOperation> queuedOperations;
    for (;;) {
        auto oldSnapshot = CurrentSnapshot();
        // Undo and redo only fit the text that they were recorded on.
        if ((textChange->IsUndo() || textChange->IsRedo()) && textChange->Snapshot() != oldSnapshot) return false;
        auto newSnapshot = TryChange(textChange, oldSnapshot, callback, queuedOperations);
        if (!newSnapshot) return false;
        // When this fails, the loop starts again on the newer snapshot. An undo or redo is then
        // refused by the check above, since its own snapshot is no longer the current one.
        if (CurrentSnapshot() == oldSnapshot) {
            Accept(textChange, oldSnapshot, newSnapshot);
            return true;
        }
        // A handler of the changing event has edited the document: the change goes on top of that.
        textChange->operations = std::move(queuedOperations);
    }
}

base::Ref<TextSnapshot> TextDocument::TryChange(const base::Ref<TextChange>& textChange,
                                                const base::Ref<TextSnapshot>& oldSnapshot, const SnapshotCallback& callback,
                                                std::vector<TextChangeOperation>& queuedOperations) {
    // What was noted about moved texts belongs to the snapshot that the change was made on, and is
    // dropped when it is applied to another.
    if (textChange->Snapshot() != oldSnapshot) textChange->parts.front().movedTexts.clear();
    bool isRestoring = textChange->IsUndo() || textChange->IsRedo();
    // Undo and redo must bring back exactly what was recorded, so an override is not asked for
    // other text then.
    TextChangeOutcome outcome = ApplyOperations(*textChange, *oldSnapshot, [&](const TextChangeOperation& operation) {
        return isRestoring ? std::nullopt : GetTextReplacementInsertText(operation);
    });
    // Comes before anything is altered: a change refused here still has its queued operations, and
    // there is no new version to unlink.
    if (textChange->CheckReadOnly() && (isReadOnly || TouchesReadOnlyRegion(outcome.operations))) return nullptr;
    // From here on the change holds what was really done, for handlers and for undo. The queued
    // operations go to the caller, who needs them to try again on another text.
    queuedOperations = std::exchange(textChange->operations, std::move(outcome.operations));

    TextVersion& oldVersion = *oldSnapshot->Version();
    auto newSnapshot =
        base::Make<TextSnapshot>(oldVersion.CreateNext(textChange->operations, textChange->parts), std::move(outcome.text),
                                 oldSnapshot->HeaderText(), oldSnapshot->FooterText());
    TextSnapshotChangingEventArgs arguments{oldSnapshot, newSnapshot, textChange};
    try {
        if (callback) callback(newSnapshot);
        textChanging.Raise(*this, arguments);
    } catch (...) {
        // Without this, the old version would still lead on to a text that never became current.
        // Cancelling below needs the same.
        oldVersion.UnlinkNext(*newSnapshot->Version());
        throw;
    }
    if (!arguments.cancel) return newSnapshot;
    oldVersion.UnlinkNext(*newSnapshot->Version());
    return nullptr;
}

void TextDocument::Accept(const base::Ref<TextChange>& textChange, const base::Ref<TextSnapshot>& oldSnapshot,
                          const base::Ref<TextSnapshot>& newSnapshot) {
    // A handler may have tried another change meanwhile.
    oldSnapshot->Version()->LinkNext(newSnapshot->Version(), textChange->Operations(), textChange->Parts());
    // Stored before undo is recorded and anybody is told, so that handlers find the new text as
    // the current one.
    currentSnapshot.Store(newSnapshot);
    const TextSnapshotChangedEventArgs arguments{oldSnapshot, newSnapshot, textChange};
    undoHistory->Record(arguments);
    ChangedEvent::Notice telling(textChanged, *this, arguments);
    // The notice is a local object, so the member may point to it only during this call.
    // OnTextChanged and edits made by handlers reach it through that member.
    base::Temporarily beingTold(notice, &telling);
    Steps steps;
    steps.Run([&] { OnTextChanged(arguments); });
    steps.Run([&] { undoHistory->TellOfStacks(); });
    steps.Run([&] {
        // When a handler has edited the document again, that edit has set the flag.
        if (CurrentSnapshot() != newSnapshot) return;
        // SetIsModified would move or forget the save point. Here the flag only follows it:
        // undoing back to the saved text turns the flag off.
        UpdateIsModified(!undoHistory->IsAtSavePoint());
    });
    // An error gets out only now, when the new snapshot is already current. To the caller it does
    // not mean that the edit was refused.
    steps.Finish();
}

bool TextDocument::ApplyUndoableChange(const base::Ref<UndoableTextChange>& undoableChange, bool isUndo) {
    // The change is made on the current snapshot, which is the one that ApplyTextChange demands
    // for undo and redo.
    return base::Make<TextChange>(CurrentSnapshot(), *undoableChange, isUndo)->Apply();
}

std::optional<std::u16string> TextDocument::GetTextReplacementInsertText(const TextChangeOperation&) {
    return std::nullopt;
}

void TextDocument::OnTextChanged(const TextSnapshotChangedEventArgs&) {
    // Needs the notice that Accept has set; called at any other time, it would follow a null
    // pointer.
    notice->TellOthers();
    notice->RethrowFailure();
}

std::vector<ReadOnlyRegion> TextDocument::GetReadOnlyRegions(const TextRange&) const {
    return {};
}

bool TextDocument::TouchesReadOnlyRegion(const std::vector<TextChangeOperation>& operations) const {
    auto first = std::min_element(operations.begin(), operations.end(), [](const auto& left, const auto& right) {
        return left.StartOffset() < right.StartOffset();
    });
    // Asks once, from one character before the first edit to the end of the text, because a later
    // operation may reach any region behind that. With a first edit at 10 it asks from 9 on, so a
    // region that ends at 10 is found as well.
    auto regions = GetReadOnlyRegions({std::max(0, first->StartOffset() - 1), CurrentSnapshot()->Length()});
    for (const auto& operation : operations) {
        for (auto& region : regions) {
            auto modes =
                (region.includeFirstEdge ? TextRangeTrackingModes::ExpandFirstEdge : TextRangeTrackingModes::Default) |
                (region.includeLastEdge ? TextRangeTrackingModes::ExpandLastEdge : TextRangeTrackingModes::Default);
            // A region that is not touched moves along, for the operations to come.
            if (TextRange::AdjustForTextChangeOperation(region.textRange, operation, modes)) return true;
        }
    }
    return false;
}

bool TextDocument::IsTextRangeReadOnly(const TextRange& textRange) const {
    if (isReadOnly) return true;
    auto regions = GetReadOnlyRegions(textRange);
    return std::any_of(regions.begin(), regions.end(), [&](const ReadOnlyRegion& region) {
        return region.textRange.IntersectsWith(textRange, region.includeFirstEdge, region.includeLastEdge);
    });
}

void TextDocument::SetIsModified(bool value) {
    // When the flag has this value already, the save point stays where it was.
    if (isModified == value) return;
    // What was saved is another text: undoing later edits must not lead to one that counts as saved.
    value ? undoHistory->ForgetSavePoint() : undoHistory->MarkAsSavePoint();
    UpdateIsModified(value);
}

void TextDocument::UpdateIsModified(bool value) {
    // The exchange sets the flag and tells its former value in one step, so events are raised only
    // by the call that really turned it.
    if (isModified.exchange(value) == value) return;
    isModifiedChanged.Raise(*this, {});
    OnPropertyChanged(u"IsModified");
}

void TextDocument::SetIsReadOnly(bool value) {
    if (isReadOnly.exchange(value) == value) return;
    isReadOnlyChanged.Raise(*this, {});
    OnPropertyChanged(u"IsReadOnly");
}

void TextDocument::SetTabSize(int32_t value) {
    // Thrown before anything is stored, so a bad value leaves the old tab size in place.
    if (value < 1) throw base::ArgumentOutOfRangeException(u"value", SR::GetString(SRName::ExTabSizeMinimum));
    if (link->tabSize.exchange(value) == value) return;
    tabSizeChanged.Raise(*this, {});
    OnPropertyChanged(u"TabSize");
}

void TextDocument::SetFileName(std::optional<std::u16string> value) {
    if (fileName == value) return;
    // Made before the value is moved from. The events come after the new name is in place, so
    // handlers that ask the document get that one.
    StringPropertyChangedEventArgs arguments{fileName, value};
    fileName = std::move(value);
    OnFileNameChanged(arguments);
    OnPropertyChanged(u"FileName");
}

void TextDocument::OnFileNameChanged(const StringPropertyChangedEventArgs& arguments) {
    fileNameChanged.Raise(*this, arguments);
}

}  // namespace veltramond::text
