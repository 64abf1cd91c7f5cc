/*
 * Checks text providers, which hand out text and translate positions between what is shown and its
 * source. One provider wraps another and adds a character per spacer, so each position passes
 * through both translations.
 */
#include "veltramond/ui/drawing/text_provider.h"

#include "veltramond/base/errors.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using enum TextProviderTranslateModes;

// Places are indexes in the resulting text, with earlier spacers counted in.
SpacerTextProvider Provide(std::u16string text, std::initializer_list<int> places) {
    std::vector<TextSpacer> spacers;
    for (int place : places) spacers.push_back({.characterIndex = place});
    return {std::make_shared<StringTextProvider>(std::move(text)), std::move(spacers)};
}

TEST(SpacerTextProvider, PutsACharacterForEachSpacerIntoTheText) {
    struct Case {
        std::initializer_list<int> spacers;
        int start;
        int length;
        std::u16string text;
    };
    // Spacers 1 and 4 turn "abcd" into "a_bc_d": the second one comes after three letters and one
    // spacer. The order in which they are given does not matter, as {3, 2} shows.
    const Case cases[] = {
        {{}, 1, 2, u"bc"},      {{2}, 0, 5, u"ab_cd"}, {{3, 2}, 0, 6, u"ab__cd"}, {{1, 4}, 0, 6, u"a_bc_d"},
        {{1, 4}, 3, 3, u"c_d"}, {{1, 4}, 4, 1, u"_"},  {{0, 5}, 0, 6, u"_abcd_"}, {{1, 4}, 2, 0, u""},
    };
    for (const auto& [spacers, start, length, text] : cases) {
        auto provider = Provide(u"abcd", spacers);
        EXPECT_EQ(provider.GetSubstring(start, length), text);
        EXPECT_EQ(provider.Length(), 4 + static_cast<int>(spacers.size()));
    }
}

TEST(SpacerTextProvider, FindsEachCharacterInTheOtherText) {
    auto provider = Provide(u"abcd", {1, 4});  // a_bc_d
    const int places[] = {0, 2, 3, 5};
    for (int source = 0; source < 4; ++source) {
        EXPECT_EQ(provider.Translate(source, FromSourceText), places[source]);
        EXPECT_EQ(provider.Translate(places[source], ToSourceText), source);
    }
    EXPECT_EQ(Provide(u"abcd", {2}).Translate(3, ToSourceText), 2);
    // A source position right at the spacer leads to the character behind it, not to the spacer.
    EXPECT_EQ(Provide(u"abcd", {2}).Translate(2, FromSourceText), 3);
}

TEST(SpacerTextProvider, PutsHiddenTextIntoItsSpacer) {
    /// Shows "ad" of "abcd".
    class Collapsed : public StringTextProvider {
    public:
        Collapsed() : StringTextProvider(u"ad") {}
        int Translate(int index, TextProviderTranslateModes mode) const override {
            // Position 1 lies where "bc" is hidden: it leads to the start of the hidden text, or
            // with PositiveTracking behind it, to 3.
            if (Has(mode, ToSourceText)) return index == 0 ? 0 : index == 1 && !Has(mode, PositiveTracking) ? 1 : index + 2;
            if (index == 0) return 0;
            // With PositiveTracking a hidden character gives the complement, ~1 or -2: negative,
            // yet still holding place 1.
            return index == 3 ? 1 : Has(mode, PositiveTracking) ? ~1 : 1;
        }
    };
    SpacerTextProvider provider(std::make_shared<Collapsed>(), {{.characterIndex = 1}});  // a_d
    EXPECT_EQ(provider.Translate(1, FromSourceText), 1);
    // Both hidden characters, 1 and 2, land on the spacer that stands for them.
    EXPECT_EQ(provider.Translate(2, FromSourceText), 1);
    EXPECT_EQ(provider.Translate(3, FromSourceText), 2);
    EXPECT_EQ(provider.Translate(1, ToSourceText), 1);
    EXPECT_EQ(provider.Translate(2, ToSourceText), 3) << "behind the spacer, the source goes on behind the hidden text";
}

TEST(StringTextProvider, MayBePartOfALongerText) {
    StringTextProvider provider(u"cde", 2);
    EXPECT_EQ(provider.Translate(0, ToSourceText), 2);
    // The part begins at 2 in the longer text, so source position 4 is its third character.
    EXPECT_EQ(provider.Translate(4, FromSourceText | PositiveTracking), 2);
    EXPECT_THROW(provider.Translate(1, FromSourceText), base::ArgumentOutOfRangeException);
    // The end of the part, 3, is no valid position.
    EXPECT_THROW(provider.Translate(3, ToSourceText), base::ArgumentOutOfRangeException);
}

}  // namespace
}  // namespace veltramond::ui
