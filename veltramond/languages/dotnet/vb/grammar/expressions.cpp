/*
 * Builds the grammar rules for the operands of Visual Basic expressions, from literals and names
 * to casts, conditionals and object creation. The center is `primary` in AddAccess: it reads one
 * operand from the rules the other methods fill, then folds the accesses and calls behind it into
 * a nested tree. The methods share rules held by the grammar object and refer to each other
 * through them, as when arguments contain expressions that contain arguments. Where several forms
 * begin with the same token, a callback looks further ahead or one rule reads them together and a
 * helper picks the node.
 */
#include "veltramond/languages/dotnet/syntax/expressions.h"

#include "veltramond/languages/dotnet/parsing/type_construction.h"
#include "veltramond/languages/dotnet/syntax/native_types.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"

namespace veltramond::languages::vb {

// Fills `literal` from a table of token and kind, and `textWithCode` for interpolated strings.
void VBGrammar::AddLiterals() {
    using Kind = LiteralExpressionKind;
    // `True` and `False` share one kind, so the kind alone does not give the value of a Boolean
    // literal.
    literal = Literals({
        {Id::LiteralString, Kind::String},
        {Id::LiteralDecimalInteger, Kind::DecimalInteger},
        {Id::KeywordNothing, Kind::Null},
        {Id::KeywordTrue, Kind::Boolean},
        {Id::KeywordFalse, Kind::Boolean},
        {Id::LiteralCharacter, Kind::Character},
        {Id::LiteralFloatingPoint, Kind::Real},
        {Id::LiteralHexadecimalInteger, Kind::HexadecimalInteger},
        {Id::LiteralOctalInteger, Kind::OctalInteger},
        {Id::LiteralBinaryInteger, Kind::BinaryInteger},
        {Id::LiteralDate, Kind::DateTime},
        {Id::LiteralXml, Kind::Xml},
    });
    // The code parts hold full expressions. If the end of such a part is not found where it should
    // be, the input is skipped through the next end token, so the text behind it can still be
    // read.
    AddTextWithCode(textWithCode,
                    {.start = Id::InterpolatedStringStart,
                     .text = Id::InterpolatedStringText,
                     .codeStart = Id::InterpolatedCodeStart,
                     .comma = Id::Comma,
                     .format = Id::InterpolatedStringFormat,
                     .end = Id::InterpolatedStringEnd},
                    expression, T(Id::InterpolatedCodeEnd).OnError(SkipThrough<Id::InterpolatedCodeEnd>));
}

// Fills the operands that need nothing in front of them: names, `Me`, the words that say where a
// member is looked up, native types, `With` members and tuples.
void VBGrammar::AddOperands() {
    // Goes on with the node that `name` has built and adds the type arguments to it, so `List(Of
    // T)` stays one SimpleName.
    simpleName =
        name[u"name"] + typeArguments[u"arguments"].Optional() >
        AstFrom<SimpleName>(u"name").AddToCollectionProperty(&SimpleName::typeArguments, AstChildrenFrom(u"arguments"));
    instance = T(Id::KeywordMe) > Ast<InstanceExpression>();

    // What a member is looked up in
    auto accessOf = [&](MemberAccessKind kind) -> AstConstruction<MemberAccess> {
        return Ast<MemberAccess>().SetProperty(&MemberAccess::kind, kind);
    };
    auto& words = Make<EbnfAlternation>();
    // The part behind the word may be missing, which leaves the member name unset. The kind says
    // where the lookup begins, so no target expression is set.
    for (auto [id, kind] : {std::pair{Id::KeywordGlobal, MemberAccessKind::Global},
                            {Id::KeywordMyBase, MemberAccessKind::BaseType},
                            {Id::KeywordMyClass, MemberAccessKind::ThisType}})
        words.Append(T(id) + (T(Id::Dot) + simpleName[u"name"].OnErrorContinue()).Optional() >
                     accessOf(kind).SetProperty(&MemberAccess::name, AstFrom(u"name")));
    Id ids;
    // Goes through the whole range of ids, both ends included, and adds a term for each native
    // type word. A type added to the ids is picked up here without a change, provided
    // VBNativeTypes resolves its description.
    for (int32_t id = ids.MinId(); id <= ids.MaxId(); ++id) {
        if (!Id::IsNativeType(id)) continue;
        auto fullName = VBNativeTypes.GetResolvedNativeType(ids.GetDescription(id));
        // The Expression form is asked for because the word stands as an operand here, as in
        // `Integer.Parse(s)`; the cast words in AddConversions use the default form.
        words.Append(T(id) > Make<NativeTypeConstruction>(fullName, NativeTypeConstruction::Form::Expression));
    }
    typeAccess = words;

    auto& xmlName = Rule(u"XmlName");
    xmlName = T(Id::LiteralXml) > Custom(MakeSimpleName);
    auto& memberName = Rule(u"PrimaryExpressionMemberAccess", Alias::VBIdentifierErrorAlias);
    memberName = OneOf(simpleName, xmlName);
    // For members written without a target, as `.Name` inside a `With` block. The
    // WithTargetExpression fills the place of the target, so the node has the same shape as
    // `x.Name`.
    auto memberOf = [&](MemberAccessKind kind) -> AstConstruction<MemberAccess> {
        return accessOf(kind)
            .SetProperty(&MemberAccess::targetExpression, Ast<WithTargetExpression>())
            .SetProperty(&MemberAccess::name, AstFrom(u"name"));
    };
    withTarget = T(Id::Dot) + memberName[u"name"].OnErrorContinue() > memberOf(MemberAccessKind::Default) |
                 T(Id::QuestionMark) + T(Id::Dot) + memberName[u"name"].OnErrorContinue() >
                     memberOf(MemberAccessKind::NullConditional) |
                 T(Id::ExclamationPoint) + name[u"name"].OnErrorContinue() >
                     accessOf(MemberAccessKind::Dictionary)
                         .SetProperty(&MemberAccess::targetExpression, Ast<InstanceExpression>())
                         .SetProperty(&MemberAccess::name, AstFrom(u"name"));

    auto& elementName = Rule(u"TupleLiteralElementName");
    // `(a:=1)` and `(a)` both begin with an identifier; the `:=` behind it shows that it names the
    // element.
    elementName.SetCanMatchCallback(AreNext<Id::Identifier, Id::ColonEquals>);
    elementName = name[u"name"] + T(Id::ColonEquals) > AstFrom(u"name");
    auto& element = Rule(u"TupleLiteralElement", Alias::VBExpressionErrorAlias);
    element = elementName[u"name"].Optional() + expression[u"value"] >
              Ast<TupleLiteralDeclarator>()
                  .SetProperty(&TupleLiteralDeclarator::name, AstFrom(u"name"))
                  .SetProperty(&TupleLiteralDeclarator::initializer, AstFrom(u"value"));
    auto& elements = Rule(u"TupleLiteralElementList");
    elements = ListOf(element, T(Id::Comma))[u"elements"] > Ast(u"Elements", AstChildrenFrom(u"elements"));
    // `(a + b)` and `(a, b)` cannot be told apart at the parenthesis, so one rule reads both.
    // MakeTupleOrValue gets the elements together under one node and chooses the result.
    tuple = T(Id::OpenParenthesis) + elements[u"elements"].OnErrorContinue() + CloseParenthesis() > Custom(MakeTupleOrValue);
}

// Fills `primary` and `argument`. The accesses and calls built here have no target yet; the chain
// at `primary` puts it in.
void VBGrammar::AddAccess() {
    auto accessOf = [&](MemberAccessKind kind) -> AstConstruction<MemberAccess> {
        return Ast<MemberAccess>().SetProperty(&MemberAccess::kind, kind).SetProperty(&MemberAccess::name, AstFrom(u"name"));
    };
    auto callOf = [&](InvocationExpressionKind kind) -> AstConstruction<InvocationExpression> {
        return Ast<InvocationExpression>()
            .SetProperty(&InvocationExpression::kind, kind)
            .AddToCollectionProperty(&InvocationExpression::arguments, AstChildrenFrom(u"arguments"));
    };
    // Makes a fresh term on each call, as the same part is needed in both `access` and
    // `behindMark`.
    auto arguments = [&]() -> EbnfTerm& {
        return T(Id::OpenParenthesis) + ListOf(argument, ofArguments)[u"arguments"] + CloseParenthesis();
    };
    auto& xmlAttribute = Rule(u"XmlAttributeName", Alias::VBIdentifierErrorAlias);
    xmlAttribute = T(Id::XmlAttribute) > Custom(MakeSimpleName) | T(Id::LiteralXml) > Custom(MakeSimpleName);
    auto& memberName = Rule(u"MemberName", Alias::VBIdentifierErrorAlias);
    memberName = OneOf(simpleName, xmlAttribute);
    auto& access = Rule(u"PostfixExpression");
    // Visual Basic writes calls and element access alike, so `a(0)` becomes an
    // InvocationExpression even where `a` is an array.
    access = T(Id::Dot) + memberName[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::Default) |
             arguments() > callOf(InvocationExpressionKind::Default) |
             T(Id::ExclamationPoint) + name[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::Dictionary) |
             T(Id::DotAt) + xmlAttribute[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::XmlAttribute) |
             T(Id::TripleDot) + xmlAttribute[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::XmlDescendant);
    auto& behindMark = Rule(u"NullConditionalPart", Alias::VBIdentifierErrorAlias);
    // What may follow a `?`. `a?.B` and `a?(0)` take the NullConditional kinds, which is how the
    // tree keeps the mark, since the `?` gives no node of its own.
    behindMark = T(Id::Dot) + memberName[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::NullConditional) |
                 arguments() > callOf(InvocationExpressionKind::NullConditional) |
                 T(Id::ExclamationPoint) + name[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::Dictionary) |
                 T(Id::DotAt) + xmlAttribute[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::XmlAttribute) |
                 T(Id::TripleDot) + xmlAttribute[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::XmlDescendant);
    auto& conditionalAccess = Rule(u"NullConditionalPostfixExpression");
    conditionalAccess = T(Id::QuestionMark) + behindMark[u"part"].OnErrorContinue() > AstFrom(u"part");
    auto& rest = Rule(u"PostfixOperation");
    rest = OneOf(access, conditionalAccess);

    auto& first = Rule(u"PrimaryExpressionCore", Alias::VBExpressionErrorAlias);
    // Some of these alternatives are filled elsewhere, such as `conversion` in AddConversions and
    // `creation` in AddCreation. What is listed here can be followed by an access or a call, so
    // `New A().B` and `CStr(x).Length` need no rules of their own.
    first = OneOf(simpleName, literal, instance, tuple, creation, conversion, textWithCode, typeAccess, withTarget, lambda,
                  query, conditional, wordWithOperand, typeTest, collectionLiteral);
    // Folds from left to right, each part taking what was built so far as its target. For
    // `a.B(1).C`, `a` becomes the target of `B`, that access the target of the call, and the call
    // the target of `C`. The two properties passed in say where the target goes in either node
    // type, so a new kind of part needs one as well.
    primary = first[u"exp"] + rest.ZeroOrMore()[u"rest"] > Make<ChainConstruction>(AstFrom(u"exp"), AstChildrenFrom(u"rest"),
                                                                                   &MemberAccess::targetExpression,
                                                                                   &InvocationExpression::targetExpression);

    auto& lowerBound = Rule(u"LowerBound");
    lowerBound = T(Id::KeywordTo) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    auto& plainArgument = Rule(u"ArgumentValue", Alias::VBExpressionErrorAlias);
    // Of `0 To 9`, the upper bound counts.
    plainArgument = expression[u"value"] + lowerBound[u"upper"].Optional() >
                    Ast<Argument>().SetProperty(&Argument::expression, AstFrom(u"upper"), AstFrom(u"value"));
    auto& namedArgument = Rule(u"NamedArgument");
    // A plain argument may begin with an identifier too, so the `:=` decides.
    namedArgument.SetCanMatchCallback(AreNext<Id::Identifier, Id::ColonEquals>);
    // Adds the name to the Argument that `plainArgument` has built, so named and plain arguments
    // are the same type of node.
    namedArgument = T(Id::Identifier)[u"name"] + T(Id::ColonEquals) + plainArgument[u"argument"].OnErrorContinue() >
                    AstFrom<Argument>(u"argument").SetProperty(&Argument::name, AstFrom(u"name"));
    argument = OneOf(namedArgument, plainArgument);
}

// Fills the rules for casts, type tests, conditionals and the operators written as words with an
// operand.
void VBGrammar::AddConversions() {
    constexpr std::pair<int32_t, std::u16string_view> Targets[] = {
        {Id::KeywordCBool, u"System.Boolean"},  {Id::KeywordCByte, u"System.Byte"},   {Id::KeywordCChar, u"System.Char"},
        {Id::KeywordCDate, u"System.DateTime"}, {Id::KeywordCDbl, u"System.Double"},  {Id::KeywordCDec, u"System.Decimal"},
        {Id::KeywordCInt, u"System.Int32"},     {Id::KeywordCLng, u"System.Int64"},   {Id::KeywordCObj, u"System.Object"},
        {Id::KeywordCSByte, u"System.SByte"},   {Id::KeywordCShort, u"System.Int16"}, {Id::KeywordCSng, u"System.Single"},
        {Id::KeywordCStr, u"System.String"},    {Id::KeywordCUInt, u"System.UInt32"}, {Id::KeywordCULng, u"System.UInt64"},
        {Id::KeywordCUShort, u"System.UInt16"},
    };
    auto& words = Make<EbnfAlternation>();
    // Each word becomes the type it converts to, so `CInt(x)` has a type node like `CType(x,
    // Integer)` and the later steps need not know the words.
    for (auto [id, fullName] : Targets) words.Append(T(id) > Make<NativeTypeConstruction>(fullName));
    auto& target = Rule(u"CastTarget");
    target = words;
    // Opens the parenthesis but does not close it, because some forms have more behind the value.
    // A rule that uses `value()` directly has to add CloseParenthesis(); `typed()` brings its own.
    auto value = [&]() -> EbnfTerm& { return OpenParenthesis() + expression[u"value"].OnErrorContinue(); };
    auto typed = [&]() -> EbnfTerm& {
        return value() + T(Id::Comma).OnErrorContinue() + type[u"type"].OnErrorContinue() + CloseParenthesis();
    };
    auto cast = [&]<class TNode>(AstConstruction<TNode> node) {
        return node.SetProperty(&TNode::childExpression, AstFrom(u"value")).SetProperty(&TNode::type, AstFrom(u"type"));
    };
    // In the first form the type comes from the word in front, in the others from behind the
    // comma. Both end up under the label `type`, which lets `cast` serve all four. `CType` and
    // `DirectCast` give the same node.
    conversion = target[u"type"] + value() + CloseParenthesis() > cast(Ast<CastExpression>()) |
                 T(Id::KeywordCType) + typed() > cast(Ast<CastExpression>()) |
                 T(Id::KeywordDirectCast) + typed() > cast(Ast<CastExpression>()) |
                 T(Id::KeywordTryCast) + typed() > cast(Ast<TryCastExpression>());

    auto& test = Rule(u"IsOrIsNot", Texts::GetString(Alias::VBTokenErrorAlias, {u"Is"}));
    // The two words become bare nodes that differ by name, which is how MakeTypeTest can learn
    // which one was written.
    test = T(Id::KeywordIs) > Ast(u"Is") | T(Id::KeywordIsNot) > Ast(u"IsNot");
    // The operand is a `primary` and not an `expression`: `Is` is also a binary operator, and a
    // full expression would take `x Is T` from `TypeOf x Is T` as its own.
    typeTest = T(Id::KeywordTypeOf) + primary[u"value"].OnErrorContinue() + test[u"operator"].OnErrorContinue() +
                   type[u"type"].OnErrorContinue() >
               Custom(MakeTypeTest);

    // An XML name may contain characters that are separate tokens in code, so it is read in
    // pieces: `a-b.1` is a name, a minus, a name, a dot and a number.
    auto xmlNamePart = [&](int32_t id) -> EbnfTerm& { return T(id)[u"part"] > AstFrom(u"part"); };
    auto& xmlName = Rule(u"XmlNamePart");
    xmlName = xmlNamePart(Id::Identifier) | xmlNamePart(Id::LiteralDecimalInteger) | xmlNamePart(Id::Dot) |
              xmlNamePart(Id::OperatorSubtraction) | xmlNamePart(Id::Colon);

    // `GetType` takes a type where `NameOf` takes an expression. `AddressOf` has no parentheses,
    // so its operand is a `primary`, which ends before a binary operator.
    wordWithOperand =
        T(Id::KeywordGetType) + OpenParenthesis() + type[u"type"].OnErrorContinue() + CloseParenthesis() >
            Ast<TypeOfExpression>().SetProperty(&TypeOfExpression::type, AstFrom(u"type")) |
        T(Id::KeywordNameOf) + value() + CloseParenthesis() >
            Ast<NameOfExpression>().SetProperty(&NameOfExpression::childExpression, AstFrom(u"value")) |
        T(Id::KeywordAddressOf) + primary[u"value"].OnErrorContinue() >
            Ast<AddressOfExpression>().SetProperty(&AddressOfExpression::childExpression, AstFrom(u"value")) |
        T(Id::KeywordGetXmlNamespace) + OpenParenthesis() + xmlName.ZeroOrMore()[u"alias"] + CloseParenthesis() >
            Ast<XmlNamespaceExpression>().SetProperty(&XmlNamespaceExpression::alias, AstChildrenFrom(u"alias"));

    // The comma belongs to this rule, so that in `If(a, b)` the comma and the third value are left
    // out together.
    auto& otherwise = Rule(u"ConditionalExpressionEnd", Texts::GetString(Alias::VBTokenErrorAlias, {u","}));
    otherwise = T(Id::Comma) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    // `If(c, a, b)` fills the three properties in order. `If(a, b)` puts `a` into the condition
    // and `b` into the true part and leaves the false part unset, so code that reads this node
    // must take a missing false part as the form that replaces Nothing.
    auto choose = [&](int32_t word, EbnfTerm& last) -> EbnfTerm& {
        return T(word) + OpenParenthesis() + expression[u"condition"].OnErrorContinue() + T(Id::Comma).OnErrorContinue() +
                   expression[u"true"].OnErrorContinue() + last + CloseParenthesis() >
               Ast<ConditionalExpression>()
                   .SetProperty(&ConditionalExpression::conditionExpression, AstFrom(u"condition"))
                   .SetProperty(&ConditionalExpression::trueExpression, AstFrom(u"true"))
                   .SetProperty(&ConditionalExpression::falseExpression, AstFrom(u"false"));
    };
    // Only `If` may choose between a value and another one for Nothing.
    conditional = choose(Id::KeywordIf, otherwise[u"false"].Optional()) |
                  choose(Id::ContextualKeywordIIf, otherwise[u"false"].OnErrorContinue());
}

// Fills `creation`, and on the way the initializers and the bare `{...}` literal. The type, the
// part behind it and `New` are read by separate rules and put together by MakeTypedCreation and
// MakeCreation.
void VBGrammar::AddCreation() {
    collection = T(Id::OpenCurlyBrace) + ListOf(expression, inBrackets)[u"items"] + CloseCurlyBrace() >
                 Ast<InitializerExpression>().AddToCollectionProperty(&InitializerExpression::initializers,
                                                                      AstChildrenFrom(u"items"));
    // `{1, 2}` on its own becomes a creation that has an initializer but no type.
    collectionLiteral = collection[u"items"] > Ast<ObjectCreationExpression>().SetProperty(
                                                   &ObjectCreationExpression::initializer, AstFrom(u"items"));

    auto& key = Rule(u"FieldInitializerKey");
    // The mark comes as an ordinary identifier, so what follows decides: `Key Name` and `Key .Name
    // = 1` match, while `Name` before a comma is the value itself.
    key.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::Identifier, Id::Identifier>(state) ||
               AreNext<Id::Identifier, Id::Dot, Id::Identifier, Id::OperatorEquality>(state);
    });
    // Gives no node, and the rule is used without a label below, so the tree does not keep the
    // mark.
    key = T(Id::Identifier) > nullptr;
    auto& assignment = Rule(u"FieldInitializerAssignment");
    // `.Name` may also start an expression that reads a `With` member, and there `=` would
    // compare. Three tokens are needed to see that a field is being set.
    assignment.SetCanMatchCallback(AreNext<Id::Dot, Id::Identifier, Id::OperatorEquality>);
    assignment = T(Id::Dot) + name[u"target"] + T(Id::OperatorEquality) + expression[u"value"].OnErrorContinue() >
                 Ast<AssignmentExpression>()
                     .SetProperty(&AssignmentExpression::leftExpression, AstFrom(u"target"))
                     .SetProperty(&AssignmentExpression::rightExpression, AstFrom(u"value"));
    auto& value = Rule(u"FieldInitializerValue", Alias::VBExpressionErrorAlias);
    value = OneOf(assignment, expression);
    auto& item = Rule(u"FieldInitializer", Alias::VBExpressionErrorAlias);
    item = key.Optional() + value[u"value"] > AstFrom(u"value");
    auto& members = Rule(u"ObjectMemberInitializer");
    members = T(Id::KeywordWith) + T(Id::OpenCurlyBrace).OnErrorContinue() + ListOf(item, inBrackets)[u"items"] +
                  CloseCurlyBrace() >
              Ast<InitializerExpression>().AddToCollectionProperty(&InitializerExpression::initializers,
                                                                   AstChildrenFrom(u"items"));
    auto& items = Rule(u"ObjectCollectionInitializer");
    items.SetCanMatchCallback(+[](ParserState& state) {
        // `From a In New B() From c In a.D`
        return NextId(state) == Id::ContextualKeywordFrom && !IsBefore<Id::Identifier>(state);
    });
    // Hands on the collection node itself, so `initializer` holds an InitializerExpression for
    // both `With` and `From`.
    items = T(Id::ContextualKeywordFrom) + collection[u"items"].OnErrorContinue() > AstFrom(u"items");
    objectInitializer = OneOf(members, items);

    auto creationOf = [&]() -> AstConstruction<ObjectCreationExpression> {
        return Ast<ObjectCreationExpression>().SetProperty(&ObjectCreationExpression::initializer, AstFrom(u"initializer"));
    };
    auto& sizedArray = Rule(u"ArrayCreationExpression");
    // `New Integer(4) {}` has sizes in the first parentheses and may have further ranks behind
    // them. The braces are required, since without them the same text is a constructor call.
    sizedArray = T(Id::OpenParenthesis) + ListOf(argument, inBrackets)[u"sizes"] + CloseParenthesis() +
                     rankSpecifier.ZeroOrMore()[u"ranks"] + collection[u"initializer"] >
                 Custom(MakeArrayCreation);
    auto& unsizedArray = Rule(u"UnsizedArrayCreationExpression");
    // Both tests are needed: `New A()` also starts like an empty rank, and IsArrayCreation keeps
    // it apart from `New A() {1}`. The callback holds `this`, so the grammar object must stay in
    // place as long as the rule is used.
    unsizedArray.SetCanMatchCallback(
        [this](ParserState& state) { return rankSpecifier.CanMatch(state) && IsArrayCreation(state); });
    unsizedArray = rankSpecifier.OneOrMore()[u"ranks"] + collection[u"initializer"] > Custom(MakeArrayCreation);
    sizedArray.SetCanMatchCallback(IsArrayCreation);
    auto& object = Rule(u"ObjectCreationExpression");
    object = T(Id::OpenParenthesis) + ListOf(argument, ofArguments)[u"arguments"] + CloseParenthesis() +
                 objectInitializer[u"initializer"].Optional() >
             creationOf().AddToCollectionProperty(&ObjectCreationExpression::arguments, AstChildrenFrom(u"arguments"));
    auto& anonymous = Rule(u"AnonymousObjectCreationExpression");
    anonymous = objectInitializer[u"initializer"] > creationOf();
    auto& core = Rule(u"TypedCreationExpressionCore");
    // The unsized array comes before the sized one because its test is the narrower: whenever it
    // matches, IsArrayCreation holds for the other as well. `object` begins with the same
    // parenthesis and comes after both.
    core = OneOf(unsizedArray, sizedArray, object, anonymous);
    auto& typed = Rule(u"TypedCreationExpression");
    // The part behind the type may be missing, as in `New A`. Otherwise it has been built without
    // a type, and MakeTypedCreation receives both.
    typed = createdType[u"type"] + core[u"creation"].Optional() > Custom(MakeTypedCreation);
    auto& created = Rule(u"NewExpressionCore", Alias::VBTypeNameErrorAlias);
    // `New With {...}` has no type and goes straight to `anonymous`; `New A With {...}` reaches
    // the same rule through `core`.
    created = OneOf(typed, anonymous);
    creation = T(Id::KeywordNew) + created[u"creation"].OnErrorContinue() > Custom(MakeCreation);
}

}  // namespace veltramond::languages::vb
