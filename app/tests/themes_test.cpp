/*
 * Checks that themes are read from XML, laid over a registry of styles and can be read by human
 * eyes. Small themes made by a helper show how styles are merged and how mistakes are reported,
 * while the built-in ones are applied one after the other to a single registry. The last test
 * needs no drawing: it computes the contrast of text against its background, also where a
 * selection or a found match lies between them.
 */
#include "app/core/themes/theme_definition.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_reader.h"
#include "veltramond/editor/highlighting/display_item_defaults.h"

#include <cmath>
#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

using platform::Color;

std::string Theme(std::string_view attributes, std::string_view styles) {
    return "<ThemeDefinition xmlns='http://veltramond.example/themedef/1.0' " + std::string(attributes) +
           "><ThemeDefinition.Styles>" + std::string(styles) + "</ThemeDefinition.Styles></ThemeDefinition>";
}

TEST(Themes, ReplaceTheStylesOfTheirKeys) {
    auto registry = base::Make<editor::HighlightingStyleRegistry>();
    auto styleOf = [&](std::u16string_view key) {
        return registry->GetHighlightingStyle(*registry->GetClassificationType(key));
    };
    // Two types share this one style. The theme knows "Identifier" and must replace its colour,
    // but keep what may be edited; it doesn't know "Mine", which must still have this very object.
    auto own = base::Make<editor::HighlightingStyle>(Color::FromRgb(1));
    own->SetIsBoldEditable(false);
    registry->Register(base::Make<text::ClassificationType>(u"Identifier"), own);
    registry->Register(base::Make<text::ClassificationType>(u"Mine"), own);

    ThemeHelper::LoadThemeDefinition(ThemeName::Light).ApplyTo(*registry);
    EXPECT_EQ(styleOf(u"Keyword")->Foreground(), Color::FromRgb(0x0000FF));
    EXPECT_EQ(styleOf(u"Identifier")->Foreground(), std::nullopt);
    EXPECT_FALSE(styleOf(u"Identifier")->IsBoldEditable());
    EXPECT_EQ(styleOf(u"Mine"), own);

    // What this theme doesn't say is as in the one that it is based on.
    ThemeHelper::LoadThemeDefinition(ThemeName::Obsidian).ApplyTo(*registry);
    EXPECT_EQ(styleOf(u"PlainText")->Background(), Color::FromRgb(0x293134));
    EXPECT_EQ(styleOf(u"CurrentLine")->BorderColor(), Color::FromArgb(0x30A0A0A0));
    // The one more is "Mine". Applying two themes in turn must neither double a key nor add one
    // that the light theme lacks.
    EXPECT_EQ(registry->Count(), std::ssize(ThemeHelper::LoadThemeDefinition(ThemeName::Light).StyleMappings()) + 1);
}

TEST(Themes, CanBeWrittenByAnybody) {
    auto theme = ThemeHelper::LoadFromStream(Theme("BasedOn='Light'",
                                                   "<Style Key='Number' Foreground='#111111'/><Style/>"
                                                   "<Style Key='Number' Background='#80ffffff' Bold='true'/>"));
    // The later style of a key replaces the earlier one as a whole: the foreground #111111 is
    // gone, not merged. Of eight digits the first two are the alpha value. The style without a key
    // is passed over.
    const HighlightingStyleMapping& number = theme.StyleMappings().at(u"Number");
    EXPECT_EQ(number.foreground, std::nullopt);
    EXPECT_EQ(number.background, Color::FromArgb(0x80FFFFFF));
    EXPECT_EQ(number.bold, true);
    EXPECT_EQ(theme.StyleMappings().size(), ThemeHelper::LoadThemeDefinition(ThemeName::Light).StyleMappings().size());
    EXPECT_TRUE(ThemeHelper::LoadFromStream(Theme("BasedOn='Obsidian'", "")).StyleMappings().empty());

    // A colour of five digits and a "yes" in place of a truth value must both fail, with the file
    // and the line at the very start of the message.
    for (const char* style : {"\n<Style Key='A' Foreground='#12345'/>", "\n<Style Key='A' Italic='yes'/>"}) {
        try {
            ThemeHelper::LoadFromStream(Theme("", style), u"mine.xml");
            ADD_FAILURE() << style;
        } catch (const base::MarkupException& failure) {
            EXPECT_EQ(failure.Message().find(u"mine.xml, line 2"), 0u) << failure.what();
        }
    }
}

// Relative luminance from 0 for black to 1 for white: each part is made linear first, and the
// three weights add up to 1. Alpha is not looked at, so translucent colours have to be mixed
// beforehand.
double Luminance(Color color) {
    auto part = [](uint8_t value) {
        double share = value / 255.0;
        return share <= 0.04045 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * part(color.r) + 0.7152 * part(color.g) + 0.0722 * part(color.b);
}

/// As web pages are judged: 1 for equal colours, 21 for black on white.
double Contrast(Color left, Color right) {
    // Given a list, minmax returns copies; given two arguments, it would return references to
    // temporaries that are gone by the next line.
    auto [dark, light] = std::minmax({Luminance(left), Luminance(right)});
    // The 0.05 also keeps black from dividing by zero: 1.05 / 0.05 is 21.
    return (light + 0.05) / (dark + 0.05);
}

/// What a mark looks like on a page. Of selected text, an opaque colour lets the page through.
Color Mark(const ThemeDefinition& theme, std::u16string_view key, Color page) {
    // The theme must have this key, with a background.
    Color mark = *theme.StyleMappings().find(key)->second.background;
    bool isSelection = mark.a == 255;
    double share = isSelection ? editor::DisplayItemDefaults::SelectedTextBackgroundOpacity : mark.a / 255.0;
    // With a share of 0.5, 200 above 100 gives 150; fractions are cut off.
    auto mix = [&](uint8_t above, uint8_t below) { return uint8_t(above * share + below * (1 - share)); };
    return {255, mix(mark.r, page.r), mix(mark.g, page.g), mix(mark.b, page.b)};
}

TEST(Themes, AreReadable) {
    for (ThemeName name : {ThemeName::Dark, ThemeName::Light, ThemeName::Obsidian}) {
        auto theme = ThemeHelper::LoadThemeDefinition(name);
        const HighlightingStyleMapping& plain = theme.StyleMappings().at(u"PlainText");
        // The ruler belongs to the page.
        const HighlightingStyleMapping& ruler = theme.StyleMappings().at(u"IndicatorMargin");
        EXPECT_LT(Contrast(*ruler.background, *plain.background), 2) << int(name);
        const HighlightingStyleMapping& field = theme.StyleMappings().at(u"CodeSnippetField");
        EXPECT_GE(Contrast(*field.background, *plain.foreground), 4) << "fields of snippets, theme " << int(name);
        for (const auto& [key, mapping] : theme.StyleMappings()) {
            // Translucent colours and these three keys are faint on purpose and not held to the
            // contrast of text.
            bool isText = mapping.foreground && mapping.foreground->a == 255 && key != u"VisibleWhitespace" &&
                          key != u"LineNumbers" && key != u"OutliningMarginVerticalRule";
            if (!isText) continue;
            // A style without a background of its own is read on that of the page.
            EXPECT_GE(Contrast(*mapping.foreground, mapping.background.value_or(*plain.background)), 4)
                << base::ToUtf8(key) << " in theme " << int(name);
            // Marks lie on the page's background here, even for styles that have their own, and a
            // lower contrast will do.
            for (auto mark : {u"SelectedText", u"InactiveSelectedText", u"FindMatchHighlight"}) {
                EXPECT_GE(Contrast(*mapping.foreground, Mark(theme, mark, *plain.background)), 2.9)
                    << base::ToUtf8(key) << " in theme " << int(name) << " as " << base::ToUtf8(mark);
            }
        }
    }
}

}  // namespace
}  // namespace veltramond::app
