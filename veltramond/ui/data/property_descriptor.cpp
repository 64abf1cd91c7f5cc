/*
 * Reads, writes, resets and watches one property through the functions of its PropertyDescription.
 * The descriptor keeps only a reference to the description, which must outlive it, and is handed
 * the object with each call. Functions may be absent from a description, and each method then has
 * its own fallback.
 */
#include "veltramond/ui/data/property_descriptor.h"

#include "veltramond/base/log.h"
#include "veltramond/base/notify.h"

namespace veltramond::ui {

Value PropertyInfoPropertyDescriptor::GetValue(const Object& component) const {
    try {
        return propertyInfo.get(component);
    } catch (...) {
        base::Log(u"Reading " + Name(), std::current_exception());
        return nullptr;
    }
}

void PropertyInfoPropertyDescriptor::SetValue(Object& component, const Value& value) const {
    if (IsReadOnly()) throw base::InvalidOperationException(Name() + u" can only be read.");
    propertyInfo.set(component, value);
}

// Without a default there is nothing to differ from, and the answer is false. A getter that throws
// counts as null here, and that null is compared with the default.
bool PropertyInfoPropertyDescriptor::DiffersFromDefault(const Object& component) const {
    return propertyInfo.defaultValue && GetValue(component) != propertyInfo.defaultValue();
}

bool PropertyInfoPropertyDescriptor::ShouldSerializeValue(const Object& component) const {
    return propertyInfo.shouldSerialize ? propertyInfo.shouldSerialize(component) : DiffersFromDefault(component);
}

// The default decides before the reset function does: where both exist, only a value that differs
// can be reset. A reset function alone can run at any time.
bool PropertyInfoPropertyDescriptor::CanResetValue(const Object& component) const {
    if (IsReadOnly()) return false;
    return propertyInfo.defaultValue ? DiffersFromDefault(component) : propertyInfo.reset != nullptr;
}

// Unlike in CanResetValue, the reset function comes first. The default goes through SetValue,
// which throws when the property can only be read.
void PropertyInfoPropertyDescriptor::ResetValue(Object& component) const {
    if (propertyInfo.reset) {
        propertyInfo.reset(component);
    } else if (propertyInfo.defaultValue) {
        SetValue(component, propertyInfo.defaultValue());
    }
}

// The first way holds the component by reference, so the object must outlive the subscription. In
// the second, an empty name announces a change of the whole object and therefore reaches every
// handler.
Subscription PropertyInfoPropertyDescriptor::AddValueChanged(Object& component, ValueChangedHandler handler) const {
    if (propertyInfo.subscribe) return propertyInfo.subscribe(component, [&component, handler] { handler(component); });
    auto* notifier = base::As<base::INotifyPropertyChanged>(&component);
    if (!notifier) return {};
    return notifier->PropertyChanged().Subscribe([name = Name(), handler](Object& sender, const auto& arguments) {
        bool concernsAll = arguments.propertyName.empty();
        if (concernsAll || arguments.propertyName == name) handler(sender);
    });
}

}  // namespace veltramond::ui
