#pragma once

#include "veltramond/languages/dotnet/resolution/answers.h"
#include "veltramond/languages/dotnet/resolution/resolver_result.h"
#include "veltramond/languages/dotnet/resolution/resolver_rules.h"
#include "veltramond/languages/dotnet/types/constructed_types.h"

#include <functional>
#include <map>
#include <optional>

/// How a request finds out what code means. Names need types, types need names, and both need the code around: a
/// TypeResolver knows what types are to each other, and nothing of code; a CodeResolver stands on it.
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
    /// What is looked at as a span without being asked for it: arrays, texts, and spans that could be written to. The type
    /// of their items, or null.
    const TypeDefinition* GetSpanItem(const TypeDefinition& type, const TypeDefinition& span);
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

}  // namespace veltramond::languages::dotnet
