/*
 * Drives a tree list in a windowless host through keys, pointer moves, drags and automation calls,
 * then compares what a user would notice: visible rows, selection, focus, menus, editing and drop
 * marks. A test usually builds its tree from a short text such as "a(b c) d", acts through the
 * host, and reads the result back as a string of item names. Time belongs to the host, so double
 * clicks, slow clicks, typing pauses and hovering are played by advancing its clock. Changes made
 * straight on items or nodes mostly need the host run until idle before rows and containers are
 * read.
 */
#include "veltramond/grids/tests/tree_test.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/drag_events.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/ui/controls/editable_content_control.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::grids {
namespace {

using namespace std::chrono_literals;
using platform::SelectionMode;
using platform::VirtualKey;
using Modifiers = platform::VirtualKeyModifiers;

class TreeInput : public TreeTest {
protected:
    // The modifier goes down and up as a key of its own around the click, so the list has to learn
    // of it from the host's key state. Press works differently: it passes the modifiers along with
    // the key.
    void PressHolding(VirtualKey modifier, std::u16string_view name) {
        host.KeyDown(modifier);
        host.Click(Row(name));
        host.KeyUp(modifier);
    }
};

// The row is selected from code, so it is marked while the list has no focus. Hovering has to
// leave the brushes of its borders as they were; the click, which brings the focus, has to change
// at least one of them.
TEST_F(TreeInput, ThePointerAloneBringsNoFocus) {
    Show(u"a b");
    tree->SetSelectedItem((*this)[u"a"]);
    // Settles the host before reading, so that brushes changed by the last pointer event are the
    // ones collected.
    auto look = [&] {
        host.RunUntilIdle();
        std::vector<Ref<platform::Brush>> brushes;
        for (const auto& border : ui::VisualTreeHelperExtended::GetAllDescendants<platform::Border>(Row(u"a"))) {
            brushes.push_back(border->Background());
        }
        return brushes;
    };
    auto unfocused = look();
    host.MovePointer(host.CenterOf(Row(u"a")));
    EXPECT_EQ(look(), unfocused);
    host.Click(Row(u"a"));
    EXPECT_NE(look(), unfocused);
}

TEST_F(TreeInput, MovesWithTheKeys) {
    // Starts closed, as "a e f". The cases form one walk, each starting where the one before it
    // ended, so a case cannot be moved or dropped without working out the later ones again.
    Show(u"a(b(c) d) e f");
    host.Click(Row(u"a"));
    struct Case {
        VirtualKey key;
        const char* rows;
        const char* selected;
    };
    // Right opens a closed row and, on an open one, steps to its first child: a opens, then b is
    // selected. Left does the reverse: from c it goes up to b, then closes b, and on the closed
    // top row a it changes nothing. Back goes to the parent without closing it. Multiply opens the
    // whole branch, so c shows as well, where Add opens one row.
    const Case cases[] = {
        {VirtualKey::Right, "a b d e f", "a"},  {VirtualKey::Right, "a b d e f", "b"},
        {VirtualKey::Add, "a b c d e f", "b"},  {VirtualKey::Down, "a b c d e f", "c"},
        {VirtualKey::Left, "a b c d e f", "b"}, {VirtualKey::Left, "a b d e f", "b"},
        {VirtualKey::Back, "a b d e f", "a"},   {VirtualKey::End, "a b d e f", "f"},
        {VirtualKey::Up, "a b d e f", "e"},     {VirtualKey::Home, "a b d e f", "a"},
        {VirtualKey::Enter, "a e f", "a"},      {VirtualKey::Multiply, "a b c d e f", "a"},
        {VirtualKey::Divide, "a e f", "a"},     {VirtualKey::Left, "a e f", "a"},
        {VirtualKey::PageDown, "a e f", "f"},   {VirtualKey::PageUp, "a e f", "a"},
    };
    for (const auto& each : cases) {
        host.PressKey(each.key);
        EXPECT_EQ(Rows(), each.rows) << static_cast<int>(each.key);
        EXPECT_EQ(Selected(), each.selected) << static_cast<int>(each.key);
        // In this walk the active node and the selection have to move together.
        EXPECT_EQ(Active(), each.selected);
    }
    EXPECT_TRUE(tree->IsKeyboardFocusWithin());
}

TEST_F(TreeInput, ScrollsToTheRowThatHasTheKeys) {
    std::u16string names;
    // Gives "r0 r1 ... r199", far more rows than fit into the view.
    for (int i = 0; i < 200; ++i) names += u"r" + base::FromUtf8(std::to_string(i)) + u" ";
    Show(names);
    host.Click(Row(u"r0"));
    Press({VirtualKey::PageDown});
    std::string lastInView = Active();
    // One page down from r0 ends at r15. The number follows from the host's default height of 400
    // and the height of a row, so a change to either moves it.
    EXPECT_EQ(lastInView, "r15");
    Press({VirtualKey::PageDown, VirtualKey::End});
    EXPECT_EQ(Active(), "r199");
    EXPECT_TRUE(Node(u"r199")->Container());
    EXPECT_EQ(host.View().Focus().FocusedElement(), Node(u"r199")->Container());
    // With 200 items in the list, fewer than 20 rows may exist as elements. This guards the reuse
    // of rows while scrolling.
    EXPECT_LT(tree->ItemsPanelRoot()->Children().Count(), 20);
    // Row r50 is far from the view at r199. The focus is checked without running the host in
    // between, so FocusItem has to scroll and create the container before it returns.
    tree->FocusItem((*this)[u"r50"]);
    EXPECT_EQ(host.View().Focus().FocusedElement(), Node(u"r50")->Container());
}

// Rows that come and go above the view must not shift what is on screen. The yardstick is the
// height at which r55 stands while the list is scrolled to r60.
TEST_F(TreeInput, LeavesWhatIsReadInItsPlace) {
    std::u16string names = u"top(x y z) ";
    for (int i = 0; i < 100; ++i) names += u"r" + base::FromUtf8(std::to_string(i)) + u" ";
    Show(names);
    tree->BringItemIntoView((*this)[u"r60"]);
    host.RunUntilIdle();
    // Needs r55 to have a container, which holds as long as it stays in view near r60.
    auto place = [&] { return host.CenterOf(Row(u"r55")).y; };
    double before = place();
    // Puts x, y and z above the view; without a correction of the scroll offset r55 would move
    // down by three rows.
    Node(u"top")->Expand();
    host.RunUntilIdle();
    EXPECT_EQ(place(), before);
    // Two changes before one layout: a row is added at the very top and three are taken away,
    // which leaves two fewer rows above r55.
    root->children->Insert(0, Make<Item>(u"new"));
    Node(u"top")->Collapse();
    host.RunUntilIdle();
    EXPECT_EQ(place(), before);
    // The list must still be able to reach the new first row after those corrections.
    tree->FocusItem((*this)[u"new"]);
    host.RunUntilIdle();
    EXPECT_TRUE(Node(u"new")->Container());
}

// The focus is asked for while the list is not yet in a window and has no rows. Show is not used
// because it sets the root and the content in one go, leaving no moment in between. The request
// has to be remembered until the row of b exists.
TEST_F(TreeInput, TakesTheFocusWhenItIsShown) {
    root = Tree(u"a b c");
    tree->SetRootItem(root);
    tree->FocusItem((*this)[u"b"]);
    host.SetContent(tree);
    host.RunUntilIdle();
    EXPECT_EQ(host.View().Focus().FocusedElement(), Node(u"b")->Container());
}

// The row of a had the focus last, but the selection moved to b while the focus was elsewhere.
// When the focus comes back to the old row, it has to pass on to b and must not drag the selection
// back to a.
TEST_F(TreeInput, HandsTheFocusOnToTheRowThatIsSelectedNow) {
    Show(u"a b c");
    host.Click(Row(u"a"));
    host.View().Focus().Clear();
    tree->SetSelectedItem((*this)[u"b"]);
    Row(u"a").Focus(platform::FocusState::Programmatic);
    EXPECT_EQ(Selected(), "b");
    EXPECT_EQ(host.View().Focus().FocusedElement(), Node(u"b")->Container());
}

TEST_F(TreeInput, LeavesTheKeysOfAnEditorToIt) {
    // Set before Show, so that the rows are made with a text box in them from the start.
    tree->SetItemTemplate(Make<platform::DataTemplate>([] { return Make<platform::TextBox>(); }));
    Show(u"a(b) c");
    auto box = ui::VisualTreeHelperExtended::GetDescendant<platform::TextBox>(Row(u"a"));
    host.Click(*box);
    host.KeyDown(VirtualKey::Space, u" ");
    // These keys open and close rows when the list has them. Here each is sent with its character,
    // and the box has to receive it: the text grows to " *+/" while a stays closed. Had the list
    // taken Multiply or Add, b would show.
    for (auto [key, text] : {std::pair{VirtualKey::Multiply, u"*"}, {VirtualKey::Add, u"+"}, {VirtualKey::Divide, u"/"}}) {
        host.KeyDown(key, text);
    }
    Press({VirtualKey::Enter});
    EXPECT_EQ(box->Text(), u" *+/");
    EXPECT_EQ(Rows(), "a c");
}

// One long session in which each step starts from the selection and anchor left by the step
// before. The tree is open from the start, so the rows read "a b c d e".
TEST_F(TreeInput, SelectsAsTheModeSays) {
    Show(u"a(b c) d e");
    Node(u"a")->Expand();
    host.RunUntilIdle();
    int changes = 0;
    auto told = tree->SelectionChanged().Subscribe([&](auto&, auto&) { ++changes; });
    host.Click(Row(u"a"));
    host.Click(Row(u"d"));
    EXPECT_EQ(Selected(), "d");
    // Two clicks give two events: moving from a to d is told once, not as one removal and one
    // addition.
    EXPECT_EQ(changes, 2);

    tree->SetSelectionMode(SelectionMode::Extended);
    host.Click(Row(u"b"));
    // The click on b set the anchor. Shift with e takes b to e; Shift with a then replaces that
    // range by a to b and does not add to it.
    PressHolding(VirtualKey::LeftShift, u"e");
    EXPECT_EQ(Selected(), "b c d e");
    PressHolding(VirtualKey::LeftShift, u"a");
    EXPECT_EQ(Selected(), "a b") << "from the same anchor";
    // Control toggles single rows: from "a b", e is added and a is taken out, which leaves "b e".
    PressHolding(VirtualKey::LeftControl, u"e");
    PressHolding(VirtualKey::LeftControl, u"a");
    EXPECT_EQ(Selected(), "b e");
    // Two quick presses on d count as a double click. The second must not toggle d off again, so
    // the result is "b d e" and not "b e".
    for (int i = 0; i < 2; ++i) PressHolding(VirtualKey::LeftControl, u"d");
    EXPECT_EQ(Selected(), "b d e") << "a double click leaves the others alone";
    Press({VirtualKey::A}, Modifiers::Control);
    EXPECT_EQ(Selected(), "a b c d e");
    host.Click(Row(u"c"));
    EXPECT_EQ(Selected(), "c") << "a click that was no drag";
    // Extends from the anchor c, one row for each press.
    Press({VirtualKey::Down, VirtualKey::Down}, Modifiers::Shift);
    EXPECT_EQ(Selected(), "c d e");

    // With this kind a range stays among children of one parent. From b to e it takes b and c,
    // since d and e stand one level higher.
    tree->SetMultiSelectionKind(TreeMultiSelectionKind::Siblings);
    host.Click(Row(u"b"));
    PressHolding(VirtualKey::LeftShift, u"e");
    EXPECT_EQ(Selected(), "b c");
    // Turns down d and lets other items through. The click on d still ends the old selection of b
    // and c, so nothing is selected afterwards.
    auto refused = tree->ItemSelecting().Subscribe(
        [&](auto&, auto& arguments) { arguments.cancel = ItemAdapter::Of(arguments.item).name == u"d"; });
    host.Click(Row(u"d"));
    EXPECT_EQ(Selected(), "");
    tree->SetSelectedItem((*this)[u"e"]);

    changes = 0;
    {
        // The selection goes from e to a and back to e inside the batch. The count is read after
        // the block, once the batch has ended: start and end are equal, so no event may come.
        auto batch = tree->CreateSelectionBatch();
        tree->SetSelectedItem((*this)[u"a"]);
        tree->SetSelectedItem((*this)[u"e"]);
    }
    EXPECT_EQ(changes, 0);
}

// Selection and focus follow a row that moves, and go to the parent when the row is hidden or
// removed.
TEST_F(TreeInput, KeepsSelectionAndFocusWhereRowsGo) {
    Show(u"a(b(c) x) d");
    tree->ExpandAll();
    host.RunUntilIdle();
    host.Click(Row(u"c"));
    // Hides c two levels down. The nearest row still shown is a, which gets both the selection and
    // the focus.
    Node(u"a")->Collapse();
    host.RunUntilIdle();
    EXPECT_EQ(Selected(), "a");
    EXPECT_EQ(host.View().Focus().FocusedElement(), Node(u"a")->Container());
    Node(u"a")->Expand();
    host.RunUntilIdle();
    host.Click(Row(u"x"));
    (*this)[u"a"]->children->Move(1, 0);
    host.RunUntilIdle();
    // The move put x before b and its child. That c shows proves that b stayed open while a was
    // closed and opened again.
    EXPECT_EQ(Rows(), "a x b c d");
    EXPECT_EQ(Selected(), "x");
    EXPECT_EQ(host.View().Focus().FocusedElement(), Node(u"x")->Container());
    (*this)[u"a"]->children->RemoveAt(0);
    host.RunUntilIdle();
    // Child x was removed while selected. The parent a takes over, not the neighbour b.
    EXPECT_EQ(Selected(), "a");
    // The field root keeps the old tree here, so Row and Node could not find the item "new"; the
    // check asks the list itself about the focus.
    tree->SetRootItem(Tree(u"new"));
    host.RunUntilIdle();
    EXPECT_TRUE(tree->IsKeyboardFocusWithin()) << "the keys still go to the list";
}

// Letters typed in quick succession add up to one search text: "a" and "ap" find Apple, "apr"
// finds Apricot, and "aprx" finds nothing and leaves the selection alone.
TEST_F(TreeInput, FindsRowsByTyping) {
    Show(u"Banana Apple Apricot");
    host.Click(Row(u"Banana"));
    auto type = [&](std::u16string text) {
        host.Type(text);
        return Selected();
    };
    EXPECT_EQ(type(u"a"), "Apple");
    EXPECT_EQ(type(u"p"), "Apple");
    EXPECT_EQ(type(u"r"), "Apricot");
    EXPECT_EQ(type(u"x"), "Apricot");
    // A pause of 1100 ms starts the search text afresh. Without it the letter would be added to
    // "aprx" and Banana would not be found.
    host.Advance(1100ms);
    EXPECT_EQ(type(u"b"), "Banana");
    host.Advance(1100ms);
    EXPECT_EQ(type(u"a"), "Apple");
    // No name begins with "aa", yet the repeated letter steps on to the next name with "a", and
    // the third press wraps round to Apple.
    EXPECT_EQ(type(u"a"), "Apricot") << "the same letter goes on";
    EXPECT_EQ(type(u"a"), "Apple");
}

TEST_F(TreeInput, OpensOrRunsOnADoubleClick) {
    Show(u"a(b) c");
    host.Click(Row(u"a"));
    host.Click(Row(u"a"));
    EXPECT_EQ(Rows(), "a b c");
    host.Click(Row(u"a"));
    EXPECT_EQ(Rows(), "a b c") << "a third press is a first one";
    std::string executed;
    // Subscribed after the clicks, so the log holds just what Enter sets off. Cancelling keeps a
    // open, where Enter would otherwise have closed it.
    auto cancelled = tree->ItemDefaultActionExecuting().Subscribe([&](auto&, auto& arguments) {
        executed += base::ToUtf8(ItemAdapter::Of(arguments.item).name);
        arguments.cancel = true;
    });
    host.Advance(1s);
    Press({VirtualKey::Enter});
    EXPECT_EQ(executed, "a");
    EXPECT_EQ(Rows(), "a b c");

    auto toggle = platform::VisualTreeHelper::GetDescendant<TreeItemExpansionToggleButton>(Row(u"a"));
    // The handler above still cancels default actions, but the toggle button closes the row on a
    // single click all the same.
    host.Click(*toggle);
    EXPECT_EQ(Rows(), "a c");
}

TEST_F(TreeInput, AsksForAMenu) {
    Show(u"a b");
    auto menu = Make<platform::MenuFlyout>();
    menu->Items().Add(Make<platform::MenuFlyoutItem>());
    std::string asked;
    auto requested = tree->ItemMenuRequested().Subscribe([&](auto&, auto& arguments) {
        // Writes the item and how the menu was asked for: "+" with a pointer location, "-" without
        // one.
        asked += base::ToUtf8(ItemAdapter::Of(arguments.item).name) + (arguments.pointerLocation ? "+" : "-");
        arguments.menu = menu;
    });
    host.MovePointer(host.CenterOf(Row(u"b")));
    host.PressPointer(platform::PointerUpdateKind::RightButtonPressed);
    host.ReleasePointer(platform::PointerUpdateKind::RightButtonReleased);
    EXPECT_EQ(asked, "b+");
    // The right button also selects the row under it, so the menu and the selection speak of the
    // same item.
    EXPECT_EQ(Selected(), "b");
    EXPECT_TRUE(menu->IsOpen());
    menu->Hide();
    host.RunUntilIdle();
    // The key asks for the selected item b and has no pointer location, which adds "b-" to the
    // log.
    Press({VirtualKey::Application});
    EXPECT_EQ(asked, "b+b-");
}

// Editing starts when a row that is already selected is clicked once more and no further click
// follows. Time between the clicks therefore decides the outcome.
TEST_F(TreeInput, EditsOnASlowSecondClick) {
    tree->SetItemTemplate(Make<platform::DataTemplate>([] {
        auto name = Make<ui::EditableContentControl>();
        name->SetContent(u"some name");
        return name;
    }));
    Show(u"a b");
    auto click = [&] { host.Click(host.CenterOf(Row(u"a")) - Point{80, 0}); };
    click();
    // Long enough for editing to have begun if it were going to, and for the next click not to
    // count as the second half of a double click.
    host.Advance(2s);
    EXPECT_FALSE((*this)[u"a"]->isEditing) << "the first click only selects";
    click();
    // The edit starts after a delay, which has to be over within 800 ms. The flag read below is
    // set through the adapter's SetIsEditing.
    host.Advance(800ms);
    EXPECT_TRUE((*this)[u"a"]->isEditing);
    Node(u"a")->SetIsEditing(false);
    host.Advance(1s);
    click();
    click();
    host.Advance(2s);
    EXPECT_FALSE((*this)[u"a"]->isEditing) << "a double click does something else";
    // F2 needs no waiting: the flag is read right after the key.
    Press({VirtualKey::F2});
    EXPECT_TRUE((*this)[u"a"]->isEditing);
}

TEST_F(TreeInput, DropsWhereTheAdapterLets) {
    // Accepts whatever area the list proposes and merely logs drops as name and area number. It
    // moves no items, so the rows keep their order after a drop.
    struct Mover : ItemAdapter {
        std::string log;
        void InitializeDataObject(TreeListBox&, platform::DataPackage& data, const std::vector<Value>& items) override {
            // Carries the name of the first dragged item, so the list must hand over at least one.
            data.SetData(TreeListBox::ItemDataFormat, Of(items[0]).name);
            data.SetRequestedOperation(platform::DataPackageOperation::Move);
        }
        base::Task<TreeItemDropArea> OnDragOverAsync(Ref<platform::DragEventArgs> arguments, Ref<TreeListBox>, Value,
                                                     TreeItemDropArea dropArea) override {
            arguments->SetAcceptedOperation(platform::DataPackageOperation::Move);
            co_return dropArea;
        }
        base::Task<> OnDropAsync(Ref<platform::DragEventArgs> arguments, Ref<TreeListBox>, Value targetItem,
                                 TreeItemDropArea dropArea) override {
            arguments->SetAcceptedOperation(platform::DataPackageOperation::Move);
            log += base::ToUtf8(Of(targetItem).name) + std::to_string(static_cast<int>(dropArea));
            co_return;
        }
    };
    auto mover = Make<Mover>();
    tree->SetItemAdapter(mover);
    tree->SetAllowDrop(true);
    Show(u"a b(c) d");
    // Presses on one row, moves a little way off to let the drag begin, then goes to the target.
    // The button stays down, so the caller has to release it.
    auto drag = [&](std::u16string_view from, std::u16string_view to) {
        host.MovePointer(host.CenterOf(Row(from)));
        host.PressPointer();
        host.MovePointer(host.CenterOf(Row(from)) + Point{10, 3});
        host.MovePointer(host.CenterOf(Row(to)));
    };
    drag(u"a", u"b");
    host.ReleasePointer();
    EXPECT_EQ(mover->log, "") << "the list does not drag";
    tree->SetCanDragItems(true);
    drag(u"a", u"b");
    EXPECT_EQ(Row(u"b").DropIndicatorArea(), TreeItemDropArea::On);
    // Hovers over b for 12 times 100 ms, 1.2 s in all, while the pointer shifts between 0 and 1
    // pixel. Such small moves must not keep b from opening.
    for (int i = 0; i < 12; ++i) {
        host.Advance(100ms);
        host.MovePointer(host.CenterOf(Row(u"b")) + Point{static_cast<double>(i % 2), 0});
    }
    EXPECT_EQ(Rows(), "a b c d") << "resting on an item opens it";
    // Ten below the middle of d falls into its lower part, which the log shows as area 3 instead
    // of the area On.
    host.MovePointer(host.CenterOf(Row(u"d")) + Point{0, 10});
    host.ReleasePointer();
    EXPECT_EQ(mover->log, "d3");
    EXPECT_EQ(Row(u"d").DropIndicatorArea(), TreeItemDropArea::None);

    // Makes the list taller than the view so that it can scroll. The new rows share the name x,
    // and Row would find just the first, so the drop mark is looked up by index below.
    for (int i = 0; i < 60; ++i) root->children->Add(Make<Item>(u"x"));
    host.RunUntilIdle();
    host.MovePointer(host.CenterOf(Row(u"a")));
    host.PressPointer();
    host.MovePointer(host.CenterOf(Row(u"a")) + Point{10, 3});
    // Ten above the lower edge of the 400 high host. The pointer then rests for 20 times 60 ms, so
    // the scrolling has to go on by time and not by pointer moves.
    host.MovePointer({50, 390});
    for (int i = 0; i < 20; ++i) host.Advance(60ms);
    EXPECT_FALSE(Node(u"b")->Container()) << "the rows scroll at the edge";
    auto areas = [&] {
        std::string text;
        for (int i = 0; i < tree->VisibleItems().Count(); ++i) {
            // Rows outside the view may have no container, hence the check before the area is
            // read.
            auto row = base::As<TreeListBoxItem>(tree->ContainerFromIndex(i));
            if (row && row->DropIndicatorArea() != TreeItemDropArea::None) {
                text += "x" + std::to_string(static_cast<int>(row->DropIndicatorArea()));
            }
        }
        return text;
    };
    // Written in the format of the adapter's log, an "x" and the area number, so the two can be
    // compared directly. Taken before the release because the drop clears the marks.
    auto shown = areas();
    mover->log.clear();
    host.ReleasePointer();
    EXPECT_EQ(mover->log, shown) << "it falls where it was shown";
    EXPECT_EQ(areas(), "");
}

TEST_F(TreeInput, TellsAssistivePrograms) {
    Show(u"a(b) c");
    auto peer = tree->GetOrCreateAutomationPeer();
    EXPECT_EQ(peer->GetAutomationControlType(), platform::AutomationControlType::Tree);
    // Holds the peers of a and c, as b is still hidden. The peers are kept, so rows[1] remains c
    // after a has been opened.
    auto rows = peer->GetChildren();
    ASSERT_EQ(rows.size(), 2u);
    // The name comes from the text in the fixture's template, not from the item.
    EXPECT_EQ(rows[0]->GetName(), u"row");
    rows[0]->GetPattern<platform::IExpandCollapseProvider>()->Expand();
    EXPECT_EQ(Rows(), "a b c");
    // Item c has nothing below it, so this call has to pass without effect.
    rows[1]->GetPattern<platform::IExpandCollapseProvider>()->Expand();
    rows[1]->GetPattern<platform::ISelectionItemProvider>()->Select();
    EXPECT_EQ(Selected(), "c");
}

// Whatever the template holds, the text has to sit at mid height and the element around it has to
// be as high as the row, so that a background leaves no gap between rows.
TEST_F(TreeInput, FillsItsRowsAndShowsTextInTheMiddle) {
    Show(u"a");
    for (const char* content : {"", "<TextBlock Text='a'/>", "<Border Background='Red'><TextBlock Text='a'/></Border>",
                                "<Grid Background='Red'><Border Background='Blue'/><TextBlock Text='a'/></Grid>"}) {
        auto page = "<DataTemplate xmlns='platform'>" + std::string(content) + "</DataTemplate>";
        // An empty content clears the template, which leaves the list to show the item in its own
        // way.
        tree->SetItemTemplate(*content ? platform::Markup::Build<platform::DataTemplate>(page) : nullptr);
        host.RunUntilIdle();
        // Row and text are looked up afresh in each round, since a new template replaces the row's
        // content.
        auto& row = Row(u"a");
        auto text = platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(row);
        EXPECT_EQ(host.CenterOf(*text).y, host.CenterOf(row).y) << content;
        auto* around = base::As<platform::FrameworkElement>(text->VisualParent());
        EXPECT_EQ(around->ActualHeight(), row.ActualHeight()) << content;
    }
}

// Small shapes and text in a panel have to be centred even though these templates set no vertical
// alignment.
TEST_F(TreeInput, ShowsWhatHasNoGroundInTheMiddleOfItsRows) {
    Show(u"a");
    for (const char* content :
         {"<StackPanel Orientation='Horizontal'><Path Data='M0 0h8v8' Fill='Red'/><TextBlock/></StackPanel>",
          "<Grid Background='Red'><Path Data='M0 0h8v8' Fill='Red'/></Grid>",
          "<StackPanel><TextBlock Text='a' FontSize='6'/></StackPanel>"}) {
        auto page = "<DataTemplate xmlns='platform'>" + std::string(content) + "</DataTemplate>";
        tree->SetItemTemplate(platform::Markup::Build<platform::DataTemplate>(page));
        host.RunUntilIdle();
        auto& row = Row(u"a");
        // Searches below the content presenter, so that a panel belonging to the row's own layout
        // is not taken for the one from the template.
        auto panel = platform::VisualTreeHelper::GetDescendant<platform::Panel>(
            *platform::VisualTreeHelper::GetDescendant<TreeItemContentPresenter>(row));
        for (const auto& shown : panel->Children()) EXPECT_EQ(host.CenterOf(*shown).y, host.CenterOf(row).y) << content;
    }
}

TEST_F(TreeInput, ShowsThatItIsDisabledAndWhatIsOpen) {
    Show(u"a(b)");
    Row(u"a").SetIsExpanded(true);
    auto text = platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(Row(u"a"));
    auto button = platform::VisualTreeHelper::GetDescendant<TreeItemExpansionToggleButton>(Row(u"a"));
    // Picks the arrow for the open state by its name. It has to stay visible while the list is
    // disabled as well as after it is enabled again.
    auto open = platform::VisualTreeHelper::GetDescendant<platform::Path>(
        *button, [](const auto& path) { return path.Name() == u"Open"; });
    auto enabled = text->Foreground();
    // Disabled first, then enabled: the text must differ from the brush taken before, and then get
    // that same brush back.
    for (bool isEnabled : {false, true}) {
        tree->SetIsEnabled(isEnabled);
        host.RunUntilIdle();
        EXPECT_EQ(text->Foreground() == enabled, isEnabled);
        EXPECT_EQ(open->Visibility(), platform::Visibility::Visible);
    }
}

}  // namespace
}  // namespace veltramond::grids
