/*
 * Drives the search pane of an editor with simulated keys and clicks and checks what it finds,
 * replaces and shows. A fixture holds the editor; its texts carry marks, with | for the caret and
 * [ ] around a selection, so one string states both the text and the selection. Key presses go to
 * whatever has the focus, so where the focus is decides whether a letter lands in the search box
 * or in the document. Results of typed searches are awaited with ComesTo or RunUntil, while time
 * for fading passes through Advance. The last test uses a search view without a pane and links it
 * to the editor itself.
 */
#include "veltramond/editor/search/editor_search_view.h"
#include "veltramond/editor/tests/search_fixture.h"
#include "veltramond/platform/controls/message_dialog.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;
constexpr auto Control = VirtualKeyModifiers::Control;
constexpr auto Shift = VirtualKeyModifiers::Shift;
// Windows names the Alt key Menu.
constexpr auto Alt = VirtualKeyModifiers::Menu;

TEST(SearchPane, FindsWhileOneTypes) {
    SearchFixture editor(u"|foo bar baz");
    editor.host.PressKey(VirtualKey::F, Control);
    ASSERT_TRUE(editor.Pane());
    // The word at the caret is taken over when the pane opens.
    EXPECT_EQ(editor.Options().FindText(), u"foo");
    EXPECT_FALSE(editor.View().HasFocus());
    // The box opens with its text selected, so ba replaces foo instead of making fooba.
    editor.host.Type(u"ba");
    EXPECT_TRUE(editor.ComesTo(u"foo [ba|]r baz"));
    editor.host.Type(u"z");
    EXPECT_TRUE(editor.ComesTo(u"foo bar [baz|]"));
    editor.host.Type(u"x");
    EXPECT_TRUE(editor.RunUntil([&] { return editor.Pane()->HasNoSearchResults(); }));
    // Each letter is looked for from where the typing began.
    EXPECT_EQ(editor.Text(), u"|foo bar baz");
    // Two steps back turn bazx into ba, and the first match from the old starting point is again
    // the one in bar.
    editor.host.PressKey(VirtualKey::Back);
    editor.host.PressKey(VirtualKey::Back);
    EXPECT_TRUE(editor.ComesTo(u"foo [ba|]r baz"));
    EXPECT_FALSE(editor.Pane()->HasNoSearchResults());

    // Enter goes on to the next match, and this also becomes the new starting point.
    editor.host.PressKey(VirtualKey::Enter);
    EXPECT_TRUE(editor.ComesTo(u"foo bar [ba|]z"));
    // baz and then ba are looked for from offset 8, where Enter led. From the first starting
    // point, ba would be found in bar again.
    editor.host.Type(u"z");
    editor.host.PressKey(VirtualKey::Back);
    EXPECT_TRUE(editor.ComesTo(u"foo bar [ba|]z"));
    editor.host.PressKey(VirtualKey::F3, Shift);
    EXPECT_TRUE(editor.ComesTo(u"foo [ba|]r baz"));
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(editor.Pane());
    EXPECT_TRUE(editor.View().HasFocus());
    // With the pane closed, F3 still looks for ba, starting from the match that Shift+F3 selected.
    editor.host.PressKey(VirtualKey::F3);
    EXPECT_TRUE(editor.ComesTo(u"foo bar [ba|]z"));
    // The search box goes with the view, whatever runs.
    editor.host.PressKey(VirtualKey::F, Control);
    // Nothing is expected afterwards: the step is to take away the view while its pane is open and
    // still get through to the end.
    editor.host.SetContent(nullptr);
}

TEST(SearchPane, LeavesTheKeysToTheTextThatHasTheFocus) {
    SearchFixture editor(u"|foo\nbar");
    editor.host.PressKey(VirtualKey::F, Control);
    // The click moves the focus into the text while the pane stays open, so the x goes into the
    // document. Escape then closes the pane from there too.
    editor.host.Click(editor.PlaceOf(1, 1));
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Text(), u"foo\nbx|ar");
    EXPECT_TRUE(editor.Pane());
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(editor.Pane());
}

TEST(SearchPane, TakesTheSelectedText) {
    // A caret takes the word it touches, and a caret between two spaces takes nothing. A selection
    // within one line is taken as it is, a line break at its end left out. One with text on two
    // lines becomes the scope, and the text to find stays.
    struct {
        std::u16string_view text;
        // The value before is set ahead of the key press, so a row that expects it says that
        // nothing was taken over.
        std::u16string findText;
        EditorSearchScope scope = EditorSearchScope::Document;
        // With regular expressions on, the selected text is escaped, so that f (o is found
        // literally and its bracket opens no group.
        bool isExpression = false;
    } cases[] = {
        {u"a foo|", u"foo"},
        {u"[a f|]oo", u"a f"},
        {u"[foo\n|]bar", u"foo"},
        {u"foo | bar", u"before"},
        {u"[foo\nb|]ar", u"before", EditorSearchScope::Selection},
        {u"[f (o|]o", u"f \\(o", EditorSearchScope::Document, true},
    };
    for (const auto& each : cases) {
        SearchFixture editor(each.text);
        editor.Options().SetFindText(u"before");
        if (each.isExpression) editor.Options().SetPatternProvider(text::SearchPatternProviders::RegularExpression());
        editor.host.PressKey(VirtualKey::F, Control);
        EXPECT_EQ(editor.Options().FindText(), each.findText);
        EXPECT_EQ(editor.Options().Scope(), each.scope);
        // The box itself says what to find from now on.
        editor.Options().SetFindText(u"(f|b)oo");
        // The pane is already open here, so the key adds the replace part and must not fetch the
        // text to find from the document again.
        editor.host.PressKey(VirtualKey::H, Control);
        EXPECT_EQ(editor.Options().FindText(), u"(f|b)oo");
        EXPECT_TRUE(editor.Pane()->IsReplaceVisible());
    }
}

TEST(SearchPane, Replaces) {
    SearchFixture editor(u"|a b a b a");
    editor.host.PressKey(VirtualKey::H, Control);
    editor.Options().SetReplaceText(u"c");
    // No match is selected yet, so the first press replaces nothing and just selects the a at
    // offset 0. The second press turns it into c and selects the next a.
    editor.host.PressKey(VirtualKey::R, Alt);
    EXPECT_TRUE(editor.ComesTo(u"[a|] b a b a"));
    editor.host.PressKey(VirtualKey::R, Alt);
    EXPECT_TRUE(editor.ComesTo(u"c b [a|] b a"));
    // The matches left at offsets 4 and 8 are replaced together, and the selection stays around
    // the first of them.
    editor.host.PressKey(VirtualKey::A, Alt);
    EXPECT_TRUE(editor.ComesTo(u"c b [c|] b c"));
    // A read-only document rules out replacing, but finding goes on as before.
    editor.Document().SetIsReadOnly(true);
    EXPECT_FALSE(editor.Pane()->ReplaceAllCommand()->CanExecute({}));
    EXPECT_TRUE(editor.Pane()->FindNextCommand()->CanExecute({}));
    // Nothing of this reaches the text.
    editor.Document().SetIsReadOnly(false);
    // The document can be written again, so a key that got through to it could show in the text.
    editor.host.PressKey(VirtualKey::L, Control);
    EXPECT_EQ(editor.Text(), u"c b [c|] b c");
}

TEST(SearchPane, KeepsItsScopeUntilSomethingElseIsSelected) {
    SearchFixture editor(u"a\n[a\na|]\na");
    // The selection covers offsets 2 to 5 on two lines and so becomes the scope.
    editor.host.PressKey(VirtualKey::F, Control);
    editor.host.Type(u"a");
    EXPECT_TRUE(editor.ComesTo(u"a\n[a|]\na\na"));
    editor.host.PressKey(VirtualKey::Escape);
    // The scope outlives the pane. F3 goes from offset 2 to 4 and then back to 2, passing over the
    // a at offset 6.
    for (std::u16string_view expected : {u"a\na\n[a|]\na", u"a\n[a|]\na\na"}) {
        editor.host.PressKey(VirtualKey::F3);
        EXPECT_TRUE(editor.ComesTo(expected));
    }
    // Moving the caret by hand gives up the scope, so F3 finds the a at offset 0, which lay
    // outside it.
    editor.host.PressKey(VirtualKey::Home, Control);
    editor.host.PressKey(VirtualKey::F3);
    EXPECT_TRUE(editor.ComesTo(u"[a|]\na\na\na"));
}

TEST(SearchPane, IsWalkedThroughWithTheTabKey) {
    SearchFixture editor(u"|a");
    editor.host.PressKey(VirtualKey::H, Control);
    editor.Options().SetReplaceText(u"former");
    // Tab leads from the find box to the replace box and selects what is there, so b takes the
    // place of former instead of being added to it.
    editor.host.PressKey(VirtualKey::Tab);
    editor.host.Type(u"b");
    EXPECT_EQ(editor.Options().ReplaceText(), u"b");
}

TEST(SearchPane, TakesOtherOptions) {
    SearchFixture editor(u"|a");
    editor.host.PressKey(VirtualKey::F, Control);
    auto others = Make<EditorSearchOptions>();
    // The options are exchanged while the pane is open. When the search key is pressed in the text
    // again, the highlighting has to follow the new object, and closing the pane ends it.
    editor.corvanta->SetSearchOptions(others);
    editor.View().Focus(platform::FocusState::Keyboard);
    editor.host.PressKey(VirtualKey::F, Control);
    EXPECT_EQ(editor.View().HighlightedResultSearchOptions(), others);
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(editor.View().HighlightedResultSearchOptions(), nullptr);
}

TEST(SearchPane, KeepsHalfAnExpressionToItself) {
    SearchFixture editor(u"|foo(");
    editor.host.PressKey(VirtualKey::F, Control);
    editor.host.PressKey(VirtualKey::E, Alt);
    EXPECT_TRUE(editor.Pane()->UseRegularExpressions());
    // An open bracket alone is no valid expression. While one is typing, this counts as no results
    // and no message pops up.
    editor.host.Type(u"(");
    EXPECT_TRUE(editor.RunUntil([&] { return editor.Pane()->HasNoSearchResults(); }));
    EXPECT_TRUE(editor.host.View().OpenPopups().empty());
    // Who asks is told, and can go on.
    editor.host.PressKey(VirtualKey::Enter);
    ASSERT_TRUE(editor.RunUntil([&] { return !editor.host.View().OpenPopups().empty(); }));
    // This Enter answers the message and does not search again. The box still holds its bracket,
    // so the next letters complete it to (o+), which matches oo.
    editor.host.PressKey(VirtualKey::Enter);
    editor.host.Type(u"o+)");
    EXPECT_TRUE(editor.ComesTo(u"f[oo|]("));
}

TEST(SearchPane, IsTheOnlyOne) {
    SearchFixture editor(u"|a");
    editor.host.PressKey(VirtualKey::F, Control);
    auto first = editor.Pane();
    // A second search pane takes the place of the first: the count stays at 1, but the object is
    // another.
    editor.View().OverlayPanes().AddSearch(true);
    EXPECT_EQ(editor.View().OverlayPanes().Count(), 1);
    EXPECT_NE(editor.Pane(), first);
    // The request names neither a view nor a pane, so the key alone decides what closes.
    OverlayPaneCollection::RequestClose(u"Other");
    EXPECT_TRUE(editor.Pane());
    OverlayPaneCollection::RequestClose(OverlayPaneKeys::Search);
    EXPECT_FALSE(editor.Pane());

    editor.corvanta->SetHasSearchOverlayPaneKeyBindings(false);
    editor.host.PressKey(VirtualKey::F, Control);
    EXPECT_FALSE(editor.Pane());
}

// A pane with nothing to show: it has no element and no close command, and its Close neither does
// anything nor raises the event. The collection has to drop it all the same when Escape is
// pressed.
struct Note final : Object, IOverlayPane {
    CLASS(Note, Object)
public:
    const std::u16string& Key() const override { return key; }
    void Close() override {}
    Ref<platform::ICommand> CloseCommand() const override { return nullptr; }
    ClosedEvent& Closed() override { return closed; }
    double ControlKeyDownOpacity() const override { return 1; }
    OverlayPaneInstanceKind InstanceKind() const override { return OverlayPaneInstanceKind::SinglePerView; }
    Ref<platform::UIElement> VisualElement() override { return nullptr; }

private:
    std::u16string key = u"Note";
    ClosedEvent closed;
};

TEST(SearchPane, ClosesBeforeThoseThatWereThere) {
    SearchFixture editor(u"|a");
    auto& panes = editor.View().OverlayPanes();
    panes.Add(Make<Note>());
    panes.AddSearch(false);
    // The search pane was added last and is the first to go. The second Escape reaches the one
    // that was there before.
    editor.View().Focus(platform::FocusState::Keyboard);
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(editor.Pane());
    EXPECT_EQ(panes.Count(), 1);
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(panes.Count(), 0);
}

TEST(SearchPane, LetsOneSeeWhatIsBelow) {
    using std::chrono::milliseconds;
    SearchFixture editor(u"|a");
    editor.host.PressKey(VirtualKey::F, Control);
    // Gives the pane time to fade in fully before its opacity is compared.
    editor.host.Advance(milliseconds(200));
    EXPECT_EQ(editor.Pane()->Opacity(), 1);
    editor.host.KeyDown(VirtualKey::LeftControl);
    // A short hold changes nothing, so that key combinations with Control do not make the pane
    // flicker. After 450 ms it is still opaque, after 750 ms it has faded to 0.25.
    editor.host.Advance(milliseconds(450));
    EXPECT_EQ(editor.Pane()->Opacity(), 1);
    editor.host.Advance(milliseconds(300));
    EXPECT_EQ(editor.Pane()->Opacity(), 0.25);
    editor.host.KeyUp(VirtualKey::LeftControl);
    editor.host.Advance(milliseconds(200));
    EXPECT_EQ(editor.Pane()->Opacity(), 1);
    editor.host.KeyDown(VirtualKey::LeftControl);
    editor.host.Advance(milliseconds(800));
    // An inactive window does not get the release of the key, so losing activation has to bring
    // the opacity back.
    editor.host.SetActive(false);
    editor.host.Advance(milliseconds(800));
    EXPECT_EQ(editor.Pane()->Opacity(), 1) << "the key is released elsewhere";
    editor.host.SetActive(true);
    // Kept because the editor no longer gives out the pane once it is closing. Its view stays
    // while it fades out and is gone 200 ms later.
    auto pane = editor.Pane();
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(pane->View());
    editor.host.Advance(milliseconds(200));
    EXPECT_FALSE(pane->View());
}

TEST(SearchPane, IsDrawnInBothThemes) {
    for (auto theme : {platform::ElementTheme::Light, platform::ElementTheme::Dark}) {
        SearchFixture editor(u"TextRange Of(int32_t offset);\nTextRange In(int32_t line);\n|", {600, 260});
        editor.corvanta->SetRequestedTheme(theme);
        editor.host.PressKey(VirtualKey::H, Control);
        editor.host.PressKey(VirtualKey::E, Alt);
        // The caret is at the end of the text, so the search wraps and comes to Range Of in the
        // first line.
        editor.host.Type(uR"(Range\s(Of|In))");
        editor.Options().SetReplaceText(u"Span$1");
        EXPECT_TRUE(editor.RunUntil([&] { return editor.View().SelectedText() == u"Range Of"; }));
        editor.host.Advance(std::chrono::milliseconds(200));
        bool isLight = theme == platform::ElementTheme::Light;
        // Checks that a picture can be written, not what it looks like.
        EXPECT_TRUE(editor.host.SavePicture(testing::TempDir() + (isLight ? "search-light.png" : "search-dark.png")));
    }
}

TEST(SearchView, SearchesItsEditor) {
    SearchFixture editor(u"|a b a");
    auto box = Make<EditorSearchView>();
    // Without an editor there is nothing to search, so the command is disabled.
    EXPECT_FALSE(box->FindNextCommand()->CanExecute({}));
    box->SetCorvanta(editor.corvanta);
    box->SearchOptions()->SetFindText(u"a");
    // The parameter sets the direction for this call. Going up from offset 0 wraps to the last a,
    // at offset 4.
    box->FindNextCommand()->Execute(Value(u"Up"));
    EXPECT_TRUE(editor.ComesTo(u"a b [a|]"));
    EXPECT_NE(box->SearchOptions(), Make<EditorSearchView>()->SearchOptions());

    // What it finds is selected, and the scope stays what it was.
    editor.SetText(u"a [a b a|]");
    box->SearchOptions()->SetScope(EditorSearchScope::Selection);
    // The scope covers offsets 2 to 7, so the matches alternate between 2 and 6 and leave out the
    // a at 0.
    for (std::u16string_view expected : {u"a [a|] b a", u"a a b [a|]", u"a [a|] b a"}) {
        box->FindNextCommand()->Execute(Value(u"Down"));
        EXPECT_TRUE(editor.ComesTo(expected));
    }

    // The keys that its tool tips name
    editor.host.SetContent(nullptr);
    // The box is now the whole content and gets the keys, yet stays linked to the editor, whose
    // document still affects its commands below.
    editor.host.SetContent(box);
    box->FocusFindWhatTextBox();
    editor.host.PressKey(VirtualKey::C, Alt);
    EXPECT_TRUE(box->SearchOptions()->MatchCase());

    int newsCount = 0;
    auto news = box->ReplaceAllCommand()->CanExecuteChanged().Subscribe([&](auto&&...) { ++newsCount; });
    editor.Document().SetIsReadOnly(true);
    // One change of the document gives one notice, not one for each thing the command depends on.
    EXPECT_EQ(newsCount, 1);
}

}  // namespace
}  // namespace veltramond::editor
