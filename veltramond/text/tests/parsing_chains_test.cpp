/*
 * Parses sums and compares the printed tree and error text, then walks the nodes to check their
 * spans and parent links. Chains such as a-b-c become operations nested on the left, so the walks
 * go down through the first child or the left operand. The last two tests do the same with 100,000
 * terms and brackets.
 */
#include "veltramond/text/tests/parsing_sums.h"

#include <gtest/gtest.h>

using namespace veltramond;
using namespace veltramond::text::parsing;
using namespace veltramond::text::parsing::sample;

namespace {

base::Ref<LLParseData> ParseSum(std::u16string text) {
    // Made on the first call and used for the later ones, so a parse must leave nothing behind in
    // the parser.
    static const auto parser = base::Make<SampleParser>(base::Make<SumGrammar>());
    return Parse(parser, std::move(text));
}

constexpr int Many = 100'000;

}  // namespace

TEST(ParsingChains, OperationsGroupFromTheLeft) {
    struct Case {
        const char16_t* text;
        const char* tree;
        const char* errors = "";
    } cases[] = {
        {u"a", "a"},
        {u"a-b", "-(a b)"},
        {u"a-b-c-d", "-(-(-(a b) c) d)"},
        {u"a-b*c*d-1", "-(-(a *(*(b c) d)) 1)"},
        {u"a*b+c*d", "+(*(a b) *(c d))"},
        {u"a-(b-c-d)-1", "-(-(a Parentheses(-(-(b c) d))) 1)"},
        {u"a-b-", "-(a b)", "Expression expected (1,5)"},
        {u"a-(b-c", "-(a Parentheses(-(b c)))", ") expected (1,7)"},
    };
    for (const auto& each : cases) {
        auto data = ParseSum(each.text);
        EXPECT_EQ(Show(data->Ast()), each.tree);
        EXPECT_EQ(ShowErrors(*data), each.errors);
    }
}

TEST(ParsingChains, CallbacksMayLookAtThePartThatIsDone) {
    auto look = [](ParserState& state) {
        auto matches = state.AstNodeBuilder().Matches();
        EXPECT_TRUE(matches[matches.size() - 1].Node().StartOffset());
    };
    auto parser = base::Make<SampleParser>(base::Make<SumGrammar>(look));
    auto data = Parse(parser, u"a-b-c*d*1-a-b");
    EXPECT_EQ(Show(data->Ast()), "-(-(-(-(a b) *(*(c d) 1)) a) b)");
    // Going down the left edge, the start stays 0 while the ends shrink: 13, 11, 9 and 3 for this
    // text.
    for (const auto* node = data->Ast(); node->HasChildren(); node = node->Children().front()) {
        EXPECT_EQ(node->StartOffset(), 0);
        EXPECT_EQ(node->EndOffset(), node->Children().back()->EndOffset());
    }
}

TEST(ParsingChains, OperationsCoverTheirOperands) {
    auto data = ParseSum(u"a - b - c");
    const auto* outer = base::As<Operation>(data->Ast());
    EXPECT_EQ(outer->ToString(), u"-[2 children] (0-9)");
    EXPECT_EQ(outer->left->ToString(), u"-[2 children] (0-5)");
    EXPECT_EQ(outer->left->Parent(), outer);
}

TEST(ParsingChains, ManyTermsBuildOneChain) {
    std::u16string text = u"1";
    for (int i = 1; i < Many; ++i) text += i % 2 ? u"-a" : u"+b";
    auto data = ParseSum(text);
    EXPECT_TRUE(data->Errors().empty());
    int operations = 0;
    const Expression* expression = base::As<Expression>(data->Ast());
    for (; const auto* operation = dynamic_cast<const Operation*>(expression); expression = operation->left) ++operations;
    EXPECT_EQ(operations, Many - 1);
    // The loop stops at the leading 1, which covers offsets 0 to 1.
    EXPECT_EQ(expression->EndOffset(), 1);
}

TEST(ParsingChains, BracketsNestAsDeepAsTheyLike) {
    auto data = ParseSum(std::u16string(Many, u'(') + u"a" + std::u16string(Many, u')'));
    EXPECT_TRUE(data->Errors().empty());
    // The a stands right behind the opening brackets, so its offset equals Many.
    auto* innermost = data->Ast()->FindDescendantNode(Many);
    EXPECT_EQ(innermost->Value(), u"a");
    EXPECT_EQ(&innermost->Root(), data->Ast());

    auto broken = ParseSum(std::u16string(Many, u'('));
    // One error at the end of the text stands for all that is missing, at column Many + 1 as
    // columns count from 1.
    EXPECT_EQ(ShowErrors(*broken), "Expression expected (1,100001)");
    EXPECT_EQ(broken->Ast()->EndOffset(), Many);
}
