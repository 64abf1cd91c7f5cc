/*
 * Checks how coloured text is written as RTF and HTML and how both reach the clipboard. A small
 * language colours words and numbers; its definition puts styles into a registry, and the
 * exporters look them up there for the classified text of a document snapshot. The document and
 * the exporter therefore have to share one registry. Most expectations are exact output, because
 * escapes, colour numbers and byte offsets depend on one another.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/clipboard_actions.h"
#include "veltramond/editor/editing/data_store.h"
#include "veltramond/editor/editing/html_text_exporter.h"
#include "veltramond/editor/editing/rtf_text_exporter.h"
#include "veltramond/editor/editing/text_exporter_factory.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/text_statistics.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

/// Words in blue, numbers bold on yellow, signs in the style of plain text.
constexpr std::string_view Definition = R"(
<LanguageDefinition xmlns="http://veltramond.example/langdef/1.0" LanguageKey="Sums">
  <LanguageDefinition.ClassificationTypes>
    <ClassificationType Key="Sum.Word" DefaultStyle="#FF0000FF"/>
    <ClassificationType Key="Number" DefaultStyle=",True,,#FFFF00"/>
    <ClassificationType Key="Sign"/>
  </LanguageDefinition.ClassificationTypes>
  <LanguageDefinition.Lexer><DynamicLexer><State Key="Default">
    <RegexPatternGroup TokenKey="Word" ClassificationTypeKey="Sum.Word" Pattern="{Alpha}+"/>
    <RegexPatternGroup TokenKey="Number" ClassificationTypeKey="Number" Pattern="{Digit}+"/>
    <RegexPatternGroup TokenKey="Sign" ClassificationTypeKey="Sign" Pattern="\+"/>
  </State></DynamicLexer></LanguageDefinition.Lexer>
</LanguageDefinition>)";

// Ties a document to the registry that its language fills. The serializer gets the registry, and
// the exporters below get the same one.
struct Sums {
    explicit Sums(std::u16string_view text) {
        auto language = Make<text::SyntaxLanguage>(u"Sums");
        SyntaxLanguageDefinitionSerializer(registry).InitializeFromStream(language, Definition);
        document->SetLanguage(language);
        document->SetText(text);
    }
    // Takes the exporter as an rvalue so that tests can pass a temporary. No ranges means the
    // whole text.
    std::u16string Export(text::ITextExporter&& exporter, std::vector<text::TextRange> ranges = {}) const {
        auto snapshot = document->CurrentSnapshot();
        if (ranges.empty()) ranges = {snapshot->TextRange()};
        return exporter.Export(snapshot, ranges);
    }
    std::u16string ExportRtf(std::vector<text::TextRange> ranges = {}) const {
        std::u16string rtf = Export(RtfTextExporter(registry), std::move(ranges));
        constexpr std::u16string_view BodyStart = u"\\uc0 ";
        return rtf.substr(rtf.find(BodyStart) + BodyStart.size());
    }
    std::u16string ExportHtml(HtmlTextExportKind kind = HtmlTextExportKind::InlineFragment) const {
        return Export(HtmlTextExporter(kind, registry));
    }

    Ref<HighlightingStyleRegistry> registry = Make<HighlightingStyleRegistry>();
    Ref<EditorDocument> document = Make<EditorDocument>();
};

TEST(TextExport, WritesRichText) {
    // Colour 2 is the blue of words. Character numbers are written as signed 16-bit values, so
    // U+FF01, 65281, becomes 65281 - 65536 = -255. Braces and backslashes are escaped because they
    // have a meaning in RTF.
    EXPECT_EQ(Sums(u"ab + 1\n{\\}\u00E9\uFF01").ExportRtf(),
              u"\\cf2 ab\\cf1  + \\cf1\\chshdng0\\chcbpat3\\cb3\\b 1\\chshdng0\\chcbpat0\\cb0\\b0\\cf1 \\par\r\n"
              u"\\{\\\\\\}\\cf2 \\u233 \\cf1 \\u-255 }");
    // Ranges may cut words, and run backwards.
    EXPECT_EQ(Sums(u"abc+d").ExportRtf({{2, 1}, {4, 5}}), u"\\cf2 b\\cf1 \\par\r\n\\cf2 d\\cf1 }");
}

TEST(TextExport, TakesWhatAViewHasSelected) {
    TypingFixture editor(u"one [two three|]");
    RtfTextExporter exporter(Make<HighlightingStyleRegistry>());
    // The blank before "two" ends the control word ahead of it and is not part of the selection.
    EXPECT_TRUE(editor.View().ExportSelectedText(exporter).ends_with(u" two three}"));
    EXPECT_EQ(editor.View().GetTextStatisticsForSelectedText().words, 2);
}

TEST(TextExport, WritesTheFontOfPlainText) {
    Sums sums(u"a");
    // Without a style for plain text the header has no font table and the body no font or size.
    EXPECT_EQ(sums.Export(std::move(*TextExporterFactory(sums.registry).CreateRtf())),
              u"{\\rtf\\ansi{\\colortbl;\\red0\\green0\\blue0;\\red0\\green0\\blue255;}\r\n\\uc0 \\cf2 a\\cf1 }");
    auto plainText = Make<HighlightingStyle>();
    // The blanks around the name must not reach the font table. The size in \fs counts half
    // points, so 14 comes out as 10 points.
    plainText->SetFontFamilyName(u" Mono ");
    plainText->SetFontSize(14);
    sums.registry->Register(DisplayItemClassificationTypes::PlainText(), plainText);
    auto rtf = sums.Export(std::move(*TextExporterFactory(sums.registry).CreateRtf()));
    EXPECT_NE(rtf.find(u"{\\fonttbl{\\f0 Mono;}}"), rtf.npos);
    EXPECT_NE(rtf.find(u"\\f0\\fs20\\uc0 "), rtf.npos);
}

TEST(TextExport, WritesHtml) {
    Sums sums(u"ab + 1\n<\"&\u00E9\U0001F600");
    // Characters outside ASCII become decimal references. The last one is a surrogate pair in the
    // string but gives a single reference, 128512.
    EXPECT_EQ(sums.ExportHtml(),
              u"<span style=\"color: #0000FF; \">ab</span> + "
              u"<span style=\"background-color: #FFFF00; font-weight: bold; \">1</span>\r\n"
              u"&lt;&quot;&amp;<span style=\"color: #0000FF; \">&#233;</span>&#128512;");

    // The key "Sum.Word" has a dot, which would split a class selector in CSS. It is escaped as
    // \00002e in the style sheet and as a reference in the attribute.
    std::u16string page = Sums(u"a").ExportHtml(HtmlTextExportKind::ClassBasedPage);
    EXPECT_NE(page.find(u"\t\t.Sum\\00002eWord { color: #0000FF; }\r\n"), page.npos);
    EXPECT_NE(page.find(u"<span class=\"Sum&#x002e;Word\">a</span></pre>"), page.npos);
}

TEST(TextExport, CountsTheBytesOfClipboardHtml) {
    // A character that is two bytes and no reference.
    std::u16string html = Sums(u"a\u0085").ExportHtml(HtmlTextExportKind::Clipboard);
    std::string bytes = base::ToUtf8(html);
    // Reads the eight digits after a name in the header. The offsets count UTF-8 bytes, so they
    // are applied to the converted string and not to the UTF-16 one.
    auto offset = [&](const std::string& name) { return std::stoul(bytes.substr(bytes.find(name) + name.size(), 8)); };
    EXPECT_TRUE(bytes.substr(offset("StartHTML:")).starts_with("<!DOCTYPE"));
    EXPECT_EQ(offset("EndHTML:"), bytes.size());
    // U+0085 is one character but the two bytes C2 85. Offsets that counted characters would miss
    // the end of the fragment by one.
    EXPECT_EQ(bytes.substr(offset("StartFragment:"), offset("EndFragment:") - offset("StartFragment:")),
              "<pre><span style=\"color: #0000FF; \">a</span>\xC2\x85</pre>");
}

TEST(TextExport, CopiedTextHasItsColours) {
    Sums sums(u"ab");
    TypingFixture editor(u"");
    // The editor needs the registry that the document's language was loaded with, or it would not
    // find the blue of words.
    editor.corvanta->SetHighlightingStyleRegistry(sums.registry);
    editor.corvanta->SetDocument(sums.document);
    // Each call copies again, so a changed option shows in the next result.
    auto copy = [&] {
        editor.View().ExecuteEditAction(*Make<CopyToClipboardAction>());
        return ClipboardAccessor::GetDataStore();
    };
    auto has = [](const Ref<DataStore>& copied, std::u16string_view format, std::u16string_view colour) {
        // A format that was not copied gives a null value, which counts as not found.
        const Value data = copied->GetData(format);
        return !data.IsNull() && data.As<std::u16string>().find(colour) != std::u16string::npos;
    };
    using Formats = platform::StandardDataFormats;
    EXPECT_TRUE(has(copy(), Formats::Rtf, u"\\cf2 ab"));
    // RTF is there by default, while HTML has to be turned on.
    EXPECT_FALSE(copy()->Contains(Formats::Html));
    editor.corvanta->SetCanCutCopyDragWithHtml(true);
    EXPECT_TRUE(has(copy(), Formats::Html, u"color: #0000FF"));
}

}  // namespace
}  // namespace veltramond::editor
