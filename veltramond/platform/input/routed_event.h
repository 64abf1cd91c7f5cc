#pragma once

#include "veltramond/platform/properties/property_metadata.h"

#include <functional>

namespace veltramond::platform {

class UIElement;

/// The arguments of an event that travels from one element up the tree. Whoever handles it ends the way. May be kept and
/// asked later.
class RoutedEventArgs : public Object {
    CLASS(RoutedEventArgs, Object)
public:
    explicit RoutedEventArgs(const Ref<UIElement>& originalSource = nullptr) : originalSource(originalSource) {}

    /// The element where the way began; null when it is gone.
    Ref<UIElement> OriginalSource() const { return originalSource.lock(); }
    bool Handled() const { return isHandled; }
    void SetHandled(bool value) { isHandled = value; }

private:
    WeakRef<UIElement> originalSource;
    bool isHandled = false;
};

/// What elements offer for such events: once the event is handled, the remaining listeners are skipped.
template <class Arguments>
class RoutedEvent {
public:
    using Function = std::function<void(UIElement& sender, Arguments& arguments)>;

    [[nodiscard]] Subscription Subscribe(Function function) {
        return event.Subscribe([function = std::move(function)](UIElement& sender, Arguments& arguments) {
            if (!arguments.Handled()) function(sender, arguments);
        });
    }
    void Raise(UIElement& sender, Arguments& arguments) const { event.Raise(sender, arguments); }

private:
    Event<UIElement&, Arguments&> event;
};

}  // namespace veltramond::platform
