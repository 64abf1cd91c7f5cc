/*
 * Fills the VB rules for names, types, attributes, parameters and variable declarators, and says
 * what each matched text becomes in the syntax tree. The rules are fields of the grammar object
 * that exist before they get content, so a group may refer to a rule that another group fills:
 * type arguments are made of types, and types of names. A rule reads tokens, labels the parts it
 * needs, and hands those labels to a node or to a callback from the included headers. Where two
 * alternatives start with the same token, a callback on the rule looks further ahead and decides.
 * Labels are plain strings, so a label in a pattern and the one in its construction must stay
 * equal.
 */
#include "veltramond/languages/dotnet/parsing/type_construction.h"
#include "veltramond/languages/dotnet/syntax/declarators.h"
#include "veltramond/languages/dotnet/syntax/native_types.h"
#include "veltramond/languages/dotnet/vb/grammar/checks.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"

namespace veltramond::languages::vb {

void VBGrammar::AddNames() {
    // The lexer has told names from words.
    name = T(Id::Identifier) > Custom(MakeSimpleName);

    // An unbound list names no types, as in GetType(Dictionary(Of ,)), so the commas are all there
    // is to keep. One comma stands for two parameters, and none, as in (Of ), for one.
    auto& unboundArguments = Rule(u"TypeArityList");
    // Both kinds of list open with the same two tokens, so only the third can tell them apart: a
    // comma or a closing parenthesis means that no type is given.
    unboundArguments.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::OpenParenthesis, Id::KeywordOf, Id::Comma>(state) ||
               AreNext<Id::OpenParenthesis, Id::KeywordOf, Id::CloseParenthesis>(state);
    });
    unboundArguments =
        T(Id::OpenParenthesis) + T(Id::KeywordOf) + T(Id::Comma).ZeroOrMore()[u"commas"] + CloseParenthesis() >
        Custom(MakeUnboundArguments);
    auto& boundArguments = Rule(u"TypeArgumentList");
    boundArguments =
        T(Id::OpenParenthesis) + T(Id::KeywordOf) + ListOf(type, inBrackets)[u"arguments"] + CloseParenthesis() >
        Ast(u"TypeArgumentList", AstChildrenFrom(u"arguments"));
    // An opening parenthesis behind a name may also start arguments or array ranks. Only the word
    // Of behind it makes it a list of type arguments, so List() is left to other rules.
    typeArguments.SetCanMatchCallback(AreNext<Id::OpenParenthesis, Id::KeywordOf>);
    typeArguments = OneOf(unboundArguments, boundArguments);

    auto& global = Rule(u"GlobalQualifier");
    // The dot is part of the condition because Global may also stand alone, which only a namespace
    // name allows.
    global.SetCanMatchCallback(AreNext<Id::KeywordGlobal, Id::Dot>);
    global = T(Id::KeywordGlobal) + T(Id::Dot) > Ast(u"Global", Ast(u"Global"));
    auto& part = Rule(u"SimpleNameWithKeywords", Alias::VBIdentifierErrorAlias);
    part = name[u"name"] + typeArguments[u"arguments"].Optional() >
           AstFrom<SimpleName>(u"name").AddToCollectionProperty(&SimpleName::typeArguments, AstChildrenFrom(u"arguments"));
    auto& next = Rule(u"NextTypeNamePart");
    // Once the dot has been read another part is due, so an error in it is passed over and the
    // parts already read still make a type name.
    next = T(Id::Dot) + part[u"name"].OnErrorContinue() > AstFrom(u"name");
    // Global.System.Collections.Generic.List(Of Integer) arrives at the callback as the qualifier,
    // System as the first part, and Collections, Generic and List with its argument as the rest.
    // Each part may carry type arguments of its own, not just the last.
    typeName = global[u"global"].Optional() + part[u"first"] + next.ZeroOrMore()[u"more"] > Custom(MakeTypeName);

    auto& globalNamespace = Rule(u"GlobalNamespaceName");
    // The exact opposite of the test for the qualifier: with a dot behind it, Global belongs to
    // typeName. If either test changes, the other has to follow, or Global would fit both rules or
    // neither.
    globalNamespace.SetCanMatchCallback(
        +[](ParserState& state) { return NextId(state) == Id::KeywordGlobal && !IsBefore<Id::Dot>(state); });
    // Only the flag is set, as a lone Global has no name to store.
    globalNamespace = T(Id::KeywordGlobal) > Ast<QualifiedName>().SetProperty(&QualifiedName::isGlobal, true);
    namespaceName = OneOf(globalNamespace, typeName);
}

void VBGrammar::AddTypes() {
    // Gets one alternative for each token id that counts as a native type, so a new type word
    // needs no change here as long as the token ids and the table of native types know it.
    auto& words = Make<EbnfAlternation>();
    Id ids;
    // The last id is itself valid, hence the comparison that includes it.
    for (int32_t id = ids.MinId(); id <= ids.MaxId(); ++id) {
        if (!Id::IsNativeType(id)) continue;
        // The description of the token is the key of the lookup, so the two have to be spelled
        // alike.
        auto fullName = VBNativeTypes.GetResolvedNativeType(ids.GetDescription(id));
        words.Append(T(id) > Make<NativeTypeConstruction>(fullName));
    }
    nativeType = words;

    auto& elementName = Rule(u"TupleTypeElementName");
    // A lone identifier in a tuple type is a type, not a name. In (a As Integer, Customer) the
    // first element passes the test and gets the name a, while Customer fails it and is read as a
    // type.
    elementName.SetCanMatchCallback(AreNext<Id::Identifier, Id::KeywordAs>);
    elementName = name[u"name"] + T(Id::KeywordAs) > AstFrom(u"name");
    auto& element = Rule(u"TupleTypeElement", Alias::VBTypeNameErrorAlias);
    element = elementName[u"name"].Optional() + type[u"type"] > Custom(MakeTupleElement);
    auto& tupleType = Rule(u"TupleType");
    tupleType =
        T(Id::OpenParenthesis) + ListOf(element, inBrackets)[u"elements"] + CloseParenthesis() > Custom(MakeTupleType);
    // The three start with different tokens, a type word, an identifier or Global, and a
    // parenthesis, so no look ahead is needed between them.
    elementType = OneOf(nativeType, typeName, tupleType);

    auto& nullable = Rule(u"NullableNameModifier");
    nullable = T(Id::QuestionMark) > Ast(u"?");
    // Something other than a comma or a closing parenthesis means a size or an argument, as in
    // a(5), and that is not a rank.
    rankSpecifier.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::OpenParenthesis, Id::CloseParenthesis>(state) || AreNext<Id::OpenParenthesis, Id::Comma>(state);
    });
    // The result is a number: the constant child First plus one child for each comma. So () counts
    // 1, (,) counts 2 and (,,) counts 3. Without First, each rank would be one too low.
    rankSpecifier = T(Id::OpenParenthesis) + T(Id::Comma).ZeroOrMore()[u"commas"] + CloseParenthesis() >
                    AstCount(Ast(u"First"), AstChildrenFrom(u"commas"));
    auto& suffix = Rule(u"TypeSuffix");
    suffix = OneOf(nullable, rankSpecifier);
    // The suffixes are kept in the order of the text, since it matters: Integer?() is an array of
    // nullable integers.
    type = elementType[u"type"] + suffix.ZeroOrMore()[u"suffixes"] > Custom(MakeType);
    // The brackets behind it hold arguments, or the size of an array.
    createdType = elementType[u"type"] + nullable.ZeroOrMore()[u"suffixes"] > Custom(MakeType);
}

void VBGrammar::AddAttributes() {
    auto& targetWord = Rule(u"AttributeTarget");
    // Module is a keyword with its own token, while the other target reaches the parser as an
    // ordinary identifier.
    targetWord = T(Id::Identifier) > Ast(u"Assembly") | T(Id::KeywordModule) > Ast(u"Module");
    auto& target = Rule(u"AttributeTargetSpecifier");
    // An attribute without a target starts with an identifier too. The colon behind the first word
    // is what separates <Assembly: CLSCompliant(True)> from <Serializable>.
    target.SetCanMatchCallback(IsBefore<Id::Colon>);
    target = targetWord[u"target"] + T(Id::Colon) > AstFrom(u"target");

    auto& named = Rule(u"VariablePropertyInitializer");
    // A positional argument may begin with an identifier as well, so the := behind it has to be
    // seen before the word is taken for a name.
    named.SetCanMatchCallback(AreNext<Id::Identifier, Id::ColonEquals>);
    named = T(Id::Identifier)[u"name"] + T(Id::ColonEquals) + expression[u"value"].OnErrorContinue() >
            Ast<AttributeArgument>()
                .SetProperty(&AttributeArgument::name, AstFrom(u"name"))
                .SetProperty(&AttributeArgument::expression, AstFrom(u"value"));
    auto& positional = Rule(u"PositionalArgument");
    positional =
        expression[u"value"] > Ast<AttributeArgument>().SetProperty(&AttributeArgument::expression, AstFrom(u"value"));
    auto& attributeArgument = Rule(u"AttributeArgument", Alias::VBExpressionErrorAlias);
    attributeArgument = OneOf(named, positional);
    auto& attribute = Rule(u"Attribute", Alias::VBTypeNameErrorAlias);
    // The parentheses are optional as a whole, so <Serializable> yields an attribute with no
    // arguments. The order of the arguments is checked once the list has been read, because it
    // can't be judged from a single argument.
    attribute =
        target[u"target"].Optional() + typeName[u"type"] +
            (T(Id::OpenParenthesis) +
             ListOf(attributeArgument, inBrackets).OnSuccess(CheckAttributeArgumentOrder)[u"arguments"] + CloseParenthesis())
                .Optional() >
        Ast<Attribute>()
            .SetProperty(&Attribute::target, AstFrom(u"target"))
            .SetProperty(&Attribute::type, AstFrom(u"type"))
            .AddToCollectionProperty(&Attribute::arguments, AstChildrenFrom(u"arguments"));
    // The list ends at the same token that elsewhere means "greater than". If it isn't there,
    // SkipAttributes takes over instead of the usual continuation.
    attributeSection =
        T(Id::OperatorLessThan) + ListOf(attribute, T(Id::Comma))[u"attributes"] +
            T(Id::OperatorGreaterThan).OnError(SkipAttributes) >
        Ast<AttributeSection>().AddToCollectionProperty(&AttributeSection::attributes, AstChildrenFrom(u"attributes"));
}

void VBGrammar::AddParameters() {
    auto& passing = Rule(u"ParameterModifier");
    // The strings become the modifiers of the parameter. ByVal is what VB assumes anyway, so it
    // adds None, while the others each add a flag.
    passing = T(Id::KeywordByVal) > Ast(u"None") | T(Id::KeywordByRef) > Ast(u"ByReference") |
              T(Id::KeywordOptional) > Ast(u"Optional") | T(Id::KeywordParamArray) > Ast(u"ParameterArray");
    // A parameter is built in three layers, each adding to the result of the one before. For
    // Optional ByVal n As Integer = 5, this one reads the modifiers and n, the typed one adds
    // Integer, and the outermost sets 5 as the initializer.
    auto& plain = Rule(u"PlainParameter", Alias::VBIdentifierErrorAlias);
    auto& declared = Rule(u"ParameterType");
    declared = T(Id::KeywordAs) + type[u"type"].OnErrorContinue() > AstFrom(u"type");
    auto& preset = Rule(u"ParameterValue");
    preset = T(Id::OperatorEquality) + expression[u"value"].OnErrorContinue() > AstFrom(u"value");
    plain = attributeSection.ZeroOrMore()[u"attributes"] + passing.ZeroOrMore()[u"modifiers"] + name[u"name"] >
            Ast<ParameterDeclaration>()
                .AddToCollectionProperty(&ParameterDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
                .SetProperty(&ParameterDeclaration::modifiers, AstChildrenFrom(u"modifiers"))
                .SetProperty(&ParameterDeclaration::name, AstFrom(u"name"));
    auto& typed = Rule(u"TypedParameter", Alias::VBIdentifierErrorAlias);
    // The type can come from two places at once: in a() As Integer the mark behind the name makes
    // it an array, and the word behind As gives the element. The callback gets both, and either
    // may be absent.
    typed =
        plain[u"parameter"] + nameModifier[u"modifier"].Optional() + declared[u"type"].Optional() > Custom(MakeParameter);
    // Takes over the node built by the inner rule and sets one more property on it, rather than
    // making a second declaration.
    parameter =
        typed[u"parameter"] + preset[u"value"].Optional() >
        AstFrom<ParameterDeclaration>(u"parameter").SetProperty(&ParameterDeclaration::initializer, AstFrom(u"value"));

    auto& variance = Rule(u"VarianceAnnotation");
    variance = T(Id::KeywordIn) > Ast(u"Contravariant") | T(Id::ContextualKeywordOut) > Ast(u"Covariant");
    auto& typeParameter = Rule(u"PlainTypeParameter", Alias::VBIdentifierErrorAlias);
    typeParameter = variance[u"variance"].Optional() + T(Id::Identifier)[u"name"] >
                    Ast<TypeParameter>()
                        .SetProperty(&TypeParameter::varianceAnnotation, AstFrom(u"variance"))
                        .SetProperty(&TypeParameter::name, AstFrom(u"name"));
    auto& constraint = Rule(u"Constraint", Alias::VBTypeNameErrorAlias);
    // Class, Structure and New are keywords, so none of them can be mistaken for the name of a
    // type.
    constraint = type[u"type"] > AstFrom(u"type") | T(Id::KeywordClass) > Ast(u"class") |
                 T(Id::KeywordStructure) > Ast(u"structure") | T(Id::KeywordNew) > Ast(u"new");
    auto& constraints = Rule(u"TypeParameterConstraints", Alias::VBTypeNameErrorAlias);
    // Both forms yield the same kind of list, so MakeTypeParameter need not tell them apart: As
    // New gives one child, As {Class, New} gives two.
    constraints = T(Id::OpenCurlyBrace) + ListOf(constraint, inBrackets)[u"constraints"] + CloseCurlyBrace() >
                      Ast(u"Constraints", AstChildrenFrom(u"constraints")) |
                  constraint[u"constraint"] > Ast(u"Constraints", AstFrom(u"constraint"));
    auto& constrained = Rule(u"TypeParameter", Alias::VBIdentifierErrorAlias);
    constrained =
        typeParameter[u"parameter"] + (T(Id::KeywordAs) + constraints[u"constraints"].OnErrorContinue()).Optional() >
        Custom(MakeTypeParameter);
    // Method parameters open with a parenthesis too. In F(Of T)(x As T) the word Of sends only the
    // first pair here.
    typeParameters.SetCanMatchCallback(AreNext<Id::OpenParenthesis, Id::KeywordOf>);
    typeParameters =
        T(Id::OpenParenthesis) + T(Id::KeywordOf) + ListOf(constrained, inBrackets)[u"parameters"] + CloseParenthesis() >
        Ast(u"TypeParameterList", AstChildrenFrom(u"parameters"));

    // Attributes of the result stand between As and the type, so they are kept on this node and
    // not on the method.
    returnType = T(Id::KeywordAs) + attributeSection.ZeroOrMore()[u"attributes"] + type[u"type"].OnErrorContinue() >
                 Ast<ReturnTypeDeclaration>()
                     .AddToCollectionProperty(&ReturnTypeDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
                     .SetProperty(&ReturnTypeDeclaration::type, AstFrom(u"type"));
}

void VBGrammar::AddVariables() {
    auto& ranks = Rule(u"ArrayNameModifier");
    // The same test as for a single rank, needed again here because sizes starts with a
    // parenthesis as well and stands next to this rule in the alternatives below.
    ranks.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::OpenParenthesis, Id::CloseParenthesis>(state) || AreNext<Id::OpenParenthesis, Id::Comma>(state);
    });
    ranks = rankSpecifier.OneOrMore()[u"ranks"] > Custom(MakeArrayMark);
    auto& sizes = Rule(u"ArraySizeInitializationModifier");
    // Only the first pair can hold sizes: a(5)() has the size 5 and one rank behind it, an array
    // whose elements are arrays.
    sizes = T(Id::OpenParenthesis) + ListOf(argument, inBrackets)[u"sizes"] + CloseParenthesis() +
                rankSpecifier.ZeroOrMore()[u"ranks"] >
            Custom(MakeArrayMark);
    auto& array = Rule(u"ArrayMark");
    array = OneOf(ranks, sizes);
    auto& nullable = Rule(u"NullableMark");
    // The question mark comes before the brackets, so b?() is one mark that covers both.
    nullable = T(Id::QuestionMark) + array[u"array"].Optional() > Custom(MakeNullableMark);
    nameModifier = OneOf(nullable, ranks, sizes);

    auto& identifier = Rule(u"VariableIdentifier", Alias::VBIdentifierErrorAlias);
    // The mark is put in the place of the type for now. What stands behind As is read later, for
    // the whole group of names, and MakeVariables gets to see both.
    identifier = name[u"name"] + nameModifier[u"modifier"].Optional() >
                 Ast<VariableDeclarator>()
                     .SetProperty(&VariableDeclarator::name, AstFrom(u"name"))
                     .SetProperty(&VariableDeclarator::type, AstFrom(u"modifier"));
    auto& created = Rule(u"CreatedVariable");
    // For As New Customer(1) only the initializer is set; the type is to be found in the creation
    // itself.
    created =
        creation[u"value"] > Ast<VariableDeclarator>().SetProperty(&VariableDeclarator::initializer, AstFrom(u"value"));
    auto& typed = Rule(u"TypedVariable");
    typed = type[u"type"] + (T(Id::OperatorEquality) + expression[u"value"].OnErrorContinue()).Optional() >
            Ast<VariableDeclarator>()
                .SetProperty(&VariableDeclarator::type, AstFrom(u"type"))
                .SetProperty(&VariableDeclarator::initializer, AstFrom(u"value"));
    auto& behindAs = Rule(u"VariableDeclaratorCore", Alias::VBTypeNameErrorAlias);
    behindAs = OneOf(created, typed);
    auto& declared = Rule(u"VariableDeclaration");
    // Two ways to go on behind the names: As with a type or a creation, where a value may follow
    // the type, or an equals sign with a value and no type.
    declared = T(Id::KeywordAs) + behindAs[u"declared"].OnErrorContinue() > AstFrom(u"declared") |
               T(Id::OperatorEquality) + expression[u"value"].OnErrorContinue() >
                   Ast<VariableDeclarator>().SetProperty(&VariableDeclarator::initializer, AstFrom(u"value"));
    auto& group = Rule(u"VariableDeclarator", Alias::VBIdentifierErrorAlias);
    // Commas separate both names and groups. In a, b As Integer, c As String the inner list takes
    // a and b, As Integer closes that group, and the next comma belongs to the outer list, which
    // starts a group with c.
    group = ListOf(identifier, T(Id::Comma))[u"names"] + declared[u"declared"].Optional() > Custom(MakeVariables);
    variables = ListOf(group, T(Id::Comma))[u"groups"] > Ast(u"Variables", AstChildrenFrom(u"groups", 1));
}

}  // namespace veltramond::languages::vb
