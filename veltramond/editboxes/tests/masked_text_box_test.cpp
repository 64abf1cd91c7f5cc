/*
 * Tests the text box that holds typing against a mask, through real focus, keys and clipboard.
 * Most tests compare one string that holds the text and a bar for the caret, since where the caret
 * lands matters as much as what is accepted. Text is what the box shows, prompts included while it
 * has the focus; MatchedText is the value without them. The later tests cover values that don't
 * fit, bindings that must not receive prompts, and masks that can't be parsed.
 */
#include "veltramond/editboxes/mask/masked_text_box.h"

#include "veltramond/base/description.h"
#include "veltramond/base/notify.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::editboxes {
namespace {

class MaskedTextBoxTest : public EditBoxTest {
protected:
    Ref<MaskedTextBox> AddFocused(std::u16string mask, const std::function<void(MaskedTextBox&)>& prepare = nullptr) {
        auto box = Add<MaskedTextBox>([&](auto& self) {
            // Prompt and mask come before prepare, so that a value set there already meets its
            // mask.
            self.SetPromptChar(u"_");
            self.SetMask(std::move(mask));
            if (prepare) prepare(self);
        });
        // The focus makes the prompts appear and puts the caret at the first free place.
        box->Focus(platform::FocusState::Keyboard);
        host.RunUntilIdle();
        return box;
    }
    Ref<MaskedTextBox> AddPhone() {
        return AddFocused(u"(###) ###-####", [](auto& self) { self.SetMaskKind(MaskKind::Wildcard); });
    }
    /// With a bar for the caret.
    static std::string State(const MaskedTextBox& box) {
        auto text = box.Text();
        // SelectionStart is the caret as long as nothing is selected.
        return base::ToUtf8(text.insert(box.SelectionStart(), u"|"));
    }
};

TEST_F(MaskedTextBoxTest, PromptsForWhatIsMissing) {
    auto box = AddPhone();
    EXPECT_EQ(State(*box), "(|___) ___-____");
    host.Type(u"5");
    EXPECT_EQ(State(*box), "(5|__) ___-____");
    // The group is complete with the 2, so the caret passes the mask's own ") " to the next free
    // place.
    host.Type(u"12");
    EXPECT_EQ(State(*box), "(512) |___-____");
    // A letter fits nowhere, so neither text nor caret changes.
    host.Type(u"a");
    EXPECT_EQ(State(*box), "(512) |___-____");
    // Back steps over the mask's own characters without removing them: first the space, then the
    // parenthesis. The third press removes the 2.
    host.PressKey(VirtualKey::Back);
    EXPECT_EQ(State(*box), "(512)| ___-____");
    host.PressKey(VirtualKey::Back);
    host.PressKey(VirtualKey::Back);
    EXPECT_EQ(State(*box), "(51|_) ___-____");
    // Without the focus the prompts vanish, and with them the characters behind the last digit.
    Leave();
    EXPECT_EQ(base::ToUtf8(box->Text()), "(51");
    EXPECT_FALSE(box->IsMatched());
    // Passing through the box neither adds the dash nor takes it away.
    for (auto text : {u"(512) 555", u"(512) 555-"}) {
        box->SetMatchedText(text);
        box->Focus(platform::FocusState::Keyboard);
        Leave();
        EXPECT_EQ(box->MatchedText(), text);
    }
    box->SetMatchedText(u"(51");

    int changes = 0;
    auto changed = box->IsMatchedChanged().Subscribe([&](auto&, auto) { ++changes; });
    box->Focus(platform::FocusState::Keyboard);
    host.PressKey(VirtualKey::End);
    // End leads behind the 1, so the 2 completes the first group and the other digits fill the
    // rest.
    host.Type(u"25550199");
    EXPECT_EQ(State(*box), "(512) 555-0199|");
    EXPECT_TRUE(box->IsMatched());
    // Eight characters were typed, but the state changed just once, with the last of them.
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(base::ToUtf8(box->MatchedText()), "(512) 555-0199");

    // What would cost the digits behind it does nothing.
    for (auto [caret, key, state] : {std::tuple{2, VirtualKey::Delete, "(5|12) 555-0199"},
                                     {1, VirtualKey::Back, "(|512) 555-0199"},
                                     {3, VirtualKey::Back, "(51|2) 555-0199"},
                                     {4, VirtualKey::Back, "(512|) 555-0199"}}) {
        // Back still moves the caret to the left, from 3 to 2 and from 4 to 3, but from 1 it
        // doesn't pass the opening parenthesis. Delete leaves the caret where it is.
        box->Select(caret, 0);
        host.PressKey(key);
        EXPECT_EQ(State(*box), state);
    }
    // The 7 takes the place of the 1, while the selected 2 stays: removing it would leave a gap
    // before the digits behind it.
    box->Select(2, 2);
    host.Type(u"7");
    EXPECT_EQ(State(*box), "(57|2) 555-0199");

    // With everything selected no digits follow, so the rest gives way to prompts.
    host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control);
    host.Type(u"7");
    EXPECT_EQ(State(*box), "(7|__) ___-____");
    host.PressKey(VirtualKey::Home);
    // The caret is before the parenthesis, which belongs to the mask, so there is nothing to
    // delete.
    host.PressKey(VirtualKey::Delete);
    EXPECT_EQ(State(*box), "|(7__) ___-____");
}

TEST_F(MaskedTextBoxTest, KeepsWhatFits) {
    auto digits = AddFocused(u"\\d*");
    host.Type(u"12");
    host.PressKey(VirtualKey::Home);
    host.Type(u".");
    EXPECT_EQ(State(*digits), "|12");

    auto box = AddFocused(u"\\d\\d\\d");
    // Three digits fill the mask, and the x finds no place.
    host.Type(u"123x");
    EXPECT_EQ(State(*box), "123|");
    EXPECT_TRUE(box->IsMatched());
    box->Select(1, 0);
    host.Type(u"x");
    EXPECT_EQ(State(*box), "1|23");

    // A value that is too short is shown with a prompt for the missing digit.
    box->SetMatchedText(u"45");
    EXPECT_EQ(base::ToUtf8(box->Text()), "45_");
    EXPECT_FALSE(box->IsMatched());
}

TEST_F(MaskedTextBoxTest, TakesTypingOverWhatIsSelected) {
    auto date = AddFocused(u"\\d\\d/\\d\\d/\\d{4}", [](auto& self) { self.SetMatchedText(u"12/25/2021"); });
    // Selects the 25. The two digits typed take its places, and the caret then passes the slash.
    date->Select(3, 2);
    host.Type(u"07");
    EXPECT_EQ(State(*date), "12/07/|2021");
    // The selection "12/07" has five characters but four digits, so 0131 replaces it and the slash
    // is skipped on the way.
    date->Select(0, 5);
    host.Type(u"0131");
    EXPECT_EQ(State(*date), "01/31/|2021");
    EXPECT_EQ(date->MatchedText(), u"01/31/2021");
}

TEST_F(MaskedTextBoxTest, TypesIntoNoOtherPlaceThanAFreeOne) {
    struct Case {
        const char16_t* mask;
        const char16_t* value;
        int caret;
        const char16_t* typed;
        const char* state;
    };
    // At 9 the caret is before the dash. The digit may pass it when the places behind are free, as
    // in the third row, but it never replaces digits there, even if prompts follow further on.
    // With \d{2,4} the digit may push in before 12, making 312, but not before 1234, which is at
    // the limit of four.
    const Case cases[] = {
        {u"\\(\\d{3}\\) \\d{3}-\\d{4}", u"(555) 123-4567", 9, u"3", "(555) 123|-4567"},
        {u"\\(\\d{3}\\) \\d{3}-\\d{4}", u"(555) 123-45", 9, u"3", "(555) 123|-45__"},
        {u"\\(\\d{3}\\) \\d{3}-\\d{4}", u"(555) 123", 9, u"4", "(555) 123-4|___"},
        // These groups have room for one more.
        {u"[A-Z]{2}-\\d{2,4}", u"AB-12", 5, u"2", "AB-122|"},
        {u"[A-Z]{2}-\\d{2,4}", u"AB-12", 2, u"3", "AB-3|12"},
        {u"[A-Z]{2}-\\d{2,4}", u"AB-1234", 2, u"3", "AB|-1234"},
    };
    for (const auto& row : cases) {
        auto box = AddFocused(row.mask, [&](auto& self) { self.SetMatchedText(row.value); });
        box->Select(row.caret, 0);
        host.Type(row.typed);
        EXPECT_EQ(State(*box), row.state);
    }
}

TEST_F(MaskedTextBoxTest, TakesAWholeTextAtAnyPlaceWhereNothingIsFilledIn) {
    struct Case {
        const char16_t* mask;
        const char16_t* value;
        int caret;
        const char16_t* pasted;
        const char* state;
    };
    const char16_t* phone = u"\\(\\d{3}\\) \\d{3}-\\d{4}";
    // In an empty mask the caret doesn't matter: the pasted text may bring its own parenthesis or
    // start behind it, and it may be incomplete. Once digits are filled in, the caret counts
    // again. The full number refuses the paste, while 34 pasted into 12 behind the 1 fits within
    // four digits and gives 1342.
    const Case cases[] = {
        {phone, u"", 1, u"(555) 123-4567", "(555) 123-4567|"},
        {phone, u"", 14, u"(555) 123-4567", "(555) 123-4567|"},
        {phone, u"", 1, u"555) 12", "(555) 12|_-____"},
        {phone, u"(555) 123-4567", 1, u"(111) 222-3333", "(|555) 123-4567"},
        {u"\\d{2,4}", u"", 2, u"123", "123|"},
        {u"\\d{2,4}", u"12", 1, u"34", "134|2"},
    };
    for (const auto& row : cases) {
        auto box = AddFocused(row.mask, [&](auto& self) { self.SetMatchedText(row.value); });
        box->Select(row.caret, 0);
        platform::Clipboard::SetText(row.pasted);
        host.PressKey(VirtualKey::V, VirtualKeyModifiers::Control);
        EXPECT_EQ(State(*box), row.state);
    }
    auto box = AddFocused(u"\\d{2,4}");
    host.Type(u"1234");
    host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control);
    host.PressKey(VirtualKey::Delete);
    host.PressKey(VirtualKey::End);
    // Undo also brings back several characters at once, with the caret in an empty mask, and must
    // not be mistaken for a paste.
    host.PressKey(VirtualKey::Z, VirtualKeyModifiers::Control);
    EXPECT_EQ(base::ToUtf8(box->Text()), "1234") << "an undone step is no paste";
}

TEST_F(MaskedTextBoxTest, IsCompleteWhenOnlyTheMasksOwnCharactersAreLeft) {
    auto box = AddFocused(u"\\(\\d\\)");
    host.PressKey(VirtualKey::Home);
    // The closing parenthesis is all that is missing after the 5, so the box supplies it and the
    // value is complete.
    host.Type(u"5");
    // Checks once with the focus and once after it has left.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(box->MatchedText(), u"(5)");
        EXPECT_TRUE(box->IsMatched());
        Leave();
    }
    box->Focus(platform::FocusState::Keyboard);
    host.PressKey(VirtualKey::End);
    // The first press steps over the parenthesis, the second removes the 5.
    for (int i = 0; i < 2; ++i) host.PressKey(VirtualKey::Back);
    EXPECT_EQ(State(*box), "(|_)");
    EXPECT_FALSE(box->IsMatched());
}

TEST_F(MaskedTextBoxTest, KeepsAValueThatDoesNotFitUntilSomebodyTypes) {
    auto box = AddFocused(u"[a-f]{2}", [](auto& self) { self.SetMatchedText(u"12-3"); });
    // Moving the caret is no editing, so the value must survive it and the loss of focus.
    host.PressKey(VirtualKey::Right);
    Leave();
    EXPECT_EQ(base::ToUtf8(box->MatchedText()), "12-3");
    box->Focus(platform::FocusState::Keyboard);
    // The first letter that fits replaces the whole old value.
    host.Type(u"ab");
    EXPECT_EQ(base::ToUtf8(box->MatchedText()), "ab");
}

/// A phone number that a box is bound to, both ways.
class Contact : public base::ObservableObject {
    CLASS(Contact, base::ObservableObject)
public:
    const std::u16string& Phone() const { return phone; }
    void SetPhone(std::u16string value) {
        // Counts calls, not changes, and the test's own calls too. The checks below therefore
        // compare with a count taken just before.
        ++writes;
        SetProperty(phone, std::move(value), u"Phone");
    }

    std::u16string phone;
    int writes = 0;
};

TEST_F(MaskedTextBoxTest, WritesNoPromptsThroughABinding) {
    using platform::UpdateSourceTrigger;
    // Makes the property known by name, so that the path of the binding can find it.
    base::Describe<Contact>(u"tests").Property(u"Phone", &Contact::Phone, &Contact::SetPhone);
    for (auto trigger : {UpdateSourceTrigger::Default, UpdateSourceTrigger::PropertyChanged}) {
        auto contact = Make<Contact>();
        auto box = AddFocused(u"\\+\\d\\d \\d{3}", [&](auto& self) {
            self.SetBinding(platform::TextBox::TextProperty(),
                            Make<platform::Binding>(platform::Binding::Settings{.path = u"Phone",
                                                                                .source = contact,
                                                                                .mode = platform::BindingMode::TwoWay,
                                                                                .updateSourceTrigger = trigger}));
        });
        EXPECT_EQ(State(*box), "+|__ ___");
        Leave();
        EXPECT_EQ(base::ToUtf8(box->Text()), "");
        // The text went from empty to prompts and back, and none of that may reach the source.
        EXPECT_EQ(contact->writes, 0);

        // One empty value and one that the mask refuses. The x doesn't fit and the keys find
        // nothing typed to remove, so the source must not be written to.
        for (std::u16string phone : {u"", u"0049 123"}) {
            contact->SetPhone(phone);
            int writes = contact->writes;
            box->Focus(platform::FocusState::Keyboard);
            host.Type(u"x");
            for (VirtualKey key : {VirtualKey::Delete, VirtualKey::End, VirtualKey::Back}) host.PressKey(key);
            Leave();
            EXPECT_EQ(contact->writes, writes) << "nobody has typed anything";
        }
        box->Focus(platform::FocusState::Keyboard);
        contact->SetPhone(u"0049 456");
        host.Type(u"x");
        Leave();
        EXPECT_EQ(base::ToUtf8(contact->phone), "0049 456") << "it came while the box had the focus";

        box->Focus(platform::FocusState::Keyboard);
        host.Type(u"4");
        // Just the plus of the mask remains, which is written as an empty text.
        host.PressKey(VirtualKey::Back);
        Leave();
        EXPECT_EQ(base::ToUtf8(contact->phone), "") << "the mask's own characters are no value";

        box->Focus(platform::FocusState::Keyboard);
        // The space behind the two digits belongs to the mask and is part of the value.
        host.Type(u"49");
        Leave();
        EXPECT_EQ(base::ToUtf8(contact->phone), "+49 ");
        EXPECT_EQ(base::ToUtf8(box->Text()), "+49 ");
        // "hello" is refused and the former value stays in box and source. The other two fit, one
        // of them in part.
        for (auto [text, phone] : {std::pair{u"hello", "+49 "}, {u"+49 123", "+49 123"}, {u"+49 ", "+49 "}}) {
            box->SetText(text);
            EXPECT_EQ(base::ToUtf8(box->Text()), phone) << "what a program gives it is held against the mask";
            EXPECT_EQ(base::ToUtf8(contact->phone), phone);
        }
        contact->SetPhone(u"extension 3");
        int writes = contact->writes;
        box->Focus(platform::FocusState::Keyboard);
        Leave();
        EXPECT_EQ(contact->writes, writes) << "what doesn't fit is nobody else's to change";
    }
}

TEST_F(MaskedTextBoxTest, WritesNothingWithoutPrompts) {
    // Without prompts the box doesn't add the mask's own characters either: the 3 is refused until
    // the dash is typed.
    auto box = AddFocused(u"\\d\\d-\\d\\d", [](auto& self) { self.SetPromptVisibility(MaskPromptVisibility::Never); });
    host.Type(u"123");
    EXPECT_EQ(State(*box), "12|");
    host.Type(u"-3");
    EXPECT_EQ(State(*box), "12-3|");
}

TEST_F(MaskedTextBoxTest, CorrectsCaseAndIgnoresBrokenMasks) {
    auto box = AddFocused(u"[a-z]\\d", [](auto& self) { self.SetIsCaseAutoCorrected(true); });
    host.Type(u"A");
    EXPECT_EQ(State(*box), "a|_");
    // A mask that can't be parsed holds nothing back: the box takes any text, but never counts as
    // matched.
    box->SetMask(u"[ab");
    host.RunUntilIdle();
    box->SetText(u"anything");
    EXPECT_EQ(base::ToUtf8(box->Text()), "anything");
    EXPECT_FALSE(box->IsMatched());
}

}  // namespace
}  // namespace veltramond::editboxes
