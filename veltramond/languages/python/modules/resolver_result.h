#pragma once

#include "veltramond/languages/python/modules/module_finder.h"

#include <memory>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace veltramond::languages::python {

struct Value;
/// What an expression may stand for: more than one thing where code takes several ways.
using Values = std::vector<Value>;
using ValueLists = std::shared_ptr<const std::vector<Values>>;

struct Value {
    enum class Kind : uint8_t { Module, Type, Instance, Function };

    Kind kind = Kind::Instance;
    const ModuleReference* module = nullptr;
    const TypeDefinition* type = nullptr;
    const FunctionDefinition* function = nullptr;
    /// What a container holds: of a dictionary, its keys and its values.
    ValueLists items;
    /// The object or the class that a method belongs to.
    std::shared_ptr<const Value> receiver;

    friend bool operator==(const Value& a, const Value& b) {
        return a.kind == b.kind && a.module == b.module && a.type == b.type && a.function == b.function;
    }
};

/// Where the names in an expression are looked up.
struct Scope {
    const ModuleDefinition* module = nullptr;
    /// The class whose body it stands in.
    const TypeDefinition* type = nullptr;
    /// A function that is called, with its arguments.
    const FunctionDefinition* function = nullptr;
    ValueLists arguments;
    std::shared_ptr<const Value> self;
    /// In the text around the caret: a node, and the offset up to which names are known there.
    const text::parsing::IAstNode* node = nullptr;
    int32_t offset = 0;
};

enum class ResolverResultKind : uint8_t { Package, Module, Type, Field, Function, Parameter, Variable };

/// Something that a name stands for.
struct ResolverResult {
    ResolverResultKind kind = ResolverResultKind::Variable;
    /// The one that it has here.
    std::u16string_view name;
    // Whichever fits the kind
    const ModuleReference* module = nullptr;
    const TypeDefinition* type = nullptr;
    const FunctionDefinition* function = nullptr;
    const ParameterDefinition* parameter = nullptr;
    /// Also for a field.
    const VariableDefinition* variable = nullptr;
    /// Where its type is looked up.
    Scope scope;
    /// What the code around has made sure of, as `assert isinstance(name, type)` does.
    std::u16string_view typeHint;

    /// Whether a method is called on an object, which is its first argument then.
    bool IsBound() const {
        if (!function || !function->HasReceiver() || !scope.self) return false;
        return function->isClassMethod || scope.self->kind == Value::Kind::Instance;
    }
};

/// Collects what names stand for. The first one of each name stays: whoever collects begins with the nearest.
class ResultList {
public:
    /// For all names, or for one only.
    explicit ResultList(std::u16string_view target = {}) : target(target) {}

    std::u16string_view Target() const { return target; }
    bool Wants(std::u16string_view name) const { return !name.empty() && (target.empty() || target == name); }
    /// Whether the one name has been found.
    bool IsDone() const { return !target.empty() && !results.empty(); }
    void Add(ResolverResult result) {
        if (Wants(result.name) && names.insert(result.name).second) results.push_back(std::move(result));
    }
    std::vector<ResolverResult>& Results() { return results; }

private:
    std::u16string_view target;
    std::vector<ResolverResult> results;
    std::unordered_set<std::u16string_view> names;
};

}  // namespace veltramond::languages::python
