#include "platform/tests/markup_names.h"

#include "ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("ui");
    names.BuildEveryClass({"DependencyObject", "ValueConverter"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::ui
