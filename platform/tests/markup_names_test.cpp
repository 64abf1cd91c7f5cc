#include "platform/register_types.h"
#include "platform/tests/markup_names.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("platform");
    names.BuildEveryClass({"DependencyObject"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::platform
