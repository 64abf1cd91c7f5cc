/*
 * Checks how the languages of page files behave while somebody types and edits: end tags that
 * complete themselves, undo, colour previews, comments, the language of embedded code and the text
 * of new documents. A file name picks the language through LanguageOfFile, and most tests run
 * tables of short texts through it. Some work on a document alone, while those about typing and
 * drawing use an editor in a headless host. There the text is entered one character at a time,
 * because completion answers to single keys, and a | in the text marks the caret.
 */
#include "app/core/languages/color_preview.h"
#include "app/tests/language_of_file.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/text/lexing/tagging/token_tagger.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/model/text_position_range_collection.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

/// A caret is |.
TEST(PageLanguages, TagsCloseThemselves) {
    // The file names the language, and typed is entered at the caret of before. A start tag gets
    // its end tag behind the caret, in the case it was typed: <Div class='a'> adds </Div>. None is
    // added where the text already has one to spare: <div><div> followed by one </div> gets
    // another, followed by two it does not. Typing </ completes the innermost open element, so
    // <ul><li>a</li><br>b gives </ul>, since li is closed and br takes no end tag.
    struct {
        std::u16string_view file, before, typed, after;
    } cases[] = {
        {u"a.html", u"<p>|", u"<Div class='a'>", u"<p><Div class='a'>|</Div>"},
        {u"a.html", u"|", u"<br><IMG src=a><hr/>b>", u"<br><IMG src=a><hr/>b>|"},
        {u"a.html", u"<div|<p></p></div>", u">", u"<div>|<p></p></div>"},
        {u"a.html", u"<div|</span>", u">", u"<div>|</div></span>"},
        {u"a.html", u"<div><div|</div>", u">", u"<div><div>|</div></div>"},
        {u"a.html", u"<div><div|</div></div>", u">", u"<div><div>|</div></div>"},
        {u"a.html", u"<p title='|'>", u">", u"<p title='>|'>"},
        {u"a.html", u"<ul><li>a</li><br>b|", u"</", u"<ul><li>a</li><br>b</ul>|"},
        {u"a.html", u"<p>a|", u"</p>", u"<p>a</p>|"},
        {u"a.html", u"<p>a|</p> b", u"</p>", u"<p>a</p>| b"},
        {u"a.html", u"|", u"<script>", u"<script>|</script>"},
        {u"a.html", u"<script>a|</script>", u"<b>", u"<script>a<b>|</script>"},
        {u"a.html", u"a |", u"</", u"a </|"},
        {u"a.html", u"<script>a;|</script>", u"</", u"<script>a;</script>|"},
        {u"a.html", u"<script>a;|\n</script>b", u"</", u"<script>a;</script>|b"},
        {u"a.html", u"<b>\n  |\n</b>\n", u"</b>", u"<b>\n</b>|\n"},
        {u"a.html", u"|", u"<ul>\n<li>a\n</ul>b", u"<ul>\n    <li>a\n    </li>\n</ul>b|"},
        {u"a.html", u"|", u"<tr><td>1<td>2</tr>", u"<tr><td>1<td>2</td></tr>|"},
        {u"a.html", u"|", u"<p>One\n<p>Two</p>\n<p>Three", u"<p>One\n<p>Two</p>\n<p>Three|</p>"},
        {u"a.html", u"|", u"<ul><li>a<li><b>b</b><li>c</ul>", u"<ul><li>a<li><b>b</b><li>c</li></ul>|"},
        {u"a.html", u"|", u"<dl><dt>a<dd>b<p>c<dt>d</dl>", u"<dl><dt>a<dd>b<p>c<dt>d</dt></dl>|"},
        {u"a.html", u"|", u"<table><tr><th>a<td>b<tr><td>c</table>", u"<table><tr><th>a<td>b<tr><td>c</td></tr></table>|"},
        {u"a.html", u"|", u"<select><option>a<option>b</option></select>", u"<select><option>a<option>b</option></select>|"},
        {u"a.html", u"|", u"<td><p>a<hr><p>b<table><td>c", u"<td><p>a<hr><p>b<table><td>c|</td></table></td>"},
        {u"a.html", u"<div><p>a<p>b</p>|", u"</", u"<div><p>a<p>b</p></div>|"},
        {u"a.html", u"|", u"<tr>\n<td>a\n<tr>\n<td>b", u"<tr>\n    <td>a\n<tr>\n    <td>b|</td>\n</tr>"},
        {u"a.html", u"|", u"<html><head><title>a</title><body><p>b<hr/>",
         u"<html><head><title>a</title><body><p>b<hr/>|</body></html>"},
        {u"a.html", u"|", u"<p>One<div>", u"<p>One<div>|</div>"},
        {u"a.html", u"<p>One|</p>", u"<div>", u"<p>One<div>|</div></p>"},
        {u"a.html", u"<p>One|</p>", u"<hr>", u"<p>One<hr>|</p>"},
        {u"a.html", u"<tr>|</tr>", u"<td>1<tr>", u"<tr><td>1<tr>|</tr>"},
        {u"a.html", u"<ul><li>a|", u"</ul>", u"<ul><li>a</li></ul>|"},
        {u"a.html", u"|", u"<p>\n<style>\nb {}\n</style>\n</p>", u"<p>\n    <style>\n        b {}\n    </style>\n</p>|"},
        {u"a.html", u"<b><b>a|\n</b>", u"</", u"<b><b>a</b>|\n</b>"},
        {u"a.html", u"<b><b>a|</b>", u"</", u"<b><b>a</b>|</b>"},
        {u"a.html", u"<div>\n|", u"<div>x</div>", u"<div>\n<div>x</div>|"},
        {u"a.html", u"<style>|", u"</", u"<style></style>|"},
        {u"a.html", u"<script>'|'</script>", u"</b>", u"<script>'</b>|'</script>"},
        {u"a.html", u"<form>|", u"</fo↶↷rm>", u"<form></form>|"},
        // What somebody types stays, whatever had been completed.
        {u"a.html", u"<title>a|", u"</b>", u"<title>a</b>|"},
        {u"a.html", u"<div>\n  <p>a\n    |</p>\n</div>", u"</b>", u"<div>\n  <p>a\n    </b>|</p>\n</div>"},
        {u"a.html", u"<div>\n  <p>a<hr>\n  |\n</div>", u"</p>", u"<div>\n  <p>a<hr>\n  </p>|\n</div>"},
        {u"a.html", u"<P>a|</P>", u"</p>", u"<P>a</p>|"},
        {u"a.html", u"<b>a</b>|", u"b>c", u"<b>a</b>b>c|"},
        {u"a.html", u"<p>|", u"<b>a</b>\b", u"<p><b>a<|</b>"},
        {u"a.html", u"<li>a</|li>", u"\b/", u"<li>a</|li>"},
        {u"a.html", u"<a>b</a|>", u"\b\b/a", u"<a>b</a|>"},
        {u"a.html", u"\t<ul>|</ul>", u"\n", u"\t<ul>\n\t\t|\n\t</ul>"},
        {u"a.html", u"  <ul>|</ul>", u"\n", u"  <ul>\n      |\n  </ul>"},
        {u"a.html", u"<ul>a|</ul>", u"\n", u"<ul>a\n|</ul>"},
        {u"a.html", u"|", u"<dvi>\b\b\biv>x</div>", u"<div>x</div>|"},
        {u"a.html", u"<p>a|", u"</\b\b", u"<p>a|"},
        {u"a.html", u"  <p>a<br>|</p>", u"\n", u"  <p>a<br>\n  |</p>"},
        {u"a.php", u"<?php if (a): ?>|<?php endif; ?>", u"<td>", u"<?php if (a): ?><td>|</td><?php endif; ?>"},
        {u"a.php", u"<?php $a = $b|; ?>", u"->c", u"<?php $a = $b->c|; ?>"},
        {u"a.asp", u"<% If a Then %>|", u"<b>", u"<% If a Then %><b>|</b>"},
        {u"a.aspx", u"|", u"<asp:Label id='a'>", u"<asp:Label id='a'>|</asp:Label>"},
    };
    // Elements whose end tag may be left out follow what comes next. In <tr><td>1<td>2</tr> the
    // second td ends the first without a tag, and only the last one gets </td> before the </tr>.
    // In <p>One<div> the div ends the paragraph, so the </p> that had been completed disappears
    // again; where </p> stood in the text beforehand, it remains.
    for (const auto& each : cases) {
        auto text = languages::TypeInto(LanguageOfFile(each.file), std::u16string(each.before), each.typed);
        // Both sides are compared as UTF-8, so that a failure shows readable text.
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.file);
    }
}

TEST(PageLanguages, EndTagsThatSomebodyTypedStay) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetLanguage(LanguageOfFile(u"a.html"));
    // Types one character after the other, as completion depends on what stood there before each
    // key, and returns the text with its caret.
    auto type = [&](std::u16string_view text) {
        for (char16_t character : text) editor.host.Type({&character, 1});
        return base::ToUtf8(editor.Text());
    };
    EXPECT_EQ(type(u"<p>One</p>"), "<p>One</p>|");
    // Offset 6 is behind <p>One. An hr ends a paragraph, and a completed </p> would go; this one
    // was typed, so it stays.
    editor.Selection().SetCaretOffset(6);
    EXPECT_EQ(type(u"<hr>"), "<p>One<hr>|</p>");

    editor.SetText(u"|");
    EXPECT_EQ(type(u"<p>One"), "<p>One|</p>");
    // Now the </p> is a completed one. Inserting two characters at the start moves it, and the
    // caret goes to 2 + 6 = 8. The hr still has to find and remove it, so the editor's memory of
    // completed tags must follow changes elsewhere in the text.
    editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"a ");
    editor.Selection().SetCaretOffset(8);
    EXPECT_EQ(type(u"<hr>"), "a <p>One<hr>|");
}

TEST(PageLanguages, UndoShowsNothingThatNeverStoodThere) {
    // Collects the text after typing and after each undo until there is nothing left to undo,
    // separated by spaces.
    auto undo = [](std::u16string_view typed) {
        editor::TypingFixture editor(u"|");
        editor.Document().SetLanguage(LanguageOfFile(u"a.html"));
        for (char16_t character : typed) editor.host.Type({&character, 1});
        std::string steps = base::ToUtf8(editor.Text());
        while (editor.Document().UndoHistory().Undo()) steps += " " + base::ToUtf8(editor.Text());
        return steps;
    };
    // The steps back are the typed text, the completed </p> and the start tag. Typing </ completes
    // an end tag for a moment, which the next characters then overwrite; no step may bring that
    // passing state to light.
    EXPECT_EQ(undo(u"<p>a</b>"), "<p>a</b>|</p> <p>|</p> <p>| |");
    EXPECT_EQ(undo(u"<p>a</p>"), "<p>a</p>| <p>|</p> <p>| |");
}

/// "#fff=FFFFFF …": what the editor shows a colour for.
std::string ColorsOf(std::u16string_view file, std::u16string_view text) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetLanguage(LanguageOfFile(file));
    document->SetText(text);
    std::string found;
    text::NormalizedTextSnapshotRangeCollection all(document->CurrentSnapshot()->SnapshotRange());
    ColorPreviewTagger tagger(document);
    // Asks every tagger provider of the document for colour tags. One that has none for this type
    // returns null and is skipped, so a language without colours gives an empty string.
    for (const auto& provider : document->GetServices<text::ICodeDocumentTaggerProvider>()) {
        auto tags = provider->GetTagger(base::TypeOf<ColorPreviewTag>(), document);
        if (!tags) continue;
        base::As<text::ITagger<ColorPreviewTag>>(tags)->GetTags({all}, [&](const auto& tag) {
            // The colour is written as # and eight digits with alpha first. Dropping three
            // characters leaves the six of red, green and blue: #FFFFAA00 becomes FFAA00.
            found += (found.empty() ? "" : " ") + base::ToUtf8(tag.snapshotRange.Text()) + "=" +
                     base::ToUtf8(tag.tag->Color().ToString().substr(3));
            return true;
        });
    }
    return found;
}

TEST(PageLanguages, ColorsAreFoundInAnyForm) {
    // Three, six and eight digits count. With three, each is doubled, so #fA0 is FFAA00; with
    // eight, the first two are alpha. Two, four, five, seven or nine digits are no colour, nor are
    // three that run on into another letter.
    EXPECT_EQ(ColorsOf(u"a.css", u"#fA0 #102030, #80102030; #ab #abcd #12345 #1234567 #123456789 #fffz #fff"),
              "#fA0=FFAA00 #102030=102030 #80102030=102030 #fff=FFFFFF");
    // Spaces and percentages are accepted and values above 255 are cut: 100%, 300 and 0 give
    // FFFF00. Too few numbers, letters or a call that never closes give nothing.
    EXPECT_EQ(ColorsOf(u"a.html", u"RGB(1,2,3) rgb( 100% , 300,0) rgba(1,2,3,0.5) rgb(1,2) rgb(a,b,c) rgb( &#160; rgbx"),
              "RGB(1,2,3)=010203 rgb( 100% , 300,0)=FFFF00 rgba(1,2,3,0.5)=010203");
    // XAML takes the digits but not the rgb form.
    EXPECT_EQ(ColorsOf(u"a.xaml", u"<A B='#FF102030' C='rgb(1,2,3)'/>"), "#FF102030=102030");
    EXPECT_EQ(ColorsOf(u"a.cpp", u"#fff"), "");
}

TEST(PageLanguages, CommentsAreThoseOfTheLanguageThatStandsThere) {
    struct {
        std::u16string_view file, text, selected, after;
    } cases[] = {
        {u"a.html", u"<p>a</p>", u"<p>a</p>", u"<!--<p>a</p>-->"},
        {u"a.html", u"<script>\na()\nb()\n</script>", u"a()\nb()", u"<script>\n//a()\n//b()\n</script>"},
        {u"a.html", u"<script>a();</script>", u"a();", u"<script>/*a();*/</script>"},
        {u"a.html", u"<style>\na {}\n</style>", u"a {}", u"<style>\n/*a {}*/\n</style>"},
        {u"a.php", u"<p>a</p>\n<?php\na();\n", u"<p>a</p>", u"<!--<p>a</p>-->\n<?php\na();\n"},
        {u"a.php", u"<p>a</p>\n<?php\na();\n", u"a();", u"<p>a</p>\n<?php\n//a();\n"},
        {u"a.asp", u"<%\na = 1\n%>", u"a = 1", u"<%\n'a = 1\n%>"},
    };
    for (const auto& each : cases) {
        auto document = base::Make<text::CodeDocument>();
        document->SetLanguage(LanguageOfFile(each.file));
        document->SetText(each.text);
        auto commenter = document->Language()->GetService<text::ILineCommenter>();
        auto start = static_cast<int32_t>(each.text.find(each.selected));
        // The range is built from the current snapshot on each call, because the text changes
        // between commenting and uncommenting. The start stays valid: the first mark is inserted
        // right there.
        auto select = [&](size_t length) {
            return text::TextPositionRange::CreateCollection(
                document->CurrentSnapshot()->TextRangeToPositionRange({start, start + static_cast<int32_t>(length)}), false);
        };
        auto text = [&] { return base::ToUtf8(document->CurrentSnapshot()->GetText(text::LineTerminator::Newline)); };
        commenter->Comment(document->CurrentSnapshot(), *select(each.selected.size()), {});
        EXPECT_EQ(text(), base::ToUtf8(each.after));
        // The selection grows by the marks that were added. In the second case two times // makes
        // 4, so 7 selected characters become 11 and cover both commented lines.
        size_t added = each.after.size() - each.text.size();
        commenter->Uncomment(document->CurrentSnapshot(), *select(each.selected.size() + added), {});
        EXPECT_EQ(text(), base::ToUtf8(each.text));
    }
}

TEST(PageLanguages, ColorsAreShownBelowTheirNames) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetLanguage(LanguageOfFile(u"a.css"));
    editor.SetText(u"a { color: #12ab34 }|");
    // Counts the pixels that have exactly the colour named in the text. Running until idle first
    // gets the latest change drawn.
    auto count = [&] {
        editor.host.RunUntilIdle();
        const auto& picture = editor.host.Picture();
        int found = 0;
        for (int y = 0; y < picture.PixelHeight(); ++y)
            for (int x = 0; x < picture.PixelWidth(); ++x)
                found += picture.PixelAt(x, y) == platform::Color::FromArgb(0xFF12AB34);
        return found;
    };
    EXPECT_GT(count(), 80);
    ColorPreviewAdornmentManager::SetIsColorPreviewEnabled(*editor.corvanta, false);
    // With previews off not one such pixel is left, so those counted above come from the preview
    // and not from the text.
    EXPECT_EQ(count(), 0);
    ColorPreviewAdornmentManager::SetIsColorPreviewEnabled(*editor.corvanta, true);
    EXPECT_GT(count(), 80);
    // Plain text finds no colours, so the preview must go although the text is the same and
    // previews are on.
    editor.Document().SetLanguage(text::SyntaxLanguage::PlainText());
    EXPECT_EQ(count(), 0);
}

TEST(PageLanguages, APageNamesTheLanguageOfItsCode) {
    struct {
        std::u16string_view file, directive;
        bool isOther;
    } cases[] = {
        {u"a.aspx", u"<%@ Page Language=\"C#\" %>", true},
        {u"a.aspx", u" \n<%@ Page AutoEventWireup='true' language=' c# ' %>", true},
        {u"a.aspx", u"<%@ Page Language=\"vb\" %>", false},
        {u"a.aspx", u"<%@ Page Language %>", false},
        {u"a.aspx", u"<p><%@ Page Language=\"C#\" %>", false},
        {u"a.aspx", u"<%@ Page %><%@ Page Language=\"C#\" %>", false},
        {u"a.asp", u"<%@ language=jscript %>", true},
        {u"a.asp", u"<%@ language=\"Perl\" %>", false},
        {u"a.asp", u"", false},
    };
    // The directive counts only as the first thing in the page: white space may precede it, a tag
    // or another directive may not. Case and spaces around the name do not matter, so ' c# ' is
    // C#. Other names leave the usual language in place.
    for (const auto& each : cases) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetLanguage(LanguageOfFile(each.file));
        // A comment in these languages, and not in the others.
        std::u16string code = u"<p><% /* if */ %>";
        auto isComment = [&] {
            auto snapshot = document->CurrentSnapshot();
            text::TextSnapshotReader reader(snapshot, snapshot->Length() - 6);
            auto type = reader.Token()->ClassificationType();
            return type && type->Key() == u"Comment";
        };
        document->SetText(std::u16string(each.directive) + code);
        EXPECT_EQ(isComment(), each.isOther) << base::ToUtf8(each.directive);
        // Taking the directive away must bring back the usual language, so the choice may not
        // outlast the text that made it.
        document->SetText(code);
        EXPECT_FALSE(isComment()) << base::ToUtf8(each.directive);
    }
}

TEST(PageLanguages, CodeEndsWithinAComment) {
    for (auto [file, code] : {std::pair(u"a.aspx", u"<%@ Page Language=\"C#\" %><% { // rows %>"),
                              {u"a.aspx", u"<%@ Page Language=\"C#\" %><% { /* rows %>"},
                              {u"a.asp", u"<%@ language=jscript %><% { // rows %>"}}) {
        auto document = base::Make<editor::EditorDocument>();
        document->SetLanguage(LanguageOfFile(file));
        document->SetText(std::u16string(code) + u"<b>");
        auto snapshot = document->CurrentSnapshot();
        // Two characters before the end is the b of <b>. It is read as a tag name only if the page
        // is back in markup.
        text::TextSnapshotReader reader(snapshot, snapshot->Length() - 2);
        EXPECT_EQ(reader.Token()->Key(), u"StartTagName") << base::ToUtf8(code);
    }
}

TEST(PageLanguages, NewDocumentsBeginAsTheirFilesDo) {
    auto example = [](std::u16string_view file) {
        auto provider = LanguageOfFile(file)->GetService<text::IExampleTextProvider>();
        // A language without an example has no provider and gives an empty string.
        return provider ? base::ToUtf8(provider->ExampleText()) : std::string();
    };
    EXPECT_EQ(example(u"a.xml"), "<?xml version=\"1.0\" encoding=\"utf-8\" ?>\n\n");
    EXPECT_TRUE(example(u"a.xaml").starts_with("<Page\n"));
    // The joined string is empty only if both are.
    EXPECT_EQ(example(u"a.js") + example(u"a.json"), "");
}

}  // namespace
}  // namespace veltramond::app
