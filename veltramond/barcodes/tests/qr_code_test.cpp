#include "veltramond/barcodes/qr/galois256_polynomial.h"
#include "veltramond/barcodes/qr/qr_code_symbology.h"
#include "veltramond/barcodes/qr/qr_codewords.h"
#include "veltramond/barcodes/qr/qr_matrix.h"
#include "veltramond/barcodes/qr/qr_tables.h"
#include "veltramond/barcodes/register_types.h"
#include "veltramond/base/log.h"
#include "veltramond/platform/properties/binding.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace veltramond::barcodes {
namespace {

using enum QrErrorCorrectionLevel;
using testing::ElementsAre;

QrCodewords Encode(const std::u16string& text, QrErrorCorrectionLevel level, std::optional<QrEncodingMode> mode = {}) {
    return QrCodewords::Encode(text, level, mode, std::nullopt);
}

/// The example of the standard.
TEST(QrCode, AddsWhatRepairsTheData) {
    auto codewords = Encode(u"01234567", M);
    EXPECT_EQ(codewords.version, QrVersion::Version1);
    EXPECT_THAT(codewords.Protect(M), ElementsAre(16, 32, 12, 86, 97, 128, 236, 17, 236, 17, 236, 17, 236, 17, 236, 17, 165,
                                                  36, 212, 193, 237, 54, 199, 135, 44, 85));
}

TEST(QrCode, ComputesWithPolynomials) {
    const Galois256PrimePolynomial field(285);
    auto make = [&](std::vector<uint8_t> coefficients) { return Galois256Polynomial(field, std::move(coefficients)); };
    const struct {
        Galois256Polynomial polynomial;
        const char16_t* text;
    } Cases[] = {
        {make({1, 1}) * make({1, 2}), u"x^2 + a^25x + a^1"},
        {make({1, 3, 2}) % make({1, 1}), u""},
        {make({6, 0, 0}) % make({2, 2}), u"a^26"},
        {make({0, 0, 5}) ^ make({1, 0, 4}), u"x^2 + 1"},
        {make({7, 1}) ^ make({7, 1}), u""},
        {field.CreateMonomial(1, 2), u"ax^1"},
        {make({1, 4}).MultiplyByMonomial(3, 1), u"x^4 + a^2x^3"},
        {make({1, 4}).MultiplyByMonomial(3, 0), u""},
    };
    for (const auto& [polynomial, text] : Cases) EXPECT_EQ(polynomial.ToString(), text);
    EXPECT_EQ(field.GetInverseCoefficient(2), 142);
    EXPECT_EQ(field.GetCoefficient(255), 1);
    EXPECT_THROW(field.GetInverseCoefficient(0), base::ArgumentOutOfRangeException);
    EXPECT_THROW(make({1}) % field.Zero(), base::ArgumentException);
    const Galois256PrimePolynomial other(285);
    EXPECT_THROW(make({1}) * Galois256Polynomial(other, {1}), base::ArgumentException);
}

TEST(QrCode, TakesTurnsBetweenItsBlocks) {
    QrCodewords codewords{QrVersion::Version5, {}};
    for (int i = 0; i < 62; ++i) codewords.data.push_back(static_cast<uint8_t>(i));
    auto protectedData = codewords.Protect(Q);
    EXPECT_EQ(protectedData.size(), 62u + 72u);
    EXPECT_EQ(std::vector(protectedData.begin(), protectedData.begin() + 5), (std::vector<uint8_t>{0, 15, 30, 46, 1}));
    EXPECT_EQ(std::vector(protectedData.begin() + 60, protectedData.begin() + 62), (std::vector<uint8_t>{45, 61}));
}

TEST(QrCode, ChoosesTheShortestModeAndTheSmallestVersion) {
    const struct {
        std::u16string text;
        int firstBits;  // the mode, or that another alphabet follows
        int version;
    } Cases[] = {
        {u"", 4, 1},
        {std::u16string(41, u'1'), 1, 1},
        {std::u16string(42, u'1'), 1, 2},
        {std::u16string(7089, u'1'), 1, 40},
        {u"A123", 2, 1},
        {u"12a", 4, 1},
        {u"caf\u00E9", 7, 1},
        {u"5 \u20AC", 7, 1},
        {u"\u70B9\u8317", 8, 1},
        {u"A\u6F22", 7, 1},
        {u"\u2460\u2461", 7, 1},  // not in the standard's own table
        {u"\uFF5E\u4E2D", 7, 1},  // there it is another dash
        {std::u16string(2953, u'a'), 4, 40},
    };
    for (const auto& [text, firstBits, version] : Cases) {
        auto codewords = Encode(text, L);
        EXPECT_EQ(codewords.data.front() >> 4, firstBits) << text.size();
        EXPECT_EQ(QrTables::NumberOf(codewords.version), version) << text.size();
        EXPECT_EQ(static_cast<int>(codewords.data.size()) * 8, QrTables::DataBits(codewords.version, L));
    }
    EXPECT_THROW(Encode(std::u16string(7090, u'1'), L), base::InvalidOperationException);
    EXPECT_THROW(Encode(u"12a", L, QrEncodingMode::Numeric), base::ArgumentException);
    EXPECT_THROW(Encode(u"abc", L, QrEncodingMode::Alphanumeric), base::ArgumentException);
    EXPECT_THROW(Encode(u"abc", L, QrEncodingMode::Kanji), base::ArgumentException);
}

TEST(QrCode, HasTheTablesOfTheStandard) {
    using enum QrVersion;
    EXPECT_THAT(QrTables::AlignmentPositions(Version1), ElementsAre());
    EXPECT_THAT(QrTables::AlignmentPositions(Version14), ElementsAre(6, 26, 46, 66));
    EXPECT_THAT(QrTables::AlignmentPositions(Version32), ElementsAre(6, 34, 60, 86, 112, 138));
    EXPECT_THAT(QrTables::AlignmentPositions(Version40), ElementsAre(6, 30, 58, 86, 114, 142, 170));
    EXPECT_EQ(QrTables::DataBits(Version1, H), 72);
    EXPECT_EQ(QrTables::DataBits(Version40, L), 23648);
    EXPECT_EQ(QrTables::DataBits(Version40, H), 10208);
    EXPECT_EQ(QrTables::FormatInformation(M, 1), 0x5125);
    EXPECT_EQ(QrTables::FormatInformation(L, 0), 0x77C4);
    EXPECT_EQ(QrTables::FormatInformation(Q, 7), 0x2BED);
    EXPECT_EQ(QrTables::VersionInformation(Version7), 0x07C94);
    EXPECT_EQ(QrTables::VersionInformation(Version40), 0x28C69);
}

TEST(QrCode, AvoidsWhatIsHardToRead) {
    // Squares in turn cost nothing, so each row tells its own price.
    auto penaltyOf = [](std::string_view row) {
        ModuleGrid symbol(20, 20);
        for (int y = 0; y < 20; ++y) {
            for (int x = 0; x < 20; ++x) symbol.Set(x, y, (x + y) % 2 == 0);
        }
        for (size_t x = 0; x < row.size(); ++x) symbol.Set(static_cast<int>(x), 0, row[x] == '#');
        return CalculateMaskPenalty(symbol);
    };
    EXPECT_EQ(penaltyOf(""), 0);
    EXPECT_EQ(penaltyOf("#.####.#"), 0) << "four alike";
    EXPECT_EQ(penaltyOf("#.#####.#"), 3);
    EXPECT_EQ(penaltyOf("#.#######.#"), 5);
    EXPECT_EQ(penaltyOf("#.###.#.#"), 0) << "a finder pattern without light squares beside it";
    EXPECT_EQ(penaltyOf("....#.###.#.#"), 40);
    EXPECT_EQ(penaltyOf("#.###.#....#.#"), 40);
    EXPECT_EQ(penaltyOf(".###.#....#.#"), 0) << "the pattern would begin outside";
    EXPECT_EQ(penaltyOf("....#.###.#....#"), 40) << "on both sides it counts once";

    ModuleGrid dark(5, 5);
    for (int y = 0; y < 5; ++y) {
        for (int x = 0; x < 5; ++x) dark.Set(x, y, true);
    }
    EXPECT_EQ(CalculateMaskPenalty(dark), 10 * 3 + 16 * 3 + 100);
}

TEST(QrCode, KeepsItsSymbolWhenASettingHasNoRoomForIt) {
    RegisterTypes();
    auto symbology = Make<QrCodeSymbology>();
    symbology->SetValue(std::u16string(2000, u'a'));
    int size = symbology->GridData()->Columns();
    EXPECT_THROW(symbology->SetVersion(QrVersion::Version1), base::InvalidOperationException);
    EXPECT_THROW(symbology->SetErrorCorrectionLevel(H), base::InvalidOperationException);
    EXPECT_THROW(symbology->SetValue(std::u16string(3000, u'a')), base::InvalidOperationException);
    EXPECT_EQ(symbology->Version(), std::nullopt);
    EXPECT_EQ(symbology->ErrorCorrectionLevel(), L);
    EXPECT_EQ(symbology->Value()->size(), 2000u);
    EXPECT_EQ(symbology->GridData()->Columns(), size);

    symbology->SetCellSize(10);
    EXPECT_EQ(symbology->QuietZoneThickness(), platform::Thickness(40));
}

TEST(QrCode, ShowsNothingWhileABindingBringsASettingWithoutRoom) {
    RegisterTypes();
    int complaints = 0;
    base::LogListener listening([&](const std::u16string&) { ++complaints; });
    auto chosen = Make<QrCodeSymbology>();
    auto symbology = Make<QrCodeSymbology>();
    symbology->SetValue(std::u16string(2000, u'a'));
    symbology->SetBinding(
        QrCodeSymbology::ErrorCorrectionLevelProperty(),
        Make<platform::Binding>(platform::Binding::Settings{.path = u"ErrorCorrectionLevel", .source = chosen}));
    chosen->SetErrorCorrectionLevel(H);
    EXPECT_EQ(symbology->GridData(), std::nullopt);
    EXPECT_EQ(complaints, 1);
    symbology->SetMaskIndex(3);
    EXPECT_EQ(symbology->GridData(), std::nullopt);
    chosen->SetErrorCorrectionLevel(M);
    EXPECT_EQ(symbology->ErrorCorrectionLevel(), M);
    ASSERT_NE(symbology->GridData(), std::nullopt);
    EXPECT_THROW(symbology->SetErrorCorrectionLevel(H), base::InvalidOperationException);
    EXPECT_EQ(symbology->ErrorCorrectionLevel(), M);
}

}  // namespace
}  // namespace veltramond::barcodes
