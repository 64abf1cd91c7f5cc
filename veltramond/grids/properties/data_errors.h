#pragma once

#include "veltramond/base/event.h"
#include "veltramond/grids/names.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::grids {

/// An object that takes any value and then says what is wrong with it. A property grid shows that in the row.
class INotifyDataErrorInfo {
public:
    /// Tells the name of the property.
    using ErrorsChangedEvent = Event<Object&, const std::u16string&>;

    virtual ~INotifyDataErrorInfo() = default;
    /// Of one property; of the object as a whole for an empty name.
    virtual std::vector<std::u16string> GetErrors(std::u16string_view propertyName) const = 0;
    virtual ErrorsChangedEvent& ErrorsChanged() = 0;
};

}  // namespace veltramond::grids
