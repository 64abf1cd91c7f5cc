#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/value.h"
#include "veltramond/text/model/line_change_marks.h"
#include "veltramond/text/model/text_change_operation.h"
#include "veltramond/text/model/text_position_range_collection.h"

#include <deque>
#include <string>
#include <vector>

namespace veltramond::text {

class TextChange;
class TextChangeType;
struct TextSnapshotChangedEventArgs;

/// One step of an undo history: a change, or several that were merged.
class UndoableTextChange final : public base::Object {
    CLASS(UndoableTextChange, base::Object)
public:
    /// A change without operations is an ArgumentException.
    UndoableTextChange(const TextChange& textChange, std::vector<LineMarks> formerLineMarks);

    const TextChangeType& Type() const { return *type; }
    /// For people; of typing, it shows the beginning of what was typed.
    std::u16string Description() const;
    /// In the order in which they were applied.
    const std::vector<TextChangeOperation>& Operations() const { return operations; }
    /// The changes that it is made of.
    const std::vector<TextChangePart>& Parts() const { return parts; }
    const base::Value& CustomData() const { return customData; }
    bool RetainSelection() const { return retainSelection; }
    bool IsMerged() const { return isMerged; }

    const base::Ref<ITextPositionRangeCollection>& PreSelectionPositionRanges() const { return preSelection; }
    void SetPreSelectionPositionRanges(base::Ref<ITextPositionRangeCollection> value) { preSelection = std::move(value); }
    const base::Ref<ITextPositionRangeCollection>& PostSelectionPositionRanges() const { return postSelection; }
    void SetPostSelectionPositionRanges(base::Ref<ITextPositionRangeCollection> value) { postSelection = std::move(value); }

private:
    friend class UndoHistory;

    /// Takes in a change that goes on typing where this one ended, or that asks to be merged. Answers whether it did.
    bool Merge(const TextSnapshotChangedEventArgs& arguments, std::vector<LineMarks>& formerLineMarks);
    bool MergeTyping(const TextChange& textChange);

    const TextChangeType* type;
    std::vector<TextChangeOperation> operations;
    std::vector<TextChangePart> parts;
    /// For each recorded operation, what the lines that it touched were marked with before.
    std::vector<LineMarks> formerLineMarks;
    base::Value customData;
    base::Ref<ITextPositionRangeCollection> preSelection;
    base::Ref<ITextPositionRangeCollection> postSelection;
    bool retainSelection;
    bool isMerged;
};

/// What can be undone, or redone; the most recent entry first. Only the undo history changes it.
class UndoableTextChangeStack {
public:
    using PlainEvent = base::Event<UndoableTextChangeStack&, const base::EventArgs&>;
    static constexpr int32_t DefaultCapacity = 100;

    explicit UndoableTextChangeStack(bool containsOrigin) : containsOrigin(containsOrigin) {}
    UndoableTextChangeStack(const UndoableTextChangeStack&) = delete;

    int32_t Count() const { return static_cast<int32_t>(entries.size()); }
    const base::Ref<UndoableTextChange>& GetTextChange(int32_t index) const;
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    PlainEvent& StackChanged() { return stackChanged; }

    /// How many entries it keeps; negative for no limit.
    int32_t Capacity() const { return capacity; }
    void SetCapacity(int32_t value);
    PlainEvent& CapacityChanged() { return capacityChanged; }

    /// Whether the text is in its saved state now (undo stack), or after the next step (redo stack).
    bool IsAtSavePoint() const { return savePointIndex == 0; }

private:
    friend class UndoHistory;

    void Push(base::Ref<UndoableTextChange> entry);
    base::Ref<UndoableTextChange> Pop();
    void Clear(bool newContainsOrigin);
    bool ShrinkToCapacity();
    bool ContainsSavePoint() const { return savePointIndex >= 0; }
    /// Whether undoing every entry leads back to the text that the document started with.
    bool ContainsOrigin() const { return containsOrigin; }

    std::deque<base::Ref<UndoableTextChange>> entries;
    int32_t capacity = DefaultCapacity;
    int32_t savePointIndex = -1;
    bool containsOrigin;
    PlainEvent stackChanged;
    PlainEvent capacityChanged;
};

}  // namespace veltramond::text
