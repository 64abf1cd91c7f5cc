/*
 * Walks a window's accessibility tree through Qt's interfaces, as a screen reader would, and
 * checks both directions: what the controls show there, and what actions from there do to the
 * controls. The steps build on each other, with the same window and elements used to the end.
 * After each change the view runs a turn before the result is checked.
 */
#include "platform/controls/list_box.h"
#include "platform/controls/text_box.h"
#include "platform/controls/toggle_button.h"
#include "platform/elements/stack_panel.h"
#include "platform/native/desktop.h"
#include "platform/register_types.h"
#include "platform/windows/window.h"

#include <QAccessible>
#include <QGuiApplication>
#include <QWindow>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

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
    for (const Ref<UIElement>& element : std::vector<Ref<UIElement>>{check, box, list}) page->Children().Add(element);
    window->SetContent(page);
    window->View().RunTurn();

    // This counts on the window made above being the last in Qt's list.
    QAccessibleInterface* top = QGuiApplication::allWindows().back()->accessibleRoot();
    ASSERT_NE(top, nullptr);
    EXPECT_EQ(top->text(QAccessible::Name), "main.cpp");
    // The three controls are direct children of the window; the panel that holds them does not
    // appear as a level of its own. Their order is that of the panel: check box, text box, list.
    ASSERT_EQ(top->childCount(), 3);

    QAccessibleInterface* wrap = top->child(0);
    EXPECT_EQ(wrap->role(), QAccessible::CheckBox);
    EXPECT_EQ(wrap->text(QAccessible::Name), "Wrap lines");
    EXPECT_EQ(wrap->parent(), top);
    EXPECT_FALSE(wrap->state().checked);
    EXPECT_EQ(wrap->rect().height(), 24);
    // The action goes in through the interface, and the state is then read back from the same
    // interface.
    wrap->actionInterface()->doAction(QAccessibleActionInterface::toggleAction());
    window->View().RunTurn();
    EXPECT_TRUE(wrap->state().checked);

    QAccessibleInterface* text = top->child(1);
    EXPECT_EQ(text->text(QAccessible::Value), "text");
    // Here the text is set from outside, and the check below reads it from the control itself.
    text->setText(QAccessible::Value, "other");
    window->View().RunTurn();
    EXPECT_EQ(box->Text(), u"other");
    EXPECT_TRUE(text->state().editable);

    // Child 2 is the list and its child 1 the item "two", so pressing it must select index 1.
    QAccessibleInterface* second = top->child(2)->child(1);
    EXPECT_EQ(second->role(), QAccessible::ListItem);
    EXPECT_EQ(second->parent(), top->child(2));
    EXPECT_EQ(second->parent()->indexOfChild(second), 1);
    second->actionInterface()->doAction(QAccessibleActionInterface::pressAction());
    window->View().RunTurn();
    EXPECT_EQ(list->SelectedIndex(), 1);

    // The id is taken while the element still lives, because the interface pointer must not be
    // used once the element is gone.
    auto id = QAccessible::uniqueId(wrap);
    page->Children().RemoveAt(0);
    // The local reference would keep the check box alive after its removal from the panel, and the
    // lookup below expects it gone.
    check.reset();
    window->View().RunTurn();
    EXPECT_EQ(QAccessible::accessibleInterface(id), nullptr) << "it goes with its element";
    EXPECT_EQ(top->childCount(), 2);
}

}  // namespace
}  // namespace veltramond::platform
