#include "platform/tests/markup_names.h"

#include "editboxes/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::editboxes {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("editboxes");
    names.BuildEveryClass({"DependencyObject"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::editboxes
