#include "veltramond/base/event.h"

#include <algorithm>

namespace veltramond::base {

/// The list, to be changed: a copy while somebody goes through it. Called under the lock, so that nobody begins meanwhile.
static EventHandlers::List& Writable(std::shared_ptr<const EventHandlers::List>& handlers) {
    auto another = handlers;
    bool isRead = another.use_count() > 2;
    // Counting down is what makes this thread see that former readers have come to their end.
    another.reset();
    if (!handlers || isRead) {
        handlers = std::make_shared<EventHandlers::List>(handlers ? *handlers : EventHandlers::List());
    }
    return const_cast<EventHandlers::List&>(*handlers);
}

void EventHandlers::Add(std::shared_ptr<Handler> handler) {
    std::lock_guard guard(lock);
    List& list = Writable(handlers);
    auto place = std::upper_bound(list.begin(), list.end(), handler->order,
                                  [](int order, const auto& other) { return order < other->order; });
    list.insert(place, std::move(handler));
}

void EventHandlers::Remove(const std::shared_ptr<Handler>& handler) {
    std::lock_guard guard(lock);
    if (!handlers) return;
    List& list = Writable(handlers);
    std::erase(list, handler);
    if (list.empty()) handlers.reset();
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
