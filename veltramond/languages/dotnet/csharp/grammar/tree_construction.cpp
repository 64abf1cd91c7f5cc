/*
 * Builds the C# nodes that need more than copying labelled parts into properties. Each builder
 * finds its parts by label in the matches, makes new nodes in the arena of the matches, and often
 * completes nodes that inner rules have already built instead of replacing them. Operations are
 * the main case: the grammar delivers a flat list, and MakeOperation nests it by the levels of
 * LevelOf, filling in the operands that were left open. The declaration builders likewise add
 * types, interfaces and constraints to members and parameters that were read without them.
 */
#include "veltramond/languages/dotnet/csharp/grammar/tree_construction.h"

#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/text/parsing/default_ast_node.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace veltramond::languages::csharp {

using namespace dotnet;

// Names and types

IAstNode* MakeSimpleName(const AstNodeMatchCollection& matches) {
    // The first match must be a token with a value, since the value is dereferenced without a
    // test.
    auto& name = matches.Make<SimpleName>();
    name.text = matches.Arena().MakeName(*matches[0].Value());
    return &name;
}

IAstNode* MakeTypeName(const AstNodeMatchCollection& matches) {
    auto& name = matches.Make<QualifiedName>();
    std::u16string_view alias = FindText(matches, u"alias");
    // `global::System.String` sets the flag and leaves the alias unset, while `lib::System.String`
    // stores `lib` as the alias.
    name.isGlobal = alias == u"global";
    if (!name.isGlobal) name.alias = alias;
    // Keeps the order of the text: `first` and then `more`, so `System.Text.Rune` gives three
    // identifiers from left to right.
    if (auto* first = FindNode<SimpleName>(matches, u"first")) name.identifiers.Add(matches.Arena(), first);
    ForEach<SimpleName>(matches, u"more",
                        [&](SimpleName& identifier) { name.identifiers.Add(matches.Arena(), &identifier); });
    return &name;
}

IAstNode* MakeTupleElement(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    // The name goes onto the type node itself, so for `(int id, string text)` the two types carry
    // `id` and `text`, and no separate element node is made.
    if (type) type->elementName = FindText(matches, u"name");
    return type;
}

IAstNode* MakeFunctionPointer(const AstNodeMatchCollection& matches) {
    // The signature is dropped: any function pointer becomes `global::System.Void` with one
    // pointer level. The range is still that of the whole source text.
    auto& name = QualifiedName::Make(matches.Arena(), u"System.Void");
    name.isGlobal = true;
    name.pointerLevel = 1;
    SetRange(name, matches);
    return &name;
}

// Expressions

namespace {

/// The higher the level, the tighter an operation binds.
int32_t LevelOf(const IAstNode& operation) {
    // Only the order of the numbers counts. Since 10 is above 9, `a + b * c` multiplies first.
    // What is not a binary operation, such as `is` and `as`, gets 7 together with the comparisons,
    // between shifts (8) and equality (6); `switch` and ObjectCreationExpression with a source
    // bind tighter than multiplication.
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

// Operations are read without what stands to their left; this fills it in. The property differs by
// node type, so a new kind of operation that can follow an operand needs a case here and a level
// in LevelOf.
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
    // The node so far began at its operator. It has to begin where its left operand does, or its
    // range would not cover it.
    if (operand) operation.SetStartOffset(operand->StartOffset());
}

}  // namespace

// Turns the flat list into a tree in one pass, with a stack of binary operations that wait for
// their right side. For `a + b * c`, `+` (9) takes a and waits with b; `*` (10) is tighter, so it
// takes b as its left side and waits with c. At the end `*` closes first and becomes the right
// side of `+`. For `a - b - c` the first `-` closes when the second arrives, because 9 >= 9, and
// becomes its left side.
IAstNode* MakeOperation(const AstNodeMatchCollection& matches) {
    auto* first = matches.Find(u"exp");
    auto* rest = matches.Find(u"rest");
    // Without operations the expression is passed on as it is, so a plain value gets no wrapper.
    if (!rest || !rest->HasChildren()) return first ? &first->Node() : nullptr;

    // Operations whose right operand may still grow. Each binds tighter than the one before it.
    struct OpenOperation {
        BinaryOperatorExpression& node;
        int32_t level;
    };
    std::vector<OpenOperation> open;
    auto* operand = first ? dynamic_cast<Expression*>(&first->Node()) : nullptr;
    // Finishes the innermost waiting operation with the operand built so far; the finished
    // operation then becomes the operand for whatever comes next.
    auto close = [&] {
        auto& operation = open.back().node;
        operation.rightExpression = operand;
        CoverEnd(operation, operand);
        operand = &operation;
        open.pop_back();
    };
    rest->ForEachChild([&](IAstNode& node) {
        // Closes what binds at least as tightly before the new operation takes its left side. This
        // also keeps the levels on the stack strictly rising.
        int32_t level = LevelOf(node);
        while (!open.empty() && open.back().level >= level) close();
        SetFirstOperand(node, operand);
        if (node.Id() == DotNetAstNodeId::BinaryOperatorExpression) {
            auto& operation = static_cast<BinaryOperatorExpression&>(node);
            // The right operand read by the grammar is only provisional: a tighter operation that
            // follows may take it as its own left side.
            operand = operation.rightExpression;
            open.push_back({operation, level});
        } else {
            // Such a node has nothing open on its right, so it is complete at once and does not go
            // onto the stack. In `a * b switch { ... }` the switch (11) takes only b, and the
            // multiplication later gets the switch as its right side.
            operand = static_cast<Expression*>(&node);
        }
        return true;
    });
    while (!open.empty()) close();
    return operand;
}

IAstNode* MakeAliasedName(const AstNodeMatchCollection& matches) {
    auto& access = matches.Make<MemberAccess>();
    std::u16string_view alias = FindText(matches, u"alias");
    // `global::Name` is expressed by the kind alone; the alias is set only for other words.
    if (alias == u"global") {
        access.kind = MemberAccessKind::Global;
    } else {
        access.alias = alias;
    }
    access.name = FindNode<SimpleName>(matches, u"name");
    return &access;
}

// Declarations

IAstNode* TypeParametersConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    // Both labels must come from the same rule. Without type parameters there is no node, and
    // without constraints the parameters are returned untouched; otherwise they are changed in
    // place.
    auto* parameters = matches.Find(u"typeParameters");
    auto* constraints = matches.Find(u"constraints");
    if (!parameters || !parameters->HasChildren()) return nullptr;
    if (!constraints || !constraints->HasChildren()) return &parameters->Node();
    parameters->ForEachChild([&](IAstNode& node) {
        auto* parameter = dynamic_cast<TypeParameter*>(&node);
        bool isFirst = true;
        constraints->ForEachChild([&](IAstNode& clause) {
            // A clause applies when its value is the name of the parameter. Only the first match
            // counts, so a second `where T` for the same T adds nothing.
            if (!parameter || !isFirst || clause.Value() != parameter->name) return true;
            isFirst = false;
            clause.ForEachChild([&](IAstNode& constraint) {
                // For `where T : class, IShape, new()` this adds IShape to the type constraints
                // and sets two flags. A word that none of the branches knows leaves the parameter
                // unchanged.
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
    auto& node = matches.Make<text::parsing::DefaultAstNode>();
    std::u16string word = matches[0].Value().value_or(u"");
    // Translates the C# word, for example `param` to Parameter. A word that is not in the table
    // stays as written. The names begin with a capital and the words do not, so a translated word
    // cannot match a later entry.
    for (auto [target, name] : Targets)
        if (target == word) word = name;
    node.SetValue(matches.Arena().MakeText(word));
    return &node;
}

namespace {

// For `void IShape.Draw()` the interface was read as `IShape`; the member name is added so that
// the stored name is `IShape.Draw`. Without an interface, nothing is recorded.
void AddInterface(const AstNodeMatchCollection& matches, AstList<QualifiedName*>& implements, SimpleName* member) {
    auto* interface = FindNode<QualifiedName>(matches, u"interface");
    if (!interface || interface->identifiers.empty()) return;
    if (member) interface->identifiers.Add(matches.Arena(), member);
    implements.Add(matches.Arena(), interface);
}

}  // namespace

// Completes a member that was read without the type in front of it. Depending on the kind, the
// type goes to the declarators or into a ReturnTypeDeclaration.
IAstNode* MakeTypedMember(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    auto* member = FindNode<TypeMemberDeclaration>(matches, u"member");
    if (!member) return nullptr;
    // The member was read from its name on; its range must now take in the type as well.
    member->SetStartOffset(matches.StartOffset());
    ReturnTypeDeclaration* returnType = nullptr;
    // A field needs no such wrapper, as its declarators hold the type directly. If no type was
    // found, returnType stays null and is passed on as null.
    if (type && member->Kind() != TypeMemberDeclarationKind::Field) {
        returnType = &matches.Arena().MakeNode<ReturnTypeDeclaration>();
        returnType->SetStartOffset(type->StartOffset());
        returnType->SetEndOffset(type->EndOffset());
        returnType->type = type;
    }
    switch (member->Kind()) {
        case TypeMemberDeclarationKind::Field:
            // `int a, b;` has one type node, which both declarators then refer to.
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

// Gives one declarator for each name, all with the same initializer node; tupleElement says which
// part of the value a name comes from. For `var (a, (b, c)) = t` a gets element 1, and b and c
// both get 2. The initializer is null where no value is written.
IAstNode* MakeDeconstruction(const AstNodeMatchCollection& matches) {
    auto& declaration = matches.Make<LocalVariableDeclaration>();
    auto* initializer = FindNode<Expression>(matches, u"initializer");
    int32_t element = 0;
    auto declare = [&](SimpleName& name) {
        auto& declarator = matches.Arena().MakeNode<VariableDeclarator>();
        declarator.SetStartOffset(name.StartOffset());
        declarator.SetEndOffset(name.EndOffset());
        declarator.tupleElement = element;
        declarator.name = &name;
        declarator.initializer = initializer;
        declaration.declarators.Add(matches.Arena(), &declarator);
    };
    // Those in inner parentheses are parts of one element.
    ForEach<IAstNode>(matches, u"names", [&](IAstNode& part) {
        // Counted for each outer part before its names are declared, so the numbers start at 1.
        ++element;
        std::vector<IAstNode*> waiting{&part};
        while (!waiting.empty()) {
            IAstNode& node = *waiting.back();
            waiting.pop_back();
            if (auto* name = dynamic_cast<SimpleName*>(&node)) {
                declare(*name);
                continue;
            }
            auto inner = node.Children();
            // The stack gives back the last entry first, so the children go in reversed and the
            // names are declared in the order of the text.
            waiting.insert(waiting.end(), inner.rbegin(), inner.rend());
        }
    });
    return &declaration;
}

}  // namespace veltramond::languages::csharp
