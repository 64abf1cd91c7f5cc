#pragma once

#include "veltramond/base/arena.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/object.h"
#include "veltramond/text/model/ordering.h"
#include "veltramond/text/parsing/llparser/ast_construction.h"
#include "veltramond/text/parsing/llparser/symbol.h"
#include "veltramond/text/parsing/llparser/untyped_tree_construction_nodes.h"

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

namespace veltramond::text::parsing {

class GrammarData;

/// A grammar that breaks a rule. The message tells which one, and where.
class InvalidGrammarException : public base::Exception {
public:
    using Exception::Exception;
};

/// The grammar of a language, written in the constructor of a derived class: first the symbols, then a rule for each
/// non-terminal in the notation of grammar_notation.h. The first parser that uses it checks and compiles it; from then on it
/// is constant and serves any number of parses at once. It owns all its parts.
class Grammar : public base::Object, public IKeyedObject {
public:
    ~Grammar() override;

    const std::u16string& Key() const override { return key; }
    /// What a whole text is.
    NonTerminal* Root() const { return root; }
    void SetRoot(NonTerminal& value);

    /// Symbols that the root reaches, by key; null when there is none.
    NonTerminal* FindNonTerminal(std::u16string_view nonTerminalKey) const;
    Terminal* FindTerminal(std::u16string_view terminalKey) const;

    /// Checks the grammar and writes its program, unless that is done. A grammar that breaks a rule can be mended and
    /// compiled again.
    void Compile();
    bool IsCompiled() const { return compiledData != nullptr; }
    /// For grammars that are compiled.
    const GrammarData& CompiledData() const { return *compiledData; }
    void CheckNotCompiled() const;

    /// Makes a part of the grammar: `NonTerminal& value = Make<NonTerminal>(u"Value");`
    template <class T, class... Arguments>
    T& Make(Arguments&&... arguments) {
        if constexpr (std::is_constructible_v<T, Grammar&, Arguments...>) {
            return nodes.Make<T>(*this, std::forward<Arguments>(arguments)...);
        } else {
            return nodes.Make<T>(std::forward<Arguments>(arguments)...);
        }
    }

    /// Lets the parser try a symbol at any token.
    static bool CanAlwaysMatch(ParserState&) { return true; }

protected:
    explicit Grammar(std::u16string key);

    /// A choice among symbols that takes the node of the chosen one as its own: `statement = OneOf(loop, block, jump);`
    template <class... Symbols>
    EbnfTerm& OneOf(Symbols&... symbols) {
        auto& choice = Make<EbnfAlternation>();
        (choice.Append(Make<EbnfProduction>(symbols[u"node"], &AstFrom(u"node"))), ...);
        return choice;
    }

    // How productions build the syntax tree. A label names what a term of the production has matched.

    /// The labeled node.
    TreeConstructionNodeBase& AstFrom(std::u16string_view label) { return Make<LabeledTreeConstructionNode>(label); }
    /// One child of the labeled node.
    TreeConstructionNodeBase& AstChildFrom(std::u16string_view label, int32_t childIndex = 0) {
        return Make<LabeledChildTreeConstructionNode>(label, childIndex);
    }
    /// The children of the labeled node: what a repeated term has matched. With a level, those many generations further
    /// down.
    TreeConstructionNodeBase& AstChildrenFrom(std::u16string_view label, int32_t level = 0);

    /// A node of a class, to be filled.
    template <class TNode>
    AstConstruction<TNode> Ast() {
        static_assert(!std::is_abstract_v<TNode>);
        return {nodes, Make<TypedTreeConstructionNode>(AstNodeClass::Of<TNode>())};
    }
    /// The labeled node, to be filled further if it is of the class.
    template <class TNode>
    AstConstruction<TNode> AstFrom(std::u16string_view label) {
        return {nodes, Make<LabeledTypedTreeConstructionNode>(AstNodeClass::Of<TNode>(), label)};
    }
    /// A node of a class where the others build several nodes; a single one is taken as it is.
    template <class TNode, TreeConstructor... Nodes>
    AstConstruction<TNode> AstConditional(Nodes&&... childNodes) {
        static_assert(!std::is_abstract_v<TNode>);
        return {nodes, Make<ConditionalTypedTreeConstructionNode>(AstNodeClass::Of<TNode>(), ToPointers(childNodes...))};
    }
    /// The node of an operation whose rule is `operand + (operator + rule).Optional()`, grouped from the left. The condition
    /// tells whether two operations that follow one another have operators of one level.
    template <class TOperation, class TOperand>
    TreeConstructionNodeBase& AstLeftAssociativity(
        TreeConstructionNodeBase& childNode, TOperand* TOperation::*leftOperand, TOperand* TOperation::*rightOperand,
        std::type_identity_t<std::function<bool(const TOperation&, const TOperation&)>> condition = nullptr) {
        LeftAssociativityTypedTreeConstructionNode::Condition areOfOneLevel;
        if (condition) {
            areOfOneLevel = [condition = std::move(condition)](const IAstNode& left, const IAstNode& right) {
                return condition(static_cast<const TOperation&>(left), static_cast<const TOperation&>(right));
            };
        }
        using Field = AstNodeFieldOf<TOperation, TOperand*>;
        return Make<LeftAssociativityTypedTreeConstructionNode>(AstNodeClass::Of<TOperation>(), childNode,
                                                                std::make_unique<Field>(leftOperand),
                                                                std::make_unique<Field>(rightOperand), areOfOneLevel);
    }

    /// A node without a class that has a value and holds what the others build.
    template <TreeConstructor... Nodes>
    TreeConstructionNodeBase& Ast(std::u16string_view value, Nodes&&... childNodes) {
        return Make<ValueTreeConstructionNode>(value, ToPointers(childNodes...),
                                               ValueTreeConstructionNode::Condition::Always);
    }
    /// The same with the value of another node.
    template <TreeConstructor... Nodes>
    TreeConstructionNodeBase& AstValueOf(TreeConstructionNodeBase& valueOfNode, Nodes&&... childNodes) {
        return Make<ValueTreeConstructionNode>(valueOfNode, ToPointers(childNodes...),
                                               ValueTreeConstructionNode::Condition::Always);
    }
    /// Such a node where the others build several nodes; a single one is taken as it is.
    template <TreeConstructor... Nodes>
    TreeConstructionNodeBase& AstConditional(std::u16string_view value, Nodes&&... childNodes) {
        return Make<ValueTreeConstructionNode>(value, ToPointers(childNodes...),
                                               ValueTreeConstructionNode::Condition::SeveralNodes);
    }
    template <TreeConstructor... Nodes>
    TreeConstructionNodeBase& AstValueOfConditional(TreeConstructionNodeBase& valueOfNode, Nodes&&... childNodes) {
        return Make<ValueTreeConstructionNode>(valueOfNode, ToPointers(childNodes...),
                                               ValueTreeConstructionNode::Condition::SeveralNodes);
    }
    /// Such a node with the children of the labeled one, if that has any.
    TreeConstructionNodeBase& AstConditionalFrom(std::u16string_view value, std::u16string_view label) {
        return Make<ConditionalFromTreeConstructionNode>(value, label);
    }
    /// A node whose value is the number of nodes that the others build.
    template <TreeConstructor... Nodes>
    TreeConstructionNodeBase& AstCount(Nodes&&... childNodes) {
        return Make<CountTreeConstructionNode>(ToPointers(childNodes...));
    }

private:
    std::u16string key;
    base::Arena nodes;
    NonTerminal* root = nullptr;
    std::mutex compiling;
    std::unique_ptr<const GrammarData> compiledData;
};

}  // namespace veltramond::text::parsing
