/*
 * Builds the names that a grammar needs for types with words or signs of their own. Each name is
 * marked global, so that a type of the user's with the same name does not stand in for it.
 */
#include "veltramond/languages/dotnet/parsing/type_construction.h"

#include "veltramond/text/parsing/llparser/ast_node_builder.h"

namespace veltramond::languages::dotnet {

using namespace text::parsing;

IAstNode* NativeTypeConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    AstArena& arena = matches.Arena();
    auto& name = form == Form::DynamicName ? QualifiedName::MakeDynamic(arena) : QualifiedName::Make(arena, fullName);
    name.isGlobal = true;
    IAstNode* node = form == Form::Expression ? static_cast<IAstNode*>(Expression::FromQualifiedName(arena, name)) : &name;
    // The made-up name takes the range of the matched word, because its own text stands nowhere in
    // the source.
    node->SetStartOffset(matches.StartOffset());
    node->SetEndOffset(matches.EndOffset());
    return node;
}

QualifiedName& MakeNullable(AstArena& arena, QualifiedName& type) {
    auto& name = QualifiedName::Make(arena, u"System.Nullable");
    name.isGlobal = true;
    name.SetStartOffset(type.StartOffset());
    name.SetEndOffset(type.EndOffset());
    // The given node itself becomes the argument.
    name.identifiers.back()->typeArguments.Add(arena, &type);
    return name;
}

QualifiedName& MakeTuple(AstArena& arena) {
    auto& name = QualifiedName::Make(arena, u"System.ValueTuple");
    name.isGlobal = true;
    return name;
}

}  // namespace veltramond::languages::dotnet
