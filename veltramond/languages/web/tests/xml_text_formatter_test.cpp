/*
 * Runs XML text through the formatter in a throwaway document and compares the whole text that
 * comes out. Format builds a new document for each call, so cases share nothing but the formatter
 * that a test passes in. The first test covers the default settings, the second changes one
 * formatter step by step, and the third limits the work to a selection.
 */
#include "veltramond/languages/web/xml/xml_text_formatter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/text/model/text_position_range_collection.h"

#include <gtest/gtest.h>

namespace veltramond::languages::xml {
namespace {

// Without a selection the mode is All and the whole text is formatted; with one the mode is
// Ranges.
std::u16string Format(std::u16string_view text, const XmlTextFormatter& formatter = {},
                      std::optional<text::TextRange> selection = {}) {
    auto document = base::Make<editor::EditorDocument>();
    // The expected texts count on two spaces for each level, so neither the width nor the kind of
    // indent is left to a default.
    document->SetTabSize(2);
    document->SetAutoConvertTabsToSpaces(true);
    document->SetLanguage(base::Make<XmlSyntaxLanguage>());
    document->SetText(text);
    auto snapshot = document->CurrentSnapshot();
    auto range = snapshot->TextRangeToPositionRange(selection.value_or(text::TextRange(0)));
    formatter.Format(snapshot, *text::TextPositionRange::CreateCollection(range, false),
                     selection ? text::TextFormatMode::Ranges : text::TextFormatMode::All);
    // The snapshot from before still holds the old text, so the result comes from a new one.
    return document->CurrentSnapshot()->GetText(text::LineTerminator::Newline);
}

/// The second time there is nothing to do.
TEST(XmlTextFormatter, ElementsHaveTheirLines) {
    struct {
        std::u16string_view text, formatted;
    } cases[] = {
        {u" <?xml version='1.0'?><a><b><c/> <d>e</d></b></a>\n",
         u"<?xml version='1.0'?>\n<a>\n  <b>\n    <c/>\n    <d>e</d>\n  </b>\n</a>\n"},
        {u"<a>\n\n\n<b/><!-- one -->\n  <!-- two -->\n</a>", u"<a>\n\n\n  <b/><!-- one -->\n  <!-- two -->\n</a>"},
        // What holds text stays as it is, with all that is in it.
        {u"<a><b><i>c</i><i>d</i> e <i> </i></b><f/></a>", u"<a>\n  <b><i>c</i><i>d</i> e <i> </i></b>\n  <f/>\n</a>"},
        {u"<a><b>\n<i/>&c;</b><b>\n<i/><![CDATA[ ]]></b></a>",
         u"<a>\n  <b>\n<i/>&c;</b>\n  <b>\n<i/><![CDATA[ ]]></b>\n</a>"},
        {u"<a><b xml:space='preserve'><c/> <d/></b></a>", u"<a>\n  <b xml:space='preserve'><c/> <d/></b>\n</a>"},
        {u"<a><b> </b><b>\n</b></a>", u"<a>\n  <b> </b>\n  <b>\n</b>\n</a>"},
        {u"<a>\n<b>\n</b>\n</a>", u"<a>\n  <b>\n  </b>\n</a>"},
        // Lines of a tag go along with it.
        {u"<a>\n<b c='1'\n   d='2'/>\n</a>", u"<a>\n  <b c='1'\n     d='2'/>\n</a>"},
        {u"<a>\n<!-- b\n\n     c -->\n<b/></a>", u"<a>\n  <!-- b\n\n       c -->\n  <b/>\n</a>"},
        {u"<a>\n<b\n  c='1'/><!-- d\n  e --><!-- f\n  g -->\n</a>",
         u"<a>\n  <b\n    c='1'/><!-- d\n    e --><!-- f\n    g -->\n</a>"},
        // What is wrong does not become worse.
        {u"<a><b></a>", u"<a>\n  <b>\n</a>"},
        {u"<a></b><c x=1>d</a>", u"<a></b>\n  <c x=1>d</a>"},
        {u"<!DOCTYPE a [\n <!-- b -->\n <!ELEMENT a ANY> ]><a/>", u"<!DOCTYPE a [\n <!-- b -->\n <!ELEMENT a ANY> ]>\n<a/>"},
    };
    for (const auto& each : cases) {
        auto formatted = Format(each.text);
        EXPECT_EQ(base::ToUtf8(formatted), base::ToUtf8(each.formatted));
        // The second pass is compared with the first one's output, not with the table, so it shows
        // a drift even where the first check has failed.
        EXPECT_EQ(base::ToUtf8(Format(formatted)), base::ToUtf8(formatted));
    }
}

// The settings add up: each step keeps what the earlier ones have set, so their order matters.
TEST(XmlTextFormatter, Settings) {
    XmlTextFormatter formatter;
    formatter.SetElementSpacingMode(XmlElementSpacingMode::NormalizeEmptyLines);
    // Four line breaks make three empty lines. Normalizing leaves one of them, and removing leaves
    // none.
    EXPECT_EQ(Format(u"<a>\n\n\n\n<b/></a>", formatter), u"<a>\n\n  <b/>\n</a>");
    formatter.SetElementSpacingMode(XmlElementSpacingMode::RemoveEmptyLines);
    EXPECT_EQ(Format(u"<a>\n\n\n\n<b/></a>", formatter), u"<a>\n  <b/>\n</a>");
    formatter.SetAttributeSpacingMode(XmlAttributeSpacingMode::NormalizeWhitespace);
    EXPECT_EQ(Format(u"<a   b='1'\n x=1\tc='2'/>", formatter), u"<a b='1' x=1 c='2' />");
    formatter.SetTagWrapLength(20);
    // "<abc first='1'" has 14 characters, and the second attribute would bring it to 25, beyond
    // 20. On the next line both attributes and the ">" take 19. The text behind the tag does not
    // count.
    EXPECT_EQ(Format(u"<abc first='1' second='2' c='3'>d</abc>", formatter), u"<abc first='1'\n  second='2' c='3'>d</abc>");
    // The limit goes back to 0, so that the break in the next case comes from the attribute mode
    // alone.
    formatter.SetTagWrapLength(0);
    formatter.SetAttributeSpacingMode(XmlAttributeSpacingMode::SeparateLines);
    EXPECT_EQ(Format(u"<a><b c='1' d='2'/></a>", formatter), u"<a>\n  <b c='1'\n    d='2' />\n</a>");
}

TEST(XmlTextFormatter, SelectionsKeepTheRest) {
    std::u16string text = u"<a>\n<b>\n<c/>\n<d/>\n</b>\n</a>";
    auto start = static_cast<int32_t>(text.find(u"<c"));
    // The range covers the four characters of "<c/>". Its indent follows from its depth, two
    // levels of two spaces, although the lines of its parents stay at the margin.
    EXPECT_EQ(Format(text, {}, text::TextRange(start, start + 4)), u"<a>\n<b>\n    <c/>\n<d/>\n</b>\n</a>");
    // Text may follow later.
    text.replace(text.find(u"</b>"), 1, u"e<");
    // An "e" before "</b>" makes the parent one that holds text, so even the selected child stays
    // where it is. The change lies behind the child, which keeps the start offset valid.
    EXPECT_EQ(Format(text, {}, text::TextRange(start, start + 4)), text);
}

}  // namespace
}  // namespace veltramond::languages::xml
