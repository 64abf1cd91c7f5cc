#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/base/guid.h"
#include "veltramond/docking/layout/hierarchy.h"

namespace veltramond::docking {

/// A moment later than all that were asked for before, also when somebody sets the clock back. For what is ordered by its
/// last use.
base::DateTime NextMoment();

/// The place that a window left in a container. When the window comes back without a target, it goes to the latest one.
class DockingWindowBreadcrumb : public Object, public virtual IHierarchyNode {
    CLASS(DockingWindowBreadcrumb, Object)
public:
    DockingWindowBreadcrumb() : creationDateTime(NextMoment()) {}
    explicit DockingWindowBreadcrumb(const DockingWindow& window);
    /// The copy is newer.
    DockingWindowBreadcrumb(const DockingWindowBreadcrumb& other);

    /// Of the window.
    const base::Guid& UniqueId() const { return uniqueId; }
    void SetUniqueId(const base::Guid& value) { uniqueId = value; }
    base::DateTime CreationDateTime() const { return creationDateTime; }
    void SetCreationDateTime(base::DateTime value) { creationDateTime = value; }
    /// What the window gets when it comes back.
    Size ContainerDockedSize() const { return containerDockedSize; }
    void SetContainerDockedSize(Size value) { containerDockedSize = value; }

    std::vector<Ref<IHierarchyNode>> ChildNodes() const override { return {}; }

private:
    base::Guid uniqueId;
    base::DateTime creationDateTime;
    Size containerDockedSize = DefaultDockedSize;
};

}  // namespace veltramond::docking
