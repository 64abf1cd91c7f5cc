/*
 * Checks where a popup lands beside a target of 50 by 20 in a window of 1000 by 500. The target is
 * moved on a canvas and laid out again, and then SetPosition works out the popup's offsets from
 * the placement, changing to the opposite side where the wanted one has no room.
 */
#include "veltramond/ui/elements/popup_extensions.h"

#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::Box;
using platform::Canvas;
using platform::PlacementMode;

TEST(PopupExtensions, PlacesPopupsBesideTheirTarget) {
    platform::HeadlessHost host({1000, 500});
    auto canvas = Make<Canvas>();
    auto target = Make<Box>(Size(50, 20));
    canvas->Children().Add(target);
    host.SetContent(canvas);
    auto popup = Make<platform::Popup>();
    popup->SetChild(Make<Box>(Size(200, 100)));
    PopupExtensions::SetPlacementTarget(*popup, target);
    platform::ViewContext::Scope view(host.View());
    popup->SetIsOpen(true);

    // At (10, 450) Bottom would end at 450 + 20 + 100 = 570, so the popup goes above, to 450 - 100
    // = 350. Along the other axis it is only pushed back: from x = 900 to 1000 - 200 = 800.
    struct {
        PlacementMode placement;
        Point target;
        Point popup;
    } cases[] = {
        {PlacementMode::Bottom, {10, 10}, {10, 30}},   {PlacementMode::Bottom, {900, 10}, {800, 30}},
        {PlacementMode::Bottom, {10, 450}, {10, 350}}, {PlacementMode::Top, {10, 450}, {10, 350}},
        {PlacementMode::Top, {10, 50}, {10, 70}},      {PlacementMode::Right, {10, 450}, {60, 400}},
        {PlacementMode::Right, {900, 10}, {700, 10}},  {PlacementMode::Left, {300, 10}, {100, 10}},
        {PlacementMode::Left, {100, 10}, {150, 10}},
    };
    for (const auto& [placement, place, expected] : cases) {
        Canvas::SetLeft(*target, place.x);
        Canvas::SetTop(*target, place.y);
        canvas->UpdateLayout();
        PopupExtensions::SetPlacement(*popup, placement);
        // An empty rectangle stands for the whole target.
        PopupExtensions::SetPosition(*popup, Rect::Empty);
        EXPECT_EQ(Point(popup->HorizontalOffset(), popup->VerticalOffset()), expected) << place.x << ' ' << place.y;
    }

    // A tall one has no room on either side, and still must not lose its first rows.
    popup->SetChild(Make<Box>(Size(200, 300)));
    Canvas::SetTop(*target, 250);
    canvas->UpdateLayout();
    popup->Child()->UpdateLayout();
    PopupExtensions::SetPlacement(*popup, PlacementMode::Bottom);
    PopupExtensions::SetPosition(*popup, Rect::Empty);
    // Below the target the popup would end at 570, and above it would begin at -50, so it starts
    // at the window's top edge.
    EXPECT_EQ(popup->VerticalOffset(), 0);

    Canvas::SetTop(*target, 10);
    canvas->UpdateLayout();
    // The rectangle is relative to the target, which still has x = 100 from the last case. That
    // gives 100 + 5 across and 10 + 5 + 10 down.
    PopupExtensions::SetPosition(*popup, Rect(5, 5, 10, 10));
    EXPECT_EQ(Point(popup->HorizontalOffset(), popup->VerticalOffset()), Point(105, 25));
}

}  // namespace
}  // namespace veltramond::ui
