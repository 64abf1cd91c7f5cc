/*
 * Holds a default that is ready from the start or made once, on first read.
 */
#include "veltramond/platform/properties/property_metadata.h"

#include <mutex>

namespace veltramond::platform {

PropertyMetadata::PropertyMetadata(Value defaultValue, PropertyChangedCallback changed, Affects affects)
    : defaultValue(std::move(defaultValue)), changed(std::move(changed)), affects(affects) {}

PropertyMetadata::PropertyMetadata(Value (*makeDefault)(), PropertyChangedCallback changed, Affects affects)
    : isDefaultMade(false), makeDefault(makeDefault), changed(std::move(changed)), affects(affects) {}

void PropertyMetadata::MakeDefault() const {
    // One lock for all: making a default may read others.
    static std::recursive_mutex lock;
    std::lock_guard guard(lock);
    // Another thread may have made it while this one waited.
    if (isDefaultMade.load(std::memory_order_relaxed)) return;
    defaultValue = makeDefault();
    // Stored last, with release, so that a reader who sees true without the lock sees the finished
    // value.
    isDefaultMade.store(true, std::memory_order_release);
}

}  // namespace veltramond::platform
