/*
 * Derives the bounds and indentation of lines from a snapshot's string tree. The lines are made on
 * demand by the collection and hold no text of their own. Setting an indent leaves the snapshot as
 * it is, and applies a change made from it.
 */
#include "veltramond/text/model/text_snapshot_line.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_document.h"

#include <algorithm>

namespace veltramond::text {

int32_t TextSnapshotLine::EndOffsetIncludingLineTerminator() const {
    // The line terminator is a single line feed, which the last line lacks.
    return IsLastLine() ? EndOffset() : EndOffset() + 1;
}

bool TextSnapshotLine::IsLastLine() const {
    // Any other line has its line feed between its end and the end of the text.
    return EndOffset() == snapshot->Length();
}

std::u16string TextSnapshotLine::Text() const {
    return snapshot->GetSubstring(textRange, LineTerminator::Newline);
}

int32_t TextSnapshotLine::FirstNonWhitespaceCharacterOffset() const {
    auto reader = snapshot->GetBufferReader(StartOffset());
    while (reader.Offset() < EndOffset() && (reader.Peek() == u' ' || reader.Peek() == u'\t')) reader.Read();
    return reader.Offset();
}

int32_t TextSnapshotLine::GetIndentAmountBefore(int32_t offset) const {
    // Only whitespace before the offset counts: with an indent from 100 to 108, offset 104
    // measures 100 to 104.
    int32_t end = std::min(offset, FirstNonWhitespaceCharacterOffset());
    if (end <= StartOffset()) return 0;
    return StringHelper::GetIndentAmount(snapshot->TextData().ToString(StartOffset(), end), snapshot->TabSize());
}

void TextSnapshotLine::SetIndentAmount(int32_t value) const {
    if (value < 0) throw base::ArgumentOutOfRangeException(u"value");
    auto document = snapshot->Document();
    if (!document) return;
    text::TextRange indentRange(StartOffset(), FirstNonWhitespaceCharacterOffset());
    auto indent = StringHelper::GetIndentText(document->AutoConvertTabsToSpaces(), document->TabSize(), value);
    // An indent that is already right makes no change at all.
    if (indent == snapshot->GetSubstring(indentRange)) return;
    auto change = snapshot->CreateTextChange(TextChangeTypes::AutoIndent, {.retainSelection = true});
    change->ReplaceText(indentRange, indent);
    change->Apply();
}

int32_t TextSnapshotLineCollection::Count() const {
    // Line feeds separate lines, so an empty text still has one.
    return snapshot->TextData().LineFeedCount() + 1;
}

TextSnapshotLine TextSnapshotLineCollection::operator[](int32_t index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return {snapshot, index, GetLineTextRange(index)};
}

int32_t TextSnapshotLineCollection::IndexOf(int32_t offset) const {
    return snapshot->TextData().GetLineIndex(offset);
}

TextRange TextSnapshotLineCollection::GetLineTextRange(int32_t lineIndex) const {
    return snapshot->TextData().GetLineTextRange(lineIndex);
}

}  // namespace veltramond::text
