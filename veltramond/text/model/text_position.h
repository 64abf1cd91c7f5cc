#pragma once

#include "veltramond/base/object.h"

#include <compare>
#include <cstdint>
#include <limits>
#include <span>
#include <string>

namespace veltramond::text {

class ITextPositionRangeCollection;

/// A place in a text: a line and a character on it, both counted from 0.
struct TextPosition {
    static constexpr int32_t MaxLine = std::numeric_limits<int32_t>::max();
    static constexpr int32_t MaxCharacter = std::numeric_limits<int32_t>::max();
    /// No position.
    static const TextPosition Empty;
    static const TextPosition Zero;

    int32_t line = 0;
    int32_t character = 0;
    /// At a soft line break: whether the start of the lower view line is meant. Comparisons ignore it.
    bool hasFarAffinity = false;

    constexpr bool IsEmpty() const { return line == -1 && character == -1; }
    /// Counted from 1, for people.
    constexpr int32_t DisplayLine() const { return line + 1; }
    constexpr int32_t DisplayCharacter() const { return character + 1; }
    std::u16string ToString() const;

    friend constexpr bool operator==(const TextPosition& left, const TextPosition& right) {
        return left.line == right.line && left.character == right.character;
    }
    friend constexpr std::strong_ordering operator<=>(const TextPosition& left, const TextPosition& right) {
        return left.line != right.line ? left.line <=> right.line : left.character <=> right.character;
    }
};

inline constexpr TextPosition TextPosition::Empty{-1, -1};
inline constexpr TextPosition TextPosition::Zero{0, 0};

/// A pair of positions. The start may lie behind the end: a selection made backwards keeps its direction.
struct TextPositionRange {
    static const TextPositionRange Empty;

    TextPosition startPosition;
    TextPosition endPosition;

    constexpr TextPositionRange() = default;
    constexpr explicit TextPositionRange(const TextPosition& position) : startPosition(position), endPosition(position) {}
    constexpr TextPositionRange(const TextPosition& start, const TextPosition& end)
        : startPosition(start), endPosition(end) {}
    constexpr TextPositionRange(int32_t startLine, int32_t startCharacter, int32_t endLine, int32_t endCharacter)
        : startPosition{startLine, startCharacter}, endPosition{endLine, endCharacter} {}

    constexpr bool IsEmpty() const { return startPosition.IsEmpty() && endPosition.IsEmpty(); }
    constexpr bool IsZeroLength() const { return startPosition == endPosition; }
    constexpr bool IsNormalized() const { return startPosition <= endPosition; }
    constexpr const TextPosition& FirstPosition() const { return IsNormalized() ? startPosition : endPosition; }
    constexpr const TextPosition& LastPosition() const { return endPosition >= startPosition ? endPosition : startPosition; }
    constexpr TextPositionRange NormalizedTextPositionRange() const { return {FirstPosition(), LastPosition()}; }
    /// How many lines it touches.
    constexpr int32_t Lines() const { return LastPosition().line - FirstPosition().line + 1; }
    constexpr bool Contains(const TextPosition& position) const {
        return FirstPosition() <= position && position < LastPosition();
    }
    std::u16string ToString() const;

    /// The smallest range that covers both.
    static TextPositionRange Union(const TextPositionRange& a, const TextPositionRange& b);
    /// Constant collections, as text changes record selections.
    static base::Ref<ITextPositionRangeCollection> CreateCollection(const TextPositionRange& positionRange, bool isBlock);
    static base::Ref<ITextPositionRangeCollection> CreateCollection(std::span<const TextPositionRange> positionRanges,
                                                                    int32_t primaryIndex);

    friend constexpr bool operator==(const TextPositionRange&, const TextPositionRange&) = default;
};

inline constexpr TextPositionRange TextPositionRange::Empty{TextPosition::Empty, TextPosition::Empty};

}  // namespace veltramond::text

template <>
struct std::hash<veltramond::text::TextPosition> {
    size_t operator()(const veltramond::text::TextPosition& value) const {
        return static_cast<size_t>(value.line ^ value.character);
    }
};
