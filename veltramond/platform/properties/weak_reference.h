#pragma once

#include "veltramond/platform/properties/property_metadata.h"

namespace veltramond::platform {

/// A link as a piece of data: what shows it does not keep the target alive. Bindings go on through it: "Target.Title".
class WeakReference : public Object {
    CLASS(WeakReference, Object)
public:
    explicit WeakReference(const Ref<Object>& target) : target(target) {}

    /// Null once it is gone.
    Ref<Object> Target() const { return target.lock(); }

private:
    WeakRef<Object> target;
};

}  // namespace veltramond::platform
