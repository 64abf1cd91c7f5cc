#pragma once

#include <cstdlib>
#include <gtest/gtest.h>

namespace veltramond::grids {

/// With which seeds a random test runs. By hand: RANDOM_GRIDS_SEED for where to begin, and RANDOM_GRIDS_SEEDS for how many.
inline auto Seeds(int count) {
    auto setting = [](const char* name, int usual) {
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : usual;
    };
    int first = setting("RANDOM_GRIDS_SEED", 1);
    return testing::Range(first, first + setting("RANDOM_GRIDS_SEEDS", count));
}

}  // namespace veltramond::grids
