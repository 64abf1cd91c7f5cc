/*
 * Sorting works on indices into the item descriptions, not on the objects. Orderings become a
 * graph of who waits for whom; the best remaining item is then picked again and again and taken
 * out of the graph, which may free others. When no item carries an ordering, the comparisons alone
 * decide in a stable sort.
 */
#include "veltramond/text/model/ordering.h"

#include <algorithm>
#include <numeric>
#include <string_view>
#include <unordered_map>

namespace veltramond::text {

namespace {

/// Who still has to go before whom.
class OrderingGraph {
public:
    explicit OrderingGraph(int count) : waitsFor(count), isWaitedForBy(count) {}

    // Both lists mirror each other. "A before B" and "B after A" describe the same edge, so a
    // repeated one is dropped; otherwise WaitCount would count one predecessor twice.
    void Add(int first, int second) {
        if (std::ranges::find(waitsFor[second], first) != waitsFor[second].end()) return;
        waitsFor[second].push_back(first);
        isWaitedForBy[first].push_back(second);
    }
    void Remove(int item) {
        for (int other : isWaitedForBy[item]) std::erase(waitsFor[other], item);
        for (int other : waitsFor[item]) std::erase(isWaitedForBy[other], item);
    }
    size_t WaitCount(int item) const { return waitsFor[item].size(); }

private:
    std::vector<std::vector<int>> waitsFor;
    std::vector<std::vector<int>> isWaitedForBy;
};

}  // namespace

std::u16string Ordering::ToString() const {
    return u"Ordering{Key=" + key + u",Placement=" + (placement == OrderPlacement::After ? u"After" : u"Before") + u"}";
}

std::vector<int> OrderableHelper::SortIndices(const std::vector<Item>& items, const IndexComparison& preComparison,
                                              const IndexComparison& fallbackComparison) {
    std::vector<int> sorted(items.size());
    std::iota(sorted.begin(), sorted.end(), 0);

    auto compare = [&](int left, int right) {
        if (int result = preComparison ? preComparison(left, right) : 0) return result;
        // The pointer is tested, not the list: an item with an empty list of orderings still
        // counts as orderable.
        if (bool isOrderable = items[left].orderings; isOrderable != bool(items[right].orderings))
            return isOrderable ? -1 : 1;
        return fallbackComparison ? fallbackComparison(left, right) : 0;
    };

    bool hasOrdering =
        std::ranges::any_of(items, [](const Item& item) { return item.orderings && !item.orderings->empty(); });
    // Without comparisons the given order is returned as it is, even when orderable items are
    // mixed with others.
    if (items.size() < 2 || !hasOrdering) {
        if (preComparison || fallbackComparison)
            std::ranges::stable_sort(sorted, [&](int left, int right) { return compare(left, right) < 0; });
        return sorted;
    }

    // The views borrow the strings behind the items' key pointers. As sorted still counts up from
    // 0 here, emplace keeps the first item of each key.
    std::unordered_map<std::u16string_view, int> byKey;
    for (int index : sorted)
        if (items[index].key && !items[index].key->empty()) byKey.emplace(*items[index].key, index);

    OrderingGraph graph(static_cast<int>(items.size()));
    for (const auto& [key, index] : byKey) {
        if (!items[index].orderings) continue;
        for (const Ordering& ordering : *items[index].orderings) {
            auto other = byKey.find(ordering.Key());
            if (other == byKey.end()) continue;
            if (ordering.Placement() == OrderPlacement::Before)
                graph.Add(index, other->second);
            else
                graph.Add(other->second, index);
        }
    }

    // The next one is free to go, or, when all wait for each other, the best of those that wait.
    auto goesBefore = [&](int left, int right) {
        bool isLeftFree = graph.WaitCount(left) == 0;
        if (isLeftFree != (graph.WaitCount(right) == 0)) return isLeftFree;
        if (int result = compare(left, right)) return result < 0;
        // Wait counts break a tie among waiting items only when there is no fallback comparison.
        // The index comes last, so no two items are equal.
        if (!fallbackComparison && graph.WaitCount(left) != graph.WaitCount(right))
            return graph.WaitCount(left) < graph.WaitCount(right);
        return left < right;
    };
    for (auto next = sorted.begin(); next != sorted.end(); ++next) {
        // Searched afresh each round because Remove changes the wait counts. With three orderable
        // items, no comparisons and item 0 after item 2, the rounds choose 1, then 2, then 0.
        auto chosen = std::min_element(next, sorted.end(), goesBefore);
        graph.Remove(*chosen);
        std::rotate(next, chosen, chosen + 1);
    }
    return sorted;
}

}  // namespace veltramond::text
