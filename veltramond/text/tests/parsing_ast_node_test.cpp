/*
 * Tests syntax tree nodes made in an arena: their offsets, children, parents and printed forms.
 * Two node types, one derived from the other, declare their fields through a macro, and the base
 * class finds children by those fields. The tests link nodes by hand, set the parents where
 * needed, and then search or print the tree.
 */
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/ast_list.h"
#include "veltramond/text/parsing/default_ast_node.h"

#include <gtest/gtest.h>
#include <thread>

using namespace veltramond::text;
using namespace veltramond::text::parsing;

namespace {

struct Statement : AstNodeBase {
    AST_NODE(Statement, AstNodeBase, 7, label)
    Statement* label = nullptr;
};

// Children follow the order of the macro's list, with the inherited `label` in front. `count`
// holds no node and so never appears among them.
struct Loop final : Statement {
    AST_NODE(Loop, Statement, 8, head, count, body, tail)
    Statement* head = nullptr;
    int count = 0;
    AstList<Statement*> body;
    Statement* tail = nullptr;
};

class ParsingAstNode : public testing::Test {
protected:
    template <class T>
    T& Make(std::optional<int32_t> startOffset = {}, std::optional<int32_t> endOffset = {}) {
        T& node = arena.MakeNode<T>();
        node.SetStartOffset(startOffset);
        node.SetEndOffset(endOffset);
        return node;
    }

    AstArena arena{StringTextBufferReader(u"first second")};
};

}  // namespace

TEST_F(ParsingAstNode, ContainsWhatLiesBetweenItsOffsets) {
    auto& node = Make<Statement>(10, 20);
    EXPECT_TRUE(node.Contains(10) && node.Contains(19));
    EXPECT_FALSE(node.Contains(9) || node.Contains(20));
    // Without an end, a node reaches as far as one likes; without a start, it contains nothing.
    EXPECT_TRUE(Make<Statement>(10).Contains(1'000'000));
    EXPECT_FALSE(Make<Statement>({}, 20).Contains(5));
    EXPECT_EQ(Make<Statement>(20, 10).Length(), 0);
}

TEST_F(ParsingAstNode, ChildrenComeInTheOrderOfTheFields) {
    auto& loop = Make<Loop>();
    EXPECT_FALSE(loop.HasChildren());
    loop.label = &Make<Statement>();
    // The null entry keeps its place in the list, so the last statement is body[2], but it is left
    // out of the children.
    for (auto* statement : {&Make<Statement>(), static_cast<Statement*>(nullptr), &Make<Statement>()})
        loop.body.Add(arena, statement);
    loop.tail = &Make<Statement>();
    EXPECT_EQ(loop.Children(), (std::vector<IAstNode*>{loop.label, loop.body[0], loop.body[2], loop.tail}));
    EXPECT_EQ(loop.Id(), 8);
    EXPECT_EQ(Loop::FieldName(&Loop::body), u"body");
    EXPECT_EQ(Loop::FieldName(&Loop::label), u"label");
}

TEST_F(ParsingAstNode, FindsTheFirstChildAtAnOffset) {
    auto& loop = Make<Loop>(0, 100);
    // Leaves gaps: child 3 covers 30 to 37, and the offsets 38 and 39 belong to no child.
    for (int i = 0; i < 10; ++i) loop.body.Add(arena, &Make<Statement>(i * 10, i * 10 + 8));
    auto expectAllFound = [&] {
        for (int i = 0; i < 10; ++i) {
            EXPECT_EQ(loop.FindChildNode(i * 10), loop.body[size_t(i)]);
            EXPECT_EQ(loop.FindChildNode(i * 10 + 7), loop.body[size_t(i)]);
            EXPECT_EQ(loop.FindChildNode(i * 10 + 8), nullptr);
        }
    };
    expectAllFound();
    loop.SetParentOfDescendants();
    expectAllFound();

    // Children that overlap or lack an end are searched one by one.
    loop.body[2]->SetEndOffset(55);
    loop.body[4]->SetEndOffset({});
    loop.SetParentOfDescendants();
    // Child 2 now covers 20 to 54 and child 4 everything from 40 on. Both contain 52, and child 5
    // does too, but the first in order wins. At 95, child 4 comes before child 9.
    EXPECT_EQ(loop.FindChildNode(52), loop.body[2]);
    EXPECT_EQ(loop.FindChildNode(95), loop.body[4]);
}

TEST_F(ParsingAstNode, TheLaterParentCounts) {
    auto& root = Make<Loop>();
    auto& shared = Make<Statement>();
    root.head = &Make<Loop>();
    root.head->label = &shared;
    // `tail` comes after `head` in the order of the fields, so the root is the last to set itself
    // as the parent.
    root.tail = &shared;
    root.SetParentOfDescendants();
    EXPECT_EQ(shared.Parent(), &root);
    EXPECT_EQ(&shared.Root(), &root);
}

TEST_F(ParsingAstNode, TellsItselfInOneLine) {
    auto& leaf = Make<DefaultAstNode>();
    EXPECT_EQ(leaf.ToString(), u"");
    // One character more than is shown of a quoted value, hence the dots.
    leaf.SetValue(std::u16string(31, u'x'));
    leaf.SetStartOffset(5);
    EXPECT_EQ(leaf.ToString(), u"\"" + std::u16string(30, u'x') + u"...\" (5)");
    // With a child, the value stands as a name, without quotes, and its 31 characters are no
    // longer cut.
    leaf.AddChild(Make<Statement>());
    leaf.SetEndOffset(9);
    EXPECT_EQ(leaf.ToString(), std::u16string(31, u'x') + u"[1 child] (5-9)");
    leaf.SetValue(std::u16string(60, u'x') + u"\n");
    EXPECT_EQ(leaf.ToString(), std::u16string(60, u'x') + u"...[1 child] (5-9)");
}

TEST_F(ParsingAstNode, PrintsItsTree) {
    auto& root = Make<Loop>();
    root.body.Add(arena, &Make<Statement>());
    root.body.Add(arena, &Make<Loop>());
    auto& list = Make<DefaultAstNode>();
    auto& leaf = Make<DefaultAstNode>();
    leaf.SetValue(u"text");
    list.SetValue(u"List");
    list.AddChild(root);
    list.AddChild(leaf);
    // The argument is the indentation to start with, one tab here. Nodes without children get no
    // brackets, and only the leaf with a value is quoted.
    EXPECT_EQ(list.ToTreeString(1),
              u"\tList[\r\n\t\tLoop[\r\n\t\t\tStatement\r\n\t\t\tLoop\r\n\t\t]\r\n\t\t\"text\"\r\n\t]\r\n");
}

TEST_F(ParsingAstNode, ReadsTheTextOfTokensOnAnyThread) {
    // Six characters from offset 6 of the arena's text, "second". The other thread is the first to
    // read them and is joined before the next read.
    AstText text(arena, 6, 6);
    std::thread([&] { EXPECT_EQ(text.ToString(), u"second"); }).join();
    EXPECT_EQ(text.ToString(), u"second");
    EXPECT_EQ(arena.MakeText(u"own").ToString(), u"own");
    // A text that is empty still counts as present, unlike one that was never set.
    EXPECT_TRUE(arena.MakeText(u""));
    EXPECT_FALSE(AstText());
}
