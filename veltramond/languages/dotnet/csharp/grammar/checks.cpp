/*
 * Checks and completes syntax nodes that a parse has just built. The checks take their node from
 * LastNode, and for declarations also the words matched as `modifiers` and `attributes`, and
 * report mistakes to the parser state. The finishing steps change the tree by filling in the
 * access and abstractness that C# implies. Members get theirs when the type around them is
 * complete, types in a namespace through FinishTypeInNamespace, so inner declarations are dealt
 * with before outer ones.
 */
#include "veltramond/languages/dotnet/csharp/grammar/checks.h"

#include "veltramond/languages/dotnet/csharp/string_resources.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/parsing/dotnet_grammar.h"
#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"
#include "veltramond/languages/dotnet/syntax/compilation_unit.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

#include <algorithm>

namespace veltramond::languages::csharp {

using namespace dotnet;
using namespace text::parsing;
using Texts = csharp::SR;
using Name = csharp::SRName;
using NodeId = DotNetAstNodeId;

namespace {

// Marks a few characters at the start of a node, where Report marks the node as a whole. That
// suits long nodes such as bodies and members, which would otherwise be marked over many lines.
void ReportAt(ParserState& state, Name text, const IAstNode& node, int32_t length = 1) {
    ReportErrorAt(state, Texts::GetString(text), node, length);
}

void Report(ParserState& state, Name text, const IAstNode& node) {
    ReportError(state, Texts::GetString(text), node);
}

template <class TNode>
TNode* LastNodeAs(ParserState& state) {
    // The result is null both when there is no last node and when it is of another type, so one
    // test at the caller covers the two.
    return dynamic_cast<TNode*>(LastNode(state));
}

}  // namespace

// Expressions and statements

void CheckMembersOfAnonymousObject(ParserState& state) {
    auto* members = LastNodeAs<InitializerExpression>(state);
    if (!members) return;
    for (const Expression* member : members->initializers) {
        int32_t id = member->Id();
        // A member needs a name, given or taken from its value: `new { a, b.C, D = 1 }` passes,
        // while the `1` in `new { 1 }` is reported.
        bool hasName = id == NodeId::SimpleName || id == NodeId::MemberAccess || id == NodeId::AssignmentExpression;
        if (!hasName) ReportAt(state, Name::CSharpParseErrorMemberDeclaratorInvalid, *member);
    }
}

// A query must end in `select` or `group`. Children can only be walked forwards, so the loop keeps
// overwriting `last` until the final clause is left. `from x in y where z` ends in a `where` and
// is reported, and so is a body without clauses.
void CheckQueryEnd(ParserState& state) {
    IAstNode* last = nullptr;
    if (auto* clauses = LastNode(state)) {
        clauses->ForEachChild([&last](IAstNode& clause) {
            last = &clause;
            return true;
        });
    }
    if (last && (last->Id() == NodeId::SelectQueryOperator || last->Id() == NodeId::GroupQueryOperator)) return;
    state.ReportError(ParseErrorLevel::Error,
                      text::parsing::SR::GetString(text::parsing::SRName::ParseErrorNonTerminalExpected,
                                                   {Texts::GetString(Name::CSharpQueryBodyErrorAlias)}));
}

void CheckStatementExpression(ParserState& state) {
    const IAstNode* node = LastNode(state);
    int32_t next = state.TokenReader().LookAheadToken().Id();
    // A comma or parenthesis may end such an expression too, as in `for (i = 0, j = 1; i < n;
    // i++)`. Before other tokens the expression is not finished, and judging it would only add a
    // second error.
    bool isComplete =
        next == CSharpTokenId::SemiColon || next == CSharpTokenId::Comma || next == CSharpTokenId::CloseParenthesis;
    if (!node || !isComplete) return;
    switch (node->Id()) {
        case NodeId::AssignmentExpression:
        case NodeId::AwaitExpression:
        case NodeId::InvocationExpression:
        case NodeId::ObjectCreationExpression:
            return;
        case NodeId::UnaryOperatorExpression: {
            auto kind = static_cast<const UnaryOperatorExpression*>(node)->operatorKind;
            // This range test needs the increments and decrements to stand side by side in the
            // enum. `i++;` returns here, while `-i;` leaves the switch and is reported.
            if (kind >= OperatorKind::PreIncrement && kind <= OperatorKind::PostDecrement) return;
        }
    }
    ReportAt(state, Name::CSharpParseErrorStatementExpressionInvalid, *node);
}

void CheckLoopVariables(ParserState& state) {
    // `foreach ((var a, int b) in c)`
    const IAstNode* node = LastNode(state);
    // Without `in` behind it, the node may be a half-typed variable, and nothing is said about it
    // yet.
    bool isComplete = state.TokenReader().LookAheadToken().Id() == CSharpTokenId::KeywordIn;
    if (node && isComplete && node->Id() != NodeId::TupleLiteralDeclaration)
        Report(state, Name::CSharpParseErrorLoopVariableWithoutType, *node);
}

void CheckPointerType(ParserState& state) {
    auto* type = LastNodeAs<QualifiedName>(state);
    // In `fixed (int p = x)` the type has pointer level 0 and is reported; `int*` has level 1 and
    // passes.
    if (type && type->pointerLevel == 0) Report(state, Name::CSharpParseErrorPointerTypeExpected, *type);
}

// Declarations

namespace {

constexpr Modifiers Access = Modifiers::Public | Modifiers::Family | Modifiers::Assembly | Modifiers::Private;
constexpr Modifiers Inheritance =
    Modifiers::Abstract | Modifiers::Virtual | Modifiers::Override | Modifiers::Final | Modifiers::New;

// Gives the modifiers that a declaration of this kind may carry. `all` holds those that were
// written, because for a constructor one word can rule out others.
Modifiers AllowedFor(const IAstNode& declaration, Modifiers all) {
    using enum Modifiers;
    constexpr Modifiers OfType = Access | New | Partial | Unsafe;
    switch (declaration.Id()) {
        case NodeId::ClassDeclaration:
            return OfType | Abstract | Final | Static;
        case NodeId::StructureDeclaration:
            return OfType | ReadOnly | ByRef;
        case NodeId::InterfaceDeclaration:
            return OfType;
        case NodeId::EnumerationDeclaration:
            return Access | New;
        case NodeId::DelegateDeclaration:
        case NodeId::FixedSizeBufferDeclaration:
            return Access | New | Unsafe;
        case NodeId::FieldDeclaration:
            return Access | New | ReadOnly | Static | Unsafe | Volatile | ByRef;
        case NodeId::ConstructorDeclaration:
            // A static constructor takes no access: with `public static A()` the set lacks Public,
            // so `public` is reported and `static` is not.
            return Static | External | Unsafe | Partial | (Has(all, Static) ? None : Access);
        case NodeId::MethodDeclaration: {
            bool isDestructor = Has(static_cast<const MethodDeclaration&>(declaration).modifiers, Family | Override);
            if (isDestructor) return External | Unsafe;
            return Access | Inheritance | Static | Async | External | Partial | Unsafe | ReadOnly | ByRef;
        }
        case NodeId::PropertyDeclaration: {
            bool isIndexer = !static_cast<const PropertyDeclaration&>(declaration).parameters.empty();
            // Parameters make the property an indexer, which cannot be static.
            return Access | Inheritance | External | Unsafe | ReadOnly | Partial | ByRef | (isIndexer ? None : Static);
        }
        case NodeId::EventDeclaration:
            return Access | Inheritance | External | Static | Unsafe | ReadOnly | Partial | ByRef;
        case NodeId::OperatorDeclaration:
            return Access | Inheritance | External | Static | Unsafe | ReadOnly;
        default:
            // With every bit set, nothing is ruled out for the remaining kinds of node.
            return static_cast<Modifiers>(-1);
    }
}

// The words carry the names of enum members, not the C# keywords; GetKeywordForModifier turns them
// back for messages. An unknown name gives None, which adds no bit to a union.
Modifiers FindModifier(std::u16string_view name) {
    for (const auto& member : base::EnumerationOf<Modifiers>::Members)
        if (member.name == name) return static_cast<Modifiers>(member.value);
    return Modifiers::None;
}

// Reads what was written from the matches of the current rule, not from a node. An access that
// GiveAccess fills in later therefore does not show up here.
Modifiers ModifiersOf(ParserState& state) {
    Modifiers all = Modifiers::None;
    if (auto* words = state.AstNodeBuilder().Matches().Find(u"modifiers"))
        words->ForEachChild([&](const IAstNode& word) {
            all = all | FindModifier(word.Value().value_or(u""));
            return true;
        });
    return all;
}

void CheckModifiers(ParserState& state, const IAstNode& declaration) {
    auto* words = state.AstNodeBuilder().Matches().Find(u"modifiers");
    if (!words || !words->HasChildren()) return;
    Modifiers all = ModifiersOf(state);
    Modifiers allowed = AllowedFor(declaration, all);
    // When the whole set fits, the words need no look one by one. Otherwise each word is tested
    // alone, so that in `public async class A` only `async` is marked.
    if (Has(allowed, all)) return;
    words->ForEachChild([&](IAstNode& word) {
        std::u16string name = word.Value().value_or(u"");
        if (!Has(allowed, FindModifier(name)))
            ReportError(
                state, Texts::GetString(Name::CSharpParseErrorModifierInvalid, {CSharpTokenId::GetKeywordForModifier(name)}),
                word);
        return true;
    });
}

void CheckAttributesOfDeclaration(ParserState& state) {
    auto* sections = state.AstNodeBuilder().Matches().Find(u"attributes");
    if (!sections || !sections->HasChildren()) return;
    sections->ForEachChild([&](IAstNode& node) {
        auto* section = dynamic_cast<AttributeSection*>(&node);
        if (!section || section->attributes.empty()) return true;
        // A section has one target for its attributes, so the first speaks for them all.
        // `[assembly: X] class A` is reported, since such a section belongs to the file and not to
        // a type.
        AttributeTargetKind target = section->attributes[0]->target;
        bool isGlobal = target == AttributeTargetKind::Assembly || target == AttributeTargetKind::Module;
        if (isGlobal) {
            std::u16string word = target == AttributeTargetKind::Assembly ? u"assembly" : u"module";
            ReportError(state, Texts::GetString(Name::CSharpParseErrorAttributeTarget, {word}), *section);
        }
        return true;
    });
}

// The keyword `void` is held as a global name of two parts, the second being `Void`. The pointer
// level must be 0, because `void*` is a proper type for a field or property.
bool IsVoid(const QualifiedName* type) {
    return type && type->isGlobal && type->pointerLevel == 0 && type->identifiers.size() == 2 &&
           type->identifiers[1]->text == u"Void";
}

void CheckAccessors(ParserState& state, const AstList<AccessorDeclaration*>& accessors, const IAstNode& body) {
    // Indexed by the kind of accessor, so the lengths must stay in the order of that enum. They
    // limit the mark to the accessor's name.
    constexpr int32_t NameLengths[] = {3, 3, 3, 6, 5};
    if (accessors.empty()) return ReportAt(state, Name::CSharpParseErrorAccessorRequired, body);
    uint32_t seen = 0;
    for (const auto* accessor : accessors) {
        uint32_t kind = 1u << static_cast<uint32_t>(accessor->kind);
        // Each kind owns one bit: kind 2 gives 1 << 2 = 4. If that bit is already in `seen`, the
        // accessor is a repetition.
        if (seen & kind)
            ReportAt(state, Name::CSharpParseErrorAccessorAlreadyDefined, *accessor, NameLengths[size_t(accessor->kind)]);
        seen |= kind;
    }
}

// Only the first parameter may be marked with `this`, and nothing may follow a `params` array. The
// second mistake is reported at the array, not at the parameter behind it.
void CheckParameters(ParserState& state, const AstList<ParameterDeclaration*>& parameters) {
    const ParameterDeclaration* list = nullptr;
    for (const auto* parameter : parameters) {
        bool isLateExtension = parameter != parameters.front() && Has(parameter->modifiers, ParameterModifiers::Extension);
        if (isLateExtension && parameter->type)
            Report(state, Name::CSharpParseErrorExtensionParameterModifierOrder, *parameter->type);
        if (!isLateExtension && list && list->type) Report(state, Name::CSharpParseErrorParameterArrayOrder, *list->type);
        // Remembered after the test above, so an array in last place is not held against itself.
        // In `F(params int[] a, int b)` the error arises at `b` and marks the type of `a`.
        if (Has(parameter->modifiers, ParameterModifiers::ParameterArray)) list = parameter;
    }
}

/// One that changes its own object answers nothing: `public void operator ++()`.
void CheckOperator(ParserState& state, const OperatorDeclaration& declaration) {
    bool isVoid = declaration.returnType && IsVoid(declaration.returnType->type);
    bool isStatic = Has(ModifiersOf(state), Modifiers::Static);
    if (isVoid && isStatic) Report(state, Name::CSharpParseErrorOperatorVoidTypeInvalid, *declaration.returnType);
    switch (declaration.operatorKind) {
        case OperatorKind::Negation:
        case OperatorKind::OnesComplement:
        case OperatorKind::PostIncrement:
        case OperatorKind::PostDecrement:
        case OperatorKind::IsTrue:
        case OperatorKind::IsFalse:
            // `public static A operator ++(A a)` needs its one parameter, while the void form
            // works on its own object and needs none.
            if (declaration.parameters.size() != (isVoid ? 0 : 1))
                Report(state, Name::CSharpParseErrorUnaryOperatorDeclarationParameterCount, *declaration.returnType);
            break;
        default:
            break;
    }
}

void CheckMember(ParserState& state, const IAstNode& declaration) {
    switch (declaration.Id()) {
        case NodeId::FieldDeclaration: {
            const auto& declarators = static_cast<const FieldDeclaration&>(declaration).declarators;
            // The declarators of a field share one type, so looking at the first is enough.
            if (!declarators.empty() && IsVoid(declarators[0]->type))
                Report(state, Name::CSharpParseErrorFieldVoidTypeInvalid, *declarators[0]->type);
            break;
        }
        case NodeId::PropertyDeclaration: {
            const auto& property = static_cast<const PropertyDeclaration&>(declaration);
            if (property.type && IsVoid(property.type->type))
                Report(state, Name::CSharpParseErrorPropertyVoidTypeInvalid, *property.type);
            if (property.body) CheckAccessors(state, property.body->accessors, *property.body);
            CheckParameters(state, property.parameters);
            break;
        }
        case NodeId::EventDeclaration: {
            const auto& event = static_cast<const EventDeclaration&>(declaration);
            // An event without a body, such as `event E X;`, has no accessors to check.
            if (!event.body) break;
            if (event.body->accessors.size() != 2 && !event.declarators.empty())
                Report(state, Name::CSharpParseErrorEventAccessorsRequired, *event.declarators[0]);
            // Two accessors satisfy the count above even if both are `add`; the repetition is
            // found here.
            CheckAccessors(state, event.body->accessors, *event.body);
            break;
        }
        case NodeId::OperatorDeclaration:
            CheckOperator(state, static_cast<const OperatorDeclaration&>(declaration));
            break;
        case NodeId::MethodDeclaration:
            CheckParameters(state, static_cast<const MethodDeclaration&>(declaration).parameters);
            break;
        case NodeId::ConstructorDeclaration:
            CheckParameters(state, static_cast<const ConstructorDeclaration&>(declaration).parameters);
            break;
        case NodeId::DelegateDeclaration:
            CheckParameters(state, static_cast<const DelegateDeclaration&>(declaration).parameters);
            break;
    }
}

// Fills in an access only where none was written, so a declared one is kept. A null node or one
// that cannot carry modifiers is passed over.
void GiveAccess(IAstNode* node, Modifiers access) {
    auto* declaration = dynamic_cast<DecoratedMember*>(node);
    if (declaration && (declaration->modifiers & Modifiers::AccessMask) == Modifiers::None)
        declaration->modifiers = declaration->modifiers | access;
}

bool IsStaticConstructor(const IAstNode& member) {
    return member.Id() == NodeId::ConstructorDeclaration &&
           Has(static_cast<const ConstructorDeclaration&>(member).modifiers, Modifiers::Static);
}

// Tells whether a member brings its own code. For a property, one accessor with a body is enough:
// `int X { get; }` has none, `int X { get { return 1; } }` has.
bool HasBody(const IAstNode& member) {
    switch (member.Id()) {
        case NodeId::MethodDeclaration:
            return static_cast<const MethodDeclaration&>(member).body;
        case NodeId::OperatorDeclaration:
            return static_cast<const OperatorDeclaration&>(member).body;
        case NodeId::EventDeclaration:
            return static_cast<const EventDeclaration&>(member).body;
        case NodeId::PropertyDeclaration: {
            const auto* body = static_cast<const PropertyDeclaration&>(member).body;
            return body && std::ranges::any_of(body->accessors, [](const auto* accessor) { return accessor->body; });
        }
        default:
            // Kinds without a question of code, such as fields and nested types, count as having a
            // body, which keeps FinishMembersOfInterface from making them abstract.
            return true;
    }
}

void FinishMembers(ParserState& state, const AstList<IAstNode*>& members, const SimpleName* typeName) {
    for (IAstNode* member : members) {
        // Members of classes and structures are private unless they say otherwise. A static
        // constructor has no access at all and is left alone.
        if (!IsStaticConstructor(*member)) GiveAccess(member, Modifiers::Private);
        if (member->Id() != NodeId::ConstructorDeclaration) continue;
        const auto* name = static_cast<const ConstructorDeclaration*>(member)->name;
        // `B() {}` inside `class A` is read as a constructor and reported for its name. If either
        // name is absent there is nothing to compare.
        if (name && typeName && name->text != typeName->text)
            Report(state, Name::CSharpParseErrorConstructorNameInvalid, *name);
    }
}

void FinishMembersOfInterface(const AstList<IAstNode*>& members) {
    for (IAstNode* member : members) {
        GiveAccess(member, Modifiers::Public);
        if (HasBody(*member)) continue;
        // The cast relies on HasBody, which answers false only for methods, operators, events and
        // properties. A kind added there must be a DecoratedMember as well.
        auto* declaration = static_cast<DecoratedMember*>(member);
        declaration->modifiers = declaration->modifiers | Modifiers::Abstract;
    }
}

}  // namespace

// Runs once a declaration is built. Modifiers and attributes are checked for whatever kind it is.
// Types then complete their members, while other declarations go through the checks in
// CheckMember.
void CheckDeclaration(ParserState& state) {
    const IAstNode* declaration = LastNode(state);
    if (!declaration) return;
    CheckModifiers(state, *declaration);
    CheckAttributesOfDeclaration(state);
    if (const auto* type = dynamic_cast<const ClassDeclaration*>(declaration)) {
        if (type->body) FinishMembers(state, type->body->members, type->name);
    } else if (const auto* structure = dynamic_cast<const StructureDeclaration*>(declaration)) {
        if (structure->body) FinishMembers(state, structure->body->members, structure->name);
    } else if (const auto* interface = dynamic_cast<const InterfaceDeclaration*>(declaration)) {
        if (interface->body) FinishMembersOfInterface(interface->body->members);
    } else {
        CheckMember(state, *declaration);
    }
}

void CheckConstraintOrder(ParserState& state) {
    IAstNode* constructor = nullptr;
    auto* constraints = LastNode(state);
    if (!constraints) return;
    constraints->ForEachChild([&](IAstNode& constraint) {
        // The test comes before `constructor` is set, so `where T : new()` passes. In `where T :
        // new(), IA` the error arises at `IA` and marks `new()`.
        if (constructor) Report(state, Name::CSharpParseErrorConstructorConstraintOrder, *constructor);
        if (constraint.Value() == u"new") constructor = &constraint;
        return true;
    });
}

void CheckAttributeTarget(ParserState& state) {
    const IAstNode* target = LastNode(state);
    std::u16string word = target ? target->Value().value_or(u"") : std::u16string();
    // Known targets are told by their first letter: `M` is 77 and lies below `a` with 97, while
    // the `f` of `foo` is 102 and is reported. An empty word counts as known, so `target` is not
    // null where it is used below.
    bool isKnown = word.empty() || word.front() < u'a';
    if (!isKnown) ReportError(state, Texts::GetString(Name::CSharpParseErrorAttributeTarget, {word}), *target);
}

void CheckAttributeArgumentOrder(ParserState& state) {
    auto* arguments = LastNode(state);
    if (!arguments) return;
    // `name: 1` stands for a parameter, and may come first. `Name = 1` sets a property.
    auto isSet = [&](const AttributeArgument& argument) {
        // Looks at the source between name and value, as the node keeps no sign. For `Name = 1` at
        // offset 10 the name ends at 14 and the value begins at 17, which leaves ` = `. For `name:
        // 1` there is only a colon and a blank. Without a value the stretch is empty and the
        // argument does not count as set.
        int32_t start = argument.StartOffset().value_or(0) + int32_t(argument.name.size());
        int32_t end = argument.expression ? argument.expression->StartOffset().value_or(start) : start;
        std::u16string sign = AstArena::Of(argument).GetSourceText(start, std::max(end - start, 0));
        return !argument.name.empty() && sign.find(u'=') != sign.npos;
    };
    bool hasSet = false;
    arguments->ForEachChild([&](IAstNode& node) {
        auto* argument = dynamic_cast<AttributeArgument*>(&node);
        if (!argument) return true;
        // In `[A(X = 1, 2)]` the `2` has no name and stands behind a property, so it is reported.
        // Returning false ends the walk after this first error.
        if (argument->name.empty() && hasSet) {
            Report(state, Name::CSharpParseErrorAttributeArgumentOrder, *argument);
            return false;
        }
        hasSet = hasSet || isSet(*argument);
        return true;
    });
}

void CheckContentOrder(ParserState& state) {
    auto* content = LastNode(state);
    if (!content) return;
    const auto& reader = static_cast<const DotNetTokenReader&>(state.TokenReader());
    // The order is extern aliases, usings, global attributes, then members. Each flag says that
    // something has been seen which the named kind may no longer follow, and a later kind sets the
    // flags of the earlier ones too.
    bool isBehindAlias = false, isBehindAttribute = false, isBehindMember = false;
    int32_t last = 0;
    content->ForEachChild([&](IAstNode& item) {
        int32_t start = item.StartOffset().value_or(last);
        // Branches of a condition are alternatives to one another, so the order starts afresh in
        // each. A `using` behind `#else` is not blamed for a class in the branch before it.
        if (reader.BeginsOtherBranch(last, start)) isBehindAlias = isBehindAttribute = isBehindMember = false;
        last = start;
        switch (item.Id()) {
            case NodeId::ExternalAliasDirectiveSection:
                // The marks of 6 and 5 characters fit the words `extern` and `using`.
                if (isBehindAlias) ReportAt(state, Name::CSharpParseErrorExternAliasDirectiveOrder, item, 6);
                break;
            case NodeId::UsingDirectiveSection:
                isBehindAlias = true;
                if (isBehindAttribute) ReportAt(state, Name::CSharpParseErrorUsingDirectiveOrder, item, 5);
                break;
            case NodeId::AttributeSection:
                isBehindAlias = isBehindAttribute = true;
                if (isBehindMember) ReportAt(state, Name::CSharpParseErrorGlobalAttributeOrder, item);
                break;
            case 0:
                break;
            default:
                // A member closes all the earlier sections: in `class A {} using B;` the class
                // sets isBehindAttribute, and the `using` is then reported.
                isBehindAlias = isBehindAttribute = isBehindMember = true;
        }
        return true;
    });
}

void FinishTypeInNamespace(ParserState& state) {
    // A type directly in a namespace is internal by default. Nested types get Private from
    // FinishMembers instead, so this step is not for them.
    GiveAccess(LastNode(state), Modifiers::Assembly);
    AttachDocumentation(state);
}

void FinishStrayMember(ParserState& state) {
    AttachDocumentation(state);
    // The member stays in the tree with its documentation, and the error marks just its first
    // character.
    if (const auto* member = LastNode(state)) ReportAt(state, Name::CSharpParseErrorMemberWithoutType, *member);
}

}  // namespace veltramond::languages::csharp
