/*
 * Checks what lies under a point of the editor and what a right click or a menu key makes of it.
 * Hit tests take points in the editor's coordinates and are compared by type, position and offset,
 * with margins, scroll bar, splitter and gaps in the text among the places. The menu test listens
 * to the editor's request event and keeps the menu it was handed, so that later steps can inspect
 * and hide it. It has to hide a menu and let the host settle before it asks for the next one.
 */
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/context_menu.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/hit_test_result.h"
#include "veltramond/platform/controls/menu_flyout.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using Type = HitTestResultType;

// One tag serves for both kinds of gap: 20 wide within a line, and 30 high above it through the
// top margin.
class TestGap final : public Object, public IIntraTextSpacerTag, public IIntraLineSpacerTag {
public:
    Value Key() const override { return 1; }
    platform::Size Size() const override { return {20, 8}; }
    double Baseline() const override { return 8; }
    double TopMargin() const override { return 30; }
    double BottomMargin() const override { return 0; }
};

TEST(HitTest, TellsWhatIsThere) {
    TypingFixture editor(u"abcdef\nabc");
    text::TextSnapshotRange marked(editor.Document().CurrentSnapshot(), 9, 10);
    AddTestTagger<IIntraTextSpacerTag>(editor.corvanta->Document())->Add(marked, Make<TestGap>());
    AddTestTagger<IIntraLineSpacerTag>(editor.corvanta->Document())->Add(marked, Make<TestGap>());
    editor.host.RunUntilIdle();
    Rect viewport = editor.View().TextAreaViewportBounds();
    Point first = editor.PlaceOf(0, 0), second = editor.PlaceOf(1, 0), third = editor.PlaceOf(1, 2);
    struct {
        Point place;
        Type type;
        text::TextPosition position;
    } cases[] = {
        {first + Point(2, 0), Type::ViewTextAreaOverCharacter, {0, 0}},
        {first + Point(300, 0), Type::ViewTextAreaOverLine, {0, 6}},
        {second - Point(0, 20), Type::ViewTextAreaOverIntraLineSpacer, {1, 0}},
        {third - Point(10, 0), Type::ViewTextAreaOverIntraTextSpacer, {1, 2}},
        {first + Point(50, 300), Type::ViewTextArea, {1, 3}},
        {{4, second.y}, Type::ViewMargin, {1, 0}},
        {{viewport.Right() + 5, 300}, Type::ViewScrollBar, {1, 3}},
    };
    for (const auto& each : cases) {
        HitTestResult hit(*editor.corvanta, each.place);
        EXPECT_EQ(hit.Type(), each.type);
        EXPECT_EQ(hit.Position(), each.position);
        EXPECT_EQ(hit.Offset(), editor.View().PositionToOffset(each.position));
        EXPECT_EQ(hit.View().get(), &editor.View());
        EXPECT_EQ(hit.IntraTextSpacerTag().tag != nullptr, each.type == Type::ViewTextAreaOverIntraTextSpacer);
    }
    EXPECT_EQ(HitTestResult(*editor.corvanta, first + Point(2, 0)).ToString(),
              u"HitTestResult[Type=ViewTextAreaOverCharacter, Position=(0,0), Offset=0, Char='a']");
    HitTestResult outside(*editor.corvanta, {-5, -5});
    EXPECT_EQ(outside.Type(), Type::Other);
    // Outside of the editor there is no line to fall back on, so the offset is -1 and the line is
    // null.
    EXPECT_EQ(outside.Offset(), -1);
    EXPECT_FALSE(outside.ViewLine());
}

TEST(HitTest, FindsTheSplitter) {
    TypingFixture editor(u"abc");
    editor.corvanta->SetHasHorizontalSplit(true);
    editor.host.RunUntilIdle();
    // The first view is the upper one, so one unit below its height is already on the splitter,
    // and 40 units higher is within that view.
    double middle = editor.corvanta->Views()[0]->RenderSize().height + 1;
    EXPECT_EQ(HitTestResult(*editor.corvanta, {300, middle}).Type(), Type::Splitter);
    EXPECT_EQ(HitTestResult(*editor.corvanta, {300, middle - 40}).View(), editor.corvanta->Views()[0]);
}

TEST(ContextMenu, OpensForTextAndAsked) {
    using platform::PointerUpdateKind;
    TypingFixture editor(u"one two|");
    std::vector<Type> asked;
    Ref<platform::MenuFlyout> menu;
    bool isEmptied = false;
    auto listening = editor.corvanta->MenuRequested().Subscribe([&](Corvanta&, CorvantaMenuEventArgs& arguments) {
        // A request from the keyboard carries no hit result and is noted as Other.
        asked.push_back(arguments.hitTestResult ? arguments.hitTestResult->Type() : Type::Other);
        if (isEmptied) arguments.menu->Items().Clear();
        // The menu is kept even when it is null, so a request without a menu replaces the one from
        // before.
        menu = arguments.menu;
    });
    auto rightClick = [&](Point place) {
        editor.host.MovePointer(place);
        editor.host.PressPointer(PointerUpdateKind::RightButtonPressed);
        editor.host.ReleasePointer(PointerUpdateKind::RightButtonReleased);
    };
    rightClick(editor.PlaceOf(0, 1) + Point(1, 0));
    // The right click moves the caret to the character it hits, since nothing is selected there.
    EXPECT_EQ(editor.Text(), u"o|ne two");
    ASSERT_TRUE(menu);
    EXPECT_TRUE(menu->IsOpen());
    EXPECT_EQ(menu->Items().Count(), 9);
    EXPECT_EQ(base::As<platform::MenuFlyoutItem>(menu->Items()[8])->Text(), u"Select All");
    menu->Hide();
    editor.host.RunUntilIdle();

    // Within the selection, it stays.
    editor.Selection().SelectRange(text::TextRange(0, 3));
    rightClick(editor.PlaceOf(0, 1) + Point(1, 0));
    EXPECT_EQ(editor.View().SelectedText(), u"one");
    menu->Hide();
    editor.host.RunUntilIdle();

    rightClick({4, 4});
    EXPECT_EQ(asked, std::vector({Type::ViewTextAreaOverCharacter, Type::ViewTextAreaOverCharacter, Type::ViewMargin}));
    // Over a margin the event is still raised, as the third entry in the list shows, but with no
    // menu.
    EXPECT_FALSE(menu);

    // The margin left the variable null, so the first key has to bring a menu of its own. For the
    // second key, being open is what tells its menu from the one hidden before.
    for (auto [key, modifiers] : {std::pair(platform::VirtualKey::Application, platform::VirtualKeyModifiers::None),
                                  std::pair(platform::VirtualKey::F10, platform::VirtualKeyModifiers::Shift)}) {
        editor.host.PressKey(key, modifiers);
        ASSERT_TRUE(menu);
        EXPECT_TRUE(menu->IsOpen());
        menu->Hide();
        editor.host.RunUntilIdle();
    }
    isEmptied = true;
    EXPECT_FALSE(RequestMenu(*editor.corvanta, nullptr));
    // Filling is put back to normal first, so that the second refusal is due to the setting and
    // not to an emptied menu.
    isEmptied = false;
    editor.corvanta->SetIsDefaultContextMenuEnabled(false);
    EXPECT_FALSE(RequestMenu(*editor.corvanta, nullptr));
}

}  // namespace
}  // namespace veltramond::editor
