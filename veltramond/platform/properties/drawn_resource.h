#pragma once

#include "veltramond/platform/properties/property.h"

namespace veltramond::platform {

/// The base of what any number of elements may share and draw with: brushes, transforms, geometries. It keeps no list of its
/// users. Each change takes the next number, and before a frame a view paints those elements again that use something newer
/// than its last one.
class DrawnResource : public DependencyObject {
    CLASS(DrawnResource, DependencyObject)
public:
    using ChangeNumber = uint64_t;

    /// The last change here or, with an override, in a resource inside this one.
    virtual ChangeNumber LastChange() const { return lastChange; }
    /// The last change of any resource.
    static ChangeNumber LatestChange();

protected:
    DrawnResource() = default;

    /// For changes that are no change of a property.
    void Touch();
    void OnPropertyChanged(const PropertyChange& change) override;

private:
    ChangeNumber lastChange = 0;
};

}  // namespace veltramond::platform
