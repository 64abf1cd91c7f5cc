#pragma once

#include "veltramond/languages/dotnet/resolution/type_resolver.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/queries.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/languages/dotnet/types/source_file_loader.h"

namespace veltramond::languages::dotnet {

/// What the code of one tree means. The tree may be newer than the model.
class CodeResolver {
public:
    CodeResolver(TypeResolver& types, std::u16string_view fileKey)
        : types(types), loader(types.Arena(), fileKey, types.Model().Own().Name(), types.Rules().isCaseSensitive) {}

    /// Where code stands.
    struct Place {
        /// The type around it, with the directives of its own file. Outside of all types it is an empty one.
        const TypeDefinition* type = nullptr;
        /// Null outside of all members.
        const TypeMemberDefinition* member = nullptr;
        const NamespaceScope* scope = nullptr;
        bool isInType = false;
        bool isStatic = false;

        TypeResolver::Viewer Viewer(bool isBaseReference = false) const {
            return {isInType ? type : nullptr, isBaseReference};
        }
    };
    const Place& PlaceOf(const IAstNode& node);

    Meaning MeaningOf(const Expression* expression);
    /// What the value of an expression is. Null when nobody knows.
    const TypeDefinition* TypeOf(const Expression* expression);
    const TypeDefinition* TypeOf(const Meaning& meaning);
    /// What is called with the arguments: the member itself, the indexer of a value, the method of a delegate.
    Meaning MakeCall(const Meaning& target, const InvocationExpression& call);
    /// The argument that the caret is in counts, whether it is written already or not.
    void SetArgumentAtCaret(const Expression& call, int32_t index) { callAtCaret = &call, argumentAtCaret = size_t(index); }

    // Lists

    using Results = std::vector<ResolverResult>;
    void AddResults(const Meaning& meaning, Results& results);
    /// What can stand behind a dot.
    void AddMembers(const Meaning& target, const IAstNode& node, Results& results);
    /// What can be named where no dot stands. The node is the innermost around the place.
    void AddNames(const IAstNode& node, int32_t offset, Results& results);
    /// What can be named in the braces of a new object or of a pattern: what is set there already is left out. False when
    /// they hold the items of a collection.
    bool AddMembersOfObject(const IAstNode& object, Results& results);

    /// An expression of its own tree that hangs below a node of the other one: its names are looked up from this offset.
    void SetGraft(const IAstNode& expression, int32_t offset) { graft = &expression, graftOffset = offset; }

private:
    /// What code declares for the code around it.
    struct Declaration {
        std::u16string_view name;
        const IAstNode* node;
        /// From here on it can be named.
        int32_t startOffset;
    };
    /// Answers true when it has seen enough.
    using DeclarationVisitor = std::function<bool(const Declaration&)>;
    struct CallArgument {
        std::u16string_view name = {};
        const Expression* expression = nullptr;
        const TypeDefinition* type = nullptr;
    };
    struct Overload;

    // Lists
    ResolverResult MakeVariableResult(const Meaning& meaning);
    void AddNamespaces(std::span<const NamespaceDefinition* const> namespaces, Results& results);
    void AddTypes(const DefinitionList<TypeDefinition>& definitions, const Place& place, Results& results);
    void AddMembersOf(const TypeDefinition& type, std::optional<bool> isInstance, bool isBaseReference, const Place& place,
                      Results& results);

    // Places
    /// The whole sum that a node is a part of. A long one is as deep, and its parts declare nothing for each other.
    const IAstNode& SumAround(const IAstNode& node);
    Place MakePlace(const IAstNode& node, const Place& outer);
    Place MakeTypePlace(const TypeDeclaration& node, const Place& outer);
    const NamespaceScope& MakeScope(const AstList<IAstNode*>& members, std::u16string_view name,
                                    const NamespaceScope* parent);
    const TypeReference& ReferenceTo(const QualifiedName& name, const IAstNode& node);
    const TypeDefinition* TypeNamed(const QualifiedName* name, const IAstNode& node);

    // Declarations
    const std::vector<Declaration>& DeclarationsIn(const IAstNode& root);
    /// What a node declares for a place inside it.
    bool VisitDeclarations(const IAstNode& node, const IAstNode* child, int32_t offset, const DeclarationVisitor& visit);
    bool VisitParameters(const AstList<ParameterDeclaration*>& parameters, int32_t offset, const DeclarationVisitor& visit);
    bool VisitPrimaryParameters(const TypeDeclaration& type, const DeclarationVisitor& visit);
    Meaning MakeMeaning(const Declaration& declaration);
    static const SimpleName* NameIn(const IAstNode& declaration);
    const TypeDefinition* TypeOfDeclaration(const IAstNode& declaration);
    const TypeDefinition* TypeOfVariable(const VariableDeclarator& variable);
    const TypeDefinition* TypeOfParameter(const ParameterDeclaration& parameter);
    const TypeDefinition* TypeOfPattern(const Pattern& pattern);
    const TypeDefinition* TypeOfMatchedValue(const Pattern& pattern);

    // Names
    Meaning FindName(const SimpleName& name);
    /// A name that belongs to an object that is made or looked at there. Nothing when it is none.
    std::optional<Meaning> FindOwnedMember(const SimpleName& name);
    Meaning FindTypeParameter(const SimpleName& name, const IAstNode& node);
    Meaning FindInType(const SimpleName& name, const TypeDeclaration& node, bool isInBody);
    /// What the head of another part of the type declares, as fields.
    Members PrimaryParametersOf(const TypeDefinition& type);
    Meaning FindOutsideTypes(const SimpleName& name, const Place& place);
    /// A member of an imported type.
    Meaning FindShared(const TypeDefinition& type, const SimpleName& name);
    /// A member of the modules in a namespace, whose names need no qualification.
    Meaning FindInModules(std::span<const NamespaceDefinition* const> namespaces, const SimpleName& name);
    Meaning FindMember(const Meaning& target, const SimpleName& name);
    Meaning MakeMembers(Members members, const SimpleName& name);
    Meaning MakeType(Meaning meaning, const SimpleName& name);
    /// Before a dot, the name of a value may stand for its type as well.
    Meaning MakeLoose(Meaning meaning, const SimpleName& name);
    bool IsNamedLikeItsType(const Meaning& meaning, std::u16string_view name);

    // Expressions
    static Meaning MakeValue(const TypeDefinition* type);
    Meaning MakeSystemValue(std::u16string_view typeName) { return MakeValue(types.FindSystemType(typeName)); }
    Meaning Resolve(const Expression& expression);
    Meaning ResolveMemberAccess(const MemberAccess& access);
    Meaning CallWithoutParentheses(const Meaning& named, const MemberAccess& access);
    Meaning ResolveInstance(const IAstNode& node, bool isBaseReference);
    Meaning ResolveWithTarget(const IAstNode& target);
    Meaning ResolveAwait(const AwaitExpression& expression);
    Meaning ResolveOperator(const BinaryOperatorExpression& operation);
    Meaning ResolveOperator(const UnaryOperatorExpression& operation);
    Meaning FindOperator(const BinaryOperatorExpression& operation, const TypeDefinition* left, const TypeDefinition* right);
    Meaning ResolveTuple(const TupleLiteralDeclaration& tuple);
    const TypeDefinition* TypeOfCollection(const InitializerExpression& collection);
    const TypeDefinition* CommonTypeOf(const InitializerExpression& collection);
    const TypeDefinition* TypeOfInitialized(const InitializerExpression& initializer);

    // Calls
    static std::vector<CallArgument> ArgumentsOf(const AstList<Argument*>& arguments);
    Members RankOverloads(Members members, std::vector<CallArgument>& arguments, size_t minimumCount);
    void ScoreTypes(Overload& overload);
    bool HasResult(const TypeDefinition& function) const;
    void InferTypeArguments(Overload& overload);
    void Infer(Overload& overload, const TypeDefinition* parameter, const TypeDefinition* argument, int depth);
    Meaning ResolveCall(const InvocationExpression& call);
    /// The extension methods that a call means where a property of the same name cannot be called.
    Members FindCalledExtensions(const InvocationExpression& call);
    Meaning ResolveCreation(const ObjectCreationExpression& creation);
    const TypeDefinition* TypeOfCreation(const ObjectCreationExpression& creation);
    Members FindConstructors(const TypeDefinition& type, const IAstNode& place);
    Members FindConstructors(const ObjectCreationExpression& creation);

    // Functions
    const TypeDefinition* TypeOfFunction(const Expression& function);
    const TypeDefinition* TypeOfMethodGroup(const TypeMemberDefinition& method);
    /// What a function gives back when it is taken for the expected one.
    const TypeDefinition* TypeOfResult(const TypeDefinition& function, const TypeMemberDefinition& expected,
                                       std::span<const TypeParameterMapping> inferred);
    /// The Func or Action that a variable gets from a lambda.
    const TypeDefinition* MakeNamedDelegate(const TypeDefinition* type);

    // What the code around expects
    const TypeDefinition* TypeExpectedOf(const Expression& expression);
    const TypeDefinition* FindExpectedType(const Expression& expression);
    const TypeDefinition* TypeExpectedOf(const Argument& argument);
    const TypeDefinition* TypeExpectedIn(const InitializerExpression& items, const IAstNode* item);
    const TypeDefinition* TypeReturnedFrom(const IAstNode& statement);

    // Queries
    /// Those that a place inside the query sees. Without a child, those at its end.
    std::vector<Declaration> VariablesOf(const QueryExpression& query, const IAstNode* child, int32_t offset);
    const TypeDefinition* TypeOfQuery(const QueryExpression& query);
    const TypeDefinition* TypeOfRangeVariable(const RangeVariableDeclarator& variable);
    const TypeDefinition* TypeOfGroup(const GroupQueryOperator& group);
    const TypeDefinition* TypeOfAggregate(const RangeVariableDeclarator& variable, const TypeDefinition* group);
    static std::u16string_view NameOf(const RangeVariableDeclarator& variable);
    const TypeDefinition* MakeAnonymousType(const InitializerExpression& initializer);
    const TypeDefinition* MakeAnonymousType(std::span<const Declaration> variables);
    TypeMemberDefinition MakeProperty(std::u16string_view name, const TypeDefinition* type);

    TypeResolver& types;
    SourceFileLoader loader;
    Answers answers;
    std::map<const IAstNode*, Place> places;
    std::map<const IAstNode*, const IAstNode*> sums;
    std::map<const QualifiedName*, const TypeReference*> references;
    std::map<const IAstNode*, std::vector<Declaration>> declarations;
    /// The code behind the types of lambdas.
    std::map<const TypeDefinition*, const Expression*> functions;
    /// What their parameters are while somebody tries out a call.
    struct TriedType {
        const TypeDefinition* type;
        int level;
    };
    std::map<const IAstNode*, TriedType> triedTypes;
    const IAstNode* graft = nullptr;
    int32_t graftOffset = 0;
    const Expression* callAtCaret = nullptr;
    size_t argumentAtCaret = 0;
};

}  // namespace veltramond::languages::dotnet
