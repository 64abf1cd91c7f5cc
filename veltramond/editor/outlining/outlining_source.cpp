/*
 * Answers, for one character at a time, whether a region starts or ends there and which character
 * is worth asking about next. The range source keeps a list of starts and ends that may be filled
 * in any order; Clean sorts and prunes it before it is read, and a cursor makes ascending
 * questions cheap. TranslateTo moves that list to another snapshot, character by character. The
 * token source keeps no list: it reads the token around the offset and leaves the decision to
 * GetNodeActionForToken.
 */
#include "veltramond/editor/outlining/outlining_source.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/outlining/outlining_tree.h"

#include <algorithm>
#include <limits>
#include <tuple>
#include <utility>

namespace veltramond::editor {

// Regions that are known

RangeOutliningSourceBase::RangeOutliningSourceBase(Ref<text::TextSnapshot> snapshot) : snapshot(std::move(snapshot)) {}

/// At one character, ends come before starts, and those of the outermost region first.
bool RangeOutliningSourceBase::NodeActionData::operator<(const NodeActionData& other) const {
    // Regions from 0 to 10 and from 3 to 10 both end at character 9; the end of the one from 0
    // sorts first. At a common start, the longer region does.
    return std::tuple(offset, -static_cast<int>(action), regionStart, -regionLength) <
           std::tuple(other.offset, -static_cast<int>(other.action), other.regionStart, -other.regionLength);
}

void RangeOutliningSourceBase::AddOpenNode(int32_t startOffset, Ref<const OutliningNodeDefinition> definition) {
    if (!definition) throw base::ArgumentNullException(u"definition");
    constexpr int32_t ToTheEnd = std::numeric_limits<int32_t>::max();
    // No end is recorded. The largest length puts it in front of other regions with the same
    // start.
    actions.push_back({startOffset, OutliningNodeAction::Start, startOffset, ToTheEnd, std::move(definition)});
    isDirty = true;
}

void RangeOutliningSourceBase::AddNode(const text::TextRange& textRange, Ref<const OutliningNodeDefinition> definition) {
    if (!definition) throw base::ArgumentNullException(u"definition");
    int32_t start = textRange.FirstOffset();
    int32_t length = textRange.AbsoluteLength();
    // A start and an end need a character each: a region from 5 to 9 starts at 5 and ends at 8.
    if (length < 2) return;
    actions.push_back({start, OutliningNodeAction::Start, start, length, definition});
    actions.push_back({start + length - 1, OutliningNodeAction::End, start, length, std::move(definition)});
    isDirty = true;
}

void RangeOutliningSourceBase::Clean() {
    if (!std::exchange(isDirty, false)) return;
    if (!std::is_sorted(actions.begin(), actions.end())) std::stable_sort(actions.begin(), actions.end());
    // What was deleted has no place any more. An outer region that ends with an inner one ends both.
    std::erase_if(actions, [](const NodeActionData& each) { return each.offset < 0; });
    auto isSamePlace = [](const NodeActionData& one, const NodeActionData& other) { return one.offset == other.offset; };
    // Keeps the first action at each place, which the sort order has made the right one. This can
    // part a start from its end, so RemoveBrokenNodes has to follow.
    actions.erase(std::unique(actions.begin(), actions.end(), isSamePlace), actions.end());
    RemoveBrokenNodes();
    next = 0;
}

/// A start that is left out takes its end along: else that would end a region further out.
void RangeOutliningSourceBase::RemoveBrokenNodes() {
    std::vector<std::pair<int32_t, int32_t>> open;  // the regions around a place
    // The predicate keeps track of the nesting while it runs, so the actions must be sorted by
    // now.
    std::erase_if(actions, [&](const NodeActionData& each) {
        std::pair region(each.regionStart, each.regionLength);
        if (each.action == OutliningNodeAction::Start) {
            open.push_back(region);
            return open.size() > OutliningTree::MaximumDepth;
        }
        auto start = std::ranges::find(open.rbegin(), open.rend(), region);
        // The start was dropped, or an end further out has already closed this region.
        if (start == open.rend()) return true;
        auto depth = static_cast<size_t>(open.rend() - start);
        // Regions inside this one that have not ended yet end with it.
        open.resize(depth - 1);
        return depth > OutliningTree::MaximumDepth;
    });
}

void RangeOutliningSourceBase::TranslateTo(const Ref<text::TextSnapshot>& targetSnapshot) {
    if (!targetSnapshot) throw base::ArgumentNullException(u"targetSnapshot");
    // Leaves one action per place in ascending order, and a start for every end, which both the
    // search in starts and its result below rely on.
    Clean();
    if (!snapshot || snapshot == targetSnapshot) return;
    const text::TextVersion& from = *snapshot->Version();
    const text::TextVersion& to = *targetSnapshot->Version();
    if (!from.IsOfSameDocument(to)) return;

    std::vector<std::pair<int32_t, int32_t>> starts;  // the old place of each region, and the new one
    for (NodeActionData& each : actions) {
        text::TextRange place(each.offset, each.offset + 1);
        place = text::TextRange::Translate(from, to, place, text::TextRangeTrackingModes::DeleteWhenZeroLength);
        // A region whose last character is gone becomes an open one. If the first is gone, Clean
        // drops the start, and then the end that has lost it.
        int32_t newOffset = place.IsDeleted() ? -1 : place.startOffset;
        if (each.action == OutliningNodeAction::Start) starts.emplace_back(each.offset, newOffset);
        each.offset = newOffset;
    }
    for (NodeActionData& each : actions) {
        auto start = std::ranges::lower_bound(starts, each.regionStart, {}, &std::pair<int32_t, int32_t>::first);
        each.regionStart = start->second;
    }
    snapshot = targetSnapshot;
    isDirty = true;
    Clean();
}

OutliningAnswer RangeOutliningSourceBase::GetNodeAction(int32_t offset) {
    Clean();
    bool isNextRight =
        (next == actions.size() || actions[next].offset >= offset) && (next == 0 || actions[next - 1].offset < offset);
    // Only a question out of order, or the same one again, needs the search; the repeated one gets
    // the same answer.
    if (!isNextRight) {
        next = static_cast<size_t>(std::ranges::lower_bound(actions, offset, {}, &NodeActionData::offset) - actions.begin());
    }
    if (next == actions.size()) return {.nextOffset = offset};
    const NodeActionData& found = actions[next];
    if (found.offset != offset) return {.nextOffset = found.offset};
    ++next;
    // The last action names its own offset as the next, which means that there is no further hint.
    return {found.action, found.definition, found.regionStart, next < actions.size() ? actions[next].offset : offset};
}

// Regions between tokens

static Ref<text::TextSnapshot> CheckSnapshot(Ref<text::TextSnapshot> snapshot) {
    // Checked here because the reader is built from the snapshot before the constructor's body
    // runs.
    if (!snapshot) throw base::ArgumentNullException(u"snapshot");
    return snapshot;
}

TokenOutliningSourceBase::TokenOutliningSourceBase(Ref<text::TextSnapshot> snapshot)
    : reader(CheckSnapshot(std::move(snapshot)), 0) {
    reader.Options() = {.defaultTokenLoadBufferLength = 2000,
                        .initialTokenLoadBufferLength = 200,
                        .primaryScanDirection = text::TextScanDirection::Forward};
}

OutliningAnswer TokenOutliningSourceBase::GetNodeAction(int32_t offset) {
    if (!token || !token->Contains(offset)) {
        // A subclass may have moved the reader, so it is placed anew for each token.
        reader.SetOffset(offset);
        token = reader.Token();
        if (!token) return {.nextOffset = offset};
    }
    int32_t last = token->EndOffset() - 1;
    // Only the two outer characters count. For a token from 4 to 7, a region can start at 4 or end
    // at 6.
    if (offset != token->StartOffset() && offset != last) return {.nextOffset = last};
    auto [action, definition] = GetNodeActionForToken(*token);
    switch (action) {
        case OutliningNodeAction::Start:
            if (offset != token->StartOffset()) return {.nextOffset = token->EndOffset()};
            return {action, std::move(definition), -1, token->EndOffset()};
        case OutliningNodeAction::End:
            if (offset != last) return {.nextOffset = last};
            // The asker goes on by at least one character, which is the end of this token.
            return {action, std::move(definition), -1, offset};
        default:
            return {.nextOffset = token->EndOffset()};
    }
}

}  // namespace veltramond::editor
