#pragma once

#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

#include <functional>
#include <vector>

namespace veltramond::ui {

using ValidateValueCallback = std::function<bool(const Value&)>;
/// Gets the value that somebody set, and answers the one to use.
using CoerceValueCallback = std::function<Value(platform::DependencyObject&, const Value& baseValue)>;

/// What a property means to its class when its values must obey rules. A value that is not valid is an ArgumentException,
/// and never stored. One that is only out of bounds is stored, corrected at once, and announced once: from the value that
/// was set to the one in force.
class FrameworkPropertyMetadata : public platform::PropertyMetadata {
public:
    struct Callbacks {
        platform::PropertyChangedCallback changed;
        CoerceValueCallback coerce;
        ValidateValueCallback validate;
    };
    FrameworkPropertyMetadata(Value (*makeDefault)(), platform::Affects affects, Callbacks callbacks);

    void Validate(const platform::DependencyObject& object, const Value& value) const override;

private:
    void OnChanged(platform::DependencyObject& object, const platform::PropertyChange& change) const;

    Callbacks callbacks;
    mutable std::vector<const platform::DependencyObject*> corrected;  // whose corrected value is on its way
};

/// Stands in a property's row where others name the function that runs on a change:
///
///     DEFINE_PROPERTY(Gauge, Level, 0.0, Affects::Arrange,
///                     PropertyRules{.validate = &ValidationHelper::ValidateDoubleIsPercentage,
///                                   .coerce = &Gauge::CoerceLevel,
///                                   .changed = &Gauge::OnLevelChanged})
///
/// The function that coerces is a member that takes and answers a value of the property's type.
template <class Coerce = std::nullptr_t, class Changed = std::nullptr_t>
struct PropertyRules {
    bool (*validate)(const Value&) = nullptr;
    Coerce coerce = {};
    Changed changed = {};

    template <class Target, class Result>
    Ref<const platform::PropertyMetadata> MakeMetadata(Value (*makeDefault)(), platform::Affects affects) const {
        FrameworkPropertyMetadata::Callbacks callbacks{
            .changed = platform::MakeChangedCallback<Target, Result>(changed),
            .validate = validate,
        };
        if constexpr (!std::is_null_pointer_v<Coerce>) {
            callbacks.coerce = [coerce = coerce](platform::DependencyObject& object, const Value& baseValue) {
                return Value(std::invoke(coerce, platform::CastTarget<Target>(object), baseValue.As<Result>()));
            };
        }
        return std::make_shared<const FrameworkPropertyMetadata>(makeDefault, affects, std::move(callbacks));
    }
};

}  // namespace veltramond::ui
