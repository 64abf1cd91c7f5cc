#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/object.h"

#include <exception>
#include <string>

namespace veltramond::platform {

class ResourceDictionary;

/// An error that nobody caught. Unless a listener handles it, it is logged; the program goes on either way.
class UnhandledExceptionEventArgs {
public:
    explicit UnhandledExceptionEventArgs(std::exception_ptr exception) : exception(std::move(exception)) {}

    const std::exception_ptr& Exception() const { return exception; }
    std::u16string Message() const;
    bool Handled() const { return isHandled; }
    void SetHandled(bool value) { isHandled = value; }

private:
    std::exception_ptr exception;
    bool isHandled = false;
};

/// What all windows of the program share.
class Application {
public:
    static Application& Current();

    /// Looked through after those of the elements.
    const base::Ref<ResourceDictionary>& Resources() const { return resources; }
    void SetResources(base::Ref<ResourceDictionary> value);

    base::Event<Application&, UnhandledExceptionEventArgs&>& UnhandledException() { return unhandledException; }
    /// Runs code on behalf of others: handlers, queued work, timers. A failure is reported, and everything goes on.
    template <class Function>
    void Guard(std::u16string_view where, const Function& function) {
        try {
            function();
        } catch (...) {
            OnUnhandledException(where, std::current_exception());
        }
    }

private:
    void OnUnhandledException(std::u16string_view where, std::exception_ptr exception);

    base::Ref<ResourceDictionary> resources;
    base::Event<Application&, UnhandledExceptionEventArgs&> unhandledException;
};

}  // namespace veltramond::platform
