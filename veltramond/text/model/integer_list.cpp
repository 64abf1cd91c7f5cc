/*
 * Stores numbers in 16 bits each until Set meets one that needs more, then copies the whole list
 * to 32 bits and stays there.
 */
#include "veltramond/text/model/integer_list.h"

#include "veltramond/base/errors.h"

#include <algorithm>
#include <utility>

namespace veltramond::text {

IntegerList::IntegerList(int32_t capacity) {
    constexpr int32_t MinimumLength = 50;
    // Has to come before the maximum is taken, which would quietly turn -1 into 50.
    if (capacity < 0) throw base::ArgumentOutOfRangeException(u"capacity");
    numbers = std::vector<int16_t>(std::max(MinimumLength, capacity));
}

int32_t IntegerList::Count() const {
    return std::visit([](const auto& list) { return static_cast<int32_t>(list.size()); }, numbers);
}

void IntegerList::CheckIndex(int32_t index) const {
    if (index < 0 || index >= Count()) throw base::IndexOutOfRangeException(u"The index lies outside the list.");
}

int32_t IntegerList::operator[](int32_t index) const {
    CheckIndex(index);
    return std::visit([index](const auto& list) { return int32_t(list[index]); }, numbers);
}

void IntegerList::Set(int32_t index, int32_t value) {
    CheckIndex(index);
    if (auto* small = std::get_if<std::vector<int16_t>>(&numbers)) {
        if (std::in_range<int16_t>(value)) {
            (*small)[index] = static_cast<int16_t>(value);
            return;
        }
        // A value such as 40000 exceeds 32767. The copy is complete before the old vector goes,
        // but small dangles afterwards, so the write below gets the list anew.
        numbers = std::vector<int32_t>(small->begin(), small->end());
    }
    std::get<std::vector<int32_t>>(numbers)[index] = value;
}

}  // namespace veltramond::text
