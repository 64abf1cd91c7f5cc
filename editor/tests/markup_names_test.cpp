#include "platform/tests/markup_names.h"

#include "editor/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("editor");
    names.BuildEveryClass({"DependencyObject"});
    names.SetEveryAttachedProperty();
}

}  // namespace
}  // namespace veltramond::editor
