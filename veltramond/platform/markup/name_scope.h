#pragma once

#include "veltramond/platform/properties/dependency_object.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::platform {

/// The objects of one template or page that have a name.
class NameScope {
public:
    void Add(std::u16string name, Ref<DependencyObject> object);
    /// Null when nothing has that name.
    Ref<DependencyObject> Find(std::u16string_view name) const;

private:
    struct Entry {
        std::u16string name;
        Ref<DependencyObject> object;
    };
    std::vector<Entry> entries;
};

}  // namespace veltramond::platform
