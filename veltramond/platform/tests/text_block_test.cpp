/*
 * Measures, paints and hit-tests text blocks, some standing alone and some inside a headless host.
 * Without a host a test has to call Measure after a change before it reads the new layout size;
 * with one, the host does the layout and painting, and the test reads pixels, frame counts or
 * sizes. Expected text sizes come from MeasureTextWidth and MeasureFont with an equal font, so no
 * glyph widths are written down here.
 */
#include "veltramond/platform/elements/text_block.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>
#include <limits>

namespace veltramond::platform {
namespace {

TEST(TextBlock, KnowsItsSizeAfterMeasureAlone) {
    auto text = Make<TextBlock>(u"Some text  ");
    text->SetFontFamily({u"DejaVu Sans Mono"});
    text->SetFontSize(20);
    text->Measure({Infinity, Infinity});

    Font font{.family = {u"DejaVu Sans Mono"}, .size = 20};
    // The two trailing blanks count towards the actual width.
    EXPECT_DOUBLE_EQ(text->ActualWidth(), MeasureTextWidth(u"Some text  ", font));
    EXPECT_DOUBLE_EQ(text->ActualHeight(), MeasureFont(font).height);
    EXPECT_DOUBLE_EQ(text->BaselineOffset(), MeasureFont(font).baseline);

    text->SetText(u"Some");
    text->SetTextLineBounds(TextLineBounds::TrimToBaseline);
    text->Measure({std::numeric_limits<double>::max(), std::numeric_limits<double>::max()});
    EXPECT_DOUBLE_EQ(text->ActualWidth(), MeasureTextWidth(u"Some", font));
    // Trimmed to the baseline, the block loses the part below it, so its height is just the
    // distance from the top to the baseline.
    EXPECT_DOUBLE_EQ(text->ActualHeight(), MeasureFont(font).baseline);

    // Zero, negative, huge, infinite and NaN sizes need only get through Measure without an
    // exception; which size results is left open.
    for (double size : {0.0, -5.0, std::numeric_limits<double>::max(), Infinity, std::numeric_limits<double>::quiet_NaN()}) {
        text->SetFontSize(size);
        EXPECT_NO_THROW(text->Measure({Infinity, Infinity})) << size;
    }
}

TEST(TextBlock, IsHitInItsBoxOnly) {
    HeadlessHost host;
    auto panel = Make<StackPanel>();
    auto text = Make<TextBlock>(u"Text");
    text->SetWidth(50);
    text->SetFontSize(20);
    text->SetHorizontalAlignment(HorizontalAlignment::Left);
    panel->Children().Add(text);
    host.SetContent(panel);
    EXPECT_EQ(host.View().HitTest({49, 5}), text);
    // Just past the 50 wide box the answer is null, so the panel around the text is not hit there
    // either.
    EXPECT_EQ(host.View().HitTest({53, 5}), nullptr);
}

TEST(TextBlock, TakesItsFontFromTheControlAround) {
    auto text = Make<TextBlock>(u"Text");
    auto panel = Make<StackPanel>();
    panel->Children().Add(text);
    // The value is set on the panel and read from its child. Setting it again must also make the
    // child's earlier measurement stale, or the second height would equal the first.
    panel->SetValue(TextBlock::FontSizeProperty(), 30.0);
    EXPECT_EQ(text->FontSize(), 30);
    text->Measure({Infinity, Infinity});
    double tall = text->DesiredSize().height;
    panel->SetValue(TextBlock::FontSizeProperty(), 10.0);
    text->Measure({Infinity, Infinity});
    EXPECT_LT(text->DesiredSize().height, tall);
}

TEST(TextBlock, GivesInlinesTheirOwnLooks) {
    auto text = Make<TextBlock>();
    auto bold = Make<Span>();
    bold->SetFontWeight(FontWeight::Bold);
    // A test body is a member of a class derived from testing::Test, whose own Run would hide the
    // element of that name, hence the qualifier.
    auto run = Make<platform::Run>(u"wide");
    bold->Inlines().Add(run);
    text->Inlines().Add(Make<platform::Run>(u"one "));
    text->Inlines().Add(bold);
    text->Measure({Infinity, Infinity});
    Font font{.family = FontFamily::Interface};
    Font boldFont = font;
    boldFont.weight = FontWeight::Bold;
    // The span makes only its own run bold, so each part is measured with its own weight and the
    // widths are added.
    EXPECT_NEAR(text->ActualWidth(), MeasureTextWidth(u"one ", font) + MeasureTextWidth(u"wide", boldFont), 0.5);

    // A change deep inside is seen.
    run->SetText(u"wider");
    text->Measure({Infinity, Infinity});
    EXPECT_NEAR(text->ActualWidth(), MeasureTextWidth(u"one ", font) + MeasureTextWidth(u"wider", boldFont), 0.5);
    // Setting the text replaces the inlines: the width is then that of the new text alone, in the
    // regular weight.
    text->SetText(u"plain");
    text->Measure({Infinity, Infinity});
    EXPECT_DOUBLE_EQ(text->ActualWidth(), MeasureTextWidth(u"plain", font));
}

TEST(TextBlock, FollowsTheBrushesOfItsInlines) {
    HeadlessHost host({100, 40});
    auto brush = Make<SolidColorBrush>(Colors::Black);
    auto run = Make<platform::Run>(u"text");
    run->SetForeground(brush);
    auto text = Make<TextBlock>();
    text->Inlines().Add(run);
    host.SetContent(text);
    int frames = host.FrameCount();
    // The brush is reached only through the run's foreground, yet its change must lead to exactly
    // one more frame.
    brush->SetColor(Colors::Gray);
    host.RunUntilIdle();
    EXPECT_EQ(host.FrameCount(), frames + 1);
}

TEST(TextBlock, PaintsInlinesAnewAlsoWhenTheyTakeTheSameRoom) {
    HeadlessHost host({100, 20});
    auto text = Make<TextBlock>(u"");
    text->Inlines().Add(Make<platform::Run>(u"one"));
    host.SetContent(text);
    int frames = host.FrameCount();
    text->Inlines().Clear();
    text->Inlines().Add(Make<platform::Run>(u"two"));
    host.Advance(std::chrono::milliseconds(50));
    // Clearing and adding are separate changes, so the test asks for more frames than before and
    // not for an exact number.
    EXPECT_GT(host.FrameCount(), frames);
}

TEST(TextBlock, LeavesNothingOfALongerText) {
    HeadlessHost host;
    auto panel = Make<StackPanel>();
    for (auto alignment : {TextAlignment::Left, TextAlignment::Right}) {
        auto text = Make<TextBlock>(u"Reading a great many files of this folder");
        text->SetWidth(60);
        text->SetTextAlignment(alignment);
        panel->Children().Add(text);
    }
    host.SetContent(panel);
    auto isClean = [&] {
        for (int x = 0; x < 800; ++x) {
            // A block 60 wide in the middle of 800 columns covers 370 to 430. Columns 341 to 459
            // are skipped, so the scan looks only at places at least 30 away from the box, where
            // ink can come only from text that ran over.
            if (std::abs(x - 400) < 60) continue;
            for (int y = 0; y < 40; ++y) {
                if (host.Picture().PixelAt(x, y) != Colors::White) return false;
            }
        }
        return true;
    };
    // The long text must first have left ink out there, or the white picture at the end would
    // prove nothing.
    EXPECT_FALSE(isClean());
    for (const auto& text : panel->Children()) As<TextBlock>(text)->SetText(u"Ready");
    host.RunUntilIdle();
    EXPECT_TRUE(isClean());
}

TEST(TextBlock, PutsAnEllipsisWhereRoomEnds) {
    HeadlessHost host({60, 40});
    auto text = Make<TextBlock>(u"A long line of text");
    text->SetVerticalAlignment(VerticalAlignment::Top);
    host.SetContent(text);
    EXPECT_FALSE(text->IsTextTrimmed());
    // Without trimming, the actual width is that of the whole line, even beyond the 60 of the
    // host; with each trimming below it is exactly the room there is.
    EXPECT_GT(text->ActualWidth(), 60);

    for (auto trimming : {TextTrimming::CharacterEllipsis, TextTrimming::WordEllipsis, TextTrimming::MiddleEllipsis,
                          TextTrimming::StartEllipsis}) {
        text->SetTextTrimming(trimming);
        host.RunUntilIdle();
        EXPECT_TRUE(text->IsTextTrimmed());
        EXPECT_EQ(text->ActualWidth(), 60);
    }
    host.Resize({400, 40});
    // The last trimming is still set, but at 400 the whole line fits, so the flag has to go back
    // to false.
    EXPECT_FALSE(text->IsTextTrimmed());
}

TEST(TextBlock, AlignsItsLines) {
    HeadlessHost host({200, 40});
    auto text = Make<TextBlock>(u"I");
    host.SetContent(text);
    // Goes through the picture column by column, so the first pixel that is not white gives the
    // left edge of the ink; -1 stands for a blank picture.
    auto inkStart = [&] {
        for (int x = 0; x < 200; ++x) {
            for (int y = 0; y < 40; ++y) {
                if (host.Picture().PixelAt(x, y) != Colors::White) return x;
            }
        }
        return -1;
    };
    EXPECT_LT(inkStart(), 5);
    text->SetTextAlignment(TextAlignment::Center);
    host.RunUntilIdle();
    // The room is 200 wide, so a narrow letter in the middle starts slightly left of 100.
    EXPECT_NEAR(inkStart(), 99, 3);
    text->SetTextAlignment(TextAlignment::Right);
    host.RunUntilIdle();
    EXPECT_GT(inkStart(), 190);
}

}  // namespace
}  // namespace veltramond::platform
