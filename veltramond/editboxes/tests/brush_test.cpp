/*
 * Tests the editing of brushes on three levels: the slider for gradient stops, the picker around
 * it and the edit box that shows a picker in its popup. MakeGradient supplies brushes whose stops
 * are all black, so another colour shows which stop was changed. Many checks compare references,
 * since it matters whether an edit goes into the brush that was given or into a new one. Stops()
 * puts the state of a slider into one short string.
 */
#include "veltramond/editboxes/brushes/brush_edit_box.h"
#include "veltramond/editboxes/brushes/brush_picker.h"
#include "veltramond/editboxes/brushes/gradient_stop_slider.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/controls/selector.h"

namespace veltramond::editboxes {
namespace {

using platform::Colors;
using platform::GradientStop;
using platform::LinearGradientBrush;

// Adds the stops in the order given, without sorting them. Offsets run from 0 to 1.
Ref<LinearGradientBrush> MakeGradient(std::initializer_list<double> offsets) {
    auto brush = Make<LinearGradientBrush>();
    for (double offset : offsets) brush->GradientStops().Add(Make<GradientStop>(Colors::Black, offset));
    return brush;
}

class BrushTest : public EditBoxTest {
protected:
    /// The stops in percent, with a star at the selected one.
    static std::string Stops(const GradientStopSlider& slider) {
        std::string text;
        int index = 0;
        // The cast isn't checked, so the slider must hold a gradient when this is called.
        for (const auto& stop : std::static_pointer_cast<platform::GradientBrush>(slider.ActiveBrush())->GradientStops()) {
            // Adding a half before cutting off the fraction rounds to the nearest percent. 0.29 *
            // 100 comes out just below 29 in floating point and would otherwise print as 28.
            text += (text.empty() ? "" : " ") + std::to_string(static_cast<int>(stop->Offset() * 100 + 0.5));
            if (index++ == slider.SelectedStopIndex()) text += "*";
        }
        return text;
    }
};

TEST_F(BrushTest, SliderEditsStopsInANewBrush) {
    auto brush = MakeGradient({0, 0.5, 1});
    auto slider = Add<GradientStopSlider>([&](auto& self) {
        // Set before the brush, so that the slider already knows it may not write into it when the
        // brush arrives.
        self.SetCanReuseBrush(false);
        self.SetActiveBrush(brush);
    });
    EXPECT_EQ(Stops(*slider), "0* 50 100");
    slider->SetSelectedStopIndex(1);
    // The new stop goes halfway between the selected one and the next, (50 + 100) / 2 = 75, and
    // becomes the selected one.
    slider->AddStopCommand()->Execute(nullptr);
    EXPECT_EQ(Stops(*slider), "0 50 75* 100");
    // Each offset is mirrored: 0, 50, 75 and 100 become 100, 50, 25 and 0, shown in rising order.
    // The star stays in third place, which is now the stop at 50.
    slider->ReverseStopsCommand()->Execute(nullptr);
    EXPECT_EQ(Stops(*slider), "0 25 50* 100");
    slider->SetSelectedColor(Colors::White);
    slider->SetSelectedStopIndex(3);
    EXPECT_EQ(slider->SelectedColor(), Colors::Black);
    // With the last stop gone, the selection falls back to the one before it, which was made white
    // above.
    slider->RemoveSelectedStopCommand()->Execute(nullptr);
    EXPECT_EQ(Stops(*slider), "0 25 50*");
    EXPECT_EQ(slider->SelectedColor(), Colors::White);
    EXPECT_EQ(brush->GradientStops().Count(), 3);  // the one that was given stays as it was
}

TEST_F(BrushTest, ThumbsMoveAndRemoveStops) {
    auto slider = Add<GradientStopSlider>([](auto& self) { self.SetActiveBrush(MakeGradient({0, 0.5, 1})); });
    auto thumb = ui::VisualTreeHelperExtended::GetAllDescendants<GradientStopThumb>(*slider)[1];
    // A point inside the thumb, turned into the coordinates of the whole view, which are what the
    // pointer works in.
    Point middle = thumb->TransformToVisual(nullptr).Transform(Point{6, 12});
    double width = slider->RenderSize().width;
    host.MovePointer(middle);
    host.PressPointer();
    // A quarter of the width moves the stop by 25 percent, from 50 to 75.
    host.MovePointer({middle.x + width / 4, middle.y});
    EXPECT_EQ(Stops(*slider), "0 75* 100");
    // A full width to the right would lead past the end, so the offset stops at 100. Being 80
    // below the track marks the stop for removal, but it is still there until the pointer is
    // released.
    host.MovePointer({middle.x + width, middle.y + 80});
    EXPECT_EQ(Stops(*slider), "0 100* 100");
    EXPECT_TRUE(thumb->IsDraggingToRemove());
    host.ReleasePointer();
    // The star keeps its index 1, where the former third stop now stands.
    EXPECT_EQ(Stops(*slider), "0 100*");
}

TEST_F(BrushTest, PickerChangesTheKind) {
    auto picker = Add<BrushPicker>();
    EXPECT_TRUE(picker->IsNull());
    picker->SetIsNullAllowed(false);
    EXPECT_EQ(picker->BrushKind(), BrushKind::SolidColor);
    auto kinds = ui::VisualTreeHelperExtended::GetDescendant<platform::Selector>(*picker);
    // The kinds are listed in the order of the enumeration, so its value serves as the index.
    kinds->SetSelectedIndex(static_cast<int>(BrushKind::VerticalLinearGradient));
    host.RunUntilIdle();
    auto brush = std::dynamic_pointer_cast<LinearGradientBrush>(picker->Value());
    ASSERT_TRUE(brush);
    EXPECT_EQ(brush->EndPoint(), (Point{0, 1}));

    picker->SetSelectedColor(Colors::White);
    // Read again, because the edit may have put a new brush in place of the old one. The colour
    // goes to the first stop, and the second keeps the default.
    brush = std::dynamic_pointer_cast<LinearGradientBrush>(picker->Value());
    EXPECT_EQ(brush->GradientStops()[0]->Color(), Colors::White);
    EXPECT_EQ(brush->GradientStops()[1]->Color(), ColorHelper::DefaultColor);
    picker->SetIsGradientAllowed(false);
    EXPECT_EQ(picker->BrushKind(), BrushKind::SolidColor);
}

TEST_F(BrushTest, EditsAGradientInPlaceAndTellsItsOwner) {
    auto brush = MakeGradient({0, 1});
    auto box = Add<BrushEditBox>([&](auto& self) { self.SetValue(brush); });
    int changes = 0;
    auto changed = box->ValueChanged().Subscribe([&](auto&, auto) { ++changes; });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    auto popup = host.View().OpenPopups().back()->Child();
    EXPECT_TRUE(ui::VisualTreeHelperExtended::IsFocusWithin(*popup)) << "though its first kind of brush is hidden";
    auto slider = ui::VisualTreeHelperExtended::GetDescendant<GradientStopSlider>(*popup);
    // The edit goes into the brush the box already holds. The reference stays the same, so the
    // owner learns of the change only if the box raises ValueChanged itself, and it must do so
    // once for each step.
    slider->AddStopCommand()->Execute(nullptr);
    EXPECT_EQ(brush->GradientStops().Count(), 3);
    EXPECT_EQ(changes, 1);
    auto kinds = ui::VisualTreeHelperExtended::GetDescendant<platform::Selector>(*popup);
    kinds->SetSelectedIndex(static_cast<int>(BrushKind::VerticalLinearGradient));
    EXPECT_EQ(brush->EndPoint(), (Point{0, 1}));
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(box->Value(), brush);
    // A solid colour needs an object of another class, so here the value does become a new brush.
    kinds->SetSelectedIndex(static_cast<int>(BrushKind::SolidColor));
    EXPECT_NE(box->Value(), brush);
    EXPECT_EQ(changes, 3);
}

TEST_F(BrushTest, TheStopBeforeARemovedOneHasTheFocus) {
    auto brush = MakeGradient({0, 0.3, 0.6, 1});
    auto box = Add<BrushEditBox>([&](auto& self) { self.SetValue(brush); });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    auto popup = host.View().OpenPopups().back()->Child();
    auto thumbs = ui::VisualTreeHelperExtended::GetAllDescendants<GradientStopThumb>(*popup);
    // Each Delete removes the focused stop and moves the focus to the one before it: from index 3
    // to 2, then to 1. The thumbs were collected before that, and thumbs[1] is still the one in
    // use for the second stop.
    thumbs.back()->Focus(platform::FocusState::Keyboard);
    host.PressKey(VirtualKey::Delete);
    host.PressKey(VirtualKey::Delete);
    EXPECT_EQ(thumbs[1]->FocusState(), platform::FocusState::Keyboard);
    EXPECT_EQ(brush->GradientStops().Count(), 2);
    // The key reaches the popup because the focus has stayed inside it.
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(box->IsPopupOpen());
}

TEST_F(BrushTest, ABoxWithoutGradientsGetsNone) {
    auto solid = Make<platform::SolidColorBrush>(Colors::Gray);
    auto box = Add<BrushEditBox>([&](auto& self) {
        self.SetIsGradientAllowed(false);
        self.SetValue(solid);
    });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    auto kinds = ui::VisualTreeHelperExtended::GetDescendant<platform::Selector>(*host.View().OpenPopups().back()->Child());
    // From the solid kind, Right and End would lead to the gradients. Neither the keys nor setting
    // the index directly may change the brush.
    kinds->ContainerFromIndex(static_cast<int>(BrushKind::SolidColor))->Focus(platform::FocusState::Keyboard);
    for (auto key : {VirtualKey::Right, VirtualKey::End}) host.PressKey(key);
    EXPECT_EQ(box->Value(), solid);
    kinds->SetSelectedIndex(static_cast<int>(BrushKind::VerticalLinearGradient));
    EXPECT_EQ(box->Value(), solid);
}

TEST_F(BrushTest, PickerShowsAGradientAsItIs) {
    auto brush = MakeGradient({0, 1});
    auto picker = Add<BrushPicker>([&](auto& self) { self.SetValue(brush); });
    // Showing a brush must not copy it: the picker returns the very object it was given, and its
    // selected colour is that of the first stop.
    EXPECT_EQ(picker->Value(), brush);
    EXPECT_EQ(picker->SelectedColor(), Colors::Black);
    auto other = MakeGradient({0.5});
    other->GradientStops()[0]->SetColor(Colors::White);
    picker->SetValue(other);
    EXPECT_EQ(picker->Value(), other);
    EXPECT_EQ(picker->SelectedColor(), Colors::White);
}

TEST_F(BrushTest, AnOpenPopupLeavesTheBrushesThatItIsGivenAlone) {
    for (bool canReuse : {true, false}) {
        auto box = Add<BrushEditBox>([&](auto& self) { self.SetCanReuseBrush(canReuse); });
        box->SetIsPopupOpen(true);
        host.RunUntilIdle();
        auto solid = Make<platform::SolidColorBrush>(Colors::Gray);
        auto first = MakeGradient({0, 1});
        auto second = MakeGradient({0.5});
        second->GradientStops()[0]->SetColor(Colors::White);
        // The sequence covers each change between a solid brush, a gradient and null, and from one
        // gradient to another. With grey, black and white as colours, anything carried over from
        // the brush shown before would be noticed.
        for (const Ref<platform::Brush>& brush :
             std::vector<Ref<platform::Brush>>{solid, first, second, solid, nullptr, second, nullptr, solid, first}) {
            box->SetValue(brush);
            // Updates inside the open picker may come late, so they have to be done before the
            // brushes are checked.
            host.RunUntilIdle();
            EXPECT_EQ(box->Value(), brush);
            EXPECT_EQ(first->GradientStops()[0]->Color(), Colors::Black);
            EXPECT_EQ(second->GradientStops()[0]->Color(), Colors::White);
            EXPECT_EQ(solid->Color(), Colors::Gray);
        }
    }
}

TEST_F(BrushTest, BoxReadsColors) {
    auto box = Add<BrushEditBox>([](auto& self) { self.SetValue(MakeGradient({0, 1})); });
    EXPECT_EQ(Shown(*box), "Gradient");
    // Eight hexadecimal digits are read as alpha, red, green and blue: a red with alpha 0x80. Once
    // the box is left, the gradient gives way to a solid brush.
    Enter(*box, u"#80FF0000");
    Leave();
    EXPECT_EQ(base::As<platform::SolidColorBrush>(box->Value())->Color(), Color::FromArgb(0x80FF0000));
}

}  // namespace
}  // namespace veltramond::editboxes
