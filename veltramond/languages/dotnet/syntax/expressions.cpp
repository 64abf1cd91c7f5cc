/*
 * Turns a name that was read as a type into the expression it would be as a value.
 */
#include "veltramond/languages/dotnet/syntax/expressions.h"

#include "veltramond/text/parsing/ast_arena.h"

namespace veltramond::languages::dotnet {

// `A.B.C` becomes an access to C on an access to B on A, with the name nodes reused. After
// `global::` or an alias even the first name needs an access. No identifiers give null.
Expression* Expression::FromQualifiedName(AstArena& arena, const QualifiedName& name) {
    Expression* result = nullptr;
    for (SimpleName* identifier : name.identifiers) {
        bool isQualified = name.isGlobal || !name.alias.empty();
        if (!result && !isQualified) {
            result = identifier;
            continue;
        }
        auto& access = arena.MakeNode<MemberAccess>();
        access.name = identifier;
        access.targetExpression = result;
        if (!result && name.isGlobal) {
            access.kind = MemberAccessKind::Global;
        } else if (!result) {
            access.alias = arena.MakeName(name.alias);
        }
        result = &access;
    }
    return result;
}

}  // namespace veltramond::languages::dotnet
