/*
 * Offers two commands that take their target from the parameter: one hands an address to the
 * platform's launcher, the other raises an event that names a help document.
 */
#include "app/core/services/navigation_service.h"

#include "app/core/services/analytics_service.h"
#include "veltramond/platform/native/launcher.h"

namespace veltramond::app {

// A parameter that holds no text counts as empty: BrowserUri then does nothing, and
// DocumentViewerPage falls back to StartDocument.
static std::u16string TextOf(const base::Value& parameter) {
    const auto* text = parameter.TryGet<std::u16string>();
    return text ? *text : u"";
}

NavigationService::NavigationService(AnalyticsService& analytics)
    : BrowserUri(base::Make<ui::DelegateCommand>([this](const base::Value& parameter) {
          if (auto uri = TextOf(parameter); !uri.empty()) NavigateToUri(uri);
      })),
      DocumentViewerPage(base::Make<ui::DelegateCommand>([this](const base::Value& parameter) {
          auto document = TextOf(parameter);
          documentRequested.Raise(*this, document.empty() ? std::u16string(StartDocument) : document);
      })),
      analytics(analytics) {}

bool NavigationService::NavigateToUri(std::u16string_view uri) {
    // Comes before the launch, so an address that no program opens is reported too.
    analytics.NotifyUriVisited(uri);
    return platform::Launcher::LaunchUri(uri);
}

}  // namespace veltramond::app
