#include "veltramond/languages/python/modules/resolver.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/syntax/python_parser.h"
#include "veltramond/languages/python/syntax/scanner.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

using text::parsing::IAstNode;

/// The innermost node that holds an offset, or ends there.
const IAstNode& FindNode(const IAstNode& root, int32_t offset) {
    const IAstNode* node = &root;
    while (true) {
        const IAstNode* next = node->FindChildNode(offset);
        if (!next) {
            node->ForEachChild([&](const IAstNode& child) {
                if (child.EndOffset() == offset) next = &child;
                return true;
            });
        }
        if (!next) return *node;
        node = next;
    }
}

/// The last node that begins in front of an offset, whatever blanks and comments stand between.
const IAstNode& FindNodeBefore(const IAstNode& root, int32_t offset) {
    const IAstNode* node = &root;
    while (true) {
        const IAstNode* next = nullptr;
        node->ForEachChild([&](const IAstNode& child) {
            bool isBefore = child.StartOffset().value_or(offset) < offset;
            if (isBefore && (!next || *next->StartOffset() <= *child.StartOffset())) next = &child;
            return true;
        });
        if (!next) return *node;
        node = next;
    }
}

/// Where names are looked up from. The text may be newer than its tree: a line that the tree does not know belongs to the
/// block that its indentation says.
Scope FindScope(const PythonContext& context, const PythonParseData& data) {
    const auto& snapshot = context.snapshotOffset.Snapshot();
    auto parsed = data.Snapshot();
    auto translate = [&](int32_t offset) {
        return text::TextSnapshotOffset(snapshot, offset)
            .TranslateTo(parsed, text::TextOffsetTrackingMode::Negative)
            .Offset();
    };
    int32_t wordStart = context.initializationRange.StartOffset();
    auto line = text::TextSnapshotOffset(snapshot, wordStart).Line();
    int32_t lineStart = std::min(line.FirstNonWhitespaceCharacterOffset(), wordStart);
    int32_t offset = translate(wordStart), end = offset;
    // A new word belongs to what stands before it: a function ends with its last sign.
    bool isInTree = offset < parsed->Length() && IsIdentifierStartCharacter((*parsed)[offset]);
    while (!isInTree && end > 0 && base::IsWhiteSpace((*parsed)[end - 1])) --end;
    const IAstNode& root = *data.Ast();
    // Who points at a name points at one that is there, maybe in a header over several lines.
    bool isPointedAt = isInTree && context.kind == PythonContextKind::Self;
    if (isPointedAt || translate(lineStart) != offset) return {.node = &FindNode(root, end), .offset = offset};

    int32_t indent = line.IndentAmount();
    for (const IAstNode* node = &FindNodeBefore(root, offset); node->Parent(); node = node->Parent()) {
        // A block stands behind its header, which may end further in than it begins.
        auto header = node->Parent()->StartOffset();
        if (node->Id() != PythonAstNodeId::BlockStatement || !header) continue;
        if (text::TextSnapshotOffset(parsed, *header).Line().IndentAmount() < indent)
            return {.node = node, .offset = offset};
    }
    return {.node = &root, .offset = offset};
}

}  // namespace

base::Ref<ResolverResultSet> Resolve(const PythonContext& context, const base::Ref<const Project>& project) {
    auto document = base::As<text::CodeDocument>(context.snapshotOffset.Snapshot()->Document());
    auto data = document ? base::As<PythonParseData>(document->ParseData()) : nullptr;
    auto set = base::Make<ResolverResultSet>(project, document ? document->ParseSourceKey() : std::u16string(), data);
    auto& resolver = set->resolver;
    bool isList = context.kind == PythonContextKind::SelfAndSiblings;
    ResultList list(isList ? std::u16string_view() : std::u16string_view(context.word));

    if (context.location == PythonContextLocation::ImportName ||
        context.location == PythonContextLocation::FromImportIdentifier) {
        const auto* module = context.target.empty() ? nullptr : resolver.Modules().Find(context.target, resolver.Path());
        if (context.location == PythonContextLocation::FromImportIdentifier) {
            if (module) resolver.CollectModuleNames(*module, list);
        } else if (context.target.empty()) {
            resolver.CollectModules(list);
        } else if (module) {
            resolver.CollectChildModules(*module, list);
        }
        set->results = std::move(list.Results());
        return set;
    }
    if (context.location != PythonContextLocation::Code) return set;

    Scope scope;
    if (data && data->Ast() && data->Snapshot()) scope = FindScope(context, *data);
    if (scope.node) scope.module = &resolver.Text().ModuleOf(*scope.node);
    if (context.target.empty()) {
        // Who points at a name where it is declared means that one.
        if (!isList) ++scope.offset;
        resolver.CollectNames(scope, list);
        set->results = std::move(list.Results());
        return set;
    }

    auto target = PythonParser::Parse(project->Version(), context.target, PythonGrammarRootNonTerminal::Expression);
    TypeWriter writer;
    Values values = resolver.Evaluate(writer.Write(static_cast<const Expression*>(target->Ast())), scope);
    if (context.kind != PythonContextKind::ContainingInvocation) {
        for (const auto& value : values) resolver.CollectMembers(value, list);
        set->results = std::move(list.Results());
        return set;
    }
    for (const auto& value : values) {
        for (const auto* function : resolver.FindCalled(value)) {
            // `__init__` and `__call__` are called on an object.
            Scope called{.self = value.kind == Value::Kind::Function
                                     ? value.receiver
                                     : std::make_shared<const Value>(Value{.type = value.type})};
            set->results.push_back({.kind = ResolverResultKind::Function,
                                    .name = function->name,
                                    .function = function,
                                    .scope = std::move(called)});
        }
    }
    return set;
}

}  // namespace veltramond::languages::python
