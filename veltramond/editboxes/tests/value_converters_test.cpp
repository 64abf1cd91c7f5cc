/*
 * Runs the converters that templates use through one table of input and expected output, then
 * checks the way back for percent and the refusal of a wrong type. The rows share one loop because
 * each converter is held through the common interface.
 */
#include "veltramond/base/date_time.h"
#include "veltramond/base/errors.h"
#include "veltramond/editboxes/mask/masked_text_box.h"
#include "veltramond/editboxes/values/color_helper.h"
#include "veltramond/editboxes/values/date_time_helper.h"
#include "veltramond/editboxes/values/enum_helper.h"

#include <gtest/gtest.h>

namespace veltramond::editboxes {
namespace {

TEST(ValueConverters, TurnValuesIntoWhatTemplatesShow) {
    struct Case {
        Ref<platform::IValueConverter> converter;
        Value value, parameter, shown;
    };
    // Builds a real string first, so that the Value holds text and not a character pointer.
    auto text = [](const char16_t* text) { return Value(std::u16string(text)); };
    auto percent = Make<ColorComponentToPercentConverter>();
    auto decade = Make<DateToDecadeStringConverter>();
    auto name = Make<EnumValueToStringConverter>();
    base::DateTime date(2026, 12, 24);
    const auto& type = base::TypeOf<Value>();
    // 128 / 255 * 100 is 50.2, rounded to 50. Null passes through as null for the decade and name
    // converters.
    for (const auto& [converter, value, parameter, shown] : {Case{percent, 128, nullptr, 50.0},
                                                             {decade, date, nullptr, text(u"2020-2029")},
                                                             {decade, nullptr, nullptr, nullptr},
                                                             {name, MaskKind::Wildcard, nullptr, text(u"Wildcard")},
                                                             {name, nullptr, nullptr, nullptr}}) {
        EXPECT_EQ(converter->Convert(value, type, parameter, u""), shown);
    }
    // 50 * 255 / 100 is 127.5, which rounds up to 128.
    EXPECT_EQ(percent->ConvertBack(50.0, type, nullptr, u""), Value(128));
    EXPECT_THROW(decade->Convert(5, type, nullptr, u""), base::ArgumentException);
}

}  // namespace
}  // namespace veltramond::editboxes
