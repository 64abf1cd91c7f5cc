#pragma once

#include "veltramond/base/value.h"
#include "veltramond/text/model/stored_text.h"
#include "veltramond/text/model/text_change_operation.h"
#include "veltramond/text/model/text_change_types.h"
#include "veltramond/text/model/text_position_range_collection.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace veltramond::text {

class TextSnapshot;
class UndoableTextChange;

/// What the offsets of a change's operations refer to.
enum class TextChangeOffsetDelta {
    /// To the text as the operations queued before have left it.
    None = 0,
    /// To the snapshot of the change; operations are queued in ascending order.
    SequentialOnly = 1,
};

struct TextChangeOptions {
    /// The undo history may make one step of this change and the one before.
    bool canMergeIntoPreviousChange = false;
    /// Travels with the change, and with its undo entry.
    base::Value customData;
    /// The change is refused when it touches read-only text.
    bool checkReadOnly = false;
    TextChangeOffsetDelta offsetDelta = TextChangeOffsetDelta::None;
    /// Views keep their selection instead of moving it along.
    bool retainSelection = false;
    /// Who makes the change, such as a view.
    base::Value source;
};

/// One edit of a document: a list of replacements that are applied in one step, or not at all. It is made on a snapshot, and
/// can be applied when the document has gone on meanwhile: each operation lands where it was meant. Afterwards it is the
/// record of what happened. It keeps its snapshot, and nothing keeps it but listeners.
class TextChange final : public base::Object {
    CLASS(TextChange, base::Object)
public:
    /// Made by snapshots and documents: `document.CreateTextChange(TextChangeTypes::Paste)`.
    TextChange(base::Ref<TextSnapshot> snapshot, const TextChangeType& type, const TextChangeOptions& options = {});
    /// The change that undoes or redoes an entry of the undo history.
    TextChange(base::Ref<TextSnapshot> snapshot, const UndoableTextChange& undoableChange, bool isUndo);
    ~TextChange() override;

    // Queueing. Line ends become line feeds. Nothing is checked before the change is applied.
    void InsertText(int32_t offset, std::u16string_view text) { ReplaceText(offset, 0, text); }
    void DeleteText(int32_t offset, int32_t length) { ReplaceText(offset, length, u""); }
    void DeleteText(const TextRange& textRange) { ReplaceText(textRange, u""); }
    void ReplaceText(int32_t offset, int32_t length, std::u16string_view text);
    void ReplaceText(const TextRange& textRange, std::u16string_view text) {
        ReplaceText(textRange.FirstOffset(), textRange.AbsoluteLength(), text);
    }
    /// Replaces the whole text. When the program does that, and not the user, the document is unmodified afterwards and
    /// forgets its history.
    void SetText(std::u16string_view text, bool isProgrammatic = true);
    /// The same with a text that has no line ends but line feeds.
    void SetText(StringTree text, bool isProgrammatic = true);
    /// Says that some of the text that is deleted and inserted is the same, such as a line that changes places. When the
    /// document has gone on since the snapshot, that is forgotten.
    void AddMovedText(const TextRange& from, int32_t to) { parts.back().movedTexts.push_back({from, to}); }

    // Applying. Answers false when the document refuses the change.
    bool Apply();
    /// Records which selection the change leaves. With tracking modes the ranges are those before the change and follow it;
    /// without, they are offsets in the new text.
    bool Apply(std::span<const TextRange> pendingSelection, int32_t primaryIndex,
               std::optional<TextRangeTrackingModes> trackingModes);
    /// The selection follows the change. Positions beyond the ends of lines stay as far beyond them.
    bool Apply(const ITextPositionRangeCollection& pendingSelection, TextRangeTrackingModes trackingModes);

    const base::Ref<TextSnapshot>& Snapshot() const { return snapshot; }
    const TextChangeType& Type() const { return *type; }
    const std::vector<TextChangeOperation>& Operations() const { return operations; }
    const std::vector<TextChangePart>& Parts() const { return parts; }
    /// The last operation that replaces the whole text, or -1.
    int32_t LastTextReplacementOperationIndex() const;
    int32_t LastProgrammaticTextReplacementIndex() const;

    bool CanMergeIntoPreviousChange() const { return options.canMergeIntoPreviousChange; }
    bool CheckReadOnly() const { return options.checkReadOnly; }
    bool RetainSelection() const { return options.retainSelection; }
    const base::Value& Source() const { return options.source; }
    const base::Value& CustomData() const { return options.customData; }
    void SetCustomData(base::Value value) { options.customData = std::move(value); }
    bool IsUndo() const { return isUndo; }
    bool IsRedo() const { return isRedo; }
    /// It undoes or redoes several changes that were merged into one.
    bool IsMerged() const { return isMerged; }

    /// The selection before and after the change; null when nobody recorded it.
    const base::Ref<ITextPositionRangeCollection>& PreSelectionPositionRanges() const { return preSelection; }
    void SetPreSelectionPositionRanges(base::Ref<ITextPositionRangeCollection> value) { preSelection = std::move(value); }
    const base::Ref<ITextPositionRangeCollection>& PostSelectionPositionRanges() const { return postSelection; }
    void SetPostSelectionPositionRanges(base::Ref<ITextPositionRangeCollection> value) { postSelection = std::move(value); }

    std::u16string ToString() const;

private:
    friend class TextDocument;

    void Queue(int32_t startOffset, int32_t deletionLength, StringTree text, TextChangeOperation::Flags flags);
    int32_t ShiftSequentialOffset(int32_t startOffset, int32_t deletionLength, int32_t insertionLength);

    base::Ref<TextSnapshot> snapshot;
    const TextChangeType* type;
    TextChangeOptions options;
    std::vector<TextChangeOperation> operations;
    std::vector<TextChangePart> parts = std::vector<TextChangePart>(1);
    base::Ref<ITextPositionRangeCollection> preSelection;
    base::Ref<ITextPositionRangeCollection> postSelection;
    bool isUndo = false;
    bool isRedo = false;
    bool isMerged = false;
    CharacterCasing characterCasing = CharacterCasing::Normal;
    // With sequential offsets: the last start, and by how much the operations so far have moved what follows.
    int32_t minStartOffset = 0;
    int32_t offsetDelta = 0;
};

}  // namespace veltramond::text
