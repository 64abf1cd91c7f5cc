#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/text_position.h"

#include <vector>

namespace veltramond::text {

/// A selection: one range, a block, or several ranges in document order of which one is the primary one.
class ITextPositionRangeCollection {
public:
    virtual ~ITextPositionRangeCollection() = default;
    virtual int32_t Count() const = 0;
    virtual const TextPositionRange& operator[](int32_t index) const = 0;
    virtual int32_t PrimaryIndex() const = 0;
    const TextPositionRange& Primary() const { return (*this)[PrimaryIndex()]; }
    /// Whether the one range stands for a rectangle.
    virtual bool IsBlock() const = 0;
    /// The range that holds the position, else the complement (~) of the index where such a range would stand.
    int32_t BinarySearch(const TextPosition& position) const;
};

/// A selection as it was at some moment. It never changes.
class TextPositionRangeSnapshot final : public base::Object, public ITextPositionRangeCollection {
public:
    /// At least one range.
    TextPositionRangeSnapshot(std::vector<TextPositionRange> positionRanges, int32_t primaryIndex, bool isBlock);

    int32_t Count() const override { return static_cast<int32_t>(positionRanges.size()); }
    const TextPositionRange& operator[](int32_t index) const override;
    int32_t PrimaryIndex() const override { return primaryIndex; }
    bool IsBlock() const override { return isBlock; }

private:
    std::vector<TextPositionRange> positionRanges;
    int32_t primaryIndex;
    bool isBlock;
};

}  // namespace veltramond::text
