/*
 * Keeps a stack of messages whose last entry is shown. Entry 0 takes reports without a group; one
 * that comes while a group is open is stored, and appears when StopGroup uncovers it.
 */
#include "app/core/services/status_service.h"

#include <utility>

namespace veltramond::app {

StatusService::StatusService() {
    ticked = timer.Tick().Subscribe([this](auto&, auto) { Show(std::nullopt); });
}

void StatusService::ReportStatus(std::u16string message, size_t group) {
    if (group >= groups.size()) return;
    // Asked before Show replaces currentMessage. Once the timer has cleared the message, the same
    // text counts as a change, not as a repetition.
    bool isRepeated = group + 1 == groups.size() && currentMessage == message;
    groups[group] = std::move(message);
    Show(groups.back());
    if (isRepeated) currentMessageRepeated.Raise(*this, nullptr);
}

size_t StatusService::StartGroup(std::u16string message) {
    groups.push_back(std::move(message));
    Show(groups.back());
    return groups.size() - 1;
}

void StatusService::StopGroup(size_t group, std::optional<std::u16string> lastMessage) {
    if (lastMessage) groups.front() = std::move(lastMessage);
    if (group == 0 || group >= groups.size()) return;
    groups.resize(group);
    Show(groups.back());
}

void StatusService::Show(std::optional<std::u16string> message) {
    timer.Stop();
    if (message) timer.Start();
    if (std::exchange(currentMessage, message) != message) currentMessageChanged.Raise(*this, nullptr);
}

}  // namespace veltramond::app
