/*
 * Applies the operations of a text change to a snapshot that may be newer than the one the change
 * was made for. OperationPlacer maps the range of an operation to the current text, TextRewriter
 * replaces it there and returns the operation as carried out, and both then go to the placer, as
 * later ranges depend on them. The rewriter changes a tree place by place or, for many operations
 * that only go forward, writes the text anew in one pass.
 */
#include "text/model/text_change_application.h"

#include "text/model/text_snapshot.h"

#include <algorithm>

namespace veltramond::text {

TextRange OperationPlacer::Place(const TextChangeOperation& queued) const {
    TextRange range(queued.StartOffset(), queued.DeletionEndOffset());
    if (&changeVersion == &currentVersion) return range;
    // Text that others have typed at the edges of the range stays.
    int32_t start = PlaceOffset(range.startOffset, TextOffsetTrackingMode::Positive);
    // An empty range is mapped once, so that it stays empty.
    int32_t end = range.IsZeroLength() ? start : PlaceOffset(range.endOffset, TextOffsetTrackingMode::Negative);
    // The edges are tracked in opposite directions, so the end can land before the start; the
    // range is then empty.
    return {start, std::max(start, end)};
}

// Takes the queued operations back out of the offset, translates it between the versions and adds
// the shift of the applied ones.
int32_t OperationPlacer::PlaceOffset(int32_t offset, TextOffsetTrackingMode trackingMode) const {
    int32_t shift = 0;
    if (offset > changedEnd) {
        // Behind all changes the sums are enough: with both deltas at 3, offset 20 is translated
        // as 17 and then moved by 3.
        offset -= queuedDelta;
        shift = appliedDelta;
    } else if (offset >= changedStart) {
        // Newest first, because the offsets of an operation count on the ones queued before it.
        for (auto pair = pairs.rbegin(); pair != pairs.rend(); ++pair) {
            const auto& [queued, applied] = *pair;
            if (offset < queued.StartOffset()) continue;
            if (offset <= queued.InsertionEndOffset()) {
                // It stands in the text that the operation has inserted.
                int32_t distance = std::min(offset - queued.StartOffset(), applied.InsertionLength());
                // Inserted text doesn't exist in changeVersion, so there is nothing to translate.
                // The distance is capped because the applied text may be shorter than the queued
                // one.
                return applied.StartOffset() + distance + shift;
            }
            offset -= queued.LengthDelta();
            shift += applied.LengthDelta();
        }
    }
    return TextVersion::Translate(changeVersion, currentVersion, offset, trackingMode) + shift;
}

void OperationPlacer::Add(const TextChangeOperation& queued, const TextChangeOperation& applied) {
    if (&changeVersion == &currentVersion) return;
    pairs.push_back({queued, applied});
    changedStart = std::min(changedStart, queued.StartOffset());
    // The former end moves with the new operation: an end of 13 becomes 15 when 2 characters are
    // inserted at 4.
    changedEnd = std::max(changedEnd + queued.LengthDelta(), queued.InsertionEndOffset());
    queuedDelta += queued.LengthDelta();
    appliedDelta += applied.LengthDelta();
}

TextPosition TextRewriter::PositionInSource(int32_t offset) const {
    int32_t line = source.GetLineIndex(offset);
    return {line, offset - source.GetLineTextRange(line).startOffset};
}

void TextRewriter::CopySource(int32_t endOffset) {
    TextPosition start = PositionInSource(consumed);
    TextPosition end = PositionInSource(endOffset);
    int32_t lines = end.line - start.line;
    writtenEnd = {writtenEnd.line + lines,
                  lines > 0 ? end.character : writtenEnd.character + end.character - start.character};
    while (consumed < endOffset) {
        TextRun run = source.RunAt(consumed);
        int32_t runEnd = std::min(run.End(), endOffset);
        written.Append(run.characters.substr(consumed - run.start, runEnd - consumed));
        consumed = runEnd;
    }
}

TextChangeOperation TextRewriter::Replace(const TextRange& range, StringTree inserted, TextChangeOperation::Flags flags) {
    // What is written can't be changed any more, so a range that goes back into it makes the text
    // so far the new source.
    if (range.startOffset < written.Length()) source = Finish();
    // With 30 characters written and 20 consumed, offset 35 of the new text is 25 in the source.
    int32_t start = range.startOffset - written.Length() + consumed;
    int32_t end = start + range.Length();
    // Checks the offsets as well.
    StringTree deleted = source.Substring(start, end);
    // Deleting everything counts as a replacement, and so does inserting into an empty text, where
    // both lengths are 0.
    flags.isTextReplacement |= deleted.Length() == Length();
    if (!isOnePass) {
        TextChangeOperation operation(start, PositionInSource(start), std::move(deleted), inserted, flags);
        source = source.Replace(start, end, inserted);
        return operation;
    }
    // Brings writtenEnd to the start of the range, which the operation needs as its position.
    CopySource(start);
    TextChangeOperation operation(range.startOffset, writtenEnd, std::move(deleted), inserted, flags);
    for (int32_t offset = 0; offset < inserted.Length(); offset = inserted.RunAt(offset).End()) {
        written.Append(inserted.RunAt(offset).characters);
    }
    consumed = end;
    writtenEnd = operation.InsertionEndPosition();
    return operation;
}

StringTree TextRewriter::Finish() {
    if (isOnePass) CopySource(source.Length());
    StringTree text = isOnePass ? written.Build() : std::move(source);
    consumed = 0;
    writtenEnd = {};
    return text;
}

namespace {

/// Whether writing the text anew is cheaper than changing it at each place.
bool IsWorthOnePass(const std::vector<TextChangeOperation>& operations, int32_t textLength) {
    constexpr int64_t CharactersPerOperation = 5000;
    // 100 operations are worth one pass up to 500000 characters. The product is 64 bits wide so
    // that it can't overflow.
    if (operations.size() < 100 || int64_t(operations.size()) * CharactersPerOperation < textLength) return false;
    auto goesBack = [](const auto& previous, const auto& operation) {
        // Either would make Replace finish the pass early and start over.
        return operation.StartOffset() < previous.InsertionEndOffset() || operation.IsTextReplacement();
    };
    return std::adjacent_find(operations.begin(), operations.end(), goesBack) == operations.end();
}

}  // namespace

TextChangeOutcome ApplyOperations(const TextChange& textChange, const TextSnapshot& currentSnapshot,
                                  const ReplacementText& replacementText) {
    const auto& queuedOperations = textChange.Operations();
    OperationPlacer placer(*textChange.Snapshot()->Version(), *currentSnapshot.Version());
    TextRewriter text(currentSnapshot.TextData(), IsWorthOnePass(queuedOperations, currentSnapshot.Length()));
    std::vector<TextChangeOperation> operations;
    operations.reserve(queuedOperations.size());
    for (const TextChangeOperation& queued : queuedOperations) {
        TextRange range = queued.IsTextReplacement() ? TextRange(0, text.Length()) : placer.Place(queued);
        StringTree inserted = queued.InsertedTextData();
        if (queued.IsTextReplacement() || (range.Length() > 0 && range.Length() == text.Length())) {
            // Whoever asks for the change can supply other text when the whole text goes;
            // otherwise the queued text stays.
            if (auto other = replacementText(queued)) inserted = StringTree(*other);
        }
        TextChangeOperation::Flags flags{queued.IsTextReplacement(), queued.IsProgrammaticTextReplacement(),
                                         queued.IsIgnoredForTranslation()};
        operations.push_back(text.Replace(range, std::move(inserted), flags));
        // Comes after Replace, which tells the offsets and lengths that were really applied.
        placer.Add(queued, operations.back());
    }
    return {std::move(operations), text.Finish()};
}

}  // namespace veltramond::text
