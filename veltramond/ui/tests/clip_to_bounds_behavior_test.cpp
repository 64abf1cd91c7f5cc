/*
 * Checks that a clip rectangle keeps the size of its element, and that an optional override
 * outranks the plain setting until it is nullopt again. A new size reaches the clip through the
 * host's layout, so RunUntilIdle comes before the clip is read.
 */
#include "veltramond/ui/elements/clip_to_bounds_behavior.h"

#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::Box;
using platform::Canvas;

TEST(ClipToBoundsBehavior, FollowsTheSize) {
    platform::HeadlessHost host({400, 400});
    auto canvas = Make<Canvas>();
    auto box = Make<Box>(Size(100, 50));
    canvas->Children().Add(box);
    host.SetContent(canvas);
    auto clip = [&] { return box->Clip() ? box->Clip()->Bounds() : Rect::Empty; };

    ClipToBoundsBehavior::SetClipToBounds(*box, true);
    EXPECT_EQ(clip(), Rect(0, 0, 100, 50));
    box->SetWidth(120);
    host.RunUntilIdle();
    EXPECT_EQ(clip(), Rect(0, 0, 120, 50));

    ClipToBoundsBehavior::SetClipToBoundsOverride(*box, false);
    EXPECT_EQ(box->Clip(), nullptr);
    ClipToBoundsBehavior::SetClipToBoundsOverride(*box, std::nullopt);
    EXPECT_EQ(clip(), Rect(0, 0, 120, 50));
    // The resize comes after switching off, because a size handler left behind would bring the
    // clip back.
    ClipToBoundsBehavior::SetClipToBounds(*box, false);
    box->SetWidth(80);
    host.RunUntilIdle();
    EXPECT_EQ(box->Clip(), nullptr);
}

}  // namespace
}  // namespace veltramond::ui
