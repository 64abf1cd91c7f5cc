#pragma once

#include "veltramond/text/model/text_snapshot_range.h"

#include <cstddef>
#include <iterator>

namespace veltramond::text {

/// One line of a snapshot, made on demand. Its range lacks the line feed.
class TextSnapshotLine {
public:
    TextSnapshotLine(base::Ref<TextSnapshot> snapshot, int32_t index, const text::TextRange& textRange)
        : snapshot(std::move(snapshot)), index(index), textRange(textRange) {}

    const base::Ref<TextSnapshot>& Snapshot() const { return snapshot; }
    int32_t Index() const { return index; }
    const text::TextRange& TextRange() const { return textRange; }
    text::TextRange TextRangeIncludingLineTerminator() const { return {StartOffset(), EndOffsetIncludingLineTerminator()}; }
    TextSnapshotRange SnapshotRange() const { return {snapshot, textRange}; }
    int32_t StartOffset() const { return textRange.startOffset; }
    int32_t EndOffset() const { return textRange.endOffset; }
    int32_t EndOffsetIncludingLineTerminator() const;
    int32_t Length() const { return textRange.Length(); }
    bool IsLastLine() const;
    std::u16string Text() const;

    /// The first character that is neither space nor tab; the end when there is none.
    int32_t FirstNonWhitespaceCharacterOffset() const;
    /// The width of the leading spaces and tabs.
    int32_t IndentAmount() const { return GetIndentAmountBefore(EndOffset()); }
    /// The width of those that lie before an offset.
    int32_t GetIndentAmountBefore(int32_t offset) const;
    /// Changes the document: the line gets another indentation, in tabs or spaces as the document has it.
    void SetIndentAmount(int32_t value) const;

private:
    base::Ref<TextSnapshot> snapshot;
    int32_t index;
    text::TextRange textRange;
};

/// The lines of a snapshot. There is always at least one: a text that ends with a line feed has an empty last line.
class TextSnapshotLineCollection {
public:
    explicit TextSnapshotLineCollection(base::Ref<TextSnapshot> snapshot) : snapshot(std::move(snapshot)) {}

    int32_t Count() const;
    TextSnapshotLine operator[](int32_t index) const;
    /// The line that holds an offset. Offsets outside the text are clamped.
    int32_t IndexOf(int32_t offset) const;
    /// Without the line feed, and without making a line object.
    TextRange GetLineTextRange(int32_t lineIndex) const;

    class Iterator {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = TextSnapshotLine;
        using difference_type = std::ptrdiff_t;
        using pointer = void;
        using reference = TextSnapshotLine;

        Iterator(const TextSnapshotLineCollection& lines, int32_t index) : lines(&lines), index(index) {}
        TextSnapshotLine operator*() const { return (*lines)[index]; }
        Iterator& operator++() {
            ++index;
            return *this;
        }
        friend bool operator==(const Iterator& left, const Iterator& right) { return left.index == right.index; }

    private:
        const TextSnapshotLineCollection* lines;
        int32_t index;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, Count()}; }

private:
    base::Ref<TextSnapshot> snapshot;
};

}  // namespace veltramond::text
