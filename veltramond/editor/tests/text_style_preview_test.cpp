/*
 * Checks that a preview paints the background of its own style, falls back to the registry's plain
 * text style, and follows later changes to either style object. The pixel in the upper left corner
 * stands for the background. At the end the size is compared for a short and an empty text.
 */
#include "veltramond/editor/view/text_style_preview.h"

#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

TEST(TextStylePreview, ShowsTheStyleAsItIsNow) {
    RegisterTypes();
    platform::HeadlessHost host({200, 60});
    platform::ViewContext::Scope scope(host.View());
    auto registry = Make<HighlightingStyleRegistry>();
    constexpr Color Paper = Color::FromArgb(0xFFF0E0D0);
    auto plain = Make<HighlightingStyle>(platform::Colors::Black, Paper);
    registry->Register(DisplayItemClassificationTypes::PlainText(), plain);
    auto preview = Make<TextStylePreview>();
    preview->SetHighlightingStyleRegistry(registry);
    preview->SetHorizontalAlignment(platform::HorizontalAlignment::Left);
    preview->SetVerticalAlignment(platform::VerticalAlignment::Top);
    host.SetContent(preview);
    // Layout and painting must be done before the pixel is read, so each call lets the host finish
    // first.
    auto corner = [&] {
        host.RunUntilIdle();
        return host.Picture().PixelAt(0, 0);
    };
    EXPECT_EQ(corner(), Paper);

    auto style = Make<HighlightingStyle>(platform::Colors::Black, platform::Colors::Gray);
    preview->SetHighlightingStyle(style);
    EXPECT_EQ(corner(), platform::Colors::Gray);
    // The style has no background of its own now, so that of the plain text shows again.
    style->SetBackground(std::nullopt);
    EXPECT_EQ(corner(), Paper);
    plain->SetBackground(platform::Colors::Black);
    EXPECT_EQ(corner(), platform::Colors::Black);

    double width = preview->ActualWidth();
    preview->SetText(u"Ab");
    host.RunUntilIdle();
    EXPECT_LT(preview->ActualWidth(), width);
    preview->SetText(u"");
    host.RunUntilIdle();
    EXPECT_EQ(preview->RenderSize(), Size(2, 0));
}

}  // namespace
}  // namespace veltramond::editor
