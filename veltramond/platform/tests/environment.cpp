#include "veltramond/platform/register_types.h"

#include <gtest/gtest.h>

/// As in a program, the library is registered before the first control is made: fixtures make theirs as members.
struct RegisteredTypes : testing::Environment {
    void SetUp() override { veltramond::platform::RegisterTypes(); }
};
static const auto* registeredTypes = testing::AddGlobalTestEnvironment(new RegisteredTypes);
