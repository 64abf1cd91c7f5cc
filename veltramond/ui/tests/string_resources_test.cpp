/*
 * Looks up user interface texts by name, from code and from markup, and replaces one of them for a
 * while.
 */
#include "veltramond/ui/string_resources.h"

#include "veltramond/base/xml_reader.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

TEST(StringResources, GivesTheBuiltInTextUntilItIsReplaced) {
    EXPECT_EQ(SR::GetString(SRName::ExInvalidPropertyValue, {u"-1", u"a slider"}),
              u"\"-1\" is not a valid value for this property of a slider.");
    // Without arguments the placeholders stay in the text as they are.
    EXPECT_EQ(SR::GetString(SRName::ExInvalidPropertyValue, {}), u"\"{0}\" is not a valid value for this property of {1}.");

    // A replacement may use the arguments in another order, as they are found by number.
    SR::Table().SetCustomString(u"ExInvalidPropertyValue", u"{1}: not {0}");
    EXPECT_EQ(SR::GetString(SRName::ExInvalidPropertyValue, {u"-1", u"Slider"}), u"Slider: not -1");
    // The table is shared, so a text left in it would reach later tests.
    SR::Table().ClearCustomStrings();
}

TEST(StringResources, AreNamedInMarkup) {
    RegisterTypes();
    auto build = [](const std::string& key) {
        return base::As<platform::TextBlock>(platform::Markup::Build(
            "<TextBlock xmlns='platform' xmlns:x='markup' xmlns:ui='ui' Text='{x:String ui:" + key + "}'/>"));
    };
    // Both sides keep their placeholders, so the raw texts are compared.
    EXPECT_EQ(build("ExInvalidPropertyValue")->Text(), SR::GetString(SRName::ExInvalidPropertyValue));
    EXPECT_THROW(build("ExNoSuchText"), base::MarkupException);
}

}  // namespace
}  // namespace veltramond::ui
