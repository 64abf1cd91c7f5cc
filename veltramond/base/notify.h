#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/object.h"
#include "veltramond/base/type.h"

#include <string>

namespace veltramond::base {

struct PropertyChangedEventArgs {
    /// Empty when every property may have changed.
    std::u16string propertyName;
};

/// An object that tells when one of its described properties changes, so that bindings follow.
class INotifyPropertyChanged {
public:
    using Event = base::Event<Object&, const PropertyChangedEventArgs&>;

    virtual ~INotifyPropertyChanged() = default;
    virtual Event& PropertyChanged() = 0;
};

/// The usual way to be one: derive from it, and call OnPropertyChanged after each change.
class ObservableObject : public Object, public INotifyPropertyChanged {
    CLASS(ObservableObject, Object)
public:
    Event& PropertyChanged() override { return propertyChanged; }

protected:
    virtual void OnPropertyChanged(std::u16string_view name) {
        propertyChanged.RaiseToAll(*this, PropertyChangedEventArgs{std::u16string(name)});
    }

    /// Stores a new value and tells of it; answers whether it was another one.
    template <class T>
    bool SetProperty(T& field, T value, std::u16string_view name) {
        if (field == value) return false;
        field = std::move(value);
        OnPropertyChanged(name);
        return true;
    }

private:
    Event propertyChanged;
};

}  // namespace veltramond::base
