#pragma once

#include "veltramond/base/object.h"
#include "veltramond/languages/dotnet/types/project_model.h"
#include "veltramond/text/parsing/ast_arena.h"
#include "veltramond/text/parsing/parse_data.h"

#include <span>
#include <string_view>
#include <vector>

namespace veltramond::languages::dotnet {

enum class ResolverResultKind : uint8_t { Namespace, Type, TypeMember, Parameter, Variable, Other };

/// One thing that code stands for, or that can be named at the caret.
struct ResolverResult {
    ResolverResultKind kind = ResolverResultKind::Other;
    /// As code names it: the alias, where there is one. That of a type has no number of type parameters.
    std::u16string_view name;
    /// The type itself, or that of the value. Null for a namespace, and where nobody knows it.
    const TypeReference* type = nullptr;
    /// Whether it is a value of that type.
    bool typeIsInstance = false;
    /// Whether it was reached as the base of the type that the code stands in.
    bool typeIsBaseReference = false;

    // One of these

    /// The same namespace in several assemblies.
    std::span<const NamespaceDefinition* const> namespaces;
    const TypeMemberDefinition* member = nullptr;
    const ParameterDefinition* parameter = nullptr;
    const VariableDefinition* variable = nullptr;

    /// Of what the code around declares, such as a local variable: its name there.
    const SimpleName* declaredName = nullptr;
};

/// What a resolver has found. It keeps everything that the results point at.
class ResolverResultSet final : public base::Object {
public:
    /// The trees are that of the document and that of the expression which was looked up in it.
    ResolverResultSet(base::Ref<const ProjectModel> model, base::Ref<const text::parsing::IParseData> tree,
                      base::Ref<const text::parsing::IParseData> expressionTree)
        : model(std::move(model)), tree(std::move(tree)), expressionTree(std::move(expressionTree)) {}

    const std::vector<ResolverResult>& Results() const { return results; }

private:
    friend struct DotNetContext;

    base::Ref<const ProjectModel> model;
    base::Ref<const text::parsing::IParseData> tree;
    base::Ref<const text::parsing::IParseData> expressionTree;
    AstArena arena;
    std::vector<ResolverResult> results;
};

}  // namespace veltramond::languages::dotnet
