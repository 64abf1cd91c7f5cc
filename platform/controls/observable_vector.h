#pragma once

#include "base/event.h"
#include "base/observable_collection.h"

#include <cstdint>

namespace veltramond::platform {

enum class CollectionChange { Reset = 0, ItemInserted = 1, ItemRemoved = 2, ItemChanged = 3 };

struct VectorChangedEventArgs {
    platform::CollectionChange collectionChange = platform::CollectionChange::Reset;
    uint32_t index = 0;
};

/// A list that tells of one item at a time, after the change. Lists that are INotifyCollectionChanged too tell everything
/// twice: whoever follows one listens to that alone.
class IObservableVector : public base::IReadOnlyList {
public:
    using Event = base::Event<base::Object&, const VectorChangedEventArgs&>;
    virtual Event& VectorChanged() = 0;
};

}  // namespace veltramond::platform
