/*
 * Sets up the grammar rules for C# names, types, attributes, parameters and generic constraints. A
 * rule joins tokens and other rules, and the construction behind `>` builds its node from the
 * parts labelled in square brackets. The rules refer to each other in circles: a type holds a type
 * name, whose arguments are types again, and attributes and default values need expressions. So a
 * rule may be used before it has been given its content. Where the first token does not settle
 * which rule applies, a callback looks further ahead.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/grammar/checks.h"
#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/parsing/type_construction.h"
#include "veltramond/languages/dotnet/syntax/native_types.h"

namespace veltramond::languages::csharp {

// Works from the inside out: a single identifier, a part with type arguments, then the dotted
// chain. `type` is only referred to here and gets its content in AddTypes.
void CSharpGrammar::AddNames() {
    // The lexer has told names from words.
    name = T(Id::Identifier) > Custom(MakeSimpleName);

    auto& unboundArguments = Rule(u"GenericDimensionSpecifier");
    // Two tokens are enough to decide: `<,` and `<>` have no argument in them, while `<int` falls
    // through to boundArguments.
    unboundArguments.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::OperatorLessThan, Id::Comma>(state) ||
               AreNext<Id::OperatorLessThan, Id::OperatorGreaterThan>(state);
    });
    // The commas carry the arity: `<>` has none and stands for one open argument, `<,,>` has two
    // and stands for three.
    unboundArguments =
        T(Id::OperatorLessThan) + T(Id::Comma).ZeroOrMore()[u"commas"] + T(Id::OperatorGreaterThan).OnErrorContinue() >
        Custom(MakeUnboundArguments);
    auto& boundArguments = Rule(u"BoundTypeArgumentList");
    // Takes a single `>` token as its end, so in `List<List<int>>` the inner and the outer list
    // each find their own.
    boundArguments =
        T(Id::OperatorLessThan) + ListOf(type, T(Id::Comma))[u"arguments"] + T(Id::OperatorGreaterThan).OnErrorContinue() >
        Ast(u"TypeArgumentList", AstChildrenFrom(u"arguments"));
    typeArguments = OneOf(unboundArguments, boundArguments);

    // Needs both tokens. With the identifier alone, the optional alias in typeName would also
    // start on the `System` of `System.Text`.
    qualifiedAlias.SetCanMatchCallback(AreNext<Id::Identifier, Id::NamespaceAliasQualifier>);
    qualifiedAlias = T(Id::Identifier)[u"alias"] + T(Id::NamespaceAliasQualifier) > AstFrom(u"alias");
    auto& part = Rule(u"TypeNamePart", Alias::CSharpIdentifierErrorAlias);
    // Open and given arguments both arrive under the label `arguments`, so one call adds either
    // form to the SimpleName.
    part = name[u"name"] + typeArguments[u"arguments"].Optional() >
           AstFrom<SimpleName>(u"name").AddToCollectionProperty(&SimpleName::typeArguments, AstChildrenFrom(u"arguments"));
    auto& next = Rule(u"NextTypeNamePart");
    next = T(Id::Dot) + part[u"name"].OnErrorContinue() > AstFrom(u"name");
    // In `global::System.Text.Foo<int>`, `global` is the alias, `System` the first part, and
    // `Text` and `Foo<int>` follow in `more`.
    typeName = qualifiedAlias[u"alias"].Optional() + part[u"first"] + next.ZeroOrMore()[u"more"] > Custom(MakeTypeName);
    auto& nextName = Rule(u"NextNamespaceName");
    nextName = T(Id::Dot) + name[u"name"].OnErrorContinue() > AstFrom(u"name");
    // Uses plain names instead of parts, so a namespace takes neither type arguments nor an alias.
    // The labels match those of typeName because both go to MakeTypeName.
    namespaceName = name[u"first"] + nextName.ZeroOrMore()[u"more"] > Custom(MakeTypeName);
}

// Builds the element types first, then the suffixes that may follow them. There are two versions
// of a full type, `type` and `typeInExpression`, because `?` and `*` can also be operators within
// an expression.
void CSharpGrammar::AddTypes() {
    auto& native = Rule(u"NativeType");
    auto& words = Make<EbnfAlternation>();
    Id ids;
    for (int32_t id = ids.MinId(); id <= ids.MaxId(); ++id) {
        // `void` is left out because it is no type by itself; it has its own rules for return
        // types and for `void*`.
        if (!Id::IsNativeType(id) || id == Id::KeywordVoid) continue;
        auto fullName = CSharpNativeTypes.GetResolvedNativeType(base::ToLower(ids.GetDescription(id)));
        // `dynamic` needs a form of its own, since the resolved name alone would not tell it from
        // a type that is written out.
        auto form =
            id == Id::KeywordDynamic ? NativeTypeConstruction::Form::DynamicName : NativeTypeConstruction::Form::Name;
        words.Append(T(id) > Make<NativeTypeConstruction>(fullName, form));
    }
    native = words;
    auto& nothing = Rule(u"VoidType");
    nothing = T(Id::KeywordVoid) > Make<NativeTypeConstruction>(u"System.Void");
    auto& voidPointer = Rule(u"VoidPointer");
    // Looks at `void*` but takes just the `void`. The star is left for the suffixes of the type,
    // so `void**` is this rule followed by two pointer marks.
    voidPointer.SetCanMatchCallback(AreNext<Id::KeywordVoid, Id::OperatorMultiplication>);
    voidPointer = nothing[u"type"] > AstFrom(u"type");

    auto& tupleElement = Rule(u"TupleTypeElement", Alias::CSharpTypeErrorAlias);
    tupleElement = type[u"type"] + T(Id::Identifier)[u"name"].Optional() > Custom(MakeTupleElement);
    auto& tupleType = Rule(u"TupleType");
    tupleType =
        T(Id::OpenParenthesis) + ListOf(tupleElement, inBrackets)[u"elements"] + CloseParenthesis() > Custom(MakeTupleType);

    auto& convention = Rule(u"CallingConvention");
    // Calling conventions are read so that the parser gets past them, as in `unmanaged[Cdecl]`,
    // but they build no node.
    convention = T(Id::ContextualKeywordManaged) > nullptr |
                 T(Id::ContextualKeywordUnmanaged) +
                         (T(Id::OpenSquareBrace) + ListOf(name, inBrackets) + CloseSquareBrace()).Optional() >
                     nullptr;
    auto& passing = Rule(u"ParameterPassing");
    passing = T(Id::KeywordRef) > nullptr | T(Id::KeywordReadOnly) > nullptr | T(Id::KeywordIn) > nullptr |
              T(Id::KeywordOut) > nullptr;
    auto& plainReturnType = Rule(u"PlainReturnType", Alias::CSharpTypeErrorAlias);
    // `type` covers `void*` through voidPointer, and a `void` without a star is left to `nothing`.
    plainReturnType = OneOf(type, nothing);
    auto& passedType = Rule(u"PassedType", Alias::CSharpTypeErrorAlias);
    passedType = passing.ZeroOrMore() + plainReturnType[u"type"] > nullptr;
    auto& functionPointer = Rule(u"FunctionPointerType");
    // The return type is simply the last entry of the list, as in `delegate*<int, void>`. That is
    // why the entries are passedType, which admits `void`, and not `type`.
    functionPointer = T(Id::KeywordDelegate) + T(Id::OperatorMultiplication).OnErrorContinue() + convention.Optional() +
                          T(Id::OperatorLessThan).OnErrorContinue() + ListOf(passedType, T(Id::Comma)) +
                          T(Id::OperatorGreaterThan).OnErrorContinue() >
                      Custom(MakeFunctionPointer);
    // A bare `void` is missing on purpose: rules that allow it, such as plainReturnType, must name
    // it themselves.
    elementType = OneOf(typeName, native, voidPointer, tupleType, functionPointer);

    auto& pointer = Rule(u"PointerMark");
    pointer = T(Id::OperatorMultiplication) > Ast(u"*");
    auto& nullable = Rule(u"NullableMark");
    nullable = T(Id::QuestionMark) > Ast(u"?");
    auto& nullableInExpression = Rule(u"NullableMarkContextual");
    // In `x is T ? a : b` the question mark begins a choice and does not belong to the type, so
    // the token alone cannot decide.
    nullableInExpression.SetCanMatchCallback(
        +[](ParserState& state) { return NextId(state) == Id::QuestionMark && IsAhead<IsNullableMark>(state); });
    nullableInExpression = T(Id::QuestionMark) > Ast(u"?");
    rankSpecifier.SetCanMatchCallback(IsAhead<IsRank>);
    // The extra `First` stands for the dimension without a comma: `[]` counts 1, and `[,,]` counts
    // 1 + 2 = 3.
    rankSpecifier = T(Id::OpenSquareBrace) + T(Id::Comma).ZeroOrMore()[u"commas"] + CloseSquareBrace() >
                    AstCount(Ast(u"First"), AstChildrenFrom(u"commas"));
    auto& suffix = Rule(u"TypeSuffix");
    suffix = OneOf(rankSpecifier, nullable, pointer);
    auto& suffixInExpression = Rule(u"TypeSuffixContextual");
    // Has no pointer mark, because a `*` behind a type in an expression would be taken away from a
    // multiplication.
    suffixInExpression = OneOf(rankSpecifier, nullableInExpression);
    // The suffixes reach MakeType in source order, which matters: `int?[]` is an array of nullable
    // numbers, `int[]?` a nullable array.
    type = elementType[u"type"] + suffix.ZeroOrMore()[u"suffixes"] > Custom(MakeType);
    typeInExpression = elementType[u"type"] + suffixInExpression.ZeroOrMore()[u"suffixes"] > Custom(MakeType);
    // `ref` and `readonly` have no label, so `ref readonly int` yields just the node for `int`.
    returnType =
        (T(Id::KeywordRef) + T(Id::KeywordReadOnly).Optional()).Optional() + plainReturnType[u"type"] > AstFrom(u"type");

    auto& inferredType = Rule(u"VarType");
    inferredType = T(Id::ContextualKeywordVar) > nullptr;
    localType = OneOf(inferredType, type);
}

void CSharpGrammar::AddAttributes() {
    auto& targetWord = Rule(u"AttributeTarget");
    // `return` and `event` are keywords and `field` is a contextual one, so an identifier would
    // not match them. Words such as `assembly` come in as identifiers.
    targetWord = T(Id::Identifier) > Custom(MakeAttributeTarget) | T(Id::KeywordReturn) > Custom(MakeAttributeTarget) |
                 T(Id::KeywordEvent) > Custom(MakeAttributeTarget) |
                 T(Id::ContextualKeywordField) > Custom(MakeAttributeTarget);
    auto& target = Rule(u"AttributeTargetSpecifier");
    // The colon behind the word decides, whatever the word is. `[Obsolete]` therefore starts with
    // an attribute, and `global::A` is not mistaken for a target, as `::` is a token of its own.
    target.SetCanMatchCallback(
        +[](ParserState& state) { return ReaderOf(state).IdAt(ReaderOf(state).Place() + 1) == Id::Colon; });
    target = targetWord.OnSuccess(CheckAttributeTarget)[u"target"] + T(Id::Colon) > AstFrom(u"target");

    auto& named = Rule(u"NamedArgument");
    // Without this check, an argument such as `Foo.Bar` would be started as a named one because of
    // its first identifier.
    named.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::Identifier, Id::OperatorAssignment>(state) || AreNext<Id::Identifier, Id::Colon>(state);
    });
    auto& sign = Rule(u"NamedArgumentSign");
    // The sign is not kept, so `Name = 1` and `name: 1` give the same kind of node with name and
    // expression set.
    sign = T(Id::OperatorAssignment) > nullptr | T(Id::Colon) > nullptr;
    named = T(Id::Identifier)[u"name"] + sign + expression[u"value"].OnErrorContinue() >
            Ast<AttributeArgument>()
                .SetProperty(&AttributeArgument::name, AstFrom(u"name"))
                .SetProperty(&AttributeArgument::expression, AstFrom(u"value"));
    auto& positional = Rule(u"PositionalArgument");
    positional =
        expression[u"value"] > Ast<AttributeArgument>().SetProperty(&AttributeArgument::expression, AstFrom(u"value"));
    auto& attributeArgument = Rule(u"AttributeArgument", Alias::CSharpExpressionErrorAlias);
    attributeArgument = OneOf(named, positional);
    auto& attribute = Rule(u"Attribute", Alias::CSharpTypeErrorAlias);
    // The parentheses may be missing, so `[Foo]` and `[Foo()]` both end up without arguments. The
    // order check runs once the whole list has been read.
    attribute =
        typeName[u"type"] +
            (T(Id::OpenParenthesis) +
             ListOf(attributeArgument, inBrackets).OnSuccess(CheckAttributeArgumentOrder)[u"arguments"] + CloseParenthesis())
                .Optional() >
        Ast<Attribute>()
            .SetProperty(&Attribute::type, AstFrom(u"type"))
            .AddToCollectionProperty(&Attribute::arguments, AstChildrenFrom(u"arguments"));
    // The target is stored on the attributes, not on the section: `[assembly: A, B]` sets it on
    // both A and B.
    attributeSection =
        T(Id::OpenSquareBrace) + target[u"target"].Optional() + ListOf(attribute, inSquareBraces)[u"attributes"] +
            CloseSquareBrace() >
        Ast<AttributeSection>()
            .AddToCollectionProperty(&AttributeSection::attributes, AstChildrenFrom(u"attributes"))
            .SetCollectionItemProperties(&AttributeSection::attributes, &Attribute::target, AstFrom(u"target"));
}

void CSharpGrammar::AddParameters() {
    auto& parameterModifier = Rule(u"ParameterModifier");
    // `in`, `readonly` and `scoped` are accepted but become `None`, so `ref readonly int x` keeps
    // only the meaning of `ref`.
    parameterModifier = T(Id::KeywordRef) > Ast(u"ByReference") | T(Id::KeywordOut) > Ast(u"Output") |
                        T(Id::KeywordThis) > Ast(u"Extension") | T(Id::KeywordParams) > Ast(u"ParameterArray") |
                        T(Id::KeywordIn) > Ast(u"None") | T(Id::KeywordReadOnly) > Ast(u"None") |
                        T(Id::ContextualKeywordScoped) > Ast(u"None");
    auto& untyped = Rule(u"ImplicitAnonymousFunctionParameter");
    // A lone name counts as a parameter without type if `,`, `)` or `=` follows. In `Foo x`
    // another identifier follows, so `typed` takes it.
    untyped.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::Identifier, Id::Comma>(state) || AreNext<Id::Identifier, Id::CloseParenthesis>(state) ||
               AreNext<Id::Identifier, Id::OperatorAssignment>(state);
    });
    auto& optionalMark = Rule(u"DefaultValueMark");
    optionalMark = T(Id::OperatorAssignment) > Ast(u"Optional");
    // One default value feeds two properties: for `x = 5` the sign gives the modifier `Optional`
    // and the 5 becomes the initializer.
    auto defaultValue = [&]() -> EbnfTerm& {
        return (optionalMark[u"optional"] + expression[u"value"].OnErrorContinue()).Optional();
    };
    untyped = name[u"name"] + defaultValue() > Ast<ParameterDeclaration>()
                                                   .SetProperty(&ParameterDeclaration::modifiers, AstFrom(u"optional"))
                                                   .SetProperty(&ParameterDeclaration::name, AstFrom(u"name"))
                                                   .SetProperty(&ParameterDeclaration::initializer, AstFrom(u"value"));
    auto& typed = Rule(u"FixedParameter");
    auto& ownType = Rule(u"FixedParameterTypeCore");
    // Being first on a line is not enough to refuse a type, since long parameter lists are often
    // broken there. It must also look like the head of a member, or like `Foo(`.
    ownType.SetCanMatchCallback([this](ParserState& state) {
        // Behind words such as `out`, the next line may begin a member, too.
        const auto& reader = ReaderOf(state);
        bool isMember = reader.IsFirstOnLine(reader.Place()) &&
                        (IsMemberHead(reader, reader.Place()) || AreNext<Id::Identifier, Id::OpenParenthesis>(state));
        return !isMember && type.CanMatch(state);
    });
    ownType = type[u"type"] > AstFrom(u"type");
    auto& typedType = Rule(u"FixedParameterType", Alias::CSharpTypeErrorAlias);
    // Keeps the lookahead on the inner rule and the error alias on the outer one. typedName is
    // built in the same way.
    typedType = OneOf(ownType);
    auto& ownName = Rule(u"FixedParameterNameCore");
    ownName.SetCanMatchCallback(+[](ParserState& state) {
        // Otherwise a member begins there, and the list before it is unfinished.
        return NextId(state) == Id::Identifier && !IsAhead<IsMemberHead>(state);
    });
    ownName = name[u"name"] > AstFrom(u"name");
    auto& typedName = Rule(u"FixedParameterName", Alias::CSharpIdentifierErrorAlias);
    typedName = OneOf(ownName);
    // The modifiers come from two places, the words before the type and the mark of the default
    // value, and are joined in one property.
    typed = attributeSection.ZeroOrMore()[u"attributes"] + parameterModifier.ZeroOrMore()[u"modifiers"] +
                typedType[u"type"] + typedName[u"name"].OnErrorContinue() + defaultValue() >
            Ast<ParameterDeclaration>()
                .AddToCollectionProperty(&ParameterDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
                .SetProperty(&ParameterDeclaration::modifiers, AstChildrenFrom(u"modifiers"), AstFrom(u"optional"))
                .SetProperty(&ParameterDeclaration::type, AstFrom(u"type"))
                .SetProperty(&ParameterDeclaration::name, AstFrom(u"name"))
                .SetProperty(&ParameterDeclaration::initializer, AstFrom(u"value"));
    // `untyped` has to come first, as `typed` would read the name in `(x)` as a type.
    parameter = OneOf(untyped, typed);

    // Shared start for parameters that have no default value. `receiver` adds the type to it,
    // modifiedOnly leaves the type unset.
    auto named = [&]() -> AstConstruction<ParameterDeclaration> {
        return Ast<ParameterDeclaration>()
            .AddToCollectionProperty(&ParameterDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
            .SetProperty(&ParameterDeclaration::modifiers, AstChildrenFrom(u"modifiers"))
            .SetProperty(&ParameterDeclaration::name, AstFrom(u"name"));
    };
    auto& modifiedOnly = Rule(u"ModifiedParameter");
    // Steps over attributes and modifiers, then wants an identifier with `,` or `)` behind it.
    // `ref x,` matches with `x` at the second place; `ref Foo x` does not, as another identifier
    // follows `Foo`. Something must have been skipped, so a bare `x` is left to `untyped`.
    modifiedOnly.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        int32_t place = BehindAttributes(reader, reader.Place());
        while (reader.IdAt(place) == Id::KeywordRef || reader.IdAt(place) == Id::KeywordOut ||
               reader.IdAt(place) == Id::KeywordIn || reader.IdAt(place) == Id::KeywordReadOnly ||
               reader.IdAt(place) == Id::ContextualKeywordScoped)
            ++place;
        int32_t next = reader.IdAt(place + 1);
        return place > reader.Place() && reader.IdAt(place) == Id::Identifier &&
               (next == Id::Comma || next == Id::CloseParenthesis);
    });
    modifiedOnly =
        attributeSection.ZeroOrMore()[u"attributes"] + parameterModifier.ZeroOrMore()[u"modifiers"] + name[u"name"] >
        named();
    // The narrower rule goes first, because `typed` would take the `x` of `ref x` for the type and
    // then miss a name.
    lambdaParameter = OneOf(modifiedOnly, parameter);
    receiver = attributeSection.ZeroOrMore()[u"attributes"] + parameterModifier.ZeroOrMore()[u"modifiers"] + type[u"type"] +
                   name[u"name"].Optional() >
               named().SetProperty(&ParameterDeclaration::type, AstFrom(u"type"));

    auto& variance = Rule(u"Variance");
    variance = T(Id::KeywordIn) > Ast(u"Contravariant") | T(Id::KeywordOut) > Ast(u"Covariant");
    auto& typeParameter = Rule(u"TypeParameter", Alias::CSharpIdentifierErrorAlias);
    typeParameter =
        attributeSection.ZeroOrMore()[u"attributes"] + variance[u"variance"].Optional() + T(Id::Identifier)[u"name"] >
        Ast<TypeParameter>()
            .AddToCollectionProperty(&TypeParameter::attributeSections, AstChildrenFrom(u"attributes"))
            .SetProperty(&TypeParameter::varianceAnnotation, AstFrom(u"variance"))
            .SetProperty(&TypeParameter::name, AstFrom(u"name"));
    typeParameters = T(Id::OperatorLessThan) + ListOf(typeParameter, T(Id::Comma))[u"parameters"] +
                         T(Id::OperatorGreaterThan).OnErrorContinue() >
                     Ast(u"TypeParameterList", AstChildrenFrom(u"parameters"));

    auto& constraint = Rule(u"TypeParameterConstraint", Alias::CSharpTypeErrorAlias);
    auto& typeConstraint = Rule(u"TypeConstraint");
    typeConstraint = type[u"type"] > AstFrom(u"type");
    auto& wordConstraint = Rule(u"WordConstraint");
    // Several words are reduced: `class?` loses its mark, `unmanaged` becomes `struct`, and
    // `notnull`, `default` and `allows ref struct` build no node.
    wordConstraint =
        T(Id::KeywordClass) + T(Id::QuestionMark).Optional() > Ast(u"class") | T(Id::KeywordStruct) > Ast(u"struct") |
        T(Id::KeywordNew) + T(Id::OpenParenthesis).OnErrorContinue() + CloseParenthesis() > Ast(u"new") |
        T(Id::ContextualKeywordUnmanaged) > Ast(u"struct") | T(Id::ContextualKeywordNotNull) > nullptr |
        T(Id::KeywordDefault) > nullptr |
        T(Id::ContextualKeywordAllows) + T(Id::KeywordRef).OnErrorContinue() + T(Id::KeywordStruct).OnErrorContinue() >
            nullptr;
    constraint = OneOf(typeConstraint, wordConstraint);
    // Gives a value made of name and constraints: `where T : class, new()` pairs T with `class`
    // and `new`. The name is needed to find the type parameter that the clause belongs to.
    constraints = T(Id::ContextualKeywordWhere) + T(Id::Identifier)[u"name"].OnErrorContinue() +
                      T(Id::Colon).OnErrorContinue() +
                      ListOf(constraint, T(Id::Comma)).OnSuccess(CheckConstraintOrder)[u"constraints"] >
                  AstValueOf(AstFrom(u"name"), AstChildrenFrom(u"constraints"));
}

}  // namespace veltramond::languages::csharp
