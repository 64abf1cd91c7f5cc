/*
 * Checks a RichTextBlock in a headless window: where embedded elements stand in the line, whether
 * later changes to a paragraph are noticed, which clicks hit a link, and whether markup builds the
 * same text. Expected places are computed from the measures of the interface font and not written
 * as fixed numbers, so they hold for whichever font that is.
 */
#include "veltramond/platform/elements/rich_text_block.h"

#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

// Takes the list by value and moves its parts into the paragraph. An empty list gives an empty
// paragraph.
Ref<Paragraph> MakeParagraph(std::vector<Ref<Inline>> inlines) {
    auto paragraph = Make<Paragraph>();
    for (auto& part : inlines) paragraph->Inlines().Add(std::move(part));
    return paragraph;
}

TEST(RichTextBlock, PutsElementsOnTheBaseline) {
    HeadlessHost host({400, 100});
    auto text = Make<RichTextBlock>();
    text->SetVerticalAlignment(VerticalAlignment::Top);
    auto symbol = Make<Box>(Size(16, 30));
    auto container = Make<InlineUIContainer>();
    container->SetChild(symbol);
    // Run needs its namespace because testing::Test, from which a test body's class derives, has a
    // member of that name.
    text->Blocks().Add(MakeParagraph({Make<platform::Run>(u"before "), container, Make<platform::Run>(u" after")}));
    host.SetContent(text);

    Font font{.family = FontFamily::Interface};
    // The upper left corner of the symbol in the coordinates of the text. Its height is 30, so y +
    // 30 is its lower edge, which must lie on the baseline.
    Point place = symbol->TransformToVisual(text.get()).Transform({});
    EXPECT_NEAR(place.x, MeasureTextWidth(u"before ", font), 0.01);
    EXPECT_DOUBLE_EQ(place.y + 30, text->BaselineOffset());
    EXPECT_GT(text->ActualHeight(), 30);

    // An element that grows makes room for itself; one that leaves the text leaves the tree.
    symbol->wish = {50, 30};
    symbol->InvalidateMeasure();
    host.RunUntilIdle();
    EXPECT_EQ(symbol->RenderSize(), Size(50, 30));
    text->Blocks().Clear();
    host.RunUntilIdle();
    EXPECT_EQ(symbol->VisualParent(), nullptr);
}

TEST(RichTextBlock, FollowsItsParagraphsAsLongAsItHasThem) {
    HeadlessHost host({400, 100});
    auto text = Make<RichTextBlock>();
    auto paragraph = MakeParagraph({});
    text->Blocks().Add(paragraph);
    host.SetContent(text);
    paragraph->Inlines().Add(Make<platform::Run>(u"new"));
    EXPECT_TRUE(host.View().HasWork());

    text->Blocks().Clear();
    // Finishes the work that removing the paragraph caused, so that work found afterwards could
    // come from nothing but the next change.
    host.RunUntilIdle();
    paragraph->Inlines().Add(Make<platform::Run>(u"newer"));
    EXPECT_FALSE(host.View().HasWork());
}

TEST(RichTextBlock, FollowsLinks) {
    HeadlessHost host({400, 100});
    auto text = Make<RichTextBlock>();
    auto link = Make<Hyperlink>();
    link->Inlines().Add(Make<platform::Run>(u"a link"));
    text->Blocks().Add(MakeParagraph({Make<platform::Run>(u"text ")}));
    text->Blocks().Add(MakeParagraph({link, Make<platform::Run>(u" and more")}));
    host.SetContent(text);

    int clicks = 0;
    auto click = link->Click().Subscribe([&](Hyperlink&, std::nullptr_t) { ++clicks; });
    // Both paragraphs take one line, so their middles are at 0.5 and 1.5 line heights. The first
    // click hits plain text, the second the link, the third the words after it, which leaves one
    // click on the link.
    double lineHeight = MeasureFont({.family = FontFamily::Interface}).height;
    host.Click(Point(10, lineHeight / 2));
    host.Click(Point(10, lineHeight * 1.5));
    host.Click(Point(60, lineHeight * 1.5));
    EXPECT_EQ(clicks, 1);
}

TEST(RichTextBlock, IsReadFromMarkup) {
    // Must come before the markup, whose element names are looked up among the registered types.
    RegisterTypes();
    auto text = As<RichTextBlock>(Markup::Build(
        R"(<RichTextBlock xmlns="platform"><Paragraph><Run Text="one "/><Bold><Run Text="two"/></Bold></Paragraph></RichTextBlock>)"));
    ASSERT_NE(text, nullptr);
    // Measured without a window. 1000 is wide enough to keep everything on one line.
    text->Measure({1000, 1000});
    Font font{.family = FontFamily::Interface};
    Font bold = font;
    bold.weight = FontWeight::Bold;
    EXPECT_NEAR(text->ActualWidth(), MeasureTextWidth(u"one ", font) + MeasureTextWidth(u"two", bold), 0.01);
}

}  // namespace
}  // namespace veltramond::platform
