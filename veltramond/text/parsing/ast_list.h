#pragma once

#include "veltramond/base/arena.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <type_traits>

namespace veltramond::text::parsing {

/// What a node of a syntax tree has several of: child nodes, mostly. The items lie in the arena of the tree and end with it,
/// so a list costs its place and nothing else.
template <class T>
class AstList {
    static_assert(std::is_trivially_destructible_v<T>, "Nobody visits the items when the tree ends.");

public:
    using value_type = T;
    using const_iterator = const T*;

    AstList() = default;
    /// Two nodes never share their items.
    AstList(const AstList&) = delete;
    AstList& operator=(const AstList&) = delete;

    bool empty() const { return count == 0; }
    size_t size() const { return size_t(count); }
    const T* begin() const { return items; }
    const T* end() const { return items + count; }
    const T& operator[](size_t index) const { return items[index]; }
    const T& front() const { return items[0]; }
    const T& back() const { return items[count - 1]; }

    void Add(base::Arena& arena, T item) {
        if (count == capacity) Grow(arena);
        items[count++] = item;
    }

private:
    void Grow(base::Arena& arena) {
        // Items mostly come one right after the other, and then the list grows where it stands.
        if (items && arena.Extend(items + capacity, sizeof(T))) {
            ++capacity;
            return;
        }
        int32_t grown = capacity == 0 ? 1 : capacity * 2;
        auto* place = static_cast<T*>(arena.Allocate(size_t(grown) * sizeof(T), alignof(T)));
        std::copy(items, items + count, place);
        items = place;
        capacity = grown;
    }

    T* items = nullptr;
    int32_t count = 0;
    int32_t capacity = 0;
};

}  // namespace veltramond::text::parsing
