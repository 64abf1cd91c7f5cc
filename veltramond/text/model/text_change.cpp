/*
 * Gathers replacements made on a snapshot and hands them to that snapshot's document to be
 * applied. Each one passes through Queue, which shifts its offset if the options ask for that and
 * counts it in the last part. A change can also be filled from an entry of the undo history,
 * backwards for undo and in order for redo. The Apply overloads that take a selection give the
 * document a callback, which works out the later selection from the new snapshot. When the
 * document no longer exists, Apply answers false.
 */
#include "veltramond/text/model/text_change.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/undoable_text_change_stack.h"

#include <algorithm>

namespace veltramond::text {

TextChange::TextChange(base::Ref<TextSnapshot> textSnapshot, const TextChangeType& type, const TextChangeOptions& options)
    : snapshot(std::move(textSnapshot)), type(&type), options(options) {
    if (!snapshot) throw base::ArgumentNullException(u"snapshot");
    // Without a document the casing stays Normal.
    if (auto document = snapshot->Document()) characterCasing = document->AutoCharacterCasing();
}

// The options leave offsetDelta at None, so Queue takes the recorded offsets as they are.
TextChange::TextChange(base::Ref<TextSnapshot> textSnapshot, const UndoableTextChange& undoableChange, bool isUndo)
    : snapshot(std::move(textSnapshot)),
      type(&undoableChange.Type()),
      options{.customData = undoableChange.CustomData(), .retainSelection = undoableChange.RetainSelection()},
      preSelection(undoableChange.PreSelectionPositionRanges()),
      postSelection(undoableChange.PostSelectionPositionRanges()),
      isUndo(isUndo),
      isRedo(!isUndo),
      isMerged(undoableChange.IsMerged()) {
    const auto& done = undoableChange.Operations();
    operations.reserve(done.size());
    if (isUndo) {
        // Each offset refers to the text that the operations before it left, so the last one has
        // to be undone first. Where "ab" at 5 became "xyz", this deletes 3 characters at 5 and
        // inserts "ab".
        for (auto operation = done.rbegin(); operation != done.rend(); ++operation) {
            Queue(operation->StartOffset(), operation->InsertionLength(), operation->DeletedTextData(),
                  {.isIgnoredForTranslation = operation->IsIgnoredForTranslation()});
        }
    } else {
        for (const auto& operation : done) {
            Queue(operation.StartOffset(), operation.DeletionLength(), operation.InsertedTextData(),
                  {.isIgnoredForTranslation = operation.IsIgnoredForTranslation()});
        }
    }
    // Queue has been counting operations in the initial part. The entry's own parts replace that
    // count, so this must come after the loops.
    parts = undoableChange.Parts();
    if (!isUndo) return;
    // The parts are turned round to match the reversed operations, and each move then leads back
    // to where the text came from.
    std::ranges::reverse(parts);
    for (TextChangePart& part : parts)
        for (MovedText& moved : part.movedTexts) moved = moved.Reversed();
}

TextChange::~TextChange() = default;

void TextChange::ReplaceText(int32_t offset, int32_t length, std::u16string_view text) {
    // All matches of a search often get the same text, and all lines the same indentation: it is stored once.
    StringTree former = operations.empty() ? StringTree() : operations.back().InsertedTextData();
    // RunAt(0) covers the whole text only when the tree is a single leaf, and it needs at least
    // one character. The comparison uses the text as it came, so one that ToStoredText alters is
    // converted again.
    bool isSame = former.Length() > 0 && former.Depth() == 0 && former.RunAt(0).characters == text;
    StringTree inserted = isSame ? std::move(former) : ToStoredText(text, characterCasing);
    bool isOtherCase = *type == TextChangeTypes::ChangeCase || *type == TextChangeTypes::AutoCorrect;
    // A change of case is marked when it keeps the length, as "abc" to "ABC" does. If the length
    // differs, what follows moves, and the operation is translated like others.
    Queue(offset, length, inserted, {.isIgnoredForTranslation = isOtherCase && length == inserted.Length()});
}

void TextChange::SetText(std::u16string_view text, bool isProgrammatic) {
    SetText(ToStoredText(text), isProgrammatic);
}

void TextChange::SetText(StringTree text, bool isProgrammatic) {
    // The tree is made into one string just when a casing has to be applied; otherwise its leaves
    // are kept.
    if (characterCasing != CharacterCasing::Normal) text = ToStoredText(text.ToString(), characterCasing);
    Queue(0, snapshot->Length(), std::move(text),
          {.isTextReplacement = true, .isProgrammaticTextReplacement = isProgrammatic});
}

void TextChange::Queue(int32_t startOffset, int32_t deletionLength, StringTree text, TextChangeOperation::Flags flags) {
    if (options.offsetDelta == TextChangeOffsetDelta::SequentialOnly) {
        startOffset = ShiftSequentialOffset(startOffset, deletionLength, text.Length());
    }
    operations.emplace_back(startOffset, deletionLength, std::move(text), flags);
    ++parts.back().operationCount;
}

// Turns an offset in the snapshot into one in the text as the queued operations leave it. After 2
// characters at 10 are replaced by 5, offsetDelta is 3, and an operation at 20 lands at 23.
int32_t TextChange::ShiftSequentialOffset(int32_t startOffset, int32_t deletionLength, int32_t insertionLength) {
    int32_t shifted = startOffset + offsetDelta;
    // An operation that neither deletes nor inserts is shifted but not held to the ascending
    // order, and leaves no trace in it.
    if (deletionLength < 1 && insertionLength < 1) return shifted;
    // Equal starts are accepted. The exception comes before a field changes and before Queue adds
    // the operation, so the change stays as it was.
    if (startOffset < minStartOffset) {
        throw base::ArgumentException(u"startOffset",
                                      SR::GetString(SRName::ExTextChangeOffsetDeltaSequentialOnlyInvalidOperation));
    }
    minStartOffset = startOffset;
    offsetDelta += insertionLength - deletionLength;
    return shifted;
}

bool TextChange::Apply() {
    auto document = snapshot->Document();
    return document && document->ApplyTextChange(RefTo(this));
}

bool TextChange::Apply(std::span<const TextRange> pendingSelection, int32_t primaryIndex,
                       std::optional<TextRangeTrackingModes> trackingModes) {
    auto document = snapshot->Document();
    if (!document) return false;
    // With no ranges there is nothing to record, and postSelection keeps its value.
    if (pendingSelection.empty()) return document->ApplyTextChange(RefTo(this));
    // The callback refers to locals and parameters, so it must have run before ApplyTextChange
    // returns.
    return document->ApplyTextChange(RefTo(this), [&](const base::Ref<TextSnapshot>& newSnapshot) {
        std::vector<TextPositionRange> selection;
        for (const TextRange& range : pendingSelection) {
            TextRange moved = range;
            if (trackingModes) {
                // Translating from the snapshot's version to the new one also takes in edits that
                // the document got in between.
                moved = TextRange::Translate(*snapshot->Version(), *newSnapshot->Version(), range, *trackingModes);
            }
            selection.push_back(newSnapshot->TextRangeToPositionRange(moved));
        }
        postSelection = TextPositionRange::CreateCollection(selection, primaryIndex);
    });
}

bool TextChange::Apply(const ITextPositionRangeCollection& pendingSelection, TextRangeTrackingModes trackingModes) {
    auto document = snapshot->Document();
    if (!document) return false;
    // The caller's collection may be the live selection, which follows the change by itself.
    std::vector<TextPositionRange> ranges;
    for (int32_t index = 0; index < pendingSelection.Count(); ++index) ranges.push_back(pendingSelection[index]);
    if (ranges.empty()) return document->ApplyTextChange(RefTo(this));
    // The copy keeps the primary index and the block mode, which the plain list of ranges would
    // lose.
    TextPositionRangeSnapshot former(std::move(ranges), pendingSelection.PrimaryIndex(), pendingSelection.IsBlock());
    return document->ApplyTextChange(RefTo(this), [&](const base::Ref<TextSnapshot>& newSnapshot) {
        // The former positions belong to the snapshot of this change, so that is where the
        // translation starts.
        postSelection = newSnapshot->TranslatePositionRanges(former, *snapshot, trackingModes);
    });
}

int32_t TextChange::LastTextReplacementOperationIndex() const {
    auto last =
        std::find_if(operations.rbegin(), operations.rend(), [](const auto& each) { return each.IsTextReplacement(); });
    // With 4 operations and a match at index 2, rend() - last is 3, which gives 2. Without a
    // match, last is rend() and the result is -1.
    return static_cast<int32_t>(operations.rend() - last) - 1;
}

// Replacements by the user are passed over: with one by the program at index 1 and one by the user
// at 3, this gives 1 and the method above 3.
int32_t TextChange::LastProgrammaticTextReplacementIndex() const {
    auto last = std::find_if(operations.rbegin(), operations.rend(),
                             [](const auto& each) { return each.IsProgrammaticTextReplacement(); });
    return static_cast<int32_t>(operations.rend() - last) - 1;
}

std::u16string TextChange::ToString() const {
    return u"{TextChange: Type=" + std::u16string(type->Key()) + u"}";
}

}  // namespace veltramond::text
