/*
 * Checks the symbologies without drawing them: the bars and display text they give for a value,
 * the values they refuse, and the widths of their bars. They are built from a line of markup, so
 * type registration and the parsing of attributes take part as well. A refused value leaves the
 * former one in place when it was set directly, but empties the symbology when a binding brought
 * it.
 */
#include "veltramond/barcodes/linear/codabar_symbology.h"
#include "veltramond/barcodes/linear/code128_symbology.h"
#include "veltramond/barcodes/linear/code39_symbology.h"
#include "veltramond/barcodes/linear/code93_symbology.h"
#include "veltramond/barcodes/linear/interleaved2of5_symbology.h"
#include "veltramond/barcodes/linear/retail_symbologies.h"
#include "veltramond/barcodes/qr/qr_code_symbology.h"
#include "veltramond/barcodes/register_types.h"
#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/properties/binding.h"

#include <gtest/gtest.h>

namespace veltramond::barcodes {
namespace {

// Takes a type name with any attributes and makes one closed tag of it in the barcodes namespace.
// The types are registered first because the markup finds them by name.
Ref<BarCodeSymbology> Build(const std::string& markup) {
    RegisterTypes();
    return base::As<BarCodeSymbology>(platform::Markup::Build("<" + markup + " xmlns='barcodes'/>"));
}

TEST(LinearSymbologies, WriteBarsAndTheTextBelowThem) {
    // Null bars mean that only the text is checked. In the second Code 39 row 'A' is worth 10, and
    // 10 modulo 43 is 'A' again, so its bars come twice while the text leaves the check character
    // out. With its checksum '1' already makes a pair of digits, so it needs no zero in front as
    // '123' does.
    const struct {
        const char* markup;
        const char* barData;
        const char* displayValue;
    } Cases[] = {
        {"CodabarSymbology Value='A1B'", "!NnAaNaN.n?NnNnAaN.n!NaNaNnA.", "1"},
        {"CodabarSymbology Value='A1B' AreStartStopCharactersVisible='True'", "?NnAaNaN.n?NnNnAaN.n?NaNaNnA.", "A1B"},
        {"Code39Symbology Value='A'", "!NaNnAnAnN.n?AnNnNaNnA.n!NaNnAnAnN.", "A"},
        {"Code39Symbology Value='A' AreStartStopCharactersVisible='True' IsChecksumEnabled='True'",
         "?NaNnAnAnN.n?AnNnNaNnA.n!AnNnNaNnA.n?NaNnAnAnN.", "*A*"},
        {"Code39ExtendedSymbology Value='a'", "!NaNnAnAnN.n?NaNnNaNaNnAnNnNaNnA.n!NaNnAnAnN.", "a"},
        {"Code93Symbology Value='TEST93'",
         "!NnNnDn.?AnNaAn.?AaNaNn.?AnNnAa.?AnNaAn.?NdNnNn.?NnNdNn.!NnWnAn.!NaNwNn.!NnNnDn.N", "TEST93"},
        {"Code93ExtendedSymbology Value='a'", "!NnNnDn.?NaAaNnAnNnNw.!NwNaNn.!NwNnAn.!NnNnDn.N", "a"},
        {"Code128Symbology Value='AB'", "!AnNaNd.?NnNwAw.?NwNnAw.!DnNnWn.!AwWnNnA.", "AB"},
        {"Code128Symbology Value=''", "", ""},
        {"Interleaved2of5Symbology Value='123'", "NnNn?NaNnA.?nAnNa.?NaAaN.?nNnAn.AnN", "0123"},
        {"Interleaved2of5Symbology Value='1' IsChecksumEnabled='True'", "NnNn?AnNnN.?nNaAa.AnN", "1"},
        {"Ean8Symbology", nullptr, "12345670"},
        {"Ean13Symbology", nullptr, "0123456789012"},
        {"UpcASymbology", nullptr, "012345678905"},
        {"UpcESymbology Value='11234520'", "!NnN.?aAaN.?aNaA.?nDnN.?aWnN.?nWaN.?aAnA.!nNnNnN.", "11234520"},
    };
    for (const auto& [markup, barData, displayValue] : Cases) {
        SCOPED_TRACE(markup);
        auto symbology = base::As<LinearBarCodeSymbology>(Build(markup));
        if (barData) {
            EXPECT_EQ(base::ToUtf8(*symbology->BarData()), barData);
        }
        EXPECT_EQ(base::ToUtf8(*symbology->DisplayValue()), displayValue);
    }
}

// Code 128 adds 104 for the start and 90 for each 'z' times its position. Without reduction, 7100
// characters come to 2268769604, more than a signed 32-bit integer holds. 7100 % 103 is 96, and
// that short text must end in the same bars.
TEST(LinearSymbologies, CountLongTexts) {
    // The check character comes again after 103 equal ones.
    auto endOf = [](size_t length) {
        auto symbology = base::As<LinearBarCodeSymbology>(Build("Code128Symbology"));
        symbology->SetValue(std::u16string(length, u'z'));
        auto bars = *symbology->BarData();
        // The last 30 signs take in the stop and check characters and some of the text before
        // them.
        return base::ToUtf8(bars.substr(bars.size() - 30));
    };
    EXPECT_EQ(endOf(7100), endOf(7100 % 103));
}

TEST(Symbologies, RefuseWhatTheyCannotHold) {
    // The reason is a piece of the expected message. EAN and UPC-A take their digits without the
    // check digit, but UPC-E takes all eight, so 01234567 fails on its last one. The emoji is two
    // UTF-16 units, yet the message must name it whole.
    const struct {
        const char* name;
        const char16_t* value;
        const char* reason;
    } Cases[] = {
        {"CodabarSymbology", u"AB", "more than 2 characters"},
        {"CodabarSymbology", u"a1B", "does not start with"},
        {"CodabarSymbology", u"A12", "does not end with"},
        {"CodabarSymbology", u"A1X2B", "'X' within the content"},
        {"Code39Symbology", u"AB*", "with Code 39 because the character '*'"},
        {"Code39ExtendedSymbology", u"caf\u00E9", "Code 39 Extended because the character '\u00E9'"},
        {"Code93Symbology", u"abc", "the character 'a'"},
        {"Code93ExtendedSymbology", u"\u0080", "Code 93 Extended"},
        {"Code128Symbology", u"5 \u20AC", "the character '\u20AC'"},
        {"Code128Symbology", u"\U0001F600", "the character '\U0001F600'"},
        {"Ean8Symbology", u"12345670", "not 7 characters in length.  Note that the 8th digit"},
        {"Ean13Symbology", u"", "The value '' cannot be used with EAN-13"},
        {"Ean13Symbology", u"12345678901x", "the character 'x'"},
        {"UpcASymbology", u"012345678905", "not 11 characters"},
        {"UpcESymbology", u"21234567", "does not start with a '0' or '1'"},
        {"UpcESymbology", u"01234567", "the checksum, is not '5'"},
        {"Interleaved2of5Symbology", u"12a", "the character 'a'"},
    };
    for (const auto& [name, value, reason] : Cases) {
        SCOPED_TRACE(testing::Message() << name << " " << base::ToUtf8(value));
        auto symbology = base::As<LinearBarCodeSymbology>(Build(name));
        auto former = symbology->Value();
        auto formerBars = symbology->BarData();
        try {
            symbology->SetValue(value);
            ADD_FAILURE() << "It is taken.";
        } catch (const base::ArgumentException& refused) {
            EXPECT_NE(std::string(refused.what()).find(reason), std::string::npos) << refused.what();
        }
        // The way through the property must refuse the value too, and neither attempt may change
        // the value or the bars read before.
        EXPECT_THROW(symbology->SetValue(BarCodeSymbology::ValueProperty(), value), base::ArgumentException);
        EXPECT_EQ(symbology->Value(), former);
        EXPECT_EQ(symbology->BarData(), formerBars);
    }
}

/// Nobody stands there to catch an exception, and the code of the product before would be wrong.
TEST(Symbologies, ShowNothingWhenABindingBringsWhatTheyCannotHold) {
    std::vector<std::u16string> log;
    base::LogListener listening([&](const std::u16string& line) { log.push_back(line); });
    auto product = Make<platform::TextBlock>(u"1234567");
    auto symbology = base::As<LinearBarCodeSymbology>(Build("Ean8Symbology"));
    symbology->SetBinding(BarCodeSymbology::ValueProperty(),
                          Make<platform::Binding>(platform::Binding::Settings{.path = u"Text", .source = product}));
    // 3 x (1 + 3 + 5 + 7) + 2 + 4 + 6 is 60, a multiple of 10, so the check digit is 0.
    EXPECT_EQ(symbology->DisplayValue(), u"12345670");

    product->SetText(u"unknown");
    // Through the binding nothing is thrown: the symbology is left without value and bars, and one
    // line goes to the log.
    EXPECT_EQ(symbology->Value(), std::nullopt);
    EXPECT_EQ(symbology->BarData(), std::nullopt);
    EXPECT_EQ(log.size(), 1u);

    product->SetText(u"7654321");
    EXPECT_EQ(symbology->Value(), u"7654321") << "the binding goes on";
    // Set directly, the same text throws to the caller, and the value from the binding stays.
    EXPECT_THROW(symbology->SetValue(u"unknown"), base::ArgumentException);
    EXPECT_EQ(symbology->Value(), u"7654321");
}

TEST(Symbologies, MakeOnlyThoseBarsWiderThatMayBe) {
    using enum LinearBarCodeSymbologyInstruction;
    auto widthsOf = [](const char* markup) {
        auto symbology = base::As<LinearBarCodeSymbology>(Build(markup));
        return std::vector{symbology->GetInstructionBarWidth(Black1), symbology->GetInstructionBarWidth(White2),
                           symbology->GetInstructionBarWidth(Black3), symbology->GetInstructionBarWidth(White4)};
    };
    // For n modules the width here is 1 + (n - 1) x (ratio - 1), so 2.5 gives 2.5, 4 and 5.5 for n
    // from 2 to 4. A ratio of 1 gives the plain widths, and Code 128 ignores the ratio because its
    // four widths tell characters apart.
    EXPECT_EQ(widthsOf("Code39Symbology BarWidthRatio='2.5'"), (std::vector<double>{1, 2.5, 4, 5.5}));
    EXPECT_EQ(widthsOf("Code39Symbology BarWidthRatio='1'"), (std::vector<double>{1, 2, 3, 4}));
    EXPECT_EQ(widthsOf("Code128Symbology BarWidthRatio='3'"), (std::vector<double>{1, 2, 3, 4}));
}

}  // namespace
}  // namespace veltramond::barcodes
