/*
 * Turns the syntax tree of a document into a flat list of its classes and functions, in the order
 * of the text. GetSymbols checks the request, then walks the statements with a stack of its own;
 * AsDeclaration picks out what is listed, and Describe writes its label. Nesting is told by the
 * level alone, which grows by one with each body entered.
 */
#include "veltramond/languages/python/syntax/python_navigable_symbol_provider.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/python/syntax/python_parser.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"
#include "veltramond/text/model/code_document.h"

#include <vector>

namespace veltramond::languages::python {
namespace {

using editor::HtmlContentProvider;

/// "a, *b, **c", without defaults and annotations.
std::u16string DescribeParameters(const FunctionDeclaration& function) {
    std::u16string result;
    for (const auto* parameter : function.parameters) {
        // A parameter without a name is left out together with its comma.
        if (!parameter->name || parameter->name->text.empty()) continue;
        if (!result.empty()) result += u", ";
        if (parameter->kind != ParameterKind::Normal) result += parameter->kind == ParameterKind::Tuple ? u"*" : u"**";
        result += parameter->name->text;
    }
    return result;
}

// The caller must have checked that there is a name. What is no class is cast to a function, so
// only the results of AsDeclaration may come here.
std::u16string Describe(const DeclarationBase& declaration) {
    std::u16string_view name = declaration.name->text;
    // One leading underscore is enough, so `__init__` gets the private picture, too.
    bool isPrivate = name.starts_with(u'_');
    if (declaration.Id() == PythonAstNodeId::ClassDeclaration)
        return editor::TipMarkup::Picture(isPrivate ? u"ClassPrivate" : u"ClassPublic") + HtmlContentProvider::Escape(name);
    auto parameters = DescribeParameters(static_cast<const FunctionDeclaration&>(declaration));
    return editor::TipMarkup::Picture(isPrivate ? u"MethodPrivate" : u"MethodPublic") +
           HtmlContentProvider::Escape(std::u16string(name) + u"(" + parameters + u")");
}

// Null for other statements. The cast holds because both ids belong to declarations.
const DeclarationBase* AsDeclaration(const Statement& statement) {
    bool isDeclaration =
        statement.Id() == PythonAstNodeId::ClassDeclaration || statement.Id() == PythonAstNodeId::FunctionDeclaration;
    return isDeclaration ? static_cast<const DeclarationBase*>(&statement) : nullptr;
}

}  // namespace

editor::NavigableSymbolSet PythonNavigableSymbolProvider::GetSymbols(
    const editor::NavigableRequestContext& context, const text::TextSnapshotOffset& snapshotOffset,
    const base::Ref<editor::NavigableSymbol>& parentSymbol) {
    if (!snapshotOffset.Snapshot()) throw base::ArgumentNullException(u"snapshotOffset");
    auto document = base::As<text::CodeDocument>(snapshotOffset.Snapshot()->Document());
    // A document of another kind, or one without parsed Python, leaves this null and leads to an
    // empty set.
    auto data = document ? base::As<PythonParseData>(document->ParseData()) : nullptr;
    bool isForSelector = context.Key() == editor::NavigableRequestContexts::NavigableSymbolSelector.Key();
    // The members of a symbol follow it in the one list.
    if (!isForSelector || parentSymbol || !data || !data->Ast()) return {};

    struct Waiting {
        const Statement* statement;
        int level;
    };
    std::vector<Waiting> waiting;
    auto add = [&](const text::parsing::AstList<Statement*>& statements, int level) {
        // The last one pushed is taken first, so pushing backwards keeps the order of the text.
        // For a class A with f and g, followed by B, the list is A at level 1, f and g at 2, B at
        // 1.
        for (size_t i = statements.size(); i-- > 0;) waiting.push_back({statements[i], level});
    };
    add(static_cast<const CompilationUnit*>(data->Ast())->statements, 1);
    editor::NavigableSymbolSet set;
    while (!waiting.empty()) {
        auto [statement, level] = waiting.back();
        waiting.pop_back();
        const auto* declaration = AsDeclaration(*statement);
        // What is skipped here is not searched either: a function under an `if` does not appear. A
        // half-typed declaration without name or body is passed over.
        if (!declaration || !declaration->name || declaration->name->text.empty() || !declaration->body) continue;
        // The offsets count in the text that was parsed, so the range takes the snapshot of the
        // parse data and not that of the request.
        text::TextSnapshotRange range(data->Snapshot(), *declaration->StartOffset(), *declaration->EndOffset());
        set.symbols.push_back(
            base::Make<editor::NavigableSymbol>(range, base::Make<HtmlContentProvider>(Describe(*declaration)), level));
        // The members land on top of the stack and so come before the next sibling.
        add(declaration->body->childStatements, level + 1);
    }
    return set;
}

}  // namespace veltramond::languages::python
