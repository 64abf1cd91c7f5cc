/*
 * Checks the ids of the node classes, the order of children, the test for a VB module and the text
 * of documentation comments. Nodes are made in an arena and filled by hand, without a parser.
 */
#include "veltramond/languages/dotnet/syntax/compilation_unit.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"
#include "veltramond/languages/dotnet/syntax/queries.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/ast_arena.h"

#include <gtest/gtest.h>

namespace veltramond::languages::dotnet {
namespace {

using Nodes = std::vector<IAstNode*>;

class DotNetSyntaxTree : public testing::Test {
protected:
    template <class T>
    T& Make() {
        return arena.MakeNode<T>();
    }
    SimpleName& Name(std::u16string_view text) { return SimpleName::Make(arena, text); }

    template <class TNode>
    void ExpectOwnId() {
        // An abstract class cannot be made, and `if constexpr` keeps Make from being compiled for
        // one.
        if constexpr (!std::is_abstract_v<TNode>) {
            // Catches an id copied from another class in AST_NODE: the key of the id has to be the
            // name of the class.
            EXPECT_EQ(DotNetAstNodeId().GetKey(Make<TNode>().Id()), TNode::NodeName);
        }
    }

    AstArena arena;
};

TEST_F(DotNetSyntaxTree, EachNodeHasTheIdOfItsOwnClass) {
// DOTNET_AST_NODES applies the macro to each class it lists, so a class added there is tested
// without a change here.
#define EXPECT_OWN_ID(Class) ExpectOwnId<Class>();
    DOTNET_AST_NODES(EXPECT_OWN_ID)
}

TEST_F(DotNetSyntaxTree, ChildrenOfDeclarationsComeInOneOrder) {
    // The fields are filled in another order than the one expected below, so the order of
    // assignment cannot explain the result.
    auto& type = Make<ClassDeclaration>();
    type.body = &Make<ClassBody>();
    type.baseTypes.Add(arena, &QualifiedName::Make(arena, u"Shape"));
    type.parameters.Add(arena, &Make<ParameterDeclaration>());
    type.typeParameters.Add(arena, &Make<TypeParameter>());
    type.attributeSections.Add(arena, &Make<AttributeSection>());
    type.documentationComment = &Make<DocumentationComment>();
    type.name = &Name(u"Circle");
    EXPECT_EQ(type.Children(), (Nodes{type.name, type.documentationComment, type.attributeSections[0],
                                      type.typeParameters[0], type.parameters[0], type.baseTypes[0], type.body}));

    auto& method = Make<MethodDeclaration>();
    method.body = &Make<MethodBody>();
    method.name = &Name(u"Draw");
    method.returnType = &Make<ReturnTypeDeclaration>();
    method.attributeSections.Add(arena, &Make<AttributeSection>());
    method.documentationComment = &Make<DocumentationComment>();
    EXPECT_EQ(method.Children(), (Nodes{method.documentationComment, method.attributeSections[0], method.returnType,
                                        method.name, method.body}));
}

TEST_F(DotNetSyntaxTree, AModuleIsAFinalClassWhoseFirstAttributeSaysSo) {
    struct Case {
        Modifiers modifiers;
        std::vector<std::u16string_view> attributes;
        bool isStandardModule;
    };
    const std::u16string_view mark = u"Microsoft.VisualBasic.CompilerServices.StandardModuleAttribute";
    // In turn: an attribute with an empty type name is passed over, a class that is not Final
    // fails, another attribute in front decides against it, and no attributes mean no module.
    for (const Case& c : {Case{Modifiers::Final | Modifiers::Public, {u"", mark}, true},
                          {Modifiers::Public, {mark}, false},
                          {Modifiers::Final, {u"System.Obsolete", mark}, false},
                          {Modifiers::Final, {}, false}}) {
        auto& type = Make<ClassDeclaration>();
        type.modifiers = c.modifiers;
        for (auto name : c.attributes) {
            auto& section = Make<AttributeSection>();
            section.attributes.Add(arena, &Make<Attribute>());
            section.attributes[0]->type = &QualifiedName::Make(arena, name);
            type.attributeSections.Add(arena, &section);
        }
        EXPECT_EQ(type.IsStandardModule(), c.isStandardModule);
    }
}

TEST(DotNetDocumentationComment, HasTheTextBehindItsDelimiters) {
    struct Case {
        std::u16string_view source, text;
    };
    // In the first case the indent goes, `// no` and the blank line are dropped, and the bare
    // `///` at the end still gives an empty line.
    for (auto [source, text] :
         {Case{u"/// <a>\n    ///b\n    // no\n\n\t///", u" <a>\nb\n\n"}, {u"''' x\n' no\n'''y", u" x\ny\n"}}) {
        // Text() reads the source by offsets, so the arena needs a reader over it and the comment
        // a range that covers all of it.
        AstArena arena{text::StringTextBufferReader(std::u16string(source))};
        auto& comment = arena.MakeNode<DocumentationComment>();
        comment.SetStartOffset(0);
        comment.SetEndOffset(int32_t(source.size()));
        EXPECT_EQ(comment.Text(), text);
    }
}

}  // namespace
}  // namespace veltramond::languages::dotnet
