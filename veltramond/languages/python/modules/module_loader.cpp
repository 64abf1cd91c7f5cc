/*
 * Turns the syntax tree of a Python module into definitions of its types, functions, variables and
 * imports, all made in one arena. LoadStatements walks a module or class body with a
 * DeclarationReader, which calls LoadType for classes and LoadFunction for functions; LoadType
 * goes back into LoadStatements for its own body. Function bodies go through a BodyReader instead,
 * which gathers the results and the fields set on the object. Types are carried as short texts
 * that a TypeWriter makes from expressions and the locals known so far, so statements must be
 * visited in source order. The type parameters in force and the module's variables are shared
 * through the loader.
 */
#include "veltramond/languages/python/modules/module_loader.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/modules/binding_visitor.h"
#include "veltramond/languages/python/syntax/scanner.h"

#include <algorithm>
#include <unordered_set>
#include <utility>
#include <vector>

namespace veltramond::languages::python {
namespace {

using text::parsing::IAstNode;

// Ends the recursion between LoadType and LoadStatements: at this depth LoadType gives null and
// the class is left out of its parent.
constexpr int DeepestClass = 20;
/// What tuples with names have in common.
constexpr std::u16string_view NamedTupleText = u"@_collections:_NamedTuple";
/// A function may return several things.
constexpr size_t MostResults = 4;

std::u16string_view NameOf(const DeclarationBase& declaration) {
    return declaration.name ? base::Trim(declaration.name->text) : std::u16string_view();
}

text::TextRange RangeOf(const IAstNode* node) {
    // A missing node or a node without both offsets gets the Deleted range, so callers may pass
    // null.
    bool isKnown = node && node->StartOffset() && node->EndOffset();
    return isKnown ? text::TextRange(*node->StartOffset(), *node->EndOffset()) : text::TextRange::Deleted;
}

/// As it is written. Only a plain text is one.
std::u16string FindDocstring(const BlockStatement* body) {
    const Statement* first = body;
    // Several statements on one line are a block in it.
    while (first && first->Id() == PythonAstNodeId::BlockStatement) {
        const auto& statements = static_cast<const BlockStatement*>(first)->childStatements;
        first = statements.empty() ? nullptr : statements.front();
    }
    // An empty body, or one that begins with any other statement, has no docstring.
    if (!first || first->Id() != PythonAstNodeId::ExpressionStatement) return {};
    const auto* value = static_cast<const ExpressionStatement*>(first)->expression;
    if (!value || value->Id() != PythonAstNodeId::LiteralExpression) return {};
    const auto& literal = static_cast<const LiteralExpression&>(*value);
    return IsPlainString(literal.kind) ? literal.StringValue() : std::u16string();
}

/// The names in `namedtuple("Point", "x y")`, or in a list there; none for other values.
std::vector<std::u16string> FindTupleFields(const Expression* value) {
    if (!value || value->Id() != PythonAstNodeId::InvocationExpression) return {};
    const auto& call = static_cast<const InvocationExpression&>(*value);
    const auto* function = call.targetExpression;
    // For `collections.namedtuple(…)` only the last name counts, so the call is known with or
    // without its module.
    if (function && function->Id() == PythonAstNodeId::AttributeReferenceExpression)
        function = static_cast<const AttributeReferenceExpression*>(function)->name;
    bool isTuple = function && function->Id() == PythonAstNodeId::SimpleName &&
                   static_cast<const SimpleName*>(function)->text == u"namedtuple";
    // The first argument is the name of the tuple; the fields stand in the second, so a call with
    // fewer than two tells nothing.
    if (!isTuple || call.arguments.size() < 2 || !call.arguments[1] || !call.arguments[1]->expression) return {};
    std::vector<std::u16string> names;
    std::u16string name;
    // Works on the source text, where everything that cannot be part of an identifier separates:
    // both `"x y"` and `["x", "y"]` give x and y. The added space flushes a name that runs to the
    // very end of the text.
    for (char16_t character : call.arguments[1]->expression->SourceText() + u" ") {
        if (IsIdentifierPartCharacter(character)) {
            name += character;
        } else if (!name.empty()) {
            names.push_back(std::exchange(name, {}));
        }
    }
    return names;
}

/// Whether Python makes `__init__` from nothing but the fields that the class itself declares.
bool HasGeneratedConstructor(const ClassDeclaration& declaration, const TypeDefinition& type) {
    // A written `__init__` wins. The check for a body also protects AddConstructor, which reads it
    // without asking again.
    if (!declaration.body || FindByName(type.methods, u"__init__")) return false;
    // A dataclass counts only without bases, since the fields of a base would be parameters too
    // and are not looked up here.
    if (declaration.inheritance.empty()) return declaration.HasDecoratorLike(u"dataclass");
    // `class Point(NamedTuple)` passes, with or without a module in front. `class
    // Point(namedtuple(…))` does not, because its source ends with the bracket.
    return declaration.inheritance.size() == 1 && !type.baseTypes.empty() &&
           declaration.inheritance.front()->SourceText().ends_with(u"NamedTuple");
}

}  // namespace

// Copies a text into the arena. The view that comes back is valid as long as the arena, whatever
// happens to the source; an empty text allocates nothing.
std::u16string_view Keep(base::Arena& arena, std::u16string_view text) {
    if (text.empty()) return {};
    auto* copy = static_cast<char16_t*>(arena.Allocate(text.size() * sizeof(char16_t), alignof(char16_t)));
    std::ranges::copy(text, copy);
    return {copy, text.size()};
}

/// Reads the body of a module or a class.
class ModuleLoader::DeclarationReader final : public BindingVisitor {
public:
    DeclarationReader(ModuleLoader& loader, TypeDefinition* type, Variables& variables, TypeWriter& typeWriter)
        : BindingVisitor(typeWriter), loader(loader), type(type), variables(variables) {}

private:
    void OnVariable(const SimpleName& name, const TypeText& text) override {
        loader.AddVariable(name, text(), type, true, variables);
    }
    /// `Color.red = Color(1)` behind the class, or the same for a function.
    void OnMember(const AttributeReferenceExpression& member, const TypeText& text) override {
        const auto* target = member.targetExpression;
        // Inside a class body nothing is done, and the target must be a plain name: `a.b.c = 1` is
        // passed over.
        if (type || !member.name || !target || target->Id() != PythonAstNodeId::SimpleName) return;
        std::u16string_view owner = static_cast<const SimpleName*>(target)->text;
        const auto& module = loader.module;
        // The owner must have been added before, so an assignment counts only behind the class or
        // function it belongs to.
        if (!FindByName(module.types, owner) && !FindByName(module.functions, owner)) return;
        // The member becomes a variable of the module under a name joined from both parts; the
        // owner's own definition is not changed.
        loader.AddVariable(NameOfGiven(owner, member.name->text), member.name, text(), nullptr, false, variables);
    }
    void OnDeclaration(const DeclarationBase& declaration) override {
        if (NameOf(declaration).empty()) return;
        if (declaration.Id() == PythonAstNodeId::ClassDeclaration) {
            // Null means that the class is nested too deeply. A loaded class joins its parent only
            // after its whole body has been read.
            const auto* loaded = loader.LoadType(static_cast<const ClassDeclaration&>(declaration), type);
            if (loaded) (type ? type->nestedTypes : loader.newModule->types).Add(loader.arena, loaded);
            return;
        }
        const auto& function = static_cast<const FunctionDeclaration&>(declaration);
        // The other halves of a property
        if (function.HasDecoratorLike(u".setter") || function.HasDecoratorLike(u".deleter")) return;
        // The class is passed twice, as the declaring type and as the one that takes new fields.
        // With the shared variables, `self.x = …` in a method and `x = …` in the class body become
        // one field.
        const auto& loaded = loader.LoadFunction(function, type, type, variables);
        // A property is read like a value, so it becomes a field with the getter's result as its
        // type, and no method is added.
        if (type && function.HasDecoratorLike(u"property")) {
            loader.AddVariable(*function.name, std::u16string(loaded.returnType.text), type, false, variables);
            // The entry is sure to exist, because AddVariable has just made it or found an earlier
            // one. An earlier one keeps its known type but takes this docstring.
            variables.at(loaded.name)->docstring = loaded.docstring;
        } else {
            (type ? type->methods : loader.newModule->functions).Add(loader.arena, &loaded);
        }
    }
    void OnImport(const ImportStatement& statement) override {
        for (const auto* name : statement.moduleNames)
            if (name && !name->original.empty()) AddImport(*name);
    }
    void OnImport(const FromImportStatement& statement) override {
        if (!statement.moduleName || statement.moduleName->original.empty()) return;
        std::vector<AliasedText> names;
        // `from a import *` is kept as a merged name `*`, the same form that AddAllNamesOf makes.
        if (statement.importsAll) names.push_back({u"*", {}});
        for (const auto* name : statement.identifiers)
            if (name && !name->original.empty()) names.push_back(MakeName(*name));
        // Must come before AddImport, which enters the import in the module at once; without names
        // it would look like a plain `import`.
        if (names.empty()) return;
        auto& import = AddImport(*statement.moduleName);
        for (const auto& name : names) import.mergedNames.Add(loader.arena, name);
    }
    void OnOther(const Statement& statement) override {
        if (statement.Id() == PythonAstNodeId::AssignmentStatement) {
            const auto& assignment = static_cast<const AssignmentStatement&>(statement);
            const auto *target = assignment.leftExpression, *value = assignment.rightExpression;
            if (target && value && target->Id() == PythonAstNodeId::SimpleName)
                AddNamedTuple(static_cast<const SimpleName&>(*target), *value);
            // `sys.modules[__name__] = other`: whoever imports this module gets the other one.
            bool isReplacement = target && target->Id() == PythonAstNodeId::SubscriptionExpression &&
                                 target->SourceText() == u"sys.modules[__name__]";
            if (isReplacement) AddAllNamesOf(value);
        }
        if (statement.Id() == PythonAstNodeId::ExpressionStatement)
            AddConverted(static_cast<const ExpressionStatement&>(statement).expression);
        // Only statements of the module itself can tell its public names. The reader is given the
        // imports entered up to this statement.
        if (!type) loader.publicNames.Read(statement, loader.module.imports);
    }

    /// `Point = namedtuple("Point", "x y")` makes a class.
    void AddNamedTuple(const SimpleName& name, const Expression& value) {
        auto fields = FindTupleFields(&value);
        // No fields means that the value is not a usable `namedtuple` call, and no class is made.
        if (fields.empty()) return;
        auto& tuple = loader.arena.Make<TypeDefinition>();
        tuple.name = Keep(loader.arena, name.text);
        tuple.declaringModule = &loader.module;
        tuple.declaringType = type;
        // The shared base stands in for what every named tuple has; the class itself holds only
        // its fields.
        tuple.baseTypes.Add(loader.arena, {.text = NamedTupleText});
        loader.AddTupleFields(fields, tuple);
        (type ? type->nestedTypes : loader.newModule->types).Add(loader.arena, &tuple);
    }
    /// `IntEnum._convert_(…, source=other)` takes over the constants of another module.
    void AddConverted(const Expression* value) {
        if (!value || value->Id() != PythonAstNodeId::InvocationExpression) return;
        const auto& call = static_cast<const InvocationExpression&>(*value);
        const auto* function = call.targetExpression;
        if (!function || function->Id() != PythonAstNodeId::AttributeReferenceExpression) return;
        const auto* name = static_cast<const AttributeReferenceExpression*>(function)->name;
        // Compares the beginning only, so `_convert` and `_convert_` both count, on whatever
        // object they are called.
        if (!name || !name->text.starts_with(u"_convert")) return;
        for (const auto* argument : call.arguments)
            if (argument && argument->name && argument->name->text == u"source") AddAllNamesOf(argument->expression);
    }
    void AddAllNamesOf(const Expression* source) {
        // Only a plain name at module level is followed, since the import made below is entered in
        // the module and its source is that name as written.
        if (type || !source || source->Id() != PythonAstNodeId::SimpleName) return;
        auto& import = loader.arena.Make<ImportDefinition>();
        import.source.text = Keep(loader.arena, static_cast<const SimpleName*>(source)->text);
        import.mergedNames.Add(loader.arena, {u"*", {}});
        // From here on this is the same as `from source import *`.
        loader.newModule->imports.Add(loader.arena, &import);
    }
    AliasedText MakeName(const BoundName& name) {
        // Both parts are copied, so the import does not point into the syntax tree.
        return {Keep(loader.arena, name.original), Keep(loader.arena, name.binding)};
    }
    ImportDefinition& AddImport(const BoundName& source) {
        auto& import = loader.arena.Make<ImportDefinition>();
        import.source = MakeName(source);
        // With no new module the import is entered nowhere, but the caller still gets one that it
        // can fill.
        if (loader.newModule) loader.newModule->imports.Add(loader.arena, &import);
        return import;
    }

    ModuleLoader& loader;
    // Null while the body of a module is read; then definitions go to the new module.
    TypeDefinition* type;
    // The variables already made in this body by name, so that a second assignment finds the
    // first.
    Variables& variables;
};

/// Reads the body of a function: what it returns, and what it assigns to its object.
class ModuleLoader::BodyReader final : public BindingVisitor {
public:
    BodyReader(ModuleLoader& loader, TypeWriter& typeWriter, std::u16string_view receiver, TypeDefinition* type,
               Variables& fields)
        : BindingVisitor(typeWriter), loader(loader), receiver(receiver), type(type), fields(fields) {}

    // The angle brackets mark a generator. One whose yielded values tell nothing still gives `<>`,
    // which is not empty.
    std::u16string ResultText() const { return isGenerator ? u"<" + results + u">" : results; }
    // The last returned expression, which gives an unannotated result its place in the source,
    // even if its text added nothing.
    const Expression* Result() const { return lastResult; }

private:
    void OnVariable(const SimpleName& name, const TypeText& text) override {
        // Taken before the local changes, so in `x = f(x)` the right side still sees the former x.
        std::u16string known = text();
        // After `global x` an assignment makes or completes a variable of the module. AddVariable
        // drops it if no new module is being built.
        if (globals.contains(name.text)) return loader.AddVariable(name, known, nullptr, true, loader.moduleVariables);
        // The entry is made even when the type is unknown, so that the name hides one from
        // outside.
        auto& local = writer.locals[name.text];
        // The latest value that tells something wins: after `x = 1` and then `x = None`, x keeps
        // the type of 1. Fields differ, as there the first known type stays.
        if (!known.empty() && known != NoneText) local = std::move(known);
    }
    void OnMember(const AttributeReferenceExpression& member, const TypeText& text) override {
        const auto* target = member.targetExpression;
        // Without a type to extend, as when a single function is loaded, assignments to the object
        // are ignored.
        bool isField = type && member.name && target && target->Id() == PythonAstNodeId::SimpleName &&
                       IsObject(static_cast<const SimpleName*>(target)->text);
        if (isField) loader.AddVariable(*member.name, text(), type, false, fields);
    }
    // A nested function or class is not read. Its name gets an empty text, so nothing that the
    // name meant before is used for it.
    void OnDeclaration(const DeclarationBase& declaration) override { writer.locals[NameOf(declaration)] = {}; }
    void OnImport(const ImportStatement& statement) override {
        for (const auto* name : statement.moduleNames) {
            if (!name || name->original.empty()) continue;
            // `import a.b` binds `a` and gives `@a:`, while `import a.b as c` binds `c` to the
            // whole path and gives `@a.b:`.
            std::u16string_view module = name->binding.empty() ? name->ResolvedFirstName() : name->original;
            writer.locals[name->ResolvedBinding()] = u"@" + std::u16string(module) + u":";
        }
    }
    void OnImport(const FromImportStatement& statement) override {
        if (!statement.moduleName) return;
        for (const auto* name : statement.identifiers) {
            if (!name || name->original.empty()) continue;
            // The name after the colon is the one in the other module: `from a import b as c`
            // gives c the text `@a:b`.
            writer.locals[name->ResolvedBinding()] =
                std::u16string(u"@").append(statement.moduleName->original).append(u":").append(name->original);
        }
    }
    void OnOther(const Statement& statement) override {
        switch (statement.Id()) {
            case PythonAstNodeId::ReturnStatement:
                return AddResult(static_cast<const ReturnStatement&>(statement).expression);
            case PythonAstNodeId::ExpressionStatement:
                return AddYielded(static_cast<const ExpressionStatement&>(statement).expression);
            case PythonAstNodeId::AssignmentStatement:
                // For `x = yield y`, where the yield stands on the right side.
                return AddYielded(static_cast<const AssignmentStatement&>(statement).rightExpression);
            case PythonAstNodeId::GlobalStatement:
                for (const auto* name : static_cast<const GlobalStatement&>(statement).names)
                    if (name) globals.insert(name->text);
                return;
            default:
                return;
        }
    }

    /// `__new__` has the class, and makes the object itself.
    bool IsObject(std::u16string_view name) const {
        // In a method, the receiver is the object whatever it is called. In `__new__(cls)` a
        // `self` also counts once it has become a local, as after `self = object.__new__(cls)`.
        // Without a receiver nothing counts.
        return !receiver.empty() && (name == receiver || (name == u"self" && writer.locals.contains(name)));
    }
    void AddYielded(const Expression* value) {
        while (value && value->Id() == PythonAstNodeId::ParenthesizedExpression)
            value = static_cast<const ParenthesizedExpression*>(value)->childExpression;
        if (!value || value->Id() != PythonAstNodeId::YieldExpression) return;
        const auto& yield = static_cast<const YieldExpression&>(*value);
        // The first yield shows that this is a generator. What was returned before it is dropped
        // along with its count, as a generator's callers get the yielded values; AddResult ignores
        // the later returns.
        if (!std::exchange(isGenerator, true)) {
            results.clear();
            resultCount = 0;
        }
        std::u16string text = writer.Write(yield.childExpression);
        // `yield from x` hands on the items of x and not x itself, which the star in `(*…)`
        // expresses.
        Add(yield.useSubiterator && !text.empty() ? u"(*" + text + u")" : text);
    }
    void AddResult(const Expression* value) {
        // A bare `return` has no expression and adds nothing.
        if (isGenerator || !value) return;
        lastResult = value;
        Add(writer.Write(value));
    }
    void Add(const std::u16string& text) {
        // The order of the tests matters: a text that is empty or already part of the results does
        // not use up a place. Four new ones are joined; the fifth raises the count to 5 and is
        // dropped.
        if (text.empty() || results.find(text) != results.npos || ++resultCount > MostResults) return;
        results = EitherType(results, text);
    }

    ModuleLoader& loader;
    std::u16string_view receiver;
    TypeDefinition* type;
    Variables& fields;
    // Names from `global` statements read so far.
    std::unordered_set<std::u16string_view> globals;
    std::u16string results;
    size_t resultCount = 0;
    const Expression* lastResult = nullptr;
    bool isGenerator = false;
};

ModuleDefinition& ModuleLoader::Load(base::Arena& arena, std::u16string_view path, const CompilationUnit& unit) {
    if (path.empty()) throw base::ArgumentNullException(u"path");
    auto& module = arena.Make<ModuleDefinition>();
    module.path = Keep(arena, path);
    ModuleLoader loader(arena, module);
    // Must be set before the statements are read: it is where top-level definitions go, and
    // AddVariable drops variables without an owner while it is null.
    loader.newModule = &module;
    loader.LoadStatements(unit.statements, nullptr);
    module.hasPublicNames = loader.publicNames.isSpecified;
    // Copied into the arena, because the collected names belong to the loader and end with it.
    for (const auto& name : loader.publicNames.names) module.publicNames.Add(arena, Keep(arena, name));
    for (const auto& name : loader.publicNames.externalReferences)
        module.externalPublicNameReferences.Add(arena, Keep(arena, name));
    return module;
}

base::Ref<const ModuleDefinition> ModuleLoader::Load(std::u16string_view path, const CompilationUnit& unit) {
    auto arena = std::make_shared<base::Arena>();
    const auto& module = Load(*arena, path, unit);
    // The result keeps the arena alive with the module, since all the definitions lie in it.
    // Moving the pointer does not move the arena, so the reference stays valid.
    return HoldWithArena(std::move(arena), module);
}

void ModuleLoader::LoadStatements(const text::parsing::AstList<Statement*>& statements, TypeDefinition* type) {
    TypeWriter writer;
    // Each body begins with only the type parameters in force around it.
    writer.locals = typeParameters;
    // Lives for one class body and its methods. A module uses the loader's variables instead,
    // which `global` assignments in functions reach too.
    Variables fields;
    DeclarationReader(*this, type, type ? fields : moduleVariables, writer).VisitStatements(statements);
}

const TypeDefinition* ModuleLoader::LoadType(const ClassDeclaration& declaration, const TypeDefinition* declaringType) {
    std::u16string_view name = NameOf(declaration);
    if (name.empty() || depth >= DeepestClass) return nullptr;
    base::Temporarily scope(depth, depth + 1);
    // Set aside so that the parameters of this class end with it. In between, its methods and
    // nested classes see both the outer ones and its own.
    auto outerParameters = typeParameters;
    TypeWriter writer;
    writer.locals = typeParameters;
    AddTypeParameters(declaration, writer);
    typeParameters = writer.locals;

    auto& type = arena.Make<TypeDefinition>();
    type.name = Keep(arena, name);
    type.docstring = Keep(arena, FindDocstring(declaration.body));
    type.textRange = RangeOf(&declaration);
    type.declaringModule = &module;
    type.declaringType = declaringType;
    for (const auto* base : declaration.inheritance) {
        // `class Point(namedtuple("Point", "x y"))` gets the fields x and y directly, and its base
        // is replaced by the shared one below. For other bases the list is empty and nothing is
        // added.
        auto fields = FindTupleFields(base);
        AddTupleFields(fields, type);
        std::u16string text = writer.WriteType(base);
        if (!fields.empty() || text.ends_with(u"NamedTuple")) text = NamedTupleText;
        if (!text.empty()) type.baseTypes.Add(arena, MakeSource(text, base));
    }
    if (declaration.body) LoadStatements(declaration.body->childStatements, &type);
    // Only after the body, because the test looks for a written `__init__` among the methods.
    if (HasGeneratedConstructor(declaration, type)) AddConstructor(declaration, type, writer);
    typeParameters = std::move(outerParameters);
    return &type;
}

void ModuleLoader::AddConstructor(const ClassDeclaration& declaration, TypeDefinition& type, TypeWriter& writer) {
    auto& constructor = arena.Make<FunctionDefinition>();
    constructor.name = u"__init__";
    // The constructor has no text of its own, so it points at the class.
    constructor.textRange = type.textRange;
    constructor.declaringModule = &module;
    constructor.declaringType = &type;
    auto& self = arena.Make<ParameterDefinition>();
    self.name = u"self";
    constructor.parameters.Add(arena, &self);
    // Takes only statements directly in the body, in their order, which is also the order of the
    // parameters. `x: int` and then `y: int = 0` give `(self, x, y)` with y optional.
    for (const auto* statement : declaration.body->childStatements) {
        if (!statement || statement->Id() != PythonAstNodeId::AssignmentStatement) continue;
        const auto& field = static_cast<const AssignmentStatement&>(*statement);
        const auto *target = field.leftExpression, *annotation = field.annotationExpression, *value = field.rightExpression;
        // Without an annotation an assignment is a class attribute and not a field of the
        // constructor.
        if (!annotation || !target || target->Id() != PythonAstNodeId::SimpleName) continue;
        // Judged by the source text: a `ClassVar` annotation or a value with `init=False` keeps
        // the field out of the parameters.
        bool isLeftOut = annotation->SourceText().find(u"ClassVar") != std::u16string::npos ||
                         (value && value->SourceText().find(u"init=False") != std::u16string::npos);
        if (isLeftOut) continue;
        auto& parameter = arena.Make<ParameterDefinition>();
        parameter.name = Keep(arena, static_cast<const SimpleName&>(*target).text);
        if (value) parameter.kind = ParameterDefinitionKind::Optional;
        parameter.type = MakeSource(writer.WriteAnnotated(annotation), annotation);
        constructor.parameters.Add(arena, &parameter);
    }
    type.methods.Add(arena, &constructor);
}

// Loads a single function without changing its type: no type is passed for new fields, and the
// variables here are thrown away. Null for a function without a name.
const FunctionDefinition* ModuleLoader::LoadFunction(const FunctionDeclaration& declaration,
                                                     const TypeDefinition* declaringType) {
    Variables fields;
    return NameOf(declaration).empty() ? nullptr : &LoadFunction(declaration, declaringType, nullptr, fields);
}

FunctionDefinition& ModuleLoader::LoadFunction(const FunctionDeclaration& declaration, const TypeDefinition* type,
                                               TypeDefinition* newType, Variables& fields) {
    auto& function = arena.Make<FunctionDefinition>();
    function.name = Keep(arena, NameOf(declaration));
    function.docstring = Keep(arena, FindDocstring(declaration.body));
    function.textRange = RangeOf(&declaration);
    function.declaringModule = &module;
    function.declaringType = type;
    function.isClassMethod = type && declaration.IsClassMethod();
    function.isStaticMethod = type && declaration.IsStaticMethod();

    TypeWriter writer;
    writer.locals = typeParameters;
    AddTypeParameters(declaration, writer);
    // Written before the parameters join the locals, so that a parameter's name cannot stand in
    // for a type of the same name.
    std::u16string annotated = writer.WriteAnnotated(declaration.returnAnnotationExpression);
    LoadParameters(declaration, function, writer);
    const auto* first = declaration.parameters.empty() ? nullptr : declaration.parameters.front();
    std::u16string_view receiver;
    if (function.HasReceiver() && first && first->name) {
        receiver = first->name->text;
        // Must follow LoadParameters, which has just given this name the text of an ordinary
        // parameter.
        writer.locals[receiver] = u"self";
    }
    BodyReader body(*this, writer, receiver, newType, fields);
    // Read even when the result is annotated, because the body may still assign fields and
    // globals.
    if (declaration.body) body.VisitStatements(declaration.body->childStatements);
    // The annotation decides if it gave a text; otherwise the result is what the body returns or
    // yields.
    function.returnType = annotated.empty() ? MakeSource(body.ResultText(), body.Result())
                                            : MakeSource(annotated, declaration.returnAnnotationExpression);
    return function;
}

void ModuleLoader::LoadParameters(const FunctionDeclaration& declaration, FunctionDefinition& function, TypeWriter& writer) {
    for (const auto* parameter : declaration.parameters) {
        if (!parameter) continue;
        auto& definition = arena.Make<ParameterDefinition>();
        std::u16string_view name = parameter->name ? base::Trim(parameter->name->text) : std::u16string_view();
        definition.name = Keep(arena, name);
        std::u16string type = writer.WriteAnnotated(parameter->annotationExpression);
        if (parameter->kind == ParameterKind::Tuple) {
            definition.kind = ParameterDefinitionKind::Tuple;
            // In the body `*args` is a tuple of the annotated type T, written `(T,)`, and
            // `**options` below is a dictionary, written `{'':T}`.
            type = u"(" + type + u",)";
        } else if (parameter->kind == ParameterKind::Dictionary) {
            definition.kind = ParameterDefinitionKind::Dictionary;
            type = u"{'':" + type + u"}";
        } else if (parameter->initializerExpression) {
            definition.kind = ParameterDefinitionKind::Optional;
            // A default value tells a type only where no annotation did.
            if (type.empty()) type = writer.Write(parameter->initializerExpression);
        }
        const auto* source =
            parameter->annotationExpression ? parameter->annotationExpression : parameter->initializerExpression;
        definition.type = MakeSource(type, source);
        function.parameters.Add(arena, &definition);
        // A parameter without a name stays in the list but cannot be used in the body.
        if (name.empty()) continue;
        // An argument may tell more than the value without one.
        writer.locals[name] = parameter->annotationExpression ? type : EitherType(std::u16string(u"$").append(name), type);
    }
}

void ModuleLoader::AddVariable(std::u16string_view name, const IAstNode* source, std::u16string type, TypeDefinition* owner,
                               bool isStatic, Variables& variables) {
    // What only a call tells is not known of a variable.
    if (type == NoneText || type.starts_with(u'$')) type.clear();
    std::u16string_view text = base::Trim(name);
    // With neither a type nor a new module there is nowhere to put the variable.
    if (text.empty() || (!owner && !newModule)) return;
    auto known = variables.find(text);
    if (known != variables.end()) {
        // The first value that tells a type does: many names begin with None.
        if (known->second->type.text.empty() && !type.empty()) known->second->type = MakeSource(type, source);
        // A repeated name never makes a second definition, and owner and static flag stay as first
        // seen: `x = 0` in the class and later `self.x = 1` leave x static.
        return;
    }
    auto& variable = arena.Make<VariableDefinition>();
    variable.name = Keep(arena, text);
    variable.declaringModule = &module;
    variable.declaringType = owner;
    variable.isStatic = owner && isStatic;
    variable.type = MakeSource(type, source);
    // The key has to be the kept name: `text` is a view of the caller's string, which may end
    // before the map does.
    variables.emplace(variable.name, &variable);
    (owner ? owner->fields : newModule->variables).Add(arena, &variable);
}

void ModuleLoader::AddTupleFields(const std::vector<std::u16string>& names, TypeDefinition& type) {
    for (const auto& name : names) {
        auto& field = arena.Make<VariableDefinition>();
        field.name = Keep(arena, name);
        field.declaringModule = &module;
        field.declaringType = &type;
        type.fields.Add(arena, &field);
    }
}

void ModuleLoader::AddTypeParameters(const DeclarationBase& declaration, TypeWriter& writer) {
    // Entered one after another, so a bound can use the parameters before it. `[T: Base]` makes T
    // stand for the text of Base.
    for (const auto* parameter : declaration.typeParameters)
        if (parameter && parameter->name)
            writer.locals[parameter->name->text] = writer.WriteType(parameter->annotationExpression);
}

TypeSource ModuleLoader::MakeSource(const std::u16string& text, const IAstNode* expression) {
    // The text is copied, so callers may pass temporary strings; the range is that of the
    // expression it came from.
    return {Keep(arena, text), RangeOf(expression)};
}

}  // namespace veltramond::languages::python
