#pragma once

#include "veltramond/base/arena.h"

#include <algorithm>
#include <cstddef>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace veltramond::languages::dotnet {

/// The order of all names: without case first, so that C# and VB search the same lists.
int CompareWithoutCase(std::u16string_view left, std::u16string_view right);
bool ComesBefore(std::u16string_view left, std::u16string_view right);
inline bool ComesBeforeWithoutCase(std::u16string_view left, std::u16string_view right) {
    return CompareWithoutCase(left, right) < 0;
}

/// A copy of the items that lives as long as the arena.
template <class T>
std::span<const T> KeepIn(base::Arena& arena, const std::vector<T>& items) {
    if (items.empty()) return {};
    auto* place = static_cast<T*>(arena.Allocate(items.size() * sizeof(T), alignof(T)));
    std::uninitialized_copy(items.begin(), items.end(), place);
    return {place, items.size()};
}

template <class T>
std::vector<const T*>& SortByName(std::vector<const T*>& definitions) {
    std::ranges::stable_sort(definitions, ComesBefore, [](const T* item) { return item->name; });
    return definitions;
}

/// Definitions by their names. Those of the same name, such as overloads, stand in the order of their declaration. The items
/// belong to an arena, and the list is only a view of them.
template <class T>
class DefinitionList {
public:
    using value_type = const T*;
    using Items = std::span<const T* const>;

    DefinitionList() = default;
    DefinitionList(base::Arena& arena, std::vector<const T*> definitions) : items(KeepIn(arena, SortByName(definitions))) {}
    /// For definitions that somebody else keeps. Puts them in order.
    explicit DefinitionList(std::vector<const T*>& definitions) : items(SortByName(definitions)) {}

    bool empty() const { return items.empty(); }
    size_t size() const { return items.size(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    const T* operator[](size_t index) const { return items[index]; }

    /// All of that name.
    Items Find(std::u16string_view name, bool isCaseSensitive) const {
        auto nameOf = [](const T* item) { return item->name; };
        auto found = std::ranges::equal_range(items, name, isCaseSensitive ? ComesBefore : ComesBeforeWithoutCase, nameOf);
        return {found.begin(), found.end()};
    }
    /// The first of them, or null.
    const T* FindFirst(std::u16string_view name, bool isCaseSensitive) const {
        Items found = Find(name, isCaseSensitive);
        return found.empty() ? nullptr : found.front();
    }

private:
    Items items;
};

}  // namespace veltramond::languages::dotnet
