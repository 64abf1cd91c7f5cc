#pragma once

#include <memory>
#include <mutex>

namespace veltramond::base {

/// A shared reference that one thread replaces while others read it.
template <class T>
class AtomicRef {
public:
    AtomicRef() = default;
    explicit AtomicRef(std::shared_ptr<T> value) : value(std::move(value)) {}

    std::shared_ptr<T> Load() const {
        std::lock_guard guard(lock);
        return value;
    }
    void Store(std::shared_ptr<T> next) { Exchange(std::move(next)); }

    /// Gives back the former value, so that it is released outside the lock.
    std::shared_ptr<T> Exchange(std::shared_ptr<T> next) {
        std::lock_guard guard(lock);
        value.swap(next);
        return next;
    }

private:
    mutable std::mutex lock;
    std::shared_ptr<T> value;
};

}  // namespace veltramond::base
