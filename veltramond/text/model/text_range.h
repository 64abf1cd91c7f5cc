#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>

namespace veltramond::text {

class TextVersion;
struct TextChangeRangedOperation;

/// Where an offset goes when the text changes exactly there: it stays before the new text, or moves behind it.
enum class TextOffsetTrackingMode { Negative = 0, Positive = 1 };

/// How a range follows edits.
enum class TextRangeTrackingModes {
    Default = 0,
    /// Text inserted at the edge becomes part of the range.
    ExpandFirstEdge = 1,
    ExpandLastEdge = 2,
    ExpandBothEdges = 3,
    ExpandMask = 3,
    /// The range ends when a deletion reaches beyond it, or when it is left without text.
    DeleteWhenSurrounded = 4,
    DeleteWhenZeroLength = 12,
    DeleteMask = 12,
    /// The range always is one whole line.
    LineBased = 16,
    /// An empty range stays before text that is inserted at its place.
    NegativeWhenZeroLength = 32,
};
constexpr TextRangeTrackingModes operator|(TextRangeTrackingModes left, TextRangeTrackingModes right) {
    return static_cast<TextRangeTrackingModes>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr TextRangeTrackingModes operator&(TextRangeTrackingModes left, TextRangeTrackingModes right) {
    return static_cast<TextRangeTrackingModes>(static_cast<int>(left) & static_cast<int>(right));
}
/// Whether the modes have all bits of the flag.
constexpr bool HasFlag(TextRangeTrackingModes modes, TextRangeTrackingModes flag) {
    return (modes & flag) == flag;
}

/// A pair of character offsets. The end is exclusive, and may lie before the start: a selection made backwards keeps its
/// direction. All tests work on the two offsets in ascending order.
struct TextRange {
    static const TextRange Deleted;

    int32_t startOffset = 0;
    int32_t endOffset = 0;

    constexpr TextRange() = default;
    constexpr explicit TextRange(int32_t offset) : startOffset(offset), endOffset(offset) {}
    constexpr TextRange(int32_t start, int32_t end) : startOffset(start), endOffset(end) {}

    constexpr int32_t FirstOffset() const { return std::min(startOffset, endOffset); }
    constexpr int32_t LastOffset() const { return std::max(startOffset, endOffset); }
    /// Negative for a backward range.
    constexpr int32_t Length() const { return endOffset - startOffset; }
    constexpr int32_t AbsoluteLength() const { return LastOffset() - FirstOffset(); }
    constexpr bool IsDeleted() const { return startOffset == -1 || endOffset == -1; }
    constexpr bool IsZeroLength() const { return startOffset == endOffset; }
    constexpr bool IsNormalized() const { return startOffset <= endOffset; }
    constexpr TextRange NormalizedTextRange() const { return {FirstOffset(), LastOffset()}; }
    std::u16string ToString() const;

    constexpr bool Contains(int32_t offset) const { return FirstOffset() <= offset && offset < LastOffset(); }
    constexpr bool Contains(const TextRange& other) const {
        return other.FirstOffset() >= FirstOffset() && other.LastOffset() <= LastOffset();
    }
    /// Touching is intersecting, but not overlapping.
    constexpr bool IntersectsWith(int32_t offset) const { return FirstOffset() <= offset && offset <= LastOffset(); }
    constexpr bool IntersectsWith(const TextRange& other) const { return IntersectsWith(other, true, true); }
    /// The flags say whether touching this range at its first or last offset counts.
    constexpr bool IntersectsWith(const TextRange& other, bool includeFirstEdge, bool includeLastEdge) const {
        return (includeFirstEdge ? other.LastOffset() >= FirstOffset() : other.LastOffset() > FirstOffset()) &&
               (includeLastEdge ? other.FirstOffset() <= LastOffset() : other.FirstOffset() < LastOffset());
    }
    constexpr bool OverlapsWith(const TextRange& other) const {
        return FirstOffset() < other.LastOffset() && other.FirstOffset() < LastOffset();
    }

    /// The common part, Deleted when there is none. A deleted operand counts as absent.
    static TextRange Intersect(const TextRange& a, const TextRange& b);
    /// The smallest range that covers both. A deleted operand counts as absent.
    static TextRange Union(const TextRange& a, const TextRange& b);
    /// By first offset, then by last offset: -1, 0 or 1. Ranges of opposite directions can compare as 0 without being equal.
    int CompareTo(const TextRange& other) const;

    /// The place of a range in another version of the same text. The result is normalized, and lies within that version's
    /// text when it is clamped.
    static TextRange Translate(const TextVersion& fromVersion, const TextVersion& toVersion, const TextRange& textRange,
                               TextRangeTrackingModes trackingModes = TextRangeTrackingModes::Default,
                               bool isClamped = true);
    /// Moves a normalized range along with one operation. Answers whether the operation touched it: it was deleted, or an
    /// edge moved relative to the text. A mere shift is no touch.
    static bool AdjustForTextChangeOperation(TextRange& textRange, const TextChangeRangedOperation& operation,
                                             TextRangeTrackingModes trackingModes);

    friend constexpr bool operator==(const TextRange&, const TextRange&) = default;
};

inline constexpr TextRange TextRange::Deleted{-1, -1};

}  // namespace veltramond::text

template <>
struct std::hash<veltramond::text::TextRange> {
    size_t operator()(const veltramond::text::TextRange& value) const {
        return static_cast<size_t>(value.startOffset ^ value.endOffset);
    }
};
