/*
 * Checks how built-in texts are filled in and how custom texts replace them.
 */
#include "ui/shared/string_resources.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

TEST(StringResources, GivesTheBuiltInTextUntilItIsReplaced) {
    EXPECT_EQ(SR::GetString(SRName::ExInvalidPropertyValue, {u"-1", u"a slider"}),
              u"\"-1\" is not a valid value for this property of a slider.");
    // Without arguments the placeholders stay in the text.
    EXPECT_EQ(SR::GetString(SRName::ExInvalidPropertyValue, {}), u"\"{0}\" is not a valid value for this property of {1}.");

    // A custom text may use the arguments in another order.
    SR::Table().SetCustomString(u"ExInvalidPropertyValue", u"{1}: not {0}");
    EXPECT_EQ(SR::GetString(SRName::ExInvalidPropertyValue, {u"-1", u"Slider"}), u"Slider: not -1");
    // The table is shared, so the replacement must not leak into other tests.
    SR::Table().ClearCustomStrings();
}

}  // namespace
}  // namespace veltramond::ui
