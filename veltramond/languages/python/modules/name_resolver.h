#pragma once

#include "veltramond/languages/python/modules/resolver_result.h"
#include "veltramond/languages/python/modules/text_names.h"

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace veltramond::languages::python {

/// Finds out what names and type texts stand for, for one request. What it answers points into modules, and ends with it.
/// However code refers to itself, it ends: each request has a number of steps.
class NameResolver {
public:
    /// The path is that of the module around the caret.
    NameResolver(const Project& project, std::u16string path)
        : modules(project), path(std::move(path)), text(modules, this->path) {}

    ModuleFinder& Modules() { return modules; }
    const std::u16string& Path() const { return path; }
    TextDefinitions& Text() { return text; }

    // Names
    /// Those that are known in a scope, the nearest first, and the built-in ones.
    void CollectNames(const Scope& scope, ResultList& list);
    /// Those behind a dot.
    void CollectMembers(const Value& value, ResultList& list);
    /// Those that a module has, or only the public ones, as for `import *`.
    void CollectModuleNames(const ModuleReference& module, ResultList& list, bool isPublicOnly = false);
    /// Those that `import` can name.
    void CollectModules(ResultList& list);
    /// The packages and modules in a package, without the names of its code.
    void CollectChildModules(const ModuleReference& package, ResultList& list);
    /// Of `import module`, or `from module import name`.
    void CollectImported(std::u16string_view module, std::u16string_view importedName, std::u16string_view name,
                         std::u16string_view importingPath, ResultList& list);
    /// One that no definition stands for.
    void AddVariable(std::u16string_view name, std::u16string_view typeText, Scope scope, ResultList& list);
    /// Other functions of the same name, such as the second way to call `max`; and the function itself.
    std::vector<const FunctionDefinition*> FindOverloads(const FunctionDefinition& function);
    /// Each way to call a value. A class is called by its `__init__`, or else its `__new__`.
    std::vector<const FunctionDefinition*> FindCalled(const Value& value);

    // Types
    Values Evaluate(std::u16string_view typeText, const Scope& scope);
    Values ValuesOf(const ResolverResult& result);
    Values MembersOf(const Values& values, std::u16string_view name);
    Values Call(const Values& values, const std::vector<Values>& arguments);
    /// What a loop over the values gets.
    Values ItemsOf(const Values& values);
    /// `values[index]`; -1 is an index that is not known.
    Values ItemAt(const Values& values, int index);
    /// What `super()` stands for.
    Values BasesOf(const Scope& scope);
    /// The object or the class that the code around belongs to.
    std::shared_ptr<const Value> FindSelf(const Scope& scope);
    Value MakeInstance(std::u16string_view builtInType, std::vector<Values> items = {});
    Values Import(std::u16string_view module, std::u16string_view name, const Scope& scope);
    bool IsBuiltIn(const TypeDefinition* type, std::u16string_view name = {});

private:
    void CollectOwnNames(const ModuleDefinition& module, ResultList& list);
    void CollectTypeMembers(const TypeDefinition& type, const Value& value, ResultList& list);
    /// What code of the module gives one of its classes or functions from outside.
    void CollectGiven(const ModuleDefinition* module, std::u16string_view owner, ResultList& list);
    void AddModule(const ModuleReference& module, std::u16string_view name, ResultList& list);
    bool IsPublic(const ModuleDefinition& module, std::u16string_view name);
    /// The type with all that it derives from, each once.
    const std::vector<const TypeDefinition*>& HierarchyOf(const TypeDefinition& type);
    const TypeDefinition* FindBuiltInType(std::u16string_view name);
    Values CallFunction(const Value& value, const std::vector<Values>& arguments);
    Values CallType(const Value& value, const std::vector<Values>& arguments);
    Values ValuesOfParameter(const ResolverResult& result);
    /// What the host says, or else what is known of the standard library.
    Values AskForType(const ModuleDefinition* module, const TypeDefinition* type, std::u16string_view name);
    /// Whether there are steps left. Each one counts.
    bool CanGoOn() { return depth < 40 && --steps > 0; }

    ModuleFinder modules;
    std::u16string path;
    TextDefinitions text;
    int depth = 0;
    int steps = 5'000;
    std::unordered_map<const TypeDefinition*, std::vector<const TypeDefinition*>> hierarchies;
    /// The imports that are being followed, for modules may import each other.
    std::vector<std::pair<const ModuleDefinition*, std::u16string_view>> followed;
};

}  // namespace veltramond::languages::python
