/*
 * Combines, orders and moves ranges of text offsets. One operation is applied to a range in a
 * fixed order: first its deletion, then its insertion, and for line based ranges a last step that
 * can move the start to the beginning of a line. Forward, a range goes from version to version
 * until it arrives or is Deleted. Backward, its two ends are moved separately, and only the two
 * edge flags count.
 */
#include "veltramond/text/model/text_range.h"

#include "veltramond/base/number_text.h"
#include "veltramond/text/model/text_version.h"

namespace veltramond::text {

std::u16string TextRange::ToString() const {
    return u"{StartOffset=" + base::ToText(startOffset) + u",EndOffset=" + base::ToText(endOffset) + u"}";
}

TextRange TextRange::Intersect(const TextRange& a, const TextRange& b) {
    if (a.IsDeleted()) return b;
    if (b.IsDeleted()) return a;
    // Ranges that only touch still have a common part, an empty one: 2 to 5 and 5 to 8 give 5 to
    // 5.
    if (!a.IntersectsWith(b)) return Deleted;
    return {std::max(a.FirstOffset(), b.FirstOffset()), std::min(a.LastOffset(), b.LastOffset())};
}

TextRange TextRange::Union(const TextRange& a, const TextRange& b) {
    // Without these two tests the -1 of a deleted range would become the first offset of the
    // result. A gap between the operands is covered as well: 2 to 4 and 8 to 9 give 2 to 9.
    if (a.IsDeleted()) return b;
    if (b.IsDeleted()) return a;
    return {std::min(a.FirstOffset(), b.FirstOffset()), std::max(a.LastOffset(), b.LastOffset())};
}

int TextRange::CompareTo(const TextRange& other) const {
    auto order = [](int32_t left, int32_t right) { return (left > right) - (left < right); };
    int byFirst = order(FirstOffset(), other.FirstOffset());
    return byFirst != 0 ? byFirst : order(LastOffset(), other.LastOffset());
}

namespace {

enum class DeletionResult { Untouched, Touched, Deleted };

/// Whether a range goes with its text.
bool DeletesWithText(const TextRange& range, const TextChangeRangedOperation& operation, TextRangeTrackingModes modes) {
    if (!HasFlag(modes, TextRangeTrackingModes::DeleteWhenSurrounded)) return false;
    // DeleteWhenZeroLength contains the bit of DeleteWhenSurrounded, so the test above lets both
    // modes through, and the stronger one is settled here, even for lines.
    if (HasFlag(modes, TextRangeTrackingModes::DeleteWhenZeroLength)) return true;
    if (!HasFlag(modes, TextRangeTrackingModes::LineBased)) return true;
    // A line stays as long as something of it is left.
    bool leavesStart = operation.StartOffset() == range.startOffset && operation.StartPosition().character > 0;
    return operation.LinesDeleted() > 0 && !leavesStart;
}

/// What a deletion does to a range that it covers entirely.
bool DeletesCoveredRange(const TextRange& range, const TextChangeRangedOperation& operation, TextRangeTrackingModes modes) {
    if (!DeletesWithText(range, operation, modes)) return false;
    auto deleteMode = modes & TextRangeTrackingModes::DeleteMask;
    bool startsTogether = operation.StartOffset() == range.startOffset;
    bool endsTogether = operation.DeletionEndOffset() == range.endOffset;
    // In this mode the deletion has to reach beyond an edge. For a range from 10 to 20, deleting 9
    // to 20 can remove it, while deleting exactly 10 to 20 leaves it empty at 10.
    if (deleteMode == TextRangeTrackingModes::DeleteWhenSurrounded && startsTogether && endsTogether) return false;
    if (!operation.HasInsertion()) return true;
    // The new text becomes the range's own.
    return !(HasFlag(modes, TextRangeTrackingModes::ExpandFirstEdge) && startsTogether) &&
           !(HasFlag(modes, TextRangeTrackingModes::ExpandLastEdge) && endsTogether);
}

DeletionResult AdjustForDeletion(TextRange& range, const TextChangeRangedOperation& operation,
                                 TextRangeTrackingModes modes) {
    int32_t start = operation.StartOffset();
    int32_t end = operation.DeletionEndOffset();
    int32_t length = operation.DeletionLength();
    if (start >= range.endOffset) {
        // An empty range where the deletion begins can go with the text behind it. When text is
        // inserted as well it stays, and AdjustForInsertion places it.
        bool isEmptyRangeThere = range.IsZeroLength() && start == range.endOffset;
        return isEmptyRangeThere && !operation.HasInsertion() && DeletesWithText(range, operation, modes)
                   ? DeletionResult::Deleted
                   : DeletionResult::Untouched;
    }
    if (end <= range.startOffset) {
        range = {range.startOffset - length, range.endOffset - length};
        return DeletionResult::Untouched;
    }
    // The front part is left here, so the range can't be deleted. From 10 to 20, deleting 12 to 15
    // leaves 10 to 17, and deleting 15 to 25 leaves 10 to 15.
    if (start > range.startOffset) {
        range.endOffset = end < range.endOffset ? range.endOffset - length : start;
        return DeletionResult::Touched;
    }
    // Only the front is cut off: deleting 8 to 13 from 10 to 20 leaves seven characters, now at 8
    // to 15.
    if (end < range.endOffset) {
        range = {start, range.endOffset - length};
        return DeletionResult::Touched;
    }
    if (DeletesCoveredRange(range, operation, modes)) return DeletionResult::Deleted;
    range = TextRange(start);
    return DeletionResult::Touched;
}

/// Answers whether the text became a part of the range.
bool AdjustForInsertion(TextRange& range, const TextChangeRangedOperation& operation, TextRangeTrackingModes modes) {
    int32_t start = operation.StartOffset();
    int32_t length = operation.InsertionLength();
    bool expandsFirstEdge = HasFlag(modes, TextRangeTrackingModes::ExpandFirstEdge);
    bool expandsLastEdge = HasFlag(modes, TextRangeTrackingModes::ExpandLastEdge);
    // Both edges of an empty range are in one place, so either expand flag lets it take in the
    // text. The tests below would shift it when only the last edge expands.
    if (range.IsZeroLength() && range.startOffset == start) {
        if (expandsFirstEdge || expandsLastEdge) {
            range.endOffset += length;
            return true;
        }
        if (!HasFlag(modes, TextRangeTrackingModes::NegativeWhenZeroLength)) range = TextRange(start + length);
        return false;
    }
    if (start < range.startOffset || (start == range.startOffset && !expandsFirstEdge)) {
        range = {range.startOffset + length, range.endOffset + length};
        return false;
    }
    if (start > range.endOffset || (start == range.endOffset && !expandsLastEdge)) return false;
    range.endOffset += length;
    return true;
}

/// Where lines are joined or divided, the range begins with the line that holds its end. An empty one stays where it is:
/// when the lines are taken apart again, it goes with the lower one.
void BeginWithLine(TextRange& range, const TextChangeRangedOperation& operation) {
    int32_t end = operation.InsertionEndOffset();
    if (range.IsZeroLength() || end < range.startOffset || end > range.endOffset) return;
    // The offset less the column is the start of the line: an insertion that ends at 18 with
    // character 2 puts the start at 16.
    range.startOffset = end - operation.InsertionEndPosition().character;
}

}  // namespace

bool TextRange::AdjustForTextChangeOperation(TextRange& textRange, const TextChangeRangedOperation& operation,
                                             TextRangeTrackingModes trackingModes) {
    if (textRange.IsDeleted()) return false;
    bool isTouched = false;
    if (operation.HasDeletion()) {
        // The deletion comes first, because the insertion is then placed in the text that the
        // deletion leaves.
        DeletionResult result = AdjustForDeletion(textRange, operation, trackingModes);
        if (result == DeletionResult::Deleted) {
            textRange = Deleted;
            return true;
        }
        isTouched = result == DeletionResult::Touched;
    }
    // What is written on a line belongs to it, also while nobody looks.
    bool isLine = HasFlag(trackingModes, TextRangeTrackingModes::LineBased);
    // Widened only after the deletion, which has therefore been judged by the caller's own modes.
    if (isLine && operation.LinesInserted() == 0) trackingModes = trackingModes | TextRangeTrackingModes::ExpandBothEdges;
    if (operation.HasInsertion() && AdjustForInsertion(textRange, operation, trackingModes)) isTouched = true;
    if (isLine && operation.LinesDeleted() + operation.LinesInserted() > 0) BeginWithLine(textRange, operation);
    return isTouched;
}

TextRange TextRange::Translate(const TextVersion& fromVersion, const TextVersion& toVersion, const TextRange& textRange,
                               TextRangeTrackingModes trackingModes, bool isClamped) {
    fromVersion.CheckSameDocument(toVersion);
    if (textRange.IsDeleted()) return Deleted;
    TextRange range = textRange.NormalizedTextRange();
    if (toVersion.IsBefore(fromVersion)) {
        bool expandsFirstEdge = HasFlag(trackingModes, TextRangeTrackingModes::ExpandFirstEdge);
        bool expandsLastEdge = HasFlag(trackingModes, TextRangeTrackingModes::ExpandLastEdge);
        // A first edge that expands stays before text that appears there, otherwise it moves
        // behind it; the last edge does the reverse. The ends of an empty range can thus cross,
        // and are put in order afterwards.
        auto startMode = expandsFirstEdge ? TextOffsetTrackingMode::Negative : TextOffsetTrackingMode::Positive;
        auto endMode = expandsLastEdge ? TextOffsetTrackingMode::Positive : TextOffsetTrackingMode::Negative;
        range = TextRange(TextVersion::Translate(fromVersion, toVersion, range.startOffset, startMode),
                          TextVersion::Translate(fromVersion, toVersion, range.endOffset, endMode))
                    .NormalizedTextRange();
    } else {
        for (const TextVersion* version = &fromVersion; version && version != &toVersion; version = version->Next()) {
            range = version->TranslateToNext(range, trackingModes);
            // Returned before the clamping, which would turn -1 into 0 and so make an empty range
            // at the start of the text.
            if (range.IsDeleted()) return Deleted;
        }
    }
    if (!isClamped) return range;
    return {std::clamp(range.startOffset, 0, toVersion.Length()), std::clamp(range.endOffset, 0, toVersion.Length())};
}

}  // namespace veltramond::text
