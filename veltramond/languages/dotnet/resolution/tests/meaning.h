/*
 * Gives the tests a short text for what a marked C# expression means. DescribeMeaning takes the
 * marks out, parses the code, puts it in a project of its own, finds the expression by its offsets
 * with FindExpression, and asks a CodeResolver for meaning and type.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/resolution/code_resolver.h"
#include "veltramond/languages/dotnet/types/tests/loaded_code.h"

#include <string>

namespace veltramond::languages::dotnet {

// Keeps its own stack, so very deep trees do not use up the call stack. A node is tested before
// its children, so the outermost expression with these exact bounds wins; null if there is none.
inline const Expression* FindExpression(const text::parsing::IAstNode& root, int32_t start, int32_t end) {
    std::vector<const text::parsing::IAstNode*> open = {&root};
    while (!open.empty()) {
        const auto* node = open.back();
        open.pop_back();
        const auto* expression = dynamic_cast<const Expression*>(node);
        if (expression && expression->StartOffset() == start && expression->EndOffset() == end) return expression;
        node->ForEachChild([&open](const auto& child) {
            open.push_back(&child);
            return true;
        });
    }
    return nullptr;
}

/// Says what the expression between « and » means: "Variable x: Int32". The names of types stand there without namespaces.
template <class TParser = csharp::CSharpParser>
std::string DescribeMeaning(std::u16string code, const ResolverRules& rules = CSharpResolverRules) {
    // The 1 makes up for the first mark, which is erased first: in `a=«b»` the marks are at 2 and
    // 4, and b then spans 2 to 3.
    size_t start = code.find(u'«'), end = code.find(u'»') - 1;
    code.erase(start, 1);
    code.erase(end, 1);
    auto data = ParseText(base::Make<TParser>(), code);
    ProjectAssembly project(rules.isCaseSensitive);
    project.AddSourceFile(u"a", static_cast<const CompilationUnit&>(*data->Ast()));
    auto model = project.Model();
    AstArena arena;
    TypeResolver types(*model, rules, arena);
    CodeResolver resolver(types, u"a");
    const Expression* expression = FindExpression(*data->Ast(), int32_t(start), int32_t(end));
    if (!expression) return "no expression";
    Meaning meaning = resolver.MeaningOf(expression);
    if (!meaning) return "nothing";
    // Indexed by the kind, so the order must be that of ResolverResultKind.
    static constexpr const char* Kinds[] = {"Namespace", "Type", "Member", "Parameter", "Variable"};
    std::string text = Kinds[int(meaning.kind)];
    if (meaning.kind == ResolverResultKind::Type && meaning.isInstance == true) text = "Value";
    if (meaning.kind == ResolverResultKind::Namespace) return text + " " + base::ToUtf8(meaning.namespaces[0]->FullName());
    if (!meaning.members.empty()) text += " " + base::ToUtf8(meaning.members[0]->name);
    if (meaning.declaration) text += " " + base::ToUtf8(meaning.name);
    const TypeDefinition* type = resolver.TypeOf(expression);
    if (!type) return text;
    std::u16string name = type->qualifiedName->ToText();
    // Removes the prefixes inside type arguments too: `System.Nullable<System.Int32>` becomes
    // `Nullable<Int32>`.
    for (std::u16string_view prefix :
         {u"global::", u"System.", u"Collections.", u"Generic.", u"Linq.", u"Threading.", u"Tasks."})
        for (size_t place; (place = name.find(prefix)) != name.npos;) name.erase(place, prefix.size());
    return text + ": " + base::ToUtf8(name);
}

}  // namespace veltramond::languages::dotnet
