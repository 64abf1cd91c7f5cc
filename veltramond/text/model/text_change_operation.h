#pragma once

#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/text_position.h"

#include <cstdint>
#include <string>
#include <vector>

namespace veltramond::text {

/// Where a text was replaced by another one. Offsets and positions refer to the text as the operations before this one in
/// the same change have left it.
struct TextChangeRangedOperation {
    int32_t startOffset = 0;
    int32_t deletionLength = 0;
    int32_t insertionLength = 0;
    /// Changes nothing that a range would have to follow, such as another letter case.
    bool isIgnoredForTranslation = false;
    TextPosition startPosition;
    /// In the text before the operation.
    TextPosition deletionEndPosition;
    /// In the text after it.
    TextPosition insertionEndPosition;

    int32_t StartOffset() const { return startOffset; }
    int32_t DeletionLength() const { return deletionLength; }
    int32_t DeletionEndOffset() const { return startOffset + deletionLength; }
    int32_t InsertionLength() const { return insertionLength; }
    int32_t InsertionEndOffset() const { return startOffset + insertionLength; }
    int32_t LengthDelta() const { return insertionLength - deletionLength; }
    bool HasDeletion() const { return deletionLength > 0; }
    bool HasInsertion() const { return insertionLength > 0; }

    const TextPosition& StartPosition() const { return startPosition; }
    const TextPosition& DeletionEndPosition() const { return deletionEndPosition; }
    const TextPosition& InsertionEndPosition() const { return insertionEndPosition; }
    int32_t LinesDeleted() const { return deletionEndPosition.line - startPosition.line; }
    int32_t LinesInserted() const { return insertionEndPosition.line - startPosition.line; }
    int32_t LinesDelta() const { return insertionEndPosition.line - deletionEndPosition.line; }
    bool IsIgnoredForTranslation() const { return isIgnoredForTranslation; }

    std::u16string ToString() const;
};

/// Text that a change deletes in one place and inserts in another: ranges and offsets within it, edges included, go along.
struct MovedText {
    /// In the text before the change.
    TextRange from;
    /// Where it starts after the whole change.
    int32_t to = 0;

    MovedText Reversed() const { return {{to, to + from.Length()}, from.startOffset}; }
};

/// Changes that were merged are undone and redone in one step, and each is a part of it: its operations, and what they move,
/// are known in the text as the parts before it have left it. Other changes are one part.
struct TextChangePart {
    int32_t operationCount = 0;
    std::vector<MovedText> movedTexts;
};

/// One replacement of a text change. Until the change is applied, only the start, the deletion length and the inserted text
/// are known. Long texts are shared with the snapshots that they come from.
class TextChangeOperation : public TextChangeRangedOperation {
public:
    struct Flags {
        /// It replaces the whole text.
        bool isTextReplacement = false;
        /// It does so on behalf of the program and not of the user: the document starts afresh.
        bool isProgrammaticTextReplacement = false;
        bool isIgnoredForTranslation = false;
    };

    /// An operation that waits to be applied.
    TextChangeOperation(int32_t startOffset, int32_t deletionLength, StringTree insertedText, Flags flags);
    /// The record of an operation that was applied.
    TextChangeOperation(int32_t startOffset, const TextPosition& startPosition, StringTree deletedText,
                        StringTree insertedText, Flags flags);

    std::u16string DeletedText() const { return deletedText.ToString(); }
    std::u16string InsertedText() const { return insertedText.ToString(); }
    const StringTree& DeletedTextData() const { return deletedText; }
    const StringTree& InsertedTextData() const { return insertedText; }
    bool IsTextReplacement() const { return isTextReplacement; }
    bool IsProgrammaticTextReplacement() const { return isProgrammaticTextReplacement; }

    /// Whether another operation inserts right behind this one's text, on the same line. That text may have moved meanwhile.
    bool IsContinuedBy(const TextChangeOperation& other, int32_t movedBy) const;
    void Merge(const TextChangeOperation& continuation);
    /// There is more text before it than there was, so many characters of it on the same line.
    void MoveBehind(int32_t length, int32_t lengthOnLine);
    std::u16string ToString() const;

private:
    StringTree deletedText;
    StringTree insertedText;
    bool isTextReplacement;
    bool isProgrammaticTextReplacement;
};

}  // namespace veltramond::text
