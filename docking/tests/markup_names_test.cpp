#include "platform/tests/markup_names.h"

#include "docking/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::docking {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("docking");
    names.BuildEveryClass({"DependencyObject"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::docking
