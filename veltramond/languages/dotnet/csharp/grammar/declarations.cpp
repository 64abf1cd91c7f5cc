/*
 * Builds the grammar rules for type declarations and for what stands directly in a file or a
 * namespace. Each rule joins a pattern with the syntax node built from it, and the right side
 * picks up parts by the labels the pattern gave them, such as name or body. Control starts at the
 * file rule, whose loop tries one item after another, and namespace bodies repeat the same loop
 * inside themselves. Types are read through the member rule behind a lookahead. Both methods fill
 * rules that belong to the grammar object, so typeDeclaration and enumerationWithoutHead, set up
 * in the first, are used by the second.
 */
#include "veltramond/languages/dotnet/csharp/grammar/checks.h"
#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/grammar/rules.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/syntax/statements.h"

namespace veltramond::languages::csharp {

// Classes, records, structures and interfaces share the helpers below: head reads what stands
// before the body, fill copies it into the node, and bodyOf makes the body rules. Renaming a label
// in head without changing fill or withParameters would leave the property empty.
void CSharpGrammar::AddTypeDeclarations() {
    // The arguments in class D(int x) : B(x) carry no label, so they are read and then left out:
    // the base type that comes out is B alone.
    auto& baseType = Rule(u"BaseType", Alias::CSharpTypeErrorAlias);
    // What a primary constructor hands on is not kept.
    baseType = type[u"type"] + (T(Id::OpenParenthesis) + ListOf(argument, inBrackets) + CloseParenthesis()).Optional() >
               AstFrom(u"type");
    // Tokens that may be left over between a head and its body. Each one yields nullptr, so they
    // never reach the tree.
    auto& strayWord = Rule(u"StrayWord");
    strayWord = T(Id::Identifier) > nullptr | T(Id::Colon) > nullptr | T(Id::Comma) > nullptr | T(Id::Dot) > nullptr |
                T(Id::OperatorLessThan) > nullptr | T(Id::OperatorGreaterThan) > nullptr |
                T(Id::ContextualKeywordWhere) > nullptr;
    auto& strayWords = Rule(u"StrayWords");
    // The lookahead decides whether leftovers are present at all. The error hangs on the first
    // word alone, so three stray words in a row give one report and the other two are swallowed
    // silently.
    strayWords.SetCanMatchCallback(IsAhead<IsStrayInHead>);
    strayWords = strayWord.OnInitialize(ReportMissingBody) + strayWord.ZeroOrMore() > nullptr;
    // Builds a new term at each call, so every declaration rule has its own copy. The order is
    // fixed: name, type parameters, constructor parameters, base types, constraints, then
    // leftovers.
    auto head = [&]() -> EbnfTerm& {
        // A head without a name still goes on, so the body behind it is read as members and not
        // left to the recovery of the surrounding list.
        return name[u"name"].OnErrorContinue() + typeParameters[u"typeParameters"].Optional() +
               (T(Id::OpenParenthesis) + ListOf(parameter, inBrackets)[u"parameters"] + CloseParenthesis()).Optional() +
               (T(Id::Colon) + ListOf(baseType, T(Id::Comma))[u"baseTypes"]).Optional() +
               constraints.ZeroOrMore()[u"constraints"] + strayWords.Optional();
    };
    // Works for any node type that has name, typeParameters, baseTypes and body. The parameters
    // are not touched here, since interfaces use this helper too.
    auto fill = [&]<class TNode>(AstConstruction<TNode> node) {
        return node.SetProperty(&TNode::name, AstFrom(u"name"))
            .AddToCollectionProperty(&TNode::typeParameters, Make<TypeParametersConstruction>())
            .AddToCollectionProperty(&TNode::baseTypes, AstChildrenFrom(u"baseTypes"))
            .SetProperty(&TNode::body, AstFrom(u"body"));
    };
    // A body is either members in braces, with an optional semicolon behind them, or a semicolon
    // alone. The second form yields nullptr, so for class C; the body property stays empty, while
    // class C { } gets a body node without members. Code that walks the tree has to expect both.
    // The type_identity argument exists to pass the node type to a lambda.
    auto bodyOf = [&]<class TBody>(NonTerminal& rule, std::type_identity<TBody>) {
        rule =
            T(Id::OpenCurlyBrace) + memberInBody.ZeroOrMore()[u"members"] + CloseCurlyBrace() + T(Id::SemiColon).Optional() >
                Ast<TBody>().AddToCollectionProperty(&TBody::members, AstChildrenFrom(u"members")) |
            T(Id::SemiColon) > nullptr;
    };
    // The three rules read the same memberInBody and differ in the node they build. Which kind of
    // type surrounds a member is therefore not decided by these patterns.
    auto &classBody = Rule(u"ClassBody", Alias::CSharpMemberBodyErrorAlias),
         &structureBody = Rule(u"StructureBody", Alias::CSharpMemberBodyErrorAlias),
         &interfaceBody = Rule(u"InterfaceBody", Alias::CSharpMemberBodyErrorAlias);
    bodyOf(classBody, std::type_identity<ClassBody>());
    bodyOf(structureBody, std::type_identity<StructureBody>());
    bodyOf(interfaceBody, std::type_identity<InterfaceBody>());

    // Kept apart from fill because the interface rule leaves it out: parameters behind an
    // interface name are read by head, but do not enter the node.
    auto withParameters = [&]<class TNode>(AstConstruction<TNode> node) {
        return node.AddToCollectionProperty(&TNode::parameters, AstChildrenFrom(u"parameters"));
    };
    // Both record R and record class R become a ClassDeclaration with isRecord set. The pattern
    // for record struct is a rule of its own, as this one would expect a name where struct stands.
    auto& classDeclaration = Rule(u"ClassDeclaration");
    classDeclaration =
        T(Id::KeywordClass) + head() + classBody[u"body"].OnErrorContinue() > withParameters(fill(Ast<ClassDeclaration>())) |
        T(Id::ContextualKeywordRecord) + T(Id::KeywordClass).Optional() + head() + classBody[u"body"].OnErrorContinue() >
            withParameters(fill(Ast<ClassDeclaration>())).SetProperty(&ClassDeclaration::isRecord, true);
    auto& unfinishedWord = Rule(u"TypeWithUnfinishedWord");
    // An ordinary identifier stands where the type keyword belongs. The lookahead must confirm
    // that, because an identifier can begin nearly any member. The error is reported as the
    // identifier is entered, and the rest is then read like a class, so its members are still
    // found.
    unfinishedWord.SetCanMatchCallback(IsAhead<IsUnfinishedTypeWord>);
    unfinishedWord = T(Id::Identifier).OnInitialize(ReportMissingHead) + head() + classBody[u"body"].OnErrorContinue() >
                     withParameters(fill(Ast<ClassDeclaration>()));
    auto& structureDeclaration = Rule(u"StructureDeclaration");
    structureDeclaration = T(Id::KeywordStruct) + head() + structureBody[u"body"].OnErrorContinue() >
                           withParameters(fill(Ast<StructureDeclaration>()));
    auto& recordStructure = Rule(u"RecordStructureDeclaration");
    // Two tokens are needed to tell this from a record class, since both begin with the same word.
    recordStructure.SetCanMatchCallback(AreNext<Id::ContextualKeywordRecord, Id::KeywordStruct>);
    recordStructure =
        T(Id::ContextualKeywordRecord) + T(Id::KeywordStruct) + head() + structureBody[u"body"].OnErrorContinue() >
        withParameters(fill(Ast<StructureDeclaration>())).SetProperty(&StructureDeclaration::isRecord, true);
    // The parentheses are required here, unlike in head, and the entries are read by receiver, the
    // rule that the extension block also uses. For union U(A, B) the result is a
    // StructureDeclaration named U with two entries in its parameters.
    auto& unionDeclaration = Rule(u"UnionDeclaration");
    unionDeclaration = T(Id::ContextualKeywordUnion) + name[u"name"].OnErrorContinue() +
                           typeParameters[u"typeParameters"].Optional() + T(Id::OpenParenthesis).OnErrorContinue() +
                           ListOf(receiver, inBrackets)[u"parameters"] + CloseParenthesis() +
                           (T(Id::Colon) + ListOf(baseType, T(Id::Comma))[u"baseTypes"]).Optional() +
                           constraints.ZeroOrMore()[u"constraints"] + structureBody[u"body"].OnErrorContinue() >
                       withParameters(fill(Ast<StructureDeclaration>()));
    // An extension block has no name, so the ClassDeclaration it builds has none either. It takes
    // exactly one receiver, which is why the parameters are filled with AstFrom and not with
    // AstChildrenFrom as elsewhere.
    extensionBlock = T(Id::ContextualKeywordExtension) + typeParameters[u"typeParameters"].Optional() +
                         T(Id::OpenParenthesis).OnErrorContinue() + receiver[u"parameters"].OnErrorContinue() +
                         CloseParenthesis() + constraints.ZeroOrMore()[u"constraints"] +
                         classBody[u"body"].OnErrorContinue() >
                     Ast<ClassDeclaration>()
                         .AddToCollectionProperty(&ClassDeclaration::typeParameters, Make<TypeParametersConstruction>())
                         .AddToCollectionProperty(&ClassDeclaration::parameters, AstFrom(u"parameters"))
                         .SetProperty(&ClassDeclaration::body, AstFrom(u"body"));
    auto& interfaceDeclaration = Rule(u"InterfaceDeclaration");
    interfaceDeclaration =
        T(Id::KeywordInterface) + head() + interfaceBody[u"body"].OnErrorContinue() > fill(Ast<InterfaceDeclaration>());

    auto& assigned = Rule(u"EnumMemberInitializer");
    // Stops a value from swallowing the following member. In A = B = 2 with B on the next line,
    // the tokens behind the first sign are an identifier and another assignment, so A is left
    // without a value and B keeps its 2.
    assigned.SetCanMatchCallback(+[](ParserState& state) {
        // Otherwise the next one begins there.
        return !AreNext<Id::Identifier, Id::OperatorAssignment>(state);
    });
    assigned = expression[u"value"] > AstFrom(u"value");
    // Wraps the guarded rule so that a refusal by its lookahead is reported as a missing
    // expression. OnErrorContinue at the place of use then lets the member finish without an
    // initializer.
    auto& constantValue = Rule(u"EnumMemberValue", Alias::CSharpExpressionErrorAlias);
    constantValue = OneOf(assigned);
    auto& constant = Rule(u"EnumMemberDeclaration", Alias::CSharpIdentifierErrorAlias);
    constant = attributeSection.ZeroOrMore()[u"attributes"] + name[u"name"] +
                   (T(Id::OperatorAssignment) + constantValue[u"value"].OnErrorContinue()).Optional() >
               Ast<EnumerationMemberDeclaration>()
                   .AddToCollectionProperty(&EnumerationMemberDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
                   .SetProperty(&EnumerationMemberDeclaration::name, AstFrom(u"name"))
                   .SetProperty(&EnumerationMemberDeclaration::initializer, AstFrom(u"value"));
    auto& documented = Rule(u"EnumMember", Alias::CSharpIdentifierErrorAlias);
    // Documentation is attached once the member has been read successfully, when there is a node
    // to attach it to.
    documented = constant.OnSuccess(AttachDocumentation)[u"member"] > AstFrom(u"member");
    // AlsoAtEnd permits the comma behind the last member, as in { A, B, }. SkipConstant is the way
    // to recover inside the list.
    const EnclosedList constants{T(Id::Comma), IsInList, SkipConstant, ListSeparators::AlsoAtEnd};
    auto& enumerationBody = Rule(u"EnumBody", Alias::CSharpMemberBodyErrorAlias);
    // There is no form with a semicolon alone here, unlike in the bodies of the other types.
    enumerationBody =
        T(Id::OpenCurlyBrace) + ListOf(documented, constants)[u"members"] + CloseCurlyBrace() + T(Id::SemiColon).Optional() >
        Ast<EnumerationBody>().AddToCollectionProperty(&EnumerationBody::members, AstChildrenFrom(u"members"));
    auto& enumeration = Rule(u"EnumDeclaration");
    // The underlying type is a single property and not a list of base types, so one type is read
    // behind the colon.
    enumeration = T(Id::KeywordEnum) + name[u"name"].OnErrorContinue() +
                      (T(Id::Colon) + type[u"type"].OnErrorContinue()).Optional() +
                      enumerationBody[u"body"].OnErrorContinue() >
                  Ast<EnumerationDeclaration>()
                      .SetProperty(&EnumerationDeclaration::name, AstFrom(u"name"))
                      .SetProperty(&EnumerationDeclaration::baseType, AstFrom(u"type"))
                      .SetProperty(&EnumerationDeclaration::body, AstFrom(u"body"));

    // Recognises enumeration members whose head is absent by their first three tokens: { A, or { A
    // =. A lone { A } does not qualify, because nothing in it tells an enumeration from a block.
    enumerationWithoutHead.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::OpenCurlyBrace, Id::Identifier, Id::Comma>(state) ||
               AreNext<Id::OpenCurlyBrace, Id::Identifier, Id::OperatorAssignment>(state);
    });
    enumerationWithoutHead = enumerationBody[u"body"] >
                             Ast<EnumerationDeclaration>().SetProperty(&EnumerationDeclaration::body, AstFrom(u"body"));

    auto& delegate = Rule(u"DelegateDeclaration");
    auto& answer = Rule(u"DelegateReturnType", Alias::CSharpTypeErrorAlias);
    answer = returnType[u"type"] > Ast<ReturnTypeDeclaration>().SetProperty(&ReturnTypeDeclaration::type, AstFrom(u"type"));
    // The keyword followed by a star starts a function pointer type, as in delegate*<int, void>,
    // and must be left to the rules for types.
    delegate.SetCanMatchCallback(+[](ParserState& state) {
        return NextId(state) == Id::KeywordDelegate && !AreNext<Id::KeywordDelegate, Id::OperatorMultiplication>(state);
    });
    delegate = T(Id::KeywordDelegate) + answer[u"type"].OnErrorContinue() + name[u"name"].OnErrorContinue() +
                   typeParameters[u"typeParameters"].Optional() + Parameters() + constraints.ZeroOrMore()[u"constraints"] +
                   SemiColon() >
               Ast<DelegateDeclaration>()
                   .SetProperty(&DelegateDeclaration::name, AstFrom(u"name"))
                   .SetProperty(&DelegateDeclaration::returnType, AstFrom(u"type"))
                   .AddToCollectionProperty(&DelegateDeclaration::typeParameters, Make<TypeParametersConstruction>())
                   .AddToCollectionProperty(&DelegateDeclaration::parameters, AstChildrenFrom(u"parameters"));

    // The rule for record struct stands before the one for classes, which also starts at record.
    // The rule for an unfinished keyword comes last, behind the proper ones.
    typeDeclarationCore = OneOf(recordStructure, classDeclaration, structureDeclaration, unionDeclaration,
                                interfaceDeclaration, enumeration, delegate, unfinishedWord);
    typeDeclaration.SetCanMatchCallback(IsAhead<IsTypeDeclaration>);
    // Goes through member and not directly to typeDeclarationCore. The lookahead has made sure
    // that the member ahead is a type, so fields and methods do not get in this way.
    typeDeclaration = member[u"type"] > AstFrom(u"type");
}

// There are two loops with nearly the same items, one for files and one for namespaces. Each wraps
// its items in a rule that skips ahead after an error, so one bad declaration does not end the
// loop.
void CSharpGrammar::AddFile() {
    auto& externAlias = Rule(u"ExternAliasDirective");
    // Looks as far as the semicolon, because extern is also a modifier of members. The word alias
    // arrives as a plain identifier, hence the two identifiers in a row; the second is the name
    // that is kept.
    externAlias.SetCanMatchCallback(AreNext<Id::KeywordExtern, Id::Identifier, Id::Identifier, Id::SemiColon>);
    externAlias = T(Id::KeywordExtern) + T(Id::Identifier) + T(Id::Identifier)[u"alias"] + T(Id::SemiColon) >
                  Ast<ExternalAliasDirective>().SetProperty(&ExternalAliasDirective::alias, AstFrom(u"alias"));
    auto& externAliases = Rule(u"ExternAliasDirectives");
    // Directives that follow each other are gathered into one section node. The using directives
    // below are treated the same way.
    externAliases = externAlias.OneOrMore()[u"directives"] >
                    Ast<ExternalAliasDirectiveSection>().AddToCollectionProperty(&ExternalAliasDirectiveSection::directives,
                                                                                 AstChildrenFrom(u"directives"));

    auto& everywhere = Rule(u"GlobalUsing");
    // The tree has no flag of its own for global: the directive is marked with the modifier Public
    // instead.
    everywhere = T(Id::ContextualKeywordGlobal) > Ast(u"Public");
    auto& usingModifier = Rule(u"UsingModifier");
    // For unsafe the value is None, so the word is accepted but leaves no mark on the directive.
    usingModifier = T(Id::KeywordStatic) > Ast(u"Static") | T(Id::KeywordUnsafe) > Ast(u"None");
    auto& usingAlias = Rule(u"UsingAlias");
    // Without the look at the assignment sign, the first identifier of using System.Text; would be
    // taken for an alias.
    usingAlias.SetCanMatchCallback(AreNext<Id::Identifier, Id::OperatorAssignment>);
    usingAlias = T(Id::Identifier)[u"alias"] + T(Id::OperatorAssignment) > AstFrom(u"alias");
    auto& usingDirective = Rule(u"UsingDirective");
    usingDirective.SetCanMatchCallback(IsAhead<IsUsingDirective>);
    // The target is read as a type, so an alias may stand for more than a dotted name, for example
    // a generic type. Both modifier parts feed one property: global using static M; supplies
    // Public and Static.
    usingDirective = everywhere[u"everywhere"].Optional() + T(Id::KeywordUsing) + usingModifier[u"modifier"].Optional() +
                         usingAlias[u"alias"].Optional() + type[u"name"].OnErrorContinue() + SemiColon() >
                     Ast<UsingDirective>()
                         .SetProperty(&UsingDirective::modifiers, AstFrom(u"everywhere"), AstFrom(u"modifier"))
                         .SetProperty(&UsingDirective::alias, AstFrom(u"alias"))
                         .SetProperty(&UsingDirective::name, AstFrom(u"name"));
    auto& usings = Rule(u"UsingDirectives");
    usings =
        usingDirective.OneOrMore()[u"directives"] > Ast<UsingDirectiveSection>().AddToCollectionProperty(
                                                        &UsingDirectiveSection::directives, AstChildrenFrom(u"directives"));

    auto& globalAttributes = Rule(u"GlobalAttributeSection");
    // This rule is offered in files but not in namespaces, since attributes for an assembly or
    // module have to stand outside them.
    globalAttributes.SetCanMatchCallback(IsAhead<IsGlobalAttribute>);
    globalAttributes = attributeSection[u"section"] > AstFrom(u"section");

    auto& namespaceDeclaration = Rule(u"NamespaceDeclaration");
    // From here on the name type means this local rule and hides the grammar's own rule for types,
    // which the using directive above still uses. Moving that directive below this line would
    // change what it reads.
    auto& type = Rule(u"TypeInNamespace");
    type.SetCanMatchCallback(IsAhead<IsTypeDeclaration>);
    type = typeDeclaration.OnSuccess(FinishTypeInNamespace)[u"type"] > AstFrom(u"type");
    // A brace too many may have ended the type before it.
    auto& strayMember = Rule(u"MemberWithoutType");
    strayMember = member.OnSuccess(FinishStrayMember)[u"member"] > AstFrom(u"member");
    auto& withoutHead = Rule(u"NamespaceWithoutHead");
    auto& bodyWithoutHead = Rule(u"NamespaceBodyWithoutHead");
    // Declared before it is defined because the body above the definition needs it. Rules refer to
    // each other by reference, which is also how a namespace can contain namespaces.
    auto& itemInNamespace = Rule(u"NamespaceBodyMembers");
    bodyWithoutHead = T(Id::OpenCurlyBrace).OnInitialize(ReportMissingHead) + itemInNamespace.ZeroOrMore()[u"members"] +
                          CloseCurlyBrace() >
                      Ast<NamespaceBody>().AddToCollectionProperty(&NamespaceBody::members, AstChildrenFrom(u"members"));
    // A namespace body without its head starts with a bare brace, as blocks do, so the lookahead
    // has to see what is inside. The rule is tried in files and not inside namespaces.
    withoutHead.SetCanMatchCallback(IsAhead<IsNamespaceBody>);
    withoutHead =
        bodyWithoutHead[u"body"] > Ast<NamespaceDeclaration>().SetProperty(&NamespaceDeclaration::body, AstFrom(u"body"));
    auto& namespaceItem = Rule(u"NamespaceMemberDeclaration");
    namespaceItem = OneOf(type, usings, namespaceDeclaration, externAliases, strayMember, typeWithoutHead,
                          enumerationWithoutHead, emptyStatement);
    itemInNamespace.SetCanMatchCallback(IsInNamespace);
    // IsInNamespace decides whether the loop takes another item or leaves the rest to the closing
    // brace. An item that fails is passed over by SkipMember, and the loop goes on behind it.
    itemInNamespace = namespaceItem.OnError(SkipMember)[u"item"] > AstFrom(u"item");

    auto& namespaceBody = Rule(u"NamespaceBody", Alias::CSharpMemberBodyErrorAlias);
    // Both forms give the same node. In namespace N { } the brace ends the items; in namespace N;
    // they run on for as long as itemInNamespace can match. The order of the contents is checked
    // when the list is complete, because one item alone cannot show it.
    namespaceBody = T(Id::OpenCurlyBrace) + itemInNamespace.ZeroOrMore().OnComplete(CheckContentOrder)[u"members"] +
                            CloseCurlyBrace() + T(Id::SemiColon).Optional() >
                        Ast<NamespaceBody>().AddToCollectionProperty(&NamespaceBody::members, AstChildrenFrom(u"members")) |
                    T(Id::SemiColon) + itemInNamespace.ZeroOrMore().OnComplete(CheckContentOrder)[u"members"] >
                        Ast<NamespaceBody>().AddToCollectionProperty(&NamespaceBody::members, AstChildrenFrom(u"members"));
    namespaceDeclaration =
        T(Id::KeywordNamespace) + namespaceName[u"name"].OnErrorContinue() + namespaceBody[u"body"].OnErrorContinue() >
        Ast<NamespaceDeclaration>()
            .SetProperty(&NamespaceDeclaration::name, AstFrom(u"name"))
            .SetProperty(&NamespaceDeclaration::body, AstFrom(u"body"));

    auto& statementInFile = Rule(u"TopLevelStatement");
    // A statement can begin like a declaration, so declarations are ruled out first. This includes
    // a brace that opens a namespace body, a member body or enumeration members, which would
    // otherwise be read as a block. A lone semicolon is left to emptyStatement. The capture gives
    // access to the rules of the grammar object.
    statementInFile.SetCanMatchCallback([this](ParserState& state) {
        const auto& reader = ReaderOf(state);
        int32_t place = reader.Place();
        bool isDeclaration = IsTypeDeclaration(reader, place) || IsUsingDirective(reader, place) ||
                             IsNamespaceBody(reader, place) || IsMemberBody(reader, place) ||
                             enumerationWithoutHead.CanMatch(state);
        return !isDeclaration && NextId(state) != Id::SemiColon && statement.CanMatch(state);
    });
    statementInFile = statement[u"statement"] > AstFrom(u"statement");
    auto& statementsInFile = Rule(u"TopLevelStatements");
    // Neighbouring statements become one BlockStatement although no braces surround them. A
    // declaration between two statements therefore splits them into two blocks.
    statementsInFile =
        statementInFile.OneOrMore()[u"statements"] >
        Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstChildrenFrom(u"statements"));
    auto& fileItem = Rule(u"CompilationUnitContentCore", Alias::CSharpCompilationUnitContentErrorAlias);
    fileItem = OneOf(globalAttributes, type, usings, namespaceDeclaration, externAliases, statementsInFile, strayMember,
                     withoutHead, typeWithoutHead, enumerationWithoutHead, emptyStatement);
    auto& itemInFile = Rule(u"CompilationUnitContent");
    // The loop must not stop at a token that no item knows, or the rest of the file would go
    // unread. So the rule is entered anyway, fileItem fails, and SkipInFile moves on.
    itemInFile.SetCanMatchCallback(CanAlwaysMatch);
    itemInFile = fileItem.OnError(SkipInFile)[u"item"] > AstFrom(u"item");
    file = itemInFile.ZeroOrMore().OnComplete(CheckContentOrder)[u"members"] >
           Ast<CompilationUnit>().AddToCollectionProperty(&CompilationUnit::members, AstChildrenFrom(u"members"));
}

}  // namespace veltramond::languages::csharp
