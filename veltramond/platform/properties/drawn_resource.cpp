/*
 * Counts the changes of all resources in one sequence that starts at 1, so 0 marks a resource that
 * never changed.
 */
#include "veltramond/platform/properties/drawn_resource.h"

namespace veltramond::platform {

static DrawnResource::ChangeNumber latestChange = 0;

DrawnResource::ChangeNumber DrawnResource::LatestChange() {
    return latestChange;
}

void DrawnResource::Touch() {
    lastChange = ++latestChange;
}

void DrawnResource::OnPropertyChanged(const PropertyChange& change) {
    DependencyObject::OnPropertyChanged(change);
    Touch();
}

}  // namespace veltramond::platform
