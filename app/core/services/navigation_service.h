#pragma once

#include "veltramond/base/event.h"
#include "veltramond/ui/input/delegate_command.h"

#include <string>
#include <string_view>

namespace veltramond::app {

class AnalyticsService;

/// The ways out of the editor's page: to the help, and to the web.
///
///     application.Navigation().DocumentViewerPage->Execute(u"Documentation.html#search");
class NavigationService {
public:
    using Command = base::Ref<ui::DelegateCommand>;
    static constexpr std::u16string_view StartDocument = u"Documentation.html";

    explicit NavigationService(AnalyticsService& analytics);

    /// With an address of the web, which opens in the user's browser.
    const Command BrowserUri;
    /// With a help document and perhaps a place in it, after "#"; without one, the help begins at its start.
    const Command DocumentViewerPage;

    /// Answers whether there was a program for the address.
    bool NavigateToUri(std::u16string_view uri);

    /// Somebody wants to read a help document. Whoever has the windows shows it.
    base::Event<NavigationService&, const std::u16string&>& DocumentRequested() { return documentRequested; }

private:
    AnalyticsService& analytics;
    base::Event<NavigationService&, const std::u16string&> documentRequested;
};

}  // namespace veltramond::app
