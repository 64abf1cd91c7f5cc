/*
 * Goes through real desktop windows by way of Qt's accessibility interfaces, as a screen reader
 * does. Each test makes a window, gives it content, runs a turn of its view and then starts from
 * the root of the last window in Qt's list, which has to be the one just made. Requests travel
 * from the interface into the control and changes travel back, mostly with another turn before the
 * result is checked. The ends of two tests also check that an interface goes away with its
 * element.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/automation/text_content_provider.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/window.h"

#include <QAccessible>
#include <QGuiApplication>
#include <QWindow>
#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

/// A control whose kind the desktop does not know.
class MoonCalendar : public Control {
    CLASS(MoonCalendar, Control)
public:
    struct Peer : FrameworkElementAutomationPeer {
        using FrameworkElementAutomationPeer::FrameworkElementAutomationPeer;
        // Stands in for a built-in kind name. The test expects it as the description that the
        // desktop shows.
        std::u16string GetLocalizedControlTypeCore() const override { return u"moon calendar"; }
    };
    // Pane says nothing specific about the control, so the peer's own words are the only way to
    // tell what it is.
    Ref<AutomationPeer> OnCreateAutomationPeer() override { return Make<Peer>(*this, AutomationControlType::Pane); }
};

TEST(Accessibility, SaysWhatAControlIsCalled) {
    RegisterTypes();
    auto window = Desktop::MakeWindow({300, 200});
    auto calendar = Make<MoonCalendar>();
    window->SetContent(calendar);
    window->View().RunTurn();
    QAccessibleInterface* shown = QGuiApplication::allWindows().back()->accessibleRoot()->child(0);
    // Without a help text the description falls back on the name of the control's kind.
    EXPECT_EQ(shown->text(QAccessible::Description), "moon calendar");
    AutomationProperties::SetHelpText(*calendar, u"Full moons");
    // A help text takes precedence over the kind. No turn runs in between, so the description is
    // asked for afresh and not stored.
    EXPECT_EQ(shown->text(QAccessible::Description), "Full moons");
}

/// A window as a screen reader goes through it.
TEST(Accessibility, LeadsFromTheDesktopToTheControls) {
    RegisterTypes();
    auto window = Desktop::MakeWindow({300, 200});
    window->SetTitle(u"main.cpp");
    auto page = Make<StackPanel>();
    auto check = Make<CheckBox>();
    check->SetContent(u"Wrap lines");
    auto box = Make<TextBox>();
    box->SetText(u"text");
    auto list = Make<ListBox>();
    for (auto item : {u"one", u"two"}) list->Items().Add(item);
    // The order fixes the indices used below: 0 is the check box, 1 the text box and 2 the list.
    for (const Ref<UIElement>& element : std::vector<Ref<UIElement>>{check, box, list}) page->Children().Add(element);
    window->SetContent(page);
    window->View().RunTurn();

    QAccessibleInterface* top = QGuiApplication::allWindows().back()->accessibleRoot();
    ASSERT_NE(top, nullptr);
    EXPECT_EQ(top->text(QAccessible::Name), "main.cpp");
    // The stack panel is left out of the tree, and its three children hang directly from the
    // window.
    ASSERT_EQ(top->childCount(), 3);

    QAccessibleInterface* wrap = top->child(0);
    EXPECT_EQ(wrap->role(), QAccessible::CheckBox);
    EXPECT_EQ(wrap->text(QAccessible::Name), "Wrap lines");
    EXPECT_EQ(wrap->parent(), top);
    EXPECT_FALSE(wrap->state().checked);
    EXPECT_EQ(wrap->rect().height(), 24);
    // Works the control as an assistive program would. The turn afterwards lets the new state
    // arrive before it is read.
    wrap->actionInterface()->doAction(QAccessibleActionInterface::toggleAction());
    window->View().RunTurn();
    EXPECT_TRUE(wrap->state().checked);

    QAccessibleInterface* text = top->child(1);
    EXPECT_EQ(text->text(QAccessible::Value), "text");
    text->setText(QAccessible::Value, "other");
    window->View().RunTurn();
    EXPECT_EQ(box->Text(), u"other");
    EXPECT_TRUE(text->state().editable);

    QAccessibleInterface* second = top->child(2)->child(1);
    EXPECT_EQ(second->role(), QAccessible::ListItem);
    EXPECT_EQ(second->parent(), top->child(2));
    // Going down by index and back up has to agree, or a reader would lose its place among the
    // items.
    EXPECT_EQ(second->parent()->indexOfChild(second), 1);
    second->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    window->View().RunTurn();
    EXPECT_EQ(list->SelectedIndex(), 1);

    // The id is taken while the interface exists. After the removal the pointer wrap may dangle,
    // so only the id can be used to ask.
    auto id = QAccessible::uniqueId(wrap);
    page->Children().RemoveAt(0);
    // The test's own reference would keep the check box alive although the page has let go of it.
    check.reset();
    window->View().RunTurn();
    EXPECT_EQ(QAccessible::accessibleInterface(id), nullptr) << "it goes with its element";
    EXPECT_EQ(top->childCount(), 2);
}

TEST(Accessibility, ReadsAndEditsText) {
    RegisterTypes();
    auto window = Desktop::MakeWindow({300, 200});
    auto box = Make<TextBox>();
    // The accent is a combining character with an offset of its own: N is 12, o is 13, the accent
    // 14, the space 15 and "rain!" starts at 16. The text is 21 units long.
    box->SetText(u"Blue _sky1. No\u0301 rain!");
    window->SetContent(box);
    window->View().RunTurn();
    std::vector<std::u16string> heard;
    // The event belongs to the class and not to this box. An edit is noted as "-removed+inserted",
    // and a null change, which carries no replacement, as "moved".
    auto listening = ITextContentProvider::ContentChanged().Subscribe([&](auto&, const TextReplacement* change) {
        heard.push_back(change ? u"-" + change->removed + u"+" + change->inserted : u"moved");
    });

    QAccessibleInterface* shown = QGuiApplication::allWindows().back()->accessibleRoot()->child(0);
    EXPECT_EQ(shown->role(), QAccessible::EditableText);
    auto* text = shown->textInterface();
    ASSERT_NE(text, nullptr);
    EXPECT_EQ(text->text(0, 4), "Blue");
    // An end beyond the text is cut to its length.
    EXPECT_EQ(text->text(16, 1000), "rain!");

    int start = 0, end = 0;
    struct {
        QAccessible::TextBoundaryType unit;
        int offset;
        QString before, at, after;
    } units[] = {
        {QAccessible::CharBoundary, 13, "N", QString::fromUtf16(u"o\u0301"), " "},
        {QAccessible::WordBoundary, 7, " ", "_sky1", "."},
        {QAccessible::SentenceBoundary, 2, "", "Blue _sky1. ", QString::fromUtf16(u"No\u0301 rain!")},
        {QAccessible::LineBoundary, -1, "", QString::fromUtf16(u"Blue _sky1. No\u0301 rain!"), ""},
    };
    // The call for the unit at the offset comes last because each call overwrites start and end.
    // For the word at 7 they end as 5 and 10, which cut out "_sky1" again, underscore and digit
    // included.
    for (const auto& [unit, offset, before, at, after] : units) {
        EXPECT_EQ(text->textBeforeOffset(offset, unit, &start, &end), before) << unit;
        EXPECT_EQ(text->textAfterOffset(offset, unit, &start, &end), after) << unit;
        EXPECT_EQ(text->textAtOffset(offset, unit, &start, &end), at) << unit;
        EXPECT_EQ(text->text(start, end), at) << unit;
    }

    auto first = text->characterRect(0), second = text->characterRect(1);
    EXPECT_GT(first.width(), 0);
    // QRect's right edge is one less than left plus width, so neighbours differ by 1 even when
    // they touch. The tolerance also leaves room for rounding.
    EXPECT_NEAR(first.right(), second.left(), 2);
    EXPECT_EQ(text->offsetAtPoint(second.center()), 1);
    EXPECT_EQ(text->offsetAtPoint({-50, -50}), -1);

    text->setSelection(0, 0, 4);
    window->View().RunTurn();
    EXPECT_EQ(box->SelectedText(), u"Blue");
    EXPECT_EQ(text->selectionCount(), 1);
    // Offsets count in the text as it is at each call: "Blue" becomes "Blue!", then removing 0 up
    // to but not including 2 leaves "ue!".
    shown->editableTextInterface()->insertText(4, "!");
    shown->editableTextInterface()->deleteText(0, 2);
    window->View().RunTurn();
    EXPECT_TRUE(box->Text().starts_with(u"ue! _sky")) << base::ToUtf8(box->Text());
    EXPECT_EQ(text->cursorPosition(), 0);
    // Each edit has to be announced exactly once, since a repeated one would be read out twice.
    EXPECT_TRUE(std::ranges::count(heard, u"-+!") == 1 && std::ranges::count(heard, u"-Bl+") == 1);
    EXPECT_EQ(heard.back(), u"moved");
    box->SetIsReadOnly(true);
    // Read-only text offers no interface for editing, while the one for reading stays in use
    // below.
    EXPECT_EQ(shown->editableTextInterface(), nullptr);

    // The desktop may hold it longer than the page does.
    listening = {};
    auto id = QAccessible::uniqueId(shown);
    // No turn runs between this move and the removal of the box, so the next turn meets a change
    // whose element is already gone.
    text->setCursorPosition(1);
    window->SetContent(nullptr);
    box.reset();
    window->View().RunTurn();
    EXPECT_EQ(QAccessible::accessibleInterface(id), nullptr);

    // Whether peers have a listener follows Qt's own switch in both directions.
    QAccessible::setActive(true);
    EXPECT_TRUE(AutomationPeer::ListenerExists());
    QAccessible::setActive(false);
    EXPECT_FALSE(AutomationPeer::ListenerExists()) << "it costs nothing when nobody listens";
}

}  // namespace
}  // namespace veltramond::platform
