/*
 * Checks the XML services that work on a document and a caret: context, colors, tips, folding,
 * growing selections, symbols and line comments. Text takes a string with a | as the caret,
 * removes the sign and parses the rest, and a test then asks the language for the service it
 * needs. The context tests share one table of cases, which is run once on a fresh tree and once on
 * trees that have fallen behind the text.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/navigable_symbol.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/web/xml/classification_types.h"
#include "veltramond/languages/web/xml/xml_context.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/languages/web/xml/xml_parser.h"
#include "veltramond/languages/web/xml/xml_tip_markup.h"
#include "veltramond/text/model/example_text_provider.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/model/text_position_range_collection.h"
#include "veltramond/text/parsing/code_block_finder.h"

#include <gtest/gtest.h>

namespace veltramond::languages::xml {
namespace {

/// A document with a caret at |.
struct Text {
    // The string must contain a |. Without one the position would be that of "not found", and
    // erase would throw std::out_of_range.
    explicit Text(std::u16string text) {
        caret = static_cast<int32_t>(text.find(u'|'));
        text.erase(static_cast<size_t>(caret), 1);
        document->SetText(text);
        document->SetLanguage(base::Make<XmlSyntaxLanguage>());
    }
    template <class T>
    base::Ref<T> Service() const {
        return document->Language()->GetService<T>();
    }
    std::string TextOf(const text::TextSnapshotRange& range) const {
        // A deleted range is written as -, so that it differs from an empty one, which gives ''.
        return range.IsDeleted() ? "-" : base::ToUtf8(range.GetText(text::LineTerminator::Newline));
    }
    /// "type 'what is replaced' ancestors > element @attribute"
    std::string Describe() const {
        // The context is built from the text and caret of this moment, so a test may change both
        // before it calls this.
        auto context = *XmlContextFactory::CreateContext({document->CurrentSnapshot(), caret});
        std::string text = std::to_string(static_cast<int>(context.type)) + " '" + TextOf(context.initializationRange) + "'";
        for (const auto& element : context.elementHierarchy) text += " " + base::ToUtf8(element.name.text);
        if (context.targetElement) text += " > " + base::ToUtf8(context.targetElement->name.text);
        if (context.targetAttribute) text += " @" + base::ToUtf8(context.targetAttribute->name.text);
        return text;
    }

    base::Ref<editor::EditorDocument> document = base::Make<editor::EditorDocument>();
    int32_t caret;
};

// The quoted part reaches to both sides of the caret: in <b|c it is all of bc. In a value of
// several lines it is only the line with the caret, here e. Comments and CDATA sections have no
// such part. In the last case b is never finished with >, so it doesn't count as an ancestor of c.
constexpr struct {
    std::u16string_view text;
    std::string_view context;
} Contexts[] = {
    {u"|", "1 ''"},
    {u"<a><b/><c></c>d|d</a>", "1 'dd' a"},
    {u"<a><|</a>", "2 '' a"},
    {u"<a><b c='d'>e</|</a>", "7 '' a b"},
    {u"<a><b|c d='e'/></a>", "2 'bc' a > bc"},
    {u"<a><b c|d='e' f='g'/></a>", "4 'cd' a > b @cd"},
    {u"<a><b c='d|' f='g'/></a>", "5 'd' a > b @c"},
    {u"<a><b c='|'/></a>", "5 '' a > b @c"},
    {u"<a><b c='d\ne|\nf'/></a>", "5 'e' a > b @c"},
    {u"<a><b c='d' |/></a>", "4 '' a > b"},
    {u"<a><b c='d'|/></a>", "6 '' a > b"},
    {u"<a |", "4 '' > a"},
    {u"<a><b></b|></a>", "7 'b' a b"},
    {u"<a><!-- | --></a>", "0 '-' a"},
    {u"<a><![CDATA[|]]></a>", "0 '-' a"},
    {u"<a>\n<b\n<c>|</c></a>", "1 '' a c"},
};

TEST(XmlColors, GoIntoAnyRegistry) {
    auto registry = base::Make<editor::HighlightingStyleRegistry>();
    XmlClassificationTypes types(*registry);
    EXPECT_EQ(registry->GetClassificationType(u"XmlName"), types.name);
    EXPECT_EQ(registry->GetHighlightingStyle(*types.name)->Foreground(), platform::Color::FromArgb(0xFF800000));
    // A second set made from the same registry must find the types that are there, not add new
    // ones.
    EXPECT_EQ(XmlClassificationTypes(*registry).cDataSection, types.cDataSection);
}

TEST(XmlContext, KnowsWhatIsTyped) {
    for (const auto& each : Contexts)
        EXPECT_EQ(Text(std::u16string(each.text)).Describe(), each.context) << base::ToUtf8(each.text);
}

/// The tree is that of an older text then.
TEST(XmlContext, FollowsEditsThatWereNotParsed) {
    for (const auto& each : Contexts) {
        // Each text is cut at each position. The first part is parsed, the rest is inserted
        // without parsing, and the answer must not depend on where the cut was.
        for (size_t length = 0; length <= each.text.size(); ++length) {
            Text text(u"|");
            std::u16string all(each.text);
            all.erase(all.find(u'|'), 1);
            length = std::min(length, all.size());
            text.document->SetText(std::u16string_view(all).substr(0, length));
            // This must come after the first part was set, or there would be no tree for it, and
            // before the insertion, or the tree would be up to date.
            text.document->SetIsParsingEnabled(false);
            text.document->InsertText(text::TextChangeTypes::Typing, static_cast<int32_t>(length),
                                      std::u16string_view(all).substr(length));
            // The caret still belongs to the empty text this started with.
            text.caret = static_cast<int32_t>(each.text.find(u'|'));
            EXPECT_EQ(text.Describe(), each.context) << base::ToUtf8(each.text) << " from " << length;
            // The table's text is one longer than the document because of its |, so the loop ends
            // here, after the round in which nothing is left to insert.
            if (length == all.size()) break;
        }
    }
}

TEST(XmlContext, ResolvesNamespaces) {
    Text text(u"<a xmlns='u:a' xmlns:p='u:p'><p:b c='1' p:d|='2'/></a>");
    auto context = *XmlContextFactory::CreateContext({text.document->CurrentSnapshot(), text.caret});
    EXPECT_EQ(context.elementHierarchy[0].name.namespaceUri, u"u:a");
    EXPECT_EQ(context.targetElement->name.namespaceUri, u"u:p");
    EXPECT_EQ(context.targetElement->name.LocalName(), u"b");
    // A default namespace holds for elements but not for attributes without a prefix, so c has
    // none, while p:d has that of its prefix.
    EXPECT_EQ(context.targetElement->attributes[0].name.namespaceUri, u"");
    EXPECT_EQ(context.targetAttribute->name.namespaceUri, u"u:p");
}

TEST(XmlTips, TellWhereANameBelongs) {
    struct {
        std::u16string_view text;
        std::string_view tip;
    } cases[] = {
        {u"<a xmlns='u:a'><b c|='1'/></a>", "Attribute c\nNamespace u:a\n\nOf element b"},
        {u"<a xmlns:p='u:p'><p:b p:c|='1'/></a>", "Attribute c\nNamespace p (u:p)\n\nOf element p:b"},
        {u"<a><b><c|/></b></a>", "Element c\n\nInside\n\u00A0\u00A0\u00A0a / b"},
    };
    for (const auto& each : cases) {
        Text text{std::u16string(each.text)};
        auto context = *XmlContextFactory::CreateContext({text.document->CurrentSnapshot(), text.caret});
        XmlTipMarkup writer(editor::AmbientHighlightingStyleRegistry::Instance(), {u"Hack"});
        auto markup = writer.Describe(context, nullptr);
        EXPECT_TRUE(markup.starts_with(u"<span style=\"font-family: Hack;\">"));
        // The markup is reduced to plain text, so only the words and line breaks count here, not
        // the styling.
        EXPECT_EQ(base::ToUtf8(editor::HtmlContentProvider::GetPlainText(markup)), each.tip) << base::ToUtf8(markup);
    }
}

TEST(XmlLanguage, HasAnExample) {
    Text text(u"|");
    text.document->SetText(text.Service<text::IExampleTextProvider>()->ExampleText());
    // The length is fixed here, so a change to the example needs a new number.
    EXPECT_EQ(text.Service<text::IExampleTextProvider>()->ExampleText().size(), 312u);
    EXPECT_TRUE(base::As<XmlParseData>(text.document->ParseData())->Errors().empty());
}

TEST(XmlFolding, ElementsWithOthersInThem) {
    Text text(u"<a b='1'\n c='2'>\n<d>\n<e/>\n</d><f>\n</f></a>|");
    const auto& root = text.document->OutliningManager()->RootNode();
    ASSERT_EQ(root.Count(), 1);
    // What is left of a folded element begins behind its name and ends with the first line.
    EXPECT_EQ(root[0]->Definition().GetCollapsedContent(*root[0]), u" b='1'...");
    // Both d and f take several lines, but only d has an element inside, so f gets no node.
    ASSERT_EQ(root[0]->Count(), 1);
    // The range runs from the > of the start tag to just before the > of the end tag, so a folded
    // d still begins with <d and ends with >.
    EXPECT_EQ(text.TextOf((*root[0])[0]->SnapshotRange()), ">\n<e/>\n</d");
}

TEST(XmlCodeBlocks, SelectionsGrow) {
    Text text(u"<a><b|b c='1' d='2'>e</bb></a>");
    auto finder = text.Service<text::ICodeBlockFinder>();
    // The search starts with an empty range at the caret. Each block found is the start of the
    // next search, so each must be larger than the last, until a deleted range ends the loop.
    text::TextSnapshotRange range(text.document->CurrentSnapshot(), text.caret);
    std::string grown;
    while (!(range = finder->FindContaining(range)).IsDeleted()) grown += text.TextOf(range) + "\n";
    EXPECT_EQ(grown, "bb\n<bb c='1' d='2'>e</bb>\n<a><bb c='1' d='2'>e</bb></a>\n");
}

TEST(XmlSymbols, ElementsAroundTheCaret) {
    Text text(u"<a><b><c/></b><d e='1'>i|i<f><g/></f></d><h/></a>");
    auto provider = text.Service<editor::INavigableSymbolProvider>();
    text::TextSnapshotOffset caret(text.document->CurrentSnapshot(), text.caret);
    auto write = [&](const editor::NavigableSymbolSet& set) {
        std::string names;
        for (const auto& symbol : set.symbols)
            names += std::to_string(symbol->HierarchyLevel()) + base::ToUtf8(symbol->GetText().value_or(u"?")) + " ";
        return names;
    };
    const auto& selector = editor::NavigableRequestContexts::NavigableSymbolSelector;
    auto elements = provider->GetSymbols(selector, caret, nullptr);
    // Around the caret in d these are its ancestor a, the children of a, and the child f of d.
    // Neither c nor g appears, as their parents are not on the way to the caret. The number is the
    // depth.
    EXPECT_EQ(write(elements), "0a 1b 1d 2f 1h ");
    // The third symbol is d. Asked for it alone, the provider counts from zero again and lists its
    // attribute e.
    EXPECT_EQ(write(provider->GetSymbols(selector, caret, elements.symbols[2])), "0d 1e ");
}

TEST(XmlLineCommenter, CommentsTheLineAndFindsItAgain) {
    Text text(u"<a>\n  <b|/>\n</a>");
    auto commenter = text.Service<text::ILineCommenter>();
    // An empty selection, so just a caret, with line and character counted from zero.
    auto selection = [&](int32_t line, int32_t character) {
        return text::TextPositionRange::CreateCollection({{line, character}, {line, character}}, false);
    };
    // The signs go behind the indentation, so the two spaces stay in front.
    commenter->Comment(text.document->CurrentSnapshot(), *selection(1, 4), {});
    EXPECT_EQ(text.document->CurrentSnapshot()->GetText(text::LineTerminator::Newline), u"<a>\n  <!--<b/>-->\n</a>");
    // The edit made a new snapshot, so it is fetched again. Character 8 lies between the signs,
    // and the whole comment around it must be found from there.
    commenter->Uncomment(text.document->CurrentSnapshot(), *selection(1, 8), {});
    EXPECT_EQ(text.document->CurrentSnapshot()->GetText(text::LineTerminator::Newline), u"<a>\n  <b/>\n</a>");
    commenter->Comment(text.document->CurrentSnapshot(), *selection(5, 2), {});  // a caret below the text
    EXPECT_EQ(text.document->CurrentSnapshot()->GetText(text::LineTerminator::Newline), u"<a>\n  <b/>\n</a><!---->");
}

}  // namespace
}  // namespace veltramond::languages::xml
