#pragma once

#include "veltramond/editor/view/lines/spacer_tags.h"
#include "veltramond/text/lexing/tagging/tag_range.h"
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"

#include <vector>

namespace veltramond::editor {

class TextView;
template <class T>
class TextViewTagAggregator;

/// Knows which text of a view is hidden, and follows it through edits. Part of its view.
class CollapsedRegionManager {
public:
    using ChangedEvent = Event<CollapsedRegionManager&, const text::TextSnapshotRangeEventArgs&>;

    explicit CollapsedRegionManager(TextView& view);
    ~CollapsedRegionManager();
    CollapsedRegionManager(const CollapsedRegionManager&) = delete;

    /// The view has come to its end, and hides nothing any more.
    void Close();

    /// The hidden range that holds an offset of the view's text; Deleted when it is visible. A range does not hold its end.
    text::TextRange GetCollapsedRange(int32_t offset);
    /// The hidden ranges that overlap a range.
    text::NormalizedTextSnapshotRangeCollection GetCollapsedRanges(const text::TextSnapshotRange& snapshotRange);
    /// The nearest offset that is not hidden, towards the end or the start.
    int32_t GetVisibleOffset(int32_t offset, bool towardsEnd);

    /// The range where text was hidden or shown.
    ChangedEvent& RegionsChanged() { return regionsChanged; }

private:
    using Ranges = std::vector<text::TextRange>;

    /// The ranges in the view's current text.
    const Ranges& CurrentRanges();
    Ranges::const_iterator FindFirstBehind(int32_t offset);
    void Update(const text::TextSnapshotRange& snapshotRange);

    TextView& view;
    Ref<TextViewTagAggregator<ICollapsedRegionTag>> tags;
    Ref<text::TextSnapshot> snapshot;
    Ranges ranges;  // in order, without overlaps
    ChangedEvent regionsChanged;
    std::vector<Subscription> subscriptions;
};

}  // namespace veltramond::editor
