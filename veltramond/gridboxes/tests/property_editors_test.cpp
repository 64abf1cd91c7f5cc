/*
 * Checks the editors from the outside, by showing objects in a property grid on a headless host
 * and sending clicks and keys to it. The fixture enables the built-in editors and puts an empty
 * grid on the host; each test then sets the data, finds the boxes in the visual tree, and compares
 * their text with the properties behind them. Two themes recur: an edit reaches the object only
 * when it is committed, and showing or visiting a value never changes it. The last test checks the
 * names in markup.
 */
#include "veltramond/gridboxes/property_editors.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/description.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/boxes/date_time_edit_box.h"
#include "veltramond/editboxes/boxes/guid_edit_box.h"
#include "veltramond/editboxes/boxes/time_span_edit_box.h"
#include "veltramond/editboxes/brushes/brush_edit_box.h"
#include "veltramond/editboxes/colors/color_edit_box.h"
#include "veltramond/editboxes/enumerations/enum_edit_box.h"
#include "veltramond/grids/properties/property_attributes.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/selector.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/tests/markup_names.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <gtest/gtest.h>

namespace veltramond::gridboxes {
namespace {

using base::DateTime;
using base::Make;
using platform::VirtualKey;
using ui::VisualTreeHelperExtended;

/// Something with a property of each kind.
class Shape : public base::ObservableObject {
    CLASS(Shape, base::ObservableObject)
public:
// The setter goes through SetProperty with the name of the property, which lets the grid hear of
// changes that the program makes. The names must match those given to Describe.
#define FIELD(T, Name, Default)                                \
    T Name() const {                                           \
        return Name##Field;                                    \
    }                                                          \
    void Set##Name(T value) {                                  \
        SetProperty(Name##Field, std::move(value), u"" #Name); \
    }                                                          \
    T Name##Field = Default;
    // Some defaults are chosen to lose something as text: Grain has more than 8 decimal places,
    // and Made has seconds that its format leaves out.
    FIELD(int, Corners, 3)
    FIELD(std::optional<double>, Weight, 1.5)
    FIELD(float, Grain, 1.5e-9f)
    FIELD(platform::Color, Ink, platform::Colors::Black)
    FIELD(Ref<platform::Brush>, Fill, nullptr)
    FIELD(platform::Thickness, Margin, platform::Thickness(4, 8, 4, 8))
    FIELD(platform::HorizontalAlignment, Alignment, platform::HorizontalAlignment::Left)
    FIELD(DateTime, Made, DateTime(2021, 3, 5, std::chrono::seconds(52215)))
    FIELD(base::TimeSpan, Age, std::chrono::minutes(90))
    FIELD(base::Guid, Id, {})
    FIELD(std::u16string, Phone, u"12-3")
};

class PropertyEditorsTest : public testing::Test {
protected:
    // Descriptions belong to the type and not to an object, so one run for the whole suite is
    // enough.
    static void SetUpTestSuite() {
        RegisterTypes();
// DESCRIBED(Ink) becomes .Property(u"Ink", &Shape::Ink, &Shape::SetInk), which ties the text to
// the accessors.
#define DESCRIBED(Name) .Property(u"" #Name, &Shape::Name, &Shape::Set##Name)
        base::Describe<Shape>(u"tests") DESCRIBED(Corners) DESCRIBED(Grain) DESCRIBED(Ink) DESCRIBED(Fill) DESCRIBED(Margin)
            DESCRIBED(Alignment) DESCRIBED(Made) DESCRIBED(Age) DESCRIBED(Id) DESCRIBED(Phone) DESCRIBED(Weight);
    }

    PropertyEditorsTest() {
        // The built-in editors go in before a test adds any of its own. As later ones come first,
        // the editors of a test win.
        BuiltinPropertyEditors::SetIsEnabled(*grid, true);
        host.SetContent(grid);
    }
    template <class Box>
    Ref<Box> Find() {
        // Boxes appear only after pending work has run, so searching earlier could miss them. The
        // result is null when there is no such box.
        host.RunUntilIdle();
        return VisualTreeHelperExtended::GetDescendant<Box>(*grid);
    }
    // Reads the text that people see, not the value, so formats are checked as well.
    static std::string Shown(const platform::UIElement& box) {
        return base::ToUtf8(VisualTreeHelperExtended::GetDescendant<ui::EmbeddedTextBox>(box)->Text());
    }
    // Replaces the whole text as a person would, by selecting and deleting it. An empty text
    // leaves the box empty. Nothing is committed here: the caller ends the editing with Enter or
    // Escape.
    void Enter(const platform::UIElement& box, std::u16string text) {
        VisualTreeHelperExtended::GetDescendant<ui::EmbeddedTextBox>(box)->Focus(platform::FocusState::Pointer);
        host.PressKey(VirtualKey::A, platform::VirtualKeyModifiers::Control);
        host.PressKey(VirtualKey::Delete);
        if (!text.empty()) host.Type(std::move(text));
    }

    // The order of these members matters. The culture is set before anything formats a value, and
    // the scope needs the view of the host. They are destroyed in reverse, so the grid goes before
    // the host.
    base::CultureScope english{u"en-US"};
    platform::HeadlessHost host{{460, 420}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<grids::PropertyGrid> grid = Make<grids::PropertyGrid>();
    Ref<Shape> shape = Make<Shape>();
};

TEST_F(PropertyEditorsTest, EditValuesInTheirOwnBoxes) {
    grid->SetDataObject(shape);
    EXPECT_EQ(Shown(*Find<editboxes::Int32EditBox>()), "3");
    EXPECT_EQ(Shown(*Find<editboxes::ThicknessEditBox>()), "4, 8, 4, 8");
    EXPECT_EQ(Shown(*Find<editboxes::EnumEditBox>()), "Left");
    // 52215 seconds after midnight is 14:30:15. The 15 seconds are not shown, so writing this text
    // back would lose them.
    EXPECT_EQ(Shown(*Find<editboxes::DateTimeEditBox>()), "3/5/2021 2:30 PM");
    EXPECT_EQ(Shown(*Find<editboxes::TimeSpanEditBox>()), "01:30:00");
    EXPECT_TRUE(Find<editboxes::BrushEditBox>() && Find<editboxes::GuidEditBox>() && Find<editboxes::ColorEditBox>());
    // At 8 places 1.5e-9 would be 0; the property still has its value because showing it wrote
    // nothing.
    EXPECT_EQ(shape->Grain(), 1.5e-9f);  // more places than its box keeps
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + "property-editors.png"));

    auto corners = Find<editboxes::Int32EditBox>();
    host.Click(*corners);
    // Clicking into a box also selects its row.
    EXPECT_EQ(grid->SummaryTitle(), u"Corners");
    Enter(*corners, u"5");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(shape->Corners(), 5);
    // An int cannot be empty, so committing an empty box leaves the 5 in place.
    Enter(*corners, u"");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(shape->Corners(), 5);
    // Escape returns to the last committed value, 5, and not to the 3 from the start.
    Enter(*corners, u"7");
    host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(Shown(*corners), "5");
    shape->SetCorners(6);
    EXPECT_EQ(Shown(*corners), "6");
    // Weight is optional, so the same empty text is a value here and is stored as none.
    Enter(*Find<editboxes::DoubleEditBox>(), u"");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(shape->Weight(), std::nullopt);

    grid->SetIsReadOnly(true);
    EXPECT_TRUE(Find<editboxes::Int32EditBox>()->IsReadOnly());
}

class Palette : public base::Object {
    CLASS(Palette, base::Object)
public:
    using List = base::ObservableCollection<platform::Color>;
    // There is a getter but no setter: the grid changes the list itself and never replaces it.
    Ref<List> Colors() const { return colors; }
    Ref<List> colors = Make<List>(std::vector{platform::Colors::Black, platform::Colors::White});
};

TEST_F(PropertyEditorsTest, LeaveRoomToTakeAnItemOutOfAList) {
    base::Describe<Palette>(u"tests").Property(u"Colors", &Palette::Colors);
    grids::CollectionHelper::Register<Palette::List>();
    auto palette = Make<Palette>();
    grid->SetCollectionPropertyDisplayMode(grids::CollectionPropertyDisplayMode::EditableInline);
    grid->SetDataObject(palette);
    host.RunUntilIdle();
    grid->ExpandAll();
    // The search yields the first colour box, which belongs to black, the first item.
    auto box = Find<editboxes::ColorEditBox>();
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + "property-list.png"));
    auto remove = VisualTreeHelperExtended::GetDescendant<platform::Button>(*grid, [&](const platform::Button& button) {
        // The button must share the item of the box, be visible, and lie outside the box, which
        // has buttons of its own.
        return button.DataContext() == box->DataContext() && button.Visibility() == platform::Visibility::Visible &&
               !platform::VisualTreeHelper::IsAncestorOf(*box, button);
    });
    host.Click(*remove);
    EXPECT_EQ(std::vector(palette->colors->begin(), palette->colors->end()), std::vector{platform::Colors::White});
}

TEST_F(PropertyEditorsTest, CanDoWithoutAMouse) {
    grid->SetDataObject(shape);
    host.RunUntilIdle();
    grid->Focus(platform::FocusState::Keyboard);
    // Goes down to the row with this title, enters its box with Tab, types, and then presses the
    // keys. The search only moves down, so calls must follow the order of the rows, here
    // alphabetical. It gives up after 20 steps instead of looping forever when a title is missing.
    auto edit = [&](std::u16string title, std::initializer_list<VirtualKey> keys, std::u16string text) {
        for (int i = 0; i < 20 && grid->SummaryTitle() != title; ++i) host.PressKey(VirtualKey::Down);
        host.PressKey(VirtualKey::Tab);
        host.RunUntilIdle();
        if (!text.empty()) host.Type(std::move(text));
        for (auto key : keys) {
            host.PressKey(key);
            host.RunUntilIdle();
        }
        // The row must still be selected after the keys.
        EXPECT_EQ(grid->SummaryTitle(), title);
    };
    // Up steps from Left to the next value, Center.
    edit(u"Alignment", {VirtualKey::Up, VirtualKey::Enter}, u"");
    EXPECT_EQ(shape->Alignment(), platform::HorizontalAlignment::Center);
    // Typing 8 and stepping up by the default SmallChange of 1 gives 9, so the step starts from
    // the typed text and not from the stored 3.
    edit(u"Corners", {VirtualKey::Up, VirtualKey::Enter}, u"8");
    EXPECT_EQ(shape->Corners(), 9);
    // The first commits, the second goes back to the row.
    edit(u"Ink", {VirtualKey::Enter, VirtualKey::Enter}, u"white");
    EXPECT_EQ(shape->Ink(), platform::Colors::White);
    // Escape drops the 7, so the old margin has to survive.
    edit(u"Margin", {VirtualKey::Escape, VirtualKey::Escape}, u"7");
    EXPECT_EQ(shape->Margin(), platform::Thickness(4, 8, 4, 8));
    edit(u"Weight", {VirtualKey::Delete, VirtualKey::Enter}, u"");
    EXPECT_EQ(shape->Weight(), std::nullopt);
}

TEST_F(PropertyEditorsTest, GiveTheirSettingsToTheirBoxes) {
    auto editor = Make<Int32PropertyEditor>();
    editor->SetMaximum(9);
    // This editor and the built-in one fit the property equally well. The Maximum of 9 below
    // proves that the later one is used.
    grid->PropertyEditors().Add(editor);
    grid->SetDataObject(shape);
    auto box = Find<editboxes::Int32EditBox>();
    EXPECT_EQ(box->Maximum(), 9);
    // The property is a plain int, so null is refused; the arrow key setting comes from the
    // constructor of the editor.
    EXPECT_FALSE(box->IsNullAllowed() || box->IsArrowKeyPartNavigationEnabled());
    EXPECT_TRUE(Find<editboxes::DoubleEditBox>()->IsNullAllowed());
    std::vector<std::u16string> changes;
    auto changed = editor->PropertyChanged().Subscribe(
        [&](auto&, const base::PropertyChangedEventArgs& change) { changes.push_back(change.propertyName); });
    // The second call sets the same value and must raise no event. The box already exists by now,
    // so it has to follow the change: D3 pads 3 to 003.
    editor->SetFormat(u"D3");
    editor->SetFormat(u"D3");
    EXPECT_EQ(changes, std::vector<std::u16string>{u"Format"});
    EXPECT_EQ(Shown(*box), "003");
}

// With several objects a box stands for all of them. It shows a value only where they agree, and
// an edit is written to each.
TEST_F(PropertyEditorsTest, SeveralObjectsKeepTheirValues) {
    auto other = Make<Shape>();
    other->SetCorners(4);
    other->SetId(base::Guid::NewGuid());
    other->SetMade(DateTime(1999, 1, 1));
    other->SetPhone(u"45-6");
    auto masked = Make<MaskedStringPropertyEditor>();
    masked->SetMask(u"\\d\\d-\\d");
    grid->PropertyEditors().Add(masked);
    grid->SetDataObjects(Make<base::ObservableCollection<Ref<Shape>>>(std::vector{shape, other}));
    auto corners = Find<editboxes::Int32EditBox>();
    // Going through them changes nothing.
    for (const auto& text : VisualTreeHelperExtended::GetAllDescendants<platform::TextBox>(*grid)) {
        // Boxes whose objects differ are empty. Enter in such a box must not store the empty text
        // in both objects.
        text->Focus(platform::FocusState::Keyboard);
        host.PressKey(VirtualKey::Enter);
    }
    grid->Focus(platform::FocusState::Keyboard);
    // Both values in one number: 3 and 4 give 34, and any write would show in one of the digits.
    EXPECT_EQ(shape->Corners() * 10 + other->Corners(), 34);
    EXPECT_NE(shape->Id(), other->Id());
    EXPECT_EQ(other->Made(), DateTime(1999, 1, 1));
    EXPECT_EQ(shape->Phone() + other->Phone(), u"12-345-6");

    // Colours that differ are not taken for none.
    auto ink = Find<editboxes::ColorEditBox>();
    // Both inks are still black, so the objects agree.
    EXPECT_FALSE(ink->IsMixed());
    other->SetInk(platform::Colors::White);
    host.RunUntilIdle();
    // The value is empty in both cases, so only IsMixed tells differing colours from none.
    EXPECT_TRUE(ink->IsMixed() && !ink->Value());
    // Neither object has a brush. That counts as agreement on none.
    EXPECT_FALSE(Find<editboxes::BrushEditBox>()->IsMixed());

    Enter(*corners, u"5");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(shape->Corners() * 10 + other->Corners(), 55);
    other->SetCorners(8);
    host.RunUntilIdle();
    // One object has 5 and the other 8, so the box empties itself until the first object gets 8
    // too.
    EXPECT_EQ(Shown(*corners), "");
    shape->SetCorners(8);
    host.RunUntilIdle();
    EXPECT_EQ(Shown(*corners), "8");

    other->SetWeight(3);
    // The weights are 1.5 and 3. The box is already empty, so resetting must still count as a
    // choice and reach both objects.
    Find<editboxes::DoubleEditBox>()->ResetValueCommand()->Execute(nullptr);
    EXPECT_FALSE(shape->Weight() || other->Weight()) << "somebody has chosen none for all";

    other->SetFill(Make<platform::SolidColorBrush>(platform::Colors::White));
    auto fill = Find<editboxes::BrushEditBox>();
    fill->SetIsPopupOpen(true);
    host.RunUntilIdle();
    // The popup is not below the grid in the visual tree, so the search starts from the popup that
    // was opened last.
    auto kinds = VisualTreeHelperExtended::GetDescendant<platform::Selector>(*host.View().OpenPopups().back()->Child());
    // One fill is missing and the other is white, so no kind is selected. Opening the popup must
    // not pick one.
    EXPECT_EQ(kinds->SelectedIndex(), -1);
    EXPECT_TRUE(other->Fill()) << "looking is no choice";
    // The first entry means no brush. Choosing it clears both objects.
    host.Click(*kinds->ContainerFromIndex(0));
    EXPECT_FALSE(shape->Fill() || other->Fill());
    EXPECT_EQ(kinds->SelectedIndex(), 0);
}

TEST_F(PropertyEditorsTest, KeepValuesOutsideTheirRange) {
    shape->SetCorners(12);
    // 7 is no member of the enumeration, so the box has only the number to show.
    shape->SetAlignment(static_cast<platform::HorizontalAlignment>(7));
    auto add = [&](const auto& editor, auto maximum) {
        editor->SetMaximum(maximum);
        grid->PropertyEditors().Add(editor);
    };
    // Each maximum lies below the value that the object holds: 12 over 9, 1.5 over 1, 8 over 5,
    // 2021 over 2000, and 90 minutes over 60.
    add(Make<Int32PropertyEditor>(), 9);
    add(Make<NullableDoublePropertyEditor>(), 1.0);
    add(Make<ThicknessPropertyEditor>(), platform::Thickness(5));
    add(Make<DateTimePropertyEditor>(), DateTime(2000, 1, 1));
    add(Make<TimeSpanPropertyEditor>(), std::chrono::minutes(60));
    std::vector<std::u16string> changes;
    // Listening starts before the grid gets the object, so a value clamped while it is first shown
    // would be noticed too.
    auto changed = shape->PropertyChanged().Subscribe(
        [&](auto&, const base::PropertyChangedEventArgs& change) { changes.push_back(change.propertyName); });
    grid->SetDataObject(shape);
    host.RunUntilIdle();
    auto shown = [&] {
        return Shown(*Find<editboxes::Int32EditBox>()) + "|" + Shown(*Find<editboxes::DoubleEditBox>()) + "|" +
               Shown(*Find<editboxes::ThicknessEditBox>()) + "|" + Shown(*Find<editboxes::DateTimeEditBox>()) + "|" +
               Shown(*Find<editboxes::TimeSpanEditBox>()) + "|" + Shown(*Find<editboxes::EnumEditBox>());
    };
    const std::string all = "12|1.5|4, 8, 4, 8|3/5/2021 2:30 PM|01:30:00|7";
    EXPECT_EQ(shown(), all);
    // Visits every text box once per key, covering commit, cancel, moving the caret and leaving.
    // None of them may pull a value into its range.
    for (auto key : {VirtualKey::Enter, VirtualKey::Escape, VirtualKey::Right, VirtualKey::Tab}) {
        for (const auto& text : VisualTreeHelperExtended::GetAllDescendants<platform::TextBox>(*grid)) {
            text->Focus(platform::FocusState::Keyboard);
            host.PressKey(key);
        }
        grid->Focus(platform::FocusState::Keyboard);
        host.RunUntilIdle();
    }
    EXPECT_EQ(shown(), all);
    EXPECT_EQ(changes, std::vector<std::u16string>());
}

TEST_F(PropertyEditorsTest, TakeOnlyWhatFitsTheMask) {
    auto masked = Make<MaskedStringPropertyEditor>();
    masked->SetMask(u"\\d\\d-\\d");
    grid->PropertyEditors().Add(masked);
    grid->SetDataObject(shape);
    auto phone = Find<editboxes::MaskedTextBox>();
    ASSERT_TRUE(phone);
    // Selects the old text, types over it and ends with the given key.
    auto type = [&](std::u16string text, VirtualKey end) {
        phone->Focus(platform::FocusState::Pointer);
        host.PressKey(VirtualKey::A, platform::VirtualKeyModifiers::Control);
        host.Type(std::move(text));
        EXPECT_EQ(shape->Phone(), u"12-3");  // until the editing ends
        host.PressKey(end);
    };
    // The mask refuses x and supplies the hyphen, so these keys give 98-7. Escape then brings back
    // 12-3.
    type(u"98x7", VirtualKey::Escape);
    EXPECT_EQ(phone->MatchedText(), u"12-3");
    EXPECT_EQ(shape->Phone(), u"12-3");
    type(u"98x7", VirtualKey::Enter);
    EXPECT_EQ(shape->Phone(), u"98-7");
}

TEST_F(PropertyEditorsTest, HaveNamesInMarkup) {
    // The suite has registered the types already; a repeated call does nothing.
    RegisterTypes();
    platform::MarkupNames("gridboxes").BuildEveryClass({"PropertyEditorBase"});
    auto editor = base::As<DoublePropertyEditor>(
        platform::Markup::Build("<DoublePropertyEditor xmlns='gridboxes' Maximum='100' Format='N1' IsNullAllowed='True'/>"));
    ASSERT_TRUE(editor);
    EXPECT_EQ(editor->Maximum(), 100);
    EXPECT_TRUE(editor->IsNullAllowed());
    auto grid = base::As<grids::PropertyGrid>(platform::Markup::Build(
        "<PropertyGrid xmlns='grids' xmlns:boxes='gridboxes' boxes:BuiltinPropertyEditors.IsEnabled='True'/>"));
    ASSERT_TRUE(grid);
    // AddTo adds 14 nullable and 16 other editors. Whoever changes its list has to change this
    // number.
    EXPECT_EQ(grid->PropertyEditors().Count(), 30);
}

}  // namespace
}  // namespace veltramond::gridboxes
