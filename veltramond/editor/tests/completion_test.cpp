/*
 * Drives completion sessions with simulated keys and checks which items are offered, which one is
 * selected and what text is left. In marked texts a bar stands for a caret, so one string gives
 * both content and position. Tests on StepsFixture let typing or a command bring up the list; the
 * others fill a CompletionSession themselves before they open it on the view. Where the popup is
 * measured, the host first runs until idle, so that layout is done.
 */
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/completion_list.h"
#include "veltramond/editor/tests/steps_fixture.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/data_template.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;
using Options = CompletionMatchOptions;

TEST(Completion, OffersWhatFitsWhileOneTypes) {
    StepsFixture editor;
    editor.host.Type(u"b");
    EXPECT_EQ(editor.Offered(), u"[Bake] BringBowl");
    editor.host.Type(u"r");
    EXPECT_EQ(editor.Offered(), u"[BringBowl]");
    editor.host.PressKey(VirtualKey::Back);
    EXPECT_EQ(editor.Offered(), u"[Bake] BringBowl");
    // Where nothing fits, there is no list to be seen, and no key is lost.
    editor.host.Type(u"q");
    editor.host.RunUntilIdle();
    // The session is still there, only without height, so that Back can show the list again with
    // no new request.
    EXPECT_EQ(editor.Completion()->Bounds()->height, 0);
    editor.host.PressKey(VirtualKey::Back);
    editor.host.RunUntilIdle();
    EXPECT_GT(editor.Completion()->Bounds()->height, 0);
    editor.host.PressKey(VirtualKey::Down);
    EXPECT_EQ(editor.Offered(), u"Bake [BringBowl]");
    editor.host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(editor.Line(), u"BringBowl|");
    EXPECT_EQ(editor.Offered(), u"closed");
    // One undo takes back the commit and leaves the typed b, so taking an item is a step of its
    // own.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(editor.Line(), u"b|");
    editor.SetText(u"group A {\n |\n}");
    editor.host.Type(u"q");
    editor.host.PressKey(VirtualKey::Up);
    EXPECT_EQ(editor.Line(), u"gr|oup A {");
}

/// A list over some items, opened at the caret without any language.
struct ListFixture : TypingFixture {
    // Commit without popup is turned off because Open would otherwise insert a sole match at once,
    // as InsertsBeforeAndBehindTheCaret relies on, and leave no list to test. Opening is left to
    // the caller, who can first add filters.
    ListFixture(std::u16string_view markedText, std::vector<std::u16string> texts, Options options = Options::None)
        : TypingFixture(markedText) {
        for (auto& text : texts) session->Items().Add(Make<CompletionItem>(std::move(text)));
        session->SetMatchOptions(options);
        session->SetCanCommitWithoutPopup(false);
    }
    Ref<CompletionSession> session = Make<CompletionSession>();
};

// The word ap begins apple, so Enter, Tab and an opening parenthesis take it, while apx is merely
// near and yields to Tab alone. Letters of the word behind the caret are replaced too: ap|p
// becomes apple|. With the caret in front of two, the item goes in before it and two stays. In
// each case the list ends up closed, whether an item was taken or not.
TEST(Completion, TakesAnItemOnlyWhenItIsMeant) {
    struct {
        std::u16string_view before;
        VirtualKey key;
        std::u16string typed;
        std::u16string_view after;
        Options options = Options::None;
    } cases[] = {
        {u"ap|", VirtualKey::Enter, {}, u"apple|"},
        {u"ap|", VirtualKey::Tab, {}, u"apple|"},
        {u"ap|", VirtualKey::None, u"(", u"apple(|"},
        {u"ap|", VirtualKey::Escape, {}, u"ap|"},
        // Only near to something, the Enter key is a new line.
        {u"apx|", VirtualKey::Enter, {}, u"apx\n|"},
        {u"apx|", VirtualKey::Tab, {}, u"apple|"},
        {u"apx|", VirtualKey::None, u" ", u"apx |"},
        {u"|", VirtualKey::Enter, {}, u"\n|"},
        {u"ap|", VirtualKey::Enter, {}, u"ap\n|", Options::RequiresExact},
        {u"one ap|p two", VirtualKey::Enter, {}, u"one apple| two"},
        {u"one |two", VirtualKey::Tab, {}, u"one apple|two"},
        {u"ap| x ap| ap ap|", VirtualKey::Tab, {}, u"apple| x apple| ap apple|"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(base::ToUtf8(each.before));
        ListFixture editor(each.before, {u"apple", u"pear"}, each.options);
        editor.session->Open(editor.View());
        EXPECT_TRUE(editor.session->IsOpen());
        each.key == VirtualKey::None ? editor.host.Type(each.typed) : editor.host.PressKey(each.key);
        EXPECT_EQ(editor.Text(), each.after);
        EXPECT_FALSE(editor.session->IsOpen());
    }
}

// Case decides between list and List for Li, until IsCaseInsensitive makes both fit and the
// earlier list wins. The acronym ioe comes from the capitals of InvalidOperationException; the
// shorthand vlp just finds its letters there in that order.
TEST(Completion, FindsTheItemThatIsMeant) {
    struct {
        std::u16string_view typed;
        std::u16string_view found;  // "~" in front of one that is only suggested
        Options options = Options::None;
    } cases[] = {
        {u"Li", u"List"},
        {u"Li", u"list", Options::IsCaseInsensitive},
        {u"lisx", u"~list"},
        {u"list", u"list", Options::RequiresExact},
        {u"lis", u"~list", Options::RequiresExact},
        {u"ioe", u"InvalidOperationException", Options::UseAcronyms},
        {u"ioe", u"~list"},
        {u"vlp", u"InvalidOperationException", Options::UseShorthand},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(base::ToUtf8(each.typed));
        ListFixture editor(std::u16string(each.typed) + u"|", {u"list", u"List", u"InvalidOperationException"},
                           each.options);
        editor.session->Open(editor.View());
        ASSERT_TRUE(editor.session->Selection());
        bool isFull = editor.session->Selection()->state == CompletionSelectionState::Full;
        EXPECT_EQ((isFull ? u"" : u"~") + editor.session->Selection()->item->Text(), each.found);
    }
}

TEST(Completion, ShowsItsItemsAsTheProgramWants) {
    ListFixture editor(u"ap|", {u"apple"});
    editor.session->Open(editor.View());
    std::vector<Ref<platform::TextBlock>> rows;
    auto list = Make<VessimarCompletionList>(editor.session);
    list->SetItemListItemTemplate(
        Make<platform::DataTemplate>([&] { return rows.emplace_back(Make<platform::TextBlock>(u"row")); }));
    editor.host.SetContent(list);
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_GT(rows[0]->ActualWidth(), 0);
}

TEST(Completion, KeepsWhatWasChosen) {
    ListFixture editor(u"x\nap|", {u"apple", u"apricot", u"pear"});
    auto selected = [&] { return editor.session->Selection()->item->Text(); };
    editor.session->Open(editor.View());
    editor.host.PressKey(VirtualKey::Down);
    // The paste moves the word from offset 2 to 12, and the session has to follow it without
    // losing the choice.
    editor.Document().InsertText(text::TextChangeTypes::Paste, 0, u"elsewhere ", {.retainSelection = true});
    EXPECT_EQ(selected(), u"apricot");
    // The new item equals the typed word and shifts apricot from index 1 to 2, yet a choice made
    // with Down outweighs the better match.
    editor.session->Items().Insert(0, Make<CompletionItem>(u"ap"));
    EXPECT_EQ(selected(), u"apricot");

    // An item that comes late is as good as any other while nobody has chosen.
    editor.host.Type(u"e");
    // The word is now ape, which apricot does not fit, so the choice made with Down no longer
    // counts.
    EXPECT_NE(selected(), u"aperture");
    editor.session->Items().Add(Make<CompletionItem>(u"aperture"));
    EXPECT_EQ(selected(), u"aperture");
    editor.host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(editor.Text(), u"elsewhere x\naperture|");
}

// Left and Back keep the caret in or at the end of the word; Home and Right take it outside, which
// ends the session.
TEST(Completion, GoesWithTheWord) {
    struct {
        VirtualKey key;
        bool staysOpen;
    } cases[] = {{VirtualKey::Left, true}, {VirtualKey::Home, false}, {VirtualKey::Right, false}, {VirtualKey::Back, true}};
    for (const auto& each : cases) {
        ListFixture editor(u"a ap| b", {u"apple", u"apricot"});
        editor.session->Open(editor.View());
        editor.host.PressKey(each.key);
        EXPECT_EQ(editor.session->IsOpen(), each.staysOpen) << static_cast<int>(each.key);
    }
    // The last letter of the word, and then the blank before it.
    ListFixture editor(u"x a|", {u"apple", u"apricot"});
    editor.session->Open(editor.View());
    editor.host.PressKey(VirtualKey::Back);
    // An emptied word still holds the session; only removing the blank in front of its start ends
    // it.
    EXPECT_TRUE(editor.session->IsOpen());
    editor.host.PressKey(VirtualKey::Back);
    EXPECT_FALSE(editor.session->IsOpen());
}

TEST(Completion, CompletesAUniqueWordAtOnce) {
    StepsFixture editor;
    editor.Selection().SetCaretOffset(0);
    editor.SetText(u"group Kitchen {\n task Bake() {\n bak|\n }\n}");
    editor.host.PressKey(VirtualKey::Space, VirtualKeyModifiers::Control);
    EXPECT_EQ(editor.Line(), u"Bake|");
    EXPECT_EQ(editor.Offered(), u"closed");
    // What stands there already is nothing to offer.
    editor.SetText(u"group Kitchen {\n task Bake() {\n Bak|\n }\n}");
    // This only opens the list, where Control with Space above inserted the sole match at once.
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarCompletionSession());
    EXPECT_EQ(editor.Offered(), u"[Bake]");
    editor.host.Type(u"e");
    EXPECT_EQ(editor.Offered(), u"closed");
    editor.SetText(u"# tas|");
    editor.View().ExecuteEditAction(*EditorCommands::RequestVessimarCompletionSession());
    EXPECT_EQ(editor.Offered(), u"closed");
    editor.Document().SetIsReadOnly(true);
    EXPECT_FALSE(EditorCommands::RequestVessimarCompletionSession()->CanExecute(editor.View()));
}

TEST(Completion, FiltersByButtonsAndTabs) {
    using Mode = CompletionFilterDisplayMode;
    auto startsWith = [](char16_t letter) {
        return [letter](const CompletionSession&, const CompletionItem& item) {
            return item.Text()[0] == letter ? CompletionFilterResult::Included : CompletionFilterResult::Excluded;
        };
    };
    ListFixture editor(u"|", {u"apple", u"banana", u"cherry"});
    auto& filters = editor.session->Filters();
    auto add = [&](std::u16string key, Mode mode, CompletionFilter::Predicate predicate) {
        auto filter = Make<CompletionFilter>(key, predicate);
        filter->SetDisplayMode(mode);
        filter->SetContent(Value(key));
        // The buttons share one group and widen each other: with a and b active, apple and banana
        // both pass.
        filter->SetGroupName(mode == Mode::ToggleButton ? u"letters" : u"");
        filters.Add(filter);
        return filter;
    };
    auto a = add(u"a", Mode::ToggleButton, startsWith(u'a'));
    auto b = add(u"b", Mode::ToggleButton, startsWith(u'b'));
    auto c = add(u"c", Mode::Tab, startsWith(u'c'));
    // Tabs need one for everything. An error closes the session again.
    EXPECT_THROW(editor.session->Open(editor.View()), base::InvalidOperationException);
    EXPECT_FALSE(editor.session->IsOpen());
    // The failed Open must leave nothing registered, or the x typed next could still go to a dead
    // session.
    EXPECT_EQ(editor.corvanta->Vessimar().Sessions().Count(), 0);
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Text(), u"x|");
    editor.SetText(u"|");
    add(u"all", Mode::AllTab, nullptr);

    a->SetIsActive(true);
    b->SetIsActive(true);
    editor.session->Open(editor.View());
    EXPECT_TRUE(c->IsActive());  // the first tab
    // The tab c passes cherry alone and the buttons pass apple and banana, so nothing meets both.
    EXPECT_EQ(editor.session->FilteredItems()->Count(), 0);
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_FALSE(editor.session->IsOpen());
    c->SetIsActive(false);
    editor.session->ApplyFilters();
    EXPECT_EQ(editor.session->FilteredItems()->Count(), 2);

    // What a filter hides is not taken.
    editor.SetText(u"b|");
    a->SetIsActive(false);
    b->SetIsActive(false);
    editor.session->Open(editor.View());
    // Open makes the first tab active, so c has to be turned off after it and not before.
    c->SetIsActive(false);
    editor.session->ApplyFilters();
    ASSERT_TRUE(editor.session->Selection());
    EXPECT_EQ(editor.session->Selection()->item->Text(), u"banana");
    a->SetIsActive(true);
    editor.session->ApplyFilters();
    // Only apple is left to see, so Tab takes it in place of b, though it does not begin with b.
    editor.host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(editor.Text(), u"apple|");
}

TEST(Completion, InsertsBeforeAndBehindTheCaret) {
    TypingFixture editor(u"x di|");
    auto item = Make<CompletionItem>(u"div");
    item->SetAutoCompletePreText(u"<div>");
    item->SetAutoCompletePostText(u"</div>");
    auto session = Make<CompletionSession>();
    session->SetMatchOptions(CompletionMatchOptions::TargetsDisplayText);
    session->Items().Add(item);
    // The one item that fits is inserted by Open itself, since commit without popup is not turned
    // off here. The text before the caret replaces di and the other goes behind the caret.
    session->Open(editor.View());
    EXPECT_EQ(editor.Text(), u"x <div>|</div>");

    // So it does at every caret that stands in the same word, also in the rows of a block.
    editor.SetText(u"di|\nno|\ndi|");
    // The session can be opened again after a commit. The caret behind no stands in another word
    // and is left alone.
    session->Open(editor.View());
    EXPECT_EQ(editor.Text(), u"<div>|</div>\nno|\n<div>|</div>");
    editor.SetText(u"di\ndi");
    // The block has no width and lies behind di in both rows, which gives one caret for each row.
    editor.SelectBlock({0, 2}, {1, 2});
    session->Open(editor.View());
    EXPECT_EQ(editor.Text(), u"<div>|</div>\n<div>|</div>");
}

/// The popup of the session, in the window.
Rect PlaceOf(TypingFixture& editor, const VessimarSessionBase& session) {
    // Bounds are relative to the view, so they are shifted by the place of the view's origin in
    // the window. A session without bounds starts from the empty rectangle.
    return session.Bounds().value_or(Rect::Empty).Offset(editor.View().TransformToVisual(nullptr).Transform({}));
}

TEST(Completion, NeverCoversTheWord) {
    std::vector<std::u16string> texts;
    for (int i = 0; i < 30; ++i) texts.push_back(u"apple" + std::u16string(static_cast<size_t>(i), u'x'));
    struct {
        int line;
        int column;
    } cases[] = {{0, 0}, {0, 70}, {12, 30}, {25, 0}, {25, 70}};
    for (Size window : {Size(800, 600), Size(400, 240)}) {
        for (const auto& each : cases) {
            SCOPED_TRACE(each.line);
            std::u16string text = std::u16string(static_cast<size_t>(each.line), u'\n') +
                                  std::u16string(static_cast<size_t>(each.column), u' ') + u"ap|";
            TypingFixture editor(text, window);
            auto session = Make<CompletionSession>();
            for (const auto& item : texts) session->Items().Add(Make<CompletionItem>(item));
            session->Open(editor.View());
            editor.host.RunUntilIdle();
            ASSERT_TRUE(session->IsOpen());
            Rect list = PlaceOf(editor, *session);
            EXPECT_TRUE(Rect({}, window).Contains(list));
            // Without this, a list squeezed to almost nothing would pass the checks around it.
            EXPECT_GT(list.height, 40);
            Point word = editor.PlaceOf(each.line, each.column + 1);
            EXPECT_FALSE(list.Contains(word));
            // It stays on its side, whatever it shows.
            bool isAbove = list.Top() < word.y;
            // Now items that do not fit drop out, and the long word typed next leaves only the
            // longest ones.
            session->SetCanFilterUnmatchedItems(true);
            editor.host.Type(u"plexxxxxxxxxxxxxxxxxxxxxxxxx");
            editor.host.RunUntilIdle();
            list = PlaceOf(editor, *session);
            EXPECT_EQ(list.Top() < word.y, isAbove);
            // A list above the word that shrinks must move down to stay close, so its nearer edge
            // is measured.
            EXPECT_LT(std::min(std::abs(list.Top() - word.y), std::abs(list.Bottom() - word.y)), 14);
        }
    }
}

}  // namespace
}  // namespace veltramond::editor
