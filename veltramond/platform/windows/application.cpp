/*
 * Holds the resources that all windows share and receives the errors that Guard catches; a
 * listener may handle one, and otherwise it is logged.
 */
#include "veltramond/platform/windows/application.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/log.h"
#include "veltramond/platform/markup/theme.h"

namespace veltramond::platform {

std::u16string UnhandledExceptionEventArgs::Message() const {
    return base::DescribeException(exception);
}

Application& Application::Current() {
    static Application application;
    return application;
}

void Application::SetResources(base::Ref<ResourceDictionary> value) {
    resources = std::move(value);
    // Comes after the assignment, so that the theme finds the new resources in place.
    Theme::OnApplicationResourcesChanged();
}

void Application::OnUnhandledException(std::u16string_view where, std::exception_ptr exception) {
    UnhandledExceptionEventArgs arguments(exception);
    unhandledException.Raise(*this, arguments);
    if (!arguments.Handled()) base::Log(where, exception);
}

}  // namespace veltramond::platform
