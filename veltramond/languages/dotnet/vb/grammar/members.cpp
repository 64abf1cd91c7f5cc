/*
 * Builds the grammar rules for what can stand in a VB class or interface, from fields and
 * constants to methods, operators, properties and events, and joins each to the syntax node it
 * makes. A core rule picks the kind of member, a wrapper reads attributes and modifiers before it,
 * and an outer rule takes the end of the line and recovers from errors. The three methods share
 * rules of `VBGrammar`, so one can use what another fills in. Labels such as `name` tie a matched
 * part to a property of the node and must agree on both sides.
 */
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/vb/grammar/checks.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"

namespace veltramond::languages::vb {
namespace {

// The word alone does not tell whether a body follows, so it must also open a block with its own
// end. In `MustOverride Sub F()` it does not, and the rule is passed over.
template <int32_t... words>
bool OpensBlockOf(ParserState& state) {
    int32_t id = NextId(state);
    return ((id == words) || ...) && OpensBlock(state);
}

}  // namespace

void VBGrammar::AddMembers() {
    // Some words share a flag: `MustOverride` and `MustInherit` both give `Abstract`, so only the
    // kind of declaration tells them apart later. `Dim` gives `None`, which lets it stand before a
    // field like any modifier. `Protected Friend Shared` gives three entries, `Family`, `Assembly`
    // and `Static`.
    constexpr std::pair<int32_t, std::u16string_view> Words[] = {
        {Id::KeywordPublic, u"Public"},         {Id::KeywordPrivate, u"Private"},
        {Id::KeywordProtected, u"Family"},      {Id::KeywordFriend, u"Assembly"},
        {Id::KeywordShared, u"Static"},         {Id::KeywordOverrides, u"Override"},
        {Id::KeywordReadOnly, u"ReadOnly"},     {Id::KeywordDim, u"None"},
        {Id::KeywordOverridable, u"Virtual"},   {Id::KeywordMustOverride, u"Abstract"},
        {Id::KeywordMustInherit, u"Abstract"},  {Id::KeywordNotOverridable, u"Final"},
        {Id::KeywordNotInheritable, u"Final"},  {Id::KeywordOverloads, u"Overloads"},
        {Id::ContextualKeywordAsync, u"Async"}, {Id::ContextualKeywordIterator, u"Iterator"},
        {Id::KeywordPartial, u"Partial"},       {Id::KeywordWithEvents, u"WithEvents"},
        {Id::KeywordShadows, u"New"},           {Id::KeywordDefault, u"Default"},
        {Id::KeywordWriteOnly, u"WriteOnly"},   {Id::KeywordNarrowing, u"Narrowing"},
        {Id::KeywordWidening, u"Widening"},
    };
    auto& words = Make<EbnfAlternation>();
    for (auto [id, flag] : Words) words.Append(T(id) > Ast(flag));
    modifier = words;

    // Without a word before it, a name is no field.
    field.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        // Modifiers are already behind the reader here, so the token before the name decides. In
        // `Private x` that is a keyword and the field can match; in a line that starts with `x =
        // 1` it is not, and the line is handled as an error.
        return NextId(state) == Id::Identifier && Id::IsKeywordClassificationType(reader.IdAt(reader.Place() - 1));
    });
    field = variables[u"variables"] >
            Ast<FieldDeclaration>().AddToCollectionProperty(&FieldDeclaration::declarators, AstChildrenFrom(u"variables"));
    auto& constant = Rule(u"ConstantDeclarator", Alias::VBIdentifierErrorAlias);
    // Everything behind the name tolerates errors, so a constant with its `=` or value missing
    // still gives a declarator. Without `As`, as in `A = 5`, the type stays empty.
    constant = name[u"name"] + (T(Id::KeywordAs) + type[u"type"].OnErrorContinue()).Optional() +
                   T(Id::OperatorEquality).OnErrorContinue() + expression[u"value"].OnErrorContinue() >
               Ast<VariableDeclarator>()
                   .SetProperty(&VariableDeclarator::kind, VariableDeclaratorKind::Constant)
                   .SetProperty(&VariableDeclarator::name, AstFrom(u"name"))
                   .SetProperty(&VariableDeclarator::type, AstFrom(u"type"))
                   .SetProperty(&VariableDeclarator::initializer, AstFrom(u"value"));
    // `Const` is not in the table of modifiers, so this rule takes it. `Const A = 1, B = 2` makes
    // one `FieldDeclaration` with two declarators.
    constants =
        T(Id::KeywordConst) + ListOf(constant, T(Id::Comma))[u"constants"] >
        Ast<FieldDeclaration>().AddToCollectionProperty(&FieldDeclaration::declarators, AstChildrenFrom(u"constants"));

    // The core makes the node, and the wrapper adds attributes and modifiers to that same node. A
    // rule put into a core therefore has to make a `DecoratedMember`.
    auto decorate = [&](NonTerminal& rule, NonTerminal& core) {
        rule = attributeSection.ZeroOrMore()[u"attributes"] + modifier.ZeroOrMore()[u"modifiers"] +
                   core.OnSuccess(CheckDeclaration)[u"declaration"] >
               AstFrom<DecoratedMember>(u"declaration")
                   .AddToCollectionProperty(&DecoratedMember::attributeSections, AstChildrenFrom(u"attributes"))
                   .AppendToProperty(&DecoratedMember::modifiers, AstChildrenFrom(u"modifiers"));
    };
    // `IsInType` refuses the rule at the end of the type, which stops a repetition of members.
    // After an error `SkipMember` leaves the line terminator, so `EndOfLine` can take it and the
    // next member starts on a new line.
    auto putOnLine = [&](NonTerminal& rule, NonTerminal& declaration) {
        rule.SetCanMatchCallback(IsInType);
        rule = declaration.OnSuccess(AttachDocumentation).OnError(SkipMember)[u"member"] + EndOfLine() > AstFrom(u"member");
    };
    auto& core = Rule(u"ClassMemberDeclarationCore", Alias::VBClassMemberDeclarationErrorAlias);
    // `Sub` can begin a constructor, a method or a method without a body. The callbacks of the
    // first two look further ahead, and `methodWithoutBody`, which gets none here, stands behind
    // them for what is left.
    core = OneOf(constructor, method, property, field, typeDeclarationCore, constants, event, methodWithoutBody,
                 externalMethod, operatorDeclaration, customEvent);
    decorate(member, core);
    putOnLine(memberInType, member);

    // Members of interfaces have rules of their own, because they have no body and no `Implements`
    // or `Handles`. Nested types use the same core as in classes.
    auto& interfaceCore = Rule(u"InterfaceMemberDeclarationCore", Alias::VBClassMemberDeclarationErrorAlias);
    auto& methodInInterface = Rule(u"InterfaceMethodDeclaration");
    // `Sub` and `Function` both come here. `methodWord` makes no node, so the return type is the
    // part that can differ in the result.
    methodInInterface =
        methodWord + name[u"name"].OnErrorContinue() + typeParameters[u"typeParameters"].Optional() + Parameters() +
            returnType[u"type"].Optional() >
        Ast<InterfaceMethodDeclaration>()
            .SetProperty(&InterfaceMethodDeclaration::returnType, AstFrom(u"type"))
            .SetProperty(&InterfaceMethodDeclaration::name, AstFrom(u"name"))
            .AddToCollectionProperty(&InterfaceMethodDeclaration::typeParameters, AstChildrenFrom(u"typeParameters"))
            .AddToCollectionProperty(&InterfaceMethodDeclaration::parameters, AstChildrenFrom(u"parameters"));
    // No accessors are read. In `ReadOnly Property Count As Integer` the wrapper has taken
    // `ReadOnly` as a modifier before this rule begins.
    auto& propertyInInterface = Rule(u"InterfacePropertyMemberDeclaration");
    propertyInInterface =
        T(Id::KeywordProperty) + name[u"name"].OnErrorContinue() + Parameters() + returnType[u"type"].Optional() >
        Ast<InterfacePropertyDeclaration>()
            .SetProperty(&InterfacePropertyDeclaration::type, AstFrom(u"type"))
            .SetProperty(&InterfacePropertyDeclaration::name, AstFrom(u"name"))
            .AddToCollectionProperty(&InterfacePropertyDeclaration::parameters, AstChildrenFrom(u"parameters"));
    auto& eventInInterface = Rule(u"InterfaceEventMemberDeclaration");
    // Parameters in brackets become a delegate declaration of the event, while `As` names a
    // delegate type. Both are optional, so `Event Changed` alone matches too.
    eventInInterface = T(Id::KeywordEvent) + name[u"name"].OnErrorContinue() + eventParameters[u"delegate"].Optional() +
                           (T(Id::KeywordAs) + typeName[u"type"].OnErrorContinue()).Optional() >
                       Ast<InterfaceEventDeclaration>()
                           .SetProperty(&InterfaceEventDeclaration::name, AstFrom(u"name"))
                           .SetProperty(&InterfaceEventDeclaration::delegateDeclaration, AstFrom(u"delegate"))
                           .SetProperty(&InterfaceEventDeclaration::delegateType, AstFrom(u"type"));
    interfaceCore = OneOf(methodInInterface, propertyInInterface, eventInInterface, typeDeclarationCore);
    auto& interfaceMember = Rule(u"InterfaceMemberDeclaration");
    decorate(interfaceMember, interfaceCore);
    putOnLine(memberInInterface, interfaceMember);
}

// Methods with and without a body share `head` and `methodOf`, so a change to either reaches both
// rules. External methods and operators order their parts differently and spell them out.
void VBGrammar::AddMethods() {
    auto& interfaceMember = Rule(u"InterfaceMemberSpecifier", Alias::VBInterfaceMemberSpecifierErrorAlias);
    // `IDisposable.Dispose` is read whole as one type name, as nothing in the tokens shows where
    // the interface ends and the member begins. `CheckInterfaceMember` gets the result once it has
    // matched.
    interfaceMember = typeName.OnSuccess(CheckInterfaceMember)[u"type"] > AstFrom(u"type");
    implementsClause = T(Id::KeywordImplements) + ListOf(interfaceMember, T(Id::Comma))[u"members"] >
                       Ast(u"ImplementsClause", AstChildrenFrom(u"members"));
    auto& source = Rule(u"EventSource");
    // Only a plain name is kept as a child. `Me`, `MyBase` and `MyClass` all give a `Source`
    // without one.
    source = name[u"name"] > Ast(u"Source", AstFrom(u"name")) | T(Id::KeywordMe) > Ast(u"Source") |
             T(Id::KeywordMyBase) > Ast(u"Source") | T(Id::KeywordMyClass) > Ast(u"Source");
    auto& step = Rule(u"EventNamePart");
    step = T(Id::Dot) + name[u"name"].OnErrorContinue() > Ast(u"Part", AstFrom(u"name"));
    auto& names = Rule(u"EventNames", Alias::VBIdentifierErrorAlias);
    // At least one dot is required, so `Click` alone does not match. `Me.Button1.Click` has the
    // source `Me` and the parts `Button1` and `Click`.
    names = source[u"source"] + step.OneOrMore()[u"parts"] >
            Ast(u"Names", AstChildrenFrom(u"source"), AstChildrenFrom(u"parts", 1));
    auto& handled = Rule(u"EventMemberSpecifier", Alias::VBIdentifierErrorAlias);
    handled = names[u"names"] > Custom(MakeHandledEvent);
    handlesClause =
        T(Id::KeywordHandles) + ListOf(handled, T(Id::Comma))[u"events"] > Ast(u"HandlesClause", AstChildrenFrom(u"events"));

    // Neither word makes a node, so the rule can serve both at the head of a method and behind its
    // `End`.
    methodWord = T(Id::KeywordSub) > nullptr | T(Id::KeywordFunction) > nullptr;
    auto head = [&]() -> EbnfTerm& {
        // The order is fixed: `Handles` has to come before `Implements`. The labels given here are
        // the ones `methodOf` reads.
        return methodWord + name[u"name"].OnErrorContinue() + typeParameters[u"typeParameters"].Optional() + Parameters() +
               returnType[u"type"].Optional() + handlesClause[u"handles"].Optional() +
               implementsClause[u"implements"].Optional();
    };
    auto methodOf = [&]() -> AstConstruction<MethodDeclaration> {
        return Ast<MethodDeclaration>()
            .SetProperty(&MethodDeclaration::returnType, AstFrom(u"type"))
            .SetProperty(&MethodDeclaration::name, AstFrom(u"name"))
            .AddToCollectionProperty(&MethodDeclaration::typeParameters, AstChildrenFrom(u"typeParameters"))
            .AddToCollectionProperty(&MethodDeclaration::parameters, AstChildrenFrom(u"parameters"))
            .AddToCollectionProperty(&MethodDeclaration::implements, AstChildrenFrom(u"implements"))
            .AddToCollectionProperty(&MethodDeclaration::handles, AstChildrenFrom(u"handles"));
    };
    auto& body = Rule(u"MethodBody");
    AddBody<MethodBody>(body);
    // Without this check `MustOverride Function F() As Integer` could enter the rule, and the
    // members after it would be read as its body.
    method.SetCanMatchCallback(OpensBlockOf<Id::KeywordSub, Id::KeywordFunction>);
    // Both closing words tolerate errors, so a method that ends in a lone `End` still gives a node
    // with its body.
    method = head() + body[u"body"] + T(Id::KeywordEnd).OnErrorContinue() + methodWord.OnErrorContinue() >
             methodOf().SetProperty(&MethodDeclaration::body, AstFrom(u"body"));
    // Makes the same type of node as `method`, with no body set, so later code can tell the two
    // apart by that property.
    methodWithoutBody = head() > methodOf();

    auto& constructorBody = Rule(u"ConstructorBody");
    AddBody<ConstructorBody>(constructorBody);
    // Two tokens are compared because `Sub` also begins ordinary methods.
    constructor.SetCanMatchCallback(AreNext<Id::KeywordSub, Id::KeywordNew>);
    // Unlike a method, a constructor can only close with `End Sub`, so the word is fixed here.
    constructor = T(Id::KeywordSub) + T(Id::KeywordNew) + Parameters() + constructorBody[u"body"] + End(Id::KeywordSub) >
                  Ast<ConstructorDeclaration>()
                      .AddToCollectionProperty(&ConstructorDeclaration::parameters, AstChildrenFrom(u"parameters"))
                      .SetProperty(&ConstructorDeclaration::body, AstFrom(u"body"));

    auto& text = Rule(u"LibraryName", Alias::VBLiteralStringErrorAlias);
    // Serves both `Lib` and `Alias`. It takes a single literal and no expression, so `"a" & "b"`
    // does not fit as a whole.
    text =
        T(Id::LiteralString) > Ast<LiteralExpression>().SetProperty(&LiteralExpression::kind, LiteralExpressionKind::String);
    auto& charSet = Rule(u"CharsetModifier");
    // Takes whatever identifier follows `Declare` and leaves it to `CheckCharSet` to look at the
    // word. In `Declare Function` the next token is a keyword, so the optional part is left out.
    charSet =
        T(Id::Identifier) > Ast<LiteralExpression>().SetProperty(&LiteralExpression::kind, LiteralExpressionKind::String);
    // The parameters come behind the library and alias, as in `Declare Auto Function F Lib "a"
    // Alias "b" (x As Integer) As Integer`, which is why `head` cannot be used here.
    externalMethod = T(Id::KeywordDeclare) + charSet.OnSuccess(CheckCharSet)[u"charSet"].Optional() +
                         methodWord.OnErrorContinue() + name[u"name"].OnErrorContinue() +
                         T(Id::KeywordLib).OnErrorContinue() + text[u"library"].OnErrorContinue() +
                         (T(Id::KeywordAlias) + text[u"alias"].OnErrorContinue()).Optional() + Parameters() +
                         returnType[u"type"].Optional() >
                     Custom(MakeExternalMethod);

    // `+` and `-` give the same kind with one operand or two, so the number of parameters has to
    // tell them apart. `CType` gives `ExplicitCast` even in `Widening Operator CType`; whether it
    // widens or narrows is kept among the modifiers.
    constexpr std::pair<int32_t, std::u16string_view> Operators[] = {
        {Id::OperatorAddition, u"Addition"},
        {Id::OperatorSubtraction, u"Subtraction"},
        {Id::OperatorMultiplication, u"Multiplication"},
        {Id::OperatorFloatingPointDivision, u"Division"},
        {Id::OperatorIntegerDivision, u"IntegerDivision"},
        {Id::OperatorStringConcatenation, u"StringConcatenation"},
        {Id::OperatorExponentiation, u"Exponentiation"},
        {Id::OperatorLeftShift, u"LeftShift"},
        {Id::OperatorRightShift, u"RightShift"},
        {Id::OperatorEquality, u"ValueEquality"},
        {Id::OperatorInequality, u"ValueInequality"},
        {Id::OperatorLessThan, u"LessThan"},
        {Id::OperatorLessThanOrEqual, u"LessThanOrEqual"},
        {Id::OperatorGreaterThan, u"GreaterThan"},
        {Id::OperatorGreaterThanOrEqual, u"GreaterThanOrEqual"},
        {Id::KeywordLike, u"WildcardPatternMatch"},
        {Id::KeywordMod, u"Modulus"},
        {Id::KeywordAnd, u"BitwiseAnd"},
        {Id::KeywordOr, u"BitwiseOr"},
        {Id::KeywordXor, u"ExclusiveOr"},
        {Id::KeywordNot, u"Negation"},
        {Id::ContextualKeywordIsTrue, u"IsTrue"},
        {Id::ContextualKeywordIsFalse, u"IsFalse"},
        {Id::KeywordCType, u"ExplicitCast"},
    };
    auto& signs = Make<EbnfAlternation>();
    for (auto [id, kind] : Operators) signs.Append(T(id) > Ast(kind));
    auto& sign = Rule(u"OverloadableOperator", Alias::VBOverloadableOperatorErrorAlias);
    sign = signs;
    auto& operatorBody = Rule(u"OperatorBody");
    AddBody<OperatorBody>(operatorBody);
    // A sign that cannot be read does not lose the operator: parameters, return type and body are
    // still parsed, up to `End Operator`.
    operatorDeclaration = T(Id::KeywordOperator) + sign[u"operator"].OnErrorContinue() + Parameters() +
                              returnType[u"type"].Optional() + operatorBody[u"body"] + End(Id::KeywordOperator) >
                          Ast<OperatorDeclaration>()
                              .SetProperty(&OperatorDeclaration::operatorKind, AstFrom(u"operator"))
                              .AddToCollectionProperty(&OperatorDeclaration::parameters, AstChildrenFrom(u"parameters"))
                              .SetProperty(&OperatorDeclaration::returnType, AstFrom(u"type"))
                              .SetProperty(&OperatorDeclaration::body, AstFrom(u"body"));
}

// Properties and custom events are built alike, from a head and a block of accessors, so
// `accessorOf` and `putOnLine` serve both.
void VBGrammar::AddProperties() {
    auto& accessorBody = Rule(u"AccessorBody");
    AddBody<AccessorBody>(accessorBody);
    // The same word opens and closes the accessor: `Get` goes with `End Get`, and `RaiseEvent`
    // with `End RaiseEvent`.
    auto accessorOf = [&](int32_t word, AccessorKind kind) -> EbnfTerm& {
        return T(word) + Parameters() + accessorBody[u"body"] + End(word) >
               Ast<AccessorDeclaration>()
                   .SetProperty(&AccessorDeclaration::kind, kind)
                   .AddToCollectionProperty(&AccessorDeclaration::parameters, AstChildrenFrom(u"parameters"))
                   .SetProperty(&AccessorDeclaration::body, AstFrom(u"body"));
    };
    auto putOnLine = [&](NonTerminal& rule, NonTerminal& core) {
        // The name comes from the key of the core, so the two calls make two different rules,
        // `PropertyAccessorDeclaration` and `EventAccessorDeclaration`.
        auto& decorated = Rule(core.Key() + u"Declaration", Alias::VBAccessorErrorAlias);
        decorated = attributeSection.ZeroOrMore()[u"attributes"] + modifier.ZeroOrMore()[u"modifiers"] + core[u"accessor"] >
                    AstFrom<AccessorDeclaration>(u"accessor")
                        .AddToCollectionProperty(&AccessorDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
                        .AppendToProperty(&AccessorDeclaration::modifiers, AstChildrenFrom(u"modifiers"));
        // A block end of whatever kind stops the accessors here, while `IsInType` lets a stray one
        // through to be reported as a bad member.
        rule.SetCanMatchCallback(IsInMember);
        rule = decorated.OnError(SkipAccessor)[u"accessor"] + EndOfLine() > AstFrom(u"accessor");
    };
    auto &accessor = Rule(u"PropertyAccessor", Alias::VBAccessorErrorAlias),
         &accessorOnLine = Rule(u"PropertyAccessorOnLine");
    accessor = accessorOf(Id::KeywordGet, AccessorKind::Get) | accessorOf(Id::KeywordSet, AccessorKind::Set);
    putOnLine(accessorOnLine, accessor);

    auto& propertyBody = Rule(u"PropertyBody");
    // Lets the body be entered whatever token follows the head, so leftover words on that line do
    // not keep the accessors from being read.
    propertyBody.SetCanMatchCallback(CanAlwaysMatch);
    // The accessors stop where `IsInMember` turns false, normally at `End Property`, which the
    // last part then takes. A block with no accessors matches as well.
    propertyBody = EndOfLine() + accessorOnLine.ZeroOrMore()[u"accessors"] + End(Id::KeywordProperty) >
                   Ast<PropertyBody>().AddToCollectionProperty(&PropertyBody::accessors, AstChildrenFrom(u"accessors"));
    auto& created = Rule(u"CreatedProperty");
    // Both words are needed, because `As Integer` has to be left for the return type.
    created.SetCanMatchCallback(AreNext<Id::KeywordAs, Id::KeywordNew>);
    created = T(Id::KeywordAs) + creation[u"value"] > AstFrom(u"value");
    auto head = [&]() -> EbnfTerm& {
        // `created` stands before the return type, since both begin with `As` and only the first
        // looks at the word behind it.
        return T(Id::KeywordProperty) + name[u"name"].OnErrorContinue() + Parameters() + created[u"created"].Optional() +
               returnType[u"type"].Optional() +
               (T(Id::OperatorEquality) + expression[u"value"].OnErrorContinue()).Optional() +
               implementsClause[u"implements"].Optional();
    };
    // The initializer has two possible sources. `Property A As New B()` fills it from `created`
    // and leaves the type empty, while `Property A As Integer = 5` fills the type and takes 5 from
    // `value`.
    auto propertyOf = [&]() -> AstConstruction<PropertyDeclaration> {
        return Ast<PropertyDeclaration>()
            .SetProperty(&PropertyDeclaration::type, AstFrom(u"type"))
            .SetProperty(&PropertyDeclaration::name, AstFrom(u"name"))
            .AddToCollectionProperty(&PropertyDeclaration::parameters, AstChildrenFrom(u"parameters"))
            .SetProperty(&PropertyDeclaration::initializer, AstFrom(u"created"), AstFrom(u"value"))
            .AddToCollectionProperty(&PropertyDeclaration::implements, AstChildrenFrom(u"implements"));
    };
    auto& expanded = Rule(u"ExpandedProperty");
    // A property without an `End Property` of its own is refused here and left to `automatic`.
    expanded.SetCanMatchCallback(OpensBlockOf<Id::KeywordProperty>);
    expanded = head() + propertyBody[u"body"] > propertyOf().SetProperty(&PropertyDeclaration::body, AstFrom(u"body"));
    auto& automatic = Rule(u"AutoPropertyMemberDeclaration");
    automatic = head() > propertyOf();
    // The head of `automatic` also fits the first line of an expanded property, so the form with a
    // body is listed first.
    property = OneOf(expanded, automatic);

    auto &handler = Rule(u"EventAccessor", Alias::VBAccessorErrorAlias), &handlerOnLine = Rule(u"EventAccessorOnLine");
    // These words also begin statements, but here they are met only between the head of a custom
    // event and its `End Event`.
    handler = accessorOf(Id::KeywordAddHandler, AccessorKind::Add) |
              accessorOf(Id::KeywordRemoveHandler, AccessorKind::Remove) |
              accessorOf(Id::KeywordRaiseEvent, AccessorKind::Raise);
    putOnLine(handlerOnLine, handler);
    auto& eventBody = Rule(u"EventBody");
    eventBody.SetCanMatchCallback(CanAlwaysMatch);
    eventBody = EndOfLine() + handlerOnLine.ZeroOrMore()[u"accessors"] + End(Id::KeywordEvent) >
                Ast<EventBody>().AddToCollectionProperty(&EventBody::accessors, AstChildrenFrom(u"accessors"));
    auto& eventName = Rule(u"EventName", Alias::VBIdentifierErrorAlias);
    // `EventDeclaration` keeps its name in a collection of declarators, as a field does, so the
    // name is wrapped in one. An event in an interface stores the bare name instead.
    eventName = name[u"name"] > Ast<VariableDeclarator>().SetProperty(&VariableDeclarator::name, AstFrom(u"name"));
    // Makes a delegate declaration with nothing but parameters: `Event Changed(sender As Object)`
    // gives it one parameter and no name. The event rule for interfaces uses it too.
    eventParameters =
        T(Id::OpenParenthesis) + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis() >
        Ast<DelegateDeclaration>().AddToCollectionProperty(&DelegateDeclaration::parameters, AstChildrenFrom(u"parameters"));
    auto eventOf = [&]() -> AstConstruction<EventDeclaration> {
        return Ast<EventDeclaration>()
            .AddToCollectionProperty(&EventDeclaration::declarators, AstFrom(u"name"))
            .SetProperty(&EventDeclaration::delegateDeclaration, AstFrom(u"delegate"))
            .SetProperty(&EventDeclaration::delegateType, AstFrom(u"type"))
            .AddToCollectionProperty(&EventDeclaration::implements, AstChildrenFrom(u"implements"));
    };
    auto eventHead = [&]() -> EbnfTerm& {
        // Serves the plain and the custom event, and its labels are the ones `eventOf` reads. A
        // missing name does not stop the parts behind it from being read.
        return T(Id::KeywordEvent) + eventName[u"name"].OnErrorContinue() + eventParameters[u"delegate"].Optional() +
               (T(Id::KeywordAs) + typeName[u"type"].OnErrorContinue()).Optional() +
               implementsClause[u"implements"].Optional();
    };
    event = eventHead() > eventOf();
    // `Custom` is not in the table of modifiers, so it is still there to tell this rule from
    // `event` by the first token. The body is not optional in this form.
    customEvent = T(Id::ContextualKeywordCustom) + eventHead() + eventBody[u"body"] >
                  eventOf().SetProperty(&EventDeclaration::body, AstFrom(u"body"));
}

}  // namespace veltramond::languages::vb
