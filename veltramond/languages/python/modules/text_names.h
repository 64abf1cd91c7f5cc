#pragma once

#include "veltramond/languages/python/modules/binding_visitor.h"
#include "veltramond/languages/python/modules/resolver_result.h"

#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

namespace veltramond::languages::python {

class NameResolver;

/// Finds definitions by their names, as FindByName does, for those who ask for each of a long list.
template <class T>
class NameIndex {
public:
    const T* Find(const DefinitionList<T>& definitions, std::u16string_view name) {
        if (byName.empty())
            for (const T* definition : definitions) byName[definition->name] = definition;
        auto known = byName.find(name);
        return known == byName.end() ? nullptr : known->second;
    }

private:
    std::unordered_map<std::u16string_view, const T*> byName;
};

/// The definitions of what the text around the caret declares: those of its module, and others that are made when somebody
/// wants them, for what functions declare in themselves.
class TextDefinitions {
public:
    TextDefinitions(ModuleFinder& modules, std::u16string_view path) : modules(modules), path(path) {}

    const ModuleDefinition& ModuleOf(const text::parsing::IAstNode& node);
    /// Null for a class without a name.
    const TypeDefinition* TypeOf(const ClassDeclaration& declaration);
    /// Null for a function without a name.
    const FunctionDefinition* FunctionOf(const FunctionDeclaration& declaration);
    /// The same, but always of this very declaration: a name may have several.
    const FunctionDefinition* Load(const FunctionDeclaration& declaration);
    /// A class at the top of the node's module; null when there is none of that name.
    const TypeDefinition* FindTopType(const text::parsing::IAstNode& node, std::u16string_view name) {
        return topTypes.Find(ModuleOf(node).types, name);
    }

private:
    ModuleFinder& modules;
    std::u16string path;
    const ModuleDefinition* module = nullptr;
    NameIndex<TypeDefinition> topTypes;
    NameIndex<FunctionDefinition> topFunctions;
    std::unordered_map<const text::parsing::IAstNode*, const TypeDefinition*> types;
    std::unordered_map<const text::parsing::IAstNode*, const FunctionDefinition*> functions;
};

/// Collects the names that are known at a place of the text around the caret, from there outwards.
class TextNames final : public BindingVisitor {
public:
    TextNames(NameResolver& resolver, const Scope& scope, ResultList& list);

    void Collect();

    /// The object that a method around the node is called on, or its class; null where there is none.
    static std::shared_ptr<const Value> FindSelf(NameResolver& resolver, const IAstNode& node);

private:
    void OnVariable(const SimpleName& name, const TypeText& type) override;
    void OnDeclaration(const DeclarationBase& declaration) override;
    void OnImport(const ImportStatement& statement) override;
    void OnImport(const FromImportStatement& statement) override;
    void OnOther(const Statement& statement) override;

    void AddStatements(const text::parsing::AstList<Statement*>& statements, bool areAllKnown);
    void AddParameters(const FunctionDeclaration& declaration);
    void AddTypeParameters(const DeclarationBase& declaration);
    void AddImported(const BoundName& name, std::u16string_view module, std::u16string_view importedName,
                     std::u16string_view boundName);
    /// What was found last is the nearest.
    void TakeFound();
    /// `if not isinstance(name, type): return`
    void FindHintOfExit(const Statement& statement);
    /// `isinstance(name, type)`
    void FindHint(const Expression* condition, int depth = 0);
    /// Whether a parameter's own name is what is asked for.
    bool IsDeclaredHere(const IAstNode* node) const;
    /// `x = x.|`: the value still knows the former one.
    bool IsValueAround(const SimpleName& name) const;
    bool IsKnownYet(const IAstNode& node) const { return node.StartOffset().value_or(0) < limit; }

    NameResolver& resolver;
    const Scope& scope;
    ResultList& list;
    TypeWriter typeWriter;
    int32_t limit;
    std::vector<ResolverResult> found;
    /// A name that has only got None so far.
    std::optional<ResolverResult> none;
    std::u16string hint;
};

}  // namespace veltramond::languages::python
