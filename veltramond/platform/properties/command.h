#pragma once

#include "veltramond/platform/properties/property_metadata.h"

namespace veltramond::platform {

/// Something that the user can do. Buttons and menu items follow whether it can be done now.
class ICommand {
    INTERFACE(ICommand)
public:
    using ChangedEvent = Event<Object&, std::nullptr_t>;

    virtual ~ICommand() = default;
    virtual bool CanExecute(const Value& parameter) const = 0;
    virtual void Execute(const Value& parameter) = 0;
    virtual ChangedEvent& CanExecuteChanged() = 0;
};

}  // namespace veltramond::platform
