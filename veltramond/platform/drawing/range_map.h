#pragma once

#include <algorithm>
#include <vector>

namespace veltramond::platform {

/// A value for every position of a text, kept as one entry for each run of equal positions.
template <class T>
class RangeMap {
public:
    struct Entry {
        int start;
        T value;
    };

    explicit RangeMap(T value) : entries{{0, std::move(value)}} {}

    /// Changes the value of each run inside the range.
    template <class Change>
    void Update(int start, int end, const Change& change) {
        if (start >= end) return;
        size_t first = Split(start);
        size_t last = Split(end);
        for (size_t i = first; i < last; ++i) change(entries[i].value);
    }
    void Set(int start, int end, const T& value) {
        if (start >= end) return;
        size_t first = Split(start);
        size_t last = Split(end);
        entries[first].value = value;
        entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(first) + 1,
                      entries.begin() + static_cast<std::ptrdiff_t>(last));
    }

    const T& At(int position) const { return entries[Find(position)].value; }
    /// Where the run that holds the position ends, but no further than the limit.
    int RunEnd(int position, int limit) const {
        size_t next = Find(position) + 1;
        return next < entries.size() ? std::min(entries[next].start, limit) : limit;
    }

private:
    size_t Find(int position) const {
        auto next = std::upper_bound(entries.begin(), entries.end(), position,
                                     [](int value, const Entry& entry) { return value < entry.start; });
        return static_cast<size_t>(next - entries.begin()) - 1;
    }
    /// The entry that starts at the position; makes one where none does.
    size_t Split(int position) {
        size_t holder = Find(position);
        if (entries[holder].start == position) return holder;
        entries.insert(entries.begin() + static_cast<std::ptrdiff_t>(holder) + 1, Entry{position, entries[holder].value});
        return holder + 1;
    }

    std::vector<Entry> entries;
};

}  // namespace veltramond::platform
