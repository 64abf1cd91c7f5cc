#pragma once

#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_version.h"

#include <cstdint>
#include <functional>
#include <limits>
#include <optional>
#include <vector>

namespace veltramond::text {

/// Finds where the operations of a change land when the document has gone on since they were queued. Each one is queued in
/// the text as the operations before it have left it, so it is first taken back to the snapshot of the change, then through
/// the versions since, and then behind the operations that were applied before it.
class OperationPlacer {
public:
    OperationPlacer(const TextVersion& changeVersion, const TextVersion& currentVersion)
        : changeVersion(changeVersion), currentVersion(currentVersion) {}

    TextRange Place(const TextChangeOperation& queued) const;
    /// An operation has been applied where it was placed.
    void Add(const TextChangeOperation& queued, const TextChangeOperation& applied);

private:
    int32_t PlaceOffset(int32_t offset, TextOffsetTrackingMode trackingMode) const;

    const TextVersion& changeVersion;
    const TextVersion& currentVersion;
    struct Pair {
        TextChangeRangedOperation queued;
        TextChangeRangedOperation applied;
    };
    std::vector<Pair> pairs;
    // Everything that the queued operations have changed lies in this range. Outside it, their sums are all that counts.
    int32_t changedStart = std::numeric_limits<int32_t>::max();
    int32_t changedEnd = -1;
    int32_t queuedDelta = 0;
    int32_t appliedDelta = 0;
};

/// A text while the operations of one change are applied to it. When they are many and go through the text in one direction,
/// it writes the new text in one pass; otherwise each operation makes a new tree.
class TextRewriter {
public:
    enum class Way {
        EachAlone,
        TopDown,
        /// The operations arrive from the last to the first. None has moved the place of the next one, so all places, also
        /// those that are answered, are those in the old text.
        BottomUp,
    };

    TextRewriter(StringTree text, Way way) : source(std::move(text)), way(way) {}

    /// Not from the bottom up.
    int32_t Length() const { return written.Length() + source.Length() - consumed; }
    /// Offsets outside the text are an ArgumentOutOfRangeException.
    TextChangeOperation Replace(const TextRange& range, StringTree inserted, TextChangeOperation::Flags flags);
    StringTree Finish();

private:
    TextChangeOperation ReplaceAlone(const TextRange& range, const StringTree& inserted, TextChangeOperation::Flags flags);
    void CopySource(int32_t endOffset);
    StringTree CutSource(int32_t endOffset);

    StringTree source;
    Way way;
    // In one pass: what has been written, up to which offset of the source that is, and where the next character stands.
    StringTreeBuilder written;
    int32_t consumed = 0;
    TextPosition position;
    /// The leaf of the source that was read last.
    TextRun run;
    /// Many operations often delete the same text: it is kept once.
    StringTree lastCut;
};

/// What a change makes of a text.
struct TextChangeOutcome {
    /// In the coordinates of the text that they were applied to.
    std::vector<TextChangeOperation> operations;
    StringTree text;
};

/// Gives another text to insert for an operation that replaces everything.
using ReplacementText = std::function<std::optional<std::u16string>(const TextChangeOperation&)>;

/// Works out what a change does to the current text. Offsets outside the text are an ArgumentOutOfRangeException.
TextChangeOutcome ApplyOperations(const TextChange& textChange, const TextSnapshot& currentSnapshot,
                                  const ReplacementText& replacementText);

}  // namespace veltramond::text
