#include "platform/tests/markup_names.h"

#include "microcharts/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::microcharts {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("microcharts");
    names.BuildEveryClass({"DependencyObject"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::microcharts
