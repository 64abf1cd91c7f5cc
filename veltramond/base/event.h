#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace veltramond::base {

/// The part of events that does not depend on their arguments: an ordered list, copied on write.
class EventHandlers {
public:
    /// One subscribed function. Its lock is held while it runs, so that ending the subscription from another
    /// thread waits for the running call.
    struct Handler {
        virtual ~Handler() = default;
        std::recursive_mutex running;
        std::atomic<bool> ended = false;
        int order = 0;
    };
    using List = std::vector<std::shared_ptr<Handler>>;

    void Add(std::shared_ptr<Handler> handler);
    void Remove(const std::shared_ptr<Handler>& handler);
    std::shared_ptr<const List> Current() const;

private:
    mutable std::mutex lock;
    std::shared_ptr<const List> handlers;
};

/// The listener's side of a subscription: keep it as a member, and it ends with you. Never end one under a lock
/// that its handler may take.
class Subscription {
public:
    Subscription() = default;
    Subscription(std::weak_ptr<EventHandlers> event, std::shared_ptr<EventHandlers::Handler> handler)
        : event(std::move(event)), handler(std::move(handler)) {}
    Subscription(Subscription&& other) noexcept = default;
    Subscription& operator=(Subscription&& other) noexcept;
    ~Subscription() { End(); }

    void End();
    bool IsActive() const { return handler != nullptr; }

private:
    std::weak_ptr<EventHandlers> event;
    std::shared_ptr<EventHandlers::Handler> handler;
};

/// The arguments of an event that only says that something happened.
struct EventArgs {};

/// Something that others can listen to: `Event<TextDocument&, const TextChangedEventArgs&>`. Handlers run in order of
/// subscription; one that is added during a raise waits for the next, one that ended meanwhile is skipped. Adding and
/// ending are allowed from any thread.
template <class Sender, class Arguments>
class Event {
public:
    using Function = std::function<void(Sender, Arguments)>;

    Event() = default;
    ~Event() { delete handlers.load(std::memory_order_acquire); }
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    [[nodiscard]] Subscription Subscribe(Function function) { return Subscribe(0, std::move(function)); }

    /// Handlers with a lower order run first.
    [[nodiscard]] Subscription Subscribe(int order, Function function) {
        auto handler = std::make_shared<TypedHandler>(std::move(function));
        handler->order = order;
        const auto& target = Handlers();
        target->Add(handler);
        return {target, handler};
    }

    /// An exception stops the rest and reaches the raiser.
    void Raise(Sender sender, Arguments arguments) const {
        ForEach([&](const Function& function) { function(sender, arguments); });
    }

    /// Every handler runs, whatever the others throw; the first exception is thrown on at the end.
    void RaiseToAll(Sender sender, Arguments arguments) const {
        std::exception_ptr first;
        ForEach([&](const Function& function) {
            try {
                function(sender, arguments);
            } catch (...) {
                if (!first) first = std::current_exception();
            }
        });
        if (first) std::rethrow_exception(first);
    }

    bool HasHandlers() const {
        auto* target = handlers.load(std::memory_order_acquire);
        return target && (*target)->Current();
    }
    int HandlerCount() const {
        auto* target = handlers.load(std::memory_order_acquire);
        auto current = target ? (*target)->Current() : nullptr;
        return current ? static_cast<int>(current->size()) : 0;
    }

private:
    struct TypedHandler : EventHandlers::Handler {
        explicit TypedHandler(Function function) : function(std::move(function)) {}
        Function function;
    };

    template <class Call>
    void ForEach(const Call& call) const {
        auto* target = handlers.load(std::memory_order_acquire);
        if (!target) return;
        auto current = (*target)->Current();
        if (!current) return;
        for (const auto& handler : *current) {
            std::lock_guard running(handler->running);
            if (!handler->ended) call(static_cast<const TypedHandler&>(*handler).function);
        }
    }

    const std::shared_ptr<EventHandlers>& Handlers() {
        auto* target = handlers.load(std::memory_order_acquire);
        if (target) return *target;
        auto made = std::make_unique<std::shared_ptr<EventHandlers>>(std::make_shared<EventHandlers>());
        return handlers.compare_exchange_strong(target, made.get()) ? *made.release() : *target;
    }

    // Made by the first subscription, since most events never have one: until then an event is one pointer.
    std::atomic<std::shared_ptr<EventHandlers>*> handlers = nullptr;
};

}  // namespace veltramond::base
