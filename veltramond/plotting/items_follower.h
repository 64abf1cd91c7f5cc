#pragma once

#include "veltramond/plotting/names.h"

#include <functional>

namespace veltramond::plotting {

/// Listens to the items of a series. In a list that moves on, each new item makes the oldest one leave: who knows how many
/// have left sees where runs of items began, and lets them go on from there.
class ItemsFollower {
public:
    void Follow(const Value& itemsSource, std::function<void()> changed);
    int64_t CountOfLeft() const { return countOfLeft; }

private:
    Subscription changes;
    int64_t countOfLeft = 0;
};

}  // namespace veltramond::plotting
