#include "veltramond/platform/markup/name_scope.h"

#include <algorithm>

namespace veltramond::platform {

void NameScope::Add(std::u16string name, Ref<DependencyObject> object) {
    entries.push_back({std::move(name), std::move(object)});
}

Ref<DependencyObject> NameScope::Find(std::u16string_view name) const {
    auto entry = std::ranges::find(entries, name, &Entry::name);
    return entry == entries.end() ? nullptr : entry->object;
}

}  // namespace veltramond::platform
