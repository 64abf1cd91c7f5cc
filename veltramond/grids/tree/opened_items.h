#pragma once

#include "veltramond/base/value.h"
#include "veltramond/grids/names.h"

#include <unordered_map>
#include <utility>

namespace veltramond::grids {

/// In how many places of a tree each item has been opened up. The ways through items that know each other are almost without
/// number: past this limit of repetitions, only those open by themselves that are open nowhere yet.
class OpenedItems {
public:
    static constexpr int RepetitionLimit = 1000;
    using Entry = std::pair<const size_t, int>*;

    bool HasRoomFor(const Value& item) const { return repetitions < RepetitionLimit || !places.contains(item.Hash()); }
    Entry Add(const Value& item) {
        auto& entry = *places.try_emplace(item.Hash()).first;
        if (entry.second++ > 0) ++repetitions;
        return &entry;
    }
    void Remove(Entry entry) {
        if (--entry->second > 0) {
            --repetitions;
        } else {
            places.erase(places.find(entry->first));
        }
    }

private:
    std::unordered_map<size_t, int> places;  // by hashes, which keep nothing alive
    int repetitions = 0;
};

}  // namespace veltramond::grids
