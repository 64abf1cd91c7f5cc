/*
 * Turns what the C# grammar has matched into syntax nodes. A construction function gets the
 * labelled matches of a rule, with the inner nodes already built, and makes a new node or
 * completes one of those; new nodes live in the arena of the matches. Some nodes are finished in
 * steps: array ranks, creations and members come first without their type, which MakeTypedCreation
 * and MakeTypedMember add later. MakeOperation receives a flat row of operations and nests them by
 * how tightly they bind.
 */
#include "languages/dotnet/csharp/grammar/tree_construction.h"

#include "languages/dotnet/services/dotnet_grammar.h"
#include "languages/dotnet/services/type_construction.h"
#include "languages/dotnet/syntax/expressions.h"
#include "languages/dotnet/syntax/member_declarations.h"
#include "languages/dotnet/syntax/patterns.h"
#include "languages/dotnet/syntax/statements.h"
#include "text/parsing/default_ast_node.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace veltramond::languages::csharp {

using namespace dotnet;
using text::parsing::AstNodeMatch;

namespace {

/// Calls the function with each node of that class which a label has matched.
template <class TNode, class Function>
void ForEach(const AstNodeMatchCollection& matches, std::u16string_view label, Function function) {
    auto* match = matches.Find(label);
    if (!match) return;
    match->ForEachChild([&](IAstNode& node) {
        if (auto* typed = dynamic_cast<TNode*>(&node)) function(*typed);
        return true;
    });
}

// The matched value is a local string here, so the view that is returned has to point to the copy
// in the arena. A missing label or value gives an empty view.
std::u16string_view FindText(const AstNodeMatchCollection& matches, std::u16string_view label) {
    auto* match = matches.Find(label);
    auto text = match ? match->Value() : std::nullopt;
    return text ? matches.Arena().MakeName(*text) : std::u16string_view();
}

template <class TNode>
TNode& MakeNode(const AstNodeMatchCollection& matches) {
    return matches.Make<TNode>();
}

/// The dimensions of an array, as a counting rule has written them.
int32_t RankOf(const IAstNode& node) {
    int32_t rank = 0;
    // Reads the value as a decimal number, so `12` is 1 * 10 + 2. It must consist of digits. A
    // node without a value has one dimension.
    for (char16_t digit : node.Value().value_or(u"1")) rank = rank * 10 + (digit - u'0');
    return rank;
}

void CoverEnd(IAstNode& node, const IAstNode* last) {
    // Moves the end outwards but not back, and leaves it alone when the last node is missing or
    // has no end.
    if (last && last->EndOffset()) node.SetEndOffset(std::max(node.EndOffset().value_or(0), *last->EndOffset()));
}

}  // namespace

// Names and types

IAstNode* MakeSimpleName(const AstNodeMatchCollection& matches) {
    auto& name = MakeNode<SimpleName>(matches);
    // Relies on the identifier being the first match of the rule and having a value.
    name.text = matches.Arena().MakeName(*matches[0].Value());
    return &name;
}

IAstNode* MakeTypeName(const AstNodeMatchCollection& matches) {
    auto& name = MakeNode<QualifiedName>(matches);
    std::u16string_view alias = FindText(matches, u"alias");
    // `global` becomes a flag and not an alias: `global::System.IO` has isGlobal set, an empty
    // alias, and the identifiers System and IO.
    name.isGlobal = alias == u"global";
    if (!name.isGlobal) name.alias = alias;
    if (auto* first = FindNode<SimpleName>(matches, u"first")) name.identifiers.Add(matches.Arena(), first);
    ForEach<SimpleName>(matches, u"more",
                        [&](SimpleName& identifier) { name.identifiers.Add(matches.Arena(), &identifier); });
    return &name;
}

IAstNode* MakeType(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    auto* suffixes = matches.Find(u"suffixes");
    if (!type || !suffixes || !suffixes->HasChildren()) return type;
    // The suffixes are applied from left to right, and their order has a meaning: what `?` does
    // depends on the ranks that came before it.
    suffixes->ForEachChild([&](IAstNode& suffix) {
        std::u16string text = suffix.Value().value_or(u"");
        if (text == u"*") {
            ++type->pointerLevel;
        } else if (text != u"?") {
            // What is neither `*` nor `?` is a rank, so `int[,][]` adds 2 and then 1.
            type->arrayRankSpecifiers.Add(matches.Arena(), RankOf(suffix));
        } else if (type->arrayRankSpecifiers.empty()) {
            // In `int?[]` no rank is there yet, so the type is wrapped, and the rank that follows
            // goes to the wrapper. In `string[]?` the rank has come first, and the mark does no
            // more than move the end of the type.
            type = &MakeNullable(matches.Arena(), *type);
        }
        // Comes after the wrapping, so that a new nullable type also reaches to the end of its
        // suffix.
        CoverEnd(*type, &suffix);
        return true;
    });
    return type;
}

IAstNode* MakeTupleElement(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    // The name is kept on the type itself, as a tuple element has no node of its own. It is empty
    // for an element without a name.
    if (type) type->elementName = FindText(matches, u"name");
    return type;
}

IAstNode* MakeTupleType(const AstNodeMatchCollection& matches) {
    auto& tuple = MakeTuple(matches.Arena());
    // This node does not come from the matches, so its range is set by hand.
    tuple.SetStartOffset(matches.StartOffset());
    tuple.SetEndOffset(matches.EndOffset());
    ForEach<QualifiedName>(matches, u"elements", [&](QualifiedName& element) {
        // The elements become type arguments of the last identifier, which MakeTuple has to have
        // put there.
        tuple.identifiers.back()->typeArguments.Add(matches.Arena(), &element);
    });
    return &tuple;
}

IAstNode* MakeUnboundArguments(const AstNodeMatchCollection& matches) {
    auto& list = MakeNode<text::parsing::DefaultAstNode>(matches);
    // There is one argument more than there are commas: `Dictionary<,>` has one comma and two
    // arguments.
    int32_t count = 1;
    if (auto* commas = matches.Find(u"commas")) {
        commas->ForEachChild([&count](IAstNode&) {
            ++count;
            return true;
        });
    }
    std::vector<IAstNode*> names;
    // Empty names stand for the open arguments, so that their number can still be read from the
    // tree.
    for (; count > 0; --count) names.push_back(&matches.Arena().MakeNode<QualifiedName>());
    list.AddChildren(names);
    return &list;
}

IAstNode* MakeFunctionPointer(const AstNodeMatchCollection& matches) {
    // A function pointer is represented as `global::System.Void*`. Its parameter and return types
    // are not kept in the tree.
    auto& name = QualifiedName::Make(matches.Arena(), u"System.Void");
    name.isGlobal = true;
    name.pointerLevel = 1;
    name.SetStartOffset(matches.StartOffset());
    name.SetEndOffset(matches.EndOffset());
    return &name;
}

// Expressions

namespace {

/// The higher the level, the tighter an operation binds.
int32_t LevelOf(const IAstNode& operation) {
    switch (operation.Id()) {
        case DotNetAstNodeId::SwitchExpression:
        case DotNetAstNodeId::ObjectCreationExpression:
            return 11;
        case DotNetAstNodeId::BinaryOperatorExpression:
            break;
        default:
            return 7;
    }
    switch (static_cast<const BinaryOperatorExpression&>(operation).operatorKind) {
        case OperatorKind::Range:
            return 12;
        case OperatorKind::Multiplication:
        case OperatorKind::Division:
        case OperatorKind::Modulus:
            return 10;
        case OperatorKind::Addition:
        case OperatorKind::Subtraction:
            return 9;
        case OperatorKind::LeftShift:
        case OperatorKind::RightShift:
            return 8;
        case OperatorKind::ValueEquality:
        case OperatorKind::ValueInequality:
            return 6;
        case OperatorKind::BitwiseAnd:
            return 5;
        case OperatorKind::ExclusiveOr:
            return 4;
        case OperatorKind::BitwiseOr:
            return 3;
        case OperatorKind::ConditionalAnd:
            return 2;
        case OperatorKind::ConditionalOr:
            return 1;
        case OperatorKind::NullCoalescing:
            return 0;
        default:
            return 7;
    }
}

void SetFirstOperand(IAstNode& operation, Expression* operand) {
    switch (operation.Id()) {
        case DotNetAstNodeId::BinaryOperatorExpression:
            static_cast<BinaryOperatorExpression&>(operation).leftExpression = operand;
            break;
        case DotNetAstNodeId::IsTypeOfExpression:
            static_cast<IsTypeOfExpression&>(operation).childExpression = operand;
            break;
        case DotNetAstNodeId::IsPatternExpression:
            static_cast<IsPatternExpression&>(operation).childExpression = operand;
            break;
        case DotNetAstNodeId::TryCastExpression:
            static_cast<TryCastExpression&>(operation).childExpression = operand;
            break;
        case DotNetAstNodeId::SwitchExpression:
            static_cast<SwitchExpression&>(operation).expression = operand;
            break;
        case DotNetAstNodeId::ObjectCreationExpression:
            static_cast<ObjectCreationExpression&>(operation).sourceExpression = operand;
            break;
    }
    // The left operand stands before the operator, so the operation has to begin where the operand
    // does. Without an operand it keeps its own start.
    if (operand) operation.SetStartOffset(operand->StartOffset());
}

}  // namespace

IAstNode* MakeOperation(const AstNodeMatchCollection& matches) {
    auto* first = matches.Find(u"exp");
    auto* rest = matches.Find(u"rest");
    // A lone operand is returned as it is, without a node around it.
    if (!rest || !rest->HasChildren()) return first ? &first->Node() : nullptr;

    // Operations whose right operand may still grow. Each binds tighter than the one before it.
    struct OpenOperation {
        BinaryOperatorExpression& node;
        int32_t level;
    };
    std::vector<OpenOperation> open;
    auto* operand = first ? dynamic_cast<Expression*>(&first->Node()) : nullptr;
    // Ends the innermost open operation: the current operand becomes its right side, and the
    // operation itself becomes the operand for whatever is around it.
    auto close = [&] {
        auto& operation = open.back().node;
        operation.rightExpression = operand;
        CoverEnd(operation, operand);
        operand = &operation;
        open.pop_back();
    };
    rest->ForEachChild([&](IAstNode& node) {
        // Open operations that bind at least as tightly are closed first, so `a - b - c` becomes
        // `(a - b) - c`. In `a + b * c`, the 10 of `*` does not close the 9 of `+`: b becomes the
        // left operand of `*`, and the closing at the end gives `a + (b * c)`.
        int32_t level = LevelOf(node);
        while (!open.empty() && open.back().level >= level) close();
        SetFirstOperand(node, operand);
        if (node.Id() == DotNetAstNodeId::BinaryOperatorExpression) {
            auto& operation = static_cast<BinaryOperatorExpression&>(node);
            // The rule has stored the next operand on the right. It is taken up again as the
            // current one, because a tighter operation may still claim it; close then sets the
            // final right side.
            operand = operation.rightExpression;
            open.push_back({operation, level});
        } else {
            // The other kinds do not wait for a right operand. With the left one set they are
            // complete, and serve as the operand of what follows.
            operand = static_cast<Expression*>(&node);
        }
        return true;
    });
    while (!open.empty()) close();
    return operand;
}

IAstNode* MakeTupleOrValue(const AstNodeMatchCollection& matches) {
    std::vector<TupleLiteralDeclarator*> elements;
    ForEach<TupleLiteralDeclarator>(matches, u"elements",
                                    [&](TupleLiteralDeclarator& element) { elements.push_back(&element); });
    // `(x)` is a value in parentheses. One element with a name, several elements or none at all
    // make a tuple.
    if (elements.size() == 1 && !elements[0]->name) {
        auto& value = MakeNode<ParenthesizedExpression>(matches);
        value.childExpression = elements[0]->initializer;
        return &value;
    }
    auto& tuple = MakeNode<TupleLiteralDeclaration>(matches);
    for (auto* element : elements) tuple.declarators.Add(matches.Arena(), element);
    return &tuple;
}

IAstNode* MakeAliasedName(const AstNodeMatchCollection& matches) {
    auto& access = MakeNode<MemberAccess>(matches);
    std::u16string_view alias = FindText(matches, u"alias");
    // As in type names, `global` is not stored as an alias but has a marking of its own, here the
    // kind of access.
    if (alias == u"global") {
        access.kind = MemberAccessKind::Global;
    } else {
        access.alias = alias;
    }
    access.name = FindNode<SimpleName>(matches, u"name");
    return &access;
}

IAstNode* MakeArrayCreation(const AstNodeMatchCollection& matches) {
    auto& arena = matches.Arena();
    auto& creation = MakeNode<ObjectCreationExpression>(matches);
    // A placeholder that carries the ranks until the element type is known. It is an empty range
    // at the start of the brackets, and MakeTypedCreation replaces it.
    creation.type = &MakeNode<QualifiedName>(matches);
    creation.type->SetEndOffset(matches.StartOffset());
    int32_t dimensionCount = 0;
    ForEach<Expression>(matches, u"sizes", [&](Expression& size) {
        auto& argument = arena.MakeNode<Argument>();
        argument.SetStartOffset(size.StartOffset());
        argument.SetEndOffset(size.EndOffset());
        argument.expression = &size;
        creation.arguments.Add(arena, &argument);
        ++dimensionCount;
    });
    // The sizes in the first brackets make one rank together. `[3, 4][]` has two sizes and one
    // further pair of brackets, which gives the ranks 2 and 1, with 3 and 4 as arguments.
    if (dimensionCount > 0) creation.type->arrayRankSpecifiers.Add(arena, dimensionCount);
    if (auto* ranks = matches.Find(u"ranks")) {
        ranks->ForEachChild([&](IAstNode& rank) {
            creation.type->arrayRankSpecifiers.Add(arena, RankOf(rank));
            return true;
        });
    }
    creation.initializer = FindNode<InitializerExpression>(matches, u"initializer");
    return &creation;
}

IAstNode* MakeTypedCreation(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    auto* creation = FindNode<ObjectCreationExpression>(matches, u"creation");
    // A type with nothing usable behind it still gets a creation, so that the type stays in the
    // tree.
    if (!creation) creation = &MakeNode<ObjectCreationExpression>(matches);
    // An array has its sizes there.
    if (type && creation->type)
        for (int32_t rank : creation->type->arrayRankSpecifiers) type->arrayRankSpecifiers.Add(matches.Arena(), rank);
    // Has to come after the ranks were copied, as this drops the placeholder that holds them.
    creation->type = type;
    return creation;
}

IAstNode* MakeCreation(const AstNodeMatchCollection& matches) {
    auto* creation = FindNode<ObjectCreationExpression>(matches, u"creation");
    // Without a creation, an empty one covers the match, so there is a node even for unfinished
    // code.
    if (!creation) return &MakeNode<ObjectCreationExpression>(matches);
    // The match begins before the creation that was built inside it, so the node is widened to the
    // start.
    creation->SetStartOffset(matches.StartOffset());
    return creation;
}

// Declarations

IAstNode* TypeParametersConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    // Moves the constraints to the parameters that they name. In `<T, U> where U : class, new()`
    // the clause has the value U, so the second parameter gets two flags and the first stays as it
    // is. A clause whose name fits no parameter has no effect. Without parameters the result is
    // null.
    auto* parameters = matches.Find(u"typeParameters");
    auto* constraints = matches.Find(u"constraints");
    if (!parameters || !parameters->HasChildren()) return nullptr;
    if (!constraints || !constraints->HasChildren()) return &parameters->Node();
    parameters->ForEachChild([&](IAstNode& node) {
        auto* parameter = dynamic_cast<TypeParameter*>(&node);
        bool isFirst = true;
        constraints->ForEachChild([&](IAstNode& clause) {
            // The first clause with the name of the parameter is used, and later ones for the same
            // name are passed over. Returning true merely goes on to the next clause.
            if (!parameter || !isFirst || clause.Value() != parameter->name) return true;
            isFirst = false;
            clause.ForEachChild([&](IAstNode& constraint) {
                // A type is recognised by its node and the special constraints by their word.
                // Other words are ignored.
                if (auto* type = dynamic_cast<QualifiedName*>(&constraint)) {
                    parameter->typeConstraints.Add(matches.Arena(), type);
                } else if (constraint.Value() == u"class") {
                    parameter->hasReferenceTypeConstraint = true;
                } else if (constraint.Value() == u"struct") {
                    parameter->hasNotNullableValueTypeConstraint = true;
                } else if (constraint.Value() == u"new") {
                    parameter->hasDefaultConstructorConstraint = true;
                }
                return true;
            });
            return true;
        });
        return true;
    });
    return &parameters->Node();
}

IAstNode* MakeAttributeTarget(const AstNodeMatchCollection& matches) {
    constexpr std::pair<std::u16string_view, std::u16string_view> Targets[] = {
        {u"assembly", u"Assembly"}, {u"module", u"Module"}, {u"field", u"Field"},
        {u"event", u"Event"},       {u"method", u"Method"}, {u"param", u"Parameter"},
        {u"return", u"Return"},     {u"type", u"Type"},     {u"property", u"Property"},
    };
    auto& node = MakeNode<text::parsing::DefaultAstNode>(matches);
    std::u16string word = matches[0].Value().value_or(u"");
    // A word that is not in the list stays as it was written. The loop can go on after a hit,
    // because the new names begin with a capital and so match none of the targets.
    for (auto [target, name] : Targets)
        if (target == word) word = name;
    node.SetValue(matches.Arena().MakeText(word));
    return &node;
}

namespace {

void AddInterface(const AstNodeMatchCollection& matches, AstList<QualifiedName*>& implements, SimpleName* member) {
    auto* interface = FindNode<QualifiedName>(matches, u"interface");
    if (!interface || interface->identifiers.empty()) return;
    // The member becomes the last identifier: for `void IDisposable.Dispose()` the list gets
    // `IDisposable.Dispose`. The same name node then belongs to both the member and this entry.
    if (member) interface->identifiers.Add(matches.Arena(), member);
    implements.Add(matches.Arena(), interface);
}

}  // namespace

IAstNode* MakeTypedMember(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    auto* member = FindNode<TypeMemberDeclaration>(matches, u"member");
    // A type with no member behind it gives no node.
    if (!member) return nullptr;
    // The member was built without the type before it, so its range is widened to the whole match.
    member->SetStartOffset(matches.StartOffset());
    ReturnTypeDeclaration* returnType = nullptr;
    // Fields need no return type, as their declarators take the type directly. For the others, the
    // wrapper has the range of the type and not of the member.
    if (type && member->Kind() != TypeMemberDeclarationKind::Field) {
        returnType = &matches.Arena().MakeNode<ReturnTypeDeclaration>();
        returnType->SetStartOffset(type->StartOffset());
        returnType->SetEndOffset(type->EndOffset());
        returnType->type = type;
    }
    switch (member->Kind()) {
        case TypeMemberDeclarationKind::Field:
            // In `int a, b` there is one type node, which both declarators share.
            for (auto* declarator : static_cast<FieldDeclaration*>(member)->declarators) declarator->type = type;
            break;
        case TypeMemberDeclarationKind::Method: {
            auto& method = *static_cast<MethodDeclaration*>(member);
            method.returnType = returnType;
            AddInterface(matches, method.implements, method.name);
            break;
        }
        case TypeMemberDeclarationKind::Property: {
            auto& property = *static_cast<PropertyDeclaration*>(member);
            property.type = returnType;
            AddInterface(matches, property.implements, property.name);
            break;
        }
        case TypeMemberDeclarationKind::Operator:
            static_cast<OperatorDeclaration*>(member)->returnType = returnType;
            break;
        default:
            break;
    }
    return member;
}

IAstNode* MakeDeconstruction(const AstNodeMatchCollection& matches) {
    auto& declaration = MakeNode<LocalVariableDeclaration>(matches);
    auto* initializer = FindNode<Expression>(matches, u"initializer");
    int32_t element = 0;
    auto declare = [&](SimpleName& name) {
        auto& declarator = matches.Arena().MakeNode<VariableDeclarator>();
        declarator.SetStartOffset(name.StartOffset());
        declarator.SetEndOffset(name.EndOffset());
        // Counted from 1. In `var (a, (b, c)) = pair`, a has 1, while b and c both have 2.
        declarator.tupleElement = element;
        declarator.name = &name;
        // The declarators share the whole initializer, and tupleElement tells which part of its
        // value is meant.
        declarator.initializer = initializer;
        declaration.declarators.Add(matches.Arena(), &declarator);
    };
    // Those in inner parentheses are parts of one element.
    ForEach<IAstNode>(matches, u"names", [&](IAstNode& part) {
        ++element;
        // Looks for names at whatever depth of parentheses, with a stack instead of recursion.
        std::vector<IAstNode*> waiting{&part};
        while (!waiting.empty()) {
            IAstNode& node = *waiting.back();
            waiting.pop_back();
            if (auto* name = dynamic_cast<SimpleName*>(&node)) {
                declare(*name);
                continue;
            }
            auto inner = node.Children();
            // Pushed in reverse, so that the first child is taken first and the declarators keep
            // the order of the text.
            waiting.insert(waiting.end(), inner.rbegin(), inner.rend());
        }
    });
    return &declaration;
}

}  // namespace veltramond::languages::csharp
