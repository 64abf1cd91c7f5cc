#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

/// How grammars name types for which the language has words or signs of its own.
namespace veltramond::languages::dotnet {

/// The name of a type of the core library, for a word such as `int`: global::System.Int32.
class NativeTypeConstruction final : public text::parsing::TreeConstructionNodeBase {
public:
    enum class Form {
        /// A QualifiedName.
        Name,
        /// The same for `dynamic`.
        DynamicName,
        /// Member accesses, for `int.Parse`.
        Expression,
    };

    /// The name is a constant.
    explicit NativeTypeConstruction(std::u16string_view fullName, Form form = Form::Name) : fullName(fullName), form(form) {}
    text::parsing::IAstNode* CreateNode(const text::parsing::AstNodeMatchCollection& matches) const override;

private:
    std::u16string_view fullName;
    Form form;
};

/// global::System.Nullable<T>, with the range of the type.
QualifiedName& MakeNullable(text::parsing::AstArena& arena, QualifiedName& type);
/// global::System.ValueTuple without its elements, which belong to its last identifier.
QualifiedName& MakeTuple(text::parsing::AstArena& arena);

}  // namespace veltramond::languages::dotnet
