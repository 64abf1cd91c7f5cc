/*
 * Tries the C# language as a whole on a real document: one test follows the text through the
 * tagger to its colours, the other through the parser to its errors. Both give the document a
 * language and a text, and then look only at what comes out.
 */
#include "veltramond/languages/dotnet/csharp/csharp_language.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/token_tagger.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"
#include "veltramond/text/parsing/parse_data.h"

#include <gtest/gtest.h>

namespace veltramond::languages::csharp {
namespace {

TEST(CSharpLanguage, ColorsCode) {
    auto document = base::Make<text::CodeDocument>();
    document->SetLanguage(base::Make<CSharpSyntaxLanguage>());
    document->SetText(u"/// <a>b\n#if C\nvar d = $\"{e}\" + @\"f\" + 1; // g");
    auto tagger = base::Make<CSharpTokenTagger>(document, dotnet::DotNetClassificationTypes());
    std::string colors;
    auto collect = [&](const text::TagSnapshotRange<text::IClassificationTag>& range) {
        // One string of text and key pairs checks order, extent and colour at once. What gets no
        // tag is missing from it, such as the operators and the `C` behind `#if`.
        colors += base::ToUtf8(range.snapshotRange.GetText(text::LineTerminator::Newline)) + "=" +
                  base::ToUtf8(range.tag->ClassificationType()->Key()) + " ";
        return true;
    };
    text::NormalizedTextSnapshotRangeCollection all(document->CurrentSnapshot()->SnapshotRange());
    tagger->GetTags({all}, text::TagSink<text::IClassificationTag>(collect));
    EXPECT_EQ(colors,
              "///=XmlDocumentationTag  =XmlDocumentationComment <a>=XmlDocumentationTag b=XmlDocumentationComment "
              "#if=PreprocessorKeyword var=Keyword d=Identifier $\"=String {=String e=Identifier }=String \"=String "
              "@\"f\"=CSharpVerbatimString 1=Number // g=Comment ");
}

TEST(CSharpLanguage, ItsExampleIsValid) {
    auto language = base::Make<CSharpSyntaxLanguage>();
    auto document = base::Make<text::CodeDocument>();
    document->SetText(language->GetService<text::IExampleTextProvider>()->ExampleText());
    document->SetLanguage(language);
    auto errors = base::As<text::parsing::IParseErrorProvider>(document->ParseData());
    // Stops the test here if the parse data offers no errors, as the next line would use a null
    // pointer.
    ASSERT_TRUE(errors);
    EXPECT_TRUE(errors->Errors().empty());
}

}  // namespace
}  // namespace veltramond::languages::csharp
