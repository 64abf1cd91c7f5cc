/*
 * Checks a rating through its stars: each test changes the value, average, items or input and
 * reads the row of stars back as a short string. A value hides the average, and the pointer's
 * preview hides both until it is clicked or moves away. Stars exist only as descendants in the
 * visual tree, so layout has to run before they are looked up or measured.
 */
#include "veltramond/editboxes/rating/rating.h"

#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::editboxes {
namespace {

class RatingTest : public EditBoxTest {
protected:
    /// A letter for the state of each star, and the fraction of one that is not full.
    static std::string Stars(const Rating& rating) {
        std::string stars;
        for (const auto& item : ui::VisualTreeHelperExtended::GetAllDescendants<RatingItem>(rating)) {
            // The state is used as an index, so the letters must keep the order of the enum: N for
            // not filled, A under the pointer, v for the average, S for a set value.
            stars += "NAvS"[static_cast<int>(item->State())];
            // A part of a star follows as a percentage, so 0.4 gives "40". Adding 0.5 rounds, as
            // the product may lie just below 40.
            if (item->Fraction() < 1) stars += std::to_string(static_cast<int>(item->Fraction() * 100 + 0.5));
        }
        return stars;
    }
};

TEST_F(RatingTest, ShowsTheAverageUntilThereIsAValue) {
    // Three full stars, 40 percent of the fourth and an empty fifth.
    auto rating = Add<Rating>([](auto& self) { self.SetAverageValue(3.4); });
    EXPECT_EQ(Stars(*rating), "vvvv40N");
    // Unlike an average, a value fills whole stars, so 2.5 lights three.
    rating->SetValue(2.5);
    EXPECT_EQ(Stars(*rating), "SSSNN");
    rating->SetItemCount(3);
    EXPECT_EQ(Stars(*rating), "SSS");
    // The average of 3.4 returns, and is more than the three stars left can show.
    rating->ClearValueCommand()->Execute(nullptr);
    EXPECT_EQ(Stars(*rating), "vvv");
}

TEST_F(RatingTest, TakesItemsOfItsOwn) {
    auto rating = platform::Markup::Build<Rating>(
        "<Rating xmlns='editboxes' Value='2'><RatingItem Width='40'/><RatingItem/><RatingItem/></Rating>");
    // Built from markup and not through Add, so the test has to put it into the panel itself.
    panel->Children().Add(rating);
    host.RunUntilIdle();
    EXPECT_EQ(Stars(*rating), "SSN");
    EXPECT_EQ(rating->ItemCount(), 3);
    EXPECT_EQ(rating->Items()[0]->RenderSize().width, 40);
    rating->Items().Add(Make<RatingItem>());
    // There are four items by now, so only one is added. The width of 40 that remains below shows
    // that the first was not replaced.
    rating->SetItemCount(5);
    host.RunUntilIdle();
    EXPECT_EQ(Stars(*rating), "SSNNN");
    EXPECT_EQ(rating->Items()[0]->RenderSize().width, 40);
}

TEST_F(RatingTest, IsPaleWhileItIsDisabled) {
    auto rating = Add<Rating>();
    auto stars = ui::VisualTreeHelperExtended::GetDescendant<RatingPanel>(*rating);
    // Disabled comes first, so the second round proves that the stars become opaque again.
    for (bool isEnabled : {false, true}) {
        rating->SetIsEnabled(isEnabled);
        EXPECT_EQ(stars->Opacity() == 1, isEnabled);
    }
}

TEST_F(RatingTest, AColumnFillsFromBelow) {
    auto rating = Add<Rating>([](auto& self) {
        self.SetOrientation(platform::Orientation::Vertical);
        self.SetAverageValue(2.5);
    });
    auto stars = ui::VisualTreeHelperExtended::GetAllDescendants<RatingItem>(*rating);
    // The vertical axis points down, so a positive distance means the fifth star lies above the
    // fourth.
    auto distance = [&] { return host.CenterOf(*stars[3]).y - host.CenterOf(*stars[4]).y; };
    double before = distance();
    EXPECT_GT(before, 0);
    ui::VisualTreeHelperExtended::GetDescendant<RatingPanel>(*rating)->SetSpacing(6);
    host.RunUntilIdle();
    EXPECT_EQ(distance(), before + 6);
}

TEST_F(RatingTest, FollowsPointerAndKeys) {
    auto rating = Add<Rating>([](auto& self) { self.SetValue(4.0); });
    auto stars = ui::VisualTreeHelperExtended::GetAllDescendants<RatingItem>(*rating);
    // A point just inside the second star, in window coordinates. Two stars light up while the
    // value is still 4.
    host.MovePointer(stars[1]->TransformToVisual(nullptr).Transform(Point{5, 5}));
    EXPECT_EQ(Stars(*rating), "AANNN");
    host.PressPointer();
    host.ReleasePointer();
    EXPECT_EQ(rating->Value(), 2);
    // Far from the stars, which ends the preview and shows the clicked value.
    host.MovePointer({399, 599});
    EXPECT_EQ(Stars(*rating), "SSNNN");

    host.PressKey(VirtualKey::Right);
    EXPECT_EQ(rating->Value(), 3);
    // Five steps down from 3 stop at 1 and do not clear the value.
    for (int i = 0; i < 5; i++) host.PressKey(VirtualKey::Left);
    EXPECT_EQ(rating->Value(), 1);
    rating->SetValue(std::nullopt);
    host.PressKey(VirtualKey::Right);
    EXPECT_EQ(rating->Value(), 5);
}

}  // namespace
}  // namespace veltramond::editboxes
