#pragma once

#include "veltramond/languages/dotnet/resolution/answers.h"
#include "veltramond/languages/dotnet/resolution/resolver_result.h"
#include "veltramond/languages/dotnet/resolution/resolver_rules.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/queries.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/languages/dotnet/types/constructed_types.h"
#include "veltramond/languages/dotnet/types/source_file_loader.h"

#include <functional>
#include <map>
#include <optional>

/// How a request finds out what code means. Names need types, types need names, and both need the code around: all of it
/// stands here, the types first, which know nothing of code.
namespace veltramond::languages::dotnet {

/// What code stands for. Of a value, the type is looked up when somebody asks for it.
struct Meaning {
    ResolverResultKind kind = ResolverResultKind::Other;
    /// The name of what the code declares, or an alias.
    std::u16string_view name;
    /// Of a type, or of a value that is nothing but its type, such as a literal.
    const TypeDefinition* type = nullptr;
    /// Unknown where a name stands for a value and for its type: `Color Color`.
    std::optional<bool> isInstance = false;
    bool isBaseReference = false;
    /// A part of `a?.b.c`, which is null as a whole when `a` is.
    bool isNullConditional = false;
    std::span<const NamespaceDefinition* const> namespaces;
    /// All of that name, the best first.
    std::span<const TypeMemberDefinition* const> members;
    /// The members are called, and not only named.
    bool isCall = false;
    /// What declares a parameter, a variable or a local function.
    const IAstNode* declaration = nullptr;

    explicit operator bool() const { return kind != ResolverResultKind::Other; }
};

/// How well a type fits another one.
enum class TypeMatch : uint8_t { Different, GenericClose, GenericCovariant, Same };

/// How far a number is from a wider type that it becomes unasked: long from int, but not int from long.
std::optional<int> CountWideningSteps(const TypeDefinition& from, const TypeDefinition& to);

/// Without its type arguments.
inline const TypeDefinition& DefinitionOf(const TypeDefinition& type) {
    return type.genericDefinition ? *type.genericDefinition : type;
}

using Types = std::span<const TypeDefinition* const>;
using Members = std::vector<const TypeMemberDefinition*>;

/// What a project's types are to each other, and what their names mean in the declarations of other types.
class TypeResolver {
public:
    TypeResolver(const ProjectModel& model, const ResolverRules& rules, AstArena& arena)
        : model(model), rules(rules), arena(arena) {}

    const ProjectModel& Model() const { return model; }
    const ResolverRules& Rules() const { return rules; }
    AstArena& Arena() const { return arena; }
    bool AreEqual(std::u16string_view left, std::u16string_view right) const;

    // Names

    /// Null when there is no such type.
    const TypeDefinition* Find(const TypeReference* reference);
    /// One that the language needs: "Int32", "Collections.Generic.IEnumerable`1".
    const TypeDefinition* FindSystemType(std::u16string_view name);
    /// A type or a namespace by the first part of its name, as seen from the code of a type.
    Meaning FindName(std::u16string_view name, size_t argumentCount, const TypeDefinition* context);
    Meaning FindInScope(std::u16string_view name, size_t argumentCount, const NamespaceScope* scope);
    /// What lies in a namespace or in a type.
    Meaning FindIn(const Meaning& outer, std::u16string_view name, size_t argumentCount);
    const TypeDefinition* FindNestedType(const TypeDefinition& type, std::u16string_view name, size_t argumentCount);
    /// Of a part of a type, all parts together.
    const TypeDefinition& WholeOf(const TypeDefinition& type);
    /// What the directives of a part of a file bring in.
    std::span<const Meaning> ImportsOf(const NamespaceScope& scope);
    /// The aliases there, with their names.
    std::vector<Meaning> AliasesOf(const NamespaceScope& scope);
    std::span<const NamespaceDefinition* const> NamespacesOf(const NamespaceScope& scope);
    std::span<const NamespaceDefinition* const> FindNamespaces(std::u16string_view fullName);

    // Relations

    /// The type and all that it inherits from: what is nearer comes first, and System.Object last.
    Types HierarchyOf(const TypeDefinition& type);
    TypeMatch Match(const TypeDefinition* left, const TypeDefinition* right);
    /// How many steps of inheritance lie between them. Negative when only their type arguments differ.
    std::optional<int> GetDistance(const TypeDefinition* from, const TypeDefinition* to);
    bool IsSameOrInherits(const TypeDefinition* type, const TypeDefinition* base);
    bool Satisfies(const TypeDefinition& type, const TypeParameterDefinition& parameter);
    const TypeDefinition* GetCommonType(const TypeDefinition* left, const TypeDefinition* right);

    // Types made of others

    /// The definition itself when the numbers do not fit.
    const TypeDefinition& Construct(const TypeDefinition& definition, TypeArguments arguments);
    const TypeDefinition* MakeEnumerable(const TypeDefinition* itemType);
    /// What `foreach` gets out of it, also asynchronously. Null when there is nothing to get.
    const TypeDefinition* GetItemType(const TypeDefinition* type);
    const TypeDefinition* GetTupleElement(const TypeDefinition* type, size_t index);
    const TypeDefinition* WrapNullable(const TypeDefinition* type);
    const TypeDefinition* UnwrapNullable(const TypeDefinition* type);
    /// The method behind a delegate, also behind an expression tree of one. Null for other types.
    const TypeMemberDefinition* FindInvoke(const TypeDefinition* type);

    // Members

    /// The type whose code asks; null outside of all types.
    struct Viewer {
        const TypeDefinition* type = nullptr;
        /// The base of the viewer: `base.Save()`.
        bool isBaseReference = false;
    };
    bool IsAccessible(const TypeDefinition& type, const Viewer& viewer, const TypeDefinition* qualifier = nullptr);
    bool IsAccessible(const TypeMemberDefinition& member, const Viewer& viewer, const TypeDefinition* qualifier,
                      bool isWritten = false);

    using MemberFilter = std::function<bool(const TypeMemberDefinition&)>;
    /// All members, or those of a name. What a nearer type declares hides the same further away.
    Members FindMembers(const TypeDefinition& type, std::u16string_view name, std::optional<bool> isInstance,
                        const Viewer& viewer, const MemberFilter& filter = {});
    /// All that the scope brings in, or those of a name, as members of a value of the type, or of the type itself.
    Members FindExtensions(const TypeDefinition& type, std::u16string_view name, const NamespaceScope* scope,
                           const Viewer& viewer, bool isInstance = true);

private:
    Meaning FindInNamespaces(std::span<const NamespaceDefinition* const> namespaces, std::u16string_view name,
                             size_t argumentCount, bool isImported = false);
    Meaning FindInScope(std::u16string_view name, size_t argumentCount, const NamespaceScope* scope,
                        const NamespaceScope* scopeWithoutImports);
    Meaning FindImport(const Import& import, const NamespaceScope& scope);
    const TypeDefinition* FindDefinition(const TypeReference& reference);
    const TypeDefinition& NameElements(const TypeDefinition& type, const QualifiedName& name);
    const TypeDefinition* FindBase(const TypeReference& base);
    /// Those that the type names. Of a type parameter, another part of its type may tell them.
    std::span<const TypeReference* const> BasesOf(const TypeDefinition& type);
    /// Whether a type can stand for its base in `IEnumerable<…>` and in arrays, when it is known how they match.
    bool IsCovariantMatch(TypeMatch match, const TypeDefinition* type, const TypeDefinition* base);
    bool IsInSameAssembly(const TypeDefinition& type) const;
    bool HaveSameParameters(const TypeMemberDefinition& left, const TypeMemberDefinition& right);
    bool IsInside(const TypeDefinition* type, const TypeDefinition* container);

    const ProjectModel& model;
    const ResolverRules& rules;
    AstArena& arena;
    Answers answers;
    std::map<const NamespaceScope*, std::span<const NamespaceDefinition* const>> namespaces;
    /// The names of its bases are looked up, for which what it inherits does not count.
    const TypeDefinition* typeWithoutBases = nullptr;
    /// Which types fit which parameters, as far as is known while one is being checked.
    std::vector<std::pair<const TypeDefinition*, const TypeParameterDefinition*>> fitting, unfitting;
    int openConstraintCount = 0;
};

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
