/*
 * Turns a place that has been found in a text into the types, members and names that it stands for
 * or that may be written there. Resolve sets up a TypeResolver and a CodeResolver on the arena of
 * the result set, then takes one of several ways: the type behind `var`, the expression before the
 * caret, or the names that can be seen from the node around it. AddSelf answers what an expression
 * means or calls, AddSiblings what can follow its dot. The results of the last two ways then pass
 * through IsAllowed, which drops what does not fit the location.
 */
#include "veltramond/languages/dotnet/resolution/dotnet_context.h"

#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/context_table.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

/// `[Obsolete]` names ObsoleteAttribute.
Meaning FindAttribute(CodeResolver& code, TypeResolver& types, const Expression& expression) {
    // The long name is tried first, and the name as it is written only when that gives no type.
    // `[ObsoleteAttribute]` is therefore looked up as ObsoleteAttributeAttribute before it is
    // found under its own name.
    const Expression* named = &expression;
    // `[Obsolete("x")]` has the form of a call, and the name is what is called.
    if (const auto* call = dynamic_cast<const InvocationExpression*>(named)) named = call->targetExpression;
    const auto* access = dynamic_cast<const MemberAccess*>(named);
    const auto* name = access ? access->name : dynamic_cast<const SimpleName*>(named);
    if (!name) return {};
    // The parsed nodes are const and stay as they are, so the longer name gets a node of its own
    // in the arena. It takes the parent of the expression, which gives it the same place in the
    // tree.
    auto& longName = SimpleName::Make(types.Arena(), std::u16string(name->text) + u"Attribute");
    longName.SetParent(expression.Parent());
    const Expression* attribute = &longName;
    if (access) {
        // For `System.Obsolete` the last name alone changes; the new access shares its target with
        // the parsed one.
        auto& longAccess = types.Arena().MakeNode<MemberAccess>();
        longAccess.kind = access->kind;
        longAccess.alias = access->alias;
        longAccess.targetExpression = access->targetExpression;
        longAccess.name = &longName;
        longAccess.SetParent(expression.Parent());
        attribute = &longAccess;
    }
    Meaning found = code.MeaningOf(attribute);
    return found.kind == ResolverResultKind::Type ? found : code.MeaningOf(named);
}

// Whether the name by itself gives a value, to which brackets behind it would then apply. The
// first member speaks for the others. A property with parameters does not count, since it needs
// its arguments before there is a value.
bool HasValue(const Meaning& meaning) {
    if (meaning.members.empty())
        return meaning.kind == ResolverResultKind::Parameter || meaning.kind == ResolverResultKind::Variable;
    const TypeMemberDefinition& member = *meaning.members.front();
    return member.kind == TypeMemberDefinitionKind::Field || member.kind == TypeMemberDefinitionKind::Event ||
           (member.kind == TypeMemberDefinitionKind::Property && member.parameters.empty());
}

}  // namespace

bool IsAllowed(DotNetContextLocation location, const ResolverResult& result) {
    using Location = DotNetContextLocation;
    bool isNamespace = result.kind == ResolverResultKind::Namespace;
    bool isType = result.kind == ResolverResultKind::Type;
    // Null for whatever is no type. isKind tests for that, so `type` may be read behind an isKind
    // that came out true.
    const TypeDefinition* type = isType && result.type ? result.type->AsDefinition() : nullptr;
    auto isKind = [type](std::initializer_list<TypeDefinitionKind> kinds) {
        return type && std::ranges::find(kinds, type->kind) != kinds.end();
    };
    using Kind = TypeDefinitionKind;
    switch (location) {
        case Location::None:
        case Location::ExpressionStart:
        case Location::ObjectCreationExpressionMemberName:
        case Location::Select:
            return true;
        case Location::Comment:
        case Location::DocumentationComment:
        case Location::ImplicitLocalVariableType:
        case Location::LiteralCharacter:
        case Location::LiteralString:
        case Location::PreprocessorDirective:
            return false;
        case Location::EventSource:
            return result.member && (result.member->kind == TypeMemberDefinitionKind::Field ||
                                     result.member->kind == TypeMemberDefinitionKind::Property);
        case Location::HandledEvent:
            return result.member && result.member->kind == TypeMemberDefinitionKind::Event;
        case Location::Attribute:
            // Goes by the ending of the name, not by the base class.
            return isKind({Kind::Class}) && type->name.ends_with(u"Attribute");
        case Location::ObjectCreationExpressionType:
            // A namespace is let through because the name of the type may start with it, as in
            // `new System.Text.StringBuilder`. An abstract class cannot be created, so it is left
            // out.
            return isNamespace || (isKind({Kind::Class, Kind::Delegate, Kind::Structure}) && !type->isAbstract);
        case Location::LocalVariableType:
        case Location::ReturnType:
        case Location::Type:
            return isNamespace || isType;
        case Location::UsingDirectiveNamespace:
            return isNamespace;
        case Location::UsingDirectiveNamespaceOrType:
            return isNamespace || isKind({Kind::Class, Kind::Enumeration, Kind::Structure});
        case Location::UsingDirectiveAliasedNamespaceOrType:
            return isNamespace || isType;
    }
    // The switch names each location and has no default, so that a compiler can warn when one is
    // added. A known location does not get here.
    return true;
}

base::Ref<const ResolverResultSet> DotNetContext::Resolve() const {
    auto model = project ? project->Model() : nullptr;
    // Made before the checks, so that a caller gets an empty set, not null, when there is no model
    // or no table.
    auto set = base::Make<ResolverResultSet>(model, tree, expressionTree);
    if (!model || !table) return set;
    TypeResolver types(*model, table->rules, set->arena);
    CodeResolver code(types, set->arena.MakeName(fileKey));
    auto& results = set->results;
    bool hasSiblings =
        kind == DotNetContextKind::SelfAndSiblings || kind == DotNetContextKind::NullConditionalSelfAndSiblings;
    if (implicitVariable) {
        const TypeDefinition* type = code.TypeOf({.kind = ResolverResultKind::Variable, .declaration = implicitVariable});
        // Leaves before the filter at the end, which would drop the type again if the location is
        // ImplicitLocalVariableType.
        if (type) code.AddResults({.kind = ResolverResultKind::Type, .type = type}, results);
        return set;
    }
    if (targetExpression) {
        const IAstNode* root = expressionTree->Ast();
        // The expression was parsed by itself, so its place in the document has to be told before
        // it is looked up. The whole small tree is grafted if its root has been given a parent,
        // and otherwise the target alone.
        code.SetGraft(root->Parent() ? *root : *targetExpression, targetOffset);
        if (argumentIndex) code.SetArgumentAtCaret(*targetExpression, *argumentIndex);
        if (hasSiblings) {
            AddSiblings(code, types, results);
        } else {
            AddSelf(code, types, results);
        }
    } else if (hasSiblings && containingAstNode) {
        bool isOfObject = location == DotNetContextLocation::ObjectCreationExpressionMemberName;
        // The members are asked for only at the name of a member, and they are added by the same
        // call that tells whether there is an object. The names around are a substitute for when
        // there is none.
        bool isInObject = isOfObject && code.AddMembersOfObject(*containingAstNode, results);
        // `With {.` is followed by a member, also of what nobody knows.
        int32_t start = initializationSnapshotRange ? initializationSnapshotRange->StartOffset() : 0;
        // If the word starts at 30, the character at 29 is looked at. A start of 0, which also
        // stands for no word at all, has nothing before it and must not be used as an index.
        bool isBehindDot = isOfObject && start > 0 && (*snapshotOffset.Snapshot())[start - 1] == u'.';
        if (!isInObject && !isBehindDot) code.AddNames(*containingAstNode, targetOffset, results);
    }
    // The word at the caret may be parsed as the name of a new member.
    auto isTyped = [&](const ResolverResult& result) {
        // Only without a target is targetOffset the start of the word at the caret. If that is
        // 120, a member of this very file whose name is at 120 is the unfinished word itself and
        // should not be offered.
        const auto* place = hasSiblings && !targetExpression && result.member && result.member->sourceFileLocation
                                ? &*result.member->sourceFileLocation
                                : nullptr;
        return place && place->navigationOffset == targetOffset && place->key == fileKey;
    };
    std::erase_if(results, [&](const ResolverResult& result) { return isTyped(result) || !IsAllowed(location, result); });
    return set;
}

void DotNetContext::AddSiblings(CodeResolver& code, TypeResolver& types, std::vector<ResolverResult>& results) const {
    Meaning meaning = code.MeaningOf(targetExpression);
    bool isValue = meaning && meaning.kind != ResolverResultKind::Namespace;
    if (kind == DotNetContextKind::NullConditionalSelfAndSiblings && isValue) {
        // Behind `?.` the value is known to be there, so for an `int?` the members of `int` are
        // listed. The meaning is replaced by an instance of that type; a namespace is left as it
        // is.
        const TypeDefinition* type = types.UnwrapNullable(code.TypeOf(meaning));
        meaning = {.kind = ResolverResultKind::Type, .type = type, .isInstance = true};
    }
    // `void IDisposable.Dispose()`, `Sub Close() Implements IDisposable.Dispose`
    bool isImplemented = meaning.kind == ResolverResultKind::Type && meaning.isInstance == false &&
                         meaning.type->kind == TypeDefinitionKind::Interface && IsInDeclaration(containingAstNode);
    // A type before the dot would offer what belongs to the type itself, but what is implemented
    // are the members of its instances.
    if (isImplemented) meaning.isInstance = true;
    code.AddMembers(meaning, *targetExpression, results);
    if (isImplemented)
        std::erase_if(results, [](const ResolverResult& result) {
            // An instance may also bring members that no interface declares, and these cannot be
            // implemented this way. Results without a member go as well.
            return !result.member || result.member->declaringType->kind != TypeDefinitionKind::Interface;
        });
}

// Serves Self and ContainingInvocation. For the latter, an expression that is neither a call nor
// an attribute adds nothing, unless its meaning is already marked as a call.
void DotNetContext::AddSelf(CodeResolver& code, TypeResolver& types, std::vector<ResolverResult>& results) const {
    bool isAttribute = IsAttributeName(containingAstNode);
    Meaning meaning = isAttribute ? FindAttribute(code, types, *targetExpression) : code.MeaningOf(targetExpression);
    const auto* called = dynamic_cast<const InvocationExpression*>(targetExpression);
    if (kind == DotNetContextKind::Self && called) {
        // `numbers(0)` and `handler()` call something else than what is named. And what a member declares is no call.
        Meaning named = code.MeaningOf(called->targetExpression);
        // With a field `numbers`, `numbers(0)` gives the field. With a method `Run`, `Run(1)`
        // gives what the call as a whole was resolved to, and the bare name only if that failed.
        code.AddResults(HasValue(named) || !meaning ? named : meaning, results);
    } else if (kind == DotNetContextKind::Self || meaning.isCall) {
        code.AddResults(meaning, results);
    } else if (isAttribute && meaning.type) {
        // The arguments of an attribute go to a constructor, so each one becomes a result of its
        // own. The span covers the loop variable and holds for this turn only.
        for (const TypeMemberDefinition* constructor : meaning.type->Members().Find(u".ctor", true))
            code.AddResults({.kind = ResolverResultKind::TypeMember, .members = std::span(&constructor, 1)}, results);
    } else if (called) {
        // The meaning of the call is not yet marked as one here, so MakeCall works out from it and
        // the arguments what is called.
        code.AddResults(code.MakeCall(meaning, *called), results);
    }
}

}  // namespace veltramond::languages::dotnet
