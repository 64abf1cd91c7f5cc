/*
 * Writes small grammars, parses short texts with them and checks what the construction nodes make
 * of the labeled matches. Build supplies a common grammar with the labels first, list and leaf,
 * and leaves the construction of the root to the test. The first tests look at nodes without a
 * class through Show and the EBNF text; the later ones fill the fields of Leaf and Branch from
 * texts, nodes and constants, and read them back from the finished tree.
 */
#include "veltramond/text/tests/parsing_fixture.h"

#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace veltramond;
using namespace veltramond::text::parsing;
using namespace veltramond::text::parsing::sample;
using testing::ElementsAre;

namespace sample_nodes {

enum class Shade { a, b };
enum class Marks { None = 0, a = 1, b = 2, c = 4 };

struct Tagged : AstNodeBase {
    AST_NODE(Tagged, AstNodeBase, 0, tag)
    std::u16string_view tag;
    // Keeps Tagged abstract: a construction can fill such a node but not create one.
    virtual int32_t Weight() const = 0;
};

struct Leaf : Tagged {
    AST_NODE(Leaf, Tagged, 1, text, isMarked)
    std::u16string text;
    bool isMarked = false;
    int32_t Weight() const override { return 1; }
};

struct Branch final : Leaf {
    AST_NODE(Branch, Leaf, 2, number, shade, marks, name, leaf, leaves, names, numbers, tags)
    int32_t number = 10;
    Shade shade = Shade::a;
    // Stays in the result when marks are appended: 4 with a and b gives 7.
    Marks marks = Marks::c;
    std::optional<std::u16string> name;
    Leaf* leaf = nullptr;
    AstList<Leaf*> leaves;
    AstList<AstText> names;
    AstList<int32_t> numbers;
    AstList<std::u16string_view> tags;
};

}  // namespace sample_nodes

ENUMERATION(sample_nodes::Shade, u"Shade", {u"a", 0}, {u"b", 1})
FLAGS(sample_nodes::Marks, u"Marks", {u"None", 0}, {u"a", 1}, {u"b", 2}, {u"c", 4})

using namespace sample_nodes;

namespace {

using Construct = std::function<TreeConstructionNodeBase&(OpenGrammar&)>;

/// Parses `x:first ( a | b | 1 )*:list [ leaf:leaf ]`, where a leaf is a token in parentheses, and builds the tree as told.
base::Ref<LLParseData> Build(std::u16string text, const Construct& construct) {
    auto grammar = base::Make<OpenGrammar>();
    auto& g = *grammar;
    auto& root = g.Rule(u"Root");
    auto& token = g.Rule(u"Token");
    auto& leaf = g.Rule(u"Leaf");
    g.SetRoot(root);
    // In C++ + binds tighter than >, and > tighter than |, so each alternative carries its own
    // construction and needs no parentheses. A rule written as a | b > c would give the
    // construction to b alone.
    token = g.Token(u'a')[u"t"] > g.AstFrom(u"t") | g.Token(u'b')[u"t"] > g.AstFrom(u"t") |
            g.Token(u'1')[u"t"] > g.AstFrom(u"t");
    // The node gets the inner token's text, yet spans the brackets as well.
    leaf = g.Token(u'(') + token[u"t"] + g.Token(u')') > g.Ast<Leaf>().SetProperty(&Leaf::text, g.AstFrom(u"t"));
    // construct runs once, here, while the grammar is written and before anything is parsed; the
    // node it returns must outlive the call, as only a reference comes back.
    root = g.Token(u'x')[u"first"] + token.ZeroOrMore()[u"list"] + leaf[u"leaf"].Optional() > construct(g);
    auto data = Parse(base::Make<SampleParser>(grammar), std::move(text));
    EXPECT_EQ(ShowErrors(*data), "");
    return data;
}

}  // namespace

TEST(ParsingConstruction, BuildsNodesWithoutAClass) {
    using Node = TreeConstructionNodeBase;
    // Each row parses text and compares both the built tree and the EBNF of its construction.
    // Child indexes count from 0, so childof(list, 1) gives b for xab and nothing for xa. The
    // conditional V is left out when only first has a match: x stays x, but xa becomes V(x a).
    struct Case {
        const char16_t* text;
        const char* tree;
        const char16_t* ebnf;
        Construct construct;
    } cases[] = {
        {u"xab", "x", u"first", [](auto& g) -> Node& { return g.AstFrom(u"first"); }},
        {u"xab", "(a b)", u"list", [](auto& g) -> Node& { return g.AstFrom(u"list"); }},
        {u"xab", "b", u"childof(list, 1)", [](auto& g) -> Node& { return g.AstChildFrom(u"list", 1); }},
        {u"xa", "none", u"childof(list, 1)", [](auto& g) -> Node& { return g.AstChildFrom(u"list", 1); }},
        {u"xab(1)", "V(x a b Leaf)", u"V[first, childrenof(list), leaf]",
         [](auto& g) -> Node& { return g.Ast(u"V", g.AstFrom(u"first"), g.AstChildrenFrom(u"list"), g.AstFrom(u"leaf")); }},
        {u"xab", "x(a b)", u"valueof(first)[childrenof(list)]",
         [](auto& g) -> Node& { return g.AstValueOf(g.AstFrom(u"first"), g.AstChildrenFrom(u"list")); }},
        {u"xab", "3", u"count(first, childrenof(list))",
         [](auto& g) -> Node& { return g.AstCount(g.AstFrom(u"first"), g.AstChildrenFrom(u"list")); }},
        {u"x", "x", u"V[first, childrenof(list)]?",
         [](auto& g) -> Node& { return g.AstConditional(u"V", g.AstFrom(u"first"), g.AstChildrenFrom(u"list")); }},
        {u"xa", "V(x a)", u"V[first, childrenof(list)]?",
         [](auto& g) -> Node& { return g.AstConditional(u"V", g.AstFrom(u"first"), g.AstChildrenFrom(u"list")); }},
        {u"xa", "V(a)", u"V[childrenof(list)]?",
         [](auto& g) -> Node& { return g.AstConditional(u"V", g.AstChildrenFrom(u"list")); }},
        {u"x", "none", u"V[childrenof(list)]?", [](auto& g) -> Node& { return g.AstConditionalFrom(u"V", u"list"); }},
        {u"xa", "V(a)", u"V[childrenof(list)]?", [](auto& g) -> Node& { return g.AstConditionalFrom(u"V", u"list"); }},
    };
    for (const auto& each : cases) {
        std::u16string ebnf;
        auto data = Build(each.text, [&](OpenGrammar& g) -> Node& {
            auto& constructor = each.construct(g);
            ebnf = constructor.ToEbnfString();
            return constructor;
        });
        EXPECT_EQ(Show(data->Ast()), each.tree);
        EXPECT_EQ(ebnf, each.ebnf);
    }
}

TEST(ParsingConstruction, TakesNodesFromFurtherDown) {
    auto grammar = base::Make<OpenGrammar>();
    auto& g = *grammar;
    auto& root = g.Rule(u"Root");
    auto& group = g.Rule(u"Group");
    g.SetRoot(root);
    // The 1 goes one level below the list: the children are those of the groups, so (aa)()(a)
    // gives three a and the empty group adds nothing.
    root = group.ZeroOrMore()[u"groups"] > g.Ast(u"Root", g.AstChildrenFrom(u"groups", 1));
    group =
        g.Token(u'(') + g.Token(u'a').ZeroOrMore()[u"items"] + g.Token(u')') > g.Ast(u"Group", g.AstChildrenFrom(u"items"));
    EXPECT_EQ(Show(Parse(base::Make<SampleParser>(grammar), u"(aa)()(a)")->Ast()), "Root(a a a)");
}

TEST(ParsingConstruction, AProductionHoldsAllItMatchedUnlessToldOtherwise) {
    auto grammar = base::Make<OpenGrammar>();
    auto& g = *grammar;
    auto& root = g.Rule(u"Root");
    auto& choice = g.Rule(u"Choice");
    g.SetRoot(root);
    root = g.Token(u'a') + choice.ZeroOrMore() + g.Token(u'e').Optional();
    // nullptr belongs to the last alternative alone. A matched - therefore leaves no entry in the
    // list, while the missing e above leaves an empty place in the root.
    choice = g.Token(u'b') | g.Token(u'c') + g.Token(u'd') | g.Token(u'-') > nullptr;
    auto data = Parse(base::Make<SampleParser>(grammar), u"a b - c d");
    EXPECT_EQ(Show(data->Ast()), "Root(a (Choice(b) Choice(c d)) )");
}

TEST(ParsingConstruction, FillsFieldsFromTexts) {
    auto data = Build(u"x a 1 b (1)", [](auto& g) -> TreeConstructionNodeBase& {
        return g.template Ast<Branch>()
            .SetProperty(&Branch::text, g.AstFrom(u"first"), g.AstChildrenFrom(u"list"))
            .SetProperty(&Branch::number, g.AstChildrenFrom(u"list"))
            .AppendToProperty(&Branch::number, g.Ast(u" -3 "), g.Ast(u"2147483647"))
            .SetProperty(&Branch::shade, g.AstFrom(u"first"), g.Ast(u"b"), g.Ast(u"a"))
            .AppendToProperty(&Branch::marks, g.AstChildrenFrom(u"list"), g.Ast(u"A"), g.Ast(u"a, b"))
            .SetProperty(&Branch::isMarked, g.Ast(u"false"), g.Ast(u" TRUE"), g.Ast(u"maybe"))
            .SetProperty(&Branch::name, u"kept")
            .SetProperty(&Branch::name, g.AstChildFrom(u"list", 7))
            .SetProperty(&Branch::leaf, g.AstFrom(u"leaf"))
            .AddToCollectionProperty(&Branch::names, g.AstChildrenFrom(u"list"))
            .AddToCollectionProperty(&Branch::numbers, g.AstChildrenFrom(u"list"))
            .AddToCollectionProperty(&Branch::leaves, g.AstFrom(u"leaf"))
            .SetCollectionItemProperties(&Branch::leaves, &Leaf::isMarked, true)
            .SetCollectionItemProperties(&Branch::leaves, &Leaf::text, g.AstFrom(u"first"));
    });
    const auto* branch = base::As<Branch>(data->Ast());
    ASSERT_TRUE(branch);
    EXPECT_EQ(branch->text, u"xa1b");
    // The list has no child 7, so the second setting leaves the first in place.
    EXPECT_EQ(branch->name, u"kept");
    // Set to 1, the only number among a, 1 and b, then summed: 1 - 3 wraps around in unsigned
    // arithmetic and adding 2147483647 brings it to 2147483645. The field's initial 10 plays no
    // part.
    EXPECT_EQ(branch->number, int32_t(1u - 3u + 2147483647u));
    // x names no Shade and is passed over; b is taken and the a behind it changes nothing.
    EXPECT_EQ(branch->shade, Shade::b);
    EXPECT_EQ(branch->marks, Marks(7));
    EXPECT_TRUE(branch->isMarked);
    ASSERT_EQ(branch->names.size(), 3u);
    EXPECT_EQ(branch->names[1].ToString(), u"1");
    EXPECT_THAT(branch->numbers, ElementsAre(1));
    // The list holds the very node that leaf points to, so the item properties set through the
    // list show up in both.
    EXPECT_THAT(branch->leaves, ElementsAre(branch->leaf));
    EXPECT_TRUE(branch->leaf->isMarked);
    EXPECT_EQ(branch->leaf->text, u"x");
    // The opening bracket is at offset 8; taking text from x at offset 0 does not stretch the
    // leaf.
    EXPECT_EQ(branch->leaf->StartOffset(), 8) << "Only what is built grows with its parts.";
}

TEST(ParsingConstruction, KeepsEachNameOnce) {
    auto data = Build(u"x a b a", [](auto& g) -> TreeConstructionNodeBase& {
        return g.template Ast<Branch>()
            .SetProperty(&Branch::tag, u"b")
            .AddToCollectionProperty(&Branch::tags, g.AstChildrenFrom(u"list"));
    });
    const auto* branch = base::As<Branch>(data->Ast());
    ASSERT_THAT(branch->tags, ElementsAre(u"a", u"b", u"a"));
    // Compares addresses: equal names share one storage, whether both come from the parsed text
    // or, as with b below, one of them from a constant.
    EXPECT_EQ(branch->tags[0].data(), branch->tags[2].data());
    EXPECT_EQ(branch->tags[1].data(), branch->tag.data());
}

TEST(ParsingConstruction, RefusesNodesThatDoNotFitTheirField) {
    auto grammar = base::Make<OpenGrammar>();
    auto& g = *grammar;
    auto& root = g.Rule(u"Root");
    auto& leaf = g.Rule(u"Leaf");
    g.SetRoot(root);
    leaf = g.Token(u'a') > g.Ast<Leaf>();
    root = (g.Token(u'b').Optional() + leaf).ZeroOrMore()[u"list"] >
           g.Ast<Branch>().AddToCollectionProperty(&Branch::leaves, g.AstChildrenFrom(u"list"));
    auto parser = base::Make<SampleParser>(grammar);
    EXPECT_EQ(Show(Parse(parser, u"aa")->Ast()), "Branch(Leaf Leaf)") << "What is missing leaves no trace.";
    // The b is a plain node, not a Leaf, so adding it to leaves throws out of Parse.
    EXPECT_THROW(Parse(parser, u"aba"), base::InvalidCastException);
}

TEST(ParsingConstruction, DescribesFieldsInEbnf) {
    OpenGrammar g;
    TreeConstructionNodeBase& constructor = g.AstFrom<Branch>(u"first")
                                                .SetProperty(&Branch::text, g.AstFrom(u"a"), g.AstFrom(u"b"))
                                                .SetProperty(&Branch::shade, Shade::b)
                                                .AppendToProperty(&Branch::marks, g.AstFrom(u"a"))
                                                .AddToCollectionProperty(&Branch::leaves, g.AstFrom(u"a"))
                                                .SetCollectionItemProperties(&Branch::leaves, &Leaf::isMarked, true);
    EXPECT_EQ(constructor.ToEbnfString(),
              u"first.set(a, b => text).set(explicitvalue => shade).append(a => marks)"
              u".add(a => leaves).set(explicitvalue => leaves.isMarked)");
    // The conversion is called by name because calling ToEbnfString on the temporary does not
    // trigger an implicit one.
    EXPECT_EQ(g.AstConditional<Leaf>(g.AstFrom(u"a"), g.AstFrom(u"b")).operator TreeConstructionNodeBase&().ToEbnfString(),
              u"Leaf(a, b)?");
}

TEST(ParsingConstruction, FillsTheLabeledNodeFurtherIfItIsOfTheClass) {
    auto fill = [](const char16_t* label) {
        return [label](OpenGrammar& g) -> TreeConstructionNodeBase& {
            return g.AstFrom<Leaf>(label).SetProperty(&Leaf::isMarked, true);
        };
    };
    EXPECT_TRUE(base::As<Leaf>(Build(u"x(a)", fill(u"leaf"))->Ast())->isMarked);
    // Tagged cannot be created, so this works only on the node already labeled leaf; tag becomes x
    // and then xy.
    auto fillAbstract = [](OpenGrammar& g) -> TreeConstructionNodeBase& {
        return g.AstFrom<Tagged>(u"leaf")
            .SetProperty(&Tagged::tag, g.AstFrom(u"first"))
            .AppendToProperty(&Tagged::tag, g.Ast(u"y"));
    };
    EXPECT_EQ(base::As<Leaf>(Build(u"x(a)", fillAbstract)->Ast())->tag, u"xy");
    // The node labeled first is no Leaf, so the property is skipped and the node is passed on as
    // it is.
    EXPECT_EQ(Show(Build(u"x(a)", fill(u"first"))->Ast()), "x");
}

TEST(ParsingConstruction, LanguagesAddConstructionNodesOfTheirOwn) {
    /// Gives the node of its child the text of the last labeled match.
    class NameAfterLast final : public ParentTreeConstructionNodeBase {
    public:
        explicit NameAfterLast(TreeConstructionNodeBase& childNode) : ParentTreeConstructionNodeBase({&childNode}) {}
        IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override {
            // The child is built first; if it is not a Leaf, the cast gives null and null is
            // returned as the node.
            auto* node = base::As<Leaf>(ChildNodes().front()->CreateNode(matches));
            const auto* last = matches.FindLast(u"list");
            // last only decides whether the text is set. Match 1 adds nothing for xa(b), as the
            // expected text is the node name alone.
            if (node && last) node->text = matches[1].Value().value_or(u"") + matches.Make<Leaf>().NodeName.data();
            return node;
        }
    };
    auto data = Build(u"xa(b)",
                      [](OpenGrammar& g) -> TreeConstructionNodeBase& { return g.Make<NameAfterLast>(g.AstFrom(u"leaf")); });
    EXPECT_EQ(base::As<Leaf>(data->Ast())->text, u"Leaf");
}
