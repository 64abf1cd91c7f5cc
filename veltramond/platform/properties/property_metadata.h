#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/object.h"
#include "veltramond/base/value.h"

#include <atomic>
#include <functional>

namespace veltramond::platform {

using base::As;
using base::Event;
using base::Make;
using base::Object;
using base::Ref;
using base::Subscription;
using base::Type;
using base::Value;
using base::WeakRef;

class DependencyObject;
class DependencyProperty;

/// What a change of a property does to the element that carries it, beyond running its callback.
enum class Affects : uint8_t {
    Nothing = 0,
    /// The element is painted again.
    Render = 1,
    Arrange = 2,
    Measure = 4,
    /// The panel around it arranges or measures again: for attached properties such as a place in a grid.
    ParentArrange = 8,
    ParentMeasure = 16,
    /// Elements below that say nothing themselves take the value over.
    Descendants = 32,
    /// With Descendants: whoever says the default says nothing. What stands in something disabled is disabled.
    DescendantsAtDefault = 64,
};
constexpr Affects operator|(Affects left, Affects right) {
    return static_cast<Affects>(static_cast<uint8_t>(left) | static_cast<uint8_t>(right));
}
constexpr bool Has(Affects set, Affects any) {
    return (static_cast<uint8_t>(set) & static_cast<uint8_t>(any)) != 0;
}

/// One change of an effective value. Both values stay readable as long as the callback runs.
struct PropertyChange {
    const DependencyProperty& property;
    const Value& oldValue;
    const Value& newValue;
};

using PropertyChangedCallback = std::function<void(DependencyObject&, const PropertyChange&)>;

/// What a property means to its class: the default, what a change affects, and the one callback that runs on it.
class PropertyMetadata {
public:
    explicit PropertyMetadata(Value defaultValue, PropertyChangedCallback changed = nullptr,
                              Affects affects = Affects::Nothing);
    /// The default is made when it is first read, which lets it be an object of a class that is not ready yet.
    PropertyMetadata(Value (*makeDefault)(), PropertyChangedCallback changed, Affects affects);
    virtual ~PropertyMetadata() = default;

    /// Throws when the object must not have this value. Runs before the value is stored, so that the old one stays in place.
    virtual void Validate(const DependencyObject&, const Value&) const {}

    const Value& DefaultValue() const {
        if (!isDefaultMade.load(std::memory_order_acquire)) MakeDefault();
        return defaultValue;
    }
    const PropertyChangedCallback& Changed() const { return changed; }
    Affects Affected() const { return affects; }

private:
    void MakeDefault() const;

    mutable std::atomic<bool> isDefaultMade = true;
    mutable Value defaultValue;
    Value (*makeDefault)() = nullptr;
    PropertyChangedCallback changed;
    Affects affects;
};

}  // namespace veltramond::platform
