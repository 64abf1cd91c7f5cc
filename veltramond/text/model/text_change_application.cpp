#include "veltramond/text/model/text_change_application.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/text_snapshot.h"

#include <algorithm>

namespace veltramond::text {

TextRange OperationPlacer::Place(const TextChangeOperation& queued) const {
    TextRange range(queued.StartOffset(), queued.DeletionEndOffset());
    if (&changeVersion == &currentVersion) return range;
    // Text that others have typed at the edges of the range stays.
    int32_t start = PlaceOffset(range.startOffset, TextOffsetTrackingMode::Positive);
    int32_t end = range.IsZeroLength() ? start : PlaceOffset(range.endOffset, TextOffsetTrackingMode::Negative);
    return {start, std::max(start, end)};
}

int32_t OperationPlacer::PlaceOffset(int32_t offset, TextOffsetTrackingMode trackingMode) const {
    int32_t shift = 0;
    if (offset > changedEnd) {
        offset -= queuedDelta;
        shift = appliedDelta;
    } else if (offset >= changedStart) {
        for (auto pair = pairs.rbegin(); pair != pairs.rend(); ++pair) {
            const auto& [queued, applied] = *pair;
            if (offset < queued.StartOffset()) continue;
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
    changedEnd = std::max(changedEnd + queued.LengthDelta(), queued.InsertionEndOffset());
    queuedDelta += queued.LengthDelta();
    appliedDelta += applied.LengthDelta();
}

TextChangeOperation TextRewriter::Replace(const TextRange& range, StringTree inserted, TextChangeOperation::Flags flags) {
    if (way == Way::EachAlone) return ReplaceAlone(range, inserted, flags);
    if (way == Way::TopDown && range.startOffset < written.Length()) source = Finish();
    int32_t start = way == Way::TopDown ? range.startOffset - written.Length() + consumed : range.startOffset;
    int32_t end = start + range.Length();
    if (start < consumed || end < start || end > source.Length()) throw base::ArgumentOutOfRangeException(u"range");
    CopySource(start);
    TextChangeOperation operation(range.startOffset, position, CutSource(end), std::move(inserted), flags);
    const StringTree& text = operation.InsertedTextData();
    for (int32_t offset = 0; offset < text.Length(); offset = text.RunAt(offset).End()) {
        written.Append(text.RunAt(offset).characters);
    }
    consumed = end;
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
    bool isSame = lastCut.Length() == endOffset - consumed && lastCut.RunAt(0).characters == characters;
    if (!isSame) lastCut = source.Substring(consumed, endOffset);
    return lastCut;
}

StringTree TextRewriter::Finish() {
    if (way != Way::EachAlone) CopySource(source.Length());
    StringTree text = way != Way::EachAlone ? written.Build() : std::move(source);
    consumed = 0;
    position = {};
    run = {};
    return text;
}

namespace {

/// Whether writing the text anew is cheaper than changing it at each place, and in which direction that goes.
TextRewriter::Way BestWay(const TextChange& textChange, int32_t textLength) {
    using enum TextRewriter::Way;
    constexpr int64_t CharactersPerOperation = 5000;
    const auto& operations = textChange.Operations();
    if (operations.size() < 100 || int64_t(operations.size()) * CharactersPerOperation < textLength) return EachAlone;
    auto goesUp = [](const auto& previous, const auto& operation) {
        return operation.StartOffset() < previous.InsertionEndOffset() || operation.IsTextReplacement();
    };
    if (std::adjacent_find(operations.begin(), operations.end(), goesUp) == operations.end()) return TopDown;
    auto goesDown = [](const auto& previous, const auto& operation) {
        return operation.DeletionEndOffset() > previous.StartOffset();
    };
    // An undo is always applied to the text that it was made for.
    bool isBottomUp =
        textChange.IsUndo() && std::adjacent_find(operations.begin(), operations.end(), goesDown) == operations.end();
    return isBottomUp ? BottomUp : EachAlone;
}

TextChangeOutcome ApplyFromBottomUp(const std::vector<TextChangeOperation>& queuedOperations, const StringTree& source) {
    TextRewriter text(source, TextRewriter::Way::BottomUp);
    int32_t length = source.Length();
    for (const TextChangeOperation& queued : queuedOperations) length += queued.LengthDelta();
    std::vector<TextChangeOperation> operations;
    operations.reserve(queuedOperations.size());
    for (auto queued = queuedOperations.rbegin(); queued != queuedOperations.rend(); ++queued) {
        length -= queued->LengthDelta();
        operations.push_back(text.Replace({queued->StartOffset(), queued->DeletionEndOffset()}, queued->InsertedTextData(),
                                          {.isTextReplacement = queued->DeletionLength() == length,
                                           .isIgnoredForTranslation = queued->IsIgnoredForTranslation()}));
    }
    std::reverse(operations.begin(), operations.end());
    return {std::move(operations), text.Finish()};
}

}  // namespace

TextChangeOutcome ApplyOperations(const TextChange& textChange, const TextSnapshot& currentSnapshot,
                                  const ReplacementText& replacementText) {
    const auto& queuedOperations = textChange.Operations();
    auto way = BestWay(textChange, currentSnapshot.Length());
    if (way == TextRewriter::Way::BottomUp) return ApplyFromBottomUp(queuedOperations, currentSnapshot.TextData());
    OperationPlacer placer(*textChange.Snapshot()->Version(), *currentSnapshot.Version());
    TextRewriter text(currentSnapshot.TextData(), way);
    std::vector<TextChangeOperation> operations;
    operations.reserve(queuedOperations.size());
    for (const TextChangeOperation& queued : queuedOperations) {
        TextRange range = queued.IsTextReplacement() ? TextRange(0, text.Length()) : placer.Place(queued);
        bool isWholeText = range.Length() == text.Length();
        StringTree inserted = queued.InsertedTextData();
        if (queued.IsTextReplacement() || (range.Length() > 0 && isWholeText)) {
            if (auto other = replacementText(queued)) inserted = StringTree(*other);
        }
        TextChangeOperation::Flags flags{queued.IsTextReplacement() || isWholeText, queued.IsProgrammaticTextReplacement(),
                                         queued.IsIgnoredForTranslation()};
        operations.push_back(text.Replace(range, std::move(inserted), flags));
        placer.Add(queued, operations.back());
    }
    return {std::move(operations), text.Finish()};
}

}  // namespace veltramond::text
