/*
 * Loads Python text into an editor document and checks what the language's services make of it:
 * regions that fold, symbols to navigate to, selections that grow, and the example text. Text sets
 * up the document, and the tests then ask it or its language for a service and read the ranges
 * back as strings, without any waiting of their own.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/popups/navigable_symbol.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/parsing/code_block_finder.h"

#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

// Two tests count and quote parts of this, so a change here moves both. The method inside "if" and
// the comment at the end are there for what they must not add.
constexpr std::u16string_view Code =
    u"def outer(a, *b, **c):\n"
    u"    def inner(): pass\n"
    u"    return [\n"
    u"        1]\n"
    u"\n"
    u"class _A:\n"
    u"    def __init__(self):\n"
    u"        a\n"
    u"    if a:\n"
    u"        def b(self, c=1):\n"
    u"            d\n"
    u"\n"
    u"# e\n";

struct Text {
    // The document is made by its initializer below, before this body runs.
    explicit Text(std::u16string_view text) {
        document->SetText(text);
        document->SetLanguage(base::Make<PythonSyntaxLanguage>());
    }
    // The fixed line terminator lets the expected strings use "\n" throughout.
    std::string TextOf(const text::TextSnapshotRange& range) const {
        return base::ToUtf8(range.GetText(text::LineTerminator::Newline));
    }
    base::Ref<editor::EditorDocument> document = base::Make<editor::EditorDocument>();
};

TEST(PythonOutlining, BodiesFold) {
    Text text(Code);
    const auto& root = text.document->OutliningManager()->RootNode();
    // The children are indexed next, so a wrong count has to stop the test. The comment at the end
    // makes no region.
    ASSERT_EQ(root.Count(), 2);
    EXPECT_EQ(text.TextOf(root[0]->SnapshotRange()), "\n    def inner(): pass\n    return [\n        1]");
    // These are the bodies of "__init__" and "b". The "if" around "b" adds no level between them
    // and the class.
    ASSERT_EQ(root[1]->Count(), 2);
    EXPECT_EQ(text.TextOf((*root[1])[1]->SnapshotRange()), "\n            d");
}

TEST(PythonSymbols, AreDeclarationsWithThoseInThem) {
    Text text(Code);
    auto provider = text.document->Language()->GetService<editor::INavigableSymbolProvider>();
    text::TextSnapshotOffset start(text.document->CurrentSnapshot(), 0);
    std::string names;
    auto set = provider->GetSymbols(editor::NavigableRequestContexts::NavigableSymbolSelector, start, nullptr);
    for (const auto& symbol : set.symbols)
        names += std::to_string(symbol->HierarchyLevel()) + base::ToUtf8(symbol->GetText().value_or(u"?")) + "; ";
    // Two levels come in one flat list, in source order. "b" is missing because it stands in an
    // "if".
    EXPECT_EQ(names, "1outer(a, *b, **c); 2inner(); 1_A; 2__init__(self); ");
    EXPECT_TRUE(text.TextOf(set.symbols[1]->SnapshotRange()) == "def inner(): pass");
    // "inner" was part of the first answer, so asking for what is below "outer" gives nothing
    // more.
    EXPECT_TRUE(provider->GetSymbols(editor::NavigableRequestContexts::NavigableSymbolSelector, start, set.symbols[0])
                    .symbols.empty());
}

TEST(PythonCodeBlocks, SelectionsGrow) {
    Text text(u"if a:\n  b = c + d.e(f) + g\n");
    auto finder = text.document->Language()->GetService<text::ICodeBlockFinder>();
    // Offset 16 is in front of "d": the first line takes 6 characters and "  b = c + " another 10.
    text::TextSnapshotRange range(text.document->CurrentSnapshot(), 16, 16);
    std::string grown;
    while (!(range = finder->FindContaining(range)).IsDeleted()) grown += text.TextOf(range) + "|";
    // Each answer is the next question, until a deleted range ends the loop. The block starts
    // behind the colon, hence the line break in front of it.
    EXPECT_EQ(grown, "d|d.e(f)|c + d.e(f) + g|b = c + d.e(f) + g|\n  b = c + d.e(f) + g|if a:\n  b = c + d.e(f) + g|");
}

TEST(PythonExample, HasNoMistakes) {
    auto example = base::Make<PythonSyntaxLanguage>()->GetService<text::IExampleTextProvider>()->ExampleText();
    Text text(example);
    auto data = base::As<text::parsing::IParseErrorProvider>(text.document->ParseData());
    // Without this, parse data that reports no errors at all could not be told from a clean parse.
    ASSERT_TRUE(data);
    EXPECT_TRUE(data->Errors().empty());
    EXPECT_EQ(text.document->OutliningManager()->RootNode().Count(), 1);
}

}  // namespace
}  // namespace veltramond::languages::python
