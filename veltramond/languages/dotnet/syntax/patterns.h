#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"

namespace veltramond::languages::dotnet {

// Where the value goes

struct DiscardDesignation final : Designation {
    AST_NODE(DiscardDesignation, Designation, DotNetAstNodeId::DiscardDesignation)
};

struct SingleVariableDesignation final : Designation {
    AST_NODE(SingleVariableDesignation, Designation, DotNetAstNodeId::SingleVariableDesignation, name)
    SimpleName* name = nullptr;
};

// Patterns

struct ConstantPattern final : Pattern {
    AST_NODE(ConstantPattern, Pattern, DotNetAstNodeId::ConstantPattern, expression)
    /// What the value is equal to, or of a comparison, what it is compared with.
    Expression* expression = nullptr;
};

struct DeclarationPattern final : Pattern {
    AST_NODE(DeclarationPattern, Pattern, DotNetAstNodeId::DeclarationPattern, type, designation)
    QualifiedName* type = nullptr;
    Designation* designation = nullptr;
};

struct DiscardPattern final : Pattern {
    AST_NODE(DiscardPattern, Pattern, DotNetAstNodeId::DiscardPattern)
};

struct VarPattern final : Pattern {
    AST_NODE(VarPattern, Pattern, DotNetAstNodeId::VarPattern, designation)
    Designation* designation = nullptr;
};

/// Whatever holds patterns: `A { B: 1, C.D: > 2 } x`, `(1, _)`, `[1, ..]`, `not A or B`.
struct CompoundPattern final : Pattern {
    AST_NODE(CompoundPattern, Pattern, DotNetAstNodeId::CompoundPattern, name, type, childPatterns, designation)
    /// Of a part that belongs to a member: `B`, `C.D`.
    Expression* name = nullptr;
    QualifiedName* type = nullptr;
    AstList<Pattern*> childPatterns;
    Designation* designation = nullptr;
};

// What chooses by patterns

/// Without a pattern it is the one for everything else.
struct SwitchLabel final : AstNodeBase {
    AST_NODE(SwitchLabel, AstNodeBase, DotNetAstNodeId::SwitchLabel, pattern, guardExpression)
    Pattern* pattern = nullptr;
    Expression* guardExpression = nullptr;
};

struct SwitchSection final : AstNodeBase {
    AST_NODE(SwitchSection, AstNodeBase, DotNetAstNodeId::SwitchSection, labels, statements)
    AstList<SwitchLabel*> labels;
    AstList<Statement*> statements;
};

struct SwitchStatement final : Statement {
    AST_NODE(SwitchStatement, Statement, DotNetAstNodeId::SwitchStatement, expression, sections)
    Expression* expression = nullptr;
    AstList<SwitchSection*> sections;
};

/// Each arm is a section with one label and one ExpressionStatement.
struct SwitchExpression final : Expression {
    AST_NODE(SwitchExpression, Expression, DotNetAstNodeId::SwitchExpression, expression, sections)
    Expression* expression = nullptr;
    AstList<SwitchSection*> sections;
};

}  // namespace veltramond::languages::dotnet
