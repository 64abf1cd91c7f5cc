/*
 * Works out which range variables of a LINQ query are visible at a place, what type each has, and
 * what the whole query gives back. VariablesOf walks the clauses in order and collects
 * declarations; the type methods turn these into item types, groups, aggregates and anonymous
 * types, calling one another as one variable depends on the next. The rule hasImplicitProjections
 * splits two dialects: with it a query needs no closing `select`, without it only `select` or
 * `group` completes one. A null type means unknown, and becomes Object only where a property or a
 * group key needs a type.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"

#include <algorithm>
#include <climits>

// Queries: their variables, and what they give back.
namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

bool IsGroup(const Expression* source) {
    const auto* name = dynamic_cast<const SimpleName*>(source);
    return name && CompareWithoutCase(name->text, u"Group") == 0;
}

/// Whether a clause with these variables is still to be written.
bool IsUnfinished(const RangeVariableDeclaration* declaration) {
    return !declaration || declaration->declarators.empty();
}

// Looks at the first variable only. Null stands both for a clause without variables and for a
// variable without a source.
const Expression* SourceOf(const RangeVariableDeclaration* declaration) {
    return declaration && !declaration->declarators.empty() ? declaration->declarators[0]->source : nullptr;
}

}  // namespace

// A written name wins. Otherwise the source is peeled layer by layer in this fixed order: `Total =
// a.B()` gives `Total` from the left side, while a bare `a.B()` goes from the call to the member
// access to `B`. An empty result means that the variable cannot be referred to. The view points
// into the text of the node, so it must not outlive the tree.
std::u16string_view CodeResolver::NameOf(const RangeVariableDeclarator& variable) {
    if (variable.name && !variable.name->text.empty()) return variable.name->text;
    const Expression* source = variable.source;
    if (const auto* assignment = dynamic_cast<const AssignmentExpression*>(source)) source = assignment->leftExpression;
    if (const auto* call = dynamic_cast<const InvocationExpression*>(source)) source = call->targetExpression;
    if (const auto* access = dynamic_cast<const MemberAccess*>(source)) source = access->name;
    const auto* name = dynamic_cast<const SimpleName*>(source);
    return name ? name->text : std::u16string_view();
}

// The clause asked about is either the given child or, with a null child, the first clause that
// ends behind the offset. Clauses before it add all they bring in, the clause itself only what can
// be seen inside it, and the walk ends there.
std::vector<CodeResolver::Declaration> CodeResolver::VariablesOf(const QueryExpression& query, const IAstNode* child,
                                                                 int32_t offset) {
    std::vector<Declaration> variables;
    auto add = [&](const RangeVariableDeclarator* variable) {
        if (!variable) return;
        if (auto name = NameOf(*variable); !name.empty()) variables.push_back({name, variable, 0});
    };
    auto addAll = [&](const RangeVariableDeclaration* declaration) {
        if (declaration) std::ranges::for_each(declaration->declarators, add);
    };
    for (const QueryOperator* clause : query.queryOperators) {
        bool isOwn = clause == child || (!child && clause->EndOffset().value_or(0) > offset);
        switch (clause->Id()) {
            case Id::FromQueryOperator:
                // In `from a in x, b in a.Items`, an offset within `a.Items` lies behind the end
                // of `a` but not of `b`, so only `a` is visible there.
                for (const auto* variable : static_cast<const FromQueryOperator*>(clause)->declarators)
                    if (!isOwn || variable->EndOffset().value_or(0) <= offset) add(variable);
                break;
            case Id::JoinQueryOperator:
                for (const auto* join = static_cast<const JoinQueryOperator*>(clause); join; join = join->childJoin) {
                    // The conditions see what is joined; behind them, only the group is left of it.
                    if (isOwn && join->declarator && join->declarator->EndOffset().value_or(0) > offset) break;
                    if (isOwn || !join->projection) add(join->declarator);
                    if (!isOwn) addAll(join->projection);
                }
                break;
            case Id::LetQueryOperator:
                if (!isOwn) addAll(static_cast<const LetQueryOperator*>(clause)->projection);
                break;
            case Id::AggregateQueryOperator:
                if (!isOwn) addAll(static_cast<const AggregateQueryOperator*>(clause)->projection);
                break;
            case Id::SelectQueryOperator: {
                const auto* projection = static_cast<const SelectQueryOperator*>(clause)->projection;
                if (isOwn || IsUnfinished(projection)) break;
                // A finished projection starts a new scope, so earlier variables are dropped. An
                // unfinished one leaves them, which keeps names on offer while the clause is being
                // typed.
                variables.clear();
                addAll(projection);
                break;
            }
            case Id::GroupQueryOperator: {
                const auto* group = static_cast<const GroupQueryOperator*>(clause);
                if (isOwn || IsUnfinished(group->key)) break;
                variables.clear();
                // With implicit projections the keys stay visible behind the group. Otherwise only
                // the variables of the projection go on.
                if (types.Rules().hasImplicitProjections) addAll(group->key);
                addAll(group->projection);
                break;
            }
            default:
                break;
        }
        if (isOwn) break;
    }
    return variables;
}

// A written type decides at once. Otherwise the parent node tells how the source is to be read: as
// a sequence to take items from, as a group, as an aggregate, or as a plain value.
const TypeDefinition* CodeResolver::TypeOfRangeVariable(const RangeVariableDeclarator& variable) {
    if (variable.type) return TypeNamed(variable.type, variable);
    const IAstNode* parent = variable.Parent();
    if (!parent) return nullptr;
    // `from`, `join` and `Aggregate` take the items one by one.
    if (parent->Id() != Id::RangeVariableDeclaration) return types.GetItemType(TypeOf(variable.source));
    const IAstNode* clause = parent->Parent();
    bool isAggregated = types.Rules().hasImplicitProjections;
    if (clause && clause->Id() == Id::JoinQueryOperator) {
        const auto* joined = static_cast<const JoinQueryOperator*>(clause)->declarator;
        const TypeDefinition* group = joined ? types.MakeEnumerable(TypeOfDeclaration(*joined)) : nullptr;
        return isAggregated ? TypeOfAggregate(variable, group) : group;
    }
    if (clause && clause->Id() == Id::GroupQueryOperator) {
        const auto& group = static_cast<const GroupQueryOperator&>(*clause);
        // Keys hang below the same clause as the projection. Only the projection stands for the
        // group; a key falls through to the type of its own source.
        if (parent == group.projection) {
            const TypeDefinition* type = TypeOfGroup(group);
            return isAggregated ? TypeOfAggregate(variable, type) : type;
        }
    }
    if (clause && clause->Id() == Id::AggregateQueryOperator) return TypeOfAggregate(variable, nullptr);
    const auto* assignment = dynamic_cast<const AssignmentExpression*>(variable.source);
    return TypeOf(assignment ? assignment->rightExpression : variable.source);
}

// In `group w by w.Length` with strings, the item is String and the key Int32, which gives
// `IGrouping<Int32, String>`. With implicit projections there is no grouping type, and the result
// is a sequence of rows.
const TypeDefinition* CodeResolver::TypeOfGroup(const GroupQueryOperator& group) {
    if (!types.Rules().hasImplicitProjections) {
        const TypeDefinition *item = TypeOf(SourceOf(group.source)), *key = TypeOf(SourceOf(group.key));
        const TypeDefinition* grouping = types.FindSystemType(u"Linq.IGrouping`2");
        if (!item || !grouping) return types.MakeEnumerable(item);
        // An unknown key must not cost the items their type, so Object takes its place.
        if (!key) key = types.FindSystemType(u"Object");
        return &types.Construct(*grouping, std::vector<const TypeReference*>{key, item});
    }
    if (group.source) {
        std::vector<Declaration> values;
        for (const auto* value : group.source->declarators) values.push_back({NameOf(*value), value, 0});
        return types.MakeEnumerable(MakeAnonymousType(values));
    }
    // Without listed values, a row holds every variable that the clauses before the group left in
    // scope.
    const auto* query = dynamic_cast<const QueryExpression*>(group.Parent());
    return query ? types.MakeEnumerable(MakeAnonymousType(VariablesOf(*query, &group, group.StartOffset().value_or(0))))
                 : nullptr;
}

// The group is what the name `Group` stands for, and may be null where the clause has none.
// Function names are matched without case, and `Count` without brackets is read like `Count()`.
const TypeDefinition* CodeResolver::TypeOfAggregate(const RangeVariableDeclarator& variable, const TypeDefinition* group) {
    if (IsGroup(variable.source)) return group;
    const auto* call = dynamic_cast<const InvocationExpression*>(variable.source);
    const auto* function = dynamic_cast<const SimpleName*>(call ? call->targetExpression : variable.source);
    auto is = [&](std::u16string_view name) { return function && CompareWithoutCase(function->text, name) == 0; };
    if (is(u"Count")) return types.FindSystemType(u"Int32");
    if (is(u"LongCount")) return types.FindSystemType(u"Int64");
    if (is(u"All") || is(u"Any")) return types.FindSystemType(u"Boolean");
    bool isOfValues = is(u"Min") || is(u"Max") || is(u"Sum") || is(u"Average");
    // `Sum(x.Price)` takes the type of `x.Price`. Without an argument, the source is resolved like
    // other expressions.
    if (isOfValues && call && !call->arguments.empty()) return TypeOf(call->arguments[0]->expression);
    return TypeOf(variable.source);
}

const TypeDefinition* CodeResolver::TypeOfQuery(const QueryExpression& query) {
    if (query.queryOperators.empty()) return nullptr;
    const QueryOperator* last = query.queryOperators.back();
    bool isComplete = last->Id() == Id::SelectQueryOperator || last->Id() == Id::GroupQueryOperator;
    if (!types.Rules().hasImplicitProjections) {
        if (!isComplete) return nullptr;
        if (last->Id() == Id::GroupQueryOperator)
            return types.MakeEnumerable(TypeOfGroup(static_cast<const GroupQueryOperator&>(*last)));
        return types.MakeEnumerable(TypeOf(SourceOf(static_cast<const SelectQueryOperator*>(last)->projection)));
    }
    const auto* select = dynamic_cast<const SelectQueryOperator*>(last);
    // A single value is not wrapped in a row. It is taken from the clause itself because
    // VariablesOf leaves out variables without a name, such as `x + 1`.
    if (select && select->projection && select->projection->declarators.size() == 1)
        return types.MakeEnumerable(TypeOfDeclaration(*select->projection->declarators[0]));
    // No end offset is greater than INT_MAX, so no clause counts as the one asked about and all of
    // them are walked to the end.
    const TypeDefinition* type = MakeAnonymousType(VariablesOf(query, nullptr, INT_MAX));
    // An aggregate is a value, and not a list of them.
    return query.queryOperators.front()->Id() == Id::AggregateQueryOperator ? type : types.MakeEnumerable(type);
}

// Anonymous types

const TypeDefinition* CodeResolver::MakeAnonymousType(std::span<const Declaration> variables) {
    if (variables.size() == 1) return TypeOfDeclaration(*variables[0].node);
    std::vector<TypeMemberDefinition> members;
    for (const Declaration& variable : variables) {
        const TypeDefinition* type = TypeOfDeclaration(*variable.node);
        members.push_back(MakeProperty(variable.name, type));
    }
    return members.empty() ? nullptr : &dotnet::MakeAnonymousType(types.Arena(), members);
}

// Unlike the variables of a query, a single member still makes a type here, and so does an empty
// list. `new { a.B, C = 1 }` gets the properties `B` and `C`; an item from which no name can be
// taken is left out.
const TypeDefinition* CodeResolver::MakeAnonymousType(const InitializerExpression& initializer) {
    std::vector<TypeMemberDefinition> members;
    for (const Expression* item : initializer.initializers) {
        const Expression *value = item, *named = item;
        if (const auto* assignment = dynamic_cast<const AssignmentExpression*>(item)) {
            named = assignment->leftExpression;
            value = assignment->rightExpression;
        }
        if (const auto* access = dynamic_cast<const MemberAccess*>(named)) named = access->name;
        if (const auto* name = dynamic_cast<const SimpleName*>(named))
            members.push_back(MakeProperty(name->text, TypeOf(value)));
    }
    return &dotnet::MakeAnonymousType(types.Arena(), members);
}

TypeMemberDefinition CodeResolver::MakeProperty(std::u16string_view name, const TypeDefinition* type) {
    TypeMemberDefinition property;
    property.name = name;
    property.kind = TypeMemberDefinitionKind::Property;
    property.access = property.getterAccess = property.setterAccess = Access::Public;
    property.isReadOnly = true;
    // Object stands in for an unknown type, so the property can still be offered by its name.
    property.returnType = type ? type : types.FindSystemType(u"Object");
    return property;
}

}  // namespace veltramond::languages::dotnet
