/*
 * Types keys into small XML documents and compares the text that results, with "|" for the caret.
 * The tables go through TypeInto, one new language object for each row. Tests that need undo,
 * several carets or a stopped parser drive a TypingFixture themselves. Together they pin down when
 * an end tag appears, when typing goes over it instead of adding another, and how lines are
 * indented.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::languages::xml {
namespace {

// Whether ">" brings an end tag depends on those that follow. In "<a><a|</a>" two elements share
// one end tag, so another is added; in "<a><a|</a></a>" both have theirs and nothing is added.
TEST(XmlTyping, TagsCloseThemselves) {
    // In the typed text "\b" is the Back key and "↶" is undo. For "<ab>\b\bc>" the ">" adds
    // "</ab>", the first Back takes ">" and that end tag away, the second takes the "b", and "c>"
    // then leads to "<ac>|</ac>".
    struct {
        std::u16string_view before, typed, after;
    } cases[] = {
        {u"|", u"<a><b c=\">\">", u"<a><b c=\">\">|</b></a>"},
        {u"|", u"<a><b/>", u"<a><b/>|</a>"},
        {u"|", u"<a><b />x", u"<a><b />x|</a>"},
        {u"<a|</a>", u">", u"<a>|</a>"},
        {u"<a><a|</a>", u">", u"<a><a>|</a></a>"},
        {u"<a><a|</a></a>", u">", u"<a><a>|</a></a>"},
        {u"<a><b|</a>", u">", u"<a><b>|</b></a>"},
        // What somebody types all the same comes once.
        {u"|", u"<a><b c=\"d\">e</b><f /></a>", u"<a><b c=\"d\">e</b><f /></a>|"},
        {u"<b><b>c|</b>", u"</b>", u"<b><b>c</b>|</b>"},
        {u"|", u"<a>\n<b>\nc\n</b>\n</a>", u"<a>\n    <b>\n        c\n    </b>\n</a>|"},
        {u"<a>\n  <b>|</b>\n</a>", u"\n</a>", u"<a>\n  <b>\n  </a>|\n  </b>\n</a>"},
        {u"<ab>|</ab>", u"</a\b\b\b", u"<ab>|</ab>"},
        {u"|", u"<a>b</a\ba>", u"<a>b</a>|"},
        {u"|", u"<name>b</nm\bame>", u"<name>b</name>|"},
        {u"|", u"<name>b</name\b\bme>", u"<name>b</name>|"},
        {u"|", u"<a >\n</a >", u"<a >\n</a >|"},
        {u"<form>|</form>", u"</fox↶", u"<form>|</form>"},
        // What came with a sign goes with it.
        {u"|", u"<ab>\b\bc>", u"<ac>|</ac>"},
        {u"<a>|</a>", u"<b/\b\b", u"<a><|</a>"},
        {u"|", u"<a>\n<b>c\n</b>", u"<a>\n    <b>c\n    </b>|\n</a>"},
        {u"<a>\n    <b/>\n    |", u"</a>", u"<a>\n    <b/>\n</a>|"},
        {u"<a>|</a>", u"</b", u"<a></b|</a>"},
        {u"<a b=|", u"/c", u"<a b=/c|"},
        {u"<a | b=''></a>", u"/", u"<a /| b=''></a>"},
        {u"<!-- <a|", u">", u"<!-- <a>|"},
        {u"<|", u">", u"<>|"},
        {u"|", u"<a>\n<b>\nc", u"<a>\n    <b>\n        c|\n    </b>\n</a>"},
        {u"<a>\n  <b/>|\n</a>", u"\n", u"<a>\n  <b/>\n  |\n</a>"},
        {u"<a>b|</a>", u"\n", u"<a>b\n    |</a>"},
        {u"<a>\n  <b>\n    <c/>\n  |</b>\n</a>", u"\n", u"<a>\n  <b>\n    <c/>\n  \n  |</b>\n</a>"},
        {u"<a>\n  <b>c\n    d</b>|\n</a>", u"\n", u"<a>\n  <b>c\n    d</b>\n  |\n</a>"},
        {u"<a>\n    <!-- b\n         c|\n         d -->\n</a>", u"\n",
         u"<a>\n    <!-- b\n         c\n         |\n         d -->\n</a>"},
        {u"<a>b\n  c|\n</a>", u"\nd", u"<a>b\n  c\n  d|\n</a>"},
        {u"|", u"<a\nb='c'\nd='e'>\n", u"<a\n    b='c'\n    d='e'>\n    |\n</a>"},
        // Nobody knows whose attribute this is.
        {u"<a </b < c|", u"\n", u"<a </b < c\n|"},
        {u"<a </b < c='|'", u"\n", u"<a </b < c='\n|'"},
    };
    for (const auto& each : cases) {
        auto text = TypeInto(base::Make<XmlSyntaxLanguage>(), std::u16string(each.before), each.typed);
        // A failure names the text the row began with.
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.before);
    }
}

TEST(XmlTyping, NoStepOfUndoShowsAnEndTagTwice) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetLanguage(base::Make<XmlSyntaxLanguage>());
    // Each character arrives as an input of its own, as from a keyboard, since end tags react to
    // single keys.
    for (char16_t character : std::u16string_view(u"<a>b</a>")) editor.host.Type({&character, 1});
    // One step takes back both the "b" and the end tag typed over the existing one. The end tag
    // that came with ">" has to stand there again, once.
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(base::ToUtf8(editor.Text()), "<a>|</a>");
    editor.Document().UndoHistory().Redo();
    EXPECT_EQ(base::ToUtf8(editor.Text()), "<a>b</a>|");
    // Who goes back and forth on the way gets one, too.
    editor.SetText(u"<abc>|</abc>");
    for (char16_t character : std::u16string_view(u"</ab")) editor.host.Type({&character, 1});
    editor.Document().UndoHistory().Undo();
    editor.Document().UndoHistory().Redo();
    // Undo and redo have brought back a half typed "</ab". The last two characters must still
    // complete it and use up the end tag that was there, instead of leaving a second one.
    for (char16_t character : std::u16string_view(u"c>")) editor.host.Type({&character, 1});
    EXPECT_EQ(base::ToUtf8(editor.Text()), "<abc></abc>|");
}

TEST(XmlTyping, LinesBetweenTagsAreOneStepOfUndo) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetAutoConvertTabsToSpaces(true);
    editor.Document().SetLanguage(base::Make<XmlSyntaxLanguage>());
    editor.SetText(u"<a>|</a>");
    // Enter between the tags makes two line breaks, one for the caret's indented line and one for
    // the end tag. A single undo has to take back both, and a single redo has to bring both back
    // with the caret in its place.
    editor.host.PressKey(platform::VirtualKey::Enter);
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(base::ToUtf8(editor.Text()), "<a>|</a>");
    editor.Document().UndoHistory().Redo();
    EXPECT_EQ(base::ToUtf8(editor.Text()), "<a>\n    |\n</a>");
}

TEST(XmlTyping, EndTagsFindTheirPlaceAtEachCaret) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetLanguage(base::Make<XmlSyntaxLanguage>());
    // There are two carets, and each "</b>" moves to the indent of its own start tag: the first
    // from four blanks to two, the second from two to none.
    editor.SetText(u"<a>\n  <b>c\n    |\n</a>\n<b>c\n  |\n");
    for (char16_t character : std::u16string_view(u"</b>")) editor.host.Type({&character, 1});
    EXPECT_EQ(base::ToUtf8(editor.Text()), "<a>\n  <b>c\n  </b>|\n</a>\n<b>c\n</b>|\n");
}

/// The list that opens with "<" stays out of the way.
TEST(XmlTyping, NothingTakesThePlaceOfNames) {
    // Tab takes an item where the typed text fits one: "<!" becomes a comment with its end behind
    // the caret, and "</" becomes the end tag. No item fits "item", so there Tab and Enter insert
    // blanks or a line as usual.
    struct {
        std::u16string_view before, typed, after;
    } cases[] = {
        {u"<a>|</a>", u"<item\t", u"<a><item    |</a>"},           {u"<a>|</a>", u"<item\n", u"<a><item\n    |</a>"},
        {u"<a>|</a>", u"<!-- b -->", u"<a><!-- b -->|</a>"},       {u"<a>|</a>", u"<!\tb", u"<a><!-- b| --></a>"},
        {u"<a>|</a>", u"<![CDATA[b]]>", u"<a><![CDATA[b]]>|</a>"}, {u"<a>|", u"</\t", u"<a></a>|"},
    };
    for (const auto& each : cases) {
        auto text = TypeInto(base::Make<XmlSyntaxLanguage>(), std::u16string(each.before), each.typed);
        // The typed keys name the row here, since nearly all rows begin with the same text.
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.typed);
    }
}

/// Its end tag is too far away to look for it.
TEST(XmlTyping, LongElementsKeepTheirOneEndTag) {
    std::u16string items;
    // Each item has 8 characters, so 40,000 of them lie between the start tag and its end tag.
    for (int i = 0; i < 5'000; ++i) items += u"<item/>\n";
    editor::TypingFixture editor(u"|");
    editor.Document().SetLanguage(base::Make<XmlSyntaxLanguage>());
    std::u16string text = u"<a>|" + items + u"</a>";
    editor.SetText(text);
    // The parser is still busy with the text when the next key comes.
    editor.Document().SetIsParsingEnabled(false);
    // Back removes the ">" of "<a>" and the next key puts it back. The text must be the same as
    // before: Back may not take the distant end tag along, and ">" may not add a second one.
    editor.host.PressKey(platform::VirtualKey::Back);
    editor.host.Type(u">");
    // Only the first 20 characters are printed, because a plain comparison would dump the whole
    // long text. An extra end tag would show up there, right behind the caret.
    EXPECT_TRUE(editor.Text() == text) << base::ToUtf8(editor.Text().substr(0, 20));
}

}  // namespace
}  // namespace veltramond::languages::xml
