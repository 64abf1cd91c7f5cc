/*
 * Tests the VB language from the side of an editor. With the language set on a document, the text
 * gets its colors, typed words get their usual case, and the example that the language offers
 * parses without errors.
 */
#include "veltramond/languages/dotnet/vb/vb_language.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/vb/token_tagger.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"
#include "veltramond/text/parsing/parse_data.h"

#include <gtest/gtest.h>

namespace veltramond::languages::vb {
namespace {

TEST(VBLanguage, ColorsCode) {
    auto document = base::Make<text::CodeDocument>();
    document->SetLanguage(base::Make<VBSyntaxLanguage>());
    document->SetText(u"''' <a>b\n#If C\nDim order = $\"{e}\" & <f/> + 1 ' g");
    auto tagger = base::Make<VBTokenTagger>(document, dotnet::DotNetClassificationTypes());
    std::string colors;
    auto collect = [&](const text::TagSnapshotRange<text::IClassificationTag>& range) {
        colors += base::ToUtf8(range.snapshotRange.GetText(text::LineTerminator::Newline)) + "=" +
                  base::ToUtf8(range.tag->ClassificationType()->Key()) + " ";
        return true;
    };
    text::NormalizedTextSnapshotRangeCollection all(document->CurrentSnapshot()->SnapshotRange());
    tagger->GetTags({all}, text::TagSink<text::IClassificationTag>(collect));
    // Tokens that are missing here, such as `=`, `&`, `+` and the `C` behind `#If`, get no tag.
    // The blank behind `'''` belongs to the comment, and `order` is a name, as no query is open.
    EXPECT_EQ(colors,
              "'''=XmlDocumentationTag  =XmlDocumentationComment <a>=XmlDocumentationTag b=XmlDocumentationComment "
              "#If=PreprocessorKeyword Dim=Keyword order=Identifier $\"=String {=String e=Identifier }=String \"=String "
              "<f/>=VBXmlLiteral 1=Number ' g=Comment ");
}

TEST(VBLanguage, CorrectsTheCaseOfWordsOnly) {
    auto language = base::Make<VBSyntaxLanguage>();
    // `strict` is a name without `Option` in front of it, and what follows `REM` is a comment, so
    // both stay as typed.
    EXPECT_EQ(TypeInto(language, u"|", u"dim order as integer, strict : REM dim\n"),
              u"Dim order As Integer, strict : REM dim\n|");
    // The directive is replaced as a whole, so the two blanks in it become one.
    EXPECT_EQ(TypeInto(language, u"|", u"#end  region\n"), u"#End Region\n|");
    // Where a text has no end yet, its words look like code.
    EXPECT_EQ(TypeInto(language, u"Dim a = \"b\n|", u"dim c\n"), u"Dim a = \"b\ndim c\n|");
}

TEST(VBLanguage, ItsExampleIsValid) {
    auto language = base::Make<VBSyntaxLanguage>();
    auto document = base::Make<text::CodeDocument>();
    document->SetText(language->GetService<text::IExampleTextProvider>()->ExampleText());
    document->SetLanguage(language);
    auto errors = base::As<text::parsing::IParseErrorProvider>(document->ParseData());
    // Without a provider of errors the next line would have nothing to call.
    ASSERT_TRUE(errors);
    EXPECT_TRUE(errors->Errors().empty());
}

}  // namespace
}  // namespace veltramond::languages::vb
