/*
 * Applies the rules of a property: Validate refuses a value with an exception, and OnChanged
 * coerces one that has been set before the class hears of it. A correction goes through
 * ChangeValue, which leads back into OnChanged; the list of marked objects tells this second pass
 * from the first.
 */
#include "veltramond/ui/data/framework_property_metadata.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/string_resources.h"

namespace veltramond::ui {

using platform::DependencyObject;

FrameworkPropertyMetadata::FrameworkPropertyMetadata(Value (*makeDefault)(), platform::Affects affects, Callbacks callbacks)
    : PropertyMetadata(
          makeDefault,
          [this](DependencyObject& object, const platform::PropertyChange& change) { OnChanged(object, change); }, affects),
      callbacks(std::move(callbacks)) {}

void FrameworkPropertyMetadata::Validate(const DependencyObject& object, const Value& value) const {
    if (!callbacks.validate || callbacks.validate(value)) return;
    auto text = base::FormatValue(value, u"", base::Culture::Current());
    throw base::ArgumentException(u"value", SR::GetString(SRName::ExInvalidPropertyValue, {text, object.GetType().Name()}));
}

void FrameworkPropertyMetadata::OnChanged(DependencyObject& object, const platform::PropertyChange& change) const {
    // With a limit of 1, setting 3 marks the object and changes the value to 1. The nested call
    // finds the mark, skips the coercion and announces.
    bool isCorrected = std::erase(corrected, &object) > 0;
    if (callbacks.coerce && !isCorrected) {
        Value value = callbacks.coerce(object, change.newValue);
        if (value != change.newValue) {
            // The change that this causes takes the mark away. Where an animation hides it, there is none.
            corrected.push_back(&object);
            // Takes away a mark that no nested call has used, also when ChangeValue throws. Left
            // in the list, it would let the object's next value pass uncoerced.
            struct Mark {
                std::vector<const DependencyObject*>& marks;
                const DependencyObject* object;
                ~Mark() { std::erase(marks, object); }
            } mark{corrected, &object};
            return object.ChangeValue(change.property, std::move(value));
        }
    }
    if (callbacks.changed) callbacks.changed(object, change);
}

}  // namespace veltramond::ui
