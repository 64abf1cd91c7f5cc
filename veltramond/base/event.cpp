#include "veltramond/base/event.h"

#include <algorithm>

namespace veltramond::base {

void EventHandlers::Add(std::shared_ptr<Handler> handler) {
    std::lock_guard guard(lock);
    auto next = handlers ? std::make_shared<List>(*handlers) : std::make_shared<List>();
    auto place = std::upper_bound(next->begin(), next->end(), handler->order,
                                  [](int order, const auto& other) { return order < other->order; });
    next->insert(place, std::move(handler));
    handlers = std::move(next);
}

void EventHandlers::Remove(const std::shared_ptr<Handler>& handler) {
    std::lock_guard guard(lock);
    if (!handlers) return;
    auto next = std::make_shared<List>(*handlers);
    std::erase(*next, handler);
    if (next->empty()) next.reset();
    handlers = std::move(next);
}

std::shared_ptr<const EventHandlers::List> EventHandlers::Current() const {
    std::lock_guard guard(lock);
    return handlers;
}

Subscription& Subscription::operator=(Subscription&& other) noexcept {
    if (this != &other) {
        End();
        event = std::move(other.event);
        handler = std::move(other.handler);
    }
    return *this;
}

void Subscription::End() {
    // The members are emptied first: the handler's captures may own this very subscription.
    auto ending = std::exchange(handler, nullptr);
    if (!ending) return;
    if (auto source = std::exchange(event, {}).lock()) source->Remove(ending);
    std::lock_guard waitForRunningCall(ending->running);
    ending->ended = true;
}

}  // namespace veltramond::base
