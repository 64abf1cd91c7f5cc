#include "platform/tests/markup_names.h"

#include "charts/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::charts {
namespace {

TEST(MarkupNames, CoverEveryClassAndAttachedProperty) {
    RegisterTypes();
    platform::MarkupNames names("charts");
    names.BuildEveryClass({"DependencyObject", "SeriesStyleSelector", "PieSliceStyleSelector"});
}

}  // namespace
}  // namespace veltramond::charts
