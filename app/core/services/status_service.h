#pragma once

#include "veltramond/base/event.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::app {

/// Decides which short message the status bar shows. Each goes after four seconds. A long operation opens a group, whose
/// messages lie above all others until it is stopped.
class StatusService {
public:
    StatusService();

    const std::optional<std::u16string>& CurrentMessage() const { return currentMessage; }
    base::Event<StatusService&, std::nullptr_t>& CurrentMessageChanged() { return currentMessageChanged; }
    /// Somebody has reported what already stands there. Nobody can see that, but it can be heard.
    base::Event<StatusService&, std::nullptr_t>& CurrentMessageRepeated() { return currentMessageRepeated; }

    /// Without a group, or in the one that StartGroup made.
    void ReportStatus(std::u16string message, size_t group = 0);
    size_t StartGroup(std::u16string message);
    /// Also those that were started since. The last message stays as one without a group.
    void StopGroup(size_t group, std::optional<std::u16string> lastMessage = std::nullopt);

private:
    void Show(std::optional<std::u16string> message);

    std::vector<std::optional<std::u16string>> groups{std::nullopt};
    std::optional<std::u16string> currentMessage;
    platform::DispatcherTimer timer{std::chrono::seconds(4)};
    base::Subscription ticked;
    base::Event<StatusService&, std::nullptr_t> currentMessageChanged;
    base::Event<StatusService&, std::nullptr_t> currentMessageRepeated;
};

}  // namespace veltramond::app
