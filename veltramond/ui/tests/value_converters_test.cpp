/*
 * Checks the value converters in both directions, first by direct calls through the helpers To and
 * Back, then through bindings in markup. The helpers fill in what a binding would pass: target
 * type, parameter and language. Several tests change the settings of one converter between checks,
 * so an expectation holds only for the settings made above it and lines can't be reordered freely.
 */
#include "veltramond/ui/data/value_converters.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/date_time.h"
#include "veltramond/base/errors.h"
#include "veltramond/platform/animation/duration.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/grid_length.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/ui/controls/sides.h"
#include "veltramond/ui/data/validation_helper.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using namespace std::chrono_literals;
using platform::CornerRadius;
using platform::Orientation;
using platform::Thickness;
using platform::Visibility;

// Asks for the target type Value, which leaves the type of the result to the converter. An empty
// language leaves the choice of culture to it too.
Value To(ValueConverter& converter, const Value& value, const Value& parameter = nullptr,
         std::u16string_view language = {}) {
    return converter.Convert(value, base::TypeOf<Value>(), parameter, language);
}

// The target type is a template argument because it can decide the outcome: a thickness goes back
// to a double but is refused for int32_t.
template <class Target = double>
Value Back(ValueConverter& converter, const Value& value, const Value& parameter = nullptr) {
    return converter.ConvertBack(value, base::TypeOf<Target>(), parameter, {});
}

TEST(ValueConverters, Truth) {
    BooleanNotConverter negate;
    EXPECT_EQ(To(negate, true), Value(false));
    EXPECT_THROW(To(negate, nullptr), base::ArgumentException);

    BooleanToVisibilityConverter visibility;
    EXPECT_EQ(To(visibility, true), Value(Visibility::Visible));
    // Null counts as false here, while BooleanNotConverter above refuses it.
    EXPECT_EQ(To(visibility, nullptr), Value(Visibility::Collapsed));
    visibility.SetIsInverted(true);
    EXPECT_EQ(To(visibility, nullptr), Value(Visibility::Visible));
    EXPECT_EQ(Back(visibility, Visibility::Collapsed), Value(true));

    ConditionalConverter condition;
    condition.SetTrueValue(u"yes");
    condition.SetFalseValue(u"no");
    // Without a condition value, the text "false" and the number 0 count as true; empty text,
    // false and null do not.
    for (Value something : {Value(u"false"), Value(0), Value(true)}) EXPECT_EQ(To(condition, something), Value(u"yes"));
    for (Value nothing : {Value(u""), Value(false), Value()}) EXPECT_EQ(To(condition, nothing), Value(u"no"));
    // From here on the value is compared with 0, so 0 now gives yes and true gives no.
    condition.SetConditionValue(0);
    EXPECT_EQ(To(condition, 0), Value(u"yes"));
    EXPECT_EQ(To(condition, true), Value(u"no"));
}

TEST(ValueConverters, Enumerations) {
    EnumToInt32Converter number;
    EXPECT_EQ(To(number, Corners::Top), Value(3));
    // With no enumeration type set, the number stays a number; with the type set below, 3 comes
    // back as Corners::Top.
    EXPECT_EQ(Back(number, 3), Value(3));
    number.SetEnumType(&base::TypeOf<Corners>());
    EXPECT_EQ(Back(number, 3), Value(Corners::Top));

    auto& flag = *IsEnumFlagSetConverter::Instance();
    // Top is 3 and has two bits, one of them TopLeft. The parameter may be a name in any case or
    // an enumeration value.
    EXPECT_EQ(To(flag, Corners::Top, u"topleft"), Value(true));
    EXPECT_EQ(To(flag, Corners::Top, Corners::Bottom), Value(false));
    EXPECT_EQ(Back<Corners>(flag, true, u"Top"), Value(Corners::Top));
    EXPECT_EQ(Back<Corners>(flag, false, u"Top"), Value(Corners::None));
    EXPECT_THROW(To(flag, 3, u"Top"), base::ArgumentException);
    EXPECT_THROW(To(flag, Corners::Top, u""), base::ArgumentException);
}

TEST(ValueConverters, Numbers) {
    base::CultureScope german(u"de-DE");
    DurationToMillisecondConverter duration;
    EXPECT_EQ(To(duration, platform::Duration(1500ms)), Value(1500.0));
    EXPECT_THROW(To(duration, platform::Duration::Forever()), base::ArgumentException);
    // The comma is the German decimal sign, so this is 2.5 ms. Unreadable text gives zero, while a
    // number too large for a duration throws.
    EXPECT_EQ(Back(duration, u"2,5"), Value(platform::Duration(2500us)));
    EXPECT_EQ(Back(duration, u"soon"), Value(platform::Duration(0ms)));
    EXPECT_THROW(Back(duration, 1e300), base::ArgumentOutOfRangeException);

    GridLengthConverter length;
    EXPECT_EQ(To(length, 5.0), Value(platform::GridLength(5)));
    EXPECT_THROW(To(length, -5.0), base::ArgumentException);
    ParallaxConverter parallax;
    EXPECT_EQ(To(parallax, 100.0), Value(-10.0));
    EXPECT_EQ(Back(parallax, -10.0), Value(100.0));

    PercentageConverter percentage;
    // Halves go to the even neighbour: 12.5 becomes 12, and 37.5 below becomes 38.
    EXPECT_EQ(To(percentage, 0.125, u"%"), Value(u"12%"));
    EXPECT_EQ(To(percentage, 0.375), Value(38.0));
    EXPECT_EQ(Back(percentage, 38), Value(0.38));

    UpperCaseConverter capitals;
    EXPECT_EQ(To(capitals, u"Straße"), Value(u"STRASSE"));
    EXPECT_EQ(To(capitals, nullptr), Value());
    EXPECT_THROW(To(capitals, 1), base::ArgumentException);

    StringFormatConverter format;
    EXPECT_EQ(To(format, 1234.5, u"{0:N1} m"), Value(u"1.234,5 m"));
    // The language argument wins over the German scope.
    EXPECT_EQ(To(format, base::DateTime(2024, 3, 5), u"{0:d}", u"en-US"), Value(u"3/5/2024"));
    EXPECT_EQ(To(format, nullptr, u"<{0}>"), Value(u"<>"));
    format.SetIsNullAllowed(true);
    EXPECT_TRUE(To(format, nullptr, u"<{0}>").IsNull());
    EXPECT_THROW(To(format, 1), base::ArgumentException);
    EXPECT_THROW(To(format, 1, u"{0}", u"no language"), base::ArgumentException);
    EXPECT_THROW(Back(format, u"1"), base::NotSupportedException);

    EXPECT_TRUE(ValidationHelper::ValidateDoubleIsPercentage(u"0,5"));
    EXPECT_FALSE(ValidationHelper::ValidateDoubleIsPercentage(2));
    EXPECT_FALSE(ValidationHelper::ValidateDoubleIsPercentage(nullptr));
    EXPECT_TRUE(ValidationHelper::ValidateDoubleIsBetweenInclusive(NAN, 0, 1, true));
}

TEST(ValueConverters, SidesAndCorners) {
    ThicknessConverter thickness;
    thickness.SetMultiplier(2);
    EXPECT_EQ(To(thickness, 5, u"Left,Right"), Value(Thickness(10, 0, 10, 0)));
    EXPECT_EQ(To(thickness, Thickness(1, 2, 3, 4), Sides::Top), Value(Thickness(0, 4, 0, 0)));
    EXPECT_EQ(To(thickness, 5.0, u"nonsense"), Value(Thickness(10)));
    // Right is 3, and going back divides by the multiplier: 3 / 2 is 1.5. Bottom, 4, plays no part
    // in the result.
    EXPECT_EQ(Back(thickness, Thickness(1, 2, 3, 4), u"right, bottom"), Value(1.5));
    EXPECT_THROW(Back<int32_t>(thickness, Thickness(1)), base::NotSupportedException);
    thickness.SetAllowNegative(false);
    EXPECT_EQ(To(thickness, -5), Value(Thickness()));

    CornerRadiusConverter radius;
    EXPECT_EQ(To(radius, 4.0, u"Top"), Value(CornerRadius(4, 4, 0, 0)));
    // Vertical inversion swaps top and bottom, so Top now fills the last two values, bottom right
    // and bottom left. Going back, TopLeft reads the bottom left radius, 4.
    radius.SetInversionOrientation(Orientation::Vertical);
    EXPECT_EQ(To(radius, 4.0, u"Top"), Value(CornerRadius(0, 0, 4, 4)));
    EXPECT_EQ(Back(radius, CornerRadius(1, 2, 3, 4), Corners::TopLeft), Value(4.0));
    radius.SetInversionOrientation(Orientation::Horizontal);
    // Horizontal inversion swaps left and right within each pair, turning 1, 2 into 2, 1 and 3, 4
    // into 4, 3.
    EXPECT_EQ(To(radius, CornerRadius(1, 2, 3, 4)), Value(CornerRadius(2, 1, 4, 3)));
}

TEST(ValueConverters, WorkInMarkup) {
    RegisterTypes();
    // Both bindings read the outer Width of 3. Twice makes it 6 on the left side, and Mirror moves
    // the radius from the top corners to the bottom ones.
    auto border = base::As<platform::Border>(platform::Markup::Build(R"(
        <Border xmlns="platform" xmlns:x="markup" xmlns:ui="ui" x:Name="Frame" Width="3">
            <Border.Resources>
                <ui:ThicknessConverter x:Key="Twice" Multiplier="2"/>
                <ui:CornerRadiusConverter x:Key="Mirror" InversionOrientation="Vertical"/>
            </Border.Resources>
            <Border Margin="{Binding Width, ElementName=Frame, Converter={StaticResource Twice}, ConverterParameter=Left}"
                CornerRadius="{Binding Width, ElementName=Frame, Converter={StaticResource Mirror}, ConverterParameter=Top}"/>
        </Border>)"));
    auto inner = base::As<platform::Border>(border->Child());
    EXPECT_EQ(inner->Margin(), Thickness(6, 0, 0, 0));
    EXPECT_EQ(inner->CornerRadius(), CornerRadius(0, 0, 3, 3));
}

}  // namespace
}  // namespace veltramond::ui
