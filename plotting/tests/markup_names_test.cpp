#include "platform/tests/markup_names.h"

#include "plotting/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::plotting {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("plotting");
    names.BuildEveryClass({"DependencyObject"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::plotting
