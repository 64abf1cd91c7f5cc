/*
 * Builds the grammar rules for the operands of expressions: literals, names, parentheses, tuples,
 * collections, calls, arguments and everything that starts with new or stackalloc. A primary
 * expression is one operand followed by any number of postfix parts, which are then folded into a
 * nested node. The rules call each other in circles, since arguments, elements and initializers
 * contain expressions again. Where two forms begin with the same token, a lookahead on the
 * narrower rule chooses between them. Rules such as initializer and creation are filled in by the
 * last method but already used by the others.
 */
#include "veltramond/languages/dotnet/syntax/expressions.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/grammar/checks.h"
#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/parsing/type_construction.h"
#include "veltramond/languages/dotnet/syntax/native_types.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"

namespace veltramond::languages::csharp {

void CSharpGrammar::AddLiterals() {
    using Kind = LiteralExpressionKind;
    // Maps each literal token to the kind stored in its node; true and false share one kind. An
    // interpolated verbatim string arrives as a single token and is listed here, whereas other
    // interpolated strings come in pieces and are read below.
    literal = Literals({
        {Id::LiteralString, Kind::String},
        {Id::LiteralDecimalInteger, Kind::DecimalInteger},
        {Id::KeywordNull, Kind::Null},
        {Id::KeywordTrue, Kind::Boolean},
        {Id::KeywordFalse, Kind::Boolean},
        {Id::LiteralCharacter, Kind::Character},
        {Id::LiteralReal, Kind::Real},
        {Id::LiteralHexadecimalInteger, Kind::HexadecimalInteger},
        {Id::LiteralBinaryInteger, Kind::BinaryInteger},
        {Id::LiteralVerbatimString, Kind::VerbatimString},
        {Id::LiteralInterpolatedVerbatimString, Kind::InterpolatedVerbatimString},
    });
    // Text and code alternate between the start and end tokens. In {x,5:N2} the expression rule
    // reads x, the comma introduces the width and the format token holds the rest. If the code
    // does not end properly, SkipThroughEnd looks for its end so that the remaining text is still
    // read as text.
    AddTextWithCode(textWithCode,
                    {.start = Id::InterpolatedStringStart,
                     .text = Id::InterpolatedStringText,
                     .codeStart = Id::InterpolatedCodeStart,
                     .comma = Id::Comma,
                     .format = Id::InterpolatedStringFormat,
                     .end = Id::InterpolatedStringEnd},
                    expression, T(Id::InterpolatedCodeEnd).OnError(SkipThroughEnd<Id::InterpolatedCodeStart>));
}

void CSharpGrammar::AddOperands() {
    auto& genericName = Rule(u"GenericName");
    // A name followed by < may also be a comparison, as in a < b, so the lookahead has to decide
    // before any type arguments are read.
    genericName.SetCanMatchCallback(IsAhead<IsGenericName>);
    genericName =
        name[u"name"] + typeArguments[u"arguments"] >
        AstFrom<SimpleName>(u"name").AddToCollectionProperty(&SimpleName::typeArguments, AstChildrenFrom(u"arguments"));
    // The generic form comes first, because a plain name matches the beginning of every generic
    // one.
    simpleName = OneOf(genericName, name);

    auto& instance = Rule(u"ThisAccess");
    // The contextual word field becomes an ordinary SimpleName, so in the tree it looks like any
    // other name.
    instance = T(Id::KeywordThis) > Ast<InstanceExpression>() | T(Id::ContextualKeywordField) > Custom(MakeSimpleName);
    auto baseAccess = [&]() -> AstConstruction<MemberAccess> {
        return Ast<MemberAccess>().SetProperty(&MemberAccess::kind, MemberAccessKind::BaseType);
    };
    auto& baseMember = Rule(u"BaseAccess");
    // The name is optional so that base[0] works: this rule reads base alone and leaves the
    // bracket to the postfix parts. The node then has the kind BaseType and no name.
    baseMember = T(Id::KeywordBase) + (T(Id::Dot) + simpleName[u"name"].OnErrorContinue()).Optional() >
                 baseAccess().SetProperty(&MemberAccess::name, AstFrom(u"name"));

    auto& aliasedName = Rule(u"AliasedMemberAccess");
    aliasedName.SetCanMatchCallback(AreNext<Id::Identifier, Id::NamespaceAliasQualifier>);
    // Handles A::B. The part behind the qualifier may be generic, since it is read by simpleName.
    aliasedName = T(Id::Identifier)[u"alias"] + T(Id::NamespaceAliasQualifier) + simpleName[u"name"].OnErrorContinue() >
                  Custom(MakeAliasedName);

    auto& nativeType = Rule(u"NativeTypeAccess");
    // A native type counts as an expression when a dot or a closing parenthesis follows, as in
    // int.MaxValue or nameof(int). In int x the next token is an identifier, so the word is left
    // to declarations.
    nativeType.SetCanMatchCallback(+[](ParserState& state) {
        int32_t next = ReaderOf(state).IdAt(ReaderOf(state).Place() + 1);
        return Id::IsNativeType(NextId(state)) && (next == Id::Dot || next == Id::CloseParenthesis);
    });
    // The alternation is collected from the token table, so a native type added there gets its
    // branch here without a change. The description of the token, in lower case, is the key under
    // which the full type name is looked up.
    auto& words = Make<EbnfAlternation>();
    Id ids;
    for (int32_t id = ids.MinId(); id <= ids.MaxId(); ++id) {
        if (!Id::IsNativeType(id)) continue;
        auto fullName = CSharpNativeTypes.GetResolvedNativeType(base::ToLower(ids.GetDescription(id)));
        words.Append(T(id) > Make<NativeTypeConstruction>(fullName, NativeTypeConstruction::Form::Expression));
    }
    nativeType = words;

    // In parentheses
    auto& parenthesized = Rule(u"ParenthesizedExpression");
    // Reads one value in parentheses. Lists with several elements are taken by tuple, whose
    // lookahead is asked first.
    parenthesized = T(Id::OpenParenthesis) + value[u"value"].OnErrorContinue() + CloseParenthesis() >
                    Ast<ParenthesizedExpression>().SetProperty(&ParenthesizedExpression::childExpression, AstFrom(u"value"));
    auto& elementName = Rule(u"TupleLiteralElementName");
    // The colon has to be seen first, or the name in (x: 1) would be read as the value of the
    // element.
    elementName.SetCanMatchCallback(AreNext<Id::Identifier, Id::Colon>);
    elementName = name[u"name"] + T(Id::Colon) > AstFrom(u"name");
    auto& elementVariable = Rule(u"TupleLiteralElementVariable");
    // Elements may declare variables, as in (int a, var b) = pair. The lookahead keeps a plain
    // name such as a from being taken for a type.
    elementVariable.SetCanMatchCallback(IsAhead<IsVariableInTuple>);
    elementVariable = variableExpression[u"variable"] > AstFrom(u"variable");
    auto& elementValue = Rule(u"TupleLiteralElementValue", Alias::CSharpExpressionErrorAlias);
    elementValue = OneOf(elementVariable, expression);
    auto& element = Rule(u"TupleLiteralElement", Alias::CSharpExpressionErrorAlias);
    element = elementName[u"name"].Optional() + elementValue[u"value"] >
              Ast<TupleLiteralDeclarator>()
                  .SetProperty(&TupleLiteralDeclarator::name, AstFrom(u"name"))
                  .SetProperty(&TupleLiteralDeclarator::initializer, AstFrom(u"value"));
    tuple.SetCanMatchCallback(IsAhead<IsTuple>);
    // The pattern alone does not settle what comes out: MakeTupleOrValue receives the elements and
    // chooses between a tuple and a plain value.
    tuple =
        T(Id::OpenParenthesis) + ListOf(element, inBrackets)[u"elements"] + CloseParenthesis() > Custom(MakeTupleOrValue);
    auto& item = Rule(u"CollectionElement", Alias::CSharpExpressionErrorAlias);
    item = expression[u"value"] > AstFrom(u"value");
    auto& collection = Rule(u"CollectionExpression");
    // The items land in an InitializerExpression, the same node that braces produce in
    // AddCreation.
    collection = T(Id::OpenSquareBrace) + ListOf(item, inSquareBraces)[u"items"] + CloseSquareBrace() >
                 Ast<InitializerExpression>().AddToCollectionProperty(&InitializerExpression::initializers,
                                                                      AstChildrenFrom(u"items"));
    auto& moreItems = Rule(u"CollectionElements");
    // Starts with the comma because the arguments take the place of the first element. It builds
    // its own InitializerExpression, which the rule below stores as the initializer.
    moreItems = T(Id::Comma) + ListOf(item, inSquareBraces)[u"items"] >
                Ast<InitializerExpression>().AddToCollectionProperty(&InitializerExpression::initializers,
                                                                     AstChildrenFrom(u"items"));
    auto& createdCollection = Rule(u"CollectionExpressionWithArguments");
    createdCollection.SetCanMatchCallback(AreNext<Id::OpenSquareBrace, Id::ContextualKeywordWith>);
    // A collection with arguments is represented as an object creation. For [with(10), a, b] the
    // arguments are 10 and the initializer holds a and b; for [with(10)] there is no initializer.
    createdCollection = T(Id::OpenSquareBrace) + T(Id::ContextualKeywordWith) + T(Id::OpenParenthesis).OnErrorContinue() +
                            ListOf(argument, inBrackets)[u"arguments"] + CloseParenthesis() +
                            moreItems[u"items"].Optional() + CloseSquareBrace() >
                        Ast<ObjectCreationExpression>()
                            .AddToCollectionProperty(&ObjectCreationExpression::arguments, AstChildrenFrom(u"arguments"))
                            .SetProperty(&ObjectCreationExpression::initializer, AstFrom(u"items"));

    // Words with something in parentheses
    auto withType = [&]<class TNode>(NonTerminal& rule, int32_t word, std::type_identity<TNode>) {
        auto& operand = Rule(std::u16string(TNode::NodeName) + u"Core", Alias::CSharpTypeErrorAlias);
        operand = returnType[u"type"] > AstFrom(u"type");
        rule = T(word) + T(Id::OpenParenthesis).OnErrorContinue() + operand[u"type"].OnErrorContinue() + CloseParenthesis() >
               Ast<TNode>().SetProperty(&TNode::type, AstFrom(u"type"));
    };
    // The same shape for words that take an expression. Everything behind the word continues after
    // an error, so nameof( at the end of a line still yields a node.
    auto withValue = [&]<class TNode>(NonTerminal& rule, int32_t word, std::type_identity<TNode>) {
        rule = T(word) + T(Id::OpenParenthesis).OnErrorContinue() + expression[u"value"].OnErrorContinue() +
                   CloseParenthesis() >
               Ast<TNode>().SetProperty(&TNode::childExpression, AstFrom(u"value"));
    };
    auto &typeOf = Rule(u"TypeOfExpression"), &sizeOf = Rule(u"SizeOfExpression");
    withType(typeOf, Id::KeywordTypeOf, std::type_identity<TypeOfExpression>());
    withType(sizeOf, Id::KeywordSizeOf, std::type_identity<SizeOfExpression>());
    auto &checkedValue = Rule(u"CheckedExpression"), &uncheckedValue = Rule(u"UncheckedExpression");
    withValue(checkedValue, Id::KeywordChecked, std::type_identity<CheckedExpression>());
    withValue(uncheckedValue, Id::KeywordUnchecked, std::type_identity<UncheckedExpression>());
    auto& nameOf = Rule(u"NameOfExpression");
    withValue(nameOf, Id::ContextualKeywordNameOf, std::type_identity<NameOfExpression>());
    auto& defaultValue = Rule(u"DefaultValueExpression");
    // For a bare default the type property stays empty, and that is how it differs from default(T)
    // in the tree.
    defaultValue = T(Id::KeywordDefault) +
                       (T(Id::OpenParenthesis) + returnType[u"type"].OnErrorContinue() + CloseParenthesis()).Optional() >
                   Ast<DefaultValueExpression>().SetProperty(&DefaultValueExpression::type, AstFrom(u"type"));

    auto& first = Rule(u"PrimaryExpressionCore");
    // Rules with a lookahead stand before the general ones they overlap with: aliasedName before
    // simpleName, tuple before parenthesized, createdCollection before collection. Keep this order
    // when adding an operand.
    first = OneOf(aliasedName, simpleName, literal, nativeType, tuple, parenthesized, instance, creation, textWithCode,
                  baseMember, typeOf, nameOf, defaultValue, createdCollection, collection, anonymousMethod, checkedValue,
                  uncheckedValue, sizeOf, stackAllocation);

    // What can follow them
    auto call = [&](int32_t opening, EbnfTerm& closing) -> EbnfTerm& {
        return T(opening) + ListOf(argument, inBrackets)[u"arguments"] + closing;
    };
    auto invocation = [&]() -> AstConstruction<InvocationExpression> {
        return Ast<InvocationExpression>().AddToCollectionProperty(&InvocationExpression::arguments,
                                                                   AstChildrenFrom(u"arguments"));
    };
    auto accessOf = [&](MemberAccessKind kind) -> AstConstruction<MemberAccess> {
        return Ast<MemberAccess>().SetProperty(&MemberAccess::kind, kind).SetProperty(&MemberAccess::name, AstFrom(u"name"));
    };
    auto increment = [&](OperatorKind kind) -> AstConstruction<UnaryOperatorExpression> {
        return Ast<UnaryOperatorExpression>().SetProperty(&UnaryOperatorExpression::operatorKind, kind);
    };
    auto& conditionalAccess = Rule(u"NullConditionalPostfixExpression");
    // A question mark may also begin a conditional expression. The lookahead separates a?[0] from
    // a ? [0] : b, which start with the same tokens.
    conditionalAccess.SetCanMatchCallback(IsAhead<IsConditionalAccess>);
    auto& afterQuestionMark = Rule(u"NullConditionalPart");
    // The question mark has been read by the rule below, so these parts begin at the dot or the
    // bracket. The kind NullConditional is the sole trace of it in the tree.
    afterQuestionMark = T(Id::Dot) + simpleName[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::NullConditional) |
                        call(Id::OpenSquareBrace, CloseSquareBrace()) >
                            invocation().SetProperty(&InvocationExpression::kind, InvocationExpressionKind::NullConditional);
    conditionalAccess = T(Id::QuestionMark) + afterQuestionMark[u"part"] > AstFrom(u"part");
    auto& access = Rule(u"PostfixPart");
    // These nodes are built without their target, which is added when the chain is folded. Calls
    // and index accesses both give an InvocationExpression and neither sets a kind. The ! behind a
    // value yields nullptr, so x!.Y becomes the same tree as x.Y.
    access =
        T(Id::Dot) + simpleName[u"name"].OnErrorContinue() >
            Ast<MemberAccess>().SetProperty(&MemberAccess::name, AstFrom(u"name")) |
        call(Id::OpenParenthesis, CloseParenthesis()) > invocation() |
        call(Id::OpenSquareBrace, CloseSquareBrace()) > invocation() |
        T(Id::OperatorIncrement) > increment(OperatorKind::PostIncrement) |
        T(Id::OperatorDecrement) > increment(OperatorKind::PostDecrement) | T(Id::OperatorNegation) > nullptr |
        T(Id::OperatorPointerDereference) + name[u"name"].OnErrorContinue() > accessOf(MemberAccessKind::PointerDereference);
    auto& rest = Rule(u"PostfixOperation");
    rest = OneOf(access, conditionalAccess);
    // Folds the parts from left to right, each node becoming the target of the next. For a.b(c)[0]
    // the access to b gets a as target, the call with c gets that access, and the outermost node
    // is the index with 0. The member pointers tell where each kind of node keeps its target; a
    // new kind of postfix node needs one as well.
    primary = first[u"exp"] + rest.ZeroOrMore()[u"rest"] >
              Make<ChainConstruction>(AstFrom(u"exp"), AstChildrenFrom(u"rest"), &MemberAccess::targetExpression,
                                      &InvocationExpression::targetExpression, &UnaryOperatorExpression::childExpression);

    // Arguments
    auto argumentOf = [&]() -> AstConstruction<Argument> {
        return Ast<Argument>().SetProperty(&Argument::expression, AstFrom(u"value"));
    };
    auto& outValue = Rule(u"OutArgumentValue", Alias::CSharpExpressionErrorAlias);
    // Behind out there may be a new variable, as in out var x, or an existing one, as in out x.
    // The declaration is tried first, guarded by its lookahead.
    outValue = OneOf(variableExpression, expression);
    auto& plainArgument = Rule(u"ArgumentValue");
    // The modifier is stored for ref and out. An argument with in builds the same node as one
    // without a modifier.
    plainArgument = expression[u"value"] > argumentOf() |
                    T(Id::KeywordRef) + expression[u"value"].OnErrorContinue() >
                        argumentOf().SetProperty(&Argument::modifiers, ParameterModifiers::ByReference) |
                    T(Id::KeywordOut) + outValue[u"value"].OnErrorContinue() >
                        argumentOf().SetProperty(&Argument::modifiers, ParameterModifiers::Output) |
                    T(Id::KeywordIn) + expression[u"value"].OnErrorContinue() > argumentOf();
    auto& namedArgument = Rule(u"NamedArgumentValue");
    namedArgument.SetCanMatchCallback(AreNext<Id::Identifier, Id::Colon>);
    // Reuses the Argument built by plainArgument and adds the name, so modifiers survive: F(x: ref
    // y) gives one node with the name x and the modifier ByReference.
    namedArgument = T(Id::Identifier)[u"name"] + T(Id::Colon) + plainArgument[u"argument"].OnErrorContinue() >
                    AstFrom<Argument>(u"argument").SetProperty(&Argument::name, AstFrom(u"name"));
    argument = OneOf(namedArgument, plainArgument);

    auto& variable = Rule(u"OutVariableDeclarator");
    variable = localType[u"type"] + name[u"name"] > Ast<VariableDeclarator>()
                                                        .SetProperty(&VariableDeclarator::type, AstFrom(u"type"))
                                                        .SetProperty(&VariableDeclarator::name, AstFrom(u"name"));
    variableExpression.SetCanMatchCallback(IsAhead<IsVariable>);
    // The single variable is wrapped in a VariableDeclarationExpression, whose declarators form a
    // collection. This makes a declaration usable wherever an expression is expected, in tuples as
    // well as behind out.
    variableExpression = variable[u"variable"] > Ast<VariableDeclarationExpression>().AddToCollectionProperty(
                                                     &VariableDeclarationExpression::declarators, AstFrom(u"variable"));
}

void CSharpGrammar::AddCreation() {
    // Items in braces: members, elements, and braces again.
    auto& memberValue = Rule(u"InitializerValue", Alias::CSharpExpressionErrorAlias);
    // Braces are allowed as a value without new before them, as in { Items = { 1, 2 } }.
    memberValue = OneOf(value, initializer);
    auto& memberInitializer = Rule(u"MemberInitializer");
    // Keeps members apart from elements: A = 1 starts with an identifier and an assignment sign,
    // whereas A + 1 falls through to expression.
    memberInitializer.SetCanMatchCallback(AreNext<Id::Identifier, Id::OperatorAssignment>);
    // Shared by members and indices, so both patterns must use the labels target and value.
    auto assignment = [&]() -> AstConstruction<AssignmentExpression> {
        return Ast<AssignmentExpression>()
            .SetProperty(&AssignmentExpression::leftExpression, AstFrom(u"target"))
            .SetProperty(&AssignmentExpression::rightExpression, AstFrom(u"value"));
    };
    memberInitializer = name[u"target"] + T(Id::OperatorAssignment) + memberValue[u"value"].OnErrorContinue() > assignment();
    auto& indexInitializer = Rule(u"IndexInitializer");
    // Finds the bracket that closes the first one and looks at the token behind it. In [0] = x
    // that is an assignment sign, so an index is set; in [1, 2] it is not, and the text is an
    // element that is itself a collection.
    indexInitializer.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        return NextId(state) == Id::OpenSquareBrace && reader.IdAt(reader.Behind(reader.Place())) == Id::OperatorAssignment;
    });
    auto& moreIndices = Rule(u"MoreIndices");
    // Further indices are read to reach the closing bracket but yield nullptr. The assignment has
    // the first index as its left side.
    moreIndices = T(Id::Comma) + expression.OnErrorContinue() > nullptr;
    indexInitializer = T(Id::OpenSquareBrace) + expression[u"target"].OnErrorContinue() + moreIndices.ZeroOrMore() +
                           CloseSquareBrace() + T(Id::OperatorAssignment).OnErrorContinue() +
                           memberValue[u"value"].OnErrorContinue() >
                       assignment();
    auto& item = Rule(u"InitializerItem", Alias::CSharpExpressionErrorAlias);
    // Members and indices come before expression, which could also begin at their first token.
    item = OneOf(memberInitializer, indexInitializer, initializer, expression);
    initializer = T(Id::OpenCurlyBrace) + ListOf(item, inCurlyBraces)[u"items"] + CloseCurlyBrace() >
                  Ast<InitializerExpression>().AddToCollectionProperty(&InitializerExpression::initializers,
                                                                       AstChildrenFrom(u"items"));

    // None of these helpers sets the type. It is joined to the node later by MakeTypedCreation,
    // and creations such as new() have none to join.
    auto creationOf = [&]() -> AstConstruction<ObjectCreationExpression> {
        return Ast<ObjectCreationExpression>().SetProperty(&ObjectCreationExpression::initializer, AstFrom(u"initializer"));
    };
    auto callOf = [&]() -> AstConstruction<ObjectCreationExpression> {
        return creationOf().AddToCollectionProperty(&ObjectCreationExpression::arguments, AstChildrenFrom(u"arguments"));
    };
    auto arguments = [&]() -> EbnfTerm& {
        return T(Id::OpenParenthesis) + ListOf(argument, inBrackets)[u"arguments"] + CloseParenthesis() +
               initializer[u"initializer"].Optional();
    };
    auto& inferred = Rule(u"TargetTypedCreationExpression");
    // A parenthesis behind new can open the arguments or a tuple type. In new (1, 2) no square
    // bracket follows the closing parenthesis, so these are arguments; in new (int, int)[3] one
    // does, and the rule for typed creations takes over.
    inferred.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        return NextId(state) == Id::OpenParenthesis && reader.IdAt(reader.Behind(reader.Place())) != Id::OpenSquareBrace;
    });
    inferred = arguments() > callOf();
    auto& anonymous = Rule(u"AnonymousObjectCreationExpression");
    // The initializer rule also serves named types, so what is special to anonymous objects is
    // checked here and not inside that rule.
    anonymous = initializer[u"initializer"].OnSuccess(CheckMembersOfAnonymousObject) > creationOf();
    auto& size = Rule(u"ArraySize", Alias::CSharpExpressionErrorAlias);
    // Each size is wrapped in an Argument, so an array creation holds its sizes in the same form
    // as a call holds its arguments.
    size = expression[u"value"] > Ast<Argument>().SetProperty(&Argument::expression, AstFrom(u"value"));
    auto& implicitArray = Rule(u"ImplicitArrayCreationExpression");
    // Reads new[] { 1, 2 }. The braces are expected here, because without a type or a size the
    // array has nothing else to describe it.
    implicitArray =
        rankSpecifier.OneOrMore()[u"ranks"] + initializer[u"initializer"].OnErrorContinue() > Custom(MakeArrayCreation);

    auto& typed = Rule(u"TypedCreationExpression");
    auto& object = Rule(u"ObjectCreationExpression");
    object = arguments() > callOf();
    auto& withInitializer = Rule(u"InitializedObjectCreationExpression");
    withInitializer = initializer[u"initializer"] > creationOf();
    auto& array = Rule(u"ArrayCreationExpression");
    // For new int[3][] the first brackets give the size 3 and the empty pair goes to the ranks.
    // Sizes and ranks need separate labels, since MakeArrayCreation has to combine them, and
    // implicit arrays reach it with ranks alone.
    array = T(Id::OpenSquareBrace) + ListOf(size, inBrackets)[u"sizes"] + CloseSquareBrace() +
                rankSpecifier.ZeroOrMore()[u"ranks"] + initializer[u"initializer"].Optional() >
            Custom(MakeArrayCreation);
    auto& core = Rule(u"TypedCreationExpressionCore");
    core = OneOf(object, array, withInitializer);
    // After a type, a parenthesis, a bracket or a brace could follow. The error names the
    // parenthesis alone, so new Foo; asks for one clear token.
    core.SetErrorAlias(Texts::GetString(Alias::CSharpTokenErrorAlias, {u"("}));
    // The type is read before it is known what is being created, so core builds a node without it
    // and MakeTypedCreation brings the two together.
    typed = type[u"type"] + core[u"creation"].OnErrorContinue() > Custom(MakeTypedCreation);
    auto& created = Rule(u"CreationExpressionCore", Alias::CSharpTypeErrorAlias);
    // The rule for arguments is asked before typed, because a tuple type also starts with a
    // parenthesis.
    created = OneOf(inferred, typed, anonymous, implicitArray);
    // After a failure behind new the creation still completes, so MakeCreation has to cope with a
    // part that was not read.
    creation = T(Id::KeywordNew) + created[u"creation"].OnErrorContinue() > Custom(MakeCreation);

    auto& allocatedType = Rule(u"AllocatedType");
    // Takes an element type and its stars but no brackets. In stackalloc int*[4] the bracket must
    // remain for the rule below, which reads the size from it.
    allocatedType = elementType[u"type"] + T(Id::OperatorMultiplication).ZeroOrMore()[u"suffixes"] > Custom(MakeType);
    // Type, size and initializer are each optional, which covers both stackalloc int[4] and
    // stackalloc[] { 1, 2 }. In the second form the type and the size stay empty and the items
    // alone describe the memory.
    stackAllocation = T(Id::KeywordStackAlloc) + allocatedType[u"type"].Optional() +
                          T(Id::OpenSquareBrace).OnErrorContinue() + expression[u"size"].Optional() + CloseSquareBrace() +
                          initializer[u"initializer"].Optional() >
                      Ast<StackAllocationInitializer>()
                          .SetProperty(&StackAllocationInitializer::type, AstFrom(u"type"))
                          .SetProperty(&StackAllocationInitializer::sizeExpression, AstFrom(u"size"))
                          .SetProperty(&StackAllocationInitializer::initializer, AstFrom(u"initializer"));
}

}  // namespace veltramond::languages::csharp
