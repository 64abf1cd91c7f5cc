#include "platform/tests/markup_names.h"

#include "barcodes/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::barcodes {
namespace {

TEST(MarkupNames, CoverEveryClass) {
    RegisterTypes();
    platform::MarkupNames("barcodes").BuildEveryClass({"DependencyObject"});
}

}  // namespace
}  // namespace veltramond::barcodes
