/*
 * Checks typing, composing, overwriting, line breaks and replacing at one or more carets in a live
 * editor. Most tests write the state before and after as marked text, so that one comparison
 * covers both the characters and the selections. Input enters through the headless host like real
 * keys, or goes straight to the view's change actions where options matter. Settings, such as
 * read-only or overwrite mode, and language services are put in place before the input they are to
 * affect.
 */
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/adornments/adornment.h"
#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/adornments/adornment_layer_definition.h"
#include "veltramond/editor/view/editor_event_sinks.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::TextChangeTypes;

TEST(Typing, GoesInAtEveryCaret) {
    struct {
        std::u16string_view before, typed, after;
    } cases[] = {
        {u"|", u"a", u"a|"},
        {u"a|b|c\n|", u"xy", u"axy|bxy|c\nxy|"},
        {u"[one|] two [|three]", u"x", u"x| two x|"},
        {u"one\n[two\nthr|]ee|", u"x", u"one\nx|eex|"},
        {u"|", u"\U0001F600", u"\U0001F600|"},
        {u"|", u"e\u0301", u"e\u0301|"},
    };
    for (const auto& each : cases) {
        // The marks also tell which way a selection ran, so undo has to restore carets and ranges
        // and not the text alone.
        TypingFixture editor(each.before);
        editor.host.Type(std::u16string(each.typed));
        EXPECT_EQ(editor.Text(), each.after);
        while (editor.Document().UndoHistory().CanUndo()) editor.Document().UndoHistory().Undo();
        EXPECT_EQ(editor.Text(), each.before);
        while (editor.Document().UndoHistory().CanRedo()) editor.Document().UndoHistory().Redo();
        EXPECT_EQ(editor.Text(), each.after);
    }
}

TEST(Typing, ComposesInTheLineAndKeepsItOutOfTheText) {
    // Composed text is drawn but not yet part of the document, so Text() must not change until it
    // is typed.
    struct {
        std::u16string_view before, after;
    } cases[] = {{u"a|b", u"a\uD55C|b"}, {u"a|", u"a\uD55C|"}, {u"a|b\n|c", u"a\uD55C|b\n\uD55C|c"}};
    for (const auto& each : cases) {
        TypingFixture editor(each.before);
        // Character 1 stands right behind the first caret in each case, or is the end of the line,
        // so it shows whether room is made.
        Point next = editor.PlaceOf(0, 1);
        editor.host.Compose(u"\uD55C");
        EXPECT_EQ(editor.Text(), each.before);
        EXPECT_GT(editor.PlaceOf(0, 1).x, next.x + 5) << "what follows makes room";
        // An empty composition is a cancelled one, and the line must close up again.
        editor.host.Compose(u"");
        EXPECT_EQ(editor.PlaceOf(0, 1), next);
        editor.host.Compose(u"\uD55C");
        editor.host.Type(u"\uD55C");
        EXPECT_EQ(editor.Text(), each.after);
        EXPECT_TRUE(editor.Document().UndoHistory().CanUndo());
    }
    TypingFixture editor(u"a|b\ncd");
    Point below = editor.PlaceOf(1, 1);
    editor.host.Compose(u"\uD55C");
    EXPECT_EQ(editor.PlaceOf(1, 1), below) << "the line has its usual height";
    // Clicking elsewhere finishes the composition: the character stays at the old caret, and only
    // then does the caret go to the second line.
    editor.host.Click(editor.PlaceOf(1, 1));
    EXPECT_EQ(editor.Text(), u"a\uD55Cb\nc|d");
    // Read-only text shows no composition and the window takes no text, except while a search is
    // running, which needs it for the search term.
    editor.Document().SetIsReadOnly(true);
    Point next = editor.PlaceOf(1, 1);
    editor.host.Compose(u"\uD55C");
    EXPECT_EQ(editor.PlaceOf(1, 1), next);
    auto& window = editor.host.Window().CoreWindow();
    EXPECT_FALSE(window.TakesText());
    editor.corvanta->IncrementalSearch().Start(*editor.corvanta->ActiveView(), false);
    EXPECT_TRUE(window.TakesText()) << "one can search for it";
    editor.corvanta->IncrementalSearch().Stop();
    EXPECT_FALSE(window.TakesText());
    editor.Document().SetIsReadOnly(false);
    EXPECT_TRUE(window.TakesText());
}

TEST(Typing, ComposesInPlaceOfTheSelectedWord) {
    // Serves as the measure: while the word is being replaced, the line must look as if the word
    // had never been there.
    TypingFixture empty(u"a|d");
    empty.host.Compose(u"\uD55C");
    auto findCaret = [](TypingFixture& editor) {
        return editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Caret())->Adornments()[0]->Location();
    };
    for (std::u16string_view before : {u"a[words|]d", u"a[|words]d"}) {
        TypingFixture editor(before);
        // Character 6 is the d behind words. During the composition it has to stand where the d of
        // the short text stands, at character 1.
        Point next = editor.PlaceOf(0, 6);
        editor.host.Compose(u"\uD55C");
        EXPECT_EQ(editor.PlaceOf(0, 6), empty.PlaceOf(0, 1));
        // The caret is compared as drawn, since its position in the text does not tell where it
        // shows within a composition.
        EXPECT_EQ(findCaret(editor), findCaret(empty));
        editor.host.Compose(u"");
        EXPECT_EQ(editor.PlaceOf(0, 6), next);
        EXPECT_EQ(editor.Text(), before);
        editor.host.Compose(u"\uD55C");
        editor.host.Type(u"\uD55C");
        EXPECT_EQ(editor.Text(), u"a\uD55C|d");
    }
}

TEST(Typing, OverwritesWholeCharacters) {
    // A surrogate pair goes as one, and a line break is never overwritten. A selection is replaced
    // by itself, so the b behind it stays. With several carets each takes its own next character:
    // a and c go, b and d stay.
    struct {
        std::u16string_view before, after;
    } cases[] = {
        {u"a|bc", u"ax|c"}, {u"|\U0001F600b", u"x|b"}, {u"ab|\nc", u"abx|\nc"}, {u"[a|]bc", u"x|bc"}, {u"|ab|cd", u"x|bx|d"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.before);
        editor.corvanta->SetIsOverwriteModeActive(true);
        editor.host.Type(u"x");
        EXPECT_EQ(editor.Text(), each.after);
    }
}

TEST(Typing, OverwritesNothingWithWhatJoinsACharacter) {
    // Each string is several code units but one character on screen, so only the w may go.
    // Counting units would eat further into the word.
    for (std::u16string typed : {u"e\u0301", u"\U0001F468\u200D\U0001F469\u200D\U0001F467", u"\U0001F1E9\U0001F1EA"}) {
        TypingFixture editor(u"|word");
        editor.corvanta->SetIsOverwriteModeActive(true);
        editor.host.Type(typed);
        EXPECT_EQ(editor.Text(), typed + u"|ord");
    }
}

TEST(Typing, LeavesReadOnlyTextAndCommandsAlone) {
    TypingFixture editor(u"a|b");
    editor.Document().SetIsReadOnly(true);
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Text(), u"a|b");
    editor.Document().SetIsReadOnly(false);
    // A tab or a delete character arriving as text is not inserted, nor is the blank of a key
    // pressed while Ctrl is held.
    editor.host.Type(u"\t\x7F");
    editor.host.KeyDown(platform::VirtualKey::LeftControl);
    editor.host.KeyDown(platform::VirtualKey::Space, u" ");
    EXPECT_EQ(editor.Text(), u"a|b");
}

TEST(Typing, TellsInputMethodsWhereTheCaretIs) {
    TypingFixture editor(u"one\n|");
    editor.host.Type(u"abc");
    Rect area = editor.host.View().CoreWindow().CaretArea();
    // The caret was moved by typing, so the area must have followed it to the end of abc and not
    // be left at the start of the line.
    EXPECT_EQ(Point(area.x, area.Center().y), editor.PlaceOf(1, 3));
}

TEST(Typing, AsksServicesOfTheLanguageFirst) {
    // Hears each piece of text before it goes in and claims x by marking it handled, which keeps
    // it out of the document.
    struct Sink final : Object, IEditorViewTextInputEventSink {
        void NotifyTextInput(EditorView&, TextCompositionEventArgs& arguments) override {
            heard += arguments.text;
            arguments.handled = arguments.text == u"x";
        }
        std::u16string heard;
    };
    TypingFixture editor(u"|");
    auto sink = Make<Sink>();
    editor.Document().Language()->RegisterService<IEditorViewTextInputEventSink>(sink);
    editor.host.Type(u"ax\u0003\u007Fb");
    EXPECT_EQ(editor.Text(), u"ab|");
    EXPECT_EQ(sink->heard, u"axb") << "control characters are no text";
}

// Gives the same mode and amount whatever the offset, so that a case depends on nothing but its
// own table row.
class TestIndentProvider final : public Object, public IIndentProvider {
public:
    TestIndentProvider(IndentMode mode, int32_t amount) : mode(mode), amount(amount) {}
    IndentMode Mode() const override { return mode; }
    int32_t GetIndentAmount(const text::TextSnapshotOffset&, int32_t) override { return amount; }

private:
    IndentMode mode;
    int32_t amount;
};

// Breaks the line at every caret, going past the key binding straight to the change action.
static bool Enter(TypingFixture& editor) {
    EditorViewTextChangeOptions options;
    options.canApplyToMultipleSelections = true;
    options.virtualCharacterFill = false;
    return editor.View().TextChangeActions().ReplaceSelectedText(TextChangeTypes::Enter, u"\n", options);
}

TEST(Typing, NewLinesAreIndentedAsTheLanguageWants) {
    using enum IndentMode;
    // Without a provider the indentation of the line is copied, as with Block, tabs and blanks as
    // they are. None starts at column 0. Smart takes the provider's amount and drops the blanks
    // between the caret and the text behind it, which Block keeps.
    struct {
        std::optional<IndentMode> mode;
        std::u16string_view before, after;
    } cases[] = {
        {std::nullopt, u"\t  a|b", u"\t  a\n\t  |b"},
        {std::nullopt, u"  | a", u"  \n  | a"},
        {None, u"    a|", u"    a\n|"},
        {Block, u"    a|  b", u"    a\n    |  b"},
        {Smart, u"{|  b", u"{\n\t|b"},
        // Each caret loses the blanks behind itself, and no more.
        {Smart, u"a|   b|cd| \ne|f", u"a\n\t|b\n\t|cd\n\t|\ne\n\t|f"},
        {Smart, u"a| | b", u"a\n\t|\n\t|b"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(each.before);
        if (each.mode) {
            // An amount of 4 comes out as one tab, since the fixture sets the tab size to 4.
            editor.Document().Language()->RegisterService<IIndentProvider>(Make<TestIndentProvider>(*each.mode, 4));
        }
        EXPECT_TRUE(Enter(editor));
        EXPECT_EQ(editor.Text(), each.after);
    }
}

TEST(Typing, FillsVirtualSpace) {
    struct {
        text::TextPosition caret;
        bool usesSpaces;
        std::u16string_view after;
    } cases[] = {
        {{0, 10}, false, u"abcdef\t  x"},
        {{0, 8}, false, u"abcdef  x"},
        {{0, 10}, true, u"abcdef    x"},
        {{2, 5}, false, u"abcdef\n\n\t x"},
    };
    for (const auto& each : cases) {
        TypingFixture editor(u"abcdef");
        editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
        editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
        editor.Document().SetAutoConvertTabsToSpaces(each.usesSpaces);
        editor.Selection().SetCaretPosition(each.caret);
        editor.host.Type(u"x");
        EXPECT_EQ(editor.Text(), std::u16string(each.after) + u"|");
    }

    TypingFixture editor(u"ab");
    editor.corvanta->SetIsVirtualSpaceAtLineEndEnabled(true);
    // Two carets share the space behind ab. The first fills columns 2 and 3, the second only the
    // three from 4 to 7, as the rest is already filled.
    editor.Selection().SelectRanges({text::TextPositionRange({0, 4}), text::TextPositionRange({0, 7})});
    editor.host.Type(u"x");
    EXPECT_EQ(editor.Text(), u"ab  x|   x|");
}

TEST(Typing, ReplacesWhateverIsAskedFor) {
    using Positions = text::TextPositionRange;
    TypingFixture editor(u"one two three|");
    auto& actions = editor.View().TextChangeActions();
    // A bare caret has nothing to delete, which is reported as false.
    EXPECT_FALSE(actions.DeleteSelectedText(TextChangeTypes::Delete));

    // Two carets in one word want to delete to its end: no text may go twice.
    editor.SetText(u"o|n|e two");
    EditorViewTextChangeOptions options;
    options.canApplyToMultipleSelections = true;
    // The ranges become 1 to 3 and 2 to 3. They overlap, so ne is deleted once and a single caret
    // remains.
    options.zeroLengthEditRangeAdjustFunc = [](const text::TextPosition& caret) { return Positions(caret, {0, 3}); };
    EXPECT_TRUE(actions.DeleteSelectedText(TextChangeTypes::Delete, options));
    EXPECT_EQ(editor.Text(), u"o| two");

    // Half a character is none.
    editor.SetText(u"a\U0001F600|b");
    // One back from the caret at 3 is 2, the middle of the surrogate pair; the whole pair has to
    // go.
    options.zeroLengthEditRangeAdjustFunc = [](const text::TextPosition& caret) {
        return Positions({0, caret.character - 1}, caret);
    };
    EXPECT_TRUE(actions.DeleteSelectedText(TextChangeTypes::Delete, options));
    EXPECT_EQ(editor.Text(), u"a|b");

    editor.SetText(u"a [b|] c");
    // \r\n counts as one line break and a lone \r as another, which makes three lines.
    EXPECT_TRUE(editor.View().SetSelectedText(u"1\r\n2\r3"));
    EXPECT_EQ(editor.Text(), u"a 1\n2\n3| c");

    editor.SetText(u"a [b|] c");
    // The last argument keeps the enclosed text selected; without it only a caret is left behind
    // the b.
    EXPECT_TRUE(actions.InsertSurroundingText(TextChangeTypes::TextReplacement, u"(", u")", true));
    EXPECT_EQ(editor.Text(), u"a ([b|]) c");
    EXPECT_TRUE(actions.InsertSurroundingText(TextChangeTypes::TextReplacement, u"<", u">"));
    EXPECT_EQ(editor.Text(), u"a (<b|>) c");
    // A single undo must take away both signs and bring back the selection.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(editor.Text(), u"a ([b|]) c");
}

TEST(Typing, BringsTheCaretBackIntoView) {
    std::u16string text;
    for (int i = 0; i < 1000; ++i) text += u"line\n";
    TypingFixture editor(text);
    editor.Selection().SetCaretPosition({100, 0});
    editor.View().SetScrollState({.verticalAnchorTextPosition = {500, 0}});
    editor.host.Type(u"x");
    Rect caret = editor.View().GetCharacterBounds(editor.Selection().CaretPosition()).rect;
    // The caret is to come back near the middle and not just inside the edge; one caret height of
    // difference is allowed.
    EXPECT_NEAR(caret.Center().y, editor.View().TextAreaSize().height / 2, caret.height);
}

}  // namespace
}  // namespace veltramond::editor
