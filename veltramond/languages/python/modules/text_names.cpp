/*
 * Finds the names that Python code can see at a given spot and ties declarations in a text to
 * their definitions. Collect climbs from the scope's node towards the root and hands blocks to
 * AddStatements; the visitor's callbacks fill `found`, and TakeFound moves that into the result
 * list. `limit` is the offset up to which bindings count, and it is lifted for code that runs
 * later. An `isinstance` check met on the way becomes a type hint on the first result.
 * TextDefinitions remembers what it loads for each declaration.
 */
#include "veltramond/languages/python/modules/text_names.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/languages/python/modules/module_loader.h"
#include "veltramond/languages/python/modules/name_resolver.h"

#include <ranges>

namespace veltramond::languages::python {
namespace {

using text::parsing::IAstNode;

/// The class or function whose body a node stands in; null at the top.
const DeclarationBase* OwnerOf(const IAstNode& node) {
    const IAstNode* from = &node;
    for (const auto* parent = node.Parent(); parent; from = parent, parent = parent->Parent()) {
        bool isDeclaration =
            parent->Id() == PythonAstNodeId::ClassDeclaration || parent->Id() == PythonAstNodeId::FunctionDeclaration;
        // Coming up through the body is what counts. In `def f(a=g()): h()`, `h` belongs to `f`,
        // but `g` to whatever surrounds `f`.
        if (isDeclaration && static_cast<const DeclarationBase*>(parent)->body == from)
            return static_cast<const DeclarationBase*>(parent);
    }
    return nullptr;
}

}  // namespace

// Tries the module remembered from earlier, then the project's active module with the same path,
// and last loads one from the tree around `node`. The answer is kept, so later calls ignore their
// node.
const ModuleDefinition& TextDefinitions::ModuleOf(const IAstNode& node) {
    if (module) return *module;
    for (const auto& each : *modules.ActiveModules())
        if (each->path == path) return *(module = each.get());
    // Nobody has told the project of the text.
    const IAstNode* root = &node;
    while (root->Parent()) root = root->Parent();
    // Used when the topmost node is not a compilation unit. It is static because Load takes a
    // reference and the module is kept beyond this call.
    static const CompilationUnit nothing;
    bool isUnit = root->Id() == PythonAstNodeId::CompilationUnit;
    module = &ModuleLoader::Load(modules.Arena(), path.empty() ? u"?" : std::u16string_view(path),
                                 isUnit ? static_cast<const CompilationUnit&>(*root) : nothing);
    return *module;
}

// A class at the top is looked up by name and a nested one among the types of its outer class, so
// the result is the definition the module already holds. A class inside a function, or one the
// lookup misses, is loaded from its own declaration.
const TypeDefinition* TextDefinitions::TypeOf(const ClassDeclaration& declaration) {
    // The entry goes in as null before the work starts. Should the steps below come back to the
    // same declaration, they get null instead of recursing without end.
    auto [known, isNew] = types.try_emplace(&declaration);
    if (!isNew) return known->second;
    const auto* owner = OwnerOf(declaration);
    const auto& around = ModuleOf(declaration);
    const TypeDefinition* type = nullptr;
    std::u16string_view name = declaration.name ? declaration.name->text : std::u16string_view();
    if (!owner) {
        type = FindTopType(declaration, name);
    } else if (owner->Id() == PythonAstNodeId::ClassDeclaration) {
        const auto* outer = TypeOf(static_cast<const ClassDeclaration&>(*owner));
        type = outer ? FindByName(outer->nestedTypes, name) : nullptr;
    }
    if (!type) type = ModuleLoader(modules.Arena(), around).LoadType(declaration);
    // The call for the outer class may have added entries, so the key is looked up again instead
    // of relying on `known`.
    return types[&declaration] = type;
}

// Functions at the top are found by name in the module. Methods, inner functions and nameless ones
// go to Load, which works from the declaration itself.
const FunctionDefinition* TextDefinitions::FunctionOf(const FunctionDeclaration& declaration) {
    const auto* function = OwnerOf(declaration) || !declaration.name
                               ? nullptr
                               : topFunctions.Find(ModuleOf(declaration).functions, declaration.name->text);
    return function ? function : Load(declaration);
}

const FunctionDefinition* TextDefinitions::Load(const FunctionDeclaration& declaration) {
    auto [known, isNew] = functions.try_emplace(&declaration);
    if (!isNew) return known->second;
    const auto* owner = OwnerOf(declaration);
    bool isMethod = owner && owner->Id() == PythonAstNodeId::ClassDeclaration;
    const auto* type = isMethod ? TypeOf(static_cast<const ClassDeclaration&>(*owner)) : nullptr;
    return functions[&declaration] = ModuleLoader(modules.Arena(), ModuleOf(declaration)).LoadFunction(declaration, type);
}

TextNames::TextNames(NameResolver& resolver, const Scope& scope, ResultList& list)
    : BindingVisitor(typeWriter), resolver(resolver), scope(scope), list(list), limit(scope.offset) {}

void TextNames::Collect() {
    // `from` is the child the walk came up through and tells which part of a node holds the scope:
    // a lambda shows its parameters to its body, but not to their default values.
    const IAstNode* from = nullptr;
    bool isBehindFunction = false;
    for (const auto* node = scope.node; node && !list.IsDone(); from = node, node = node->Parent()) {
        switch (node->Id()) {
            case PythonAstNodeId::CompilationUnit:
                AddStatements(static_cast<const CompilationUnit&>(*node).statements, isBehindFunction);
                break;
            case PythonAstNodeId::BlockStatement: {
                const auto* owner = node->Parent();
                bool isClassBody = owner && owner->Id() == PythonAstNodeId::ClassDeclaration;
                // A loop comes back to what stands further down.
                bool isFunctionBody = owner && owner->Id() == PythonAstNodeId::FunctionDeclaration;
                // Methods do not see the names of their class.
                if (isClassBody && isBehindFunction) break;
                AddStatements(static_cast<const BlockStatement&>(*node).childStatements, isBehindFunction || isFunctionBody);
                break;
            }
            case PythonAstNodeId::ClassDeclaration:
                AddTypeParameters(static_cast<const DeclarationBase&>(*node));
                break;
            case PythonAstNodeId::FunctionDeclaration: {
                const auto& function = static_cast<const FunctionDeclaration&>(*node);
                bool isInBody = from && from == function.body;
                // In `def f(a, b=a)` the default `a` must not find the parameter, so outside the
                // body parameters count just while the scope is on the name of one.
                if (isInBody || IsDeclaredHere(from)) AddParameters(function);
                // Stays set for the scopes further out. A function runs when it is called, so
                // outer blocks then offer their later statements too.
                isBehindFunction |= isInBody;
                AddTypeParameters(function);
                break;
            }
            case PythonAstNodeId::LambdaExpression: {
                const auto& lambda = static_cast<const LambdaExpression&>(*node);
                if (from != lambda.childExpression && !IsDeclaredHere(from)) break;
                for (const auto* parameter : lambda.parameters) {
                    if (!parameter || !parameter->name) continue;
                    resolver.AddVariable(parameter->name->text, writer.Write(parameter->initializerExpression), scope, list);
                }
                break;
            }
            case PythonAstNodeId::ComprehensionExpression: {
                const auto& comprehension = static_cast<const ComprehensionExpression&>(*node);
                // In `[x for x in y]` the element stands before the clause that binds it, so the
                // limit is lifted for it. Within the clauses it stays as it was.
                base::Temporarily all(limit, from == comprehension.childExpression ? INT32_MAX : limit);
                VisitClauses(comprehension.clause);
                TakeFound();
                break;
            }
            case PythonAstNodeId::IfStatementCondition: {
                const auto& condition = static_cast<const IfStatementCondition&>(*node);
                if (from && from == condition.statement) FindHint(condition.conditionExpression);
                break;
            }
            case PythonAstNodeId::BinaryOperatorExpression: {
                const auto& operation = static_cast<const BinaryOperatorExpression&>(*node);
                // The right side of `and` runs once the left is true, so in `isinstance(x, A) and
                // x.b` the second `x` is an A.
                bool isBehindCondition =
                    operation.operatorKind == OperatorKind::ConditionalAnd && from == operation.rightExpression;
                if (isBehindCondition) FindHint(operation.leftExpression);
                break;
            }
            default:
                break;
        }
    }
    // A name bound to None waits until the walk is over, so a binding with another value goes
    // first, even one from an outer scope. With no other binding, the name is still found as a
    // variable.
    if (none) list.Add(std::move(*none));
    // `hint` belongs to this object, so the result gets the text that Keep returns for the
    // modules' arena.
    if (!hint.empty() && list.IsDone()) list.Results().front().typeHint = Keep(resolver.Modules().Arena(), hint);
}

void TextNames::AddStatements(const text::parsing::AstList<Statement*>& statements, bool areAllKnown) {
    // Backwards, so the nearest binding comes first: after `x = 1` and `x = ''`, the string is met
    // first, and a list that is done ends the search there.
    for (size_t i = statements.size(); i-- > 0 && !list.IsDone();) {
        if (!statements[i] || !IsKnownYet(*statements[i])) continue;
        FindHintOfExit(*statements[i]);
        VisitStatement(statements[i]);
        TakeFound();
    }
    if (!areAllKnown) return;
    // The second pass covers the whole block from its start, including what is bound behind the
    // scope. It adds nothing once the list is done.
    base::Temporarily all(limit, INT32_MAX);
    for (size_t i = 0; i < statements.size() && !list.IsDone(); ++i) {
        VisitStatement(statements[i]);
        TakeFound();
    }
}

void TextNames::TakeFound() {
    // The binding found last goes first, in line with the backward walk of AddStatements. Without
    // the clearing, moved-from results would be added again with the next statement.
    for (auto& result : std::views::reverse(found)) list.Add(std::move(result));
    found.clear();
}

void TextNames::OnVariable(const SimpleName& name, const TypeText& type) {
    if (!list.Wants(name.text) || !IsKnownYet(name) || IsValueAround(name)) return;
    std::u16string text = list.Target().empty() ? std::u16string() : type();
    // A named tuple is a class.
    const auto* tuple = OwnerOf(name) ? nullptr : resolver.Text().FindTopType(name, name.text);
    if (tuple) return found.push_back({.kind = ResolverResultKind::Type, .name = tuple->name, .type = tuple});
    // A name that begins with None gets its value elsewhere.
    bool isNone = text == NoneText;
    if (isNone) text.clear();
    // Its value knows the names that were there before it.
    Scope around{.module = &resolver.Text().ModuleOf(name), .node = &name, .offset = name.StartOffset().value_or(0)};
    // An annotation may name what stands further below.
    const auto* parent = name.Parent();
    bool isAnnotated = parent && parent->Id() == PythonAstNodeId::AssignmentStatement &&
                       static_cast<const AssignmentStatement*>(parent)->annotationExpression;
    if (isAnnotated) around.offset = INT32_MAX;
    ResultList one;
    resolver.AddVariable(name.text, text, std::move(around), one);
    if (!isNone) {
        found.push_back(std::move(one.Results().front()));
    } else if (!none) {
        // The first None met is kept, which in the backward walk is the one nearest to the scope.
        // Collect adds it at the end.
        none = std::move(one.Results().front());
    }
}

// True while the scope's offset lies within a parameter's own name, past its start: for a name
// from 6 to 7, offset 7 counts and 6 does not.
bool TextNames::IsDeclaredHere(const IAstNode* node) const {
    if (!node || node->Id() != PythonAstNodeId::Parameter) return false;
    const auto* name = static_cast<const Parameter*>(node)->name;
    return name && name->text == list.Target() && name->StartOffset() < scope.offset && scope.offset <= name->EndOffset();
}

// Keeps a value from seeing the names its own statement binds. In `x = x.y` the value runs from 4
// to 7; with the limit at 5 the left `x` is passed over in favour of an earlier one. With the
// limit at INT32_MAX this gives false, so the name counts.
bool TextNames::IsValueAround(const SimpleName& name) const {
    const IAstNode* node = name.Parent();
    auto is = [&](int32_t id) { return node->Id() == id; };
    // A block ends the climb, so a name bound in a loop's body is not measured against the value
    // in the loop's header.
    while (node && !is(PythonAstNodeId::AssignmentStatement) && !is(PythonAstNodeId::ForStatement) &&
           !is(PythonAstNodeId::BlockStatement)) {
        node = node->Parent();
    }
    const Expression* value = nullptr;
    if (node && is(PythonAstNodeId::AssignmentStatement))
        value = static_cast<const AssignmentStatement*>(node)->rightExpression;
    if (node && is(PythonAstNodeId::ForStatement)) value = static_cast<const ForStatement*>(node)->enumerableExpression;
    return value && name.StartOffset() < value->StartOffset() && value->StartOffset() <= limit &&
           limit <= value->EndOffset();
}

void TextNames::OnDeclaration(const DeclarationBase& declaration) {
    if (!declaration.name || !list.Wants(declaration.name->text) || !IsKnownYet(*declaration.name)) return;
    if (declaration.Id() == PythonAstNodeId::ClassDeclaration) {
        const auto* type = resolver.Text().TypeOf(static_cast<const ClassDeclaration&>(declaration));
        if (type) found.push_back({.kind = ResolverResultKind::Type, .name = type->name, .type = type});
    } else {
        const auto* function = resolver.Text().FunctionOf(static_cast<const FunctionDeclaration&>(declaration));
        if (!function) return;
        // For the code around it, a property is what `@size.setter` needs.
        bool isProperty = declaration.HasDecoratorLike(u"property") || declaration.HasDecoratorLike(u".setter") ||
                          declaration.HasDecoratorLike(u".getter") || declaration.HasDecoratorLike(u".deleter");
        found.push_back({.kind = ResolverResultKind::Function,
                         .name = function->name,
                         .function = function,
                         .typeHint = isProperty ? u"property()" : u""});
    }
}

void TextNames::OnImport(const ImportStatement& statement) {
    for (const auto* name : statement.moduleNames) {
        if (!name || name->original.empty()) continue;
        // `import a.b` binds `a`, so the first part is looked up; `import a.b as c` binds `c` to
        // `a.b` itself.
        std::u16string_view module = name->binding.empty() ? name->ResolvedFirstName() : name->original;
        AddImported(*name, module, {}, name->ResolvedBinding());
    }
}

void TextNames::OnImport(const FromImportStatement& statement) {
    if (!statement.moduleName || !IsKnownYet(statement)) return;
    std::u16string_view module = statement.moduleName->original;
    for (const auto* name : statement.identifiers)
        if (name && !name->original.empty()) AddImported(*name, module, name->original, name->ResolvedBinding());
    // A star lists no names, so they come from the source module, filtered by the same target. A
    // module that is not found adds nothing.
    const auto* source = statement.importsAll ? resolver.Modules().Find(module, resolver.Path()) : nullptr;
    if (!source) return;
    ResultList names(list.Target());
    resolver.CollectModuleNames(*source, names, true);
    std::ranges::move(names.Results(), std::back_inserter(found));
}

void TextNames::AddImported(const BoundName& name, std::u16string_view module, std::u16string_view importedName,
                            std::u16string_view boundName) {
    if (!list.Wants(boundName) || !IsKnownYet(name)) return;
    ResultList imported(boundName);
    resolver.CollectImported(module, importedName, boundName, resolver.Path(), imported);
    // Even one that leads nowhere is a name.
    if (imported.Results().empty()) resolver.AddVariable(boundName, {}, {}, imported);
    found.push_back(std::move(imported.Results().front()));
}

void TextNames::OnOther(const Statement& statement) {
    // What an assert checks holds for the code behind it, so `assert isinstance(x, A)` gives a
    // hint for the statements that follow.
    if (statement.Id() == PythonAstNodeId::AssertStatement && IsKnownYet(statement))
        FindHint(static_cast<const AssertStatement&>(statement).conditionExpression);
}

// Reads guards such as `if not isinstance(x, A): return`. Code behind one is reached when x is an
// A, so the negated check becomes the hint. The branch has to end in return, raise, continue or
// break; otherwise it would run on into that code. A second condition or an `else` gives no hint.
void TextNames::FindHintOfExit(const Statement& statement) {
    bool isBefore = statement.Id() == PythonAstNodeId::IfStatement && statement.EndOffset().value_or(limit) < limit;
    if (!isBefore || list.Target().empty()) return;
    const auto& choice = static_cast<const IfStatement&>(statement);
    const auto* only = choice.conditions.size() == 1 && !choice.elseStatement ? choice.conditions.front() : nullptr;
    const auto* condition = only ? only->conditionExpression : nullptr;
    if (!condition || condition->Id() != PythonAstNodeId::UnaryOperatorExpression) return;
    const auto& negation = static_cast<const UnaryOperatorExpression&>(*condition);
    const Statement* last = only->statement;
    while (last && last->Id() == PythonAstNodeId::BlockStatement) {
        const auto& statements = static_cast<const BlockStatement*>(last)->childStatements;
        last = statements.empty() ? nullptr : statements.back();
    }
    bool leaves =
        last && (last->Id() == PythonAstNodeId::ReturnStatement || last->Id() == PythonAstNodeId::RaiseStatement ||
                 last->Id() == PythonAstNodeId::ContinueStatement || last->Id() == PythonAstNodeId::BreakStatement);
    if (leaves && negation.operatorKind == OperatorKind::Negation) FindHint(negation.childExpression);
}

// Searches brackets and both sides of `and`, since both must hold. Under `or` neither side is
// certain, so other operators end the search. The first hint found stays, and a depth above 20
// gives up.
void TextNames::FindHint(const Expression* condition, int depth) {
    if (!condition || list.Target().empty() || !hint.empty() || depth > 20) return;
    if (condition->Id() == PythonAstNodeId::ParenthesizedExpression)
        return FindHint(static_cast<const ParenthesizedExpression*>(condition)->childExpression, depth + 1);
    if (condition->Id() == PythonAstNodeId::BinaryOperatorExpression) {
        const auto& operation = static_cast<const BinaryOperatorExpression&>(*condition);
        if (operation.operatorKind != OperatorKind::ConditionalAnd) return;
        FindHint(operation.leftExpression, depth + 1);
        return FindHint(operation.rightExpression, depth + 1);
    }
    if (condition->Id() != PythonAstNodeId::InvocationExpression) return;
    const auto& call = static_cast<const InvocationExpression&>(*condition);
    auto isName = [](const Expression* expression, std::u16string_view name) {
        return expression && expression->Id() == PythonAstNodeId::SimpleName &&
               static_cast<const SimpleName*>(expression)->text == name;
    };
    // The first argument must be the bare target: `isinstance(x.y, A)` says nothing about `x`.
    bool isHint = isName(call.targetExpression, u"isinstance") && call.arguments.size() == 2 && call.arguments[0] &&
                  call.arguments[1] && isName(call.arguments[0]->expression, list.Target());
    if (isHint) hint = writer.WriteCaught(call.arguments[1]->expression);
}

void TextNames::AddParameters(const FunctionDeclaration& declaration) {
    // Load rather than FunctionOf, because a lookup by name could give another function of the
    // same name with other parameters.
    const auto* function = resolver.Text().Load(declaration);
    if (!function) return;
    bool hasSelf = function->HasReceiver() && !function->parameters.empty() && declaration.body;
    // Starts from the body, as OwnerOf counts a node as inside a function just there. From the
    // declaration itself, this function would be left out.
    auto self = hasSelf ? FindSelf(resolver, *declaration.body) : nullptr;
    for (const auto* parameter : function->parameters) {
        if (!list.Wants(parameter->name)) continue;
        list.Add({.kind = ResolverResultKind::Parameter,
                  .name = parameter->name,
                  .function = function,
                  .parameter = parameter,
                  .scope = {.module = function->declaringModule, .self = self}});
    }
}

void TextNames::AddTypeParameters(const DeclarationBase& declaration) {
    for (const auto* parameter : declaration.typeParameters) {
        if (!parameter || !parameter->name) continue;
        resolver.AddVariable(parameter->name->text, writer.WriteType(parameter->annotationExpression), scope, list);
    }
}

// Gives the value of the receiver for code at `node`. The last function passed before a class
// decides, so within a function inside `A.m` it is `m`. Static methods, class bodies outside a
// method and code outside classes give null.
std::shared_ptr<const Value> TextNames::FindSelf(NameResolver& resolver, const IAstNode& node) {
    const FunctionDeclaration* method = nullptr;
    for (const auto* owner = OwnerOf(node); owner; owner = OwnerOf(*owner)) {
        if (owner->Id() == PythonAstNodeId::FunctionDeclaration) {
            method = static_cast<const FunctionDeclaration*>(owner);
            continue;
        }
        if (!method || method->IsStaticMethod()) return nullptr;
        const auto* type = resolver.Text().TypeOf(static_cast<const ClassDeclaration&>(*owner));
        // `__new__` gets the class as its first argument without a decorator, so it counts with
        // the class methods.
        bool isClass = method->IsClassMethod() || (method->name && method->name->text == u"__new__");
        auto kind = isClass ? Value::Kind::Type : Value::Kind::Instance;
        return type ? std::make_shared<const Value>(Value{.kind = kind, .type = type}) : nullptr;
    }
    return nullptr;
}

}  // namespace veltramond::languages::python
