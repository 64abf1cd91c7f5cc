/*
 * Drives an AutoCompleteBox as a user would, with typing, keys and taps through the test host, and
 * compares what the popup shows and which events arrive. The fixture gives the box a string filter
 * and a short list of items, and logs the events as text. Suggestions() lets the host come to rest
 * before it reads the popup, and Events() empties the log as it returns it. Some tests therefore
 * call one or the other and ignore the result: the first to wait, the second to forget what typing
 * has logged.
 */
#include "veltramond/editboxes/auto_complete/auto_complete_box.h"

#include "veltramond/base/observable_collection.h"
#include "veltramond/editboxes/auto_complete/embedded_list_box.h"
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/ui/controls/advanced_text_block.h"

namespace veltramond::editboxes {
namespace {

using Reason = AutoCompleteBoxChangeReason;

class AutoCompleteBoxTest : public EditBoxTest {
protected:
    // The members declared below are initialized before this body runs, so the box and the items
    // can be used here.
    AutoCompleteBoxTest() {
        box->SetDataFilter(Make<AutoCompleteBoxStringFilter>());
        box->SetItemsSource(items);
        // Makes one handler for each event. It copies the name and the flag because it outlives
        // the call that made it. An entry is the name, the reason as a number and, where asked
        // for, the item: "chosen2(save) ".
        auto log = [this](std::string name, bool hasItem) {
            return [this, name, hasItem](auto&, AutoCompleteBoxEventArgs& arguments) {
                events += name + std::to_string(static_cast<int>(arguments.reason));
                if (hasItem) events += "(" + base::ToUtf8(BindingText(arguments.item)) + ")";
                events += " ";
            };
        };
        subscriptions.push_back(box->TextChanged().Subscribe(log("text", false)));
        subscriptions.push_back(box->SuggestionChosen().Subscribe(log("chosen", true)));
        subscriptions.push_back(box->Submitted().Subscribe(log("submitted", true)));
        panel->Children().Add(box);
        host.RunUntilIdle();
    }

    // A dash marks an event that came without an item, as in "submitted0(-)".
    static std::u16string BindingText(const Value& item) { return item.IsNull() ? u"-" : item.As<std::u16string>(); }

    /// What the list shows: a plus before the selected item, and what was found in capitals. Empty for a closed popup.
    std::string Suggestions() {
        // Filtering and opening the popup may still be pending after a key, so the host has to
        // finish before the popup is looked at.
        host.RunUntilIdle();
        if (!box->IsPopupOpen()) return {};
        // Takes the last of the open popups as the one that belongs to the box.
        auto list = ui::VisualTreeHelperExtended::GetDescendant<EmbeddedListBox>(*host.View().OpenPopups().back()->Child());
        std::string text;
        for (int i = 0; i < list->Items().Count(); ++i) {
            auto container = list->ContainerFromIndex(i);
            // An item without a container can't be read, so the text ends in "..." and a
            // comparison with the full list fails instead of a null being used.
            if (!container) return text + "...";
            auto block = ui::VisualTreeHelperExtended::GetDescendant<ui::AdvancedTextBlock>(*container);
            auto item = base::ToUtf8(block->Text());
            for (const auto& capture : block->Captures()) {
                // Captures are positions in the UTF-16 text, while item is UTF-8. The two agree
                // here because the items are plain ASCII. A capture at 0 with length 2 turns
                // "close file" into "CLose file".
                for (int at = capture.index; at < capture.index + capture.length; ++at) item[at] = std::toupper(item[at]);
            }
            text += (text.empty() ? "" : " ") + std::string(list->IsSelected(i) ? "+" : "") + item;
        }
        return text;
    }
    std::string Events() { return std::exchange(events, {}); }

    Ref<base::ObservableCollection<Value>> items = Make<base::ObservableCollection<Value>>(
        std::vector<Value>{u"open file", u"close file", u"close all", u"save", u"undo"});
    Ref<AutoCompleteBox> box = Make<AutoCompleteBox>();
    std::string events;
    // Declared last and so destroyed first, while the log that the handlers write to still exists.
    std::vector<Subscription> subscriptions;
};

TEST_F(AutoCompleteBoxTest, FiltersWhileSomebodyTypesAndSubmitsTheChoice) {
    Enter(*box, u"cl");
    EXPECT_EQ(Suggestions(), "+CLose file CLose all");
    // The first match is selected from the start. With two matches, the first Down goes to "close
    // all" and the second wraps round to "close file". The Up further on wraps the other way, so
    // that Enter takes "close all".
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(Suggestions(), "CLose file +CLose all");
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(Suggestions(), "+CLose file CLose all");
    host.PressKey(VirtualKey::Up);
    Events();
    host.PressKey(VirtualKey::Enter);
    // The order counts: the choice is announced first, then the changed text, then the submission.
    // Enter submits with reason 0, whereas the tap in a later test submits with 2.
    EXPECT_EQ(Events(), "chosen2(close all) text2 submitted0(close all) ");
    EXPECT_EQ(box->Text(), u"close all");
    EXPECT_EQ(Selected(*box), "close all");
    EXPECT_FALSE(box->IsPopupOpen());
}

TEST_F(AutoCompleteBoxTest, OpensAgainAfterASearchInVain) {
    // Nothing matches, so no popup opens. That must not keep the next search from opening one.
    Enter(*box, u"xyz");
    EXPECT_EQ(Suggestions(), "");
    Leave();
    Enter(*box, u"cl");
    EXPECT_EQ(Suggestions(), "+CLose file CLose all");
}

TEST_F(AutoCompleteBoxTest, SubmitsTextThatIsInNoList) {
    Enter(*box, u"u");
    EXPECT_EQ(Suggestions(), "+Undo");
    host.Type(u"x");
    EXPECT_EQ(Suggestions(), "");  // nothing is left, and there is nothing to say about that
    host.PressKey(VirtualKey::Back);
    EXPECT_EQ(Suggestions(), "+Undo");
    host.Type(u"x");
    // Waits for the filter to find nothing, so that Enter has no suggestion to take.
    Suggestions();
    Events();
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(Events(), "submitted0(-) ");
    EXPECT_EQ(box->Text(), u"ux");
    box->SetText(u"");
    EXPECT_EQ(Suggestions(), "") << "what was submitted needs none";
    // One pass empties the text from code, the other closes with Escape and then adds an item that
    // matches "ux". Neither is typing, so the popup must stay closed.
    for (bool isByKey : {false, true}) {
        Enter(*box, u"ux");
        EXPECT_EQ(Suggestions(), "");
        if (isByKey) {
            host.PressKey(VirtualKey::Escape);
            items->Add(Value(u"dux"));
        } else {
            box->SetText(u"");
        }
        EXPECT_EQ(Suggestions(), "") << "nobody has typed";
    }
    // The text ends as the same "ux" as before, but this time by keys, and that brings up the item
    // added in the loop.
    host.Type(u"x");
    host.PressKey(VirtualKey::Back);
    EXPECT_EQ(Suggestions(), "+dUX");
}

TEST_F(AutoCompleteBoxTest, TakesATapAndKeepsTheFocus) {
    Enter(*box, u"e");
    // An assertion, not an expectation, because the next line would take the last popup of an
    // empty list. Only the first "e" of each item is marked, and "undo" has none.
    ASSERT_EQ(Suggestions(), "+opEn file closE file closE all savE");
    auto list = ui::VisualTreeHelperExtended::GetDescendant<EmbeddedListBox>(*host.View().OpenPopups().back()->Child());
    Events();
    host.Click(*list->ContainerFromIndex(3));
    EXPECT_EQ(Events(), "chosen2(save) text2 submitted2(save) ");
    EXPECT_TRUE(box->IsKeyboardFocusWithin());
    EXPECT_FALSE(box->IsPopupOpen());
}

TEST_F(AutoCompleteBoxTest, AHandlerMayReplaceTheText) {
    // Keeps the subscription in a variable so that the handler stays in place until the test ends.
    auto upper = box->TextChanged().Subscribe(
        [](auto&, auto& arguments) { arguments.text = base::Culture::Invariant().ToUpper(*arguments.text); });
    Enter(*box, u"sa");
    EXPECT_EQ(Shown(*box), "SA");
    EXPECT_EQ(box->Text(), u"SA");
    host.Type(u"v");
    // The caret has to stay behind the replaced text, or the "v" would land in front of "SA" or
    // within it. The match with "save" below also shows that the filter ignores case.
    EXPECT_EQ(Shown(*box), "SAV");
    EXPECT_EQ(Suggestions(), "+SAVe");
}

TEST_F(AutoCompleteBoxTest, AsAComboBoxShowsTheSelectedItem) {
    box->SetInputMode(AutoCompleteBoxInputMode::ComboBox);
    box->SetSelectedItem(Value(u"save"));
    EXPECT_EQ(Shown(*box), "save");
    Enter(*box, u"clo");
    EXPECT_EQ(Suggestions(), "+CLOse file CLOse all");
    // In this mode typed text is only a search: leaving without a choice brings back the selected
    // item. The second round presses Enter first, which takes "close file".
    Leave();
    EXPECT_EQ(Shown(*box), "save");
    Enter(*box, u"clo");
    Suggestions();
    host.PressKey(VirtualKey::Enter);
    Leave();
    EXPECT_EQ(Shown(*box), "close file");
    EXPECT_EQ(box->SelectedItem(), Value(u"close file"));
    // Without any text, nothing is selected.
    Enter(*box, u"");
    Leave();
    EXPECT_TRUE(box->SelectedItem().IsNull());
    EXPECT_FALSE(box->IsClearButtonVisible());
}

TEST_F(AutoCompleteBoxTest, OpensAndClosesByKeysAndForAssistivePrograms) {
    TextOf(*box).Focus(platform::FocusState::Keyboard);
    // Menu is the Alt key, so this is Alt+Down, which opens the popup without any text typed.
    host.PressKey(VirtualKey::Down, VirtualKeyModifiers::Menu);
    EXPECT_TRUE(box->IsPopupOpen());
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(box->IsPopupOpen());
    auto value = box->GetOrCreateAutomationPeer()->GetPattern<platform::IValueProvider>();
    ASSERT_TRUE(value);
    value->SetValue(u"undo");
    EXPECT_EQ(box->Text(), u"undo");
    box->SetIsReadOnly(true);
    // Assistive programs go through the automation peer and not the keyboard, so a read-only box
    // has to refuse them there as well, and keep its text.
    EXPECT_THROW(value->SetValue(u"redo"), base::InvalidOperationException);
    EXPECT_EQ(box->Text(), u"undo");
}

}  // namespace
}  // namespace veltramond::editboxes
