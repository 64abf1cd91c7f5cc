/*
 * Hands out moments that always rise and stamps breadcrumbs with them, so that of two breadcrumbs
 * the one made later can be told.
 */
#include "veltramond/docking/layout/breadcrumb.h"

#include "veltramond/base/clock.h"
#include "veltramond/docking/windows/docking_window.h"

#include <algorithm>

namespace veltramond::docking {

base::DateTime NextMoment() {
    static const base::DateTime epoch(1970, 1, 1, {}, base::DateTimeKind::Utc);
    static base::DateTime last = epoch;
    auto sinceEpoch = std::chrono::duration_cast<base::TimeSpan>(base::Clock::Current().UtcNow().time_since_epoch());
    // If the clock shows the same time or an earlier one, the last moment plus one unit is taken.
    last = std::max(epoch.Add(sinceEpoch), last.Add(base::TimeSpan(1)));
    return last;
}

DockingWindowBreadcrumb::DockingWindowBreadcrumb(const DockingWindow& window) : DockingWindowBreadcrumb() {
    uniqueId = window.UniqueId();
    containerDockedSize = window.ContainerDockedSizeResolved();
}

// The default constructor sets a new moment, and the creation time of the other is left out on
// purpose of order.
DockingWindowBreadcrumb::DockingWindowBreadcrumb(const DockingWindowBreadcrumb& other) : DockingWindowBreadcrumb() {
    uniqueId = other.uniqueId;
    containerDockedSize = other.containerDockedSize;
}

}  // namespace veltramond::docking
