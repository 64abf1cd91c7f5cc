/*
 * Builds the grammar rules for the outer levels of a Visual Basic file: types, enumerations,
 * delegates, namespaces, imports and options. Terms are joined with `+` and `|`, and `>` ties them
 * to a construction that picks up the labelled parts, so a label in a term and the one its
 * construction reads must agree. AddTypeDeclarations fills `typeDeclarationCore`, while AddFile
 * fills `typeDeclaration` and `file`, the rule for a whole file. Callbacks look at the coming
 * tokens to decide whether a rule may start, and error handlers skip a broken item so that reading
 * can go on behind it.
 */
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/vb/grammar/checks.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"

namespace veltramond::languages::vb {

// Fills `typeDeclarationCore` from one rule per kind of type. None of these rules takes the line
// end behind the declaration; `typeDeclaration` in AddFile does that for a type outside other
// types.
void VBGrammar::AddTypeDeclarations() {
    auto& baseType = Rule(u"BaseType", Alias::VBTypeNameErrorAlias);
    // `Inherits Object`
    baseType = OneOf(nativeType, typeName);
    // Each clause becomes a `BaseTypes` wrapper around its list, whichever of the two words opened
    // it. The node therefore does not tell inherited types from implemented ones.
    auto& baseTypes = Rule(u"TypeImplementsClause");
    baseTypes = T(Id::KeywordInherits) + ListOf(baseType, T(Id::Comma))[u"types"] + EndOfLine() >
                    Ast(u"BaseTypes", AstChildrenFrom(u"types")) |
                T(Id::KeywordImplements) + ListOf(baseType, T(Id::Comma))[u"types"] + EndOfLine() >
                    Ast(u"BaseTypes", AstChildrenFrom(u"types"));
    // The opening lines that classes, structures and interfaces share. The clauses come behind the
    // first line end, since `Inherits` and `Implements` stand on lines of their own and may be
    // repeated. A missing name does not stop the rule, so the body is still read as part of this
    // type.
    auto head = [&](int32_t word) -> EbnfTerm& {
        return T(word) + name[u"name"].OnErrorContinue() + typeParameters[u"typeParameters"].Optional() + EndOfLine() +
               baseTypes.ZeroOrMore()[u"baseTypes"];
    };
    // Works for node types that have these four properties. The depth of 1 for `baseTypes` reaches
    // through the `BaseTypes` wrappers: `Inherits A` followed by `Implements B, C` gives the flat
    // list A, B, C.
    auto fill = [&]<class TNode>(AstConstruction<TNode> node) {
        return node.SetProperty(&TNode::name, AstFrom(u"name"))
            .AddToCollectionProperty(&TNode::typeParameters, AstChildrenFrom(u"typeParameters"))
            .AddToCollectionProperty(&TNode::baseTypes, AstChildrenFrom(u"baseTypes", 1))
            .SetProperty(&TNode::body, AstFrom(u"body"));
    };
    // Makes the rule for the members up to the matching `End`. The last parameter carries no data;
    // it lets the compiler deduce TBody.
    auto bodyOf = [&]<class TBody>(int32_t word, NonTerminal& members, std::type_identity<TBody>) -> NonTerminal& {
        // The word is part of the rule name because classes and modules both build a ClassBody;
        // without it, two different rules would bear the same name.
        auto& rule = Rule(std::u16string(TBody::NodeName) + std::u16string(Id().GetKey(word)));
        // A body may have no members, and what comes next may be wrong input, so the first token
        // must not decide whether the body is tried.
        rule.SetCanMatchCallback(CanAlwaysMatch);
        rule = members.ZeroOrMore()[u"members"] + End(word) >
               Ast<TBody>().AddToCollectionProperty(&TBody::members, AstChildrenFrom(u"members"));
        return rule;
    };
    auto& classBody = bodyOf(Id::KeywordClass, memberInType, std::type_identity<ClassBody>());
    auto& classDeclaration = Rule(u"ClassDeclaration");
    classDeclaration = head(Id::KeywordClass) + classBody[u"body"] > fill(Ast<ClassDeclaration>());
    auto& structureBody = bodyOf(Id::KeywordStructure, memberInType, std::type_identity<StructureBody>());
    auto& structureDeclaration = Rule(u"StructDeclaration");
    structureDeclaration = head(Id::KeywordStructure) + structureBody[u"body"] > fill(Ast<StructureDeclaration>());
    auto& interfaceBody = bodyOf(Id::KeywordInterface, memberInInterface, std::type_identity<InterfaceBody>());
    auto& interfaceDeclaration = Rule(u"InterfaceDeclaration");
    interfaceDeclaration = head(Id::KeywordInterface) + interfaceBody[u"body"] > fill(Ast<InterfaceDeclaration>());

    // The word `Module` itself yields an attribute node, which the declaration below picks up
    // under the label `attribute`. This way the module can become an ordinary ClassDeclaration and
    // still be told apart from a class.
    auto& moduleWord = Rule(u"ModuleWord");
    moduleWord = T(Id::KeywordModule) > Custom(MakeModuleAttribute);
    auto& moduleBody = bodyOf(Id::KeywordModule, memberInType, std::type_identity<ClassBody>());
    auto& moduleDeclaration = Rule(u"ModuleDeclaration");
    // Does not use `head`, because a module has neither type parameters nor base types here. The
    // Final modifier is set without being written in the source.
    moduleDeclaration = moduleWord[u"attribute"] + name[u"name"].OnErrorContinue() + EndOfLine() + moduleBody[u"body"] >
                        Ast<ClassDeclaration>()
                            .AddToCollectionProperty(&ClassDeclaration::attributeSections, AstFrom(u"attribute"))
                            .SetProperty(&ClassDeclaration::modifiers, Modifiers::Final)
                            .SetProperty(&ClassDeclaration::name, AstFrom(u"name"))
                            .SetProperty(&ClassDeclaration::body, AstFrom(u"body"));

    auto& constant = Rule(u"EnumMemberDeclaration", Alias::VBIdentifierErrorAlias);
    // In `B = 2` the value becomes the initializer. Without `=` the whole group is left out and
    // the initializer gets nothing, but a `=` with a broken value behind it still gives a
    // constant.
    constant = attributeSection.ZeroOrMore()[u"attributes"] + name[u"name"] +
                   (T(Id::OperatorEquality) + expression[u"value"].OnErrorContinue()).Optional() >
               Ast<EnumerationMemberDeclaration>()
                   .AddToCollectionProperty(&EnumerationMemberDeclaration::attributeSections, AstChildrenFrom(u"attributes"))
                   .SetProperty(&EnumerationMemberDeclaration::name, AstFrom(u"name"))
                   .SetProperty(&EnumerationMemberDeclaration::initializer, AstFrom(u"value"));
    auto& constantOnLine = Rule(u"EnumDeclarationContent");
    // Decides before each line whether another constant may follow; once it says no, the
    // repetition in the body ends and `End Enum` is expected.
    constantOnLine.SetCanMatchCallback(IsInType);
    // Error handling sits on the constant and not on the line, so the line end is still expected
    // after a broken constant has been skipped.
    constantOnLine =
        constant.OnSuccess(AttachDocumentation).OnError(SkipMember)[u"member"] + EndOfLine() > AstFrom(u"member");
    auto& enumerationBody = bodyOf(Id::KeywordEnum, constantOnLine, std::type_identity<EnumerationBody>());
    auto& enumeration = Rule(u"EnumDeclaration");
    // `Enum E As Byte` sets the base type; plain `Enum E` leaves it unset, and no default is
    // filled in at this point.
    enumeration = T(Id::KeywordEnum) + name[u"name"].OnErrorContinue() +
                      (T(Id::KeywordAs) + elementType[u"type"].OnErrorContinue()).Optional() + EndOfLine() +
                      enumerationBody[u"body"] >
                  Ast<EnumerationDeclaration>()
                      .SetProperty(&EnumerationDeclaration::name, AstFrom(u"name"))
                      .SetProperty(&EnumerationDeclaration::baseType, AstFrom(u"type"))
                      .SetProperty(&EnumerationDeclaration::body, AstFrom(u"body"));

    auto& delegate = Rule(u"DelegateDeclaration");
    // The word behind `Delegate` has no label, so the node does not keep it; what remains is
    // whether a return type was read. `Parameters()` has to bring the label `parameters` along, as
    // it is not given here.
    delegate = T(Id::KeywordDelegate) + methodWord.OnErrorContinue() + name[u"name"].OnErrorContinue() +
                   typeParameters[u"typeParameters"].Optional() + Parameters() + returnType[u"type"].Optional() >
               Ast<DelegateDeclaration>()
                   .SetProperty(&DelegateDeclaration::name, AstFrom(u"name"))
                   .SetProperty(&DelegateDeclaration::returnType, AstFrom(u"type"))
                   .AddToCollectionProperty(&DelegateDeclaration::typeParameters, AstChildrenFrom(u"typeParameters"))
                   .AddToCollectionProperty(&DelegateDeclaration::parameters, AstChildrenFrom(u"parameters"));

    typeDeclarationCore =
        OneOf(classDeclaration, structureDeclaration, interfaceDeclaration, moduleDeclaration, enumeration, delegate);
}

// Fills `typeDeclaration` and `file`. Options, imports and file-wide attributes are offered at
// file level but not inside a namespace, while types, nested namespaces and stray members are
// offered in both.
void VBGrammar::AddFile() {
    // `On` is a keyword, the other values are names or words of their own.
    auto& optionWord = Rule(u"OptionWord", Alias::VBIdentifierErrorAlias);
    auto& optionWords = Make<EbnfAlternation>();
    for (int32_t id : {Id::ContextualKeywordStrict, Id::ContextualKeywordExplicit, Id::ContextualKeywordInfer,
                       Id::ContextualKeywordCompare, Id::ContextualKeywordOff, Id::KeywordOn, Id::Identifier})
        optionWords.Append(T(id)[u"word"] > AstFrom(u"word"));
    optionWord = optionWords;
    auto& option = Rule(u"OptionStatement");
    // CheckOption hangs on the name, so it runs before the value is read and sees the name as the
    // last thing built. Name and value use the same word rule, which means the grammar alone would
    // also take `Option On Strict`. The value may be left out, as in `Option Explicit`.
    option = T(Id::KeywordOption) + optionWord.OnSuccess(CheckOption)[u"name"].OnErrorContinue() +
                 optionWord[u"value"].Optional() + EndOfLine() >
             Ast<CompilationUnitOption>()
                 .SetProperty(&CompilationUnitOption::name, AstFrom(u"name"))
                 .SetProperty(&CompilationUnitOption::value, AstFrom(u"value"));

    auto& aliasClause = Rule(u"AliasImportsClause");
    // `Imports A = B.C` and `Imports B.C` both begin with an identifier, so it takes the second
    // token to tell an alias from a plain name.
    aliasClause.SetCanMatchCallback(AreNext<Id::Identifier, Id::OperatorEquality>);
    aliasClause = T(Id::Identifier)[u"alias"] + T(Id::OperatorEquality) + type[u"name"].OnErrorContinue() >
                  Ast<UsingDirective>()
                      .SetProperty(&UsingDirective::alias, AstFrom(u"alias"))
                      .SetProperty(&UsingDirective::name, AstFrom(u"name"));
    auto& membersClause = Rule(u"MembersImportsClause");
    membersClause = typeName[u"name"] > Ast<UsingDirective>().SetProperty(&UsingDirective::name, AstFrom(u"name"));
    auto& xmlClause = Rule(u"XmlNamespaceImportsClause");
    // Fills `xmlNamespace` and leaves `name` empty, unlike the other two clauses, which build the
    // same node type.
    xmlClause = T(Id::OperatorLessThan) + T(Id::Identifier)[u"alias"].OnErrorContinue() +
                    T(Id::OperatorEquality).OnErrorContinue() + T(Id::LiteralString)[u"namespace"].OnErrorContinue() +
                    T(Id::OperatorGreaterThan).OnErrorContinue() >
                Ast<UsingDirective>()
                    .SetProperty(&UsingDirective::alias, AstFrom(u"alias"))
                    .SetProperty(&UsingDirective::xmlNamespace, AstFrom(u"namespace"));
    auto& clause = Rule(u"ImportsClause", Alias::VBIdentifierErrorAlias);
    clause = OneOf(aliasClause, membersClause, xmlClause);
    auto& imports = Rule(u"ImportsStatement");
    imports = T(Id::KeywordImports) + ListOf(clause, T(Id::Comma))[u"clauses"] + EndOfLine() >
              Ast(u"ImportsStatement", AstChildrenFrom(u"clauses"));
    auto& allImports = Rule(u"ImportsStatements");
    // Imports that follow one another go into a single section. The depth of 1 reaches through the
    // statement nodes: `Imports A, B` and then `Imports C` give one section with three directives.
    allImports =
        imports.OneOrMore()[u"statements"] > Ast<UsingDirectiveSection>().AddToCollectionProperty(
                                                 &UsingDirectiveSection::directives, AstChildrenFrom(u"statements", 1));

    auto& globalAttributes = Rule(u"AttributeStatement");
    // Looks at the third token: in `<Assembly: X>` it is the colon, so the attribute belongs to
    // the file. In `<X> Class C` it is `>`, and the attribute is left to the declaration behind
    // it.
    globalAttributes.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        return NextId(state) == Id::OperatorLessThan && reader.IdAt(reader.Place() + 2) == Id::Colon;
    });
    globalAttributes = attributeSection[u"section"] + EndOfLine() > AstFrom(u"section");

    // Looks past the modifiers: `Public Class C` matches, `Public Sub M` does not and is left to
    // `strayMember`. These words mirror the alternatives of `typeDeclarationCore`, so a new kind
    // of type has to be added in both places.
    typeDeclaration.SetCanMatchCallback([](ParserState& state) {
        const auto& reader = ReaderOf(state);
        int32_t id = reader.IdAt(BehindModifiers(reader, reader.Place()));
        return id == Id::KeywordClass || id == Id::KeywordStructure || id == Id::KeywordInterface ||
               id == Id::KeywordModule || id == Id::KeywordEnum || id == Id::KeywordDelegate;
    });
    typeDeclaration = member.OnSuccess(FinishTypeInNamespace)[u"type"] + EndOfLine() > AstFrom(u"type");
    // Reads the same `member` rule as `typeDeclaration` but finishes it differently. It has no
    // test of its own for types, which is why it stands last wherever both are offered.
    auto& strayMember = Rule(u"MemberWithoutType");
    strayMember = member.OnSuccess(FinishStrayMember)[u"member"] + EndOfLine() > AstFrom(u"member");

    auto& namespaceDeclaration = Rule(u"NamespaceDeclaration");
    auto& inNamespace = Rule(u"NamespaceMemberDeclaration");
    inNamespace = OneOf(typeDeclaration, namespaceDeclaration, strayMember);
    auto& itemInNamespace = Rule(u"NamespaceDeclarationContent");
    // The same test that ends a list of enumeration constants also ends the items of a namespace,
    // before `End Namespace`.
    itemInNamespace.SetCanMatchCallback(IsInType);
    itemInNamespace = inNamespace.OnError(SkipInFile)[u"item"] > AstFrom(u"item");
    auto& namespaceBody = Rule(u"NamespaceBody");
    namespaceBody.SetCanMatchCallback(CanAlwaysMatch);
    namespaceBody = itemInNamespace.ZeroOrMore()[u"members"] + End(Id::KeywordNamespace) >
                    Ast<NamespaceBody>().AddToCollectionProperty(&NamespaceBody::members, AstChildrenFrom(u"members"));
    // Namespaces nest, because `inNamespace` refers back to this rule; the reference must exist
    // before the rule is filled, hence the early declaration above. The line end behind `End
    // Namespace` is taken here, as a namespace does not pass through `typeDeclaration`.
    namespaceDeclaration = T(Id::KeywordNamespace) + namespaceName[u"name"].OnErrorContinue() + EndOfLine() +
                               namespaceBody[u"body"] + EndOfLine() >
                           Ast<NamespaceDeclaration>()
                               .SetProperty(&NamespaceDeclaration::name, AstFrom(u"name"))
                               .SetProperty(&NamespaceDeclaration::body, AstFrom(u"body"));

    auto& inFile = Rule(u"CompilationUnitContent", Alias::VBCompilationUnitContentErrorAlias);
    inFile = OneOf(option, allImports, globalAttributes, typeDeclaration, namespaceDeclaration, strayMember);
    auto& itemInFile = Rule(u"ItemInFile");
    itemInFile.SetCanMatchCallback(IsInFile);
    itemInFile = inFile.OnError(SkipInFile)[u"item"] > AstFrom(u"item");
    // The grammar takes options, imports and declarations in whatever order they come.
    // CheckContentOrder therefore hangs on the completed repetition, where the whole sequence can
    // be looked at.
    file = itemInFile.ZeroOrMore().OnComplete(CheckContentOrder)[u"members"] >
           Ast<CompilationUnit>().AddToCollectionProperty(&CompilationUnit::members, AstChildrenFrom(u"members"));
}

}  // namespace veltramond::languages::vb
