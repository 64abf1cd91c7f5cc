/*
 * Keeps the items in one vector with a gap of spare slots among them: items before the gap lie at
 * their own index, the others `room` slots further on. Insert and Remove first bring the gap to
 * the place of the change, then fill it from the front or widen it at the back. The cost is thus
 * the distance from the last change, not the length of the list.
 */
#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <vector>

namespace veltramond::base {

/// A long list that is changed at one place after the other: its spare room lies where the last change was, so that another
/// one there moves nothing.
template <class T>
class GapList {
public:
    class Iterator {
    public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;

        Iterator() = default;
        Iterator(const GapList& list, int index) : list(&list), index(index) {}
        const T& operator*() const { return (*list)[index]; }
        Iterator& operator++() {
            ++index;
            return *this;
        }
        Iterator operator++(int) { return {*list, index++}; }
        // Compares places only, so both iterators must belong to the same list.
        bool operator==(const Iterator& other) const { return index == other.index; }
        difference_type operator-(const Iterator& other) const { return index - other.index; }

    private:
        const GapList* list = nullptr;
        int index = 0;
    };

    GapList() = default;
    explicit GapList(std::vector<T> items) : slots(std::move(items)) {}

    int Count() const { return static_cast<int>(slots.size()) - room; }
    const T& operator[](int index) const { return slots[SlotOf(index)]; }
    T& operator[](int index) { return slots[SlotOf(index)]; }
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, Count()}; }

    void Insert(int index, const std::vector<T>& items) {
        int count = static_cast<int>(items.size());
        if (count > room) {
            // Room grows with the list, so that long ones seldom need it: one item put into a full
            // list of 800 adds 1 + 100 + 16 slots, and 116 stay spare.
            int more = count + Count() / 8 + 16;
            slots.insert(slots.begin() + gap, more, T());
            room += more;
        }
        MoveGap(index);
        std::ranges::copy(items, slots.begin() + gap);
        gap += count;
        room -= count;
    }
    void Remove(int index, int count) {
        MoveGap(index);
        auto first = slots.begin() + gap + room;
        // The slots stay in the vector, so empty values are put there to let go of what the
        // removed items held. `index + count` must not exceed Count().
        std::fill(first, first + count, T());
        room += count;
    }

private:
    // With the gap at 4 and 3 spare slots, item 3 is in slot 3 and item 4 in slot 7.
    size_t SlotOf(int index) const { return static_cast<size_t>(index < gap ? index : index + room); }
    void MoveGap(int index) {
        auto start = slots.begin();
        if (index < gap) std::move_backward(start + index, start + gap, start + gap + room);
        if (index > gap && room > 0) std::move(start + gap + room, start + index + room, start + gap);
        gap = index;
    }

    std::vector<T> slots;
    int gap = 0;  // where the spare slots begin, and how many there are
    int room = 0;
};

}  // namespace veltramond::base
