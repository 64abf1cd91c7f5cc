#pragma once

#include "veltramond/text/model/range.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::text {

/// Ranges that belong together, maybe under a name.
class RangeCollection {
public:
    RangeCollection() = default;
    explicit RangeCollection(std::optional<std::u16string> key, std::vector<Range> ranges = {})
        : key(std::move(key)), ranges(std::move(ranges)) {}

    const std::optional<std::u16string>& Key() const { return key; }
    int32_t Count() const { return static_cast<int32_t>(ranges.size()); }
    /// An index outside the collection is an ArgumentOutOfRangeException.
    const Range& operator[](int32_t index) const;
    auto begin() const { return ranges.begin(); }
    auto end() const { return ranges.end(); }

private:
    std::optional<std::u16string> key;
    std::vector<Range> ranges;
};

}  // namespace veltramond::text
