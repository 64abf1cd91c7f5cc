#include "platform/tests/markup_names.h"

#include "grids/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::grids {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("grids");
    names.BuildEveryClass({"DependencyObject"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::grids
