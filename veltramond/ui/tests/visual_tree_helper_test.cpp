/*
 * Checks the searches up and down the visual tree, and the questions about focus, position and
 * pointer that build on it. The first tests use small trees without a window; the last two need a
 * HeadlessHost, because focus, layout and pointer input come from there.
 */
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::Border;
using platform::KeyBox;
using platform::StackPanel;
using Tree = VisualTreeHelperExtended;

TEST(VisualTreeHelperExtended, FindsDescendantsInTheOrderOfTheTree) {
    // outer(first(inner), second)
    auto outer = Make<StackPanel>();
    auto first = Make<Border>();
    auto inner = Make<Border>();
    auto second = Make<Border>();
    first->SetChild(inner);
    outer->Children().Add(first);
    outer->Children().Add(second);

    // A parent comes before its children, and the children of one branch before the next branch:
    // first, inner, second.
    EXPECT_EQ(Tree::GetAllDescendants<Border>(*outer), (std::vector{first, inner, second}));
    EXPECT_EQ(Tree::GetDescendant<Border>(*outer), first);
    // The last argument counts the matches to skip. There are three borders, so 3 finds none and
    // gives null.
    EXPECT_EQ(Tree::GetDescendant<Border>(*outer, nullptr, 1), inner);
    EXPECT_EQ(Tree::GetDescendant<Border>(*outer, nullptr, 3), nullptr);
    auto isEmpty = [](const Border& border) { return !border.Child(); };
    // Only accepted elements are counted. The border first has a child and drops out, which leaves
    // inner at 0 and second at 1.
    EXPECT_EQ(Tree::GetDescendant<Border>(*outer, isEmpty, 1), second);
    EXPECT_EQ(Tree::GetDescendant<KeyBox>(*outer), nullptr);

    EXPECT_EQ(Tree::GetAncestor<Border>(*inner), first.get());
    // The search starts above the element, so first does not find itself.
    EXPECT_EQ(Tree::GetAncestor<Border>(*first), nullptr);
    EXPECT_EQ(&Tree::GetRoot(*inner), outer.get());
    EXPECT_EQ(&Tree::GetRoot(*outer), outer.get());
}

TEST(VisualTreeHelperExtended, StartsTheFocusAtTheLowestTabIndex) {
    auto makeRow = [](std::initializer_list<int> tabIndexes) {
        auto row = Make<StackPanel>();
        for (int tabIndex : tabIndexes) {
            auto box = Make<KeyBox>();
            box->SetTabIndex(tabIndex);
            row->Children().Add(box);
        }
        return row;
    };
    // The two boxes with index 1 tie, and the earlier one wins. Each step below then rules out the
    // current winner in another way, by tab stop, visibility or being enabled, and the changes add
    // up, so the order of the steps matters.
    auto row = makeRow({3, 1, 2, 1});
    EXPECT_EQ(Tree::GetFirstTabStopDescendant(*row), row->Children()[1]);
    std::static_pointer_cast<KeyBox>(row->Children()[1])->SetIsTabStop(false);
    EXPECT_EQ(Tree::GetFirstTabStopDescendant(*row), row->Children()[3]);
    row->Children()[3]->SetVisibility(platform::Visibility::Collapsed);
    EXPECT_EQ(Tree::GetFirstTabStopDescendant(*row), row->Children()[2]);
    std::static_pointer_cast<KeyBox>(row->Children()[2])->SetIsEnabled(false);
    EXPECT_EQ(Tree::GetFirstTabStopDescendant(*row), row->Children()[0]);
    EXPECT_EQ(Tree::GetFirstTabStopDescendant(*makeRow({})), nullptr);
}

TEST(VisualTreeHelperExtended, LeavesPopupsForThePopupAroundThem) {
    auto popup = Make<platform::Popup>();
    auto content = Make<Border>();
    auto inner = Make<Border>();
    content->SetChild(inner);
    popup->SetChild(content);
    EXPECT_EQ(Tree::GetAncestorPopup(*inner), popup.get());
    // The root search stops at the popup's content, while GetAncestorPopup goes on to the popup
    // itself.
    EXPECT_EQ(&Tree::GetRoot(*inner), content.get());
    EXPECT_EQ(Tree::GetAncestorPopup(*Make<Border>()), nullptr);
}

TEST(VisualTreeHelperExtended, KnowsWhereElementsAndTheFocusAre) {
    platform::HeadlessHost host({100, 100});
    auto panel = Make<StackPanel>();
    auto first = Make<KeyBox>(Size(100, 30));
    auto second = Make<KeyBox>(Size(100, 30));
    panel->Children().Add(first);
    panel->Children().Add(second);
    host.SetContent(panel);
    platform::ViewContext::Scope view(host.View());
    second->Focus(platform::FocusState::Programmatic);
    EXPECT_TRUE(Tree::IsFocusWithin(*second));
    // Focus on a descendant counts for the panel as well as focus on the element itself.
    EXPECT_TRUE(Tree::IsFocusWithin(*panel));
    EXPECT_FALSE(Tree::IsFocusWithin(*first));
    EXPECT_EQ(Tree::PlaceInWindow(*second), Rect(0, 30, 100, 30));
    // The transform maps a point of second into the coordinates of first. Its origin lies 30
    // lower, the height of first.
    EXPECT_EQ(Tree::TransformTo(*second, *first).Transform({0, 0}), Point(0, 30));
    // The new box shares no tree with second, and the result is the identity rather than an error.
    EXPECT_TRUE(Tree::TransformTo(*second, *Make<platform::Box>()).IsIdentity());
}

TEST(VisualTreeHelperExtended, SeesThePointerOverVisibleElements) {
    platform::HeadlessHost host({100, 100});
    auto panel = Make<StackPanel>();
    auto box = Make<platform::Box>(Size(100, 20));
    panel->Children().Add(box);
    panel->Children().Add(Make<platform::Box>(Size(100, 20)));
    host.SetContent(panel);
    std::vector<bool> answers;
    // Keep the subscription in a variable, as the handler is needed until the last move. It sits
    // on the panel, so it also runs for moves over the second box.
    auto moved = panel->PointerMoved().Subscribe([&](auto&, const platform::PointerRoutedEventArgs& arguments) {
        answers.push_back(Tree::IsPointerOver(*box, arguments));
    });
    host.MovePointer({50, 10});
    host.MovePointer({50, 30});
    box->SetVisibility(platform::Visibility::Collapsed);
    // Lets the layout settle after the collapse. The second box moves up to the top, so the same
    // point 50, 10 that first hit box now gives false.
    host.RunUntilIdle();
    host.MovePointer({50, 10});
    EXPECT_EQ(answers, (std::vector{true, false, false}));
}

}  // namespace
}  // namespace veltramond::ui
