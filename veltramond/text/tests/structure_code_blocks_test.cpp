/*
 * Checks how the smallest enclosing block is looked up in a syntax tree attached to a document.
 * BracketData scans a snapshot once and builds nested nodes from its parentheses; the finder then
 * reads that tree through the document's parse data. The tree keeps the offsets of the snapshot it
 * was built from, even after the document has been edited.
 */
#include "veltramond/text/parsing/code_block_finder.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/default_ast_node.h"
#include "veltramond/text/parsing/llparser/ll_parse_data.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

/// A tree of a range for each pair of brackets, the brackets included.
struct BracketData : base::Object, parsing::IParseData, parsing::ILLParseData, parsing::IParseErrorProvider {
    explicit BracketData(const base::Ref<TextSnapshot>& snapshot) : snapshot(snapshot), arena(snapshot->GetBufferReader()) {
        // The brackets still open, innermost last. The text must be balanced, since a closing
        // bracket reads the last entry without a check, and needs a single outermost pair, since
        // only the first becomes the root.
        std::vector<parsing::DefaultAstNode*> open;
        for (int32_t offset = 0; offset < snapshot->Length(); ++offset) {
            if ((*snapshot)[offset] == u'(') {
                auto& node = arena.MakeNode<parsing::DefaultAstNode>();
                node.SetStartOffset(offset);
                if (!open.empty()) open.back()->AddChild(node);
                if (!root) root = &node;
                open.push_back(&node);
            } else if ((*snapshot)[offset] == u')') {
                // End offsets are exclusive: in "(a(bc)(d)e)x" the nodes span 0 to 11, 2 to 6 and
                // 6 to 9.
                open.back()->SetEndOffset(offset + 1);
                open.pop_back();
            }
        }
        // Runs after the loop, once all children are attached.
        if (root) root->SetParentOfDescendants();
    }
    parsing::IAstNode* Ast() const override { return root; }
    const std::vector<parsing::ParseError>& Errors() const override { return errors; }
    base::Ref<TextSnapshot> Snapshot() const override { return snapshot; }

    base::Ref<TextSnapshot> snapshot;
    parsing::AstArena arena;
    parsing::IAstNode* root = nullptr;
    std::vector<parsing::ParseError> errors;
};

TEST(StructureCodeBlocks, FindsTheSmallestBlockThatHoldsTheWholeRange) {
    auto document = base::Make<CodeDocument>();
    document->SetText(u"(a(bc)(d)e)x");
    LLParseDataCodeBlockFinder finder;
    auto find = [&](int32_t start, int32_t end) {
        // Asks for the current snapshot on each call, so later calls see the edited text.
        return finder.FindContaining({document->CurrentSnapshot(), start, end}).TextRange();
    };
    EXPECT_TRUE(find(1, 1).IsDeleted()) << "without a tree";

    document->SetParseData(base::Make<BracketData>(document->CurrentSnapshot()));
    EXPECT_EQ(find(3, 4), TextRange(2, 6));
    EXPECT_EQ(find(2, 6), TextRange(0, 11)) << "a block does not hold itself";
    EXPECT_EQ(find(3, 8), TextRange(0, 11)) << "a block that ends inside the range does not hold it";
    EXPECT_TRUE(find(0, 11).IsDeleted());
    EXPECT_TRUE(find(11, 12).IsDeleted());

    document->InsertText(TextChangeTypes::Typing, 0, u"__");
    // The two inserted characters put "b" at 5. It is traced back to 3 in the parsed text, and the
    // answer uses the parsed offsets as well.
    EXPECT_EQ(find(5, 6), TextRange(2, 6)) << "in the text that was parsed";

    auto other = base::Make<CodeDocument>();
    other->SetText(u"(a)");
    other->SetParseData(document->ParseData());
    // The range 1 to 2 would fit into the tree by its numbers, so it is the document that must
    // rule it out.
    EXPECT_TRUE(finder.FindContaining({other->CurrentSnapshot(), 1, 2}).IsDeleted()) << "the tree of another document";

    LLParseDataCodeBlockFinder filtered([](const parsing::IAstNode& node) { return node.Length() > 5; });
    // The block from 2 to 6 is only four long and fails the filter, so the search goes on to the
    // outer one.
    EXPECT_EQ(filtered.FindContaining({document->CurrentSnapshot(), 5, 6}).TextRange(), TextRange(0, 11));
}

}  // namespace
}  // namespace veltramond::text
