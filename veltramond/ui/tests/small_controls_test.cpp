/*
 * Checks several small controls through what a user or a binding would notice: content, selection,
 * focus, text runs and tool tips. Most tests put the control into a headless host, send input and
 * read properties back. Where focus or templates are involved, the host has to run until idle
 * before the next input makes sense.
 */
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/elements/inlines.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/controls/advanced_text_block.h"
#include "veltramond/ui/controls/comparison_state_trigger.h"
#include "veltramond/ui/controls/editable_content_control.h"
#include "veltramond/ui/controls/horizontal_list_box.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::FocusState;
using platform::HeadlessHost;
using platform::VirtualKey;

// Puts the control and a text box side by side in a panel within a button. The text box gives a
// place to click outside the control, and the button is an outer element that can take the focus
// when an edit ends.
class EditableContentControlTest : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterTypes(); }
    EditableContentControlTest() {
        control->SetContent(u"old name");
        panel->Children().Add(control);
        panel->Children().Add(other);
        around->SetContent(panel);
        host.SetContent(around);
    }

    HeadlessHost host{{300, 200}};
    Ref<platform::Button> around = Make<platform::Button>();
    Ref<platform::StackPanel> panel = Make<platform::StackPanel>();
    Ref<platform::TextBox> other = Make<platform::TextBox>();
    Ref<EditableContentControl> control = Make<EditableContentControl>();
};

TEST_F(EditableContentControlTest, KeepsOrGivesUpWhatWasTyped) {
    struct Case {
        std::function<void()> end;
        std::u16string content;
    };
    // Enter, a click elsewhere and removal from the tree keep the typed text. Escape and switching
    // IsEditing off from code bring back the old content.
    for (const auto& row : {
             Case{[&] { host.PressKey(VirtualKey::Enter); }, u"new"},
             Case{[&] { host.PressKey(VirtualKey::Escape); }, u"old name"},
             Case{[&] { host.Click(*other); }, u"new"},
             Case{[&] { panel->Children().Remove(*control); }, u"new"},
             Case{[&] { control->SetIsEditing(false); }, u"old name"},
         }) {
        control->SetContent(u"old name");
        control->SetIsEditing(true);
        // Typing goes to whatever has the focus, so the host must first finish moving it into the
        // editor.
        host.RunUntilIdle();
        EXPECT_TRUE(control->IsKeyboardFocusWithin());
        host.Type(u"new");  // takes the place of all, which is selected
        row.end();
        host.RunUntilIdle();
        EXPECT_FALSE(control->IsEditing());
        EXPECT_EQ(control->Content(), Value(row.content));
        EXPECT_TRUE(control->EditableContent().IsNull());
        // The row that removes the control leaves it without a parent. It goes back to its first
        // place, or the next row could not get the focus into it.
        if (!control->VisualParent()) panel->Children().Insert(0, control);
        host.RunUntilIdle();
    }
}

TEST_F(EditableContentControlTest, TextThatIsDeletedIsEmptyAndNotMissing) {
    control->SetIsEditing(true);
    // Null stands for an editor whose text was deleted. Keeping the edit must turn it into an
    // empty string, so that the content is still text.
    control->SetEditableContent(nullptr);
    host.RunUntilIdle();
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(control->Content(), Value(u""));
    EXPECT_EQ(around->FocusState(), FocusState::Programmatic);  // keys go on to where the user was
}

TEST_F(EditableContentControlTest, FollowsItsSourceAlsoAfterAnEdit) {
    control->SetDataContext(u"old name");
    // A binding without settings takes the data context itself as its value.
    control->SetBinding(platform::ContentControl::ContentProperty(), Make<platform::Binding>(platform::Binding::Settings{}));
    control->SetIsEditing(true);
    host.RunUntilIdle();
    host.Type(u"new");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(control->Content(), Value(u"new"));
    // The edit must leave the binding in place. If the typed text replaced it, the content would
    // stay at "new" here.
    control->SetDataContext(u"another");
    EXPECT_EQ(control->Content(), Value(u"another"));
}

TEST(HorizontalListBox, GoesAlongItsRowWithTheArrows) {
    RegisterTypes();
    HeadlessHost host({300, 100});
    auto list = Make<HorizontalListBox>();
    for (auto text : {u"One", u"Two", u"Three"}) list->Items().Add(Value(text));
    host.SetContent(list);
    host.Click(*list->ContainerFromIndex(1));
    host.PressKey(VirtualKey::Right);
    // The second press finds the last of three items selected already and stays there, without
    // going round to the first.
    host.PressKey(VirtualKey::Right);
    EXPECT_EQ(list->SelectedIndex(), 2);
    host.PressKey(VirtualKey::Left);
    EXPECT_EQ(list->SelectedIndex(), 1);
    list->SetSelectionMode(platform::SelectionMode::Multiple);
    // With multiple selection an arrow moves the focus but not the selection: item 0 is focused
    // while item 1 stays selected.
    host.PressKey(VirtualKey::Left);
    EXPECT_EQ(list->SelectedIndex(), 1);
    EXPECT_NE(std::static_pointer_cast<platform::Control>(list->ContainerFromIndex(0))->FocusState(), FocusState::Unfocused);
}

TEST(ComparisonStateTrigger, ComparesEnumerationsWithNumbersOneWayOnly) {
    struct Case {
        Value value, other;
        bool isActive;
    };
    // Horizontal has the number 1 here, so it equals 1 but not 0. The conversion works only when
    // the enumeration is the value and the number is the comparison; the name as text does not
    // match either.
    for (const auto& row : {
             Case{u"a", u"a", true},
             Case{u"a", nullptr, false},
             Case{platform::Orientation::Horizontal, 1, true},
             Case{platform::Orientation::Horizontal, 0, false},
             Case{1, platform::Orientation::Horizontal, false},
             Case{platform::Orientation::Horizontal, u"Horizontal", false},
         }) {
        auto trigger = Make<ComparisonStateTrigger>();
        EXPECT_FALSE(trigger->IsActive());
        trigger->SetComparisonValue(row.other);
        trigger->SetValue(row.value);
        EXPECT_EQ(trigger->IsActive(), row.isActive);
    }
}

TEST(AdvancedTextBlock, MarksWhatAFilterFound) {
    RegisterTypes();
    struct Case {
        std::vector<StringFilterCapture> captures;
        std::vector<std::u16string> runs;  // marked ones in brackets
    };
    // A capture is a start and a length, so {1, 2} marks "bc". {5, 9} would end at 14, behind the
    // 6 characters, and is dropped whole, not shortened. {3, 2} starts inside {2, 3} and is
    // dropped too, while {5, 1} touches it and still gets a run of its own.
    for (const auto& row : {
             Case{{}, {u"abcdef"}},
             Case{{{1, 2}, {4, 1}}, {u"a", u"[bc]", u"d", u"[e]", u"f"}},
             Case{{{0, 1}, {5, 9}}, {u"[a]", u"bcdef"}},
             Case{{{2, 3}, {3, 2}, {5, 1}}, {u"ab", u"[cde]", u"[f]"}},
         }) {
        auto block = Make<AdvancedTextBlock>();
        block->SetText(u"abcdef");
        block->SetCaptures(row.captures);
        // Builds the inner text block that is searched below; text and captures set before that
        // must still reach it.
        block->ApplyTemplate();
        std::vector<std::u16string> runs;
        for (const auto& item : platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(*block)->Inlines()) {
            bool isMarked = item->FontWeight() == platform::FontWeight::Bold;
            auto text = base::As<platform::Run>(item.get())->Text();
            runs.push_back(isMarked ? u"[" + text + u"]" : text);
        }
        EXPECT_EQ(runs, row.runs);
    }
}

TEST(AdvancedTextBlock, ShowsTextThatIsCutOffInAToolTip) {
    RegisterTypes();
    HeadlessHost host({300, 100});
    auto block = Make<AdvancedTextBlock>();
    block->SetText(u"a text of some length");
    host.SetContent(block);
    // Asks anew at each call, since the tool tip comes and goes with the width and the text.
    auto hasToolTip = [&] { return !platform::ToolTipService::GetToolTip(*block).IsNull(); };
    EXPECT_FALSE(block->IsOverflowed() || hasToolTip());
    host.Resize({60, 100});
    EXPECT_TRUE(block->IsOverflowed() && hasToolTip());
    // The shorter text fits into 60 again. The host does not run in between, so the overflow state
    // and the tool tip must be right as soon as they are read.
    block->SetText(u"abc");
    EXPECT_FALSE(block->IsOverflowed() || hasToolTip());
    EXPECT_EQ(block->GetOrCreateAutomationPeer()->GetName(), u"abc");
}

}  // namespace
}  // namespace veltramond::ui
