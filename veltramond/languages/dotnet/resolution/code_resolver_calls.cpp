/*
 * Finds the member that a call means, its type arguments, and the type that the code around an
 * expression expects. Calls and creations gather their candidates and have them ranked in rounds:
 * by the number of arguments, by their places, then by their types. A lambda gets a type without a
 * result at first; its code is looked at once a candidate offers types for its parameters, which
 * are shared through triedTypes while a trial lives. Expected types are found the other way, from
 * an expression up through its parents, and may need a ranked call again.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/statements.h"

#include <algorithm>
#include <climits>
#include <cstdlib>

// Which of several members a call means, and what its type arguments are.
namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

// As a maximum it stands for a parameter array: no count is greater, so ScoreCount finds no
// argument too many.
constexpr int TooManyArguments = INT_MAX;

/// What speaks against an overload, the worst first. Each round compares those that were level in the one before.
namespace Penalty {
// The nearest count leads. With two to three parameters, one argument scores -300'001 and five
// score -300'020, so a missing argument weighs less than one too many.
constexpr int WrongCount = 300'000, ForEachMissing = 1, ForEachTooMany = 10;
// These add up over the parameters and names of one overload. For f(1), the overload (int a)
// scores 0 and (int a, int b = 0) scores -200'001, so the one that needs no default wins.
constexpr int RequiredParameterIsMissing = 201'000, NameIsUnknown = 200'100, OptionalParameterIsMissing = 200'001;
constexpr int NoArgument = 10'000;
/// The code of a function says nothing when its parameters have these types.
constexpr int FunctionDoesNotFit = 3000;
constexpr int NoConversion = 1000;
constexpr int ForEachBaseType = 10, ForEachBaseTypeOfGathered = 40, OnlyTypeArgumentsDiffer = 10;
/// A function mostly takes an item, and not the list.
constexpr int FunctionTakesList = 15;
constexpr int UnknownType = 10;
constexpr int OtherResult = 2, Conversion = 1, SaysOnlyT = 1;
}  // namespace Penalty

// Goes by how the argument is written: the binary form 1..3 and the unary one with an end left
// out. A variable that holds a range is none here, and neither is a null expression.
bool IsRange(const Expression* expression) {
    const auto* operation = dynamic_cast<const BinaryOperatorExpression*>(expression);
    const auto* open = dynamic_cast<const UnaryOperatorExpression*>(expression);
    return (operation && operation->operatorKind == OperatorKind::Range) ||
           (open && open->operatorKind == OperatorKind::Range);
}

/// Whether `this` or `base` itself is called, as constructors do.
bool IsInstance(const InvocationExpression& call) {
    // An access through the base type without a name is what stands before the parentheses in a
    // constructor's call of its base. With a name it is an ordinary member access and does not
    // count.
    const Expression* target = call.targetExpression;
    const auto* access = dynamic_cast<const MemberAccess*>(target);
    return access ? access->kind == MemberAccessKind::BaseType && !access->name
                  : target && target->Id() == Id::InstanceExpression;
}

// Fields, events and properties without parameters are values: parentheses behind them apply to
// what they hold, a delegate or something with an indexer, and not to the member itself.
bool IsCallable(const TypeMemberDefinition& member) {
    return member.kind != TypeMemberDefinitionKind::Field && member.kind != TypeMemberDefinitionKind::Event &&
           (member.kind != TypeMemberDefinitionKind::Property || !member.parameters.empty());
}

}  // namespace

/// A member with what speaks for it: the best one has the highest score, which is 0 at most.
struct CodeResolver::Overload {
    // InferTypeArguments may replace it by the constructed method, so it can differ from the
    // member that was passed in.
    const TypeMemberDefinition* member;
    int score = 0;
    int minimumCount = 0;
    int maximumCount = 0;
    /// The argument of each parameter. Null where there is none.
    std::vector<const CallArgument*> arguments = {};
    /// What the last parameter gathers.
    std::vector<const CallArgument*> gathered = {};
    // Grows while arguments are looked at, and each later step of the inference sees what the
    // earlier ones found.
    std::vector<TypeParameterMapping> inferred = {};

    // Derives how many arguments fit. For (string s, bool b = false, params int[] rest) the
    // minimum is 1 and the maximum is unbounded; for (int a, int b = 0) they are 1 and 2. An
    // extension method counts its receiver here as well.
    explicit Overload(const TypeMemberDefinition& member) : member(&member) {
        for (const ParameterDefinition& parameter : member.parameters) {
            if (parameter.isParameterArray) {
                maximumCount = TooManyArguments;
                continue;
            }
            if (!parameter.isOptional) ++minimumCount;
            // Without the check, a parameter behind the array would overflow INT_MAX.
            if (maximumCount != TooManyArguments) ++maximumCount;
        }
    }
    bool IsOpenGeneric() const { return member->IsGenericMethodDefinition(); }

    void ScoreCount(int count) {
        // The receiver of an extension method is written before the dot and is not among the
        // arguments, yet it fills the first parameter: list.Where(f) has one argument for two
        // parameters.
        if (member->extensionType) ++count;
        if (count < minimumCount) score = -Penalty::WrongCount - Penalty::ForEachMissing * (minimumCount - count);
        if (count > maximumCount) score = -Penalty::WrongCount - Penalty::ForEachTooMany * (count - maximumCount);
    }

    // Keeps pointers to the receiver and to the arguments, so both must stay where they are for as
    // long as the overload is used.
    void MapArguments(const CallArgument& receiver, std::span<const CallArgument> all, const TypeResolver& types) {
        arguments.assign(member->parameters.size(), nullptr);
        size_t first = 0;
        if (member->extensionType && !arguments.empty()) arguments[first++] = &receiver;
        for (size_t i = 0; i < all.size(); ++i) {
            const CallArgument& argument = all[i];
            if (!argument.name.empty()) {
                auto named = std::ranges::find_if(member->parameters, [&](const ParameterDefinition& parameter) {
                    return types.AreEqual(parameter.name, argument.name);
                });
                if (named != member->parameters.end()) {
                    arguments[size_t(named - member->parameters.begin())] = &argument;
                } else {
                    score -= Penalty::NameIsUnknown;
                }
                continue;
            }
            // Named arguments use up a place too, since i counts them: in f(1, b: 2, 3) the last
            // one goes to the third parameter.
            size_t place = first + i;
            if (place < arguments.size()) arguments[place] = &argument;
            // For (string s, params int[] rest) and f("a", 1, 2), the 1 is set as the argument of
            // rest and gathered, and the 2 is only gathered. ScoreTypes needs both to tell a list
            // of items from a single array.
            if (!arguments.empty() && place + 1 >= arguments.size() && maximumCount == TooManyArguments)
                gathered.push_back(&argument);
        }
    }
    void ScoreMapping() {
        // A place below the minimum count is a required one. With (int a, int b = 0), f(b: 1) has
        // a fitting count but leaves place 0 empty, which costs 201'000. An empty parameter array
        // lies behind the minimum and counts as optional.
        for (size_t i = 0; i < arguments.size(); ++i)
            if (!arguments[i])
                score -= int(i) < minimumCount ? Penalty::RequiredParameterIsMissing : Penalty::OptionalParameterIsMissing;
    }
};

// Gives back as many members as it got, best first, with those that do not fit at the end, so that
// callers can take the front one and lists can show the rest. The minimum count is more than the
// number of arguments when the caret stands where one is still to be written. Types of arguments
// are filled in on the way, and only when a round needs them.
Members CodeResolver::RankOverloads(Members members, std::vector<CallArgument>& arguments, size_t minimumCount) {
    if (members.empty()) return members;
    std::vector<Overload> overloads;
    // The leaders below point into this vector, so it must not grow or be reordered until they are
    // no longer used.
    for (const TypeMemberDefinition* member : members) overloads.emplace_back(*member);
    // Each round looks closer at those that are still level.
    int count = int(std::max(minimumCount, arguments.size()));
    for (Overload& overload : overloads) overload.ScoreCount(count);
    // Needs at least one overload, as a maximum of nothing does not exist; the early return above
    // sees to that.
    auto findLeaders = [&] {
        std::vector<Overload*> leaders;
        int best = std::ranges::max(overloads, {}, &Overload::score).score;
        for (Overload& overload : overloads)
            if (overload.score == best) leaders.push_back(&overload);
        return leaders;
    };
    std::vector<Overload*> leaders = findLeaders();
    // A map, because its entries stay in place when others are added: the overloads keep pointers
    // to them. Members that extend nothing share the entry of the null type.
    std::map<const TypeDefinition*, CallArgument> receivers;
    auto map = [&](Overload& overload) {
        const TypeDefinition* type = overload.member->extensionType;
        CallArgument& receiver = receivers[type];
        receiver.type = type;
        overload.MapArguments(receiver, arguments, types);
    };
    // A single plain leader is decided by now. A generic one goes on even when it is alone, as its
    // arguments must be mapped before its type arguments can be inferred.
    if (leaders.size() > 1 || leaders.front()->IsOpenGeneric()) {
        for (Overload* overload : leaders) {
            // The leaders were level, so starting again from 0 loses no difference between them,
            // and the penalties of this round are not mixed with those of the last.
            overload->score = 0;
            map(*overload);
            if (leaders.size() > 1) overload->ScoreMapping();
        }
        leaders = findLeaders();
    }
    auto infer = [&](Overload& overload) {
        if (overload.arguments.empty()) map(overload);
        // The types are stored in the shared arguments, so a type that was found for one overload
        // is there for the next. A call with one plain candidate does not come here, which spares
        // looking at its arguments at all.
        for (CallArgument& argument : arguments)
            if (!argument.type) argument.type = TypeOf(argument.expression);
        InferTypeArguments(overload);
    };
    if (leaders.size() > 1 || leaders.front()->IsOpenGeneric()) {
        for (Overload* overload : leaders) {
            infer(*overload);
            if (leaders.size() > 1) ScoreTypes(*overload);
        }
    }
    // Who is typing the arguments sees all of them.
    if (minimumCount > 0)
        for (Overload& overload : overloads)
            if (overload.IsOpenGeneric()) infer(overload);
    // Stable, so that overloads that are still level stay in the order in which they were found.
    // The leaders are of no use from here on, since their pointers now lead to other overloads.
    std::ranges::stable_sort(overloads, std::greater(), &Overload::score);
    // There is one slot for each overload, so the list that came in can be filled again, now with
    // the constructed methods.
    std::ranges::transform(overloads, members.begin(), &Overload::member);
    return members;
}

void CodeResolver::ScoreTypes(Overload& overload) {
    // Needs the arguments mapped and their types asked for, which infer does before. Points are
    // taken off for each parameter, and as the round starts from 0, what remains tells only how
    // well the types fit.
    overload.score = 0;
    const auto& parameters = overload.member->parameters;
    const TypeMemberDefinition& declared = overload.member->Declared();
    // Of two that fit alike, the one counts that says more than `T`.
    auto isOpen = [&](const TypeReference* type) {
        const TypeDefinition* parameter = types.Find(type);
        return std::ranges::find(declared.typeParameters, parameter) != declared.typeParameters.end();
    };
    for (size_t i = 0; i < overload.arguments.size(); ++i) {
        if (!overload.arguments[i]) {
            overload.score -= Penalty::NoArgument;
            continue;
        }
        const TypeDefinition* argument = overload.arguments[i]->type;
        const TypeDefinition* parameter = types.Find(parameters[i].type);
        if (!argument || !parameter) {
            overload.score -= Penalty::UnknownType;
            continue;
        }
        // A lone array is handed over as it is and compared with the array type. Anything else, or
        // more than one argument, is compared with the type of an item.
        bool isGathered = parameters[i].isParameterArray && i + 1 == parameters.size() &&
                          (overload.gathered.size() > 1 || argument->form != TypeForm::Array);
        if (isGathered) {
            // All gathered arguments are judged at once by their common type. The array is the
            // last parameter, so returning without such a type skips no other one.
            for (const CallArgument* more : overload.gathered) argument = types.GetCommonType(argument, more->type);
            if (!argument) {
                overload.score -= Penalty::UnknownType;
                return;
            }
            if (parameter->elementType) parameter = parameter->elementType;
        }
        const TypeMemberDefinition *own = types.FindInvoke(argument), *expected = types.FindInvoke(parameter);
        if (own && expected) overload.score -= std::abs(int(own->parameters.size()) - int(expected->parameters.size()));
        // Here the code of a lambda is resolved with the parameter types of this overload. For x
        // => x.Length, a parameter of type int leaves the result unknown and costs 3000, while one
        // of type string does not.
        if (own && expected && own->parameters.size() == expected->parameters.size()) {
            // A function that gives back nothing fits no other, and the other way round.
            const TypeDefinition* result = TypeOfResult(*argument, *expected, {});
            const TypeDefinition* wanted =
                TypeOf(Meaning{.kind = ResolverResultKind::TypeMember, .members = std::span(&expected, 1)});
            // Two nulls are functions that both give back nothing and so agree, whatever the match
            // says of them.
            if (types.Match(result, wanted) != TypeMatch::Same && (result || wanted)) overload.score -= Penalty::OtherResult;
            if (!result && HasResult(*argument)) overload.score -= Penalty::FunctionDoesNotFit;
            const TypeDefinition* taken =
                expected->parameters.empty() ? nullptr : types.Find(expected->parameters.front().type);
            // A string has items too, but a function that takes one means the whole text.
            if (taken && taken->name != u"String" && types.GetItemType(taken)) overload.score -= Penalty::FunctionTakesList;
            // Looks at the parameter as declared, before type arguments were put in. Between
            // Func<T> and Func<Task<T>> that both fit, the first loses a point, because its result
            // is a bare T.
            const TypeMemberDefinition* written = types.FindInvoke(types.Find(declared.parameters[i].type));
            if (written && isOpen(written->returnType)) overload.score -= Penalty::SaysOnlyT;
        }
        if (isOpen(declared.parameters[i].type)) overload.score -= Penalty::SaysOnlyT;
        std::optional<int> distance = types.GetDistance(argument, parameter);
        // A negative distance becomes positive and ten times as large. With ten points for each
        // step, a distance of 2 costs 20, or 80 when gathered, and a distance of -1 becomes 10 and
        // costs 100. That is worse than a near base type but still far from the 1000 for no
        // conversion.
        if (distance && *distance < 0) distance = -Penalty::OnlyTypeArgumentsDiffer * *distance;
        if (distance) {
            overload.score -= *distance * (isGathered ? Penalty::ForEachBaseTypeOfGathered : Penalty::ForEachBaseType);
        } else {
            // A conversion that the language makes unasked is nearer than any base type.
            const TypeDefinition* value = types.UnwrapNullable(parameter);
            // An int for an int? costs a single point. Otherwise the widening is counted towards
            // the type inside the nullable, and where there is none the argument does not convert.
            bool isWrapped = value != parameter && types.Match(argument, value) == TypeMatch::Same;
            overload.score -=
                isWrapped ? Penalty::Conversion : CountWideningSteps(*argument, *value).value_or(Penalty::NoConversion);
        }
    }
}

/// Whether the code of a lambda gives something back, as far as can be seen.
bool CodeResolver::HasResult(const TypeDefinition& function) const {
    // Only types that TypeOfFunction made are found here. A method group has no code in the map,
    // and the code of an anonymous method is no lambda, so both answer false.
    auto code = functions.find(&function);
    const auto* lambda = code == functions.end() ? nullptr : dynamic_cast<const LambdaExpression*>(code->second);
    return lambda && FindReturnExpression(lambda->statements);
}

// Type arguments

void CodeResolver::InferTypeArguments(Overload& overload) {
    if (!overload.IsOpenGeneric()) return;
    const auto& parameters = overload.member->parameters;
    // What a lambda gives back may depend on its parameters, and these on the other arguments.
    for (bool areFunctions : {false, true})
        for (size_t i = 0; i < overload.arguments.size(); ++i) {
            const CallArgument* argument = overload.arguments[i];
            if (!argument || !argument->type || !parameters[i].type) continue;
            // In names.Select(x => x.Length) with a list of strings, the first pass takes string
            // for the item from the receiver. The second one tries the lambda with x as a string
            // and takes int for the result.
            if ((argument->type->form == TypeForm::AnonymousFunction) != areFunctions) continue;
            const TypeDefinition* parameter = types.Find(parameters[i].type);
            if (parameters[i].isParameterArray && parameter && argument->type->form != TypeForm::Array)
                parameter = parameter->elementType;
            Infer(overload, parameter, argument->type, 0);
        }
    // When nothing was learned the open method stays, and the ranking goes on with its bare type
    // parameters.
    if (overload.inferred.empty()) return;
    std::vector<const TypeReference*> arguments;
    for (const TypeParameterDefinition* parameter : overload.member->typeParameters) {
        auto known = std::ranges::find(overload.inferred, parameter, &TypeParameterMapping::parameter);
        // A parameter that nothing is known about stands for itself, so the list keeps one
        // argument for each type parameter, in their order.
        arguments.push_back(known == overload.inferred.end() ? parameter : known->argument);
    }
    // Only now, because Infer compares with the type parameters of the open method. From here on
    // the parameters have real types, which ScoreTypes compares with the arguments.
    overload.member = &ConstructMember(types.Arena(), *overload.member, arguments);
}

// Walks through the declared type and the given one side by side until it meets a type parameter.
// The depth ends the walk for types that contain themselves.
void CodeResolver::Infer(Overload& overload, const TypeDefinition* parameter, const TypeDefinition* argument, int depth) {
    if (!parameter || !argument || depth > 20) return;
    if (parameter->form == TypeForm::Parameter) {
        // Type parameters of the class around the method are not for this call to infer. The first
        // find stays: for f<T>(T a, T b) and f(1, 2.0), T is int. A function is not taken for a
        // bare T, since its type has no name before a delegate is expected.
        bool isOwn = std::ranges::find(overload.member->typeParameters, parameter) != overload.member->typeParameters.end();
        bool isKnown =
            std::ranges::find(overload.inferred, parameter, &TypeParameterMapping::parameter) != overload.inferred.end();
        if (isOwn && !isKnown && argument->form != TypeForm::AnonymousFunction)
            overload.inferred.push_back({static_cast<const TypeParameterDefinition*>(parameter), argument});
        return;
    }
    // Arrays and the like are opened one layer at a time: T[] against int[][] gives int[] for T.
    if (parameter->elementType && parameter->form == argument->form) {
        Infer(overload, parameter->elementType, argument->elementType, depth + 1);
        return;
    }
    if (argument->form == TypeForm::AnonymousFunction) {
        const TypeMemberDefinition *own = types.FindInvoke(argument), *expected = types.FindInvoke(parameter);
        if (!own || !expected || own->parameters.size() != expected->parameters.size()) return;
        // Types written in the code come first, so that the result can use them. For Func<T, R>
        // and (int x) => x + 1, T becomes int here, and only then is the body asked for R.
        for (size_t i = 0; i < own->parameters.size(); ++i)
            if (own->parameters[i].type)
                Infer(overload, types.Find(expected->parameters[i].type), types.Find(own->parameters[i].type), depth + 1);
        if (expected->returnType)
            Infer(overload, types.Find(expected->returnType), TypeOfResult(*argument, *expected, overload.inferred),
                  depth + 1);
        return;
    }
    if (parameter->typeArguments.empty()) return;
    if (const TypeDefinition* item = types.GetSpanItem(*argument, *parameter))
        return Infer(overload, types.Find(parameter->typeArguments[0]), item, depth + 1);
    // The argument may be derived from what the parameter names. For List<T> and a class with the
    // base List<string>, the walk reaches the base and takes string for T. The first type that
    // matches ends it.
    for (const TypeDefinition* type : types.HierarchyOf(*argument)) {
        if (types.Match(type, parameter) == TypeMatch::Different) continue;
        // Within its own code, a generic type has its parameters as arguments.
        bool isOpen = type->typeArguments.empty();
        size_t count = isOpen ? type->typeParameters.size() : type->typeArguments.size();
        for (size_t i = 0; i < std::min(count, parameter->typeArguments.size()); ++i) {
            const TypeReference* inner = isOpen ? type->typeParameters[i] : type->typeArguments[i];
            Infer(overload, types.Find(parameter->typeArguments[i]), types.Find(inner), depth + 1);
        }
        return;
    }
}

// Null means that the function gives back nothing or that nobody knows; HasResult tells the two
// apart for lambdas. Without code, as for a method group, the declared result is taken.
const TypeDefinition* CodeResolver::TypeOfResult(const TypeDefinition& function, const TypeMemberDefinition& expected,
                                                 std::span<const TypeParameterMapping> inferred) {
    auto code = functions.find(&function);
    if (code == functions.end()) {
        const TypeMemberDefinition* invoke = types.FindInvoke(&function);
        return invoke ? TypeOf(Meaning{.kind = ResolverResultKind::TypeMember, .members = std::span(&invoke, 1)}) : nullptr;
    }
    const auto* lambda = dynamic_cast<const LambdaExpression*>(code->second);
    // The map holds nothing but lambdas and anonymous methods, so when the first cast fails this
    // one must succeed. Whoever adds another kind of function has to change this.
    const auto* method = dynamic_cast<const AnonymousMethodExpression*>(code->second);
    const auto& parameters = lambda ? lambda->parameters : method->parameters;
    // Must be there before the first type is tried, which needs its level, and must outlive the
    // look at the body. What is answered with the tried types then ends with it, and the next
    // overload can try others on the same code.
    Answers::Trial trial(answers);
    std::vector<const IAstNode*> tried;
    for (size_t i = 0; i < std::min(parameters.size(), expected.parameters.size()); ++i) {
        // A type that is written in the code is not replaced by the expected one.
        if (parameters[i]->type || !expected.parameters[i].type) continue;
        const TypeDefinition* type = types.Find(&Substitute(types.Arena(), *expected.parameters[i].type, inferred));
        // When an outer call tries the same parameter already, its type stays. Only what was added
        // here is noted, so that the removal below does not take away what the outer call still
        // needs.
        if (triedTypes.emplace(parameters[i], TriedType{type, trial.Level()}).second) tried.push_back(parameters[i]);
    }
    const TypeDefinition* type = TypeOf(FindReturnExpression(lambda ? lambda->statements : method->statements));
    bool isAsync = Has(lambda ? lambda->modifiers : method->modifiers, Modifiers::Async);
    for (const IAstNode* parameter : tried) triedTypes.erase(parameter);
    if (!isAsync) return type;
    // An async function that returns an int gives a Task<int>. Without a known result it gives the
    // plain Task.
    const TypeDefinition* task = types.FindSystemType(type ? u"Threading.Tasks.Task`1" : u"Threading.Tasks.Task");
    if (!type || !task) return task;
    return &types.Construct(*task, std::vector<const TypeReference*>{type});
}

const TypeDefinition* CodeResolver::TypeOfFunction(const Expression& function) {
    const auto* lambda = dynamic_cast<const LambdaExpression*>(&function);
    const auto* method = dynamic_cast<const AnonymousMethodExpression*>(&function);
    std::vector<ParameterDefinition> parameters;
    for (const ParameterDeclaration* node : lambda ? lambda->parameters : method->parameters) {
        ParameterDefinition& parameter = parameters.emplace_back();
        if (node->name) parameter.name = node->name->text;
        parameter.type = TypeNamed(node->type, *node);
    }
    bool isAsync = Has(lambda ? lambda->modifiers : method->modifiers, Modifiers::Async);
    // The result is left null, since it may depend on the parameter types that a call offers. The
    // type is remembered with its code, so that TypeOfResult can find the body later.
    const TypeDefinition& type = MakeAnonymousFunction(types.Arena(), parameters, nullptr, isAsync);
    functions.emplace(&type, &function);
    return &type;
}

const TypeDefinition* CodeResolver::TypeOfMethodGroup(const TypeMemberDefinition& method) {
    // The receiver is bound already when an extension method is named behind a value, so whoever
    // calls the delegate does not pass it.
    auto parameters = method.parameters.subspan(method.extensionType ? 1 : 0);
    return &MakeAnonymousFunction(types.Arena(), parameters, method.returnType, method.isAsync);
}

const TypeDefinition* CodeResolver::MakeNamedDelegate(const TypeDefinition* type) {
    const TypeMemberDefinition* invoke =
        type && type->form == TypeForm::AnonymousFunction ? types.FindInvoke(type) : nullptr;
    if (!invoke) return type;
    std::vector<const TypeReference*> arguments;
    for (const ParameterDefinition& parameter : invoke->parameters) {
        // A lambda with an untyped parameter fits no delegate by itself and keeps its nameless
        // type.
        if (!parameter.type) return type;
        arguments.push_back(parameter.type);
    }
    // Every parameter has a type here, so the lambda is its own expected function and nothing
    // needs to be tried. For (int x) => x + 1 the list becomes int, int with the result last, and
    // the name is that of Func with two type arguments.
    const TypeDefinition* result = TypeOfResult(*type, *invoke, {});
    if (result) arguments.push_back(result);
    std::u16string_view name = MakeGenericName(types.Arena(), result ? u"Func" : u"Action", arguments.size());
    const TypeDefinition* definition = types.FindSystemType(name);
    return definition ? &types.Construct(*definition, arguments) : type;
}

// Calls

std::vector<CodeResolver::CallArgument> CodeResolver::ArgumentsOf(const AstList<Argument*>& arguments) {
    std::vector<CallArgument> found;
    for (const Argument* argument : arguments) found.push_back({.name = argument->name, .expression = argument->expression});
    return found;
}

// Goes from the nearest meaning to the farthest: a callable member, an extension method hidden by
// a property, a slice, a pointer, an indexer, a delegate, and last a constructor. The first that
// is found wins, so the order matters.
Meaning CodeResolver::MakeCall(const Meaning& target, const InvocationExpression& call) {
    auto given = ArgumentsOf(call.arguments);
    // The index counts from 0: with the caret in the second argument, overloads are wanted that
    // take at least two, even when one is written.
    size_t minimumCount = &call == callAtCaret ? argumentAtCaret + 1 : 0;
    auto make = [&](Members members) -> Meaning {
        if (members.empty()) return {};
        Meaning meaning{.kind = ResolverResultKind::TypeMember, .isInstance = true, .isCall = true};
        meaning.members = KeepIn(types.Arena(), RankOverloads(std::move(members), given, minimumCount));
        return meaning;
    };
    // What a call gave back is a value, although its meaning still names the method. Without the
    // check for isCall, the second pair of parentheses in f()() would call f again.
    if (target.kind == ResolverResultKind::TypeMember && !target.isCall && IsCallable(*target.members.front())) {
        // In VB, `Items(0)` may call a method without parameters and take the first of what it gives back.
        bool isValue = types.Rules().canCallWithoutParentheses && !given.empty() &&
                       std::ranges::all_of(target.members, [](const auto* member) { return member->parameters.empty(); });
        if (!isValue) return make(Members(target.members.begin(), target.members.end()));
    }
    const TypeDefinition* type = TypeOf(target);
    // The name of a type has no value that could be called or indexed. Where it is not known which
    // of the two is meant, the search goes on.
    if (!type || target.isInstance == false) return {};
    // `list.Count()` calls no property.
    if (target.kind == ResolverResultKind::TypeMember && !target.isCall && !types.FindInvoke(type))
        if (Meaning found = make(FindCalledExtensions(call))) return found;
    // Has to come before the indexers: items[1..3] is a part with the type of the whole, while an
    // indexer would give the type of one item.
    if (given.size() == 1 && IsRange(given[0].expression)) return MakeValue(type);
    if (type->form == TypeForm::Pointer) return MakeValue(type->elementType);
    auto isIndexer = [](const auto& member) {
        return member.kind == TypeMemberDefinitionKind::Property && member.isDefault;
    };
    if (Meaning found = make(types.FindMembers(*type, {}, true, PlaceOf(call).Viewer(), isIndexer))) return found;
    if (const TypeMemberDefinition* invoke = types.FindInvoke(type)) return make({invoke});
    // `C(int n) : base(n)`
    return IsInstance(call) ? make(FindConstructors(*type, call)) : Meaning();
}

Members CodeResolver::FindCalledExtensions(const InvocationExpression& call) {
    const auto* access = dynamic_cast<const MemberAccess*>(call.targetExpression);
    if (types.Rules().canCallWithoutParentheses || !access || !access->name || !access->targetExpression) return {};
    // The tree has the same node for a call and for an indexer, so the source text behind the
    // target decides. For list.Count() the first sign is a parenthesis and extensions are looked
    // for; for list.Count[0] it is a bracket and they are not. At most 100 characters are read.
    int32_t end = access->EndOffset().value_or(0);
    std::u16string behind = AstArena::Of(call).GetSourceText(end, std::clamp(call.EndOffset().value_or(end) - end, 0, 100));
    size_t sign = behind.find_first_of(u"([");
    if (sign == behind.npos || behind[sign] == u'[') return {};
    Meaning receiver = MeaningOf(access->targetExpression);
    const TypeDefinition* type = receiver.isInstance == false ? nullptr : TypeOf(receiver);
    if (type && access->kind == MemberAccessKind::NullConditional) type = types.UnwrapNullable(type);
    if (!type) return {};
    const Place& place = PlaceOf(call);
    Members methods = types.FindExtensions(*type, access->name->text, place.scope, place.Viewer());
    Meaning found = MakeMembers(std::move(methods), *access->name);
    return Members(found.members.begin(), found.members.end());
}

Meaning CodeResolver::ResolveCall(const InvocationExpression& call) {
    Meaning target = MeaningOf(call.targetExpression);
    if (!target) return {};
    // MakeCall makes a new meaning and would lose this, so it is carried over: in a?.B().C() the
    // parts behind the question mark still depend on it.
    bool isNullConditional = target.isNullConditional;
    if (call.kind == InvocationExpressionKind::NullConditional) {
        target = MakeValue(types.UnwrapNullable(TypeOf(target)));
        isNullConditional = true;
    }
    Meaning found = MakeCall(target, call);
    found.isNullConditional = isNullConditional;
    return found;
}

const TypeDefinition* CodeResolver::TypeOfCreation(const ObjectCreationExpression& creation) {
    if (creation.sourceExpression) return TypeOf(creation.sourceExpression);
    // In new[] { 1, 2 } the type has a suffix but no name. The items give int, and the suffix
    // makes it an array. Items without a common type give an array of Object.
    if (creation.type && creation.type->identifiers.empty()) {
        const TypeDefinition* item = creation.initializer ? CommonTypeOf(*creation.initializer) : nullptr;
        if (!item) item = types.FindSystemType(u"Object");
        return item ? &ApplySuffixes(types.Arena(), *item, *creation.type) : nullptr;
    }
    if (creation.type) return TypeNamed(creation.type, creation);
    // With no type in the tree, the source text tells the forms apart. In new(5) the parenthesis
    // comes first, and the type is what the code around expects; in new { A = 1 } the brace does,
    // and it is an anonymous type.
    std::u16string start =
        AstArena::Of(creation).GetSourceText(creation.StartOffset().value_or(0), std::clamp(creation.Length(), 0, 100));
    size_t sign = start.find_first_of(u"({");
    if (sign != start.npos && start[sign] == u'(') return TypeExpectedOf(creation);
    if (sign == 0 && creation.initializer) {
        // In VB, `{1, 2}` alone is an array.
        if (const TypeDefinition* type = TypeExpectedOf(creation)) return type;
        const TypeDefinition* item = CommonTypeOf(*creation.initializer);
        return item ? &MakeArrayType(types.Arena(), *item) : nullptr;
    }
    return creation.initializer ? MakeAnonymousType(*creation.initializer) : nullptr;
}

Members CodeResolver::FindConstructors(const TypeDefinition& type, const IAstNode& place) {
    Members constructors;
    // Constructors are not inherited, so the members of the type itself are enough.
    for (const TypeMemberDefinition* member : type.Members().Find(u".ctor", true))
        if (types.IsAccessible(*member, PlaceOf(place).Viewer(true), &type)) constructors.push_back(member);
    return constructors;
}

Members CodeResolver::FindConstructors(const ObjectCreationExpression& creation) {
    const TypeDefinition* type = TypeOfCreation(creation);
    // Arrays and pointers have an element type and no constructor to call, and an object made from
    // another one is not built by a written constructor call either.
    if (!type || type->elementType || creation.sourceExpression) return {};
    Members constructors = FindConstructors(*type, creation);
    auto arguments = ArgumentsOf(creation.arguments);
    return RankOverloads(std::move(constructors), arguments, &creation == callAtCaret ? argumentAtCaret + 1 : 0);
}

Meaning CodeResolver::ResolveCreation(const ObjectCreationExpression& creation) {
    Meaning value = MakeValue(TypeOfCreation(creation));
    if (!value || creation.initializer) return value;
    Members constructors = FindConstructors(creation);
    if (constructors.empty()) return value;
    // The type is set along with the constructors, so that the value of the expression is the
    // created object. With an initializer, or when no constructor is found, the plain value is all
    // there is.
    Meaning meaning{.kind = ResolverResultKind::TypeMember, .type = value.type, .isInstance = true, .isCall = true};
    meaning.members = KeepIn(types.Arena(), constructors);
    return meaning;
}

// What the code around expects

const TypeDefinition* CodeResolver::TypeExpectedOf(const Argument& argument) {
    const TypeMemberDefinition* called = nullptr;
    const AstList<Argument*>* arguments = nullptr;
    if (const auto* call = dynamic_cast<const InvocationExpression*>(argument.Parent())) {
        // The argument is part of the call that is asked about here. When the ranking needs the
        // type of this same argument, the question closes a circle, which Answers cuts short.
        Meaning meaning = MeaningOf(call);
        if (meaning.kind == ResolverResultKind::TypeMember) called = meaning.members.front();
        arguments = &call->arguments;
    } else if (const auto* creation = dynamic_cast<const ObjectCreationExpression*>(argument.Parent())) {
        // `new EventHandler(…)` takes what fits it.
        const TypeDefinition* created = TypeOfCreation(*creation);
        if (created && created->kind == TypeDefinitionKind::Delegate) return created;
        Members constructors = FindConstructors(*creation);
        if (!constructors.empty()) called = constructors.front();
        arguments = &creation->arguments;
    }
    if (!called) return nullptr;
    size_t index = size_t(std::ranges::find(*arguments, &argument) - arguments->begin());
    // In list.Where(x => x.IsOpen) the lambda is argument 0 but parameter 1, behind the receiver.
    if (called->extensionType) ++index;
    if (!argument.name.empty())
        index = size_t(
            std::ranges::find_if(called->parameters, [&](const auto& p) { return types.AreEqual(p.name, argument.name); }) -
            called->parameters.begin());
    const auto& parameters = called->parameters;
    if (parameters.empty()) return nullptr;
    // For (string s, params int[] rest) the third argument has index 2, beyond both parameters. It
    // is led back to the last one, and int is expected rather than the array.
    bool isGathered = parameters.back().isParameterArray && index + 1 >= parameters.size();
    if (index >= parameters.size() && !isGathered) return nullptr;
    const TypeDefinition* type = types.Find(parameters[std::min(index, parameters.size() - 1)].type);
    return isGathered && type && type->elementType ? type->elementType : type;
}

const TypeDefinition* CodeResolver::TypeExpectedOf(const Expression& expression) {
    // Another question about the same node.
    const void* question = reinterpret_cast<const char*>(&expression) + 1;
    // The key is the address one byte into the node, where no other node can begin. It serves for
    // comparing and must not be read through.
    return answers.Get<TypeDefinition>(question, [&] { return FindExpectedType(expression); });
}

// Climbs until a node says what it wants from its child. Where a case continues, the node passes
// on what is expected of itself, as parentheses do; a node that is not listed ends the search
// without an answer.
const TypeDefinition* CodeResolver::FindExpectedType(const Expression& expression) {
    const IAstNode* child = &expression;
    // The other tree may have it already.
    const IAstNode* own = child == graft ? child->Parent() : nullptr;
    if (own && own->Id() == expression.Id() && own->StartOffset() == graftOffset) child = own;
    for (const IAstNode* node = child->Parent(); node; child = node, node = node->Parent()) {
        switch (node->Id()) {
            case Id::ParenthesizedExpression:
            case Id::ConditionalExpression:
            case Id::SwitchSection:
            case Id::SwitchExpression:
                continue;
            case Id::Argument:
                return TypeExpectedOf(static_cast<const Argument&>(*node));
            case Id::CastExpression:
                return TypeNamed(static_cast<const CastExpression*>(node)->type, *node);
            case Id::AssignmentExpression: {
                const auto& assignment = static_cast<const AssignmentExpression&>(*node);
                // A grafted expression is not a child that the other tree knows, so it would match
                // neither side; it is taken for the right one.
                bool isRight = assignment.rightExpression == child || child == graft;
                return isRight ? TypeOf(assignment.leftExpression) : nullptr;
            }
            case Id::BinaryOperatorExpression: {
                const auto& operation = static_cast<const BinaryOperatorExpression&>(*node);
                // In color == x the right side is expected to be what the left one is. The left
                // side expects nothing.
                return operation.rightExpression == child ? TypeOf(operation.leftExpression) : nullptr;
            }
            case Id::VariableDeclarator:
                return TypeNamed(static_cast<const VariableDeclarator*>(node)->type, *node);
            case Id::ParameterDeclaration:
                return TypeNamed(static_cast<const ParameterDeclaration*>(node)->type, *node);
            case Id::InitializerExpression:
                return TypeExpectedIn(static_cast<const InitializerExpression&>(*node), child);
            case Id::PropertyDeclaration: {
                const TypeMemberDefinition* member = PlaceOf(*node).member;
                return member ? types.Find(member->returnType) : nullptr;
            }
            case Id::ExpressionStatement:
                // The result of a section in a switch expression is held as a statement. What it
                // should be is known around the whole switch, so the climb goes on.
                if (node->Parent() && node->Parent()->Id() == Id::SwitchSection) continue;
                return TypeReturnedFrom(*node);
            case Id::ReturnStatement:
                return TypeReturnedFrom(*node);
            default:
                return nullptr;
        }
    }
    return nullptr;
}

const TypeDefinition* CodeResolver::TypeExpectedIn(const InitializerExpression& items, const IAstNode* item) {
    if (const auto* creation = dynamic_cast<const ObjectCreationExpression*>(items.Parent()))
        return types.GetItemType(TypeOfCreation(*creation));
    const auto* collection = dynamic_cast<const InitializerExpression*>(items.Parent());
    bool isNew = collection && collection->Parent() && collection->Parent()->Id() == Id::ObjectCreationExpression;
    // For a nested list such as the inner braces of int[][] a = { { 1 } }, the outer list is asked
    // first, and the item type of its answer is taken.
    if (!isNew) return types.GetItemType(TypeExpectedOf(items));
    // `new Dictionary<string, int> { { "a", 1 } }` calls Add for each pair.
    const TypeDefinition* type = TypeOfInitialized(*collection);
    // For the 1 in { "a", 1 } the index is 1. The Add with two parameters, which is as many as the
    // braces have items, then gives the type of its second one.
    size_t index = size_t(std::ranges::find(items.initializers, item) - items.initializers.begin());
    if (!type || index == items.initializers.size()) return nullptr;
    for (const TypeMemberDefinition* add : types.FindMembers(*type, u"Add", true, PlaceOf(items).Viewer()))
        if (add->parameters.size() == items.initializers.size()) return types.Find(add->parameters[index].type);
    return nullptr;
}

const TypeDefinition* CodeResolver::TypeReturnedFrom(const IAstNode& statement) {
    const TypeMemberDefinition* member = nullptr;
    bool isAsync = false;
    for (const IAstNode* node = statement.Parent(); node && !member; node = node->Parent()) {
        if (const auto* lambda = dynamic_cast<const LambdaExpression*>(node)) {
            member = types.FindInvoke(TypeExpectedOf(*lambda));
            isAsync = Has(lambda->modifiers, Modifiers::Async);
            // Must not go on to the member around the lambda, whose result has nothing to do with
            // this one.
            if (!member) return nullptr;
        } else if (node->Id() == Id::LocalFunctionStatement || FamilyOf(*node) == NodeFamily::Member) {
            member = PlaceOf(*node).member;
            isAsync = member && member->isAsync;
            if (!member) return nullptr;
        }
    }
    const TypeDefinition* type = member ? types.Find(member->returnType) : nullptr;
    if (!isAsync || !type) return type;
    // In an async function that gives a Task<int>, the return statement gives the int. A plain
    // Task expects nothing there.
    return type->typeArguments.size() == 1 ? types.Find(type->typeArguments[0]) : nullptr;
}

}  // namespace veltramond::languages::dotnet
