#pragma once

#include "veltramond/base/event.h"

#include <cstddef>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace veltramond::text {

class TextDocument;
struct TextSnapshotChangedEventArgs;

/// Tells of the changes of a text, one after another. A handler may edit the text: those behind it then hear of the present
/// change before that edit is made, so that everybody follows the text step by step.
class TextChangedEvent {
public:
    using Function = std::function<void(TextDocument&, const TextSnapshotChangedEventArgs&)>;

    [[nodiscard]] base::Subscription Subscribe(Function function) { return Subscribe(0, std::move(function)); }
    /// Handlers with a lower order run first.
    [[nodiscard]] base::Subscription Subscribe(int order, Function function);

private:
    friend class TextDocument;
    struct Handler;

    /// One change on its way to the handlers.
    class Notice {
    public:
        Notice(const TextChangedEvent& event, TextDocument& document, const TextSnapshotChangedEventArgs& arguments);
        /// Tells whoever has not heard of the change yet, whatever one of them throws.
        void TellOthers();
        /// Throws what a handler has thrown first.
        void RethrowFailure() const;

    private:
        std::shared_ptr<const base::EventHandlers::List> handlers;
        TextDocument& document;
        const TextSnapshotChangedEventArgs& arguments;
        size_t toldCount = 0;
        std::exception_ptr failure;
    };

    std::shared_ptr<base::EventHandlers> handlers = std::make_shared<base::EventHandlers>();
};

}  // namespace veltramond::text
