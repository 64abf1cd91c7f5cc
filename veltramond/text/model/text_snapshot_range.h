#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/line_terminator.h"
#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_range.h"
#include "veltramond/text/model/text_version_range.h"

#include <optional>
#include <string>

namespace veltramond::text {

class TextSnapshot;
class TextSnapshotLine;

/// An offset together with the text that it belongs to. Pass it by reference: each copy counts a reference.
class TextSnapshotOffset {
public:
    static const TextSnapshotOffset Deleted;

    TextSnapshotOffset() = default;
    /// The offset is clamped to the text.
    TextSnapshotOffset(base::Ref<TextSnapshot> snapshot, int32_t offset);

    const base::Ref<TextSnapshot>& Snapshot() const { return snapshot; }
    int32_t Offset() const { return offset; }
    bool IsDeleted() const { return !snapshot || offset < 0; }

    text::TextRange TextRange() const { return text::TextRange(offset); }
    TextPosition Position() const;
    TextSnapshotLine Line() const;
    /// The visual column, tabs expanded.
    int32_t Column() const;

    TextSnapshotOffset TranslateTo(const base::Ref<TextSnapshot>& toSnapshot, TextOffsetTrackingMode trackingMode) const;
    /// The place of an offset in another version of the same text, clamped to that version's text or not.
    static int32_t Translate(const TextVersion& fromVersion, const TextVersion& toVersion, int32_t offset,
                             TextOffsetTrackingMode trackingMode, bool isClamped = true);

    std::u16string ToString() const;
    friend bool operator==(const TextSnapshotOffset&, const TextSnapshotOffset&) = default;

private:
    base::Ref<TextSnapshot> snapshot;
    int32_t offset = -1;
};

/// A range together with the text that it belongs to, always normalized. Pass it by reference: each copy counts a reference.
class TextSnapshotRange {
public:
    static const TextSnapshotRange Deleted;

    TextSnapshotRange() = default;
    /// Offsets are clamped to the text; a deleted range stays deleted.
    TextSnapshotRange(base::Ref<TextSnapshot> snapshot, const text::TextRange& textRange);
    TextSnapshotRange(base::Ref<TextSnapshot> snapshot, int32_t startOffset, int32_t endOffset)
        : TextSnapshotRange(std::move(snapshot), text::TextRange(startOffset, endOffset)) {}
    TextSnapshotRange(base::Ref<TextSnapshot> snapshot, int32_t offset)
        : TextSnapshotRange(std::move(snapshot), text::TextRange(offset)) {}
    explicit TextSnapshotRange(const TextSnapshotOffset& snapshotOffset)
        : TextSnapshotRange(snapshotOffset.Snapshot(), snapshotOffset.Offset()) {}

    const base::Ref<TextSnapshot>& Snapshot() const { return snapshot; }
    const text::TextRange& TextRange() const { return textRange; }
    int32_t StartOffset() const { return textRange.startOffset; }
    int32_t EndOffset() const { return textRange.endOffset; }
    int32_t Length() const { return textRange.Length(); }
    int32_t AbsoluteLength() const { return textRange.AbsoluteLength(); }
    bool IsZeroLength() const { return textRange.IsZeroLength(); }
    bool IsDeleted() const { return !snapshot || textRange.IsDeleted(); }

    TextPosition StartPosition() const;
    TextPosition EndPosition() const;
    TextPositionRange PositionRange() const { return {StartPosition(), EndPosition()}; }
    TextSnapshotLine StartLine() const;
    TextSnapshotLine EndLine() const;
    std::u16string Text() const { return GetText(LineTerminator::CarriageReturnNewline); }
    std::u16string GetText(LineTerminator lineTerminator) const;

    // Ranges of other snapshots are translated to this one's first.
    bool Contains(const TextSnapshotRange& other) const;
    bool IntersectsWith(const TextSnapshotRange& other, bool includeFirstEdge = true, bool includeLastEdge = true) const;
    bool OverlapsWith(const TextSnapshotRange& other) const;

    TextSnapshotRange TranslateTo(const base::Ref<TextSnapshot>& toSnapshot, TextRangeTrackingModes trackingModes) const;
    /// A range that follows the text from here on. None for a range without snapshot.
    std::optional<TextVersionRange> ToVersionRange(TextRangeTrackingModes trackingModes) const;

    std::u16string ToString() const;
    friend bool operator==(const TextSnapshotRange&, const TextSnapshotRange&) = default;

private:
    text::TextRange InThisSnapshot(const TextSnapshotRange& other) const;

    base::Ref<TextSnapshot> snapshot;
    text::TextRange textRange = text::TextRange::Deleted;
};

}  // namespace veltramond::text
