#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"
#include "veltramond/languages/dotnet/syntax/syntax_kinds.h"

namespace veltramond::languages::dotnet {

/// The root of a file's tree. Its members are whatever stands in no namespace: directives, attributes, namespaces, types,
/// and in C# also statements, which lie in one BlockStatement.
struct CompilationUnit final : AstNodeBase {
    AST_NODE(CompilationUnit, AstNodeBase, DotNetAstNodeId::CompilationUnit, members)
    AstList<IAstNode*> members;
};

/// `Option Strict On` in VB.
struct CompilationUnitOption final : AstNodeBase {
    AST_NODE(CompilationUnitOption, AstNodeBase, DotNetAstNodeId::CompilationUnitOption, name, value)
    std::u16string_view name;
    std::u16string_view value;
};

/// `extern alias Legacy;`
struct ExternalAliasDirective final : AstNodeBase {
    AST_NODE(ExternalAliasDirective, AstNodeBase, DotNetAstNodeId::ExternalAliasDirective, alias)
    std::u16string_view alias;
};

struct ExternalAliasDirectiveSection final : AstNodeBase {
    AST_NODE(ExternalAliasDirectiveSection, AstNodeBase, DotNetAstNodeId::ExternalAliasDirectiveSection, directives)
    AstList<ExternalAliasDirective*> directives;
};

/// What VB calls Imports.
struct UsingDirective final : AstNodeBase {
    AST_NODE(UsingDirective, AstNodeBase, DotNetAstNodeId::UsingDirective, modifiers, alias, name, xmlNamespace)
    /// Static: the members of the type need no qualification. Public: it holds for all files.
    Modifiers modifiers = Modifiers::None;
    std::u16string_view alias;
    QualifiedName* name = nullptr;
    std::u16string_view xmlNamespace;
};

struct UsingDirectiveSection final : AstNodeBase {
    AST_NODE(UsingDirectiveSection, AstNodeBase, DotNetAstNodeId::UsingDirectiveSection, directives)
    AstList<UsingDirective*> directives;
};

struct NamespaceBody final : AstNodeBase {
    AST_NODE(NamespaceBody, AstNodeBase, DotNetAstNodeId::NamespaceBody, members)
    AstList<IAstNode*> members;
};

struct NamespaceDeclaration final : AstNodeBase {
    AST_NODE(NamespaceDeclaration, AstNodeBase, DotNetAstNodeId::NamespaceDeclaration, name, body)
    QualifiedName* name = nullptr;
    NamespaceBody* body = nullptr;
};

// Found beside the tree

struct PreprocessorDirective : AstNodeBase {
    AST_NODE(PreprocessorDirective, AstNodeBase, DotNetAstNodeId::PreprocessorDirective)
};

/// `#region` with all up to its end.
struct RegionPreprocessorDirective final : PreprocessorDirective {
    AST_NODE(RegionPreprocessorDirective, PreprocessorDirective, DotNetAstNodeId::RegionPreprocessorDirective)
};

}  // namespace veltramond::languages::dotnet
