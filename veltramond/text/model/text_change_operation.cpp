/*
 * Builds the records of single replacements and keeps their offsets and positions consistent. A
 * queued operation has only offsets and lengths; the constructor for applied ones adds the deleted
 * text and works out both end positions from the start. Afterwards IsContinuedBy, Merge and
 * MoveBehind let a record grow or shift without reading the document again.
 */
#include "veltramond/text/model/text_change_operation.h"

#include "veltramond/base/number_text.h"

namespace veltramond::text {

namespace {

TextPosition PositionAfter(const TextPosition& start, const StringTree& text) {
    int32_t lines = text.LineFeedCount();
    if (lines == 0) return {start.line, start.character + text.Length()};
    return {start.line + lines, text.GetLineTextRange(lines).Length()};
}

std::u16string Describe(const TextChangeRangedOperation& operation, const std::u16string& insertion) {
    std::u16string start = u"StartOffset=" + base::ToText(operation.StartOffset());
    std::u16string deletion = u", DeletionLength=" + base::ToText(operation.DeletionLength());
    // An operation that neither deletes nor inserts is described as a deletion of length 0.
    if (!operation.HasInsertion()) return u"{TextDeleteOp: " + start + deletion + u"}";
    if (!operation.HasDeletion()) return u"{TextInsertOp: " + start + insertion + u"}";
    return u"{TextReplaceOp: " + start + deletion + insertion + u"}";
}

}  // namespace

std::u16string TextChangeRangedOperation::ToString() const {
    return Describe(*this, u", InsertionLength=" + base::ToText(insertionLength));
}

TextChangeOperation::TextChangeOperation(int32_t start, int32_t deletionLength, StringTree text, Flags flags)
    : TextChangeRangedOperation{start, deletionLength, text.Length(), flags.isIgnoredForTranslation},
      insertedText(std::move(text)),
      isTextReplacement(flags.isTextReplacement),
      isProgrammaticTextReplacement(flags.isProgrammaticTextReplacement) {}

TextChangeOperation::TextChangeOperation(int32_t start, const TextPosition& position, StringTree deleted,
                                         StringTree inserted, Flags flags)
    : TextChangeOperation(start, deleted.Length(), std::move(inserted), flags) {
    // The delegated constructor has already read the length of the deleted text, so it can be
    // moved now. PositionAfter needs both texts and the start in place.
    deletedText = std::move(deleted);
    startPosition = position;
    deletionEndPosition = PositionAfter(startPosition, deletedText);
    insertionEndPosition = PositionAfter(startPosition, insertedText);
}

bool TextChangeOperation::IsContinuedBy(const TextChangeOperation& other, int32_t movedBy) const {
    // What only has another letter case stays apart from new text: ranges don't follow it.
    return !isIgnoredForTranslation && !other.HasDeletion() && other.LinesInserted() == 0 &&
           other.startOffset == InsertionEndOffset() + movedBy;
}

void TextChangeOperation::Merge(const TextChangeOperation& continuation) {
    insertedText = insertedText + continuation.insertedText;
    insertionLength = insertedText.Length();
    // Adding to the character is right only because IsContinuedBy rules out line feeds in the
    // continuation; check it first.
    insertionEndPosition = {insertionEndPosition.line, insertionEndPosition.character + continuation.insertionLength};
}

void TextChangeOperation::MoveBehind(int32_t length, int32_t lengthOnLine) {
    startOffset += length;
    for (TextPosition* position : {&insertionEndPosition, &deletionEndPosition, &startPosition})
        if (position->line == startPosition.line) position->character += lengthOnLine;
}

std::u16string TextChangeOperation::ToString() const {
    std::u16string text = insertedText.ToString(0, insertedText.GetLineTextRange(0).endOffset);
    return Describe(*this, u", InsertedText=" + text);
}

}  // namespace veltramond::text
