/*
 * Checks the names that assistive tools are told for the edit boxes and their parts. Both tests
 * build a panel of boxes from markup, add it to the fixture's panel and run the host until it is
 * idle, and then ask automation peers for names. The first walks down to the buttons and selector
 * items inside the boxes, the second compares a box with the text box inside it.
 */
#include "veltramond/editboxes/tests/edit_box_test.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/controls/selector_item.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::editboxes {
namespace {

using ButtonNamesTest = EditBoxTest;

/// Most buttons show a sign, which says nothing to somebody who cannot see it.
TEST_F(ButtonNamesTest, EachHasOne) {
    auto boxes = platform::Markup::Build<platform::StackPanel>(
        "<StackPanel xmlns='platform' xmlns:e='editboxes'><e:AutoCompleteBox/><e:BrushPicker/><e:Calculator/>"
        "<e:DateTimePicker IsNullAllowed='True'/><e:GuidEditBox/><e:Int32EditBox/><e:Int32Picker/><e:MonthCalendar "
        "IsClearButtonVisible='True'/><e:TimeSpanPicker/>"
        "</StackPanel>");
    panel->Children().Add(boxes);
    host.RunUntilIdle();
    for (const auto& box : boxes->Children()) {
        int count = 0;
        // The count goes into the message because an element without a name can't say which one it
        // is. It runs on from the buttons to the items.
        auto check = [&](const platform::UIElement& element) {
            auto peer = const_cast<platform::UIElement&>(element).GetOrCreateAutomationPeer();
            EXPECT_NE(base::ToUtf8(peer->GetName()), "") << base::ToUtf8(box->GetType().Name()) << " " << count;
            ++count;
        };
        using Tree = ui::VisualTreeHelperExtended;
        for (const auto& button : Tree::GetAllDescendants<platform::ButtonBase>(*box)) check(*button);
        for (const auto& item : Tree::GetAllDescendants<platform::SelectorItem>(*box)) check(*item);
        // Without this a box in which the search found nothing would pass unchecked.
        EXPECT_GT(count, 0);
    }
}

TEST_F(ButtonNamesTest, ABoxIsCalledByItsHeader) {
    // The third box has both a header and an automation name, and there the automation name must
    // win over "N".
    auto boxes = platform::Markup::Build<platform::StackPanel>(
        "<StackPanel xmlns='platform' xmlns:e='editboxes'><e:AutoCompleteBox Header='Nights'/><e:Int32EditBox "
        "Header='Nights'/>"
        "<e:Int32EditBox Header='N' AutomationProperties.Name='Nights'/></StackPanel>");
    panel->Children().Add(boxes);
    host.RunUntilIdle();
    for (const auto& box : boxes->Children()) {
        EXPECT_EQ(box->GetOrCreateAutomationPeer()->GetName(), u"Nights");
        // It has the focus.
        auto text = ui::VisualTreeHelperExtended::GetDescendant<platform::TextBox>(*box);
        // The inner text box has to repeat the name of its box.
        EXPECT_EQ(text->GetOrCreateAutomationPeer()->GetName(), u"Nights");
    }
}

}  // namespace
}  // namespace veltramond::editboxes
