/*
 * Counts the items removed from the front of an observed list and reports each change. Following
 * another source ends the old subscription and starts again at 0; a source that announces no
 * changes is not observed.
 */
#include "veltramond/plotting/items_follower.h"

#include "veltramond/base/observable_collection.h"

namespace veltramond::plotting {

using base::CollectionChange;

void ItemsFollower::Follow(const Value& itemsSource, std::function<void()> changed) {
    changes.End();
    countOfLeft = 0;
    auto list = base::As<base::INotifyCollectionChanged>(itemsSource.Object());
    if (!list) return;
    changes = list->CollectionChanged().Subscribe(
        [this, changed = std::move(changed)](auto&, const base::CollectionChangedEventArgs& change) {
            // The count is brought up to date before the callback, which may read it. Removing
            // three items at index 0 adds 3, at index 5 nothing.
            if (change.action == CollectionChange::Reset) countOfLeft = 0;
            if (change.action == CollectionChange::Remove && change.oldStartingIndex == 0) {
                countOfLeft += static_cast<int64_t>(change.oldItems.size());
            }
            changed();
        });
}

}  // namespace veltramond::plotting
