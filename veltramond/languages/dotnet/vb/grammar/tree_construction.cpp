/*
 * Builds the syntax nodes that need more than setting properties from labelled matches. Each
 * function for the grammar finds its parts by label, so a label renamed in a rule must be renamed
 * here too, and returns one node for the whole match. Several of them complete and return a node
 * that an earlier rule has made instead of creating one. For variables, the marks `?` and `()`
 * first become unfinished types, which MergeType later joins with the type behind `As`. Operators
 * arrive as a flat list and get their nesting in MakeOperation.
 */
#include "veltramond/languages/dotnet/vb/grammar/tree_construction.h"

#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/syntax/queries.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/text/parsing/default_ast_node.h"

#include <algorithm>
#include <vector>

namespace veltramond::languages::vb {

using namespace dotnet;

// Names and types

IAstNode* MakeSimpleName(const AstNodeMatchCollection& matches) {
    // The name is stored without its VB decoration: `[Select]` becomes `Select`, and `count%`
    // becomes `count`. The first match must have a value, as it is read without a check.
    auto& name = matches.Make<SimpleName>();
    std::u16string source = *matches[0].Value();
    std::u16string_view text = source;
    if (text.starts_with(u'[')) {
        // Only one bracket may be there if the source is broken, so the closing one is tested
        // separately.
        text.remove_prefix(1);
        if (text.ends_with(u']')) text.remove_suffix(1);
    } else if (text.size() > 1 && std::u16string_view(u"%&@!#$").find(text.back()) != text.npos) {
        // A type character is cut off only if something is left of the name.
        text.remove_suffix(1);
    }
    name.text = matches.Arena().MakeName(text);
    return &name;
}

// Joins the parts of a dotted name in source order. The first part and the rest have separate
// labels, because only the rest is a list.
IAstNode* MakeTypeName(const AstNodeMatchCollection& matches) {
    auto& name = matches.Make<QualifiedName>();
    auto* global = matches.Find(u"global");
    // An optional part can be found and yet be empty, so it counts only if it has children.
    name.isGlobal = global && global->HasChildren();
    if (auto* first = FindNode<SimpleName>(matches, u"first")) name.identifiers.Add(matches.Arena(), first);
    ForEach<SimpleName>(matches, u"more",
                        [&](SimpleName& identifier) { name.identifiers.Add(matches.Arena(), &identifier); });
    return &name;
}

// The result is the type itself with the name written onto it. A name without a type gives null.
IAstNode* MakeTupleElement(const AstNodeMatchCollection& matches) {
    auto* type = FindNode<QualifiedName>(matches, u"type");
    auto* name = FindNode<SimpleName>(matches, u"name");
    if (type && name) type->elementName = name->text;
    return type;
}

// Adds the constraints to a parameter that has been built already. A type is kept as a node, while
// the words `Class`, `Structure` and `New` arrive as lowercase text and become flags.
IAstNode* MakeTypeParameter(const AstNodeMatchCollection& matches) {
    auto* parameter = FindNode<TypeParameter>(matches, u"parameter");
    if (!parameter) return nullptr;
    ForEach<IAstNode>(matches, u"constraints", [&](IAstNode& constraint) {
        if (auto* type = dynamic_cast<QualifiedName*>(&constraint)) {
            parameter->typeConstraints.Add(matches.Arena(), type);
        } else if (constraint.Value() == u"class") {
            parameter->hasReferenceTypeConstraint = true;
        } else if (constraint.Value() == u"structure") {
            parameter->hasNotNullableValueTypeConstraint = true;
        } else if (constraint.Value() == u"new") {
            parameter->hasDefaultConstructorConstraint = true;
        }
    });
    // The node was made before the constraints were read, so its end has to be moved behind them.
    parameter->SetEndOffset(matches.EndOffset());
    return parameter;
}

// Variables

namespace {

/// The type of a variable: what stands behind `As`, with what the modifier behind the name adds.
QualifiedName* MergeType(AstArena& arena, QualifiedName* type, QualifiedName* modifier) {
    // With no type behind `As`, the mark alone is the type; with no mark, the type stays as it is.
    // If both are missing, the result is null.
    if (!modifier) return type;
    if (!type) return modifier;
    // Only the mark for `?` has identifiers. For `a? As Integer` the type becomes the argument of
    // `System.Nullable`, and ranks as in `a?()` are on the mark already.
    if (!modifier->identifiers.empty()) {
        modifier->identifiers.back()->typeArguments.Add(arena, type);
        return modifier;
    }
    // A mark for an array only has ranks, so they go onto the type itself. This changes the node
    // in place, which is why variables declared together need copies.
    for (int32_t rank : modifier->arrayRankSpecifiers) type->arrayRankSpecifiers.Add(arena, rank);
    return type;
}

/// The type for one more variable. A copy is made level by level, so that one which nobody would write is shared.
QualifiedName* CopyType(AstArena& arena, QualifiedName* type) {
    constexpr int32_t LongestType = 10'000;
    return !type || type->Length() > LongestType ? type : &type->Clone(arena);
}

}  // namespace

// Makes `System.Nullable` still without its type argument, which MergeType adds. The node is made
// from the arena alone, so it gets its source range by hand.
IAstNode* MakeNullableMark(const AstNodeMatchCollection& matches) {
    auto& type = QualifiedName::Make(matches.Arena(), u"System.Nullable");
    type.isGlobal = true;
    if (const auto* array = FindNode<QualifiedName>(matches, u"array"))
        for (int32_t rank : array->arrayRankSpecifiers) type.arrayRankSpecifiers.Add(matches.Arena(), rank);
    SetRange(type, matches);
    return &type;
}

// Leaves the identifiers empty, which is how MergeType recognizes an array mark. Sizes count only
// by their number: `(3, 4)` gives rank 2, and a list without children gives rank 1.
IAstNode* MakeArrayMark(const AstNodeMatchCollection& matches) {
    auto& type = matches.Make<QualifiedName>();
    if (matches.Find(u"sizes")) type.arrayRankSpecifiers.Add(matches.Arena(), std::max(CountChildren(matches, u"sizes"), 1));
    AddRanks(matches, u"ranks", type);
    return &type;
}

// Spreads one type and one initializer over all names before them: `Dim a, b(), c As Integer`
// gives three declarators, of which only `b` is an array.
IAstNode* MakeVariables(const AstNodeMatchCollection& matches) {
    auto* declared = FindNode<VariableDeclarator>(matches, u"declared");
    auto& list = matches.Make<text::parsing::DefaultAstNode>();
    std::vector<IAstNode*> variables;
    // The last one takes the original.
    QualifiedName* type = declared ? declared->type : nullptr;
    int32_t restCount = CountChildren(matches, u"names");
    ForEach<VariableDeclarator>(matches, u"names", [&](VariableDeclarator& variable) {
        // For three names the counter goes 2, 1, 0, so the first two get copies. The original has
        // to come last, because MergeType may change it, and a copy made afterwards would carry
        // the mark of another variable.
        bool isLast = --restCount == 0;
        variable.type = MergeType(matches.Arena(), isLast ? type : CopyType(matches.Arena(), type), variable.type);
        if (declared) {
            // The variables all point to the same initializer node; only the type is copied.
            variable.initializer = declared->initializer;
            CoverEnd(variable, declared);
        }
        variables.push_back(&variable);
    });
    // The list only carries the variables to the rule that takes its children.
    list.AddChildren(variables);
    return &list;
}

// Completes a parameter whose name was read before its type. The type is replaced even if neither
// a type nor a mark was found, and is null then.
IAstNode* MakeParameter(const AstNodeMatchCollection& matches) {
    auto* parameter = FindNode<ParameterDeclaration>(matches, u"parameter");
    if (!parameter) return nullptr;
    parameter->type =
        MergeType(matches.Arena(), FindNode<QualifiedName>(matches, u"type"), FindNode<QualifiedName>(matches, u"modifier"));
    parameter->SetEndOffset(matches.EndOffset());
    return parameter;
}

// Packs the variable of a loop into a declaration expression, so that it can stand where a loop
// also accepts an expression. Both nodes cover the whole match.
IAstNode* MakeLoopVariable(const AstNodeMatchCollection& matches) {
    auto& expression = matches.Make<VariableDeclarationExpression>();
    auto& variable = matches.Make<VariableDeclarator>();
    variable.name = FindNode<SimpleName>(matches, u"name");
    variable.type =
        MergeType(matches.Arena(), FindNode<QualifiedName>(matches, u"type"), FindNode<QualifiedName>(matches, u"modifier"));
    expression.declarators.Add(matches.Arena(), &variable);
    return &expression;
}

// Takes apart what was parsed as a call: `a(3, 4)` gives the variable `a`, the sizes 3 and 4, and
// rank 2. Only the outermost call is undone, so in `rows(1)(5)` the variable is `rows(1)`. Without
// a call there are no sizes and no rank.
IAstNode* MakeReallocateClause(const AstNodeMatchCollection& matches) {
    auto& clause = matches.Make<ArrayReallocateClause>();
    clause.variableName = FindNode<Expression>(matches, u"variable");
    auto* call = dynamic_cast<InvocationExpression*>(clause.variableName);
    if (!call) return &clause;
    // The sizes look like arguments.
    clause.variableName = call->targetExpression;
    for (auto* argument : call->arguments)
        if (argument->expression) clause.arguments.Add(matches.Arena(), argument->expression);
    // The rank counts the arguments and not the sizes kept above, so an omitted argument still
    // counts. Empty parentheses give rank 1.
    clause.arrayRankSpecifiers.Add(matches.Arena(), std::max(int32_t(call->arguments.size()), 1));
    return &clause;
}

// Expressions

namespace {

// Only the order of the values matters, as they are compared with each other. Not and Sign are for
// operators before a value and are chosen in MakeOperation; LevelOf does not return them.
enum Level : int32_t {
    Xor = 1,
    Or,
    And,
    Not,
    Comparison,
    Shift,
    Joining,
    Sum,
    Remainder,
    WholeQuotient,
    Product,
    Sign,
    Power
};

/// The higher the level, the tighter an operation binds.
Level LevelOf(OperatorKind kind) {
    switch (kind) {
        case OperatorKind::ExclusiveOr:
            return Xor;
        case OperatorKind::ConditionalOr:
            return Or;
        case OperatorKind::ConditionalAnd:
            return And;
        case OperatorKind::LeftShift:
        case OperatorKind::RightShift:
            return Shift;
        case OperatorKind::StringConcatenation:
            return Joining;
        case OperatorKind::Addition:
        case OperatorKind::Subtraction:
            return Sum;
        case OperatorKind::Modulus:
            return Remainder;
        case OperatorKind::IntegerDivision:
            return WholeQuotient;
        case OperatorKind::Multiplication:
        case OperatorKind::Division:
            return Product;
        case OperatorKind::Exponentiation:
            return Power;
        // Every kind not listed counts as a comparison, so a new operator with another binding
        // needs its own case.
        default:
            return Comparison;
    }
}

}  // namespace

// Nests a flat list of operations by their levels with a stack. For `a + b * c = d`, `+` (8) and
// then `*` (11) stay open; `=` (5) closes `*` with `c`, then `+` with that product, and takes the
// sum as its left side. The result is `(a + b * c) = d`. Nodes are rewired, not created.
IAstNode* MakeOperation(const AstNodeMatchCollection& matches) {
    // Operations whose last operand may still grow. An operator before a value is one, too: `Not a = b`.
    struct OpenOperation {
        Expression& node;
        // Refers to the field of the node that takes the last operand, so unary and binary
        // operations can be closed in the same way.
        Expression*& operand;
        Level level;
    };
    std::vector<OpenOperation> open;
    Expression* operand = nullptr;
    auto take = [&](Expression* value) {
        operand = value;
        // Operators before a value come with their operand attached. They are opened again, since
        // a tighter operator may follow: `-a ^ b` has to become `-(a ^ b)`, but `-a * b` becomes
        // `(-a) * b`.
        while (operand && operand->Id() == DotNetAstNodeId::UnaryOperatorExpression) {
            auto& operation = static_cast<UnaryOperatorExpression&>(*operand);
            open.push_back(
                {operation, operation.childExpression, operation.operatorKind == OperatorKind::Negation ? Not : Sign});
            operand = operation.childExpression;
        }
    };
    auto close = [&] {
        auto& operation = open.back();
        operation.operand = operand;
        CoverEnd(operation.node, operand);
        // The closed operation becomes the operand of the next one. This must happen before the
        // pop, which ends the life of the entry that is read here.
        operand = &operation.node;
        open.pop_back();
    };
    auto* first = matches.Find(u"exp");
    auto* rest = matches.Find(u"rest");
    // With a single value there is nothing to rearrange, and an operator before it already has the
    // right operand.
    if (!rest || !rest->HasChildren()) return first ? &first->Node() : nullptr;
    take(FindNode<Expression>(matches, u"exp"));
    ForEach<BinaryOperatorExpression>(matches, u"rest", [&](BinaryOperatorExpression& operation) {
        // Closing at an equal level too makes operators group from the left: `a - b - c` becomes
        // `(a - b) - c`.
        Level level = LevelOf(operation.operatorKind);
        while (!open.empty() && open.back().level >= level) close();
        operation.leftExpression = operand;
        if (operand) operation.SetStartOffset(operand->StartOffset());
        auto* right = operation.rightExpression;
        // The operation goes onto the stack before its right operand is taken, so that a sign in
        // front of that operand lies above it and is closed first.
        open.push_back({operation, operation.rightExpression, level});
        take(right);
    });
    while (!open.empty()) close();
    return operand;
}

// `TypeOf x IsNot T` has no node of its own and becomes the negation of `TypeOf x Is T`.
IAstNode* MakeTypeTest(const AstNodeMatchCollection& matches) {
    auto& test = matches.Make<IsTypeOfExpression>();
    test.childExpression = FindNode<Expression>(matches, u"value");
    test.type = FindNode<QualifiedName>(matches, u"type");
    if (FindText(matches, u"operator") != u"IsNot") return &test;
    auto& negation = matches.Make<UnaryOperatorExpression>();
    negation.operatorKind = OperatorKind::Negation;
    negation.childExpression = &test;
    return &negation;
}

// Completes a join with its keys. A single `a.X Equals b.X` gives the two keys directly, while
// several pairs joined by `And` are gathered into one object for each side.
IAstNode* MakeJoin(const AstNodeMatchCollection& matches) {
    auto* join = FindNode<JoinQueryOperator>(matches, u"join");
    if (!join) return nullptr;
    join->SetEndOffset(matches.EndOffset());
    auto& arena = matches.Arena();
    std::vector<BinaryOperatorExpression*> pairs;
    ForEach<BinaryOperatorExpression>(matches, u"conditions",
                                      [&](BinaryOperatorExpression& pair) { pairs.push_back(&pair); });
    if (pairs.size() == 1) {
        join->leftKeyExpression = pairs[0]->leftExpression;
        join->rightKeyExpression = pairs[0]->rightExpression;
        return join;
    }
    // The pointer to a member chooses the side, so both objects list their keys in the same order
    // of pairs. A key that could not be read is left out.
    auto makeKeys = [&](Expression* BinaryOperatorExpression::*side) {
        auto& keys = arena.MakeNode<ObjectCreationExpression>();
        keys.initializer = &arena.MakeNode<InitializerExpression>();
        for (auto* pair : pairs)
            if (pair->*side) keys.initializer->initializers.Add(arena, pair->*side);
        return &keys;
    };
    join->leftKeyExpression = makeKeys(&BinaryOperatorExpression::leftExpression);
    join->rightKeyExpression = makeKeys(&BinaryOperatorExpression::rightExpression);
    return join;
}

// Declarations

namespace {

// Adds an attribute to the given section and returns it, so that the caller can add arguments. The
// name is marked as global, so that a namespace in the parsed code cannot hide it.
Attribute& MakeAttribute(const AstNodeMatchCollection& matches, AttributeSection& section, std::u16string_view typeName) {
    auto& attribute = matches.Make<Attribute>();
    attribute.type = &QualifiedName::Make(matches.Arena(), typeName);
    attribute.type->isGlobal = true;
    section.attributes.Add(matches.Arena(), &attribute);
    return attribute;
}

}  // namespace

// Marks a VB `Module` with the attribute that the VB compiler also puts on modules.
IAstNode* MakeModuleAttribute(const AstNodeMatchCollection& matches) {
    auto& section = matches.Make<AttributeSection>();
    MakeAttribute(matches, section, u"Microsoft.VisualBasic.CompilerServices.StandardModuleAttribute");
    return &section;
}

// Turns a `Declare` statement into an external method with a DllImport attribute, the form in
// which .NET knows such methods.
IAstNode* MakeExternalMethod(const AstNodeMatchCollection& matches) {
    auto& method = matches.Make<MethodDeclaration>();
    method.modifiers = Modifiers::External;
    method.name = FindNode<SimpleName>(matches, u"name");
    method.returnType = FindNode<ReturnTypeDeclaration>(matches, u"type");
    ForEach<ParameterDeclaration>(matches, u"parameters", [&](ParameterDeclaration& parameter) {
        method.parameters.Add(matches.Arena(), &parameter);
    });
    auto& section = matches.Make<AttributeSection>();
    auto& attribute = MakeAttribute(matches, section, u"System.Runtime.InteropServices.DllImportAttribute");
    // The library comes first, because the attribute takes it through its constructor, and the
    // named settings follow. Parts that the declaration leaves out add no argument.
    for (auto [label, name] : {std::pair{u"library", u""}, {u"alias", u"EntryPoint"}, {u"charSet", u"CharSet"}}) {
        auto* value = FindNode<LiteralExpression>(matches, label);
        if (!value) continue;
        auto& argument = matches.Arena().MakeNode<AttributeArgument>();
        // The argument gets the range of its value, since the match as a whole covers the entire
        // declaration.
        argument.SetStartOffset(value->StartOffset());
        argument.SetEndOffset(value->EndOffset());
        argument.name = name;
        argument.expression = value;
        attribute.arguments.Add(matches.Arena(), &argument);
    }
    method.attributeSections.Add(matches.Arena(), &section);
    return &method;
}

// Keeps the path behind `Handles`, such as `button.Click`, as a qualified name, although it names
// an event and not a type.
IAstNode* MakeHandledEvent(const AstNodeMatchCollection& matches) {
    auto& event = matches.Make<QualifiedName>();
    ForEach<SimpleName>(matches, u"names", [&](SimpleName& name) { event.identifiers.Add(matches.Arena(), &name); });
    return &event;
}

}  // namespace veltramond::languages::vb
