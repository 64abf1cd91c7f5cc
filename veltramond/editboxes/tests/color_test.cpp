/*
 * Tests the colour controls: the picker that joins RGB, hue, saturation, brightness and alpha, its
 * square and slider, and the text box with its popup. The components are several views of one
 * value, so the tests change one and read the others, by property, pointer, key or text. Much of
 * it guards against loss, as when a grey has no hue of its own or a text box shows a rounded
 * number.
 */
#include "veltramond/editboxes/boxes/number_edit_box.h"
#include "veltramond/editboxes/colors/color_edit_box.h"
#include "veltramond/editboxes/colors/color_picker.h"
#include "veltramond/editboxes/colors/hue_picker.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/controls/scroll_viewer.h"

#include <random>

namespace veltramond::editboxes {
namespace {

using platform::Colors;

class ColorTest : public EditBoxTest {};

TEST_F(ColorTest, KeepsAllComponentsTogether) {
    auto picker = Add<ColorPicker>();
    int changeCount = 0;
    auto changed = picker->ValueChanged().Subscribe([&](auto&, auto) { changeCount++; });

    // White has no hue, so the picker has to remember 120 apart from the colour to find its way
    // back to green. Each of the three calls raises ValueChanged once, however many components
    // move with it.
    picker->SetValue(Color::FromRgb(0x00FF00));
    EXPECT_EQ(picker->Hue(), 120);
    picker->SetSaturation(0);
    EXPECT_EQ(picker->Value(), Colors::White);
    picker->SetSaturation(1);
    EXPECT_EQ(picker->Value(), Color::FromRgb(0x00FF00));  // a grey in between keeps the hue
    EXPECT_EQ(changeCount, 3);

    // A component above 255 is refused and not cut to 255, which would have given yellow.
    picker->SetR(300);
    EXPECT_EQ(picker->Value(), Color::FromRgb(0x00FF00));
    // Half of 255 is 127.5 and G becomes 127, yet the brightness is still read as 0.5 and not as
    // 127/255.
    picker->SetBrightness(0.5);
    EXPECT_EQ(picker->G(), 127);
    EXPECT_EQ(picker->Brightness(), 0.5);

    picker->SetA(128);
    // Turning alpha off makes a half transparent colour opaque.
    picker->SetIsAlphaEnabled(false);
    EXPECT_EQ(picker->Value()->a, 255);

    // Without a value the components are those of pure red, so setting G to 128 gives FF8000 and
    // not 008000.
    picker->SetValue(std::nullopt);
    EXPECT_EQ(picker->G(), 0);
    picker->SetG(128);
    EXPECT_EQ(picker->Value(), Color::FromRgb(0xFF8000));
}

TEST_F(ColorTest, HueOfGreySurvivesInTheTextBoxes) {
    auto picker = Add<ColorPicker>();
    picker->SetValue(Color::FromRgb(0x3366CC));
    // For 3366CC this is 220: blue is the largest part, and 240 less 60 * 51/153 remains. The grey
    // set below has no hue, so this one must stay.
    double hue = picker->Hue();
    picker->SetTextInputMode(ColorPickerTextInputMode::Hsb);
    host.RunUntilIdle();
    picker->SetValue(Color::FromRgb(0x808080));
    host.RunUntilIdle();
    EXPECT_EQ(picker->Hue(), hue);
    // The brightness box shows 50 for 128/255, about 50.2 percent. The rounded number must not be
    // written back into the colour.
    EXPECT_EQ(picker->Value(), Color::FromRgb(0x808080));

    auto boxes = ui::VisualTreeHelperExtended::GetAllDescendants<DoubleEditBox>(*picker);
    ASSERT_EQ(boxes.size(), 3u);
    EXPECT_EQ(Shown(*boxes[0]), "220");
    EXPECT_EQ(Shown(*boxes[2]), "50");
    // The boxes hold hue, saturation and brightness in this order, the last two in percent.
    // Leaving the box commits the 45.
    Enter(*boxes[1], u"45");
    Leave();
    EXPECT_EQ(picker->Saturation(), 0.45);
    EXPECT_EQ(picker->Hue(), hue);
}

TEST_F(ColorTest, AnyColorIsReadBackAsItWasPicked) {
    auto picker = Add<ColorPicker>();
    picker->SetTextInputMode(ColorPickerTextInputMode::Hsb);
    auto text = ui::VisualTreeHelperExtended::GetDescendant<ColorEditBox>(*picker);
    auto square = ui::VisualTreeHelperExtended::GetDescendant<SaturationBrightnessPicker>(*picker);
    Point middle = host.CenterOf(*square);
    std::mt19937 random(Seed());
    // Waiting first gives the bound text boxes the chance to disturb the colour, which the first
    // comparison would catch. White is set in between so that entering the same text again is a
    // real change.
    auto check = [&](std::optional<Color> color) {
        host.RunUntilIdle();
        EXPECT_EQ(picker->Value(), color);
        auto shown = TextOf(*text).Text();
        picker->SetValue(Colors::White);
        Enter(*text, shown);
        Leave();
        EXPECT_EQ(picker->Value(), color) << base::ToUtf8(shown);
    };
    for (int i = 0; i < Rounds(30); ++i) {
        // The 32 random bits fill alpha too, so transparent colours are tried as well.
        auto color = Color::FromArgb(random());
        picker->SetValue(color);
        check(color);
        // Each offset lies between -40 and 39. The cast comes before the subtraction because the
        // generator's numbers are unsigned and would wrap instead of turning negative.
        host.MovePointer({middle.x + static_cast<int>(random() % 80) - 40, middle.y + static_cast<int>(random() % 80) - 40});
        host.PressPointer();
        host.ReleasePointer();
        check(picker->Value());
    }
}

TEST_F(ColorTest, PicksSaturationAndBrightnessByPointerAndKeys) {
    auto picker = Add<SaturationBrightnessPicker>();
    int changes = 0;
    auto count = [&](auto&, auto) { ++changes; };
    Subscription told[] = {picker->SaturationChanged().Subscribe(count), picker->BrightnessChanged().Subscribe(count)};
    Point origin = picker->TransformToVisual(nullptr).Transform(Point{0, 0});
    double width = picker->ActualWidth();
    double height = picker->ActualHeight();
    // Brightness is 1 at the top edge, so a quarter of the way down means 0.75.
    host.MovePointer({origin.x + width / 4, origin.y + height / 4});
    host.PressPointer();
    EXPECT_NEAR(picker->Saturation(), 0.25, 0.01);
    EXPECT_NEAR(picker->Brightness(), 0.75, 0.01);
    // The button is still held, so the square follows the pointer beyond its edge and brightness
    // stops at 1.
    host.MovePointer({origin.x + width / 2, origin.y - 50});
    host.ReleasePointer();
    EXPECT_NEAR(picker->Saturation(), 0.5, 0.01);
    EXPECT_EQ(picker->Brightness(), 1);
    // The press and the move changed both properties, which makes four events. The release adds
    // none.
    EXPECT_EQ(changes, 4);

    // End goes to the lower right corner, from where PageUp raises brightness by 0.05 and Right
    // finds saturation at its limit.
    host.PressKey(VirtualKey::End);
    EXPECT_EQ(picker->Saturation(), 1);
    EXPECT_EQ(picker->Brightness(), 0);
    host.PressKey(VirtualKey::PageUp);
    EXPECT_NEAR(picker->Brightness(), 0.05, 1e-9);
    host.PressKey(VirtualKey::Right);
    EXPECT_EQ(picker->Saturation(), 1);
}

TEST_F(ColorTest, PicksAnOpacity) {
    auto slider = Add<AlphaSlider>();
    Point origin = slider->TransformToVisual(nullptr).Transform(Point{0, 0});
    host.MovePointer({origin.x + slider->ActualWidth() / 5, origin.y + 5});
    host.PressPointer();
    host.ReleasePointer();
    // A fifth of 255.
    EXPECT_EQ(slider->A(), 51);
    host.PressKey(VirtualKey::PageDown);
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(slider->A(), 36);
    host.PressKey(VirtualKey::End);
    EXPECT_EQ(slider->A(), 255);
}

TEST_F(ColorTest, BoxReadsColorsAndShowsThem) {
    auto box = Add<ColorEditBox>([](auto& self) { self.SetValue(Color::FromArgb(0x80FF0000)); });
    EXPECT_EQ(Shown(*box), "#80FF0000");
    // Switching alpha off alters both the text and the value.
    box->SetIsAlphaEnabled(false);
    EXPECT_EQ(Shown(*box), "#FF0000");
    EXPECT_EQ(box->Value(), Color::FromRgb(0xFF0000));

    // Three digits without "#" are enough, each being doubled. The swatch follows while typing,
    // before the box is left.
    Enter(*box, u"0f0");
    EXPECT_EQ(base::As<platform::SolidColorBrush>(box->SwatchBrush())->Color(), Color::FromRgb(0x00FF00));
    Leave();
    EXPECT_EQ(box->Value(), Color::FromRgb(0x00FF00));

    // Empty text is not taken as a colour here, so the old value stays.
    Enter(*box, u"");
    Leave();
    EXPECT_EQ(box->Value(), Color::FromRgb(0x00FF00));
}

TEST_F(ColorTest, PopupComparesWithTheColorBefore) {
    auto box = Add<ColorEditBox>([](auto& self) { self.SetValue(Color::FromRgb(0x0F6CBD)); });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    auto popup = host.View().OpenPopups().front();
    auto picker = ui::VisualTreeHelperExtended::GetDescendant<ColorPicker>(*popup->Child());
    ASSERT_TRUE(picker);
    EXPECT_EQ(picker->ComparisonValue(), Color::FromRgb(0x0F6CBD));
    // The box follows the picker at once, but the comparison colour stays the one the popup was
    // opened with.
    picker->SetHue(0);
    EXPECT_EQ(box->Value(), picker->Value());
    EXPECT_NE(box->Value(), Color::FromRgb(0x0F6CBD));
    EXPECT_EQ(picker->ComparisonValue(), Color::FromRgb(0x0F6CBD));

    // It stays in sight, whatever becomes of the window.
    const auto& content = *popup->Child();
    // With only 4 units to spare the popup has to move to stay within the window.
    host.Resize({content.RenderSize().width + 4, content.RenderSize().height + 4});
    Rect place = content.TransformToVisual(nullptr).TransformBounds(Rect({}, content.RenderSize()));
    EXPECT_TRUE(host.Window().Bounds().Contains(place));
}

TEST_F(ColorTest, APopupScrollsInASmallWindow) {
    auto box = Add<ColorEditBox>();
    box->SetIsPopupOpen(true);
    // The popup stays open while the window changes. At 600 its content fits without scrolling, at
    // 160 it has to scroll, and the lower edge must lie within the window both times.
    for (double height : {600.0, 160.0}) {
        host.Resize({400, height});
        host.RunUntilIdle();
        auto frame = base::As<platform::FrameworkElement>(host.View().OpenPopups().back()->Child());
        auto viewer = ui::VisualTreeHelperExtended::GetDescendant<platform::ScrollViewer>(*frame);
        EXPECT_LE(frame->TransformToVisual(nullptr).Transform({0, frame->ActualHeight()}).y, height);
        EXPECT_EQ(viewer->ScrollableHeight() > 0, height < 200);
        EXPECT_TRUE(
            host.SavePicture(testing::TempDir() + "color_popup_" + std::to_string(static_cast<int>(height)) + ".png"));
    }
}

}  // namespace
}  // namespace veltramond::editboxes
