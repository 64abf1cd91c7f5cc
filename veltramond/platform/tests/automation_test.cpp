/*
 * Checks what automation peers tell about elements and what they can do to them. The fixture puts
 * a Pane into a headless host, and Show adds an element to it and lets the host come to rest. The
 * tests then take the peer of an element, read its properties and children, or ask it for a
 * pattern and act through that. Results are compared both on the peer and on the element itself.
 */
#include "veltramond/platform/automation/announcement.h"
#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

/// Some peers as a screen reader would read them out.
std::u16string Read(const std::vector<Ref<AutomationPeer>>& peers) {
    std::u16string text;
    // Every entry ends in a semicolon and a blank, the last one too, and so do the expected texts:
    // "button Save; ".
    for (const auto& peer : peers) text += peer->GetLocalizedControlType() + u" " + peer->GetName() + u"; ";
    return text;
}

/// A pane that lists what its elements tell.
class Pane : public StackPanel {
    CLASS(Pane, StackPanel)
protected:
    // A plain StackPanel has no peer. This one does, so the page can serve as the parent of
    // everything shown on it.
    Ref<AutomationPeer> OnCreateAutomationPeer() override {
        return Make<FrameworkElementAutomationPeer>(*this, AutomationControlType::Pane);
    }
};

class AutomationTest : public testing::Test {
protected:
    AutomationTest() {
        // Runs for each test, but registers only the first time.
        RegisterTypes();
        host.SetContent(page);
    }
    template <class T>
    Ref<T> Show(Ref<T> element) {
        page->Children().Add(element);
        // Lets pending work finish, so that a test finds templates applied and layout done.
        host.RunUntilIdle();
        return element;
    }

    HeadlessHost host;
    ViewContext::Scope window{host.View()};
    // Made after the scope for the host's view is in place, and released before it.
    Ref<Pane> page = Make<Pane>();
};

TEST_F(AutomationTest, TellsWhatIsOnThePage) {
    auto row = Show(Make<StackPanel>());
    auto button = Make<Button>();
    button->SetContent(u"Find next");
    row->Children().Add(button);
    auto icon = Make<Button>();
    icon->SetContent(Make<Box>());
    // The content is a Box and gives no text, so the name comes from the tool tip.
    ToolTipService::SetToolTip(*icon, u"Replace all");
    row->Children().Add(icon);
    Show(Make<TextBlock>(u"3 matches"));
    auto hidden = Show(Make<TextBlock>(u"hidden"));
    hidden->SetVisibility(Visibility::Collapsed);
    auto box = Show(Make<TextBox>());
    box->SetPlaceholderText(u"Search");
    // A Box has no peer and must not turn up in the list below.
    Show(Make<Box>());

    auto peer = page->GetOrCreateAutomationPeer();
    // Both buttons appear directly under the page, although they sit in a row of their own. The
    // collapsed text is left out, and the empty text box goes by its placeholder.
    EXPECT_EQ(Read(peer->GetChildren()), u"button Find next; button Replace all; text 3 matches; edit Search; ");
    EXPECT_EQ(button->GetOrCreateAutomationPeer()->GetParent(), peer) << "panels in between have none";
    EXPECT_EQ(button->GetOrCreateAutomationPeer(), peer->GetChildren().front()) << "the element keeps it";
    EXPECT_EQ(row->GetOrCreateAutomationPeer(), nullptr);
}

TEST_F(AutomationTest, AnswersFromTheElement) {
    auto button = Make<Button>();
    // Asking for the existing peer does not make one; the next call does.
    EXPECT_EQ(button->ExistingAutomationPeer(), nullptr);
    auto peer = button->GetOrCreateAutomationPeer();
    EXPECT_EQ(button->ExistingAutomationPeer(), peer);
    // The button is not in any window yet, so it has no place on the screen.
    EXPECT_TRUE(peer->IsOffscreen());
    EXPECT_TRUE(peer->GetBoundingRectangle().IsEmpty());

    button->SetName(u"save");
    // The name of the element serves as its id until an explicit one is set.
    EXPECT_EQ(peer->GetAutomationId(), u"save");
    AutomationProperties::SetAutomationId(*button, u"saveButton");
    AutomationProperties::SetItemStatus(*button, u"busy");
    AutomationProperties::SetName(*button, u"Save");
    EXPECT_EQ(peer->GetAutomationId(), u"saveButton");
    EXPECT_EQ(peer->GetItemStatus(), u"busy");
    EXPECT_EQ(peer->GetClassName(), u"Button");

    button->SetWidth(80);
    button->SetHeight(30);
    // Fixed size and left alignment put the button at the origin, so the rectangle is 0, 0, 80, 30
    // and the point to click is its middle, 40, 15.
    button->SetHorizontalAlignment(HorizontalAlignment::Left);
    Show(button);
    EXPECT_EQ(peer->GetBoundingRectangle(), Rect(0, 0, 80, 30));
    EXPECT_EQ(peer->GetClickablePoint(), Point(40, 15));
    EXPECT_FALSE(peer->IsOffscreen());
    peer->SetFocus();
    EXPECT_TRUE(peer->HasKeyboardFocus());

    // Gives up the reference of the test and then that of the page. The peer is still held here,
    // but it does not own the button, so asking it for a name has to fail.
    button.reset();
    page->Children().Clear();
    host.RunTurn();
    EXPECT_THROW(peer->GetName(), base::InvalidOperationException) << "nothing keeps the element for its peer";
}

TEST_F(AutomationTest, SaysWhatIsAnnounced) {
    auto box = Make<TextBox>();
    std::vector<std::u16string> heard;
    auto listening = Announced().Subscribe([&](Window&, const std::u16string& text) { heard.push_back(text); });
    // The box is not on the page yet, so nobody hears this one.
    Announce(*box, u"in no window");
    Show(box);
    // The empty text is not passed on, which leaves two of the three.
    for (const char16_t* text : {u"Not found", u"", u"Not found"}) Announce(*box, text);
    EXPECT_EQ(heard, (std::vector<std::u16string>{u"Not found", u"Not found"})) << "also the same again";
}

TEST_F(AutomationTest, DoesWhatAnElementCanDo) {
    std::vector<std::u16string> told;
    auto listening = AutomationPeer::EventRaised().Subscribe([&](AutomationPeer& peer, const AutomationEventArgs& event) {
        // Other kinds of events are passed over, so that only changed properties are counted at
        // the end.
        if (event.kind == AutomationEvents::PropertyChanged) told.push_back(peer.GetClassName());
    });

    auto check = Show(Make<CheckBox>());
    auto toggle = check->GetOrCreateAutomationPeer()->GetPattern<IToggleProvider>();
    toggle->Toggle();
    EXPECT_EQ(check->IsChecked(), true);
    EXPECT_EQ(toggle->ToggleState(), ToggleState::On);
    check->SetIsEnabled(false);
    // A disabled element refuses to be operated through its peer, as a read-only text box does
    // further down.
    EXPECT_THROW(toggle->Toggle(), base::InvalidOperationException);

    auto box = Show(Make<TextBox>());
    auto value = box->GetOrCreateAutomationPeer()->GetPattern<IValueProvider>();
    value->SetValue(u"text");
    EXPECT_EQ(box->Text(), u"text");
    box->SetIsReadOnly(true);
    EXPECT_THROW(value->SetValue(u"other"), base::InvalidOperationException);
    EXPECT_EQ(value->Value(), u"text");
    // A pattern that the element does not support comes back as null.
    EXPECT_EQ(box->GetOrCreateAutomationPeer()->GetPattern<IToggleProvider>(), nullptr);

    // Two for each: the check box was toggled and disabled, the text box was filled and made
    // read-only. The calls that threw add nothing.
    EXPECT_EQ(told, (std::vector<std::u16string>{u"CheckBox", u"CheckBox", u"TextBox", u"TextBox"}));
}

TEST_F(AutomationTest, ListsItemsAndNotWhatLiesAroundThem) {
    auto list = Make<ListBox>();
    // Lets AddToSelection work beside what is already selected.
    list->SetSelectionMode(SelectionMode::Multiple);
    for (auto item : {u"one", u"two", u"three"}) list->Items().Add(item);
    Show(list);
    auto peer = list->GetOrCreateAutomationPeer();
    EXPECT_EQ(Read(peer->GetChildren()), u"list item one; list item two; list item three; ");
    // The containers exist because Show let the host come to rest.
    auto second = list->ContainerFromIndex(1)->GetOrCreateAutomationPeer();
    EXPECT_EQ(second->GetParent(), peer) << "and not the scroll viewer in the template";

    auto item = second->GetPattern<ISelectionItemProvider>();
    item->AddToSelection();
    EXPECT_EQ(list->SelectedIndex(), 1);
    EXPECT_EQ(Read(peer->GetPattern<ISelectionProvider>()->GetSelection()), u"list item two; ");
    EXPECT_EQ(item->SelectionContainer(), peer);

    auto combo = Make<ComboBox>();
    for (auto name : {u"red", u"blue"}) combo->Items().Add(name);
    combo->SetSelectedIndex(0);
    Show(combo);
    auto comboPeer = combo->GetOrCreateAutomationPeer();
    // The value of a combo box is the text of its selected item.
    EXPECT_EQ(comboPeer->GetPattern<IValueProvider>()->Value(), u"red");
    comboPeer->GetPattern<IExpandCollapseProvider>()->Expand();
    // The list opens in a popup, and its items have to be made before they can be read.
    host.RunUntilIdle();
    EXPECT_EQ(Read(comboPeer->GetChildren()), u"list item red; list item blue; ");
    EXPECT_EQ(combo->ContainerFromIndex(1)->GetOrCreateAutomationPeer()->GetParent(), comboPeer) << "out of the popup";
}

TEST_F(AutomationTest, ScrollsByPercents) {
    auto viewer = Make<ScrollViewer>();
    viewer->SetHeight(100);
    // Of 500 in height 100 are visible, which gives a view size of 20 percent and leaves 400 to
    // scroll. The width of 10 fits, so there is nothing to scroll sideways.
    viewer->SetContent(Make<Box>(Size{10, 500}));
    Show(viewer);
    auto scroll = viewer->GetOrCreateAutomationPeer()->GetPattern<IScrollProvider>();
    EXPECT_FALSE(scroll->HorizontallyScrollable());
    EXPECT_EQ(scroll->HorizontalScrollPercent(), IScrollProvider::NoScroll);
    EXPECT_EQ(scroll->VerticalViewSize(), 20);
    // NoScroll leaves the horizontal direction alone; 50 percent of 400 is an offset of 200.
    scroll->SetScrollPercent(IScrollProvider::NoScroll, 50);
    EXPECT_EQ(viewer->VerticalOffset(), 200);
    // A large step is one view of 100: from 200 to 300, which is 75 percent of 400.
    scroll->Scroll(ScrollAmount::NoAmount, ScrollAmount::LargeIncrement);
    EXPECT_EQ(scroll->VerticalScrollPercent(), 75);
}

}  // namespace
}  // namespace veltramond::platform
