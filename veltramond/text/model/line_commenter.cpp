/*
 * Turns the selected ranges into one text change that adds or removes comment delimiters, and
 * works out where the selection lies afterwards. One way works on whole lines with a single
 * delimiter, the other on the ranges themselves with a pair. Both look places up in the unchanged
 * snapshot and add a running delta to get the offset in the text as already edited, so the ranges
 * have to come in ascending order. The change is applied once, at the end, together with the moved
 * selection.
 */
#include "veltramond/text/model/line_commenter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>
#include <vector>

namespace veltramond::text {

namespace {

/// A range with the direction of another one.
TextRange MakeRangeLike(const TextRange& original, int32_t firstOffset, int32_t lastOffset) {
    // Keeps the caret on its side: for a selection made backwards, new offsets 6 and 13 become a
    // range from 13 to 6.
    return original.IsNormalized() ? TextRange(firstOffset, lastOffset) : TextRange(lastOffset, firstOffset);
}

/// A range that ends at the start of a line does not include that line.
int32_t CountLines(const TextPositionRange& range) {
    int32_t count = range.Lines();
    return count > 1 && range.LastPosition().character == 0 ? count - 1 : count;
}

void SkipWhitespace(TextSnapshotReader& reader) {
    while (!reader.IsAtSnapshotEnd() && reader.IsCharacterWhitespace()) reader.ReadCharacter();
}

void SkipWhitespaceReverse(TextSnapshotReader& reader) {
    while (!reader.IsAtSnapshotStart() && base::IsWhiteSpace(reader.PeekCharacterReverse())) reader.ReadCharacterReverse();
}

/// A caret below the text stands for its end.
TextRange RangeInText(const TextSnapshot& snapshot, const TextPositionRange& range) {
    auto offsetOf = [&snapshot](const TextPosition& position) {
        // Only a line that exists is converted. The direction of the range is kept, since
        // MakeRangeLike asks for it later.
        return position.line < snapshot.Lines().Count() ? snapshot.PositionToOffset(position) : snapshot.Length();
    };
    return {offsetOf(range.startPosition), offsetOf(range.endPosition)};
}

int32_t LengthOf(const std::u16string& delimiter) {
    return static_cast<int32_t>(delimiter.size());
}

}  // namespace

void LineBasedLineCommenter::Comment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                                     const TextChangeOptions& options) const {
    ChangeLines(*snapshot->CreateTextChange(TextChangeTypes::CommentLines, options), selection, true);
}

void LineBasedLineCommenter::Uncomment(const base::Ref<TextSnapshot>& snapshot,
                                       const ITextPositionRangeCollection& selection,
                                       const TextChangeOptions& options) const {
    ChangeLines(*snapshot->CreateTextChange(TextChangeTypes::UncommentLines, options), selection, false);
}

// For "ab" and "cd" on two lines, selected from 0 to 5, "//" goes in at 0 and then at 3 + 2 = 5.
// The start stays at 0 and the end moves to 9.
void LineBasedLineCommenter::ChangeLines(TextChange& change, const ITextPositionRangeCollection& selection,
                                         bool isCommenting) const {
    if (startDelimiter.empty()) return;
    const int32_t length = LengthOf(startDelimiter);
    auto lines = change.Snapshot()->Lines();
    std::vector<TextRange> pendingSelection;
    // By how much the lines so far have moved what follows.
    int32_t delta = 0;
    int32_t nextLine = 0;

    for (int32_t index = 0; index < selection.Count(); ++index) {
        auto range = change.Snapshot()->PositionRangeToTextRange(selection[index]);
        // Starts with the shift from earlier ranges. A second caret on a line that is already done
        // gets its whole move from here, as the loop below has no line left for it.
        int32_t first = range.FirstOffset() + delta;
        int32_t last = range.LastOffset() + delta;
        int32_t firstLine = selection[index].FirstPosition().line;
        // A selection may reach below the text.
        int32_t endLine = std::min(firstLine + CountLines(selection[index]), lines.Count());
        // Several ranges may touch one line.
        for (nextLine = std::max(nextLine, firstLine); nextLine < endLine; ++nextLine) {
            auto line = lines[nextLine];
            auto place = FindPlace(line, isCommenting);
            if (!place) continue;
            if (isCommenting) {
                change.InsertText(*place + delta, startDelimiter);
                // A selection from the start of the line takes the delimiter in; a caret stays with its character.
                if (range.IsZeroLength() || range.FirstOffset() > *place) first += length;
                last += length;
                delta += length;
            } else {
                change.DeleteText(*place + delta, length);
                // Only the deleted characters in front of an end of the selection move it. With
                // "//" at 4, an offset of 3 stays, 5 moves by one and 9 by two.
                first -= std::clamp(range.FirstOffset() - *place, 0, length);
                last -= std::clamp(range.LastOffset() - *place, 0, length);
                delta -= length;
            }
        }
        pendingSelection.push_back(MakeRangeLike(range, first, last));
    }
    // Each selected range has added one entry, changed or not, so the primary index still fits.
    change.Apply(pendingSelection, selection.PrimaryIndex(), std::nullopt);
}

// The delimiter goes in before the indentation but is looked for behind it, so indented comments
// are found as well.
std::optional<int32_t> LineBasedLineCommenter::FindPlace(const TextSnapshotLine& line, bool isCommenting) const {
    int32_t textStart = line.FirstNonWhitespaceCharacterOffset();
    bool hasText = textStart < line.EndOffset();
    if (isCommenting) return hasText || canCommentEmptyLines ? std::optional(line.StartOffset()) : std::nullopt;

    int32_t delimiterEnd = textStart + LengthOf(startDelimiter);
    // The length is checked first, so that the substring does not run past the end of the line.
    bool isCommented = delimiterEnd <= line.EndOffset() &&
                       line.Snapshot()->GetSubstring(TextRange(textStart, delimiterEnd)) == startDelimiter;
    return isCommented ? std::optional(textStart) : std::nullopt;
}

void RangeLineCommenter::Comment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                                 const TextChangeOptions& options) const {
    if (startDelimiter.empty() || endDelimiter.empty()) return;
    auto change = snapshot->CreateTextChange(TextChangeTypes::CommentLines, options);
    std::vector<TextRange> pendingSelection;
    int32_t delta = 0;
    for (int32_t index = 0; index < selection.Count(); ++index) {
        auto range = RangeInText(*snapshot, selection[index]);
        int32_t start = range.FirstOffset() + delta;
        change->InsertText(start, startDelimiter);
        delta += LengthOf(startDelimiter);
        // The delta already holds the start delimiter, which has pushed the end of the range back.
        change->InsertText(range.LastOffset() + delta, endDelimiter);
        delta += LengthOf(endDelimiter);
        pendingSelection.push_back(MakeRangeLike(range, start, range.LastOffset() + delta));
    }
    change->Apply(pendingSelection, selection.PrimaryIndex(), std::nullopt);
}

void RangeLineCommenter::Uncomment(const base::Ref<TextSnapshot>& snapshot, const ITextPositionRangeCollection& selection,
                                   const TextChangeOptions& options) const {
    if (startDelimiter.empty() || endDelimiter.empty()) return;
    auto change = snapshot->CreateTextChange(TextChangeTypes::UncommentLines, options);
    TextSnapshotReader reader(snapshot, 0);
    std::vector<TextRange> pendingSelection;
    int32_t primaryIndex = selection.PrimaryIndex();
    int32_t delta = 0;
    int32_t lastEnd = 0;
    for (int32_t index = 0; index < selection.Count(); ++index) {
        auto range = RangeInText(*snapshot, selection[index]);
        auto comment = FindCommentTextRange({snapshot, range});
        // A comment found by its token may begin with something other than this delimiter, so the
        // text is compared before anything is deleted.
        if (comment) reader.SetOffset(comment->startOffset);
        // Two ranges may lie in one comment.
        if (!comment || comment->startOffset < lastEnd || reader.PeekText(LengthOf(startDelimiter)) != startDelimiter) {
            // A skipped range adds no entry, so the primary index moves down with it: 2 becomes 1
            // when range 0 is skipped. If the primary range itself is skipped, the one before it
            // takes over.
            if (index <= selection.PrimaryIndex()) primaryIndex = std::max(0, primaryIndex - 1);
            continue;
        }
        int32_t start = comment->startOffset + delta;
        change->DeleteText(start, LengthOf(startDelimiter));
        delta -= LengthOf(startDelimiter);
        lastEnd = comment->startOffset + LengthOf(startDelimiter);

        int32_t endDelimiterOffset = comment->endOffset - LengthOf(endDelimiter);
        // The end for a comment that is not closed; only the start delimiter has been taken off by
        // then.
        int32_t end = comment->endOffset + delta;
        reader.SetOffset(comment->endOffset);
        if (lastEnd <= endDelimiterOffset && reader.PeekTextReverse(LengthOf(endDelimiter)) == endDelimiter) {
            end = endDelimiterOffset + delta;
            change->DeleteText(end, LengthOf(endDelimiter));
            delta -= LengthOf(endDelimiter);
            lastEnd = comment->endOffset;
        }
        pendingSelection.push_back(MakeRangeLike(range, start, end));
    }
    // When no comment was found, there is no new selection either, and nothing is applied.
    if (!change->Operations().empty()) change->Apply(pendingSelection, primaryIndex, std::nullopt);
}

// Delimiters next to the start of the range come first. Only without one does the token at that
// place decide, and it must contain the whole range.
std::optional<TextRange> RangeLineCommenter::FindCommentTextRange(const TextSnapshotRange& snapshotRange) const {
    if (snapshotRange.IsDeleted()) return std::nullopt;
    TextSnapshotReader reader(snapshotRange.Snapshot(), snapshotRange.StartOffset());
    if (auto start = FindCommentStart(reader, snapshotRange.StartOffset()))
        return TextRange(*start, FindCommentEnd(reader, snapshotRange.EndOffset(), *start + LengthOf(startDelimiter)));

    // The search for the delimiter has moved the reader.
    reader.SetOffset(snapshotRange.StartOffset());
    auto token = commentTokenId ? reader.Token() : std::nullopt;
    bool isInComment = token && token->Id() == commentTokenId && token->TextRange().Contains(snapshotRange.TextRange());
    return isInComment ? std::optional(token->TextRange()) : std::nullopt;
}

std::optional<int32_t> RangeLineCommenter::FindCommentStart(TextSnapshotReader& reader, int32_t offset) const {
    int32_t length = LengthOf(startDelimiter);
    reader.SetOffset(offset);
    SkipWhitespace(reader);
    if (reader.PeekText(length) == startDelimiter) return reader.Offset();
    reader.SetOffset(offset);
    // Tried before whitespace is skipped, because a delimiter that itself ends in whitespace would
    // no longer match afterwards.
    if (reader.PeekTextReverse(length) == startDelimiter) return offset - length;
    SkipWhitespaceReverse(reader);
    if (reader.PeekTextReverse(length) == startDelimiter) return reader.Offset() - length;
    return std::nullopt;
}

int32_t RangeLineCommenter::FindCommentEnd(TextSnapshotReader& reader, int32_t offset, int32_t minEndOffset) const {
    int32_t length = LengthOf(endDelimiter);
    reader.SetOffset(offset);
    SkipWhitespaceReverse(reader);
    // Reading backwards leaves the reader at the start of the delimiter, hence the added length.
    // The minimum rejects a match that overlaps the start delimiter.
    if (reader.ReadTextReverse(length) == endDelimiter && reader.Offset() >= minEndOffset) return reader.Offset() + length;
    // Else the range lies inside the comment, which goes on to the next end delimiter.
    const int32_t start = std::max(minEndOffset, offset);
    reader.SetOffset(start);
    while (reader.BufferReader().ReadThrough(endDelimiter.front(), reader.Length())) {
        reader.ReadCharacterReverse();
        if (reader.PeekText(length) == endDelimiter) return reader.Offset() + length;
        reader.ReadCharacter();
    }
    // Without an end delimiter, the comment ends where the search began, and Uncomment removes the
    // start delimiter alone.
    return start;
}

}  // namespace veltramond::text
