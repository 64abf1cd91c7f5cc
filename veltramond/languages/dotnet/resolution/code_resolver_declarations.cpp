/*
 * Finds the variables, parameters and local functions that a syntax node offers to a position in
 * the code, and works out their types. VisitDeclarations hands a node's parameters and then its
 * variables to a visitor, which ends the search by returning true; the variables come from
 * DeclarationsIn, which walks a node once and keeps the list. MakeMeaning turns a found
 * declaration into a result, and TypeOfDeclaration picks the typing method by node kind. A
 * declaration without a written type takes it from its surroundings, such as an initializer, a
 * loop's collection, an expected delegate or the value a pattern is matched against.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"

#include <algorithm>
#include <climits>

// What code declares for the code around it: variables, parameters, local functions.
namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

/// What is declared inside these stays there.
bool IsClosed(const IAstNode& node) {
    // The listed kinds are closed whatever their family is. Other nodes are closed if they are
    // statements, members or types, so the walk in DeclarationsIn passes through plain
    // expressions.
    switch (node.Id()) {
        case Id::LambdaExpression:
        case Id::AnonymousMethodExpression:
        case Id::QueryExpression:
        case Id::CatchClause:
        case Id::SwitchSection:
        case Id::AccessorBody:
        case Id::ConstructorBody:
        case Id::MethodBody:
        case Id::OperatorBody:
        case Id::PropertyBody:
        case Id::EventBody:
        case Id::LocalFunctionStatementBody:
            return true;
        default: {
            NodeFamily family = FamilyOf(node);
            return family == NodeFamily::Statement || family == NodeFamily::Member || family == NodeFamily::Type;
        }
    }
}

/// Of these statements, what their expressions declare lives on behind them.
bool IsOpenStatement(const IAstNode& node) {
    // This counts for nodes standing directly in a statement list. In `if (!(o is string s))
    // return; Use(s);` the `if` is open, so s belongs to the block around it. Loops are not listed
    // and keep their variables to themselves.
    switch (node.Id()) {
        case Id::ExpressionStatement:
        case Id::IfStatement:
        case Id::LabeledStatement:
        case Id::LocalVariableDeclaration:
        case Id::ReturnStatement:
        case Id::YieldStatement:
            return true;
        default:
            return false;
    }
}

// DeclarationsIn marks the direct children of these as list items. Without that mark a local
// function is not recorded and an open statement is treated as closed.
bool HoldsStatements(const IAstNode& node) {
    switch (node.Id()) {
        case Id::AccessorBody:
        case Id::AnonymousMethodExpression:
        case Id::BlockStatement:
        case Id::ConstructorBody:
        case Id::LabeledStatement:
        case Id::LambdaExpression:
        case Id::LocalFunctionStatementBody:
        case Id::MethodBody:
        case Id::OperatorBody:
        case Id::SwitchSection:
            return true;
        default:
            return false;
    }
}

/// Where a name stands in `var (a, (b, c))`: that of c is 1, 1.
std::vector<size_t> FindTuplePath(const VariableDeclarator& variable) {
    // The path is counted from the text between the parent's start and the name. For c in `var (a,
    // (b, c))` it grows as 0, then 1 at the comma, 1, 0 at the inner parenthesis and 1, 1 at the
    // last comma. A closing parenthesis drops the level that has ended.
    int32_t start = variable.Parent()->StartOffset().value_or(0);
    std::vector<size_t> path;
    for (char16_t unit : AstArena::Of(variable).GetSourceText(start, variable.StartOffset().value_or(start) - start)) {
        if (unit == u'(') path.push_back(0);
        // Text before the first parenthesis has no level to count in, and back() needs a path that
        // is not empty.
        if (path.empty()) continue;
        if (unit == u',') ++path.back();
        if (unit == u')') path.pop_back();
    }
    return path;
}

/// Whether it has variables for what stands inside it. Parts of expressions leave that to the statement around them.
bool DeclaresVariables(const IAstNode& node) {
    NodeFamily family = FamilyOf(node);
    return family == NodeFamily::Statement || family == NodeFamily::Member || family == NodeFamily::Clause ||
           node.Id() == Id::CatchClause || HoldsStatements(node);
}

}  // namespace

// The result is kept by the address of the root, so a node is walked once and later calls get the
// same list, even an empty one. Changes to the tree below a root would not show up here.
const std::vector<CodeResolver::Declaration>& CodeResolver::DeclarationsIn(const IAstNode& root) {
    auto [entry, isNew] = declarations.try_emplace(&root);
    std::vector<Declaration>& found = entry->second;
    if (!isNew) return found;
    struct Step {
        const IAstNode* node;
        bool isInList;
    };
    std::vector<Step> open;
    auto enter = [&open](const IAstNode& node, bool isList) {
        size_t count = open.size();
        node.ForEachChild([&](const IAstNode& child) {
            open.push_back({&child, isList});
            return true;
        });
        // The stack is popped from its end, so the children just pushed are turned round to come
        // off in source order. The list therefore follows the source, and VisitDeclarations offers
        // earlier declarations first.
        std::reverse(open.begin() + ptrdiff_t(count), open.end());
    };
    // Under this rule a variable declared in one section is also known in the others, so the
    // switch itself has to collect what its sections declare.
    bool isSharedSwitch = root.Id() == Id::SwitchStatement && types.Rules().hasSharedSwitchVariables;
    // The direct declarators of a field or event are members, not variables. They are not
    // recorded, but the walk still enters them, because an initializer may declare variables of
    // its own.
    bool isField = root.Id() == Id::FieldDeclaration || root.Id() == Id::EventDeclaration;
    const auto* loop = root.Id() == Id::ForEachStatement ? &static_cast<const ForEachStatement&>(root) : nullptr;
    enter(root, HoldsStatements(root));
    while (!open.empty()) {
        auto [node, isInList] = open.back();
        open.pop_back();
        auto add = [&, &node = *node](const SimpleName* name) {
            if (!name || name->text.empty()) return;
            // A name counts from its own end onwards. A loop variable counts from the end of the
            // collection instead: in `foreach (var x in list)` x ends at 14 and `list` at 22, so
            // start becomes 22 and an x within the collection means something else. Position start
            // - 1 is still inside the name.
            int32_t start = name->EndOffset().value_or(0);
            if (loop && loop->enumerableExpression && loop->elementExpression &&
                loop->elementExpression->Contains(start - 1))
                start = loop->enumerableExpression->EndOffset().value_or(start);
            found.push_back({name->text, &node, start});
        };
        switch (node->Id()) {
            case Id::LocalFunctionStatement:
                // It may be called before it is declared.
                if (const auto* name = static_cast<const LocalFunctionStatement*>(node)->name; name && isInList)
                    found.push_back({name->text, node, 0});
                // Parameters and body of the function are not entered; VisitDeclarations offers
                // them when it is asked about the function's own nodes.
                continue;
            case Id::VariableDeclarator:
                if (!isField || node->Parent() != &root) add(static_cast<const VariableDeclarator*>(node)->name);
                break;
            case Id::SingleVariableDesignation:
                add(static_cast<const SingleVariableDesignation*>(node)->name);
                break;
            case Id::SwitchSection:
                // The section's statements enter as list items, just as if the section were the
                // root. Without the shared rule the section stays closed to the switch.
                if (isSharedSwitch) enter(*node, true);
                continue;
            default:
                // An open statement lets its names out only from a list. The same `if` as the body
                // of a loop is no list item, so its names stay inside.
                if (IsClosed(*node) && !(isInList && IsOpenStatement(*node))) continue;
                break;
        }
        // The statement behind a label counts as part of the list around it, so `again: int n =
        // 1;` declares n for the whole block.
        enter(*node, node->Id() == Id::LabeledStatement);
    }
    return found;
}

// Returns true once the visitor has accepted a parameter. Parameters without a name are passed
// over, and the start offset is 0 because the position was already checked for the whole list.
bool CodeResolver::VisitParameters(const AstList<ParameterDeclaration*>& parameters, int32_t offset,
                                   const DeclarationVisitor& visit) {
    // They are there for what stands behind all of them.
    if (parameters.empty() || parameters.back()->EndOffset().value_or(0) > offset) return false;
    return std::ranges::any_of(parameters, [&](const ParameterDeclaration* parameter) {
        return parameter->name && visit({parameter->name->text, parameter, 0});
    });
}

// True means that the visitor accepted something and the search can stop. The parameters of a node
// come before the variables inside it, so they win if names are equal.
bool CodeResolver::VisitDeclarations(const IAstNode& node, const IAstNode* child, int32_t offset,
                                     const DeclarationVisitor& visit) {
    auto visitParameters = [&]<class TNode>(const TNode& declaration) {
        return VisitParameters(declaration.parameters, offset, visit);
    };
    bool isDone = false;
    switch (node.Id()) {
        case Id::AccessorDeclaration: {
            const auto& accessor = static_cast<const AccessorDeclaration&>(node);
            // VB may give it another name.
            if (!accessor.parameters.empty()) {
                isDone = visitParameters(accessor);
            } else if (accessor.kind != AccessorKind::Get && accessor.kind != AccessorKind::Raise) {
                // The implicit `value` has no node of its own, so the accessor stands in as its
                // declaration. TypeOfDeclaration and MakeMeaning recognise it by that node kind.
                isDone = visit({u"value", &node, 0});
            }
            break;
        }
        case Id::CompilationUnit:
            // Statements outside of all types are a program.
            if (child && child->Id() == Id::BlockStatement) isDone = visit({u"args", &node, 0});
            break;
        case Id::ConstructorDeclaration:
            isDone = visitParameters(static_cast<const ConstructorDeclaration&>(node));
            break;
        case Id::MethodDeclaration:
            isDone = visitParameters(static_cast<const MethodDeclaration&>(node));
            break;
        case Id::OperatorDeclaration:
            isDone = visitParameters(static_cast<const OperatorDeclaration&>(node));
            break;
        case Id::PropertyDeclaration:
            isDone = visitParameters(static_cast<const PropertyDeclaration&>(node));
            break;
        case Id::LocalFunctionStatement:
            isDone = visitParameters(static_cast<const LocalFunctionStatement&>(node));
            break;
        case Id::LambdaExpression:
            isDone = visitParameters(static_cast<const LambdaExpression&>(node));
            break;
        case Id::AnonymousMethodExpression:
            isDone = visitParameters(static_cast<const AnonymousMethodExpression&>(node));
            break;
        case Id::QueryExpression:
            // Range variables depend on the part of the query that is asked from, so VariablesOf
            // decides about them and the list of DeclarationsIn is not used.
            return std::ranges::any_of(VariablesOf(static_cast<const QueryExpression&>(node), child, offset), visit);
        case Id::AggregateQueryOperator: {
            const auto* variable = static_cast<const AggregateQueryOperator&>(node).declarator;
            if (variable && variable->EndOffset().value_or(0) <= offset) isDone = visit({NameOf(*variable), variable, 0});
            break;
        }
        default:
            // Other nodes leave their variables to a node further out, whose walk passes through
            // them.
            if (!DeclaresVariables(node)) return false;
            break;
    }
    return isDone || std::ranges::any_of(DeclarationsIn(node), [&](const Declaration& declaration) {
               return declaration.startOffset <= offset && visit(declaration);
           });
}

// INT_MAX puts the position behind the parameter list in any case, so these parameters are offered
// wherever in the type the question comes from.
bool CodeResolver::VisitPrimaryParameters(const TypeDeclaration& type, const DeclarationVisitor& visit) {
    if (type.Kind() == TypeDeclarationKind::Class)
        return VisitParameters(static_cast<const ClassDeclaration&>(type).parameters, INT_MAX, visit);
    if (type.Kind() == TypeDeclarationKind::Structure)
        return VisitParameters(static_cast<const StructureDeclaration&>(type).parameters, INT_MAX, visit);
    return false;
}

// Null also comes back for an accessor and a compilation unit, since `value` and `args` are
// written nowhere as declarations.
const SimpleName* CodeResolver::NameIn(const IAstNode& declaration) {
    switch (declaration.Id()) {
        case Id::VariableDeclarator:
            return static_cast<const VariableDeclarator&>(declaration).name;
        case Id::ParameterDeclaration:
            return static_cast<const ParameterDeclaration&>(declaration).name;
        case Id::RangeVariableDeclarator:
            return static_cast<const RangeVariableDeclarator&>(declaration).name;
        case Id::SingleVariableDesignation:
            return static_cast<const SingleVariableDesignation&>(declaration).name;
        case Id::LocalFunctionStatement:
            return static_cast<const LocalFunctionStatement&>(declaration).name;
        default:
            return nullptr;
    }
}

Meaning CodeResolver::MakeMeaning(const Declaration& declaration) {
    Meaning meaning{.name = declaration.name, .isInstance = true, .declaration = declaration.node};
    if (declaration.node->Id() == Id::LocalFunctionStatement) {
        const auto& function = static_cast<const LocalFunctionStatement&>(*declaration.node);
        // The place is taken from the parent, so the function is loaded for the type and member
        // around it. This needs a parent node and a place that has a type.
        const Place& place = PlaceOf(*function.Parent());
        meaning.kind = ResolverResultKind::TypeMember;
        meaning.members = KeepIn(types.Arena(), std::vector{&loader.LoadFunction(function, *place.type, place.member)});
        return meaning;
    }
    int32_t id = declaration.node->Id();
    // Accessor and compilation unit stand for the implicit `value` and `args`, which count as
    // parameters.
    bool isParameter = id == Id::ParameterDeclaration || id == Id::AccessorDeclaration || id == Id::CompilationUnit;
    meaning.kind = isParameter ? ResolverResultKind::Parameter : ResolverResultKind::Variable;
    return meaning;
}

// Their types

const TypeDefinition* CodeResolver::TypeOfDeclaration(const IAstNode& declaration) {
    // A type being tried out for a declaration goes before the regular answer. NoteTried reports
    // its level, so that answers knows the result rests on a trial.
    if (auto tried = triedTypes.find(&declaration); tried != triedTypes.end()) {
        answers.NoteTried(tried->second.level);
        return tried->second.type;
    }
    return answers.Get<TypeDefinition>(&declaration, [&]() -> const TypeDefinition* {
        switch (declaration.Id()) {
            case Id::VariableDeclarator:
                return TypeOfVariable(static_cast<const VariableDeclarator&>(declaration));
            case Id::ParameterDeclaration:
                return TypeOfParameter(static_cast<const ParameterDeclaration&>(declaration));
            case Id::RangeVariableDeclarator:
                return TypeOfRangeVariable(static_cast<const RangeVariableDeclarator&>(declaration));
            case Id::SingleVariableDesignation:
                // A designation has no type of its own; the pattern around it decides.
                return declaration.Parent() ? TypeOfPattern(static_cast<const Pattern&>(*declaration.Parent())) : nullptr;
            case Id::AccessorDeclaration: {
                // `value` has the type of the property or other member that the accessor belongs
                // to.
                const TypeMemberDefinition* member = PlaceOf(declaration).member;
                return member ? types.Find(member->returnType) : nullptr;
            }
            case Id::CompilationUnit: {
                const TypeDefinition* text = types.FindSystemType(u"String");
                return text ? &MakeArrayType(types.Arena(), *text) : nullptr;
            }
            default:
                return nullptr;
        }
    });
}

const TypeDefinition* CodeResolver::TypeOfVariable(const VariableDeclarator& variable) {
    if (variable.type) return TypeNamed(variable.type, variable);
    const IAstNode* parent = variable.Parent();
    // Names in `var (a, b)` can be declarators inside a declarator. Stepping over the outer one
    // makes owner the loop, argument or assignment that supplies the value.
    if (parent && parent->Id() == Id::VariableDeclarator) parent = parent->Parent();
    const IAstNode* owner = parent ? parent->Parent() : nullptr;
    const TypeDefinition* type = nullptr;
    if (variable.initializer) {
        type = MakeNamedDelegate(TypeOf(variable.initializer));
    } else if (owner && owner->Id() == Id::ForEachStatement) {
        type = types.GetItemType(TypeOf(static_cast<const ForEachStatement*>(owner)->enumerableExpression));
    } else if (owner && owner->Id() == Id::Argument) {
        type = TypeExpectedOf(static_cast<const Argument&>(*owner));
    } else if (owner && owner->Id() == Id::AssignmentExpression) {
        type = TypeOf(static_cast<const AssignmentExpression*>(owner)->rightExpression);
    } else if (owner && owner->Id() == Id::TupleLiteralDeclarator) {
        // `(var a, b) = pair;`
        const auto& tuple = static_cast<const TupleLiteralDeclaration&>(*owner->Parent());
        // Each declarator takes the tuple element at its own position, so b in `(var a, b) = pair`
        // gets element 1. If the parent is no assignment, the type stays null.
        const auto* assignment = dynamic_cast<const AssignmentExpression*>(tuple.Parent());
        auto place = std::ranges::find(tuple.declarators, owner);
        if (assignment)
            type = types.GetTupleElement(TypeOf(assignment->rightExpression), size_t(place - tuple.declarators.begin()));
    } else if (parent && parent->Id() == Id::CatchClause) {
        type = types.FindSystemType(u"Exception");
    }
    // Up to here type is that of the whole value. For c in `var (a, (b, c))` over `(int, (string,
    // bool))`, path 1, 1 leads first to `(string, bool)` and then to bool.
    if (variable.tupleElement > 0)
        for (size_t index : FindTuplePath(variable)) type = types.GetTupleElement(type, index);
    return type;
}

const TypeDefinition* CodeResolver::TypeOfParameter(const ParameterDeclaration& parameter) {
    if (parameter.type) return TypeNamed(parameter.type, parameter);
    // A lambda parameter without a type takes that of the parameter at the same position in the
    // expected delegate's Invoke. With `Func<int, string, bool>` expected, y in `(x, y) => true`
    // has index 1 and becomes string. Surplus parameters get null.
    const auto* lambda = dynamic_cast<const LambdaExpression*>(parameter.Parent());
    if (!lambda) return nullptr;
    const TypeMemberDefinition* invoke = types.FindInvoke(TypeExpectedOf(*lambda));
    size_t index = size_t(std::ranges::find(lambda->parameters, &parameter) - lambda->parameters.begin());
    return invoke && index < invoke->parameters.size() ? types.Find(invoke->parameters[index].type) : nullptr;
}

const TypeDefinition* CodeResolver::TypeOfPattern(const Pattern& pattern) {
    return answers.Get<TypeDefinition>(&pattern, [&] {
        const TypeDefinition* type = nullptr;
        if (pattern.Id() == Id::DeclarationPattern)
            type = TypeNamed(static_cast<const DeclarationPattern&>(pattern).type, pattern);
        if (pattern.Id() == Id::CompoundPattern)
            type = TypeNamed(static_cast<const CompoundPattern&>(pattern).type, pattern);
        // If no type was written or found, the matched value decides. That method may ask for the
        // type of the outer pattern in turn, so nested patterns are resolved from the outside in.
        return type ? type : TypeOfMatchedValue(pattern);
    });
}

const TypeDefinition* CodeResolver::TypeOfMatchedValue(const Pattern& pattern) {
    const IAstNode* parent = pattern.Parent();
    if (!parent) return nullptr;
    if (parent->Id() == Id::IsPatternExpression)
        return TypeOf(static_cast<const IsPatternExpression*>(parent)->childExpression);
    if (parent->Id() == Id::SwitchLabel) {
        const IAstNode* section = parent->Parent();
        const IAstNode* owner = section ? section->Parent() : nullptr;
        if (const auto* statement = dynamic_cast<const SwitchStatement*>(owner)) return TypeOf(statement->expression);
        if (const auto* expression = dynamic_cast<const SwitchExpression*>(owner)) return TypeOf(expression->expression);
        return nullptr;
    }
    if (parent->Id() != Id::CompoundPattern) return nullptr;
    const auto& outer = static_cast<const CompoundPattern&>(*parent);
    // A named part such as `Length: var n` is matched against that member, not against the whole
    // value.
    if (outer.name) return TypeOf(outer.name);
    const TypeDefinition* type = TypeOfPattern(outer);
    // What stands before the first part tells `P(a)`, `(a, b)`, `var (a, b)` and `[a, b]` from `a or b`. The part itself may
    // begin behind its `var`.
    int32_t start = (outer.type ? outer.type->EndOffset() : outer.StartOffset()).value_or(0);
    // In `a or b` the first part begins where the outer pattern does, so the text before it is
    // empty and both parts keep the whole type. The max keeps the length from going negative.
    int32_t firstStart = outer.childPatterns.front()->StartOffset().value_or(start);
    std::u16string before = AstArena::Of(outer).GetSourceText(start, std::max(firstStart - start, 0));
    size_t sign = before.find_first_not_of(u" \t\r\n");
    if (!outer.type && sign != before.npos && before.compare(sign, 3, u"var") == 0)
        sign = before.find_first_not_of(u" \t\r\n", sign + 3);
    if (sign == before.npos) return type;
    if (before[sign] == u'[') {
        // `[first, .. rest]`
        int32_t own = pattern.StartOffset().value_or(0);
        // A slice keeps the type of the list, while other parts get its item type. The min keeps a
        // pattern of one character from being read past its end.
        bool isSlice = AstArena::Of(pattern).GetSourceText(own, std::min(pattern.Length(), 2)) == u"..";
        return isSlice ? type : types.GetItemType(type);
    }
    size_t index = size_t(std::ranges::find(outer.childPatterns, &pattern) - outer.childPatterns.begin());
    // Parentheses round a single part without a type, as in `(a)`, merely group it, so it keeps
    // the whole type. In `(a, b)` part b has index 1 and gets the second element.
    bool isTuple = before[sign] == u'(' && (outer.childPatterns.size() > 1 || outer.type);
    return isTuple ? types.GetTupleElement(type, index) : type;
}

}  // namespace veltramond::languages::dotnet
