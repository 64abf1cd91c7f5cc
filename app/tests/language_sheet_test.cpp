/*
 * Paints every language sample in the colours of a theme into one grid and saves a PNG per theme
 * to the test's temporary folder. Each theme fills a registry of styles, each coloured range of a
 * sample looks up its style there, and the layout built from them is drawn into the sample's cell.
 * The checks are coarse: at least three distinct text colours per sample, and a successful save.
 * Whether the colours suit each other is left to whoever opens the picture.
 */
#include "app/core/themes/theme_definition.h"
#include "app/tests/colored_text.h"
#include "app/tests/language_samples.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/text/model/syntax_language.h"

#include <gtest/gtest.h>
#include <set>

namespace veltramond::app {
namespace {

using editor::HighlightingStyleRegistry;
using platform::CanvasTextLayout;
using platform::Point;

constexpr int Columns = 3;
constexpr double CellWidth = 640;
constexpr double CellHeight = 290;

/// Draws a sample and answers with the colours of its text.
std::set<uint32_t> Draw(platform::DrawingSession& session, Point place, const LanguageSample& sample,
                        HighlightingStyleRegistry& registry, const editor::HighlightingStyle& plain) {
    const platform::CanvasTextFormat format{.font = {.size = 13}};
    // The marks have to go first: the ranges from Color are offsets into this very string, and the
    // layout is built from it too.
    std::u16string text = Unmark(sample.marked);
    CanvasTextLayout layout(text, format, CellWidth);
    std::set<uint32_t> colors;
    for (const ColoredRange& each : Color(sample.LoadLanguage(), text)) {
        // A range without a type, or whose type has no style, keeps the plain foreground and adds
        // nothing to the colours counted by the test.
        auto style = each.type ? registry.GetHighlightingStyle(*each.type) : nullptr;
        if (!style) continue;
        int start = each.range.startOffset;
        int length = each.range.AbsoluteLength();
        if (auto color = style->Foreground()) {
            layout.SetBrush(start, length, base::Make<platform::SolidColorBrush>(*color));
            colors.insert(color->ToArgb());
        }
        if (style->Bold() == true) layout.SetFontWeight(start, length, platform::FontWeight::Bold);
        if (style->Italic() == true) layout.SetFontStyle(start, length, platform::FontStyle::Italic);
        if (!style->Background()) continue;
        // Backgrounds are painted while the ranges are walked, before the text is drawn, or they
        // would cover the letters. A range across several lines has one rectangle for each region.
        for (const auto& region : layout.GetCharacterRegions(start, length))
            session.FillRectangle(
                {place.x + region.bounds.x, place.y + region.bounds.y, region.bounds.width, region.bounds.height},
                *style->Background());
    }
    session.DrawTextLayout(layout, place, *plain.Foreground());
    return colors;
}

/// Leaves a picture of all languages in each theme, to be looked at after every change of colours.
TEST(LanguageSheet, ShowsEveryLanguageInColor) {
    for (ThemeName name : {ThemeName::Dark, ThemeName::Light, ThemeName::Obsidian}) {
        auto registry = base::Make<HighlightingStyleRegistry>();
        ThemeHelper::LoadThemeDefinition(name).ApplyTo(*registry);
        auto plain = registry->GetHighlightingStyle(*registry->GetClassificationType(u"PlainText"));

        // Rounds up, so a last row that is only partly filled still gets its height: 7 samples
        // give (7 + 2) / 3 = 3 rows.
        int rows = (std::size(Samples) + Columns - 1) / Columns;
        auto sheet = base::Make<platform::CanvasRenderTarget>(platform::Size(Columns * CellWidth, rows * CellHeight), 144);
        {
            // The block ends the session before the sheet is saved.
            auto session = sheet->CreateDrawingSession();
            session.Clear(*plain->Background());
            for (size_t index = 0; index < std::size(Samples); ++index) {
                // Cells fill row by row: index 4 is column 1 of row 1, which puts its text at 16 +
                // 640 = 656 and 16 + 290 = 306.
                Point place(16 + index % Columns * CellWidth, 16 + index / Columns * CellHeight);
                EXPECT_GE(Draw(session, place, Samples[index], *registry, *plain).size(), 3u)
                    << base::ToUtf8(Samples[index].language);
            }
        }
        std::u16string file = base::TypeOf<ThemeName>().FormatMember(int64_t(name)) + u"_languages.png";
        EXPECT_TRUE(sheet->Save(testing::TempDir() + base::ToUtf8(file)));
    }
}

}  // namespace
}  // namespace veltramond::app
