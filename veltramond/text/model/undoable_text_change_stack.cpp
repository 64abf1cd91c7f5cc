/*
 * Builds undo steps out of text changes, lets a step absorb the change that follows it, and keeps
 * the steps in a queue with the newest in front. Merge first tries to continue typing in place,
 * and otherwise appends the operations as a further part if the change asks for that. The counts
 * in the parts must add up to the operations, because merging finds the latest ones by counting
 * back from the end. The stacks shift the index of the save point whenever entries come or go.
 */
#include "veltramond/text/model/undoable_text_change_stack.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_snapshot_event_args.h"

#include <algorithm>
#include <iterator>
#include <span>

namespace veltramond::text {

namespace {

/// What can be undone of a change: everything after its last programmatic replacement of the text.
std::vector<TextChangeOperation> RecordedOperations(const TextChange& textChange) {
    const auto& operations = textChange.Operations();
    // An index of -1 copies everything. With five operations and a replacement at index 2, those
    // at 3 and 4 remain.
    return {operations.begin() + (textChange.LastProgrammaticTextReplacementIndex() + 1), operations.end()};
}

/// Whoever writes a letter takes back a sentence at a time, not the whole paragraph.
bool BeginsSentence(const StringTree& typed, const StringTree& before) {
    if (typed.Length() == 0 || base::IsWhiteSpace(typed[0])) return false;
    int32_t end = before.Length();
    while (end > 0 && base::IsWhiteSpace(before[end - 1])) --end;
    constexpr std::u16string_view SentenceEnds = u".!?\u2026";
    // The blank in between is required: "Done. " followed by "N" begins a sentence, while "3."
    // followed by "1" does not.
    return end > 0 && end < before.Length() && SentenceEnds.find(before[end - 1]) != SentenceEnds.npos;
}

}  // namespace

UndoableTextChange::UndoableTextChange(const TextChange& textChange, std::vector<LineMarks> formerLineMarks)
    : type(&textChange.Type()),
      operations(RecordedOperations(textChange)),
      parts(textChange.Parts()),
      formerLineMarks(std::move(formerLineMarks)),
      customData(textChange.CustomData()),
      preSelection(textChange.PreSelectionPositionRanges()),
      postSelection(textChange.PostSelectionPositionRanges()),
      retainSelection(textChange.RetainSelection()),
      isMerged(textChange.IsMerged()) {
    // A change that ends with such a replacement has nothing left to undo and is refused as well.
    if (operations.empty()) {
        throw base::ArgumentException(u"textChange", SR::GetString(SRName::ExTextChangeRequiresOneOperation));
    }
    // The copied parts still count the operations left out above. With three of five gone, a first
    // part of 5 becomes 2.
    parts.front().operationCount -= static_cast<int32_t>(textChange.Operations().size() - operations.size());
}

std::u16string UndoableTextChange::Description() const {
    constexpr int32_t PreviewLength = 20;
    const StringTree& typed = operations.back().InsertedTextData();
    if (*type != TextChangeTypes::Typing || typed.Length() == 0) return type->Description();
    std::u16string preview = typed.ToString(0, std::min(typed.Length(), PreviewLength));
    if (typed.Length() > PreviewLength) preview += u"...";
    std::replace(preview.begin(), preview.end(), u'\n', u' ');
    return type->Description() + u" \"" + preview + u"\"";
}

bool UndoableTextChange::MergeTyping(const TextChange& textChange) {
    const auto& typed = textChange.Operations();
    bool isTyping = *type == TextChangeTypes::Typing && textChange.Type() == TextChangeTypes::Typing &&
                    textChange.CustomData().IsNull() && parts.back().operationCount == static_cast<int32_t>(typed.size());
    if (!isTyping) return false;
    // What is typed at one caret moves those behind it.
    std::span last(operations.end() - parts.back().operationCount, operations.end());
    int32_t length = 0;
    // This pass only tests, so that an answer of false leaves the step as it was. With one letter
    // typed at each of three carets, length is 0, 1 and 2 in turn.
    for (size_t index = 0; index < typed.size(); ++index) {
        bool isBehindPrevious = index == 0 || last[index].StartOffset() >= last[index - 1].InsertionEndOffset();
        if (!isBehindPrevious || !last[index].IsContinuedBy(typed[index], length)) return false;
        length += typed[index].InsertionLength();
    }
    if (BeginsSentence(typed.front().InsertedTextData(), last.front().InsertedTextData())) return false;
    length = 0;
    int32_t lengthOnLine = 0;
    int32_t line = -1;
    for (size_t index = 0; index < typed.size(); ++index) {
        if (last[index].StartPosition().line != line) lengthOnLine = 0;
        // The offset moves by all that was typed at the carets in front, the column only by what
        // was typed on the same line.
        last[index].MoveBehind(length, lengthOnLine);
        last[index].Merge(typed[index]);
        // Behind a line break, what was typed in front of this insertion no longer shifts the
        // column.
        if (last[index].LinesInserted() > 0) lengthOnLine = 0;
        line = last[index].InsertionEndPosition().line;
        length += typed[index].InsertionLength();
        lengthOnLine += typed[index].InsertionLength();
    }
    return true;
}

// The new marks are moved from only when operations are appended. After false they are still whole
// for the caller; merged typing adds no operation and so needs none.
bool UndoableTextChange::Merge(const TextSnapshotChangedEventArgs& arguments, std::vector<LineMarks>& newFormerLineMarks) {
    const TextChange& textChange = *arguments.textChange;
    // Typing stays on its line: what the line was marked with before is known from the first character.
    if (!MergeTyping(textChange)) {
        if (!textChange.CanMergeIntoPreviousChange()) return false;
        isMerged = true;
        auto added = RecordedOperations(textChange);
        parts.push_back({static_cast<int32_t>(added.size()), textChange.Parts().front().movedTexts});
        std::move(added.begin(), added.end(), std::back_inserter(operations));
        std::move(newFormerLineMarks.begin(), newFormerLineMarks.end(), std::back_inserter(formerLineMarks));
    }
    // A change that does not retain the selection replaces the old one even when it brings none.
    if (textChange.PostSelectionPositionRanges() || !textChange.RetainSelection()) {
        postSelection = textChange.PostSelectionPositionRanges();
    } else if (postSelection) {
        // A correction leaves the caret where it is.
        postSelection = arguments.newSnapshot->TranslatePositionRanges(*postSelection, *arguments.oldSnapshot,
                                                                       TextRangeTrackingModes::NegativeWhenZeroLength);
    }
    return true;
}

const base::Ref<UndoableTextChange>& UndoableTextChangeStack::GetTextChange(int32_t index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return entries[index];
}

void UndoableTextChangeStack::SetCapacity(int32_t value) {
    if (capacity == value) return;
    capacity = value;
    bool isShrunk = ShrinkToCapacity();
    if (isShrunk) stackChanged.Raise(*this, {});
    capacityChanged.Raise(*this, {});
}

void UndoableTextChangeStack::Push(base::Ref<UndoableTextChange> entry) {
    // The save point is counted from the front, so a new entry moves it from 0 to 1. Without one,
    // -1 has to stay.
    if (savePointIndex >= 0) ++savePointIndex;
    entries.push_front(std::move(entry));
    ShrinkToCapacity();
}

// The caller makes sure that there is an entry, as front() requires one.
base::Ref<UndoableTextChange> UndoableTextChangeStack::Pop() {
    auto entry = std::move(entries.front());
    entries.pop_front();
    // The save point leaves with its entry: 0 becomes -1, and -1 stays.
    savePointIndex = std::max(-1, savePointIndex - 1);
    return entry;
}

void UndoableTextChangeStack::Clear(bool newContainsOrigin) {
    entries.clear();
    savePointIndex = -1;
    containsOrigin = newContainsOrigin;
}

bool UndoableTextChangeStack::ShrinkToCapacity() {
    if (capacity < 0 || Count() <= capacity) return false;
    // The oldest entries lie at the back and go first. Without them, undoing all the others no
    // longer leads to the text at the start.
    entries.resize(capacity);
    if (savePointIndex >= capacity) savePointIndex = -1;
    containsOrigin = false;
    return true;
}

}  // namespace veltramond::text
