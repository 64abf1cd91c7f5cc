#pragma once

#include <cstdint>
#include <variant>
#include <vector>

namespace veltramond::text {

/// A list of fixed length that spends two bytes on each number for as long as all of them are small.
class IntegerList {
public:
    /// All numbers are 0 at first, and there are never fewer than 50. A negative capacity is an ArgumentOutOfRangeException.
    explicit IntegerList(int32_t capacity);

    int32_t Count() const;
    // An index outside the list is an IndexOutOfRangeException.
    int32_t operator[](int32_t index) const;
    void Set(int32_t index, int32_t value);

private:
    void CheckIndex(int32_t index) const;

    std::variant<std::vector<int16_t>, std::vector<int32_t>> numbers;
};

}  // namespace veltramond::text
