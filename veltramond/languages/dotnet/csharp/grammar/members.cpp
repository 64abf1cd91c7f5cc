/*
 * Builds the grammar rules for what stands in the body of a type, each pairing a pattern of tokens
 * with the tree node made from it. A body repeats one rule for its members, which reads attributes
 * and modifiers first, then hands over to the core that fits, and last puts the two on the node
 * the core made. Members with a type in front share one rule that reads the type and an
 * interface's name, so fields, methods, properties, indexers and operators begin at their own name
 * and are told apart by looking ahead. The rules are fields of the grammar that refer to each
 * other across its three methods, so a body can be parsed in full once all three have run.
 */
#include "veltramond/languages/dotnet/csharp/grammar/checks.h"
#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/syntax/statements.h"

namespace veltramond::languages::csharp {
namespace {

// Fixes the kind at compile time, so that each kind gives a plain function to hand to a rule as
// its callback. MemberAt answers with one kind for a place, so of the rules guarded this way no
// two of different kinds can begin at the same place. It asks at the reader's current place, which
// must be the start of the member's name and not of its type.
template <MemberKind kind>
bool IsMember(ParserState& state) {
    const auto& reader = ReaderOf(state);
    return MemberAt(reader, reader.Place()) == kind;
}

}  // namespace

void CSharpGrammar::AddMembers() {
    // The right side names flags of the tree, whose words differ from those of C#: `protected` is
    // Family and `sealed` is Final, while `abstract` and `closed` both end up as Abstract. A word
    // with None is still read as a modifier, since otherwise `required int X` would stop the
    // member at its first word.
    constexpr std::pair<int32_t, std::u16string_view> Words[] = {
        {Id::KeywordPublic, u"Public"},
        {Id::KeywordPrivate, u"Private"},
        {Id::KeywordProtected, u"Family"},
        {Id::KeywordInternal, u"Assembly"},
        {Id::KeywordStatic, u"Static"},
        {Id::KeywordOverride, u"Override"},
        {Id::KeywordReadOnly, u"ReadOnly"},
        {Id::KeywordVirtual, u"Virtual"},
        {Id::KeywordAbstract, u"Abstract"},
        {Id::KeywordSealed, u"Final"},
        {Id::ContextualKeywordAsync, u"Async"},
        {Id::ContextualKeywordClosed, u"Abstract"},
        {Id::ContextualKeywordPartial, u"Partial"},
        {Id::KeywordNew, u"New"},
        {Id::KeywordExtern, u"External"},
        {Id::KeywordUnsafe, u"Unsafe"},
        {Id::KeywordVolatile, u"Volatile"},
        {Id::KeywordRef, u"ByRef"},
        // The tree has no place for these.
        {Id::ContextualKeywordRequired, u"None"},
        {Id::ContextualKeywordFile, u"None"},
    };
    auto& words = Make<EbnfAlternation>();
    // No token occurs twice in the table, so the order of the alternatives has no effect. One
    // match reads one word; `protected internal` takes two rounds of the rule and gives Family and
    // Assembly.
    for (auto [id, flag] : Words) words.Append(T(id) > Ast(flag));
    modifier = words;

    // Starts at the first name, because typedMember has read the type: of `int a = 1, b;` this
    // rule sees `a = 1, b;`.
    auto& field = Rule(u"FieldDeclaration");
    field.SetCanMatchCallback(IsMember<MemberKind::Field>);
    field = ListOf(declarator, T(Id::Comma))[u"variables"] + SemiColon() >
            Ast<FieldDeclaration>().AddToCollectionProperty(&FieldDeclaration::declarators, AstChildrenFrom(u"variables"));
    // Begins with its own word and reads its own type, so it needs no look ahead and does not pass
    // through typedMember. The type is set on every declarator: in `const int A = 1, B = 2;` both
    // A and B get `int`.
    constants =
        T(Id::KeywordConst) + type[u"type"].OnErrorContinue() + constantList[u"constants"].OnErrorContinue() + SemiColon() >
        Ast<FieldDeclaration>()
            .AddToCollectionProperty(&FieldDeclaration::declarators, AstChildrenFrom(u"constants"))
            .SetCollectionItemProperties(&FieldDeclaration::declarators, &VariableDeclarator::type, AstFrom(u"type"));
    // `fixed byte head[4], data[16];` has one type for all and a size for each name, so the size
    // belongs to the declarator and the type is handed to the declarators afterwards.
    auto& buffer = Rule(u"FixedSizeBufferDeclaration");
    auto& bufferVariable = Rule(u"FixedSizeBufferDeclarator", Alias::CSharpIdentifierErrorAlias);
    // The name alone has no leave to fail here. Behind it an error in the bracket or the size lets
    // the rule go on, so `data[` can still give a declarator with its name.
    bufferVariable = name[u"name"] + T(Id::OpenSquareBrace).OnErrorContinue() + expression[u"size"].OnErrorContinue() +
                         CloseSquareBrace() >
                     Ast<FixedSizeBufferDeclarator>()
                         .SetProperty(&FixedSizeBufferDeclarator::name, AstFrom(u"name"))
                         .SetProperty(&FixedSizeBufferDeclarator::sizeExpression, AstFrom(u"size"));
    buffer = T(Id::KeywordFixed) + type[u"type"].OnErrorContinue() + ListOf(bufferVariable, T(Id::Comma))[u"variables"] +
                 SemiColon() >
             Ast<FixedSizeBufferDeclaration>()
                 .AddToCollectionProperty(&FixedSizeBufferDeclaration::declarators, AstChildrenFrom(u"variables"))
                 .SetCollectionItemProperties(&FixedSizeBufferDeclaration::declarators, &FixedSizeBufferDeclarator::type,
                                              AstFrom(u"type"));

    auto& methodBody = Rule(u"MethodBody", Alias::CSharpMemberBodyErrorAlias);
    AddBody<MethodBody>(methodBody);
    auto& method = Rule(u"MethodDeclaration");
    method.SetCanMatchCallback(IsMember<MemberKind::Method>);
    // The label `parameters` comes out of Parameters() and is not written here.
    // TypeParametersConstruction is given no label, and nothing else in this rule takes up
    // `typeParameters` or `constraints`, so take care when renaming either of them.
    method = name[u"name"] + typeParameters[u"typeParameters"].Optional() + Parameters() +
                 constraints.ZeroOrMore()[u"constraints"] + methodBody[u"body"].OnErrorContinue() >
             Ast<MethodDeclaration>()
                 .SetProperty(&MethodDeclaration::name, AstFrom(u"name"))
                 .AddToCollectionProperty(&MethodDeclaration::typeParameters, Make<TypeParametersConstruction>())
                 .AddToCollectionProperty(&MethodDeclaration::parameters, AstChildrenFrom(u"parameters"))
                 .SetProperty(&MethodDeclaration::body, AstFrom(u"body"));
    // The tree knows a destructor as a method: `~Buffer()` becomes an override of Finalize with
    // family access. The name as written is read but replaced, so nothing here compares it with
    // the name of the class.
    auto& destructor = Rule(u"DestructorDeclaration");
    auto& destructorName = Rule(u"DestructorName");
    destructorName = T(Id::Identifier) > Ast<SimpleName>().SetProperty(&SimpleName::text, u"Finalize");
    destructor = T(Id::OperatorOnesComplement) + destructorName[u"name"].OnErrorContinue() +
                     T(Id::OpenParenthesis).OnErrorContinue() + CloseParenthesis() + methodBody[u"body"].OnErrorContinue() >
                 Ast<MethodDeclaration>()
                     .SetProperty(&MethodDeclaration::modifiers, Modifiers::Family | Modifiers::Override)
                     .SetProperty(&MethodDeclaration::name, AstFrom(u"name"))
                     .SetProperty(&MethodDeclaration::body, AstFrom(u"body"));

    auto& constructorBody = Rule(u"ConstructorBody", Alias::CSharpMemberBodyErrorAlias);
    AddBody<ConstructorBody>(constructorBody);
    auto& called = Rule(u"ConstructorInitializer");
    called = T(Id::KeywordBase) > Ast(u"Base") | T(Id::KeywordThis) > Ast(u"This");
    auto& constructor = Rule(u"ConstructorDeclaration");
    // A name with a parenthesis right behind it has no type in front: `Point(` fits, `int Read(`
    // and `Result Read(` do not. Whether the name is that of the class is not asked here, so a
    // method that lacks its return type fits as well.
    constructor.SetCanMatchCallback(AreNext<Id::Identifier, Id::OpenParenthesis>);
    // The call to another constructor is optional as a whole. `Point() : this(0)` gives the kind
    // This and one argument; without the colon there is no `called` and there are no `arguments`
    // to take over.
    constructor = name[u"name"] + Parameters() +
                      (T(Id::Colon) + called[u"called"].OnErrorContinue() + T(Id::OpenParenthesis).OnErrorContinue() +
                       ListOf(argument, inBrackets)[u"arguments"] + CloseParenthesis())
                          .Optional() +
                      constructorBody[u"body"].OnErrorContinue() >
                  Ast<ConstructorDeclaration>()
                      .SetProperty(&ConstructorDeclaration::name, AstFrom(u"name"))
                      .AddToCollectionProperty(&ConstructorDeclaration::parameters, AstChildrenFrom(u"parameters"))
                      .SetProperty(&ConstructorDeclaration::initializerKind, AstFrom(u"called"))
                      .AddToCollectionProperty(&ConstructorDeclaration::initializerArguments, AstChildrenFrom(u"arguments"))
                      .SetProperty(&ConstructorDeclaration::body, AstFrom(u"body"));

    auto& interfaceStep = Rule(u"MemberNameInterfaceTypeStep");
    // Asked again before each step, so that the last name stays for the member itself. In `int
    // System.ICollection.Count` the steps take `System.` and `ICollection.`; at `Count` no
    // interface is ahead any more, and a further step would fail for want of a dot.
    interfaceStep.SetCanMatchCallback(IsAhead<IsInterfaceOfMember>);
    interfaceStep =
        name[u"name"] + typeArguments[u"arguments"].Optional() + T(Id::Dot) >
        AstFrom<SimpleName>(u"name").AddToCollectionProperty(&SimpleName::typeArguments, AstChildrenFrom(u"arguments"));
    // Both parts of the pattern may be absent, so by itself it would match nothing at all. The
    // callback lets it begin only where an interface's name is really ahead.
    interfaceName.SetCanMatchCallback(IsAhead<IsInterfaceOfMember>);
    interfaceName = qualifiedAlias[u"alias"].Optional() + interfaceStep.ZeroOrMore()[u"more"] > Custom(MakeTypeName);
    auto& typedCore = Rule(u"TypeReturningMemberDeclarationCore", Alias::CSharpIdentifierErrorAlias);
    // All five are guarded by IsMember with a kind of their own, so one at most can begin and
    // their order does not decide anything. A new alternative needs such a guard too.
    typedCore = OneOf(method, property, field, indexer, operatorDeclaration);
    // The type and the interface are read once for all kinds of members. The inner rules make
    // their nodes without them, which leaves it to MakeTypedMember to join the three parts.
    typedMember =
        returnType[u"type"] + interfaceName[u"interface"].Optional() + typedCore[u"member"] > Custom(MakeTypedMember);

    auto& core = Rule(u"MemberDeclarationCore", Alias::CSharpClassMemberDeclarationCoreErrorAlias);
    // Attributes and modifiers are already behind the parser here. A name can begin a constructor
    // as well as the type of a typed member, which is why the constructor has its look ahead for
    // the parenthesis; constants, events, conversions, destructors and buffers begin with tokens
    // of their own.
    core = OneOf(constructor, typeDeclarationCore, extensionBlock, typedMember, constants, eventDeclaration, conversion,
                 destructor, buffer);
    // Modifiers are appended, not set, because the core may have put some on the node already:
    // `unsafe ~Buffer()` must keep Family and Override and gain Unsafe. Setting them would lose
    // what the destructor and the indexer bring along.
    member = attributeSection.ZeroOrMore()[u"attributes"] + modifier.ZeroOrMore()[u"modifiers"] +
                 core.OnSuccess(CheckDeclaration).OnError(EndMember)[u"declaration"] >
             AstFrom<DecoratedMember>(u"declaration")
                 .AddToCollectionProperty(&DecoratedMember::attributeSections, AstChildrenFrom(u"attributes"))
                 .AppendToProperty(&DecoratedMember::modifiers, AstChildrenFrom(u"modifiers"));
    auto& memberOrNothing = Rule(u"MemberDeclarationOrNothing");
    auto& bodyWithoutHead = Rule(u"BodyWithoutHead");
    // Reads its members by memberInBody, which leads back here, so bodies without a head can be
    // nested. The missing head is reported when the brace is reached, and the members are kept all
    // the same.
    bodyWithoutHead =
        T(Id::OpenCurlyBrace).OnInitialize(ReportMissingHead) + memberInBody.ZeroOrMore()[u"members"] + CloseCurlyBrace() >
        Ast<ClassBody>().AddToCollectionProperty(&ClassBody::members, AstChildrenFrom(u"members"));
    // A brace counts as the body of a class only if members are behind it. The class made from it
    // has a body and nothing else, not even a name, so whoever walks the tree must expect that.
    typeWithoutHead.SetCanMatchCallback(IsAhead<IsMemberBody>);
    typeWithoutHead =
        bodyWithoutHead[u"body"] > Ast<ClassDeclaration>().SetProperty(&ClassDeclaration::body, AstFrom(u"body"));
    // The empty statement takes a lone semicolon, such as the one behind `void Run() { };`, so
    // that it is no error among members.
    memberOrNothing = OneOf(member, typeWithoutHead, enumerationWithoutHead, emptyStatement);
    memberInBody.SetCanMatchCallback(IsInBody);
    // Both handlers sit on the single member and not on the list around it, so a faulty member is
    // dealt with by itself and the repetition can go on with the next one.
    memberInBody = memberOrNothing.OnSuccess(AttachDocumentation).OnError(SkipMember)[u"member"] > AstFrom(u"member");
}

void CSharpGrammar::AddAccessors() {
    auto& accessorBody = Rule(u"AccessorBody", Alias::CSharpMemberBodyErrorAlias);
    AddBody<AccessorBody>(accessorBody);
    auto& accessorModifier = Rule(u"AccessorModifier");
    // `readonly` is accepted in front of an accessor but adds no flag. The rule is repeated by the
    // accessor, so `protected internal set` yields both Family and Assembly.
    accessorModifier = T(Id::KeywordPrivate) > Ast(u"Private") | T(Id::KeywordProtected) > Ast(u"Family") |
                       T(Id::KeywordInternal) > Ast(u"Assembly") | T(Id::KeywordReadOnly) > Ast(u"None");
    auto& word = Rule(u"AccessorKind", Alias::CSharpAccessorErrorAlias);
    // `init` gives the same kind as `set`, so the tree does not tell them apart. Properties,
    // indexers and events share this rule, and it takes `add` in a property as readily as `get`.
    word = T(Id::ContextualKeywordGet) > Ast(u"Get") | T(Id::ContextualKeywordSet) > Ast(u"Set") |
           T(Id::ContextualKeywordInit) > Ast(u"Set") | T(Id::ContextualKeywordAdd) > Ast(u"Add") |
           T(Id::ContextualKeywordRemove) > Ast(u"Remove");
    auto& accessor = Rule(u"AccessorDeclaration", Alias::CSharpAccessorErrorAlias);
    accessor = attributeSection.ZeroOrMore()[u"attributes"] + accessorModifier.ZeroOrMore()[u"modifiers"] + word[u"kind"] +
                   accessorBody[u"body"].OnErrorContinue() >
               Ast<AccessorDeclaration>()
                   .AddToCollectionProperty(&AccessorDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
                   .SetProperty(&AccessorDeclaration::modifiers, AstChildrenFrom(u"modifiers"))
                   .SetProperty(&AccessorDeclaration::kind, AstFrom(u"kind"))
                   .SetProperty(&AccessorDeclaration::body, AstFrom(u"body"));
    auto& accessorInList = Rule(u"AccessorDeclarationInList");
    accessorInList.SetCanMatchCallback(IsInNamespace);
    accessorInList = accessor.OnError(SkipAccessor)[u"accessor"] > AstFrom(u"accessor");
    // The result is a list node, so those who use it take its children: `{ get; set; }` gives two
    // accessors and `{ }` gives none.
    accessorList = T(Id::OpenCurlyBrace) + accessorInList.ZeroOrMore()[u"accessors"] + CloseCurlyBrace() >
                   Ast(u"AccessorDeclarations", AstChildrenFrom(u"accessors"));

    auto& arrowAccessor = Rule(u"ArrowAccessor");
    // `int Count => n;` has no word for its accessor. One is made up around the arrow's statement,
    // with neither kind nor modifiers set, so both keep the defaults of AccessorDeclaration.
    arrowAccessor = arrowBody[u"statement"] >
                    Ast<AccessorDeclaration>().SetProperty(
                        &AccessorDeclaration::body,
                        Ast<AccessorBody>().AddToCollectionProperty(&AccessorBody::statements, AstFrom(u"statement")));
    auto& propertyBody = Rule(u"PropertyBody", Alias::CSharpMemberBodyErrorAlias);
    // Both forms end as a PropertyBody, so properties and indexers need not know which was
    // written. The list hands over its children, while the arrow hands over the one accessor
    // itself.
    propertyBody = accessorList[u"accessors"] >
                       Ast<PropertyBody>().AddToCollectionProperty(&PropertyBody::accessors, AstChildrenFrom(u"accessors")) |
                   arrowAccessor[u"accessor"] >
                       Ast<PropertyBody>().AddToCollectionProperty(&PropertyBody::accessors, AstFrom(u"accessor"));
    auto& initialValue = Rule(u"PropertyInitializer", Alias::CSharpExpressionErrorAlias);
    initialValue = OneOf(value, initializer);
    property.SetCanMatchCallback(IsMember<MemberKind::Property>);
    // The semicolon belongs to the initial value: `int X { get; } = 5;` needs one, `int X { get;
    // }` does not.
    property = name[u"name"] + propertyBody[u"body"] +
                   (T(Id::OperatorAssignment) + initialValue[u"value"].OnErrorContinue() + SemiColon()).Optional() >
               Ast<PropertyDeclaration>()
                   .SetProperty(&PropertyDeclaration::name, AstFrom(u"name"))
                   .SetProperty(&PropertyDeclaration::body, AstFrom(u"body"))
                   .SetProperty(&PropertyDeclaration::initializer, AstFrom(u"value"));
    auto& indexerName = Rule(u"IndexerName");
    // An indexer has no name of its own in the source, so `this` is turned into a property called
    // Item.
    indexerName = T(Id::KeywordThis) > Ast<SimpleName>().SetProperty(&SimpleName::text, u"Item");
    indexer.SetCanMatchCallback(IsMember<MemberKind::Indexer>);
    // `public int this[int i]` becomes a property with one parameter. Default is set first, and
    // the member rule then appends Public to it, so the node carries both.
    indexer = indexerName[u"name"] + T(Id::OpenSquareBrace).OnErrorContinue() +
                  ListOf(parameter, inBrackets)[u"parameters"] + CloseSquareBrace() +
                  propertyBody[u"body"].OnErrorContinue() >
              Ast<PropertyDeclaration>()
                  .SetProperty(&PropertyDeclaration::modifiers, Modifiers::Default)
                  .SetProperty(&PropertyDeclaration::name, AstFrom(u"name"))
                  .AddToCollectionProperty(&PropertyDeclaration::parameters, AstChildrenFrom(u"parameters"))
                  .SetProperty(&PropertyDeclaration::body, AstFrom(u"body"));

    auto& customEvent = Rule(u"CustomEventDeclaration");
    auto& eventName = Rule(u"CustomEventName");
    // Wraps the name in a declarator, so that an event with accessors fills the same collection as
    // `event Action A, B;` does.
    eventName = name[u"name"] > Ast<VariableDeclarator>().SetProperty(&VariableDeclarator::name, AstFrom(u"name"));
    // With `event` and the type already read, `Changed {` looks just like a property, hence that
    // kind. The second condition lets in a name with an interface before it, even where no
    // accessors follow.
    customEvent.SetCanMatchCallback(
        +[](ParserState& state) { return IsMember<MemberKind::Property>(state) || IsAhead<IsInterfaceOfMember>(state); });
    // Accessors and semicolon are both optional, so `IView.Changed;` passes too. The body depends
    // on the accessors, so that no EventBody is made where there are none.
    customEvent = interfaceName[u"interface"].Optional() + eventName[u"name"] + accessorList[u"accessors"].Optional() +
                      T(Id::SemiColon).Optional() >
                  Ast<EventDeclaration>()
                      .AddToCollectionProperty(&EventDeclaration::implements, AstFrom(u"interface"))
                      .AddToCollectionProperty(&EventDeclaration::declarators, AstFrom(u"name"))
                      .SetProperty(&EventDeclaration::body,
                                   AstConditional<EventBody>(AstChildrenFrom(u"accessors"))
                                       .AddToCollectionProperty(&EventBody::accessors, AstChildrenFrom(u"accessors")));
    auto& plainEvent = Rule(u"RegularEventDeclaration");
    // From its name on, an event without accessors reads like a field: `Opened, Closed;`. One that
    // names an interface belongs to customEvent, which stands first in eventCore.
    plainEvent.SetCanMatchCallback(IsMember<MemberKind::Field>);
    plainEvent =
        ListOf(declarator, T(Id::Comma))[u"variables"] + SemiColon() >
        Ast<EventDeclaration>().AddToCollectionProperty(&EventDeclaration::declarators, AstChildrenFrom(u"variables"));
    auto& eventCore = Rule(u"EventDeclarationCore", Alias::CSharpIdentifierErrorAlias);
    eventCore = OneOf(customEvent, plainEvent);
    // If `event` is unfinished and a method comes next, as in `event` above `int Read(`, the type
    // and name of that method would be taken for those of the event. One place further on is the
    // token behind `event`, where such a head would begin.
    eventDeclaration.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        return NextId(state) == Id::KeywordEvent && !IsMethodHead(reader, reader.Place() + 1);
    });
    // The type is put on whichever of the two event nodes comes back, so neither inner rule deals
    // with it.
    eventDeclaration = T(Id::KeywordEvent) + type[u"type"].OnErrorContinue() + eventCore[u"event"] >
                       AstFrom<EventDeclaration>(u"event").SetProperty(&EventDeclaration::delegateType, AstFrom(u"type"));
}

void CSharpGrammar::AddOperators() {
    // The sign alone decides the kind: `-` is Subtraction with one parameter as with two. `>` is
    // not in the table because the right shifts begin with the same token and have to be looked at
    // before it.
    constexpr std::pair<int32_t, std::u16string_view> Operators[] = {
        {Id::OperatorAddition, u"Addition"},
        {Id::OperatorSubtraction, u"Subtraction"},
        {Id::OperatorMultiplication, u"Multiplication"},
        {Id::OperatorDivision, u"Division"},
        {Id::OperatorNegation, u"Negation"},
        {Id::OperatorOnesComplement, u"OnesComplement"},
        {Id::OperatorIncrement, u"PostIncrement"},
        {Id::OperatorDecrement, u"PostDecrement"},
        {Id::KeywordTrue, u"IsTrue"},
        {Id::KeywordFalse, u"IsFalse"},
        {Id::OperatorModulus, u"Modulus"},
        {Id::OperatorBitwiseAnd, u"BitwiseAnd"},
        {Id::OperatorBitwiseOr, u"BitwiseOr"},
        {Id::OperatorExclusiveOr, u"ExclusiveOr"},
        {Id::OperatorLeftShift, u"LeftShift"},
        {Id::OperatorEquality, u"ValueEquality"},
        {Id::OperatorInequality, u"ValueInequality"},
        {Id::OperatorGreaterThanOrEqual, u"GreaterThanOrEqual"},
        {Id::OperatorLessThan, u"LessThan"},
        {Id::OperatorLessThanOrEqual, u"LessThanOrEqual"},
    };
    // Those that change the object itself answer nothing: `void operator +=(int x)`.
    constexpr std::pair<int32_t, std::u16string_view> Assignments[] = {
        {Id::OperatorAdditionAssignment, u"Addition"},
        {Id::OperatorSubtractionAssignment, u"Subtraction"},
        {Id::OperatorMultiplicationAssignment, u"Multiplication"},
        {Id::OperatorDivisionAssignment, u"Division"},
        {Id::OperatorModulusAssignment, u"Modulus"},
        {Id::OperatorBitwiseAndAssignment, u"BitwiseAnd"},
        {Id::OperatorBitwiseOrAssignment, u"BitwiseOr"},
        {Id::OperatorExclusiveOrAssignment, u"ExclusiveOr"},
        {Id::OperatorLeftShiftAssignment, u"LeftShift"},
    };
    auto& shiftAssignment = Rule(u"RightShiftAssignmentName");
    shiftAssignment.SetCanMatchCallback(IsShiftAssignment);
    // The tokens arrive with each `>` apart: `>>=` is `>` and `>=`, and `>>>=` is `>`, `>` and
    // `>=`. Both give RightShift, so the unsigned shift is not marked in the tree.
    shiftAssignment =
        T(Id::OperatorGreaterThan) + T(Id::OperatorGreaterThan).Optional() + T(Id::OperatorGreaterThanOrEqual) >
        Ast(u"RightShift");
    auto& shift = Rule(u"RightShiftName");
    shift.SetCanMatchCallback(AreNext<Id::OperatorGreaterThan, Id::OperatorGreaterThan>);
    // Takes `>>` and, by the optional third token, `>>>`, again with one kind for both.
    shift =
        T(Id::OperatorGreaterThan) + T(Id::OperatorGreaterThan) + T(Id::OperatorGreaterThan).Optional() > Ast(u"RightShift");
    auto& greater = Rule(u"GreaterThanName");
    greater = T(Id::OperatorGreaterThan) > Ast(u"GreaterThan");
    auto& signs = Make<EbnfAlternation>();
    for (auto [id, kind] : Operators) signs.Append(T(id) > Ast(kind));
    // An assignment gets the kind of its plain operator, so `+=` and `+` both come out as
    // Addition.
    for (auto [id, kind] : Assignments) signs.Append(T(id) > Ast(kind));
    auto& sign = Rule(u"OverloadableOperatorSign");
    sign = signs;
    auto& overloadable = Rule(u"OverloadableOperator");
    // The order goes from long to short. For `>>>=` the look ahead of the plain shift would be
    // content with the first two tokens and leave `>=` behind, and `greater` has no guard at all
    // and would take the first `>` of any shift, so it must stay last.
    overloadable = OneOf(sign, shiftAssignment, shift, greater);

    auto& body = Rule(u"OperatorBody", Alias::CSharpMemberBodyErrorAlias);
    AddBody<OperatorBody>(body);
    // Gives a new construction on each call, since the conversion goes on to add a return type
    // that the plain operator must not get here. Both rules have to use the labels `kind`,
    // `parameters` and `body`.
    auto operatorOf = [&]() -> AstConstruction<OperatorDeclaration> {
        return Ast<OperatorDeclaration>()
            .SetProperty(&OperatorDeclaration::operatorKind, AstFrom(u"kind"))
            .AddToCollectionProperty(&OperatorDeclaration::parameters, AstChildrenFrom(u"parameters"))
            .SetProperty(&OperatorDeclaration::body, AstFrom(u"body"));
    };
    operatorDeclaration.SetCanMatchCallback(IsMember<MemberKind::Operator>);
    // The return type is missing because typedMember has read it before `operator`. `checked` has
    // no label and so leaves no trace: `operator checked +` gives the same kind as `operator +`.
    operatorDeclaration = T(Id::KeywordOperator) + T(Id::KeywordChecked).Optional() +
                              overloadable[u"kind"].OnErrorContinue() + Parameters() + body[u"body"].OnErrorContinue() >
                          operatorOf();
    auto& direction = Rule(u"ConversionDirection");
    direction = T(Id::KeywordImplicit) > Ast(u"ImplicitCast") | T(Id::KeywordExplicit) > Ast(u"ExplicitCast");
    auto& result = Rule(u"ConversionResult", Alias::CSharpTypeErrorAlias);
    result = type[u"type"] > Ast<ReturnTypeDeclaration>().SetProperty(&ReturnTypeDeclaration::type, AstFrom(u"type"));
    // The type stands behind `operator` here and not in front, so a conversion cannot go through
    // typedMember and sets its return type itself. `implicit operator int(Size s)` gives
    // ImplicitCast, the type `int` and one parameter.
    conversion = direction[u"kind"] + interfaceName.Optional() + T(Id::KeywordOperator).OnErrorContinue() +
                     T(Id::KeywordChecked).Optional() + result[u"type"].OnErrorContinue() + Parameters() +
                     body[u"body"].OnErrorContinue() >
                 operatorOf().SetProperty(&OperatorDeclaration::returnType, AstFrom(u"type"));
}

}  // namespace veltramond::languages::csharp
