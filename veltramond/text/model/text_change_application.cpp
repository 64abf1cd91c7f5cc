/*
 * Applies the queued operations of a change to the current text and records each one with the text
 * it deleted and its positions. ApplyOperations goes part by part, and BestWay picks how the text
 * of each part is rewritten. OperationPlacer turns queued offsets into current ones and has to
 * hear of each result through Add, since later places build on it. Parts written from the bottom
 * up skip the placer and use the queued offsets as they are. TextRewriter holds the text while a
 * part runs, and outcome.text is up to date again only after Finish.
 */
#include "veltramond/text/model/text_change_application.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/text_snapshot.h"

#include <algorithm>
#include <ranges>
#include <span>

namespace veltramond::text {

TextRange OperationPlacer::Place(const TextChangeOperation& queued) const {
    TextRange range(queued.StartOffset(), queued.DeletionEndOffset());
    // The versions are compared by address: if the change was made for this very version, the
    // queued offsets already fit the text.
    if (&changeVersion == &currentVersion) return range;
    // Text that others have typed at the edges of the range stays.
    int32_t start = PlaceOffset(range.startOffset, TextOffsetTrackingMode::Positive);
    int32_t end = range.IsZeroLength() ? start : PlaceOffset(range.endOffset, TextOffsetTrackingMode::Negative);
    // If the end comes out before the start, the range becomes empty instead of negative: 7 and 5
    // give 7..7.
    return {start, std::max(start, end)};
}

int32_t OperationPlacer::PlaceOffset(int32_t offset, TextOffsetTrackingMode trackingMode) const {
    int32_t shift = 0;
    // Behind all changes the sums are enough. If 2 characters at 10 became 5, changedEnd is 15,
    // and offset 20 goes back to 17 before it is translated.
    if (offset > changedEnd) {
        offset -= queuedDelta;
        shift = appliedDelta;
    } else if (offset >= changedStart) {
        // Goes back from the latest operation, because each one is known in the text that the
        // earlier ones left. Passing an operation takes its queued delta off the offset and saves
        // the applied delta in shift.
        for (auto pair = pairs.rbegin(); pair != pairs.rend(); ++pair) {
            const auto& [queued, applied] = *pair;
            if (offset < queued.StartOffset()) continue;
            // The end of the insertion counts as inside. With 3 characters queued at 10 and
            // applied at 14, offset 12 becomes 16 plus shift.
            if (offset <= queued.InsertionEndOffset()) {
                // It stands in the text that the operation has inserted.
                int32_t distance = std::min(offset - queued.StartOffset(), applied.InsertionLength());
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
    // The old end moves along with the text first: if it is 15, inserting 4 characters at offset 2
    // gives max(19, 6) = 19.
    changedEnd = std::max(changedEnd + queued.LengthDelta(), queued.InsertionEndOffset());
    queuedDelta += queued.LengthDelta();
    appliedDelta += applied.LengthDelta();
}

TextChangeOperation TextRewriter::Replace(const TextRange& range, StringTree inserted, TextChangeOperation::Flags flags) {
    if (way == Way::EachAlone) return ReplaceAlone(range, inserted, flags);
    // The place lies in what is already written, so the rest is copied and a new pass starts over
    // the result.
    if (way == Way::TopDown && range.startOffset < written.Length()) source = Finish();
    // Top down, the range is in the new text and is taken back to the source: with 14 characters
    // written and 10 consumed, offset 20 is 16 there.
    int32_t start = way == Way::TopDown ? range.startOffset - written.Length() + consumed : range.startOffset;
    int32_t end = start + range.Length();
    if (start < consumed || end < start || end > source.Length()) throw base::ArgumentOutOfRangeException(u"range");
    // Has to come before the record is made: it brings consumed and position to the start of the
    // range, where CutSource begins to read.
    CopySource(start);
    TextChangeOperation operation(range.startOffset, position, CutSource(end), std::move(inserted), flags);
    const StringTree& text = operation.InsertedTextData();
    for (int32_t offset = 0; offset < text.Length(); offset = text.RunAt(offset).End()) {
        written.Append(text.RunAt(offset).characters);
    }
    consumed = end;
    // Top down, the next places are in the new text, so counting goes on behind the insertion.
    // From the bottom up they are in the old text, so it goes on behind the deletion.
    position = way == Way::TopDown ? operation.InsertionEndPosition() : operation.DeletionEndPosition();
    return operation;
}

TextChangeOperation TextRewriter::ReplaceAlone(const TextRange& range, const StringTree& inserted,
                                               TextChangeOperation::Flags flags) {
    // Checks the offsets as well.
    StringTree deleted = source.Substring(range.startOffset, range.endOffset);
    int32_t line = source.GetLineIndex(range.startOffset);
    TextPosition start{line, range.startOffset - source.GetLineTextRange(line).startOffset};
    source = source.Replace(range.startOffset, range.endOffset, inserted);
    return {range.startOffset, start, std::move(deleted), inserted, flags};
}

void TextRewriter::CopySource(int32_t endOffset) {
    while (consumed < endOffset) {
        if (!run.Holds(consumed)) run = source.RunAt(consumed);
        int32_t runEnd = std::min(run.End(), endOffset);
        auto characters = run.characters.substr(consumed - run.start, runEnd - consumed);
        written.Append(characters);
        consumed = runEnd;
        // Only what follows the last line feed counts for the character. For "ab", a line feed and
        // "cd", the line grows by 1 and the character becomes 5 - 2 - 1 = 2.
        size_t lineFeed = characters.rfind(u'\n');
        if (lineFeed == characters.npos) {
            position.character += static_cast<int32_t>(characters.size());
        } else {
            position.line += static_cast<int32_t>(std::count(characters.begin(), characters.end(), u'\n'));
            position.character = static_cast<int32_t>(characters.size() - lineFeed - 1);
        }
    }
}

StringTree TextRewriter::CutSource(int32_t endOffset) {
    if (endOffset == consumed) return {};
    if (!run.Holds(consumed)) run = source.RunAt(consumed);
    if (endOffset > run.End()) return source.Substring(consumed, endOffset);
    auto characters = run.characters.substr(consumed - run.start, endOffset - consumed);
    // The length is compared first, so an empty lastCut is never asked for a run.
    bool isSame = lastCut.Length() == endOffset - consumed && lastCut.RunAt(0).characters == characters;
    if (!isSame) lastCut = source.Substring(consumed, endOffset);
    return lastCut;
}

StringTree TextRewriter::Finish() {
    if (way != Way::EachAlone) CopySource(source.Length());
    StringTree text = way != Way::EachAlone ? written.Build() : std::move(source);
    consumed = 0;
    position = {};
    // The run belongs to the old source, and Replace may go on with a new one.
    run = {};
    return text;
}

namespace {

using Operations = std::span<const TextChangeOperation>;

/// Whether writing the text anew is cheaper than changing it at each place, and in which direction that goes.
TextRewriter::Way BestWay(Operations operations, int32_t textLength, bool isRestoring) {
    using enum TextRewriter::Way;
    constexpr int64_t CharactersPerOperation = 5000;
    // 100 operations are worth one pass in up to 500,000 characters, while 200 in a text of
    // 1,000,001 are applied one by one.
    if (operations.size() < 100 || int64_t(operations.size()) * CharactersPerOperation < textLength) return EachAlone;
    auto goesUp = [](const auto& previous, const auto& operation) {
        return operation.StartOffset() < previous.InsertionEndOffset() || operation.IsTextReplacement();
    };
    // This sees queued offsets only. If placing puts an operation further up, Replace starts
    // another pass.
    if (std::ranges::adjacent_find(operations, goesUp) == operations.end()) return TopDown;
    auto goesDown = [](const auto& previous, const auto& operation) {
        return operation.DeletionEndOffset() > previous.StartOffset();
    };
    // Undo and redo are always applied to the text that they were made for.
    bool isBottomUp = isRestoring && std::ranges::adjacent_find(operations, goesDown) == operations.end();
    return isBottomUp ? BottomUp : EachAlone;
}

void ApplyFromBottomUp(Operations queuedOperations, TextChangeOutcome& outcome) {
    TextRewriter text(outcome.text, TextRewriter::Way::BottomUp);
    auto former = static_cast<std::ptrdiff_t>(outcome.operations.size());
    for (const TextChangeOperation& queued : std::views::reverse(queuedOperations)) {
        outcome.operations.push_back(text.Replace({queued.StartOffset(), queued.DeletionEndOffset()},
                                                  queued.InsertedTextData(),
                                                  {.isIgnoredForTranslation = queued.IsIgnoredForTranslation()}));
    }
    // They were recorded in the order of the text. Only those of this part are turned round, back
    // into the order of the queue.
    std::reverse(outcome.operations.begin() + former, outcome.operations.end());
    outcome.text = text.Finish();
}

}  // namespace

TextChangeOutcome ApplyOperations(const TextChange& textChange, const TextSnapshot& currentSnapshot,
                                  const ReplacementText& replacementText) {
    Operations waiting = textChange.Operations();
    OperationPlacer placer(*textChange.Snapshot()->Version(), *currentSnapshot.Version());
    TextChangeOutcome outcome{{}, currentSnapshot.TextData()};
    outcome.operations.reserve(waiting.size());
    // A line that changes places with an empty one leaves the text empty for a moment, and is no other text for that.
    const bool isAlone = waiting.size() == 1;
    for (const TextChangePart& part : textChange.Parts()) {
        Operations queuedOperations = waiting.first(part.operationCount);
        waiting = waiting.subspan(part.operationCount);
        auto way = BestWay(queuedOperations, outcome.text.Length(), textChange.IsUndo() || textChange.IsRedo());
        if (way == TextRewriter::Way::BottomUp) {
            ApplyFromBottomUp(queuedOperations, outcome);
            continue;
        }
        TextRewriter text(std::move(outcome.text), way);
        for (const TextChangeOperation& queued : queuedOperations) {
            // A text replacement covers the text as it is now, whatever its queued offsets say.
            TextRange range = queued.IsTextReplacement() ? TextRange(0, text.Length()) : placer.Place(queued);
            bool isWholeText = range.Length() == text.Length();
            StringTree inserted = queued.InsertedTextData();
            // An insertion into an empty text also has isWholeText, as 0 == 0, but replaces
            // nothing, so the length is checked too. If replacementText gives nothing, the queued
            // text stays.
            if (queued.IsTextReplacement() || (range.Length() > 0 && isWholeText)) {
                if (auto other = replacementText(queued)) inserted = StringTree(*other);
            }
            TextChangeOperation::Flags flags{queued.IsTextReplacement() || (isAlone && isWholeText),
                                             queued.IsProgrammaticTextReplacement(), queued.IsIgnoredForTranslation()};
            outcome.operations.push_back(text.Replace(range, std::move(inserted), flags));
            placer.Add(queued, outcome.operations.back());
        }
        outcome.text = text.Finish();
    }
    return outcome;
}

}  // namespace veltramond::text
