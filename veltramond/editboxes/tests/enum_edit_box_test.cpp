/*
 * Tests how enumeration values are read from text, stepped through by keys and picked from lists,
 * with one plain enumeration and one of flags. The fixture hides one member and gives two others
 * display names before the first test, and the tests expect these settings throughout. Most checks
 * go through Describe, which turns a list into one line of text, and Press, which clicks an item
 * by its index.
 */
#include "veltramond/editboxes/enumerations/enum_edit_box.h"

#include "veltramond/editboxes/enumerations/enum_list_box.h"
#include "veltramond/editboxes/tests/edit_box_test.h"

namespace veltramond::editboxes {

// The values are out of order on purpose of the tests: sorted by value the members are Cherry,
// Banana, Hidden, Apple, which differs from both the declaration and the alphabet.
enum class Fruit { Cherry = 2, Apple = 5, Banana = 3, Hidden = 4 };
// MilkAndNuts is Milk | Nuts, so it can be partly selected. The members together cover the bits up
// to 7.
enum class Coat { None = 0, Milk = 1, Nuts = 2, MilkAndNuts = 3, Sugar = 4 };

}  // namespace veltramond::editboxes

// Stands outside the namespace, hence the full names, and ahead of the first use of TypeOf for
// these types.
ENUMERATION(veltramond::editboxes::Fruit, u"Fruit", {u"Cherry", 2}, {u"Apple", 5}, {u"Banana", 3}, {u"Hidden", 4})
FLAGS(veltramond::editboxes::Coat, u"Coat", {u"None", 0}, {u"Milk", 1}, {u"Nuts", 2}, {u"MilkAndNuts", 3}, {u"Sugar", 4})

namespace veltramond::editboxes {
namespace {

const Type& FruitType = base::TypeOf<Fruit>();
const Type& CoatType = base::TypeOf<Coat>();

class EnumEditBoxTest : public EditBoxTest {
protected:
    static void SetUpTestSuite() {
        // This static function hides the one of the base class, which therefore has to be called
        // by name or the types would stay unregistered.
        EditBoxTest::SetUpTestSuite();
        EnumHelper::Hide(Fruit::Hidden);
        EnumHelper::SetDisplayName(Fruit::Apple, u"A red apple");
        EnumHelper::SetDisplayName(Coat::Milk, u"Milk chocolate");
    }

    /// As the list shows it: a plus for what is selected, a tilde for what is partly selected, a bar for a new group.
    std::string Describe(const EnumListBox& list) {
        // Items may still be waiting for their containers or for a changed state.
        host.RunUntilIdle();
        std::string text;
        for (int i = 0; i < list.Items().Count(); ++i) {
            auto item = std::static_pointer_cast<EnumListBoxItem>(list.ContainerFromIndex(i));
            if (item->IsGroupStart()) text += "| ";
            // A full selection wins over a partial one, so an item never gets both signs.
            text += item->IsSelected() ? "+" : item->IsPartiallySelected() ? "~" : "";
            auto block = ui::VisualTreeHelperExtended::GetDescendant<platform::TextBlock>(*item);
            text += base::ToUtf8(block->Text()) + " ";
        }
        // Drops the last space. For an empty list size() - 1 wraps around to npos, and the result
        // is just empty.
        return text.substr(0, text.size() - 1);
    }
    void Press(const EnumListBox& list, int index) { host.Click(*list.ContainerFromIndex(index)); }
};

TEST_F(EnumEditBoxTest, ReadsNamesAndRefusesEverythingElse) {
    struct Case {
        const Type& type;
        std::u16string text;
        bool usesDisplayNames;
        Value result;
    };
    // Case and outer spaces don't matter, but numbers and misspelt names are refused. Display
    // names count when asked for, and the member's own name still works beside them. A comma joins
    // flags only: Milk | Sugar is 1 | 4 = 5, while "Cherry, Banana" is refused, as is a comma with
    // nothing behind it.
    for (const auto& [type, text, usesDisplayNames, result] : std::vector<Case>{
             {FruitType, u" apple ", false, Fruit::Apple},
             {FruitType, u"A red apple", false, nullptr},
             {FruitType, u"a RED apple", true, Fruit::Apple},
             {FruitType, u"Apple", true, Fruit::Apple},
             {FruitType, u"Aple", true, nullptr},
             {FruitType, u"5", false, nullptr},
             {FruitType, u"5", true, nullptr},
             {FruitType, u"Cherry, Banana", true, nullptr},
             {CoatType, u"milk , SUGAR", false, static_cast<Coat>(5)},
             {CoatType, u"Milk chocolate, Sugar", true, static_cast<Coat>(5)},
             {CoatType, u"Milk, Suger", true, nullptr},
             {CoatType, u"Milk,", false, nullptr},
         }) {
        SCOPED_TRACE(base::ToUtf8(text));
        // A failed conversion becomes a null value, which is what the refused rows expect.
        EXPECT_EQ(EnumHelper::TryConvertFromString(&type, text, usesDisplayNames).value_or(nullptr), result);
    }
    EXPECT_EQ(EnumHelper::ConvertToString(static_cast<Coat>(5), true), u"Milk chocolate, Sugar");
    // 7 is 1 | 2 | 4 and so made of known flags; no member has the bit 8.
    EXPECT_TRUE(EnumHelper::IsValidValue(&CoatType, static_cast<Coat>(7)));
    EXPECT_FALSE(EnumHelper::IsValidValue(&CoatType, static_cast<Coat>(8)));
}

TEST_F(EnumEditBoxTest, StepsThroughTheMembersThatPeopleMayChoose) {
    auto box = Add<EnumEditBox>([](auto& each) { each.SetEnumType(&FruitType); });
    EXPECT_EQ(box->Value(), Value(Fruit::Cherry));  // the lowest, since the box may not be empty
    TextOf(*box).Focus(platform::FocusState::Keyboard);
    std::string way;
    // Without wrapping the ends hold: Down stays at Cherry (2), Up goes to Banana (3), PageUp to
    // Apple (5) and the last Up stays there. Hidden (4) is never stopped at.
    for (auto key : {VirtualKey::Down, VirtualKey::Up, VirtualKey::PageUp, VirtualKey::Up}) {
        host.PressKey(key);
        way += Shown(*box) + " ";
    }
    EXPECT_EQ(way, "Cherry Banana Apple Apple ");
    EXPECT_EQ(Selected(*box), "Apple");
    // With wrapping, Up from the highest member leads to the lowest, and Down leads back.
    box->SetSpinWrapping(SpinWrapping::SimpleWrap);
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(box->Value(), Value(Fruit::Cherry));
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(box->Value(), Value(Fruit::Apple));
}

TEST_F(EnumEditBoxTest, PicksFromAList) {
    auto box = Add<EnumEditBox>([](auto& each) {
        each.SetEnumType(&FruitType);
        each.SetUseDisplayAttributes(true);
        each.SetIsEditable(false);
        each.SetValue(Fruit::Banana);
    });
    // Looks the list up anew at each call, in the popup opened last, because the popup closes and
    // opens again between the steps.
    auto list = [&] {
        return ui::VisualTreeHelperExtended::GetDescendant<EnumListBox>(*host.View().OpenPopups().back()->Child());
    };
    host.Click(*box);
    ASSERT_TRUE(box->IsPopupOpen());
    EXPECT_EQ(Describe(*list()), "Cherry +Banana A red apple");

    // By keys: nothing is chosen before Enter, and Escape takes it back.
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(Describe(*list()), "Cherry Banana +A red apple");
    EXPECT_EQ(box->Value(), Value(Fruit::Banana));
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(box->IsPopupOpen());
    EXPECT_EQ(box->Value(), Value(Fruit::Banana));
    // Alt and Down open the popup without the mouse; Down alone then moves within the list.
    host.PressKey(VirtualKey::Down, VirtualKeyModifiers::Menu);
    ASSERT_TRUE(box->IsPopupOpen());
    host.PressKey(VirtualKey::Down);
    host.PressKey(VirtualKey::Enter);
    EXPECT_FALSE(box->IsPopupOpen());
    EXPECT_EQ(Shown(*box), "A red apple");

    host.Click(*box);
    // A click chooses and closes at once, with no Enter needed.
    Press(*list(), 0);
    EXPECT_FALSE(box->IsPopupOpen());
    EXPECT_EQ(box->Value(), Value(Fruit::Cherry));

    box->SetEnumType(&CoatType);
    host.Click(*box);
    EXPECT_EQ(Describe(*list()), "None | MilkAndNuts | Milk chocolate Nuts Sugar");
    // The index counts items and not the bars between groups: None is 0, MilkAndNuts 1, Milk 2 and
    // Nuts 3.
    Press(*list(), 3);
    EXPECT_EQ(box->Value(), Value(Coat::Nuts));
}

TEST_F(EnumEditBoxTest, QuickTapsCountEach) {
    auto box = Add<EnumEditBox>([](auto& each) {
        each.SetEnumType(&CoatType);
        each.SetValue(Coat::Nuts);
    });
    box->SetIsPopupOpen(true);
    host.RunUntilIdle();
    auto list = ui::VisualTreeHelperExtended::GetDescendant<EnumListBox>(*host.View().OpenPopups().back()->Child());
    // Sugar has the highest value and comes last.
    int sugar = list->Items().Count() - 1;
    // Each tap toggles the bit 4: from Nuts 2 to 6, back to 2 and to 6 again. The popup must stay
    // open meanwhile, since the same list is clicked three times with no pause for idle.
    for (int value : {6, 2, 6}) {
        Press(*list, sugar);
        EXPECT_EQ(box->Value(), Value(static_cast<Coat>(value)));
    }
}

TEST_F(EnumEditBoxTest, ListsMembersInAnyOrder) {
    auto list = Add<EnumListBox>([](auto& each) { each.SetEnumType(&FruitType); });
    EXPECT_EQ(Describe(*list), "Cherry Banana Apple");
    // The usual order is by value: 2, 3, 5. By name Apple comes first; Hidden is left out either
    // way.
    list->SetEnumSortComparer(EnumValueNameSortComparer::Instance());
    EXPECT_EQ(Describe(*list), "Apple Banana Cherry");
}

TEST_F(EnumEditBoxTest, AListOfFlagsKeepsWhatItsItemsSayInLine) {
    // Sets no type: the list takes its members from the type of the value. Milk is one of the two
    // bits of MilkAndNuts, which is therefore partly selected.
    auto list = Add<EnumListBox>([](auto& each) { each.SetEnumValue(Coat::Milk); });
    EXPECT_EQ(Describe(*list), "None | ~MilkAndNuts | +Milk Nuts Sugar");
    struct Step {
        int index;
        int value;
        std::string shown;
    };
    // Each step starts from the value of the one before: 1 gains Nuts and becomes 3, loses Milk
    // and becomes 2, gains Sugar and becomes 6. None clears everything to 0, and pressing it again
    // can't deselect it.
    for (const auto& [index, value, shown] : std::vector<Step>{
             {1, 3, "None | +MilkAndNuts | +Milk +Nuts Sugar"},
             {2, 2, "None | ~MilkAndNuts | Milk +Nuts Sugar"},
             {4, 6, "None | ~MilkAndNuts | Milk +Nuts +Sugar"},
             {0, 0, "+None | MilkAndNuts | Milk Nuts Sugar"},
             {0, 0, "+None | MilkAndNuts | Milk Nuts Sugar"},
         }) {
        Press(*list, index);
        EXPECT_EQ(list->EnumValue(), Value(static_cast<Coat>(value)));
        EXPECT_EQ(Describe(*list), shown);
    }
    // A flag that the list does not show stays.
    list->SetEnumValue(static_cast<Coat>(16));
    // Nuts is added to the unknown bit: 16 | 2 = 18.
    Press(*list, 3);
    EXPECT_EQ(list->EnumValue(), Value(static_cast<Coat>(18)));
    // A value of another enumeration replaces the members as well.
    list->SetEnumValue(Fruit::Apple);
    EXPECT_EQ(Describe(*list), "Cherry Banana +Apple");
}

}  // namespace
}  // namespace veltramond::editboxes
