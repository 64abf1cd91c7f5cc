#pragma once

#include "veltramond/grids/names.h"

#include <functional>
#include <map>
#include <string>

namespace veltramond::platform {
class FrameworkElement;
}

namespace veltramond::grids {

class PropertyGridItem;

/// Something that a row does with the editor of its value, whatever control that is.
struct PropertyGridItemActionRequest {
    PropertyGridItem& container;
    platform::FrameworkElement& element;
    /// What somebody typed to begin, or nothing.
    std::u16string text = {};
};
/// Answers whether it was done.
using PropertyGridItemActionHandler = std::function<bool(const PropertyGridItemActionRequest&)>;

/// One handler for each class of controls. Programs with editors of their own add theirs.
class PropertyGridItemActionHandlerDictionary {
public:
    PropertyGridItemActionHandler& operator[](const Type& type) { return handlers[&type]; }
    /// Also that of a base class; null when there is none.
    const PropertyGridItemActionHandler* GetForType(const Type& type) const;

    static PropertyGridItemActionHandlerDictionary CreateForStartPropertyValueEdit();
    static PropertyGridItemActionHandlerDictionary CreateForCommitPropertyValueEdit();
    static PropertyGridItemActionHandlerDictionary CreateForCancelPropertyValueEdit();

private:
    std::map<const Type*, PropertyGridItemActionHandler> handlers;
};

}  // namespace veltramond::grids
