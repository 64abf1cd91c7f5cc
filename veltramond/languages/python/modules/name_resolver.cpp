/*
 * Gathers what names stand for in Python code and appends it to a ResultList. A walk starts from a
 * scope, a value or a module: from parameters and classes on to the module, its imports and the
 * built-in names, or from a class to those it derives from. A list with a target looks for one
 * name, and the walks end early once it is done. HierarchyOf evaluates the texts of base classes,
 * which looks up names again, so the walks can come back to themselves. The step count, followed
 * and hierarchies keep that finite.
 */
#include "veltramond/languages/python/modules/name_resolver.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/languages/python/modules/module_loader.h"
#include "veltramond/languages/python/modules/text_names.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

/// How far imports of imports are followed.
constexpr size_t MaximumImportRecursionLevel = 10;

}  // namespace

void NameResolver::CollectNames(const Scope& scope, ResultList& list) {
    // Forty levels deep, or with the steps used up, the list stays as it is. Callers then get
    // fewer names, not an error.
    if (!CanGoOn()) return;
    base::Temporarily step(depth, depth + 1);
    if (scope.node) {
        TextNames(*this, scope, list).Collect();
    } else {
        // Without a syntax node, the order of these steps decides which definition hides another:
        // parameters, then classes, then the module. A parameter takes its function along, because
        // ValuesOfParameter needs both.
        if (scope.function) {
            for (const auto* parameter : scope.function->parameters) {
                if (!list.Wants(parameter->name)) continue;
                list.Add({.kind = ResolverResultKind::Parameter,
                          .name = parameter->name,
                          .function = scope.function,
                          .parameter = parameter,
                          .scope = scope});
            }
        }
        // From the innermost class outward. Only what each class declares itself counts here;
        // inherited members are found through CollectMembers.
        for (const auto* type = scope.type; type && !list.IsDone(); type = type->declaringType)
            CollectTypeMembers(*type, {.kind = Value::Kind::Type, .type = type}, list);
        if (scope.module && !list.IsDone()) CollectOwnNames(*scope.module, list);
    }
    // Last, so that a name of the code hides a built-in one.
    if (!list.IsDone()) CollectOwnNames(modules.Builtins(), list);
}

void NameResolver::CollectMembers(const Value& value, ResultList& list) {
    if (!CanGoOn()) return;
    base::Temporarily step(depth, depth + 1);
    switch (value.kind) {
        case Value::Kind::Module: {
            CollectModuleNames(*value.module, list);
            // A module is an object too, so what the type `module` declares follows the names of
            // its code.
            const auto* moduleType = FindBuiltInType(u"module");
            if (moduleType && !list.IsDone()) CollectTypeMembers(*moduleType, MakeInstance(u"module"), list);
            return;
        }
        case Value::Kind::Function:
            // Code may set attributes on a function, as in `f.cache = {}`. CollectGiven finds them
            // by the function's name alone, so methods are left out.
            if (value.function && !value.function->declaringType)
                CollectGiven(value.function->declaringModule, value.function->name, list);
            return CollectMembers(MakeInstance(u"function"), list);
        case Value::Kind::Type:
        case Value::Kind::Instance: {
            if (!value.type) return;
            const VariableDefinition* unknown = nullptr;
            for (const auto* type : HierarchyOf(*value.type)) {
                // A field that begins with None may have a type further up.
                const auto* field = list.Target().empty() ? nullptr : FindByName(type->fields, list.Target());
                // The whole class is passed over for this name, and the first such field is kept.
                // If `A` has `x` without a type and its base has `x` with one, the base's field is
                // the answer.
                if (field && field->type.text.empty()) {
                    if (!unknown) unknown = field;
                    continue;
                }
                CollectTypeMembers(*type, value, list);
                if (list.IsDone()) return;
            }
            // No class further up knew more, so the field without a type is still better than
            // nothing.
            if (unknown) {
                list.Add({.kind = ResolverResultKind::Field, .name = unknown->name, .variable = unknown});
            } else if (value.kind == Value::Kind::Type && !IsBuiltIn(value.type, u"type")) {
                // A class is itself an object of `type`. For `type`, the loop above has already
                // collected these members.
                CollectMembers(MakeInstance(u"type"), list);
            }
            return;
        }
    }
}

void NameResolver::CollectTypeMembers(const TypeDefinition& type, const Value& value, ResultList& list) {
    // One copy for all results of this call. They keep it alive, while the value passed in may be
    // a temporary, as it is for modules.
    auto self = std::make_shared<const Value>(value);
    for (const auto* field : type.fields) {
        if (!list.Wants(field->name)) continue;
        // The type text of a static field may use other names of the class body, so the class is
        // in scope. Other fields see only the module and self.
        Scope scope{.module = type.declaringModule, .type = field->isStatic ? &type : nullptr, .self = self};
        list.Add({.kind = ResolverResultKind::Field, .name = field->name, .variable = field, .scope = std::move(scope)});
    }
    for (const auto* method : type.methods) {
        if (!list.Wants(method->name)) continue;
        // Self is enough here: CallFunction takes the module from the function when it evaluates
        // the return type.
        list.Add({.kind = ResolverResultKind::Function, .name = method->name, .function = method, .scope = {.self = self}});
    }
    for (const auto* nested : type.nestedTypes)
        list.Add({.kind = ResolverResultKind::Type, .name = nested->name, .type = nested});
    // Only for classes at the top of a module, as CollectGiven compares the owner with what stands
    // before the first dot.
    if (!type.declaringType) CollectGiven(type.declaringModule, type.name, list);
}

void NameResolver::CollectGiven(const ModuleDefinition* module, std::u16string_view owner, ResultList& list) {
    if (!module || list.IsDone()) return;
    for (const auto* variable : module->variables) {
        // A variable named `Color.default` is, for the owner `Color`, a field named `default`.
        // Names without a dot are ordinary variables and are skipped.
        size_t dot = variable->name.find(u'.');
        if (dot == variable->name.npos || variable->name.substr(0, dot) != owner) continue;
        list.Add({.kind = ResolverResultKind::Field,
                  .name = variable->name.substr(dot + 1),
                  .variable = variable,
                  .scope = {.module = module}});
    }
}

void NameResolver::CollectModuleNames(const ModuleReference& module, ResultList& list, bool isPublicOnly) {
    if (!CanGoOn()) return;
    base::Temporarily step(depth, depth + 1);
    const auto* definition = modules.Load(module);
    if (definition) {
        if (isPublicOnly) {
            // Filtered through a list of its own, since private names must not reach the caller's.
            // With a target, IsPublic is asked first, which saves following the imports for a name
            // that would be dropped.
            ResultList all(list.Target());
            if (list.Target().empty() || IsPublic(*definition, list.Target())) CollectOwnNames(*definition, all);
            for (auto& result : all.Results())
                if (IsPublic(*definition, result.name)) list.Add(std::move(result));
        } else {
            CollectOwnNames(*definition, list);
        }
    }
    // After the names of the package's code, so that these come first. It also runs when the
    // module could not be loaded, because a package can have modules all the same.
    if (!isPublicOnly && !list.IsDone()) CollectChildModules(module, list);
    if (!definition || list.IsDone()) return;
    // Some modules make their names while they run. Those of a package may be modules in it.
    for (std::u16string_view name : definition->publicNames) {
        if (name == u"*" || !list.Wants(name)) continue;
        const auto* child = modules.FindChild(module, name);
        child ? AddModule(*child, name, list) : AddVariable(name, {}, {}, list);
    }
}

void NameResolver::CollectChildModules(const ModuleReference& package, ResultList& list) {
    // With a target, one lookup replaces listing the whole package.
    if (!list.Target().empty()) {
        const auto* child = modules.FindChild(package, list.Target());
        if (child) AddModule(*child, child->Name(), list);
        return;
    }
    for (const auto* child : modules.FindChildren(package)) AddModule(*child, child->Name(), list);
}

void NameResolver::CollectOwnNames(const ModuleDefinition& module, ResultList& list) {
    // The target is part of the key because a module may rightly be entered again for another
    // name: `from b import x as y` turns a search for `y` into one for `x`.
    std::pair key(&module, list.Target());
    if (followed.size() > MaximumImportRecursionLevel || std::ranges::find(followed, key) != followed.end()) return;
    // Each way out below must reach the pop_back at the end. That is why the loops break and do
    // not return; an entry left behind would block this module for the rest of the request.
    followed.push_back(key);
    for (const auto* type : module.types) list.Add({.kind = ResolverResultKind::Type, .name = type->name, .type = type});
    for (const auto* function : module.functions)
        list.Add({.kind = ResolverResultKind::Function, .name = function->name, .function = function});
    // Runs twice: variables with a type text come before the imports, those without one after
    // them. A name that is both imported and assigned something unknown is thus taken from the
    // import.
    auto addVariables = [&](bool isKnown) {
        for (const auto* variable : module.variables) {
            if (variable->type.text.empty() == isKnown || !list.Wants(variable->name) || IsGiven(*variable)) continue;
            list.Add({.kind = ResolverResultKind::Variable,
                      .name = variable->name,
                      .variable = variable,
                      .scope = {.module = &module}});
        }
    };
    addVariables(true);
    // Names from modules that nobody can read are still names.
    std::vector<std::u16string_view> unknown;
    auto addImported = [&](std::u16string_view source, std::u16string_view importedName, std::u16string_view name) {
        if (!list.Wants(name)) return;
        // Whether the import led anywhere shows only in the number of results. Names that gave
        // nothing wait until the end, so that any better source comes first.
        size_t count = list.Results().size();
        CollectImported(source, importedName, name, module.path, list);
        if (list.Results().size() == count) unknown.push_back(name);
    };
    for (const auto* import : module.imports) {
        if (list.IsDone()) break;
        if (import->mergedNames.empty()) {
            std::u16string_view source = import->source.text;
            // `import os.path` binds `os`, so only `os` is looked up. `import os.path as p` binds
            // `p` to `os.path` itself.
            bool hasAlias = !import->source.alias.empty();
            std::u16string_view name = hasAlias ? import->source.alias : source.substr(0, source.find(u'.'));
            addImported(hasAlias ? source : name, {}, name);
        } else if (!import->MergesAll()) {
            for (const auto& name : import->mergedNames) addImported(import->source.text, name.text, name.BoundName());
        }
    }
    // Names imported one by one have been tried by now, so `import *` comes second to them
    // wherever it stands in the code.
    for (const auto* import : module.imports) {
        if (list.IsDone()) break;
        if (!import->MergesAll()) continue;
        const auto* source = modules.Find(import->source.text, module.path);
        if (source) CollectModuleNames(*source, list, true);
    }
    addVariables(false);
    for (std::u16string_view name : unknown) AddVariable(name, {}, {}, list);
    followed.pop_back();
}

void NameResolver::CollectImported(std::u16string_view module, std::u16string_view importedName, std::u16string_view name,
                                   std::u16string_view importingPath, ResultList& list) {
    const auto* source = modules.Find(module, importingPath);
    if (importedName.empty()) {
        if (source) AddModule(*source, name, list);
        return;
    }
    // The name may be another one in the source module, so the search needs a list with its own
    // target. Only the first result is passed on, under the name that it has here. It keeps its
    // scope, so its type text is still evaluated where it was written.
    ResultList imported(importedName);
    if (source) CollectModuleNames(*source, imported);
    if (imported.Results().empty()) return;
    auto result = std::move(imported.Results().front());
    result.name = name;
    list.Add(std::move(result));
}

void NameResolver::AddVariable(std::u16string_view name, std::u16string_view typeText, Scope scope, ResultList& list) {
    if (!list.Wants(name)) return;
    // Made in the arena of modules, with copies of both texts, because the result points to the
    // definition after the caller's texts may be gone.
    auto& variable = modules.Arena().Make<VariableDefinition>();
    variable.name = Keep(modules.Arena(), name);
    variable.type.text = Keep(modules.Arena(), typeText);
    list.Add(
        {.kind = ResolverResultKind::Variable, .name = variable.name, .variable = &variable, .scope = std::move(scope)});
}

void NameResolver::AddModule(const ModuleReference& module, std::u16string_view name, ResultList& list) {
    auto kind = module.isPackage ? ResolverResultKind::Package : ResolverResultKind::Module;
    // The address is kept, so the reference must be one that modules owns, not a local copy.
    list.Add({.kind = kind, .name = name, .module = &module});
}

void NameResolver::CollectModules(ResultList& list) {
    for (const auto* module : modules.FindAll(path)) AddModule(*module, module->Name(), list);
}

bool NameResolver::IsPublic(const ModuleDefinition& module, std::u16string_view name) {
    if (!module.hasPublicNames) return IsPublicName(name);
    // In the list of public names, `*` stands for the names that would be public without a list.
    auto isListed = [&](std::u16string_view each) { return each == name || (each == u"*" && IsPublicName(name)); };
    if (std::ranges::any_of(module.publicNames, isListed)) return true;
    if (!CanGoOn()) return false;
    base::Temporarily step(depth, depth + 1);
    // The public names of other modules may be part of this one's. A module that names itself is
    // skipped, and longer circles end with the steps.
    return std::ranges::any_of(module.externalPublicNameReferences, [&](std::u16string_view source) {
        const auto* reference = modules.Find(source, module.path);
        const auto* definition = reference ? modules.Load(*reference) : nullptr;
        return definition && definition != &module && definition->hasPublicNames && IsPublic(*definition, name);
    });
}

std::vector<const FunctionDefinition*> NameResolver::FindOverloads(const FunctionDefinition& function) {
    std::vector<const FunctionDefinition*> overloads;
    // A function outside a class must have its declaring module set here. The order of declaration
    // is kept, and CallFunction relies on it.
    const auto& all = function.declaringType ? function.declaringType->methods : function.declaringModule->functions;
    for (const auto* each : all)
        if (each->name == function.name) overloads.push_back(each);
    // A function in a function stands in no list.
    if (std::ranges::find(overloads, &function) == overloads.end()) overloads = {&function};
    return overloads;
}

std::vector<const FunctionDefinition*> NameResolver::FindCalled(const Value& value) {
    if (value.kind == Value::Kind::Function && value.function) return FindOverloads(*value.function);
    if (value.kind == Value::Kind::Function || value.kind == Value::Kind::Module || !value.type) return {};
    std::u16string_view name = value.kind == Value::Kind::Type ? u"__init__" : u"__call__";
    // The nearest class decides: a `__new__` in a class comes before an `__init__` in its base.
    // Within one class, `__init__` goes first.
    for (const auto* type : HierarchyOf(*value.type)) {
        const auto* method = FindByName(type->methods, name);
        if (!method && value.kind == Value::Kind::Type) method = FindByName(type->methods, u"__new__");
        if (method) return FindOverloads(*method);
    }
    return {};
}

const std::vector<const TypeDefinition*>& NameResolver::HierarchyOf(const TypeDefinition& type) {
    // The empty entry is made before the work starts. If evaluating a base asks for the same type
    // again, it gets this empty list and does not start over.
    auto [known, isNew] = hierarchies.try_emplace(&type);
    if (!isNew) return known->second;
    std::vector<const TypeDefinition*> order, waiting{&type};
    while (!waiting.empty() && order.size() < 200) {
        const auto* next = waiting.back();
        waiting.pop_back();
        // Each once, for a class may be its own base while somebody types it.
        if (std::ranges::find(order, next) != order.end()) continue;
        order.push_back(next);
        // Pushed from last to first, because the stack gives back the last one first. For `class
        // D(B, C)` with `class B(A)`, the order is D, B, A, C.
        for (size_t i = next->baseTypes.size(); i-- > 0;) {
            // Bases are read in the scope around the class, where its own members are not in view.
            Scope scope{.module = next->declaringModule, .type = next->declaringType};
            for (const auto& value : Evaluate(next->baseTypes[i].text, scope))
                if (value.kind == Value::Kind::Type && value.type) waiting.push_back(value.type);
        }
    }
    // Put at the end even when no class names it, so that everything else hides the members of
    // `object`.
    const auto* object = FindBuiltInType(u"object");
    if (object && std::ranges::find(order, object) == order.end()) order.push_back(object);
    // Looked up anew, since evaluating bases may have added entries and made the iterator invalid.
    // References to entries stay valid, so callers may keep the result.
    return hierarchies[&type] = std::move(order);
}

const TypeDefinition* NameResolver::FindBuiltInType(std::u16string_view name) {
    const auto* type = FindByName(modules.Builtins().types, name);
    return type ? type : FindByName(modules.UnnamedTypes().types, name);
}

bool NameResolver::IsBuiltIn(const TypeDefinition* type, std::u16string_view name) {
    // Compares modules, not just names, so a class `list` in the user's code is not taken for the
    // built-in one.
    const auto* module = type ? type->declaringModule : nullptr;
    return module && (module == &modules.Builtins() || module == &modules.UnnamedTypes()) &&
           (name.empty() || type->name == name);
}

}  // namespace veltramond::languages::python
