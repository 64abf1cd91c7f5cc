/*
 * Registers handlers for text changes and brings one change to each of them in turn. A Notice
 * takes the handler list when it is made and remembers how far it has got, so TellOthers can be
 * called again while a handler is still running.
 */
#include "veltramond/text/model/text_changed_event.h"

#include <mutex>

namespace veltramond::text {

struct TextChangedEvent::Handler : base::EventHandlers::Handler {
    explicit Handler(Function function) : function(std::move(function)) {}
    Function function;
};

base::Subscription TextChangedEvent::Subscribe(int order, Function function) {
    auto handler = std::make_shared<Handler>(std::move(function));
    handler->order = order;
    handlers->Add(handler);
    return {handlers, handler};
}

TextChangedEvent::Notice::Notice(const TextChangedEvent& event, TextDocument& document,
                                 const TextSnapshotChangedEventArgs& arguments)
    : handlers(event.handlers->Current()), document(document), arguments(arguments) {}

void TextChangedEvent::Notice::TellOthers() {
    while (handlers && toldCount < handlers->size()) {
        // The count goes up before the call, so a nested TellOthers goes on with the next handler.
        const auto& handler = (*handlers)[toldCount++];
        std::lock_guard running(handler->running);
        if (handler->ended) continue;
        try {
            static_cast<const Handler&>(*handler).function(document, arguments);
        } catch (...) {
            // Only the first failure is kept, and the loop goes on; RethrowFailure throws it
            // later.
            if (!failure) failure = std::current_exception();
        }
    }
}

void TextChangedEvent::Notice::RethrowFailure() const {
    if (failure) std::rethrow_exception(failure);
}

}  // namespace veltramond::text
