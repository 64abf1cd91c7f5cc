#pragma once

#include "veltramond/languages/dotnet/syntax/ast_node_ids.h"
#include "veltramond/text/parsing/ast_list.h"
#include "veltramond/text/parsing/ast_node.h"

namespace veltramond::text::parsing {
class AstArena;
}

/// The tree that C# and VB share. A grammar fills the fields; from then on nobody changes them. Names are kept once in the
/// tree, and other texts are read from the source when somebody asks.
namespace veltramond::languages::dotnet {

using text::parsing::AstArena;
using text::parsing::AstList;
using text::parsing::AstNodeBase;
using text::parsing::IAstNode;

struct QualifiedName;

// What most nodes derive from. Whoever only looks for one kind of code needs no other header.

struct Expression : AstNodeBase {
    AST_NODE(Expression, AstNodeBase, DotNetAstNodeId::Expression)

    /// The name as code that stands for a type or a namespace: member accesses around its own identifiers. They are made in
    /// the given arena; null when the name has no identifier.
    static Expression* FromQualifiedName(AstArena& arena, const QualifiedName& name);
};

struct Statement : AstNodeBase {
    AST_NODE(Statement, AstNodeBase, DotNetAstNodeId::Statement)
};

/// A clause of a query.
struct QueryOperator : AstNodeBase {
    AST_NODE(QueryOperator, AstNodeBase, DotNetAstNodeId::QueryOperator)
};

/// What a value is held against.
struct Pattern : AstNodeBase {
    AST_NODE(Pattern, AstNodeBase, DotNetAstNodeId::Pattern)
};

/// Where a pattern puts the value that it fits.
struct Designation : AstNodeBase {
    AST_NODE(Designation, AstNodeBase, DotNetAstNodeId::Designation)
};

}  // namespace veltramond::languages::dotnet
