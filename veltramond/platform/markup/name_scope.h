#pragma once

#include "veltramond/platform/properties/dependency_object.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::platform {

class UIElement;

/// The objects of one template or page that have a name.
class NameScope {
public:
    void Add(std::u16string name, Ref<DependencyObject> object);
    /// Null when nothing has that name.
    Ref<DependencyObject> Find(std::u16string_view name) const;

private:
    friend class KnownNames;

    struct Entry {
        std::u16string name;
        Ref<DependencyObject> object;
    };
    std::vector<Entry> entries;
};

/// What the root of a page, or of an item, knows of the names below it. Keeps nothing alive.
class KnownNames : public Object {
    CLASS(KnownNames, Object)
public:
    static void Leave(DependencyObject& root, const NameScope& names);
    /// What the nearest item, the page or the control's template around an element calls so. Null for nothing.
    static Ref<DependencyObject> FindAround(UIElement& element, std::u16string_view name);

private:
    std::vector<std::pair<std::u16string, WeakRef<DependencyObject>>> entries;
};

}  // namespace veltramond::platform
