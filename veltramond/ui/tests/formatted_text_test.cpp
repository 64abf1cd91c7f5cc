/*
 * Tests that text measured without an element agrees with a TextBlock that shows the same word in
 * the same font and size.
 */
#include "veltramond/ui/drawing/formatted_text.h"

#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

TEST(FormattedText, MeasuresALine) {
    platform::HeadlessHost host;  // starts the fonts
    TypefaceEx typeface{.fontFamily = {u"DejaVu Sans Mono"}};
    FormattedText word(u"word", typeface, 20, nullptr);
    FormattedText wordAndBlank(u"word ", typeface, 20, nullptr);
    // In a monospaced font five characters take 5/4 of the width of four, so the trailing blank
    // has to count in full.
    EXPECT_NEAR(wordAndBlank.WidthIncludingTrailingWhitespace(), word.WidthIncludingTrailingWhitespace() * 5 / 4, 0.1);
    EXPECT_EQ(word.Text(), u"word");

    // A region's box stands on the line around it, whatever the sizes.
    auto shown = Make<platform::TextBlock>(u"word");
    shown->SetFontFamily(typeface.fontFamily);
    shown->SetFontSize(20);
    shown->Measure({1000, 1000});
    EXPECT_EQ(word.Height(), shown->DesiredSize().height);
    // The height must match exactly, the baseline to within one percent of it.
    EXPECT_NEAR(word.Baseline(), shown->BaselineOffset(), word.Height() / 100);
}

}  // namespace
}  // namespace veltramond::ui
