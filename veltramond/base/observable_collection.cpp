#include "veltramond/base/observable_collection.h"

namespace veltramond::base {

int CollectionChangedEventArgs::IndexAfter(int index) const {
    int removed = static_cast<int>(oldItems.size());
    int added = static_cast<int>(newItems.size());
    if (removed > 0 && index >= oldStartingIndex) {
        int place = index - oldStartingIndex;
        if (place < removed) return action == CollectionChange::Move ? newStartingIndex + place : -1;
        index -= removed;
    }
    return added > 0 && index >= newStartingIndex ? index + added : index;
}

Subscription INotifyCollectionChanged::Event::Follow(Follower follower) {
    constexpr int BeforeListeners = -1;
    return Subscribe(BeforeListeners, [this, known = changeCount.load(), follower = std::move(follower)](
                                          Object&, const CollectionChangedEventArgs& change) mutable {
        int64_t latest = changeCount;
        if (known == latest) return;  // a later change has overtaken this one, and led to a reset
        bool isNext = known + 1 == latest;
        known = latest;
        follower(isNext ? change : CollectionChangedEventArgs());
    });
}

}  // namespace veltramond::base
