#pragma once

#include "veltramond/editor/view/editor_settings.h"
#include "veltramond/text/model/text_position_range_collection.h"

#include <memory>
#include <optional>
#include <vector>

namespace veltramond::editor {

/// The ranges that a view has selected. There is always one, they are in order, and no two of them touch: those that would
/// are joined. One of them is the primary one, whose end is the caret. In block mode there is one, between two opposite
/// corners.
///
/// A copy costs little and never changes: whoever goes through one may select something else meanwhile.
class EditorViewSelectionRangeCollection final : public text::ITextPositionRangeCollection {
public:
    int32_t Count() const override { return static_cast<int32_t>(ranges->size()); }
    const text::TextPositionRange& operator[](int32_t index) const override { return (*ranges)[static_cast<size_t>(index)]; }
    int32_t PrimaryIndex() const override { return primaryIndex; }
    bool IsBlock() const override { return mode == SelectionModes::Block; }
    auto begin() const { return ranges->cbegin(); }
    auto end() const { return ranges->cend(); }

    SelectionModes Mode() const { return mode; }
    void SetMode(SelectionModes value) { mode = value; }

    /// With the toggle, a range that is there already is removed, and the answer is false; ranges that the new one touches
    /// make way for it.
    bool Add(const text::TextPositionRange& range, bool makesPrimary, bool toggles);
    void ReplaceAll(const text::TextPositionRange& range);
    /// The index is one of the new ranges. Without it, as many ranges as before keep the primary one in its place, and else
    /// the last one is it.
    void ReplaceAll(std::vector<text::TextPositionRange> newRanges, std::optional<int32_t> newPrimaryIndex = {});

    /// Where the carets want to be from left to right, also on lines that are too short: one for each range, or none.
    const std::vector<double>& PreferredHorizontalLocations() const { return preferredHorizontalLocations; }
    void SetPreferredHorizontalLocations(std::vector<double> value);

private:
    using PositionRanges = std::vector<text::TextPositionRange>;

    /// The ranges, to be changed: copies keep the former ones.
    PositionRanges& OwnRanges();
    /// Joins all ranges that touch. Between them, they are in order.
    void JoinTouching();
    text::TextPositionRange Join(int32_t index, int32_t otherIndex) const;

    SelectionModes mode = SelectionModes::ContinuousStream;
    std::shared_ptr<PositionRanges> ranges = std::make_shared<PositionRanges>(1);
    int32_t primaryIndex = 0;
    std::vector<double> preferredHorizontalLocations;
};

}  // namespace veltramond::editor
