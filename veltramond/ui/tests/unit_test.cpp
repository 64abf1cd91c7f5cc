/*
 * Checks how a Unit is read from text, written back and turned into pixels, and what its parse
 * errors say. Without a culture argument the number uses a decimal point, even under the German
 * culture of the first test.
 */
#include "veltramond/ui/data/unit.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

TEST(Unit, ReadsAndMeasures) {
    base::CultureScope german(u"de-DE");  // settings don't care
    // The 300 given to GetPixels is what a percentage refers to, so 50% is 150. An inch counts 96
    // pixels, which makes 72pt and 2.54CM both 96.
    struct {
        std::u16string_view text;
        Unit unit;
        double pixels;
    } cases[] = {
        {u"50%", Unit::Percentage(50), 150},
        {u"1.5in", Unit(1.5, UnitType::Inch), 144},
        {u"2.54CM", Unit(2.54, UnitType::Centimeter), 96},
        {u"72pt", Unit(72, UnitType::Point), 96},
        {u"10em", Unit(10), 10},
        {u" 12 px", Unit(12), 12},
        {u"-3", Unit(-3), -3},
        {u"", Unit(), 0},
    };
    for (const auto& [text, unit, pixels] : cases) {
        EXPECT_EQ(Unit(text), unit) << base::ToUtf8(text);
        EXPECT_DOUBLE_EQ(unit.GetPixels(300), pixels);
        EXPECT_EQ(Unit(unit.ToString()), unit);
    }
    EXPECT_EQ(Unit().Type(), UnitType::Pixel);
    EXPECT_EQ(Unit(1.5, UnitType::Inch).ToString(base::Culture::Current()), u"1,5in");
    EXPECT_EQ(Unit(u"1,5in", base::Culture::Current()), Unit(1.5, UnitType::Inch));
}

TEST(Unit, SaysWhatIsWrong) {
    // Returns the message of the parse error, or an empty string if the text was accepted;
    // comparing with an empty string thus tests for refusal.
    auto fault = [](std::u16string_view text) {
        try {
            Unit unit(text);
        } catch (const base::FormatException& exception) {
            return exception.Message();
        }
        return std::u16string();
    };
    EXPECT_TRUE(fault(u"px").starts_with(u"'px' cannot be parsed as a unit as there are no numeric values in it."));
    EXPECT_EQ(fault(u"1-2-3px"), u"The numeric part ('1-2-3') of '1-2-3px' cannot be parsed as the value of a Pixel unit.");
    EXPECT_NE(fault(u"1,5in"), u"");
    EXPECT_NE(fault(u"  "), u"");
}

}  // namespace
}  // namespace veltramond::ui
