/*
 * Works out what an expression refers to and what type its value has. MeaningOf is the way in: it
 * asks the store in `answers` first, and otherwise has Resolve pick a method by the kind of node,
 * which in turn asks MeaningOf or TypeOf about the parts. TypeOf turns a meaning into the type of
 * its value. What cannot be worked out is an empty Meaning or a null type, which callers hand on
 * instead of failing. Meanings, pointer, array and tuple types and lists of members are made in
 * the arena of `types`, as meanings hold bare pointers and spans to them.
 */
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"

#include <algorithm>

// What expressions mean, and what their values are.
namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

/// What an expression goes on from: `a` of `a.b`, of `a(b)` and of `a + b`.
const Expression* FirstPartOf(const Expression& expression) {
    // A kind missing here is still resolved, but through recursion, one level of the stack for
    // each level of nesting. So kinds that form long chains belong in this list. Null ends the
    // chain, also for an access such as `.b` that has no target.
    switch (expression.Id()) {
        case Id::MemberAccess:
            return static_cast<const MemberAccess&>(expression).targetExpression;
        case Id::InvocationExpression:
            return static_cast<const InvocationExpression&>(expression).targetExpression;
        case Id::BinaryOperatorExpression:
            return static_cast<const BinaryOperatorExpression&>(expression).leftExpression;
        case Id::ParenthesizedExpression:
            return static_cast<const ParenthesizedExpression&>(expression).childExpression;
        case Id::AssignmentExpression:
            return static_cast<const AssignmentExpression&>(expression).leftExpression;
        case Id::AwaitExpression:
            return static_cast<const AwaitExpression&>(expression).childExpression;
        case Id::UnaryOperatorExpression:
            return static_cast<const UnaryOperatorExpression&>(expression).childExpression;
        default:
            return nullptr;
    }
}

/// The first of them that takes part in a calculation is what comes out of it.
constexpr std::u16string_view Numbers[] = {u"Double", u"Single", u"Decimal", u"Int64", u"UInt64", u"Int32",
                                           u"UInt32", u"Int16",  u"UInt16",  u"SByte", u"Byte"};

}  // namespace

// `isInstance` tells a value of the type from the bare name of the type. A null type gives an
// empty meaning, so a failed lookup can be passed in unchecked.
Meaning CodeResolver::MakeValue(const TypeDefinition* type) {
    if (!type) return {};
    return {.kind = ResolverResultKind::Type, .type = type, .isInstance = true};
}

// For `a.b(c)` the chain is the call, `a.b` and `a`, resolved from `a` outwards. When the call
// then asks about `a.b`, the answer is there and the recursion ends at once. Arguments and right
// operands are not in the chain and do recurse.
Meaning CodeResolver::MeaningOf(const Expression* expression) {
    // A sum of ten thousand parts is as deep: the inner ones first.
    std::vector<const Expression*> parts;
    // A part with an answer ends the walk, since what lies below it has no need to be asked again.
    for (const Expression* part = expression; part && !answers.IsKnown(part); part = FirstPartOf(*part))
        parts.push_back(part);
    const Meaning* meaning = nullptr;
    // The list is empty for an expression that is already known. It is put in so that the loop
    // below fetches its answer.
    if (parts.empty() && expression) parts.push_back(expression);
    // Runs from the innermost part to the expression itself, so `meaning` ends up as the answer
    // for the whole.
    for (size_t i = parts.size(); i-- > 0;)
        meaning = answers.Get<Meaning>(parts[i], [&]() -> const Meaning* {
            Meaning found = Resolve(*parts[i]);
            // An empty meaning is given as null, which the return below turns back into an empty
            // one.
            return found ? &types.Arena().Make<Meaning>(found) : nullptr;
        });
    return meaning ? *meaning : Meaning();
}

// The type of the value, with two cases that the meaning alone doesn't settle: a method named
// without a call, and a chain with `?.` in it.
const TypeDefinition* CodeResolver::TypeOf(const Expression* expression) {
    Meaning meaning = MeaningOf(expression);
    if (!meaning) return nullptr;
    bool isMethod = meaning.kind == ResolverResultKind::TypeMember && !meaning.isCall &&
                    meaning.members.front()->kind == TypeMemberDefinitionKind::Method;
    // Where a name alone does not call, `list.Add` is a method group and not a value of the
    // method's return type. Where it does, the code goes on to the return type as for a call.
    if (isMethod && !types.Rules().canCallWithoutParentheses) return TypeOfMethodGroup(*meaning.members.front());
    const TypeDefinition* type = TypeOf(meaning);
    // For `text?.Length` the member itself returns Int32, and the flag makes it a nullable Int32
    // here. The other TypeOf leaves the flag out, which ResolveMemberAccess relies on to look up
    // the next name in the chain.
    return meaning.isNullConditional ? types.WrapNullable(type) : type;
}

// Leaves `isNullConditional` aside; the caller must deal with it. Of several members the first one
// speaks for all, so the order that overloads are ranked in decides the type. A namespace has no
// type.
const TypeDefinition* CodeResolver::TypeOf(const Meaning& meaning) {
    switch (meaning.kind) {
        case ResolverResultKind::Type:
            return meaning.type;
        case ResolverResultKind::TypeMember: {
            const TypeMemberDefinition& member = *meaning.members.front();
            // Only a part of the type may declare it.
            if (member.kind == TypeMemberDefinitionKind::Constructor)
                return meaning.type ? meaning.type : &types.WholeOf(*member.declaringType);
            // A method that returns System.Void has no value, so it counts as having no type. A
            // `Void` from another namespace is a type like others.
            const TypeDefinition* type = types.Find(member.returnType);
            return type && type->name == u"Void" && type->namespaceName == u"System" ? nullptr : type;
        }
        case ResolverResultKind::Parameter:
        case ResolverResultKind::Variable:
            return TypeOfDeclaration(*meaning.declaration);
        default:
            return nullptr;
    }
}

// Does a single step and keeps nothing. Other code should ask MeaningOf, which remembers the
// answer and keeps long chains off the stack.
Meaning CodeResolver::Resolve(const Expression& expression) {
    switch (expression.Id()) {
        case Id::SimpleName:
            return FindName(static_cast<const SimpleName&>(expression));
        case Id::MemberAccess:
            return ResolveMemberAccess(static_cast<const MemberAccess&>(expression));
        case Id::InvocationExpression:
            return ResolveCall(static_cast<const InvocationExpression&>(expression));
        case Id::ObjectCreationExpression:
            return ResolveCreation(static_cast<const ObjectCreationExpression&>(expression));
        case Id::InstanceExpression:
            return ResolveInstance(expression, static_cast<const InstanceExpression&>(expression).isBaseReference);
        case Id::WithTargetExpression:
            return ResolveWithTarget(expression);
        case Id::LiteralExpression: {
            const auto& literal = static_cast<const LiteralExpression&>(expression);
            // Relies on the number kinds standing together in the enum, from DecimalInteger to
            // Real.
            bool isNumber =
                literal.kind >= LiteralExpressionKind::DecimalInteger && literal.kind <= LiteralExpressionKind::Real;
            // The text goes along for numbers because it can decide the type: in C#, 1 is an int
            // but 3000000000 is a uint.
            auto type = types.Rules().GetLiteralType(literal.kind, isNumber ? literal.StringValue() : std::u16string());
            return type.empty() ? Meaning() : MakeSystemValue(type);
        }
        case Id::BinaryOperatorExpression:
            return ResolveOperator(static_cast<const BinaryOperatorExpression&>(expression));
        case Id::UnaryOperatorExpression:
            return ResolveOperator(static_cast<const UnaryOperatorExpression&>(expression));
        case Id::TupleLiteralDeclaration:
            return ResolveTuple(static_cast<const TupleLiteralDeclaration&>(expression));
        case Id::QueryExpression:
            return MakeValue(TypeOfQuery(static_cast<const QueryExpression&>(expression)));
        case Id::LambdaExpression:
        case Id::AnonymousMethodExpression:
            return MakeValue(TypeOfFunction(expression));
        case Id::AwaitExpression:
            return ResolveAwait(static_cast<const AwaitExpression&>(expression));
        case Id::ConditionalExpression: {
            const auto& conditional = static_cast<const ConditionalExpression&>(expression);
            // The true branch decides, and the false one is asked when the true one has no known
            // type.
            const TypeDefinition* type = TypeOf(conditional.trueExpression);
            return MakeValue(type ? type : TypeOf(conditional.falseExpression));
        }
        case Id::SwitchExpression:
            // The value of an arm is kept as an expression statement. The first arm whose value
            // has a type decides, so arms without one are passed over.
            for (const SwitchSection* arm : static_cast<const SwitchExpression&>(expression).sections)
                for (const Statement* statement : arm->statements)
                    if (const auto* value = dynamic_cast<const ExpressionStatement*>(statement))
                        if (const auto* type = TypeOf(value->expression)) return MakeValue(type);
            return {};
        case Id::CastExpression:
            return MakeValue(TypeNamed(static_cast<const CastExpression&>(expression).type, expression));
        case Id::TryCastExpression:
            return MakeValue(TypeNamed(static_cast<const TryCastExpression&>(expression).type, expression));
        case Id::DefaultValueExpression: {
            const QualifiedName* type = static_cast<const DefaultValueExpression&>(expression).type;
            // A bare `default` names no type and takes the one its surroundings expect.
            return MakeValue(type ? TypeNamed(type, expression) : TypeExpectedOf(expression));
        }
        case Id::InitializerExpression:
            return MakeValue(TypeOfCollection(static_cast<const InitializerExpression&>(expression)));
        case Id::StackAllocationInitializer: {
            // The type named is that of one element, so the value is a pointer to it.
            const TypeDefinition* type =
                TypeNamed(static_cast<const StackAllocationInitializer&>(expression).type, expression);
            return type ? MakeValue(&MakePointerType(types.Arena(), *type)) : Meaning();
        }
        case Id::IsTypeOfExpression:
        case Id::IsPatternExpression:
            return MakeSystemValue(u"Boolean");
        case Id::NameOfExpression:
            return MakeSystemValue(u"String");
        case Id::SizeOfExpression:
            return MakeSystemValue(u"Int32");
        case Id::TypeOfExpression:
            return MakeSystemValue(u"Type");
        case Id::AssignmentExpression:
            // An assignment is itself a value, and has the meaning of what is assigned to.
            return MeaningOf(static_cast<const AssignmentExpression&>(expression).leftExpression);
        case Id::ParenthesizedExpression: {
            const Expression* child = static_cast<const ParenthesizedExpression&>(expression).childExpression;
            Meaning meaning = MeaningOf(child);
            // Parentheses end a `?.` chain. In `(a?.b).c` the inner part becomes a plain value of
            // the nullable type, and `c` is looked up on that. With the flag kept, `c` would be
            // looked up as in `a?.b.c`.
            return meaning.isNullConditional ? MakeValue(TypeOf(child)) : meaning;
        }
        case Id::AddressOfExpression:
            return MeaningOf(static_cast<const AddressOfExpression&>(expression).childExpression);
        case Id::CheckedExpression:
            return MeaningOf(static_cast<const CheckedExpression&>(expression).childExpression);
        case Id::UncheckedExpression:
            return MeaningOf(static_cast<const UncheckedExpression&>(expression).childExpression);
        case Id::RefExpression:
            return MeaningOf(static_cast<const RefExpression&>(expression).childExpression);
        case Id::ReturnTypeExpression: {
            const TypeDefinition* type = TypeOf(static_cast<const ReturnTypeExpression&>(expression).childExpression);
            // `isInstance` stays unset, as this names a type and is no value of it.
            return type ? Meaning{.kind = ResolverResultKind::Type, .type = type} : Meaning();
        }
        default:
            return {};
    }
}

// Finds the target first, by the kind of access, and then the name on it. In `a?.b.c` the first
// access sets `isNullConditional` and the second takes it over from its target, so the nullable
// type is put on once, by TypeOf, at the end of the chain.
Meaning CodeResolver::ResolveMemberAccess(const MemberAccess& access) {
    Meaning target;
    switch (access.kind) {
        case MemberAccessKind::ThisType:
        case MemberAccessKind::BaseType:
            target = ResolveInstance(access, access.kind == MemberAccessKind::BaseType);
            break;
        case MemberAccessKind::Dictionary:
            return {};
        case MemberAccessKind::XmlAttribute:
            return MakeSystemValue(u"String");
        default:
            if (access.targetExpression) {
                target = MeaningOf(access.targetExpression);
            } else if (access.kind == MemberAccessKind::Global || access.alias == u"global") {
                // An empty name asks for the root namespaces, so lookup starts from the top and
                // passes by what is declared nearer.
                target = {.kind = ResolverResultKind::Namespace, .namespaces = types.FindNamespaces({})};
            } else if (!access.alias.empty()) {
                target = types.FindInScope(access.alias, 0, PlaceOf(access).scope);
            }
            break;
    }
    // An access without a name means its target. An unknown target ends here too, as there is
    // nothing to look the name up on.
    if (!access.name || !target) return target;
    // `order.<item>`, `order...<item>`
    if (access.name->text.starts_with(u'<') || access.kind == MemberAccessKind::XmlDescendant)
        return MakeValue(types.MakeEnumerable(types.FindSystemType(u"Xml.Linq.XElement")));
    bool isNullConditional = target.isNullConditional;
    if (access.kind == MemberAccessKind::NullConditional && target.kind != ResolverResultKind::Namespace) {
        // On a nullable Int32, `?.` reaches the members of Int32, not those of the nullable type.
        // MakeValue starts a new meaning without the flag, which is why it is held in a variable
        // of its own.
        target = MakeValue(types.UnwrapNullable(TypeOf(target)));
        isNullConditional = true;
    }
    Meaning found = CallWithoutParentheses(FindMember(target, *access.name), access);
    // Set after the lookup, since `found` is a meaning of its own and knows nothing of the chain
    // it stands in.
    found.isNullConditional = isNullConditional;
    return found;
}

/// In VB, `list.First` gives an item, whose type is known as soon as the method is called.
Meaning CodeResolver::CallWithoutParentheses(const Meaning& named, const MemberAccess& access) {
    if (!types.Rules().canCallWithoutParentheses || named.kind != ResolverResultKind::TypeMember) return named;
    const IAstNode* parent = access.Parent();
    const auto* call = dynamic_cast<const InvocationExpression*>(parent);
    // The method is just named when it is the target of a call, which then resolves it, or the
    // operand of `AddressOf`. As an argument, in `f(list.First)`, it is not the target of the call
    // around it and so counts as called.
    bool isOnlyNamed = call ? call->targetExpression == &access : parent && parent->Id() == Id::AddressOfExpression;
    // A method that isn't generic can stay as it is: TypeOf already reads its return type in such
    // a language.
    if (isOnlyNamed || !named.members.front()->IsGenericMethodDefinition()) return named;
    // An empty invocation stands for the call that the source leaves out, with no arguments to
    // look at.
    return MakeCall(named, types.Arena().MakeNode<InvocationExpression>());
}

// The value of `this` or `base` at the node, and empty where there is none: outside a type or in a
// static place.
Meaning CodeResolver::ResolveInstance(const IAstNode& node, bool isBaseReference) {
    const Place& place = PlaceOf(node);
    if (!place.isInType || place.isStatic) return {};
    if (!isBaseReference) return MakeValue(place.type);
    for (const TypeReference* reference : place.type->BaseTypes()) {
        const TypeDefinition* type = types.Find(reference);
        if (!type || type->kind != TypeDefinitionKind::Class) continue;
        Meaning meaning = MakeValue(type);
        meaning.isBaseReference = true;
        return meaning;
    }
    return {};
}

Meaning CodeResolver::ResolveWithTarget(const IAstNode& target) {
    // `child` is the node the walk has just come from. It tells the header of a `With` block from
    // its body.
    const IAstNode* child = &target;
    for (const IAstNode* node = target.Parent(); node; child = node, node = node->Parent()) {
        // A `With` block does not reach into another member, so the walk ends at the border of
        // this one.
        if (FamilyOf(*node) == NodeFamily::Member) return {};
        // In its own header, that of the block around it counts.
        const auto* block = node->Id() == Id::WithStatement ? static_cast<const WithStatement*>(node) : nullptr;
        if (block && block->expression != child) return MakeValue(TypeOf(block->expression));
    }
    return {};
}

// Follows the await pattern rather than a list of known types, so types with their own awaiter
// work too. For Task<int>, GetAwaiter gives TaskAwaiter<int>, and the GetResult of that gives
// Int32.
Meaning CodeResolver::ResolveAwait(const AwaitExpression& expression) {
    const TypeDefinition* type = TypeOf(expression.childExpression);
    if (!type) return {};
    auto call = [&](const TypeDefinition& target, std::u16string_view name) -> const TypeDefinition* {
        const Place& place = PlaceOf(expression);
        Members methods = types.FindMembers(target, name, true, place.Viewer());
        // Extensions come after the type's own methods, so a method of the type is taken first.
        Members more = types.FindExtensions(target, name, place.scope, place.Viewer());
        methods.insert(methods.end(), more.begin(), more.end());
        // The method must take no arguments: none at all for one of the type's own, and for an
        // extension just the one that receives the target. The span below points to the loop
        // variable and so must not outlive the call to TypeOf.
        for (const TypeMemberDefinition* method : methods)
            if (method->parameters.size() == (method->extensionType ? 1 : 0))
                return TypeOf(Meaning{.kind = ResolverResultKind::TypeMember, .members = std::span(&method, 1)});
        return nullptr;
    };
    const TypeDefinition* awaiter = call(*type, u"GetAwaiter");
    // GetResult of a plain Task returns nothing, so TypeOf gives null and the await has no value.
    return awaiter ? MakeValue(call(*awaiter, u"GetResult")) : Meaning();
}

// Operators

Meaning CodeResolver::ResolveOperator(const BinaryOperatorExpression& operation) {
    auto typeOf = [&](const Expression* operand) { return types.UnwrapNullable(TypeOf(operand)); };
    switch (operation.operatorKind) {
        case OperatorKind::Addition:
        case OperatorKind::Subtraction:
        case OperatorKind::Multiplication:
        case OperatorKind::Division:
        case OperatorKind::Modulus:
        case OperatorKind::BitwiseAnd:
        case OperatorKind::BitwiseOr:
        case OperatorKind::ExclusiveOr:
        case OperatorKind::LeftShift:
        case OperatorKind::RightShift:
        case OperatorKind::Exponentiation:
            break;
        case OperatorKind::NullCoalescing: {
            const TypeDefinition *left = TypeOf(operation.leftExpression), *right = TypeOf(operation.rightExpression);
            bool isNullable = !right || types.UnwrapNullable(right) != right;
            return MakeValue(!left ? right : isNullable ? left : types.UnwrapNullable(left));
        }
        case OperatorKind::StringConcatenation:
            return MakeSystemValue(u"String");
        case OperatorKind::IntegerDivision:
            return MakeSystemValue(u"Int32");
        case OperatorKind::Range:
            return MakeSystemValue(u"Range");
        case OperatorKind::None:
            return {};
        default:
            // The kinds not named above count as comparisons and logic. A new operator with
            // another result needs a case of its own.
            return MakeSystemValue(u"Boolean");
    }
    const TypeDefinition *left = typeOf(operation.leftExpression), *right = typeOf(operation.rightExpression);
    // Without a left type nothing is guessed from the right one. An unknown right type is
    // accepted, so the code below must allow for null.
    if (!left) return {};
    // `year + 1` has no value when `year` has none.
    bool isNullable = TypeOf(operation.leftExpression) != left || (right && TypeOf(operation.rightExpression) != right);
    auto lift = [&](const TypeDefinition* type) { return MakeValue(isNullable ? types.WrapNullable(type) : type); };
    auto is = [](const TypeDefinition* type, std::u16string_view name) {
        return type && type->name == name && type->namespaceName == u"System";
    };
    auto isEither = [&](std::u16string_view name) { return is(left, name) || is(right, name); };
    // Comes before the numbers, so that `1 + "a"` is text and not an Int32.
    if (operation.operatorKind == OperatorKind::Addition && isEither(u"String")) return MakeSystemValue(u"String");
    // `Numbers` is in order of precedence, and the first entry that either side matches wins.
    // Int32 with Int64 gives Int64, which stands before Int32, and Int32 with Double gives Double.
    auto number = std::ranges::find_if(Numbers, isEither);
    bool areNumbers = std::ranges::any_of(Numbers, [&](auto name) { return is(left, name); }) &&
                      std::ranges::any_of(Numbers, [&](auto name) { return is(right, name); });
    // Two numbers are calculated by the language itself, so their types are not searched for
    // operators. Other pairs are, such as a DateTime minus a TimeSpan.
    if (!areNumbers) {
        if (Meaning found = FindOperator(operation, left, right)) {
            // Nullable operands make the result nullable too. The flag for `?.` is used for this,
            // as TypeOf wraps the return type when it is set.
            found.isNullConditional = isNullable;
            return found;
        }
    }
    // Neither side is a number and no operator was found, as for two enum values joined by `|`:
    // the result has the type of the left one.
    if (number == std::end(Numbers)) return lift(left);
    bool isDivision =
        operation.operatorKind == OperatorKind::Division || operation.operatorKind == OperatorKind::Exponentiation;
    bool isReal = *number == u"Single" || *number == u"Decimal";
    // With real division, as in VB, `5 / 2` on two Int32 gives Double, while Single and Decimal
    // stay what they are. Without it the type found in `Numbers` holds for division as well.
    return lift(types.FindSystemType(isDivision && types.Rules().hasRealDivision && !isReal ? u"Double" : *number));
}

// Gathers the operators of both operand types and ranks them with the operands as arguments. Empty
// when neither type declares one, on which the caller goes on with its own rules.
Meaning CodeResolver::FindOperator(const BinaryOperatorExpression& operation, const TypeDefinition* left,
                                   const TypeDefinition* right) {
    std::u16string name = GetOverloadedOperatorMethodName(operation.operatorKind);
    auto isOperator = [](const auto& member) { return member.kind == TypeMemberDefinitionKind::Operator; };
    auto viewer = PlaceOf(operation).Viewer();
    Members methods = types.FindMembers(*left, name, false, viewer, isOperator);
    // For two operands of the same type a second search would list the same operators twice.
    if (right && types.Match(left, right) != TypeMatch::Same) {
        Members more = types.FindMembers(*right, name, false, viewer, isOperator);
        methods.insert(methods.end(), more.begin(), more.end());
    }
    if (methods.empty()) return {};
    std::vector<CallArgument> operands = {{.expression = operation.leftExpression},
                                          {.expression = operation.rightExpression}};
    Meaning meaning{.kind = ResolverResultKind::TypeMember, .isInstance = true, .isCall = true};
    // `methods` is local, so the ranked list is put in the arena for the span in the meaning to
    // stay valid.
    meaning.members = KeepIn(types.Arena(), RankOverloads(std::move(methods), operands, 0));
    return meaning;
}

Meaning CodeResolver::ResolveOperator(const UnaryOperatorExpression& operation) {
    const TypeDefinition* type = TypeOf(operation.childExpression);
    switch (operation.operatorKind) {
        case OperatorKind::PointerIndirection:
            // There is something to point at only with a pointer; other operands give an empty
            // meaning.
            return MakeValue(type && type->form == TypeForm::Pointer ? type->elementType : nullptr);
        case OperatorKind::AddressOf:
            return type ? MakeValue(&MakePointerType(types.Arena(), *type)) : Meaning();
        case OperatorKind::Range:
            return MakeSystemValue(u"Range");
        default:
            // Other operators, such as the minus of `-x`, keep the type of their operand.
            return MakeValue(type);
    }
}

// Values made of others

Meaning CodeResolver::ResolveTuple(const TupleLiteralDeclaration& tuple) {
    std::vector<const TypeReference*> arguments;
    std::vector<std::u16string_view> names;
    for (const TupleLiteralDeclarator* part : tuple.declarators) {
        const TypeDefinition* type = TypeOf(part->initializer);
        // A part of unknown type counts as Object, so that the other parts keep their types and
        // names.
        arguments.push_back(type ? type : types.FindSystemType(u"Object"));
        const SimpleName* name = part->name;
        if (!name) name = dynamic_cast<const SimpleName*>(part->initializer);
        if (const auto* access = dynamic_cast<const MemberAccess*>(part->initializer); access && !name) name = access->name;
        // The empty name holds the place of a part without one, as names and arguments go together
        // by position.
        names.push_back(name ? name->text : std::u16string_view());
        // Happens when not even Object can be found. A null must not get into the arguments of the
        // type constructed below.
        if (!arguments.back()) return {};
    }
    const TypeDefinition* definition = types.FindSystemType(MakeGenericName(types.Arena(), u"ValueTuple", arguments.size()));
    if (!definition || arguments.empty()) return {};
    return MakeValue(&MakeTupleType(types.Arena(), types.Construct(*definition, arguments), names));
}

const TypeDefinition* CodeResolver::TypeOfCollection(const InitializerExpression& collection) {
    // The type that the surroundings expect goes before the items: the same items can fill an
    // array or a list.
    if (const TypeDefinition* type = TypeExpectedOf(collection)) return type;
    const TypeDefinition* item = CommonTypeOf(collection);
    return item ? &MakeArrayType(types.Arena(), *item) : nullptr;
}

// Items of unknown type are left out. Null means that no item has a type, as in an empty
// collection, and the collection then has none either.
const TypeDefinition* CodeResolver::CommonTypeOf(const InitializerExpression& collection) {
    const TypeDefinition* common = nullptr;
    for (const Expression* item : collection.initializers) {
        const TypeDefinition* type = TypeOf(item);
        if (!type) continue;
        common = common ? types.GetCommonType(common, type) : type;
        // Once two items have no type in common the answer is Object, and later items can't change
        // that.
        if (!common) return types.FindSystemType(u"Object");
    }
    return common;
}

}  // namespace veltramond::languages::dotnet
