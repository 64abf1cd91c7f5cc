#pragma once

#include "veltramond/base/arena.h"
#include "veltramond/languages/python/modules/definitions.h"
#include "veltramond/languages/python/modules/public_names.h"
#include "veltramond/languages/python/modules/type_text.h"

#include <memory>
#include <string>
#include <unordered_map>

namespace veltramond::languages::python {

/// Copies a text into an arena.
std::u16string_view Keep(base::Arena& arena, std::u16string_view text);

/// A definition that ends with its arena. Whoever holds it holds both.
template <class T>
base::Ref<const T> HoldWithArena(std::shared_ptr<const base::Arena> arena, const T& definition) {
    return base::Ref<const T>(std::move(arena), &definition);
}

/// Makes the definitions of a module from its syntax tree. They live in the arena, and nothing of the tree does. Unfinished
/// code gives what is there.
class ModuleLoader {
public:
    /// For single declarations of a module.
    ModuleLoader(base::Arena& arena, const ModuleDefinition& module) : arena(arena), module(module) {}

    static ModuleDefinition& Load(base::Arena& arena, std::u16string_view path, const CompilationUnit& unit);
    /// In an arena of its own.
    static base::Ref<const ModuleDefinition> Load(std::u16string_view path, const CompilationUnit& unit);

    /// Null for a class without a name.
    const TypeDefinition* LoadType(const ClassDeclaration& declaration, const TypeDefinition* declaringType = nullptr);
    /// Null for a function without a name.
    const FunctionDefinition* LoadFunction(const FunctionDeclaration& declaration,
                                           const TypeDefinition* declaringType = nullptr);

private:
    class DeclarationReader;
    class BodyReader;
    /// The variables of one scope by name, while it is being read.
    using Variables = std::unordered_map<std::u16string_view, VariableDefinition*>;

    void LoadStatements(const text::parsing::AstList<Statement*>& statements, TypeDefinition* type);
    /// A class that is being read gets the fields that its method assigns.
    FunctionDefinition& LoadFunction(const FunctionDeclaration& declaration, const TypeDefinition* type,
                                     TypeDefinition* newType, Variables& fields);
    void LoadParameters(const FunctionDeclaration& declaration, FunctionDefinition& function, TypeWriter& writer);
    void AddVariable(const SimpleName& name, std::u16string type, TypeDefinition* owner, bool isStatic,
                     Variables& variables) {
        AddVariable(name.text, &name, std::move(type), owner, isStatic, variables);
    }
    void AddVariable(std::u16string_view name, const text::parsing::IAstNode* source, std::u16string type,
                     TypeDefinition* owner, bool isStatic, Variables& variables);
    /// The one that a data class has without writing it.
    void AddConstructor(const ClassDeclaration& declaration, TypeDefinition& type, TypeWriter& writer);
    void AddTupleFields(const std::vector<std::u16string>& names, TypeDefinition& type);
    /// What a class or a function calls its type parameters are those that they are bound to.
    void AddTypeParameters(const DeclarationBase& declaration, TypeWriter& writer);
    TypeSource MakeSource(const std::u16string& text, const text::parsing::IAstNode* expression);

    base::Arena& arena;
    const ModuleDefinition& module;
    /// The same while it is being read.
    ModuleDefinition* newModule = nullptr;
    /// What functions assign to names that they declare global belongs to the module.
    Variables moduleVariables;
    PublicNames publicNames;
    /// The type parameters of the classes around.
    std::unordered_map<std::u16string_view, std::u16string> typeParameters;
    int depth = 0;
};

}  // namespace veltramond::languages::python
